// Who is on a server.
#include "builtin/mainmenu/mainmenu.h"

namespace mainmenu {

// The form keeps its own copy of the entry, as it is drawn after this function has returned.
MenuDialog create_clientslist_dialog(const server_entry& entry) {
  return {
      .name = "dlg_clients_list",
      .form =
          [entry] {
            // Each name is escaped before the commas are put in, so a comma within a name doesn't
            // split it.
            std::vector<std::string> names;
            for (const std::string& name : entry.clients_list) names.push_back(form_escape(name));
            // The server's name is escaped twice: here for the rich text, below for the form.
            const std::string heading =
                S("This is the list of clients connected to\n$1", cat("<b>", rich_escape(entry.name), "</b>"));
            return cat("size[6,9.5]rich_text[0,0;6,1.5;;", form_escape(cat("<center>", heading, "</center>")), "]",
                "text_list[0.5,1.5;5,6.8;clients;", join(names, ","), "]button[1.5,8.5;3,0.8;ok;", form_escape(S("OK")),
                "]");
          },
      .submit =
          [](const FormFields& fields) {
            if (fields.has("ok")) close_menu_dialog();
            return fields.has("ok");
          },
  };
}

}  // namespace mainmenu
