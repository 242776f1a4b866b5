#pragma once
#include "brenmoor.h"

namespace brenmoor::beds {

void load_sleeping();
void load_spawns();
Vec middle_of_bed(Pos foot);               // where somebody lies in it
void turn_spawns(Pos foot, Pos old_head);  // of those who come back to life in a bed that has been turned

}  // namespace brenmoor::beds
