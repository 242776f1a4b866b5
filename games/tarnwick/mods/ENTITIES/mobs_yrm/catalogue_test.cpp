#include "engine/client/seen.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

struct World {
  Game game{"tarnwick"};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    anna.go({9, 8.5, 9});
  }
  Mob& put(Name mob, Vec pos = {3, 8.5, 3}) { return *kyr_mobs::mob_of(add_entity(pos, mob)); }
  // It is gone from memory while nobody is near.
  void sleep_and_wake() {
    anna.go({9, 8.5, 300}).wait(3);
    anna.go({9, 8.5, 9}).wait(0.1);
  }
  ItemStack click(Mob& mob, const ItemStack& with) {
    anna.go(mob.object.pos() + Vec{0, 0, 2}).holds(with).aim(mob.object).place();
    return anna.player().wielded();
  }
};

int count(Name entity) {
  return static_cast<int>(std::ranges::count_if(all_entities(), [entity](Object object) { return object.is(entity); }));
}

const Test complete{
    "what creatures drop, eat and shoot is there, and each lives through its first steps", [] {
      World world;
      for (const MobDef* def : std::vector<MobDef*>(kyr_mobs::registered_mobs())) {
        std::string missing;
        for (const MobDrop& drop : def->drops)
          if (!ItemStack(drop.name).known()) missing += cat(drop.name, " ");
        for (const Name worn : def->may_wear)
          if (!ItemStack(worn).known()) missing += cat(worn, " ");
        for (const Name food : def->follow)
          if (!ItemStack(food).known()) missing += cat(food, " ");
        if (!def->arrow.empty() && !find_entity_def(def->arrow)) missing += cat(def->arrow, " ");
        if (!find_item(def->name)) missing += "egg";
        SAME(cat(def->name, " ", missing), cat(def->name, " "));
        Mob& mob = world.put(def->name, {3, 9.5, 3});
        mob.passive = true;
        world.anna.wait(0.3);
        mob.object.remove();
      }
    }};

const Test farm{
    "cows give milk, sheep give wool until they have eaten grass", [] {
      World world;
      Mob &cow = world.put("mobs_yrm:cow"), &sheep = world.put("mobs_yrm:sheep", {5, 8.5, 3});
      SAME(world.click(cow, {"kyr_buckets:bucket_empty"}).name, "kyr_mobitems:milk_bucket");
      SAME(world.click(cow, {"kyr_buckets:bucket_empty", 3}).count, 2);
      CHECK(world.click(sheep, {"kyr_tools:shears"}).wear > 0);
      SAME(values(sheep.gotten, sheep.drops.size()), "true 1");
      SAME(engine::condition_of(sheep.object), "shorn");
      SAME(world.click(sheep, {"kyr_tools:shears"}).wear, 0);
      const Pos grass = node_at(sheep.object.pos()).below();
      set_node(grass, {"kyr_core:dirt_with_grass"});
      for (const Pos side : {Pos{1, 1, 0}, {-1, 1, 0}, {0, 1, 1}, {0, 1, -1}}) {
        set_node(grass + side, {"kyr_core:glass"});
        set_node(grass + side.above(), {"kyr_core:glass"});
      }
      sheep.object.set_pos(Vec(grass) + Vec{0, 0.5, 0});
      for (int seconds = 0; seconds < 1200 && sheep.gotten; ++seconds) world.anna.wait(1);
      SAME(values(sheep.gotten, sheep.drops.size(), sheep.worn_textures[0]), "false 2 mobs_yrm_sheep_fur.png");
    }};

const Test in_snow{
    "a shorn sheep finds grass under snow, and leaves enough of it", [] {
      World world;
      const Pos ground{3, 8, 3};
      for (const Pos at : {ground, ground + Pos{1, 0, 0}, ground + Pos{0, 0, 1}, ground + Pos{1, 0, 1}})
        for (const auto& [up, name] : {std::pair{0, "kyr_core:dirt_with_grass"}, {1, "kyr_core:snow"}})
          set_node(at.above(up), {name});
      SAME(node_name(ground), "kyr_core:dirt_with_grass_snow");
      Mob& sheep = world.put("mobs_yrm:sheep", {3, 8.7, 3});
      world.click(sheep, {"kyr_tools:shears"});
      for (int x = 2; x <= 5; ++x)
        for (int z = 2; z <= 5; ++z)
          if (x == 2 || x == 5 || z == 2 || z == 5)
            for (const int y : {9, 10}) set_node({x, y, z}, {"kyr_core:glass"});
      sheep.object.set_pos({3.5, 8.7, 3.5});
      CHECK(sheep.gotten);
      for (int seconds = 0; seconds < 1200 && sheep.gotten; ++seconds) world.anna.wait(1);
      CHECK(!sheep.gotten);
      world.anna.wait(2);
      SAME(node_name(ground), "kyr_core:dirt_with_grass_snow");
    }};

