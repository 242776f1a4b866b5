// What breaks where it comes down, and does something to all who stand there.
#pragma once
#include "engine/defs/fields.h"

namespace engine {

struct Burst {
  double around;  // nodes
  bool hurts;
};
inline constexpr Field<Burst> bursts{"bursts"};

}  // namespace engine
