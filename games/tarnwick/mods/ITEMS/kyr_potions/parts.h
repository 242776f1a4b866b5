// The files of the module, in the order in which they load, and what they share.
#pragma once
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_potions {

void load_effects();      // giving, steps, saving
void load_effect_hud();   // hearts, icons, the absorption bar
void load_effect_list();  // what each effect does

// The player's screen.
void potions_init_icons(Player player);  // when they join
void potions_set_hud(Player player);     // after every change of their effects
void show_time(Player player, const EffectValues& values);

}  // namespace tarnwick::kyr_potions
