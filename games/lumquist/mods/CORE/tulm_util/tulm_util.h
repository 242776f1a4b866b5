// What every module may use: shapes of blocks, placing and turning, what is held and moved, the field of view, drops.
#pragma once
#include <map>
#include "lumquist.h"

namespace lumquist::tulm_util {

// Shapes of a registered node, each with its recipe.
struct ShapeFlags {
  Maybe<Drop> drop;
  bool offset_textures, no_world_align;
};
void register_slab(Name node, const ShapeFlags& flags = {});
void register_stair(Name node, const ShapeFlags& flags = {});
void register_quarter(Name node, const ShapeFlags& flags = {});
void register_post(Name node, const ShapeFlags& flags = {});
void register_post_angle(Name node, const ShapeFlags& flags = {});
void register_post_t(Name node, const ShapeFlags& flags = {});
// Slab, stair and posts, but for those that are named: "slab", "stair", "post", "post_angle", "post_t".
void register_all_shapes(Name node, std::initializer_list<Name> without = {});
inline constexpr Field<Name> _full_block{"_full_block"};  // what a shape is made of

// Six tiles that shade a block which is drawn without light.
List<Tile> node_light_unfck(const std::string& texture);

// Placing.
ItemStack only_place_above(ItemStack stack, Object placer, const Pointed& pointed, const List<Name>& groups);
ItemStack only_place_above_buildable_to(
    ItemStack stack, Object placer, const Pointed& pointed, const List<Name>& groups);
// In an item's placing handler: what the pointed node answers to the click; nothing when it has no say.
Answer try_to_rightclick_node(ItemStack& stack, Object placer, const Pointed& pointed);
bool has_pointable_node_at(Vec pos);
void dig_not_under_pointable(Pos pos);
void dig_not_above_pointable(Pos pos);

// Neighbours with this name or in this group, and the last of them.
struct Neighbours {
  int count = 0;
  std::optional<Node> node{};
};
Neighbours has_adjacent(Pos pos, Name name_or_group);
Neighbours has_to_side(Pos pos, Name name_or_group);
Neighbours has_vertically(Pos pos, Name name_or_group);

// Turning. A facing code is the direction of the top (0 up, 1 +z, 2 -z, 3 +x, 4 -x, 5 down) times 4, and quarter turns.
std::optional<int> node_dirs(Pos direction);  // of a unit direction
Vec get_face_dir_vector(Vec v);               // its longest axis alone
struct RotateFlags {
  int offset = 0, force_offset = 0;
  bool copy_same_node = false, no_yaw = false, vflip = false;
};
ItemStack rotate_and_place_from(
    Pos pos, Object placer, const ItemStack& stack, const Pointed& pointed, const RotateFlags& flags = {});
ItemStack rotate_and_place_against(
    Pos pos, Object placer, const ItemStack& stack, const Pointed& pointed, const RotateFlags& flags = {});
ItemStack rotate_and_place_stair(
    ItemStack stack, Object placer, const Pointed& pointed, std::optional<RotateFlags> flags = {});
bool rotate_to_any_walkable(Pos pos);
bool rotate_to_group(Pos pos, Name group);

// "grey", "green", "blue", "yellow", "red", "purple", "deep blue".
std::string desc(std::string_view text, std::string_view color);

// What happens while an item is in the hand, and when it comes and goes. Answers replace the stack.
struct WieldCallbacks {
  Name name;
  Handler<void(Player, const ItemStack&)> on_change_to_item;
  Handler<Answer(Player, const ItemStack&)> on_change_from_item;
  Handler<Answer(Player, double seconds, const ItemStack&)> on_step;
};
void register_on_wield(const WieldCallbacks& callbacks);
std::map<Name, std::vector<WieldCallbacks>>& wield();                                  // by item
void on_change_wield_item(Player player, const ItemStack& from, const ItemStack& to);  // the empty stack = nothing
void on_wield_step(Player player, double seconds);
struct WieldChange {
  ItemStack from, to;
};
std::optional<WieldChange> wield_changed(Player player);  // since the last call

// An item was moved within, put into or taken from the inventory of a player.
using OnMoveItem = Handler<void(Player, const InventoryAction&)>;
namespace on_move_item {
void register_on_move_item(Name item, OnMoveItem f);
void on_moved(Player player, Name item, const InventoryAction& action);
}  // namespace on_move_item

// Factors of the field of view, by tag. One that is there already stays as it is.
struct FovEntry {
  std::string tag;
  double fov = 1;
  bool is_multiplier = true;
  double transition_time = 0;
};
void set_fov(Player player, const FovEntry& entry);
void unset_fov(Player player, const std::string& tag);
const FovEntry* has_fov(Player player, const std::string& tag);
double get_product(Player player);  // 0 = the usual field of view

// What a tool lets drop; "__hand" is the empty hand.
struct DropGroup {
  Name group;
  Maybe<int> max_drop_level;
};
struct ToolDropCaps {
  List<DropGroup> groupcaps, overriding;  // the second ones take the place of those of the same group
  Handler<std::optional<std::vector<ItemStack>>(
      const ItemStack& tool, const Node&, const std::vector<ItemStack>& drops)>
      _on_get_drops;
};
const ToolDropCaps& register_tool_cap(Name tool, const ToolDropCaps& caps);
const ToolDropCaps* get_tool_caps(Name tool);
const Value& register_node_drop(Name node, const Value& parameters);
const Value* get_node_drop(Name node);
std::map<Name, ToolDropCaps>& itemdrop();  // by tool
std::map<Name, Value>& itemdrop_nodes();

// A module may lock all digging: asked once, when all modules are there.
extern Replaceable<bool()> prevent_digging;

// Properties of the entity that shows the item on the ground.
inline constexpr Field<Handler<void(Properties&)>> _override_item_entity{"_override_item_entity"};

// Diagnostics.
void did_abm(const std::string& key);
void get_abm_calls();
void output_item_list();  // item_list.txt in the folder of the world

}  // namespace lumquist::tulm_util
