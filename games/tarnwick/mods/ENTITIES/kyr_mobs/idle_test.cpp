/*
 * Lets a plain cow live in a flat world for seconds or minutes and checks where its idle behaviour
 * has led it: wandering, keeping off ledges, leaving water, looking home and running away. World
 * supplies the game, the player anna, whose nearness keeps mobs awake, and put, which adds a cow
 * at a place. Chance rules these behaviours, so the checks are loose bounds over long waits rather
 * than exact paths.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

void define() { register_mob(":try:cow", {.collisionbox = {-0.4, 0, -0.4, 0.4, 1.4, 0.4}, .fear_height = 3}); }

struct World {  // so large that no mob wanders out and falls asleep
  Game game{GameOptions{
      .game = "tarnwick",
      .settings = {{"mg_name", "flat"}, {"active_block_range", "4"}},
      .pass_errors_on = true,
      .define = define,
  }};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    anna.go({12, 8.5, 12});
  }
  Mob& put(Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, "try:cow")); }
};

const Test wandering{
    "a mob wanders about, unless it was told to stay or nobody is near", [] {
      struct Row {
        void (*change)(Mob&);
        bool walks;
      };
      World world;
      // The orders "sleep", "work" and "stand" make do_states_stand return before it sets out.
      // "roam" isn't among them, so that mob wanders like one without an order.
      for (const Row& row : {Row{[](Mob&) {}, true}, Row{[](Mob& m) { m.walk_chance = 0; }, false},
               Row{[](Mob& m) { m.order = "sleep"; }, false}, Row{[](Mob& m) { m.order = "work"; }, false},
               Row{[](Mob& m) { m.order = "stand"; }, false}, Row{[](Mob& m) { m.order = "roam"; }, true}}) {
        Mob& mob = world.put();
        row.change(mob);
        world.anna.wait(20);
        SAME(distance(mob.object.pos(), {3, 8.5, 3}) > 1, row.walks);
        mob.object.remove();
      }
      const Mob& mob = world.put();
      // Too far off to keep it awake: such a mob may still turn, but do_states_stand returns
      // before it starts to walk, so its position stays exactly the same.
      world.anna.go({3, 8.5, 55}).wait(20);
      SAME(mob.object.pos(), Vec(3, 8.5, 3));
    }};

const Test ledge{
    "a wandering mob doesn't fall off a high place", [] {
      World world;
      // A platform of 6 by 6 nodes whose top is 6 above the ground, twice the fear_height of 3.
      for (int x = 0; x < 6; ++x)
        for (int z = 0; z < 6; ++z) set_node({x, 14, z}, {"kyr_core:stone"});
      Mob& mob = world.put({3, 14.5, 3});
      double walked = 0;
      for (int i = 0; i < 120; ++i) {
        const Vec before = mob.object.pos();
        world.anna.wait(1);
        walked += distance(before, mob.object.pos());
      }
      // The distance walked, summed second by second, shows that it stayed up there by turning
      // back and not by standing still.
      CHECK(mob.object.pos().y > 14 && walked > 10);
    }};

const Test pond{
    "a mob that has got into water heads for the land", [] {
      World world;
      for (int x = 0; x < 10; ++x)
        for (int z = 0; z < 10; ++z) set_node({x, 8, z}, {"kyr_core:water_source"});
      Mob& mob = world.put({3, 8.5, 3});
      // Set by hand, so that do_states_walk finds it in danger from the start and heads for land.
      mob.state = "walk";
      mob.standing_in = "kyr_core:water_source";
      world.anna.wait(40);
      CHECK(node_name(node_at(mob.object.pos() - Vec{0, 0.5, 0})) != "kyr_core:water_source");
    }};

const Test banks{
    "a mob in a river leaves it by the low bank, not by the high one nearby", [] {
      World world;
      for (int x = -10; x < 9; ++x)
        for (int z = -6; z < 16; ++z) {
          const bool is_river = x >= 0 && z >= 0 && z < 10;
          set_node({x, is_river ? 8 : 9, z}, {is_river ? Name("kyr_core:water_source") : Name("kyr_core:dirt")});
        }
      // The dirt at x = -1 is two nodes away but lies at height 9, above the 8 that land_around
      // allows here. Within 5 nodes there is nothing else, so the search widens to 10 and finds
      // the flat ground from x = 9 on.
      const Mob& mob = world.put({1, 7.5, 5});
      world.anna.wait(60);
      CHECK(node_name(node_at(mob.object.pos() - Vec{0, 0.5, 0})) != "kyr_core:water_source" && mob.object.pos().y > 8);
    }};

const Test home{
    "a standing mob looks home more often than elsewhere", [] {
      World world;
      Mob& mob = world.put();
      mob.order = "stand";
      // Straight ahead at yaw 0, so the cosine of the yaw tells how closely it looks home: above
      // 0.99 means within about 8 degrees. Without a _home, home_of falls back to the bed.
      mob._bed = Vec{3, 8.5, 9};
      constexpr int seconds = 400;
      int looks_home = 0;
      for (int i = 0; i < seconds; ++i) {
        world.anna.wait(1);
        looks_home += std::cos(mob.object.yaw()) > 0.99;
      }
      CHECK(looks_home > seconds / 8);  // any other side of that size: one in twenty
    }};

const Test panic{
    "a struck mob runs away for five seconds", [] {
      World world;
      Mob& mob = world.put();
      mob.runaway = mob.passive = true;
      // Enough health to outlive the blow.
      mob.hp_max = mob.health = 50;
      world.anna.go({3, 8.5, 4.5}).aim(mob.object).hit();
      world.anna.wait(4);
      // runaway_timer ends the flight once it exceeds 5, so the state is checked at 4 seconds and
      // again at 7.
      SAME(mob.state, "runaway");
      world.anna.wait(3);
      CHECK(mob.state != "runaway" && distance(mob.object.pos(), {3, 8.5, 3}) > 3);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
