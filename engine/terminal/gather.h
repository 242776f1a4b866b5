// What takes a person with a mouse a few seconds, and would take many lines: following, gathering, digging a way.
#pragma once
#include <string>
#include "engine/terminal/hand.h"

namespace engine {

// False when it is out of reach or something solid lies before it.
bool look_at(Hand& hand, const Pointed& wanted);

struct Approach {
  std::string stopped_by;
  bool is_too_far = false;  // still out of reach
};
// Up to the nearest thing that is called so, and after it when it goes away. Throws when there is none in sight.
Approach approach(Hand& hand, const std::string& wanted);

struct Way {
  int nodes = 0;
  std::string stopped_by;  // "" when all was done
};
// Two nodes high, the way that the player looks, with the tool in the hand; slope: -1 = down, 1 = up. Stops before
// liquids, drops and what the hand can't dig, and at a wound.
Way dig_way(Hand& hand, int nodes, int slope);
// Digs so many nodes that are called so, one after the other, and picks up what they drop.
Way gather(Hand& hand, const std::string& wanted, int count);

}  // namespace engine
