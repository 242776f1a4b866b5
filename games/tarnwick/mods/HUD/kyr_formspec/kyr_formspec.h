// What the screens of the game have in common: the colour of their labels, and what lies behind the slots of items.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_formspec {

inline constexpr const char* label_color = "#313131";
inline constexpr double itemslot_border_size = 0.05;

// Form elements behind a list of so many slots. In the second layout they lie 0.25 apart, as lists are drawn in this game;
// the pictures reach beyond them by `size`.
std::string get_itemslot_bg(double x, double y, int w, int h);
std::string get_itemslot_bg_v4(double x, double y, int w, int h, double size = itemslot_border_size,
                               const std::string& texture = "kyr_formspec_itemslot.png");

}  // namespace tarnwick::kyr_formspec
