// A form as text: a line for each thing on it, its fields by the names and numbers that `press` takes and its lists by
// the names that `move` takes.
#include "engine/terminal/draw_form.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <set>
#include <span>
#include "engine/client/records.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/form_lists.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

// A backslash outside a tag is dropped and the character after it kept as it is, so `a\<b` gives
// "a<b" and the bracket opens no tag. Inside a tag a backslash has no such effect, and one at the
// very end of the text stays.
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
  // The cell is looked up among the column's options: with the column
  // "image,0=blank.png,1=server_ping_4.png" and the cell "1", the key ",1=" leads to
  // "server_ping_4.png". The comma put after the column ends the last option like all others, so
  // the search for the next comma finds one. A cell that is not listed is itself taken as the file
  // name.
  const std::string options = column + ",", key = cat(",", cell, "=");
  const std::size_t at = options.find(key);
  std::string name =
      at == options.npos ? cell : options.substr(at + key.size(), options.find(',', at + 1) - at - key.size());
  name = name.substr(name.rfind('/') + 1);
  std::vector<std::string> words = split(name.substr(0, name.find('.')), "_");
  if (words.empty() || words.back() == "blank") return "";
  // A number alone says little, so it takes the word before it along. A name that is only a number
  // has no such word, which is why `last > 0` is asked first.
  const std::size_t last = words.size() - 1;
  return last > 0 && read_whole(words[last]) ? cat(words[last - 1], " ", words[last]) : words[last];
}

// A box right under a button is its light.
bool is_lit(const FormElement& button, const std::vector<FormElement>& form) {
  return std::ranges::any_of(form, [&](const FormElement& e) {
    const bool under =
        e.type == "box" && std::tie(e.x, e.y, e.w, e.h) == std::tie(button.x, button.y, button.w, button.h);
    // The shift comes before the `&&`, so what counts is whether anything is set above the lowest
    // 24 bits of the colour. A colour that cannot be read counts as 0, and the button as not lit.
    return under && read_color(e.part(2)).value_or(0) >> 24;  // and can be seen
  });
}

bool is_button(const FormElement& e) {
  return e.type == "button" || e.type == "exit_button" || e.type == "image_button" || e.type == "item_image_button";
}
// A text on a button belongs to it, such as the price of what it buys.
bool is_on_button(const FormElement& label, const std::vector<FormElement>& form) {
  // Only the corner where the label starts is looked at. The right and lower edges are left out,
  // so a label that starts just where two buttons meet belongs to one of them and not to both.
  return label.type == "label" && std::ranges::any_of(form, [&](const FormElement& e) {
    return is_button(e) && label.x >= e.x && label.x < e.x + e.w && label.y >= e.y && label.y < e.y + e.h;
  });
}

// What a picture says that is filled in part, such as a fire that burns down: "fire 60%". "" for all others.
std::string share_of(const std::string& picture) {
  // From "[lowpart:60:default_furnace_fire_fg.png" the parts are "60" and the file name. That
  // loses its ending, then "_fg", and of "default_furnace_fire" the last word stays: "fire 60%".
  // `draw` and `meant_for` take an empty answer to mean that this is no such picture.
  constexpr std::string_view filled = "[lowpart:";
  const std::size_t at = picture.find(filled);
  if (at == picture.npos) return "";
  const std::vector<std::string> parts = split(std::string_view(picture).substr(at + filled.size()), ":");
  if (parts.size() < 2) return "";
  std::string name = parts[1].substr(0, parts[1].find('.'));
  for (const std::string_view end : {"_fg", "_active"})
    if (name.ends_with(end)) name.erase(name.size() - end.size());
  return cat(name.substr(name.rfind('_') + 1), " ", parts[0], "%");
}

// Such a scrollbar only shifts the view of the area with the same name. It gets no line in `draw`
// and no number in `numbered_fields`, and both must ask here to agree.
bool moves_an_area(const FormElement& e, const std::vector<FormElement>& form) {
  if (e.type != "scrollbar") return false;
  return std::ranges::any_of(form, [&](const FormElement& area) {
    return area.type == "scroll_area" && area.name == e.name;
  });
}

