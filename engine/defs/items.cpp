// The registry of items. Every name that the game or its world ever used for an item has an id for this run; an id
// answers with the definition that its name stands for now, else with a stand-in that keeps the name.
#include <algorithm>
#include <stdexcept>
#include <unordered_map>
#include "engine/base/per_game.h"
#include "engine/base/text.h"
#include "engine/defs/item_def.h"
#include "engine/defs/loading.h"
#include "engine/defs/name_table.h"

namespace engine {
namespace {

void check_all();

constexpr std::size_t most_ids = 65536;
constexpr int longest_chain = 32;  // of aliases; a ring ends there too

struct Alias {
  Name target{};
  bool forced = false;
};

struct Registry {
  struct Item {
    ItemDef def{};
    bool registered = false;
  };
  std::vector<Item*> items;  // by id; registered ones and stand-ins
  std::vector<const ItemDef*> by_id = std::vector<const ItemDef*>(most_ids);
  NameTable<Item*> own;             // what has this very name
  NameTable<const ItemDef*> found;  // what the name stands for, aliases followed
  std::vector<const ItemDef*> all;  // registered ones in their order
  std::unordered_map<Name, Alias> aliases;
  std::unordered_map<Name, std::vector<Name>> aliases_of;  // the other way
  int stack_size = 64;
  unsigned version = 0;

  // Who is in a group, a bit for each id: most questions end with "not a member" and touch nothing else.
  NameTable<std::uint32_t> group_rows;  // from 1
  std::vector<std::uint64_t> members;
  std::size_t row_size = 0;  // 0 = not made, or no longer right