const Test dyed{
    "a sheep has the colour of the last dye, and so have its wool and its lambs", [] {
      World world;
      Mob& first = world.put("mobs_yrm:sheep");
      SAME(world.click(first, {"kyr_dye:blue", 2}).count, 1);
      SAME(world.click(first, {"kyr_dye:blue"}).count, 1);  // it is blue already
      SAME(engine::condition_of(first.object), "blue");
      SAME(world.click(first, {"kyr_cocoas:cocoa_beans"}).name, "");
      const Object second = world.put("mobs_yrm:sheep", {4, 8.5, 3}).object;
      world.click(*kyr_mobs::mob_of(second), {"kyr_dye:brown"});
      for (const Object sheep : {first.object, second})
        world.click(*kyr_mobs::mob_of(sheep), {"kyr_farming:wheat_item"});
      world.anna.wait(8);
      world.click(*kyr_mobs::mob_of(second), {"kyr_tools:shears"});
      int lambs = 0, wool = 0;
      for (const Object object : all_entities()) {
        const Mob* mob = kyr_mobs::mob_of(object);
        if (mob && mob->child) lambs += mob->drops[1].name == "kyr_wool:brown";
        if (const std::string* item = object[item_entity::itemstring]) wool += contains(*item, "kyr_wool:brown");
      }
      SAME(cat(lambs, " ", wool > 0), "1 true");
    }};

const Test meals{
    "a villager eats bread and nothing else, also when it has stopped following", [] {
      World world;
      Mob& villager = world.put("mobs_yrm:villager");
      SAME(world.click(villager, {"kyr_tools:sword_diamond"}).name, "kyr_tools:sword_diamond");
      world.click(villager, {});
      CHECK(!villager.horny);
      SAME(world.click(villager, {"kyr_farming:bread"}).name, "");
      CHECK(villager.horny);
    }};

const Test shorn{
    "a snow golem stays without its pumpkin when it wakes again", [] {
      World world;
      Mob& golem = world.put("mobs_yrm:snowman");
      CHECK(world.click(golem, {"kyr_tools:shears"}).wear > 0);
      world.sleep_and_wake();
      for (const Object object : all_entities())
        if (object.is("mobs_yrm:snowman")) SAME(object.properties().textures[6], "blank.png");
      SAME(count("mobs_yrm:snowman"), 1);
    }};

const Test slimes{
    "a big slime falls apart into smaller ones", [] {
      World world;
      Mob& slime = world.put("mobs_yrm:slime_big", {3, 9, 3});
      slime.damage_mob("fall", 100);
      const int small = count("mobs_yrm:slime_small");
      CHECK(small >= 2 && small <= 4);
    }};

const Test guards{
    "a golem whose foe stands behind a fence fights the one that beats it meanwhile", [] {
      World world;
      world.anna.line("clock 0.9");
      const Vec pen{3, 8.5, 11};
      for (const int ring : {1, 4})
        for (int x = -ring; x <= ring; ++x)
          for (int z = -ring; z <= ring; ++z)
            if (std::abs(x) == ring || std::abs(z) == ring) set_node(Pos{3 + x, 9, 11 + z}, {"kyr_fences:fence"});
      Mob &golem = world.put("mobs_yrm:iron_golem"), &penned = world.put("mobs_yrm:zombie", pen);
      for (int i = 0; i < 100 && golem.attack != penned.object; ++i) world.anna.wait(0.1);
      CHECK(golem.attack == penned.object);
      world.anna.wait(10);
      const Object other = world.put("mobs_yrm:zombie", golem.object.pos() + Vec{2, 0, 0}).object;
      for (int i = 0; i < 300 && other; ++i) world.anna.wait(0.1);
      CHECK(!other && golem.health > 80);
    }};

const Test beside_wolves{
    "wild wolves take no side when a golem fights zombies beside them", [] {
      World world;
      world.anna.line("clock 0");
      Mob& golem = world.put("mobs_yrm:iron_golem");
      for (const double x : {2, 4}) world.put("mobs_yrm:wolf", {x, 8.5, 5});
      for (const double x : {1, 3, 5}) world.put("mobs_yrm:zombie", {x, 8.5, 1});
      for (int i = 0; i < 300 && count("mobs_yrm:zombie") > 0; ++i) world.anna.wait(0.1);
      const double left = golem.health;
      world.anna.wait(10, 0.1);
      SAME(values(count("mobs_yrm:zombie"), count("mobs_yrm:wolf"), golem.health), values(0, 2, left));
    }};

