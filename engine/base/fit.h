// Finding something by what it is called, as people type it.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How well a name fits the words that somebody typed, from the least to the best. Whole words count, no part of one,
// and blanks may be left out: "gunpowder" is "Gun Powder", and "mature wheat" isn't "Premature Wheat Plant". What a
// thing is stands last: "wood" is rather "Oak Wood" than "Oak Wood Planks".
enum class Fit : std::uint8_t { no, by_group, by_inner_part, by_inner_name, by_words, by_phrase, by_end, whole };
Fit fit(std::string_view typed, std::string_view name);

// Small letters, and one form of each word: "Oak Planks (2)" is oak, plank, 2.
std::vector<std::string> words_of_name(std::string_view name);

}  // namespace engine
