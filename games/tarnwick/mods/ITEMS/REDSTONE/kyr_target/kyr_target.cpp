#include "kyr_target/kyr_target.h"

namespace tarnwick::kyr_target {
namespace {

const Module module{"kyr_target"};

}  // namespace
}  // namespace tarnwick::kyr_target
