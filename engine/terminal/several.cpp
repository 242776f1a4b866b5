/*
 * Cuts typed text into lines at its semicolons and gathers their answers into a short report.
 * take_apart works from front to back: take_times takes off a number, end_of_line finds where the
 * line ends, and so on until the text is used up or a comment begins; last_of follows the same
 * ends to reach the last line. An Outcome files answers by kind in parts_ and moves the kind it
 * just met to the end, so that lines() tells in the order in which things last happened, with what
 * found no room behind them.
 */
#include "engine/terminal/several.h"
#include <algorithm>
#include <optional>
#include <utility>
#include "engine/terminal/building.h"
#include "engine/terminal/typed.h"

namespace engine {
namespace {

constexpr int most_times = 1000;
constexpr const char* in_vain = "dug in vain ";
constexpr std::string_view blanks = " \t\r";

std::string_view word_at(std::string_view text, std::size_t from) {
  // With nothing but blanks left the search gives npos, at which substr would throw; the size
  // gives an empty word instead.
  from = std::min(text.find_first_not_of(blanks, from), text.size());
  return text.substr(from, text.find_first_of(" \t\r;#", from) - from);
}

// "dig", also as in "8 dig".
bool begins_line(std::string_view text) {
  const std::string_view first = word_at(text, 0);
  // Only blanks can stand before the first word, so find meets that word itself and not a later
  // copy of it.
  const std::size_t end = text.find(first) + first.size();
  return typed::is_line(first) || (read_whole(first) && typed::is_line(word_at(text, end)));
}

// Where the line that begins there ends: at its semicolon, or where a comment begins.
std::size_t end_of_line(std::string_view text, std::size_t from) {
  if (typed::is_speech(word_at(text, from))) return text.size();
  bool in_word = false;
  for (std::size_t i = from; i < text.size(); ++i) {
    const char c = text[i];
    if (c == '#') return i;
    if (c == ';') {
      // Inside of a word it may belong to it.
      const std::string_view next = text.substr(i + 1);
      // In "aim wood;dig" the semicolon touches a word on both sides, and ends the line only
      // because "dig" begins one. Before a blank, another semicolon or the end of the text it ends
      // the line anyway.
      const bool ends_word = next.empty() || next.starts_with(';') || contains(blanks, next.substr(0, 1));
      if (!in_word || ends_word || begins_line(next)) return i;
    }
    // A quote opens only where a word begins; inside of a word it is a plain character. A
    // backslash hides the character behind it, and a quote that is never closed reaches to the end
    // of the text.
    if (c == '"' && !in_word)
      for (++i; i < text.size() && text[i] != '"'; ++i)
        if (text[i] == '\\') ++i;
    in_word = !contains(blanks, std::string_view(&c, 1)) && c != '"';
  }
  return text.size();
}

// Without places, times and numbers, so that what is alike is told once.
std::string kind_of(std::string text) {
  // The search needn't move on, as the bracket it found is gone. "Zombie at (1,2,3) health 12" and
  // "Zombie at (4,5,6) dies" both end up as "Zombie at ", so the death replaces the health told
  // before.
  for (std::size_t at = 0; (at = text.find('(', at)) != text.npos;) {
    const std::size_t end = text.find(')', at);
    text.erase(at, end == text.npos ? end : end - at + 1);
  }
  std::erase_if(text, [](char c) { return (c >= '0' && c <= '9') || c == '.' || c == '-'; });
  for (const std::string_view fate : {" health ", " dies", ": "})  // the last one counts
    if (const std::size_t at = text.find(fate); at != text.npos) text.erase(at);
  return text;
}

}  // namespace

std::string_view last_of(std::string_view text) {
  std::size_t from = 0;
  // Stops at the end or at a comment, with from behind the last semicolon that ends a line: "aim
  // wood; 8 dig" leaves " 8 dig", and then "dig".
  for (std::size_t end = 0; (end = end_of_line(text, from)) < text.size() && text[end] == ';';) from = end + 1;
  std::string_view line = text.substr(from);
  const std::size_t first = line.find_first_not_of(" \t0123456789");  // "8 aim wood"
  return line.substr(std::min(first, line.size()));
}

namespace {

// How often something is done, when a number stands before it, which is taken off.
std::optional<int> take_times(std::string_view& text) {
  text = trim(text);
  const std::string_view first = word_at(text, 0);
  // Only digits count as a number, so "8x" and "-3" stay in the text as part of the line.
  if (first.empty() || first.find_first_not_of("0123456789") != first.npos) return {};
  const auto times = read_whole(first);
  if (!times || *times < 1 || *times > most_times) refuse(cat("a number before a line is 1 to ", most_times));
  text.remove_prefix(first.size());
  text = trim(text);
  if (text.empty() || text.front() == ';') refuse(cat("write what to do ", first, " times, as in ", first, " dig"));
  return static_cast<int>(*times);
}

}  // namespace

Several take_apart(std::string_view text) {
  Several several;
  bool is_counted = false;
  while (!text.empty()) {
    if (const auto times = take_times(text)) {
      if (is_counted) refuse("one number is enough: it repeats all that stands behind it, as in slot axe; 8 dig wood");
      is_counted = true;
      several.times = *times;
      // In "slot axe; 8 dig wood; walk wood" the first round has put "slot axe" into lines. The 8
      // moves it to once and leaves lines empty for the two that are repeated.
      several.once = std::exchange(several.lines, {});
    }
    const std::size_t end = end_of_line(text, 0);
    if (const std::string_view line = trim(text.substr(0, end)); !line.empty()) several.lines.emplace_back(line);
    if (end == text.size() || text[end] == '#') break;
    text.remove_prefix(end + 1);
  }
  return several;
}

// The latest stands last.
Outcome::Part& Outcome::latest(const std::string& kind) {
  const auto known = std::ranges::find(parts_, kind, &Part::kind);
  if (known == parts_.end()) return parts_.emplace_back(Part{kind, ""});
  // Moves the known part to the end and keeps the order of the others. The reference handed out
  // holds only until parts_ changes again.
  std::rotate(known, known + 1, parts_.end());
  return parts_.back();
}

// "64 Dirt: chest"
void Outcome::add_moved(const std::string& line) {
  const std::size_t blank = line.find(' ');
  const auto count = read_whole(line.substr(0, blank));
  const std::string what = count ? line.substr(blank + 1) : line;
  Part& part = latest(cat("moved ", what));
  // "64 Dirt: chest" and then "10 Dirt: chest" make "74 Dirt: chest"; a line without a number
  // counts as one.
  part.times += static_cast<int>(count.value_or(1));
  part.last = cat(part.times > 1 ? cat(part.times, " ") : "", what);
}

// Of "placed 2 Dirt" and "dug 3 Stone in 2 s" it is told how many it were in all.
bool Outcome::add_counted(const std::string& line) {
  if (line.find_first_of(",;") != line.npos) return false;
  for (const std::string_view verb : {"dug ", "placed "}) {
    if (!line.starts_with(verb)) continue;
    const std::size_t time = verb == "dug " ? line.rfind(" in ") : line.npos;  // and a name may hold that word
    const std::string things = line.substr(verb.size(), time - verb.size());
    const std::size_t blank = things.find(' ');
    const auto count = read_whole(things.substr(0, blank));
    if (!count || blank == things.npos) return false;
    const std::string name = things.substr(blank + 1);
    Part& part = latest(cat(verb, name));
    // A single "dug 3 Stone in 2 s" stays whole, with its time. After "dug 2 Stone in 1 s" the sum
    // is 5, more than the latest count, and it becomes "dug 5 Stone".
    if (!part.times) part.last = line;
    part.times += static_cast<int>(*count);
    // Only the name is kept here, since lines() puts "dug" and the number before it.
    if (is_repeated_ && verb == "dug ") part.last = name;
    else if (part.times > *count) part.last = cat(verb, part.times, " ", name);
    return true;
  }
  return false;
}

// "you have no room for Cobblestone, Diamond"
void Outcome::add_full(const std::string& told) {
  for (const std::string& name : split(told.substr(std::string_view(no_room).size()), ", "))
    if (!std::ranges::count(full_, name)) full_.push_back(name);
}

void Outcome::add(const std::string& answer, bool is_moved) {
  if (is_moved && answer.find_first_of(",;\n") == answer.npos) return add_moved(answer);
  for (const std::string& line : split(answer, "\n")) {
    if (add_counted(line)) continue;
    std::string kind = kind_of(line), last = line;
    // Without repeating, only lines that are exactly alike share a part.
    if (!is_repeated_) kind = line;
    else if (line.starts_with("at (")) kind = "at";  // where one was before is no news
    else if (line.starts_with("dug ")) {             // "dug Stone at (1,2,3) in 0.5 s; aims at Stone ..."
      last = line.substr(4, line.find(" at (") - 4);
      kind = cat(contains(line, "it drops nothing: ") ? in_vain : "dug ", last);
      const std::size_t at = line.find(no_room);
      if (at != line.npos) add_full(line.substr(at, line.find(';', at) - at));
    }
    Part& part = latest(kind);
    part.last = last;
    ++part.times;
  }
}

int Outcome::dug() const {
  int all = 0;
  for (const Part& part : parts_)
    if (part.kind.starts_with("dug ")) all += part.times;
  return all;
}

std::vector<std::string> Outcome::lines(bool with_dug) const {
  std::vector<std::string> lines;
  for (const Part& part : parts_) {
    const bool is_over = &part != &parts_.back();  // it went on
    if (is_repeated_ && is_over && part.kind.starts_with("nothing changes")) {
      constexpr std::string_view before = "nothing changes; ";  // a rail may be missing there
      const std::string often = part.times == 1 ? "once" : cat(part.times, " times");
      if (part.last.starts_with(before))
        lines.push_back(cat(often, " nothing changed: ", part.last.substr(before.size())));
      continue;
    }
    const std::string all = cat(part.times > 1 ? cat(part.times, " ") : "", part.last);
    // This must be asked before the plain "dug ", with which in_vain begins too.
    if (is_repeated_ && part.kind.starts_with(in_vain)) lines.push_back(cat(in_vain, all, ": the tool is too weak"));
    else if (!is_repeated_ || !part.kind.starts_with("dug ")) lines.push_back(part.last);
    else if (with_dug) lines.push_back("dug " + all);
  }
  if (!full_.empty()) lines.push_back(cat(no_room, join(full_, ", ")));
  return lines;
}

}  // namespace engine
