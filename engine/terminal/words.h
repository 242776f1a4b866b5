// A typed line taken apart.
#pragma once
#include <algorithm>
#include <stdexcept>
#include "engine/base/text.h"

namespace engine {

[[noreturn]] inline void refuse(const std::string& why) { throw std::runtime_error(why); }

// Hands the place back unchanged, so it can wrap an expression. The limit holds for each axis by
// itself, and exactly 31000 is still inside.
inline Vec inside_world(Vec place) {
  constexpr double farthest = 31000;
  // NaN compares false with everything, so the distance test alone could let it through.
  if (!is_finite(place) || std::max({std::abs(place.x), std::abs(place.y), std::abs(place.z)}) > farthest)
    refuse("that lies outside the world");
  return place;
}

// The words of a line. Asking for one that isn't there, or isn't what it should be, says so.
class Words {
 public:
  // Between blanks; a word in double quotes may hold blanks, \" and \n; # starts a comment.
  explicit Words(std::string_view line) {
    // The header doesn't advance i; each branch has to do so itself.
    for (std::size_t i = 0; i < line.size() && line[i] != '#';) {
      if (is_blank(line[i])) {
        ++i;
        continue;
      }
      std::string& word = words_.emplace_back();
      if (line[i] != '"') {
        while (i < line.size() && !is_blank(line[i]) && line[i] != '#') word += line[i++];
        // This may replace the last word and move the vector's storage, so the reference must not
        // be used afterwards. Quoted words don't come here: "(1,2)" in quotes stays whole.
        take_place_apart();
        continue;
      }
      for (++i; i < line.size() && line[i] != '"'; ++i) {
        if (line[i] == '\\' && i + 1 < line.size()) word += line[++i] == 'n' ? '\n' : line[i];
        else word += line[i];
      }
      // Tests for the end and steps over the closing quote in one go. Text directly after the
      // quote starts a new word.
      if (i++ == line.size()) refuse("a quote has no end");
    }
  }

  // The small words and units below are matched in lower case, so "To" is skipped only if this ran
  // first. Quoted words are lowered too.
  void ignore_case() {
    for (std::string& word : words_) word = lower(word);
  }
  int left() const { return static_cast<int>(words_.size() - at_); }
  // "walk to the tree" is "walk tree"; "turn to 12 -30" keeps its "to".
  void skip_small_words(bool also_before_numbers) {
    constexpr std::string_view small[] = {"to", "towards", "at", "the", "a", "an", "my", "some", "nearest"};
    const auto is_skipped = [&] {
      // The last word stays even if it is a small one, which also keeps the look at the next word
      // within the list.
      return left() > 1 && std::ranges::count(small, words_[at_]) > 0 &&
             (also_before_numbers || !read_number(words_[at_ + 1]));
    };
    while (is_skipped()) ++at_;
  }
  // "3 blocks" is 3.
  void skip_units() {
    constexpr std::string_view units[] = {
        "block", "blocks", "nodes", "steps", "meters", "metres", "seconds", "s", "degrees"};
    // After an erase i stays, because the following word has moved there. Units without a number
    // before them are kept.
    for (std::size_t i = at_ + 1; i < words_.size();)
      if (std::ranges::count(units, words_[i]) > 0 && read_number(words_[i - 1]))
        words_.erase(words_.begin() + static_cast<std::ptrdiff_t>(i));
      else ++i;
  }
  std::string word(const char* what) {
    if (!left()) refuse(cat(what, " is missing"));
    return words_[at_++];
  }
  std::string rest(const char* what) {  // with a blank between two words
    std::string all = word(what);
    while (left()) all += " " + word(what);
    return all;
  }
  double number(const char* what) {
    const std::string text = word(what);
    const auto number = read_number(text);
    if (!number) refuse(cat(what, " must be a number, not \"", text, "\""));
    return *number;
  }
  int whole(const char* what) {
    const std::string text = word(what);
    const auto number = read_whole(text);
    // A value that changes on the way through int is refused rather than cut down.
    if (!number || *number != static_cast<int>(*number))
      refuse(cat(what, " must be a whole number, not \"", text, "\""));
    return static_cast<int>(*number);
  }
  Vec vec() {
    // Declarators are evaluated from left to right, so the words are taken as X, Y, Z. Function
    // arguments would have no such fixed order.
    const double x = number("X"), y = number("Y"), z = number("Z");
    return inside_world({x, y, z});
  }
  Pos pos() { return node_at(vec()); }

 private:
  // (4,9,-2), as answers write it, is 4 9 -2.
  void take_place_apart() {
    const std::string word = words_.back();
    if (!word.starts_with('(') || !word.ends_with(')')) return;
    // The shortest word that gets here is "()", so the length can't go below zero.
    const std::vector<std::string> parts = split(word.substr(1, word.size() - 2), ",");
    // (4,9) becomes two words, while (4) and (a,b) stay as typed.
    if (parts.size() < 2 || !std::ranges::all_of(parts, [](const std::string& part) { return !!read_number(part); }))
      return;
    words_.pop_back();
    words_.insert(words_.end(), parts.begin(), parts.end());
  }
  static bool is_blank(char c) { return c == ' ' || c == '\t' || c == '\r'; }
  std::vector<std::string> words_;
  std::size_t at_ = 0;
};

}  // namespace engine
