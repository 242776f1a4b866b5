/*
 * Gives the item lists of a form names that a player can type, and turns typed words back into the
 * names that the hand takes. lists_on collects the lists of a form and shortens their names;
 * lists_in_view falls back on one's own when there are none, and lists_called and list_called look
 * a word up in the result. Nothing is kept between calls, so a number as in "chest2" holds only
 * for the form now in view.
 */
#include "engine/terminal/form_lists.h"
#include <algorithm>
#include <cctype>
#include <cmath>
#include "engine/client/records.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/words.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// Without a colon npos + 1 wraps to 0, and a bare "main" comes back whole.
std::string own_word(const std::string& name) { return name.substr(name.rfind(':') + 1); }

// What only the code calls so.
constexpr std::pair<std::string_view, const char*> plain_words[] = {
    {"src", "input"}, {"dst", "output"}, {"craftpreview", "result"}, {"upgraded_item", "output"}};

// "stonecutter_output" is one's own list, and has the name of its window.
std::string plain_word(const std::string& word) {
  for (const auto& [known, plain] : plain_words)
    if (word == known) return plain;
  for (const char* end : {"input", "output"})
    if (word.ends_with(cat("_", end))) return end;
  return word;
}

// "Minecart with Chest" is a chest: what it is stands last, but for how it is, as in "Trapped Chest (on)".
std::string last_word(std::string title) {
  const auto is_letter = [](unsigned char c) { return std::isalpha(c) || c >= 128; };
  // The state goes first, or "Trapped Chest (on)" would yield "on" instead of "chest".
  for (const char* state : {" (on)", " Open"})
    if (title.ends_with(state)) title.resize(title.rfind(' '));
  const auto end = std::find_if(title.rbegin(), title.rend(), is_letter).base();
  const auto begin = std::find_if_not(std::make_reverse_iterator(end), title.rend(), is_letter).base();
  return lower(std::string(begin, end));
}

// What a list belongs to that isn't one's own: "chest", "trash".
std::string owner_of(const std::string& name, const OpenForm* open) {
  // Of "node:1,2,3:main" this reads "1,2,3", between the five characters of "node:" and the last
  // colon. What can't be read falls through to the ways below.
  if (name.starts_with("node:"))
    if (const auto pos = read_pos(std::string_view(name).substr(5, name.rfind(':') - 5)))
      return last_word(called(node_name(node_at(*pos))));
  if (open && open->of.entity) return last_word(called(open->of.entity));
  const std::string id = name.substr(std::min(name.find(':') + 1, name.size()));
  return id.substr(0, id.find_first_of(":_ "));
}

// Its label stands right above it.
std::string label_of(const std::vector<FormElement>& form, const FormElement& list) {
  // The form's y grows downwards: for a list at 1,5 a label at 1.2,4.5 counts, and one at 1,4 is
  // too high. The first in the form's order wins, not the nearest.
  constexpr double highest = 0.9, aside = 0.5;
  for (const FormElement& e : form)
    if (e.type == "label" && std::abs(e.x - list.x) < aside && e.y < list.y && e.y > list.y - highest)
      return plain_text(e.text);
  return "";
}

}  // namespace

std::string list_name(const FormElement& list, Player player) {
  const OpenForm* open = open_form(player);
  std::string place = list.part(0);
  if (place == "current_player") return list.part(1);
  if (place == "context" && open && open->node)
    place = cat("node:", open->node->x, ",", open->node->y, ",", open->node->z);
  return cat(place, ":", list.part(1));
}

// Two passes: whether a word is unique shows only once all lists are collected, so the first keeps
// full names and the second shortens them. A form may draw one list in several pieces; it counts
// once, with the label of the first.
std::vector<FormList> lists_on(const std::vector<FormElement>& form, Player player) {
  std::vector<FormList> lists;
  for (const FormElement& e : form) {
    if (e.type != "list") continue;
    const std::string name = list_name(e, player);
    if (std::ranges::find(lists, name, &FormList::name) == lists.end())
      lists.push_back({name, name, name, label_of(form, e)});
  }
  if (!player) return lists;
  const auto is_taken = [&](const std::string& word) {
    return player.inventory().has_list(Name(word)) || std::ranges::find(lists, word, &FormList::shown) != lists.end();
  };
  for (FormList& list : lists) {
    if (!contains(list.name, ":")) {
      list.shown = list.kind = plain_word(list.name);
      continue;
    }
    const std::string own = own_word(list.name);
    const auto same = std::ranges::count_if(lists, [&](const FormList& l) { return own_word(l.name) == own; });
    const std::string owner = owner_of(list.name, open_form(player));
    // "node:1,2,3:src", the only "src" in view, becomes "input". "node:1,2,3:main" can't be "main"
    // when one's own inventory has that, and takes the name of its owner, such as "chest".
    list.kind = same == 1 && !is_taken(own) ? plain_word(own) : owner.empty() ? list.name : owner;
    std::string shown = list.kind;
    // The other half of a large chest finds "chest" taken and becomes "chest2"; both keep the kind
    // "chest".
    for (int n = 2; is_taken(shown); ++n) shown = cat(list.kind, n);
    list.shown = shown;
  }
  return lists;
}

