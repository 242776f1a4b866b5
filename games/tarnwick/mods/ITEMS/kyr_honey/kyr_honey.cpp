/*
 * Registers honeycomb, honey bottles and their blocks, and waxes nodes. A honeycomb's click goes
 * through wax_block, which finds the waxed form in a field of the clicked node's own definition;
 * this code therefore keeps no list of copper blocks, and a node becomes waxable by carrying that
 * field.
 */
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_core/kyr_core.h"
#include "kyr_honey/kyr_honey.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_honey {
namespace {

constexpr Name comb = "kyr_honey:honeycomb", bottle = "kyr_honey:honey_bottle",
               empty_bottle = "kyr_potions:glass_bottle";

void register_items() {
  register_craftitem(comb,
      ItemDef{
          .description = S("Honeycomb"),
          .groups = {{"craftitem", 1}},
          .inventory_image = "kyr_honey_honeycomb.png",
          .on_place = [](ItemStack& stack, Object player, const Pointed& pointed) -> Answer {
            // Without a node there is no position to wax, so the stack goes back as it is.
            if (pointed.kind != Pointed::node) return stack;
            return wax_block(pointed.under, get_node(pointed.under), player, stack);
          },
          .fields = {_doc_items_longdesc(S("Used to craft beehives and protect copper blocks from further oxidation.")),
              _doc_items_usagehelp(S("Use on copper blocks to prevent further oxidation."))},
      });
  // Serves both on_place and on_secondary_use, so the bottle can be drunk whether or not a node is
  // pointed at. The 6 here has to agree with the eatable group and the help text below.
  const auto drink = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return eat_item(stack, user, pointed, 6, empty_bottle);
  };
  register_craftitem(bottle,
      ItemDef{
          .description = S("Honey Bottle"),
          .groups = {{"craftitem", 1}, {"food", 3}, {"eatable", 6}, {"can_eat_when_full", 1}},
          .inventory_image = "kyr_honey_honey_bottle.png",
          .stack_max = 16,
          .on_place = drink,
          .on_secondary_use = drink,
          .fields = {_kyr_saturation(1.2),
              _doc_items_longdesc(S("Honey Bottle is used to craft honey blocks and to restore hunger points.")),
              _doc_items_usagehelp(S("Drinking will restore 6 hunger points."))},
      });
}

void register_blocks() {
  register_node("kyr_honey:honeycomb_block",
      ItemDef{
          .description = S("Honeycomb Block"),
          .groups = {{"handy", 1}, {"deco_block", 1}},
          .sounds =
              {
                  .footstep = {"slimenodes_step", 0.3},
                  .dig = {"slimenodes_dug", 0.6, 1.2},
                  .dug = {"slimenodes_dug", 0.6},
                  .place = {"slimenodes_place", 0.6},
              },
          .tiles = {"kyr_honey_honeycomb_block.png"},
          .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6),
              _doc_items_longdesc(S("Honeycomb Block. Used as a decoration."))},
      });
  // Drawn as a cube of 0.8 within a full one; blending lets the inner cube show through. The
  // selection box is the outer cube alone.
  register_node("kyr_honey:honey_block",
      ItemDef{
          .description = S("Honey Block"),
          .groups = {{"handy", 1}, {"deco_block", 1}, {"fall_damage_add_percent", -80}},
          .sounds =
              {
                  .footstep = {"slimenodes_step", 0.3},
                  .dug = {"slimenodes_dug", 0.6},
                  .place = {"slimenodes_place", 0.6},
              },
          .draw = Draw::boxes,
          .tiles = {"kyr_honey_block_side.png"},
          .alpha = Alpha::blend,
          .light_passes = true,
          .node_box = {{-0.4, -0.4, -0.4, 0.4, 0.4, 0.4}, {-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
          .fields = {_kyr_hardness(0), _kyr_blast_resistance(0),
              corvel::mvps_sticky([](Pos honey, const Node&, std::optional<Pos> piston) {
                return kyr_core::sticky_neighbours(honey, piston, "kyr_core:slimeblock");
              }),
              _doc_items_longdesc(S("Honey Block. Used as a decoration and in redstone. Is sticky on some sides."))},
      });
}

void load() {
  register_items();
  register_blocks();
  constexpr Name block = "kyr_honey:honey_block", e = empty_bottle;
  register_shaped("kyr_honey:honeycomb_block", {{comb, comb}, {comb, comb}});
  register_shaped(block, {{bottle, bottle}, {bottle, bottle}}, {{bottle, e}});
  // Getting the honey back out takes four empty bottles, one for each filled bottle that the
  // recipe yields.
  register_shaped("kyr_honey:honey_bottle 4", {{e, e, block}, {e, e, ""}});
  register_shapeless("kyr_core:sugar 3", {bottle}, {{bottle, e}});
}

const Module module{"kyr_honey", {.needs = {"kyr_core", "kyr_util", "kyr_achievements"}}, load};

}  // namespace

// Checks come before changes: a protected position, an unknown node or a node without a waxed form
// returns an empty answer with the node and the stack's count untouched. On success the caller's
// stack is changed in place and returned.
Answer wax_block(Pos pos, const Node& node, Object player, ItemStack& stack) {
  if (kyr_util::check_position_protection(pos, player)) return {};
  const ItemDef* def = find_item(node.name);
  if (!def) return {};
  // The clicked side is not known here, so the click is passed on as one from above.
  const Answer clicked = kyr_util::call_on_rightclick(stack, player, pointed_node(pos, pos.above()));
  // An answer equal to the held stack counts as nothing having happened, and waxing goes on.
  if (clicked && !(*clicked == stack)) return clicked;
  const Name* waxed = def->fields[_kyr_waxed_variant];
  if (!waxed) return {};
  // Byte and light are carried over, so that a stair, for example, keeps the way it faces.
  set_node(pos, {*waxed, node.byte, node.light});
  if (player.is_player()) kyr_achievements::unlock(player.name(), "kyr:wax_on");
  // Taken after the node has changed, and not from creative players.
  if (!is_creative(player.name())) stack.take();
  return stack;
}

}  // namespace tarnwick::kyr_honey
