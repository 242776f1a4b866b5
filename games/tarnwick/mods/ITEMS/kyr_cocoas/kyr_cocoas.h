// Cocoa pods hang on the trunks of jungle trees.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_cocoas {
Answer place(ItemStack& stack, Object placer, const Pointed& pointed, Name pod);  // nothing where it can't hang
extern Replaceable<bool(Pos)> grow;  // one stage; false for no pod or a mature one
}  // namespace tarnwick::kyr_cocoas
