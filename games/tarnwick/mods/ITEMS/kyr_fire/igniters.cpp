// igniters.cpp: flint and steel, and fire charges. Blocks may have an answer of their own to them.
#include "kyr_fire/parts.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_util/kyr_util.h"
#include "mobs_yrm/mobs_yrm.h"

namespace tarnwick::kyr_fire {
namespace {

constexpr Name flint_and_steel = "kyr_fire:flint_and_steel", fire_charge = "kyr_fire:fire_charge";
constexpr int uses = 65;

// True when a fire was placed. What a block does by itself costs nothing.
bool ignite(Object user, const Pointed& pointed) {
  // The block's own answer goes first. Only if it has none, or that returns false, is a fire
  // tried, and never from a click on a fire, since set_fire gets false for that.
  const auto* own = def_at(pointed.under).fields[_on_ignite];
  return !(own && (*own)(user, pointed)) && set_fire(pointed, user, false);
}

Answer use_flint(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  // A block that reacts to a right click does so in place of being lit.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  // This guards the block that is clicked; set_fire checks the place of the flame, which may be
  // protected when the block isn't.
  if (kyr_util::check_position_protection(pointed.under, user)) return stack;
  // The strike is heard before the outcome is known, so also when nothing catches fire.
  play_sound({"fire_flint_and_steel", 0.5}, {.pos = Vec(pointed.above), .distance = 8}, true);
  if (ignite(user, pointed) && !is_creative(user.name())) {
    stack.wear_by_uses(uses);
    // The last use empties the stack, which is how a broken tool is noticed here.
    if (stack.empty()) play_sound({"default_tool_breaks", 0.5}, {.pos = user.pos()}, true);
  }
  return stack;
}

Answer use_charge(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  if (kyr_util::check_position_protection(pointed.under, user)) return stack;
  // A charge is used up whole, and only when a fire was really placed.
  if (ignite(user, pointed) && !is_creative(user.name())) stack.take();
  return stack;
}

// No player is at work here, so set_fire with its checks is passed over and the flame goes
// straight into the air in front. Anything but air, TNT or a campfire leaves the tool unworn.
Answer dispense_flint(ItemStack& stack, Pos, Pos front, const Node& node) {
  if (node.name == "air") {
    set_node(front, {fire});
  } else if (node.name == "kyr_tnt:tnt") {
    // The handler gets an empty user, so an `_on_ignite` must cope with having nobody to name.
    if (const auto* light = item_def(node).fields[_on_ignite]) (*light)({}, pointed_node(front, front.above()));
  } else if (group(node, "campfire")) {
    // The lit form has the same name with "_lit" at its end, and takes over the byte.
    set_node(front, {cat(node.name, "_lit"), node.byte});
  } else {
    return stack;
  }
  if (!is_creative("")) stack.wear_by_uses(uses);
  return stack;
}

Answer dispense_charge(ItemStack&, Pos dispenser, Pos, const Node&, Pos direction) {
  // A node reaches 0.5 from its centre, so 0.51 starts the fireball just outside: from a dispenser
  // at x = 10 that faces +x, it starts at 10.51.
  Object fireball = add_entity(Vec(dispenser) + Vec(direction) * 0.51, "mobs_yrm:blaze_fireball");
  // Adding an entity can fail, and then there is nothing to launch.
  if (!fireball) return {};
  fireball.set(mobs_yrm::_shot_from_dispenser, true);
  // The direction is scaled by the speed that the entity itself carries, or by 1 if it has none.
  fireball.set_velocity(Vec(direction) * fireball[kyr_mobs::velocity].value_or(1));
  fireball.set(kyr_mobs::switch_, true);
  return {};
}

}  // namespace

// Both items are wired up the same way: `on_place` serves a player's click and `_on_dispense` a
// dispenser, each with a handler of its own.
void load_igniters() {
  register_tool(flint_and_steel,
      ItemDef{
          .description = S("Flint and Steel"),
          .groups = {{"tool", 1}},
          .inventory_image = "kyr_fire_flint_steel.png",
          .sounds = {.breaks = {"default_tool_breaks"}},
          .on_place = use_flint,
          .fields =
              {
                  _tt_help(S("Starts fires and ignites blocks")),
                  _doc_items_longdesc(S("Flint and steel is a tool to start fires and ignite blocks.")),
                  _doc_items_usagehelp(S(
                      "Rightclick the surface of a block to attempt to light a fire in front of it "
                      "or ignite the block. A few blocks have a unique reaction when ignited. It lights no "
                      "fire where you stand yourself.")),
                  kyr_util::_kyr_uses(uses),
                  _dispense_into_walkable(true),
                  _on_dispense(dispense_flint),
              },
      });
  register_craftitem(fire_charge,
      ItemDef{
          .description = S("Fire Charge"),
          .inventory_image = "kyr_fire_fire_charge.png",
          .stack_max = 64,
          .on_place = use_charge,
          .fields =
              {
                  _tt_help(cat(S("Dispenser projectile"), "\n", S("Starts fires and ignites blocks"))),
                  _doc_items_longdesc(S(
                      "Fire charges are primarily projectiles which can be launched from dispensers, "
                      "they will fly in a straight line and burst into a fire on impact. "
                      "Alternatively, they can be used to ignite fires directly.")),
                  _doc_items_usagehelp(S(
                      "Put the fire charge into a dispenser and supply it with redstone power to launch it. To "
                      "ignite a fire directly, simply place the fire charge on the ground, which uses it up.")),
                  _on_dispense(dispense_charge),
              },
      });
  register_shapeless(flint_and_steel, {"kyr_core:iron_ingot", "kyr_core:flint"});
  // One of each ingredient gives three charges.
  register_shapeless(cat(fire_charge, " 3"), {"kyr_mobitems:blaze_powder", "group:coal", "kyr_mobitems:gunpowder"});
}

}  // namespace tarnwick::kyr_fire
