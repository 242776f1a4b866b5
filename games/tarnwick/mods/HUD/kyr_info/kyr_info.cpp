#include "kyr_info/kyr_info.h"

namespace tarnwick::kyr_info {
namespace {

const Module module{"kyr_info"};

}  // namespace
}  // namespace tarnwick::kyr_info
