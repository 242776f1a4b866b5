#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr Box body{-0.4, 0, -0.4, 0.4, 1.4, 0.4};

void define() {
  register_mob(":try:cow", {.type = "animal", .collisionbox = body, .fear_height = 4, .follow = {"kyr_core:apple"}});
  register_mob(":try:wolf", {.type = "animal", .collisionbox = body});
  register_mob(
      ":try:fish", {.collisionbox = {-0.2, 0, -0.2, 0.2, 0.8, 0.2}, .fly = true, .fly_in = {"kyr_core:water_source"}});
  register_node(":try:carpet", ItemDef{.groups = {{"carpet", 1}}});
  register_node(":try:wall", ItemDef{.groups = {{"wall", 1}}});
}

// A mob at 3, 3 on the flat land looks to +z; one step before it lies z = 4.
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
    anna.go({12, 8.5, 12});
  }
  Mob& put(Name name, Vec pos = {3, 8.5, 3}) {
    Mob& mob = *mob_of(add_entity(pos, name));
    mob.object.set_yaw(0);
    mob.set_yaw(0);
    return mob;
  }
};

void dig_pit(int depth, Name floor) {
  for (int y = 8; y > 2; --y) set_node({3, y, 4}, {y > 8 - depth ? Name("air") : floor});
}

const Test drops{
    "a mob stops before deep drops and what would hurt it, unless it stands in worse", [] {
      struct Row {
        int depth;
        Name floor;
        double fear, jump_height;
        const char* answer;
      };
      constexpr Name stone = "kyr_core:stone", lava = "kyr_core:lava_source", water = "kyr_core:water_source";
      World world;
      for (const Row& row : {Row{2, stone, 4, 400, ""}, Row{3, stone, 4, 400, "drop of 4"}, Row{3, stone, 4, 0, ""},
               Row{5, stone, 4, 0, "free fall"}, Row{5, stone, 0, 0, ""}, Row{1, lava, 4, 0, "kyr_core:lava_source"},
               Row{1, water, 4, 0, "kyr_core:water_source"}}) {
        Mob& mob = world.put("try:cow");
        dig_pit(row.depth, row.floor);
        mob.fear_height = row.fear;
        mob.jump_height = row.jump_height;
        SAME(mob.is_at_cliff_or_danger(), row.answer);
        SAME(mob.is_at_water_danger(), row.floor == water ? water : Name());
        mob.standing_in = lava;
        SAME(mob.is_at_cliff_or_danger(), row.floor == lava || row.floor == water ? "" : row.answer);
        mob.standing_in = water;
        SAME(mob.is_at_water_danger(), "");
        mob.standing_in = "air";
        mob.breath_max = -1;
        SAME(mob.is_at_water_danger(), "");
      }
    }};

const Test gaps{
    "a mob sees whether it can jump over a gap", [] {
      World world;
      for (int wide = 0; wide < 4; ++wide) {
        Mob& mob = world.put("try:cow");
        for (int y = 8; wide && y > 2; --y) set_node({3, y, 3 + wide}, {"air"});
        SAME(mob.can_jump_cliff(), wide == 1);
        SAME(mob.is_at_cliff_or_danger(), wide > 1 ? "free fall" : "");
      }
    }};

const Test jumps{
    "a mob jumps onto blocks, but neither onto thin ones nor over fences", [] {
      struct Row {
        Name in, front, over;
        void (*change)(Mob&);
        const char* jumps;
      };
      const auto same = [](Mob&) {};
      World world;
      for (const Row& row :
          {Row{"air", "kyr_core:stone", "air", same, "true 4.3"}, Row{"air", "air", "air", same, "false 0"},
              Row{"air", "air", "air", [](Mob& m) { m.walk_chance = 0; }, "true 4.3"},
              Row{"air", "kyr_core:stone", "air", [](Mob& m) { m.jump = false; }, "false 0"},
              Row{"air", "kyr_core:stone", "air", [](Mob& m) { m.order = "stand"; }, "false 0"},
              Row{"air", "kyr_core:stone", "kyr_core:stone", same, "false 0"},
              Row{"air", "kyr_core:stone", "kyr_core:stone", [](Mob& m) { m.do_attack(m.object); }, "true 4.3"},
              Row{"air", "kyr_core:snow", "air", same, "false 0"}, Row{"air", "try:carpet", "air", same, "false 0"},
              Row{"air", "kyr_fences:fence", "air", same, "false 0 fence"},
              Row{"air", "try:wall", "air", same, "false 0 fence"},
              Row{"kyr_core:water_source", "kyr_core:stone", "air", same, "true 6.45"},
              Row{"air", "air", "air",
                  [](Mob& m) {
                    m._can_jump_cliff = true;
                    m.object.set_velocity({0, 0, 1});
                  },
                  "true 4.73"}}) {
        set_node({3, 9, 3}, {row.in});
        set_node({3, 9, 4}, {row.front});
        set_node({3, 10, 4}, {row.over});
        Mob& mob = world.put("try:cow");
        row.change(mob);
        const bool jumped = mob.do_jump();
        SAME(cat(jumped, " ", mob.object.velocity().y, mob.facing_fence ? " fence" : ""), row.jumps);
      }
      set_node({3, 9, 3}, {"air"});
      set_node({3, 9, 4}, {"kyr_core:stone"});
      Mob& mob = world.put("try:cow");
      std::string all;
      for (int i = 0; i < 5; ++i) {
        all += cat(mob.do_jump(), " ");
        mob.object.set_velocity({0, 0, 0});
      }
      SAME(all, "true true true false true ");  // it has turned after the fourth
    }};

