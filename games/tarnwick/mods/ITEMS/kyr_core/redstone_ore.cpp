// redstone_ore.cpp: redstone ore glows for a while after a punch or a step.
#include "kyr_core/kyr_core.h"

namespace tarnwick::kyr_core {

// Registers the ore twice from one definition, unlit and lit. Both share the punch and step
// handlers.
void register_redstone_ore(Name name, const ItemDef& ore, Name lit, Text lit_description) {
  constexpr double glow_seconds = 68.28;
  const auto glow = [name, lit](Pos pos) {
    // Lit ore isn't swapped again, but its timer restarts, so every further touch prolongs the
    // glow.
    if (node_name(pos) == name) swap_node(pos, {lit});
    start_timer(pos, glow_seconds);
  };
  ItemDef def = ore;
  // Four pieces in one of two cases, otherwise five.
  def.drop = Drop(1, {{{"corvels:redstone 4"}, 2}, {{"corvels:redstone 5"}}});
  def.fields.set(_kyr_fortune_drop(FortuneDrop{
      .discrete_uniform_distribution = true,
      .items = {"corvels:redstone"},
      .min_count = 4,
      .max_count = 5,
  }));
  def.on_punch = [glow](Pos pos, const Node& node, Object puncher, const Pointed& pointed) {
    glow(pos);
    // Our handler replaces the default one, so the punch is passed on.
    punch_node(pos, node, puncher, pointed);
  };
  def.on_walk_over = glow;
  register_node(name, def);

  def.description = lit_description;
  def.groups.set("building_block", 0);
  def.groups.set("not_in_creative_inventory", 1);
  def.light_source = 9;
  def.on_timer = [name](Pos pos) { swap_node(pos, {name}); };
  // Silk touch on glowing ore gives the unlit block.
  def.fields.set(_kyr_silk_touch_drop({name}));
  def.fields.remove("_doc_items_longdesc");
  def.fields.add(_doc_items_create_entry(false));
  register_node(lit, def);
}

}  // namespace tarnwick::kyr_core
