/*
 * Draws a searchable list of pages beside the settings of the chosen page, and carries out what
 * the player does there. form() makes the whole text from an OpenSettings; submit() changes that
 * state or the settings, and the next form shows the result. The components of a page are built
 * when the form first needs them and dropped whenever a change could alter which ones are shown.
 * Reset buttons are known only by the position of their component, so drawing and submitting must
 * count alike.
 */
#include "builtin/mainmenu/settings/dlg_settings.h"
#include "builtin/mainmenu/game_theme.h"
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/settings/pages.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/menu/device.h"

namespace mainmenu {
namespace {

// scroll_factor is the length that one step of a scrollbar moves; scrolled() needs it both for the
// area and for the bar's range.
constexpr double scroll_factor = 0.1, gap = 0.25, row = 0.82, list_top = 1.25;
// icons_width holds both icons beside a component: the second starts at 0.7 and ends at 1.2, which
// leaves 0.2 free.
constexpr double icon = 0.5, icons_width = 1.4, search_button = 0.75;

struct Sizes {
  // scrollbar and list are widths.
  double width, height, scrollbar, list;
};
constexpr Sizes normal{15.5, 12, 0.4, 4.25}, with_touch{16.5, 9, 0.6, 4.5};

struct SettingsDialog {
  bool toggle = false;
};
PerGame<SettingsDialog> settings_dialog;

struct OpenSettings {
  std::string page_id, query;  // page_id: "" = none
  // What stands on the current page. Nothing: it is yet to be built.
  std::optional<std::vector<std::shared_ptr<const Component>>> components;
  int leftscroll = 0, rightscroll = 0;

