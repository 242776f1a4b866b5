// What the files of the module share.
#pragma once
#include "kyr_buckets/kyr_buckets.h"

namespace tarnwick::kyr_buckets {

bool may_fill(Pos pos);  // the node there can be replaced, or is a portal
bool in_nether(Pos pos);
void hiss(Pos pos);  // water evaporates
void load_fish_buckets();

}  // namespace tarnwick::kyr_buckets
