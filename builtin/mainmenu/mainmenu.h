// The launcher: the first thing that a player sees. Its parts share what stands here.
#pragma once
#include "builtin/mainmenu/serverlist.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/menu/content.h"
#include "engine/menu/filtered_list.h"
#include "engine/menu/toolkit.h"

namespace mainmenu {

using namespace engine;

constexpr double MAIN_TAB_W = 15.5, MAIN_TAB_H = 7.1, TABHEADER_H = 0.85, GAMEBAR_H = 1.25;
constexpr double GAMEBAR_OFFSET_DESKTOP = 0.375, GAMEBAR_OFFSET_TOUCH = 0.15;
double gamebar_gap();             // between the tabs and the bar of games
std::string defaulttexturedir();  // the menu's own images; ends with "/"

// Colours for every form.
constexpr const char *grey = "#AAAAAA", *blue = "#6389FF", *light_blue = "#99CCFF", *green = "#72FF63",
                     *dark_green = "#25C191", *orange = "#FF8800", *red = "#FF3300";

// Sets up the menu: for Menu's constructor.
void open_launcher();

// Worlds are told by their position in the list that is shown, or by their raw index among all worlds, which is what
// settings and the start request hold. Both count from 1; 0 = none.
struct Menudata {
  FilteredList<WorldEntry> worldlist;
  Micros dlg_create_world_closed_at = 0;                   // when Enter confirmed a new world; 0 = never
  std::optional<std::vector<server_entry>> search_result;  // of the last search for servers; nothing = all are shown
};
Menudata& menudata();

std::string menu_render_worldlist();
// The up and down keys in a list of worlds; false for any other event.
// The new world's raw index goes into that setting.
bool menu_handle_key_up_down(const FormFields& fields, std::string_view textlist, const std::string& settingname);
std::optional<std::string> menu_worldvq(int position, const std::string& key);
void menu_worldvq(int position, const std::string& key, const std::string& value);
// Settings that each world has of its own: the world's go to the engine; those that it lacks it gets from there.
void menu_worldvq_legacy(int position);
constexpr const char* last_selected_world = "mainmenu_last_selected_world";
void select_world(const std::string& settingname, int raw_index);
std::string name_of_lost_world();  // the one that was chosen last, when no world is called so any more; else ""
int selected_world_position();     // of the world that was chosen last; 0 when it isn't shown

std::string confirmation_formspec(const std::string& message, const std::string& confirm,
    const std::string& confirm_label, const std::string& cancel, const std::string& cancel_label);

MenuTab start_game_tab();
void apply_game(const GameEntry& game);
MenuDialog create_create_world_dlg();
// The neighbour is chosen once the world is gone; "" when it was the only one.
MenuDialog create_delete_world_dlg(const std::string& name, int raw_index, const std::string& neighbour);
MenuDialog create_install_game_dlg();

MenuTab join_game_tab();
// An account on a server; entry: what is known of it, if anything.
MenuDialog create_register_dialog(const std::string& address, int port, std::optional<server_entry> entry);
MenuDialog create_clientslist_dialog(const server_entry& entry);
// Fills in the start request, which start_from_menu() then follows.
void request_server(const std::string& address, int port, const server_entry* entry, const std::string& name,
    const std::string& password, const std::string& login_mode);

}  // namespace mainmenu
