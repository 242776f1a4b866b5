// What the land is made of: biomes, ores and decorations. Registered while the game loads, in the order in which they
// are placed; nodes and biomes may be named before they exist.
// A node that never comes leaves its ore or decoration out.
#pragma once
#include <memory>
#include <optional>
#include <vector>
#include "engine/base/settings.h"
#include "engine/defs/item_def.h"
#include "engine/world/schematic.h"

namespace engine {

// registered.cpp: a climate and a range of heights, and how the ground looks there. A node that isn't given is the one
// of the terrain's own role ("mapgen_stone", "mapgen_water_source", ...); a layer without a depth isn't there.
struct Biome {
  Name name;
  double heat, humidity;  // 0 to 100 as a rule; the nearest one is chosen
  Maybe<int> min_y, max_y;
  struct Area {
    Pos low, high;
  };
  Maybe<Area> area;  // only within it
  int blend;         // so many nodes above max_y it still mixes into the next one
  Name top, filler, stone, water_top, water, river_water, riverbed, dust;
  List<Name> cave_liquid;  // any of them
  int top_depth, filler_depth, water_top_depth, riverbed_depth;
  Name dungeon, dungeon_alternative, dungeon_stair;
  Fields fields;  // what modules add
};
void register_biome(const Biome& biome);
const Biome* find_biome(Name name);  // nothing when there is none
const Biome* find_biome(int id);
int biome_id(Name name);  // above 0; 0 when there is none. Never used again after clear_biomes
const std::vector<const Biome*>& all_biomes();

// queries.cpp: the climate at a place, and the biome there: nothing in worlds without biomes ("v6", "singlenode").
struct BiomeAt {
  int id;
  double heat, humidity;
};
std::optional<BiomeAt> biome_at(Pos pos);
inline const Biome* biome_here(Pos pos) {
  const auto at = biome_at(pos);
  return at ? find_biome(at->id) : nullptr;
}
double humidity_at(Pos pos);  // 0 to 100, 50 in worlds without biomes

// classic.cpp: the generator "v6" has biomes of its own: "Normal", "Desert", "Jungle", "Tundra" and "Taiga".
struct ClassicBiome {
  Name name;
  double heat, humidity;
};
std::optional<ClassicBiome> classic_biome_at(Pos pos);  // nothing with other generators
const std::vector<Name>& classic_biomes();

// registered.cpp
enum class OreKind : std::uint8_t {
  scatter,  // small clusters
  blob,     // round lumps, shaped by the noise where it is above the threshold
  sheet,    // a thin layer where the noise is above the threshold
  stratum   // a band: all of the heights, or around the noise's value
};
struct Ore {
  OreKind kind;
  Name ore;
  List<Name> in;  // what it takes the place of: names and groups
  int scarcity;   // one cluster to so many nodes; strata: one node in so many (0 = 1)
  int count;      // ores in a cluster
  int size;       // side of the cube that holds it
  Maybe<int> min_y, max_y;
  List<Name> biomes;         // none = all
  Maybe<NoiseParams> noise;  // the seed of the world is added
  double threshold;
  Maybe<int> min_height, max_height;  // sheets: of a column
  Maybe<double> midpoint;             // sheets: the share of a column that lies below the layer's height
  double thickness;                   // strata, unless a noise says it
  Maybe<NoiseParams> thickness_noise;
};
void register_ore(const Ore& ore);
const std::vector<Ore>& all_ores();

struct Decoration {
  Name name;                 // may be left out; its id is found by it
  List<Name> on;             // surface nodes: names and groups
  int square;                // side of the squares that are decided one by one
  double fill;               // share of the surface that gets it; 10 or more: every place
  Maybe<NoiseParams> noise;  // instead: the share, at the middle of a square
  List<Name> biomes;         // none = all
  Maybe<int> min_y, max_y;   // of the surface node
  // What is placed. Nodes: one of them, or a column of it.
  List<Name> nodes;
  Default<1> height;
  int max_height;      // drawn from height to this one when given
  int byte, max_byte;  // the same
  // Or a schematic: its bottom layer lies at the height of the surface node.
  Text file;
  const Schematic* schematic;  // keep(Schematic{...}); an empty one only marks the place for reports
  Turn turn;
  List<std::pair<Name, Name>> replace;
  bool centre_x, centre_z;
  int offset;             // higher by so many nodes; under ceilings: lower
  bool force;             // over whatever is there, else only into air
  bool floors, ceilings;  // every floor or ceiling of a column instead of its surface
  bool liquid_surface;    // on the liquid above the ground
  // Only where so many of these lie among the 8 nodes around the surface node and the 8 around the one above it.
  List<Name> next_to;
  int next_to_count, next_to_offset;  // at least 1; both rings higher by so many nodes
};
int register_decoration(const Decoration& decoration);  // its id, above 0
int decoration_id(Name name);                           // 0 when there is none

// pipeline.cpp: what liquids of new land take away, besides all that is floodable. Names and groups.
void wash_away_in_new_land(const Filters& nodes);

// Everything registered so far goes. Ids aren't used again.
void clear_biomes();
void clear_decorations();

// registered.cpp, queries.cpp: where a chunk got what was asked for: the surface nodes of a decoration's placements, a
// place on the floor of each dungeon's rooms. Ask while the game loads, read in the callbacks of register_on_generated.
void report_decoration(int id);
void report_dungeons();
const std::vector<Pos>& placed_decorations(int id);
const std::vector<Pos>& placed_dungeons();
const std::vector<Pos>& placed_temples();  // under deserts of the generator "v6" in place of dungeons

}  // namespace engine
