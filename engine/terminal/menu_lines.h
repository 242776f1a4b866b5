// What is typed before the main menu.
#pragma once
#include "engine/menu/menu.h"
#include "engine/terminal/editor.h"

namespace engine {

// Does one typed line; answers what is new and the form as it then is. Throws std::runtime_error when it can't be done.
std::string menu_line(Menu& menu, const std::string& line);
std::string draw_menu(Menu& menu);
// What Tab offers: lines first, then what stands on the menu.
Completion complete_menu_line(const Menu& menu, std::string_view before_cursor);
bool asks_for_password(const Menu& menu);

}  // namespace engine
