// What hurts whoever comes near by a rule of its own says so here: then those who look where they go keep away.
#pragma once
#include "engine/base/clock.h"
#include "engine/defs/fields.h"

namespace engine {

// How near one may come to the middle of the node, to every side. Nodes with damage_per_second need none.
inline constexpr Field<double> hurts_within{"hurts_within"};

// What goes off under one's feet, such as a plate that may belong to a trap: how near one may come to the middle of the
// node, to every side. One steps onto it where the way leads over it.
inline constexpr Field<double> goes_off_within{"goes_off_within"};

// Of whoever is hurt: when something has last wounded them that never kills, such as a poison.
inline constexpr Field<Micros> spared_at{"spared_at"};

// Of a mount: on liquids of this group it floats, and its rider stays above them unharmed.
inline constexpr Field<Name> floats_on{"floats_on"};

// Of a mount: who has to run gets away sooner on their own feet.
inline constexpr Field<bool> sets_out_slowly{"sets_out_slowly"};

// Of a boat: under water it comes up again with its rider, and doesn't sink.
inline constexpr Field<bool> rises_in_water{"rises_in_water"};

// Of a boat: at the corner of a bank it glances off into the opening beside it, which may be as narrow as itself.
inline constexpr Field<bool> glances_off{"glances_off"};

// Of a cart on rails, which its own rules move: how fast it goes.
inline constexpr Field<Vec> rolls{"rolls"};

// Of a cart: beside the rails it takes nobody anywhere.
inline constexpr Field<bool> needs_rails{"needs_rails"};

}  // namespace engine
