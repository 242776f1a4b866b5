#include "kyr_bows/kyr_bows.h"

namespace tarnwick::kyr_bows {
namespace {

const Module module{"kyr_bows"};

}  // namespace
}  // namespace tarnwick::kyr_bows
