// The files of this module, in the order in which they load.
#pragma once
#include "kyr_end/kyr_end.h"

namespace tarnwick::kyr_end {
void load_chorus_plant();
void load_crystal();
void load_end_blocks();
void load_ender_eye();
}  // namespace tarnwick::kyr_end
