// Chests whose lid opens while somebody looks inside.
#pragma once
#include "default/default.h"

namespace brenmoor::default_::chest {

struct ChestDef {
  ItemDef node;                  // its tiles: top, bottom, two sides, front, inside
  Name sound_open, sound_close;
  bool protected_;               // it belongs to whoever places it, and has a lock
};
void register_chest(Name name, const ChestDef& chest);

}  // namespace brenmoor::default_::chest
