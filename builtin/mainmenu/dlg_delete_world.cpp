// The question before a world is deleted.
#include "builtin/mainmenu/mainmenu.h"

namespace mainmenu {

// `raw_index` finds the world to delete, while `neighbour` is the name of the world to select once
// it is gone.
MenuDialog create_delete_world_dlg(const std::string& name, int raw_index, const std::string& neighbour) {
  return {
      .name = "delete_world",
      .form =
          [name] {
            return confirmation_formspec(S("Delete World \"$1\"?", name), "world_delete_confirm", S("Delete").str(),
                "world_delete_cancel", S("Cancel").str());
          },
      .submit =
          [raw_index, neighbour](const FormFields& fields) {
            if (fields.has("world_delete_confirm")) {
              auto& worlds = menudata().worldlist;
              const WorldEntry* world = worlds.raw_entry(raw_index);
              if (world) start_request().error = delete_world(*world);
              // Settled before the refresh, as `world` points into the list that is about to
              // change.
              const bool is_deleted = world && start_request().error.empty();
              worlds.refresh();
              // The neighbour is looked up by name only after the refresh: if raw world 2 of 3
              // goes, the former 3 may be 2.
              if (is_deleted) select_world(last_selected_world, worlds.raw_index_of(neighbour));
            } else if (!fields.has("world_delete_cancel")) {
              return false;
            }
            close_menu_dialog();
            return true;
          },
  };
}

}  // namespace mainmenu