std::vector<FormList> lists_in_view(Player player) {
  std::vector<FormList> all = lists_on(visible_form(player), player);
  if (all.empty())
    for (const char* own : {"main", "craft", "craftpreview"})
      all.push_back({own, plain_word(own), plain_word(own), ""});
  return all;
}

std::vector<FormList> lists_called(Player player, const std::string& given) {
  std::vector<FormList> all = lists_in_view(player);
  std::vector<FormList> found;
  // "node:main" is the first list of a node that is called so.
  const auto is_exact = [&](const FormList& list) {
    const std::string place = list.name.substr(0, list.name.find(':'));
    // "chest" is the shown name of the first half but also its kind, so it isn't exact and goes on
    // to the fits, which find both halves; "chest2" gives just one.
    return given == list.name || (given == list.shown && given != list.kind) ||
           (contains(list.name, ":") && given == cat(place, ":", own_word(list.name)));
  };
  if (const auto exact = std::ranges::find_if(all, is_exact); exact != all.end()) return {*exact};
  const auto fit_of = [&](const FormList& list) {
    const bool comes_out = given == "result" && list.kind == "output";  // as on a grid for crafting
    return std::max({comes_out ? Fit::by_end : Fit::no, fit(given, list.kind), fit(given, own_word(list.name)),
        fit(given, list.label)});
  };
  // Starting here keeps weaker fits out: when no list gets this far, found stays empty.
  Fit best = Fit::by_words;
  for (const FormList& list : all) best = std::max(best, fit_of(list));
  for (const FormList& list : all)
    if (fit_of(list) == best) found.push_back(list);
  if (!found.empty()) return found;
  // A bookshelf has one list, "books", and is meant by its own name or as a shelf, too.
  constexpr std::size_t shortest = 3;
  // One's own lists go, as an owner can stand only for a single list; with two or more left, owner
  // stays empty and nothing is found.
  std::erase_if(all, [](const FormList& list) { return !contains(list.name, ":"); });
  const std::string owner = all.size() == 1 ? owner_of(all[0].name, open_form(player)) : "";
  const bool is_meant = fit(given, owner) >= Fit::by_words || (given.size() >= shortest && owner.ends_with(given));
  return is_meant && !owner.empty() ? all : found;
}

std::string names_of_lists(Player player) {
  std::vector<std::string> names;
  for (const FormList& list : lists_in_view(player)) names.push_back(list.shown);
  return join(names, ", ");
}

std::string list_called(Player player, const std::string& given) {
  if (const std::vector<FormList> lists = lists_called(player, given); !lists.empty()) return lists.front().name;
  if (!contains(given, ":") && !player.inventory().has_list(Name(given)))
    refuse(cat("there is no list \"", given, "\" here; there are ", names_of_lists(player)));
  return given;
}

void turn_to_pockets(Hand& hand) {
  const Player player = hand.player();
  const auto are_shown = [&] {
    const std::vector<FormList> lists = lists_on(visible_form(player), player);
    return std::ranges::find(lists, "main", &FormList::name) != lists.end();
  };
  // This copy must outlive the loop, since tabs points into it, while are_shown reads the form
  // anew after each press.
  const std::vector<FormElement> form = visible_form(player);
  const auto tabs = std::ranges::find(form, "tabheader", &FormElement::type);
  if (!hand.form_name().empty() || tabs == form.end()) return;
  // Nothing is pressed when "main" is in view already. When no tab shows it, the last one stays
  // open.
  for (std::size_t tab = 1; tab <= tabs->items.size() && !are_shown(); ++tab)
    hand.press(tabs->name, std::to_string(tab));
}

void move_in_pockets(Hand& hand, int from, int to) {
  turn_to_pockets(hand);
  hand.move("main", from, "main", to);
}

}  // namespace engine
