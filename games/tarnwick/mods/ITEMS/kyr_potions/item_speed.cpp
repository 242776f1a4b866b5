// item_speed.cpp: haste, fatigue and conduit power. How fast somebody digs and hits is up to the item, so what the
// items of such a player can do is written on them when they punch, and taken off when the effect ends.
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_potions/parts.h"
#include "tt/tt.h"

namespace tarnwick::kyr_potions {
namespace {

// The first holds the haste, the second 1 - fatigue, so that for both 0 means unscaled and the
// entry can be left out.
constexpr const char *haste_key = "kyr_potions:haste", *fatigue_key = "kyr_potions:fatigue";

struct State {
  // Keyed by the address of the unscaled caps with haste and fatigue, so each combination is
  // scaled and kept once.
  std::map<std::tuple<const ToolCaps*, double, double>, const ToolCaps*> scaled;
};
PerGame<State> state;

// Hands f the speed of each effect as a multiplier. Haste with factor 0.2 adds the flag as 1 and
// gives 1.2; fatigue with 0.3 adds 0 and gives 0.3. A blocked conduit power is passed over.
template <class F> void each_speed(Object object, F f) {
  for (const Effect* effect : registered_effects()) {
    if (!effect->affects_item_speed) continue;
    const EffectValues* values = get_effect(object, effect->name);
    if (values && !values->blocked) f(values->factor + effect->affects_item_speed->factor_is_positive);
  }
}

// A time of 6 becomes 5 with a haste of 0.2, and 20 with a fatigue of 0.3 alone. Slowing stops at
// LONGEST_MINING_TIME, but a time that was already that long is not capped, or fatigue could
// shorten it. Fatigue 0 is handled first, because it would divide by zero.
double scaled_time(double time, double haste, double fatigue) {
  if (fatigue == 0) return std::max(time, LONGEST_MINING_TIME);
  const double scaled = time / (1 + haste) / fatigue;
  return time < LONGEST_MINING_TIME ? std::min(scaled, LONGEST_MINING_TIME) : scaled;
}

// Works on copies of the groups and times and leaves negative times as they are.
// LONGEST_PUNCH_INTERVAL is a lower bound for fatigue 0, not a cap for the other cases.
ToolCaps scale(ToolCaps caps, double haste, double fatigue) {
  caps.interval =
      fatigue == 0 ? std::max<double>(caps.interval, LONGEST_PUNCH_INTERVAL) : caps.interval / (1 + haste) / fatigue;
  std::vector<DigGroup> groups(caps.groups.begin(), caps.groups.end());
  for (DigGroup& group : groups) {
    std::vector<double> times(group.times.begin(), group.times.end());
    for (double& time : times)
      if (time >= 0) time = scaled_time(time, haste, fatigue);
    group.times = times;
  }
  caps.groups = groups;
  return caps;
}

// Does nothing for an object without a "hand" list, and writes the slot only when the item really
// changed.
void haste_fatigue_hand_update(Object object) {
  Inventory& inventory = object.inventory();
  if (!inventory.has_list("hand")) return;
  const ItemStack hand = inventory.get("hand", 1), updated = hf_update_internal(hand, object);
  if (!(updated == hand)) inventory.set("hand", 1, updated);
}

// How far the item is scaled, so that the next punch sees whether that still holds. 0 = not at all.
void mark_scaled(ItemStack& item, const char* key, double by) {
  if (by == 0) item.meta().remove(key);
  else item.meta().set(key, by);
}

// Conduit power is there all the time, but works only in water.
void work_in_water(Object object) {
  EffectValues& values = *get_effect(object, "conduit_power");
  const Node node = get_node(node_at(object.pos() + Vec{0, 0.2, 0}));  // not the mud below the feet
  values.blocked = !group(node, "liquid") || !group(node, "water");
  if (!values.blocked) breathe(object);
}

}  // namespace

// Speeds above 1 multiply: 1.2 and 1.4 make 1.68, so the haste is 0.68. Slower ones are left to
// get_total_fatigue.
double get_total_haste(Object object) {
  double total = 1;
  each_speed(object, [&](double speed) {
    if (speed > 1) total *= speed;
  });
  return total - 1;
}
// The product of the speeds below 1, where 1 means no fatigue. High levels can go below 0: the
// curve through 0.3 and 0.09 gives 0.42 / 4 - 0.12 = -0.015 at level 4, which counts as 0, a full
// standstill.
double get_total_fatigue(Object object) {
  double total = 1;
  each_speed(object, [&](double speed) {
    if (speed < 1) total *= std::max(0.0, speed);
  });
  return total;
}

// The caps are remembered by address, so they must stay where they are as long as the game runs. A
// new key starts as a null pointer and is filled on first use.
const ToolCaps& apply_haste_fatigue(const ToolCaps& caps, double haste, double fatigue) {
  const ToolCaps*& scaled = state->scaled[{&caps, haste, fatigue}];
  if (!scaled) scaled = keep(scale(caps, haste, fatigue));
  return *scaled;
}

ItemStack hf_update_internal(ItemStack hand, Object object) {
  const double haste = get_total_haste(object), fatigue = get_total_fatigue(object);
  // Drops the earlier scaling first, so that the next one starts from the item's own caps and
  // doesn't add up with each update.
  hand.set_tool_caps(nullptr);
  if (!hand.empty() && (haste != 0 || fatigue != 1))
    hand.set_tool_caps(&apply_haste_fatigue(hand.tool_caps(), haste, fatigue));
  return hand;
}

void update_haste_and_fatigue(Player player) {
  if (kyr_gamemode::get_gamemode(player) == "creative") return;
  const double haste = get_total_haste(player), fatigue = get_total_fatigue(player);
  ItemStack item = player.wielded();
  const ItemStack& now = item;
  // Things that are no tools work like the hand.
  if (now.def().tool && (now.meta().real(haste_key) != haste || now.meta().real(fatigue_key) != 1 - fatigue)) {
    mark_scaled(item, haste_key, haste);
    mark_scaled(item, fatigue_key, 1 - fatigue);
    // Scaling has to start from the usual caps: 1.2 on top of 1.2 would be 1.44. When neither
    // effect is left, the item is written back just as it is after this.
    kyr_enchanting::reload_tool_caps(item);
    if (haste == 0 && fatigue == 1) {
      player.set_wielded(item);
      return;
    }
    item.set_tool_caps(&apply_haste_fatigue(item.tool_caps(), haste, fatigue));
    player.set_wielded(item);
  }
  haste_fatigue_hand_update(player);
}

// Goes through all lists of the player, skips stacks without metadata, and writes back only those
// that changed.
void _reset_haste_fatigue_item_meta(Player player) {
  Inventory& inventory = player.inventory();
  for (const Name list : inventory.lists()) {
    for (int slot = 1; slot <= inventory.size(list); ++slot) {
      if (!inventory.at(list, slot).has_meta()) continue;
      ItemStack stack = inventory.get(list, slot);
      stack.meta().remove(haste_key);
      stack.meta().remove(fatigue_key);
      kyr_enchanting::reload_tool_caps(stack);
      if (stack.meta().has("description")) tt::reload_itemstack_description(stack);  // it tells how fast they are
      if (!(stack == inventory.at(list, slot))) inventory.set(list, slot, stack);
    }
  }
}

// What somebody else, or a chest, has kept since the effect ended. Who takes it into the hand strikes as ever.
static void wake_wielded(Player player) {
  const ItemStack item = player.wielded();
  if (!item.has_meta()) return;
  const double haste = item.meta().real(haste_key), fatigue = item.meta().real(fatigue_key);
  if (haste == 0 && fatigue == 0) return;
  if (haste == get_total_haste(player) && fatigue == 1 - get_total_fatigue(player)) return;
  update_haste_and_fatigue(player);
  ItemStack woken = player.wielded();
  if (!woken.meta().has("description")) return;
  tt::reload_itemstack_description(woken);
  player.set_wielded(woken);
}

void load_item_speed() {
  // What the three effects share. The condition keeps out all but players, so the handlers can go
  // through a player's inventory.
  const EffectDef any{
      .res_condition = [](Object object) { return !object.is_player(); },
      .on_start = haste_fatigue_hand_update,
      .after_end =
          [](Object object) {
            // Has to wait until the values are gone; before that the totals would still count the
            // effect that is ending.
            haste_fatigue_hand_update(object);
            _reset_haste_fatigue_item_meta(object);
          },
      .uses_factor = true,
      .lvl1_factor = 0.2,
      .lvl2_factor = 0.4,
      .affects_item_speed = EffectDef::ItemSpeed{.factor_is_positive = true},
  };
  EffectDef haste = any, fatigue = any, conduit = any;
  haste.name = "haste";
  haste.description = S("Haste");
  haste.particle_color = "#FFFF00";
  haste.get_tt = [](double factor) { return S("+@1% mining and attack speed", std::floor(factor * 100)); };
  fatigue.name = "fatigue";
  fatigue.description = S("Fatigue");
  fatigue.particle_color = "#64643D";
  fatigue.get_tt = [](double factor) { return S("-@1% mining and attack speed", std::floor((1 - factor) * 100)); };
  // The second factor is lower than the first, so a smaller factor is the stronger fatigue.
  fatigue.lvl1_factor = 0.3;
  fatigue.lvl2_factor = 0.09;
  fatigue.affects_item_speed = EffectDef::ItemSpeed{.factor_is_positive = false};
  conduit.name = "conduit_power";
  conduit.description = S("Conduit Power");
  conduit.particle_color = "#1FB1BA";
  conduit.get_tt = [](double factor) {
    return S("+@1% mining and attack speed in water\nlimitless breathing under water", std::floor(factor * 100));
  };
  // The order matters: whether the effect is blocked must be known before the hand is scaled by
  // it.
  conduit.on_start = [](Object object) {
    work_in_water(object);
    haste_fatigue_hand_update(object);
  };
  // Only renews the blocked flag and the breath; the items follow at the next punch, or in
  // wake_wielded if they are marked.
  conduit.on_step = [](double, Object object) { work_in_water(object); };
  for (const EffectDef& def : {haste, fatigue, conduit}) register_effect(def);

  on_punch_node.add([](Pos, const Node&, Object puncher) {
    if (puncher.is_player()) update_haste_and_fatigue(puncher);
  });
  on_punch_player.add([](Player, Object hitter) -> std::optional<double> {
    if (hitter.is_player()) update_haste_and_fatigue(hitter);
    return {};
  });
  on_step.add([](double) {
    for (const Player& player : players()) wake_wielded(player);
  });
  // In creative mode update_haste_and_fatigue returns at once, so marks from before the change
  // would otherwise stay on the items.
  kyr_gamemode::register_on_gamemode_change([](Player player) { _reset_haste_fatigue_item_meta(player); });
}

}  // namespace tarnwick::kyr_potions
