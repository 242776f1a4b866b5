#include "kyr_experience/kyr_experience.h"

namespace tarnwick::kyr_experience {
namespace {

const Module module{"kyr_experience"};

}  // namespace
}  // namespace tarnwick::kyr_experience
