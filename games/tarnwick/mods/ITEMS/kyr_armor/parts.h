// What the files of the module share: what a stack remembers of its looks.
#pragma once
#include "kyr_armor/kyr_armor.h"

namespace tarnwick::kyr_armor {

// Each file's own beginning, in the order in which they load.
void load_leather();
void load_protection();
void load_sets();
void load_trims();
void load_wearing();

inline constexpr const char *color_key = "kyr_armor:color", *trim_overlay_key = "kyr_armor:trim_overlay",
                            *trim_image_key = "kyr_armor:inv", *inventory_image_key = "inventory_image";

std::array<WornTexture, element_count> leather_textures();
std::string dyed(const std::string& image, const std::string& color);  // "" = as it was

}  // namespace tarnwick::kyr_armor
