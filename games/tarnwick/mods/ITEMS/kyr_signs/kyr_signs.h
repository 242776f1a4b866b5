// Signs of many woods, on walls and on posts. What is written on them is shown by an image of letters before the board.
#pragma once
#include <map>
#include "tarnwick.h"

namespace tarnwick::kyr_signs {

// Kinds of signs, registered while the game loads: "kyr_signs:wall_signSUFFIX" and four standing forms. Without their
// module ("" or "false" = always) nothing happens.
struct Sign {
  Name module;
  const char* suffix;
  Text tile, color;  // the images are multiplied by the colour
  Text inventory_image, wield_image;
  Text description;
};
void register_sign(const Sign& sign);         // with the images of oak; no colour: "#FFFFFF"
void register_sign_custom(const Sign& sign);  // with its own images; no colour: as they are
void reregister_sign(const Sign& sign);       // these change a kind that is there
void reregister_sign_custom(const Sign& sign);
void register_sign_craft(Name module, Name wood, const std::string& suffix);
void register_hanging_sign_craft(Name module, Name wood, const std::string& suffix);

// All kinds so far. Nothing hangs yet.
struct RegisteredSigns {
  std::vector<Name> wall_signs, standing_signs, hanging_signs;
};
const RegisteredSigns& registered_signs();

// A standing sign's direction is a level of 0 to 15, in steps of 22.5 degrees: four times its byte and the offset of
// its form. Forms without an offset aren't listed.
struct RotationLevel {
  Name sign;
  int offset;
};
const std::vector<RotationLevel>& standing_rotation_levels();
int get_rotation_level(int byte, Name sign);

// What all kinds have in common.
inline constexpr Group sign_groups[] = {
    {"handy", 1}, {"axey", 1}, {"deco_block", 1}, {"material_wood", 1}, {"attached_node", 1}, {"flammable", -1}};
ItemDef wall_standard();
ItemDef standing_standard();

// Letters. An image is a square with up to four lines of up to 15 letters.
inline constexpr int SIGN_WIDTH = 115, NUMBER_OF_LINES = 4, LINE_LENGTH = 15, LINE_HEIGHT = 14, CHAR_WIDTH_ = 5;
const std::map<std::string, std::string, std::less<>>& charmap();  // the image of each letter of one or two bytes
std::vector<std::string> create_lines(std::string_view text);
std::string generate_line(std::string_view line, int ypos);
std::string generate_texture(const std::vector<std::string>& lines, Name sign, std::string_view letter_color);
std::string create_lettering(std::string_view text, Name sign, std::string_view sign_color);  // no colour: black

// Where the letters hang, seen from the sign: for walls to the north, east, south and west,
// and for each level of a post.
struct TextInfo {
  Vec delta;
  double yaw;
};
void build_signs_info();
const std::vector<TextInfo>& signtext_info_wall();
const std::vector<TextInfo>& signtext_info_standing();
const TextInfo& get_wall_signtext_info(int byte);

// The entity that shows the letters. They are drawn anew at each refresh, and every 40 seconds while there is a text.
inline constexpr double TIMER_INTERVAL = 40;
Object get_text_entity(Pos pos, bool force_remove = false);  // nothing when there is none, or none any more
// False for what is no sign. With a form's fields the text becomes theirs; a colour counts only where there is a text.
bool update_sign(
    Pos pos, const FormFields* fields = nullptr, bool force_remove = false, const std::string& text_color = "");
void destruct_sign(Pos pos);
void make_lbm();  // once all kinds are there

// Dyes and ink.
struct WoolColor {
  const char* group;
  Text color;
};
inline constexpr WoolColor kyr_wool_colors[] = {
    {"unicolor_white", "#FFFFFF"},
    {"unicolor_dark_orange", "#502A00"},
    {"unicolor_grey", "#5B5B5B"},
    {"unicolor_darkgrey", "#303030"},
    {"unicolor_blue", "#0000CC"},
    {"unicolor_dark_green", "#005000"},
    {"unicolor_green_or_lime", "#50CC00"},
    {"unicolor_violet_purple", "#5000CC"},
    {"unicolor_light_red_pink", "#FF5050"},
    {"unicolor_yellow", "#CCCC00"},
    {"unicolor_orange", "#CC5000"},
    {"unicolor_red", "#CC0000"},
    {"unicolor_cyan", "#00CCCC"},
    {"unicolor_red_violet_magenta", "#CC0050"},
    {"unicolor_black", "#000000"},
    {"unicolor_light_blue", "#5050FF"},
};
struct Dye {
  Name item;
  Text color;
};
const std::vector<Dye>& Dyes_table();  // the first one of an item counts
void register_dye(Name module, Name item, Text color);
std::string get_color_for_sign(Name item);  // "" when it is no dye
bool color_sign(Pos pos, const std::string& text_color);
bool glow_sign(Pos pos, bool remove_glow = false);  // false without a text
void show_formspec(Player player, Pos pos, const std::string& old_text);

double round(double num, int idp = 0);  // to so many decimal places

}  // namespace tarnwick::kyr_signs
