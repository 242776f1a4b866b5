// The former names of what corvels.h, corvels_mvps.h and their neighbours offer.
#pragma once
#include "corvels_button/corvels_button.h"
#include "corvels_mvps/corvels_mvps.h"
#include "corvels_pressureplates/corvels_pressureplates.h"

namespace tarnwick::corvel_ {
using namespace corvel;
inline bool mvps_unsticky(Name node, Pos, const Node&) { return corvel::mvps_unsticky(node); }
}
