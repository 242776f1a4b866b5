// The files of the module, in the order in which they load.
#pragma once
#include "default/default.h"
#include "farming/farming.h"

namespace brenmoor::farming {
void load_soils();
void load_straw();
void load_soil_wetting();
void load_wild_plants();  // where the first seeds come from
void load_hoes();
void spare_crops();  // from other plants
}  // namespace brenmoor::farming
