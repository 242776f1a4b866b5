#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr Pos at{3, 9, 3};

void define() {
  register_mob(
      ":mobs_yrm:zombie", {.type = "monster", .textures = {{"a.png"}}, .collisionbox = {-0.3, 0, -0.3, 0.3, 1.5, 0.3}});
  register_mob(":extra_mobs:cod",
      {
          .type = "animal",
          .textures = {{"a.png"}},
          .collisionbox = {-0.3, 0, -0.3, 0.3, 0.8, 0.3},
          .fly_in = {"kyr_core:water_source"},
      });
  register_mob(":try:giant",
      {
          .type = "monster",
          .can_spawn = [](Vec pos) { return pos.x > 0; },
          .textures = {{"a.png"}},
          .collisionbox = {-0.9, 0, -0.9, 0.9, 1.4, 0.9},
      });
  register_entity(":try:cart", {});
  const auto slab = [](double y0, double y1) {
    return ItemDef{.draw = Draw::boxes, .node_box = {{-0.5, y0, -0.5, 0.5, y1, 0.5}}};
  };
  register_node(":try:low_slab", slab(-0.5, 0));
  register_node(":try:high_slab", slab(0, 0.5));
}

const Test room{
    "a mob comes where it fits, also under a slab", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      force_node(at);
      const struct {
        Name mob, feet, head;
        bool fits;
      } rows[] = {
          {"zombie", "air", "air", true},
          {"mobs_yrm:zombie", "air", "try:high_slab", true},
          {"zombie", "air", "try:low_slab", false},
          {"zombie", "try:high_slab", "air", false},
          {"zombie", "air", "kyr_core:water_source", false},
          {"cod", "kyr_core:water_source", "air", true},
          {"cod", "kyr_core:stone", "air", false},
          {"try:giant", "air", "try:high_slab", true},  // beside it, the layer is free
          {"try:giant", "kyr_flowers:tallgrass", "air", true},
          {"try:cart", "air", "air", false},
          {"nobody", "air", "air", false},
          {"", "air", "air", false},
      };
      for (const auto& row : rows) {
        set_node(at, {row.feet});
        set_node(at.above(), {row.head});
        for (const Vec feet : {Vec(at), Vec(at) - Vec{0, 0.5, 0}}) {
          Object mob = spawn(feet, row.mob);
          const std::string what = cat(row.mob, " in ", row.feet, " and ", row.head, ": ");
          SAME(values(what, bool(mob)), values(what, row.fits));
          mob.remove();
        }
      }
      CHECK(!spawn({-3, 9, 3}, "try:giant"));
    }};

const Test leaving{
    "a mob that nobody needs goes after a while far from all players", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      force_node(at);
      const struct {
        const char* what;
        void (*change)(Mob&);
        bool goes;
      } rows[] = {
          {"nothing", [](Mob&) {}, true},
          {"kept", [](Mob& mob) { mob.can_despawn = false; }, false},
          {"named", [](Mob& mob) { mob.nametag = "Bob"; }, false},
          {"attacks", [](Mob& mob) { mob.state = "attack"; }, false},
          {"follows", [](Mob& mob) { mob.following = mob.object; }, false},
          {"tame", [](Mob& mob) { mob.tamed = true; }, false},
          {"bred", [](Mob& mob) { mob.persistent = true; }, false},
      };
      for (const auto& row : rows) {
        Mob& mob = *mob_of(spawn(at, "zombie"));
        row.change(mob);
        SAME(cat(row.what, " ", mob.check_despawn(at, 58)), cat(row.what, " ", row.goes));
        mob.object.remove();
      }

      int marked = 0;
      for (int i = 0; i < 200; ++i) {
        Mob& mob = *mob_of(spawn(at, "zombie"));
        CHECK(!mob.check_despawn(at, 40) && !mob.despawn_immediately);
        CHECK(!mob.check_despawn(at, 10));
        marked += mob.despawn_immediately;
        SAME(mob.check_despawn(at, 0.1), mob.despawn_immediately);
        mob.object.remove();
      }
      CHECK(marked > 30 && marked < 90);
    }};

const Test commands{
    "those who test can make mobs of their own kind", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      set_privileges("anna", {"interact", "debug"});
      anna.go({3, 8.5, 3});
      anna.wait(0.1);
      SAME(anna.say("/spawn_mob zombie:var<health=NUM5>::foo<health=7>::var<passive=true>::var<owner=Bob>::var<x>:"),
          "zombie spawned at (3,8.5,3)");
      const Mob& mob = *mob_of(all_entities().at(0));
      SAME(values(mob.health, mob.passive, mob.owner), "5 true Bob");
      std::vector<std::string> warnings;
      for (const LogLine& line : log_lines())
        if (line.level == Level::warning) warnings.push_back(line.text);
      const auto warned = [&](std::string_view text) { return std::ranges::find(warnings, text) != warnings.end(); };
      CHECK(warned("anna couldn't modify zombie at (3,8.5,3), missing modification type"));
      CHECK(warned("anna couldn't modify zombie at (3,8.5,3), missing modification parameters"));
      CHECK(warned("anna mob variable passive previously unset"));

      mob_of(all_entities().at(0))->object.remove();
      anna.say("/spawn_mob zombie:var<armor=NUM40>::var<protected=true>::var<fly_in=air>::var<health=abc>:"
               ":var<is_mob=false>::var<burn_time=x>::var<_kyr_potions=NUM1>:");
      anna.wait(0.1);
      const Mob& other = *mob_of(all_entities().at(0));
      SAME(values(other.object.armor()["fleshy"], other.protected_, other.fly_in.size(), other.health >= 1),
          "40 true 1 true");
      CHECK(other.object[is_mob]);
      other.object.def()->get_staticdata(other.object);

      SAME(anna.say("/spawn_mob nobody"), "Couldn't spawn nobody");
      SAME(anna.say("/spawn_mob"), "Couldn't spawn ");
      anna.told();
      anna.say("/mobstats");
      SAME(anna.told().at(0), "mobs: within 32 radius of player/total loaded :1/1");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
