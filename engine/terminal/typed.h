// What typed lines do, by the name of each line: given the words behind it, each answers what is printed.
#pragma once
#include <set>
#include <string>
#include <vector>
#include "engine/terminal/approach.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/words.h"

namespace engine::typed {

constexpr double moment = 0.1;  // s: a click takes so long, and one sees what it did

// lines.cpp
bool is_line(std::string_view word);
bool is_speech(std::string_view first_word);  // "say", or a command of the chat such as "/help"
std::set<std::string> line_names();
// As if that line had asked them about that place just now.
void ask_once_more(Player player, const std::string& line, Vec place);
// Holds the jump key as long as there is water, or a ladder when they hold the sneak key, too.
void keep_afloat(Hand& hand);
void keep_afloat(Hand& hand, Controls keys);
bool has_dived(Player player);  // deeper than who bobs at the surface
bool has_air(Player player);    // enough to stay there
void remember_dive(Player player);
bool is_kept_down_by_key(Player player);  // in water or on a ladder
bool sneaks_as_diver(Player player);      // and hasn't pressed the key again since, to build
// Also lava that would come out of the hole; "" for who can dig there.
std::string danger_of_digging(Player player, Pos pos);
// A step aside or up, where they shut a diver off from the air. False once nobody needs it.
bool makes_room(Player player);
void end_making_room(Player player);               // the jump key keeps afloat again who held it
void keep_others_afloat(const std::string& self);  // whose boat somebody has taken away under them
// Before and after a step of somebody's line: the others go on with the work of the buttons that they hold, until
// something would stop their own waiting, or until it is dangerous. Then they let go, and read why.
std::vector<Hand> begin_work_of_others(const Hand& hand, const std::string& self, double seconds);
void end_work_of_others(std::vector<Hand>& others, double seconds);
bool only_tells(std::string_view line);  // `look`, `stacks`: its answer is what it is typed for

// moving_lines.cpp
void look_again(Hand& hand);
void check_alive(Hand& hand);  // the dead neither walk nor strike
void forget_far_aim(Hand& hand);
std::string aimed(Hand& hand);
// Into a house or up a stair one sees no way from everywhere, nor what is missing on it. Goes as far as one gets.
Approach find_obstacle(Hand& hand, const Approach& done);
std::string aim(Hand& hand, Words& words);
std::string turn(Hand& hand, Words& words);
std::string told_lid(Player player);  // that keeps who is short of air from it, such as ice, and the way past it
std::string go(Hand& hand, Words& words);
std::string walk(Hand& hand, Words& words);
bool is_retreat(Player player, const std::string& line);  // "walk back 8", away from all that hisses near them
std::string keys(Hand& hand, Words& words);

// doing_lines.cpp
std::string dig(Hand& hand, Words& words);
std::string press(Hand& hand, Words& words);
std::string give(Hand& hand, Words& words);
std::string hit(Hand& hand, Words&);
std::string use(Hand& hand, Words&);
std::string place(Hand& hand, Words& words);

// carrying_lines.cpp
bool is_food(const ItemStack& stack);       // or drink
bool is_loaded(const ItemStack& stack);     // a crossbow
bool take_named(Hand& hand, Words& words);  // up to the first number: "stone 3 9 1"; false when there is no name
std::string slot(Hand& hand, Words& words);
std::string drop(Hand& hand, Words& words);
std::string move(Hand& hand, Words& words);
std::string tips(Hand& hand, Words& words);

// telling_lines.cpp
std::string lines_of(const std::vector<std::string>& lines, const char* none);
std::string node_line(Pos pos);
std::string set(Words& words);
std::string stacks(Hand& hand, Words& words);
std::string remembered(Words& words);
std::string count(Words& words);
std::string objects(Hand& hand, Words& words);
std::string hud(Hand& hand);
std::string sound_words(const std::string& name);  // "default_dig_metal" of the module "default" is "dig metal"
std::string sound_words(const Sound& sound);       // and how high it is, of a note block
std::string heard(Hand& hand);
std::string log(Words& words);
std::string picture(Hand& hand, Words& words);
std::string form(Hand& hand);

}  // namespace engine::typed
