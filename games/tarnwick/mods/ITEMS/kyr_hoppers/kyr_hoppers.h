// Hoppers move items between containers by themselves. What containers tell them: the fields in kyr_util.h.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_hoppers {

// One item out of a cart or boat that carries some. True when one moved: a hopper tries it once a second.
bool pull_from_minecart(Object cart, Pos hopper);

}  // namespace tarnwick::kyr_hoppers
