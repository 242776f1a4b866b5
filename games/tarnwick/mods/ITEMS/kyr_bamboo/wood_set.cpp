// wood_set.cpp: what else is made of bamboo wood, from stairs to buttons, and bamboo in a pot.
#include "corvels_button/corvels_button.h"
#include "corvels_pressureplates/corvels_pressureplates.h"
#include "kyr_bamboo/parts.h"
#include "kyr_doors/kyr_doors.h"
#include "kyr_fences/kyr_fences.h"
#include "kyr_flowerpots/kyr_flowerpots.h"
#include "kyr_signs/kyr_signs.h"
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_bamboo {
namespace {

// Shared by the pressure plate, in both of its states, and the button.
constexpr const char* plank_image = "kyr_bamboo_bamboo_plank.png";

// The names given here are the ones that the aliases below and the fuels in recipes.cpp use.
void register_doors() {
  constexpr const char* trapdoor_image = "kyr_bamboo_trapdoor_side.png";
  kyr_doors::register_wooden_doors({
      .door = "kyr_bamboo:bamboo_door",
      .trapdoor = "kyr_bamboo:bamboo_trapdoor",
      .planks = plank,
      .door_description = S("Bamboo Door"),
      .trapdoor_description = S("Bamboo Trapdoor"),
      .inventory_image = "kyr_bamboo_door_wield.png",
      .tiles_bottom = "kyr_bamboo_door_bottom.png",
      .tiles_top = "kyr_bamboo_door_top.png",
      .tile_front = trapdoor_image,
      .tile_side = trapdoor_image,
  });
}

void register_stairs() {
  // The subname becomes part of the item names: bamboo_plank gives slab_bamboo_plank and
  // stair_bamboo_plank in kyr_stairs. The recipes and fuels count on these.
  struct Steps {
    Name subname, source;
    const char *stair, *slab, *double_slab;
  };
  constexpr Steps all[] = {
      {"bamboo_block", block, "Bamboo Stair", "Bamboo Slab", "Double Bamboo Slab"},
      {"bamboo_stripped", stripped_block, "Stripped Bamboo Stair", "Stripped Bamboo Slab",
          "Double Stripped Bamboo Slab"},
      {"bamboo_plank", plank, "Bamboo Plank Stair", "Bamboo Plank Slab", "Double Bamboo Plank Slab"},
      {"bamboo_mosaic", mosaic, "Bamboo Mosaic Stair", "Bamboo Mosaic Slab", "Double Bamboo Mosaic Slab"},
  };
  // This has to come before edit_item, which changes the plank slab registered here. The groups
  // there are assigned as a whole, so the list has to name those that are to stay as well as
  // wood_slab.
  for (const Steps& steps : all)
    kyr_stairs::register_stair_and_slab_simple(
        steps.subname, steps.source, S(steps.stair), S(steps.slab), S(steps.double_slab));
  // Counts as a wooden slab in recipes.
  edit_item("kyr_stairs:slab_bamboo_plank").groups = {{"wood_slab", 1}, {"building_block", 1}, {"slab", 1}, {"axey", 1},
      {"handy", 1}, {"stair", 1}, {"flammable", 1}, {"fire_encouragement", 5}, {"fire_flammability", 20}};
}

// One call makes the fence and its gate, both from the same id and plank.
void register_fences() {
  kyr_fences::register_wooden_fence_and_gate(
      {
          .id = "bamboo_fence",
          .fence_name = S("Bamboo Fence"),
          .fence_gate_name = S("Bamboo Fence Gate"),
          .texture = "kyr_bamboo_fence_bamboo.png",
          .texture_fence_gate = "kyr_bamboo_fence_gate_bamboo.png",
      },
      plank);
}

void register_sign() {
  constexpr const char* item_image = "kyr_bamboo_bamboo_sign_wield.png";
  kyr_signs::register_sign_custom({
      .module = "kyr_bamboo",
      .suffix = "_bamboo",
      .tile = "kyr_bamboo_bamboo_sign.png",
      .color = "#ffffff",
      .inventory_image = item_image,
      .wield_image = item_image,
      .description = S("Bamboo Sign"),
  });
  // The module and the suffix must be the same as in the registration above, or the recipe would
  // be for another sign.
  kyr_signs::register_sign_craft("kyr_bamboo", plank, "_bamboo");
}

void register_devices(const Sounds& sounds) {
  corvel::register_pressure_plate("kyr_bamboo:pressure_plate_bamboo_wood",
      {
          .description = S("Bamboo Pressure Plate"),
          .textures_off = {plank_image},
          .textures_on = {plank_image},
          .image_w = plank_image,
          .recipe = {{plank, plank}},
          .sounds = sounds,
          .plusgroups = {{"axey", 1}, {"material_wood", 1}},
          .longdesc = S(
              "A wooden pressure plate is a redstone component which supplies its surrounding blocks with redstone "
              "power while any movable object (including dropped items, players and mobs) rests on top of it."),
      });
  // The plate is registered without a state in its name, but the item goes by the one ending in
  // _off, as in the aliases below, so that name gets the burn time. The button has its own in
  // recipes.cpp.
  register_fuel("kyr_bamboo:pressure_plate_bamboo_wood_off", 15);
  // The timer of 1 is the second named in longdesc, so the two change together.
  corvel::register_button("bamboo",
      {
          .description = S("Bamboo Button"),
          .texture = plank_image,
          .recipeitem = plank,
          .sounds = sounds,
          .plusgroups = {{"material_wood", 1}, {"handy", 1}, {"pickaxey", 1}, {"flammable", 3},
              {"fire_flammability", 20}, {"fire_encouragement", 5}},
          .button_timer = 1,
          .longdesc = S("A bamboo button is a redstone component made out of bamboo which can be pushed to provide "
                        "redstone power. When pushed, it powers adjacent redstone components for 1 second."),
          .button_sound = "corvels_button_push",
      });
}

}  // namespace

// Runs after load_stalks and load_blocks, so that bamboo is there before it is put in a pot. The
// sounds are fetched once for the plate and the button.
void load_wood_set() {
  const Sounds sounds = kyr_sounds::node_sound_wood_defaults();
  kyr_flowerpots::register_potted_cube(
      bamboo, {.name = "bamboo_plant", .desc = S("Bamboo"), .image = "kyr_bamboo_bamboo_fpm.png"});
  register_doors();
  register_stairs();
  register_devices(sounds);
  register_sign();
  register_fences();

  struct Short {
    Name name, item;
  };
  // Short names that lead to the full ones. Some full names are put together by other modules, as
  // with flower_pot_ before the bamboo_plant given above, so a change of name there has to be
  // repeated here.
  constexpr Short names[] = {
      {"bamboo_flower_pot", "kyr_flowerpots:flower_pot_bamboo_plant"},
      {"bamboo_door", "kyr_bamboo:bamboo_door"},
      {"bamboo_trapdoor", "kyr_bamboo:bamboo_trapdoor"},
      {"bamboo_pressure_plate", "kyr_bamboo:pressure_plate_bamboo_wood_off"},
      {"bamboo_sign", "kyr_signs:wall_sign_bamboo"},
  };
  for (const auto& [name, item] : names) register_alias(name, item);
}

}  // namespace tarnwick::kyr_bamboo
