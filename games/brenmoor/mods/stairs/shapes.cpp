// shapes.cpp: how a material becomes stairs and slabs, and how they are placed.
#include "engine/server/placed_row.h"
#include "stairs/parts.h"

namespace brenmoor::stairs {
namespace {

// Corners are given as low x, y, z and high x, y, z from the middle of the node. The back is
// towards +z at facing 0.
constexpr Box lower_half{-0.5, -0.5, -0.5, 0.5, 0, 0.5}, upper_back_half{-0.5, 0, 0, 0.5, 0.5, 0.5},
    upper_front_left{-0.5, 0, -0.5, 0, 0.5, 0}, upper_back_left{-0.5, 0, 0, 0, 0.5, 0.5};

// Grids: rows between bars, a blank for an empty cell.
struct Form {
  const char* prefix;
  Name group;
  const char* before_description;
  // Only the first box_count of these are handed to the node; the rest stay zero.
  Box boxes[3];
  std::size_t box_count;
  const char* grid;  // of the material
  int made;
  const char* back_grid;  // of the shape itself; none: it can't be turned back
  // Zero leaves out the recipe back and also the old upside-down node, see register_shape.
  int given_back;
  double burns;  // share of the material's time
};
// The burning share is the volume of the boxes: a stair has 0.5 + 0.25 = 0.75, an inner corner
// 0.125 more, an outer one 0.125 less. Four stairs hold three blocks and two slabs one, which is
// what they give back.
constexpr Form stair{
    "stairs:stair_", "stair", "", {lower_half, upper_back_half}, 2, "  r| rr|rrr", 8, "rr|rr", 3, 0.75},
    inner{"stairs:stair_inner_", "stair", "Inner ", {lower_half, upper_back_half, upper_front_left}, 3, " r |r r|rrr",
        7, "", 0, 0.875},
    outer{"stairs:stair_outer_", "stair", "Outer ", {lower_half, upper_back_left}, 2, " r |rrr", 6, "", 0, 0.625},
    slab{"stairs:slab_", "slab", "", {lower_half}, 1, "rrr", 6, "r|r", 1, 0.5};

// Indexed by the upright facing 0 to 3. Turning a node over swaps two of its sides, so 1 becomes
// 23 and 3 becomes 21.
constexpr int upside_down[] = {20, 23, 22, 21};  // the back turned the same way

// Where the line of sight meets the face, in the upper half of a node's height; or the underside.
bool aims_high(Player placer, const Pointed& pointed) {
  const Pos face = pointed.above - pointed.under;
  if (face.y) return face.y < 0;
  // Both positions are the same, so there is no face, and the division below would have nothing to
  // go by.
  if (!face.x && !face.z) return false;
  const Vec eye = placer.eye_pos(), look = placer.look_dir();
  // Way along the face's axis from the eye to its plane, which lies half a node from the middle.
  // With the eye at z 0 and a wall at z 2 facing it, that is 2 - 0.5 = 1.5.
  const double distance = face.x ? pointed.under.x + face.x / 2.0 - eye.x : pointed.under.z + face.z / 2.0 - eye.z;
  const double step = face.x ? look.x : look.z;
  // The look rises by look.y / step for each node of that way. From an eye at 1.5 with look.y -0.2
  // and step 0.98 it meets the wall at about 1.19, which is in the upper half of the node at
  // height 1. A look along the face gives 0 and so counts as low.
  const double height = step == 0 ? 0 : eye.y + look.y * distance / step;
  constexpr double rounding = 1e-6;  // the very middle of a face counts as low
  const double part = height - std::floor(height);
  // Middles of nodes lie at whole heights, so a part below 0.5 is the upper half and one above it
  // the lower half of the next node. A middle computed slightly too low gives a part near 1, which
  // is low as well.
  return part > rounding && part < 0.5;
}

// Its high side away from the placer; turned round for who stands over the edge right above the place.
int facing_for(Player placer, const Pointed& pointed) {
  const Vec d = Vec(pointed.above) - placer.pos();
  int facing = placed_facing(d);
  // The place is level with the node pointed at, below the placer's feet and within half a node of
  // them sideways. There the offset points back under the placer, so the facing from it is the
  // wrong way round.
  const bool from_edge = pointed.above.y == pointed.under.y && std::abs(d.x) <= 0.5 && std::abs(d.z) <= 0.5 && d.y < 0;
  if (from_edge) facing = (facing + 2) % 4;
  return aims_high(placer, pointed) ? upside_down[facing] : facing;
}

Answer place_shape(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  const Player player(placer);
  // A placer that is no player has no eyes to aim with, so its shape gets facing 0.
  return place_item(stack, placer, pointed, player ? facing_for(player, pointed) : 0).stack;
}

// At another slab the new one takes the same half; above or below it, the half that touches it.
Answer place_slab(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  const Node under = get_node(pointed.under);
  if (!under.name.starts_with(slab.prefix)) return place_shape(stack, placer, pointed);
  // Bytes 0 to 3 stand and 20 to 23 hang. On top of a hanging 21 the new slab gets 1, under a
  // standing 0 it gets 20, and at the side it keeps the byte. Adding 20 is enough here without the
  // table above, as a slab's box is the same from all four sides.
  int byte = under.byte;
  const int up = pointed.above.y - pointed.under.y;
  if (up > 0 && byte >= 20) byte -= 20;
  else if (up < 0 && byte <= 3) byte += 20;
  // Places a fresh single item and takes one from the stack only when a node was really set, and
  // not from creative players.
  const bool placed = place_node(ItemStack(stack.name), placer, pointed, byte).pos.has_value();
  if (placed && !is_creative(placer.name())) stack.take();
  return stack;
}

List<Tile> prepared(List<Tile> images, bool align_world) {
  std::vector<Tile> tiles(images.begin(), images.end());
  // Only ever switches the flag on; with false the images keep what they came with.
  if (align_world)
    for (Tile& tile : tiles) tile.align_world = true;
  return tiles;
}

Text described(const Shape& shape, const Form& form) {
  // Stairs and slabs have no words in front, and their full_description is passed over.
  // register_stair_and_slab relies on that.
  if (!*form.before_description) return shape.description;
  return shape.full_description ? *shape.full_description : Text(cat(form.before_description, shape.description));
}

void register_grid(const std::string& output, const char* grid, Name r) {
  List<List<Name>> rows{};
  for (const std::string& row : split(grid, "|")) {
    List<Name> cells{};
    // A blank becomes an empty name, so " r |rrr" gives the rows (none, r, none) and (r, r, r).
    for (const char c : row) cells.add(c == ' ' ? Name() : r);
    rows.add(cells);
  }
  register_shaped(output, rows);
}

void register_recipes(const Form& form, Name name, Name material) {
  register_grid(cat(name, " ", form.made), form.grid, material);
  if (form.given_back) register_grid(cat(material, " ", form.given_back), form.back_grid, name);
  // The time is rounded down to whole seconds. A slab of something that burns for 1 second would
  // get 0.5, thus 0, and isn't registered as fuel.
  const double seconds = std::floor(craft_result(Method::fuel, 1, {ItemStack(material)}).seconds * form.burns);
  if (seconds > 0) register_fuel(name, seconds);
}

void register_shape(const Shape& shape, const Form& form) {
  const Name name = cat(form.prefix, shape.subname), material = shape.recipeitem;
  const ItemDef* source = material.empty() ? nullptr : find_item(material);
  ItemDef def{
      .description = described(shape, form),
      .groups = shape.groups,
      .on_place = form.group == "slab" ? place_slab : place_shape,
      .draw = Draw::boxes,
      .tiles = prepared(shape.images, shape.worldaligntex),
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .node_box = Boxes(Boxes::fixed_, {form.boxes, form.box_count}),
  };
  // Set after the shape's own groups, so the group of the form wins over a value given there.
  def.groups.set(form.group, 1);
  if (shape.sounds) def.sounds = *shape.sounds;
  // A material that isn't registered yet lends neither light nor sounds, though the recipes
  // further down still name it.
  if (source) {
    if (!shape.sounds) def.sounds = source->sounds;
    def.alpha = source->alpha;
    def.sunlight_passes = source->sunlight_passes;
    def.light_source = source->light_source;
  }
  // Has to be asked before the registration, which would make the name known in any case.
  if (find_item(name)) log_warning("Overwriting stairs node: ", name);
  register_node(cat(":", name), def);
  if (form.given_back && converts_old_nodes())
    register_node(
        cat(":", name, "upside_down"), ItemDef{.groups = {{"slabs_replace", 1}}, .fields = {replace_name(name)}});
  if (!material.empty()) register_recipes(form, name, material);
}

}  // namespace

bool converts_old_nodes() { return settings().flag("enable_stairs_replace_abm", false); }

void register_stair(const Shape& shape) { register_shape(shape, stair); }
void register_stair_inner(const Shape& shape) { register_shape(shape, inner); }
void register_stair_outer(const Shape& shape) { register_shape(shape, outer); }
void register_slab(const Shape& shape) { register_shape(shape, slab); }

// The shape is a copy of its own, changed from call to call, so the order of the steps counts: the
// corners need the stair's description, and the slab's replaces it only after them.
void register_stair_and_slab(Shape shape, const Texts& texts) {
  shape.description = texts.stair;
  register_stair(shape);
  // An empty text clears the field, and the corner is then called "Inner " and the stair's
  // description.
  shape.full_description = texts.stair_inner;
  register_stair_inner(shape);
  shape.full_description = texts.stair_outer;
  register_stair_outer(shape);
  shape.description = texts.slab;
  register_slab(shape);
}

}  // namespace brenmoor::stairs