// Where the ingredients of a recipe belong. It is drawn as buttons named after their items, or after those and the
// groups for which they stand; an arrow leads on to what they make.
std::map<const FormElement*, std::string> places_in_recipe(const std::vector<FormElement>& form) {
  // One pass in the order of the form: ingredients gather until an arrow gives them their places,
  // and the next recipe button after it is what they make. Without an arrow they get no place at
  // all. The keys are addresses of elements in `form`, so the map is good only while that vector
  // stays as it is.
  std::map<const FormElement*, std::string> places;
  std::vector<const FormElement*> ingredients;
  bool is_made = false;
  for (const FormElement& e : form) {
    const std::string item = e.type == "item_image_button" ? ItemStack(e.picture).name.str() : "";
    // The item must not be empty, or a button without a name would count as an ingredient.
    const bool in_recipe = !item.empty() && (e.name == item || e.name.starts_with(item + "."));
    if (in_recipe && is_made) {
      places[&e] = " is made";
      // Only one button is made by each arrow; a further one begins the ingredients of the next
      // recipe.
      is_made = false;
    } else if (in_recipe) {
      ingredients.push_back(&e);
    } else if (e.type == "image" && contains(e.picture, "arrow") && !ingredients.empty()) {
      const double left = (*std::ranges::min_element(ingredients, {}, &FormElement::x))->x;
      const double top = (*std::ranges::min_element(ingredients, {}, &FormElement::y))->y;
      for (const FormElement* i : ingredients) {
        // Places are counted from the leftmost and topmost ingredient in steps of one button.
        // Rounding swallows the gaps between them: with buttons 1 wide at 0 and 1.1, the second is
        // at round(1.1) + 1, column 2.
        const double row = std::round((i->y - top) / i->h) + 1, column = std::round((i->x - left) / i->w) + 1;
        places[i] = cat(" in row ", row, ", column ", column);
      }
      ingredients.clear();
      is_made = true;
    } else if (e.type == "label" || takes_input(e)) {
      // A label or another input ends the group, so that buttons before it are not taken for
      // ingredients of an arrow further on.
      ingredients.clear();
      is_made = false;
    }
  }
  return places;
}

// What is worked out once for a whole form, so that each element can be put in words with a look
// at the others. `draw` adds to `lines`; the other methods only read. It is also made without
// drawing anything, with an empty player, just to ask `words_on` what a field is called.
struct Drawing {
  // Only a reference: the form must outlive the drawing, and must not be changed meanwhile, since
  // `recipe_places` finds elements by their address.
  const std::vector<FormElement>& form;
  DrawStyle style;
  Player player;
  std::vector<FormList> lists;
  std::map<const FormElement*, std::string> recipe_places;
  std::map<std::string, std::string> tooltips;  // by field
  std::vector<std::string> lines;

  std::string item_words(const std::string& item) const {
    const ItemStack stack(item);
    // The description is translated into the player's language, or with "" for the language when
    // there is no player. If nothing is left of it, `called` names the stack instead. Five of a
    // "Stone" become "5 Stone".
    const std::string text = one_line(translate(stack.short_description(), player ? player.language() : ""));
    return text.empty() ? called(stack) : stack.count > 1 ? cat(stack.count, " ", text) : text;
  }

  // How many there are stands on the picture.
  static std::string with_count(const std::string& item, const std::string& tip) {
    const int count = ItemStack(item).count;
    return count > 1 ? cat(count, " ", tip) : tip;
  }
  std::string cell(const FormElement& e) const {
    // Places in a recipe are told in play only. In the other styles nothing is added to the
    // button.
    const auto place = recipe_places.find(&e);
    return style != DrawStyle::play || place == recipe_places.end() ? "" : place->second;
  }

  // A button with a picture has room for a short text at most: then the tooltip tells what it is for.
  std::string words_on(const FormElement& e) const {
    // The first that fits is taken: the tooltip, if there is no text or the button has a picture;
    // the item with the text behind it; for an image button without text its name, if the picture
    // contains it, or else the words of the icon; last the picture itself. Unnamed elements find
    // no tooltip, as `begin_drawing` keeps only those with a name.
    const auto tip = tooltips.find(e.name);
    const bool has_tip = tip != tooltips.end(), has_item = e.type == "item_image_button",
               has_icon = e.type == "image_button";
    std::string text = plain_text(e.text);
    if (has_tip && (text.empty() || has_icon || has_item))
      text = has_item ? with_count(e.picture, tip->second) : tip->second;
    else if (has_item) text = trim(cat(item_words(e.picture), " ", trim(text)));
    else if (text.empty() && has_icon)
      text = !e.name.empty() && contains(e.picture, e.name) ? replace_all(e.name, "_", " ") : icon_words("", e.picture);
    else if (text.empty()) text = e.picture;
    // The list `{e}` holds this one element, so only labels on this very button are added. For
    // anything but a button nothing matches. `draw` leaves these labels out, and here is where
    // their text comes back.
    for (const FormElement& label : form)
      if (is_on_button(label, {e})) text = trim(cat(text, " ", plain_text(label.text)));
    // Outside of play line breaks are kept, so those who compare or list the words call `one_line`
    // on them first.
    return style == DrawStyle::play ? one_line(text) : text;
  }
  std::string text_of(const FormElement& e) const {
    const std::string text = quoted(words_on(e));
    return is_lit(e, form) ? cat("[", text, "]") : text;
  }
  // As a person would: by its first line, in small letters or large ones.
  bool is_called(const FormElement& e, const std::string& given) const {
    // An element without words is called nothing, not even by an empty name. Where the words are
    // "Play / online", "play" is enough, but "pla" is not; looser matches are left to
    // `fields_meant`.
    const std::string words = lower(one_line(words_on(e)));
    return !words.empty() && (words == lower(given) || words.starts_with(lower(given) + " / "));
  }

