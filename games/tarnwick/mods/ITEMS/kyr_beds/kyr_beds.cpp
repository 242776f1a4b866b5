#include "kyr_beds/kyr_beds.h"

namespace tarnwick::kyr_beds {
namespace {

const Module module{"kyr_beds"};

}  // namespace
}  // namespace tarnwick::kyr_beds
