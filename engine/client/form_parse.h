// The text of a form taken apart, for those who draw forms and fill them in. doc/forms.md lists the elements.
#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "engine/client/forms.h"

namespace engine {

// What a part means, the element's row in the table says; those that it has no member for are only in `parts`.
struct FormElement {
  std::string type;                // "button"
  std::vector<std::string> parts;  // all of them, as they stand between the semicolons but without escapes
  double x = 0, y = 0, w = 0, h = 0;
  std::string name;                              // of its field; "" = it has none
  std::string text;                              // what stands on it or beside it
  std::string picture;                           // texture or item
  std::string value;                             // what its field holds at first
  std::vector<std::string> items;                // lines, cells, tabs
  int chosen = 0;                                // from 1; 0 = none
  const std::string& part(std::size_t i) const;  // "" when it isn't there
};

// Never fails: what makes no sense is left out, with a warning in the log. Elements in a group or a
// scroll area get their place in the form, unscrolled.
std::vector<FormElement> parse_form(std::string_view text);

// The open form as its player sees it, else the inventory form: behind the prefix, the placeholders filled with what
// the node remembers, every text in the player's language.
std::vector<FormElement> visible_form(Player player);

bool takes_input(const FormElement& element);
// Its fields hold what was sent from them before.
void enter_into_form(std::vector<FormElement>& form, const FormFields& sent);
// All its texts in a language.
void translate_form(std::vector<FormElement>& form, const std::string& language);

// What a client sends when somebody changes or presses these fields, in this order: what all fields of the form hold,
// "quit" when it closes, and the field in which Enter was pressed when no button was. Buttons need no value. Lines,
// tabs and drop-downs are chosen by their text or number. Throws std::runtime_error
// when the form has no such field or choice.
using Pressed = std::vector<std::pair<std::string, std::string>>;
FormFields fill_in(const std::vector<FormElement>& form, const Pressed& pressed);
// Whether that is only text, in a form with a text area: Enter begins a new line there, and a button sends it all.
bool is_only_typed(const std::vector<FormElement>& form, const Pressed& pressed);

}  // namespace engine