  // A button may lie on a larger one that does the same, as on the picture of a tab.
  bool is_covered(const FormElement& e) const {
    // Only a plain button gives way, and only to an item button that lies wholly within it, edges
    // included, and reads the same. The texts are compared last because they take the most work,
    // and with the brackets of a light, so a lit and an unlit one both stay.
    return style == DrawStyle::play && std::ranges::any_of(form, [&](const FormElement& other) {
      const bool inside =
          other.x >= e.x && other.y >= e.y && other.x + other.w <= e.x + e.w && other.y + other.h <= e.y + e.h;
      return inside && other.type == "item_image_button" && e.type == "button" && text_of(other) == text_of(e);
    });
  }

  // Names that only say that there is a slot tell nothing and become "". Of
  // "slot_boots_background.png" the word "boots" is left.
  static std::string without_slot(const std::string& picture) {
    const std::string plain = replace_all(picture, "_background", "");
    const std::string words = icon_words("", plain);
    const bool is_any = words == "slot" || words == "bg" || words == "itemslot" || words == "icon";
    return is_any ? "" : words;
  }

  // Behind an empty slot a picture may tell what belongs there: "kyr_inventory_empty_armor_slot_boots.png" is "boots".
  std::string meant_for(const FormElement& list) const {
    // The picture may stand out a little on each side, so its size may differ by twice as much as
    // its corner. Behind a list at 1, 1 of size 1 by 1, one at 0.95, 0.95 of size 1.1 by 1.1 still
    // counts. Pictures filled in part are passed over, as `draw` gives them a line of their own.
    constexpr double border = 0.1;
    const auto lies_behind = [&](const FormElement& e) {
      return std::abs(e.x - list.x) < border && std::abs(e.y - list.y) < border &&
             std::abs(e.w - list.w) < 2 * border && std::abs(e.h - list.h) < 2 * border;
    };
    for (const FormElement& e : form)
      if (e.type == "image" && lies_behind(e) && share_of(e.picture).empty())
        if (const std::string words = without_slot(e.picture); !words.empty()) return words;
    return "";
  }

  void draw_list(const FormElement& e) {
    const std::string name = list_name(e, player);
    const int columns = static_cast<int>(e.w), rows = static_cast<int>(e.h);
    // The form counts the start from 0, the text from 1. A start of 8 with 8 columns and 3 rows
    // gives 9 to 9 + 24 - 1 = 32, so "slots 9 to 32, 3 rows of 8".
    const int first = static_cast<int>(read_whole(e.part(4)).value_or(0)) + 1, last = first + columns * rows - 1;
    const auto list = std::ranges::find(lists, name, &FormList::name);
    std::string line =
        cat("list ", quoted(list == lists.end() ? name : list->shown), first == last ? " slot " : " slots ", first);
    if (first != last) line += cat(" to ", last);
    if (rows > 1) line += cat(", ", rows, " rows of ", columns);
    if (const std::string use = columns * rows == 1 ? meant_for(e) : ""; !use.empty()) line += cat(" for ", use);
    lines.push_back(line);
    std::vector<ItemStack> stacks;
    // A list that cannot be read still gets its heading, just with no stacks below it.
    try {
      stacks = stacks_in(player, name);
    } catch (const std::runtime_error&) {
    }
    // The part shown may reach beyond the end of the list, so the loop stops at whichever comes
    // first. Empty slots get no line; the slot numbers on the others show the gaps.
    for (int slot = first; slot <= last && slot <= static_cast<int>(stacks.size()); ++slot)
      if (const ItemStack& stack = stacks[static_cast<std::size_t>(slot) - 1]; !stack.empty())
        lines.push_back(cat("  ", slot, ": ", called(stack)));
  }

