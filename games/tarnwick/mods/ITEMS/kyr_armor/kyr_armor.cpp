/*
 * Registers the armour module, whose loading runs the five loaders of its parts, leather first and
 * wearing last.
 */
#include "kyr_armor/parts.h"

namespace tarnwick::kyr_armor {
namespace {

void load() {
  load_leather();
  load_protection();
  load_sets();
  load_trims();
  load_wearing();
}

const Module module{
    "kyr_armor", {.needs = {"tt", "kyr_enchanting", "kyr_damage", "kyr_skins", "kyr_player", "kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_armor
