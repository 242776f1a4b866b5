// What tests of the launcher need.
#pragma once
#include <algorithm>
#include <cstdlib>
#include "builtin/mainmenu/mainmenu.h"
#include "engine/menu/menu.h"
#include "engine/testing/test_folder.h"

namespace mainmenu {

// A user's folders and some installed games, by their ids and what their game.conf says.
struct House {
  explicit House(std::initializer_list<std::pair<const char*, const char*>> games) {
    // The environment belongs to the whole process, so the House made last decides where user data
    // and games are looked for.
    for (const char* variable : {"GAMES_ROOT", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"})
      setenv(variable, std::string(folder).c_str(), 1);
    for (const auto& [id, conf] : games) add(cat("games/", id, "/game.conf"), conf);
  }
  void add(const std::string& file, std::string_view text) const {
    const std::string path = cat(std::string(folder), "/", file);
    // The folders above the file are made first, as write_file fails without them.
    make_folder(path.substr(0, path.rfind('/')));
    write_file(path, text);
  }
  void add_world(const char* name, const char* conf) const { add(cat("voxel-games/worlds/", name, "/world.vq"), conf); }
  // A missing file reads as "", the same as an empty one.
  std::string world(const char* name, const char* file = "world.vq") const {
    return read_file(cat(std::string(folder), "/voxel-games/worlds/", name, "/", file)).value_or("");
  }
  TestFolder folder;
};

inline bool shows(const Menu& menu, std::string_view field) {
  return std::ranges::count(menu.form(), field, &FormElement::name) > 0;
}
// Copies the message before closing it with "ok", since the press may change the request. With no
// error the menu isn't touched.
inline std::string error_of(Menu& menu) {
  const std::string error = start_request().error;
  if (!error.empty()) menu.press("ok");
  return plain_text(error);
}

}  // namespace mainmenu
