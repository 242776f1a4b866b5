// Forms as text, in play and in the main menu.
#pragma once
#include <map>
#include <set>
#include "engine/client/form_parse.h"
#include "engine/terminal/words.h"

namespace engine {

// A line for each thing on the form, in its own order, with a number before each that takes input. In play one also
// reads what is seen on pictures, and how recipes lie; only there item lists need the player.
enum class DrawStyle { play, menu };
std::string draw_form(const std::vector<FormElement>& form, DrawStyle style, Player player = {});

// The lines of a drawn form that weren't there before, each with the heading above it. All when most of them are new.
std::string changed_part(const std::string& before, const std::string& now);

// Fields by their numbers; a number that is itself the name of a field stands for no other one. Scroll areas show all
// that is in them, so their scrollbars have none.
std::map<int, const FormElement*> numbered_fields(const std::vector<FormElement>& form);
// The name of the field that somebody calls by its number, its name or what stands on it;
// what was given when there is none.
std::string field_called(const std::vector<FormElement>& form, const std::string& given);
std::string words_on_field(const std::vector<FormElement>& form, const std::string& name);
// For those who call one that isn't there: "there is 1 OK, 2 Cancel".
std::string things_to_press(const std::vector<FormElement>& form);
// All that can be pressed, with the tabs and the rows of lists.
std::set<std::string> names_to_press(const std::vector<FormElement>& form);
// What a person enters, each field with its value: "3", "recipe book", "1 Ann 2 red".
// A tab is called by what stands on it.
std::vector<std::pair<std::string, std::string>> fields_entered(const std::vector<FormElement>& form, Words& words);
// Who chooses a row and presses a button has clicked twice.
std::vector<Pressed> clicks_on(const std::vector<FormElement>& form, Pressed fields);

// Of a drop-down with more choices the numbered form shows only the chosen one; there the line "tips" lists them.
constexpr std::size_t most_choices = 12;

}  // namespace engine
