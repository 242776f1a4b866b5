// Makes the land of a chunk over arrays. What it makes follows from the world's seed, its map settings and what modules
// have registered, and from nothing else: any thread may make any chunk at any time.
#pragma once
#include <memory>
#include "engine/defs/id_set.h"
#include "engine/mapgen/climate.h"
#include "engine/mapgen/columns.h"
#include "engine/mapgen/hollows.h"
#include "engine/world/buffer.h"
#include "engine/world/stamp.h"

namespace engine {

// A chunk and one block of margin on each side, where trees may reach into:
// there "ignore" stands for what was left alone.
class Land : public Buffer {
 public:
  void begin(Pos chunk_low, int side);  // all "ignore"
  Columns columns;
  std::vector<std::uint8_t> forced;  // cells that take the place of whatever stands there
  // What was placed beyond the chunk.
  struct Beyond {
    Pos pos;
    std::uint16_t id;
    std::uint8_t byte;
    bool force;
  };
  std::vector<Beyond> beyond;
};

class Generator {
 public:
  // Reads settings and registries: on the game's own thread, after the definitions are finished.
  Generator();
  ~Generator();

  void make(Land& land, Pos chunk_low) const;

  // The byte that a node of a chunk has by its biome.
  std::uint8_t byte_by_biome(const Columns& columns, Pos pos, std::uint16_t id, std::uint8_t byte) const;

  // Over any arrays that hold the chunk, within a box.
  void place_ores(Buffer& to, const Columns& columns, Pos low, Pos high) const;
  void place_decorations(Buffer& to, Land* land, Columns& columns, Pos low, Pos high) const;  // no land: nothing new

  std::optional<int> dry_ground(int x, int z) const;
  std::optional<int> sea_floor(int x, int z) const;
  void fill_climate(std::vector<Climate::Here>& to, int x, int z, int side) const;  // by x, then z
  std::optional<BiomeAt> biome_at(Pos pos, const Climate::Here& here) const;        // with the climate of its column
  std::optional<ClassicBiome> classic_biome_at(Pos pos) const;
  Terrain::Kind kind() const { return terrain_.kind(); }
  int sky_from() const { return terrain_.sky_from(); }

 private:
  struct BiomeNodes;
  struct OrePlan;
  struct DecorationPlan;
  struct Roles;
  struct BytePlan {
    int min_y, max_y, shapes;
    std::vector<std::optional<int>> colors;  // by biome
  };
  class Decorator;
  class Dungeon;
  struct ClassicTrees;

  void settle(std::vector<Terrain::Column>& ground, std::vector<Climate::Here>& climate) const;
  void fill_ground(
      Land& land, const std::vector<Terrain::Column>& ground, const std::vector<Climate::Here>& climate) const;
  void fill_classic(
      Land& land, const std::vector<Terrain::Column>& ground, const std::vector<Climate::Here>& climate) const;
  void carve(Land& land, const std::vector<Terrain::Column>& ground) const;
  void fill_pools(Land& land, Random& random) const;
  void plant_classic_trees(Land& land, const std::vector<Climate::Here>& climate, Random& random) const;
  void build_dungeons(Land& land, Random& random) const;
  bool is_classic_desert(int x, int z) const;
  void lay_dust(Land& land) const;
  void color(Land& land) const;
  void shape(Land& land) const;
  void light_up(Land& land, const std::vector<Terrain::Column>& ground) const;
  void list_beyond(Land& land) const;
  void plan_ores();
  void plan_decorations();
  void plan_biome_bytes();
  std::uint8_t byte_plans(const Columns& columns) const;
  std::uint8_t byte_by_biome(int plans, int biome, std::uint8_t byte) const;
  static std::shared_ptr<const ClassicTrees> plan_classic_trees();
  bool has_biomes() const;
  const BiomeNodes& nodes_of(int biome_id) const;

  std::uint64_t seed_;
  int side_, water_level_;
  bool dungeons_, decorations_on_, ores_on_;
  Choices choices_;
  Terrain terrain_;
  Hollows hollows_;
  Climate climate_;
  std::unique_ptr<Roles> roles_;
  std::vector<BiomeNodes> biomes_;
  std::vector<OrePlan> ores_;
  std::vector<DecorationPlan> decorations_;
  std::shared_ptr<const ClassicTrees> classic_trees_;
  std::vector<BytePlan> byte_plans_;
  std::vector<std::uint8_t> colored_;  // by content id: the plans that count for it, a bit each
  std::vector<std::uint8_t> traits_;   // by content id
  const std::vector<LandShaper>* shapers_;
  const std::uint8_t* light_traits_;
};

}  // namespace engine
