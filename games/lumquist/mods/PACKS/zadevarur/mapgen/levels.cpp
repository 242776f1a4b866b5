// The levels of the game: how high their floors lie, how their rooms are chosen, and the sky over them.
#include "zadevarur/core/achievements.h"
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

// hidden switches off the sun itself and its sunrise, without_disk only blanks its picture and the
// sunrise, and without_sunrise keeps the disk.
enum class SunKind { usual, hidden, without_disk, without_sunrise };
struct LevelRow {
  int level;
  const char* desc;
  int danger;
  bool secret = false;
  int segsize, base_height;
  // definition_of passes on only other values than 0, so the default of LevelDefinition stays in
  // force.
  double roughness = 0;  // 0 = the usual one
  int pixelization = 1;
  // A level that leaves this null needs a row in skies, where sky_of looks up its colours.
  const char* plain_sky = nullptr;  // its colour; else one with colours of its own
  SunKind sun = SunKind::usual;
  bool hides_moon = false;
};
// load_levels goes through the rows from top to bottom. A new level also needs its biomes in
// biome_rows, or it has no rooms.
constexpr LevelRow level_rows[] = {
    {
        .level = 0,
        .desc = "Level 0",
        .danger = 1,
        .segsize = 20,
        .base_height = 28,
        .roughness = 195,
        .pixelization = 4,
        .plain_sky = "#001",
    },
    {
        .level = 1,
        .desc = "Level 1",
        .danger = 1,
        .segsize = 20,
        .base_height = 20,
        .plain_sky = "#001",
        .sun = SunKind::hidden,
        .hides_moon = true,
    },
    {
        .level = 2,
        .desc = "Level 2",
        .danger = 3,
        .segsize = 20,
        .base_height = 20,
        .plain_sky = "#001",
        .sun = SunKind::hidden,
        .hides_moon = true,
    },
    {
        .level = 5,
        .desc = "Level 5",
        .danger = 1,
        .segsize = 20,
        .base_height = 12,
        .plain_sky = "#001",
        .sun = SunKind::hidden,
        .hides_moon = true,
    },
    {
        .level = 12,
        .desc = "Level 12 hub",
        .danger = 0,
        .segsize = 40,
        .base_height = 23,
        .plain_sky = "#001",
        .sun = SunKind::without_disk,
        .hides_moon = true,
    },
    {
        .level = 17,
        .desc = "Level 17",
        .danger = 2,
        .segsize = 20,
        .base_height = 6,
        .roughness = 17862,
        .pixelization = 4,
        .plain_sky = "#001",
        .sun = SunKind::without_disk,
        .hides_moon = true,
    },
    {
        .level = 31,
        .desc = "Level 31",
        .danger = 0,
        .segsize = 20,
        .base_height = 42,
        .roughness = 91.798,
        .plain_sky = "#001",
        .sun = SunKind::hidden,
        .hides_moon = true,
    },
    {
        .level = 37,
        .desc = "Level 37",
        .danger = 0,
        .segsize = 20,
        .base_height = 20,
        .roughness = 896,
        .pixelization = 4,
        .plain_sky = "#def",
        .sun = SunKind::without_disk,
        .hides_moon = true,
    },
    {
        .level = 45,
        .desc = "Level 45",
        .danger = 0,
        .secret = true,
        .segsize = 20,
        .base_height = 41,
        .sun = SunKind::without_disk,
        .hides_moon = true,
    },
    {
        .level = 51,
        .desc = "Level 51 area",
        .danger = 1,
        .segsize = 20,
        .base_height = 2,
        .roughness = 8.654,
        .plain_sky = "#001",
        .sun = SunKind::hidden,
        .hides_moon = true,
    },
    {
        .level = 62,
        .desc = "Level 62 hospital",
        .danger = 2,
        .segsize = 40,
        .base_height = 2,
        .plain_sky = "#eee",
        .sun = SunKind::hidden,
        .hides_moon = true,
    },
    {
        .level = 96,
        .desc = "Level 96 streets",
        .danger = 2,
        .segsize = 16,
        .base_height = 10,
        .sun = SunKind::without_disk,
        .hides_moon = true,
    },
    {
        .level = 167,
        .desc = "Level 167",
        .danger = 2,
        .segsize = 16,
        .base_height = 17,
        .roughness = 2.728,
        .pixelization = 3,
        .sun = SunKind::without_disk,
        .hides_moon = true,
    },
    {
        .level = 180,
        .desc = "Level 180 'the end'",
        .danger = 0,
        .secret = true,
        .segsize = 20,
        .base_height = 42,
        .roughness = 2981.7138976,
        .sun = SunKind::without_sunrise,
        .hides_moon = true,
    },
};
// The same for all levels, but not the same in nodes: 100 with segments of 20, 200 with those of
// 40.
constexpr int grace = 5;  // segments

