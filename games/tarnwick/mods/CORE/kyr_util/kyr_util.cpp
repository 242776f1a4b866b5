/*
 * Declares the module `kyr_util`, which needs `kyr_init`.
 */
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_util {
namespace {

const Module module{"kyr_util", {.needs = {"kyr_init"}}};

}  // namespace
}  // namespace tarnwick::kyr_util
