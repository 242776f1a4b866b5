#include "corvels_pressureplates/corvels_pressureplates.h"

namespace tarnwick::corvel {
namespace {

const Module module{"corvels_pressureplates", {.needs = {"corvels"}}};

}  // namespace
}  // namespace tarnwick::corvel
