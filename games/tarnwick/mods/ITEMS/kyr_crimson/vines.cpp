// vines.cpp: twisting vines grow up from the ground, weeping vines down from ceilings.
// Only the free end of a column grows.
#include "kyr_bone_meal/kyr_bone_meal.h"
#include "kyr_crimson/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_crimson {
namespace {

// The length up to which a column can grow, and also the limit for both traces in grow_vines.
constexpr int MAXIMUM_VINE_HEIGHT = 25;

// The direction is 1 for up and -1 for down. It is handed through placing, clicking, digging and
// growing, so that the same code serves both vines.
struct Vine {
  const char *id, *description;
  Text tile;
  int direction;
};
constexpr Vine vines[] = {
    {"twisting_vines", "Twisting Vines", "kyr_crimson_twisting_vines_plant.png", 1},
    {"weeping_vines", "Weeping Vines", "kyr_crimson_weeping_vines.png", -1},
};

void use_up_one(ItemStack& stack, Object user) {
  if (!is_creative(user.name())) stack.take();
}

// With a vine in the hand the column grows by that one.
Answer lengthen(Pos pos, const Node& vine, Object clicker, ItemStack& stack, const Pointed& pointed, int direction) {
  // Growing comes first, so a column that is at full length or blocked at its tip costs no vine
  // and makes no sound.
  if (!grow_vines(pos, 1, vine.name, direction)) return stack;
  use_up_one(stack, clicker);
  play_sound({item_def(vine).sounds.place.name, 1.0}, {.pos = Vec(pointed.above)}, true);
  return stack;
}

Answer click(Pos pos, const Node& vine, Object clicker, ItemStack& stack, const Pointed& pointed, int direction) {
  if (clicker.is_player() && kyr_util::check_position_protection(pos.above(direction), clicker)) return stack;
  if (stack.name == vine.name) return lengthen(pos, vine, clicker, stack, pointed, direction);
  // Passing pos twice makes the clicked vine the node under the pointer, from which the bone meal
  // handler in register_vine starts grow_vines.
  if (stack.name == "kyr_bone_meal:bone_meal")
    return kyr_bone_meal::use_bone_meal(stack, clicker, pointed_node(pos, pos));
  return stack;
}

// Before the face that it grows away from. At any other face the click goes to what is before it.
Answer place(ItemStack& stack, Object placer, const Pointed& pointed, int direction) {
  if (pointed.kind != Pointed::node) return stack;
  // The clicked node gets the first say: if its own right-click handler gives an answer, nothing
  // is placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // True for the top of a block with direction 1 and for its underside with direction -1.
  if (pointed.above == pointed.under.above(direction)) {
    // A vine of the same kind already there is lengthened. Vines are buildable_to, so without this
    // check the new one would merely replace it and still be used up.
    if (const Node there = get_node(pointed.above); there.name == stack.name)
      return click(pointed.above, there, placer, stack, pointed, direction);
    if (kyr_util::check_position_protection(pointed.above, placer) || !def_at(pointed.above).buildable_to) return stack;
    set_node(pointed.above, {stack.name});
    use_up_one(stack, placer);
    return stack;
  }
  const Node before = get_node(pointed.above);
  if (const auto& clicked = item_def(before).on_rightclick)
    return clicked(pointed.above, before, placer, stack, pointed);
  return stack;
}

// All that has grown on from it comes along.
bool dig(Pos pos, const Node& vine, Object digger, int direction) {
  // If the vine that was hit cannot be dug, the rest of the column stays as well.
  if (!dig_node(pos, vine, digger)) return false;
  // Walks away from the root, so the vines between the root and pos stay. Another node, or a vine
  // that cannot be dug, ends the walk.
  for (Pos next = pos.above(direction); node_name(next) == vine.name; next = next.above(direction))
    if (!dig_node(next, get_node(next), digger)) break;
  return true;
}

void register_vine(const Vine& vine) {
  const Name name = cat("kyr_crimson:", vine.id);
  const int direction = vine.direction;
  ItemDef def = small_plant(vine.id, S(vine.description), {{"shearsy", 1}, {"vines", 1}, {"compostability", 50}});
  def.on_place = [direction](ItemStack& stack, Object placer, const Pointed& pointed) {
    return place(stack, placer, pointed, direction);
  };
  def.tiles = {Tile(vine.tile)};
  def.climbable = def.buildable_to = true;
  def.selection_box = {{-3 / 16.0, -0.5, -3 / 16.0, 3 / 16.0, 0.5, 3 / 16.0}};
  // Dug without a special tool, a vine drops itself one time in three.
  def.drop = {1, {{.items = {name}, .rarity = 3}}};
  def.on_dig = [direction](Pos pos, const Node& node, Object digger) { return dig(pos, node, digger, direction); };
  def.on_rightclick = [direction](Pos pos, const Node& node, Object clicker, ItemStack& stack, const Pointed& pointed) {
    return click(pos, node, clicker, stack, pointed, direction);
  };
  def.fields.add(clicked_with([name](const ItemStack& held) {
    return held.name == name || held.name == "kyr_bone_meal:bone_meal";
  }));
  def.fields.add(_kyr_shears_drop(true));
  def.fields.add(_kyr_silk_touch_drop(true));
  def.fields.add(_kyr_fortune_drop(FortuneDrop{.levels = {name, name}}));
  // Bone meal asks for one to three vines; grow_vines may set fewer.
  def.fields.add(_on_bone_meal([name, direction](ItemStack&, Object, const Pointed& pointed) {
    return grow_vines(pointed.under, random_int(1, 3), name, direction);
  }));
  register_node(name, def);
}

}  // namespace

bool grow_vines(Pos pos, int moreontop, Name vine, int dir) {
  if (moreontop < 1) return false;
  // Goes back against the growth to what carries the column, then forward from there to its free
  // end. So it doesn't matter which vine of the column is given, and tip.steps is the length of
  // the whole.
  const kyr_util::Traced support = kyr_util::trace_nodes(pos, -dir, {vine}, MAXIMUM_VINE_HEIGHT);
  if (!support.pos) return false;
  const kyr_util::Traced tip = kyr_util::trace_nodes(support.pos->above(dir), dir, {vine}, MAXIMUM_VINE_HEIGHT);
  if (!tip.pos) return false;
  int height = tip.steps;
  Pos next = *tip.pos;
  // Ends at the number asked for, at full length or at the first node that is not air. With 24
  // vines and three asked for, one is set, the height becomes 25 and the loop stops; 25 is more
  // than 24, so the result is true.
  for (int left = moreontop; left && height < MAXIMUM_VINE_HEIGHT && node_name(next) == "air"; --left, ++height) {
    set_node(next, {vine});
    next = next.above(dir);
  }
  return height > tip.steps;
}

void load_vines() {
  for (const Vine& vine : vines) register_vine(vine);
}

}  // namespace tarnwick::kyr_crimson
