// The levels of the game: how high their floors lie, how their rooms are chosen, and the sky over them.
#include "zadevarur/core/achievements.h"
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

// Each kind but the usual one also hides the moon, see definition_of.
enum class SunKind { usual, hidden, without_disk, without_sunrise };
// The table below fills the fields by position, so a field that is added or moved here must be
// matched in each row.
struct Row {
  int level;
  const char* desc;
  int danger;
  bool secret;
  int segsize, base_height;
  double roughness;            // 0 = the usual one
  int pixelization;
  const char* plain_sky;       // its colour; nullptr = one with colours of its own
  SunKind sun;
};
// A row whose plain_sky is nullptr needs a row of the same level in skies; here these are 45, 96,
// 167 and 180.
constexpr Row rows[] = {
    {0, "Level 0", 1, false, 20, 28, 195, 4, "#001", SunKind::usual},
    {1, "Level 1", 1, false, 20, 20, 0, 1, "#001", SunKind::hidden},
    {2, "Level 2", 3, false, 20, 20, 0, 1, "#001", SunKind::hidden},
    {5, "Level 5", 1, false, 20, 12, 0, 1, "#001", SunKind::hidden},
    {12, "Level 12 hub", 0, false, 40, 23, 0, 1, "#001", SunKind::without_disk},
    {17, "Level 17", 2, false, 20, 6, 17862, 4, "#001", SunKind::without_disk},
    {31, "Level 31", 0, false, 20, 42, 91.798, 1, "#001", SunKind::hidden},
    {37, "Level 37", 0, false, 20, 20, 896, 4, "#def", SunKind::without_disk},
    {45, "Level 45", 0, true, 20, 41, 0, 1, nullptr, SunKind::without_disk},
    {51, "Level 51 area", 1, false, 20, 2, 8.654, 1, "#001", SunKind::hidden},
    {62, "Level 62 hospital", 2, false, 40, 2, 0, 1, "#eee", SunKind::hidden},
    {96, "Level 96 streets", 2, false, 16, 10, 0, 1, nullptr, SunKind::without_disk},
    {167, "Level 167", 2, false, 16, 17, 2.728, 3, nullptr, SunKind::without_disk},
    {180, "Level 180 'the end'", 0, true, 20, 42, 2981.7138976, 1, nullptr, SunKind::without_sunrise},
};
constexpr int grace = 5;  // segments

// A single fog colour serves for the tint by the sun and by the moon.
struct SkyRow {
  int level;
  const char *day_sky, *day_horizon, *dawn_sky, *dawn_horizon, *night_sky, *night_horizon, *indoors, *fog;
  bool clouds;
};
constexpr SkyRow skies[] = {
    {45, "#92b9f2", "#010c22", "#92b9f2", "#010c22", "#006bff", "#010c22", "#010c22", "#010c22", false},
    {96, "#80aed9", "#8086a1", "#979", "#fb9", "#263965", "#263965", "#263965", "#263965", true},
    {167, "#b1b2b1", "#6a6270", "#5d5d5f", "#6e5766", "#fff", "#fff", "#3b3b3b", "#263965", true},
    {180, "#3383a6", "#3383a6", "#000", "#000", "#263965", "#263965", "#263965", "#263965", true},
};
// Levels without a row here keep the clouds of their definition untouched. The height counts from
// the bottom of the level, so it stays right if the level is moved.
struct CloudRow { int level; const char *ambient, *color; double above_bottom, speed_x, speed_z; };
constexpr CloudRow clouds[] = {
    {96, "#fff", "#ffffff20", 100, 2.7, 3},
    {167, "#333", "#33333320", 130, 6.9, 12},
    {180, "#fff", "#ffffff20", 127.63, 2.7, 3},
};

