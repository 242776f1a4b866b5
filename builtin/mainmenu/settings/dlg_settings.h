// The settings dialog: the player browses, searches and changes the program's settings. A change counts at once.
#pragma once
#include "engine/menu/toolkit.h"

namespace mainmenu {

engine::MenuDialog create_settings_dlg();  // for open_menu_dialog

}  // namespace mainmenu
