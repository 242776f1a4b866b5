// A way on foot for who is broad or tall.
#pragma once
#include <functional>
#include "engine/world/world.h"

namespace engine {

// Tells in which nodes they have room to stand. It isn't asked about the goal.
using HasRoom = std::function<bool(Pos)>;
// How many steps they would rather go round a node in which they could stand.
using Detour = std::function<int(Pos)>;
std::optional<std::vector<Pos>> find_path(Pos from, Pos to, int search_distance, int max_climb, int max_drop,
    const HasRoom& has_room, const Detour& detour = {});

}  // namespace engine
