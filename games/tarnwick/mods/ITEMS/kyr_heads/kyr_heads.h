// Heads stand on the ground in sixteen directions, hang at walls, and can be worn.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_heads {

struct HeadDef {
  const char* name;  // "kyr_heads:NAME" and "kyr_heads:NAME_wall"
  Text texture, description, longdesc;
  Name range_mob;    // notices whoever wears the head from so many times its usual distance
  double range_factor;
};
void register_head(const HeadDef& head);

}  // namespace tarnwick::kyr_heads
