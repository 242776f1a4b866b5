// The main module: the world as a stack of levels, and everything that level packs, nodes and items call.
#pragma once
#include <map>
#include <set>
#include "lumquist.h"

namespace lumquist::br_core {

// Level n lies at the heights n * 160 - 32 to n * 160 + 127, in two chunks.
inline constexpr int level_height = 160, chunk_width = 80, offset = 32;
constexpr int level_bottom(int level) { return level * level_height - offset; }

// Fixed once the module has loaded.
struct Vars {
  bool debug = false;
  int fullbright = 0;              // the light of nodes that take theirs from it
  std::string mapgen;              // the map generator of the world
  std::string generator = "main";  // what builds the levels
  bool dev_mode = false;           // for building levels: aids are shown, sounds and skies are off
  bool nodes_pointable = true;
  struct {
    bool loot_crates = false;
  } flags;
};
const Vars& vars();

// The samples of a noise for the chunk that is being built. Indexes count from 1.
struct LevelNoise {
  NoiseParams np;
  std::vector<float> data3d;
  Pos size;
  double at(int z, int y, int x) const {
    return data3d[static_cast<std::size_t>((z - 1) * size.y * size.x + (y - 1) * size.x + x - 1)];
  }
};
using NoiseSet = std::map<std::string, LevelNoise>;

// One thing that may stand in a segment. Rules must answer the same for the same place every time.
struct BiomeSchematicEntry {
  std::string name;                      // path of the file
  std::vector<int> vertical_segments{};  // 1 or 0 by layer: where it may stand; empty = everywhere
  int prevalence = 1;
  const char* rotation = nullptr;  // "0", "90", "180", "270"
  bool no_rotation = false, free_rotation = false;
  int y_offset = 0, skip_above = 0;           // layers above it that stay empty
  Handler<bool(Pos segment)> can_generate{};  // none = everywhere
};

struct LevelBiomeDefinition {
  int level = 0;
  std::string name{};  // by which the level's on_generate names it
  std::string desc{};
  int danger = 0, prevalence = 1, segheight = chunk_width;
  Handler<bool(Pos segment)> can_generate{};
  std::vector<BiomeSchematicEntry> schems{};
  int uid = 0;  // filled in by register_biome, as is the next one
  std::map<int, std::vector<const BiomeSchematicEntry*>> vert_schems{};  // by layer, each as often as it prevails
};

struct LevelDefinition {
  int level = 0;
  std::string desc{};
  int danger = 0;                           // 0 safe to 3 extremely dangerous
  bool secret = false;                      // its photo must be earned
  std::optional<int> grace_dist{};          // so many segments around the middle are of the first biome; 20
  int segsize = 20, base_height = 0;        // of a segment; of the floor
  std::optional<double> biome_roughness{};  // 37.239
  int biome_pixelization = 1;
  std::optional<int> level_height{};                                 // 80 or more: the upper chunk is built, too
  Handler<std::string(Pos segment, const NoiseSet&)> on_generate{};  // names a biome, or "" to leave it to the noise
  std::optional<Sky> sky{};
  std::optional<Sun> sun{};
  std::optional<Moon> moon{};
  std::optional<Clouds> clouds{};
  // Filled in by the registry.
  std::vector<const LevelBiomeDefinition*> biome{};  // each as often as it prevails
  struct BiomeName {
    const LevelBiomeDefinition* def;
    int index;  // its first place in the list, from 1
  };
  std::map<std::string, BiomeName> biome_names{};
  int index = 0;  // its place in level_for_index
};

std::map<int, LevelDefinition>& level();       // all registered levels
const LevelDefinition* find_level(int level);  // nothing when it isn't registered
std::vector<int>& level_for_index();           // ascending once the game has loaded
std::optional<int> index_to_level(int index);  // from 1
void register_level(LevelDefinition definition);
void register_biome(LevelBiomeDefinition definition);  // of a level that is registered
void sort_levels();

// Loot in a level: nodes scattered into the places that its schematics mark, or laid on floors.
struct LootOre {
  Name node_name = "br_core:ceiling_conduit_rust";
  List<Name> wherein = {"group:clear_after_mapgen"};
  int rarity = 250, clust_num_ores = 1, clust_size = 1;
};
void add_loot(int level, const LootOre& ore = {});
struct LootArea {
  List<Name> place_on = {"group:full_solid"};
  NoiseParams noise_params{
      .offset = 0.5, .scale = 0, .spread = {1, 1, 1}, .seed = 8764, .octaves = 1, .persistence = 0.2};
  std::optional<int> y_min{}, y_max{};
  bool all_floors = true, all_ceilings = false;
};
void add_loot_area(int level, Name node, const LootArea& area = {});

// Nodes that something happens to once the chunk that they came with is finished. Register while the game loads.
void register_on_generate_node(Name node, Handler<void(Pos)> f);
void on_generate_node(Name node, Pos pos);
const std::set<Name>& get_on_generate_node_list();

// Players on levels.
int get_level(Vec pos);
int get_level_y(int level);  // the height of a registered level's floor
using OnChangedLevel = Handler<void(Player, int from, int to)>;
void register_on_changed_level(OnChangedLevel f);
std::vector<OnChangedLevel>& on_changed_level_calls();
void on_changed_level(Player player, int from, int to);

using OnLevel = Handler<void(Player, int level)>;
void register_on_visit_level(int level, OnLevel f);  // the first time that a player enters it
void register_on_complete_level(int level, OnLevel f);
namespace level_tracker {
bool has_visited(Player player, int level);
bool has_completed(Player player, int level);
const Value* get(Player player);  // tables "visited" and "completed"; nothing when there is no record
void visit(Player player, int level);
void complete(Player player, int level);
}  // namespace level_tracker

}  // namespace lumquist::br_core

namespace lumquist::br_spawn {

std::optional<int> recorded_level(const std::string& player);  // where the game last saw the player; -1 = nowhere yet
int get_level_y(int level);                                    // the height of a level's floor, registered or not
bool can_arrive(Vec pos);                                      // room, and something to stand on not far below
void relocate_player(Player player, int level = 0);            // to a free place on its floor
void unstuck(Player player);                                   // out of a wall

}  // namespace lumquist::br_spawn
