// shapes.cpp: how stairs and slabs look, are placed, turned and crafted.
#include "doc/doc.h"
#include "kyr_stairs/kyr_stairs.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_stairs {
namespace {

// Measured from the middle of the node. The step fills the upper half towards positive z, the side
// that belongs to facing 0; the node's byte turns it from there.
constexpr Box lower{-0.5, -0.5, -0.5, 0.5, 0, 0.5}, upper{-0.5, 0, -0.5, 0.5, 0.5, 0.5},
    back_step{-0.5, 0, 0, 0.5, 0.5, 0.5};

Name named(const char* form, Name subname) { return cat("kyr_stairs:", form, "_", subname); }

Answer place_stair(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  // The clicked node has its turn first; if it answers, no stair is placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const int facing = kyr_util::facing_from(placer, pointed.above);
  return place_node(
      stack, placer, pointed, kyr_util::aims_high(placer, pointed) ? kyr_util::upside_down(facing) : facing)
      .stack;
}

std::optional<bool> rotate_stair(Pos pos, const Node& stair, Object, int mode) {
  if (mode != screwdriver::ROTATE_AXIS) return {};
  // `upside_down` works in both directions, so the same call turns a stair over and back: byte 0
  // becomes 20 and 20 becomes 0.
  set_node(pos, {stair.name, kyr_util::upside_down(stair.byte)});
  return true;
}

// Besides answering, it records a violation when it refuses, so it should be asked only where
// something is about to be built.
bool refused(Pos pos, Object placer) {
  if (!is_protected(pos, placer.name()) || has_privilege(placer.name(), "protection_bypass")) return false;
  record_violation(pos, placer.name());
  return true;
}

// Two halves of a kind make a whole block.
bool is_half_of(const Node& node, Name slab) {
  // `slab` has to be the name of the lower half, as held in the hand. The lower node matches by
  // its own name, the upper one through its field, which names the lower.
  const Name* other = item_def(node).fields[_kyr_other_slab_half];
  return node.name == slab || (other && *other == slab);
}
Answer make_double(Pos pos, ItemStack& stack, Object placer, const Pointed& pointed) {
  const Node half = get_node(pos), whole{cat(stack.name, "_double")};
  set_node(pos, whole);
  bool keep_item = false;
  // The halves are joined without `place_node`, so the handlers are called here, with `half` as
  // the node that was there before. `|=` lets each of them run, even after one has asked to keep
  // the item.
  for (const auto& f : on_place.all()) keep_item |= f(pos, whole, placer, half, stack, pointed);
  if (!keep_item) stack.take();
  return stack;
}

// Tries three things in turn: to complete the slab that is clicked, to complete one in the space
// before the clicked face, and to place a new half. Joining comes before the click handler of the
// node.
Answer place_slab(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (!placer || pointed.kind != Pointed::node || refused(pointed.under, placer)) return {};
  const Node under = get_node(pointed.under);
  // The empty half of an upper slab is below it, that of a lower slab above. Only a click on that
  // face completes the clicked slab; a click on its edge goes on to the next cases.
  const int free_side = group(under, "slab_top") ? -1 : 1;
  if (is_half_of(under, stack.name) && pointed.above == pointed.under.above(free_side))
    return make_double(pointed.under, stack, placer, pointed);
  // Happens when a wall or floor next to a slab is clicked. So far only `under` was checked for
  // protection, so `above` needs its own check before it is changed.
  if (is_half_of(get_node(pointed.above), stack.name))
    return refused(pointed.above, placer) ? Answer() : make_double(pointed.above, stack, placer, pointed);
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Name slab = stack.name;
  // An upper slab is a different node, so the stack bears its name just while it is placed. What
  // remains is named back, or the player would be left holding upper slabs.
  if (kyr_util::aims_high(placer, pointed)) stack.rename(cat(slab, "_top"));
  ItemStack rest = place_node(stack, placer, pointed, 0).stack;
  rest.rename(slab);
  return rest;
}

std::optional<bool> rotate_slab(Pos pos, const Node& slab, Object, int mode) {
  if (mode != screwdriver::ROTATE_AXIS) return false;
  // The field is read without a check. Both halves set it, and the double slab, which has none,
  // does not get this handler either.
  set_node(pos, {*item_def(slab).fields[_kyr_other_slab_half], slab.byte});
  return true;
}

// What stairs and slabs have in common with the block.
ItemDef of_material(const Shapes& shape) {
  // Without a `recipeitem` there is no source to fall back on, so groups and images must then be
  // given. Either mistake stops the loading with an exception.
  const ItemDef* source = shape.recipeitem.empty() ? nullptr : find_item(shape.recipeitem);
  if (!shape.recipeitem.empty() && !source)
    throw std::logic_error(cat("there is no ", shape.recipeitem, " to make stairs and slabs of"));
  if (!source && (!shape.groups || !shape.images.size()))
    throw std::logic_error(cat("stairs or slabs ", shape.subname, " need groups and images"));
  ItemDef def{
      .groups = shape.groups ? *shape.groups : source->groups,
      .draw = Draw::boxes,
      .tiles = shape.images.size() ? shape.images : source->tiles,
      .light_passes = true,
      .ground_content = false,
  };
  if (shape.sounds || source) def.sounds = shape.sounds ? *shape.sounds : source->sounds;
  // A given value wins, then that of the source. If neither has one the field is left out, not set
  // to 0.
  const auto field = [&](const Field<double>& key, const Maybe<double>& given) {
    if (given) def.fields.add(key(*given));
    else if (const auto value = source ? source->fields[key] : std::nullopt) def.fields.add(key(*value));
  };
  field(_kyr_hardness, shape.hardness);
  field(_kyr_blast_resistance, shape.blast_resistance);
  return def;
}

}  // namespace

