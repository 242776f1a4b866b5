#include "kyr_torches/kyr_torches.h"

namespace tarnwick::kyr_torches {
namespace {

const Module module{"kyr_torches"};

}  // namespace
}  // namespace tarnwick::kyr_torches
