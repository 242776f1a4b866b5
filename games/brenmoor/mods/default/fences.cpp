// fences.cpp: fences, rails and lit posts join what stands beside them.
#include <stdexcept>
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// A sixteenth of a node, the unit for the shapes below.
constexpr double s = 1.0 / 16;
// The values index Boxes::sides and must keep to its order. Entries 0 and 1 get no arms here.
enum Side { front = 2, left, back, right };

// From so far beside the middle to the edge of the node.
Box arm(Side side, double from, double half_width, double low, double high) {
  const double w = half_width;
  // For example, arm(front, 2 * s, s, 3 * s, 5 * s) runs from z = -8/16 to -2/16, is 2/16 wide and
  // lies between the heights 3/16 and 5/16.
  switch (side) {
    case front: return {-w, low, -0.5, w, high, -from};
    case left: return {-0.5, low, -w, -from, high, w};
    case back: return {-w, low, from, w, high, 0.5};
    default: return {from, low, -w, 0.5, high, w};
  }
}

// Puts an upper and a lower arm on each of the four sides. They begin at "from", which has to be
// half the width of the middle piece, or a gap or an overlap shows.
Boxes rails(List<Box> alone, double from) {
  Boxes boxes(Boxes::connected, alone);
  for (const Side side : {front, left, back, right})
    boxes.sides[side] = {arm(side, from, s, 3 * s, 5 * s), arm(side, from, s, -5 * s, -3 * s)};
  return boxes;
}
// What stops players is a full wall without the gap between the rails. Its top is at 0.5, or at
// 0.5 + 6/16 = 0.875 with the setting for tall fences.
Boxes barrier() {
  const double top = 0.5 + (settings().flag("enable_fence_tall", false) ? 6 * s : 0);
  Boxes boxes(Boxes::connected, {{-2 * s, -0.5, -2 * s, 2 * s, top, 2 * s}});
  for (const Side side : {front, left, back, right}) boxes.sides[side] = {arm(side, 2 * s, 2 * s, -0.5, top)};
  return boxes;
}

void fill(Text& own, const std::string& usual) {
  if (own.empty()) own = usual;
}
// The regular kind counts as not given; a box of another kind is the caller's and stays.
void fill(Boxes& own, const Boxes& usual) {
  if (own.kind == Boxes::regular) own = usual;
}

// What fences and lit posts have in common.
ItemDef wooden(const FenceDef& fence) {
  // Both callers build their images from the texture, so a definition without one ends in an
  // exception before anything is registered.
  if (fence.texture.empty()) throw std::logic_error(cat(fence.node.description, ": a fence needs a texture"));
  ItemDef def = fence.node;
  // Cube counts as not given, because a cube would hide the boxes. Light passes in any case,
  // whatever the caller says.
  if (def.draw == Draw::cube) def.draw = Draw::boxes;
  if (!def.ground_content.given()) def.ground_content = false;
  def.light_passes = def.sunlight_passes = true;
  return def;
}

// Steps over a leading colon, as true adds 1 to the pointer: ":try:fence" becomes "try:fence".
// Registering needs the colon, but the output of a recipe is the item's real name.
std::string bare(Name name) { return name.text() + name.starts_with(":"); }

void register_connected(
    Name name, const FenceDef& fence, const char* overlay, const Boxes& shape, const List<Name>& connects_to) {
  ItemDef def = wooden(fence);
  // The overlay on top covers what is to be cut away with one colour, and makealpha turns that
  // colour transparent. What remains is the texture in the shape of a fence.
  const std::string image = cat(overlay, "^", fence.texture, "^", overlay, "^[makealpha:255,126,126");
  fill(def.inventory_image, image);
  fill(def.wield_image, image);
  fill(def.node_box, shape);
  fill(def.collision_box, barrier());
  if (!def.tiles.size()) def.tiles = {Tile(fence.texture)};
  if (!def.connects_to.size()) def.connects_to = connects_to;
  // Set even if the caller brought own groups, because fences and rails find each other by this
  // group.
  def.groups.set("fence", 1);
  register_node(name, def);
}

}  // namespace

void register_fence(Name name, const FenceDef& fence) {
  register_connected(name, fence, "default_fence_overlay.png",
      rails({{-2 * s, -0.5, -2 * s, 2 * s, 0.5, 2 * s}}, 2 * s),
      {"group:fence", "group:wood", "group:tree", "group:wall"});
  const Name wood = fence.material, stick = "group:stick";
  if (!wood.empty()) register_shaped(cat(bare(name), " 4"), {{wood, stick, wood}, {wood, stick, wood}});
}

void register_fence_rail(Name name, const FenceDef& fence) {
  // Without a post the middle is two short beams, half as wide as a fence post, so the arms begin
  // at s instead of 2 * s.
  register_connected(name, fence, "default_fence_rail_overlay.png",
      rails({{-s, 3 * s, -s, s, 5 * s, s}, {-s, -5 * s, -s, s, -3 * s, s}}, s), {"group:fence", "group:wall"});
  const Name wood = fence.material;
  if (!wood.empty()) register_shaped(cat(bare(name), " 16"), {{wood, wood}, {"", ""}, {wood, wood}});
}

void register_mesepost(Name name, const FenceDef& post) {
  ItemDef def = wooden(post);
  // The name still lacks its ending here, so that the dark side can add "_dark.png" and the lit
  // one ".png". Black turns transparent and lets the texture below show through.
  const std::string side = cat(post.texture, "^default_mese_post_light_side"), lit = side + ".png^[makealpha:0,0,0";
  const Tile texture = post.texture, dark_side = side + "_dark.png^[makealpha:0,0,0", lit_side = lit;
  fill(def.wield_image, lit);
  fill(def.node_box, {{-2 * s, -0.5, -2 * s, 2 * s, 0.5, 2 * s}});
  // The order is top, bottom, the two x sides, the two z sides, so light shows on two opposite
  // faces.
  if (!def.tiles.size()) def.tiles = {texture, texture, dark_side, dark_side, lit_side, lit_side};
  // Own groups replace these as a whole, while sounds are filled in one by one.
  if (!def.groups.size()) def.groups = {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 2}};
  if (!def.light_source) def.light_source = LIGHT_MAX;
  if (def.alpha == Alpha::automatic) def.alpha = Alpha::opaque;
  def.sounds = node_sound_wood_defaults(def.sounds);
  register_node(name, def);
  const Name crystal = "default:mese_crystal";
  if (!post.material.empty())
    register_shaped(
        cat(bare(name), " 4"), {{"", "default:glass", ""}, {crystal, crystal, crystal}, {"", post.material, ""}});
}

}  // namespace brenmoor::default_
