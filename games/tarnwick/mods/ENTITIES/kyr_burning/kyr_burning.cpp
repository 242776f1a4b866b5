#include "kyr_burning/kyr_burning.h"

namespace tarnwick::kyr_burning {
namespace {

const Module module{"kyr_burning"};

}  // namespace
}  // namespace tarnwick::kyr_burning
