// doors.cpp: the doors, trapdoors and gates of the game.
#include "doors/parts.h"

namespace brenmoor::doors {
namespace {

// Sounds of the two movements with their gains, grouped by material so that doors and trapdoors
// can share a set: the wooden one serves both add_door and add_trapdoor.
struct Creak {
  Name open, close;
  double gain_open, gain_close;
};
constexpr Creak wooden{"doors_door_open", "doors_door_close", 0.06, 0.13},
    steel{"doors_steel_door_open", "doors_steel_door_close", 0.2, 0.2},
    glass{"doors_glass_door_open", "doors_glass_door_close", 0.3, 0.25};

// The id yields the names: "wood" becomes the item "doors:door_wood" once register_ has put the
// module in front, with the images "doors_item_wood.png" for the item and "doors_door_wood.png"
// for the leaf. The material m fills a recipe two wide and three high.
void add_door(const char* id, const char* description, const Groups& groups, const Sounds& sounds, const Creak& creak,
    Name m, bool protected_ = false) {
  register_(cat("door_", id),
      {
          .node =
              {
                  .description = S(description),
                  .groups = groups,
                  .inventory_image = cat("doors_item_", id, ".png"),
                  .sounds = sounds,
                  .tiles = {Tile(cat("doors_door_", id, ".png"))},
              },
          .protected_ = protected_,
          .sound_open = creak.open,
          .sound_close = creak.close,
          .gain_open = creak.gain_open,
          .gain_close = creak.gain_close,
          .recipe = {{m, m}, {m, m}, {m, m}},
      });
}

// Takes the whole name where add_door takes an id, so "trapdoor" gives the images
// "doors_trapdoor.png" and "doors_trapdoor_side.png". The definition has no place for a recipe, so
// load registers that separately. The groups passed in must hold "door" already, since
// register_trapdoor doesn't add it.
void add_trapdoor(Name name, const char* description, const Groups& groups, const Sounds& sounds, const Creak& creak,
    bool protected_) {
  const Text image = cat("doors_", name, ".png");
  register_trapdoor(name,
      {
          .node =
              {
                  .description = S(description),
                  .groups = groups,
                  .inventory_image = image,
                  .wield_image = image,
                  .sounds = sounds,
              },
          .tile_front = image,
          .tile_side = cat("doors_", name, "_side.png"),
          .protected_ = protected_,
          .sound_open = creak.open,
          .sound_close = creak.close,
          .gain_open = creak.gain_open,
          .gain_close = creak.gain_close,
      });
}

struct Gate {
  const char *id, *description;
  int choppy, flammable, burns;
};
// Each id must match a node of the default module: it names both the material "default:ID" and the
// texture "default_ID.png".
constexpr Gate gates[] = {
    // id, description, choppy, flammable, seconds that it burns
    {"wood", "Apple Wood Fence Gate", 2, 2, 7},
    {"acacia_wood", "Acacia Wood Fence Gate", 2, 2, 8},
    {"junglewood", "Jungle Wood Fence Gate", 2, 2, 9},
    {"pine_wood", "Pine Wood Fence Gate", 3, 3, 6},
    {"aspen_wood", "Aspen Wood Fence Gate", 3, 3, 5},
};

void load() {
  load_hidden_node();
  // Wooden doors and trapdoors pass empty sounds instead, which or_wooden turns into the wooden
  // defaults.
  const Sounds metal = default_::node_sound_metal_defaults(), of_glass = default_::node_sound_glass_defaults();
  const Name ingot = "default:steel_ingot", planks = "group:wood";
  add_door("wood", "Wooden Door", {{"node", 1}, {"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 2}}, {},
      wooden, planks);
  add_door("steel", "Steel Door", {{"node", 1}, {"cracky", 1}, {"level", 2}}, metal, steel, ingot, true);
  add_door("glass", "Glass Door", {{"node", 1}, {"cracky", 3}, {"oddly_breakable_by_hand", 3}}, of_glass, glass,
      "default:glass");
  add_door(
      "obsidian_glass", "Obsidian Glass Door", {{"node", 1}, {"cracky", 3}}, of_glass, glass, "default:obsidian_glass");

  add_trapdoor("trapdoor", "Wooden Trapdoor",
      {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 2}, {"door", 1}}, {}, wooden, false);
  add_trapdoor("trapdoor_steel", "Steel Trapdoor", {{"cracky", 1}, {"level", 2}, {"door", 1}}, metal, steel, true);
  // Six planks make two trapdoors; the empty third row only pads the grid.
  register_shaped("doors:trapdoor 2", {{planks, planks, planks}, {planks, planks, planks}, {"", "", ""}});
  register_shaped("doors:trapdoor_steel", {{ingot, ingot}, {ingot, ingot}});

  // No sounds are given here, so the gates get wooden ones.
  for (const Gate& gate : gates)
    register_fencegate(cat("doors:gate_", gate.id),
        {
            .description = S(gate.description),
            .texture = cat("default_", gate.id, ".png"),
            .material = cat("default:", gate.id),
            .groups = {{"choppy", gate.choppy}, {"oddly_breakable_by_hand", 2}, {"flammable", gate.flammable}},
        });
  register_fuel("doors:trapdoor", 7);
  register_fuel("doors:door_wood", 14);
  // The item of a gate is its closed node, hence the ending: the row "wood" makes
  // "doors:gate_wood_closed" burn for 7 seconds.
  for (const Gate& gate : gates) register_fuel(cat("doors:gate_", gate.id, "_closed"), gate.burns);
}

const Module module{"doors", {.needs = {"default"}}, load};

}  // namespace
}  // namespace brenmoor::doors
