// building.cpp: paths between the buildings, what they are made of there, and who and what is in them.
#include "doc/doc.h"
#include "engine/world/schematic.h"
#include "kyr_loot/kyr_loot.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_util/kyr_util.h"
#include "kyr_villages/parts.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_villages {
namespace {

using kyr_structures::item;
constexpr Name chest_small = "kyr_chests:chest_small", chest = "kyr_chests:chest";
constexpr Name furnished[] = {"kyr_itemframes:item_frame", "kyr_furnaces:furnace", "kyr_anvils:anvil", "kyr_smoker:smoker", "kyr_barrels:barrel_closed", "kyr_blast_furnace:blast_furnace",
                              "kyr_brewing:stand_000", chest};
constexpr int half_map_chunk_size = 40;
constexpr Pos around{20, 20, 20};

// Each name within a name, one step after the other.
std::vector<std::pair<std::string, std::string>> swaps_for(const Planned& entry) {
  std::vector<std::pair<std::string, std::string>> swaps{{"kyr_core:stonebrickcarved", "kyr_villages:stonebrickcarved"}};
  const auto add = [&](const char* from, const std::string& to) { swaps.emplace_back(from, to); };
  if (entry.building->adapts && settings().flag("basic_pseudobiome_villages", true)) {
    const Name on = entry.surface;
    if (on == "kyr_core:snow" || on == "kyr_core:dirt_with_grass_snow" || on == "kyr_core:podzol") add("kyr_core:tree", "kyr_core:sprucetree"), add("kyr_core:wood", "kyr_core:sprucewood");
    if (on == "kyr_core:sand" || on == "kyr_core:redsand") {
      add("kyr_core:tree", "kyr_core:sandstonecarved"), add("kyr_core:cobble", "kyr_core:sandstone"), add("kyr_core:wood", "kyr_core:sandstonesmooth");
      add("kyr_core:brick_block", "kyr_core:redsandstone");
    }
  }
  add("kyr_core:dirt_with_grass", entry.surface.str());
  add("kyr_stairs:stair_wood_outer", "kyr_stairs:slab_wood"), add("kyr_stairs:stair_stone_rough_outer", "air");
  return swaps;
}

std::shared_ptr<const Schematic> adapted(const Planned& entry) {
  const auto drawn = read_schematic(cat(module_folder("kyr_villages"), "/schematics/", entry.building->name, ".mts"));
  if (!drawn) return {};
  const auto swaps = swaps_for(entry);
  std::map<Name, Name> names;
  auto own = std::make_shared<Schematic>(*drawn);
  for (Schematic::Cell& cell : own->cells) {
    auto [known, is_new] = names.try_emplace(cell.name);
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

std::vector<kyr_loot::Pool> chest_loot() {
  return {{3, 8, {item("kyr_core:diamond", 3, 1, 3), item("kyr_core:iron_ingot", 10, 1, 5), item("kyr_core:gold_ingot", 5, 1, 3), item("kyr_farming:bread", 15, 1, 3), item("kyr_core:apple", 15, 1, 3),
                  item("kyr_tools:pick_iron", 5), item("kyr_tools:sword_iron", 5), item("kyr_armor:chestplate_iron", 5), item("kyr_armor:helmet_iron", 5), item("kyr_armor:leggings_iron", 5),
                  item("kyr_armor:boots_iron", 5), item("kyr_core:obsidian", 5, 3, 7), item("kyr_core:sapling", 5, 3, 7), item("kyr_mobitems:saddle", 3), item("kyr_mobitems:iron_horse_armor"),
                  item("kyr_mobitems:gold_horse_armor"), item("kyr_mobitems:diamond_horse_armor")}}};
}

std::vector<Pos> construct_node(Pos low, Pos high, Name node) {
  const ItemDef* def = find_item(node);
  if (!def) return log_warning("[kyr_villages] Attempt to 'construct' inexistant nodes: ", node), std::vector<Pos>();
  if (!def->on_construct) return log_warning("[kyr_villages] No on_construct defined for node name ", node), std::vector<Pos>();
  std::vector<Pos> found = find_nodes(low, high, {node});
  for (const Pos pos : found) def->on_construct(pos);
  return found;
}

void fill_chest(Pos pos, Random& random) {
  if (meta(pos).text("infotext") != "Chest" && !inventory(pos).has_list("main")) item_def(chest_small).on_construct(pos);
  if (inventory(pos).has_list("main")) kyr_loot::fill_inventory(inventory(pos), "main", kyr_loot::get_multi_loot(chest_loot(), random), random);
}

void spawn_iron_golem(Pos pos) {
  const auto path = find_node_near(Vec(pos), 50, {"kyr_core:grass_path"});
  if (!path) return;
  if (kyr_mobs::Mob* golem = kyr_mobs::mob_of(add_entity(Vec(*path), "mobs_yrm:iron_golem"))) golem->_home = Vec(*path);
}

void spawn_villagers(Pos low, Pos high) {
  for (const Pos bed : find_nodes(low, high, {"kyr_beds:bed_red_bottom"})) {
    if (!meta(bed).text("villager").empty()) continue;
    const Object added = add_entity(Vec(bed), "mobs_yrm:villager");
    if (kyr_mobs::Mob* villager = kyr_mobs::mob_of(added)) {
      villager->_bed = Vec(bed);
      meta(bed).set("villager", kyr_util::assign_uuid(added));
    }
  }
}

void furnish(Pos low, Pos high, Random& random) {
  for (const Name node : furnished)
    for (const Pos pos : construct_node(low, high, node)) if (node == chest) fill_chest(pos, random);
  spawn_villagers(low - around, high + around);
  for (const Pos pos : find_nodes(low - around, high + around, {"group:water_palette"})) set_node(pos, {node_name(pos), 0});
}

// The tool

Answer build_here(ItemStack&, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  if (!has_privilege(placer.name(), "server")) {
    tell(placer.name(), S("Placement denied. You need the “server” privilege to place villages.").str());
    return {};
  }
  const Pos reach{half_map_chunk_size, half_map_chunk_size, half_map_chunk_size};
  build_a_settlement(pointed.under - reach, pointed.under + reach, random_int(0, 32767));
  return {};
}

}  // namespace

void lay_paths(const Plan& plan) {
  Pos at = plan[0].pos;
  for (std::size_t i = 1; i < plan.size(); ++i) {
    const Pos to = plan[i].pos;
    double away;
    do {
      const auto distance_from = [&](Pos side) { return std::hypot(at.x + side.x - to.x, at.z + side.z - to.z); };
      const Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
      const Pos next = *std::ranges::min_element(sides, {}, distance_from);
      away = distance_from(next);
      at = at + next;
      if (const auto surface = find_surface(at))
        swap_node(surface->pos, {surface->node == "kyr_core:sand" || surface->node == "kyr_core:redsand" ? Name("kyr_core:sandstonesmooth2") : Name("kyr_core:grass_path")});
    } while (away > 1);
  }
}

void place_schematics(const Plan& plan, const Random& random) {
  const auto shared = std::make_shared<Random>(random);
  for (const Planned& entry : plan) {
    const auto schematic = adapted(entry);
    if (!schematic) continue;
    const bool is_tower = entry.building == &buildings[0], across = entry.turn == Turn::by_90 || entry.turn == Turn::by_270;
    const Pos size = schematic->size, low = entry.pos, high = low + Pos{(across ? size.z : size.x) - 1, size.y - 1, (across ? size.x : size.z) - 1};
    kyr_structures::place_schematic(low, schematic, entry.turn, false, random, [=](Random&, Pos) { is_tower ? spawn_iron_golem(low) : furnish(low, high, *shared); });
  }
}

void register_items() {
  register_node("kyr_villages:stonebrickcarved", {
      .description = S("Chiseled Stone Village Bricks"), .groups = {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"building_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(), .tiles = {"kyr_core_stonebrick_carved.png"}, .ground_content = false, .drop = "kyr_core:stonebrickcarved",
      .fields = {_doc_items_longdesc(doc::sub::items::temp::build()), _kyr_blast_resistance(6), _kyr_hardness(1.5)}});
  if (!is_creative("")) return;
  register_craftitem("kyr_villages:tool", {.description = "kyr_villages build tool", .inventory_image = "default_tool_woodshovel.png", .on_place = build_here});
  kyr_wip::register_experimental_item("kyr_villages:tool");
}

}  // namespace tarnwick::kyr_villages
