/*
 * Turns the text of a form into a flat list of elements, readies that list for one player, and
 * works out what a client would send for given presses. parse_form cuts the text at unescaped
 * brackets and semicolons, and the table of rows tells read_part which member each part fills.
 * visible_form starts from the player's form and takes the list through placeholders, entered
 * values, prefix and language, in that order. fill_in works on such a list alone and knows no
 * player. Nothing is remembered here between calls; what was entered comes from the player's
 * OpenForm.
 */
#include "engine/client/form_parse.h"
#include <algorithm>
#include <stdexcept>
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/client/records.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// What the parts mean, one letter each: p = x,y  s = w,h  n = name  t = text  i = picture  v = value  l = items
// c = chosen item  - = only in `parts`. "*" takes any number of parts. Of two rows with one name the first counts that
// has enough letters.
struct Row {
  std::string_view type, parts;
};
// Among rows of one name the shorter stands first, as find_row stops at the first that is long
// enough. A "tooltip" with 2 parts is read as "nt", one with 3 as "pst"; a "field" with 3 parts is
// "ntv", with 4 or 5 "psntv".
constexpr Row rows[] = {
    {"size", "s-"},
    {"form_version", "-"},
    {"position", "p"},
    {"padding", "p"},
    {"no_prefix", "-"},
    {"focus", "n"},
    {"list", "--ps-"},
    {"listring", "--"},
    {"listcolors", "*"},
    {"bgcolor", "--"},
    {"background", "psi-"},
    {"background9", "psi--"},
    {"box", "ps-"},
    {"image", "psi"},
    {"item_image", "psi"},
    {"model", "psn------"},
    {"label", "pt"},
    {"rich_text", "psnt"},
    {"tooltip", "nt"},
    {"tooltip", "pst"},
    {"button", "psnt"},
    {"exit_button", "psnt"},
    {"image_button", "psint---"},
    {"item_image_button", "psint"},
    {"field", "ntv"},
    {"field", "psntv"},
    {"masked_field", "psnt"},
    {"textarea", "psntv"},
    {"field_close_on_enter", "n-"},
    {"field_enter_after_edit", "n-"},
    {"checkbox", "pntv"},
    {"text_list", "psnlc-"},
    {"table", "psnlc"},
    {"table_columns", "*"},
    {"table_options", "*"},
    {"drop_down", "psnlc-"},
    {"tabheader", "pnlc--"},
    {"scrollbar", "ps-nv"},
    {"scrollbar_options", "*"},
    {"scroll_area", "psn--"},
    {"scroll_area_end", "-"},
    {"group", "p"},
    {"group_end", "-"},
    {"style", "*"},
    {"style_type", "*"},
};

// Drops each backslash and keeps the character behind it, so "a\;b" becomes "a;b". A single
// backslash at the very end has nothing to protect and stays.
std::string without_escapes(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\\' && i + 1 < text.size()) ++i;
    plain += text[i];
  }
  return plain;
}

// Where this character stands without a backslash before it.
std::size_t find_plain(std::string_view text, char c) {
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\\') ++i;
    else if (text[i] == c) return i;
  }
  return text.npos;
}
// The result has at least one part: an empty text gives one empty part, and "a,,c" gives three.
// The parts are views into the text and still hold their backslashes.
std::vector<std::string_view> split_plain(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (;;) {
    const std::size_t end = find_plain(text, separator);
    parts.push_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
  }
}

// A missing or unreadable number counts as 0, so "8" gives 8 and 0.
void read_pair(std::string_view part, double& a, double& b) {
  const std::size_t comma = part.find(',');
  a = read_number(part.substr(0, comma)).value_or(0);
  b = comma == part.npos ? 0 : read_number(part.substr(comma + 1)).value_or(0);
}

// The unescaped part goes into `parts` whatever its letter means, so an index there is the part's
// place in the text.
void read_part(FormElement& e, char meaning, std::string_view part) {
  std::string plain = without_escapes(part);
  switch (meaning) {
    case 'p': read_pair(part, e.x, e.y); break;
    case 's': read_pair(part, e.w, e.h); break;
    case 'n': e.name = plain; break;
    case 't': e.text = plain; break;
    case 'i': e.picture = plain; break;
    case 'v': e.value = plain; break;
    // Items are split first and unescaped one by one, or an escaped comma would separate too:
    // "a\,b,,c" gives "a,b", "" and "c". An empty part gives no items instead of one empty item.
    case 'l':
      if (!part.empty())
        for (std::string_view item : split_plain(part, ',')) e.items.push_back(without_escapes(item));
      break;
    // Clamped while still a long long, so that the cast to int can't overflow. It isn't compared
    // with the number of items, so users of `chosen` have to check that.
    case 'c': e.chosen = static_cast<int>(std::clamp<long long>(read_whole(plain).value_or(0), 0, 1'000'000)); break;
  }
  e.parts.push_back(std::move(plain));
}

