// kyr_terrain_features.cpp: fallen trees, small lakes, and the basalt of the underworld's deltas.
#include "engine/mapgen/mapgen.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_terrain_features {
namespace {

using kyr_structures::clear_plant, kyr_structures::StructureDefinition;

// The eight nodes around one on its own level and the one below it. The node above is left out, so
// whatever is closed in with these stays open at the top.
constexpr Pos neighbours[] = {
    {1, 0, 0}, {1, 0, 1}, {1, 0, -1}, {-1, 0, 0}, {-1, 0, 1}, {-1, 0, -1}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}};
constexpr Name basalt = "kyr_blackstone:basalt", blackstone = "kyr_blackstone:blackstone", magma = "kyr_nether:magma",
               nether_lava = "kyr_nether:nether_lava_source";

// Nearest first. Callers then cut the list to a random length, which leaves a patch around the
// middle and not scattered nodes. Places equally far away keep the order in which they were found.
void sort_from(std::vector<Pos>& places, Vec middle) {
  std::ranges::stable_sort(places, {}, [&](Pos pos) { return distance(Vec(pos), middle); });
}

// Looks at the layer just above pos, 19 by 19 or 361 nodes, of which 162, a little under half,
// must be air.
bool has_open_ground(Pos pos, const StructureDefinition&, Random&, std::int64_t) {
  return count_nodes(pos + Pos{-9, 1, -9}, pos + Pos{9, 1, 9}, {"air"}) >= 162;
}

// They give way to what will lie there, or it would have gaps.
void clear_plants(Pos corner, Pos reach) {
  for (const Pos plant : find_nodes(corner, corner + reach, {"group:plant", "kyr_core:snow"})) clear_plant(plant);
}

// The log is made of the same trunk as a tree within 15 nodes; without one nothing is placed.
// Along x the schematic has the stump at 0, a gap at 1 and the log from 2 to length + 1. Of its
// three rows in z the middle one holds the wood and the outer ones the vines.
bool fallen_tree(Pos pos, const StructureDefinition&, Random& random, std::int64_t) {
  const auto tree = find_node_near(Vec(pos), 15, {"group:tree"}, true);
  if (!tree) return false;
  const Name trunk = node_name(*tree);
  const int length = static_cast<int>(random.next(2, 8));
  // Two layers of three rows make six cells for each step in x. Those not filled in below, such as
  // the gap behind the stump, stay air with chance 0.
  Schematic log{
      .size = {length + 2, 2, 3},
      .cells = std::vector<Schematic::Cell>(static_cast<std::size_t>((length + 2) * 6), {.name = "air", .chance = 0}),
      .layer_chance = {},
  };
  log.at(0, 0, 1) = {.name = trunk};
  for (int x = 2; x <= length + 1; ++x) {
    log.at(x, 0, 0) = {.name = "kyr_core:vine", .byte = 4, .chance = 120};
    log.at(x, 0, 1) = {.name = trunk, .byte = 12};
    log.at(x, 1, 1) = {
        .name = random.next(1, 2) == 1 ? "kyr_mushrooms:mushroom_brown" : "kyr_mushrooms:mushroom_red",
        .byte = 12,
        .chance = 160,
    };
    log.at(x, 0, 2) = {.name = "kyr_core:vine", .byte = 5, .chance = 120};
  }
  // The turn is settled before clearing, because it decides whether the long side lies along x or
  // z. The reach is one less than the size, as both corners count: a length of 5 gives a size of 7
  // by 2 by 3 and a reach of 6, 1, 2.
  const Turn turn = static_cast<Turn>(random_int(0, 3));
  clear_plants(pos, turn == Turn::by_0 || turn == Turn::by_180 ? Pos{length + 1, 1, 2} : Pos{2, 1, length + 1});
  return place_schematic(pos, log, {.turn = turn});
}

// On a slope the water of a lake without a border runs off. No plants have grown in its course.
void clear_course(const std::vector<Pos>& lake) {
  constexpr int full = 8;
  // Bounds the work on long slopes. It counts the entries looked at, also those that are skipped.
  constexpr std::size_t longest = 5000;
  struct Flow {
    Pos pos;
    int level;
  };
  const auto is_open = [](Pos pos) {
    const ItemDef& def = def_at(pos);
    return def.name == "air" || def.groups["dig_by_water"];
  };
  // The strongest level that has reached each node so far. A node not seen yet reads as 0, so a
  // flow of level 0 is dropped: on flat ground the levels 7 to 1 clear seven nodes out from the
  // lake.
  std::map<Pos, int> levels;
  std::vector<Flow> course;
  const auto spread = [&](Pos from, int level) {
    for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}) course.push_back({from + side, level});
  };
  for (const Pos cell : lake) spread(cell, full - 1);
  for (std::size_t i = 0; i < course.size() && i < longest; ++i) {
    // This must be a copy, since the pushes below may move the whole vector. For the same reason
    // the loop goes by index.
    const auto [pos, level] = course[i];
    if (level <= levels[pos] || !is_open(pos)) continue;
    levels[pos] = level;
    clear_plant(pos);
    // Falling water is at full strength again and doesn't spread until it lands; from there it
    // goes on sideways with level 7.
    if (is_open(pos.below())) course.push_back({pos.below(), full});
    else spread(pos, level - 1);
  }
}

