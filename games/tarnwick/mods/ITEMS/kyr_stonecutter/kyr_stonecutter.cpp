#include "kyr_stonecutter/kyr_stonecutter.h"

namespace tarnwick::kyr_stonecutter {
namespace {

const Module module{"kyr_stonecutter"};

}  // namespace
}  // namespace tarnwick::kyr_stonecutter
