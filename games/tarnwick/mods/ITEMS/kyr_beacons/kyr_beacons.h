// Beacons strengthen all players around them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_beacons {
// While modules load.
void register_beaconblock(Name node);  // its pyramid may be built of them
void register_beaconfuel(Name item);   // it may be paid with them
const std::vector<Name>& blocks();     // all of these, and the built-in ones
const std::vector<Name>& fuel();
}  // namespace tarnwick::kyr_beacons
