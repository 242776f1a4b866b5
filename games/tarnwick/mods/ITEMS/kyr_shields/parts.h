// What the files of the module share.
#pragma once
#include "kyr_shields/kyr_shields.h"

namespace tarnwick::kyr_shields {

ItemStack held_in(Player player, Hand hand);
void load_items();

// The shield that is seen on an arm. It goes when it hangs on nobody.
void load_entity();
void show(Player player, Hand hand, Hand blocking);
void lower(Player player);  // both
void hide(Player player);

}  // namespace tarnwick::kyr_shields
