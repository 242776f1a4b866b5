// Buildings, ruins and other large things that stand in the land. Map generation places them where an invisible
// decoration has marked the ground, or at fixed positions.
#pragma once
#include <span>
#include "engine/mapgen/biomes.h"
#include "kyr_loot/kyr_loot.h"
#include "tarnwick.h"

namespace tarnwick::kyr_structures {

struct StructureDefinition;
using Rule = Handler<bool(Pos, const StructureDefinition&, Random&, std::int64_t seed)>;
// One of the files is placed too, beside the main one.
struct Daughter {
  List<Text> files;
  Pos pos;
  Turn turn;
};
struct Container {
  Name node;
  List<kyr_loot::Pool> pools;
};
// What stands now: the box that it fills, and the size of its drawing before it was turned.
struct Placed {
  Pos low, high, size;
  Turn turn;
};

struct StructureDefinition {
  Name name;   // given by the registration
  int number;  // the same: its place in their order
  // The ground that is marked, as for decorations.
  List<Name> place_on, spawn_by, biomes;
  int num_spawn_by;
  double fill_ratio;
  Maybe<NoiseParams> noise_params;
  bool all_floors, liquid_surface;
  bool buried;  // not on a surface: anywhere in the ground
  Maybe<int> y_min, y_max;
  Maybe<int> chunk_probability;  // one in so many marked places, at most one a chunk; not given = all
  List<Pos> static_pos;          // without a decoration: exactly there
  Maybe<int> deco_id;            // set when all modules are there
  // How it is placed
  Handler<int(Random&)> y_offset;
  int sidelen;                               // of its ground
  bool solid_ground, make_foundation;        // what it needs, and whether that is made if need be
  bool terrain_feature;                      // nothing is said about it
  Default<8> far_from_start;                 // of a new world: so many nodes
  Rule on_place;                             // false: not here
  List<Text> filenames;                      // schematics in the module's folder: one of them
  List<std::pair<Name, Name>> replacements;  // of their nodes
  Maybe<Pos> door;  // from the middle of the south side of their drawings; where it opens into the ground, a way is dug
  Rule place_func;  // or what builds it; true: it did
  List<Daughter> daughters;
  // Answers false when what place_func has built is no good.
  Handler<std::optional<bool>(Pos, const StructureDefinition&, Random&, std::int64_t seed, const Placed&)> after_place;
  List<Container> loot;
  List<Name> construct_nodes;  // their construct handlers run
};
void register_structure(Name name, const StructureDefinition& def, bool nospawn = false);
std::map<std::string, StructureDefinition>& registered_structures();
bool is_disabled(std::string_view name);

// True when it begins to stand there. All draws follow from `random`; the seed is that of the new chunk, or a mark of
// the caller.
extern Replaceable<bool(Pos, const StructureDefinition&, Random& random, std::int64_t seed)> place_structure;

// Later, when its place is generated; then `done` is told where it stands. False: there is no such file.
using WhenPlaced = Closure<void(const Placed&)>;
bool place_schematic(Pos pos, Text file, const Placement& how, WhenPlaced done = {});
bool place_schematic(Pos pos, std::shared_ptr<const Schematic> schematic, const Placement& how, WhenPlaced done = {});

// Who stood in this box where something has been built, animals too, isn't walled in: they come up to where there is
// room, and at least to the height of the ground.
void free_everybody(Pos low, Pos high, int ground);

// What nobody has to build for it to stand there; but for air, liquids and trees.
bool is_land_or_grass(Pos pos);

// Room for what comes in play, by make_room. But the land itself, and the grass on it, leaves nothing, or it would lie
// about in what is built there.
bool clear_place(Pos pos);

// What grows there goes without a drop; bamboo and cane up to their tops.
void clear_plant(Pos plant);
// The trees whose trunks stand in this box go as a whole: cut ones would leave their crowns in the air for ever.
void fell_trees(Pos low, Pos high);
void cut(const std::vector<Pos>& wood);  // with the leaves and vines that only hung from it

Pos in_world(const Placed& placed, Pos drawn);  // where a place of its drawing lies
struct Site {
  int ground;  // of the building: where feet stand
  bool comes_with_land;
};
// A doorway may open into the ground of a slope. From there a way is dug on through it, up to the open: a step higher
// with each node but the first, or along the wall where the slope is too steep. Where it opens above the ground, steps
// lead down. What players have built or poured stays.
void clear_way(Pos doorway, Pos onward, Site site);

void fill_chests(Pos corner, Pos other_corner, const List<Container>& loot, Random& random);
void construct_nodes(Pos corner, Pos other_corner, const List<Name>& nodes);
bool init_node_construct(Pos pos);                      // false: the node there has no construct handler
int find_lowest_y(const std::vector<Pos>& positions);   // 31000 when there are none
int find_highest_y(const std::vector<Pos>& positions);  // -31000 when there are none

// The dome of an igloo, turned at random, and what may lie under it.
// Where a ladder ends under its floor, there is a trapdoor.
struct Dome {
  bool started;
  Turn turn;
};
Dome generate_igloo_top(Pos pos, Random& random, bool comes_with_land);
void generate_igloo_basement(Pos pos, Turn orientation, const List<Container>& loot, Random& random);
bool generate_igloo(Pos pos, const StructureDefinition& def, Random& random, std::int64_t seed);

// Mobs on certain nodes of a structure. The nodes are marked; on them the mobs come again, when creatures come by
// themselves.
std::vector<Object> spawn_mobs(
    Name mob, const Filters& on, Pos corner, Pos other_corner, int most = 1, bool in_water = false);
void let_stay(const std::vector<Object>& masters);  // of the building, also while nobody is near
struct StructureSpawn {
  Name name;
  List<Name> spawnon;
  Maybe<int> y_min, y_max;
  Default<5> chance;
  Default<60.0> interval;
  Default<7> limit;  // with so many inhabitants near, of whatever kind, nobody comes
  List<Name> biomes;
  Name type_of_spawning;  // "water", or nothing for land
};
void register_structure_spawn(const StructureSpawn& spawn);

void keep_buildings_dry(Pos low, Pos high);  // from the springs of this new land
void mark_new_land(Pos low, Pos high);       // it has just arisen, or nobody has been there: all in it is nature's
bool is_new_land(Pos pos);

// As the seed: it comes in play, so what players have set up in its place falls out. Dragons that come with it were
// called.
inline constexpr std::int64_t summoned = -1;

// Loot as a table: an item with its weight, and how many of it there are. An enchanted one gets one random enchantment.
inline constexpr bool enchanted = true;
struct LootRow {
  const char* item;
  int weight = 1, least = 1, most = 1;
  bool is_enchanted = false;
};
kyr_loot::Pool pool(int least_stacks, int most_stacks, std::span<const LootRow> rows);

}  // namespace tarnwick::kyr_structures
