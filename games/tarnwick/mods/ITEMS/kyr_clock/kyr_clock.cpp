#include "kyr_clock/kyr_clock.h"

namespace tarnwick::kyr_clock {
namespace {

const Module module{"kyr_clock"};

}  // namespace
}  // namespace tarnwick::kyr_clock
