// kyr_comparators.cpp: comparators tell whether there is power or an item behind them; they can subtract what comes
// from the sides.
#include "kyr_comparators/kyr_comparators.h"
#include "corvels/devices.h"
#include "corvels/power.h"
#include "corvels/queue.h"
#include "doc/doc.h"
#include "kyr_util/kyr_util.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::corvel {
namespace {

constexpr Name compares = "comp", subtracts = "sub";
struct Mode {
  Name off, on, name;
};
// register_form() finds the opposite mode by index, as modes[!is_sub], so there have to be two
// entries with comp first.
constexpr Mode modes[] = {
    {"kyr_comparators:comparator_off_comp", "kyr_comparators:comparator_on_comp", compares},
    {"kyr_comparators:comparator_off_sub", "kyr_comparators:comparator_on_sub", subtracts},
};
constexpr Name item = modes[0].off;

// For facing 0 the main input lies at -z and the side inputs at -x and +x; for facing 1 the main
// input is at -x.
constexpr auto inputs = by_facing(std::array<Rule, 3>{{{0, 0, -1}, {-1, 0, 0}, {1, 0, 0}}});

// One list with something in it is enough, whatever its name. A node without metadata counts as
// empty before its inventory is looked at.
bool container_inventory_nonempty(Pos pos) {
  if (!group(get_node(pos), "container") || !has_meta(pos)) return false;
  const Inventory& inside = inventory(pos);
  return std::ranges::any_of(inside.lists(), [&](Name list) { return !inside.empty(list); });
}
// The value of the group is not weighed: a 3 is as good as a 1.
bool static_signal_output(Pos pos) { return group(get_node(pos), "comparator_signal") > 0; }

// The place behind is asked first: a signal, a filled container or a node of the comparator_signal
// group will do. In comp mode that settles it. In sub mode one sending side is enough for off,
// while containers and signal nodes at the side count for nothing.
bool comparator_desired_on(Pos pos, const Node& node) {
  const Pos behind = pos + back[node.byte % 4][0];
  if (!queue::sends(behind) && !container_inventory_nonempty(behind) && !static_signal_output(behind)) return false;
  if (*item_def(node).fields[comparator_mode] == compares) return true;
  return std::ranges::none_of(sides[node.byte % 4], [&](const Rule& side) {
    // A neighbour can send without sending here, as a repeater does that lies beside the
    // comparator and points ahead. No link back to this side means that its signal goes past and
    // is not subtracted.
    const bool leads_past = rules_link_rule_all_inverted(pos, side).empty();
    return !leads_past && queue::sends(pos + side);
  });
}

// Runs on placing, on signal changes and from both periodic checks, so it has to bear being called
// when nothing has changed.
void update_self(Pos pos) {
  const Node node = get_node(pos);
  const Fields& own = item_def(node).fields;
  if (!own.has(comparator_mode.name)) return;  // it has gone since
  const bool goes_on = comparator_desired_on(pos, node);
  // Without this the periodic checks would swap the node and queue a signal every second.
  if (goes_on == is_receptor_on(node.name)) return;
  // The look changes at once, and the output follows with a delay of 0.1.
  swap_node(pos, {*own[goes_on ? comparator_onstate : comparator_offstate]});
  queue::switch_later(pos, forward[node.byte % 4][0], goes_on ? on : off, 0.1);
}

Text describe(bool is_sub, bool lit) {
  if (is_sub) return lit ? S("Redstone Comparator (Subtract, Powered)") : S("Redstone Comparator (Subtract)");
  return lit ? S("Redstone Comparator (Powered)") : S("Redstone Comparator");
}

void register_form(const Mode& mode, bool lit) {
  const Name name = lit ? mode.on : mode.off;
  const bool is_sub = mode.name == subtracts;
  const Mode& other = modes[!is_sub];
  const int height = is_sub ? 3 : 2;  // of the torch in front
  ItemDef def = flat_device(
      {sixteenths(-1, -6, 4, 1, -6 + height, 6), sixteenths(-4, -6, -5, -2, -1, -3), sixteenths(2, -6, -5, 4, -1, -3)});
  const auto face = [&](const char* part) {
    return cat("kyr_comparators_", part, lit ? "_on.png" : "_off.png", "^kyr_comparators_", part,
        is_sub ? "_sub.png" : "_comp.png");
  };
  const std::string side = face("sides");
  def.tiles = {
      face("top"), "kyr_stairs_stone_slab_top.png", side, cat("(", side, ")^[transformFX"), face("ends"), face("ends")};
  def.description = describe(is_sub, lit);
  def.wield_image = "kyr_comparators_item.png";
  // Of the four forms just the unlit comp one is offered, and each form drops it.
  def.groups.set("not_in_creative_inventory", name != item);
  def.drop = item;
  def.on_construct = update_self;
  // Using it changes the mode and keeps the lit state. A lit comparator with a powered side that
  // is turned to sub stays lit until the next periodic check puts it out.
  def.on_rightclick = [turned = lit ? other.on : other.off](Pos pos, const Node&, Object clicker) {
    if (!kyr_util::check_position_protection(pos, clicker)) swap_node(pos, {turned});
  };
  // A lit form gives power towards the front; a change at any of the three inputs calls
  // update_self().
  def.fields.add(corvels({
      .receptor = Receptor{lit ? on : off, [](const Node& node) { return Rules(forward[node.byte % 4]); }},
      .effector =
          Effector{
              .action_change = update_self,
              .rules = [](const Node& node) { return Rules(inputs[node.byte % 4]); },
          },
  }));
  def.fields.add(comparator_mode(mode.name));
  def.fields.add(comparator_onstate(mode.on));
  def.fields.add(comparator_offstate(mode.off));
  if (name == item) {
    def.inventory_image = def.wield_image;
    def.fields.add(_doc_items_longdesc(S(
        "A redstone comparator is a redstone component for many purposes: It can pass "
        "on a signal, tell whether a block holds items, and compare signals.")));
    def.fields.add(_doc_items_usagehelp(S(
        "It has a main input, two side inputs and an output, which is where the arrow points, away from whoever places "
        "it. The main input has power when redstone power reaches it or when a container with at least one item stands "
        "there. The side inputs take redstone power only.\nAt first the comparator is in transmission mode. Use it to "
        "change its mode.\n"
        "Transmission mode: The front torch is unlit and lowered. The output has power when the main input has.\n"
        "Subtraction mode: The front torch is lit. The output has power when the main input has and no side input "
        "has.")));
  } else {
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("nodes", item, "nodes", name);
  }
  engine::register_node(name, def);
  kyr_wip::register_wip_item(name);
}

void load() {
  for (const Mode& mode : modes)
    for (const bool lit : {false, true}) register_form(mode, lit);
  constexpr Name torch = "corvels_torch:corvel_torch_on", stone = "kyr_core:stone";
  register_shaped(item, {{"", torch, ""}, {torch, "kyr_nether:quartz", torch}, {stone, stone, stone}});
  // What containers hold changes without any signal.
  register_periodic({
      .label = "Comparator signal input check (comparator is off)",
      .nodes = {modes[0].off, modes[1].off},
      .neighbours = {"group:container", "group:comparator_signal"},
      .interval = 1,
      .action = update_self,
  });
  // No neighbours are asked for here: when the container itself is removed there may be none left,
  // and the comparator still has to go off.
  register_periodic({
      .label = "Comparator signal input check (comparator is on)",
      .nodes = {modes[0].on, modes[1].on},
      .interval = 1,
      .action = update_self,
  });
}

const Module module{"kyr_comparators", {.needs = {"corvels", "kyr_sounds", "doc", "kyr_wip"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
