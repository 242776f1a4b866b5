/*
 * Drives the settings dialog as a player would: a Dialog keeps the settings in a file in a folder
 * of its own and opens the launcher with the dialog, then a test presses fields and reads the
 * form, the settings in memory or the file. Some tests go beneath the dialog and hand entries from
 * parse_description to setting_component and its submit, or call update_filtered_pages directly.
 * Settings, log and device are global, so a test makes its Dialog before it touches a setting, but
 * describes the device before that.
 */
#include <cstdlib>
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/settings/dlg_settings.h"
#include "builtin/mainmenu/settings/pages.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/menu/device.h"
#include "engine/menu/menu.h"
#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/terminal/menu_lines.h"
#include "engine/testing/test_folder.h"

namespace mainmenu {
namespace {

// The launcher with the dialog open, and the real settings in a file of its own.
struct Dialog {
  // The order counts: the home folders are redirected first, then the settings come from the new
  // file, and only then is the launcher opened, whose forms are made from those settings.
  Dialog() {
    // setenv copies the text, so the temporary string may end with the statement. The 1 replaces a
    // value that is already there.
    for (const char* variable : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "HOME"})
      setenv(variable, std::string(folder).c_str(), 1);
    load_settings(folder / "settings.conf");
    menu.emplace(open_launcher);
    open_menu_dialog(create_settings_dlg());
    menu->full_screen_changed();
  }
  void press(const std::string& field, const std::string& value = "") { menu->press(field, value); }
  // Compares whole names or whole texts, not parts of them, so a test can ask for a field by its
  // name or for a heading by its words.
  bool shows(std::string_view text) const {
    return std::ranges::any_of(menu->form(), [&](const FormElement& e) {
      return e.name == text || plain_text(e.text) == text;
    });
  }
  // Throws where the field is missing, so that a test stops there with its name. The reference
  // points into the menu's form: read it before the next press, which may make the form anew.
  const FormElement& field(std::string_view name) const {
    const auto found = std::ranges::find(menu->form(), name, &FormElement::name);
    return found != menu->form().end() ? *found : throw std::runtime_error(cat("no ", name));
  }
  // Ids in the order of the form, each followed by a blank. With that blank a test can tell the
  // end of an id, and no pages at all give an empty string.
  std::string pages() const {
    std::string all;
    for (const FormElement& e : menu->form())
      if (e.name.starts_with("page_")) all += e.name.substr(5) + " ";
    return all;
  }
  // Declared before the menu and so destroyed after it: the menu still has its folder while it
  // closes. The menu is optional because it can't be made before the settings are loaded, and
  // because a test may end it early.
  TestFolder folder;
  std::optional<Menu> menu;
};

// The text must be the whole line. To look for a part, go through log_lines() with contains.
bool logged(std::string_view text) { return std::ranges::count(log_lines(), text, &LogLine::text) > 0; }

const Test usual_values{
    "the described settings are whole and have the engine's own defaults", [] {
      Dialog dialog;
      for (const SettingEntry& s : described_settings()) {
        // A category is only a heading in the description and has no value to compare.
        if (s.type == "category") continue;
        // Nothing may be stored here, or get below would answer with that value instead of the
        // engine's default.
        CHECK(!settings().has(s.name));
        const auto usual = settings().get(s.name);
        if (usual && s.type != "flags") SAME(*usual, s.default_);
        // Comparing the name with nothing is bound to fail, and the failure then carries the name
        // of the setting whose default isn't among its values.
        if (s.type == "enum" && !std::ranges::count(s.values, s.default_)) SAME(s.name, "");
        // The component itself is thrown away. Making it is the test, together with the look
        // through the log after the loop.
        setting_component(s);
      }
      for (const LogLine& line : log_lines()) CHECK(!contains(line.text, "makes no sense"));
    }};

const Test values{
    "what somebody enters is checked, stored and shown", [] {
      Dialog dialog;
      // The order of these entries matters: the vector is taken up again below as entries[5],
      // which is "place".
      const std::vector<SettingEntry> entries = parse_description(
          "whole | Whole | int | 5\nsmall|Small|int 0..10|5\nshare | Share | float 0..1 | 0.5\nany | Any | float | 0\n"
          "word | Word | string | usual\nplace | Place | v3f | (1, 2, 3)\nturned | | int 5..3 | 1\n",
          "builtin");
      // "-" means that nothing is stored. Whole numbers are rounded down, so 2.7 gives 2 and -2.5
      // gives -3. Limits pull a number in, so 99 in 0..10 gives 10; where they stand the wrong way
      // round, as in 5..3, a 4 ends at the second one, 3. Fractions keep 14 digits and at least
      // one place after the point. Words keep their blanks, and an empty word is stored, while an
      // empty number is not.
      struct {
        const char *key, *typed, *stored;
      } cases[] = {
          {"whole", "2.7", "2"},
          {"whole", "-2.5", "-3"},
          {"whole", " 0x1F ", "31"},
          {"whole", "1e15", "1000000000000000"},
          {"whole", "1e20", "100000000000000000000"},
          {"whole", "-0.0", "0"},
          {"whole", "much", "-"},
          {"whole", "", "-"},
          {"whole", "inf", "-"},
          {"whole", "nan", "-"},
          {"whole", "5 apples", "-"},
          {"small", "-4", "0"},
          {"small", "99", "10"},
          {"turned", "4", "3"},
          {"share", "5", "1.0"},
          {"share", "0.25", "0.25"},
          {"any", "3", "3.0"},
          {"any", "1000", "1000.0"},
          {"any", "1e-7", "1e-07"},
          {"any", "0.123456789012345", "0.12345678901234"},
          {"word", "  two  words ", "  two  words "},
          {"word", "", ""},
      };
      for (const auto& [key, typed, stored] : cases) {
        const Component component = setting_component(*std::ranges::find(entries, key, &SettingEntry::name));
        // Without this a refused entry would show what the case before it had stored: "much" would
        // seem to give 0, left from "-0.0".
        settings().remove(key);
        FormFields fields{{{key, typed}}};
        // Text alone changes nothing; the component acts once its "set_" button is among the
        // fields too.
        CHECK(!component.submit(fields));
        fields.set(cat("set_", key), "Set");
        // True means that the press was dealt with, not that something was stored: "much" gets
        // true as well.
        CHECK(component.submit(fields));
        SAME(settings().has(key) ? settings().text(key) : "-", stored);
      }
      const Component place = setting_component(entries[5]);
      // Enter in one of the three fields does the same as the button, and stores all three numbers
      // together.
      FormFields fields{
          {{"place_x", "1234567.25"}, {"place_y", "-3"}, {"place_z", "1"}, {"key_enter_field", "place_y"}}};
      CHECK(place.submit(fields));
      SAME(settings().text("place"), "(1234567.25, -3, 1)");
      // One bad number refuses all three, so the vector stored before stays whole.
      fields.set("place_z", "1,2");
      CHECK(place.submit(fields));
      SAME(settings().text("place"), "(1234567.25, -3, 1)");
      SAME(log_lines().back().text, "write three numbers for X, Y and Z, or none");
      // Three blank fields take the stored vector away, so that the default counts again. Some
      // blank and some filled would not be "none".
      for (const char* axis : {"place_x", "place_y", "place_z"}) fields.set(axis, " ");
      CHECK(place.submit(fields));
      CHECK(!settings().has("place"));
    }};

const Test flags{
    "flags are taken from the default and then from the stored value", [] {
      Dialog dialog;
      const std::vector<SettingEntry> entries = parse_description("f | F | flags a,b | a,b", "builtin");
      const Component boxes = setting_component(entries[0]);
      // Stores a text and reads back which boxes the form then ticks, so each call tests the way
      // from the stored value to the screen.
      const auto shown = [&](const char* stored) {
        settings().set("f", stored);
        std::string on;
        for (const FormElement& e : parse_form(boxes.form(8).text))
          if (e.type == "checkbox") on += e.name + "=" + e.value + " ";
        return on;
      };
      // The default a,b ticks both, then "noa" unticks a. Since b isn't mentioned, it keeps its
      // default.
      SAME(shown("noa"), "f_a=false f_b=true ");
      CHECK(!boxes.submit({}));
      // One box was pressed, yet every flag is written: a comes from the stored "noa", b from the
      // press, which makes "noa,nob".
      CHECK(boxes.submit({{{"f_b", "false"}}}));
      SAME(settings().text("f"), "noa,nob");
      // A flag named both ways counts as on and is logged. The unknown "other" changes nothing,
      // and b, unmentioned again, goes back to its default.
      SAME(shown(" a , noa, other"), "f_a=true f_b=true ");
      CHECK(logged("Flag a in setting f both enabled and disabled, ignoring"));
      // With 8 both boxes fit into a height of 0.8; with 3 the form grows to 1.3.
      SAME(boxes.form(8).height, 0.8);
      SAME(boxes.form(3).height, 1.3);
    }};

const Test pages{
    "the dialog goes from page to page, finds settings and puts them back", [] {
      Dialog dialog;
      // Pages for map generation are left out as long as show_advanced is off. Further down the
      // same list has mapgen_biomes once it is on.
      CHECK(dialog.pages().starts_with("accessibility ") && !contains(dialog.pages(), "mapgen"));
      CHECK(!contains(dialog.pages(), "touchscreen"));
      CHECK(dialog.shows("language") && dialog.shows("General") && !dialog.shows("reset_1"));
      dialog.press("page_game_world");
      CHECK(!dialog.shows("language"));
      // type only fills the field, as a player's keys would. The value is stored with the press of
      // its "set_" button.
      dialog.menu->type("time_speed", "100");
      dialog.press("set_time_speed");
      SAME(settings().text("time_speed"), "100");
      SAME(dialog.field("time_speed").value, "100");
      dialog.menu->type("item_entity_ttl", "60");
      // A word is no number: the field falls back to the stored 100, while the other field keeps
      // what was typed.
      dialog.menu->type("time_speed", "fast");
      dialog.press("set_time_speed");
      SAME(dialog.field("time_speed").value, "100");
      dialog.press("reset_2");
      CHECK(!settings().has("time_speed") && !dialog.shows("reset_1"));
      SAME(dialog.field("time_speed").value, "72");
      SAME(dialog.field("item_entity_ttl").value, "60");  // typed, and not set yet

      // Capitals and doubled blanks make no difference to a search.
      dialog.press("search_query", "PLAYERS  hurt");
      CHECK(dialog.shows("enable_pvp") && !dialog.shows("time_speed") && !dialog.shows("language"));
      // The note about bloom stands on the page of effects but not among the results of a search,
      // as the press of that page below shows.
      dialog.press("search_query", "bloom");
      CHECK(dialog.shows("enable_bloom") && !dialog.shows("(The game will need to enable bloom as well)"));
      dialog.press("search_query", "xyzzy");
      CHECK(dialog.shows("No results") && dialog.pages().empty());
      dialog.press("search_clear");
      CHECK(dialog.shows("language"));
      dialog.press("page_graphics_and_audio_effects");
      CHECK(
          dialog.shows("(The game will need to enable bloom as well)") && !dialog.shows("enable_volumetric_lighting"));
      // Pressed without a value a checkbox changes over. Volumetric lighting needs bloom, so its
      // switch appears only now, with a note of its own.
      dialog.press("enable_bloom");
      CHECK(dialog.shows("enable_volumetric_lighting") &&
            dialog.shows("(The game will need to enable volumetric lighting as well)"));

      dialog.press("page_menus_settings");
      dialog.press("show_technical_names");
      dialog.press("show_advanced");
      // The list of pages has grown, but the dialog must stay on the page where the switch was
      // pressed.
      CHECK(dialog.shows("show_advanced") && contains(dialog.pages(), "mapgen_biomes"));
      CHECK(contains(dialog.pages(), "client_and_server_server "));
      dialog.press("back");
      CHECK(dialog.shows("play"));
    }};

const Test typed{
    "the dialog reads well in a terminal", [] {
      Dialog dialog;
      const std::string form = menu_line(*dialog.menu, "form");
      CHECK(contains(form, "4: button page_accessibility [Accessibility]\n") && !contains(form, "scrollbar"));
      CHECK(contains(form, "choice language [\"(Use system language)\"] of 53\n"));
      // The choice has 53 entries, so number 53 is the last one, and the list is shown to its end.
      CHECK(contains(menu_line(*dialog.menu, "tips language"), "\n  53 正體中文 (繁體) [zh_TW]\n"));
      CHECK(contains(menu_line(*dialog.menu, "press game world"), "page_game_world [World]\n"));
      CHECK(refuses([&] { menu_line(*dialog.menu, "press static_spawnpoint_x 5"); }));  // where, without the others?
      SAME(menu_line(*dialog.menu, "tips item_entity_ttl").substr(0, 31), "Life of dropped items: Seconds ");
    }};

const Test lasting{
    "what is set stands in the file at once, beside what another launcher has set there", [] {
      Dialog dialog;
      menu_line(*dialog.menu, "press page_game_world");
      // Reads the file before the launcher writes 36 to it, and so stands for a second launcher
      // with an older view.
      Settings other(dialog.folder / "settings.conf");
      menu_line(*dialog.menu, "press time_speed 36");
      other.set("item_entity_ttl", "60");
      CHECK(other.write());
      // The first launcher has never read the 60 that now stands in the file. Its own write must
      // change just its line and leave that one.
      menu_line(*dialog.menu, "press time_speed 48");
      // Reads the file anew at each call, as the settings in memory would prove nothing about what
      // was written.
      const auto stored = [&] {
        const Settings file(dialog.folder / "settings.conf");
        return cat(file.text("time_speed"), " ", file.text("item_entity_ttl"));
      };
      SAME(stored(), "48 60");
      // One line may fill several fields, and each of them must reach the file.
      menu_line(*dialog.menu, "press time_speed 24 item_entity_ttl 90");
      SAME(stored(), "24 90");
    }};

const Test touch{
    "a touchscreen has its own page until its controls are switched off", [] {
      // Static, so that the function given to the device can count without a capture.
      static int edited = 0;
      // Set before the Dialog, because the very first form is already made for a touchscreen: its
      // first element is 15.5 wide, and 16.5 after touch_gui is pressed.
      menu_device() = {.platform = "Android", .touch = true, .edit_touch_layout = [] { ++edited; }};
      Dialog dialog;
      SAME(dialog.menu->form()[0].w, 15.5);
      dialog.press("page_controls_touchscreen");
      dialog.press("touch_layout");
      SAME(edited, 1);
      dialog.press("touch_gui");
      SAME(dialog.menu->form()[0].w, 16.5);
      SAME(Settings(dialog.folder / "settings.conf").text("touch_gui"), "true");  // at once on this system
      // The form offers words, the setting holds a value: "Disabled" is stored as "false". The
      // page keeps this one choice, or nobody could switch the controls on again.
      dialog.press("touch_controls", "Disabled");
      SAME(settings().text("touch_controls"), "false");
      CHECK(dialog.shows("touch_controls") && !dialog.shows("touch_layout") && !dialog.shows("touch_gui"));
      // Even with a path stored, this device gets no button for picking a folder.
      settings().set("texture_path", "/a");
      dialog.press("page_menus_launcher");
      CHECK(!dialog.shows("pick_texture_path"));
    }};

const Test searching{
    "a page with one good match comes before one with many weak ones", [] {
      Dialog dialog;
      // Blanks alone are no search, so all pages stay and the first one is the answer.
      SAME(update_filtered_pages(" \t"), "accessibility");
      SAME(update_filtered_pages("player name"), "game_player");
      SAME(update_filtered_pages("Creatures change the land"), "tarnwick_creatures");
      settings().set("show_advanced", true);
      // The page is found only while advanced settings are shown. Otherwise the same word leaves
      // nothing, and the answer is "".
      SAME(update_filtered_pages("cavern"), "mapgen_caverns");
      settings().set("show_advanced", false);
      SAME(update_filtered_pages("cavern"), "");
      CHECK(!check_requirements("", {{"unheard_of", true}}) && logged("Unknown setting unheard_of required by ???"));
      settings().set("unheard_of", true);
      // Each name stands beside the state it must have, so "android" with false holds on a
      // desktop.
      CHECK(check_requirements("", {{"unheard_of", true}, {"desktop", true}, {"android", false}, {"opengl", false}}));
    }};

const Test paths{
    "a folder is found by looking through folders", [] {
      Dialog dialog;
      make_folder(dialog.folder / "packs/blue");
      dialog.press("page_menus_launcher");
      dialog.press("pick_texture_path");
      CHECK(dialog.shows("Select directory"));
      // Choosing a row goes into that folder and ".." goes back up. "select" then takes the folder
      // that is open, so "blue/" must be entered first; the path is stored without the slash at
      // its end.
      dialog.press("entries", "packs/");
      dialog.press("entries", "..");
      dialog.press("entries", "packs/");
      dialog.press("entries", "blue/");
      dialog.press("select");
      SAME(settings().text("texture_path"), dialog.folder / "packs/blue");
      SAME(dialog.field("texture_path").value, dialog.folder / "packs/blue");
      dialog.press("pick_texture_path");
      dialog.press("cancel");
      SAME(settings().text("texture_path"), dialog.folder / "packs/blue");
    }};

const Test own_name{
    "who types a name with which no game would begin, or a word for a number, reads why", [] {
      Dialog dialog;
      dialog.press("page_game_player");
      dialog.menu->type("name", "anna");
      dialog.press("set_name");
      dialog.menu->type("name", "../x");
      dialog.press("set_name");
      // The refused name must leave the earlier one in place, not empty the setting.
      SAME(settings().text("name"), "anna");
      CHECK(plain_text(dialog.menu->told().at(0)).starts_with("\"../x\" can't be a player's name"));
      CHECK(contains(menu_line(*dialog.menu, "press movement_speed_walk fast"), "Write a number."));
      CHECK(contains(menu_line(*dialog.menu, "press movement_speed_walk -5"), "beyond the limit. It is"));
    }};

const Test favorites_file{
    "the file of favorites stays in its folder", [] {
      Dialog dialog;
      settings().set("show_advanced", true);
      dialog.press("search_query", "favourite");
      dialog.menu->type("serverlist_file", "../../evil");
      dialog.press("set_serverlist_file");
      // A name that leads out of the folder is not stored at all, while the plain file name below
      // is.
      CHECK(!settings().has("serverlist_file"));
      dialog.menu->type("serverlist_file", "mine.json");
      dialog.press("set_serverlist_file");
      SAME(settings().text("serverlist_file"), "mine.json");
    }};

const Test noises{
    "a noise is edited number by number, and new worlds are made of it", [] {
      Dialog dialog;
      settings().set("show_advanced", true);
      // show_advanced was set past the dialog. Clearing the search has the pages chosen again, so
      // that the advanced page is there to be pressed.
      dialog.press("search_clear");
      dialog.press("page_mapgen_biomes");
      dialog.press("edit_mg_heat_noise");
      CHECK(!dialog.shows("te_spready") && dialog.shows("2D Noise") && dialog.field("cb_defaults").value == "true");
      // Typed but not stored yet: the number must outlast the new form that the checkbox brings,
      // and later the refusal of "wide".
      dialog.menu->type("te_seed", "1234567890");
      dialog.press("cb_absvalue");
      SAME(dialog.field("te_seed").value, "1234567890");
      dialog.menu->type("te_scale", "wide");
      dialog.press("btn_done");
      SAME(plain_text(dialog.menu->told().at(0)), "Scale must be a number.");
      SAME(dialog.field("te_seed").value, "1234567890");
      dialog.menu->type("te_scale", "2");
      dialog.menu->type("te_spreadz", "70");
      dialog.press("btn_done");
      CHECK(dialog.shows("reset_1"));
      const Settings file(dialog.folder / "settings.conf");
      const NoiseParams heat = *file.noise("mg_heat_noise");
      // A 2D noise has no field for Y, which takes the 70 typed for Z. X wasn't touched and keeps
      // 1500.
      CHECK(heat.seed == 1234567890 && heat.scale == 2 && heat.spread == Vec(1500, 70, 70) && heat.absvalue);
      SAME(file.group("mg_heat_noise")->text("flags"), "defaults, absvalue");
      dialog.press("edit_mg_heat_noise");
      SAME(dialog.field("te_seed").value, "1234567890");
      CHECK(dialog.field("cb_absvalue").value == "true" && dialog.field("cb_eased").value == "false");
      dialog.press("btn_cancel");
      // Ends the menu before a game begins in the same process; the folder and the settings stay.
      dialog.menu.reset();

      settings().set("water_level", "7");
      const std::string world = dialog.folder / "world";
      {
        // In a block of its own, so that this game has ended before the settings change and the
        // same world is opened again.
        Game game({.game = "proving", .world = world});
        SAME(map_setting("water_level"), "7");
        // The empty noise is only what to use if none is set, so this seed can come from nowhere
        // but the edited setting.
        SAME(map_noise("mg_heat_noise", {}).seed, 1234567890);
        game.step(1);
      }
      // Now the settings say something else. A world keeps the values it was made with, so the
      // second game must still find 7 and the old seed.
      settings().set("water_level", "9");
      settings().remove("mg_heat_noise");
      Game game({.game = "proving", .world = world});
      SAME(map_setting("water_level"), "7");
      SAME(map_noise("mg_heat_noise", {}).seed, 1234567890);
    }};

}  // namespace
}  // namespace mainmenu
