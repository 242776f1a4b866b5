// Item frames: a board at a wall that shows one item.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_itemframes {

// What is common to all frames of one kind. A frame of its own starts from a copy.
ItemDef item_frame_base();
ItemDef glow_frame_base();

struct Frame {
  Name modname;  // only in games that have this module; not given: in all
  Name name;     // without "kyr_itemframes:"
  bool has_glow;
  Text tiles, color;  // the texture takes the colour
  Text ttframe, description;
  Text inv_wield_image;  // not given: that of its kind
};
void create_custom_frame(const Frame& frame);

// For nodes that are frames without being made so: the entities that show their items, and that they count as frames.
void create_custom_items(Name node, bool has_glow);
void update_frame_registry(Name modname, Name node, bool has_glow);
struct Frames {
  std::vector<Name> standard, glowing;
};
const Frames& frames_registered();  // by the names of their nodes

// Shows what the list "main" of the frame holds. For whoever has changed it.
void update_item_entity(Pos pos, std::optional<Byte> facing = {});  // not given: as the node faces
// What it shows falls down, unless a creative player takes it. The list stays: whoever calls this changes it.
void drop_generic_item(Pos pos, const Node& node, Object clicker = {});

}  // namespace tarnwick::kyr_itemframes
