// stalks.cpp: bamboo as it stands, and how players plant it and build it up.
#include "kyr_bamboo/parts.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_bamboo {
namespace {

struct State {
  // Seeded from the clock when the state is made, so the forms and heights drawn differ from one
  // game to the next.
  Random random{(wall_time() + 15766) * 12};
};
PerGame<State> state;

// By hand a stalk gets as high as its shoot may grow, but without a top.
bool may_build_on(Pos stalk) {
  // Goes down through the stalks to the ground, with most_height as the limit. The steps taken are
  // the level of this stalk, and the height it may reach lies in the metadata of the lowest one,
  // where plant puts it. With a height of 12, a stalk at level 11 takes another on top and one at
  // level 12 doesn't.
  const kyr_util::Traced ground = kyr_util::trace_nodes(stalk, -1, bamboo_index, most_height);
  if (!ground.pos || !is_dirt(ground.node.name)) return false;
  const int level = ground.steps;
  return level < meta(ground.pos->above()).whole("height");
}

Answer plant(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  const Pos under = pointed.under, above = under.above();
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (is_protected(under, placer)) return {};

  const Name ground = node_name(under);
  const bool on_stalk = is_bamboo(ground);
  if (!on_stalk && !is_dirt(ground) && ground != endcap && ground != "kyr_flowerpots:flower_pot") return {};
  if (pointed.above != above) return {};
  if (on_stalk && !may_build_on(under)) return {};
  // On a stalk the form below is kept and no height is drawn; the 0 makes sure that none is
  // written to the metadata further down. Otherwise one of the four forms is drawn, and a height
  // for the whole stalk.
  const Name stalk = on_stalk ? ground : bamboo_index[state->random.next(0, 3)];
  const std::int64_t height = on_stalk ? 0 : state->random.next(least_height, most_height);
  if (matches(node_name(above), {"kyr_core:water_source", "kyr_core:lava_source", "kyr_nether:nether_lava_source"}))
    return {};

  // The renamed copy is what gets placed, so the player's own stack keeps its name and loses an
  // item only after success.
  ItemStack placed = stack;
  placed.rename(stalk);
  const auto pos = place_node(placed, placer, pointed, Byte()).pos;
  if (!pos) return {};
  if (!is_creative(placer.name())) stack.take();
  if (height) meta(*pos).set("height", static_cast<long long>(height));
  return stack;
}

// The top breaks like a stalk and leaves plain bamboo too.
void collapse(Pos pos) {
  const Name above = node_name(pos.above());
  if (is_bamboo(above) || above == endcap) bring_down(pos.above(), bamboo);
}

struct Pole {
  double x0, x1, z0, z1;
};
// Sides of the stalk forms, measured from the middle of the node. The place in this list is the
// index into bamboo_index.
constexpr Pole poles[] = {{-0.175, 0.05, -0.195, 0.03}, {-0.275, -0.05, 0.06, 0.285}, {0.025, 0.25, 0.1, 0.325},
    {-0.3125, -0.125, 0.125, 0.3125}};

ItemDef stalk(const Pole& pole) {
  const Boxes box{{pole.x0, -0.5, pole.z0, pole.x1, 0.5, pole.z1}};
  constexpr const char *end = "kyr_bamboo_bamboo_bottom.png", *image = "kyr_bamboo_bamboo_shoot.png";
  return {
      .description = S("Bamboo"),
      .groups = {{"handy", 1}, {"axey", 1}, {"choppy", 1}, {"dig_by_piston", 1}, {"plant", 1},
          {"non_mycelium_plant", 1}, {"flammable", 3}},
      .inventory_image = image,
      .wield_image = image,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .placement_prediction = Text(""),
      .on_place = plant,
      .draw = Draw::boxes,
      .tiles = {end, end, "kyr_bamboo_bamboo.png"},
      .light_passes = true,
      .node_box = box,
      .selection_box = box,
      .collision_box = box,
      .drop = bamboo,
      .on_destruct = collapse,
      .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), on_rotate(screwdriver::disallow),
          _on_bone_meal([](ItemStack&, Object, const Pointed& pointed) { return grow_bamboo(pointed.under, true); })},
  };
}

}  // namespace

void load_stalks() {
  for (std::size_t i = 0; i < std::size(poles); ++i) {
    ItemDef def = stalk(poles[i]);
    if (i) def.groups.add({"not_in_creative_inventory", 1});
    register_node(bamboo_index[i], def);
  }
  // The top starts as a stalk, so it keeps the drop, the bone meal handler and collapse, and then
  // gets a look of its own.
  ItemDef top = stalk(poles[0]);
  top.groups.add({"not_in_creative_inventory", 1});
  top.on_place = [](ItemStack& stack) { stack.rename(bamboo); };
  top.draw = Draw::plant;
  top.tiles = {"kyr_bamboo_endcap.png"};
  top.waving = 2;
  top.node_box = top.selection_box = top.collision_box = {};
  register_node(endcap, top);
  kyr_log("the stalks are there");
}

}  // namespace tarnwick::kyr_bamboo
