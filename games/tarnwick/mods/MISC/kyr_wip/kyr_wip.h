// Marks items that aren't finished yet. They need not be registered at that time.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_wip {
void register_wip_item(Name item);           // "(WIP)" below its description
void register_experimental_item(Name item);  // "(Temporary)"
const std::vector<Name>& registered_wip_items();
const std::vector<Name>& registered_experimental_items();
}  // namespace tarnwick::kyr_wip
