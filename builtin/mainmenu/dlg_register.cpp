// A new account on a server.
#include <memory>
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/settings.h"
#include "engine/server/joining.h"

namespace mainmenu {
namespace {

// What the dialog remembers between a submit and the next form. The passwords aren't part of it,
// so both fields are empty again after an error.
struct Registration {
  std::string address;
  int port;
  std::optional<server_entry> entry;
  std::string name, error;
};

std::string form(const Registration& data) {
  const std::string& title = data.entry && !data.entry->name.empty() ? data.entry->name : data.address;
  // The cursor goes to the first field that still needs input: the password when a name is already
  // known.
  std::string form = cat("size[8,6.9;true]focus[", data.name.empty() ? "name" : "password", "]", "label[0.4,0.4;",
      form_escape(S("Joining $1", title)), "]", "field[0.4,1.4;7.2,0.8;name;", form_escape(S("Name")), ";",
      form_escape(data.name), "]", "masked_field[0.4,2.7;7.2,0.8;password;", form_escape(S("Password")), "]",
      "masked_field[0.4,4;7.2,0.8;password_again;", form_escape(S("Confirm Password")), "]");
  if (!data.error.empty()) form += cat("box[0,5;8,0.7;darkred]label[0.4,5.3;", form_escape(data.error), "]");
  return form + cat("button[0.4,5.9;3.5,0.8;register;", form_escape(S("Register")), "]",
                    "button[4.1,5.9;3.5,0.8;cancel;", form_escape(S("Cancel")), "]");
}

// The request has to be complete before start_from_menu. Without an entry from the server list,
// the favorite consists of the address and the port alone.
void join_server(const Registration& data, const std::string& password) {
  const server_entry* entry = data.entry ? &*data.entry : nullptr;
  request_server(data.address, data.port, entry, data.name, password, "register");
  serverlistmgr::add_favorite(entry ? *entry : server_entry{.address = data.address, .port = data.port});
  settings().set("name", data.name);
  settings().set("address", data.address);
  settings().set("remote_port", data.port);
  start_from_menu();
}

// Returns whether the fields were dealt with. The name is kept first, so that the next form shows
// it again whatever the checks say.
bool submit(Registration& data, const FormFields& fields) {
  data.name = fields["name"];
  data.error.clear();
  if (fields.has("register") || fields.has("key_enter")) {
    // The first check that fails gives the message; an empty error means that all have passed.
    if (data.name.empty()) data.error = S("Missing name").str();
    else if (fields["password"] != fields["password_again"]) data.error = S("Passwords do not match").str();
    else data.error = why_no_name(data.name);
    if (data.error.empty()) join_server(data, fields["password"]);
    return true;
  }
  if (!fields.has("cancel")) return false;
  close_menu_dialog();
  return true;
}

}  // namespace

MenuDialog create_register_dialog(const std::string& address, int port, std::optional<server_entry> entry) {
  // Both callbacks share this one Registration, so the error that submit stores is there when form
  // runs next. It lives as long as one of them does.
  const auto data =
      std::make_shared<Registration>(Registration{address, port, std::move(entry), settings().text("name"), ""});
  return {
      .name = "dlg_register",
      .form = [data] { return form(*data); },
      .submit = [data](const FormFields& fields) { return submit(*data, fields); },
  };
}

}  // namespace mainmenu
