/*
 * Registers what is made from mangrove wood: trunks, planks and leaves, then doors, fence, stairs
 * and slab, then the recipes and fuels. The steps are tied together by item names, some taken from
 * shared constants and some spelled out as literals. The planks are the hub: each shape is built
 * from them, and the four kinds of log and bark are crafted into them. A name changed in one step
 * must therefore be changed in the others too.
 */
#include "kyr_core/kyr_core.h"
#include "kyr_doors/kyr_doors.h"
#include "kyr_fences/kyr_fences.h"
#include "kyr_mangrove/parts.h"
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_mangrove {
namespace {

void register_species() {
  using namespace kyr_core;
  register_tree_trunk("mangrove_tree", S("Mangrove Wood"), S("Mangrove Bark"), S("The trunk of a Mangrove tree."),
      "kyr_mangrove_log_top.png", "kyr_mangrove_log.png", stripped);
  register_wooden_planks("mangrove_wood", S("Mangrove Wood Planks"), {"kyr_mangrove_planks.png"});
  register_leaves("mangroveleaves",
      {
          .description = S("Mangrove Leaves"),
          .longdesc = S("Mangrove leaves are grown from mangrove trees."),
          .tiles = {"kyr_mangrove_leaves.png"},
          .color = "#48B518",
          .palette = "kyr_core_palette_foliage.png",
          .sapling = propagule,
          .drop_apples = true,
          .sapling_rarities = {20, 16, 12, 10},
          .foliage_palette = 1,
      });
  register_stripped_trunk("mangrove_stripped", S("Stripped Mangrove Log"), S("Stripped Mangrove Wood"),
      S("The stripped wood of a Mangrove tree"), S("The stripped bark of a Mangrove tree"),
      "kyr_stripped_mangrove_log_top.png", "kyr_stripped_mangrove_log_side.png");
  // A second name for the stripped log, so that anything which asks for mangrove_stripped_trunk
  // gets the same node.
  register_alias("kyr_mangrove:mangrove_stripped_trunk", stripped);
}

void register_shapes() {
  // The door and trapdoor names given here are repeated as literals in register_recipes, where
  // they become fuel. Both places must agree.
  kyr_doors::register_wooden_doors({
      .door = "kyr_mangrove:mangrove_door",
      .trapdoor = "kyr_mangrove:mangrove_trapdoor",
      .planks = planks,
      .door_description = S("Mangrove Door"),
      .trapdoor_description = S("Mangrove Trapdoor"),
      .inventory_image = "kyr_mangrove_doors.png",
      .tiles_bottom = "kyr_mangrove_door_bottom.png",
      .tiles_top = "kyr_mangrove_door_top.png",
      .tile_front = "kyr_mangrove_trapdoor.png",
      .tile_side = "kyr_mangrove_trapdoor_side.png",
  });
  kyr_fences::register_wooden_fence_and_gate(
      {
          .id = "mangrove_wood_fence",
          .fence_name = S("Mangrove Wood Fence"),
          .fence_gate_name = S("Mangrove Wood Fence Gate"),
          .texture = "kyr_mangrove_fence.png",
          .texture_fence_gate = "kyr_mangrove_fence_gate.png",
          .sound_open = "kyr_mangrove_mangrove_wood_fence_gate_open",
          .sound_close = "kyr_mangrove_mangrove_wood_fence_gate_close",
          .sound_gain_open = 1.0,
          .sound_gain_close = 1.0,
      },
      planks);

  // Shared by the stairs and the slab. Each description has its own field, but there is only one
  // field for groups, so that one has to change between the two registrations.
  kyr_stairs::Shapes shapes{
      .subname = "mangrove_wood",
      .recipeitem = planks,
      .groups = Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood_stairs", 1}, {"material_wood", 1},
          {"fire_encouragement", 5}, {"fire_flammability", 20}},
      .images = {"kyr_mangrove_planks.png"},
      .stair_description = S("Mangrove Wood Stairs"),
      .slab_description = S("Mangrove Wood Slab"),
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .double_description = S("Double Mangrove Wood Slab"),
      .corner_stair_texture_override = "woodlike",
  };
  kyr_stairs::register_stair(shapes);
  // Only wood_stairs gives way to wood_slab; the other groups are the same. This must come after
  // register_stair and before register_slab, or one of the shapes would land in the group of the
  // other.
  shapes.groups = Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood_slab", 1}, {"material_wood", 1},
      {"fire_encouragement", 5}, {"fire_flammability", 20}};
  kyr_stairs::register_slab(shapes);
}

void register_recipes() {
  // A single log or bark in the grid is enough, and one gives four planks.
  for (Name wood :
      {log, Name("kyr_mangrove:mangrove_tree_bark"), stripped, Name("kyr_mangrove:mangrove_stripped_bark")})
    register_shaped(cat(planks, " 4"), {{wood}});
  // Fences are named by their group, so this entry is not limited to the mangrove fence. The dry
  // roots burn as long as a door does, with the same value of 15.
  for (Name fuel :
      {Name("kyr_mangrove:mangrove_door"), Name("kyr_mangrove:mangrove_trapdoor"), Name("group:fence_wood"), roots})
    register_fuel(fuel, 15);
}

}  // namespace

void load_wood() {
  register_species();
  register_shapes();
  register_recipes();
}

}  // namespace tarnwick::kyr_mangrove
