#include "wex_projectile/wex_projectile.h"

namespace tarnwick::wex_projectile {
namespace {

const Module module{"wex_projectile"};

}  // namespace
}  // namespace tarnwick::wex_projectile
