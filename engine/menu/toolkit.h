// What the main menu is made of: a view with tabs, a bar of buttons under it, and dialogs that stand in its place.
// Handlers answer true when the form is to be built anew, false when it stays as it is.
#pragma once
#include <optional>
#include "engine/base/closure.h"
#include "engine/client/forms.h"
#include "engine/menu/content.h"

namespace engine {

struct MenuTab {
  std::string name, caption;
  std::string (*form)();
  bool (*submit)(const FormFields&);
  void (*enter)();  // becomes current, or is shown again
  void (*leave)();  // another one becomes current, or a dialog opens
};
struct MenuButton {
  std::string name, picture, caption, tooltip;
};
std::string menu_button(double x, double y, double side, const MenuButton& button);  // as a part of a form
struct MenuView {
  std::string name;
  double width, height, header_height;
  double (*height_below)();  // of what stands under the tabs
  std::vector<MenuTab> tabs;
  MenuButton end_button;  // behind the tabs
  void (*press_end_button)();
};
void set_menu_view(MenuView view);  // hidden at first, on its first tab
void show_menu_view();
// Notes the tab in the setting "<view>_LAST". A name of no tab changes nothing.
void switch_menu_tab(const std::string& name);

struct ButtonBar {
  double x, y, width, height;
  std::string color;
  std::vector<MenuButton> buttons;
  bool (*press)(const FormFields&);
};
void show_button_bar(std::optional<ButtonBar> bar);  // in place of the former one; nothing = none

struct MenuDialog {
  std::string name;
  Closure<std::string()> form;
  Closure<bool(const FormFields&)> submit;
  Closure<void()> shown{};  // whenever it comes into view
  bool over = false;        // stands over what is shown, which isn't hidden by it
};
void open_menu_dialog(MenuDialog dialog);  // hides what is shown now
void close_menu_dialog();                  // and shows that again
void redraw_menu();                        // for what happens by itself: what somebody is typing stays
// Submits what is shown now, with one more field.
void submit_to_menu(const std::string& field, const std::string& value);
// Lets somebody find a file or a folder. Its path comes later, as the field NAME_accepted of the dialog that is shown
// now; nothing comes when they think better of it.
void open_path_dialog(const std::string& name, const std::string& title, bool folder);

// The chosen row of a list on the form that is shown; 0 = none.
int selected_row(std::string_view list);

// What is to be played when the menu closes: a world, or a game on a server.
struct StartRequest {
  int world_index = 0;
  int selected_world = 0;  // in the list of all worlds; 0 = a server
  WorldEntry world;        // the same one
  bool single_player = false;
  std::string player_name, password, address;
  int port = 0;
  std::string server_name, server_description;
  std::string login_mode;  // "login" to an account, "register" a new one, or "any" of both, as when it is ""
  std::string error;       // stands in place of the menu until somebody has read it
};
StartRequest& start_request();
void start_from_menu();
void close_menu();
void before_menu_closes(void (*call)());
void tell_in_menu(const std::string& line);     // to whoever sits before it
bool is_web_address(std::string_view address);  // http or https; others are never opened
void open_web_address(const std::string& address);
void offer_web_address(const std::string& address);  // asks first

}  // namespace engine
