// What the files of the module share.
#pragma once
#include "stairs/stairs.h"

namespace brenmoor::stairs {

// Old worlds hold upside-down shapes as nodes of their own. They are registered only when this is wanted, and name the
// upright one that takes their place.
bool converts_old_nodes();
inline constexpr Field<Name> replace_name{"replace_name"};

}  // namespace brenmoor::stairs
