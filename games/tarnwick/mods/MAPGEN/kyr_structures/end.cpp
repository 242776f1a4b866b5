// end.cpp: what stands in the End: the platform where travellers arrive, the dragon's portal, spikes and ships.
#include "engine/mapgen/mapgen.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_itemframes/kyr_itemframes.h"
#include "kyr_structures/parts.h"
#include "mobs_yrm/mobs_yrm.h"
#include "panes/panes.h"

namespace tarnwick::kyr_structures {
namespace {

constexpr Name obsidian = "kyr_core:obsidian", end_stone = "kyr_end:end_stone", purpur = "kyr_end:purpur_block";
constexpr Name frame = "kyr_itemframes:item_frame", chest = "kyr_chests:chest_small", shulker = "mobs_yrm:shulker";
constexpr int spikes = 10;

// Makes a floor of 5 by 5 with three layers of air above it. Only air and end stone are replaced,
// so anything else that stands there stays.
bool build_platform(Pos pos, const StructureDefinition&, Random&, std::int64_t) {
  set_nodes(find_nodes(pos - Pos{2, 0, 2}, pos + Pos{2, 0, 2}, {"air", end_stone}), {obsidian});
  set_nodes(find_nodes(pos + Pos{-2, 1, -2}, pos + Pos{2, 3, 2}, {"air", end_stone}), {"air"});
  return true;
}

// The way out opens when the dragon is dead.
void bring_dragon(Pos pos, const StructureDefinition&, Random&, std::int64_t seed) {
  // In a peaceful world this ends before the portal nodes are removed, so the way out stays as the
  // schematic brought it.
  if (is_peaceful()) return;
  const Pos low = pos - Pos{16, 16, 16}, high = pos + Pos{16, 21, 16};
  emerge(low, high, [=](Pos, Emerged, int remaining) {
    // The callback comes repeatedly while the area loads; only the call with nothing remaining may
    // act, or the dragon would be added several times. It holds copies, as it can run after this
    // function has returned.
    if (remaining) return;
    set_nodes(find_nodes(low, high, {"kyr_portals:portal_end"}), {"air"});
    if (const Object dragon = add_entity(Vec(pos) + Vec{3, 11, 3}, "mobs_yrm:enderdragon")) {
      dragon.set(mobs_yrm::_portal_pos, Vec(pos));
      // A dragon that was summoned again isn't marked as the initial one; the seed carries that
      // difference.
      if (seed != summoned) dragon.set(mobs_yrm::_initial, true);
    } else {
      log_error("[kyr_mapgen_core] ERROR! Ender dragon doesn't want to spawn");
    }
    relight(low, high);
  });
}

// Spikes

void build_cage(Pos top, int width) {
  // Half the side of the cage: 1 for a width of 6, 4 for a width of 12. It is never 0, so the
  // crystal in the middle has room.
  const int ring = std::max(1, width / 2 - 2);
  std::vector<Pos> bars;
  // Only the outline of each square is filled, which gives four walls without a roof. A width of 6
  // makes 7 layers of 8 bars.
  for (int y = 0; y <= width; ++y)
    for (int x = -ring; x <= ring; ++x)
      for (int z = -ring; z <= ring; ++z)
        if (std::abs(x) == ring || std::abs(z) == ring) bars.push_back(top + Pos{x, y + 1, z});
  set_nodes(bars, {"panes:bar_flat"});
  // A pane takes its shape from its neighbours, so this waits until all the bars stand.
  for (const Pos bar : bars) panes::update_pane(bar);
}

// Picks the columns on the level of pos, then raises obsidian from one node above it. Columns that
// begin in neither air nor a solid node are left out.
void build_pillar(Pos pos, int width, int height, bool caged) {
  const int half = width / 2;
  std::vector<Pos> base = find_nodes(pos - Pos{half, 0, half}, pos + Pos{half, 0, half}, {"air", "group:solid"});
  std::vector<Pos> pillar;
  // Keeping the nearest 55 percent of a square turns it into a rough disc. A width of 6 gives 7 by
  // 7 = 49 columns, of which 26.95, rounded up to 27, remain. Stable sorting settles ties by the
  // order in which the nodes were found.
  std::ranges::stable_sort(base, {}, [pos](Pos column) { return distance(Vec(column), Vec(pos)); });
  base.resize(static_cast<std::size_t>(std::ceil(static_cast<double>(base.size()) * 0.55)));
  for (const Pos column : base)
    for (int y = 1; y <= height; ++y) pillar.push_back(column.above(y));
  set_nodes(pillar, {obsidian});
  // This is the highest obsidian. Bedrock comes on top of it, the crystal above that, and a cage
  // starts at the height of the bedrock.
  const Pos top = pos.above(height);
  set_node(top.above(), {"kyr_core:bedrock"});
  add_entity(Vec(top.above(2)), "kyr_end:crystal");
  if (caged) build_cage(top, width);
}

// All draws are made before the area loads, because the generator belongs to the caller and the
// callback may run later. Heights go from 6 * 4 = 24 to 12 * 6 = 72. True is returned without
// waiting for the pillar.
bool build_spike(Pos pos, const StructureDefinition&, Random& random, std::int64_t) {
  const int width = static_cast<int>(random.next(6, 12)), half = width / 2;
  const int height = width * static_cast<int>(random.next(4, 6));
  const bool caged = random.next(1, 3) == 1;
  emerge(pos - Pos{half, 0, half}, pos + Pos{half, height + width, half}, [=](Pos, Emerged, int remaining) {
    if (!remaining) build_pillar(pos, width, height, caged);
  });
  return true;
}

// Ships and boats of the outer islands

void guard_ship(Pos pos, const StructureDefinition& def) {
  // Shulkers are spread over the purpur in a box around pos, from one node below it upwards. One
  // more is put beneath the item frame; where no frame is found, that one is left out.
  const int side = def.sidelen, half = side / 2;
  spawn_mobs(shulker, {purpur}, pos - Pos{half, 1, half}, pos + Pos{half, side, half});
  if (const auto shown = find_node_near(Vec(pos), side, {frame})) add_entity(Vec(*shown) - Vec{0, 1.5, 0}, shulker);
}

// Weights count relative to their sum, which is 116 here, so a bone has 20 chances in 116 at each
// draw.
constexpr LootRow boat_loot[] = {
    // item, weight, least, most, enchanted
    {"kyr_mobitems:bone", 20, 4, 6},
    {"kyr_farming:beetroot_seeds", 16, 1, 10},
    {"kyr_core:gold_ingot", 15, 2, 7},
    {"kyr_core:iron_ingot", 15, 4, 8},
    {"kyr_core:diamond", 3, 2, 7},
    {"kyr_mobitems:saddle", 3, 1, 1},
    {"kyr_core:emerald", 2, 1, 3},
    {"kyr_tools:pick_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_tools:shovel_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_tools:sword_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:helmet_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:chestplate_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:leggings_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:boots_iron_enchanted", 3, 1, 1, enchanted},
    {"kyr_tools:pick_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_tools:shovel_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:helmet_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:leggings_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:boots_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_core:emerald", 2, 1, 3},
    {"kyr_mobitems:iron_horse_armor", 1, 1, 1},
    {"kyr_mobitems:gold_horse_armor", 1, 1, 1},
    {"kyr_core:apple_gold_enchanted", 2, 1, 1},
};
constexpr LootRow finer_loot[] = {
    // Ships have both.
    {"kyr_armor:spire", 1, 1, 1},
    {"kyr_books:book", 1, 1, 1, enchanted},
    {"kyr_tools:sword_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:chestplate_diamond_enchanted", 3, 1, 1, enchanted},
    {"kyr_mobitems:diamond_horse_armor", 1, 1, 1},
};
// The only row in its pool, so its weight competes with nothing.
constexpr LootRow wings[] = {{"kyr_armor:elytra", 100}};

// The finer rows raise the sum of weights from 116 to 125, so each common item becomes a little
// rarer in ships than in boats.
kyr_loot::Pool ship_loot() {
  std::vector<LootRow> rows(std::begin(boat_loot), std::end(boat_loot));
  rows.insert(rows.end(), std::begin(finer_loot), std::end(finer_loot));
  return pool(2, 6, rows);
}

// Ships differ from boats by the item on show: its entity is brought up to date with the frame
// first, then the guards come as they do for boats.
void finish_ship(Pos pos, const StructureDefinition& def) {
  if (const auto shown = find_node_near(Vec(pos), def.sidelen, {frame})) kyr_itemframes::update_item_entity(*shown);
  guard_ship(pos, def);
}

// Both kinds look for end stone in the same biomes, but the drawn offset parts them: ships lie 20
// to 50 nodes below the floor that was found, boats float 15 to 30 above it.
void register_islands() {
  const List<Name> islands{"End", "EndHighlands", "EndMidlands", "EndBarrens", "EndSmallIslands"};
  const List<Name> furniture{"kyr_chests:ender_chest_small", "kyr_chests:ender_chest", "kyr_brewing:stand_000",
      "kyr_chests:violet_shulker_box_small"};
  register_structure("end_shipwreck",
      {
          .place_on = {end_stone},
          .biomes = islands,
          .fill_ratio = 0.001,
          .all_floors = true,
          .chunk_probability = 800,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(-50, -20)); },
          .sidelen = 32,
          .filenames = {"kyr_structures_end_shipwreck_1"},
          .after_place = finish_ship,
          .loot = {{frame, {pool(1, 1, wings)}}, {chest, {ship_loot()}}},
          .construct_nodes = furniture,
      });
  register_structure("end_boat",
      {
          .place_on = {end_stone},
          .biomes = islands,
          .fill_ratio = 0.01,
          .all_floors = true,
          .chunk_probability = 900,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(15, 30)); },
          .sidelen = 20,
          .filenames = {"kyr_structures_end_boat"},
          .after_place = guard_ship,
          .loot = {{chest, {pool(2, 6, boat_loot)}}},
          .construct_nodes = furniture,
      });
  const auto& vars = kyr_vars::vars();
  // This goes by the node alone and isn't tied to ships, so shulkers can appear on purpur anywhere
  // between the two heights of the End.
  register_structure_spawn({
      .name = shulker,
      .spawnon = {purpur},
      .y_min = vars.mg_end_min,
      .y_max = vars.mg_end_max,
      .chance = 10,
      .limit = 6,
  });
}

}  // namespace