// When no row of that name is long enough the last one is returned, and the surplus parts are then
// read as "-". Null means that the name is unknown.
const Row* find_row(std::string_view type, std::size_t parts) {
  const Row* found = nullptr;
  for (const Row& row : rows) {
    if (row.type != type) continue;
    found = &row;
    if (row.parts == "*" || row.parts.size() >= parts) break;
  }
  return found;
}

// Goes through the members and through `parts`, which holds copies of the same texts, so that both
// stay alike. The type is left out, since everything else depends on it.
template <class F> void change_texts(FormElement& e, F change) {
  for (std::string* text : {&e.name, &e.text, &e.picture, &e.value}) change(*text);
  for (std::string& text : e.parts) change(text);
  for (std::string& text : e.items) change(text);
}

// "${key}" becomes what the node remembers under that key. Filled in after parsing, so that no text can add elements.
void fill_placeholders(std::string& text, const Metadata& node) {
  for (std::size_t at = text.find("${"); at != text.npos; at = text.find("${", at)) {
    const std::size_t end = text.find('}', at);
    // A "${" without a closing brace stays as it is, along with the rest of the text.
    if (end == text.npos) return;
    const std::string& value = node.text(std::string_view(text).substr(at + 2, end - at - 2));
    text.replace(at, end + 1 - at, value);
    // Goes on behind the inserted value. A value that holds its own "${key}" would otherwise be
    // filled in without end.
    at += value.size();
  }
}

bool is_one_of(const FormElement& e, std::initializer_list<std::string_view> types) {
  return std::ranges::count(types, e.type) > 0;
}
bool is_button(const FormElement& e) {
  return is_one_of(e, {"button", "exit_button", "image_button", "item_image_button"});
}
bool is_text_field(const FormElement& e) { return is_one_of(e, {"field", "masked_field", "textarea"}); }
bool is_list(const FormElement& e) { return is_one_of(e, {"text_list", "table"}); }

// The number of a line, tab or choice, given by its text or number; 0 when there is none.
int find_choice(const FormElement& e, const std::string& wanted) {
  // Texts go before numbers: with the items "3" and "1", a wanted "1" gives 2, the place of the
  // item that reads "1".
  for (std::size_t i = 0; i < e.items.size(); ++i)
    if (plain_text(e.items[i]) == wanted) return static_cast<int>(i) + 1;
  const long long number = read_whole(wanted).value_or(0);
  return number >= 1 && number <= static_cast<long long>(e.items.size()) ? static_cast<int>(number) : 0;
}
// Tries find_choice, then whole texts without regard to case, then beginnings. The last two count
// only if exactly one item fits. It throws instead of returning 0, so its result is a valid place
// from 1.
int choice(const FormElement& e, const std::string& wanted) {
  if (const int found = find_choice(e, wanted)) return found;
  // "zombie" will do for "Zombie" beside "Zombie Horse", and "Deutsch" for "Deutsch [de]".
  for (const bool is_whole : {true, false}) {
    const auto is_meant = [&](const std::string& item) {
      const std::string text = lower(plain_text(item));
      return is_whole ? text == lower(wanted) : text.starts_with(lower(wanted));
    };
    // An empty text begins every item and would pick the only one of a list with a single item,
    // hence the first condition.
    if (!wanted.empty() && std::ranges::count_if(e.items, is_meant) == 1)
      return static_cast<int>(std::ranges::find_if(e.items, is_meant) - e.items.begin()) + 1;
  }
  constexpr std::size_t most_told = 8;
  std::vector<std::string> offers;
  // Items after the eighth become "...", and the resize below leaves one of these: ten items give
  // eight texts and one "...".
  for (const std::string& item : e.items) offers.push_back(offers.size() < most_told ? plain_text(item) : "...");
  if (offers.size() > most_told) offers.resize(most_told + 1);
  throw std::runtime_error(
      cat(e.name, " offers ", wanted.empty() ? "" : cat("no \"", wanted, "\" but "), join(offers, ", ")));
}
// With "true" as its sixth part a drop-down sends the number of the choice, otherwise the text.
std::string drop_down_value(const FormElement& e, int chosen) {
  if (e.part(5) == "true") return std::to_string(chosen);
  // A `chosen` of 0 wraps to the largest size_t here, so the comparison below fails and the value
  // is "".
  const std::size_t i = static_cast<std::size_t>(chosen) - 1;
  return i < e.items.size() ? plain_text(e.items[i]) : "";
}

