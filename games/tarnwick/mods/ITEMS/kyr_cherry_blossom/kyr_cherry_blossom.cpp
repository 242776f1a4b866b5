#include "kyr_cherry_blossom/kyr_cherry_blossom.h"

namespace tarnwick::kyr_cherry_blossom {
namespace {

const Module module{"kyr_cherry_blossom"};

}  // namespace
}  // namespace tarnwick::kyr_cherry_blossom
