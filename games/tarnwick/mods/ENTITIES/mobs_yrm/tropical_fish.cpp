// tropical_fish.cpp: tiny fish of many colours and patterns, which fit into a bucket.
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name tropical_fish = "mobs_yrm:tropical_fish";
constexpr const char* colors[] = {"#FF3855", "#FFF700", "#A7F432", "#FF5470", "#5DADEC", "#A83731", "#87FF2A",
    "#E936A7", "#FF007C", "#9C51B6", "#66FF66", "#AAF0D1", "#50BFE6", "#FFFF66", "#FF9966", "#FF00CC"};
constexpr int patterns = 6;

// What it looks like, for all its life.
constexpr Field<std::string> _type{"_type"}, _base_color{"_base_color"}, _pattern_color{"_pattern_color"},
    _pattern{"_pattern"};

// Both ends of the range can be drawn, hence the minus one: 16 colours give indices 0 to 15.
const char* any_color() { return colors[random_int(0, std::size(colors) - 1)]; }

// Runs at each spawn. The looks are drawn once and kept in the fish's fields, but textures and
// mesh are set every time from those fields, so a fish that has them already keeps its looks.
void take_on_colors(Mob& mob) {
  const Object fish = mob.object;
  // All four fields must be there. If one is missing, all are drawn anew, since the pattern's file
  // name depends on the type.
  const bool is_colored = fish[_type] && fish[_base_color] && fish[_pattern] && fish[_pattern_color];
  if (!is_colored) {
    const char* type = one_in(2) ? "b" : "a";
    fish.set(_type, type);
    fish.set(_base_color, any_color());
    fish.set(_pattern_color, any_color());
    // The type is part of the name because each body has its own six patterns: type "b" with
    // number 3 gives "extra_mobs_tropical_fish_pattern_b_3.png".
    fish.set(_pattern, cat("extra_mobs_tropical_fish_pattern_", type, "_", random_int(1, patterns), ".png"));
  }
  const std::string body = cat("extra_mobs_tropical_fish_", *fish[_type]);
  // The parentheses keep each tint to its own layer. Without them the second colorize would also
  // cover the body beneath the pattern.
  mob.set_textures({cat("(", body, ".png^[colorize:", *fish[_base_color], ":127)^(", *fish[_pattern],
      "^[colorize:", *fish[_pattern_color], ")")});
  // The mob is registered with the mesh of type "a", so a fish of type "b" needs its own mesh
  // here, or its texture would lie on the wrong shape.
  mob.object.change_properties([&body](Properties& p) { p.mesh = cat(body, ".b3d"); });
}

List<Name> biomes() {
  constexpr Name warm[] = {"Desert", "Jungle", "JungleEdge", "JungleEdgeM", "JungleM", "Mesa", "MesaBryce",
      "MesaPlateauF", "MesaPlateauFM", "Savanna", "SavannaM"};
  List<Name> all{"SunflowerPlains_deep_ocean", "MesaPlateauF_grasstop", "MesaPlateauFM_grasstop", "Savanna_beach",
      "Jungle_shore", "JungleM_shore", "Mesa_sandlevel", "MesaBryce_sandlevel", "MesaPlateauF_sandlevel",
      "MesaPlateauFM_sandlevel"};
  add_biomes(all, warm, "", "_ocean", "_deep_ocean");
  // "JungleEdge" is the one warm land left out, so the 11 lands add 10 underground names. That
  // exception is why "_underground" isn't simply passed to add_biomes above.
  for (const Name land : warm)
    if (land != "JungleEdge") all.add(Name(cat(land, "_underground")));
  return all;
}

}  // namespace

void load_tropical_fish() {
  kyr_mobs::register_mob(tropical_fish,
      {
          .description = S("Tropical fish"),
          .type = "animal",
          .spawn_class = "water_ambient",
          .can_despawn = true,
          .spawn_in_group = 4,
          .mesh = "extra_mobs_tropical_fish_a.b3d",
          .textures = {{"extra_mobs_tropical_fish_a.png"}},
          .visual_size = {3, 3, 3},
          .collisionbox = {-0.2, 0, -0.2, 0.2, 0.1, 0.2},
          .animation = {{{"stand", 0, 20}, {"walk", 20, 40}, {"run", 20, 40}}},
          .hp_min = 3,
          .hp_max = 3,
          .xp_min = 1,
          .xp_max = 3,
          .breathes_in_water = true,
          .drops = {{"kyr_fishing:clownfish_raw"}, {"kyr_bone_meal:bone_meal", 20}},
          .jump = false,
          .fly = true,
          .fly_in = {water, river_water},
          .fear_height = 4,
          .view_range = 16,
          .runaway = true,
          .passive = true,
          .on_spawn = take_on_colors,
          .on_rightclick =
              [](Mob& mob, Object clicker) {
                // The clicker is a plain object and needn't be a player; anything else is ignored
                // before it gets to scoop.
                if (clicker.is_player()) scoop(mob, clicker, "kyr_buckets:bucket_tropical_fish", "kyr:tacticalFishing");
              },
      });
  // These heights are fixed numbers, not reckoned from the water level as the squid's are.
  kyr_mobs::spawn_specific({
      .name = tropical_fish,
      .type_of_spawning = "water",
      .biomes = biomes(),
      .chance = 750,
      .aoc = 3,
      .min_height = -16,
      .max_height = 1,
  });
  kyr_mobs::register_egg(tropical_fish, S("Tropical fish"), "#ef6915", "#fff9ef");
}

}  // namespace tarnwick::mobs_yrm