// Its field holds what was sent from it before.
void enter(FormElement& e, const std::string& value) {
  if (is_text_field(e) || e.type == "checkbox") e.value = value;
  else if (e.type == "scrollbar") e.value = std::to_string(form_event(value).index);
  else if (is_list(e)) e.chosen = form_event(value).index;
  else if (e.type == "tabheader" || (e.type == "drop_down" && e.part(5) == "true"))
    e.chosen = form_event("VAL:" + value).index;
  else if (const int chosen = e.type == "drop_down" ? find_choice(e, value) : 0) e.chosen = chosen;
}

}  // namespace

const std::string& FormElement::part(std::size_t i) const {
  // Static, because a reference to it is returned.
  static const std::string none;
  return i < parts.size() ? parts[i] : none;
}

std::vector<FormElement> parse_form(std::string_view text) {
  std::vector<FormElement> elements;
  // The corners of the areas that are still open, innermost last. Each is already a place in the
  // form, so adding the last one is enough.
  std::vector<std::pair<double, double>> areas;
  for (;;) {
    const std::size_t begin = text.find('[');
    if (begin == text.npos) return elements;
    const std::string_view type = trim(text.substr(0, begin));
    text.remove_prefix(begin + 1);
    const std::size_t end = find_plain(text, ']');
    const std::vector<std::string_view> parts = split_plain(text.substr(0, end), ';');
    // An element without its bracket uses up the whole rest, so the next round finds no "[" and
    // the loop ends.
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    const Row* row = find_row(type, parts.size());
    if (!row || end == text.npos) {
      log_warning("A form has no element \"", cut_text(type, 100), end == text.npos ? "\" that ends" : "\"");
      continue;
    }
    FormElement e{.type = std::string(type)};
    // In a "*" row the first part gets the letter "*", which read_part has no case for, so it
    // lands only in `parts` like those after it.
    for (std::size_t i = 0; i < parts.size(); ++i) read_part(e, i < row->parts.size() ? row->parts[i] : '-', parts[i]);
    // Taken off before the offset is added, so the end element itself lies in the outer area. One
    // end too many does nothing.
    if (type.ends_with("_end") && !areas.empty()) areas.pop_back();
    if (!areas.empty()) {
      e.x += areas.back().first;
      e.y += areas.back().second;
    }
    // Comes after the offset, so that an area doesn't move itself: group[2,0] inside group[1,1] is
    // kept as 3,1.
    if (type == "scroll_area" || type == "group") areas.emplace_back(e.x, e.y);
    elements.push_back(std::move(e));
  }
}

std::vector<FormElement> visible_form(Player player) {
  const OpenForm& shown = form_in_view(player);
  std::vector<FormElement> form = parse_form(shown.text);
  // A copy, since fields are taken out of it below for this view only.
  FormFields entered = shown.entered;
  if (shown.node && has_meta(*shown.node))
    for (FormElement& e : form) {
      // What the node remembers is shown as it is by now, not as it was sent.
      if (contains(e.value, "${")) std::erase_if(entered.all, [&](const auto& field) { return field.first == e.name; });
      // Has to follow the check above, which could no longer find "${" in a filled value. Entered
      // values come later still, so a "${" that a player typed stays as typed.
      change_texts(e, [&](std::string& text) { fill_placeholders(text, meta(*shown.node)); });
    }
  enter_into_form(form, entered);
  // One no_prefix anywhere in the form is enough. The prefix joins after the steps above, so its
  // elements get neither the node's texts nor entered values, but they are translated.
  if (std::ranges::count(form, "no_prefix", &FormElement::type) == 0) {
    std::vector<FormElement> prefix = parse_form(form_prefix(player));
    form.insert(form.begin(), std::move_iterator(prefix.begin()), std::move_iterator(prefix.end()));
  }
  translate_form(form, player.language());
  return form;
}

