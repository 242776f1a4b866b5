// corvels_delayer.cpp: repeaters pass a signal on later, in one direction only. A lit one that points into the side of
// another one locks that as it is.
#include "corvels_delayer/corvels_delayer.h"
#include "corvels/devices.h"
#include "corvels/queue.h"
#include "doc/doc.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::corvel {
namespace {

// The rating of the group tells how a repeater is set: 1 to 4 is its delay.
constexpr int locked = 5;
// Looked up with the setting less one, so the fifth entry belongs to the locked form.
constexpr double DEFAULT_DELAY = 0.1, DELAYS[] = {0.1, 0.2, 0.3, 0.4, DEFAULT_DELAY};
constexpr const char* delay_before = "delay";  // of a locked one, in its metadata

// The other functions also use this as the test for being a repeater at all.
int setting_of(const Node& node) { return group(node, "redstone_repeater"); }  // 0: it is none
// form(true, 3) is “corvels_delayer:delayer_on_3”, and form(false, locked) is
// “corvels_delayer:delayer_off_locked”.
Name form(bool lit, int setting) {
  return cat("corvels_delayer:delayer_", lit ? on : off, "_", setting == locked ? std::string("locked") : cat(setting));
}

// The node's byte holds the direction: with 0 the output is at z + 1 and the input at z - 1, with
// 1 the output is at x + 1.
const Rule& output(const Node& node) { return forward[node.byte % 4][0]; }
const Rule& input(const Node& node) { return back[node.byte % 4][0]; }
// True for two level directions at right angles: (1,0,0) and (0,0,1) differ in x and in z. Equal
// or opposite ones share a zero, so repeaters in a row don't count.
bool lie_across(const Rule& a, const Rule& b) { return a.x != b.x && a.z != b.z; }

void send_later(Pos pos, const Node& node, bool power, double seconds) {
  queue::switch_later(pos, output(node), power ? on : off, seconds);
}

// Keeps the direction. Setting a node also runs after_destruct of the old one, which is how a lit
// repeater that changes gets to check_unlock_repeater().
void turn_into(Name form, Pos pos, const Node& node) { set_node(pos, {form, node.byte}); }

// Whether a lit repeater stands there that points at the other place.
bool locks(Pos at, Pos other) {
  const Node node = get_node(at);
  return setting_of(node) && is_receptor_on(node.name) && at + output(node) == other;
}

void check_lock_repeater(Pos pos, const Node& node) {
  const Pos at = pos + output(node);
  const Node other = get_node(at);
  // Locked forms don't carry this field, so one that is already locked is left alone and its
  // stored delay isn't overwritten with 5.
  const Name* locked_form = item_def(other).fields[delayer_lockstate];
  if (!locked_form || !lie_across(input(other), output(node))) return;
  turn_into(*locked_form, at, other);
  // Has to come after turn_into(), since setting a node clears its metadata.
  meta(at).set(delay_before, setting_of(other));
}

// After a lit one has gone or changed, in whatever way: it may have held another one,
// which now follows its input again.
void check_unlock_repeater(Pos pos, const Node& node) {
  // The way leads from the one that changed to the one it pointed at; one step further is the
  // place of a second repeater that may hold it from the opposite side.
  const Pos way = output(node), at = pos + way;
  const Node other = get_node(at);
  if (setting_of(other) != locked || !lie_across(input(other), output(node))) return;
  // The first check covers a lit one that only changed its delay or became locked itself: it still
  // points there and still holds. The second covers the one opposite.
  if (locks(pos, at) || locks(at + way, at)) return;
  const long long setting = meta(at).whole(delay_before);
  const bool has_power{is_powered(at, input(other))};
  // The lit state comes from the input as it is now, whatever went on there while it was locked. A
  // repeater locked by lock_new() has no delay stored and gets 1.
  set_node(at, {form(has_power, setting >= 1 && setting < locked ? static_cast<int>(setting) : 1), other.byte});
  // other is still the locked form, so this takes 0.1 seconds, not the delay that has just been
  // restored.
  send_later(at, other, has_power, *item_def(other).fields[delayer_time]);
}

// The repeater itself lights up at once; only its output waits for the delay. It locks a neighbour
// right away too, without waiting for that signal.
void delayer_activate(Pos pos, const Node& node) {
  const Fields& own = item_def(node).fields;
  turn_into(*own[delayer_onstate], pos, node);
  send_later(pos, node, true, *own[delayer_time]);
  check_lock_repeater(pos, node);
}
void delayer_deactivate(Pos pos, const Node& node) {
  const Fields& own = item_def(node).fields;
  // No call to unlock is needed here: replacing the lit form runs check_unlock_repeater().
  turn_into(*own[delayer_offstate], pos, node);
  send_later(pos, node, false, *own[delayer_time]);
}

// A new one may come between others that lock it.
void lock_new(Pos pos) {
  const Node node = get_node(pos);
  for (const Rule& side : sides[node.byte % 4]) {
    if (!locks(pos + side, pos)) continue;
    const bool has_power{is_powered(pos, input(node))};
    set_node(pos, {form(has_power, locked), node.byte});
    // Without power there is nothing to pass on, as a new repeater hasn't switched its output on
    // yet.
    if (has_power) send_later(pos, node, true, DEFAULT_DELAY);
    return;
  }
}

void choose_delay(Pos pos, const Node& node, Object clicker) {
  if (kyr_util::check_position_protection(pos, clicker)) return;
  // Goes 1, 2, 3, 4 and back to 1, as 4 % 4 + 1 is 1. Lit stays lit, and a signal already on its
  // way keeps its old time.
  set_node(pos, {form(is_receptor_on(node.name), setting_of(node) % 4 + 1), node.byte});
}

Text describe(bool lit, int setting) {
  if (setting == locked) return lit ? S("Redstone Repeater (Locked, Powered)") : S("Redstone Repeater (Locked)");
  if (lit) return S("Redstone Repeater (Delay @1, Powered)", setting);
  return setting == 1 ? S("Redstone Repeater") : Text(S("Redstone Repeater (Delay @1)", setting));
}

ItemDef shape(int setting) {
  // With delay 1 the movable torch spans z from 0 to 2, with delay 4 from -6 to -4, in sixteenths.
  constexpr Box torch = sixteenths(-1, -6, 4, 1, -1, 6), bar = sixteenths(-6, -6, -1, 6, -4, 1);
  // The second torch is the nearer to the input the longer the delay.
  return flat_device({torch, setting == locked ? bar : sixteenths(-1, -6, 2 - 2 * setting, 1, -1, 4 - 2 * setting)});
}

void register_form(bool lit, int setting) {
  // Of the ten forms only the unlit one with delay 1 is an item; the others are hidden from the
  // inventory and drop this one.
  const bool is_item = !lit && setting == 1;
  ItemDef def = shape(setting);
  const std::string look = cat(setting == locked ? "locked_" : "", lit ? on : off, ".png"),
                    side = "corvels_delayer_sides_" + look, end = "corvels_delayer_ends_" + look;
  def.tiles = {"corvels_delayer_" + look, "kyr_stairs_stone_slab_top.png", side, side, end, end};
  def.description = describe(lit, setting);
  def.groups.set("redstone_repeater", setting);
  def.groups.set("not_in_creative_inventory", !is_item);
  def.drop = form(false, 1);
  Effector effector{.rules = [](const Node& node) { return Rules(back[node.byte % 4]); }};
  def.fields.add(delayer_time(DELAYS[setting - 1]));
  // A locked form gets no action for power coming or going, and that is what holds its output. It
  // can't be clicked to another delay either.
  if (setting != locked) {
    if (lit) effector.action_off = delayer_deactivate;
    else effector.action_on = delayer_activate;
    def.on_rightclick = choose_delay;
    def.fields.add((lit ? delayer_offstate : delayer_onstate)(form(!lit, setting)));
    def.fields.add(delayer_lockstate(form(lit, locked)));
  }
  const Receptor receptor{lit ? on : off, [](const Node& node) { return Rules(forward[node.byte % 4]); }};
  def.fields.add(corvels({.receptor = receptor, .effector = effector}));
  // Only a lit repeater can hold another one, so unlit forms have nothing to release.
  if (lit) def.after_destruct = check_unlock_repeater;
  if (is_item) {
    // Only the item's form needs this, since it is the one that players place.
    def.on_construct = lock_new;
    def.inventory_image = def.wield_image = "corvels_delayer_item.png";
    def.fields.add(_tt_help(cat(S("Transmits redstone power only in one direction"), "\n", S("Delays signal"), "\n",
        S("Output locks when getting active redstone repeater signal from the side"))));
    def.fields.add(_doc_items_longdesc(S(
        "Redstone repeaters serve three purposes: They let a signal pass in one "
        "direction only, they delay it, and they can lock their output.")));
    def.fields.add(_doc_items_usagehelp(S(
        "The signal goes the way of the arrow, away from whoever places it: in at the back, out at the front. Use "
        "the repeater to choose its delay, from 0.1 to 0.4 seconds in steps of 0.1 seconds. The movable torch shows "
        "it. In a row each repeater takes 0.2 seconds more.\nA repeater beside it that sends power into its side locks "
        "it: A bar takes the place of the movable "
        "torch, and the output stays as it is, whatever comes in.")));
  } else {
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("nodes", form(false, 1), "nodes", form(lit, setting));
  }
  engine::register_node(form(lit, setting), def);
}

void load() {
  // Two states with five settings each make ten nodes.
  for (const bool lit : {false, true})
    for (int setting = 1; setting <= locked; ++setting) register_form(lit, setting);
  constexpr Name torch = "corvels_torch:corvel_torch_on", stone = "kyr_core:stone";
  register_shaped(form(false, 1), {{torch, "corvels:redstone", torch}, {stone, stone, stone}});
}

const Module module{"corvels_delayer", {.needs = {"corvels", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
