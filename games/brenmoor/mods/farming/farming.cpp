// farming.cpp: wheat and cotton, and what is made of them.
#include "dungeon_loot/dungeon_loot.h"
#include "engine/mapgen/biomes.h"
#include "farming/parts.h"
#include "stairs/stairs.h"

namespace brenmoor::farming {
namespace {

constexpr Name wheat = "farming:wheat", cotton = "farming:cotton", straw = "farming:straw";

// Each crop is registered before the recipes that use its harvest. Wheat goes on to flour, bread
// and straw, cotton to wool and string.
void load_crops() {
  register_plant(wheat,
      {
          .description = S("Wheat Seed"),
          .harvest_description = S("Wheat"),
          .inventory_image = "farming_wheat_seed.png",
          .steps = 8,
          .minlight = 13,
          .maxlight = default_::LIGHT_MAX,
          .fertility = {"grassland"},
          .groups = {{"food_wheat", 1}, {"flammable", 4}},
          .byte_kind = ByteKind::mesh_option,
          .byte = 3,
      });
  register_craftitem("farming:flour",
      ItemDef{
          .description = S("Flour"),
          .groups = {{"food_flour", 1}, {"flammable", 1}},
          .inventory_image = "farming_flour.png",
      });
  register_craftitem("farming:bread",
      ItemDef{
          .description = S("Bread"),
          .groups = {{"food_bread", 1}, {"flammable", 2}},
          .inventory_image = "farming_bread.png",
          .on_use = [](ItemStack& stack, Object user,
                        const Pointed& pointed) { return eat_item(stack, user, pointed, 5, {}); },
      });
  // Four wheat make one flour in any arrangement; the flour must then be cooked to become bread.
  register_shapeless("farming:flour", {wheat, wheat, wheat, wheat});
  register_cooking("farming:bread", "farming:flour", 15);

  register_plant(cotton,
      {
          .description = S("Cotton Seed"),
          .harvest_description = S("Cotton"),
          .inventory_image = "farming_cotton_seed.png",
          .steps = 8,
          .minlight = 13,
          .maxlight = default_::LIGHT_MAX,
          .fertility = {"grassland", "desert"},
          .groups = {{"flammable", 4}},
      });
  // Scatters the wild plant that load_wild_plants registers, in the savanna from height 1 upwards.
  register_decoration({
      .name = "farming:cotton_wild",
      .on = {"default:dry_dirt_with_dry_grass"},
      .square = 16,
      .noise = even_noise(-0.1, 0.1, 50, 4242, 3, 0.7),
      .biomes = {"savanna"},
      .min_y = 1,
      .max_y = 31000,
      .nodes = {"farming:cotton_wild"},
  });
  register_craftitem("farming:string",
      ItemDef{
          .description = S("String"),
          .groups = {{"flammable", 2}},
          .inventory_image = "farming_string.png",
      });
  register_shaped("wool:white", {{cotton, cotton}, {cotton, cotton}});
  register_shaped("farming:string 2", {{cotton}, {cotton}});
  // Nine wheat make three straw, and the recipe below gives three wheat for each straw, so nothing
  // is lost on the way there and back.
  register_shaped("farming:straw 3", {{wheat, wheat, wheat}, {wheat, wheat, wheat}, {wheat, wheat, wheat}});
  register_shaped("farming:wheat 3", {{straw}});
}

// No entry gives heights, so depth doesn't matter. String and wheat name no types and may lie in
// any dungeon, cotton seeds in "normal" ones only.
void load_loot() {
  dungeon_loot::register_({
      {.name = "farming:string", .chance = 0.5, .count = dungeon_loot::Range{1, 8}},
      {.name = "farming:wheat", .chance = 0.5, .count = dungeon_loot::Range{2, 5}},
      {
          .name = "farming:seed_cotton",
          .chance = 0.4,
          .count = dungeon_loot::Range{1, 4},
          .types = {"normal"},
      },
  });
}

void load() {
  // In this order the straw and the wild cotton are registered before load_crops names them in its
  // recipes and its decoration.
  for (void (*part)() : {load_soils, load_straw, load_soil_wetting, load_wild_plants, load_hoes, load_crops}) part();
  // The string is wrapped in Name because all elements of such a list must have the same type.
  for (const Name fuel : {wheat, cotton, Name("farming:string")}) register_fuel(fuel, 1);
  register_fuel("farming:hoe_wood", 5);
  load_loot();
  // Comes last, when the plants of this module are registered.
  spare_crops();
}

// The parts call stairs and dungeon_loot directly, and four cotton make an item of wool, hence
// these needs.
const Module module{"farming", {.needs = {"default", "stairs", "dungeon_loot", "wool"}}, load};

}  // namespace

void load_straw() {
  const Sounds sounds = default_::node_sound_leaves_defaults();
  // The negative group softens a fall by 30 percent. It isn't among the groups handed to the
  // stairs and slabs below.
  register_node(straw,
      ItemDef{
          .description = S("Straw"),
          .groups = {{"snappy", 3}, {"flammable", 4}, {"fall_damage_add_percent", -30}},
          .sounds = sounds,
          .tiles = {"farming_straw.png"},
          .ground_content = false,
      });
  // With 3 for the block, a stair burns for 2 and a slab for 1.
  register_fuel(straw, 3);  // before the shapes, which burn for their share of it
  stairs::register_stair_and_slab(
      {
          .subname = "straw",
          .recipeitem = straw,
          .groups = {{"snappy", 3}, {"flammable", 4}},
          .images = {"farming_straw.png"},
          .sounds = sounds,
          .worldaligntex = true,
      },
      {S("Straw Stair"), S("Straw Slab"), S("Inner Straw Stair"), S("Outer Straw Stair")});
}

void load_wild_plants() {
  // Replaces the whole drop of a grass. At most one item falls: the seed is tried first, with a
  // chance of one in one_in, and otherwise the usual item comes. With 5, one tuft in five gives a
  // seed.
  const auto hide_seed = [](Name grass, Name seed, double one_in, Name usual) {
    edit_item(grass).drop = {1, {{.items = {seed}, .rarity = one_in}, {.items = {usual}}}};
  };
  // All five heights of grass leave the same item, grass_1, when no seed falls.
  for (int stage = 1; stage <= 5; ++stage)
    hide_seed(cat("default:grass_", stage), "farming:seed_wheat", 5, "default:grass_1");
  hide_seed("default:junglegrass", "farming:seed_cotton", 8, "default:junglegrass");
  // Digging it gives a seed and not cotton, so cotton has to be grown. It can be built over, and
  // its selection box is 13/16 of a node high.
  register_node("farming:cotton_wild",
      ItemDef{
          .description = S("Wild Cotton"),
          .groups = {{"snappy", 3}, {"attached_node", 1}, {"flammable", 4}},
          .inventory_image = "farming_cotton_wild.png",
          .wield_image = "farming_cotton_wild.png",
          .sounds = default_::node_sound_leaves_defaults(),
          .draw = Draw::plant,
          .tiles = {"farming_cotton_wild.png"},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .buildable_to = true,
          .selection_box = {{-6.0 / 16, -0.5, -6.0 / 16, 6.0 / 16, 5.0 / 16, 6.0 / 16}},
          .drop = "farming:seed_cotton",
      });
}

}  // namespace brenmoor::farming
