// What the screens of the game have in common: the colour of their labels, and what lies behind the slots of items.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_formspec {

inline constexpr const char* label_color = "#313131";
inline constexpr double itemslot_border_size = 0.05;

// Form elements behind a list of so many slots. In the second layout they lie 0.25 apart, as lists are drawn in this
// game; the pictures reach beyond them by `size`.
std::string get_itemslot_bg(double x, double y, int w, int h);
std::string get_itemslot_bg_v4(double x, double y, int w, int h, double size = itemslot_border_size,
    const std::string& texture = "kyr_formspec_itemslot.png");

// The screens of containers: 11.75 wide and, with one grid of 27 slots, 10.425 high.
std::string container_form(Text title, double height = 10.425);  // its beginning
std::string label(double x, double y, Text text);
// A list with what lies behind it. The place is "context", "current_player", ...; the first slot counts from 0.
std::string slots(const std::string& place, Name list, double x, double y, int w, int h, int first = 0,
    double border = itemslot_border_size);
// The lower half: what the player carries.
std::string player_slots(double height = 10.425);

}  // namespace tarnwick::kyr_formspec
