// Amounts and shares that some rules take in each step.
#pragma once
#include <cmath>

namespace tarnwick::kyr_util {

// They are meant for steps of this length. At any other one, as much comes of them in a second.
inline constexpr double usual_step = 0.1;  // seconds
// What is left in this step of what keeps such a share in a usual one.
inline double kept(double share, double seconds) { return std::pow(share, seconds / usual_step); }

}  // namespace tarnwick::kyr_util