// Builds either a plain sky of one colour without clouds, or one with colours for day, dawn, night
// and indoors.
Sky sky_of(const Row& row) {
  if (row.plain_sky) return {.kind = "plain", .base_color = row.plain_sky, .clouds = false};
  // The result of the search is used unchecked: a level without a row in skies would read past the
  // end of the table.
  const SkyRow& s = *std::ranges::find(skies, row.level, &SkyRow::level);
  return {.clouds = s.clouds,
          .day_sky = s.day_sky,
          .day_horizon = s.day_horizon,
          .dawn_sky = s.dawn_sky,
          .dawn_horizon = s.dawn_horizon,
          .night_sky = s.night_sky,
          .night_horizon = s.night_horizon,
          .indoors = s.indoors,
          .fog_sun_tint = s.fog,
          .fog_moon_tint = s.fog,
          .fog_tint_type = "custom"};
}

// A sun without a disk still casts shadows.
std::optional<Sun> sun_of(SunKind kind) {
  switch (kind) {
    // An empty optional, not a Sun with default values: the definition then says nothing about the
    // sun.
    case SunKind::usual: return {};
    case SunKind::hidden: return Sun{.visible = false, .texture = "blank.png", .sunrise_visible = false};
    case SunKind::without_disk: return Sun{.texture = "blank.png", .sunrise_visible = false};
    case SunKind::without_sunrise: return Sun{.sunrise_visible = false};
  }
  // Reached by no kind in the enum; it gives the function a result on every path.
  return {};
}

// Puts a row together with its sky, sun and clouds. Values that a row leaves at "usual" are not
// assigned, so that the defaults of LevelDefinition stay in force.
LevelDefinition definition_of(const Row& row) {
  LevelDefinition level{.level = row.level, .desc = row.desc, .danger = row.danger, .secret = row.secret, .grace_dist = grace,
                        .segsize = row.segsize, .base_height = row.base_height, .biome_pixelization = row.pixelization,
                        .sky = sky_of(row), .sun = sun_of(row.sun)};
  // Zero is a mark and not a roughness: level 1 keeps the default, while level 31 gets 91.798.
  if (row.roughness != 0) level.biome_roughness = row.roughness;
  if (row.sun != SunKind::usual) level.moon = Moon{.visible = false};
  // Searching an array gives a pointer, and its end means that the level has no clouds of its own.
  // For level 96 the clouds hang at level_bottom(96) + 100.
  if (const auto* c = std::ranges::find(clouds, row.level, &CloudRow::level); c != std::end(clouds))
    level.clouds = Clouds{.density = 0.6,
                          .color = c->color,
                          .ambient = c->ambient,
                          .height = level_bottom(row.level) + c->above_bottom,
                          .thickness = 2.3,
                          .speed_x = c->speed_x,
                          .speed_z = c->speed_z};
  // Only this level gets a hook for its generation here.
  if (row.level == 96) level.on_generate = street_block;
  return level;
}

// Lays a floor exactly one node thick, as the lowest and highest y are the same. Air and liquid
// are among what it replaces, so it closes holes as well as covering solid ground.
void lay_floor_of_167() {
  constexpr int bottom = level_bottom(167);
  register_ore({.kind = OreKind::stratum, .ore = "br_core:concrete_ruined_grey", .in = {"air", "group:liquid", "group:solid"},
                .min_y = bottom, .max_y = bottom});
  add_loot(167, {.node_name = "br_core:loot_crate_0"});
}

}  // namespace

// Registers each level before what hangs on its number: biomes, sounds and light.
// register_light_of can be called for every row, since it does nothing for levels that have no
// light of their own, such as 0.
void load_levels() {
  for (const Row& row : rows) {
    register_level(definition_of(row));
    register_biomes_of(row.level);
    register_level_sounds(row.level);
    register_light_of(row.level);
    if (row.level == 167) lay_floor_of_167();
  }
  // Sorting waits until all mods are loaded, so that levels registered after these are put in
  // order too.
  on_mods_loaded.add(sort_levels);
  // A second pass, so the photos are registered only when all levels of the table are known.
  for (const Row& row : rows) achievements::register_default(row.level);
}

}  // namespace lumquist::br_core
