// What the files of the module share.
#pragma once
#include "kyr_signs/kyr_signs.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_signs {

// A standing sign's direction is a level of 0 to 15, in steps of 22.5 degrees: the form is its rest by 4.
struct Form { std::string suffix; bool on_wall; int turn; };
const Form* form_of(Name sign);              // nothing for what is no sign
Name form_name(const std::string& suffix, int turn);
const std::vector<Name>& all_signs();

// Where the text hangs in front of the board.
struct TextPlace { Vec offset; double yaw; };
TextPlace text_place(const Node& sign, const Form& form);
void add_text(Pos pos, const Node& sign, const Form& form);

Answer rightclick(Pos pos, const Node& sign, Object clicker, ItemStack& stack);
void destruct_sign(Pos pos);
const kyr_util::Logger& logs();

void load_text();     // the entity that shows the text
void load_editing();

inline constexpr const char* color_key = "kyr_signs:text_color";
inline constexpr const char* glow_key = "kyr_signs:glowing_sign";
inline constexpr int glow_level = 6;

}  // namespace tarnwick::kyr_signs
