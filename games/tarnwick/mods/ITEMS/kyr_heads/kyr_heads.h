// Heads stand on the ground in sixteen directions, hang at walls, and can be worn.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_heads {

// Heads of old worlds had a name for each angle within a quarter turn; these are the endings.
inline constexpr const char* FLOOR_DEGREES[] = {"", "22_5", "45", "67_5"};
inline constexpr Box FLOOR_BOX{-0.25, -0.5, -0.25, 0.25, 0, 0.25};

// What all heads have in common, on the ground and at walls.
ItemDef deftemplate_floor();
ItemDef deftemplate_wall();

struct HeadDef {
  const char* name;  // "kyr_heads:NAME" and "kyr_heads:NAME_wall"
  Text texture, description, longdesc;
  Name range_mob;  // notices whoever wears the head from so many times its usual distance
  double range_factor;
};
void register_head(const HeadDef& head);

}  // namespace tarnwick::kyr_heads
