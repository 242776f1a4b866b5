/*
 * Runs whole games to check how mobs are placed, leave and are made by command. The first test
 * goes through a table of nodes at feet and head height and compares whether spawn gives an
 * object. The second puts mobs directly into the world, takes the player away and counts who is
 * left as time passes. The third types chat commands and reads the answers, the warnings in the
 * log and the fields of the new mob. The first and the third share the kinds that define
 * registers, while the second needs settings and a kind of its own.
 */
#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// The node for the feet; the one above it is for the head.
constexpr Pos at{3, 9, 3};

// The sizes are chosen for the layers they need: the zombie takes one and a half, the cod less
// than one. The giant is 1.8 wide, so around x = 3 it reaches from 2.1 to 3.9 and touches the
// nodes 2 to 4. The cart is an entity but no mob, so it must not spawn.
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
  // The two slabs fill the lower and the upper half of their node, which leaves 0 and 0.5 of free
  // height under them.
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
      // Only the top layer may be filled in part, so the same high slab is fine at a zombie's head
      // but not at its feet. The cod needs one layer, so the node at its head doesn't matter.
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
        // Height 8.5 is the border to the node below; it has to give the same result as the middle
        // of the node at 9.
        for (const Vec feet : {Vec(at), Vec(at) - Vec{0, 0.5, 0}}) {
          Object mob = spawn(feet, row.mob);
          const std::string what = cat(row.mob, " in ", row.feet, " and ", row.head, ": ");
          SAME(values(what, bool(mob)), values(what, row.fits));
          // Makes way for the next round; it is also called on the empty object of a refused
          // spawn.
          mob.remove();
        }
      }
      // Here can_spawn refuses, since x isn't above 0.
      CHECK(!spawn({-3, 9, 3}, "try:giant"));
    }};

const Test leaving{
    "monsters far from all players go one after the other, but not those that have a name or somebody to fight", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "5"}, {"time_speed", "0"}},
          .pass_errors_on = true,
          .define =
              [] {
                clear_decorations();  // nobody suffocates in a fallen tree
                // Somebody for the husk to fight: it stays where it is, outlasts the blows and
                // doesn't despawn itself.
                register_mob(":try:dummy",
                    {
                        .type = "npc",
                        .can_despawn = false,
                        .hp_min = 9999,
                        .hp_max = 9999,
                        .knock_back = false,
                        .jump = false,
                        .walk_chance = 0,
                    });
              },
      });
      Hand anna(game, "anna");
      set_time_of_day(0);
      force_node(at);
      const auto put = [](Name mob, Vec pos) { return add_entity(pos, cat("mobs_yrm:", mob)); };
      force_node({-25, 9, 3});
      const Object named = put("stalker", {-25, 8.5, 3});
      // The name is given by hand with a tag, as a player would do it; a mob with a nametag stays
      // for good.
      ItemStack tag("kyr_mobs:nametag");
      tag.meta().set("name", "Bob");
      anna.go({-25, 8.5, 5}).holds(tag).aim(named).place();
      anna.go({3, 8.5, 30});
      const Object husk = put("husk", {6, 8.5, 3});
      add_entity({3, 9, 3}, "try:dummy");
      // Time for the husk to start its fight with the dummy 3 nodes away, before Anna goes farther
      // off. Its attack state is what then keeps it.
      anna.wait(3);

      anna.go({3, 8.5, 60});
      std::vector<Object> others;
      // Five rows of six, at x from 8 to 13 and z from 0 to 4.
      for (int i = 0; i < 30; ++i) others.push_back(put("skeleton", {8 + i % 6, 8.5, i / 6}));
      const auto left_after = [&](double seconds) {
        anna.wait(seconds);
        return std::ranges::count_if(others, [](Object object) { return bool(object); });
      };
      // The draws are random, so the later counts have wide bounds. A skeleton that stays draws
      // again after about 10 seconds, so 160 seconds hold some 16 draws, and 0.7 to the power of
      // 16 leaves about 0.3 percent of them.
      SAME(left_after(40), 30);
      const auto left = left_after(20);
      CHECK(left > 3 && left < 27);
      CHECK(left_after(160) < 3);
      SAME(values(bool(named), bool(husk)), "true true");
    }};

const Test commands{
    "those who test can make mobs of their own kind", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      set_privileges("anna", {"interact", "debug"});
      anna.go({3, 8.5, 3});
      anna.wait(0.1);
      // Of the five modifiers three are good. The one with foo doesn't begin with var and lacks
      // its type; the one with x has no equals sign and lacks its parameters. Neither stops those
      // after it.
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

      // Takes the first zombie away, so that index 0 is the second one below.
      mob_of(all_entities().at(0))->object.remove();
      // Mixes fields of several types with values that don't fit: a text for the health must leave
      // it as it was, and is_mob must stay true whatever the command says.
      anna.say("/spawn_mob zombie:var<armor=NUM40>::var<protected=true>::var<fly_in=air>::var<health=abc>:"
               ":var<is_mob=false>::var<burn_time=x>::var<_kyr_potions=NUM1>:");
      anna.wait(0.1);
      const Mob& other = *mob_of(all_entities().at(0));
      SAME(values(other.object.armor()["fleshy"], other.protected_, other.fly_in.size(), other.health >= 1),
          "40 true 1 true");
      CHECK(other.object[is_mob]);
      // The result isn't used: the call shows that a mob can still be saved after these changes.
      other.object.def()->get_staticdata(other.object);

      SAME(anna.say("/spawn_mob nobody"), "Couldn't spawn nobody");
      // Without a name the kind is empty, which find_kind turns down, and the answer ends in a
      // space.
      SAME(anna.say("/spawn_mob"), "Couldn't spawn ");
      anna.told();
      anna.say("/mobstats");
      // The refused spawns have added nothing, so the second zombie is the one mob counted.
      SAME(anna.told().at(0), "mobs: within 32 radius of player/total loaded :1/1");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
