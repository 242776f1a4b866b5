// kyr_cake.cpp: a cake is eaten slice by slice where it stands.
#include "doc/doc.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_cake {
namespace {

// Bounds the whole life of a cake: seven bites of 2 points each, so a full one is worth 14 hunger
// points.
constexpr int slices = 7, CAKE_HUNGER_POINTS = 2;
constexpr Name cake = "kyr_cake:cake";

// Only started cakes carry a number: 7 gives "kyr_cake:cake", 6 gives "kyr_cake:cake_6".
Name slice_name(int left) { return left == slices ? cake : Name(cat("kyr_cake:cake_", left)); }

// A full player is refused; in creative mode the cake shrinks all the same.
void eat_slice(Pos pos, const Node& node, Object eater) {
  if (kyr_util::check_position_protection(pos, eater)) return;
  // The "cake" group holds the slices still there, so this is what remains after the bite: 6 from
  // a full cake, 0 from the last slice, for which the smaller stack stays empty.
  const int left = group(node, "cake") - 1;
  const ItemStack smaller = left ? ItemStack(slice_name(left)) : ItemStack();
  // A stack made from the node stands in for a held item, so the bite is taken from it and what
  // the player holds is left alone.
  ItemStack bite(node.name);
  const Answer rest = kyr_hunger::delayed_item_eat(bite, eater, {}, CAKE_HUNGER_POINTS, smaller);
  // The eating counts as refused when the resulting stack still bears the node's name. That stack
  // is the answer if there is one, and otherwise the bite as it was left.
  if ((rest ? rest->name : bite.name) == node.name && !is_creative(eater.name())) return;
  if (left) {
    set_node(pos, {slice_name(left)});
  } else {
    remove_node(pos);
    check_falling_around(pos);
  }
}

// The box loses 2/16 of a node with each slice: its far x edge is at 7/16 for seven slices, 5/16
// for six and -5/16 for one. The comparator signal falls alongside, from 14 to 2.
void register_cake(int left, Text description) {
  const Name name = slice_name(left);
  const Text side = "cake_side.png";
  ItemDef def{
      .description = description,
      .groups = {{"handy", 1}, {"attached_node", 1}, {"dig_by_piston", 1}, {"comparator_signal", 2 * left},
          {"cake", left}, {"food", 2}, {"no_eat_delay", 1}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::boxes,
      .tiles = {"cake_top.png", "cake_bottom.png", left == slices ? side : Text("cake_inner.png"), side, side, side},
      .alpha = Alpha::opaque,
      .light_passes = true,
      .ground_content = false,
      .node_box = {{-7.0 / 16, -0.5, -7.0 / 16, (2 * left - 7) / 16.0, 0, 7.0 / 16}},
      .drop = nothing,
      .on_rightclick = eat_slice,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _kyr_saturation(0.4),
          kyr_hunger::_food_particles(false)},
  };
  // Copied from the finished box, so that what can be pointed at shrinks with the cake.
  def.selection_box = def.node_box;
  if (left == slices) {
    def.groups.add({"compostability", 100});
    def.inventory_image = def.wield_image = "cake.png";
    def.stack_max = 1;
    def.fields.add(
        _tt_help(cat(S("With 7 tasty slices!"), "\n", S("Hunger points: +@1 per slice", CAKE_HUNGER_POINTS))));
    def.fields.add(_doc_items_longdesc(S(
        "Cakes can be placed and eaten to restore hunger points. A cake has 7 slices. Each slice restores 2 hunger "
        "points and 0.4 saturation points. Cakes will be destroyed when dug or when the block below them is broken.")));
    def.fields.add(_doc_items_usagehelp(S(
        "Place the cake anywhere, then rightclick it to eat a single slice. You "
        "can't eat from the cake when your hunger bar is full.")));
  } else {
    // Started cakes are kept out of the creative inventory and share the help entry of the full
    // one.
    def.groups.add({"not_in_creative_inventory", 1});
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("nodes", cake, "nodes", name);
  }
  register_node(name, def);
}

void load() {
  register_cake(slices, S("Cake"));
  // Covers six slices down to two; the last one is registered apart because its text is in the
  // singular.
  for (int left = slices - 1; left > 1; --left) register_cake(left, S(cat("Cake (", left, " Slices Left)").c_str()));
  register_cake(1, S("Cake (1 Slice Left)"));
  constexpr Name milk = "kyr_mobitems:milk_bucket", sugar = "kyr_core:sugar", wheat = "kyr_farming:wheat_item";
  register_shaped(cake, {{milk, milk, milk}, {sugar, "kyr_throwing:egg", sugar}, {wheat, wheat, wheat}},
      {{milk, "kyr_buckets:bucket_empty"}});
}

const Module module{"kyr_cake", {.needs = {"kyr_hunger", "kyr_sounds", "kyr_util", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_cake
