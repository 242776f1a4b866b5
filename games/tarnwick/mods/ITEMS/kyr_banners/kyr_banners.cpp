#include "kyr_banners/kyr_banners.h"

namespace tarnwick::kyr_banners {
namespace {

const Module module{"kyr_banners"};

}  // namespace
}  // namespace tarnwick::kyr_banners
