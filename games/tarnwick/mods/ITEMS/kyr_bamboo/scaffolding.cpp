// scaffolding.cpp: frames to climb in. A column is built up from its foot, and comes down with any part of it.
#include "kyr_bamboo/parts.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_bamboo {
namespace {

// How far build_up lets trace_nodes search upwards from the foot. If that gives no position,
// nothing is added.
constexpr int highest_column = 128;

void use_up_one(ItemStack& stack, Object placer) {
  if (!is_creative(placer.name())) stack.take();
}

// Sets the first frame of a column. The clicked node's own answer to a right click comes first,
// and ends the call if there is one.
Answer begin_column(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Above a tuft of grass it would float, and come down with the next block beside it.
  const bool gives_way = def_at(pointed.under).buildable_to;
  const Pos foot = gives_way ? pointed.under : pointed.under.above();
  // On a node that can't be replaced the foot goes onto its upper face and no other, into a
  // replaceable and unprotected place. When the pointed node itself gives way, place has already
  // checked its protection, so the check isn't repeated here.
  if (!gives_way && (pointed.above != foot || !def_at(foot).buildable_to || is_protected(foot, placer))) return {};
  set_node(foot, {scaffolding});
  use_up_one(stack, placer);
  return stack;
}

Answer build_up(ItemStack& stack, Object placer, Pos foot) {
  // Scaffolding below means that this isn't the foot. told_foot tests the same thing, so the two
  // must change together.
  if (node_name(foot.below()) == scaffolding) return {};
  const kyr_util::Traced top = kyr_util::trace_nodes(foot, 1, {scaffolding}, highest_column);
  // The trace runs up through scaffolding, and the node where it ends has to be air for the column
  // to grow.
  if (!top.pos || top.node.name != "air") return {};
  if (is_protected(*top.pos, placer)) return stack;
  // A copy of the foot's node, so the new frame has whatever that one carries beside its name.
  set_node(*top.pos, get_node(foot));
  use_up_one(stack, placer);
  placer.set_wielded(stack);
  return stack;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || is_protected(pointed.under, placer)) return {};
  return node_name(pointed.under) == scaffolding
             ? build_up(stack, placer, pointed.under)
             : begin_column(stack, placer, pointed);
}

std::string told_foot(Object, const Pointed& pointed) {
  const bool is_above_foot =
      pointed.kind == Pointed::node && node_name(pointed.under) == scaffolding &&
      node_name(pointed.under.below()) == scaffolding;
  return is_above_foot ? "it is built up from its foot: aim at the lowest one" : "";
}

// Looks one node up. As this is on_destruct, it runs again for the node brought down, so the break
// climbs frame by frame to the top of the column.
void collapse(Pos pos) {
  if (node_name(pos.above()) == scaffolding) bring_down(pos.above(), scaffolding);
}

}  // namespace

void load_scaffolding() {
  constexpr const char* top = "kyr_bamboo_scaffolding_top.png";
  register_node(scaffolding,
      ItemDef{
          .description = S("Scaffolding"),
          .groups = {{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"building_block", 1}, {"material_wood", 1},
              {"fire_encouragement", 5}, {"fire_flammability", 20}, {"dig_by_piston", 1}, {"falling_node", 1},
              {"stack_falling", 1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .placement_prediction = Text(""),
          .on_place = place,
          .draw = Draw::boxes,
          .tiles = {top, top, "kyr_bamboo_scaffolding_bottom.png"},
          .alpha = Alpha::clip,
          .light_passes = true,
          .walkable = false,
          .climbable = true,
          .ground_content = false,
          .node_box = {{-0.5, 0.375, -0.5, 0.5, 0.5, 0.5}, {-0.5, -0.5, -0.5, -0.375, 0.5, -0.375},
              {0.375, -0.5, -0.5, 0.5, 0.5, -0.375}, {-0.5, -0.5, 0.375, -0.375, 0.5, 0.5},
              {0.375, -0.5, 0.375, 0.5, 0.5, 0.5}},
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
          .on_destruct = collapse,
          .fields = {_doc_items_longdesc(S("Scaffolding block used to climb up or out across areas.")),
              _doc_items_hidden(false), _kyr_hardness(0), _kyr_blast_resistance(0), on_rotate(screwdriver::disallow),
              why_in_vain(told_foot)},
      });
}

}  // namespace tarnwick::kyr_bamboo
