// What the dead leave behind.
#pragma once
#include "brenmoor.h"

namespace brenmoor::bones {

std::vector<Name>& player_inventory_lists();  // those that death empties; modules may add theirs

}  // namespace brenmoor::bones
