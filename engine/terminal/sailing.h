// Ways over the water for boats, round the banks of rivers and lakes.
#pragma once
#include <optional>
#include <vector>
#include "engine/objects/objects.h"

namespace engine {

bool is_obstacle(Object thing);  // such as a boat that somebody left there
bool is_afloat(Vec boat);
bool is_below_water(Object boat, Vec there);  // such as in a waterfall, where it sinks
bool is_over_fall(Vec boat);                  // at the edge over which the water falls
bool is_in_canal(Vec boat);                   // one node wide

// Where the boat goes to one after the other, up to where the water comes nearest to the goal. Only the goal when the
// boat lies neither in the water nor on ice that leads there, and only its own place when no way leads nearer.
std::vector<Vec> way_over_water(Object boat, Vec goal);
bool is_open_water(Object boat, Vec goal);  // straight on, with room beside the boat
// To a far place one goes round islands and out of bays: the next place on that way. Nothing when the goal is near, or
// no way leads nearer.
std::optional<Vec> next_at_sea(Object boat, Vec goal);

}  // namespace engine