void register_stair(const Shapes& stair) {
  const Name name = named("stair", stair.subname);
  ItemDef def = of_material(stair);
  def.description = stair.stair_description;
  def.groups.set("stair", 1);
  def.groups.set("building_block", 1);
  List<Tile> tiles{};
  for (Tile tile : def.tiles) {
    tile.align_world = true;
    tiles.add(tile);
  }
  def.tiles = tiles;
  def.byte_kind = ByteKind::facing;
  def.node_box = {lower, back_step};
  def.on_place = place_stair;
  def.fields.add(on_rotate(rotate_stair));
  def.fields.add(_doc_items_longdesc(S(
      "Stairs are useful to reach higher places by walking over them; jumping is not required. "
      "Placing stairs in a corner pattern will create corner stairs. Stairs placed on the "
      "ceiling or at the upper half of the side of a block will be placed upside down.")));
  register_node(cat(":", name), def);
  // Shapes without a source block are still registered, but get no recipes.
  if (!stair.recipeitem.empty()) {
    register_craft_stairs(stair.subname, stair.recipeitem);
    kyr_stonecutter::register_recipe(stair.recipeitem, name, 1);
  }
  // Has to follow `register_node`, since the corners start from the registered definition of the
  // straight stair.
  cornerstair::add(name, stair.corner_stair_texture_override);
}