void register_end_structures() {
  const auto& vars = kyr_vars::vars();
  const Pos portal = vars.mg_end_exit_portal_pos;
  register_structure(
      "end_spawn_obsidian_platform", {.static_pos = {vars.mg_end_platform_pos}, .place_func = build_platform});
  register_structure("end_exit_portal",
      {
          .static_pos = {portal},
          .filenames = {"kyr_structures_end_exit_portal"},
          .after_place = bring_dragon,
      });
  // The same schematic as above, but here its portal nodes stay and no dragon comes. No position
  // is given, so it has to be placed by name.
  register_structure("end_exit_portal_open",
      {
          .filenames = {"kyr_structures_end_exit_portal"},
          .after_place =
              [](Pos pos) {
                relight(pos - Pos{16, 16, 16}, pos + Pos{16, 16, 16});
              },
      });
  register_structure("end_gateway_portal", {.filenames = {"kyr_structures_end_gateway_portal"}});
  List<Pos> circle{};
  // Ten spikes stand 36 degrees apart, 43 nodes from the portal. They start 20 nodes below it, so
  // the lowest possible one, 24 high, still ends 4 above the portal's level.
  for (int i = 0; i < spikes; ++i) {
    const double angle = 2 * M_PI * i / spikes;
    circle.add(node_at(Vec(portal) + Vec{43 * std::cos(angle), -20, 43 * std::sin(angle)}));
  }
  register_structure("end_spike", {.static_pos = circle, .place_func = build_spike});
  register_islands();
}

}  // namespace tarnwick::kyr_structures