// The liquid replaces only nodes listed in cells. Leaving border empty means that no shore is laid
// and the course of the outflow is cleared of plants instead.
struct Lake {
  int radius;
  Name liquid;
  List<Name> cells;
  Name border;
};
// Makes a place_func for one kind of lake, which it keeps as a copy because the argument is gone
// by the time of the call. The lake itself is dug later, when the last block around it has
// emerged, so true says only that it was asked for, even if no fitting node turns up.
auto lake(const Lake& lake) {
  return [lake](Pos pos, const StructureDefinition&, Random& random, std::int64_t) {
    const int r = lake.radius;
    // The callback may outlive the caller's generator, so it gets one of its own, seeded by a draw
    // from that one.
    emerge(pos + Pos{-r, -2, -r}, pos + Pos{r, 15, r},
        [=, random = Random(random.next(0, 1 << 30))](Pos, Emerged, int remaining) mutable {
          if (remaining) return;
          std::vector<Pos> cells = find_nodes(pos + Pos{-r, -1, -r}, pos + Pos{r, -1, r}, lake.cells);
          if (cells.empty()) return;
          sort_from(cells, Vec(pos));
          // At least one cell stays, which the check for an empty list above ensures. With radius
          // 5 there are at most 121, all in the layer below pos.
          cells.resize(static_cast<std::size_t>(random.next(1, std::ssize(cells))));
          // Comes before the shore is gathered: a neighbour that belongs to the lake is then known
          // by its name and isn't walled up.
          set_nodes(cells, {lake.liquid});
          std::vector<Pos> above, around;
          for (const Pos cell : cells) {
            for (int y = 1; y <= 20; ++y) {
              clear_plant(cell.above(y));
              above.push_back(cell.above(y));
            }
            if (!lake.border.empty())
              for (const Pos side : neighbours)
                if (node_name(cell + side) != lake.liquid) around.push_back(cell + side);
          }
          for (const Pos plant : around) clear_plant(plant);
          set_nodes(above, {"air"});
          set_nodes(around, {lake.border});
          // Comes last, as it follows the open nodes from the finished lake downhill.
          if (lake.border.empty()) clear_course(cells);
        });
    return true;
  };
}

// Columns start up to reach nodes away in x and z. Their height is drawn between least and most
// before the distance is taken off, and one node in magma_in is magma on average.
struct Column {
  int reach, least, most, magma_in;
};
auto basalt_columns(const Column& kind) {
  return [kind](Pos pos, const StructureDefinition&, Random& random, std::int64_t) {
    std::vector<Pos> places = find_nodes(
        pos + Pos{-kind.reach, -1, -kind.reach}, pos + Pos{kind.reach, -1, kind.reach}, {"air", basalt, blackstone});
    if (places.empty()) return false;
    // All places lie in one layer, so the 0 for y adds the same to each and the order depends on x
    // and z alone.
    sort_from(places, {double(pos.x), 0, double(pos.z)});
    places.resize(static_cast<std::size_t>(random.next(1, std::ssize(places))));
    std::vector<Pos> hot, cold;
    for (const Pos place : places) {
      // A column needs something to stand on. The place itself may be air, which lets columns fill
      // dents in the ground.
      if (node_name(place.below()) == "air") continue;
      // Columns get lower away from the middle. With a most of 14, the one right under pos is at
      // distance 1 and has up to 14 nodes, y from 0 to 13. At the corner of reach 5 the distance
      // is about 7.1, so a draw of 7 or less gives a negative height and no column.
      const double height = static_cast<double>(random.next(kind.least, kind.most)) - distance(Vec(pos), Vec(place));
      for (int y = 0; y <= height; ++y) (random.next(1, kind.magma_in) == 1 ? hot : cold).push_back(place.above(y));
    }
    set_nodes(hot, {magma});
    set_nodes(cold, {basalt});
    return true;
  };
}

