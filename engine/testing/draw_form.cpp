// A form as text: a line for each thing on it, from the top left to the bottom right, its fields by the names that
// `press` takes and its lists by the names that `move` takes.
#include <algorithm>
#include <map>
#include "engine/client/form_parse.h"
#include "engine/client/records.h"
#include "engine/testing/draw_form.h"
#include "engine/testing/hand.h"

namespace engine {
namespace {

std::string without_tags(std::string_view text) {
  std::string plain;
  bool in_tag = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (in_tag) in_tag = text[i] != '>';
    else if (text[i] == '<') in_tag = true;
    else plain += text[i] == '\\' && i + 1 < text.size() ? text[++i] : text[i];
  }
  return plain;
}

// An icon as words: "server_ping_4.png" is "ping 4", "server_flags_pvp.png" is "pvp". The column says what its numbers
// stand for; 0 is mostly an empty picture.
std::string icon_words(const std::string& column, const std::string& cell) {
  const std::string options = column + ",", key = cat(",", cell, "=");
  const std::size_t at = options.find(key);
  std::string name = at == options.npos ? cell : options.substr(at + key.size(), options.find(',', at + 1) - at - key.size());
  name = name.substr(name.rfind('/') + 1);
  std::vector<std::string> words = split(name.substr(0, name.find('.')), "_");
  if (words.empty() || words.back() == "blank") return "";
  const std::size_t last = words.size() - 1;
  return last > 0 && read_whole(words[last]) ? cat(words[last - 1], " ", words[last]) : words[last];
}

// A box right under a button is its light.
bool is_lit(const FormElement& button, const std::vector<FormElement>& form) {
  return std::ranges::any_of(form, [&](const FormElement& e) {
    const bool under = e.type == "box" && std::tie(e.x, e.y, e.w, e.h) == std::tie(button.x, button.y, button.w, button.h);
    return under && read_color(e.part(2)).value_or(0) >> 24;  // and can be seen
  });
}

bool moves_an_area(const FormElement& e, const std::vector<FormElement>& form) {
  if (e.type != "scrollbar") return false;
  return std::ranges::any_of(form, [&](const FormElement& area) { return area.type == "scroll_area" && area.name == e.name; });
}

struct Drawing {
  const std::vector<FormElement>& form;
  DrawStyle style;
  Player player;
  std::map<std::string, std::string> tooltips;  // by field
  std::vector<std::string> lines;

  std::string item_words(const std::string& item) const {
    const ItemStack stack(item);
    const std::string text = plain_text(translate(stack.short_description(), player ? player.language() : ""));
    if (text.empty()) return item;
    return stack.count > 1 ? cat(text, " ", stack.count) : text;
  }

  // How many there are stands on the picture.
  static std::string with_count(const std::string& item, const std::string& tip) {
    const int count = ItemStack(item).count;
    const std::size_t end = std::min(tip.find('\n'), tip.size());
    return count > 1 ? cat(tip.substr(0, end), " ", count, tip.substr(end)) : tip;
  }
  // Recipes are drawn with buttons named after their items: there it matters how they lie to each other.
  std::string cell(const FormElement& e) const {
    const bool in_recipe = style == DrawStyle::by_place && e.type == "item_image_button" && ItemStack(e.picture).name == Name(e.name);
    return in_recipe ? cat(" at ", std::round(e.x), ",", std::round(e.y)) : "";
  }

  // A button with a picture has room for a short text at most: then the tooltip tells what it is for.
  std::string text_of(const FormElement& e) const {
    const auto tip = tooltips.find(e.name);
    const bool has_tip = tip != tooltips.end(), has_item = e.type == "item_image_button", has_icon = e.type == "image_button";
    std::string text = plain_text(e.text);
    if (has_tip && (text.empty() || has_icon || has_item)) text = has_item ? with_count(e.picture, tip->second) : tip->second;
    else if (text.empty()) text = has_icon ? icon_words("", e.picture) : has_item ? item_words(e.picture) : e.picture;
    return is_lit(e, form) ? cat("[", quoted(text), "]") : quoted(text);
  }

  // A button may lie on a larger one that does the same, as on the picture of a tab.
  bool is_covered(const FormElement& e) const {
    return style == DrawStyle::by_place && std::ranges::any_of(form, [&](const FormElement& other) {
      const bool inside = other.x >= e.x && other.y >= e.y && other.x + other.w <= e.x + e.w && other.y + other.h <= e.y + e.h;
      return inside && other.type == "item_image_button" && e.type == "button" && text_of(other) == text_of(e);
    });
  }

  void draw_list(const FormElement& e) {
    const OpenForm* open = open_form(player);
    std::string place = e.part(0), list = e.part(1);
    if (place == "context" && open && open->node) place = cat("node:", open->node->x, ",", open->node->y, ",", open->node->z);
    const std::string name = place == "current_player" ? list : cat(place, ":", list);
    const int first = static_cast<int>(read_whole(e.part(4)).value_or(0)) + 1, count = static_cast<int>(e.w) * static_cast<int>(e.h);
    lines.push_back(cat("list ", quoted(name), " slots ", first, " to ", first + count - 1));
    std::vector<ItemStack> stacks;
    try { stacks = stacks_in(player, name); } catch (const std::runtime_error&) {}
    for (int slot = first; slot < first + count && slot <= static_cast<int>(stacks.size()); ++slot)
      if (const ItemStack& stack = stacks[static_cast<std::size_t>(slot) - 1]; !stack.empty()) lines.push_back(cat("  ", slot, " ", stack.to_text()));
  }

