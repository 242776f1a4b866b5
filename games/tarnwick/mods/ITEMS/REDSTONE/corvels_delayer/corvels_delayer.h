// Repeaters: what each form says of itself, and which form it turns into.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

inline constexpr Field<double> delayer_time{"delayer_time"};          // seconds until the signal is passed on
inline constexpr Field<Name> delayer_onstate{"delayer_onstate"};      // of unlit ones
inline constexpr Field<Name> delayer_offstate{"delayer_offstate"};    // of lit ones
inline constexpr Field<Name> delayer_lockstate{"delayer_lockstate"};  // of those that aren't locked

}  // namespace tarnwick::corvel
