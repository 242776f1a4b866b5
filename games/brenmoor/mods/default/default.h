// The base of the game: what the land is made of, how it grows, and what all other modules share.
#pragma once
#include <map>
#include "brenmoor.h"

namespace brenmoor::default_ {

inline constexpr int LIGHT_MAX = 14;     // of the brightest lamps
inline constexpr int surface_waves = 3;  // how nodes wave that move like the surface of water

// Forms: the backgrounds of eight slots in a row, and a plain inventory.
std::string get_hotbar_bg(double x, double y);
std::string gui_survival_form();
std::string get_furnace_active_formspec(int fuel_percent, int item_percent);
std::string get_furnace_inactive_formspec();

// What nodes sound like. Each builder fills in what its caller left out.
Sounds node_sound_defaults(Sounds own = {});
Sounds node_sound_stone_defaults(Sounds own = {});
Sounds node_sound_dirt_defaults(Sounds own = {});
Sounds node_sound_sand_defaults(Sounds own = {});
Sounds node_sound_gravel_defaults(Sounds own = {});
Sounds node_sound_wood_defaults(Sounds own = {});
Sounds node_sound_leaves_defaults(Sounds own = {});
Sounds node_sound_glass_defaults(Sounds own = {});
Sounds node_sound_ice_defaults(Sounds own = {});
Sounds node_sound_metal_defaults(Sounds own = {});
Sounds node_sound_water_defaults(Sounds own = {});
Sounds node_sound_snow_defaults(Sounds own = {});

// Of the entity of dropped items: it is gone, with smoke and a hiss.
inline constexpr Field<Handler<void(Object self)>> burn_up{"burn_up"};

// Every stack of a node's list, behind what the drops hold already.
void get_inventory_drops(Pos pos, Name list, std::vector<ItemStack>& drops);

// Fences, rails and lit posts. What the definition says itself stays; the other fields get the usual shape and looks.
// With a material comes the recipe.
struct FenceDef {
  Text texture;
  Name material;
  ItemDef node;
};
void register_fence(Name name, const FenceDef& fence);
void register_fence_rail(Name name, const FenceDef& fence);
void register_mesepost(Name name, const FenceDef& post);

// One ingredient and one result make another result with the same metadata; the first one stays in the grid.
void register_craft_metadata_copy(Name ingredient, Name result);

// A line of the log: "sam digs default:stone at (1,2,3)". Others than players are left out unless a setting wants them.
void log_player_action_pieces(Object actor, const Piece* const* pieces, std::size_t count);
template <class... P> void log_player_action(Object actor, const P&... p) {
  [&](const auto&... piece) {
    const Piece* const all[] = {&piece..., nullptr};
    log_player_action_pieces(actor, all, sizeof...(piece));
  }(static_cast<const Piece&>(Piece(p))...);
}
// Every change of the node's inventory is logged before the definition's own handlers run.
void set_inventory_action_loggers(ItemDef& def, Text container);

// What place handlers do first: the pointed node's right-click handler runs, unless the user sneaks past it. Nothing:
// it has none.
Answer click_pointed_node(ItemStack& stack, Object user, const Pointed& pointed);
// A place handler: trunks and the like lie down at walls.
Answer rotate_node(ItemStack& stack, Object placer, const Pointed& pointed);

// Whether somebody may open or dig a node that has an owner: by right, or with the key in the hand.
bool can_interact_with_node(Object player, Pos pos);
std::string secret_of(const ItemStack& key);  // "" = none

// How the world changes by itself. The rules call these functions anew each time, so wrapping one changes the rule.
extern Replaceable<void(Pos, const Node&)> cool_lava;
extern Replaceable<bool(Pos, const Node&)> grow_cactus, grow_papyrus;                         // true: grown
extern Replaceable<bool(Pos, Object placer, ItemStack&, const Pointed&)> after_place_leaves;  // they never decay
// What stands on it and is alike.
void dig_up(Pos pos, const Node& node, Object digger, int max_height = 100);
struct LeafDecay {
  List<Name> trunks, leaves;
  int radius;
};
void register_leafdecay(const LeafDecay& decay);  // of registered nodes, each in one such rule

// Saplings. Their timer calls grow_sapling.
struct SaplingGrowth {
  Handler<void(Pos)> grow;
  Handler<bool(Pos)> can_grow;        // not given: can_grow
  Handler<void(Pos)> on_grow_failed;  // not given: on_grow_failed
};
bool can_grow(Pos pos);        // soil below, and light
void on_grow_failed(Pos pos);  // it tries again later
void register_sapling_growth(Name sapling, const SaplingGrowth& growth);
const std::map<Name, SaplingGrowth>& sapling_growth_defs();
extern Replaceable<void(Pos)> grow_sapling;
// Places it unless the tree, which fills this box around it, would reach into somebody's land. What stays in the hand.
ItemStack sapling_on_place(
    ItemStack stack, Object placer, const Pointed& pointed, Name sapling, Pos low, Pos high, double interval);

// Trees and bushes, in the place of their sapling.
extern Replaceable<void(Pos, bool apples)> grow_tree;  // the classic ones
void grow_jungle_tree(Pos pos);
extern Replaceable<void(Pos, bool snow)> grow_pine_tree;
void grow_new_apple_tree(Pos pos);
void grow_new_jungle_tree(Pos pos);
void grow_new_emergent_jungle_tree(Pos pos);
extern Replaceable<void(Pos)> grow_new_pine_tree, grow_new_snowy_pine_tree;
void grow_new_acacia_tree(Pos pos);
void grow_new_aspen_tree(Pos pos);
void grow_bush(Pos pos);
void grow_blueberry_bush(Pos pos);
void grow_acacia_bush(Pos pos);
void grow_pine_bush(Pos pos);
void grow_large_cactus(Pos pos);

// What worlds are made of. The first and the fourth are for the generator "v6".
void register_mgv6_ores();
void register_ores();
void register_biomes();
void register_mgv6_decorations();
void register_decorations();

// Such as the place of an apple that grows again: nobody sees or touches it, and only its item shows that image.
ItemDef unseen_node(const std::string& image);
}  // namespace brenmoor::default_
