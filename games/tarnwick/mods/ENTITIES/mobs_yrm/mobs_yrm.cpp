#include "mobs_yrm/mobs_yrm.h"

namespace tarnwick::mobs_yrm {
namespace {

const Module module{"mobs_yrm"};

}  // namespace
}  // namespace tarnwick::mobs_yrm
