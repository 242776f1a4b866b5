/*
 * Plays the module's content in a running game: chorus plants that grow, die and fall apart, the
 * fruit, the end rods and the dragon egg. Each test starts a game of its own, builds a small scene
 * around fixed positions, acts through a player's hand or calls the growth functions directly, and
 * then counts or reads nodes. Growth takes its chances from seeded generators, so a failure there
 * can be repeated; the egg's flight is random, so one test repeats it many times.
 */
#include "kyr_end/kyr_end.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_end {
namespace {

constexpr Name stem = "kyr_end:chorus_plant", flower = "kyr_end:chorus_flower", dead = "kyr_end:chorus_flower_dead",
               stone = "kyr_end:end_stone";
// The search box around the soil must hold a whole plant, since parts outside it would not be
// counted.
constexpr Pos soil{8, 20, 8}, low = soil - Pos{14, 1, 14}, high = soil + Pos{14, 40, 14};

// Loads the map by touching one node in each block of 16. The extra 15 is needed to reach the last
// block: x runs from -6 to 22, and without it the steps -6 and 10 would miss the block from 16 to
// 31, which 26 now touches.
void load_around() {
  for (int x = low.x; x <= high.x + 15; x += 16)
    for (int y = low.y; y <= high.y + 15; y += 16)
      for (int z = low.z; z <= high.z + 15; z += 16) force_node({x, y, z});
}
int parts() { return count_nodes(low, high, {"group:chorus_plant"}); }
// Sets the end stone anew and leaves the place above without a given flower, so the growing
// function sets one itself. The seed decides the shape.
std::vector<Pos> grow(int seed) {
  set_node(soil, {stone});
  Random random(seed);
  grow_chorus_plant(soil.above(), {}, random);
  return find_nodes(low, high, {stem});
}

const Test plant{
    "a flower grows into a whole plant, always the same one, which falls apart when its soil goes", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      load_around();
      const std::vector<Pos> stems = grow(4);
      CHECK(stems.size() > 3 && count_nodes(low, high, {dead}) > 0);
      SAME(count_nodes(low, high, {flower}), 0);
      anna.go(soil + Pos{2, 0, 0}).aim(soil, {1, 0, 0}).dig_now();
      SAME(parts(), 0);
      // The same seed must rebuild the very same stems, which also leaves a plant for the next
      // part.
      CHECK(grow(4) == stems);
      // One that touches end stone elsewhere stays; what an explosion takes leaves nothing.
      set_node(soil + Pos{1, 1, 0}, {stone});
      const int all = parts();
      anna.aim(soil, {1, 0, 0}).dig_now();
      SAME(parts(), all);
      // Drops would be entities, so an unchanged count shows that the blast left none.
      const std::size_t things = all_entities().size();
      check_blast_chorus_plant(soil.above());
      SAME(parts(), 0);
      SAME(all_entities().size(), things);
    }};

const Test burnt_foot{
    "a plant whose lowest stem lava takes falls apart", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      load_around();
      // A floor of 9 by 9 lets the lava spread at the height of the lowest stem. The middle
      // becomes end stone again when the plant is grown.
      for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z) set_node(soil + Pos{x, 0, z}, {"kyr_core:stone"});
      grow(4);
      const std::vector<Pos> flowers = find_nodes(low, high, {dead});
      const Pos sand = flowers.at(0).above();
      // The sand rests on a dead flower. It must come down with the plant, which shows that what
      // stands on the parts is told of their end.
      set_node(sand, {"kyr_core:sand"});
      anna.go(soil + Pos{-3, 1, 0});
      // The source is two nodes from the foot, so it is the flowing lava that reaches the stem.
      set_node(soil + Pos{2, 1, 0}, {"kyr_core:lava_source"});
      game.run(60, 0.5);
      SAME(parts(), 0);
      SAME(node_name(sand), "air");
    }};

