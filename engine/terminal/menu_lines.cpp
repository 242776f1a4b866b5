/*
 * Turns a typed line into an action on the main menu and answers with what changed. A line is
 * first cut at a semicolon behind which another begins; its first word then picks a row of one
 * table, whose function reads the remaining words and presses, types or chooses in the menu. The
 * form is drawn before and after, and the difference becomes the answer. The same table also feeds
 * the help, the completion and the cutting at semicolons.
 */
#include "engine/terminal/menu_lines.h"
#include <algorithm>
#include "engine/base/settings.h"
#include "engine/menu/look.h"
#include "engine/menu/toolkit.h"
#include "engine/terminal/completing.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/words.h"

namespace engine {
namespace {

// Drop-downs and tab headers are left out: they are pressed with the text of a choice, while these
// are pressed with the number of a row.
bool has_rows(const FormElement& e) { return e.type == "text_list" || e.type == "table"; }

// "worlds" is the list below "Select World:".
std::string list_under(const std::vector<FormElement>& form, const std::string& given) {
  // The last label passed counts as the heading of the lists after it, so the order of the form's
  // elements matters.
  std::string heading;
  for (const FormElement& e : form) {
    if (e.type == "label") heading = plain_text(e.text);
    if (has_rows(e) && fit(given, heading) > Fit::no) return e.name;
  }
  // Nothing fits: the word goes back as it came, and the caller, finding no such field, refuses
  // it.
  return given;
}

std::string field(Menu& menu, Words& words) {
  const std::vector<FormElement> form = menu.form();
  const auto is_there = [&](const std::string& name) {
    return std::ranges::find(form, name, &FormElement::name) != form.end();
  };
  // A field's own name or number goes before a heading, which is tried only when the first leads
  // to no element of the form.
  const std::string given = words.word("FIELD"), called = field_called(form, given),
                    name = is_there(called) ? called : list_under(form, given);
  if (!is_there(name)) refuse(cat("there is no ", quoted(given), " here; ", things_to_press(form)));
  return name;
}

// Those of a place belong to what stands first in the same group.
void tips(Menu& menu, Words& words) {
  // Without a word all tooltips are told; with one, those of that field, and the choices of a
  // drop-down too long to be shown in full.
  const std::string only = words.left() ? field(menu, words) : "";
  std::string about, about_field;
  for (const FormElement& e : menu.form()) {
    if (e.type == "group") {
      about.clear();
      about_field.clear();
    }
    if (about.empty() && !e.text.empty() && e.type != "tooltip") about = plain_text(e.text);
    if (about_field.empty() && takes_input(e)) about_field = e.name;
    // A tooltip without a name counts as one of the first input in its group, so that asking for
    // that field finds it.
    const std::string& name = e.name.empty() ? about_field : e.name;
    if (!only.empty() && name != only) continue;
    if (e.type == "tooltip") tell_in_menu(cat(e.name.empty() ? about : e.name, ": ", plain_text(e.text)));
    if (e.type == "drop_down" && e.items.size() > most_choices && !only.empty())
      for (std::size_t i = 0; i < e.items.size(); ++i) tell_in_menu(cat("  ", i + 1, " ", plain_text(e.items[i])));
  }
}

// By its number or by what stands there.
int row_meant(const std::vector<std::string>& rows, const std::string& list, const std::string& given) {
  // Clamping keeps a huge number from overflowing int, yet leaves it out of range for the caller
  // to refuse: with 3 rows, 99999999999 becomes 4 and -5 becomes 0. A row whose text is itself a
  // whole number is reached by its place, not by that text.
  if (const auto number = read_whole(given))
    return static_cast<int>(std::clamp<long long>(*number, 0, std::ssize(rows) + 1));
  Fit best = Fit::by_inner_name;
  std::vector<int> fitting;
  for (int i = 0; i < std::ssize(rows); ++i) {
    const Fit fits = fit(given, rows[static_cast<std::size_t>(i)]);
    // A better fit drops all weaker ones found so far, so only rows that fit equally well can make
    // the name ambiguous.
    if (fits > best) fitting.clear();
    best = std::max(best, fits);
    if (fits == best) fitting.push_back(i + 1);
  }
  if (fitting.empty())  // "carp" will do for carpathian
    for (int i = 0; i < std::ssize(rows); ++i)
      if (lower(rows[static_cast<std::size_t>(i)]).starts_with(lower(given))) fitting.push_back(i + 1);
  if (fitting.empty()) refuse(cat(list, " has no row ", quoted(given)));
  if (fitting.size() > 1)
    refuse(cat("several rows of ", list, " are called ", quoted(given), ", such as ", fitting[0], " and ", fitting[1]));
  return fitting[0];
}

// The field must be read before the rest of the line, which is the row and may hold blanks.
void choose(Menu& menu, Words& words, bool twice) {
  const std::string list = field(menu, words), given = words.rest("ROW");
  int row = 0;
  std::size_t columns = 1;  // of the tables that follow
  for (const FormElement& e : menu.form()) {
    if (e.type == "table_columns") columns = e.parts.size();
    if (e.name != list || !takes_input(e)) continue;
    const bool is_choice = e.type == "drop_down" || e.type == "tabheader";
    if (!is_choice && !has_rows(e)) refuse(cat(list, " is no list; write press ", list));
    std::vector<std::string> rows;
    // A table's cells come in one flat list. With 3 columns, cells 0 and 3 begin rows and the
    // others are joined on with blanks, so that a row can be found by its whole text.
    for (std::size_t i = 0; i < e.items.size(); ++i)
      if (e.type != "table" || i % columns == 0) rows.push_back(plain_text(e.items[i]));
      else rows.back() += cat(" ", plain_text(e.items[i]));
    row = row_meant(rows, list, given);
    if (row < 1 || row > std::ssize(rows)) refuse(cat(list, " has no ", is_choice ? "choice " : "row ", given));
    // Rows count from 1 and items from 0. Here both match one to one, as only tables join several
    // items into a row.
    if (is_choice) return menu.press(list, plain_text(e.items[static_cast<std::size_t>(row) - 1]));
  }
  menu.press(list, cat("CHG:", row));  // a double click begins as a single one
  if (twice) menu.press(list, cat("DBL:", row));
}

// A setting has a button of its own, and takes what is typed with Enter there.
void press(Menu& menu, Words& words) {
  const Pressed fields = fields_entered(menu.form(), words);
  const std::vector<FormElement> form = menu.form();
  // Holds only if every field entered has its "set_" button, as "fov" would with "set_fov". Each
  // is then pressed on its own, not as part of one click.
  const bool are_settings = std::ranges::all_of(fields, [&](const auto& field) {
    return std::ranges::count(form, "set_" + field.first, &FormElement::name) > 0;
  });
  if (are_settings)
    for (const auto& field : fields) menu.press({field});
  else
    for (const Pressed& click : clicks_on(form, fields)) menu.press(click);
}

// The most words allowed behind the name are checked before the function runs. That function is a
// plain pointer, so a lambda given here can't capture anything.
struct MenuRow {
  const char *name, *words, *does;
  int most;
  void (*run)(Menu& menu, Words& words);
};
// A new name here also becomes one that ends the line before it when it follows a semicolon.
constexpr MenuRow menu_rows[] = {
    {"form", "", "shows the menu again", 0, [](Menu&, Words&) { redraw_menu(); }},
    {"tips", "[FIELD]", "tells more about the parts of the menu, or about one and all its choices", 1, tips},
    {"press", "FIELD [VALUE] [FIELD VALUE ...]",
        "presses a button, a box or a tab; a text field takes its value and Enter", 99, press},
    {"type", "FIELD TEXT", "writes into a text field, without Enter", 99,
        [](Menu& menu, Words& words) {
          const std::string name = field(menu, words);
          menu.type(name, words.rest("TEXT"));
        }},
    {"choose", "LIST ROW", "chooses a row by its number or by what stands there", 99,
        [](Menu& menu, Words& words) { choose(menu, words, false); }},
    {"double", "LIST ROW", "double-clicks a row", 99, [](Menu& menu, Words& words) { choose(menu, words, true); }},
    {"enter", "", "the Enter key", 0, [](Menu& menu, Words&) { menu.key("enter"); }},
    {"up", "", "the key that goes up in a list", 0, [](Menu& menu, Words&) { menu.key("up"); }},
    {"down", "", "the key that goes down in a list", 0, [](Menu& menu, Words&) { menu.key("down"); }},
    {"wait", "SECONDS", "waits at most so long for what is fetched from the web", 1,
        [](Menu& menu, Words& words) { menu.wait(words.number("SECONDS")); }},
    {"close", "", "leaves a dialog, or else the program", 0, [](Menu& menu, Words&) { menu.close(); }},
    {"quit", "", "leaves the program", 0, [](Menu&, Words&) { close_menu(); }},
};

std::string told(const MenuRow& row) { return cat(row.name, *row.words ? " " : "", row.words, "\n    ", row.does); }

// An unknown name isn't refused but gets the whole list.
std::string help(const std::string& about) {
  for (const MenuRow& row : menu_rows)
    if (row.name == about) return told(row);
  std::string all =
      "Words are separated by blanks; one in double quotes may hold blanks. A FIELD or LIST is given by its name or "
      "number. Several lines in one: press new; type name Lake.";
  for (const MenuRow& row : menu_rows) all += "\n" + told(row);
  return all;
}

}  // namespace

Completion complete_menu_line(const Menu& menu, std::string_view before_cursor) {
  std::set<std::string> names;
  const std::size_t blank = before_cursor.find(' ');
  if (blank == before_cursor.npos)
    for (const MenuRow& row : menu_rows) names.insert(row.name);
  else names = names_to_press(menu.form());
  // Without a blank, npos + 1 wraps around to 0, and the whole text is completed as the name of a
  // line; else all that follows the first blank is.
  return complete_name(names, before_cursor.substr(blank + 1));
}

std::string draw_menu(Menu& menu) {
  std::vector<std::string> lines = menu.told();
  if (menu.is_open() && !menu_look().title.empty()) lines.push_back(menu_look().title);
  if (menu.is_open()) lines.push_back(draw_form(menu.form(), DrawStyle::menu));
  return join(lines, "\n");
}

bool asks_for_password(const Menu& menu) {
  return std::ranges::count(menu.form(), "masked_field", &FormElement::type) > 0;
}

namespace {

// "press new; type name Lake": at a semicolon behind which another line begins. Names may hold others.
std::size_t end_of_menu_line(std::string_view text) {
  // A semicolon within double quotes doesn't end a line.
  bool is_quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '"') is_quoted = !is_quoted;
    if (text[i] != ';' || is_quoted) continue;
    const std::string_view next = trim(text.substr(i + 1)), first = next.substr(0, next.find(' '));
    // In "press new; type name Lake" the semicolon at 9 is followed by "type", so 9 is returned.
    // In "type name Lake; Hill" none ends the line, as "Hill" is no row. Neither is "help", so it
    // can't follow a semicolon as a line of its own.
    if (std::ranges::any_of(menu_rows, [&](const MenuRow& row) { return first == row.name; })) return i;
  }
  return text.size();
}

