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
  register_leaves("mangroveleaves", {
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
  register_alias("kyr_mangrove:mangrove_stripped_trunk", stripped);
}

void register_shapes() {
  const Sounds wood = kyr_sounds::node_sound_wood_defaults();
  kyr_doors::register_door("kyr_mangrove:mangrove_door", {
      .description = S("Mangrove Door"),
      .inventory_image = "kyr_mangrove_doors.png",
      .groups = {{"handy", 1}, {"axey", 1}, {"material_wood", 1}, {"flammable", -1}},
      .tiles_bottom = "kyr_mangrove_door_bottom.png",
      .tiles_top = "kyr_mangrove_door_top.png",
      .sounds = wood,
      .hardness = 3,
      .blast_resistance = 3,
      .longdesc = S("Wooden doors are 2-block high barriers which can be opened or closed by hand and by a redstone signal."),
      .usagehelp = S("To open or close a wooden door, rightclick it or supply its lower half with a redstone signal."),
  });
  kyr_doors::register_trapdoor("kyr_mangrove:mangrove_trapdoor", {
      .description = S("Mangrove Trapdoor"),
      .wield_image = "kyr_mangrove_trapdoor.png",
      .groups = {{"handy", 1}, {"axey", 1}, {"corvel_effector_on", 1}, {"material_wood", 1}, {"flammable", -1}},
      .tile_front = "kyr_mangrove_trapdoor.png",
      .tile_side = "kyr_mangrove_trapdoor_side.png",
      .sounds = wood,
      .hardness = 3,
      .blast_resistance = 3,
      .longdesc = S("Wooden trapdoors are horizontal barriers which can be opened and closed by hand or a redstone signal. "
                    "They occupy the upper or lower part of a block, depending on how they have been placed. "
                    "When open, they can be climbed like a ladder."),
      .usagehelp = S("To open or close the trapdoor, rightclick it or send a redstone signal to it."),
  });

  const Fields& oak = item_def("kyr_core:wood").fields;
  kyr_fences::register_fence_and_fence_gate({
      .id = "mangrove_wood_fence",
      .fence_name = S("Mangrove Wood Fence"),
      .fence_gate_name = S("Mangrove Wood Fence Gate"),
      .texture = "kyr_mangrove_fence.png",
      .texture_fence_gate = "kyr_mangrove_fence_gate.png",
      .groups = {{"handy", 1}, {"axey", 1}, {"flammable", 2}, {"fence_wood", 1}, {"fire_encouragement", 5},
                 {"fire_flammability", 20}},
      .hardness = *oak[_kyr_hardness],
      .blast_resistance = *oak[_kyr_blast_resistance],
      .connects_to = {"group:fence_wood"},
      .sounds = wood,
      .sound_open = "kyr_mangrove_mangrove_wood_fence_gate_open",
      .sound_close = "kyr_mangrove_mangrove_wood_fence_gate_close",
      .sound_gain_open = 1.0,
      .sound_gain_close = 1.0,
  });

  kyr_stairs::Shapes shapes{
      .subname = "mangrove_wood",
      .recipeitem = planks,
      .groups = Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood_stairs", 1}, {"material_wood", 1},
                       {"fire_encouragement", 5}, {"fire_flammability", 20}},
      .images = {"kyr_mangrove_planks.png"},
      .stair_description = S("Mangrove Wood Stairs"),
      .slab_description = S("Mangrove Wood Slab"),
      .sounds = wood,
      .double_description = S("Double Mangrove Wood Slab"),
      .corner_stair_texture_override = "woodlike",
  };
  kyr_stairs::register_stair(shapes);
  shapes.groups = Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood_slab", 1}, {"material_wood", 1},
                         {"fire_encouragement", 5}, {"fire_flammability", 20}};
  kyr_stairs::register_slab(shapes);
}

void register_recipes() {
  constexpr Name stick = "kyr_core:stick";
  for (Name wood : {log, Name("kyr_mangrove:mangrove_tree_bark"), stripped, Name("kyr_mangrove:mangrove_stripped_bark")})
    register_shaped(cat(planks, " 4"), {{wood}});
  register_shaped("kyr_mangrove:mangrove_door 3", {{planks, planks}, {planks, planks}, {planks, planks}});
  register_shaped("kyr_mangrove:mangrove_trapdoor 2", {{planks, planks, planks}, {planks, planks, planks}});
  register_shaped("kyr_mangrove:mangrove_wood_fence_gate", {{stick, planks, stick}, {stick, planks, stick}});
  register_shaped("kyr_mangrove:mangrove_wood_fence 3", {{planks, stick, planks}, {planks, stick, planks}});
  for (Name fuel : {Name("kyr_mangrove:mangrove_door"), Name("kyr_mangrove:mangrove_trapdoor"), Name("group:fence_wood"), roots})
    register_fuel(fuel, 15);
}

}  // namespace

void load_wood() {
  register_species();
  register_shapes();
  register_recipes();
}

}  // namespace tarnwick::kyr_mangrove
