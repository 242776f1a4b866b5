/*
 * Lets load in creative.cpp set up the pages of inventory.cpp.
 */
#pragma once
#include "creative/creative.h"

namespace brenmoor::creative {

void load_inventory();

}  // namespace brenmoor::creative