const Test steps{
    "a flower that is old, cramped or high up in a branching plant dies", [] {
      Game game("tarnwick");
      load_around();
      // The scene, then what is expected: how many stems stand below the flower and how old it is,
      // whether a branch or a stone is near, how many live flowers remain, and what is left in the
      // flower's old place.
      struct Row {
        int stems, age;
        bool branch, neighbour;
        int alive;
        Name left;
      };
      const Pos foot = soil.above();
      for (const Row& row : {Row{0, 4, false, false, 1, stem}, Row{1, 0, true, false, 1, stem},
               Row{4, 0, true, false, 0, dead}, Row{0, 0, false, true, 0, dead}}) {
        for (Pos pos : find_nodes(low, high, {"group:chorus_plant", "kyr_core:stone"})) remove_node(pos);
        for (int i = 0; i < row.stems; ++i) set_node(foot.above(i), {stem});
        if (row.branch) set_node(foot + Pos{1, 0, 0}, {stem});
        const Pos pos = foot.above(row.stems);
        // The stone is beside the place above the flower, into which it would grow, and not beside
        // the flower itself.
        if (row.neighbour) set_node(pos + Pos{0, 1, 1}, {"kyr_core:stone"});
        set_node(pos, {flower, row.age});
        Random random(1);
        const std::vector<Pos> alive = grow_chorus_plant_step(pos, get_node(pos), random);
        SAME(alive.size(), row.alive);
        SAME(node_name(pos), row.left);
        // Growing straight up does not make a flower older.
        for (Pos grown : alive) SAME(int(get_node(grown).byte), row.age);
      }
      // Too old to bear live ones: whenever it branches, they are dead.
      for (int seed = 0; seed < 40; ++seed) {
        for (Pos pos : find_nodes(low, high, {"group:chorus_plant"})) remove_node(pos);
        for (int i = 0; i < 3; ++i) set_node(foot.above(i), {stem});
        set_node(foot.above(3), {flower, 4});
        Random random(seed);
        const std::vector<Pos> alive = grow_chorus_plant_step(foot.above(3), {flower, 4}, random);
        CHECK(alive.empty() ? count_nodes(low, high, {dead}) > 0 : alive == std::vector{foot.above(4)});
      }
    }};

const Test spares{
    "a branch grows into nothing that somebody has built", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      load_around();
      const Pos top = soil.above(3);
      for (int seed = 0; seed < 20; ++seed) {
        // Chests fill all four sides to which the flower could branch. They are set anew for every
        // seed, and all four must still be there afterwards.
        for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
          set_node(top + side, {"kyr_chests:chest"});
        for (int i = 1; i <= 2; ++i) set_node(soil.above(i), {stem});
        set_node(top.above(), {"air"});
        set_node(top, {flower});
        Random random(seed);
        grow_chorus_plant_step(top, {flower}, random);
        SAME(count_nodes(top - Pos{1, 0, 1}, top + Pos{1, 0, 1}, {"group:container"}), 4);
      }
    }};

const Test placing{
    "flowers and stems are placed only where the plant can hold them", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      load_around();
      set_node(soil, {stone});
      set_node(soil.above(), {stem});
      set_node(soil.above(2), {stem});
      // Tries to place the item and takes it away again if that worked, so that the following
      // checks find the plant unchanged.
      const auto places = [&](Name item, Pos at, Pos face) {
        anna.go(soil + Pos{2, 0, 2}).holds(item).aim(at, face).place();
        const bool placed = node_name(at + face) == item;
        if (placed) remove_node(at + face);
        return placed;
      };
      CHECK(places(flower, soil.above(2), {0, 1, 0}));
      CHECK(places(flower, soil.above(2), {1, 0, 0}));
      // Now the place beside the stem lies between two stems, and a flower there would touch both.
      set_node(soil + Pos{2, 2, 0}, {stem});
      CHECK(!places(flower, soil.above(2), {1, 0, 0}));
      set_node(soil.above(3), {dead});
      CHECK(!places(flower, soil.above(3), {0, 1, 0}));
      CHECK(places(stem, soil, {0, -1, 0}));
      // The same place under the soil was accepted a moment ago; what has changed is that the
      // block above is no longer end stone.
      set_node(soil, {"kyr_core:stone"});
      CHECK(!places(stem, soil, {0, -1, 0}));
    }};

