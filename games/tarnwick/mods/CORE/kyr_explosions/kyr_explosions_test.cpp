#include "engine/testing/check.h"
#include "engine/testing/hand.h"
#include "kyr_explosions/kyr_explosions.h"

namespace tarnwick::kyr_explosions {
namespace {

void define() {
  register_node(":try:soft", ItemDef{.fields = {_kyr_blast_resistance(0.5)}});
  register_node(":try:hard", ItemDef{.fields = {_kyr_blast_resistance(1e6)}});
  register_node(":try:own", ItemDef{.fields = {_kyr_blast_resistance(0), on_blast([](Pos pos) { set_node(pos, {"try:hard"}); })}});
}

const Test crater{"an explosion breaks what is soft, spares what is hard, and hurts by what it can reach", [] {
  Game game("tarnwick", define);
  Hand anna(game, "anna");
  const Pos middle{0, 60, 0};
  force_node(middle);
  force_node({0, 70, 0});
  Buffer around({-12, 48, -12}, {12, 72, 12});
  for (std::size_t i = 0; i < around.size(); ++i) around.ids[i] = id_of("try:soft");
  around.ids[around.index(2, 60, 0)] = id_of("try:hard");
  around.ids[around.index(-1, 60, 0)] = id_of("try:own");
  around.write();
  explode(middle, 4, {.drop_chance = 0.0});
  SAME(node_name(middle), "air");
  SAME(node_name({2, 60, 0}), "try:hard");
  SAME(node_name({-1, 60, 0}), "try:hard");
  SAME(node_name({0, 66, 0}), "try:soft");
  const int gone = count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"});
  CHECK(gone > 60 && gone < 500);

  // In the cave, with nothing between, and behind the wall.
  anna.player().set_health(20);
  anna.go({0, 75, 0});
  explode({0, 70, 0}, 3, {.griefing = false});
  SAME(anna.player().health(), 19);
  SAME(count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"}), gone);
}};

}  // namespace
}  // namespace tarnwick::kyr_explosions
