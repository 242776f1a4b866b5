#include "kyr_core/meadow.h"

namespace tarnwick::kyr_campfires {
namespace {

void define() {
  register_craftitem(":try:meat", ItemDef{.groups = {{"campfire_cookable", 1}}});
  register_craftitem(":try:steak", {});
  register_tool(":try:shovel", ItemDef{.groups = {{"shovel", 1}}});
  register_cooking("try:steak", "try:meat", 10);
}

const Test cooking{"a campfire cooks four pieces at a time, and gives back what it hasn't cooked", [] {
  kyr_core::Meadow meadow(define);
  Hand& anna = meadow.anna;
  const Pos at = meadow.at;
  set_node(at, {"kyr_campfires:campfire_lit"});
  anna.go(Vec(at) + Vec{0, 0, -2}).holds("try:meat 6");
  for (int i = 0; i < 5; ++i) anna.aim(at).place();
  SAME(anna.player().wielded().count, 2);
  anna.go(Vec(at) + Vec{0, 0, -9});
  meadow.wait(33);
  SAME(meadow.lying("try:steak"), 4);
  anna.go(Vec(at) + Vec{0, 0, -2});
  anna.aim(at).place();
  anna.holds("try:shovel").aim(at).place();
  SAME(node_name(at).text(), "kyr_campfires:campfire");
  SAME(meadow.lying("try:meat"), 1);
  anna.holds("kyr_fire:flint_and_steel").aim(at).place();
  SAME(node_name(at).text(), "kyr_campfires:campfire_lit");
  SAME(anna.player().wielded().wear, 0);
}};

}  // namespace
}  // namespace tarnwick::kyr_campfires
