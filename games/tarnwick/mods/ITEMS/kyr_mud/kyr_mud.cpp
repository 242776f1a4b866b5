// kyr_mud.cpp: mud of the mangrove swamps, and what is built of it.
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_mud {
namespace {

// Mud brings its own sounds. Its collision box ends at 0.375 instead of 0.5, so it is 14
// sixteenths of a block high for whoever walks on it, while it is still drawn as a full cube. Its
// "grass_block" group matters elsewhere too: grow_huge() in kyr_mushrooms takes soil of that group
// as fertile.
void register_mud() {
  register_node("kyr_mud:mud",
      ItemDef{
          .description = S("Mud"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"rover_takable", 1}, {"grass_block", 1}, {"soil_sugarcane", 1},
              {"building_block", 1}},
          .sounds = {.footstep = {"mud_footsteps", 1}, .dug = {"mud_place_dug", 1}, .place = {"mud_place_dug", 1}},
          .tiles = {"kyr_mud.png"},
          .collision_box = {{-0.5, -0.5, -0.5, 0.5, 0.375, 0.5}},  // one sinks in a little
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _doc_items_hidden(false),
              _doc_items_longdesc(S("Mud is a decorative block of mangrove swamps. It is also made by using a water "
                                    "bottle on dirt or coarse dirt."))},
      });
}

// Registers the two blocks that follow from mud and then the recipes that lead from one to the
// next.
void register_bricks() {
  register_node("kyr_mud:packed_mud",
      ItemDef{
          .description = S("Packed Mud"),
          .groups = {{"handy", 1}, {"pickaxey", 1}, {"building_block", 1}},
          .sounds = kyr_sounds::node_sound_dirt_defaults(),
          .tiles = {"kyr_mud_packed_mud.png"},
          .fields = {_kyr_hardness(1), _kyr_blast_resistance(3), _doc_items_hidden(false),
              _doc_items_longdesc(S("Packed mud is a decorative block, used to make mud bricks."))},
      });
  register_node("kyr_mud:mud_bricks",
      ItemDef{
          .description = S("Mud Bricks"),
          .groups = {{"handy", 1}, {"pickaxey", 1}, {"building_block", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_mud_bricks.png"},
          .fields = {_kyr_hardness(1.5), _kyr_blast_resistance(3), _doc_items_hidden(false),
              _doc_items_longdesc(S("Mud bricks are a decorative block, made of packed mud."))},
      });
  const Name packed = "kyr_mud:packed_mud";
  // One mud and one wheat, in any arrangement, make one packed mud.
  register_shapeless(packed, {"kyr_mud:mud", "kyr_farming:wheat_item"});
  // Four packed mud give four bricks, so nothing is lost in this step.
  register_shaped("kyr_mud:mud_bricks 4", {{packed, packed}, {packed, packed}});
}

// Mud comes first because the recipes in register_bricks() build on it.
void load() {
  register_mud();
  register_bricks();
}

const Module module{"kyr_mud", {.needs = {"kyr_core"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_mud
