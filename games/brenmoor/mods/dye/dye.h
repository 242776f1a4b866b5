// The colours of the game. Other modules make one of their things in each of them.
#pragma once
#include "brenmoor.h"

namespace brenmoor::dye {

// The item is "dye:" and the name, its colour group "color_" and the name.
struct Dye {
  const char *name, *description;
};
inline constexpr Dye dyes[] = {
    {"white", "White"},
    {"grey", "Grey"},
    {"dark_grey", "Dark Grey"},
    {"black", "Black"},
    {"violet", "Violet"},
    {"blue", "Blue"},
    {"cyan", "Cyan"},
    {"dark_green", "Dark Green"},
    {"green", "Green"},
    {"yellow", "Yellow"},
    {"brown", "Brown"},
    {"orange", "Orange"},
    {"red", "Red"},
    {"magenta", "Magenta"},
    {"pink", "Pink"},
};

}  // namespace brenmoor::dye
