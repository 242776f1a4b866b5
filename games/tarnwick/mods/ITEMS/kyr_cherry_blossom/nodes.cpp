/*
 * Registers the cherry tree's blocks, the things built from its planks, and their recipes and
 * fuels. Other modules do the building; here they are handed names, texts, images and groups. The
 * module calls load_nodes first and load_recipes after it. The two are tied by names alone:
 * recipes and fuels spell out items that the registrations produce, so a renamed item has to be
 * renamed in both.
 */
#include "corvels_button/corvels_button.h"
#include "corvels_pressureplates/corvels_pressureplates.h"
#include "kyr_cherry_blossom/parts.h"
#include "kyr_core/kyr_core.h"
#include "kyr_doors/kyr_doors.h"
#include "kyr_fences/kyr_fences.h"
#include "kyr_signs/kyr_signs.h"
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_cherry_blossom {
namespace {

// Shared by planks, stairs, slabs, fence, pressure plate and button, so a new image changes them
// together.
constexpr const char* planks_image = "kyr_cherry_blossom_planks.png";

void register_species() {
  using namespace kyr_core;
  // The names given here lack the module's prefix, while constants such as `stripped` and
  // `sapling` in parts.h carry it. Both spellings have to change together.
  register_tree_trunk("cherrytree", S("Cherry Log"), S("Cherry Bark"), S("The trunk of a cherry blossom tree."),
      "kyr_cherry_blossom_log_top.png", "kyr_cherry_blossom_log.png", stripped);
  register_stripped_trunk("stripped_cherrytree", S("Stripped Cherry Log"), S("Stripped Cherry Wood"),
      S("The stripped trunk of a cherry blossom tree."), S("The stripped wood of a cherry blossom tree."),
      "kyr_cherry_blossom_log_top_stripped.png", "kyr_cherry_blossom_log_stripped.png");
  register_wooden_planks("cherrywood", S("Cherry Wood Planks"), {planks_image});
  register_leaves("cherryleaves",
      {
          .description = S("Cherry Leaves"),
          .longdesc = S("Cherry blossom leaves are grown from cherry blossom trees."),
          .tiles = {"kyr_cherry_blossom_leaves.png"},
          .sapling = sapling,
          .sapling_rarities = {20, 16, 12, 10},
      });
  // The last argument is a box in parts of a node: 8/16 wide and deep around the middle, from the
  // ground at -0.5 up to 0.25, so three quarters of a node high.
  register_sapling("cherrysapling", S("Cherry Sapling"),
      S("Cherry blossom sapling can be planted to grow cherry trees."), {}, "kyr_cherry_blossom_sapling.png",
      {-4 / 16.0, -0.5, -4 / 16.0, 4 / 16.0, 0.25, 4 / 16.0});
}

void register_shapes() {
  kyr_doors::register_wooden_doors({
      .door = "kyr_cherry_blossom:cherry_door",
      .trapdoor = "kyr_cherry_blossom:cherry_trapdoor",
      .planks = planks,
      .door_description = S("Cherry Door"),
      .trapdoor_description = S("Cherry Trapdoor"),
      .inventory_image = "kyr_cherry_blossom_door_inv.png",
      .tiles_bottom = "kyr_cherry_blossom_door_bottom.png",
      .tiles_top = "kyr_cherry_blossom_door_top.png",
      .tile_front = "kyr_cherry_blossom_trapdoor.png",
      .tile_side = "kyr_cherry_blossom_trapdoor_side.png",
      .plain_help = true,
  });

  // Filled in once and used for both stairs and slab. Each registration picks its own description
  // from it.
  kyr_stairs::Shapes shapes{
      .subname = "cherrywood",
      .recipeitem = planks,
      .groups = Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood_stairs", 1}, {"material_wood", 1},
          {"fire_encouragement", 5}, {"fire_flammability", 20}},
      .images = {planks_image},
      .stair_description = S("Cherry Stairs"),
      .slab_description = S("Cherry Slab"),
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .double_description = S("Double Cherry Slab"),
      .corner_stair_texture_override = "woodlike",
  };
  kyr_stairs::register_stair(shapes);
  // Just the groups differ for the slab, with `wood_slab` in place of `wood_stairs`. This has to
  // stay between the two registrations, or one shape would get the groups of the other.
  shapes.groups = Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood_slab", 1}, {"material_wood", 1},
      {"fire_encouragement", 5}, {"fire_flammability", 20}};
  kyr_stairs::register_slab(shapes);

  kyr_fences::register_wooden_fence_and_gate(
      {
          .id = "cherry_fence",
          .fence_name = S("Cherry Fence"),
          .fence_gate_name = S("Cherry Fence Gate"),
          .texture = planks_image,
      },
      planks);
  kyr_signs::register_sign_custom({
      .module = "kyr_cherry_blossom",
      .suffix = "_cherrywood",
      .tile = "kyr_cherry_blossom_sign.png",
      .inventory_image = "kyr_cherry_blossom_sign_inv.png",
      .wield_image = "kyr_cherry_blossom_sign_inv.png",
      .description = S("Cherry Sign"),
  });
}

void register_devices() {
  const Sounds wood = kyr_sounds::node_sound_wood_defaults();
  // Both states have the same image, so the texture doesn't tell whether the plate is pressed.
  corvel::register_pressure_plate("kyr_cherry_blossom:pressure_plate_cherrywood",
      {
          .description = S("Cherry Pressure Plate"),
          .textures_off = {planks_image},
          .textures_on = {planks_image},
          .image_w = planks_image,
          .recipe = {{planks, planks}},
          .sounds = wood,
          .plusgroups = {{"axey", 1}, {"material_wood", 1}},
      });
  corvel::register_button("cherrywood",
      {
          .description = S("Cherry Button"),
          .texture = planks_image,
          .recipeitem = planks,
          .sounds = wood,
          .plusgroups = {{"material_wood", 1}, {"handy", 1}, {"axey", 1}},
          .button_timer = 1.5,
          .push_by_arrow = true,
          .button_sound = "corvels_button_push_wood",
      });
}

}  // namespace

void load_nodes() {
  register_species();
  register_shapes();
  register_devices();
}

void load_recipes() {
  // One piece of any of the four gives 4 planks. The bark names are written out because parts.h
  // has no constants for them.
  for (Name wood :
      {log, Name("kyr_cherry_blossom:cherrytree_bark"), stripped, Name("kyr_cherry_blossom:stripped_cherrytree_bark")})
    register_shaped(cat(planks, " 4"), {{wood}});
  // The suffix must be the one under which register_shapes registered the sign.
  kyr_signs::register_sign_craft("kyr_cherry_blossom", planks, "_cherrywood");

  register_fuel("kyr_cherry_blossom:cherry_door", 10);
  register_fuel("kyr_cherry_blossom:cherry_trapdoor", 15);
  // The plate and the button were registered without the ending `_off`, but the items that burn
  // carry it.
  register_fuel("kyr_cherry_blossom:pressure_plate_cherrywood_off", 15);
  register_fuel("corvels_button:button_cherrywood_off", 5);
}

}  // namespace tarnwick::kyr_cherry_blossom
