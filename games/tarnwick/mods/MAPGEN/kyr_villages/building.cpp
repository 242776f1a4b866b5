// building.cpp: paths between the buildings, what they are made of there, and who and what is in them.
#include "engine/mapgen/mapgen.h"
#include "engine/world/schematic.h"
#include "kyr_loot/kyr_loot.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_util/kyr_util.h"
#include "kyr_villages/kyr_villages.h"

namespace tarnwick::settlements {
namespace {

using kyr_structures::LootRow;
constexpr Name chest_small = "kyr_chests:chest_small", chest = "kyr_chests:chest";
// furnish runs on_construct for the nodes of these kinds that it finds in a placed building. A
// name without an on_construct is logged and passed over there.
constexpr Name furnished[] = {"kyr_itemframes:item_frame", "kyr_furnaces:furnace", "kyr_anvils:anvil",
    "kyr_smoker:smoker", "kyr_barrels:barrel_closed", "kyr_blast_furnace:blast_furnace", "kyr_brewing:stand_000",
    "kyr_books:bookshelf", "kyr_composters:composter", chest};
// Added on both sides of a building's box when furnish looks for beds and water, so its search
// also reaches into neighbouring plots.
constexpr Pos around{20, 20, 20};

struct State {
  bool suits_ground = settings().flag("basic_pseudobiome_villages", true);
};
PerGame<State> state;

constexpr LootRow chest_loot[] = {
    // item, weight, least, most, enchanted
    {"kyr_core:diamond", 3, 1, 3},
    {"kyr_core:iron_ingot", 10, 1, 5},
    {"kyr_core:gold_ingot", 5, 1, 3},
    {"kyr_farming:bread", 15, 1, 3},
    {"kyr_core:apple", 15, 1, 3},
    {"kyr_tools:pick_iron", 5},
    {"kyr_tools:sword_iron", 5},
    {"kyr_armor:chestplate_iron", 5},
    {"kyr_armor:helmet_iron", 5},
    {"kyr_armor:leggings_iron", 5},
    {"kyr_armor:boots_iron", 5},
    {"kyr_core:obsidian", 5, 3, 7},
    {"kyr_core:sapling", 5, 3, 7},
    {"kyr_mobitems:saddle", 3},
    {"kyr_mobitems:iron_horse_armor"},
    {"kyr_mobitems:gold_horse_armor"},
    {"kyr_mobitems:diamond_horse_armor"},
};

// Each name within a name, one step after the other.
std::vector<std::pair<std::string, std::string>> swaps_for(const Planned& entry) {
  // The order matters, as adapted applies each pair to the result of the one before. The pairs
  // replace parts of names, so whatever follows the matched part is kept.
  std::vector<std::pair<std::string, std::string>> swaps{
      {"kyr_core:stonebrickcarved", "kyr_villages:stonebrickcarved"}};
  const auto add = [&](const char* from, const std::string& to) { swaps.emplace_back(from, to); };
  const Name on = entry.surface;
  // A lamp has rplc false in the table, so it keeps its drawn wood and stone. The swaps further
  // down that don't ask for this still apply to it.
  const bool suits = entry.building->rplc && state->suits_ground;
  if (suits && (on == "kyr_core:snow" || on == "kyr_core:dirt_with_grass_snow" || on == "kyr_core:podzol")) {
    add("kyr_core:tree", "kyr_core:sprucetree");
    add("kyr_core:wood", "kyr_core:sprucewood");
  }
  if (suits && (on == "kyr_core:sand" || on == "kyr_core:redsand")) {
    add("kyr_core:tree", "kyr_core:sandstonecarved");
    add("kyr_core:cobble", "kyr_core:sandstone");
    add("kyr_core:wood", "kyr_core:sandstonesmooth");
    add("kyr_core:brick_block", "kyr_core:redsandstone");
  }
  // Grass drawn in the schematic takes the material of the plot. On kyr_core:sand, a cell of
  // kyr_core:dirt_with_grass becomes kyr_core:sand.
  add("kyr_core:dirt_with_grass", on.str());
  add("kyr_stairs:stair_wood_outer", "kyr_stairs:slab_wood");
  add("kyr_stairs:stair_stone_rough_outer", "air");
  return swaps;
}

// Works on a copy, so that the drawing from read_schematic stays as it is for the next building,
// which may stand on other ground. The result is empty if the schematic can't be read.
std::shared_ptr<const Schematic> adapted(const Planned& entry) {
  const auto drawn = read_schematic(cat(module_folder("kyr_villages"), "/schematics/", entry.building->name, ".mts"));
  if (!drawn) return {};
  const auto swaps = swaps_for(entry);
  std::map<Name, Name> names;
  auto own = std::make_shared<Schematic>(*drawn);
  for (Schematic::Cell& cell : own->cells) {
    auto [known, is_new] = names.try_emplace(cell.name);
    // The replacements run once per distinct name; further cells of that name take the result from
    // the map.
    if (is_new) {
      std::string name = cell.name.str();
      for (const auto& [from, to] : swaps) name = replace_all(name, from, to);
      known->second = Name(name);
    }
    cell.name = known->second;
  }
  return own;
}

// What is in a building

std::vector<Pos> construct_node(Pos low, Pos high, Name node) {
  const ItemDef* def = find_item(node);
  if (!def) log_warning("[kyr_villages] Attempt to 'construct' inexistant nodes: ", node);
  else if (!def->on_construct) log_warning("[kyr_villages] No on_construct defined for node name ", node);
  if (!def || !def->on_construct) return {};
  // The positions are collected before the handlers run, so the caller gets them even where a
  // handler puts another node there.
  std::vector<Pos> found = find_nodes(low, high, {node});
  for (const Pos pos : found) def->on_construct(pos);
  return found;
}

void initialize_nearest(Pos pos, Name node, const char* ready) {
  // Only the nearest node within 7 counts: if that one is ready, a second one farther off isn't
  // touched.
  const auto found = find_node_near(Vec(pos), 7, {node}, true);
  if (found && meta(*found).text("infotext") != ready) kyr_structures::init_node_construct(*found);
}

void spawn_villagers(Pos low, Pos high) {
  for (const Pos bed : find_nodes(low, high, {"kyr_beds:bed_red_bottom"})) {
    // The id in the bed's metadata keeps it to one villager per bed. The searches of neighbouring
    // buildings overlap by up to 20 nodes, so a bed can be met several times.
    if (!meta(bed).text("villager").empty()) continue;
    const Object added = add_entity(Vec(bed), "mobs_yrm:villager");
    // When no mob comes of it, the bed stays unmarked, and a later search that meets it tries
    // again.
    if (kyr_mobs::Mob* villager = kyr_mobs::mob_of(added)) {
      villager->_bed = Vec(bed);
      meta(bed).set("villager", kyr_util::assign_uuid(added));
    }
  }
}

void furnish(const kyr_structures::Placed& placed, Random& random) {
  const Pos low = placed.low, high = placed.high;
  // Both points are turned and moved alike, so the difference drops the position and leaves the
  // turned direction: one step towards the side that the schematic has at negative z.
  const Pos doorstep = kyr_structures::in_world(placed, {0, 0, -1}) - kyr_structures::in_world(placed, {0, 0, 0});
  for (const Pos door : find_nodes(low, high, {"kyr_doors:wooden_door_b_1"}))
    kyr_structures::clear_way(door, doorstep, {door.y, true});
  for (const Name node : furnished)
    for (const Pos pos : construct_node(low, high, node))
      if (node == chest) fill_chest(pos, random);
  spawn_villagers(low - around, high + around);
  // The water keeps its name, but its byte becomes 0, whatever it was before.
  for (const Pos pos : find_nodes(low - around, high + around, {"group:water_palette"}))
    set_node(pos, {node_name(pos), 0});
}

}  // namespace

void paths(const Plan& plan) {
  // The plan must not be empty. The height stays that of the first building all the way, since the
  // steps are level; find_surface looks up or down from there.
  Pos at = plan[0].pos;
  for (std::size_t i = 1; i < plan.size(); ++i) {
    const Pos to = plan[i].pos;
    double away;
    // Steps towards the next building until it is one node away or less, and the next stretch
    // starts from there. From x 0 to x 3 on one line, the steps reach 1 and 2, with 2 and 1 left,
    // and the walk ends at 2.
    do {
      const auto distance_from = [&](Pos side) { return std::hypot(at.x + side.x - to.x, at.z + side.z - to.z); };
      const Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
      // Height doesn't count in the distance. Of two equally good sides, the one listed first
      // wins.
      const Pos next = *std::ranges::min_element(sides, {}, distance_from);
      away = distance_from(next);
      at = at + next;
      const auto surface = find_surface(at);
      // In a do-while loop this goes on to the condition, so a place without a surface leaves a
      // gap in the path but doesn't stop the walk.
      if (!surface) continue;
      kyr_structures::clear_plant(surface->pos.above());  // it would fall off
      const bool on_sand = surface->node == "kyr_core:sand" || surface->node == "kyr_core:redsand";
      swap_node(surface->pos, {on_sand ? Name("kyr_core:sandstonesmooth2") : Name("kyr_core:grass_path")});
    } while (away > 1);
  }
}

void place_building(const Planned& entry, std::shared_ptr<Random> random, Closure<void()> done) {
  const auto schematic = adapted(entry);
  if (!schematic) return;
  // Compares addresses, not names: the entry has to point into schematic_table itself, as a copied
  // Building wouldn't be recognized as the tower.
  const bool is_tower = entry.building == &schematic_table[0];
  // The callback shares ownership of the random numbers and holds `done` itself, so both last
  // until the schematic stands, even if place_building has returned by then.
  kyr_structures::place_schematic(entry.pos, schematic, {.turn = entry.turn, .force = true},
      [is_tower, random, done = std::move(done)](const kyr_structures::Placed& placed) {
        if (!is_tower) furnish(placed, *random);
        done();
      });
}

void spawn_iron_golem(Pos tower) {
  const auto path = find_node_near(Vec(tower), 50, {"kyr_core:grass_path"});
  if (!path) return;
  // The room the golem needs: 1.4 nodes wide and 2.7 high.
  constexpr Box room{-0.7, 0, -0.7, 0.7, 2.7, 0.7};
  const Vec place = place_to_stand(Vec(*path) + Vec{0, 0.5, 0}, 16, room);
  if (kyr_mobs::Mob* golem = kyr_mobs::mob_of(add_entity(place, "mobs_yrm:iron_golem"))) golem->_home = place;
}

void fill_chest(Pos pos, Random& random) {
  // A chest that has its list is not constructed again. One that still has no "main" list after
  // construction is left without loot.
  const bool is_ready = meta(pos).text("infotext") == "Chest" || inventory(pos).has_list("main");
  if (!is_ready) item_def(chest_small).on_construct(pos);
  if (!inventory(pos).has_list("main")) return;
  const std::vector<ItemStack> items = kyr_loot::get_multi_loot({kyr_structures::pool(3, 8, chest_loot)}, random);
  kyr_loot::fill_inventory(inventory(pos), "main", items, random);
}

void initialize_furnace(Pos pos) { initialize_nearest(pos, "kyr_furnaces:furnace", "furnace"); }
void initialize_anvil(Pos pos) { initialize_nearest(pos, "kyr_anvils:anvil", "anvil"); }

}  // namespace tarnwick::settlements
