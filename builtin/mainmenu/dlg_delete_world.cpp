// The question before a world is deleted.
#include "builtin/mainmenu/mainmenu.h"

namespace mainmenu {

MenuDialog create_delete_world_dlg(const std::string& name, int raw_index) {
  return {
      .name = "delete_world",
      .form =
          [name] {
            return confirmation_formspec(S("Delete World \"$1\"?", name), "world_delete_confirm", S("Delete").str(),
                "world_delete_cancel", S("Cancel").str());
          },
      .submit =
          [raw_index](const FormFields& fields) {
            if (fields.has("world_delete_confirm")) {
              if (const WorldEntry* world = menudata().worldlist.raw_entry(raw_index))
                start_request().error = delete_world(*world);
              menudata().worldlist.refresh();
            } else if (!fields.has("world_delete_cancel")) {
              return false;
            }
            close_menu_dialog();
            return true;
          },
  };
}

}  // namespace mainmenu
