// Signs of many woods, on walls and on posts.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_signs {

// Kinds of signs, registered while the game loads: "kyr_signs:wall_signSUFFIX" and four standing forms. Without their
// module ("" = always) nothing happens.
struct Sign {
  Name module;
  const char* suffix;
  Text tile, color;                 // no image: that of oak; no colour: the images as they are
  Text inventory_image, wield_image;
  Text description;
};
void register_sign_custom(const Sign& sign);
void reregister_sign_custom(const Sign& sign);  // changes one that is there
void register_sign_craft(Name module, Name wood, const std::string& suffix);
void register_hanging_sign_craft(Name module, Name wood, const std::string& suffix);
void register_dye(Name module, Name item, Text color);  // colours letters; the first one of an item counts

// The text and what shows it.
bool update_sign(Pos pos, const std::string* text = nullptr, bool renew = false, const std::string& color = "");
std::string create_lettering(std::string_view text, Name sign, std::string_view color);  // the image of up to 4 lines
std::string get_color_for_sign(Name item);      // "" when it is no dye
bool color_sign(Pos pos, const std::string& color);
bool glow_sign(Pos pos, bool remove_glow = false);
void show_formspec(Player player, Pos pos, const std::string& old_text);

}  // namespace tarnwick::kyr_signs
