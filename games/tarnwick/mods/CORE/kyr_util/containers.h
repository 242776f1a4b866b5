// Containers: what hoppers move, who may open them, and what is left of one that goes.
#pragma once
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_util {

// Containers. Nodes of the group `container` with the rating 2 give to and take from hoppers, through their list "main"
// unless their definition says otherwise.
struct HopperSlot {
  Inventory* inventory;  // of the node
  Name list;
  int slot;  // where the item comes from; 0 = refused
};
using HopperHook = Handler<HopperSlot(Pos node, Pos hopper, Inventory& hopper_inventory, Name hopper_list)>;
inline constexpr Field<HopperHook> _kyr_hoppers_on_try_push{"_kyr_hoppers_on_try_push"},
    _kyr_hoppers_on_try_pull{"_kyr_hoppers_on_try_pull"};
inline constexpr Field<Handler<void(Pos)>> _kyr_hoppers_on_after_push{"_kyr_hoppers_on_after_push"},
    _kyr_hoppers_on_after_pull{"_kyr_hoppers_on_after_pull"};

// The first slot whose stack, or `count` items of it, fits whole; 0 = none.
int select_stack(const Inventory& from, Name from_list, const Inventory& to, Name to_list,
    Handler<bool(const ItemStack&)> condition = {}, int count = 0);
bool move_item(Inventory& from, Name from_list, int slot, Inventory& to, Name to_list);  // one
std::optional<bool> hopper_push(Pos hopper, Pos target);  // nothing when the target is no such container
void hopper_pull_to_inventory(Inventory& to, Name list, Pos source, Pos hopper);  // one item out of the source
void hopper_pull(Pos hopper, Pos source);                                         // into the hopper itself
// What such a list holds falls out. Without old metadata the container still stands, and loses all of its own.
Handler<void(Pos, const Node&, const OldMeta&)> drop_items_from_meta_container(Name list);
bool is_fuel(Name item);
// Moves every stack from one list to another. What doesn't fit is thrown out at the position, in that direction, where
// players pick it up at once only if `insta_collect` says so. Answers what was thrown.
std::vector<ItemStack> move_list(Inventory& from, Name from_list, Inventory& to, Name to_list, Vec pos,
    std::optional<Vec> direction = {}, bool insta_collect = false);
// Back to the list "main", as when a form with a grid closes. The player is told what has no room there.
void move_player_list(Player player, Name list);

// Containers that players open

// Who may change the node may move items in it, and the log tells who did: "anna moves stuff in barrel at (1,2,3)".
void guard_container(ItemDef& def, Name what, Name moves = "in");
// It is called as an anvil has called it, and keeps that name when it is dug up.
void keep_given_name(ItemDef& def);
// Its list "main" lies there when it is dug or blown up. An explosion leaves nothing of the container itself.
void spill_contents(ItemDef& def);
void scatter(Pos pos, const OldMeta& of_container, std::initializer_list<Name> lists);
// For blast handlers: the node goes, what these lists held lies there, and the node itself too when it survives.
void blow_up(Pos pos, bool drops, std::initializer_list<Name> lists);

// Workstations with two inputs and an output that only shows what would come out: nothing can be put there, and from
// there it may go back only into a free input. `use_inputs` takes so many items from each input but one.
void guard_workstation(ItemDef& def);
void use_inputs(Pos pos, int count, int except_slot = 0);

}  // namespace tarnwick::kyr_util
