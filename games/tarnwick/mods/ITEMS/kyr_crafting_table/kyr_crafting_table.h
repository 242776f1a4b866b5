// The crafting table widens the player's own grid to 3x3.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_crafting_table {

std::string formspec();  // the same for everybody
void show_crafting_form(Player player, const BelongsTo& of = {});

}  // namespace tarnwick::kyr_crafting_table