  // For a page newly opened: texts typed on the old one are forgotten and the right side starts at
  // its top. The list on the left keeps its position, so a click on a page doesn't make it jump.
  void go_to(const std::string& page) {
    page_id = page;
    components.reset();
    typed_texts().clear();
    rightscroll = 0;
  }
  // An empty text brings all pages back and opens the first that has something to show. When
  // nothing is found, page_id becomes empty and the right side stays blank.
  void search(const std::string& text) {
    query = text;
    leftscroll = 0;
    go_to(update_filtered_pages(text));
  }
};

// Headings wait for something that stands under them.
std::vector<std::shared_ptr<const Component>> build_page_components(const Page& page) {
  std::vector<std::shared_ptr<const Component>> components;
  const auto add = [&](Component component) {
    components.push_back(std::make_shared<Component>(std::move(component)));
  };
  // Points into page.content, which stays unchanged meanwhile.
  const Heading* waiting = nullptr;
  const auto add_heading = [&] {
    // exchange() clears waiting, so a heading comes out once, before the first item shown under
    // it.
    if (waiting) add(heading(std::exchange(waiting, nullptr)->text));
  };
  for (const PageItem& item : page.content) {
    if (const auto* title = std::get_if<Heading>(&item)) {
      // Replaces a heading that still waits: nothing under that one was shown, so it is dropped.
      waiting = title;
    } else if (const auto* key = std::get_if<std::string>(&item)) {
      const SettingEntry* setting = get_setting_info(*key);
      if (!setting) throw std::runtime_error(cat("Unknown setting: ", *key));
      if (check_requirements(*key, setting->requires_)) {
        add_heading();
        add(setting_component(*setting));
      }
    } else {
      const auto& made = std::get<std::shared_ptr<const Component>>(item);
      // made may be null, as shadows_component() shows; such an item is passed over.
      if (made && check_requirements(made->id, made->requires_)) {
        add_heading();
        components.push_back(made);
      }
    }
  }
  return components;
}

// What stands in an area is so high as needed; when that is too much, a scrollbar comes beside it.
struct Area {
  const char* name;
  double x, y, width, height, scrollbar;
};
// position counts in steps of the scrollbar. Content 20 high in an area of 12 hides 8, which gives
// a maximum of 80 steps; ceil() keeps the last bit within reach. Content lower than the area gets
// no scrollbar.
std::string scrolled(const Area& a, const std::string& content, double needed, int position) {
  const std::string form = cat("scroll_area[", a.x, ",", a.y, ";", a.width, ",", a.height, ";", a.name, ";vertical;",
      scroll_factor, "]", content, "scroll_area_end[]");
  if (needed < a.height) return form;
  return form + cat("scrollbar_options[min=0;max=", std::ceil((needed - a.height) / scroll_factor), "]", "scrollbar[",
                    a.x + a.width, ",", a.y, ";", a.scrollbar, ",", a.height, ";vertical;", a.name, ";", position, "]");
}

std::string picture_button(
    double x, double y, double side, const std::string& name, const char* picture, const std::string& tip) {
  return cat("image_button[", x, ",", y, ";", side, ",", side, ";", form_escape(defaulttexturedir()), picture, ";",
      name, ";]", "tooltip[", name, ";", form_escape(tip), "]");
}

std::string page_list(const OpenSettings& data, const Sizes& size) {
  const std::string current = data.page_id.empty() ? "accessibility" : data.page_id;
  std::string rows, section;
  double y = 0;
  for (const Page& page : filtered_pages()) {
    // A label comes only where the section changes, so pages of one section must stand together.
    // section starts empty, so pages without one get no label. With Accessibility at y = 0, a
    // section after it has its label row at 0.82 and its first page at 1.64.
    if (page.section != std::exchange(section, page.section)) {
      rows += cat("label[0.1,", y + row / 2, ";", form_escape(colored("yellow", page.section)), "]");
      y += row;
    }
    const std::string place = cat("0,", y, ";", size.list, ",", row);
    rows += cat("box[", place, ";", page.id == current ? "#467832" : "#00000000", "]style[page_", page.id,
        ";border=false]", "button[", place, ";page_", page.id, ";", form_escape(page.title), "]");
    y += row;
  }
  if (filtered_pages().empty()) rows = cat("label[0.1,0.41;", form_escape(S("No results")), "]");
  return scrolled(
      {"leftscroll", gap, list_top, size.list, size.height - list_top, size.scrollbar}, rows, y, data.leftscroll);
}

std::string icons(const Component& component, int position, double x, double height) {
  // Centers the icons on the component: a height of 0.8 gives 0.15, while one below the icon's own
  // 0.5 gives 0.
  const double y = (std::max(height, icon) - icon) / 2;
  std::string form;
  if (component.setting && settings().has(component.setting->name)) {
    const std::string& usual = component.setting->default_;
    const std::string tip =
        usual.empty() ? S("Reset setting to default").str() : S("Reset setting to default ($1)", usual);
    // submit_to_components() looks for this name with its own count of positions.
    form += picture_button(x, y, icon, cat("reset_", position), "settings_reset.png", tip);
  }
  if (!component.info_text.empty()) {
    const std::string place = cat(x + 0.7, ",", y, ";", icon, ",", icon);
    form += cat("image[", place, ";", form_escape(defaulttexturedir()), "settings_info.png]", "tooltip[", place, ";",
        form_escape(component.info_text), "]");
  }
  return form;
}

std::string settings_pane(OpenSettings& data, const Sizes& size) {
  const Page* page = filtered_page(data.page_id);
  // Built only when missing, so later forms reuse the components until go_to() or a change drops
  // them. Without a page they stay missing and the pane is empty.
  if (!data.components && page) data.components = build_page_components(*page);
  // What the list, both scrollbars and the gaps leave over. With the normal sizes left is 5.025
  // and width 9.825, so the right scrollbar ends at 15.25, one gap before the edge.
  const double left = size.list + 0.375 + size.scrollbar,
               width = size.width - size.list - 0.375 - 2 * size.scrollbar - gap;
  std::string rows;
  double y = gap;
  int position = 0;
  if (data.components)
    for (const auto& component : *data.components) {
      // Counts each component, headings too, and starts at 1, just as submit_to_components() does.
      ++position;
      const double room = width - gap - (component->full_width ? 0 : icons_width);
      auto [form, height] = component->form(std::min(room, component->max_w.value_or(room)));
      const std::string beside = icons(*component, position, width - icons_width, height);
      if (!beside.empty()) height = std::max(height, icon);
      rows += cat("group[0,", y, "]", form, beside, "group_end[]");
      // A component without height takes no gap either.
      if (height > 0) y += height + gap;
    }
  return scrolled({"rightscroll", left, 0, width, size.height, size.scrollbar}, rows, y, data.rightscroll);
}

std::string form(OpenSettings& data) {
  const Sizes& size = settings().flag("touch_gui", false) ? with_touch : normal;
  // The field and its two buttons together are as wide as the list with its scrollbar: 3.15 + 2 *
  // 0.75 = 4.65 with the normal sizes.
  const double field = size.list + size.scrollbar - 2 * search_button, beside = gap + field;
  std::string form = cat("size[", size.width, ",", size.height + 1, ";true]bgcolor[#00000000]box[0,0;", size.width, ",",
      size.height, ";#0000008c]", "field[", gap, ",", gap, ";", field, ",", search_button, ";search_query;;",
      form_escape(data.query), "]", "field_close_on_enter[search_query;false]",
      picture_button(beside, gap, search_button, "search", "search.png", S("Search").str()),
      picture_button(beside + search_button, gap, search_button, "search_clear", "clear.png", S("Clear").str()),
      page_list(data, size), settings_pane(data, size), "button[0,", size.height + 0.2, ";3,0.8;back;",
      form_escape(S("Back")), "]");
  // A front end may keep a form that has the same text, with what was entered into it.
  if (settings_dialog->toggle = !settings_dialog->toggle; settings_dialog->toggle) form += ' ';
  return form;
}

// Elsewhere the program writes them at its end. This system may never let it come to that.
void write_settings_early() {
  if (menu_device().platform == "Android") settings().write();
}

// For changes that can make whole pages come or go. The page stays open, with its scroll position
// and typed texts, if it is still in the list; otherwise the best one left is opened.
void regenerate_page_list(OpenSettings& data) {
  const std::string suggested = update_filtered_pages(data.query);
  data.components.reset();
  if (!filtered_page(data.page_id)) {
    data.leftscroll = 0;
    data.go_to(suggested);
  }
}

void after_setting_change(OpenSettings& data, const Component& component) {
  write_settings_early();
  // This setting decides the "touchscreen" fact, on which the contents of pages can depend. For
  // others it is enough to build the current page again, which checks its requirements anew.
  if (component.setting && component.setting->name == "touch_controls") regenerate_page_list(data);
  else data.components.reset();
}

bool submit_to_components(OpenSettings& data, const FormFields& fields) {
  if (!data.components) return false;
  const auto components = *data.components;  // a handler may open a dialog and so build them anew
  int position = 0;
  for (const auto& component : components) {
    ++position;
    const bool handled = component->submit && component->submit(fields);
    // The first component that takes the fields, or whose reset button was pressed, ends the
    // search: one call makes at most one change.
    if (!handled && !(component->setting && fields.has(cat("reset_", position)))) continue;
    if (!handled) settings().remove(component->setting->name);
    // The form is about to be made anew, so texts in the fields of other settings are kept for it.
    // The changed setting's own text is dropped below, so that its field shows the value now in
    // force.
    for (const auto& other : components)
      if (const std::string* text = other->setting ? fields.find(other->setting->name) : nullptr)
        typed_texts()[other->setting->name] = *text;
    if (component->setting) typed_texts().erase(component->setting->name);
    after_setting_change(data, *component);
    return true;
  }
  return false;
}

bool submit(OpenSettings& data, const FormFields& fields) {
  // Positions and query are taken first, whatever else happened, because the next form is drawn
  // from them.
  if (fields.has("leftscroll")) data.leftscroll = form_event(fields["leftscroll"]).index;
  if (fields.has("rightscroll")) data.rightscroll = form_event(fields["rightscroll"]).index;
  data.query = fields["search_query"];
  if (fields.has("back")) {
    close_menu_dialog();
    return true;
  }
  for (const char* key : {"show_technical_names", "show_advanced"}) {
    if (!fields.has(key)) continue;
    settings().set(key, fields[key] == "true");
    write_settings_early();
    // Compared as a string_view, since == on two char pointers would compare addresses and not
    // letters. This flag decides whether the advanced pages are listed.
    if (key == std::string_view("show_advanced")) regenerate_page_list(data);
    return true;
  }
  if (fields.has("search") || fields.enter() == "search_query") {
    data.search(data.query);
    return true;
  }
  if (fields.has("search_clear")) {
    data.search("");
    return true;
  }
  for (const auto& [field, value] : fields.all)
    if (field.starts_with("page_") && is_page(field.substr(5))) {
      data.go_to(field.substr(5));
      return true;
    }
  return submit_to_components(data, fields);
}

}  // namespace

MenuDialog create_settings_dlg() {
  // Must come before search(), which can only filter pages that have been built.
  build_pages();
  const auto data = std::make_shared<OpenSettings>();
  data->search("");
  return {
      .name = "dlg_settings",
      .form = [data] { return form(*data); },
      .submit = [data](const FormFields& fields) { return submit(*data, fields); },
      .shown = [] { mm_game_theme::set_engine(true); },
  };
}

}  // namespace mainmenu
