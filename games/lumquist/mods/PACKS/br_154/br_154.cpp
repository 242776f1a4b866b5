// Level 154: rooms of machines, ladders and ducts under a dark sky.
#include "zadevarur/br_core.h"
#include "zadevarur/core/achievements.h"

namespace lumquist::br_154 {
namespace {

constexpr int number = 154;

struct Room {
  const char* name;
  int prevalence, layer, skip_above;
};
// Within a layer, prevalence is a share of the sum. Layer 1 has 1 + 4 + 4 + 1 + 1 = 11 lots, so
// the ladder has one in eleven; layer 2 has 3 + 1 = 4, three of them for the first duct.
constexpr Room rooms[] = {
    // name, prevalence, layer, layers left out above it
    {"154_ducts_0", 3, 2, 0},
    {"154_ducts_1", 1, 2, 0},
    {"154_ladder_0", 1, 1, 1},
    {"154_rooms_0", 4, 1, 0},
    {"154_rooms_1", 4, 1, 0},
    {"154_rooms_0_portal", 1, 1, 0},
    {"154_rooms_1_portal", 1, 1, 0},
};

// The fog tints for sun and moon count only because the type is "custom"; without it the sky would
// use its usual colours there.
Sky sky() {
  constexpr const char *day = "#223", *dawn = "#000", *other = "#263965";
  return {
      .clouds = false,
      .day_sky = day,
      .day_horizon = day,
      .dawn_sky = dawn,
      .dawn_horizon = dawn,
      .night_sky = other,
      .night_horizon = other,
      .indoors = other,
      .fog_sun_tint = other,
      .fog_moon_tint = other,
      .fog_tint_type = "custom",
  };
}

void load() {
  // The level has to come first, since register_biome takes only biomes of a registered level. The
  // clouds hang at 154 * 160 - 32 + 10 = 24618, ten nodes above the bottom of the level.
  br_core::register_level({
      .level = number,
      .desc = S("Level 154").str(),
      .grace_dist = 5,
      .segsize = 20,
      .base_height = 2,
      .sky = sky(),
      .sun = Sun{.sunrise_visible = false},
      .moon = Moon{.visible = false},
      .clouds =
          Clouds{
              .density = 0.6,
              .color = "#ffffff20",
              .ambient = "#fff",
              .height = br_core::level_bottom(number) + 10,
              .thickness = 2.3,
              .speed_x = 2.7,
              .speed_z = 3,
          },
  });
  br_core::LevelBiomeDefinition biome{
      .level = number,
      .desc = S("Level 154 maintenance area").str(),
      .prevalence = 4,
      .segheight = 10,
      .can_generate = [](Pos) { return true; },
  };
  // Turns the layer number into the list of flags that the entry wants: layer 1 gives {1, 0},
  // layer 2 gives {0, 1}. The ladder with its skip_above of 1 stands in layer 1 and keeps the
  // layer above it empty, so no duct is put there.
  for (const Room& room : rooms)
    biome.schems.push_back({
        .name = cat(module_folder("br_154"), "/schematics/", room.name, ".mts"),
        .vertical_segments = {room.layer == 1, room.layer == 2},
        .prevalence = room.prevalence,
        .skip_above = room.skip_above,
    });
  br_core::register_biome(std::move(biome));
  // As the level isn't marked secret, players get this photo silently when they join.
  br_core::achievements::register_default(number);
}

const Module module{"br_154", {.needs = {"br_core"}}, load};

}  // namespace
}  // namespace lumquist::br_154
