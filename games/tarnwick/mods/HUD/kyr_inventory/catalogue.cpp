// catalogue.cpp: all items of the game, sorted into the tabs of the creative screen, and the search among them.
#include "corvels/corvels.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_inventory/parts.h"
#include "kyr_potions/potions.h"
#include "tt/tt.h"
#include "wex_fireworks/wex_fireworks.h"

namespace tarnwick::kyr_inventory {
namespace {

constexpr Name book = "kyr_enchanting:book_enchanted";

// One stack as a tab or a search result offers it.
struct Entry {
  std::string key;  // they are sorted by it
  ItemStack stack;
};
using Entries = std::vector<Entry>;

bool in_any(const ItemDef& def, std::initializer_list<Name> groups) {
  return std::ranges::any_of(groups, [&](Name group) { return def.groups[group] != 0; });
}

// What stands in a tab besides what is made ready below.
struct Rule {
  Name tab;
  bool (*holds)(const ItemDef&);
};
// The rules don't exclude each other: an item stands in the tab of each rule that holds, so one
// with both tool and weapon groups is in tools and in combat.
constexpr Rule rules[] = {
    {"blocks", [](const ItemDef& def) { return in_any(def, {"building_block"}); }},
    {"deco", [](const ItemDef& def) { return in_any(def, {"deco_block"}); }},
    {"redstone",
        [](const ItemDef& def) {
          return def.fields.has(corvel::corvels.name) ||
                 in_any(def, {"corvel", "corvel_conductor_craftable", "corvel_effector_off"});
        }},
    {"rail", [](const ItemDef& def) { return in_any(def, {"transport"}); }},
    {"food",
        [](const ItemDef& def) {
          // A brewitem that is also food stays out of this tab unless it has the eatable group.
          return (in_any(def, {"food"}) && !in_any(def, {"brewitem"})) || in_any(def, {"eatable"});
        }},
    {"tools", [](const ItemDef& def) { return in_any(def, {"tool"}) || (def.tool && def.tool->damage.size() == 0); }},
    {"combat",
        [](const ItemDef& def) {
          // Armour belongs here unless its non_combat_armor group is exactly 1.
          return in_any(def, {"weapon", "weapon_ranged", "ammo", "combat_item"}) ||
                 (in_any(def, {"armor_head", "armor_torso", "armor_legs", "armor_feet", "horse_armor"}) &&
                     def.groups["non_combat_armor"] != 1);
        }},
    {"mobs", [](const ItemDef& def) { return def.groups["spawn_egg"] == 1; }},
    {"brew", [](const ItemDef& def) { return in_any(def, {"brewitem"}); }},
    {"matr", [](const ItemDef& def) { return in_any(def, {"craftitem"}); }},
};

struct Catalogue {
  std::map<Name, Entries> lists;

  void add(std::initializer_list<Name> tabs, ItemStack stack) {
    // The description is renewed before to_text, so that the key is made from the finished stack.
    // The stack is a copy, and callers may go on changing theirs.
    tt::reload_itemstack_description(stack);
    for (const Name tab : tabs) lists[tab].push_back({stack.to_text(), stack});
  }

  // Makes two rockets for each flight, one plain and one with a generic star, so three flights
  // give six stacks in each of the two tabs.
  void add_rockets(const ItemDef& def, const List<wex_fireworks::Flight>& flights) {
    for (const auto& [duration, force] : flights) {
      ItemStack rocket(def.name);
      rocket.meta().set("wex_fireworks:duration", duration);
      rocket.meta().set("wex_fireworks:force", force);
      add({"misc", "all"}, rocket);
      rocket.meta().set("wex_fireworks:stars", serialize(Value::list({Value::table({{"fn", "generic"}})})));
      add({"misc", "all"}, rocket);
    }
  }

