#include "kyr_mobspawners/kyr_mobspawners.h"

namespace tarnwick::kyr_mobspawners {
namespace {

const Module module{"kyr_mobspawners"};

}  // namespace
}  // namespace tarnwick::kyr_mobspawners