// Turns a patch of ground under air into lava, closes it in with basalt at the sides and below,
// then makes about a third of the lava magma. The lava has to be set first, since the basalt goes
// wherever a neighbour isn't lava by name.
bool lavadelta(Pos pos, const StructureDefinition&, Random& random, std::int64_t) {
  std::vector<Pos> places = find_nodes_under_air(
      pos + Pos{-10, -2, -10}, pos + Pos{10, -1, 10}, {basalt, blackstone, "kyr_nether:netherrack"});
  if (places.empty()) return false;
  sort_from(places, {double(pos.x), 0, double(pos.z)});
  places.resize(static_cast<std::size_t>(random.next(1, std::ssize(places))));
  set_nodes(places, {nether_lava});
  std::vector<Pos> hot, cold;
  for (const Pos place : places) {
    for (const Pos side : neighbours)
      if (node_name(place + side) != nether_lava) cold.push_back(place + side);
    if (random_int(1, 3) == 1) hot.push_back(place);
  }
  set_nodes(cold, {basalt});
  set_nodes(hot, {magma});
  return true;
}

struct Density {
  double offset, scale;
  int seed, octaves;
  double persistence;
  bool absvalue;
};
// The features share a spread of 250 and differ only in the values of their Density.
NoiseParams noise(const Density& d) {
  NoiseParams params{
      .offset = d.offset,
      .scale = d.scale,
      .spread = {250, 250, 250},
      .seed = d.seed,
      .octaves = d.octaves,
      .persistence = d.persistence,
  };
  params.absvalue = d.absvalue;
  return params;
}

void load() {
  const auto& vars = kyr_vars::vars();
  // A water level that is missing or can't be read as a number counts as 1.
  const int water = static_cast<int>(read_number(map_setting("water_level")).value_or(1)), top = vars.mg_overworld_max,
            lava = vars.mg_lava_nether_max, nether = vars.mg_nether_max;
  // Fills in what the features have in common. It overwrites the noise and the range of heights,
  // so setting these in def has no effect.
  const auto feature = [](Name name, StructureDefinition def, const Density& density, int y_min, int y_max) {
    def.terrain_feature = true;
    def.noise_params = noise(density);
    def.y_min = y_min;
    def.y_max = y_max;
    kyr_structures::register_structure(name, def);
  };
  feature("fallen_tree",
      {
          .place_on = {"group:grass_block"},
          .sidelen = 18,
          .solid_ground = true,
          .on_place = has_open_ground,
          .place_func = fallen_tree,
      },
      {0.00018, 0.01011, 24533, 3, 0.66, false}, water, top);
  const Name rock = "group:material_stone", sand = "group:sand", dirt = "group:dirt", grass = "group:grass_block",
             mud = "kyr_mud:mud", source = "kyr_core:water_source";
  feature("lavapool",
      {
          .place_on = {sand, dirt, "group:stone"},
          .all_floors = true,
          .place_func = lake({5, "kyr_core:lava_source", {rock, sand, dirt}, "kyr_core:stone"}),
      },
      {0, 0.0000022, 78375213, 3, 0.001, true}, water, top);
  feature("water_lake",
      {
          .place_on = {dirt, "group:stone"},
          .all_floors = true,
          .place_func = lake({5, source, {rock, sand, dirt, grass}, "kyr_core:dirt_with_grass"}),
      },
      {0, 0.000032, 756641353, 3, 0.001, true}, water, top);
  // The only lake here without a border, so its water may run off and clear_course comes into
  // play. The seed is too large for an int and is reduced to 2048274059; without the remainder the
  // braces wouldn't compile.
  feature("water_lake_mangrove_swamp",
      {
          .place_on = {mud},
          .biomes = {"MangroveSwamp"},
          .all_floors = true,
          .place_func = lake({3, source, {rock, sand, dirt, grass, mud}, {}}),
      },
      {0, 0.0032, 6343241353 % 2147483647, 3, 0.001, true}, water, top);
  const List<Name> ground{blackstone, basalt}, delta{"BasaltDelta"};
  feature("basalt_column",
      {
          .place_on = ground,
          .spawn_by = {"air"},
          .biomes = delta,
          .num_spawn_by = 2,
          .all_floors = true,
          .place_func = basalt_columns({5, 1, 14, 25}),
      },
      {0, 0.003, 72235213, 5, 0.3, true}, lava + 1, nether - 20);
  // The upper limit leaves room for the height: a pillar drawn at 35 right under pos reaches 33
  // nodes above it, which is 7 below mg_nether_max at the highest pos.
  feature("basalt_pillar",
      {
          .place_on = ground,
          .biomes = delta,
          .all_floors = true,
          .place_func = basalt_columns({2, 19, 35, 20}),
      },
      {0, 0.001, 7113, 5, 0.1, true}, lava + 1, nether - 40);
  // Needs no room at the top, since it changes only nodes below pos.
  feature("lavadelta",
      {
          .place_on = ground,
          .spawn_by = ground,
          .biomes = delta,
          .num_spawn_by = 2,
          .all_floors = true,
          .place_func = lavadelta,
      },
      {0, 0.005, 78375213, 5, 0.1, true}, lava + 1, nether);
}

const Module module{"kyr_terrain_features", {.needs = {"kyr_init", "kyr_structures"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_terrain_features
