#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

struct State {
  std::string log;
};
PerGame<State> state;
constexpr Box body{-0.3, 0, -0.3, 0.3, 1.9, 0.3};

void define() {
  register_mob(":try:zombie",
      {
          .type = "monster",
          .collisionbox = body,
          .hp_min = 20,
          .hp_max = 20,
          .damage = 3,
          .attack_type = "dogfight",
          .reach = 2,
      });
  register_mob(":try:stalker",
      {
          .type = "monster",
          .collisionbox = body,
          .attack_type = "explode",
          .reach = 3,
          .explosion_strength = 3,
          .explosiontimer_reset_radius = 6,
      });
  register_mob(":try:archer",
      {
          .type = "monster",
          .collisionbox = body,
          .attack_type = "shoot",
          .arrow = "try:ball",
          .shoot_interval = 1,
          .shoot_offset = 1,
      });
  register_arrow(
      ":try:ball", {.velocity = 6, .hit_player = [](Object, Player player) { state->log += player.name(); }});
}

struct World {
  Game game;
  Hand anna{game, "anna"};
  explicit World(const char* griefing = "true")
      : game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"mobs_griefing", griefing}},
            .pass_errors_on = true,
            .define = define,
        }) {
    force_node({3, 9, 3});
    anna.go({3, 8.5, 9});
  }
  Mob& put(Name name, Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, name)); }
};

const Test melee{
    "a mob runs to its target and hits it again and again", [] {
      World world;
      Mob& mob = world.put("try:zombie");
      world.anna.wait(6);
      const double hurt = 20 - world.anna.player().health();
      CHECK(distance(mob.object.pos(), world.anna.player().pos()) < 3 && hurt >= 3);

      Mob& cow = world.put("try:zombie", mob.object.pos() + Vec{1, 0, 0});
      struct Row {
        double timer;
        bool wall;
        int hurt;
      };
      for (const Row& row : {Row{0.5, false, 0}, Row{2, false, 3}, Row{2, true, 0}}) {
        mob.object.set_pos({3, 8.5, 3});
        cow.object.set_pos({3, 8.5, 5});
        set_node({3, 9, 4}, {row.wall ? Name("kyr_core:stone") : Name("air")});
        mob.state = "attack";
        mob.attack = cow.object;
        mob.timer = row.timer;
        cow.health = 20;
        cow.invul_timestamp = 0;
        mob.do_states_attack(0.1);
        SAME(20 - cow.health, row.hurt);
        SAME(mob.timer<0.2, row.timer> 1);
      }
    }};

const Test no_cover{
    "who stands in gravel up to the waist is hit, too", [] {
      World world;
      Hand& anna = world.anna;
      anna.holds("kyr_core:gravel").turn(0, 90).place();
      CHECK(node_name(node_at(anna.player().pos() + Vec{0, 0.1, 0})) == "kyr_core:gravel");
      world.put("try:zombie");
      anna.wait(8);
      CHECK(anna.player().health() < 18);
    }};

const Test corner{
    "a mob on a table comes down to whom it hunts in the corner behind", [] {
      World world;
      Hand& anna = world.anna;
      for (int x = 1; x <= 5; ++x)
        for (int z = 6; z <= 10; ++z)
          for (int y = 9; y <= 11; ++y)
            if (x == 1 || x == 5 || z == 6 || z == 10) set_node({x, y, z}, {"kyr_core:stone"});
      set_node({3, 9, 9}, {"kyr_crafting_table:crafting_table"});
      anna.go({4.2, 8.5, 9.2});
      world.put("try:zombie", {2.7, 9.5, 9.2});
      anna.wait(8);
      CHECK(anna.player().health() < 18);
    }};

const Test seats{
    "who hits a rider hits what it sits on", [] {
      World world;
      Mob &mob = world.put("try:zombie"), &horse = world.put("try:zombie", {3, 8.5, 4});
      world.anna.player().attach(horse.object);
      mob.do_attack(world.anna.player());
      mob.timer = 2;
      mob.do_states_attack(0.1);
      CHECK(mob.attack == horse.object && horse.health == 17);
    }};

const Test fuse{
    "an exploding mob lights its fuse, which goes out when its target gets away", [] {
      World world;
      Mob& mob = world.put("try:stalker");
      kyr_explosions::explode({0, 0, 0}, 0);
      mob.do_attack(world.anna.player());
      const auto at = [&](double z, double seconds) {
        world.anna.go({3, 8.5, z});
        std::string answers;
        for (double t = 0; t < seconds - 0.01; t += 0.1)
          if (mob.do_states_attack(0.1)) return cat("gone at ", std::round(t * 10) / 10);
        return cat(mob.v_start, mob.object.texture_modifier().empty() ? "" : " bright");
      };
      SAME(at(7, 0.5), "false");
      SAME(at(5, 0.3), "true bright");
      SAME(at(8, 1), "true");
      SAME(at(9.5, 0.1), "false");
      SAME(at(5, 3), "gone at 1.5");
      CHECK(!mob.object && node_name({3, 8, 3}) == "air");
    }};

