#include "corvel/corvel.h"

namespace tarnwick::corvel_ {
namespace {

const Module module{"corvel"};

}  // namespace
}  // namespace tarnwick::corvel_
