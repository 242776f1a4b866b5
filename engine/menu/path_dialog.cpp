// Finding a file or a folder of this computer.
#include <cstdlib>
#include <filesystem>
#include <memory>
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/menu/toolkit.h"

namespace engine {
namespace {

// What the dialog remembers between its events; its form and submit functions share one of these.
struct Data {
  std::string name, title;
  bool folder;       // is to be chosen, not a file
  std::string path;  // as it stands in its field
};

// With the error code it doesn't throw: a path that is missing or can't be looked at is simply no
// folder.
bool is_folder(const std::string& path) {
  std::error_code none;
  return std::filesystem::is_directory(path, none);
}

// The folder that the list shows: the path itself or the one that it lies in.
std::string listed_folder(const Data& data) {
  return is_folder(data.path) ? data.path : std::filesystem::path(data.path).parent_path().string();
}
// The order matters, since submit() finds the clicked entry by its row: "..", then folders with a
// slash at the end, then files if one is to be chosen. Hidden names are left out.
std::vector<std::string> entries(const Data& data) {
  const std::string folder = listed_folder(data);
  std::vector<std::string> all{".."};
  for (const std::string& name : folders_in(folder))
    if (!name.starts_with('.')) all.push_back(name + "/");
  if (!data.folder)
    for (const std::string& name : files_in(folder))
      if (!name.starts_with('.')) all.push_back(name);
  return all;
}

std::string form(const Data& data) {
  std::vector<std::string> lines;
  for (const std::string& entry : entries(data)) lines.push_back(form_escape(typed_text(entry)));
  return cat("size[10,9;true]label[0.3,0.3;", form_escape(data.title), "]", "field[0.3,1;9.4,0.8;path;;",
      form_escape(data.path), "]", "text_list[0.3,2;9.4,5.6;entries;", join(lines, ","), "]",
      "button[2.5,7.9;2.4,0.8;select;", form_escape(S("Select")), "]", "button[5.1,7.9;2.4,0.8;cancel;",
      form_escape(S("Cancel")), "]");
}

// True asks for a new drawing. Cancel goes first, then a click in the list, and only then is the
// typed path considered.
bool submit(Data& data, const FormFields& fields) {
  if (fields.has("cancel")) {
    close_menu_dialog();
    return true;
  }
  const FormEvent clicked = form_event(fields["entries"]);
  if (clicked.kind == FormEvent::double_click) return false;  // its first click has led there
  // The list is read anew and may have shrunk since it was drawn, hence the check of the row.
  if (const auto all = entries(data); clicked.index >= 1 && clicked.index <= static_cast<int>(all.size())) {
    const std::filesystem::path folder(listed_folder(data)),
        entry = folder / all[static_cast<std::size_t>(clicked.index) - 1];
    // In /home/a, row 1 leads to /home. "docs/" gives /home/a/docs/, which has no file name, so
    // parent_path() takes off the slash; "x.txt" is kept as it is.
    data.path = clicked.index == 1 ? folder.parent_path() : entry.has_filename() ? entry : entry.parent_path();
    return true;
  }
  if (!fields.has("select") && !fields.has("key_enter")) return false;
  data.path = trim(fields["path"]);
  if (!file_exists(data.path)) {
    tell_in_menu(S("There is no \"$1\".", typed_text(data.path)));
    return true;
  }
  // When a file is wanted, a typed folder is opened in the list instead of accepted.
  if (is_folder(data.path) != data.folder) return true;  // its list shows what is in it
  const std::string field = data.name + "_accepted", path = data.path;
  // Closed first, because submit_to_menu() goes to whatever is on top, which must be the form
  // beneath.
  close_menu_dialog();
  submit_to_menu(field, path);
  return true;
}

}  // namespace

// Begins in the home folder, or in / without one. The choice arrives as the field `name` +
// "_accepted". As the dialog lies over the form beneath, that form is neither left nor entered
// again.
void open_path_dialog(const std::string& name, const std::string& title, bool folder) {
  const char* home = std::getenv("HOME");
  const auto data = std::make_shared<Data>(Data{name, title, folder, home && *home ? home : "/"});
  open_menu_dialog({
      .name = name,
      .form = [data] { return form(*data); },
      .submit = [data](const FormFields& fields) { return submit(*data, fields); },
      .over = true,
  });
}

}  // namespace engine
