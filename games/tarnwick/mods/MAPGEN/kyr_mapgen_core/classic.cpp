// classic.cpp: worlds of the generator "v6". It knows nothing of the dimensions and biomes: the underworld and the End
// are made of its ordinary ground, and nothing marks where structures stand. Both are put right here.
#include <algorithm>
#include "engine/defs/id_set.h"
#include "engine/mapgen/biomes.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_mapgen_core/parts.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// Ids of the ground nodes, found once for each game in load_classic. They are filled in there by
// position, so both places need the same order.
struct State {
  std::uint16_t water, stone, sand, dirt, nether_lava, netherrack, soul_sand;
};
PerGame<State> state;

// Both ranges include their ends, so a chunk that only touches a range counts.
bool overlaps(Pos low, Pos high, int lowest, int highest) { return low.y <= highest && high.y >= lowest; }

// The ground of the dimensions. Cells that hold something else by now, such as void or bedrock, stay.

template <class Change> bool change_all(Change change) {
  // This walks the whole buffer, not just the cells from low to high. The result is true only if
  // some id really differs, and basic passes that on.
  bool changed = false;
  for (std::uint16_t& id : chunk_buffer().ids) {
    const std::uint16_t old = std::exchange(id, change(id));
    changed |= id != old;
  }
  return changed;
}

bool fix_nether() {
  const State& s = *state;
  const IdSet& water = ids_of({"group:water"});
  return change_all([&](std::uint16_t id) {
    // The first match wins, and an id that matches nothing comes back as it was.
    return water[id] ? s.nether_lava : id == s.stone ? s.netherrack : id == s.sand || id == s.dirt ? s.soul_sand : id;
  });
}

bool fix_end() {
  const State& s = *state;
  return change_all([&](std::uint16_t id) {
    return id == s.water || id == s.stone || id == s.sand || id == s.dirt ? air_id : id;
  });
}

// A top half that came to stand on something else goes.
bool remove_mgv6_broken_plants(Pos low, Pos high) {
  bool changed = false;
  for (Pos pos : find_nodes(low, high, {"group:double_plant"})) {
    ChunkBuffer& buffer = chunk_buffer();
    // The group has the value 1 for a lower half and 2 for an upper one. Reading the buffer shows
    // what the fixes before have already changed.
    const auto half = [&](Pos at) { return item_of_id(buffer.ids[buffer.index(at)]).groups["double_plant"]; };
    // In a stack with the values 1, 2, 2 the middle node stays and the last one goes. The cell
    // below can lie one under low, so the buffer has to reach that far.
    if (half(pos) == 2 && half(pos.below()) != 1) {
      buffer.ids[buffer.index(pos)] = air_id;
      changed = true;
    }
  }
  return changed;
}

// Edits ids in the chunk buffer, whereas basic_node sets nodes in the world. A chunk that touches
// the range of a dimension is changed as a whole.
Changes basic(Pos low, Pos high) {
  bool changed = false;
  if (overlaps(low, high, vars().mg_nether_min, vars().mg_nether_max)) changed |= fix_nether();
  if (overlaps(low, high, vars().mg_end_min, vars().mg_end_max)) changed |= fix_end();
  changed |= remove_mgv6_broken_plants(low, high);
  return {.changed = changed};
}

// Mushrooms and fire

constexpr int most_light = 12;  // in which mushrooms grow, at noon

bool is_dark(Pos pos) {
  // 0.5 is noon, so a place that is dark only at night doesn't count. Where no light is known the
  // answer is no, and nothing grows.
  const std::optional<int> light = light_at(pos, 0.5);
  return light && *light <= most_light;
}
void set_mushroom(Pos pos, Random& random) {
  set_node(pos, {random.next(1, 2) == 1 ? Name("kyr_mushrooms:mushroom_brown") : Name("kyr_mushrooms:mushroom_red")});
}

