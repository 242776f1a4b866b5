#include "hudbars/hudbars.h"

namespace tarnwick::hb {
namespace {

const Module module{"hudbars"};

}  // namespace
}  // namespace tarnwick::hb
