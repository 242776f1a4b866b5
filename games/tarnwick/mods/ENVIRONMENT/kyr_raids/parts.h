// What the files of the raids share.
#pragma once
#include "kyr_raids/kyr_raids.h"

namespace tarnwick::kyr_raids {

// fireworks.cpp
void start_fireworks(Vec pos, int most);  // up to so many rockets, one after the other; none without open sky
void make_firework(Vec pos);              // for a minute
Vec open_sky_above(Vec pos);              // a village's bed stands under a roof
void load_new_year();

// captains.cpp
void load_captains();

}  // namespace tarnwick::kyr_raids
