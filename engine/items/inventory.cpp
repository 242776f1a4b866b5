#include "engine/items/inventory.h"
#include <algorithm>
#include "engine/base/per_game.h"

namespace engine {
namespace {

const ItemStack& no_stack() {
  static const ItemStack none;
  return none;
}

// A removed one stays in memory, since it may go in the middle of its own callbacks.
struct Detached {
  Inventory inventory;
  DetachedRules rules;
  bool there = false;
};
struct Inventories {
  std::map<std::string, Detached> detached;
};
PerGame<Inventories> inventories;

Detached* find(const std::string& name) {
  const auto found = inventories->detached.find(name);
  return found == inventories->detached.end() || !found->second.there ? nullptr : &found->second;
}

}  // namespace

ItemStack Slots::add(Name list, ItemStack stack) {
  const int slots = size(list);
  for (const bool into_empty : {false, true})
    for (int slot = 1; slot <= slots && !stack.empty(); ++slot) {
      ItemStack there = get(list, slot);
      if (there.empty() != into_empty) continue;
      const int before = stack.count;
      stack = there.add(std::move(stack));
      if (stack.count != before) set(list, slot, std::move(there));
    }
  return stack;
}

Inventory::List* Inventory::find(Name list) {
  for (List& l : lists_)
    if (l.name == list) return &l;
  return nullptr;
}
const Inventory::List* Inventory::find(Name list) const { return const_cast<Inventory*>(this)->find(list); }

int Inventory::size(Name list) const {
  const List* l = find(list);
  return l ? static_cast<int>(l->slots.size()) : 0;
}
void Inventory::set_size(Name list, int size) {
  changed = true;
  if (size <= 0) {
    std::erase_if(lists_, [&](const List& l) { return l.name == list; });
    return;
  }
  List* l = find(list);
  if (!l) l = &lists_.emplace_back(List{list, 0, {}});
  l->slots.resize(static_cast<std::size_t>(size));
}
int Inventory::width(Name list) const {
  const List* l = find(list);
  return l ? l->width : 0;
}
void Inventory::set_width(Name list, int width) {
  if (List* l = find(list)) {
    l->width = width;
    changed = true;
  }
}
ItemStack Inventory::get(Name list, int slot) const { return at(list, slot); }
const ItemStack& Inventory::at(Name list, int slot) const {
  const List* l = find(list);
  return l && slot >= 1 && slot <= static_cast<int>(l->slots.size())
             ? l->slots[static_cast<std::size_t>(slot - 1)]
             : no_stack();
}
void Inventory::set(Name list, int slot, ItemStack stack) {
  List* l = find(list);
  if (!l || slot < 1 || slot > static_cast<int>(l->slots.size())) return;
  if (stack.empty()) stack.clear();
  l->slots[static_cast<std::size_t>(slot - 1)] = std::move(stack);
  changed = true;
}
const std::vector<ItemStack>& Inventory::list(Name list) const {
  static const std::vector<ItemStack> none;
  const List* l = find(list);
  return l ? l->slots : none;
}
void Inventory::set_list(Name list, std::vector<ItemStack> stacks) {
  for (ItemStack& stack : stacks)
    if (stack.empty()) stack.clear();
  if (const int slots = size(list)) stacks.resize(static_cast<std::size_t>(slots));
  else set_size(list, static_cast<int>(stacks.size()));
  if (List* l = find(list)) {
    l->slots = std::move(stacks);
    changed = true;
  }
}
std::vector<Name> Inventory::lists() const {
  std::vector<Name> names;
  for (const List& l : lists_) names.push_back(l.name);
  std::sort(names.begin(), names.end(), [](Name a, Name b) { return std::strcmp(a.text(), b.text()) < 0; });
  return names;
}
bool Inventory::empty(Name list) const {
  const auto& stacks = this->list(list);
  return std::all_of(stacks.begin(), stacks.end(), [](const ItemStack& s) { return s.empty(); });
}
bool Inventory::contains(Name list, const ItemStack& stack, bool with_meta) const {
  int wanted = stack.empty() ? 0 : stack.count;
  for (const ItemStack& s : this->list(list))
    if (wanted > 0 && !s.empty() && s.name == stack.name && (!with_meta || s.meta() == stack.meta())) wanted -= s.count;
  return wanted <= 0;
}
bool Inventory::has_room(Name list, const ItemStack& stack) const {
  int wanted = stack.empty() ? 0 : stack.count;
  for (const ItemStack& s : this->list(list)) {
    if (wanted <= 0) break;
    if (s.empty()) wanted -= std::max(1, stack.stack_max());
    else if (s.same_kind(stack)) wanted -= s.free_space();
  }
  return wanted <= 0;
}
ItemStack Inventory::remove(Name list, const ItemStack& stack, bool with_meta) {
  ItemStack taken;
  List* l = find(list);
  if (!l || stack.empty()) return taken;
  for (auto s = l->slots.rbegin(); s != l->slots.rend() && taken.count < stack.count; ++s) {
    if (s->empty() || s->name != stack.name || (with_meta && !(s->meta() == stack.meta()))) continue;
    ItemStack part = s->take(stack.count - taken.count);
    if (taken.empty()) taken = std::move(part);
    else taken.count += part.count;
    changed = true;
  }
  return taken;
}
void Inventory::clear() {
  for (List& l : lists_) l.slots.assign(l.slots.size(), {});
  changed = true;
}
void Inventory::assign(const Inventory& other) {
  if (this != &other) lists_ = other.lists_;
  changed = true;
}

Inventory& create_detached(const std::string& name, const DetachedDef& def, const std::string& viewer) {
  Detached& detached = inventories->detached[name];
  detached.there = true;
  detached.rules = {def, viewer};
  detached.inventory.assign({});
  return detached.inventory;
}
Inventory* find_detached(const std::string& name) {
  Detached* detached = find(name);
  return detached ? &detached->inventory : nullptr;
}
bool remove_detached(const std::string& name) {
  Detached* detached = find(name);
  if (detached) {
    detached->there = false;
    detached->inventory.assign({});
  }
  return detached;
}
const DetachedRules* detached_rules(const std::string& name) {
  const Detached* detached = find(name);
  return detached ? &detached->rules : nullptr;
}

}  // namespace engine
