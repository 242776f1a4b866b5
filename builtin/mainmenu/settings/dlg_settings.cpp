#include "builtin/mainmenu/settings/dlg_settings.h"
#include "engine/base/text.h"

namespace mainmenu {

using namespace engine;

MenuDialog create_settings_dlg() {
  return {
      .name = "dlg_settings",
      .form = [] { return cat("size[15.5,13;true]button[0,12.2;3,0.8;back;", form_escape(S("Back")), "]"); },
      .submit = [](const FormFields& fields) {
        if (fields.has("back")) close_menu_dialog();
        return fields.has("back");
      },
  };
}

}  // namespace mainmenu
