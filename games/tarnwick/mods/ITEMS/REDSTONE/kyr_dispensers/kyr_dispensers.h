// Dispensers, and what they share with droppers: a block with nine slots that does something with one item, at the
// place before its hole, for each signal.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_dispensers {

// The place before the hole, and how to get there.
struct Front {
  Pos pos, direction;
  const ItemDef& def() const;  // what is there; an unknown node counts as stone
};

struct Launcher {
  Name name;             // the others are NAME_up and NAME_down
  Text title, up, down;  // what they are called
  Text image;            // of the side with the hole
  Text tt_help, longdesc, usagehelp;
  const char *update_label, *update_log;  // of the action that renews the forms of old worlds
  Handler<void(Pos, const Front&)> launch;
};
void register_launcher(const Launcher& launcher);

int random_slot(Pos pos);  // one that holds something; 0 = none does
void throw_out(Pos pos, const Front& front, const ItemStack& stack);

}  // namespace tarnwick::kyr_dispensers