void register_slab(const Shapes& slab) {
  const Name name = named("slab", slab.subname), top_name = cat(name, "_top");
  ItemDef def = of_material(slab);
  def.description = slab.slab_description;
  def.groups.set("slab", 1);
  def.groups.set("building_block", 1);
  // Kept for the double slab, which must not take over the fields for turning and joining that the
  // halves receive below.
  const Fields of_material = def.fields;

  ItemDef bottom = def;
  bottom.node_box = {lower};
  bottom.on_place = place_slab;
  bottom.fields.add(on_rotate(rotate_slab));
  // Copied at this point so that the upper half shares placing and turning, but not the partner's
  // name and the help text, which are added to `bottom` afterwards.
  ItemDef top = bottom;
  bottom.fields.add(_kyr_other_slab_half(top_name));
  bottom.fields.add(joins_its_kind(true));
  bottom.fields.add(_doc_items_longdesc(S(
      "Slabs are half as high as their full block counterparts and occupy either the lower or upper part of a block, "
      "depending on how it was placed. Slabs can be easily stepped on without needing to jump. When a slab is placed "
      "on another slab of the same type, a double slab is created.")));
  register_node(cat(":", name), bottom);

  top.description = S("Upper @1", slab.slab_description);
  for (const Name group : {Name("slab_top"), Name("not_in_creative_inventory"), Name("not_in_craft_guide")})
    top.groups.set(group, 1);
  top.node_box = {upper};
  top.drop = name;
  top.fields.add(_kyr_other_slab_half(name));
  top.fields.add(_doc_items_create_entry(false));
  register_node(cat(":", top_name), top);
  doc::add_entry_alias("nodes", name, "nodes", top_name);

  ItemDef whole = def;
  whole.description =
      slab.double_description.empty() ? Text(S("Double @1", slab.slab_description)) : slab.double_description;
  // `whole` starts from `def`, which is already in the group `slab`; 0 takes it out again, and
  // `double_slab` marks it instead.
  whole.groups.set("slab", 0);
  for (const Name group : {Name("double_slab"), Name("not_in_creative_inventory"), Name("not_in_craft_guide")})
    whole.groups.set(group, 1);
  whole.draw = Draw::cube;
  whole.light_passes = false;
  // Gives back the two slabs that it was made of.
  whole.drop = cat(name, " 2");
  whole.fields = of_material;
  whole.fields.add(_doc_items_longdesc(
      S("Double slabs are full blocks which are created by placing two slabs of the same kind on each other.")));
  register_node(cat(":", name, "_double"), whole);

  if (slab.recipeitem.empty()) return;
  register_craft_slab(slab.subname, slab.recipeitem);
  kyr_stonecutter::register_recipe(slab.recipeitem, name, 2);
}

void register_stair_and_slab(const Shapes& both) {
  register_stair(both);
  Shapes slab = both;
  // If no groups are given, `of_material` takes those of the source, and the slab does not join
  // `stair`.
  if (both.groups) {  // slabs of such materials count as stairs, too
    Groups groups = *both.groups;
    groups.set("stair", 1);
    slab.groups = groups;
  }
  register_slab(slab);
}

void register_stair_and_slab_simple(Name subname, Name source, Text stair_description, Text slab_description,
    Text double_description, Text corner_stair_texture_override) {
  Groups groups{};
  // Only groups that say how the block is dug are passed on, and only with a rating other than 0.
  // Since this makes a list of its own, the remaining groups of the source do not reach the
  // shapes.
  for (const Name dig : {Name("dig_immediate"), Name("handy"), Name("pickaxey"), Name("axey"), Name("shovely"),
           Name("shearsy"), Name("shearsy_wool"), Name("swordy"), Name("swordy_wool")})
    if (const int rating = group(source, dig)) groups.add({dig, rating});
  register_stair_and_slab({
      .subname = subname,
      .recipeitem = source,
      .groups = groups,
      .stair_description = stair_description,
      .slab_description = slab_description,
      .double_description = double_description,
      .corner_stair_texture_override = corner_stair_texture_override,
  });
}

void register_craft_stairs(Name subname, Name i) {
  // Six blocks make four stairs. The two patterns are mirror images, so the steps may rise to
  // either side.
  const Text four = cat(named("stair", subname), " 4");
  register_shaped(four, {{i, "", ""}, {i, i, ""}, {i, i, i}});
  register_shaped(four, {{"", "", i}, {"", i, i}, {i, i, i}});
}
void register_craft_slab(Name subname, Name i) { register_shaped(cat(named("slab", subname), " 6"), {{i, i, i}}); }

}  // namespace tarnwick::kyr_stairs