// A name alone isn't enough: tooltip and field_close_on_enter carry one too, but it points at
// another field.
bool takes_input(const FormElement& e) {
  if (e.name.empty()) return false;
  return is_button(e) || is_text_field(e) || is_list(e) ||
         is_one_of(e, {"checkbox", "drop_down", "tabheader", "scrollbar"});
}
void enter_into_form(std::vector<FormElement>& form, const FormFields& sent) {
  for (FormElement& e : form)
    if (const std::string* value = sent.find(e.name)) enter(e, *value);
}
void translate_form(std::vector<FormElement>& form, const std::string& language) {
  for (FormElement& e : form) change_texts(e, [&](std::string& text) { text = translate(text, language); });
}

namespace {

// Skips elements that merely refer to the name, so a field_close_on_enter before its field isn't
// taken for it. The pointer leads into `form`.
const FormElement* find_field(const std::vector<FormElement>& form, const std::string& name) {
  const auto e = std::ranges::find_if(form, [&](const FormElement& e) { return e.name == name && takes_input(e); });
  return e == form.end() ? nullptr : &*e;
}

bool is_text(const std::vector<FormElement>& form, const Pressed& pressed) {
  // all_of is true for an empty list, so that case is ruled out first.
  return !pressed.empty() && std::ranges::all_of(pressed, [&](const auto& field) {
    const FormElement* e = find_field(form, field.first);
    return e && is_text_field(*e);
  });
}

}  // namespace

bool is_only_typed(const std::vector<FormElement>& form, const Pressed& pressed) {
  // Any text area with a name will do; it needn't be among the pressed fields.
  const auto is_written_in = [](const FormElement& e) { return e.type == "textarea" && !e.name.empty(); };
  return is_text(form, pressed) && std::ranges::any_of(form, is_written_in);
}

FormFields fill_in(const std::vector<FormElement>& form, const Pressed& pressed) {
  if (pressed.size() == 1 && pressed[0].first == "quit") return {{{"quit", "true"}}};  // Escape sends no fields
  FormFields sent;
  // First what goes along with every answer. Checkboxes, lists, tabs and buttons are missing here
  // because they are sent only when pressed.
  for (const FormElement& e : form) {
    if (e.name.empty()) continue;
    if (is_text_field(e)) sent.set(e.name, e.value);
    else if (e.type == "drop_down") sent.set(e.name, drop_down_value(e, e.chosen));
    else if (e.type == "scrollbar") sent.set(e.name, cat("VAL:", read_whole(e.value).value_or(0)));
  }
  // The pressed fields then replace these values in their place or are added at the end. For lists
  // and scrollbars an event such as "DBL:1" goes as given. Otherwise the line of a text list is
  // looked up, so "two" may become "CHG:2", while the value of a table or scrollbar just gets
  // "CHG:" in front.
  for (const auto& [name, value] : pressed) {
    const FormElement* e = find_field(form, name);
    if (name == "quit") sent.set(name, "true");
    else if (!e) throw std::runtime_error(cat("the form has no field \"", name, "\""));
    else if (is_text_field(*e)) sent.set(name, value);
    else if (is_button(*e)) sent.set(name, value.empty() ? plain_text(e->text) : value);
    else if (e->type == "checkbox") sent.set(name, !value.empty() ? value : e->value == "true" ? "false" : "true");
    else if (e->type == "drop_down") sent.set(name, drop_down_value(*e, choice(*e, value)));
    else if (e->type == "tabheader") sent.set(name, std::to_string(choice(*e, value)));
    else if (form_event(value).kind != FormEvent::none) sent.set(name, value);
    else sent.set(name, cat("CHG:", e->type == "text_list" ? std::to_string(choice(*e, value)) : value));
    if (e && e->type == "exit_button") sent.set("quit", "true");
  }
  // From here on Enter was pressed in a field, the last one given. is_text is false for an empty
  // list, so back() has something to return.
  if (!is_text(form, pressed) || is_only_typed(form, pressed)) return sent;
  const std::string& entered = pressed.back().first;
  sent.set("key_enter_field", entered);
  // Enter closes the form unless a field_close_on_enter for this very field says "false".
  const bool stays = std::ranges::any_of(form, [&](const FormElement& e) {
    return e.type == "field_close_on_enter" && e.name == entered && e.part(1) == "false";
  });
  if (!stays) sent.set("quit", "true");
  return sent;
}

}  // namespace engine