const Test sight{
    "mobs look through what they could walk through", [] {
      World world;
      for (const auto& [between, sees] : {std::pair("air", true), {"kyr_flowers:poppy", true},
               {"kyr_core:water_source", true}, {"kyr_core:stone", false}}) {
        Mob &mob = world.put("try:cow"), &other = world.put("try:wolf", {3, 8.5, 7});
        for (const int y : {9, 10})
          for (int x = 2; x < 5; ++x) set_node({x, y, 5}, {Name(between)});
        SAME(mob.can_see({3, 9.5, 3}, {3, 9.5, 7}), sees);
        mob.attack = other.object;
        SAME(mob.target_visible(mob.object.pos()), sees);
      }
    }};

const Test following{
    "an animal comes to who holds what it likes, and keeps a little away", [] {
      World world;
      Mob& mob = world.put("try:cow");
      mob.walk_chance = 1;
      world.anna.go({3, 8.5, 11}).holds(ItemStack("kyr_core:apple"));
      world.anna.wait(8);
      CHECK(mob.following == world.anna.player());
      const double apart = distance(mob.object.pos(), world.anna.player().pos());
      CHECK(apart > 2 && apart < 4);
      invis().insert("anna");
      world.anna.wait(0.3);
      CHECK(!mob.following);
      invis().clear();
      world.anna.wait(0.3);
      CHECK(mob.following);
      world.anna.holds(ItemStack());
      world.anna.wait(0.3);
      CHECK(!mob.following);
      mob.type = "npc";
      mob.owner = "anna";
      mob.order = "follow";
      world.anna.wait(0.3);
      CHECK(mob.following);
      mob.owner = "bert";
      world.anna.wait(0.3);
      CHECK(!mob.following);
    }};

const Test fleeing{
    "a mob runs from what it fears, when it sees it", [] {
      World world;
      Mob &mob = world.put("try:cow"), &wolf = world.put("try:wolf", {3, 8.5, 7});
      wolf.pause_timer = 100;
      mob.runaway_from = {"try:wolf"};
      for (int x = 0; x < 7; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"kyr_core:stone"});
      mob.walk_chance = 0;
      world.anna.wait(0.5);
      SAME(mob.state, "stand");
      for (int x = 0; x < 7; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"air"});
      world.anna.wait(3);
      SAME(mob.state, "runaway");
      CHECK(mob.object.pos().z < 0);
      mob.state = "stand";
      mob.runaway_from = {"player"};
      mob.owner = "anna";
      world.anna.go(mob.object.pos() + Vec{0, 0, 3}).wait(0.5);
      SAME(mob.state, "stand");
    }};

const Test eating{
    "a mob eats what grows, unless its kind or the world objects", [] {
      struct Row {
        const char *griefing, *left;
        std::optional<bool> answer;
      };
      for (const Row& row : {Row{"true", "kyr_core:dirt", {}}, Row{"true", "kyr_core:dirt", true},
               Row{"true", "kyr_core:stone", false}, Row{"false", "kyr_core:stone", {}}}) {
        World world(row.griefing);
        set_node({3, 8, 3}, {"kyr_core:stone"});
        Mob& mob = world.put("try:cow");
        mob.order = "stand";
        mob.replace_rate = 1;
        mob.replace_what = {{"kyr_core:stone", "kyr_core:dirt", -1}};
        mob.replace_delay = 0.5;
        mob.on_replace = [answer = row.answer](Mob&) { return answer; };
        world.anna.wait(3);
        SAME(node_name({3, 8, 3}), row.left);
      }
    }};

const Test bitten{
    "a mob eats nothing that was put in place of its food meanwhile", [] {
      World world("true");
      set_node({3, 8, 3}, {"kyr_core:stone"});
      Mob& mob = world.put("try:cow");
      mob.order = "stand";
      mob.replace_rate = 1;
      mob.replace_what = {{"kyr_core:stone", "kyr_core:dirt", -1}};
      mob.replace_delay = 0.5;
      static bool bites;
      bites = false;
      mob.on_replace = [] {
        bites = true;
        return true;
      };
      for (int step = 0; step < 30 && !bites; ++step) world.anna.wait(0.1);
      SAME(values(bites, node_name({3, 8, 3})), values(true, "kyr_core:stone"));
      set_node({3, 8, 3}, {"kyr_core:diamondblock"});
      world.anna.wait(0.6);
      SAME(node_name({3, 8, 3}), "kyr_core:diamondblock");
    }};

const Test flops{
    "a fish on land flops about until it is back in the water", [] {
      World world;
      Mob& fish = world.put("try:fish");
      fish.hp_max = fish.health = 100;
      double highest = 0;
      for (int i = 0; i < 25; ++i) {
        world.anna.wait(0.1);
        highest = std::max(highest, fish.object.pos().y);
      }
      SAME(fish.state, "flop");
      CHECK(highest > 9);
      for (int x = 2; x <= 4; ++x)
        for (int z = 2; z <= 4; ++z)
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
      fish.object.set_pos({3, 7.5, 3});
      fish.walk_chance = 0;
      world.anna.wait(2);
      SAME(values(fish.state, fish.object.acceleration()), "stand (0,0,0)");
    }};

const Test herds{
    "a herd looks the same way; those in love go to each other", [] {
      World world;
      Mob &mob = world.put("try:cow"), &other = world.put("try:cow", {3, 8.5, 9}),
          &wolf = world.put("try:wolf", {3, 8.5, 8});
      other.object.set_yaw(1);
      wolf.object.set_yaw(2);
      mob.check_herd(2);
      other.check_herd(1);
      SAME(*mob.target_yaw, 0);
      mob.check_herd(1);
      SAME(*mob.target_yaw, 1);
      mob.horny = other.horny = true;
      mob.check_herd(4);
      CHECK(mob.acc.z > 0.1 && *mob.target_yaw < 0.1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
