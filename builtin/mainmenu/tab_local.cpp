// "Start Game": choose a game, and one of its worlds to play.
#include "builtin/mainmenu/game_theme.h"
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/pkgmgr.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"

namespace mainmenu {
namespace {

// The release of the Enter key that made a world must not start it.
constexpr Micros ignore_double_click_for = 200'000;

// The names a game.conf may force. enable_server passes here whether on or off, but
// play_selected_world refuses to start a world whose game forces it on.
constexpr const char* valid_disabled_settings[] = {"enable_damage", "creative_mode", "enable_server"};

// For new worlds each game has its own. Those of a chosen world are that world's.
void change_switches(const std::string& old_game, const std::string& game) {
  // Each switch with its value for a game that has none stored yet. Going from game a to b with
  // creative mode on and no world chosen stores creative_mode_a as true, then creative_mode
  // becomes creative_mode_b, or false.
  constexpr std::pair<const char*, bool> switches[] = {{"creative_mode", false}, {"enable_damage", true}};
  // Position 0 means that no world is chosen. It must be asked while the list still shows the old
  // game's worlds, so apply_game calls this before it filters.
  const bool are_for_new_worlds = !selected_world_position();
  for (const auto& [name, usual] : switches) {
    if (are_for_new_worlds) settings().set(cat(name, "_", old_game), settings().flag(name, usual));
    settings().set(name, settings().flag(cat(name, "_", game), usual));
  }
}

// Not just a question: where the remembered game is missing, the one chosen instead is stored as
// menu_last_game. Gives nullptr when no game is installed, which callers must expect.
const GameEntry* current_game() {
  if (const GameEntry* last = pkgmgr::find_by_gameid(settings().text("menu_last_game"))) return last;
  const auto& games = pkgmgr::games();
  if (games.empty()) return nullptr;
  // "trialbox" in first place gives way to the second game, if there is one. Alone it is taken.
  const GameEntry* first = &games[games[0].id == "trialbox" && games.size() > 1 ? 1 : 0];
  settings().set("menu_last_game", first->id);
  return first;
}

// What a game decides for all its worlds: "name" forces a setting off, "!name" on.
std::map<std::string, bool> get_disabled_settings(const GameEntry* game) {
  std::map<std::string, bool> forced;
  // Callers pass on what find_by_gameid gave them, which is null for a world whose game isn't
  // installed. Nothing is forced then.
  if (!game) return forced;
  for (const std::string& item : split(Settings(game->path + "/game.conf").text("disabled_settings"), ",")) {
    // "!enable_damage, creative_mode" gives enable_damage true and creative_mode false. Blanks go
    // before the "!" is looked for, so "! enable_damage" keeps its inner blank and is logged as
    // invalid. Of a name given twice the later one counts.
    std::string name(trim(item));
    const bool on = name.starts_with('!');
    if (on) name.erase(0, 1);
    if (std::ranges::count(valid_disabled_settings, name)) forced[name] = on;
    else log_error("Invalid disabled setting in game.conf: ", name);
  }
  return forced;
}

// Without an icon the game's id stands on its button, cut into lines.
std::string button_caption(const GameEntry& game) {
  if (!game.menuicon_path.empty()) return "";
  const std::string& id = game.id;
  // "trialbox" becomes "trial" over "box". The size is asked first because substr throws when it
  // starts beyond the end, as it would for an id of three letters. The third line takes all that
  // is left, however long.
  std::string caption = id.substr(0, 5) + "\n" + (id.size() > 5 ? id.substr(5, 5) : "");
  if (id.size() > 10) caption += "\n" + id.substr(10);
  return caption;
}

// Finds the game by the button name that singleplayer_refresh_gamebar made from its id; both must
// build it alike. False leaves the press to others.
bool game_buttonbar_button_handler(const FormFields& fields) {
  for (const GameEntry& game : pkgmgr::games()) {
    if (!fields.has("game_btnbar_" + game.id)) continue;
    apply_game(game);
    return true;
  }
  return false;
}

void singleplayer_refresh_gamebar() {
  // An empty bar replaces one that may still be there from before the last game was removed.
  if (pkgmgr::games().empty()) return show_button_bar({});
  ButtonBar bar{
      .x = 0,
      .y = MAIN_TAB_H + TABHEADER_H + gamebar_gap(),
      .width = MAIN_TAB_W,
      .height = GAMEBAR_H,
      .color = "#000000",
      .press = game_buttonbar_button_handler,
  };
  for (const GameEntry& game : pkgmgr::games())
    bar.buttons.push_back({"game_btnbar_" + game.id, game.menuicon_path, button_caption(game), game.title});
  show_button_bar(std::move(bar));
}

// Stands in for the whole tab while current_game finds nothing. Its button's name, game_install,
// is the one main_button_handler waits for.
std::string no_game_form() {
  const std::string text = cat("<center>",
      S("This is a platform for making games, and many different ones can be played on it."), "\n",
      S("It comes with no game by default."), "\n", S("You need to install a game before you can create a world."),
      "</center>");
  return cat("rich_text[1,1;13.5,3.7;;", form_escape(text), "]", "button[5.75,5;4,0.8;game_install;",
      form_escape(S("Install a game")), "]");
}

std::string start_game_form() {
  const GameEntry* game = current_game();
  if (!game) return no_game_form();
  menudata().worldlist.refresh();  // somebody may have copied a world into the folder
  const int selected = selected_world_position();
  const WorldEntry* world = menudata().worldlist.entry(selected);
  // The chosen world decides whose rules hold. Its game may be gone, and then game is null and no
  // switch is hidden.
  if (world) game = pkgmgr::find_by_gameid(world->gameid);
  const auto forced = get_disabled_settings(game);
  const std::string whose = world ? S("In \"$1\" and new worlds:", world->name) : S("In new worlds:").str();
  std::string form;
  double y = 0.5;
  // A forced switch is left out and takes no room: y moves on by 0.5 only for one that is shown.
  // The heading comes with the first of them, so with both forced it is missing too.
  const auto add_switch = [&](const char* setting, const char* name, Text label) {
    if (forced.contains(setting)) return;
    if (form.empty()) form = cat("label[0.4,0.1;", form_escape(whose), "]");
    form += cat("checkbox[0.4,", y, ";", name, ";", form_escape(label), ";", settings().flag(setting, false), "]");
    y += 0.5;
  };
  add_switch("creative_mode", "cb_creative_mode", S("Creative Mode"));
  add_switch("enable_damage", "cb_enable_damage", S("Enable Damage"));
  return form +
         cat("label[5.25,0.3;", form_escape(S("Select World:")), "]", "text_list[5.25,0.6;9.9,4.3;sp_worlds;",
             menu_render_worldlist(), ";", selected, "]", "button[5.25,5.1;3,0.8;world_delete;",
             form_escape(S("Delete")), "]", "button[8.5,5.1;3,0.8;world_create;", form_escape(S("New")), "]",
             "button[8.5,6.1;3,0.8;how;", form_escape(S("How to Play")), "]", "button[11.75,6.1;3.4,0.8;play;",
             form_escape(S("Play Game")), "]");
}

void play_selected_world() {
  // The row counts within the filtered list, the raw index within all worlds. The start request
  // needs the latter, since the filter may change.
  const int selected = menudata().worldlist.raw_index(selected_row("sp_worlds"));
  start_request().selected_world = selected;
  const WorldEntry* world = menudata().worldlist.raw_entry(selected);
  if (!world) {
    start_request().error = S("No world created or selected!").str();
    return;
  }
  const GameEntry* game = pkgmgr::find_by_gameid(world->gameid);
  if (game) settings().set("menu_last_game", game->id);
  const auto forced = get_disabled_settings(game);
  // Only "!enable_server" stops the start. Forced off, it is applied with the others below.
  if (const auto server = forced.find("enable_server"); server != forced.end() && server->second) {
    start_request().error = "Setting 'enable_server' cannot be force-enabled! The game.conf needs to be fixed.";
    return;
  }
  // Must happen before the start, so that the game finds the forced values in the settings.
  for (const auto& [name, on] : forced) settings().set(name, on);
  start_request().world = *world;
  start_request().single_player = true;
  start_from_menu();
}

// Somebody may have renamed or deleted its folder. Nothing must happen to another world in its place.
bool tells_that_world_is_gone(const FormFields& fields) {
  // Two cases: the chosen row is still listed but its folder is missing, or no row is chosen any
  // more and a press needs one. Other presses without a world pass. The name is copied, as refresh
  // may do away with the entry, and the choice is cleared so that the next press can't hit a
  // neighbour.
  auto& worlds = menudata().worldlist;
  const WorldEntry* world = worlds.entry(selected_row("sp_worlds"));
  std::string name;
  if (world) name = file_exists(world->path) ? "" : world->name;
  else if (fields.has("play") || fields.has("key_enter") || fields.has("world_delete")) name = name_of_lost_world();
  if (name.empty()) return false;
  start_request().error = S("The world \"$1\" isn't there any more.", name);
  worlds.refresh();
  select_world(last_selected_world, 0);
  return true;
}

// Both places need it: the settings for the form and for new worlds, the world's own file for the
// chosen one.
void store_switch(const char* setting, const std::string& value) {
  settings().set(setting, value);
  menu_worldvq(selected_row("sp_worlds"), setting, value);
}

void open_delete_dialog() {
  const int position = selected_row("sp_worlds");
  const auto& worlds = menudata().worldlist;
  const WorldEntry* world = worlds.entry(position);
  if (!world) return;
  // The world to choose afterwards: the next one, or for the last the one before. Of three worlds,
  // 1 gives 2 and 3 gives 2. A single world has none, and the name stays empty. A name still fits
  // when the positions have moved up.
  const WorldEntry* neighbour = worlds.entry(position < worlds.size() ? position + 1 : position - 1);
  open_menu_dialog(create_delete_world_dlg(world->name, worlds.raw_index(position), neighbour ? neighbour->name : ""));
}

// A game may have a page of its own on the web. Its address is a setting.
void show_how_to_play() {
  const GameEntry* game = current_game();
  if (!game) return;
  const std::string address = settings().text("how_to_play_" + game->id);
  if (address.empty())
    tell_in_menu(
        S("Press \"play\", then type \"help\". The file README.md takes you through the first minutes.").str());
  else open_web_address(address);
}

// True means dealt with. The order counts: buttons that need no world come first, then the keys
// that move through the list, then the check for a lost world, before anything touches one.
bool main_button_handler(const FormFields& fields) {
  Menudata& data = menudata();
  if (fields.has("how")) {
    show_how_to_play();
    return true;
  }
  if (fields.has("game_install")) {
    open_menu_dialog(create_install_game_dlg());
    return true;
  }
  if (fields.has("world_create")) {
    // Forgets when the dialog was last closed, so that only the closing still to come can hold
    // back a double click.
    data.dlg_create_world_closed_at = 0;
    open_menu_dialog(create_create_world_dlg());
    return true;
  }
  if (menu_handle_key_up_down(fields, "sp_worlds", last_selected_world)) return true;
  if (tells_that_world_is_gone(fields)) return true;
  const FormEvent in_list = form_event(fields["sp_worlds"]);
  if (in_list.kind != FormEvent::none) {
    const int position = selected_row("sp_worlds");
    menu_worldvq_legacy(position);
    // A mere change of row ends here. A double click goes on, with that world's switches already
    // loaded, to the start below.
    if (in_list.kind == FormEvent::changed && data.worldlist.entry(position)) {
      select_world(last_selected_world, data.worldlist.raw_index(position));
      return true;
    }
  }
  // The value is needed and not just the field's presence, because unticking sends the field as
  // well.
  if (const std::string* on = fields.find("cb_creative_mode")) {
    store_switch("creative_mode", *on);
    return true;
  }
  if (const std::string* on = fields.find("cb_enable_damage")) {
    store_switch("enable_damage", *on);
    return true;
  }
  const bool double_click = in_list.kind == FormEvent::double_click;
  if (fields.has("play") || double_click || fields.has("key_enter")) {
    // With the dialog closed at 1,000,000, a double click at 1,150,000 is dropped and one at
    // 1,250,000 starts the world. A dropped one sets the time to 0, which means no recent closing,
    // so the next one counts at once.
    const Micros closed_at = data.dlg_create_world_closed_at;
    if (double_click && closed_at && processor_time() - closed_at <= ignore_double_click_for)
      data.dlg_create_world_closed_at = 0;
    else play_selected_world();
    return true;
  }
  if (fields.has("world_delete")) {
    open_delete_dialog();
    return true;
  }
  return false;
}

// apply_game also filters the worlds and loads the switches, so the tab's first form already fits
// the game. Without any game the engine's own look is set.
void enter_start_game() {
  if (const GameEntry* game = current_game()) apply_game(*game);
  else mm_game_theme::set_engine();
  singleplayer_refresh_gamebar();
}
// Undoes what entering did to shared state: the world list loses its filter and the bar of games
// goes away.
void leave() {
  menudata().worldlist.filter({});
  show_button_bar({});
}

}  // namespace

// The switches show the settings of the chosen world, else those of the row that is still on the screen or
// of the last one. What that one doesn't say begins anew: what was chosen for another game doesn't count.
void apply_game(const GameEntry& game) {
  // Must come before the next line overwrites the old id, and before the filter changes the
  // worlds. For the same game again the switches stay as they are.
  if (const std::string before = settings().text("menu_last_game"); before != game.id) change_switches(before, game.id);
  settings().set("menu_last_game", game.id);
  menudata().worldlist.refresh();  // a folder may have another name by now
  menudata().worldlist.filter(game.id);
  mm_game_theme::set_game(game);
  // Where no world is chosen, the switches are for new ones, and not those of some other world.
  if (const int position = selected_world_position()) menu_worldvq_legacy(position);
}

// Ties the tab together: entering applies the game and shows its bar, the form is drawn from the
// settings and the world list, presses go to main_button_handler, and leaving clears filter and
// bar.
MenuTab start_game_tab() {
  return {"local", S("Start Game").str(), start_game_form, main_button_handler, enter_start_game, leave};
}

}  // namespace mainmenu