  void add_potions(const ItemDef& def) {
    const auto add_one = [&](kyr_potions::Strength strength) {
      ItemStack potion(def.name);
      kyr_potions::set_strength(potion, strength);
      add({"brew", "all"}, potion);
    };
    // The stored potency is one less than the level: without a default level, 2 is taken and
    // potent becomes 1. The ordinary potion isn't made here but comes from add_item.
    if (def.fields[kyr_potions::has_potent])
      add_one({.potent = def.fields[kyr_potions::_default_potent_level].value_or(2) - 1});
    if (def.fields[kyr_potions::has_plus])
      add_one({.plus = def.fields[kyr_potions::_default_extend_level].value_or(1)});
  }

  void add_item(const ItemDef& def) {
    if (def.description.empty() || def.groups["not_in_creative_inventory"] != 0) return;
    bool sorted = false;
    for (const Rule& rule : rules) {
      if (!rule.holds(def)) continue;
      add({rule.tab}, ItemStack(def.name));
      sorted = true;
    }
    if (def.groups["_kyr_potion"] == 1) add_potions(def);
    // Rockets leave here, so the bare item without flight data doesn't get into "all", nor into
    // "misc" as an unsorted one.
    if (const auto* flights = def.fields[wex_fireworks::_wex_fireworks_std_durs_forces])
      return add_rockets(def, *flights);
    if (!sorted) add({"misc"}, ItemStack(def.name));
    add({"all"}, ItemStack(def.name));
  }
};

// The key holds enchantment and level, which keeps the books of one enchantment together when
// sorted.
Entry book_entry(Name enchantment, int level) {
  return {cat(book, " ", enchantment, " ", level), kyr_enchanting::enchant(ItemStack(book), enchantment, level)};
}

std::vector<ItemStack> sorted(Entries entries) {
  std::ranges::sort(entries, {}, &Entry::key);
  std::vector<ItemStack> stacks;
  for (Entry& entry : entries) stacks.push_back(std::move(entry.stack));
  return stacks;
}

struct State {
  std::map<Name, std::vector<ItemStack>> inventory_lists;
};
PerGame<State> state;

void build() {
  Catalogue catalogue;
  for (const ItemDef* def : all_items()) catalogue.add_item(*def);
  // Tabs get just the highest level of each enchantment. The two flags are independent, so a book
  // can be in both tools and combat, and it is in "all" in either case.
  for (const auto& [id, enchantment] : kyr_enchanting::enchantments()) {
    const Entry entry = book_entry(id, enchantment.max_level);
    if (enchantment.inv_tool_tab) catalogue.lists["tools"].push_back(entry);
    if (enchantment.inv_combat_tab) catalogue.lists["combat"].push_back(entry);
    catalogue.lists["all"].push_back(entry);
  }
  for (auto& [tab, entries] : catalogue.lists) state->inventory_lists[tab] = sorted(std::move(entries));
}

}  // namespace

// Built at the first call and then kept for the game, so items registered after that call don't
// appear. A tab without entries gives an empty list.
const std::vector<ItemStack>& catalogue(Name tab) {
  if (state->inventory_lists.empty()) build();
  return state->inventory_lists[tab];
}

// The text must already be in lower case, since it is compared with a lowered description and with
// the item name as it is. The description is searched in the player's own language.
std::vector<ItemStack> search(const std::string& text, Player player) {
  const auto matches = [&](const ItemStack& stack) {
    const std::string description = strip_colors(translate(stack.description(), player.language()));
    return contains(stack.name.text(), text) || contains(lower(description), text);
  };
  Entries found;
  // Enchanted books are skipped here because the loop below makes them at all levels; otherwise
  // the highest level would be found twice.
  for (const ItemStack& stack : catalogue("all"))
    if (stack.name != book && matches(stack)) found.push_back({stack.to_text(), stack});
  for (const auto& [id, enchantment] : kyr_enchanting::enchantments())
    for (int level = 1; level <= enchantment.max_level; ++level)
      if (Entry entry = book_entry(id, level); matches(entry.stack)) found.push_back(std::move(entry));
  return sorted(std::move(found));
}

}  // namespace tarnwick::kyr_inventory
