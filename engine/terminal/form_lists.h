// The item lists of the form in view, by the names that players give them.
#pragma once
#include <string>
#include <vector>
#include "engine/client/form_parse.h"
#include "engine/terminal/hand.h"

namespace engine {

struct FormList {
  std::string name;   // that the hand takes: "node:1,2,3:main"
  std::string shown;  // "chest", and "chest2" for its other half
  std::string kind;   // "chest" for both halves
  std::string label;  // what stands above it
};
std::vector<FormList> lists_on(const std::vector<FormElement>& form, Player player);
std::string list_name(const FormElement& list, Player player);

// Without a form that names others, one's own.
std::vector<FormList> lists_in_view(Player player);
// Those in view that fit best, such as both halves of a large chest.
std::vector<FormList> lists_called(Player player, const std::string& given);
// By the name that the hand takes, also when the form doesn't show it. Throws std::runtime_error with the names of
// those in view when there is none.
std::string list_called(Player player, const std::string& given);
std::string names_of_lists(Player player);  // "chest, main"

// Who has last looked up a recipe turns back to the page that shows what they carry.
void turn_to_pockets(Hand& hand);
void move_in_pockets(Hand& hand, int from, int to);  // from slot to slot

}  // namespace engine
