#include "kyr_achievements/kyr_achievements.h"

namespace tarnwick::kyr_achievements {
namespace {

const Module module{"kyr_achievements"};

}  // namespace
}  // namespace tarnwick::kyr_achievements
