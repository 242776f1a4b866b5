// How forms end. One ends once, and its module hears of it by a "quit" among the fields: when the player leaves it,
// clicks at the world, dies or goes, when another form takes its place, and when a module closes it. One shown again
// goes on.
#pragma once
#include "engine/client/forms.h"

namespace engine {

bool is_form_open(Player player, const std::string& name);

// Every form that ends, those of nodes and the inventory ("") too, whatever the handlers of `on_form` answer. The
// "quit" follows, so that an answer to it may open the next form.
extern Callbacks<void(Player, const std::string& form)> on_form_closed;

}  // namespace engine