struct SkyRow {
  int level;
  const char *day_sky, *day_horizon, *dawn_sky, *dawn_horizon, *night_sky, *night_horizon, *indoors, *fog;
  bool clouds;
};
// Needed for exactly those levels that have no plain_sky: 45, 96, 167 and 180. The single fog
// colour serves for sun and moon alike.
constexpr SkyRow skies[] = {
    {45, "#92b9f2", "#010c22", "#92b9f2", "#010c22", "#006bff", "#010c22", "#010c22", "#010c22", false},
    {96, "#80aed9", "#8086a1", "#979", "#fb9", "#263965", "#263965", "#263965", "#263965", true},
    {167, "#b1b2b1", "#6a6270", "#5d5d5f", "#6e5766", "#fff", "#fff", "#3b3b3b", "#263965", true},
    {180, "#3383a6", "#3383a6", "#000", "#000", "#263965", "#263965", "#263965", "#263965", true},
};
struct CloudRow {
  int level;
  const char *ambient, *color;
  // Counted from the bottom of the level, since levels lie at different heights; definition_of
  // adds level_bottom.
  double above_bottom, speed_x, speed_z;
};
constexpr CloudRow clouds[] = {
    {96, "#fff", "#ffffff20", 100, 2.7, 3},
    {167, "#333", "#33333320", 130, 6.9, 12},
    {180, "#fff", "#ffffff20", 127.63, 2.7, 3},
};

Sky sky_of(const LevelRow& row) {
  // Returns before the lookup, since a level with a plain sky has no row in skies.
  if (row.plain_sky) return {.kind = "plain", .base_color = row.plain_sky, .clouds = false};
  // The result is used without a test for the end, so a row for the level must exist.
  const SkyRow& s = *std::ranges::find(skies, row.level, &SkyRow::level);
  return {
      .clouds = s.clouds,
      .day_sky = s.day_sky,
      .day_horizon = s.day_horizon,
      .dawn_sky = s.dawn_sky,
      .dawn_horizon = s.dawn_horizon,
      .night_sky = s.night_sky,
      .night_horizon = s.night_horizon,
      .indoors = s.indoors,
      .fog_sun_tint = s.fog,
      .fog_moon_tint = s.fog,
      .fog_tint_type = "custom",
  };
}

// A sun without a disk still casts shadows.
std::optional<Sun> sun_of(SunKind kind) {
  // Has no default, so that a compiler can warn when a new kind is not handled.
  switch (kind) {
    // An empty optional sets nothing, and the sun stays as it is.
    case SunKind::usual: return {};
    case SunKind::hidden: return Sun{.visible = false, .texture = "blank.png", .sunrise_visible = false};
    case SunKind::without_disk: return Sun{.texture = "blank.png", .sunrise_visible = false};
    case SunKind::without_sunrise: return Sun{.sunrise_visible = false};
  }
  // The four cases above all return; this only gives a value for a number outside the enum.
  return {};
}

// Joins the row of a level with its sky, sun and clouds. What a row leaves open is not assigned,
// so that LevelDefinition keeps its own value.
LevelDefinition definition_of(const LevelRow& row) {
  LevelDefinition level{
      .level = row.level,
      .desc = row.desc,
      .danger = row.danger,
      .secret = row.secret,
      .grace_dist = grace,
      .segsize = row.segsize,
      .base_height = row.base_height,
      .biome_pixelization = row.pixelization,
      .sky = sky_of(row),
      .sun = sun_of(row.sun),
  };
  if (row.roughness != 0) level.biome_roughness = row.roughness;
  if (row.hides_moon) level.moon = Moon{.visible = false};
  // Only levels 96, 167 and 180 have a row; for the others find returns the end, and no clouds are
  // set.
  if (const auto* c = std::ranges::find(clouds, row.level, &CloudRow::level); c != std::end(clouds))
    level.clouds = Clouds{
        .density = 0.6,
        .color = c->color,
        .ambient = c->ambient,
        .height = level_bottom(row.level) + c->above_bottom,
        .thickness = 2.3,
        .speed_x = c->speed_x,
        .speed_z = c->speed_z,
    };
  // The only level whose biomes are not left to rules and chance: street_block returns the name of
  // one, such as NW.
  if (row.level == 96) level.on_generate = street_block;
  return level;
}

// Lays a floor one node thick under level 167, as min_y and max_y are the same. It replaces air
// and liquids too, so gaps at the bottom of a room get closed.
void lay_floor_of_167() {
  constexpr int bottom = level_bottom(167);
  register_ore({
      .kind = OreKind::stratum,
      .ore = "br_core:concrete_ruined_grey",
      .in = {"air", "group:liquid", "group:solid"},
      .min_y = bottom,
      .max_y = bottom,
  });
  add_loot(167, {.node_name = "br_core:loot_crate_0"});
}

}  // namespace

// Registers level by level: first the level itself, then the biomes and sounds that refer to its
// number.
void load_levels() {
  for (const LevelRow& row : level_rows) {
    register_level(definition_of(row));
    register_biomes_of(row.level);
    register_level_sounds(row.level);
    if (row.level == 167) lay_floor_of_167();
  }
  load_daylight();
  // Waits until all mods are loaded, so that levels registered after this call are sorted as well.
  on_mods_loaded.add(sort_levels);
  // A loop of its own, so that the achievements come after all levels are registered.
  for (const LevelRow& row : level_rows) achievements::register_default(row.level);
}

}  // namespace lumquist::br_core