void generate_underground_mushrooms(Pos low, Pos high, std::int64_t seed) {
  // The range holds for the mushroom, not for its ground: ground at y 0 would put one at y 1 and
  // is passed over.
  const int lowest = vars().mg_lava_overworld_max + 4, highest = 0;
  if (!overlaps(low, high, lowest, highest)) return;
  // basic_node gives the same seed to all three steps; the number taken off here and the one added
  // for the Nether keep their random sequences apart. In 64 bits, seed 1000 becomes -23359 and
  // doesn't wrap.
  Random random(seed - 24359);
  for (Pos ground : find_nodes_under_air(low, high,
           {"kyr_core:stone", "kyr_core:dirt", "kyr_core:mycelium", "kyr_core:podzol", "kyr_core:andesite",
               "kyr_core:diorite", "kyr_core:granite", "kyr_core:stone_with_coal", "kyr_core:stone_with_iron",
               "kyr_core:stone_with_gold"})) {
    const Pos pos = ground.above();
    // The draw comes last, so only dark cells in range use up a random number. 1 to 3 pass, which
    // is a chance of 3 in 1000; set_mushroom then draws once more for the kind.
    if (pos.y >= lowest && pos.y <= highest && is_dark(pos) && random.next(1, 1000) < 4) set_mushroom(pos, random);
  }
}

void generate_nether_decorations(Pos low, Pos high, std::int64_t seed) {
  if (!overlaps(low, high, vars().mg_nether_min, vars().mg_nether_max)) return;
  Random random(seed + 667);
  log_action("[kyr_mapgen_core] Nether decorations ", low, " ... ", high);
  // All are found before the first thing is placed.
  const std::vector<Pos>
      rock = find_nodes_under_air(low, high, {"kyr_nether:netherrack"}),
      magma = find_nodes_under_air(low, high, {"kyr_nether:magma"}),
      soul_sand = find_nodes_under_air(low, high, {"kyr_nether:soul_sand"});
  // The four loops share one random sequence. Another order, or one more draw, changes everything
  // after it for a given seed.
  for (Pos ground : rock)
    if (random.next(1, 100) <= 3) set_node(ground.above(), {kyr_fire::eternal_fire});
  for (Pos ground : magma)
    if (random.next(1, 150) == 1) set_node(ground.above(), {kyr_fire::eternal_fire});
  for (Pos ground : rock) {
    const Pos pos = ground.above();
    // The lowest mushroom stands 7 above the top of the lava, and the chance here is 4 in 1000.
    if (pos.y > vars().mg_lava_nether_max + 6 && is_dark(pos) && random.next(1, 1000) <= 4) set_mushroom(pos, random);
  }
  for (Pos ground : soul_sand)
    if (random.next(1, 85) == 1) set_node(ground.above(), {"kyr_nether:nether_wart"});
}

// Structures: cell by cell places are tried, and what the ground there is decides what may stand on it.

constexpr int highest_ground = 111, lowest_ground = -3, cell = 5;
constexpr int WITCH_HUT_HEIGHT = 3;  // of its floor
// Counted in trunks: legs start at y 1, one below the hut's position, so the lowest trunk can be
// at y -62.
constexpr int longest_leg = 64;

constexpr Name snowblock[] = {"kyr_core:snowblock"}, spruces[] = {"kyr_core:sprucetree", "kyr_core:spruceleaves"};
// Igloos and small ice spikes accept snowy grass as well; large ones count snow blocks alone.
constexpr Name snowy[] = {"kyr_core:snowblock", "kyr_core:dirt_with_grass_snow"};
constexpr Name around_fossils[] = {"kyr_core:sandstone", "kyr_core:stone", "kyr_core:diorite", "kyr_core:andesite",
    "kyr_core:granite", "kyr_core:stone_with_coal", "kyr_core:dirt", "kyr_core:gravel"};

// One object serves one chunk. All tries draw from its random sequence and share has_igloo_, so
// the order of calls decides what a seed yields.
class Structures {
 public:
  Structures(Pos low, Pos high, std::uint32_t seed)
      : columns_((high.x - low.x + 1) * (high.z - low.z + 1)), seed_(seed), random_(seed) {}

