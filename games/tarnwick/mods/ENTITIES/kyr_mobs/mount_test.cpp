#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_player/kyr_player.h"

namespace tarnwick::kyr_mobs {
namespace {

void define() {
  register_mob(":try:horse",
      {
          .collisionbox = {-0.7, 0, -0.7, 0.7, 1.6, 0.7},
          .hp_min = 30,
          .hp_max = 30,
          .run_velocity = 4.4,
          .passive = true,
          .do_custom = [](Mob& mob, double seconds) -> std::optional<bool> {
            if (!mob.driver) return {};
            mob.drive("walk", "stand", false, seconds);
            return false;
          },
      });
}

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
        world.mob.accel = 20;  // so strong that it gets as fast as it may
        world.mob.max_speed_reverse = row.reverse;
        world.anna.turn(row.look, 0).keys(row.keys).wait(2);
        const Vec v = world.mob.object.velocity();
        SAME(cat(std::lround(v.x), " ", std::lround(v.z)), row.speed);
        world.anna.keys({}).wait(6);
        SAME(world.mob.object.velocity(), Vec(0, 0, 0));
      }
      World world;
      attach(world.mob, world.anna.player());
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
      world.anna.keys({}).wait(8);
      CHECK(rises({Key::sneak}, 1) < -2);
    }};

const Test liquids{
    "a ridden mob wades through water or swims, and burns in lava", [] {
      World world;
      Mob& mob = world.mob;
      attach(mob, world.anna.player());
      world.anna.keys({});
      const auto cross = [&](Name liquid, int terrain_type, double rises) {
        for (int y = 8; y < 11; ++y) set_node({3, y, 3}, {liquid});
        mob.terrain_type = terrain_type;
        mob.object.set_pos({3, 9, 3});
        mob.object.set_velocity({0, rises, 4.12});
        mob.drive("walk", "stand", false, 0.6);
        const Vec v = mob.object.velocity();
        return cat(v.z, " ", v.y, " ", mob.object.acceleration().y);
      };
      constexpr Name water = "kyr_core:water_source", lava = "kyr_core:lava_source";
      SAME(cross(water, 1, 0), "1 0 -9.8");
      SAME(cross(water, 3, -1), "4 -1 20");
      SAME(cross(water, 3, 1), "4 1 5");
      SAME(cross(water, 2, 7), "4 5 0");
      SAME(mob.health, 30);
      cross(lava, 1, 0);
      SAME(mob.health, 30);
      cross(lava, 1, 0);
      SAME(mob.health, 22);
    }};

const Test flight{
    "a rider flies where it looks, and shoots", [] {
      World world;
      Mob& mob = world.mob;
      attach(mob, world.anna.player());
      world.anna.turn(0, 0).keys({Key::up, Key::dig, Key::sneak});
      fly(mob, 5, true, "try:horse", "walk", "stand");
      SAME(mob.object.velocity(), Vec{0, 2, 5});
      SAME(all_entities().size(), 2);
      SAME(all_entities().back().velocity(), Vec{0, 0, 6});
      world.anna.keys({});
      fly(mob, 5, true, "try:horse", "walk", "stand");
      SAME(mob.object.velocity(), Vec{0, -2, 0});
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
