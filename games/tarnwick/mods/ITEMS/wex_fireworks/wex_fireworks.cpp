#include "wex_fireworks/wex_fireworks.h"

namespace tarnwick::wex_fireworks {
namespace {

const Module module{"wex_fireworks"};

}  // namespace
}  // namespace tarnwick::wex_fireworks
