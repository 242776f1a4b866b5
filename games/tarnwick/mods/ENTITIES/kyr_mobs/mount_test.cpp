/*
 * Puts a player on a horse-like mob and checks how it is held in the saddle, steered, flown,
 * drowned in ponds and shot from. A World sets up the game, the player and the mob in that order;
 * a test then calls attach, presses keys through the Hand and reads the mob after some time. The
 * keys take effect only because the mob's do_custom calls drive or fly while it has a driver, so
 * tests for flight replace that function on their own mob.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_player/kyr_player.h"

namespace tarnwick::kyr_mobs {
namespace {

void define() {
  // Least and greatest health are both 30, so that a mob's health is known exactly from the start.
  register_mob(":try:horse",
      {
          .collisionbox = {-0.7, 0, -0.7, 0.7, 1.6, 0.7},
          .hp_min = 30,
          .hp_max = 30,
          .run_velocity = 4.4,
          .passive = true,
          .do_custom = [](Mob& mob, double seconds) -> std::optional<bool> {
            // Without a driver it leaves the step to the mob's ordinary behaviour; drive is for
            // ridden mobs.
            if (!mob.driver) return {};
            mob.drive("walk", "stand", false, seconds);
            return false;
          },
      });
}

// Members are initialised in the order they are declared: the hand needs the game, and the mob
// needs both the running game and a forced position, which the comma expression sees to first.
struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  Mob& mob;
  World() : mob((force_node({3, 9, 3}), *mob_of(add_entity({3, 8.5, 3}, "try:horse")))) {
    anna.go({4, 8.5, 4});
    mob.accel = 4;
    mob.max_speed_forward = 7;
    mob.max_speed_reverse = 2;
    mob.driver_attach_at = {0, 10, 0};
    mob.driver_scale = {0.5, 0.5, 1};
    mob.object.set_yaw(0);
    mob.set_yaw(0);
  }
  // Sums up both ends of the bond, the player's parent and the mob's driver, together with the
  // attached flag and the player's size. Seated that reads true true true 0.5, afterwards false
  // false false 1.
  std::string seat() {
    const Player player = anna.player();
    return values(player.parent() == mob.object, mob.driver == player, kyr_player::player_attached("anna"),
        player.properties().visual_size->x);
  }
};

const Test seats{
    "a rider sits until it gets off, leaves or dies, or the mob is taken away", [] {
      struct Row {
        void (*change)(World&);
      };
      for (const Row& row : {Row{[](World& w) { detach(w.anna.player()); }},
               Row{[](World& w) { w.anna.player().set_health(0); }}, Row{[](World& w) { w.mob.object.remove(); }}}) {
        World world;
        attach(world.mob, world.anna.player());
        SAME(world.seat(), "true true true 0.5");
        row.change(world);
        SAME(world.seat(), "false false false 1");
      }
      World world;
      attach(world.mob, world.anna.player());
      // This detaches the player directly, without looking for a place beside the mob, so the
      // driver can only be cleared by on_detach_child.
      world.anna.player().detach();
      CHECK(!world.mob.driver);
      attach(world.mob, world.anna.player());
      world.anna.leave();
      CHECK(!world.mob.driver);
    }};

const Test steering{
    "a rider steers with the keys: ahead and back, where they look, and up", [] {
      const struct {
        double look;
        std::initializer_list<Key> keys;
        double reverse;
        const char* speed;
      } rows[] = {
          {0, {Key::up}, 2, "0 7"},
          {90, {Key::up}, 2, "-7 0"},
          {0, {Key::down}, 2, "0 -2"},
          {0, {Key::down}, 0, "0 0"},
          {0, {}, 2, "0 0"},
      };
      for (const auto& row : rows) {
        World world;
        attach(world.mob, world.anna.player());
        // One usual step adds 20 * 0.1 * 4.4 * 0.385, about 3.4, less a drag of 0.02, so the limit
        // of 7 is reached in about three.
        world.mob.accel = 20;  // so strong that it gets as fast as it may
        // With a limit of 0, drive returns before it pushes a standing mob backwards.
        world.mob.max_speed_reverse = row.reverse;
        world.anna.turn(row.look, 0).keys(row.keys).wait(2);
        const Vec v = world.mob.object.velocity();
        SAME(cat(std::lround(v.x), " ", std::lround(v.z)), row.speed);
        world.anna.keys({}).wait(6);
        // An exact comparison holds because drive sets the speed to 0 as soon as it is less than
        // one step's drag.
        SAME(world.mob.object.velocity(), Vec(0, 0, 0));
      }
      World world;
      attach(world.mob, world.anna.player());
      // The highest point is taken over two seconds, since the leap would be over by the end. The
      // ground is at 8.5, so 9 is only passed by leaving it.
      const auto rises = [&world](std::initializer_list<Key> keys) {
        world.anna.turn(0, 0).keys(keys);
        double highest = 0;
        for (int step = 0; step < 20; ++step) {
          world.anna.wait(0.1);
          highest = std::max(highest, world.mob.object.pos().y);
        }
        return highest > 9;
      };
      CHECK(!rises({Key::up}));
      CHECK(rises({Key::up, Key::jump}));
    }};

const Test wings{
    "a rider of a creature with wings rises and sinks with the keys", [] {
      World world;
      Mob& mob = world.mob;
      // Differs from the registered function in the true for can_fly: height then follows the
      // keys, and gravity is cancelled while there is air below.
      mob.do_custom = [](Mob& mob, double seconds) -> std::optional<bool> {
        if (!mob.driver) return {};
        mob.drive("walk", "stand", true, seconds);
        return false;
      };
      attach(mob, world.anna.player());
      const auto rises = [&](std::initializer_list<Key> keys, double seconds) {
        const double before = mob.object.pos().y;
        world.anna.keys(keys).wait(seconds);
        return mob.object.pos().y - before;
      };
      CHECK(rises({Key::jump}, 3) > 5);
      // Lets it come to rest first: without keys it loses 0.1 of its climbing speed each usual
      // step, so from the most, 4, it needs 40 of them.
      world.anna.keys({}).wait(8);
      CHECK(rises({Key::sneak}, 1) < -2);
    }};

const Test liquids{
    "a ridden mob wades through water or swims, and burns in lava", [] {
      struct Way {
        double length, height, health;
      };
      // Fills a trench four nodes deep, right in the horse's way, and rides along it for nine
      // seconds. The surface is at 8.5 and the bottom at 4.5. Filled with stone it gives the dry
      // ride as a measure for the others.
      const auto ride = [](Name pond, int terrain_type) {
        World world;
        for (int x = 1; x <= 5; ++x)
          for (int z = 5; z <= 30; ++z)
            for (int y = 5; y <= 8; ++y) set_node({x, y, z}, {pond});
        const Object mount = world.mob.object;
        world.mob.terrain_type = terrain_type;
        attach(world.mob, world.anna.player());
        world.anna.turn(0, 0).keys({Key::up}).wait(9);
        // A mob that burnt to death has no object any more and must not be read, so the zeros
        // stand for its death.
        if (!mount) return Way{0, 0, 0};
        return Way{mount.pos().z - 3, mount.pos().y, world.mob.health};
      };
      constexpr Name ground = "kyr_core:stone", water = "kyr_core:water_source", lava = "kyr_core:lava_source";
      // Types 2 and 3 make drive call swim; any other has its speed cut to a quarter at each step
      // in a liquid.
      constexpr int land = 1, sea = 2, both = 3;
      const Way dry = ride(ground, land), wading = ride(water, land), burnt = ride(lava, land);
      // A height of 4.5 shows that it walks on the bottom, where drive still finds liquid at its
      // head and goes on slowing it.
      CHECK(wading.length < dry.length * 0.8 && wading.height == 4.5 && wading.health == 30);
      for (const int swims : {sea, both}) {
        const Way way = ride(water, swims);
        SAME(values(way.length, way.height, way.health), values(dry.length, 8.5, 30));
      }
      SAME(burnt.health, 0);
    }};

const Test flight{
    "a rider flies where it looks, and shoots", [] {
      World world;
      Mob& mob = world.mob;
      mob.do_custom = [](Mob& mob, double) -> std::optional<bool> {
        if (!mob.driver) return {};
        fly(mob, 5, true, "try:horse", "walk", "stand");
        return false;
      };
      attach(mob, world.anna.player());
      world.anna.turn(0, 0).keys({Key::up}).wait(2);
      const Vec up = mob.object.pos();
      // Looking level along z at speed 5, with 2 added upwards, two seconds lead from 8.5 to about
      // 12.5 in height and from 3 to about 13 in z.
      CHECK(up.y > 10 && up.z > 10);
      // Each call of fly shoots while both keys are held, so a longer wait would add more entities
      // than the one shot counted below.
      world.anna.keys({Key::up, Key::dig, Key::sneak}).wait(0.1);
      SAME(all_entities().size(), 2);
      SAME(all_entities().back().velocity(), Vec{0, 0, 6});
      // With neither up nor down held, fly lets it sink at 2 until it stands on the ground.
      world.anna.keys({}).wait(2);
      SAME(mob.object.pos().y, 8.5);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
