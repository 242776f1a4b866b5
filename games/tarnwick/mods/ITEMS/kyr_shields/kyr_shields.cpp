#include "kyr_shields/kyr_shields.h"

namespace tarnwick::kyr_shields {
namespace {

const Module module{"kyr_shields"};

}  // namespace
}  // namespace tarnwick::kyr_shields
