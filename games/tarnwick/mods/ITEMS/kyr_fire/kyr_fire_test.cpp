/*
 * Lights fires in small test worlds, lets the game run for simulated seconds and then counts what
 * is left. Most tests share one stage: a floor of stone, a small wall of something burnable on it
 * and a player who watches from a few nodes away. Each test makes its own game, so no fire,
 * setting or replaced function reaches the next. Since the rules work by chance, the tests of
 * burning run long and check bounds or the final state instead of exact times. Smoke and sound are
 * checked through the lines that the player has heard.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_fire/kyr_fire.h"

namespace tarnwick::kyr_fire {
namespace {

// The box runs from 4 to 12 in x and z and from 20 to 26 in y. Counting stays inside it, so flames
// must not be placed further out.
constexpr Pos middle{8, 21, 8},
    corner = middle - Pos{4, 1, 4}, other_corner = middle + Pos{4, 5, 4};  // within one map block

// A stone floor in the air, with something to burn on it, and somebody who looks on.
void lay_floor(Hand& hand, Name burnable = "air") {
  // The place has to exist before nodes can be set around it.
  force_node(middle);
  for (int x = -4; x <= 4; ++x)
    for (int z = -4; z <= 4; ++z) set_node(middle + Pos{x, -1, z}, {"kyr_core:stone"});
  // A wall of three by three, so nine burnable nodes, right behind the middle; with "air" the
  // floor stays bare.
  for (int y = 0; y < 3; ++y)
    for (int x = -1; x <= 1; ++x) set_node(middle + Pos{x, y, 1}, {burnable});
  hand.go(middle + Pos{0, 0, -4});
}
int count(const Filters& nodes) { return count_nodes(corner, other_corner, nodes); }

const Test wood{
    "a fire burns the wood down, then goes out", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      lay_floor(anna, "kyr_core:tree");
      anna.holds("kyr_fire:fire").aim(middle.below(), {0, 1, 0}).place();
      SAME(node_name(middle), fire);
      game.run(1500, 5);
      // Nine trunks stood there, so at least one must have burnt by now.
      CHECK(count({"kyr_core:tree"}) < 9);
      game.run(9000, 5);
      SAME(count({"kyr_core:tree", fire}), 0);
    }};

const Test spark{
    "one spark takes some of a long row of trunks, and not all of them", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr Pos first{0, 9, 8}, last{28, 9, 8};
      anna.go(14, 0);
      for (int x = first.x; x <= last.x; ++x) set_node({x, 9, 8}, {"kyr_core:tree"});
      set_node(first - Pos{1, 0, 0}, {fire});
      game.run(6000, 1);
      const int left = count_nodes(first, last, {"kyr_core:tree"});
      // The fire starts at x = -1, and each flame lies at most one node further than the one
      // before, so flame 16 gets to x = 15 at most. Of 29 trunks, at least 13 must stay; fewer
      // than 28 shows that it did spread.
      CHECK(left > 10 && left < 28);
      SAME(count_nodes(first - Pos{2, 0, 2}, last + Pos{2, 5, 2}, {fire}), 0);
    }};

const Test lasting{
    "fire lasts on netherrack and magma, water ends it, and what only feeds it stays", [] {
      // The leading colon lets a name outside the registering module through. The rating of -1
      // feeds fire but never burns away.
      Game game("tarnwick", [] { register_node(":try:sign", ItemDef{.groups = {{"flammable", -1}}}); });
      Hand anna(game, "anna");
      lay_floor(anna, "try:sign");
      const Pos on_rock = middle + Pos{-3, 0, -3}, on_magma = middle + Pos{3, 0, -3};
      set_node(on_rock.below(), {"kyr_nether:netherrack"});
      set_node(on_magma.below(), {"kyr_nether:magma"});
      set_node(on_rock, {fire});
      set_node(on_magma, {fire});
      // This one touches the signs only, which don't keep it alive, so it must be gone at the end.
      set_node(middle, {fire});
      game.run(600, 1);
      SAME(node_name(on_rock), eternal_fire);
      SAME(node_name(on_magma), eternal_fire);
      SAME(count({"try:sign"}), 9);
      SAME(count({fire}), 0);
      dig_at(on_magma.below());
      SAME(node_name(on_magma), "air");
      set_node(on_rock + Pos{0, 0, 1}, {"kyr_core:water_source"});
      // The rule for water runs every 3 seconds with a chance of 1, so 4 are enough.
      game.run(4);
      // Water may have flowed into the place, so the test asks only that the fire is gone, not for
      // air.
      SAME(node_name(on_rock) == eternal_fire, false);
    }};

const Test igniting{
    "an igniter lights free air only, and the top of netherrack for ever", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      lay_floor(anna, "kyr_core:stone");
      const Pointed floor = pointed_node(middle.below(), middle);
      CHECK(set_fire(floor));
      // The same place now holds the first fire and isn't air any more.
      CHECK(!set_fire(floor));
      CHECK(!set_fire(pointed_node(middle, middle + Pos{1, 0, 0}), {}, false));
      set_node(middle, {"kyr_nether:netherrack"});
      const auto light = [&](Pos face) {
        // The place is cleared first, because an igniter lights air only.
        remove_node(middle + face);
        anna.holds("kyr_fire:flint_and_steel").aim(middle, face).place();
        return node_name(middle + face);
      };
      // The side face gets plain fire, as the ground below that place is stone; only the top of
      // the netherrack burns for ever.
      SAME(light({1, 0, 0}), fire);
      SAME(light({0, 1, 0}), eternal_fire);
      // From here on every place is protected, so the top that has just burnt stays dark.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(light({0, 1, 0}), "air");
      CHECK(!set_fire(pointed_node(middle, middle.above())));
    }};

const Test leaning{
    "who leans at the tree that they light doesn't burn", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      lay_floor(anna, "kyr_core:tree");
      // With half a block under the feet, the body reaches into three nodes.
      for (const Vec feet : {Vec{0, -0.5, 0}, {0, 0, 0}, {0.6, -0.5, 0.2}}) {
        // A negative height stands on the floor itself; 0 needs a slab below the feet.
        set_node(middle, {feet.y < 0 ? "air" : "kyr_stairs:slab_stone"});
        anna.go(Vec(middle) + feet);
        for (const int height : {0, 1})
          for (const Name lighter : {"kyr_fire:flint_and_steel", "kyr_fire:fire_charge"})
            anna.holds(lighter).aim(middle + Pos{0, height, 1}, {0, 0, -1}).place();
        SAME(count({fire}), 0);
      }
      CHECK(contains(join(anna.told(), "\n"), "You would stand in the fire."));
      // From two nodes back the same trunk does light, so it was the player's place that forbade
      // it before.
      anna.go(Vec(middle) - Vec{0, 0.5, 2}).aim(middle + Pos{0, 1, 1}, {0, 0, -1}).place();
      SAME(node_name(middle.above()), fire);
    }};

const Test disabled{
    "where fire is switched off, it destroys nothing and disappears", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"enable_fire", "false"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      lay_floor(anna, "kyr_core:tree");
      set_node(middle, {fire});
      // It stands right beside a trunk, so the trunks stay because the rules are missing, not for
      // want of a flame.
      set_node(middle + Pos{-2, 0, 1}, {eternal_fire});
      game.run(3000, 5);
      SAME(count({"kyr_core:tree"}), 9);
      SAME(count({fire}), 0);
      SAME(count({eternal_fire}), 1);
    }};

const Test smoke{
    "smoke ends with its fire, also when the fire becomes a portal at once", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_node_particles", "high"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      lay_floor(anna);
      const auto smokes = [&] {
        int begun = 0;
        for (const std::string& line : anna.heard())
          if (contains(line, "smoke")) {
            if (line.starts_with("particles end")) --begun;
            else ++begun;
          }
        return begun;
      };
      set_node(middle, {fire});
      // One fire makes nine lines of smoke at this setting. Each call counts only what was heard
      // since the last.
      SAME(smokes(), 9);
      const Pos gate = middle + Pos{2, 0, -2};  // a frame of obsidian around two by three nodes
      for (int x = -1; x <= 2; ++x)
        for (int y = -1; y <= 3; ++y)
          if (x < 0 || x > 1 || y < 0 || y > 2) set_node(gate + Pos{x, y, 0}, {"kyr_core:obsidian"});
      // The fire turns into the portal while it is being placed, so it may leave no smoke behind:
      // the sum is 0.
      set_node(gate, {fire});
      SAME(node_name(gate), "kyr_portals:portal");
      SAME(smokes(), 0);
      remove_node(middle);
      SAME(smokes(), -9);
    }};

const Test sound{
    "flames are heard louder the more there are", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      lay_floor(anna);
      set_node(middle, {eternal_fire});
      // Drops what was heard up to now, so that the check sees only the new loop.
      anna.heard();
      game.run(3.1);
      const auto heard = anna.heard();
      CHECK(std::ranges::any_of(heard, [](const std::string& line) {
        return contains(line, "fire_fire gain 0.0675 loop at (8,21,8)");
      }));
      // 18 more flames make 19, which would give 0.2025, so the limit of 0.18 holds. They reach
      // from z = 8 to z = 11, so the sound sits at 9.5.
      for (int x = -4; x <= 4; ++x)
        for (int z = 2; z <= 3; ++z) set_node(middle + Pos{x, 0, z}, {eternal_fire});
      game.run(3.1);
      const auto louder = anna.heard();
      CHECK(std::ranges::any_of(louder, [](const std::string& line) {
        return contains(line, "fire_fire gain 0.18 loop at (8,21,9.5)");
      }));
    }};

}  // namespace
}  // namespace tarnwick::kyr_fire
