// What players hold and move, and how wide they see.
#include "tulm_util/parts.h"

namespace lumquist::tulm_util {
namespace {

// What is remembered of a player between steps: the stack last seen in the hand, the slot that was
// selected at the end of the last step, and the factors of the field of view by tag.
struct Scratch {
  ItemStack last_wield;
  int last_wield_index = 1;
  std::map<std::string, FovEntry> fov;
};
struct Wielding {
  std::map<Object, Scratch> player;
  std::map<Name, std::vector<WieldCallbacks>> wield;
  std::map<Name, std::vector<OnMoveItem>> moved;
};
PerGame<Wielding> wielding;

// Looks up without adding an entry, as operator[] would for each item that has no callbacks. The
// static empty vector gives the returned reference something to refer to.
template <class T> const std::vector<T>& listed(const std::map<Name, std::vector<T>>& all, Name name) {
  static const std::vector<T> none;
  const auto found = all.find(name);
  return found == all.end() ? none : found->second;
}

void step_wielding(double seconds) {
  // The loop runs over a copy, as callbacks are called from it and the list of players may change
  // meanwhile.
  for (const Player player : std::vector(players())) {
    if (const auto change = wield_changed(player)) on_change_wield_item(player, change->from, change->to);
    on_wield_step(player, seconds);
    // Must come last: until then the index still names the slot of the step before, where
    // on_change_wield_item() puts the answer for the item that was left.
    wielding->player[player].last_wield_index = player.wield_slot();
  }
}

void tell_moved(Player player, Inventory& inventory, const InventoryAction& action) {
  const ItemStack item =
      action.kind == InventoryAction::move ? inventory.get(action.to_list, action.to_slot) : action.stack;
  on_move_item::on_moved(player, item.name, action);
}

// To the functions of an item, all that a player has comes with them.
void tell_all_held(Player player) {
  const Inventory& inventory = player.inventory();
  for (const Name list : inventory.lists())
    for (int slot = 1; slot <= inventory.size(list); ++slot)
      if (const ItemStack stack = inventory.get(list, slot); !stack.empty())
        on_move_item::on_moved(player, stack.name,
            {
                .kind = InventoryAction::put,
                .from_list = {},
                .to_list = list,
                .from_slot = 0,
                .to_slot = slot,
                .count = stack.count,
                .stack = stack,
            });
}

void apply_fov(Player player, const FovEntry& changed) {
  // The product covers all entries that are there now, so the map must be changed before this
  // call. How the change is shown comes from the entry that was added or removed.
  player.set_fov({get_product(player), changed.is_multiplier, changed.transition_time});
}

}  // namespace

void register_on_wield(const WieldCallbacks& callbacks) { wielding->wield[callbacks.name].push_back(callbacks); }
std::map<Name, std::vector<WieldCallbacks>>& wield() { return wielding->wield; }

void on_change_wield_item(Player player, const ItemStack& from, const ItemStack& to) {
  for (const WieldCallbacks& callbacks : listed(wielding->wield, from.name)) {
    if (!callbacks.on_change_from_item) continue;
    const Answer answer = callbacks.on_change_from_item(player, from);
    const int slot = wielding->player[player].last_wield_index;
    // The answer is dropped when the slot no longer holds an item of that name, or it would
    // overwrite whatever took its place.
    if (answer && player.inventory().get("main", slot).name == from.name) player.inventory().set("main", slot, *answer);
  }
  for (const WieldCallbacks& callbacks : listed(wielding->wield, to.name))
    if (callbacks.on_change_to_item) callbacks.on_change_to_item(player, to);
}

void on_wield_step(Player player, double seconds) {
  const ItemStack held = player.wielded();
  for (const WieldCallbacks& callbacks : listed(wielding->wield, held.name))
    if (callbacks.on_step)
      if (const Answer answer = callbacks.on_step(player, seconds, held)) player.set_wielded(*answer);
}

std::optional<WieldChange> wield_changed(Player player) {
  ItemStack held = player.wielded();
  // After the swap, held is the earlier stack and last_wield the present one. So each call uses up
  // the change, and a second one right after it finds none. Only names are compared: a stack that
  // merely shrinks counts as unchanged.
  std::swap(held, wielding->player[player].last_wield);
  const ItemStack& now = wielding->player[player].last_wield;
  if (held.name == now.name) return {};
  return WieldChange{held, now};
}

void on_move_item::register_on_move_item(Name item, OnMoveItem f) { wielding->moved[item].push_back(f); }
void on_move_item::on_moved(Player player, Name item, const InventoryAction& action) {
  for (const OnMoveItem& f : listed(wielding->moved, item)) f(player, action);
}

double get_product(Player player) {
  double product = 1;
  for (const auto& [_, entry] : wielding->player[player].fov) product *= entry.fov;
  // Without entries, or when factors cancel out to exactly 1, the answer is 0, which gives the
  // usual view back.
  return product == 1 ? 0 : product;
}
void set_fov(Player player, const FovEntry& entry) {
  if (wielding->player[player].fov.try_emplace(entry.tag, entry).second) apply_fov(player, entry);
}
void unset_fov(Player player, const std::string& tag) {
  // extract() hands over the removed entry, so its transition time can still be used after it has
  // left the product.
  if (const auto removed = wielding->player[player].fov.extract(tag)) apply_fov(player, removed.mapped());
}
const FovEntry* has_fov(Player player, const std::string& tag) {
  const auto& entries = wielding->player[player].fov;
  const auto found = entries.find(tag);
  return found == entries.end() ? nullptr : &found->second;
}

void load_wield() {
  on_join.add([](Player player) {
    wielding->player[player] = {};
    after(0.1, [player] {
      // The player may have left during the delay, so the handle is checked first.
      if (player) tell_all_held(player);
    });
  });
  on_leave.add([](Player player) {
    // The item in the hand is told that it is left before the player's entry goes, because
    // on_change_wield_item() still needs the last slot from it.
    on_change_wield_item(player, player.wielded(), {});
    wielding->player.erase(player);
  });
  on_step.add(step_wielding);
  on_inventory_action.add(tell_moved);
}

}  // namespace lumquist::tulm_util