  // Searches down from y 111 to -3 for the first walkable node and gives up if the node above it
  // can't be built over. The kinds don't exclude each other: one snow block can lead to both an
  // igloo and an ice spike.
  void try_at(int x, int z) {
    Pos ground{x, highest_ground, z};
    while (ground.y >= lowest_ground && !is_walkable(ground)) --ground.y;
    if (ground.y < lowest_ground || !is_free(ground.above())) return;
    const Name on = node_name(ground);
    if (!has_igloo_ && (on == "kyr_core:snowblock" || on == "kyr_core:snow" || group(on, "grass_block_snow") == 1))
      igloo(ground);
    // Sandstone counts at any height searched, sand only from y 4 up, so that low shores have no
    // fossils.
    if (on == "kyr_core:sandstone" || (on == "kyr_core:sand" && ground.y > 3)) fossil(x, z);
    if (ground.y <= 0 && on == "kyr_core:dirt") witch_hut(ground);
    if (on == "kyr_core:snowblock") ice_spike(ground);
  }
  Random& random() { return random_; }

 private:
  static const ItemDef* registered(Pos pos) { return find_item(node_name(pos)); }
  static bool is_walkable(Pos pos) {
    // find_item gives null for a name that isn't registered; such a node is neither ground nor
    // free.
    const ItemDef* def = registered(pos);
    return def && def->walkable;
  }
  static bool is_free(Pos pos) {
    const ItemDef* def = registered(pos);
    return def && def->buildable_to;
  }

  // A chance of 1 in n for each 16 × 16 columns, as one for the whole chunk.
  bool chance_in_chunk(int n) { return random_.next(1, n * columns_ / 256) == 1; }
  void place(const char* name, Pos pos) {
    const auto& all = kyr_structures::registered_structures();
    // A name that no structure is registered under is passed over without an error.
    if (const auto found = all.find(name); found != all.end())
      kyr_structures::place_structure(pos, found->second, random_, seed_);
  }

  void igloo(Pos ground) {
    // Counts 10 × 10 nodes at the height of the ground, of which 63 must be snowy. The cheap draw
    // comes first, so the count is rarely made.
    if (random_.next(1, 4400) != 1 || count_nodes(ground, ground + Pos{9, 0, 9}, snowy) < 63) return;
    place("igloo", ground.above());
    // Set whatever place has achieved, so a chunk asks for an igloo once at most.
    has_igloo_ = true;
  }

  void fossil(int x, int z) {
    if (!chance_in_chunk(64)) return;
    const auto layer = [](int n) { return static_cast<int>(*kyr_worlds::layer_to_y(n)); };
    // The height is drawn from layers 40 to 49 and doesn't depend on the ground found. Of the 5 ×
    // 5 × 5 = 125 cells there, 100 must be rock or soil, which keeps fossils out of large caves.
    const Pos pos{x, static_cast<int>(random_.next(layer(40), layer(49))), z};
    if (count_nodes(pos, pos + Pos{4, 4, 4}, around_fossils) >= 100) place("fossil", pos);
  }

  // On four legs in the swamp.
  void witch_hut(Pos ground) {
    if (!chance_in_chunk(48)) return;
    const auto biome = classic_biome_at(ground.above());
    if (!biome || biome->name != "Normal") return;
    struct Leg {
      int x, z;
    };
    // A row for each number of quarter turns, with the places of the four legs relative to the
    // hut.
    constexpr Leg legs[4][4] = {{{1, 1}, {1, 5}, {6, 1}, {6, 5}}, {{1, 2}, {5, 2}, {1, 7}, {5, 7}},
        {{2, 1}, {2, 5}, {7, 1}, {7, 5}}, {{1, 1}, {5, 1}, {1, 6}, {5, 6}}};
    const std::int64_t quarters = random_.next(0, 3);
    // An odd number of turns swaps the sides. With both ends counted, room is 11 * 5 * 9 = 495
    // either way, and each of these cells, from y 5 to 9, must be air, a water source or a lily.
    const Pos size = quarters % 2 ? Pos{8, 4, 10} : Pos{10, 4, 8},
              corner{ground.x - 1, WITCH_HUT_HEIGHT + 2, ground.z - 1};
    const int room = (size.x + 1) * (size.y + 1) * (size.z + 1);
    if (count_nodes(corner, corner + size, {"air", "kyr_core:water_source", "kyr_flowers:waterlily"}) != room) return;
    const Pos hut{ground.x, WITCH_HUT_HEIGHT - 1, ground.z};
    place("witch_hut", hut);
    // The condition does the work: it sets a trunk and goes on down until place_tree_if_free meets
    // something other than air, water or a lily, or the leg has 64 trunks.
    for (const Leg& leg : legs[quarters])
      for (Pos pos = hut + Pos{leg.x, -1, leg.z}; hut.y - pos.y <= longest_leg && place_tree_if_free(pos); --pos.y) {
      }
  }
  static bool place_tree_if_free(Pos pos) {
    const Name there = node_name(pos);
    if (there != "kyr_flowers:waterlily" && there != "kyr_core:water_source" && there != "kyr_core:water_flowing" &&
        there != "air")
      return false;
    return set_node(pos, {"kyr_core:tree"});
  }

