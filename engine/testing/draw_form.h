// Forms as text, in play and in the main menu.
#pragma once
#include "engine/client/form_parse.h"

namespace engine {

// A line for each thing on the form: from the top left to the bottom right, or in its own order with a number before
// each that takes input. Only item lists need the player.
enum class DrawStyle { by_place, numbered };
std::string draw_form(const std::vector<FormElement>& form, DrawStyle style, Player player = {});
// What the numbers stand for. Scroll areas show all that is in them, so their scrollbars have none.
std::vector<const FormElement*> numbered_fields(const std::vector<FormElement>& form);

// Of a drop-down with more choices the numbered form shows only the chosen one; there the line "tips" lists them.
constexpr std::size_t most_choices = 12;

}  // namespace engine
