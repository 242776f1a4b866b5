// kyr_nether_fortresses.cpp: outposts, bridges over the lava and the piglins' bulwarks.
#include "kyr_init/kyr_vars.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_nether_fortresses {
namespace {

using namespace kyr_structures;

constexpr Name brick = "kyr_nether:nether_brick";
List<Name> skeleton_floors() { return {"kyr_blackstone:blackstone_chiseled_polished"}; }
List<Name> piglin_floors() {
  return {"kyr_blackstone:blackstone_brick_polished", "kyr_stairs:slab_blackstone_polished"};
}
// Bounds each leg: a column with no solid node under it still ends after 64 bricks.
constexpr int longest_leg = 64;
constexpr int deck = 13;  // of an outpost, and of the bridges that lead away from it

constexpr LootRow bulwark_treasure[] = {
    // item, weight, least, most, enchanted
    {"kyr_blackstone:blackstone_gilded", 1, 8, 12},
    {"kyr_core:iron_ingot", 1, 4, 9},
    {"kyr_core:gold_ingot", 1, 4, 9},
    {"kyr_core:crying_obsidian", 1, 3, 8},
    {"kyr_bows:crossbow", 1, 1, 1, enchanted},
    {"kyr_core:goldblock"},
    {"kyr_tools:sword_gold"},
    {"kyr_tools:axe_gold", 1, 1, 1, enchanted},
    {"kyr_armor:helmet_gold", 1, 1, 1, enchanted},
    {"kyr_armor:chestplate_gold", 1, 1, 1, enchanted},
    {"kyr_armor:leggings_gold", 1, 1, 1, enchanted},
    {"kyr_armor:boots_gold", 1, 1, 1, enchanted},
};

// The weights add up to 11, so arrows and string each come in 4 of 11 draws, and each of the other
// three in 1 of 11.
constexpr LootRow bulwark_supplies[] = {
    {"kyr_bows:arrow", 4, 5, 17},
    {"kyr_mobitems:string", 4, 1, 6},
    {"kyr_core:iron_nugget", 1, 2, 6},
    {"kyr_core:gold_nugget", 1, 2, 6},
    {"kyr_mobitems:leather", 1, 1, 3},
};

constexpr LootRow bulwark_rarities[] = {
    {"kyr_compass:lodestone"},
    {"kyr_armor:rib"},
};

// Searches only the single column from pos up to 20 nodes above it, so the spawner in the
// schematic has to stand right over pos. The first one found is set up, and without one nothing
// happens.
void set_blazes(Pos pos) {
  const std::vector<Pos> cages = find_nodes(pos, pos.above(20), {"kyr_mobspawners:spawner"});
  if (cages.empty()) return;
  kyr_mobspawners::setup_spawner(
      cages[0], {.mob = "mobs_yrm:blaze", .max_light = 11, .max_mobs_in_area = 10, .player_distance = 8});
}

// Sets the blazes, then grows a leg down from each brick in the lowest layers until the node below
// is solid or the leg is longest_leg long. The box starts 2 below pos because the bridges are set
// 2 nodes lower than the outpost.
void finish_with_bridges(Pos pos) {
  set_blazes(pos);
  std::vector<Pos> legs;
  for (Pos cell : find_nodes(pos - Pos{45, 2, 45}, pos + Pos{45, 0, 45}, {brick}))
    for (int i = 0; i < longest_leg && !group(kyr_vars::get_node(cell.below(), true), "solid"); ++i) {
      // Stepping down before storing leaves the brick that was found out of the list, so legs
      // holds only the nodes to be filled.
      --cell.y;
      legs.push_back(cell);
    }
  // Written in one go after the search, so no leg is measured against another leg that has just
  // been built.
  set_nodes(legs, {brick, 2});
  // Both corners have the same height, so only chiseled floors exactly 13 above pos get wither
  // skeletons.
  spawn_mobs("mobs_yrm:witherskeleton", skeleton_floors(), pos + Pos{-45, deck, -45}, pos + Pos{45, deck, 45}, 5);
}

void finish_bridge(Pos pos) {
  spawn_mobs("mobs_yrm:witherskeleton", skeleton_floors(), pos - Pos{14, 0, 14}, pos + Pos{14, 24, 14}, 5);
}

// Puts each kind of mob on its own floor nodes within the same box. Piglins and brutes also have
// spawn rules in load(), while hoglins have none.
void finish_bulwark(Pos pos) {
  const Pos low = pos - Pos{14, 0, 14}, high = pos + Pos{14, 24, 14};
  spawn_mobs("mobs_yrm:piglin", piglin_floors(), low, high, 5);
  let_stay(spawn_mobs("mobs_yrm:piglin_brute", piglin_floors(), low, high));
  let_stay(spawn_mobs("mobs_yrm:hoglin", {"kyr_blackstone:nether_gold"}, low, high, 4));  // no others come
}

// Builds the four schematic names of a stem: "nether_bridge" gives
// kyr_nether_fortresses_nether_bridge_1 to kyr_nether_fortresses_nether_bridge_4. Each stem used
// in load() therefore needs four files, numbered from 1.
List<Text> numbered(const char* stem) {
  List<Text> all{};
  for (int i = 1; i <= 4; ++i) all.add(cat("kyr_nether_fortresses_", stem, "_", i));
  return all;
}

// Registers four structures and three spawn rules, with all heights taken from the limits of the
// Nether and its lava. The floor lists are shared between the spawn rules and the after_place
// functions, so a change to one of them affects both the first mobs and the later ones.
void load() {
  const auto& vars = kyr_vars::vars();
  const int low = vars.mg_nether_min, high = vars.mg_nether_max, lava = vars.mg_lava_nether_max;
  const List<Name> ground{"kyr_nether:netherrack", "kyr_crimson:crimson_nylium", "kyr_crimson:warped_nylium",
      "kyr_blackstone:basalt", "kyr_blackstone:soul_soil", "kyr_blackstone:blackstone", "kyr_nether:soul_sand"};
  const List<Name> biomes{"Nether", "SoulsandValley", "WarpedForest", "CrimsonForest", "BasaltDelta"};
  register_structure("nether_outpost",
      {
          .place_on = ground,
          .biomes = biomes,
          .fill_ratio = 0.01,
          .all_floors = true,
          .y_min = lava - 1,
          .y_max = high - 30,
          .chunk_probability = 900,
          .sidelen = 24,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = {"kyr_nether_fortresses_nether_outpost"},
          .door = Pos{0, 1, 4},
          .after_place = set_blazes,
      });

  // Bridges may also start from lava sources and bedrock, which the outposts and bulwarks don't
  // accept as ground.
  List<Name> anywhere{"kyr_nether:nether_lava_source"};
  for (const Name node : ground) anywhere.add(node);
  anywhere.add("kyr_core:bedrock");
  const List<Text> bridges = numbered("nether_bridge");
  // Floors are looked for deep down, and the offset then lifts the bridge by 15 to 20. The highest
  // floor allowed, lava - 20, thus gives a base between about lava - 5 and lava.
  register_structure("nether_bridge",
      {
          .place_on = anywhere,
          .fill_ratio = 0.01,
          .all_floors = true,
          .y_min = low - 4,
          .y_max = lava - 20,
          .chunk_probability = 500,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(15, 20)); },
          .sidelen = 38,
          .filenames = bridges,
          .after_place = finish_bridge,
      });

  // All four arms use the first bridge schematic, whereas bridges that stand alone draw from all
  // four.
  const List<Text> bridge{bridges[0]};
  // Unlike the other three, this one gives no ground, fill ratio or height range. Its bridges
  // start 24 nodes from the middle on each side, and each is given its own quarter turn.
  register_structure("nether_outpost_with_bridges",
      {
          .sidelen = 24,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = {"kyr_nether_fortresses_nether_outpost"},
          .door = Pos{0, 1, 4},
          .daughters = {{bridge, {0, -2, -24}, Turn::by_180}, {bridge, {0, -2, 24}, Turn::by_0},
              {bridge, {-24, -2, 0}, Turn::by_270}, {bridge, {24, -2, 0}, Turn::by_90}},
          .after_place = finish_with_bridges,
      },
      true);
  // The rule goes by floor node and height and names no structure. It starts at the top of the
  // lava, while the piglin rules cover the whole height of the Nether.
  register_structure_spawn({
      .name = "mobs_yrm:witherskeleton",
      .spawnon = skeleton_floors(),
      .y_min = lava,
      .y_max = high,
      .chance = 15,
      .limit = 4,
  });

  // Shell and interior are drawn separately from four schematics each, which gives up to 16
  // combinations. The interior is a daughter at the same origin and without a turn, so its files
  // have to line up with those of the shell. Basalt deltas are left out here, though outposts may
  // stand there.
  register_structure("nether_bulwark",
      {
          .place_on = ground,
          .biomes = {"Nether", "SoulsandValley", "WarpedForest", "CrimsonForest"},
          .fill_ratio = 0.01,
          .all_floors = true,
          .y_min = lava - 1,
          .y_max = high - 30,
          .chunk_probability = 900,
          .sidelen = 36,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = numbered("nether_bulwark"),
          .door = Pos{0, 1, 1},
          .daughters = {{numbered("nether_bulwark_interior"), {0, 0, 0}, Turn::by_0}},
          .after_place = finish_bulwark,
          .loot = {{"kyr_chests:chest_small",
              {pool(1, 2, bulwark_treasure), pool(2, 4, bulwark_supplies), pool(1, 1, bulwark_rarities)}}},
          .construct_nodes = {"group:wall"},
      });
  register_structure_spawn({
      .name = "mobs_yrm:piglin",
      .spawnon = piglin_floors(),
      .y_min = low,
      .y_max = high,
      .chance = 10,
      .limit = 9,
  });
  register_structure_spawn({
      .name = "mobs_yrm:piglin_brute",
      .spawnon = piglin_floors(),
      .y_min = low,
      .y_max = high,
      .chance = 20,
      .limit = 4,
  });
}

const Module module{"kyr_nether_fortresses", {.needs = {"kyr_init", "kyr_mobspawners", "kyr_structures"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_nether_fortresses