  // They need a snow field, and no spruces where they rise.
  void ice_spike(Pos ground) {
    // One draw decides the kind: 1 and 2 mean large, 3 to 99 small, and the rest nothing. A large
    // one that doesn't fit isn't tried as a small one.
    const std::int64_t draw = random_.next(1, 58000);
    const Pos corner = ground + Pos{1, 0, 1};
    if (draw < 3) {
      if (count_nodes(corner, corner + Pos{3, 0, 3}, snowblock) >= 9 &&
          !count_nodes(corner.above(3), corner + Pos{3, 7, 3}, spruces))
        place("ice_spike_large", ground.above());
    } else if (draw < 100) {
      if (count_nodes(corner, corner + Pos{5, 0, 5}, snowy) >= 25 &&
          !count_nodes(corner.above(2), corner + Pos{5, 7, 5}, spruces))
        place("ice_spike_small", ground.above());
    }
  }

  int columns_;
  std::uint32_t seed_;
  Random random_;
  bool has_igloo_ = false;
};

void generate_mgv6_structures(Pos low, Pos high, std::uint32_t seed) {
  if (!overlaps(low, high, lowest_ground, highest_ground)) return;
  const Noise tries({.spread = {100, 100, 100}, .seed = 329, .octaves = 3, .persistence = 0.6});
  Structures structures(low, high, seed);
  // Noise sets how many tries a cell of 5 × 5 columns gets: 0.3 gives floor(2.7) + 1 = 3, values
  // from 0 to just below 1/9 give one, and negative ones none.
  for (int x = low.x; x <= high.x; x += cell)
    for (int z = low.z; z <= high.z; z += cell)
      for (int left = static_cast<int>(std::floor(9 * tries.at(x, z))) + 1; left > 0; --left) {
        // x is drawn in a statement of its own, since C++ leaves open which argument of a call is
        // evaluated first. With both draws in the call, the same seed could give other places with
        // another compiler.
        const int at = static_cast<int>(structures.random().next(x, x + cell - 1));
        structures.try_at(at, static_cast<int>(structures.random().next(z, z + cell - 1)));
      }
}

void basic_node(Pos low, Pos high, std::uint32_t seed) {
  generate_underground_mushrooms(low, high, seed);
  generate_nether_decorations(low, high, seed);
  generate_mgv6_structures(low, high, seed);
}

}  // namespace

// Does nothing for other generators. The ids have to be there before the first chunk is made,
// because basic reads them without a check.
void load_classic() {
  if (!generator_is("v6")) return;
  *state = {needed("kyr_core:water_source"), needed("kyr_core:stone"), needed("kyr_core:sand"), needed("kyr_core:dirt"),
      needed("kyr_nether:nether_lava_source"), needed("kyr_nether:netherrack"), needed("kyr_nether:soul_sand")};
  register_mgv6_decorations();
  register_generator("mgv6-fixes", basic, basic_node, 10);
}

}  // namespace tarnwick::kyr_mapgen_core
