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

  // What breaks drops itself or burns; what is protected stays, unless the explosion cares for nothing.
  const auto blow = [&](const Info& info) {
    around.write();
    explode(middle, 4, info);
    int items = 0;
    for (Object item : all_entities()) ++items, item.remove();
    const int air = count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"}), fire = count_nodes({-12, 48, -12}, {12, 72, 12}, {"kyr_fire:fire"});
    return std::array{air, fire, items};
  };
  const auto [air, fire, items] = blow({.drop_chance = 1.0, .fire = true});
  CHECK(items == air + fire && fire * 5 > air && fire < air);
  is_creative.replace([](const std::string&) { return true; });
  SAME(blow({.drop_chance = 1.0})[2], 0);
  is_protected.replace([](Pos pos, const std::string&) { return pos.x > 0; });
  blow({});
  CHECK(node_name({1, 60, 0}) == "try:soft" && node_name({0, 61, 0}) == "air");
  blow({.grief_protected = true});
  SAME(node_name({1, 60, 0}), "air");
  const int left = count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"});

  // In the cave, with nothing between, and behind the wall.
  anna.player().set_health(20);
  anna.go({0, 75, 0});
  explode({0, 70, 0}, 3, {.griefing = false});
  SAME(anna.player().health(), 19);
  SAME(count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"}), left);
}};

}  // namespace
}  // namespace tarnwick::kyr_explosions