const Test set_on_golem{
    "a golem strikes back at the dog that somebody has set on it", [] {
      World world;
      Mob &dog = world.put("mobs_yrm:wolf"), &golem = world.put("mobs_yrm:iron_golem", {3, 8.5, 9});
      for (int i = 0; i < 60 && !dog.tamed; ++i) {
        world.click(dog, {"kyr_mobitems:bone"});
        world.anna.wait(0.1);
      }
      const Object bitten = golem.object, biter = dog.object;
      world.anna.holds({}).go(bitten.pos() + Vec{0, 0, 2}).aim(bitten).hit();
      for (int i = 0; i < 300 && biter; ++i) {
        const Vec beside = bitten.pos() + Vec{0, 0, 12};
        world.anna.go(beside).wait(0.1);
      }
      CHECK(bitten && !biter);
    }};

const Test by_the_sea{
    "an iron golem doesn't stroll into the sea, and comes out of it", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}}});
      Hand anna(game, "anna");
      for (const int x : {-20, 0, 20})
        for (const int z : {-20, 0, 20}) force_node({x, 9, z});
      constexpr int shore = 5, sea = 14;
      for (int x = -sea; x <= sea; ++x)
        for (int z = -sea; z <= sea; ++z)
          for (int y = 5; y <= 8 && std::max(std::abs(x), std::abs(z)) > shore; ++y)
            set_node({x, y, z}, {"kyr_core:water_source"});
      anna.go({0, 8.5, 4});
      Object golem = add_entity({0, 8.5, 0}, "mobs_yrm:iron_golem");
      const auto is_ashore = [&golem] {
        const Vec pos = golem.pos();
        return pos.y > 8 && std::max(std::abs(pos.x), std::abs(pos.z)) < shore + 1;
      };
      for (int i = 0; i < 300; ++i) {
        anna.wait(1);
        CHECK(is_ashore());
      }
      golem.set_pos({9, 7, 0});
      for (int i = 0; i < 60 && !is_ashore(); ++i) anna.wait(1);
      CHECK(is_ashore());
    }};

const Test post{
    "an iron golem goes back to its post after a long chase, but opens no gate on its way", [] {
      for (const bool is_penned : {false, true}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}}});
        Hand anna(game, "anna");
        for (const int x : {-8, 8, 24})
          for (const int z : {-8, 8}) force_node({x, 9, z});
        constexpr Pos chest{0, 10, 0}, arm{0, 0, 1};
        for (const Pos part : {chest, chest.below(), chest + arm, chest - arm}) set_node(part, {"kyr_core:ironblock"});
        anna.go({2, 8.5, 0}).holds("kyr_farming:pumpkin_face").aim(chest, {0, 1, 0}).place();
        const std::vector<Object> all = all_entities();
        const Object golem = *std::ranges::find_if(all, [](Object one) { return one.is("mobs_yrm:iron_golem"); });
        anna.wait(5);
        // It chases whoever strikes it, until they are dead.
        anna.holds({}).aim(golem).hit();
        for (int i = 0; i < 300 && golem.pos().x < 20; ++i) anna.go({golem.pos().x + 4, 8.5, 0}).wait(0.1);
        for (int i = 0; i < 100 && anna.player().health() > 0; ++i) anna.wait(0.1);
        const Pos there = node_at(golem.pos()), gate = there - Pos{4, 0, 0};
        CHECK(anna.player().health() == 0 && there.x >= 20);
        for (int x = -4; x <= 4 && is_penned; ++x)
          for (int z = -4; z <= 4; ++z)
            if (std::abs(x) == 4 || std::abs(z) == 4) set_node(there + Pos{x, 0, z}, {"kyr_fences:fence"});
        if (is_penned) set_node(gate, {"kyr_fences:fence_gate", 1});
        const Node shut = get_node(gate);
        bool is_back = false, has_opened = false;
        for (int i = 0; i < 80 && !is_back; ++i) {
          anna.wait(1);
          is_back = golem.pos().x < 4;
          has_opened = has_opened || get_node(gate).name != shut.name;
        }
        SAME(values(is_back, has_opened), values(!is_penned, false));
      }
    }};

const Test golems{
    "blocks below a pumpkin become a golem when they have its shape", [] {
      World world;
      const auto builds = [&](std::initializer_list<Pos> body, Name block, Name golem) {
        for (const Pos pos : body) set_node(pos, {block});
        remove_node({3, 11, 3});
        world.anna.go({5, 8.5, 5}).holds("kyr_farming:pumpkin_face").aim({3, 10, 3}, {0, 1, 0}).place();
        return cat(count(golem), " ", node_name({3, 11, 3}));
      };
      constexpr Name iron = "kyr_core:ironblock", snow = "kyr_core:snowblock";
      SAME(builds({{3, 10, 3}, {3, 9, 3}, {2, 10, 3}}, iron, "mobs_yrm:iron_golem"), "0 kyr_farming:pumpkin_face");
      SAME(builds({{4, 10, 3}}, iron, "mobs_yrm:iron_golem"), "1 air");
      for (Object object : all_entities())
        if (object.is("mobs_yrm:iron_golem")) object.remove();  // it stands where the next one is built
      SAME(builds({{3, 10, 3}, {3, 9, 3}}, snow, "mobs_yrm:snowman"), "1 air");
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
