#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

const Module module{"kyr_potions", {.needs = {"kyr_damage", "hudbars"}}, [] {
  load_effects();
  load_effect_hud();
  load_effect_list();
}};

}  // namespace
}  // namespace tarnwick::kyr_potions