  // Names from outside, such as of folders, may hold a line break.
  static std::string in_row(const std::string& text) { return replace_all(plain_text(text), "\n", " "); }

  void draw_lines(const FormElement& e) {
    // The heading stands at the margin and each row begins with two blanks or "* ". `changed_part`
    // tells rows from headings by just that, which is why `in_row` must take line breaks out of
    // the items.
    lines.push_back(cat("lines ", quoted(e.name)));
    for (std::size_t i = 0; i < e.items.size(); ++i)
      lines.push_back(cat(static_cast<int>(i) + 1 == e.chosen ? "* " : "  ", i + 1, " ", in_row(e.items[i])));
  }

  // Colours and tooltips have columns of their own, which nobody reads as text. Empty cells take no room.
  void draw_table(const FormElement& e, const std::vector<std::string>& columns) {
    lines.push_back(cat("table ", quoted(e.name)));
    // The cells come as one flat list, row after row: six of them under three columns are two
    // rows. With no columns given each cell is a row, and a width of at least 1 keeps the loop
    // moving.
    const std::size_t width = std::max<std::size_t>(1, columns.size());
    for (std::size_t row = 0; row * width < e.items.size(); ++row) {
      std::vector<std::string> cells;
      for (std::size_t i = 0; i < width && row * width + i < e.items.size(); ++i)
        if (columns.empty() || columns[i].starts_with("text")) cells.push_back(in_row(e.items[row * width + i]));
        else if (columns[i].starts_with("image")) cells.push_back(icon_words(columns[i], e.items[row * width + i]));
      // A row with no cells left is still written, so that the numbers of the rows after it hold.
      std::erase(cells, "");
      lines.push_back(cat(static_cast<int>(row) + 1 == e.chosen ? "* " : "  ", row + 1, " ", join(cells, " | ")));
    }
  }

