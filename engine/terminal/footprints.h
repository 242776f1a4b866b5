// Where players have been in the dark: they find the same way again, however large the caves beside it are.
#pragma once
#include <unordered_set>
#include <vector>
#include "engine/objects/player.h"

namespace engine {

// A few nodes to each side.
constexpr Pos room_of(Pos pos) { return {pos.x >> 2, pos.y >> 2, pos.z >> 2}; }

void leave_footprint(Player player);  // in each step

// Those through which somebody who is in the game has come from one place to the other, but for the way in daylight;
// none when nobody has.
std::unordered_set<Pos> trodden_between(Vec here, Vec there);

// Of all rooms to which such a way leads from here, a few that lie nearest to a place on the map, the nearest first.
std::vector<Pos> trodden_towards(Vec here, Vec place);

}  // namespace engine
