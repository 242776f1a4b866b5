/*
 * Sends villagers through small scenes of walls, doors, fences and hedges, and checks where they
 * end up and what they leave behind. A World holds the game and a player, whose waiting is what
 * lets time pass; put adds a mob, and sends gives it a target and waits for the end of its way.
 * Mobs stand at height 8.5, so their waypoints lie at 9. The scenes are built up step by step, and
 * later parts of a test rely on the nodes and the mob that earlier ones left.
 */
#include "engine/base/clock_state.h"
#include "engine/testing/fill.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

struct State {
  // A count rather than a flag, so that sends also fails when the callback comes twice.
  int arrived = 0;
};
PerGame<State> state;

void define() {
  register_mob(":try:villager", {.type = "npc", .collisionbox = {-0.3, 0, -0.3, 0.3, 1.9, 0.3}});
  register_node(":try:carpet", ItemDef{.groups = {{"carpet", 1}}});
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    anna.go({14, 8.5, 14});
  }
  Mob& put(Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, "try:villager")); }
  // True when it arrives within a minute.
  bool sends(Mob& mob, Vec target) {
    state->arrived = 0;
    if (!mob.gopath(
            target, [](Mob&) { ++state->arrived; }, true))
      return false;
    for (int i = 0; i < 600 && mob.state == "gowp"; ++i) anna.wait(0.1);
    // It stops within 1.8 of the middle of the goal's node, which is 0.5 above a target on the
    // ground. That allows up to 2.3.
    return state->arrived == 1 && distance(mob.object.pos(), target) < 2.6;
  }
};

const Test around{
    "a mob finds its way around a wall or low leaves and stands still where it was sent", [] {
      // The leaves begin one node higher than the stone and leave a single free node at 9, too low
      // for has_headroom, so both have to be walked around.
      for (const auto& [lowest, barrier] : {std::pair{9, "kyr_core:stone"}, {10, "kyr_core:spruceleaves"}}) {
        World world;
        Mob& mob = world.put();
        fill({-1, lowest, 6}, {7, 11, 6}, barrier);
        CHECK(world.sends(mob, {3, 8.5, 9}));
        SAME(cat(barrier, " ", mob.state, " ", mob.order, " ", mob._target.has_value()),
            cat(barrier, " stand stand false"));
      }
    }};

// A house of 5 x 5 with a door towards +z.
void build_house(Pos corner, Name wall) {
  // Four high with the roof, and hollow inside by 3 x 3 x 3. The door belongs at corner + (2,0,4),
  // the middle of that wall.
  fill(corner, corner + Pos{4, 3, 4}, wall);
  fill(corner + Pos{1, 0, 1}, corner + Pos{3, 2, 3}, "air");
}
void add_door(Pos pos) {
  set_node(pos, {"kyr_doors:wooden_door_b_1"});
  set_node(pos.above(), {"kyr_doors:wooden_door_t_1"});
}

const Test doors{
    "a mob opens the doors on its way and closes them behind it", [] {
      World world;
      build_house({0, 9, 0}, "kyr_core:stone");
      add_door({2, 9, 4});
      Mob& mob = world.put({2, 8.5, 2});
      bool was_open = false;
      CHECK(mob.gopath({8, 8.5, 10}, {}, true));
      for (int i = 0; i < 400 && mob.state == "gowp"; ++i) {
        world.anna.wait(0.1);
        // Looked at during the walk, as the door is shut again by the end.
        was_open = was_open || node_name({2, 9, 4}) == "kyr_doors:wooden_door_b_2";
      }
      CHECK(was_open && distance(mob.object.pos(), {8, 8.5, 10}) < 2.6);
      SAME(node_name({2, 9, 4}), "kyr_doors:wooden_door_b_1");

      // Into a second house too
      build_house({8, 9, 0}, "kyr_core:stone");
      add_door({10, 9, 4});
      mob.object.set_pos({2, 8.5, 2});
      // Neither door is enough by itself: one leads only out of the first house, the other can't
      // be reached from inside it. This takes the last attempt of find_way, with both.
      CHECK(world.sends(mob, {10, 8.5, 1}));
      world.anna.wait(0.5);  // it shuts the door once it is through
      SAME(
          cat(node_name({2, 9, 4}), " ", node_name({10, 9, 4})), "kyr_doors:wooden_door_b_1 kyr_doors:wooden_door_b_1");
    }};

const Test thorns{
    "a mob on its way goes round berry bushes and fire, and through a hedge that has no end", [] {
      for (const Name harm : {Name("kyr_farming:sweet_berry_bush_3"), Name("kyr_fire:eternal_fire")}) {
        World world;
        Mob& mob = world.put();
        fill({0, 8, 6}, {6, 8, 6}, "kyr_nether:netherrack");
        fill({0, 9, 6}, {6, 9, 6}, harm);
        const double health = mob.health;
        CHECK(world.sends(mob, {3, 8.5, 10}));
        SAME(cat(harm, " ", mob.health), cat(harm, " ", health));
      }
      World world;
      Mob& mob = world.put();
      // Its ends are 33 nodes away to either side, beyond the search distance of 25, so it has to
      // go through.
      fill({-30, 9, 6}, {36, 9, 6}, "kyr_farming:sweet_berry_bush_3");
      CHECK(world.sends(mob, {3, 8.5, 10}));
    }};

