// torch.cpp: a torch stands, leans or hangs, depending on what it is held against. Liquids wash it away.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// Three nodes but one item: all of them drop the first, and the other two are kept out of the
// creative inventory.
constexpr Name torch = "default:torch", wall_torch = "default:torch_wall", ceiling_torch = "default:torch_ceiling";

// By the wall-mounted byte: 0 hangs, 1 stands, the others lean.
Name torch_for(int byte) { return byte == 0 ? ceiling_torch : byte == 1 ? torch : wall_torch; }

// Picks the node by the side that was clicked, and hands back a stack of plain torches whichever
// of the three was placed.
Answer place_torch(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  // The clicked node goes first: if it answers the click, as a bookshelf does by opening, no torch
  // is placed.
  if (const Answer clicked = click_pointed_node(stack, placer, pointed)) return clicked;
  // Points from the torch's place to the node that holds it. On top of a block that is straight
  // down and gives 1, under it 0, on its side towards x 3.
  const int byte = direction_wall(pointed.under - pointed.above);
  ItemStack held = stack;
  held.rename(torch_for(byte));
  held = place_item(held, placer, pointed, byte).stack;
  // Without this the rest of the stack would stay wall or ceiling torches, which do not stack with
  // the others.
  held.rename(torch);
  return held;
}

bool flood_torch(Pos pos, const Node&, const Node& liquid) {
  add_item(pos, torch);
  // Lava is an igniter and makes no hiss; water is not and does.
  if (group(liquid, "igniter") <= 0) play_sound({"default_cool_lava", 0.07}, {.pos = pos, .distance = 16}, true);
  // Lets the liquid flow into the place; the torch is already saved as an item by then.
  return false;
}

// What the three nodes share. The shape goes into the name of the mesh, so "wall" uses
// "torch_wall.obj".
ItemDef torch_def(const char* shape) {
  return {
      .groups = {{"choppy", 2}, {"dig_immediate", 3}, {"flammable", 1}, {"attached_node", 1}, {"torch", 1}},
      .sounds = node_sound_wood_defaults(),
      .draw = Draw::mesh,
      .tiles = {Tile("default_torch_on_floor_animated.png", 16, 16, 3.3)},
      .mesh = cat("torch_", shape, ".obj"),
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::wall_mounted,
      .light_passes = true,
      .sunlight_passes = true,
      .light_source = 12,
      .walkable = false,
      .floodable = true,
      .selection_box = {Boxes::wall_mounted, {}},
      .drop = torch,
      .on_flood = flood_torch,
      .fields = {on_rotate(RotateHandler{})},
  };
}

}  // namespace

void load_torch() {
  ItemDef floor = torch_def("floor");
  floor.description = S("Torch");
  floor.inventory_image = floor.wield_image = "default_torch_on_floor.png";
  floor.on_place = place_torch;
  // Measured from the middle of the node, so this one is a quarter wide and reaches from the
  // bottom to 1/8 above the middle.
  floor.selection_box.bottom = {{-1.0 / 8, -1.0 / 2, -1.0 / 8, 1.0 / 8, 2.0 / 16, 1.0 / 8}};
  register_node(torch, floor);

  ItemDef wall = torch_def("wall");
  wall.groups.set("not_in_creative_inventory", 1);
  wall.selection_box.side = {{-1.0 / 2, -1.0 / 2, -1.0 / 8, -1.0 / 8, 1.0 / 8, 1.0 / 8}};
  register_node(wall_torch, wall);

  ItemDef ceiling = torch_def("ceiling");
  ceiling.groups.set("not_in_creative_inventory", 1);
  ceiling.selection_box.top = {{-1.0 / 8, -1.0 / 16, -5.0 / 16, 1.0 / 8, 1.0 / 2, 1.0 / 8}};
  register_node(ceiling_torch, ceiling);

  register_load_action({
      .name = "default:3dtorch",
      .label = "Torches of older worlds",
      .nodes = {torch, "torches:floor", "torches:wall"},
      .action =
          [](Pos pos, const Node& node) {
            // The byte is kept and the name follows from it: an old torch with byte 3 becomes a
            // wall torch with byte 3.
            set_node(pos, {torch_for(node.byte), node.byte});
          },
  });
  register_shaped("default:torch 4", {{"default:coal_lump"}, {"group:stick"}});
  register_fuel(torch, 4);
}

}  // namespace brenmoor::default_
