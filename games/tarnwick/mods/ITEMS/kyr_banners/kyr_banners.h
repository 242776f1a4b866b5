// Banners: their colours, and the patterns painted on them, one over the other.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_banners {

struct Color {
  const char *key, *id, *description;  // the item is "kyr_banners:banner_item_ID"
  Name wool;
  const char* overlay;  // in textures
  Name dye;
  const char* word;  // in descriptions of layers
};
inline constexpr Color colors[] = {
    {"unicolor_white", "white", "White Banner", "kyr_wool:white", "#C8C8C8", "kyr_dye:white", "White"},
    {"unicolor_darkgrey", "grey", "Grey Banner", "kyr_wool:grey", "#303030", "kyr_dye:dark_grey", "Grey"},
    {"unicolor_grey", "silver", "Light Grey Banner", "kyr_wool:silver", "#5B5B5B", "kyr_dye:grey", "Light Grey"},
    {"unicolor_black", "black", "Black Banner", "kyr_wool:black", "#000000", "kyr_dye:black", "Black"},
    {"unicolor_red", "red", "Red Banner", "kyr_wool:red", "#760F15", "kyr_dye:red", "Red"},
    {"unicolor_yellow", "yellow", "Yellow Banner", "kyr_wool:yellow", "#E2b43E", "kyr_dye:yellow", "Yellow"},
    {"unicolor_dark_green", "green", "Green Banner", "kyr_wool:green", "#385833", "kyr_dye:dark_green", "Green"},
    {"unicolor_cyan", "cyan", "Cyan Banner", "kyr_wool:cyan", "#114C56", "kyr_dye:cyan", "Cyan"},
    {"unicolor_blue", "blue", "Blue Banner", "kyr_wool:blue", "#20336B", "kyr_dye:blue", "Blue"},
    {"unicolor_red_violet", "magenta", "Magenta Banner", "kyr_wool:magenta", "#B36897", "kyr_dye:magenta", "Magenta"},
    {"unicolor_orange", "orange", "Orange Banner", "kyr_wool:orange", "#B35E2E", "kyr_dye:orange", "Orange"},
    {"unicolor_violet", "purple", "Violet Banner", "kyr_wool:purple", "#764F91", "kyr_dye:violet", "Violet"},
    {"unicolor_brown", "brown", "Brown Banner", "kyr_wool:brown", "#46251A", "kyr_dye:brown", "Brown"},
    {"unicolor_pink", "pink", "Pink Banner", "kyr_wool:pink", "#C98196", "kyr_dye:pink", "Pink"},
    {"unicolor_lime", "lime", "Lime Banner", "kyr_wool:lime", "#7DA553", "kyr_dye:green", "Lime"},
    {"unicolor_light_blue", "light_blue", "Light Blue Banner", "kyr_wool:light_blue", "#5176B2", "kyr_dye:lightblue",
        "Light Blue"},
};
std::string color_reverse(Name item);  // the key of its colour; "" for what is no plain banner

// The first layer lies at the bottom. Stacks keep them in their metadata "layers".
struct Layer {
  std::string pattern, color;
};
using Layers = std::vector<Layer>;
Layers layers_of(const ItemStack& banner);
void set_layers(ItemStack& banner, const Layers& layers);
Value layers_to_value(const Layers& layers);
Layers layers_from_value(const Value& value);  // without those that can't be drawn
std::string make_banner_texture(const std::string& base_color, const Layers& layers);
// A line for each layer below the description; "" without layers.
std::string make_advanced_banner_description(const std::string& description, const Layers& layers);

// Of a banner's entity: what isn't given stays as it is.
void _set_textures(Object entity, const std::optional<std::string>& base_color, const std::optional<Layers>& layers);
std::string escape(const std::string& texture);  // so that it can stand as one image in "[combine"

}  // namespace tarnwick::kyr_banners
