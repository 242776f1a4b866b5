// Slabs, stairs, quarters and posts of a block.
#include "tulm_util/parts.h"

namespace lumquist::tulm_util {
namespace {

// How the tiles are made: aligned ties them to the world, while the others get shifted side
// textures if offset_textures is set.
enum class Look { aligned, slab, stair, quarter };
struct Shape {
  const char *suffix, *description, *group, *article;
  int percent;         // of the block's fuel
  bool forced_facing;  // on floors and under ceilings it isn't turned to the placer
  Look look;
  Box boxes[2];
  int count;  // of boxes
};
// The register functions below pick their shape by its index, so the order must stay and a new
// shape belongs at the end.
constexpr Shape shapes[] = {
    // suffix, description, group, article, percent of the fuel, never turned, look, boxes, how many
    {"_slab", " slab", "slab", "slab", 50, true, Look::slab, {sixteenths(-8, -8, -8, 8, 0, 8)}, 1},
    {"_stair", " stair", "stair", "stair", 75, false, Look::stair,
        {sixteenths(-8, -8, -8, 8, 0, 8), sixteenths(-8, 0, 0, 8, 8, 8)}, 2},
    {"_quarter", " quarter", "quarter", "quarter", 25, false, Look::quarter, {sixteenths(0, -8, 0, 8, 8, 8)}, 1},
    {"_post", " post", "post", "post", 25, true, Look::aligned, {sixteenths(-4, -8, -4, 4, 8, 4)}, 1},
    {"_post_angle", " post", "post_angle", "post_angle", 25, false, Look::aligned,
        {sixteenths(-4, -8, -4, 4, 4, 4), sixteenths(-4, -4, 4, 4, 4, 8)}, 2},
    {"_post_t", " post", "post_t", "post_t", 25, false, Look::aligned,
        {sixteenths(-4, -8, -4, 4, 8, 4), sixteenths(-4, -4, 4, 4, 4, 8)}, 2},
};

// Takes over only the image and the scale; a scale of 0 becomes 1.
Tile aligned(const Tile& tile) {
  Tile plain(tile.image);
  plain.align_world = true;
  plain.scale = tile.scale ? tile.scale : 1;
  return plain;
}

List<Tile> tiles_of(const List<Tile>& block, Look look, const ShapeFlags& flags) {
  // Counts from 1 and falls back on the last tile: of two tiles, nth(3) is the second. An empty
  // list would make the index wrap around, so the next line returns before nth is used.
  const auto nth = [&](std::size_t n) { return block[std::min(n, block.size()) - 1]; };
  if (block.size() == 0 || (look == Look::slab && flags.no_world_align && !flags.offset_textures)) return block;
  // Shapes with Look::aligned get here even with offset_textures, so their textures are never
  // shifted.
  if (!flags.offset_textures || look == Look::aligned) {
    List<Tile> tiles{};
    for (const Tile& tile : block) tiles.add(aligned(tile));
    return tiles;
  }
  const Text side = nth(3).image;
  // Drawn 8 pixels down on a canvas of 16, so the upper half of the texture lands on the lower
  // half of the side.
  const Tile lowered = cat("[combine:16x16:0,8=", side);
  if (look == Look::stair)
    return {nth(1), nth(2), cat("[combine:16x16:0,8=", side, ":8,0=", side),
        cat("[combine:16x16:0,8=", side, ":-8,0=", side), side, cat("[combine:16x16:0,0=", side, ":0,8=", side)};
  // The first three places are always filled, so a block with one tile gets three; tiles from the
  // fourth on are kept unshifted.
  List<Tile> tiles{nth(1), nth(2), lowered};
  for (std::size_t i = 3; i < block.size(); ++i) tiles.add(block[i]);
  return tiles;
}

void register_shape(const Shape& shape, Name node, const ShapeFlags& flags) {
  const ItemDef* const block = find_item(node);
  // The block has to be registered before its shapes, since they start from its definition.
  if (!block) throw std::runtime_error(cat(node, " is not a real node! Cannot make a ", shape.article, "!"));
  // Whatever isn't changed below stays as it is on the block, including its drop unless the flags
  // give another.
  ItemDef def = *block;
  const std::string module = node.str().substr(0, node.str().find(':'));
  def.description = cat(def.description, shape.description);
  def.groups.set(shape.group, 1);
  // A slab of "mod:stone" gets the group "item_mod_slab", which takes in the slabs of that whole
  // module.
  def.groups.set(cat("item_", module, shape.suffix), 1);
  def.groups.set("full_solid", 0);
  // Multiplied before dividing, so that whole numbers lose less: a stair of a block with 8 gets
  // 600 / 100 = 6.
  if (def.groups.has("fuel")) def.groups.set("fuel", def.groups["fuel"] * shape.percent / 100);
  def.tiles = tiles_of(def.tiles, shape.look, flags);
  def.draw = Draw::boxes;
  def.byte_kind = ByteKind::facing;
  def.light_passes = true;
  def.node_box = {Boxes::fixed_, List<Box>(shape.boxes, static_cast<std::size_t>(shape.count))};
  if (flags.drop) def.drop = *flags.drop;
  // Replaces the on_place copied from the block. Creative mode is looked up at each placing, while
  // the facing rule is fixed here.
  def.on_place = [forced = shape.forced_facing](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
    return rotate_and_place(stack, placer, pointed, {.force_facing = forced, .endless = is_creative(placer.name())});
  };
  def.fields.set(_full_block(node));
  // The leading colon allows a name whose prefix is that of another module.
  register_node(cat(":", node, shape.suffix), def);
}

}  // namespace

void register_slab(Name n, const ShapeFlags& flags) {
  register_shape(shapes[0], n, flags);
  // Three blocks make six slabs of half a block each.
  register_shaped(cat(n, "_slab 6"), {{n, n, n}});
}
void register_stair(Name n, const ShapeFlags& flags) {
  register_shape(shapes[1], n, flags);
  register_shaped(cat(n, "_stair 6"), {{"", "", n}, {"", n, n}, {n, n, n}});
}
void register_quarter(Name n, const ShapeFlags& flags) {
  register_shape(shapes[2], n, flags);
  register_shaped(cat(n, "_quarter 2"), {{n}, {n}});
}
void register_post(Name n, const ShapeFlags& flags) {
  register_shape(shapes[3], n, flags);
  register_shaped(cat(n, "_post 3"), {{n, "", ""}, {"", n, ""}, {"", "", n}});
}
void register_post_angle(Name n, const ShapeFlags& flags) {
  register_shape(shapes[4], n, flags);
  // The recipe takes posts, so the block needs register_post as well. Three posts give three
  // angles.
  const Name post = cat(n, "_post");
  register_shaped(cat(n, "_post_angle 3"), {{post, ""}, {post, post}});
}
void register_post_t(Name n, const ShapeFlags& flags) {
  register_shape(shapes[5], n, flags);
  const Name post = cat(n, "_post");
  register_shaped(cat(n, "_post_t 4"), {{post, ""}, {post, post}, {post, ""}});
}
// The names in without are written with no underscore in front, such as "post_angle". Quarters
// aren't among the shapes made here; they need a call of register_quarter.
void register_all_shapes(Name node, std::initializer_list<Name> without) {
  const auto wanted = [&](Name shape) { return std::ranges::find(without, shape) == without.end(); };
  if (wanted("slab")) register_slab(node);
  if (wanted("stair")) register_stair(node);
  if (wanted("post")) register_post(node);
  if (wanted("post_angle")) register_post_angle(node);
  if (wanted("post_t")) register_post_t(node);
}

// Gives six tiles in the engine's order: the top keeps its colour, the bottom is darkest, and the
// sides are shaded in two pairs.
List<Tile> node_light_unfck(const std::string& texture) {
  List<Tile> tiles{texture};
  for (const char* shade : {"#777776", "#ababac", "#ababac", "#d2d1d5", "#d2d1d5"})
    tiles.add(cat(texture, "^[multiply:", shade));
  return tiles;
}

}  // namespace lumquist::tulm_util
