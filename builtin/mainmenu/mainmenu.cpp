/*
 * Opens the launcher, keeps its list of worlds and offers what its tabs and dialogs share.
 * open_launcher prepares servers and games, then init_globals sets up the list, the look and the
 * view with its tabs. Worlds have two numbers: a position in the list as filtered by game, and a
 * raw index in the whole list; 0 stands for none in both. The selected world is kept in the
 * settings as a raw index and a name, and the functions here turn these back into a position.
 */
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/async_event.h"
#include "builtin/mainmenu/game_theme.h"
#include "builtin/mainmenu/pkgmgr.h"
#include "builtin/mainmenu/settings/dlg_settings.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"

namespace mainmenu {
namespace {

struct OpenedMenu {
  Menudata menudata;
};
PerGame<OpenedMenu> opened_menu;

bool comes_before(const WorldEntry& a, const WorldEntry& b) {
  // Names that differ only in case, such as "Abc" and "abc", are equal in the first part; the
  // exact name then settles their order.
  return std::pair(lower(a.name), a.name) < std::pair(lower(b.name), b.name);
}

// The switches show what the world says, if it says anything.
void configure_selected_world_params(int position) {
  // There must be a world at `position`, as the result of entry() is used unchecked. A key that
  // the world lacks leaves its setting alone.
  const auto config = pkgmgr::get_worldconfig(menudata().worldlist.entry(position)->path);
  for (const char* key : {"creative_mode", "enable_damage"})
    if (const auto value = config.find(key); value != config.end()) settings().set(key, value->second);
}

void init_globals() {
  start_request().world_index = 0;
  menudata().worldlist = FilteredList<WorldEntry>({
      .source = all_worlds,
      .id = [](const WorldEntry& world) { return world.name; },
      .fits = [](const WorldEntry& world, const std::string& game) { return world.gameid == game; },
      .before = comes_before,
  });
  mm_game_theme::init();
  mm_game_theme::set_engine();
  set_menu_view({
      .name = "maintab",
      .width = MAIN_TAB_W,
      .height = MAIN_TAB_H,
      .header_height = TABHEADER_H,
      .height_below = [] { return gamebar_gap() + GAMEBAR_H; },
      .tabs = {start_game_tab(), join_game_tab()},
      .end_button = {"open_settings", defaulttexturedir() + "setting.png", "", S("Settings").str()},
      .press_end_button = [] { open_menu_dialog(create_settings_dlg()); },
  });
  // The last tab is restored once the view has its tabs, and before it is shown.
  if (const std::string last = settings().text("maintab_LAST"); last != "local") switch_menu_tab(last);
  show_menu_view();
}

}  // namespace

double gamebar_gap() { return settings().flag("touch_gui", false) ? GAMEBAR_OFFSET_TOUCH : GAMEBAR_OFFSET_DESKTOP; }
// Ends in a slash, so callers append the file's name directly.
std::string defaulttexturedir() { return project_folder() + "/textures/base/pack/"; }
Menudata& menudata() { return opened_menu->menudata; }

void open_launcher() {
  init_async();
  common_update_cached_supp_proto();
  serverlistmgr::init();
  pkgmgr::reload_games();
  init_globals();
}

// Each name is escaped before joining, because a comma separates the rows: "a,b" would otherwise
// become two and shift all later positions.
std::string menu_render_worldlist() {
  std::vector<std::string> names;
  const auto& worlds = menudata().worldlist;
  for (int i = 1; i <= worlds.size(); ++i) names.push_back(form_escape(typed_text(worlds.entry(i)->name)));
  return join(names, ",");
}

// A world's number changes when others come or go, so its name counts, also once no world is called so any more.
void select_world(const std::string& settingname, int raw_index) {
  // Without such a world the number is stored all the same, but the name becomes empty.
  const WorldEntry* world = menudata().worldlist.raw_entry(raw_index);
  settings().set(settingname, raw_index);
  settings().set(settingname + "_name", world ? world->name : "");
}
int selected_world_position() {
  // A stored name decides alone, even if its world is gone. The number counts only when there is
  // no name, and text that isn't a number gives 0.
  const auto& worlds = menudata().worldlist;
  const std::string name = settings().text(cat(last_selected_world, "_name"));
  if (!name.empty()) return worlds.position(worlds.raw_index_of(name));
  return worlds.position(static_cast<int>(read_whole(settings().text(last_selected_world)).value_or(0)));
}

// Returns the stored name if no world bears it, and "" if the world exists or no name is stored.
std::string name_of_lost_world() {
  const std::string name = settings().text(cat(last_selected_world, "_name"));
  return menudata().worldlist.raw_index_of(name) ? "" : name;
}

// Down on the last world goes to the first one; up on the first one stays there.
bool menu_handle_key_up_down(const FormFields& fields, std::string_view textlist, const std::string& settingname) {
  const bool up = fields.has("key_up");
  if (!up && !fields.has("key_down")) return false;
  const auto& worlds = menudata().worldlist;
  // With no row selected, either key leads to position 1. With three worlds, down leads from 2 to
  // 3 and from 3 to 1.
  const int old = selected_row(textlist);
  int position = 1;
  if (up && old > 1) position = old - 1;
  if (!up && old > 0 && old < worlds.size()) position = old + 1;
  // In an empty list the key still counts as handled, but the selection stays.
  if (!worlds.entry(position)) return true;
  select_world(settingname, worlds.raw_index(position));
  configure_selected_world_params(position);
  return true;
}

// No value comes back both for a missing world and for a missing key.
std::optional<std::string> menu_worldvq(int position, const std::string& key) {
  const WorldEntry* world = menudata().worldlist.entry(position);
  return world ? Settings(world->path + "/world.vq").get(key) : std::nullopt;
}
// Loads the world's whole file, changes one key and writes it back; a failure is only logged.
void menu_worldvq(int position, const std::string& key, const std::string& value) {
  const WorldEntry* world = menudata().worldlist.entry(position);
  if (!world) return;
  Settings file(world->path + "/world.vq");
  file.set(key, value);
  if (!file.write()) log_error("Failed to write world config file");
}

// Brings world and settings into line, with the world's own value first. If it has creative_mode
// but no enable_damage, the former goes into the settings, and the latter is copied from there
// into world.vq. A key that neither has is left out.
void menu_worldvq_legacy(int position) {
  if (!menudata().worldlist.entry(position)) return;
  for (const char* key : {"creative_mode", "enable_damage", "server_announce"}) {
    if (const auto own = menu_worldvq(position, key)) settings().set(key, *own);
    else if (const auto usual = settings().get(key)) menu_worldvq(position, key, *usual);
  }
}

// `confirm` and `cancel` are the names of the fields that the dialog's submit asks for. They go in
// unescaped and must be free of formspec characters, unlike the message and the labels.
std::string confirmation_formspec(const std::string& message, const std::string& confirm,
    const std::string& confirm_label, const std::string& cancel, const std::string& cancel_label) {
  return cat("size[8,2.5;true]label[0.5,0.5;", form_escape(message), "]style[", confirm, ";bgcolor=red]",
      "button[0.5,1.5;2.5,0.5;", confirm, ";", form_escape(confirm_label), "]", "button[5,1.5;2.5,0.5;", cancel, ";",
      form_escape(cancel_label), "]");
}

}  // namespace mainmenu
