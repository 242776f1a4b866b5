/*
 * Makes flower pots in which every potted plant is a node of its own. Registering a plant notes it
 * in the per-game map and creates its node; a click on the empty pot looks the held item up there
 * and swaps the node, and a click on a filled pot turns it back and drops the plant. The two
 * public functions add plants to the same map that load() fills with its own.
 */
#include "kyr_flowerpots/kyr_flowerpots.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_flowerpots {
namespace {

constexpr Name empty_pot = "kyr_flowerpots:flower_pot";
constexpr const char* clay_image = "kyr_flowerpots_flowerpot.png";

struct State {
  // Maps the plant's item to the ending of its node's name: "kyr_core:sapling" gives "sapling",
  // which pot_with turns into "kyr_flowerpots:flower_pot_sapling".
  std::map<Name, std::string> pots;
};
PerGame<State> state;

std::string pot_with(const std::string& name) { return cat(empty_pot, "_", name); }

// Items that aren't in the map, and clicks refused by protection, leave both pot and stack as they
// are. Players in creative mode keep the plant they put in.
void put_in(Pos pos, const Node&, Object clicker, ItemStack& stack) {
  if (kyr_util::check_position_protection(pos, clicker)) return;
  const auto pot = state->pots.find(stack.name);
  if (pot == state->pots.end()) return;
  swap_node(pos, {pot_with(pot->second)});
  if (!is_creative(clicker.name())) stack.take();
}

// The plant is dropped half a node above the pot's centre instead of going into the inventory, so
// a full inventory doesn't matter and the clicker's held stack stays untouched.
void take_out(Pos pos, Object clicker, Name plant) {
  if (kyr_util::check_position_protection(pos, clicker)) return;
  add_item(Vec(pos) + Vec(0, 0.5, 0), plant);
  set_node(pos, {empty_pot});
}

// What empty and filled pots share. Each call builds a new definition, so callers can change
// theirs freely. The box is 0.375 wide and 0.375 high, standing on the node's floor.
ItemDef pot() {
  constexpr Box box{-0.1875, -0.5, -0.1875, 0.1875, -0.125, 0.1875};
  return {
      .groups = {{"dig_immediate", 3}, {"attached_node", 1}, {"dig_by_piston", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .draw = Draw::mesh,
      .tiles = {clay_image},
      .mesh = "flowerpot.obj",
      .alpha = Alpha::clip,
      .visual_scale = 0.5,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .selection_box = {box},
      .collision_box = {box},
  };
}

void register_potted(Name plant, const PottedPlant& planted, ItemDef def) {
  const std::string name = pot_with(planted.name);
  // Registering the same plant again overwrites the entry, so the later name decides which pot
  // put_in makes.
  state->pots[plant] = planted.name;
  def.description = cat(planted.desc, " ", S("Flower Pot"));
  def.groups.set("not_in_creative_inventory", 1);
  // Rating 2 marks a filled pot, while the empty one has 1.
  def.groups.set("flower_pot", 2);
  // Both items stand in one entry, so digging a filled pot yields the pot together with its plant.
  def.drop = {0, {{.items = {empty_pot, plant}}}};
  // The plant is captured by value because the handler runs long after this call has returned.
  def.on_rightclick = [plant](Pos pos, const Node&, Object clicker) { take_out(pos, clicker, plant); };
  def.fields = {_doc_items_create_entry(false)};
  register_node(":" + name, def);
  // Filled pots have no help entry of their own, so their name leads to that of the empty pot.
  doc::add_entry_alias("nodes", empty_pot, "nodes", name);
}

struct Plant {
  Name item;
  const char *name, *desc, *image;
};
constexpr Plant flowers[] = {
    {"kyr_mushrooms:mushroom_brown", "mushroom_brown", "Brown Mushroom", "farming_mushroom_brown.png"},
    {"kyr_mushrooms:mushroom_red", "mushroom_red", "Red Mushroom", "farming_mushroom_red.png"},
    {"kyr_core:sapling", "sapling", "Oak Sapling", "default_sapling.png"},
    {"kyr_core:acaciasapling", "acaciasapling", "Acacia Sapling", "default_acacia_sapling.png"},
    {"kyr_core:junglesapling", "junglesapling", "Jungle Sapling", "default_junglesapling.png"},
    {"kyr_core:darksapling", "darksapling", "Dark Oak Sapling", "kyr_core_sapling_big_oak.png"},
    {"kyr_core:sprucesapling", "sprucesapling", "Spruce Sapling", "kyr_core_sapling_spruce.png"},
    {"kyr_core:birchsapling", "birchsapling", "Birch Sapling", "kyr_core_sapling_birch.png"},
    {"kyr_core:deadbush", "deadbush", "Dead Bush", "default_dry_shrub.png"},
    {"kyr_cherry_blossom:cherrysapling", "cherrysapling", "Cherry Sapling", "kyr_cherry_blossom_sapling.png"},
};

void load() {
  ItemDef def = pot();
  def.description = S("Flower Pot");
  def.groups.set("deco_block", 1);
  def.groups.set("flower_pot", 1);
  def.inventory_image = def.wield_image = "kyr_flowerpots_flowerpot_inventory.png";
  def.on_rightclick = put_in;
  def.fields = {
      clicked_with([](const ItemStack& held) { return state->pots.contains(held.name); }),
      _tt_help(S("Can hold a small flower or plant")),
      _doc_items_longdesc(
          S("Flower pots are decorative blocks in which flowers and other small plants can be placed.")),
      _doc_items_usagehelp(S(
          "Just place a plant on the flower pot. Flower pots can hold small flowers (not higher than 1 block), "
          "saplings, ferns, dead bushes, mushrooms and cacti. Rightclick a potted plant to retrieve the plant.")),
  };
  register_node(empty_pot, def);
  constexpr Name brick = "kyr_core:brick";
  register_shaped(empty_pot, {{brick, "", brick}, {"", brick, ""}});

  register_potted_cube(
      "kyr_core:cactus", {.name = "cactus", .desc = S("Cactus"), .image = "kyr_flowerpots_cactus.png"});
  for (const Plant& plant : flowers)
    register_potted_flower(plant.item, {.name = plant.name, .desc = S(plant.desc), .image = plant.image});
}

const Module module{"kyr_flowerpots", {.needs = {"kyr_core", "kyr_util", "doc"}}, load};

}  // namespace

void register_potted_flower(Name plant, const PottedPlant& planted) {
  ItemDef def = pot();
  // Lays the plant's image over the clay one, both from the corner 0,0. For the oak sapling the
  // text ends in ":0,0=default_sapling.png"; the later image covers the earlier one.
  def.tiles = {Tile(cat("[combine:32x32:0,0=", clay_image, ":0,0=", planted.image))};
  def.byte_kind = planted.paramtype2;
  def.palette = planted.palette;
  def.groups.set("grass_palette", planted.grass_palette_group);
  register_potted(plant, planted, def);
}

// The given image replaces the clay one as the only tile, so it has to serve the whole mesh. The
// fields meant for flowers aren't read here.
void register_potted_cube(Name plant, const PottedPlant& planted) {
  ItemDef def = pot();
  def.mesh = "flowerpot_with_long_cube.obj";
  def.tiles = {Tile(planted.image)};
  register_potted(plant, planted, def);
}

// This is the live map, not a copy: a change made through it alters what put_in accepts.
std::map<Name, std::string>& registered_pots() { return state->pots; }

}  // namespace tarnwick::kyr_flowerpots
