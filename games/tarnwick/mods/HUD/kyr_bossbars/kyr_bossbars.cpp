#include "kyr_bossbars/kyr_bossbars.h"

namespace tarnwick::kyr_bossbars {
namespace {

const Module module{"kyr_bossbars"};

}  // namespace
}  // namespace tarnwick::kyr_bossbars
