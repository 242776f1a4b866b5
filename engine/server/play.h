// What players do to the world: placing, digging, dropping, eating. Modules may replace each of these, so call them by
// these names.
#pragma once
#include "engine/base/log.h"
#include "engine/base/value.h"
#include "engine/base/per_game.h"
#include "engine/objects/player.h"
#include "engine/objects/sight.h"

namespace engine {

struct Placed {
  ItemStack stack;         // what stays in the hand
  std::optional<Pos> pos;  // where the node went; nothing when it wasn't placed
};
// place.cpp: what an item does when its definition says nothing: the pointed node's right-click handler, then
// place_node.
extern Replaceable<Placed(const ItemStack&, Object placer, const Pointed&, Byte)> place_item;
// Places the node at once, with protection, direction, sound and callbacks.
extern Replaceable<Placed(const ItemStack&, Object placer, const Pointed&, Byte)> place_node;
// Turned to where the placer looks; lying at walls.
struct RotateFlags {
  bool invert_wall = false, force_wall = false, force_ceiling = false, force_floor = false, force_facing = false,
       endless = false;
};
ItemStack rotate_and_place(
    const ItemStack& stack, Object placer, const Pointed& pointed, const RotateFlags& flags = {});

// dig.cpp: protection, drops, wear, removal, callbacks. The name of the given node counts. False: not dug.
extern Replaceable<bool(Pos, const Node&, Object digger)> dig_node;
// The same for games with an order of their own: the drops see the tool before it wears, and `worn` gets it afterwards.
bool dig_with_new_tool(Pos pos, const Node& node, Object digger, Handler<void(ItemStack&)> worn = {});
bool dig_at(Pos pos, Object digger = {});  // with the node's own on_dig
extern Replaceable<void(Pos, const std::vector<ItemStack>&, Object digger)> handle_drops;
// Room for what is built or grown over land where players may have been. What stood there lies there, as if it were dug
// with nobody as the digger: its drops, what it held, its other half; what hung on it comes down unless the new node
// holds it. Protection isn't asked. False where nothing can be changed.
bool make_room(Pos pos);
// The node was blown up, burnt or washed away, or it fell. It leaves nothing by itself, but what stood or hung on it
// comes down. Whoever listens to digging hears of it, with nobody as the digger. False when nothing could be changed.
bool lose_node(Pos pos);
void spill(Pos pos);  // all that the node there holds falls out of it
// Whether somebody has set up something there that is worth passing over: what holds items, says something or is used.
bool is_set_up(Pos pos);
void give_or_drop(Object taker, Vec pos, const ItemStack& stack);  // into the list "main"; what doesn't fit lies there
ItemStack add_to_others(Object taker, ItemStack stack);  // to those like it in "main", no empty slot; the rest

// eat_and_drop.cpp: answer what stays in the hand; nothing: all of it.
extern Replaceable<Answer(const ItemStack&, Object dropper, Vec)> drop_item;
extern Replaceable<Answer(ItemStack&, Object user, const Pointed&, double health, const ItemStack& replacement)>
    eat_item;

// Callbacks of place.cpp, dig.cpp and eat_and_drop.cpp. True keeps the item in the hand.
extern Callbacks<bool(Pos, const Node& placed, Object placer, const Node& old, const ItemStack&, const Pointed&)>
    on_place;
extern Callbacks<void(Pos, const Node& old, Object digger)> on_dig;
extern Callbacks<void(Pos, const Node&, Object puncher, const Pointed&)> on_punch_node;
// Runs these: the default of on_punch.
void punch_node(Pos pos, const Node& node, Object puncher, const Pointed& pointed);
// `eaten`: the stack as it was before.
extern Callbacks<Answer(
    double health, const ItemStack& replacement, ItemStack&, Object user, const Pointed&, const ItemStack& eaten)>
    on_eat;
extern Callbacks<void(Pos, const Node&, Player)> on_walk;  // keys.cpp; every 0.6 s, the node under the feet

// item_entity.cpp, falling_entity.cpp: the engine's own entities: what lies on the ground, "__builtin:item", and what
// falls, "__builtin:falling_node". A game may register its own under these names. The engine gives them what they hold
// through `set_item` and `set_node`, which their definitions carry as fields; those of the former definition may be
// called from the new ones.
namespace item_entity {
inline constexpr Field<std::string> itemstring{"itemstring"};
inline constexpr Field<double> age{"age"};  // seconds
// Without an item: shows the one that it holds. Called when it is made, after loading and after a merge.
inline constexpr Field<Handler<void(Object self, const std::optional<std::string>& item)>> set_item{"set_item"};
}  // namespace item_entity
namespace falling_entity {
inline constexpr Field<Node> node{"node"};
inline constexpr Field<OldMeta> meta{"meta"};
inline constexpr Field<Handler<void(Object self, const Node&, const OldMeta&)>> set_node{"set_node"};
}  // namespace falling_entity

Value meta_value(const OldMeta& meta);  // for the data of entities that carry a node
OldMeta meta_of(const Value& value);

// falling.cpp: falling and attached nodes. True when the node fell or dropped.
extern Replaceable<bool(Pos)> check_falling;
void check_falling_around(Pos pos);               // the node and its neighbours, and on around what fell
void check_falling_soon(Pos pos);                 // in the next step, when whatever takes its place stands there
void drop_attached(Pos pos, const Node& node);    // its drops fall where it was
bool has_support(Pos pos, const Node& attached);  // whether what it hangs on is there

// joining.cpp: of boats, carts and mounts: seats whoever left the game there and has come back to it.
inline constexpr Field<Handler<void(Object seat, Player)>> takes_back{"takes_back"};

// craft_grid.cpp: the result so far and what the player put in; an answer replaces the result.
using CraftRule = Answer(const ItemStack& result, Player, const std::vector<ItemStack>& grid, Inventory&);
extern Callbacks<CraftRule> on_craft, on_craft_predict;
// inventory_actions.cpp: how many items a player may move in the own inventory; no answer = no limit.
extern Callbacks<std::optional<int>(Player, Inventory&, const InventoryAction&)> allow_inventory_action;
extern Callbacks<void(Player, Inventory&, const InventoryAction&)> on_inventory_action;

// keys.cpp: of a player, first thing among the callbacks of a step.
extern Callbacks<void(Player, Key)> on_press;
extern Callbacks<void(Player, Key, double seconds)> on_hold, on_release;

}  // namespace engine
