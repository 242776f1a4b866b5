// Item frames: a board at a wall that shows one item.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_itemframes {

struct Frame {
  Name name;                 // without "kyr_itemframes:"
  bool has_glow;
  Text tiles, color;         // the texture takes the colour
  Text ttframe, description;
  Text inv_wield_image;      // not given: that of its kind
};
void create_custom_frame(const Frame& frame);
// Shows what the list "main" of the frame holds. For whoever has changed it.
void update_item_entity(Pos pos);

}  // namespace tarnwick::kyr_itemframes
