// The push engine of pistons.
#pragma once
#include "tarnwick.h"

namespace tarnwick::corvel_ {

// What a sticky node takes along, and whether the push comes back to its own piston.
struct Sticky { std::vector<Pos> positions; bool loops = false; };
inline constexpr Field<Handler<Sticky(Pos, const Node&, std::optional<Pos> piston)>> mvps_sticky{"mvps_sticky"};
// Whether sticky nodes leave this one where it is.
inline constinit Replaceable<bool(Name node, Pos, const Node&)> mvps_unsticky;
inline constinit Replaceable<void(Name node)> register_mvps_unsticky;
// True while a push takes nodes away: what they hold comes back at the new place.
inline constinit Replaceable<bool()> is_pushing;

}  // namespace tarnwick::corvel_
