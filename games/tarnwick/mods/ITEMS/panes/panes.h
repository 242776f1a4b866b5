// Thin panes that join what stands beside them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::panes {

struct Pane {
  Text description, entry_name, longdesc, usagehelp;  // of the flat form
  bool no_entry;
  Text textures[3];  // of the sides, the bottom and the top
  Text inventory_image, wield_image;
  Alpha use_texture_alpha;
  Groups groups;
  Drop drop;  // itself: the flat form
  Sounds sounds;
  List<List<Name>> recipe;  // of 16
  double blast_resistance, hardness;
  bool silk_touch;  // gives the flat form
};
void register_pane(const std::string& name, const Pane& pane);  // "panes:NAME_flat" and "panes:NAME"

void update_pane(Pos pos);  // the form that fits its neighbours; for panes that nobody placed by hand

}  // namespace tarnwick::panes
