/*
 * Declares the module with the modules it needs, and runs the loaders of its parts in a fixed
 * order, from effects to brewing.
 */
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

const Module module{
    "kyr_potions", {.needs = {"hudbars", "kyr_bows", "kyr_damage", "kyr_fovapi", "kyr_gamemode"}}, [] {
      load_effects();
      load_effect_hud();
      load_effect_list();
      load_item_speed();
      load_command();
      load_splash();
      load_lingering();
      load_potion_list();
      load_bottles();
      load_brewing();
    }};

}  // namespace
}  // namespace tarnwick::kyr_potions
