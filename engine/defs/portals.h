// What leads elsewhere, for those who look for a way.
#pragma once
#include "engine/defs/fields.h"

namespace engine {

// Of portals that take a moment to carry somebody off: who only passes through stays here.
inline constexpr Field<bool> lets_pass{"lets_pass"};

}  // namespace engine
