// Chests. Two of a kind side by side make a double one. What is seen of them is an entity that stands in the node and
// lifts its lid while players look inside.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_chests {

// Nodes of the group `chest_entity` say how they look: the texture, the beginning of the names of their sounds and mesh,
// and "chest" or "shulker" for how the lid moves.
inline constexpr Field<Text> _chest_entity_textures{"_chest_entity_textures"};
inline constexpr Field<Name> _chest_entity_sound{"_chest_entity_sound"}, _chest_entity_mesh{"_chest_entity_mesh"}, _chest_entity_animation_type{"_chest_entity_animation_type"};

// The entity of the node given, which stands there or will do so. Nobody when it can't be made.
Object create_entity(Pos pos, const Node& node);
Object find_or_create_entity(Pos pos, const Node& node);
void reinitialize(Object entity, Name node);  // the node is another one now

// The festive textures when the game started at that time of the year.
Text chest_texture(Name base, bool is_double = false);

struct ChestKind {
  Text desc, longdesc, usagehelp, tt_help;
  struct { Text small, double_; } title;    // of the forms; not given: `desc`, and "Large " before it
  bool hidden;
  struct { Text small, double_; } tiles;
  Groups groups;
  Sounds sounds;
  Name lid_sound;                           // not given: "default_chest"
  double hardness;
  Name drop, canonical_basename;            // without "kyr_chests:"; not given: the kind's own name
  FieldValue corvels;
  Handler<void(Pos, const Node&)> on_open;  // of any of its nodes, after its form is shown
};
// Four nodes: the item, which becomes the small chest when it is placed, and the halves of a double one.
void register_chest(Name base_name, const ChestKind& kind);

// What players have open. A player has one chest open at most.
void player_chest_open(Player player, Pos pos, const Node& node);
void player_chest_close(Player player);
void chest_update_after_close(Pos pos);     // a trapped chest that is on goes off

// For the field `on_rotate`: the entity turns with its node.
std::optional<bool> simple_rotate(Pos pos, const Node& node, Object user, int mode, int new_byte);
bool is_not_shulker_box(const ItemStack& stack);

}  // namespace tarnwick::kyr_chests
