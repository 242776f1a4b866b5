#include "kyr_portals/kyr_portals.h"

namespace tarnwick::kyr_portals {
namespace {

const Module module{"kyr_portals"};

}  // namespace
}  // namespace tarnwick::kyr_portals
