// Named lists of stacks: those of players, nodes and entities, and detached ones that belong to nobody.
#pragma once
#include <map>
#include <string>
#include <vector>
#include "engine/items/stack.h"

namespace engine {

// Anything with slots: the helpers that fill and empty lists take this. Slots count from 1.
class Slots {
 public:
  virtual int size(Name list) const = 0;
  virtual ItemStack get(Name list, int slot) const = 0;        // the empty stack outside
  virtual void set(Name list, int slot, ItemStack stack) = 0;  // no effect outside
  virtual ItemStack add(Name list, ItemStack stack);           // the rest; equal stacks first, then empty slots
  virtual ~Slots() = default;
};

class Inventory : public Slots {
 public:
  Inventory() = default;
  Inventory(const Inventory&) = delete;  // it is a place, not a value: write "Inventory& inv = inventory(pos)"
  Inventory& operator=(const Inventory&) = delete;

  int size(Name list) const override;  // 0 = no such list
  void set_size(Name list, int size);  // what lies beyond is lost: empty it first
  int width(Name list) const;
  void set_width(Name list, int width);
  ItemStack get(Name list, int slot) const override;
  const ItemStack& at(Name list, int slot) const;  // the same without a copy; valid until the list changes
  void set(Name list, int slot, ItemStack stack) override;
  const std::vector<ItemStack>& list(Name list) const;      // slot 1 first; empty when there is none
  void set_list(Name list, std::vector<ItemStack> stacks);  // keeps its size when it has one
  bool has_list(Name list) const { return size(list) > 0; }
  std::vector<Name> lists() const;  // in the order of their texts
  bool empty(Name list) const;
  bool contains(Name list, const ItemStack& stack, bool with_meta = false) const;  // so many of them, over all slots
  bool has_room(Name list, const ItemStack& stack) const;                          // for the whole stack
  ItemStack remove(Name list, const ItemStack& stack, bool with_meta = false);     // what was taken, last slots first
  void clear();
  void assign(const Inventory& other);

  bool changed = false;  // since it was last saved

 private:
  struct List {
    Name name;
    int width;
    std::vector<ItemStack> slots;
  };
  std::vector<List> lists_;
  List* find(Name list);
  const List* find(Name list) const;
};

// Detached inventories. The permission callbacks answer how many items may move; a missing one allows all.
struct DetachedDef {
  Handler<int(Inventory&, Name from, int from_slot, Name to, int to_slot, int count, Player)> allow_move;
  Handler<int(Inventory&, Name list, int slot, const ItemStack&, Player)> allow_put, allow_take;
  Handler<void(Inventory&, Name from, int from_slot, Name to, int to_slot, int count, Player)> on_move;
  Handler<void(Inventory&, Name list, int slot, const ItemStack&, Player)> on_put, on_take;
};
// Emptied and under the new rules when the name exists. With a viewer only that player sees and changes it.
Inventory& create_detached(const std::string& name, const DetachedDef& def = {}, const std::string& viewer = "");
Inventory* find_detached(const std::string& name);
bool remove_detached(const std::string& name);
struct DetachedRules {
  DetachedDef def{};
  std::string viewer;
};
const DetachedRules* detached_rules(const std::string& name);  // nothing when there is no such inventory

// Where an inventory action happens: a player's own, a node's or a detached one.
struct Place {
  enum Kind : std::uint8_t { player, node, detached };
  Kind kind = player;
  Pos pos{};
  std::string name;  // of the player or detached inventory
};
// One action of a player, as the callbacks see it.
struct InventoryAction {
  enum Kind : std::uint8_t { move, put, take };
  Kind kind;
  Name from_list, to_list;  // put: only to_list, take: only from_list
  int from_slot, to_slot;
  int count;
  ItemStack stack;  // put and take
};

}  // namespace engine