const Test gates{
    "fence gates and carpets are passed, fences walked around", [] {
      World world;
      fill({-4, 9, 6}, {10, 9, 6}, "kyr_fences:fence");
      set_node({3, 9, 6}, {"kyr_fences:fence_gate"});
      Mob& mob = world.put({3, 8.5, 3});
      CHECK(mob.gopath({3, 8.5, 10}, {}, true));
      std::string actions;
      for (const Waypoint& point : mob.waypoints)
        if (point.action)
          actions += cat(point.pos, point.action->open ? " open " : " close ", point.action->target, "; ");
      SAME(actions, "(3,9,5) open (3,9,6); (3,9,7) close (3,9,6); ");
      for (int i = 0; i < 300 && mob.state == "gowp"; ++i) world.anna.wait(0.1);
      CHECK(distance(mob.object.pos(), {3, 8.5, 10}) < 2.6);
      SAME(node_name({3, 9, 6}), "kyr_fences:fence_gate");

      fill({-4, 9, 6}, {10, 9, 6}, "air");
      fill({2, 9, 6}, {4, 9, 6}, "kyr_fences:fence");
      fill({-8, 9, 8}, {14, 9, 8}, "try:carpet");
      mob.object.set_pos({3, 8.5, 3});
      CHECK(mob.gopath({3, 8.5, 10}, {}, true));
      // A point at 10 would mean that it climbs the short fence or walks above the carpet instead
      // of through it.
      for (const Waypoint& point : mob.waypoints) SAME(point.pos.y, 9);

      fill({-4, 9, 6}, {10, 9, 6}, "kyr_fences:fence");  // and its ends lie on higher ground
      fill({-6, 9, 4}, {-5, 9, 8}, "kyr_core:stone");
      fill({11, 9, 4}, {12, 9, 8}, "kyr_core:stone");
      // The second start is inside the fence's own node, which begins at 5.5, so place_of has to
      // find the free node before it.
      for (const double z : {3.0, 5.55}) {  // there it leans on the fence
        mob.state = "stand";
        mob.object.set_pos({3, 8.5, z});
        CHECK(world.sends(mob, {3, 8.5, 10}));
      }
    }};

const Test left_open{
    "a mob whose way ends right behind a gate shuts it all the same, before the sheep are out", [] {
      World world;
      fill({-4, 9, 6}, {10, 9, 6}, "kyr_fences:fence");
      set_node({3, 9, 6}, {"kyr_fences:fence_gate"});
      Mob& mob = world.put({3, 8.5, 3});
      CHECK(world.sends(mob, {3, 8.5, 7}) && mob.object.pos().z > 5);
      // The gate's point is the last but one here and gets no closing action, so only the delayed
      // closing after 8 seconds shuts it. 12 leave room for its repeated looks.
      world.anna.wait(12, 0.1);
      SAME(node_name({3, 9, 6}), "kyr_fences:fence_gate");
    }};

const Test targets{
    "a mob stops beside a solid target; without a way it just sets out", [] {
      World world;
      Mob& mob = world.put();
      set_node({3, 9, 8}, {"kyr_core:stone"});
      CHECK(mob.gopath({3, 9, 8}, {}, true));
      // The goal is on top of the stone, but the way ends on the ground before it.
      SAME(cat(*mob._target, " ", mob.waypoints.back().pos), "(3,10,8) (3,9,7)");

      mob.state = "stand";
      fill({6, 9, 6}, {10, 12, 10}, "kyr_core:stone");
      // A free place with stone all round: the target itself is open, and yet no way leads there.
      fill({8, 9, 8}, {8, 10, 8}, "air");
      CHECK(!mob.gopath({8, 8.5, 8}, {}, true));
      SAME(cat(mob.state, " ", mob.waypoints.size()), "walk 0");
      CHECK(!mob.gopath({3, 8.5, 9}, {}, true));  // it waits after a failure
      mob.state = "stand";
      mob.walk_chance = 0;
      world.anna.wait(31);
      CHECK(mob.gopath(mob.object.pos() + Vec{0, 0, 4}, {}, true));
    }};

const Test patience{
    "mobs set out one after the other, and only once", [] {
      World world;
      use_real_wall_time(true);  // as for a person, whose waiting passes at once
      world.anna.wait(5);
      Mob &first = world.put(), &second = world.put({5, 8.5, 3}), &third = world.put({7, 8.5, 3});
      const auto sets_out = [](Mob& mob, bool prioritised = false) {
        return mob.gopath({3, 8.5, 12}, {}, prioritised);
      };
      CHECK(sets_out(first));
      // The first is still on its way, which priority doesn't change. The second comes too soon
      // after the first, and the third may go only because it has priority; its request starts the
      // delay again, hence the wait of 5 seconds.
      CHECK(!sets_out(first, true) && !sets_out(second) && sets_out(third, true));
      world.anna.wait(5);
      CHECK(sets_out(second));
      second._kb_turn = true;
      second.walk_chance = 0;
      for (int i = 0; i < 250; ++i) {
        second.object.set_pos({5, 8.5, 3});
        world.anna.wait(0.1);
      }
      // Put back again and again, it has used up its 200 attempts. The loop lasts 25 seconds, less
      // than the 30 after a failure, so even with priority it isn't ready.
      SAME(cat(second.state, " ", second._target.has_value(), " ", second.ready_to_path(true)), "stand false false");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
