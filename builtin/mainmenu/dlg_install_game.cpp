// How to install a game.
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/files.h"

namespace mainmenu {

MenuDialog create_install_game_dlg() {
  return {
      .name = "install_game",
      .form =
          [] {
            const std::string text =
                S("Put the game's folder into $1 and open the launcher anew.", project_folder() + "/games");
            // The textarea's name and label are empty, so the text is its content. It is escaped
            // because the folder's path may hold characters with a meaning in a formspec, such as
            // a semicolon or a bracket.
            return cat("size[10,4.5]textarea[0.5,0.5;9,2.7;;;", form_escape(text), "]", "button[3.5,3.4;3,0.8;ok;",
                form_escape(S("OK")), "]");
          },
      .submit =
          [](const FormFields& fields) {
            if (fields.has("ok")) close_menu_dialog();
            return fields.has("ok");
          },
  };
}

}  // namespace mainmenu
