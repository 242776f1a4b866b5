#include "engine/base/fit.h"
#include <algorithm>
#include <cctype>
#include "engine/base/text.h"

namespace engine {

// "Oak Planks (2)" is oak, plank, 2, and a book called “My House” is my, house. Of two potions the stronger may end in
// +.
std::vector<std::string> words_of_name(std::string_view name) {
  std::string text(name);
  if (contains(text, "“")) text = replace_all(replace_all(text, "“", " "), "”", " ");
  std::vector<std::string> words;
  bool is_inside = false;
  for (const char c : text) {
    const auto letter = static_cast<unsigned char>(c);
    const bool is_letter = std::isalnum(letter) || letter >= 128 || c == '\'';
    if (c == '+') words.emplace_back("+");
    if (is_letter && !is_inside) words.emplace_back();
    if (is_letter) words.back() += static_cast<char>(letter < 128 ? std::tolower(letter) : letter);
    is_inside = is_letter;
  }
  for (std::string& word : words) {
    if (word.size() > 2 && word.starts_with('\'') && word.ends_with('\'')) word = word.substr(1, word.size() - 2);
    if (word.size() <= 3) continue;
    if (word.ends_with('s') && !word.ends_with("ss")) word.pop_back();
    if (word.ends_with('\'')) word.pop_back();  // a key to anna's door is one to anna
    for (const char* end : {"che", "she", "sse", "toe"})
      if (word.ends_with(end)) word.pop_back();                       // torches, potatoes
    if (word.ends_with('y')) word.replace(word.size() - 1, 1, "ie");  // berry and berries
    for (const char* end : {"leave", "wolve", "shelve"})
      if (word.ends_with(end)) word.replace(word.size() - 2, 2, "f");
  }
  return words;
}

namespace {

Fit fit_of_words(std::string_view typed, std::string_view name) {
  const std::vector<std::string> wanted = words_of_name(typed), own = words_of_name(name);
  const std::string phrase = join(wanted, "");
  if (phrase.empty()) return Fit::no;
  if (join(own, "") == phrase) return Fit::whole;
  Fit best = Fit::no;
  std::size_t end = own.size();  // "Ceiling light 0" is a light
  while (end > 1 && std::ranges::all_of(own[end - 1], [](char c) { return c >= '0' && c <= '9'; })) --end;
  const auto end_of_kind = std::ranges::find_if(own, [](const std::string& word) {
    return word == "with" || word == "to";  // "Dirt with Grass" is dirt, and "Key to anna's Steel Door" a key
  });
  for (std::size_t first = 0; first < own.size(); ++first) {
    std::string part;
    std::size_t last = first;
    while (last < own.size() && part.size() < phrase.size()) part += own[last++];
    const bool is_kind = last >= end && end_of_kind >= own.begin() + static_cast<std::ptrdiff_t>(first);
    if (part == phrase) best = is_kind ? Fit::by_end : Fit::by_phrase;
  }
  if (best != Fit::no) return best;
  const bool has_all = std::ranges::all_of(wanted, [&](const std::string& word) {
    return std::ranges::count(own, word);
  });
  return has_all ? Fit::by_words : Fit::no;
}

}  // namespace

// "Composter (5/7 filled)" is a composter like any other, and so is a "Burning Furnace" a furnace.
Fit fit(std::string_view typed, std::string_view name) {
  Fit best = fit_of_words(typed, name);
  for (const std::string_view works : {"Burning ", "Lit "})
    if (name.starts_with(works)) best = std::max(best, fit_of_words(typed, name.substr(works.size())));
  const std::size_t state = name.find('(');
  return state == name.npos ? best : std::max(best, fit_of_words(typed, name.substr(0, state)));
}

}  // namespace engine