  std::string choices(const FormElement& e) const {
    std::string all;
    // `chosen` counts from 1. With nothing chosen, 0 wraps round to a huge number, which the check
    // against the size below turns into an empty text.
    const std::size_t chosen = static_cast<std::size_t>(e.chosen) - 1;
    if (style == DrawStyle::menu && e.items.size() > most_choices)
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
    // These elements draw nothing, but may have a number all the same; numbers can thus be missing
    // from the text without the others shifting.
    if (is_covered(e) || is_on_button(e, form)) return;
    if (type == "label" && (e.text == "-" || e.text == "+")) return;  // the ends of a scrollbar
    // The first branch that fits decides, so special cases stand before general ones: a textarea
    // with a name is a field, one without is only text. A type that fits none, such as a plain
    // image, leaves no line.
    if (type == "label") lines.push_back(plain_text(e.text));
    else if (type == "rich_text") lines.push_back(without_tags(plain_text(e.text)));
    // What is seen on a picture. Numbered forms keep tooltips for those who ask.
    else if (type == "tooltip" && e.name.empty() && style == DrawStyle::play) lines.push_back(plain_text(e.text));
    else if (type == "item_image") lines.push_back(cat("item ", item_words(e.picture)));
    else if (type == "image" && !share_of(e.picture).empty()) lines.push_back(share_of(e.picture));
    else if (type == "button" || type == "image_button" || type == "item_image_button")
      lines.push_back(cat("button ", name, " ", text_of(e), cell(e)));
    else if (type == "exit_button") lines.push_back(cat("button ", name, " ", text_of(e), " closes"));
    else if (type == "field" || (type == "textarea" && !e.name.empty()))
      lines.push_back(cat("field ", name, " ", text_of(e), " = ", quoted(e.value)));
    else if (type == "textarea")
      lines.push_back(cat(plain_text(e.text), e.text.empty() ? "" : "\n", plain_text(e.value)));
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

Drawing begin_drawing(const std::vector<FormElement>& form, DrawStyle style, Player player) {
  // The values go by the order in which the fields of `Drawing` are declared, so both must change
  // together. The form is passed on as a reference, not copied.
  Drawing drawing{form, style, player, lists_on(form, player), places_in_recipe(form), {}, {}};
  for (const FormElement& e : form)
    // Of what a button costs it shows in red what somebody lacks.
    if (e.type == "tooltip" && !e.name.empty()) drawing.tooltips[e.name] = plain_text(tell_red(e.text, " (missing)"));
  return drawing;
}

}  // namespace

std::string draw_form(Player player) { return draw_form(visible_form(player), DrawStyle::play, player); }

// The same form gives the same numbers, so `draw_form` can show them and `field_called` find them
// again without either storing them. The pointers lead into `form` and last only as long as it
// does.
std::map<int, const FormElement*> numbered_fields(const std::vector<FormElement>& form) {
  std::map<int, const FormElement*> fields;
  int number = 0;
  for (const FormElement& e : form) {
    if (!takes_input(e) || moves_an_area(e, form)) continue;
    // A number that is also the name of some element is skipped, so that what is typed has one
    // meaning. With inputs named "a", "2" and "b" the numbers are 1, 3 and 4, and "2" still finds
    // the one with that name.
    do ++number;
    while (std::ranges::find(form, cat(number), &FormElement::name) != form.end());
    fields[number] = &e;
  }
  return fields;
}

namespace {

// "creative" will do for "Creative Mode", and "stone slab" for "Stone Slab 2", when nothing else fits as well.
std::vector<int> fields_meant(const std::vector<FormElement>& form, const std::string& given) {
  const Drawing drawing = begin_drawing(form, DrawStyle::menu, {});
  // This is the weakest fit that counts. A better one throws out what was found before, and equal
  // ones all stay, so that the callers can see when a name is not clear.
  Fit best = Fit::by_inner_name;
  std::vector<int> meant;
  for (const auto& [number, field] : numbered_fields(form)) {
    const std::string words = one_line(drawing.words_on(*field)), name = words.substr(0, words.find(" / "));
    const std::size_t end = name.rfind(' ');
    // Of "Stone Slab 2" the last word is a number, so "Stone Slab" is tried as well and the better
    // fit counts. "Creative Mode" ends in no number and is tried whole.
    const bool has_count = end != name.npos && read_whole(name.substr(end + 1));
    const Fit fits = std::max(fit(given, words), fit(given, name.substr(0, has_count ? end : name.npos)));
    if (fits > best) meant.clear();
    best = std::max(best, fits);
    if (fits == best) meant.push_back(number);
  }
  return meant;
}

}  // namespace

namespace {

// What stands below a heading that is called so, or in "game world" only what has the rest of the name.
std::vector<int> fields_under(const std::vector<FormElement>& form, const std::string& given) {
  constexpr double aside = 0.5;
  const Drawing drawing = begin_drawing(form, DrawStyle::menu, {});
  const std::string words = lower(given);
  std::map<const FormElement*, int> numbers;
  for (const auto& [number, field] : numbered_fields(form)) numbers[field] = number;
  std::vector<int> found;
  const FormElement* heading = nullptr;
  for (const FormElement& e : form) {
    if (e.type == "label") heading = &e;
    // The heading is the last label before the field in the order of the form, and the field must
    // start within half a unit of it sideways. Nothing asks how far below it stands.
    if (!heading || !numbers.contains(&e) || std::abs(e.x - heading->x) > aside) continue;
    const std::string above = lower(plain_text(heading->text));
    // The heading alone finds all its fields. "game world" finds only the one that reads "World"
    // under "Game".
    if (words == above || words == cat(above, " ", lower(one_line(drawing.words_on(e))))) found.push_back(numbers[&e]);
  }
  return found;
}

}  // namespace

std::string field_called(const std::vector<FormElement>& form, const std::string& given) {
  const std::map<int, const FormElement*> fields = numbered_fields(form);
  // What is no number becomes 0, which no field has, as they count from 1. The clamp keeps a huge
  // number from being cut down by the cast to one that some field does have.
  const auto found = fields.find(static_cast<int>(std::clamp<long long>(read_whole(given).value_or(0), 0, 1'000'000)));
  if (found != fields.end()) return found->second->name;
  // From here on the strict ways come before the loose: the exact name, the words on a field or
  // the end of its name after a colon, the best fit, and last the heading above. If all fail or
  // leave a choice, `given` comes back unchanged, so the caller must still look whether such a
  // field exists.
  if (std::ranges::find(form, given, &FormElement::name) != form.end()) return given;
  const Drawing drawing = begin_drawing(form, DrawStyle::menu, {});
  for (const auto& [number, field] : fields)
    if (drawing.is_called(*field, given) || field->name.ends_with(":" + given)) return field->name;
  const std::vector<int> meant = fields_meant(form, given);
  std::set<std::string> names;
  // Fields that share a name count as one, since the name is all that is returned.
  for (const int number : meant) names.insert(fields.at(number)->name);
  if (names.size() == 1) return *names.begin();
  const std::vector<int> under = fields_under(form, given);
  return under.size() == 1 ? fields.at(under[0])->name : given;
}

std::set<std::string> names_to_press(const std::vector<FormElement>& form) {
  const Drawing drawing = begin_drawing(form, DrawStyle::menu, {});
  std::set<std::string> names;
  for (const auto& [number, field] : numbered_fields(form)) {
    const std::string words = one_line(drawing.words_on(*field));
    // Tabs and rows are pressed by their own texts, so these are listed instead of the field that
    // holds them.
    if (field->type == "tabheader" || field->type == "text_list")
      for (const std::string& item : field->items) names.insert(one_line(item));
    else names.insert(words.empty() ? field->name : words.substr(0, words.find(" / ")));
  }
  return names;
}

std::string words_on_field(const std::vector<FormElement>& form, const std::string& name) {
  const auto field = std::ranges::find(form, name, &FormElement::name);
  return field == form.end() ? "" : one_line(begin_drawing(form, DrawStyle::menu, {}).words_on(*field));
}

std::string things_to_press(const std::vector<FormElement>& form) {
  constexpr std::size_t most = 8;
  const std::map<int, const FormElement*> fields = numbered_fields(form);
  if (fields.empty()) return "nothing can be pressed";
  // Too many would bury the message that this ends up in, so it points to the form instead.
  if (fields.size() > most) return "form shows what there is";
  const Drawing drawing = begin_drawing(form, DrawStyle::menu, {});
  std::vector<std::string> names;
  for (const auto& [number, field] : fields) {
    const std::string tabs = field->type == "tabheader" ? plain_text(join(field->items, ", ")) : "";
    const std::string words = tabs.empty() ? one_line(drawing.words_on(*field)) : tabs;
    names.push_back(cat(number, " ", words.empty() ? field->name : words));
  }
  return cat("there is ", join(names, ", "));
}

namespace {

// Something else on the form, such as a tooltip, may bear the same name, so the name alone is not
// enough. The pointer leads into `form`, and is null if there is none.
const FormElement* find_input(const std::vector<FormElement>& form, const std::string& name) {
  const auto found = std::ranges::find_if(form, [&](const FormElement& e) { return e.name == name && takes_input(e); });
  return found == form.end() ? nullptr : &*found;
}

// The field whose name begins there. The longest one counts: "font size 20".
const FormElement* take_field(
    const std::vector<FormElement>& form, const std::vector<std::string>& given, std::size_t& at) {
  std::vector<std::string> words(given.begin() + static_cast<std::ptrdiff_t>(at), given.end());
  // `at` must be below the size of `given`, which the loop in `fields_entered` sees to; otherwise
  // `begin() + 1` would lie past the end. The first word is kept even when it is empty.
  words.erase(std::find(words.begin() + 1, words.end(), ""), words.end());  // that is a text, and no part of a name
  for (; !words.empty(); words.pop_back())
    if (const FormElement* e = find_input(form, field_called(form, join(words, " ")))) {
      // Words are dropped from the end until a field fits. If "font size 20" is none but "font
      // size" is, `at` moves on by 2, and "20" is left to be its value.
      at += words.size();
      return e;
    }
  return nullptr;
}

// Such as the button behind each setting that resets it.
void refuse_several(const std::vector<FormElement>& form, const std::string& given) {
  // This returns if neither the words nor the headings leave a choice, and `fields_entered` then
  // goes on to `refuse_field`.
  const std::map<int, const FormElement*> fields = numbered_fields(form);
  std::set<std::string> names;
  std::vector<std::string> numbers;
  for (const int number : fields_meant(form, given))
    if (names.insert(fields.at(number)->name).second) numbers.push_back(std::to_string(number));
  if (numbers.size() > 1) refuse(cat("several are called ", quoted(given), ": press ", join(numbers, " or ")));
  for (const int number : fields_under(form, given)) numbers.push_back(std::to_string(number));
  if (numbers.size() > 1) refuse(cat("several stand under ", quoted(given), ": press ", join(numbers, " or ")));
}

// Of a place each number has a field of its own, and one of them alone says nothing.
void refuse_part_of_place(const std::vector<FormElement>& form, const std::pair<std::string, std::string>& entered) {
  const std::string& name = entered.first;
  // "pos_x" gives the stem "pos_", with which all three fields are looked for. If one of them is
  // missing or is no text field, this is no place and nothing is refused.
  const std::string stem = name.substr(0, name.size() - std::min<std::size_t>(name.size(), 1));
  if (!stem.ends_with('_')) return;
  std::string all;
  bool lacks_some = entered.second.empty();
  for (const char* axis : {"x", "y", "z"}) {
    const FormElement* e = find_input(form, stem + axis);
    if (!e || e->type != "field") return;
    // A number that the form already holds is good enough. With "pos_y" still empty, entering only
    // "pos_x" is refused, and the message lists all three.
    lacks_some |= e->name != name && e->value.empty();
    all += cat(" ", e->name, " 0");
  }
  if (lacks_some) refuse(cat("a place needs all three numbers, as in press", all));
}

// Whoever writes "search boat" means the text field beside the button.
[[noreturn]] void refuse_field(
    const std::vector<FormElement>& form, const std::string& given, const FormElement* before) {
  if (!before || !is_button(*before))
    refuse(cat("there is no ", quoted(given), " here; ", things_to_press(form),
        before ? "; a text with blanks stands in double quotes" : ""));
  std::string way;
  for (const auto& [number, field] : numbered_fields(form)) {
    // Each text field replaces the one before it, so stopping at the button leaves the nearest one
    // ahead of it.
    if (field == before && !way.empty()) break;
    if (field->type == "field" || field->type == "textarea") way = cat("; write press ", number, " ", quoted(given));
  }
  refuse(cat(before->name, " is a button and takes no text", way));
}

std::vector<std::pair<std::string, std::string>> tabs_called(
    const std::vector<FormElement>& form, const std::string& given, Fit least) {
  // Each pair is the name of the tabs and the text of one tab, ready to be pressed.
  // `fields_entered` asks first for a whole match, and for one by words only after no field was
  // found.
  std::vector<std::pair<std::string, std::string>> tabs;
  for (const FormElement& e : form)
    for (const std::string& item : e.items)
      if (e.type == "tabheader" && fit(given, plain_text(item)) >= least) tabs.emplace_back(e.name, plain_text(item));
  return tabs;
}

// The row of a list that is called so best, as what to press.
std::vector<std::pair<std::string, std::string>> row_called(
    std::span<const FormElement> lists, const std::string& given) {
  // Only a better fit than this replaces the row, so the weakest fit is not enough here, and of
  // equal rows the first one stays. Rows count from 1, as `draw_lines` numbers them.
  Fit best = Fit::by_inner_name;
  std::vector<std::pair<std::string, std::string>> row;
  for (const FormElement& e : lists)
    for (std::size_t i = 0; e.type == "text_list" && i < e.items.size(); ++i)
      if (const Fit fits = fit(given, plain_text(e.items[i])); fits > best) {
        best = fits;
        row = {{e.name, std::to_string(i + 1)}};
      }
  return row;
}

// These are the words that `places_in_recipe` puts behind a button; changed there, they must
// change here too.
bool is_of_recipe(const std::string& line) { return contains(line, " in row ") || line.ends_with(" is made"); }

std::vector<std::string> recipe_in(std::vector<std::string> lines) {
  std::erase_if(lines, std::not_fn(is_of_recipe));
  return lines;
}

}  // namespace

std::vector<std::pair<std::string, std::string>> fields_entered(const std::vector<FormElement>& form, Words& words) {
  std::vector<std::string> given;
  while (words.left()) given.push_back(words.word("FIELD"));
  if (given.empty()) refuse("FIELD is missing");
  const std::string all = join(given, " ");
  // A tab goes before everything else when all the words together name it, even before "quit" and
  // the fields.
  if (const auto tabs = tabs_called(form, all, Fit::whole); !tabs.empty()) return {tabs.front()};
  if (given.size() == 1 && given[0] == "quit") return {{"quit", ""}};  // as Escape does
  std::vector<std::pair<std::string, std::string>> fields;
  const FormElement* before = nullptr;
  // `i` is moved on by `take_field` and by taking a value. With no field found the loop is left by
  // a return or a refusal, so it cannot stand still.
  for (std::size_t i = 0; i < given.size();) {
    const FormElement* e = take_field(form, given, i);
    if (!e) {  // "join" will do for the tab "Join Game"
      if (const auto tabs = tabs_called(form, all, Fit::by_words); tabs.size() == 1) return tabs;
      if (const auto row = row_called(form, all); !before && !row.empty()) return row;
      if (!before) refuse_several(form, all);
      refuse_field(form, given[i], before);
    }
    if (before && is_button(*before) && is_button(*e)) refuse_field(form, given.back(), before);  // "search chest"
    before = e;
    fields.emplace_back(e->name, "");
    // A button takes no value, so the next word must begin another field. A field at the very end
    // keeps an empty value.
    if (is_button(*e) || i == given.size()) continue;
    // A checkbox takes only these two words; any other is read as the next field.
    if (e->type == "checkbox" && given[i] != "true" && given[i] != "false") continue;
    fields.back().second = given[i++];
    // A number is kept as typed. Other text is looked up among the rows of this one field, which
    // finds something only in a text list; elsewhere the text stays the value.
    const auto row = read_whole(given[i - 1]) ? decltype(fields){} : row_called({e, 1}, given[i - 1]);
    if (!row.empty()) fields.back() = row.front();
  }
  if (fields.size() == 1) refuse_part_of_place(form, fields[0]);
  return fields;
}

std::vector<Pressed> clicks_on(const std::vector<FormElement>& form, Pressed fields) {
  const auto is_any = [&](const auto& field, auto is_meant) {
    return std::ranges::any_of(form, [&](const FormElement& e) { return e.name == field.first && is_meant(e); });
  };
  const auto is_row = [&](const auto& field) {
    return is_any(field, [](const FormElement& e) { return e.type == "text_list" || e.type == "table"; });
  };
  std::vector<Pressed> clicks;
  // With a button among the fields, each chosen row becomes a click of its own ahead of it: row
  // "2" of a list and a button give two clicks, the row first. Without a button everything stays
  // in one.
  if (std::ranges::any_of(fields, [&](const auto& field) { return is_any(field, is_button); }))
    for (const auto& field : fields)
      if (is_row(field)) clicks.push_back({field});
  if (!clicks.empty()) std::erase_if(fields, is_row);
  clicks.push_back(std::move(fields));
  return clicks;
}

std::string draw_form(const std::vector<FormElement>& form, DrawStyle style, Player player) {
  Drawing drawing = begin_drawing(form, style, player);
  std::map<const FormElement*, int> numbers;
  for (const auto& [number, field] : numbered_fields(form)) numbers[field] = number;
  // Columns are an element of their own ahead of the table, and hold for all tables until others
  // are set.
  std::vector<std::string> columns;  // of the tables that follow
  for (const FormElement& e : form) {
    if (e.type == "table_columns") columns = e.parts;
    const std::size_t line = drawing.lines.size();
    drawing.draw(e, columns);
    // The number goes before the first line that the element has added, so the rows under a
    // heading keep their beginnings. An element that drew nothing must be left out, or the number
    // would land on a line that is not its own.
    if (drawing.lines.size() > line && numbers.contains(&e)) drawing.lines[line].insert(0, cat(numbers[&e], ": "));
  }
  return join(drawing.lines, "\n");
}

std::string changed_part(const std::string& before, const std::string& now) {
  if (before == now) return "";
  std::vector<std::string> old = split(before, "\n"), changed;
  // Half a recipe misleads, so another one is told whole.
  const std::vector<std::string> lines = split(now, "\n");
  if (recipe_in(old) != recipe_in(lines)) std::erase_if(old, is_of_recipe);  // half a recipe would mislead
  std::string heading;                                                       // until it stands there
  for (const std::string& line : lines) {
    const bool is_part = line.starts_with("  ") || line.starts_with("* ");
    if (!is_part) heading = line;
    // Each old line answers for one new line only and is then struck out. If a line stood there
    // once and now stands twice, the second one counts as changed.
    const auto known = std::ranges::find(old, line);
    if (known != old.end()) {
      old.erase(known);
      continue;
    }
    // An unchanged heading is told once, before the first of its rows that changed. A heading that
    // is new itself is added below like any line, and cleared first so that its rows do not repeat
    // it.
    if (is_part && !heading.empty()) changed.push_back(heading);
    heading.clear();
    changed.push_back(line);
  }
  // If lines have only gone, nothing is left to tell and the whole text is given. So it is when
  // more than half has changed: with 5 lines, 2 changes are told alone, but 3 bring all of it.
  return changed.empty() || changed.size() * 2 > lines.size() ? now : join(changed, "\n");
}

}  // namespace engine
