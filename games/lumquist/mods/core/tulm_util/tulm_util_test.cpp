/*
 * Registers one log with its shapes while a game starts, then reads back what was derived from it:
 * names, groups, the link to the full block, and recipes. The block itself comes first, because
 * the shapes are made from its definition.
 */
#include "engine/testing/check.h"
#include "engine/testing/hand.h"
#include "tulm_util/tulm_util.h"

namespace lumquist::tulm_util {
namespace {

const Test shapes{"slabs, stairs and posts are made of a block and burn shorter", [] {
  Game game("lumquist", [] {
    register_node(":try:log", ItemDef{.description = "Log", .groups = {{"fuel", 7}, {"full_solid", 1}}, .tiles = {"log.png"}});
    // The list names the shapes to leave out, so the check below finds no stair.
    register_all_shapes("try:log", {"stair"});
    register_quarter("try:log");
  });
  const ItemDef& slab = item_def("try:log_slab");
  SAME(slab.description, "Log slab");
  // Fuel shrinks in whole numbers: 7 gives 3 for a slab and 1 for a post.
  CHECK(slab.groups["slab"] == 1 && slab.groups["item_try_slab"] == 1 && slab.groups["full_solid"] == 0 && slab.groups["fuel"] == 3);
  CHECK(*slab.fields[_full_block] == "try:log" && item_def("try:log_post").groups["fuel"] == 1);
  CHECK(find_item("try:log_post_t") && find_item("try:log_quarter") && !find_item("try:log_stair"));
  const ItemStack log("try:log"), none;
  SAME(craft_result(Method::normal, 3, {log, log, log}).output.to_text(), "try:log_slab 6");
  // In a grid of width 3, places 0, 4 and 8 are a diagonal.
  SAME(craft_result(Method::normal, 3, {log, none, none, none, log, none, none, none, log}).output.to_text(), "try:log_post 3");
  CHECK(Hand(game).refuses([] { register_slab("try:nothing"); }));
}};

}  // namespace
}  // namespace lumquist::tulm_util
