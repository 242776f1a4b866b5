// What players do in this step: keys, movement, and where their eyes are.
#pragma once
#include "lumquist.h"

namespace lumquist::player_info {

struct PlayerInfoRecord {
  Controls ctrl{};            // the keys that are held
  bool is_moving = false;
  Vec eye_offset{0, 0, 0};    // from the feet, in nodes
};
// Nothing for who is no player, and during the step of joining.
extern Replaceable<PlayerInfoRecord*(Object)> get;

}  // namespace lumquist::player_info
