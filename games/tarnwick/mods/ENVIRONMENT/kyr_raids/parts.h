// What the files of the raids share.
#pragma once
#include "kyr_raids/kyr_raids.h"

namespace tarnwick::kyr_raids {

// fireworks.cpp
void start_fireworks(Vec pos, int most);  // up to so many rockets, one after the other
void make_firework(Vec pos);              // for a minute
void load_new_year();

// captains.cpp
void load_captains();

}  // namespace tarnwick::kyr_raids
