/*
 * Makes the nodes and light of one chunk from the seed, the map settings and the registries. The
 * constructor reads all of these once and turns node names into content ids, so that make only has
 * to look them up. make then runs a fixed series of steps over one Land, each building on what the
 * earlier ones left in its arrays and columns: ground, caves, ores, plants, dungeons, dust,
 * shapers and light. The queries for single places, such as dry_ground and biome_at, need no Land
 * and ask terrain and climate directly.
 */
#include "engine/mapgen/generator.h"
#include <algorithm>
#include <set>
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/mapgen/cell_light.h"
#include "engine/mapgen/generator_parts.h"
#include "engine/mapgen/pipeline.h"
#include "engine/server/server.h"
#include "engine/world/light_traits.h"
#include "engine/world/map.h"

namespace engine {
namespace {

constexpr int deep = -64;

// "caves,nodungeons": what the text doesn't name is as the generator has it.
bool flag_on(std::string_view name, bool otherwise) {
  // The first word that fits decides: "caves,nocaves" leaves caves on.
  for (const std::string& flag : split(map_setting("mg_flags"), ",")) {
    const std::string_view word = trim(flag);
    if (word == name) return true;
    if (word.starts_with("no") && word.substr(2) == name) return false;
  }
  return otherwise;
}
int whole_setting(std::string_view key, int otherwise) {
  // A setting that is absent or can't be read gives the other value; a fraction is cut off, so 8.9
  // becomes 8.
  return static_cast<int>(read_number(map_setting(key)).value_or(otherwise));
}

// A name that means nothing would make the land of "v7" in silence.
Name generator_name() {
  const std::string wanted = map_setting("mg_name");
  if (std::ranges::count(generator_names(), Name(wanted))) return wanted;
  log_error(
      "There is no map generator \"", typed_text(wanted), "\" for the setting mg_name. The land is made by \"v7\".");
  // The setting itself is changed as well, because the constructor reads mg_name again to find the
  // cavern threshold.
  set_map_setting("mg_name", "v7", true);
  return "v7";
}

// Without a node of its own a role falls back on another one.
std::uint16_t role(Name name, std::uint16_t otherwise) { return find_item(name) ? id_of(name) : otherwise; }

std::vector<std::uint8_t> node_traits() {
  // There is an entry for each 16-bit id, so lookups need no bounds check. Ids without a
  // definition count as solid ground.
  std::vector<std::uint8_t> traits(65536, NodeTraits::solid | NodeTraits::ground);
  for (const ItemDef* def : all_items()) {
    const bool leaves_or_cube = def->draw == Draw::cube || def->draw == Draw::allfaces || def->draw == Draw::glasslike;
    traits[def->id] = static_cast<std::uint8_t>(
        def->walkable * NodeTraits::solid | (def->liquid != Liquid::none) * NodeTraits::liquid |
        def->ground_content * NodeTraits::ground | (def->walkable && leaves_or_cube) * NodeTraits::carries_dust);
  }
  return traits;
}

// The usual ground takes their place; one line says so, not one for each.
void note_missing_nodes(const std::deque<RegisteredBiome>& biomes) {
  // A set, so that a node named by several biomes counts once.
  std::set<Name> missing;
  for (const auto& [b, _] : biomes)
    for (Name node : {b.top, b.filler, b.stone, b.water_top, b.water, b.river_water, b.riverbed, b.dust})
      if (!node.empty() && !find_item(node)) missing.insert(node);
  if (!missing.empty())
    log_info("Biomes name ", missing.size(), " nodes that aren't registered, such as ", *missing.begin());
}

}  // namespace

// Fallbacks read members set before them, so the order of declaration in Roles matters. Without
// sand and desert sand, for example, desert_sand becomes dirt, or stone if dirt is missing too.
Generator::Roles::Roles()
    : stone(role("mapgen_stone", air_id)),
      water(role("mapgen_water_source", air_id)),
      river_water(role("mapgen_river_water_source", water)),
      lava(role("mapgen_lava_source", air_id)),
      dirt(role("mapgen_dirt", stone)),
      grass(role("mapgen_dirt_with_grass", dirt)),
      sand(role("mapgen_sand", dirt)),
      gravel(role("mapgen_gravel", stone)),
      desert_stone(role("mapgen_desert_stone", stone)),
      desert_sand(role("mapgen_desert_sand", sand)),
      snowy_grass(role("mapgen_dirt_with_snow", grass)),
      snow(role("mapgen_snow", air_id)),
      snow_block(role("mapgen_snowblock", snowy_grass)),
      ice(role("mapgen_ice", water)),
      cobble(role("mapgen_cobble", air_id)),
      mossy_cobble(role("mapgen_mossycobble", cobble)),
      stair(role("mapgen_stair_cobble", cobble)),
      desert_stair(role("mapgen_stair_desert_stone", stair)),
      jungle_grass(role("mapgen_junglegrass", air_id)) {}

Generator::BiomeNodes::BiomeNodes(const RegisteredBiome& from, const Roles& roles) : id(from.id) {
  const Biome& b = from.biome;
  const auto node = [](Name name, std::uint16_t otherwise) {
    return !name.empty() && find_item(name) ? id_of(name) : otherwise;
  };
  // stone comes first because top, filler and riverbed fall back on it, just as water_top falls
  // back on water.
  stone = node(b.stone, roles.stone);
  top = node(b.top, stone);
  filler = node(b.filler, stone);
  water = node(b.water, roles.water);
  water_top = node(b.water_top, water);
  river_water = node(b.river_water, roles.river_water);
  riverbed = node(b.riverbed, stone);
  dust = node(b.dust, air_id);
  top_depth = b.top_depth;
  filler_depth = b.filler_depth;
  water_top_depth = b.water_top_depth;
  riverbed_depth = b.riverbed_depth;
  // A liquid that isn't registered stays in the list as air instead of being dropped, so the list
  // keeps its length.
  for (Name liquid : b.cave_liquid) cave_liquids.push_back(node(liquid, air_id));
  dungeon = node(b.dungeon, roles.cobble);
  // Mossy cobble goes only with the usual cobble: a biome that names its own dungeon node but no
  // alternative gets walls of one kind.
  dungeon_alternative = node(b.dungeon_alternative, b.dungeon.empty() ? roles.mossy_cobble : dungeon);
  dungeon_stair = node(b.dungeon_stair, roles.stair);
}

// Members are set in the order of their declaration, and several depend on it. choices_ has to be
// there for terrain_, has_biomes needs terrain_, and generator_name must have corrected mg_name
// before hollows_ builds a key from it, such as "mgv7_cavern_threshold". Classic terrain has a
// lower usual threshold, 0.3 instead of 0.7.
Generator::Generator()
    : seed_(world_seed()),
      side_(chunk_side()),
      water_level_(whole_setting("water_level", 1)),
      dungeons_(flag_on("dungeons", true)),
      decorations_on_(flag_on("decorations", true)),
      ores_on_(flag_on("ores", true)),
      choices_(land_choices()),
      terrain_(generator_name(), static_cast<std::int64_t>(seed_), water_level_,
          whole_setting("mgflat_ground_level", 8), choices_),
      hollows_(static_cast<std::int64_t>(seed_),
          {flag_on("caves", true), flag_on("caverns", choices_.caverns || terrain_.kind() == Terrain::Kind::classic),
              static_cast<float>(read_number(map_setting(cat("mg", map_setting("mg_name"), "_cavern_threshold")))
                                     .value_or(terrain_.kind() == Terrain::Kind::classic ? 0.3 : 0.7)),
              map_noise("mg_caverns_noise", Hollows::usual_caverns)}),
      climate_(static_cast<std::int64_t>(seed_),
          has_biomes() && flag_on("biomes", true) ? registered_land().biomes : std::deque<RegisteredBiome>(),
          map_noise("mg_heat_noise", Climate::usual_heat), map_noise("mg_humidity_noise", Climate::usual_humidity),
          choices_.biomeblend),
      roles_(std::make_unique<Roles>()),
      traits_(node_traits()),
      shapers_(&registered_land().shapers),
      light_traits_(light_traits()) {
  // The order of registration is kept, since an index from climate_.choose is used directly on
  // biomes_.
  if (!climate_.empty())
    for (const RegisteredBiome& biome : registered_land().biomes) biomes_.emplace_back(biome, *roles_);
  // Stands in where no biome reaches: bare stone, or the usual meadow in a game that has none at all.
  BiomeNodes& bare = biomes_.emplace_back(RegisteredBiome{}, *roles_);
  // The entry just added has to stay the last one: fill_ground takes it by back(), and nodes_of
  // leaves it out of its search.
  if (climate_.empty()) {
    bare.top = roles_->grass;
    bare.filler = roles_->dirt;
    bare.top_depth = 1;
    bare.filler_depth = 3;
  }
  if (terrain_.kind() == Terrain::Kind::classic) classic_trees_ = plan_classic_trees();
  if (has_biomes()) note_missing_nodes(registered_land().biomes);
  sky_begins_at(terrain_.sky_from());
  if (choices_.floatlands) sun_reaches_layer(Terrain::below_islands);  // there would be night under them
  plan_ores();
  plan_decorations();
  plan_biome_bytes();
}
Generator::~Generator() = default;

// For these two kinds climate_ gets an empty list, whatever is registered. This is called while
// members are still being set, so it may read nothing declared after terrain_.
bool Generator::has_biomes() const {
  return terrain_.kind() != Terrain::Kind::classic && terrain_.kind() != Terrain::Kind::air;
}

// A Land can be used again: everything of the chunk before is cleared. With a side of 80 and 16
// nodes of margin at each end, a row has 112 cells and the arrays 1,404,928.
void Land::begin(Pos chunk_low, int side) {
  columns = {};
  beyond.clear();
  columns.low = chunk_low;
  columns.high = chunk_low + Pos{side - 1, side - 1, side - 1};
  low_ = columns.low - Pos{16, 16, 16};
  high_ = columns.high + Pos{16, 16, 16};
  y_step = static_cast<std::size_t>(side + 32);
  z_step = y_step * y_step;
  ids.assign(z_step * y_step, ignore_id);
  bytes.assign(ids.size(), 0);
  light.assign(ids.size(), 0);
  forced.assign(ids.size(), 0);
}

void Generator::make(Land& land, Pos chunk_low) const {
  land.begin(chunk_low, side_);
  std::vector<Terrain::Column> ground;
  std::vector<Climate::Here> climate;
  terrain_.fill(ground, chunk_low.x, chunk_low.z, side_);
  const bool classic = terrain_.kind() == Terrain::Kind::classic;
  // Classic terrain needs heat and humidity even though it has no registered biomes. Otherwise
  // climate stays empty.
  if (!climate_.empty() || classic) climate_.fill(climate, chunk_low.x, chunk_low.z, side_);
  // This may change both the river beds and the climate, so it has to come before anything reads
  // them.
  settle(ground, climate);
  fill_ground(land, ground, climate);
  // Air skips every step that places ground or plants, but shapers and light still have their
  // turn.
  if (terrain_.kind() == Terrain::Kind::air) {
    shape(land);
    return light_up(land, ground);
  }
  // Pools, classic trees and dungeons draw from this one sequence in turn. One more draw in an
  // early step changes what all later ones make in the same world.
  Random random(chunk_seed(seed_, chunk_low));
  if (classic) fill_classic(land, ground, climate);
  carve(land, ground);
  fill_pools(land, random);
  if (ores_on_) place_ores(land, land.columns, land.columns.low, land.columns.high);
  // Some decorations grow beside the trees.
  if (classic && choices_.trees) plant_classic_trees(land, climate, random);
  // The flag means the upper world; what lies deep below keeps its own.
  if (decorations_on_ || land.columns.high.y < deep)
    place_decorations(land, &land, land.columns, land.columns.low, land.columns.high);
  if (dungeons_) build_dungeons(land, random);
  // This has to follow the trees and decorations it covers, and to come before list_beyond, as
  // some dust falls into the margin.
  lay_dust(land);
  color(land);
  shape(land);
  // Light is worked out from the nodes as the shapers leave them, so nothing may place nodes after
  // it.
  light_up(land, ground);
  list_beyond(land);
}

void Generator::shape(Land& land) const {
  const Pos low = land.columns.low;
  // Each shaper gets the same seed, so the number of shapers before it doesn't change the one it
  // receives.
  for (const LandShaper& shaper : *shapers_) shaper(land, low, land.columns.high, chunk_seed(seed_, low));
}

void Generator::light_up(Land& land, const std::vector<Terrain::Column>& ground) const {
  const Columns& columns = land.columns;
  // The light that enters each column at the top of the chunk. None enters where the ground rises
  // above it; otherwise it is 15, less one for each node that the top lies below the open sky.
  // With the sky from 20 and the top at 12 it is 7.
  std::vector<std::uint8_t> sun(ground.size());
  for (std::size_t i = 0; i < sun.size(); ++i)
    sun[i] =
        ground[i].height > columns.high.y
            ? 0
            : static_cast<std::uint8_t>(std::clamp(15 - (terrain_.sky_from() - columns.high.y), 0, 15));
  light_up_cells(land, columns.low, columns.high, sun, light_traits_);
}

void Generator::list_beyond(Land& land) const {
  const Columns& columns = land.columns;
  for (int z = land.low().z; z <= land.high().z; ++z)
    for (int y = land.low().y; y <= land.high().y; ++y) {
      const bool inside = z >= columns.low.z && z <= columns.high.z && y >= columns.low.y && y <= columns.high.y;
      std::size_t at = land.index(land.low().x, y, z);
      for (int x = land.low().x; x <= land.high().x; ++x, ++at) {
        // Jumps over the chunk's own cells. With x from 0 to 79 the row goes from -1 straight to
        // 80, and both counters have to move by the same amount.
        if (inside && x == columns.low.x) {
          at += land.columns.side();
          x += side_;
        }
        if (land.ids[at] != ignore_id)
          land.beyond.push_back({{x, y, z}, land.ids[at], land.bytes[at], land.forced[at] != 0});
      }
    }
}

// Column by column. Ground is laid from the top down, in stretches where the biome stays the same.
void Generator::fill_ground(
    Land& land, const std::vector<Terrain::Column>& ground, const std::vector<Climate::Here>& climate) const {
  Columns& columns = land.columns;
  const Pos low = columns.low, high = columns.high;
  const bool has_climate = !climate_.empty();
  const BiomeNodes& bare = biomes_.back();
  const auto biome = [&](std::size_t column, Pos pos) -> const BiomeNodes& {
    const int index = has_climate ? climate_.choose(climate[column], pos) : Climate::nothing;
    return index == Climate::nothing ? bare : biomes_[static_cast<std::size_t>(index)];
  };
  columns.heights.resize(ground.size());
  if (has_climate) {
    columns.biomes.resize(ground.size());
    columns.heat.resize(ground.size());
    columns.humidity.resize(ground.size());
  }
  for (int z = low.z; z <= high.z; ++z)
    for (int x = low.x; x <= high.x; ++x) {
      const std::size_t column = columns.at(x, z);
      const Terrain::Column& here = ground[column];
      const int surface = here.height;
      const std::size_t base = land.index(x, low.y, z);
      // Both ends are included and cut to the chunk. A range that is empty or lies outside writes
      // nothing, so callers don't check.
      const auto fill = [&](int from, int to, std::uint16_t id) {
        for (int y = std::max(from, low.y); y <= std::min(to, high.y); ++y)
          land.ids[base + static_cast<std::size_t>(y - low.y) * land.y_step] = id;
      };
      // An island counts as the surface only when the ground lies below the chunk and the island's
      // top isn't above it. In a chunk from 0 to 79, ground at -20 and an island top at 50 give
      // 50. The values ±31001 mean that the surface is above or below the chunk.
      const int seen = surface < low.y && here.island_top <= high.y ? std::max(surface, here.island_top) : surface;
      columns.heights[column] = seen < low.y ? -31001 : seen > high.y ? 31001 : seen;
      if (has_climate) {
        columns.biomes[column] = biome(column, {x, std::clamp(seen, low.y, high.y), z}).id;
        columns.heat[column] = climate[column].heat;
        columns.humidity[column] = climate[column].humidity;
      }
      const bool wet = surface < water_level_ && terrain_.has_sea(), river = here.river == 1;
      // Air goes in first, right through where an island may float; the island is laid over it at
      // the end.
      fill((wet ? water_level_ : surface) + 1, high.y, air_id);
      if (wet && low.y <= water_level_) {
        const BiomeNodes& b = biome(column, {x, water_level_, z});
        fill(surface + 1, water_level_, river ? b.river_water : b.water);
        // Overwrites the upper layers of the water just filled in. With the level at 1 and a depth
        // of 2 these are 0 and 1; a depth of 0 leaves the range empty.
        if (!river) fill(std::max(surface + 1, water_level_ - b.water_top_depth + 1), water_level_, b.water_top);
      }
      // Stone first, each biome down to where it ends; then the layers of the surface.
      const auto lay = [&](int top, int bottom, bool in_river) {
        // Only bottom and y are cut to the chunk. top stays as it is, because the layers below are
        // counted from the real surface even when that lies in the chunk above.
        bottom = std::max(bottom, low.y);
        int y = std::min(top, high.y);
        if (y < bottom) return;
        if (!has_climate) fill(bottom, y, bare.stone);
        // One choice serves a whole stretch, from y down to the end of the section or to bottom.
        // The next stretch starts right below it.
        for (int section = has_climate ? climate_.section(y) : 0; has_climate && y >= bottom; --section) {
          const int index = climate_.choose(climate[column], {x, y, z}, section);
          const int from = std::max(climate_.lowest(section), bottom);
          fill(from, y, index == Climate::nothing ? bare.stone : biomes_[static_cast<std::size_t>(index)].stone);
          y = from - 1;
        }
        // The biome at the surface decides all its layers, so chunks above and below agree. With
        // top at 82, one top layer and three of filler, a chunk that ends at 79 gets just the last
        // layer of filler.
        const BiomeNodes& b = biome(column, {x, top, z});
        if (in_river) return fill(std::max(top - b.riverbed_depth + 1, bottom), top, b.riverbed);
        fill(std::max(top - b.top_depth + 1, bottom), top, b.top);
        fill(std::max(top - b.top_depth - b.filler_depth + 1, bottom), top - b.top_depth, b.filler);
      };
      lay(surface, low.y, river);
      lay(here.island_top, here.island_bottom, false);
    }
}

// Snow on everything that lies under the open sky, trees included.
void Generator::lay_dust(Land& land) const {
  const Columns& columns = land.columns;
  // Without registered biomes fill_ground leaves this list empty, and there is no dust to look up.
  if (columns.biomes.empty()) return;
  for (int z = columns.low.z; z <= columns.high.z; ++z)
    for (int x = columns.low.x; x <= columns.high.x; ++x) {
      const std::size_t column = columns.at(x, z);
      // The surface isn't in this chunk, so another one takes care of it.
      if (std::abs(columns.heights[column]) > 31000) continue;
      const std::uint16_t dust = nodes_of(columns.biomes[column]).dust;
      if (dust == air_id) continue;
      const std::size_t top = land.index(x, columns.high.y, z);
      // Starts one below the highest layer of the margin, so that the cell above still lies within
      // the arrays.
      std::size_t at = land.index(x, land.high().y - 1, z);
      while (at != top && (land.ids[at] == ignore_id || land.ids[at] == air_id)) at -= land.y_step;
      if (land.ids[at] != air_id) {  // where ground or a tree ends there, it is laid into the chunk above
        // Dust goes only into a margin cell that nothing else has taken. An empty open_above
        // counts as open everywhere.
        const bool is_open = columns.open_above.empty() || columns.open_above[column];
        std::uint16_t& above = land.ids[at + land.y_step];
        if (is_open && above == ignore_id && traits_[land.ids[at]] & NodeTraits::carries_dust) above = dust;
        continue;
      }
      int y = columns.high.y;
      while (y >= columns.low.y && land.ids[at] == air_id) {
        --y;
        at -= land.y_step;
      }
      // The column may have been air all the way down. Only walkable nodes drawn as cubes, leaves
      // or glass carry dust, so it doesn't settle on plants one can walk through.
      if (y >= columns.low.y && traits_[land.ids[at]] & NodeTraits::carries_dust) land.ids[at + land.y_step] = dust;
    }
}

std::vector<bool> biome_set(const List<Name>& names) {
  std::vector<bool> set;
  if (!names.size()) return set;
  for (const RegisteredBiome& known : registered_land().biomes) {
    // This relies on ids that rise in the order of registration: back() is then the biome at hand,
    // and the set ends up reaching to the highest id.
    set.resize(static_cast<std::size_t>(known.id) + 1);
    for (Name name : names)
      if (name == known.biome.name) set.back() = true;
  }
  // With a list but no registered biomes the set must not stay empty, as that would mean all
  // biomes.
  if (set.empty()) set.push_back(false);
  return set;
}
PresentBiomes::PresentBiomes(const Columns& columns) : ids_(columns.biomes) {
  std::sort(ids_.begin(), ids_.end());
  ids_.erase(std::unique(ids_.begin(), ids_.end()), ids_.end());
}
bool PresentBiomes::any_of(const std::vector<bool>& wanted) const {
  // A chunk without biomes passes every test, as does an empty set.
  return ids_.empty() || wanted.empty() || std::ranges::any_of(ids_, [&](int id) {
    return wanted[static_cast<std::size_t>(id)];
  });
}

const Generator::BiomeNodes& Generator::nodes_of(int biome_id) const {
  // A binary search, so biomes_ has to be sorted by id, apart from the last entry, which serves
  // ids that aren't found.
  const auto found = std::ranges::lower_bound(biomes_.begin(), biomes_.end() - 1, biome_id, {}, &BiomeNodes::id);
  return found != biomes_.end() - 1 && found->id == biome_id ? *found : biomes_.back();
}

std::optional<int> Generator::dry_ground(int x, int z) const {
  // This is the terrain before settle and carve, so changed river beds and caves don't show here.
  // Ground exactly at the water level counts as dry, since water starts one node above the ground.
  const Terrain::Column column = terrain_.at(x, z);
  const int height = terrain_.has_sea() ? column.height : column.island_top;
  return height >= water_level_ && height > Terrain::no_ground ? std::optional(height) : std::nullopt;
}

std::optional<int> Generator::sea_floor(int x, int z) const {
  const Terrain::Column column = terrain_.at(x, z);
  // River columns are left out, so where a river runs below the water level neither this nor
  // dry_ground gives a height.
  const bool is_sea = terrain_.has_sea() && column.height < water_level_ && column.river < 1;
  return is_sea ? std::optional(column.height) : std::nullopt;
}

void Generator::fill_climate(std::vector<Climate::Here>& to, int x, int z, int side) const {
  climate_.fill(to, x, z, side);
  // Callers have to get the climate that make works with. Where land and climate don't mix, the
  // terrain needn't be computed at all.
  if (!choices_.mixes_land_and_climate()) return;
  std::vector<Terrain::Column> ground;
  terrain_.fill(ground, x, z, side);
  settle(ground, to);
}

// In valleys the land has a say in the climate, and the climate in the rivers.
void Generator::settle(std::vector<Terrain::Column>& ground, std::vector<Climate::Here>& climate) const {
  constexpr float by_node = 0.25f, by_river = 25, from_dry = 10, to_dry = 60;
  const Choices& c = choices_;
  if (!c.mixes_land_and_climate()) return;
  // When make had no use for a climate the list is empty and nothing happens. Otherwise both lists
  // hold the same columns in the same order.
  for (std::size_t i = 0; i < climate.size(); ++i) {
    Terrain::Column& land = ground[i];
    Climate::Here& here = climate[i];
    if (c.vary_river_depth && land.river == 1) {
      // Runs from 0 where heat exceeds humidity by 10 or less to 1 where it does by 60. At a
      // difference of 35 it is 0.5, and a bed at -5 under a water level of 1 rises by 3 to -2.
      const float dry = std::clamp((here.heat - here.humidity - from_dry) / (to_dry - from_dry), 0.0f, 1.0f);
      land.height += static_cast<int>(dry * static_cast<float>(water_level_ - land.height));
    }
    // Uses the height as just changed. 40 nodes above the water make 10 less; ground at or below
    // it makes no difference.
    const float less = by_node * static_cast<float>(std::max(land.height - water_level_, 0));
    const float more = c.humid_rivers ? by_river * land.river : 0;
    climate_.change(here, c.altitude_chill ? -less : 0, c.altitude_dry ? more - less : more);
  }
}

// The climate given has to be that of the same column, as from fill_climate. choose gives an index
// into biomes_, which is turned into the registered id here.
std::optional<BiomeAt> Generator::biome_at(Pos pos, const Climate::Here& here) const {
  if (climate_.empty()) return {};
  const int index = climate_.choose(here, pos);
  if (index == Climate::nothing) return {};
  return BiomeAt{biomes_[static_cast<std::size_t>(index)].id, here.heat, here.humidity};
}

}  // namespace engine
