// What lies on a line: for aiming, seeing and flying.
#pragma once
#include "engine/objects/objects.h"
#include "engine/world/world.h"

namespace engine {

// Rays. Hits come in the order of their distance.
struct Hit {
  Pointed what;
  Vec point;   // where the ray enters the selection box
  Vec normal;  // of the face that it meets; 0 when it begins inside
};
std::vector<Hit> cast_ray(Vec from, Vec to, bool objects = true, bool liquids = false);
// The same for what a player aims with: the item's own pointable and ignored nodes count.
std::vector<Hit> cast_ray(Vec from, Vec to, bool objects, const ItemDef& item);
bool can_aim_at(const ItemDef& node, const ItemDef& item);
bool line_of_sight(Vec from, Vec to, Pos* blocked_by = nullptr);  // only air between

}  // namespace engine
