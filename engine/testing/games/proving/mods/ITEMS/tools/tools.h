// Picks and shovels of several materials. How long they dig follows from the hardness of the nodes.
#pragma once
#include "ground/ground.h"

namespace proving::tools {
// What a tool digs, how fast, and how long it lasts.
struct Digs {
  Name group;
  double speed;
  int uses;
};
inline constexpr Field<List<Digs>> _digs{"_digs"};
}  // namespace proving::tools
