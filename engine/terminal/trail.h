// Ways over land for an animal with its rider: as wide as it is, and as high as both.
#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/terminal/way.h"

namespace engine {

// What would befall the rider whose animal has its feet there, such as "a deep drop"; "" when nothing would.
std::string danger_on_mount(Player rider, Vec feet);

// Such as a low roof or leaves, through which the head of somebody sticks who sits on an animal.
std::optional<Pos> roof_at_head(Vec seat, Vec eye);

// As find_way. It keeps to where it can come back, unless that doesn't lead to the place.
Way find_trail(Player rider, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out,
    const std::vector<Vec>& shut);  // there it got stuck before

// Whether the animal alone would get there, below a ceiling that is too low for who sits on it.
bool is_low_for_rider(Player rider, Vec goal, const std::function<bool(Vec feet)>& will_do);

}  // namespace engine
