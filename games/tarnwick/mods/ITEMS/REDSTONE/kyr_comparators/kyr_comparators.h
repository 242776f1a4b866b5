// Comparators: what each form says of itself.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

inline constexpr Field<Name> comparator_mode{"comparator_mode"};        // "comp", or "sub" when it subtracts
inline constexpr Field<Name> comparator_onstate{"comparator_onstate"};  // the lit form of this mode
inline constexpr Field<Name> comparator_offstate{"comparator_offstate"};

}  // namespace tarnwick::corvel