  void draw_lines(const FormElement& e) {
    lines.push_back(cat("lines ", quoted(e.name)));
    for (std::size_t i = 0; i < e.items.size(); ++i)
      lines.push_back(cat(static_cast<int>(i) + 1 == e.chosen ? "* " : "  ", i + 1, " ", plain_text(e.items[i])));
  }

  // Colours and tooltips have columns of their own, which nobody reads as text. Empty cells take no room.
  void draw_table(const FormElement& e, const std::vector<std::string>& columns) {
    lines.push_back(cat("table ", quoted(e.name)));
    const std::size_t width = std::max<std::size_t>(1, columns.size());
    for (std::size_t row = 0; row * width < e.items.size(); ++row) {
      std::vector<std::string> cells;
      for (std::size_t i = 0; i < width && row * width + i < e.items.size(); ++i)
        if (columns.empty() || columns[i].starts_with("text")) cells.push_back(plain_text(e.items[row * width + i]));
        else if (columns[i].starts_with("image")) cells.push_back(icon_words(columns[i], e.items[row * width + i]));
      std::erase(cells, "");
      lines.push_back(cat(static_cast<int>(row) + 1 == e.chosen ? "* " : "  ", row + 1, " ", join(cells, " | ")));
    }
  }

  std::string choices(const FormElement& e) const {
    std::string all;
    const std::size_t chosen = static_cast<std::size_t>(e.chosen) - 1;
    if (style == DrawStyle::numbered && e.items.size() > most_choices)
      return cat(" [", quoted(chosen < e.items.size() ? plain_text(e.items[chosen]) : ""), "] of ", e.items.size());
    for (std::size_t i = 0; i < e.items.size(); ++i) {
      const std::string item = quoted(plain_text(e.items[i]));
      all += static_cast<int>(i) + 1 == e.chosen ? cat(" [", item, "]") : cat(" ", item);
    }
    return all;
  }

  void draw(const FormElement& e, const std::vector<std::string>& columns) {
    const std::string& type = e.type;
    const std::string name = quoted(e.name);
    if (is_covered(e)) return;
    if (type == "label") lines.push_back(plain_text(e.text));
    else if (type == "rich_text") lines.push_back(without_tags(plain_text(e.text)));
    // What is seen on a picture. Numbered forms keep tooltips for those who ask.
    else if (type == "tooltip" && e.name.empty() && style == DrawStyle::by_place) lines.push_back(plain_text(e.text));
    else if (type == "item_image") lines.push_back(cat("item ", e.picture));
    else if (type == "button" || type == "image_button" || type == "item_image_button") lines.push_back(cat("button ", name, " ", text_of(e), cell(e)));
    else if (type == "exit_button") lines.push_back(cat("button ", name, " ", text_of(e), " closes"));
    else if (type == "field" || (type == "textarea" && !e.name.empty())) lines.push_back(cat("field ", name, " ", text_of(e), " = ", quoted(e.value)));
    else if (type == "textarea") lines.push_back(cat(plain_text(e.text), e.text.empty() ? "" : "\n", plain_text(e.value)));
    else if (type == "masked_field") lines.push_back(cat("field ", name, " ", text_of(e), " hidden"));
    else if (type == "checkbox") lines.push_back(cat("checkbox ", name, " ", text_of(e), " = ", e.value == "true"));
    else if (type == "drop_down") lines.push_back(cat("choice ", name, choices(e)));
    else if (type == "tabheader") lines.push_back(cat("tabs ", name, choices(e)));
    else if (type == "scrollbar" && !moves_an_area(e, form)) lines.push_back(cat("scrollbar ", name, " = ", e.value));
    else if (type == "list") draw_list(e);
    else if (type == "text_list") draw_lines(e);
    else if (type == "table") draw_table(e, columns);
  }
};

}  // namespace

std::string draw_form(Player player) { return draw_form(visible_form(player), DrawStyle::by_place, player); }

std::vector<const FormElement*> numbered_fields(const std::vector<FormElement>& form) {
  std::vector<const FormElement*> fields;
  for (const FormElement& e : form) if (takes_input(e) && !moves_an_area(e, form)) fields.push_back(&e);
  return fields;
}

std::string draw_form(const std::vector<FormElement>& form, DrawStyle style, Player player) {
  Drawing drawing{form, style, player, {}, {}};
  // Columns belong to the tables after them, so they are noted before the elements are put in order.
  std::vector<std::string> columns;
  std::vector<std::pair<const FormElement*, std::vector<std::string>>> elements;
  for (const FormElement& e : form) {
    if (e.type == "table_columns") columns = e.parts;
    if (e.type == "tooltip" && !e.name.empty()) drawing.tooltips[e.name] = plain_text(e.text);
    elements.emplace_back(&e, e.type == "table" ? columns : std::vector<std::string>());
  }
  if (style == DrawStyle::by_place) std::stable_sort(elements.begin(), elements.end(), [](const auto& a, const auto& b) {
    return std::pair(a.first->y, a.first->x) < std::pair(b.first->y, b.first->x);
  });
  const std::vector<const FormElement*> numbered = numbered_fields(form);
  for (const auto& [element, its_columns] : elements) {
    const std::size_t line = drawing.lines.size();
    drawing.draw(*element, its_columns);
    const auto number = std::ranges::find(numbered, element) - numbered.begin() + 1;
    if (style == DrawStyle::numbered && number <= std::ssize(numbered)) drawing.lines[line].insert(0, cat(number, ": "));
  }
  return join(drawing.lines, "\n");
}

}  // namespace engine
