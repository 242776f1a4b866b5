// lily_pad.cpp: lily pads lie on still water and ice, and carry who walks on them.
#include "kyr_flowers/parts.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_flowers {
namespace {

constexpr const char* image = "flowers_waterlily.png";

// The water group alone isn't enough, since flowing water is in it, too; the node must also be a
// source. Ice goes by its name, frosted ice by its group.
bool carries_lily_pads(const Node& node) {
  return (group(node, "water") && item_def(node).liquid == Liquid::source) || node.name == "kyr_core:ice" ||
         group(node, "frosted_ice");
}

// Each refusal returns the stack untouched. The clicked node's own right-click action goes first
// and can end the matter; protection is asked before the node is set, and the item is taken only
// after that.
Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !placer || !find_item(node_name(pointed.under))) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Pos pos = pointed.above;
  const bool from_above = pos.x == pointed.under.x && pos.z == pointed.under.z;
  // The place itself must be replaceable but not liquid, or a pad could end up under water, in
  // place of the upper of two water nodes.
  const ItemDef* there = find_item(node_name(pos));
  if (!from_above || !carries_lily_pads(get_node(pointed.under)) || !there || !there->buildable_to ||
      there->groups["liquid"])
    return stack;
  if (kyr_util::check_position_protection(pos, placer)) return stack;
  // Turned at random to one of four sides, so that pads don't all look alike.
  set_node(pos, {stack.name, random_int(0, 3)});
  finish_placing(stack, placer, pos);
  return stack;
}

}  // namespace

void load_lily_pad() {
  // The pad is 1/32 thick: from -0.5 up to -0.46875. The selection box ends at the same height,
  // -15/32, but is narrower, 7/16 to each side instead of 1/2.
  constexpr double low = -32 / 64.0, high = -30 / 64.0, side = 7 / 16.0;
  // Liquids have to be pointable with the pad in hand; otherwise the pointer would go through the
  // water and place would never be given it.
  ItemDef def{
      .description = S("Lily Pad"),
      .groups = {{"deco_block", 1}, {"plant", 1}, {"supported_node", 1}, {"compostability", 65},
          {"destroy_by_lava_flow", 1}, {"dig_immediate", 3}, {"dig_by_water", 1}, {"dig_by_piston", 1},
          {"dig_by_boat", 1}},
      .inventory_image = image,
      .wield_image = image,
      .color = "#208030",
      .liquids_pointable = true,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .placement_prediction = Text(""),
      .on_place = place,
      .draw = Draw::boxes,
      .tiles = {image, Tile(cat(image, "^[transformFY"))},
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .node_box = {{-0.5, low, -0.5, 0.5, high, 0.5}},
      .selection_box = {{-side, -0.5, -side, side, -15 / 32.0, side}},
      .fields = {_doc_items_longdesc(S(
          "A lily pad is a flat plant block which can be walked on. They can be placed on "
          "water sources, ice and frosted ice."))},
  };
  def.fields.add(on_rotate(screwdriver::rotate_simple));
  register_node("kyr_flowers:waterlily", def);
}

}  // namespace tarnwick::kyr_flowers
