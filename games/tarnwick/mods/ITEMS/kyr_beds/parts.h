#pragma once
#include "kyr_beds/kyr_beds.h"

namespace tarnwick::kyr_beds {

Pos get_bed_next_node(Pos pos, const Node& half);  // where its partner lies
void wake_from(Pos bottom);                        // whoever lies there
bool explodes_at(Pos bed);
void load_beds();
void load_sleeping();
void load_anchors();

}  // namespace tarnwick::kyr_beds
