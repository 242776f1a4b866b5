/*
 * Registers a module without code of its own, just its four needs.
 */
#include "corvel/corvel.h"

namespace tarnwick::corvel_ {
namespace {

const Module module{"corvel", {.needs = {"corvels", "corvels_mvps", "corvels_button", "corvels_pressureplates"}}};

}  // namespace
}  // namespace tarnwick::corvel_
