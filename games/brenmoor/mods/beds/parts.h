#pragma once

namespace brenmoor::beds {

void load_sleeping();
void load_spawns();

}  // namespace brenmoor::beds