const Test blast{
    "where mobs may not grief, a blast hurts but leaves the land whole", [] {
      World world("false");
      Mob &stalker = world.put("try:stalker"), &near = world.put("try:zombie", {4, 8.5, 3}),
          &far = world.put("try:zombie", {3, 8.5, 7.5});
      stalker.do_attack(world.anna.player());
      stalker.v_start = true;
      stalker.timer = 5;
      stalker.allow_fuse_reset = false;
      CHECK(stalker.do_states_attack(0.1));
      CHECK(!stalker.object && node_name({3, 8, 3}) != "air");
      SAME(cat(near.health, " ", far.health), "4 20");

      near.health = far.health = 20;
      near.invul_timestamp = far.invul_timestamp = 0;
      entity_physics({2, 8.5, 3}, 1);
      SAME(cat(near.health, " ", far.health), "16 20");
      boom(far.object, {20, 8.5, 20}, 1);
      CHECK(!far.object);
    }};

const Test shooting{
    "a mob shoots at whom it has a clear line to", [] {
      World world;
      Mob& mob = world.put("try:archer");
      mob.pause_timer = 1000;
      mob.do_attack(world.anna.player());
      const auto shots = [&] {
        mob.timer = 5;
        for (int i = 0; i < 30 && mob.timer > 1; ++i) mob.do_states_attack(0.1);
        return std::ranges::count_if(all_entities(), [](Object o) { return o.is("try:ball"); });
      };
      for (int y = 9; y < 12; ++y)
        for (int x = 2; x < 5; ++x) set_node({x, y, 6}, {"kyr_core:stone"});
      SAME(shots(), 0);
      for (int y = 9; y < 12; ++y)
        for (int x = 2; x < 5; ++x) set_node({x, y, 6}, {"air"});
      SAME(shots(), 1);
      for (const Object ball : all_entities())
        if (ball.is("try:ball")) {
          const Vec v = ball.velocity();
          CHECK(v.z > 5.5 && v.z < 6.1 && std::abs(v.x) < 0.01 && ball[switch_] && *ball[_shooter] == mob.object);
          CHECK(*ball[_source_object] == mob.object);
        }
      mob.shoot_arrow = [](Mob&, Vec from, Vec way) { state->log += values(from, way.z > 0.9); };
      mob.object.set_pos({3, 8.5, 3});
      shots();
      SAME(state->log, "(3,9.45,3) true");
    }};

const Test strafing{
    "a mob that strafes runs around its target, and backs away when it must", [] {
      World world;
      Mob& mob = world.put("try:archer");
      mob.strafes = true;
      mob.avoid_distance = 8;
      mob.do_attack(world.anna.player());
      for (const bool avoids : {false, true}) {
        mob.shooter_avoid_enemy = avoids;
        mob.do_states_attack(0.1);
        SAME(cat(std::round(std::abs(mob.acc.x) * 100), " ", std::round(mob.acc.z * 100)), avoids ? "80 -7" : "80 0");
      }
    }};

const Test phases{
    "who can do both hits the near and shoots the far, or takes turns", [] {
      World world;
      Mob& mob = world.put("try:archer");
      SAME(mob.dogswitch(100), 0);
      mob.dogshoot_switch = 1;
      mob.dogshoot_count_max = 2;
      mob.dogshoot_count2_max = 1;
      std::string phases;
      for (int i = 0; i < 8; ++i) phases += cat(mob.dogswitch(1));
      SAME(phases, "11221112");
    }};

const Test ways{
    "a mob that hunts looks for a way around a wall, or breaks through", [] {
      const auto hunt = [](const char* griefing, bool is_closed) {
        World world(griefing);
        for (int x = -3; x < 10; ++x)
          for (int z = 0; z < 13; ++z)
            for (int y = 9; y < 12; ++y)
              if (z == 6 ? is_closed || x != 8 : x == -3 || x == 9 || z == 0 || z == 12)
                set_node({x, y, z}, {"kyr_core:stone"});
        Mob& mob = world.put("try:zombie");
        mob.pathfinding = 2;
        mob.view_range = 30;
        for (int i = 0; i < 300 && mob.object.pos().z < 7; ++i) {
          mob.target_time_lost = 0;
          if (mob.state != "attack") mob.do_attack(world.anna.player());
          world.anna.wait(0.1);
        }
        int whole = 0;
        for (int x = -2; x < 9; ++x) whole += node_name({x, 9, 6}) != "air";
        return cat(mob.object.pos().z >= 7 ? "came " : "stayed ", whole);
      };
      SAME(hunt("true", false), "came 10");
      SAME(hunt("false", true), "stayed 11");
      SAME(hunt("true", true), "came 10");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
