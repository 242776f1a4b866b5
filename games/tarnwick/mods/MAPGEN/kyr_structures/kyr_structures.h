// Buildings, ruins and other large things that stand in the land. Map generation places them where an invisible decoration
// has marked the ground, or at fixed positions.
#pragma once
#include "engine/mapgen/biomes.h"
#include "kyr_loot/kyr_loot.h"
#include "tarnwick.h"

namespace tarnwick::kyr_structures {

struct StructureDefinition;
using Rule = Handler<bool(Pos, const StructureDefinition&, Random&, std::int64_t seed)>;
struct Daughter { List<Text> files; Pos pos; Turn turn; };    // one of the files is placed too, beside the main one
struct Container { Name node; List<kyr_loot::Pool> pools; };

struct StructureDefinition {
  Name name;                                                  // given by the registration
  // The ground that is marked, as for decorations.
  List<Name> place_on, spawn_by, biomes;
  int num_spawn_by;
  double fill_ratio;
  Maybe<NoiseParams> noise_params;
  bool all_floors, liquid_surface;
  Maybe<int> y_min, y_max;
  Maybe<int> chunk_probability;                               // one in so many chunks that have such a place; not given = at every place
  List<Pos> static_pos;                                       // without a decoration: exactly there
  Maybe<int> deco_id;                                         // set when all modules are there
  // How it is placed
  Handler<int(Random&)> y_offset;
  int sidelen;                                                // of its ground
  bool solid_ground, make_foundation;                         // what it needs, and whether that is made if need be
  bool terrain_feature;                                       // nothing is said about it
  Rule on_place;                                              // false: not here
  List<Text> filenames;                                       // schematics in the module's folder: one of them
  Rule place_func;                                            // or what builds it; true: it did
  List<Daughter> daughters;
  Handler<void(Pos, const StructureDefinition&, Random&, Pos size, std::int64_t seed)> after_place;
  List<Container> loot;
  List<Name> construct_nodes;                                 // their construct handlers run
};
void register_structure(Name name, const StructureDefinition& def, bool nospawn = false);
std::map<std::string, StructureDefinition>& registered_structures();
bool is_disabled(std::string_view name);

// True when it begins to stand there. All draws come from `random`; the seed is that of the new chunk, or the caller's mark.
extern Replaceable<bool(Pos, const StructureDefinition&, Random& random, std::int64_t seed)> place_structure;

// Later, when its place is generated; then `done` is told its size. False: there is no such file.
bool place_schematic(Pos pos, Text file, Turn turn, bool centred, const Random& random, Closure<void(Random&, Pos size)> done = {});
void place_schematic(Pos pos, std::shared_ptr<const Schematic> schematic, Turn turn, bool centred, const Random& random, Closure<void(Random&, Pos size)> done = {});
void fill_chests(Pos corner, Pos other_corner, const List<Container>& loot, Random& random);
void construct_nodes(Pos corner, Pos other_corner, const List<Name>& nodes);

// Mobs on certain nodes of a structure. The nodes are marked; on them the mobs come again.
void spawn_mobs(Name mob, const Filters& on, Pos corner, Pos other_corner, int most = 1, bool in_water = false);
struct StructureSpawn {
  Name name;
  List<Name> spawnon;
  Maybe<int> y_min, y_max;
  Default<5> chance;
  Default<60.0> interval;
  Default<7> limit;
  List<Name> biomes;
  bool in_water;
};
void register_structure_spawn(const StructureSpawn& spawn);

inline constexpr std::int64_t summoned = -1;                  // as the seed of "end_exit_portal": players have called a dragon

// Loot: an item with its weight and count; an enchanted one.
kyr_loot::Entry item(Text name, int weight = 1, int least = 1, int most = 1);
kyr_loot::Entry enchanted(Text name, int weight = 1);

}  // namespace tarnwick::kyr_structures
