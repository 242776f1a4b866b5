#include "corvels_button/corvels_button.h"

namespace tarnwick::corvel {
namespace {

const Module module{"corvels_button", {.needs = {"corvels"}}};

}  // namespace
}  // namespace tarnwick::corvel
