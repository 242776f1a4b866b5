// Luck: what is drawn for a lucky player comes out a little better.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_luck {

double get_luck(const std::string& player);  // the sum of the modifiers; 0 = neither lucky nor unlucky
// Of the same name the last one counts. They last until the game ends: who gives one gives it again.
void apply_luck_modifier(const std::string& player, Name modifier, double amount);
void remove_luck_modifier(const std::string& player, Name modifier);

}  // namespace tarnwick::kyr_luck
