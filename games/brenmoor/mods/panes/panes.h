// Thin panes that join what stands beside them.
#pragma once
#include "brenmoor.h"

namespace brenmoor::panes {

struct Pane {
  Text description;
  Text textures[3];  // the face, one that isn't used, the edge
  Text inventory_image, wield_image;
  Sounds sounds;
  Groups groups;
  List<List<Name>> recipe;  // of 16
  bool use_texture_alpha;   // half transparent, else cut out
};
// "panes:NAME_flat", also the item, and "panes:NAME" with arms.
void register_pane(const std::string& name, const Pane& pane);

}  // namespace brenmoor::panes