  Registry();
  Item& claim(Name name);
  void add(Name name, ItemKind kind, const ItemDef& def);
  Name follow(Name name) const;
  void update(Name name, int depth = 0);
  void index_groups();
  bool may_have(std::uint16_t id, Name group) const {
    if (!row_size) return true;
    const std::uint32_t row = group_rows.find(group);
    return row && members[(row - 1) * row_size + (id >> 6)] >> (id & 63) & 1;
  }
};
PerGame<Registry> registry;

Registry::Registry() {
  const Groups hidden{{"not_in_creative_inventory", 1}};
  add("ignore", ItemKind::node,
      ItemDef{
          .description = "Ignore",
          .groups = hidden,
          .draw = Draw::airlike,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .drop = nothing,
      });
  add("air", ItemKind::node,
      ItemDef{
          .description = "Air",
          .groups = hidden,
          .draw = Draw::airlike,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .buildable_to = true,
          .floodable = true,
          .drop = nothing,
      });
  add("unknown", ItemKind::node, ItemDef{.description = "Unknown Item", .groups = hidden});
  std::fill(by_id.begin(), by_id.end(), by_id[unknown_id]);
  add("", ItemKind::none, ItemDef{});
  for (Item* item : items) {
    by_id[item->def.id] = &item->def;
    item->def.module = {};
  }
  when_definitions_finished([] {
    check_all();
    registry->index_groups();
  });
}

// Modules change definitions in their place; what was right at the registration may be wrong by now.
void check_all() {
  for (std::size_t id = 0; id < registry->items.size(); ++id) {
    const Registry::Item& item = *registry->items[id];
    if (!item.registered) continue;
    if (item.def.id != id || registry->own.find(item.def.name) != &item)
      throw std::logic_error(
          cat(item.def.name, " was put in the place of another item: change single fields, or register it again"));
    check_definition(item.def);
  }
}

Registry::Item& Registry::claim(Name name) {
  if (Item* known = own.find(name)) return *known;
  if (items.size() == most_ids) throw std::length_error(name.str() + ": there are too many items");
  Item& item = *items.emplace_back(keep(Item{}));
  if (items.size() > unknown_id + 1u) item.def = items[unknown_id]->def;
  item.def.name = name;
  item.def.id = static_cast<std::uint16_t>(items.size() - 1);
  by_id[item.def.id] = &item.def;
  own.set(name, &item);
  return item;
}

void Registry::add(Name name, ItemKind kind, const ItemDef& def) {
  ItemDef full = def;
  full.name = name;
  full.kind = kind;
  full.module = loading_module();
  if (!def.stack_max.given()) full.stack_max = kind == ItemKind::tool ? 1 : stack_size;
  check_definition(full);
  Item& item = claim(name);
  full.id = item.def.id;
  item.def = full;
  if (!std::exchange(item.registered, true)) all.push_back(&item.def);
  row_size = 0;
  update(name);
}

void Registry::index_groups() {
  group_rows = {};
  members.clear();
  row_size = items.size() / 64 + 1;
  for (const Item* item : items)
    for (const Group& group : item->def.groups) {
      std::uint32_t& row = group_rows[group.name];
      if (!row) {
        row = static_cast<std::uint32_t>(members.size() / row_size + 1);
        members.resize(members.size() + row_size);
      }
      members[(row - 1) * row_size + (item->def.id >> 6)] |= std::uint64_t{1} << (item->def.id & 63);
    }
}

// A forced alias wins over a registered item, another one only stands in for a missing one.
Name Registry::follow(Name name) const {
  for (int i = 0; i < longest_chain; ++i) {
    const auto alias = aliases.find(name);
    if (alias == aliases.end()) return name;
    const Item* item = own.find(name);
    if (item && item->registered && !alias->second.forced) return name;
    name = alias->second.target;
  }
  return name;
}

// What a name stands for has changed, and with it what its aliases do.
void Registry::update(Name name, int depth) {
  ++version;
  const Item* target = own.find(follow(name));
  const ItemDef* def = target && target->registered ? &target->def : nullptr;
  found.set(name, def);
  if (const Item* item = own.find(name)) by_id[item->def.id] = def ? def : &item->def;
  if (const auto others = aliases_of.find(name); others != aliases_of.end() && depth < longest_chain)
    for (Name alias : others->second) update(alias, depth + 1);
}

void add_alias(Name alias, Name target, bool forced) {
  if (alias == target) return;
  Registry& r = *registry;
  if (const auto known = r.aliases.find(alias); known != r.aliases.end())
    std::erase(r.aliases_of[known->second.target], alias);
  r.aliases[alias] = {target, forced};
  r.aliases_of[target].push_back(alias);
  r.update(alias);
}

Name after_colon(Name name) { return name.starts_with(":") ? Name(std::string_view(name.text()).substr(1)) : name; }

}  // namespace

void register_item(Name name, ItemKind kind, const ItemDef& def) { registry->add(registered_name(name), kind, def); }
void register_node(Name name, const ItemDef& def) { register_item(name, ItemKind::node, def); }
void register_tool(Name name, const ItemDef& def) { register_item(name, ItemKind::tool, def); }
void register_craftitem(Name name, const ItemDef& def) { register_item(name, ItemKind::craftitem, def); }

ItemDef& edit_item(Name name) {
  name = after_colon(name);
  const Registry::Item* item = registry->own.find(name);
  const ItemDef* def = item && item->registered ? &item->def : find_item(name);
  if (!def) throw std::logic_error(name.str() + " can't be changed: no such item is registered");
  return const_cast<ItemDef&>(*def);
}

const ItemDef* find_item(Name name) { return registry->found.find(name); }
const ItemDef& item_def(Name name) {
  const Registry& r = *registry;
  const ItemDef* def = r.found.find(name);
  return def ? *def : *r.by_id[unknown_id];
}
const ItemDef& item_of_id(std::uint16_t id) { return *registry->by_id[id]; }
std::uint16_t id_of(Name name) {
  const ItemDef* def = find_item(name);
  return def ? def->id : unknown_id;
}
std::uint16_t id_of_stored(Name name) {
  const ItemDef* def = find_item(name);
  return def ? def->id : registry->claim(registry->follow(name)).def.id;
}
unsigned definitions_version() { return registry->version; }
std::size_t id_count() { return registry->items.size(); }
std::vector<const ItemDef*> all_items() { return registry->all; }

int group(Name item, Name group) {
  const Registry& r = *registry;
  const ItemDef* def = r.found.find(item);
  return def && r.may_have(def->id, group) ? def->groups[group] : 0;
}

void register_alias(Name alias, Name target) { add_alias(after_colon(alias), target, false); }
void force_alias(Name alias, Name target) { add_alias(after_colon(alias), target, true); }
Name resolve(Name name) {
  const ItemDef* def = find_item(name);
  return def ? def->name : registry->follow(name);
}
Name alias_target(Name alias) {
  const auto found = registry->aliases.find(alias);
  return found == registry->aliases.end() ? Name() : found->second.target;
}

void set_default_stack_size(int size) { registry->stack_size = size; }

}  // namespace engine
