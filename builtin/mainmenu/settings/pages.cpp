/*
 * Arranges the described settings into pages and picks those that fit a search and the present
 * state of the program. build_pages() does the first part once: it reads the entries, makes the
 * pages and then adds components, notes and labels. update_filtered_pages() does the second as
 * often as needed, working on copies so that the full pages survive each search. Pages name
 * settings by key, and get_setting_info() finds the entry. Requirements are checked at each call,
 * since settings change while the dialog is open.
 */
#include "builtin/mainmenu/settings/pages.h"
#include "builtin/mainmenu/settings/languages.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/menu/device.h"

namespace mainmenu {
namespace {

struct SettingPages {
  bool built = false;
  // Must not grow or shrink once built: get_setting_info() hands out pointers into it.
  std::vector<SettingEntry> entries;
  // filtered holds copies of pages, in the same order, with only the items that a search left.
  std::vector<Page> pages, filtered;
};
PerGame<SettingPages> setting_pages;

// The keys of its settings, and its headings.
constexpr std::string_view accessibility[] = {
    "language",
    "= General",
    "font_size",
    "chat_font_size",
    "gui_scaling",
    "hud_scaling",
    "show_nametag_backgrounds",
    "= Chat",
    "console_height",
    "console_alpha",
    "console_color",
    "= Controls",
    "autojump",
    "safe_dig_and_place",
    "= Movement",
    "arm_inertia",
    "view_bobbing_amount",
    "fall_bobbing_amount",
};

struct Note {
  const char *setting, *text;
};
// Each note goes right under its setting and is shown under the same requirements.
constexpr Note notes[] = {
    {"enable_auto_exposure", "(The game will need to enable automatic exposure as well)"},
    {"enable_bloom", "(The game will need to enable bloom as well)"},
    {"enable_volumetric_lighting", "(The game will need to enable volumetric lighting as well)"},
};

// Beginnings of page ids: "mapgen" also covers an id such as "mapgen_flat".
constexpr std::string_view advanced_pages[] = {"client_and_server", "mapgen", "advanced"};

// What somebody reads and types, alike in small and capital letters.
std::string searchable(const std::string& text) { return lower(translate(text, own_language())); }
// A section "Graphics and Audio" with a page "Effects" arrives as "Graphics and Audio_Effects" and
// becomes "graphics_and_audio_effects".
std::string id_of(const std::string& name) { return replace_all(lower(name), " ", "_"); }

bool touchscreen() {
  const std::string chosen = settings().text("touch_controls", "auto");
  // A device without touch gives false whatever was chosen; with touch, "auto" counts as yes.
  return menu_device().touch && (chosen == "auto" || settings().flag("touch_controls", false));
}

// Facts that settings require besides other settings.
struct Fact {
  std::string_view key;
  // Asked at each check and not remembered, because the answer can change with a setting.
  bool (*holds)();
};
constexpr Fact facts[] = {
    {"android", [] { return menu_device().platform == "Android"; }},
    {"desktop", [] { return menu_device().platform != "Android"; }},
    {"touch_support", [] { return menu_device().touch; }},
    {"touchscreen", touchscreen},
    {"opengl", [] { return menu_device().video_driver == "opengl" || menu_device().video_driver == "opengl3"; }},
    {"gles", [] { return menu_device().video_driver.starts_with("ogles"); }},
};

// The reference holds only until the next page is added, as the vector may then move its pages.
Page& add_page(Page page) {
  if (is_page(page.id)) throw std::runtime_error(cat("Page ", page.id, " already registered"));
  return setting_pages->pages.emplace_back(std::move(page));
}

void add_accessibility_page() {
  Page& page = add_page({"accessibility", S("Accessibility").str(), "", {}});
  for (const std::string_view item : accessibility) {
    // S() gets a bare pointer here. That works because each item views a whole string literal,
    // which ends in a zero; + 2 skips the "= ".
    if (item.starts_with("= ")) page.content.push_back(Heading{S(item.data() + 2).str()});
    else page.content.push_back(std::string(item));
  }
}

void add_described_pages() {
  const SettingEntry* section = nullptr;
  // False at the start and after each section: the next setting or heading then has to open a page
  // by itself.
  bool in_page = false;
  const auto add = [&](const std::string& id, const std::string& title) {
    add_page({id_of(id), title, section ? section->readable_name : "", {}});
    in_page = true;
  };
  for (const SettingEntry& e : setting_pages->entries) {
    const bool category = e.type == "category";
    if (category && e.level == 0) {
      // Points into entries, which stay as they are throughout the loop.
      section = &e;
      in_page = false;
      continue;
    }
    if (category && e.level == 1) {
      // With the section in its id, two sections can each have a page of the same name without
      // add_page() throwing.
      add(section ? cat(section->name, "_", e.name) : e.name, e.readable_name);
      continue;
    }
    if (category && e.level != 2) continue;
    // Settings that stand straight under a section get a page named after it; those before any
    // section go to "general".
    if (!in_page) {
      if (section) add(section->name, section->readable_name);
      else add("general", S("General").str());
    }
    // The page in progress is the last one, as new pages are added at the end.
    setting_pages->pages.back().content.push_back(category ? PageItem(Heading{e.readable_name}) : e.name);
  }
}

Page& described_page(std::string_view id) {
  const auto page = std::ranges::find(setting_pages->pages, id, &Page::id);
  return page != setting_pages->pages.end() ? *page : throw std::runtime_error(cat("Unknown page: ", id));
}
SettingEntry& described_setting(std::string_view key) {
  // get_setting_info() gives a const pointer for use elsewhere. The entries themselves aren't
  // const, so the cast may be undone here, where labels are added.
  const SettingEntry* found = get_setting_info(key);
  return found ? const_cast<SettingEntry&>(*found) : throw std::runtime_error(cat("Unknown setting: ", key));
}

std::shared_ptr<const Component> touchscreen_layout() {
  return std::make_shared<Component>(Component{
      .form =
          [](double width) {
            const std::string caption = form_escape(S("Touchscreen layout"));
            return ComponentForm{cat("button[0,0;", std::min(width, 6.0), ",0.8;touch_layout;", caption, "]"), 0.8};
          },
      .submit =
          [](const FormFields& fields) {
            if (fields.has("touch_layout")) menu_device().edit_touch_layout();
            return false;  // nothing has changed here
          },
      .requires_ = {{"touchscreen", true}},
      .id = "touchscreen_layout",
      .query_text = S("Touchscreen layout").str(),
  });
}

// The front end could offer its own choice of shadows here; a terminal has none.
std::shared_ptr<const Component> shadows_component() { return nullptr; }

void add_to_described_pages() {
  auto& touch = described_page("controls_touchscreen").content;
  // Goes in after the first item, so the page must have at least one.
  touch.insert(touch.begin() + 1, touchscreen_layout());

  auto& effects = described_page("graphics_and_audio_effects").content;
  // Searched anew for each insertion, because inserting makes earlier iterators into the vector
  // invalid.
  const auto place_of = [&](const char* key) {
    const auto place = std::ranges::find(effects, PageItem(key));
    return place != effects.end() ? place : throw std::runtime_error(cat("Unknown setting: ", key));
  };
  effects.insert(place_of("enable_dynamic_shadows"), shadows_component());
  for (const Note& n : notes) {
    Component added = note(S(n.text).str());
    added.requires_ = described_setting(n.setting).requires_;
    effects.insert(place_of(n.setting) + 1, std::make_shared<Component>(std::move(added)));
  }

  described_setting("touch_controls").option_labels = {
      {"auto", S("Auto").str()}, {"true", S("Enabled").str()}, {"false", S("Disabled").str()}};
  auto& languages = described_setting("language").option_labels;
  // The empty value has a label of its own; as a value without one it would show as nothing.
  languages[""] = S("(Use system language)").str();
  for (const auto& [code, name] : language_names) languages[code] = cat(name, " [", code, "]");
}

// One for the key, the name and the comment, each time that a word is in them. Who types a whole name wants that one,
// however often its words stand elsewhere.
int get_setting_match_weight(const SettingEntry& setting, const std::vector<std::string>& words) {
  constexpr int whole_name = 1000;
  // The whole name must match word for word and in order. "font size" typed for a setting "Font
  // size" with the key font_size gives 1000, then 2 for the key and 2 for the name, and up to 2
  // more for the comment.
  int weight = split(searchable(setting.readable_name), " ") == words ? whole_name : 0;
  for (const std::string& text : {lower(setting.name), searchable(setting.readable_name), searchable(setting.comment)})
    for (const std::string& word : words) weight += contains(text, word);
  return weight;
}

// How well the best item fits.
int filter_page_content(std::vector<PageItem>& content, const std::vector<std::string>& words) {
  int best = 0;
  std::erase_if(content, [&](const PageItem& item) {
    // Headings and null components keep this 0 and so drop out of a search. A setting stays when
    // even one of the words is found in it.
    int weight = 0;
    if (const auto* key = std::get_if<std::string>(&item)) {
      weight = get_setting_match_weight(described_setting(*key), words);
    } else if (const auto* made = std::get_if<std::shared_ptr<const Component>>(&item); made && *made) {
      const std::string text = searchable((*made)->query_text);
      // A component counts 1 at most, so a setting that has several of the words outweighs it.
      weight = std::ranges::any_of(words, [&](const std::string& word) { return contains(text, word); });
    }
    best = std::max(best, weight);
    return weight == 0;
  });
  return best;
}

}  // namespace

void build_pages() {
  // built is set last: if a step below throws, the next call starts over with fresh entries and no
  // pages.
  if (setting_pages->built) return;
  *setting_pages = {.entries = described_settings()};
  // Comes first so that it heads the list and wins when nothing is searched for. The additions
  // come last because they look up pages and settings that must already exist.
  add_accessibility_page();
  add_described_pages();
  add_to_described_pages();
  setting_pages->built = true;
}

// Null when there is none. Categories are passed over, since one may bear the same name as a
// setting; of two settings with one key the first counts.
const SettingEntry* get_setting_info(std::string_view key) {
  const auto found = std::ranges::find_if(setting_pages->entries, [&](const SettingEntry& e) {
    return e.type != "category" && e.name == key;
  });
  return found == setting_pages->entries.end() ? nullptr : &*found;
}

bool check_requirements(const std::string& name, const Requirements& needed) {
  for (const auto& [key, wanted] : needed) {
    // Facts go before settings, so a setting with the name of a fact would never be asked.
    if (const auto fact = std::ranges::find(facts, key, &Fact::key); fact != std::end(facts)) {
      if (fact->holds() != wanted) return false;
      continue;
    }
    const SettingEntry* setting = get_setting_info(key);
    if (!setting) log_warning("Unknown setting ", key, " required by ", name.empty() ? "???" : name);
    // A known setting that isn't set counts by its default. For an unknown key the result may be
    // empty, which differs from true and false alike, so the requirement fails either way.
    const std::optional<bool> now = setting ? settings().flag(key, setting->default_ == "true") : settings().flag(key);
    if (now != wanted) return false;
  }
  return true;
}

bool page_has_contents(const Page& page, const std::vector<PageItem>& content) {
  const bool advanced = std::ranges::any_of(advanced_pages, [&](std::string_view name) {
    return page.id.starts_with(name);
  });
  if (advanced && !settings().flag("show_advanced", false)) return false;
  // Headings alone don't make a page worth showing; at least one setting or component must meet
  // its requirements.
  return std::ranges::any_of(content, [](const PageItem& item) {
    if (const auto* key = std::get_if<std::string>(&item))
      return check_requirements(*key, described_setting(*key).requires_);
    const auto* made = std::get_if<std::shared_ptr<const Component>>(&item);
    return made && *made && check_requirements((*made)->id, (*made)->requires_);
  });
}

std::string update_filtered_pages(const std::string& query) {
  std::string text = lower(query);
  std::ranges::replace_if(
      text, [](unsigned char c) { return std::isspace(c); }, ' ');
  const std::vector<std::string> words = split(text, " ");
  setting_pages->filtered.clear();
  std::string suggested;
  // Below any weight, so that without a search, where all pages weigh 0, the first one shown is
  // suggested. Later pages must weigh more to replace it; with no page left the result is "".
  int best = -1;
  // A copy, because filtering deletes items from it.
  for (Page page : setting_pages->pages) {
    const int weight = words.empty() ? 0 : filter_page_content(page.content, words);
    // Checked after filtering: a page whose remaining items are all hidden is left out and can't
    // be suggested.
    if (!page_has_contents(page, page.content)) continue;
    if (weight > best) {
      best = weight;
      suggested = page.id;
    }
    setting_pages->filtered.push_back(std::move(page));
  }
  return suggested;
}

const std::vector<Page>& filtered_pages() { return setting_pages->filtered; }
// The pointer, null for a page not in the list, holds only until the next update_filtered_pages().
const Page* filtered_page(std::string_view id) {
  const auto page = std::ranges::find(setting_pages->filtered, id, &Page::id);
  return page == setting_pages->filtered.end() ? nullptr : &*page;
}
// Looks at all pages, including those that the current search leaves out.
bool is_page(std::string_view id) { return std::ranges::count(setting_pages->pages, id, &Page::id) > 0; }

}  // namespace mainmenu
