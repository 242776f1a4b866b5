/*
 * Registers the module and, when it loads, runs the loaders of its four parts in turn.
 */
#include "kyr_end/parts.h"

namespace tarnwick::kyr_end {
namespace {

void load() {
  load_chorus_plant();
  load_crystal();
  load_end_blocks();
  load_ender_eye();
}

const Module module{
    "kyr_end", {.needs = {"kyr_core", "doc", "kyr_stonecutter", "kyr_util", "kyr_luck", "kyr_worlds"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_end
