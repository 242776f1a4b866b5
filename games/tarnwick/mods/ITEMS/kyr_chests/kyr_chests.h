// Chests. Two of a kind side by side make a double one. What is seen of them is an entity that stands in the node and
// lifts its lid while players look inside.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_chests {

// Nodes of the group `chest_entity` say how they look: the texture, the beginning of the names of their sounds and
// mesh, and "chest" or "shulker" for how the lid moves.
inline constexpr Field<Text> _chest_entity_textures{"_chest_entity_textures"};
inline constexpr Field<Name> _chest_entity_sound{"_chest_entity_sound"}, _chest_entity_mesh{"_chest_entity_mesh"},
    _chest_entity_animation_type{"_chest_entity_animation_type"};

// The entity of the node given, which stands there or will do so. Nobody when it can't be made.
Object create_entity(Pos pos, const Node& node);
Object find_or_create_entity(Pos pos, const Node& node);
void select_and_spawn_entity(Pos pos, const Node& node);  // for nodes whose entity went, as at a start
void reinitialize(Object entity, Name node);              // the node is another one now

// The textures of the game's own chests. Those that started in the festive days are wrapped like presents.
struct Tiles {
  Text chest_normal_small, chest_normal_double, chest_trapped_small, chest_trapped_double, chest_ender_small;
  Text ender_chest_texture;
};
const Tiles& tiles();

struct ChestKind {
  Text desc, longdesc, usagehelp, tt_help;
  struct {
    Text small, double_;
  } title;  // of the forms; not given: `desc`, and "Large " before it
  bool hidden;
  struct {
    Text small, double_;
  } tiles;
  Groups groups;
  Sounds sounds;
  Name lid_sound;  // not given: "default_chest"
  double hardness;
  Name drop, canonical_basename;  // without "kyr_chests:"; not given: the kind's own name
  FieldValue corvels;
  // After its form is shown. Halves without a handler of their own have the first one.
  Handler<void(Pos, const Node&, Player)> on_open, on_open_left, on_open_right;
};
// Four nodes: the item, which becomes the small chest when it is placed, and the halves of a double one.
void register_chest(Name base_name, const ChestKind& kind);

// What players have open, by their names. A player has one chest open at most. Of double ones it is the left half.
struct OpenChest {
  Pos pos;
  Node node;
};
const std::map<std::string, OpenChest>& open_chests();
void player_chest_open(Player player, Pos pos, const Node& node);
void player_chest_close(Player player);
void chest_update_after_close(Pos pos);  // a trapped chest that is on goes off

// Who may change the place may move items there; others break the protection.
int protection_check_move(Pos pos, Name from, int from_slot, Name to, int to_slot, int count, Player player);
int protection_check_put_take(Pos pos, Name list, int slot, const ItemStack& stack, Player player);

// For the field `on_rotate`: the entity turns with its node; double chests don't turn.
std::optional<bool> simple_rotate(Pos pos, const Node& node, Object user, int mode, int new_byte);
std::optional<bool> no_rotate(Pos pos, const Node& node, Object user, int mode, int new_byte);

std::string formspec_ender_chest();
bool is_not_shulker_box(const ItemStack& stack);

}  // namespace tarnwick::kyr_chests