const Test fruit{
    "chorus fruit takes whoever eats it to safe ground nearby", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Vec start{8, 8.5, 8};
      force_node({8, 8, 8});
      const auto eat = [&] {
        // The keys are let go first, so that a second meal begins with a fresh press.
        anna.keys({}).wait(2);
        anna.go(start).holds("kyr_end:chorus_fruit").aim_at_nothing().keys({Key::place}).place();
        anna.wait(1.7);
        return anna.player().pos();
      };
      const Vec to = eat();
      CHECK(to != start && std::abs(to.x - start.x) <= 8 && std::abs(to.z - start.z) <= 8);
      SAME(to.y, 8.5);
      // The fruit reaches 8 nodes to each side, from 0 to 16. Lava from -2 to 18 covers all of
      // that, so there is no safe place left and the player must stay.
      for (int x = -2; x <= 18; ++x)
        for (int z = -2; z <= 18; ++z) set_node({x, 9, z}, {"kyr_core:lava_source"});
      // The player now stands in lava and has to live through the second meal.
      kyr_potions::give_effect("fire_resistance", anna.player(), 1, 60);
      SAME(eat(), start);
    }};

const Test rods{
    "end rods stand out from the face they are placed at", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      load_around();
      set_node(soil, {"kyr_core:stone"});
      struct Row {
        Pos face;
        int byte;
      };
      // The byte is four times the axis plus the turn around it: 20 is axis 5, which points down,
      // 12 is axis 3, towards +x, and 1 is axis 0, upright, with one turn.
      for (const Row& row :
          {Row{{0, -1, 0}, 20}, {{-1, 0, 0}, 16}, {{1, 0, 0}, 12}, {{0, 0, -1}, 8}, {{0, 0, 1}, 4}, {{0, 1, 0}, 1}}) {
        anna.go(soil - Pos{3, 0, 0}).holds("kyr_end:end_rod_lime").aim(soil, row.face).place();
        SAME(node_name(soil + row.face), "kyr_end:end_rod_lime");
        SAME(int(get_node(soil + row.face).byte), row.byte);
      }
    }};

const Test egg{
    "a dragon egg that is punched flees to a free place, if there is any", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      load_around();
      const Pos pos{8, 9, 8};
      // The cleared space is larger than the box into which the egg may flee, so it has many
      // places to go. Its lowest layer is at 9, where the egg must come to rest.
      for (int x = -8; x <= 24; ++x)
        for (int y = 9; y <= 24; ++y)
          for (int z = -8; z <= 24; ++z) set_node({x, y, z}, {"air"});
      set_node(pos, {"kyr_end:dragon_egg"});
      anna.go(pos + Pos{2, 0, 0}).aim(pos).hit();
      game.run(5, 0.1);
      SAME(node_name(pos), "air");
      const std::vector<Pos> eggs = find_nodes(pos - Pos{15, 1, 15}, pos + Pos{15, 7, 15}, {"kyr_end:dragon_egg"});
      SAME(eggs.size(), 1);
      SAME(eggs.empty() ? 0 : eggs[0].y, 9);
    }};

const Test only_egg{
    "an egg that flees never falls into the portal below it", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      load_around();
      // These bounds hide the ones of the same name at the top and reach higher than the egg can
      // flee.
      const Pos middle{8, 9, 8}, egg = middle.above(4), low = middle - Pos{15, 1, 15}, high = middle + Pos{15, 30, 15};
      for (int x = -5; x <= 5; ++x)
        for (int z = -5; z <= 5; ++z) set_node(middle + Pos{x, 0, z}, {"kyr_portals:portal_end"});
      set_node(egg.below(), {"kyr_core:bedrock"});
      // The egg picks its place at random, so one round would prove little.
      for (int i = 0; i < 30; ++i) {
        set_node(egg, {"kyr_end:dragon_egg"});
        anna.go(egg - Pos{0, 1, 2}).aim(egg).hit();
        // The player waits outside the portal, at z 1 while it reaches from 3 to 13, and gives the
        // egg time to land. An egg that fell in would be missing from the count.
        anna.go(egg - Pos{0, 4, 7}).wait(3);
        const std::vector<Pos> eggs = find_nodes(low, high, {"kyr_end:dragon_egg"});
        SAME(eggs.size(), 1);
        for (const Pos pos : eggs) remove_node(pos);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_end
