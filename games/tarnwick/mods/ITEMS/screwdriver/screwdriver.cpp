#include "screwdriver/screwdriver.h"

namespace tarnwick::screwdriver {
namespace {

const Module module{"screwdriver"};

}  // namespace
}  // namespace tarnwick::screwdriver
