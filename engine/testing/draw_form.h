// Forms as text, in play and in the main menu.
#pragma once
#include "engine/client/form_parse.h"

namespace engine {

// A line for each thing on the form: from the top left to the bottom right, or in its own order with a number before
// each that takes input. Only item lists need the player.
enum class DrawStyle { by_place, numbered };
std::string draw_form(const std::vector<FormElement>& form, DrawStyle style, Player player = {});

}  // namespace engine
