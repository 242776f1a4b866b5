/*
 * Finds the words that Tab can offer for a half-typed line. The first blank divides the line:
 * before it the line's own name is completed, and behind it names are gathered that suit that line
 * and are then matched with the rest. Matching is by lower-cased beginning, tried in turn on whole
 * names, on their later words, and with only the last word typed. The first try that finds
 * something wins.
 */
#include "engine/terminal/completing.h"
#include <algorithm>
#include <set>
#include "engine/client/form_parse.h"
#include "engine/terminal/called.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/form_lists.h"
#include "engine/terminal/several.h"
#include "engine/terminal/typed.h"

namespace engine {
namespace {

using Names = std::set<std::string>;

Names candidates(Hand& hand, const std::string& line) {
  // This and "turn" are answered before a player is asked for, so they complete even while nobody
  // has joined.
  if (line == "help") return typed::line_names();
  if (line == "turn")
    return {"north", "north-east", "east", "south-east", "south", "south-west", "west", "north-west", "left", "right",
        "back", "up", "down"};
  const Player player = hand.player();
  if (line == "walk" || line == "aim") return names_in_sight(player);
  if (line == "press") return names_to_press(visible_form(player));
  if (line == "dig" || line == "hit") return names_in_sight(player);
  if (line == "move") {
    Names names = names_carried(player);
    for (const FormList& list : lists_in_view(player)) names.insert(list.shown);
    return names;
  }
  if (line == "slot" || line == "place" || line == "drop" || line == "tips" || line == "use")
    return names_carried(player);
  return {};
}

Completion fitting(const Names& names, std::string_view typed) {
  // The number goes with the words: it is the length of the text they were matched with, so in the
  // last try of complete_name it covers the last word only.
  Completion found{typed.size(), {}};
  const std::string begun = lower(std::string(typed));
  for (const std::string& name : names)
    if (const std::string word = lower(name); word.starts_with(begun)) found.words.push_back(word);
  return found;
}

// "spruce wood" is also called "wood".
Names ends_of(const Names& names) {
  // From "spruce wood door" come "wood door" and "door".
  Names ends;
  for (const std::string& name : names)
    for (std::size_t at = name.find(' '); at != name.npos; at = name.find(' ', at + 1))
      ends.insert(name.substr(at + 1));
  return ends;
}

}  // namespace

Completion complete_name(const Names& names, std::string_view typed) {
  Completion found = fitting(names, typed);
  if (found.words.empty()) found = fitting(ends_of(names), typed);                      // "dig wo"
  // With no blank rfind gives npos, and npos + 1 is 0, so the whole text is tried again.
  if (found.words.empty()) found = fitting(names, typed.substr(typed.rfind(' ') + 1));  // "move torch craft"
  return found;
}

Completion complete_line(Hand& hand, std::string_view before_cursor) try {
  const std::string_view line = last_of(before_cursor);
  const std::size_t blank = line.find(' ');
  if (blank == line.npos) return fitting(typed::line_names(), line);
  // With nothing behind the blanks the search gives npos; min turns this into the line's end, so
  // the rest is empty and fits every name. Without it substr would throw out_of_range, which isn't
  // a runtime_error and would pass the catch below.
  const std::string_view rest = line.substr(std::min(line.find_first_not_of(' ', blank), line.size()));
  return complete_name(candidates(hand, std::string(line.substr(0, blank))), rest);
} catch (const std::runtime_error&) {  // nobody has joined
  return {};
}

}  // namespace engine
