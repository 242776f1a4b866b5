// Beds and respawn anchors.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_beds {
inline constinit Replaceable<Pos(Pos)> get_bed_bottom{[](Pos head) { return node_at(Vec(head) - facing_direction(get_node(head).byte)); }};
}
