/*
 * Plays through placing, digging and creeping of ladders and vines in a small test meadow, with a
 * player who aims, places and digs. The first test brings its own trapdoor forms and a slab
 * through define, while the others need only the nodes of the game. Results are read from the
 * world or from the stack left in the player's hand.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_core {
namespace {

// The trapdoor forms carry the group values update_trapdoor goes by, 1 for closed and 2 for both
// open forms. The slab fills only the lower half of its node, so vines and ladders must refuse it.
void define() {
  for (const char* form : {":try:door", ":try:door_open", ":try:door_ladder"})
    register_node(form, ItemDef{.groups = {{"trapdoor", std::string_view(form) == ":try:door" ? 1 : 2}}});
  register_node(":try:slab",
      ItemDef{
          .groups = {{"handy", 1}},
          .node_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}},
          .fields = {_kyr_hardness(1)},
      });
}

const Test placing{
    "ladders and vines hang on the walls of full blocks only, and make an open trapdoor climbable", [] {
      Meadow meadow(define);
      // The trapdoor is one along x and one up from the wall, right above the cell in which the
      // climbable will hang.
      const Pos wall = meadow.at + Pos{0, 1, 0}, slab = wall + Pos{0, 0, 2}, trapdoor = wall + Pos{1, 1, 0};
      set_node(wall, {"kyr_core:stone"});
      set_node(slab, {"try:slab"});
      for (const Name climbable : {Name("kyr_core:ladder"), Name("kyr_core:vine")}) {
        // The player starts with two each time, so 2 left means refused and 1 left means placed.
        const auto left = [&](Pos block, Pos face) {
          meadow.anna.holds(ItemStack(climbable, 2)).aim(block, face).place();
          return meadow.anna.player().wielded().count;
        };
        set_node(trapdoor, {"try:door_open"});
        SAME(left(wall, {0, 1, 0}), 2);
        SAME(left(slab, {1, 0, 0}), 2);
        SAME(left(wall, {1, 0, 0}), 1);
        SAME(node_name(trapdoor.below()), climbable);
        SAME(node_name(trapdoor), "try:door_ladder");
        meadow.anna.holds({}).aim(trapdoor.below()).dig();
        SAME(node_name(trapdoor), "try:door_open");
      }
    }};

const Test hanging{
    "what hangs from a dug vine comes down too, as far as no wall holds it", [] {
      Meadow meadow;
      const Pos top = meadow.at + Pos{1, 4, 0};
      set_node(top - Pos{1, 0, 0}, {"kyr_core:stone"});
      set_node(top - Pos{1, 3, 0}, {"kyr_core:stone"});
      // Byte 3 is the wall towards lower x, where the two stones are, beside the first and the
      // fourth vine. Once the top is dug, the second and third have no hold and fall. The fourth
      // has its stone, and the fifth hangs from it, hence "...vv".
      for (int i = 0; i < 5; ++i) set_node(top.below(i), {"kyr_core:vine", 3});
      meadow.anna.aim(top).dig();
      std::string left;
      for (int i = 0; i < 5; ++i) left += node_name(top.below(i)) == "air" ? '.' : 'v';
      SAME(left, "...vv");
    }};

const Test creeping{
    "vines creep along their wall and fall with it", [] {
      Meadow meadow;
      const Pos low = meadow.at - Pos{0, 0, 4}, high = meadow.at + Pos{0, 6, 4};
      meadow.cover(low, high, "kyr_core:stone");
      set_node(meadow.at + Pos{1, 3, 0}, {"kyr_core:vine", 3});
      meadow.wait(47 * 4 * 30, 1);
      // The search is made afresh on each call and reaches three nodes past the wall at the sides
      // and above, so that vines which left the wall are found too.
      const auto vines = [&] { return find_nodes(low - Pos{3, 0, 3}, high + Pos{3, 3, 3}, {"kyr_core:vine"}); };
      CHECK(vines().size() > 5);
      // The wall is one node thick, at low.x, so each vine must be in the layer just in front of
      // it and still have support.
      for (Pos vine : vines()) CHECK(vine.x == low.x + 1 && check_vines_supported(vine, get_node(vine)));
      meadow.cover(low, high, "air");
      meadow.wait(4 * 8 * 12, 4);
      SAME(vines().size(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
