/*
 * Sets off explosions in prepared surroundings and looks at what is left. Covered are the crater
 * with drops, fire and protection, things that hang on broken blocks, the bodies of the dead,
 * shielding, columns that break together, and lit charges across a restart. Since rays and fires
 * are random, the tests use wide bounds or many rounds where the exact count can vary.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "testing/meadow.h"
#include "kyr_explosions/kyr_explosions.h"

namespace tarnwick::kyr_explosions {
namespace {

void define() {
  register_node(":try:soft", ItemDef{.fields = {_kyr_blast_resistance(0.5)}});
  register_node(":try:hard", ItemDef{.fields = {_kyr_blast_resistance(1e6)}});
  // Leaves a hard node behind when blasted, which shows that the handler runs in place of the
  // usual removal.
  register_node(":try:own",
      ItemDef{.fields = {_kyr_blast_resistance(0), on_blast([](Pos pos) { set_node(pos, {"try:hard"}); })}});
}

const Test crater{
    "an explosion breaks what is soft, spares what is hard, and hurts by what it can reach", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Pos middle{0, 60, 0};
      force_node(middle);
      force_node({0, 70, 0});
      // Kept for the whole test: writing it again restores the block after each blow.
      Buffer around({-12, 48, -12}, {12, 72, 12});
      for (std::size_t i = 0; i < around.size(); ++i) around.ids[i] = id_of("try:soft");
      around.ids[around.index(2, 60, 0)] = id_of("try:hard");
      around.ids[around.index(-1, 60, 0)] = id_of("try:own");
      around.write();
      explode(middle, 4, {.drop_chance = 0.0});
      SAME(node_name(middle), "air");
      SAME(node_name({2, 60, 0}), "try:hard");
      SAME(node_name({-1, 60, 0}), "try:hard");
      // In resistance 0.5 a step costs 0.465. Strength 4 draws 2.8 to 5.2, which lasts for 6 to 11
      // points, so rays end 1.5 to 3 nodes out and never get to 6.
      SAME(node_name({0, 66, 0}), "try:soft");
      const int gone = count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"});
      CHECK(gone > 60 && gone < 500);

      // What breaks drops itself or burns; what is protected stays, unless the explosion cares for nothing.
      const auto blow = [&](const Info& info) {
        around.write();
        explode(middle, 4, info);
        int items = 0;
        for (Object item : all_entities()) {
          ++items;
          item.remove();
        }
        const int air = count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"}),
                  fire = count_nodes({-12, 48, -12}, {12, 72, 12}, {"kyr_fire:fire"});
        return std::array{air, fire, items};
      };
      const auto [air, fire, items] = blow({.drop_chance = 1.0, .fire = true});
      // Each node that went dropped one item and left either air or fire; the node with its own
      // handler left neither. One in three burns, so fire should be about half of the air, and the
      // bounds leave room for chance.
      CHECK(items == air + fire && fire * 5 > air && fire < air);
      is_creative.replace([](const std::string&) { return true; });
      // Creative mode overrides the given chance of 1.
      SAME(blow({.drop_chance = 1.0})[2], 0);
      is_protected.replace([](Pos pos, const std::string&) { return pos.x > 0; });
      blow({});
      // Nodes with x above 0 are protected now: the one beside the centre stays, the one above it
      // goes.
      CHECK(node_name({1, 60, 0}) == "try:soft" && node_name({0, 61, 0}) == "air");
      // The protection is still in force here; the flag alone makes the difference.
      blow({.grief_protected = true});
      SAME(node_name({1, 60, 0}), "air");
      const int left = count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"});

      // In the cave, with nothing between, and behind the wall.
      anna.player().set_health(20);
      // Five nodes up is within the reach of 2 * 3 = 6, but buried in solid nodes. With nothing
      // seen, the formula still leaves 1 damage, hence 19.
      anna.go({0, 75, 0});
      explode({0, 70, 0}, 3, {.griefing = false});
      SAME(anna.player().health(), 19);
      SAME(count_nodes({-12, 48, -12}, {12, 72, 12}, {"air"}), left);
    }};

const Test hanging{
    "nothing is left hanging on a block that was blown up", [] {
      kyr_core::Meadow meadow;
      constexpr Pos wall = kyr_core::Meadow::at, beside{0, 0, -1};
      constexpr int north = 4;  // the byte of what hangs on a wall to the north
      int broken = 0;
      // Rays are random, so one round could leave the wall whole; twenty give 60 chances.
      for (int i = 0; i < 20; ++i) {
        // Clears what the last round left before the wall and its ladders are built anew.
        meadow.cover(wall - Pos{2, 0, 1}, wall + Pos{2, 3, 3}, "air");
        meadow.cover(wall - Pos{1, 0, 0}, wall + Pos{1, 2, 0}, "kyr_core:cobble");
        for (int y = 0; y < 3; ++y) set_node(wall.above(y) + beside, {"kyr_core:ladder", north});
        // The blast is on the far side of the wall from the ladders.
        explode(Vec(wall) + Vec{0, 0.5, 1}, 4, {.drop_chance = 0.0});
        // Gives the ladders time to notice that their wall is gone.
        meadow.wait(0.2, 0.1);
        for (int y = 0; y < 3; ++y) {
          const bool is_gone = node_name(wall.above(y)) == "air";
          broken += is_gone;
          // Demands one direction only: a ladder may go while its wall stands, but not stay
          // without it.
          CHECK(!is_gone || node_name(wall.above(y) + beside) == "air");
        }
      }
      // Without this the test would also pass if no wall block ever broke.
      CHECK(broken > 5);
    }};

const Test bodies{
    "who is killed by an explosion stays where their things lie", [] {
      kyr_core::Meadow meadow;
      // The floor runs 20 nodes on the side away from the blast, so a body that was pushed would
      // have room to slide.
      meadow.cover(meadow.at - Pos{4, 1, 4}, meadow.at + Pos{20, -1, 4}, "kyr_core:bedrock");
      meadow.anna.go(Vec(meadow.at)).wait(0.5);
      const Vec place = meadow.anna.player().pos();
      // Whoever is reached loses at least 1, so this blow is sure to kill.
      meadow.anna.player().set_health(1);
      explode(place + Vec{-2, 1, 0}, 3, {.drop_chance = 0.0});
      meadow.anna.wait(3);
      SAME(meadow.anna.player().health(), 0);
      CHECK(distance(meadow.anna.player().pos(), place) < 0.1);
    }};

const Test shields{
    "a wall or a row of bars shields from an explosion, and what lies flat on the ground doesn't", [] {
      struct Case {
        Name floor, wall;
        bool shields;
      };
      constexpr Name air = "air";
      for (const auto& [floor, wall, shields] : {
               Case{air, air, false},
               Case{"kyr_wool:red_carpet", air, false},
               Case{"kyr_minecarts:rail_v2", air, false},
               Case{"kyr_stairs:slab_stone", air, false},
               Case{air, "kyr_core:stone", true},
               Case{air, "panes:bar_flat", true},
           }) {
        kyr_core::Meadow meadow;
        const Pos at = meadow.at;
        meadow.cover(at - Pos{2, 0, 2}, at + Pos{2, 0, 2}, floor);
        set_node(at.above(), {"kyr_tnt:tnt"});
        meadow.anna.holds("kyr_fire:flint_and_steel").aim(at.above()).place();
        // Built after the charge is lit, so the wall can't get in the way of the aim.
        if (wall != air) meadow.cover(at + Pos{2, 0, -4}, at + Pos{2, 3, 4}, wall);
        meadow.wait(8, 0.1);
        // The names are part of the compared text, so a failure tells which case it was.
        SAME(cat(floor, " ", wall, " ", meadow.anna.player().health() > 10), cat(floor, " ", wall, " ", shields));
      }
    }};

const Test hangs_together{
    "what hangs together drops once, and what only shows something stays", [] {
      kyr_core::Meadow meadow;
      // Far outside the reach of both blasts, which is 2 * 3 = 6 and 2 * 4 = 8.
      meadow.anna.go(Vec(meadow.at) + Vec{0, 0, 20});
      const auto column = [&](Name node) {
        for (int y = 0; y < 4; ++y) set_node(meadow.at.above(y), {node});
      };
      for (const Name node : {Name("kyr_bamboo:scaffolding"), Name("kyr_bamboo:bamboo"), Name("kyr_core:reeds")}) {
        column(node);
        // With the resistance capped at 0 and a drop chance of 1, all four nodes of the column are
        // hit and must drop. More than 4 items would mean that a node taken along by its neighbour
        // dropped again.
        explode(Vec(meadow.at) + Vec{0, 1.5, 0}, 3, {.drop_chance = 1.0, .max_blast_resistance = 0.0});
        SAME(cat(node, " ", meadow.lying(node)), cat(node, " 4"));
        for (Object item : all_entities()) item.remove();
        // Repairs the top layer of the ground for the next column.
        meadow.cover(meadow.at - Pos{8, 1, 8}, meadow.at + Pos{8, -1, 8}, "kyr_core:dirt_with_grass");
      }
      meadow.anna.go(Vec(meadow.at) + Vec{-2, -0.5, 0});
      set_node(meadow.at, {"kyr_campfires:campfire_lit"});
      meadow.anna.holds("kyr_mobitems:mutton").aim(meadow.at).place();
      // The one entity is the food shown on the campfire.
      SAME(all_entities().size(), 1);
      meadow.anna.go(Vec(meadow.at) + Vec{0, 0, 20});
      // The campfire itself must stay, so nodes are spared. The food lies within reach but is
      // neither physical nor pointable, so it is passed over.
      explode(Vec(meadow.at) + Vec{0, 3, 0}, 4, {.griefing = false});
      meadow.wait(0.5);
      SAME(all_entities().size(), 1);
    }};

const Test charges{
    "lit charges push each other about, after a restart as well, and each of them explodes", [] {
      TestFolder world;
      Game game({.game = "tarnwick", .world = world, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      const Pos at{8, 20, 8};
      anna.go(Vec(at) + Vec{0, 0, -2});
      for (const Pos pos : {at, at + Pos{1, 0, 0}}) {
        set_node(pos, {"kyr_tnt:tnt"});
        anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_fire:flint_and_steel").aim(pos).place();
        anna.wait(0.5);
      }
      // Both charges are still burning at this point, so they have to carry on from what was
      // saved.
      anna.restart();
      anna.join("anna");
      anna.go(Vec(at) + Vec{0, 0, -12}).heard();
      // Two sounds mean that neither charge was lost in the restart or swept away by the other's
      // explosion.
      anna.wait(6);
      SAME(std::ranges::count_if(anna.heard(), [](const std::string& sound) { return contains(sound, "tnt_explode"); }),
          2);
    }};

}  // namespace
}  // namespace tarnwick::kyr_explosions
