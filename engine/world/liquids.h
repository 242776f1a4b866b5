// Where liquids flow next.
#pragma once
#include "engine/base/name.h"
#include "engine/base/vec.h"

namespace engine {

Name liquid_coming_to(Pos pos);  // what runs in there in the next round, such as lava; else no name

}  // namespace engine
