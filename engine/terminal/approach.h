// Going up to things, as somebody does who keeps an eye on them.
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

}  // namespace engine
