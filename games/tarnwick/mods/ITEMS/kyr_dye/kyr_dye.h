// The sixteen dyes, and the groups by which recipes take any dye of a colour.
#pragma once
#include "kyr_bone_meal/kyr_bone_meal.h"

namespace tarnwick::kyr_dye {

// Coloured blocks: the end of their names, the colour's word in descriptions, its dye and its own group.
struct Color {
  const char *id, *word;
  Name dye, group;
};
inline constexpr Color colors[] = {
    {"white", "White", "kyr_dye:white", "unicolor_white"},
    {"grey", "Grey", "kyr_dye:dark_grey", "unicolor_darkgrey"},
    {"silver", "Light Grey", "kyr_dye:grey", "unicolor_grey"},
    {"black", "Black", "kyr_dye:black", "unicolor_black"},
    {"red", "Red", "kyr_dye:red", "unicolor_red"},
    {"yellow", "Yellow", "kyr_dye:yellow", "unicolor_yellow"},
    {"green", "Green", "kyr_dye:dark_green", "unicolor_dark_green"},
    {"cyan", "Cyan", "kyr_dye:cyan", "unicolor_cyan"},
    {"blue", "Blue", "kyr_dye:blue", "unicolor_blue"},
    {"magenta", "Magenta", "kyr_dye:magenta", "unicolor_red_violet"},
    {"orange", "Orange", "kyr_dye:orange", "unicolor_orange"},
    {"purple", "Purple", "kyr_dye:violet", "unicolor_violet"},
    {"brown", "Brown", "kyr_dye:brown", "unicolor_dark_orange"},
    {"pink", "Pink", "kyr_dye:pink", "unicolor_light_red"},
    {"lime", "Lime", "kyr_dye:green", "unicolor_green"},
    {"light_blue", "Light Blue", "kyr_dye:lightblue", "unicolor_light_blue"},
};

inline constexpr const char* basecolors[] = {
    "white", "grey", "black", "magenta", "blue", "cyan", "green", "yellow", "orange", "red", "brown"};
inline constexpr const char* excolors[] = {
    "white", "grey", "darkgrey", "black", "violet", "blue", "cyan", "green", "yellow", "orange", "red", "red_violet"};

Name unicolor_to_dye(Name group);  // "unicolor_red" -> "kyr_dye:red"; "" for what is no such group

// Bone meal used to be a dye. These lead to its own module, and the log says so.
void add_bone_meal_particle(
    Pos pos, const kyr_bone_meal::Sparkle& own = {}, std::source_location caller = std::source_location::current());
void register_on_bone_meal_apply(kyr_bone_meal::Apply f, std::source_location caller = std::source_location::current());

}  // namespace tarnwick::kyr_dye
