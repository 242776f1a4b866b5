// axolotl.cpp: a small hunter of fish, which fits into a bucket.
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

// load_axolotl registers one definition, one spawn rule and one egg under the same name, and the
// rest of the code feeds those calls. The right-click handler goes into the definition and runs
// later, once for each click on a mob, while the list of biomes is worked out once during loading
// and handed to the spawn rule.
constexpr Name axolotl = "mobs_yrm:axolotl";
constexpr const char* colors[] = {"brown", "yellow", "green", "pink", "black", "purple", "white"};
constexpr Name without_sea_life[] = {"ColdTaiga", "IcePlains", "IcePlainsSpikes"};

// The order of the tests matters: scoop is tried only for a player, and when it returns true the
// click is used up and no feeding follows. The last argument of feed_tame is false where
// register_kind passes its tameable trait, so feeding does not tame here.
void click(Mob& mob, Object clicker) {
  const Player player = clicker;
  if (!player || scoop(mob, player, "kyr_buckets:bucket_axolotl", "kyr:cutestPredator")) return;
  mob.feed_tame(player, 1, true, false);
}

List<Name> biomes() {
  std::vector<Name> warm;
  // A land is kept when the search runs to the end of without_sea_life. Whole names are compared,
  // so leaving out ColdTaiga does not leave out Taiga.
  for (const Name land : lands)
    if (std::ranges::find(without_sea_life, land) == std::end(without_sea_life)) warm.push_back(land);
  List<Name> all{"IcePlains_deep_ocean", "Jungle_deep_ocean", "StoneBeach_deep_ocean", "Swampland", "MushroomIsland",
      "RoofedForest", "StoneBeach", "MushroomIslandShore", "LushCaves", "ExtremeHills_beach", "FlowerForest_beach",
      "Forest_beach", "Plains_beach", "Savanna_beach", "Taiga_beach", "Jungle_shore", "JungleM_shore",
      "Swampland_shore"};
  add_biomes(all, warm, "_ocean", "_underground");
  return all;
}

}  // namespace

void load_axolotl() {
  List<List<Text>> looks{};
  // The inner braces make a list of one texture for each colour, so the seven colours are
  // alternative looks and not layers of a single one. For example, brown gives
  // mobs_yrm_axolotl_brown.png.
  for (const char* color : colors) looks.add({cat("mobs_yrm_axolotl_", color, ".png")});
  // Swimming is flying that fly_in confines to the two kinds of water, the same arrangement that
  // register_kind makes for its swims trait.
  kyr_mobs::register_mob(axolotl,
      {
          .description = S("Axolotl"),
          .type = "animal",
          .spawn_class = "axolotl",
          .can_despawn = true,
          .spawn_in_group = 4,
          .spawn_in_group_min = 1,
          .mesh = "mobs_yrm_axolotl.b3d",
          .textures = looks,
          .collisionbox = {-0.5, 0, -0.5, 0.5, 0.8, 0.5},
          .rotate = 180,
          .head_swivel = "head.control",
          .head_eye_height = 0.5,
          .head_bone_position = Vec{0, -1, 0},
          .curiosity = 10,
          .head_yaw = 'z',
          .animation = {{{"stand", 61, 81, 15}, {"walk", 61, 81, 15}, {"run", 61, 81, 20}}},
          .sounds = {.random = {"mobs_yrm_axolotl"}, .damage = {"mobs_yrm_axolotl_hurt"}, .distance = usual_hearing},
          .hp_min = 14,
          .hp_max = 14,
          .damage = 2,
          .xp_min = 1,
          .xp_max = 7,
          .breathes_in_water = true,
          .jump = false,
          .fly = true,
          .fly_in = {water, river_water},
          .fear_height = 4,
          .view_range = 16,
          .follow = {"kyr_fishing:clownfish_raw"},
          .runaway = true,
          .attack_type = "dogfight",
          .reach = 2,
          .attack_animals = true,
          .specific_attack = {"mobs_yrm:cod", "mobs_yrm:glow_squid", "mobs_yrm:salmon", "mobs_yrm:tropical_fish",
              "mobs_yrm:squid", "mobs_yrm:zombie", "mobs_yrm:baby_zombie", "mobs_yrm:husk", "mobs_yrm:baby_husk",
              "mobs_yrm:guardian_elder", "mobs_yrm:guardian"},
          .on_rightclick = click,
      });
  kyr_mobs::spawn_setup({
      .name = axolotl,
      .type_of_spawning = "water",
      .biomes = biomes(),
      .chance = 100,
      .aoc = 3,
      .min_height = -16,
      .max_height = 1,
  });
  kyr_mobs::register_egg(axolotl, S("Axolotl"), "#e890bf", "#b83D7e");
}

}  // namespace tarnwick::mobs_yrm
