/*
 * Runs the main menu: its view with tabs, the dialogs on top and the form that results from them.
 * Input comes through Menu, is filled into the current form and goes to the error message, the
 * last dialog or the view, in that order; then the form is drawn anew. All state is in open_menu,
 * between begin_keeping() in Menu's constructor and end_keeping(). The build function must set a
 * view with at least one tab before anything is drawn.
 */
#include <algorithm>
#include <memory>
#include <stdexcept>
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/menu/jobs.h"
#include "engine/menu/menu.h"

namespace engine {
namespace {

struct OpenMenu {
  MenuView view;
  // Counts from 0, while the tab header in the form counts from 1.
  std::size_t tab = 0;
  std::optional<ButtonBar> bar;
  // Shared, so that a dialog whose function is running survives being closed by it.
  std::vector<std::shared_ptr<MenuDialog>> dialogs;  // the last one is shown
  StartRequest request;
  std::vector<FormElement> form;
  std::vector<std::string> told;
  void (*at_end)() = nullptr;
  bool open = true, starts = false;
};
PerGame<OpenMenu> open_menu;

MenuTab& current_tab() { return open_menu->view.tabs[open_menu->tab]; }

std::string error_form() {
  return cat("size[10,4]textarea[0.5,0.5;9,2.2;;;", form_escape(open_menu->request.error), "]",
      "button[3.5,3;3,0.8;ok;", form_escape(S("OK")), "]");
}

// Each button is a square, 0.1 from the edges of its own square of the bar's height. A bar at x =
// 0 with height 1 has buttons of side 0.8 at 0.1, 1.1 and 2.1.
std::string bar_form(const ButtonBar& bar) {
  std::string form = cat("box[", bar.x, ",", bar.y, ";", bar.width, ",", bar.height, ";", bar.color, "]");
  double x = bar.x + 0.1;
  for (const MenuButton& b : bar.buttons) {
    form += menu_button(x, bar.y + 0.1, bar.height - 0.2, b);
    x += bar.height;
  }
  return form;
}

std::vector<FormElement> view_form() {
  const MenuView& view = open_menu->view;
  std::vector<std::string> captions;
  for (const MenuTab& tab : view.tabs) captions.push_back(form_escape(tab.caption));
  std::vector<FormElement> form = parse_form(cat("size[", view.width, ",",
      view.header_height + view.height + view.height_below(), "]", "tabheader[0,0;", view.name, ";",
      join(captions, ","), ";", open_menu->tab + 1, "]",
      menu_button(view.width - view.header_height, 0, view.header_height, view.end_button)));
  // A tab lays out its form from its own top, so everything moves down by the header: with a
  // header of 1, y = 2 becomes 3. The button bar below isn't moved; its place counts from the top
  // of the whole form.
  for (FormElement& e : parse_form(current_tab().form())) {
    e.y += view.header_height;
    form.push_back(std::move(e));
  }
  if (open_menu->bar) std::ranges::move(parse_form(bar_form(*open_menu->bar)), std::back_inserter(form));
  return form;
}

// Builds the form from scratch, so what was typed is lost unless a handler kept it or the caller
// enters it again.
void draw() {
  OpenMenu& s = *open_menu;
  if (!s.request.error.empty()) s.form = parse_form(error_form());
  else s.form = s.dialogs.empty() ? view_form() : parse_form(s.dialogs.back()->form());
  translate_form(s.form, own_language());
}

void show_dialog() {
  // A copy of the pointer, since `shown` may close the dialog.
  const std::shared_ptr<MenuDialog> dialog = open_menu->dialogs.back();
  if (dialog->shown) dialog->shown();
}

bool submit_to_view(const FormFields& fields) {
  OpenMenu& s = *open_menu;
  if (const std::string* tab = fields.find(s.view.name)) {
    // What isn't a number becomes 0, which is no tab, and nothing is switched.
    const auto number = read_whole(*tab).value_or(0);
    if (number >= 1 && number <= std::ssize(s.view.tabs))
      switch_menu_tab(s.view.tabs[static_cast<std::size_t>(number) - 1].name);
    return true;
  }
  if (fields.has(s.view.end_button.name)) {
    s.view.press_end_button();
    return true;
  }
  // The bar comes before the tab, which gets only what nobody above it took.
  if (s.bar && s.bar->press(fields)) return true;
  return current_tab().submit(fields);
}

void submit(const FormFields& fields) {
  OpenMenu& s = *open_menu;
  // Comes before the handlers, so that selected_row() already tells them the new choice.
  enter_into_form(s.form, fields);
  bool changed = true;
  if (!s.request.error.empty()) {
    // While an error is shown, nothing but "ok" has an effect; dialogs and tabs don't get the
    // fields.
    if (fields.has("ok")) s.request.error.clear();
  } else if (!s.dialogs.empty()) {
    const std::shared_ptr<MenuDialog> dialog = s.dialogs.back();  // may close itself
    changed = dialog->submit(fields);
  } else {
    changed = submit_to_view(fields);
  }
  // A handler may have closed the menu, and then nothing is drawn. A new error is shown even if
  // the handler reported no change.
  if (s.open && (changed || !s.request.error.empty())) draw();
}

// A second call does nothing, so the first one decides whether a game starts. The call set by
// before_menu_closes() runs while the menu still counts as open.
void close(bool and_start) {
  OpenMenu& s = *open_menu;
  if (!s.open) return;
  if (s.at_end) s.at_end();
  s.open = false;
  s.starts = and_start;
}

}  // namespace

// The tooltip belongs to the button by its name, so names must differ within a form.
std::string menu_button(double x, double y, double side, const MenuButton& b) {
  return cat("image_button[", x, ",", y, ";", side, ",", side, ";", form_escape(b.picture), ";", form_escape(b.name),
      ";", form_escape(b.caption), "]tooltip[", form_escape(b.name), ";", form_escape(b.tooltip), "]");
}

// Doesn't enter the first tab: that is left to show_menu_view(), or to switch_menu_tab(), which
// leaves the first tab before it enters another.
void set_menu_view(MenuView view) {
  open_menu->view = std::move(view);
  open_menu->tab = 0;
}
void show_menu_view() { current_tab().enter(); }
// An unknown name changes nothing. The old tab is left before the new one is entered, and the new
// one is already current by then. For a view "main" the choice is kept in the setting "main_LAST".
void switch_menu_tab(const std::string& name) {
  OpenMenu& s = *open_menu;
  const auto tab = std::ranges::find(s.view.tabs, name, &MenuTab::name);
  if (tab == s.view.tabs.end()) return;
  current_tab().leave();
  s.tab = static_cast<std::size_t>(tab - s.view.tabs.begin());
  settings().set(s.view.name + "_LAST", name);
  tab->enter();
}
void show_button_bar(std::optional<ButtonBar> bar) { open_menu->bar = std::move(bar); }

void open_menu_dialog(MenuDialog dialog) {
  // The tab is left only for the first dialog; those opened on top of it find the tab left
  // already. A dialog that lies over the tab doesn't make it leave.
  if (open_menu->dialogs.empty() && !dialog.over) current_tab().leave();
  open_menu->dialogs.push_back(std::make_shared<MenuDialog>(std::move(dialog)));
  show_dialog();
}
// Needs an open dialog. What comes to light is entered or shown again, except after a dialog that
// only lay over it.
void close_menu_dialog() {
  const bool over = open_menu->dialogs.back()->over;
  open_menu->dialogs.pop_back();
  if (over) return;
  if (open_menu->dialogs.empty()) current_tab().enter();
  else show_dialog();
}
void submit_to_menu(const std::string& field, const std::string& value) {
  // Drawn first, because a dialog may just have closed and the fields must be those of the form
  // now on top.
  draw();
  FormFields fields = fill_in(open_menu->form, {});
  fields.set(field, value);
  submit(fields);
}
void redraw_menu() {
  // Taken before the drawing, which replaces the form, and entered again after it.
  const FormFields typed = fill_in(open_menu->form, {});
  draw();
  enter_into_form(open_menu->form, typed);
}

// 0 when the form has no such list.
int selected_row(std::string_view list) {
  const auto found = std::ranges::find_if(open_menu->form, [&](const FormElement& e) { return e.name == list; });
  return found == open_menu->form.end() ? 0 : found->chosen;
}

StartRequest& start_request() { return open_menu->request; }
void start_from_menu() { close(true); }
void close_menu() { close(false); }
// Holds one call; a later one replaces it.
void before_menu_closes(void (*call)()) { open_menu->at_end = call; }
void tell_in_menu(const std::string& line) { open_menu->told.push_back(line); }
bool is_web_address(std::string_view address) {
  return address.starts_with("https://") || address.starts_with("http://");
}
// Tells the address to the player instead of opening it. Any other kind of address is dropped
// without a word.
void open_web_address(const std::string& address) {
  if (is_web_address(address)) tell_in_menu(cat("Web page: ", typed_text(address)));
}
void offer_web_address(const std::string& address) {
  if (!is_web_address(address)) return;
  open_menu_dialog({
      .name = "open_web_address",
      .form =
          [address] {
            return cat("size[10,4]label[0.5,0.5;", form_escape(S("Open this web page?")), "]",
                "textarea[0.5,1;9,1.5;;;", form_escape(typed_text(address)), "]", "button[0.5,3;3,0.8;open;",
                form_escape(S("Open")), "]", "button[6.5,3;3,0.8;cancel;", form_escape(S("Cancel")), "]");
          },
      .submit =
          [address](const FormFields& fields) {
            if (fields.has("open")) open_web_address(address);
            else if (!fields.has("cancel")) return false;
            close_menu_dialog();
            return true;
          },
      .over = true,
  });
}

Menu::Menu(void (*build)(), const std::string& error) {
  begin_keeping();
  try {
    open_menu->request.error = error;
    build();
    draw();
  } catch (...) {
    // A constructor that throws gets no destructor call, so the keeping must end here.
    end_keeping();
    throw;
  }
}
Menu::~Menu() { end_keeping(); }

const std::vector<FormElement>& Menu::form() const { return open_menu->form; }

// Enter closes no form here; what it does is up to the handler.
void Menu::press(const std::vector<std::pair<std::string, std::string>>& pressed) {
  FormFields fields = fill_in(open_menu->form, pressed);
  // Taken out so that handlers don't see it.
  std::erase_if(fields.all, [](const auto& field) { return field.first == "quit"; });
  // Handlers learn of Enter in a text field through "key_enter", just as from key("enter").
  if (!fields.enter().empty()) fields.set("key_enter", "true");
  submit(fields);
}
// Changes the form without telling any handler. A field for which enter() doesn't give its name
// back is refused before anything is entered.
void Menu::type(const std::string& field, const std::string& text) {
  const FormFields typed = fill_in(open_menu->form, {{field, text}});
  if (typed.enter() != field) throw std::runtime_error(cat(field, " is no text field"));
  enter_into_form(open_menu->form, typed);
}
void Menu::key(const std::string& name) {
  FormFields fields = fill_in(open_menu->form, {});
  fields.set("key_" + name, "true");
  submit(fields);
}
// Takes away one layer at a time: the error, then the last dialog, then the menu itself, after
// which nothing is drawn.
void Menu::close() {
  OpenMenu& s = *open_menu;
  if (!s.request.error.empty()) s.request.error.clear();
  else if (!s.dialogs.empty()) close_menu_dialog();
  else return close_menu();
  draw();
}

void Menu::full_screen_changed() { draw(); }
// Without engine:: this would call itself for ever.
bool Menu::jobs_run() const { return engine::jobs_run(); }
bool Menu::wait(double seconds) { return hand_over_results(seconds); }

bool Menu::is_open() const { return open_menu->open; }
bool Menu::starts() const { return open_menu->starts; }
std::vector<std::string> Menu::told() {
  // Emptied as it is read, so each line is told once.
  std::vector<std::string> lines = std::exchange(open_menu->told, {});
  for (std::string& line : lines) line = translate(line, own_language());
  return lines;
}

}  // namespace engine