std::string do_menu_line(Menu& menu, const std::string& line) {
  Words words(line);
  if (!words.left()) return "";
  const std::string name = words.word("a line");
  if (name == "help") return help(words.left() ? words.word("LINE") : "");
  for (const MenuRow& row : menu_rows) {
    if (name != row.name) continue;
    if (words.left() > row.most) refuse(cat("too much: write ", row.name, " ", row.words));
    // Must be drawn before the row runs, or there would be nothing to compare with.
    const std::string before = menu.is_open() ? draw_form(menu.form(), DrawStyle::menu) : "";
    const std::string title = menu_look().title;
    row.run(menu, words);
    settings().write();  // what is set outlasts whatever happens to the launcher
    if (name == "tips") {
      const std::vector<std::string> tips = menu.told();
      return tips.empty() ? "there is nothing more to tell about it" : join(tips, "\n");
    }
    // A closed menu has no form to compare, so only what was told is answered.
    if (name == "form" || !menu.is_open()) return draw_menu(menu);
    std::vector<std::string> lines = menu.told();
    if (menu_look().title != title) lines.push_back(menu_look().title);
    lines.push_back(changed_part(before, draw_form(menu.form(), DrawStyle::menu)));
    std::erase(lines, "");
    return lines.empty() ? "nothing changes" : join(lines, "\n");
  }
  // Whoever types what stands on a button means to press it.
  const std::vector<FormElement> form = menu.form();
  // The whole line is looked up, not its first word, since the text on a button may hold blanks.
  const std::string typed(trim(line));
  const bool is_there = std::ranges::find(form, field_called(form, typed), &FormElement::name) != form.end();
  refuse(
      cat("there is no line \"", name, "\"; ", is_there ? cat("write press ", typed) : "help lists them, quit leaves"));
}

}  // namespace

std::string menu_line(Menu& menu, const std::string& line) {
  const std::size_t end = end_of_menu_line(line);
  // Stands outside of the try: when the first line fails, nothing before it has been done.
  const std::string answer = do_menu_line(menu, line.substr(0, end));
  // Once a line closes the menu, those behind it are dropped.
  if (end == line.size() || !menu.is_open()) return answer;
  try {
    // One more than the end skips the semicolon; the rest may hold further lines and is cut in the
    // same way.
    return cat(answer, "\n", menu_line(menu, line.substr(end + 1)));
  } catch (const std::runtime_error& error) {
    refuse(cat(error.what(), "; what stands before that is done"));
  }
}

}  // namespace engine
