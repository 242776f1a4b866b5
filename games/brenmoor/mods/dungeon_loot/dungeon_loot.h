// What lies in the chests of dungeons. Other modules add to it while they load.
#pragma once
#include "brenmoor.h"

namespace brenmoor::dungeon_loot {

// They are read anew for each piece of land, so they may be changed.
struct Limits {
  int CHESTS_MIN = 0, CHESTS_MAX = 2, STACKS_PER_CHEST_MAX = 8;
};
Limits& limits();

struct Range {
  int min, max;
};
struct Entry {
  Name name;
  double chance;       // 0 to 1
  Maybe<Range> count;  // 1 when not given
  Maybe<Range> y;      // heights at which it is found
  List<Name> types;    // of dungeons: "normal", "desert", "sandstone", "ice"; none = all
};
std::vector<Entry>& registered_loot();
void register_(const Entry& entry);
void register_(const std::vector<Entry>& entries);
std::vector<Entry> _internal_get_loot(int y, Name dungeon_type);

}  // namespace brenmoor::dungeon_loot
