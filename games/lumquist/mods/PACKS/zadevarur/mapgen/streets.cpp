// Level 96 is a city: each chunk is one block of houses, roads and parks. Far out it lies in ruins.
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

// The southernmost row first; each from west to east.
using Pattern = const char* [5][5];
constexpr Pattern a = {{"SW", "SS", "SS", "SE", "TV"}, {"WW", "OO", "OO", "EE", "TV"}, {"WW", "ST", "OO", "EE", "TV"},
    {"NW", "NN", "NN", "NE", "TV"}, {"TH", "TH", "TH", "TH", "TX"}};
constexpr Pattern b = {{"SW", "SS", "SS", "SE", "TV"}, {"WW", "ST", "OO", "NE", "TV"}, {"WY", "OO", "EE", "PP", "TV"},
    {"NW", "NN", "NE", "PP", "TV"}, {"TH", "TH", "TH", "TH", "TX"}};
constexpr Pattern c = {{"SW", "SE", "PP", "PP", "TV"}, {"WY", "EE", "PP", "PP", "TV"}, {"WW", "EE", "PP", "PP", "TV"},
    {"NW", "NE", "PP", "PP", "TV"}, {"TH", "TH", "TH", "TH", "TX"}};
constexpr Pattern d = {{"PP", "PP", "PP", "SW", "SE"}, {"SW", "SE", "PP", "NW", "NE"}, {"WY", "EE", "PP", "PP", "PP"},
    {"NW", "NE", "PP", "PP", "PP"}, {"TH", "TH", "TH", "TH", "TX"}};
constexpr Pattern e = {{"PP", "PP", "PP", "PP", "PP"}, {"PP", "PP", "PP", "PP", "PP"}, {"PP", "PP", "PP", "PP", "PP"},
    {"PP", "PP", "PP", "PP", "PP"}, {"PP", "PP", "PP", "PP", "PP"}};
constexpr const Pattern* patterns[20] = {
    &a, &a, &a, &a, &a, &a, &a, &a, &a, &b, &b, &b, &b, &b, &b, &c, &d, &e, &e, &e};

constexpr int city_radius = 500, band_every = 60, band_width = 6;  // segments; bands of the city cross the ruins

}  // namespace

std::string street_block(Pos segment, const NoiseSet& noises) {
  const Pattern& pattern = *patterns[draw(noises.at("variant").at(2, 2, 2) * 21964.27896, std::size(patterns))];
  const auto [x, _, z] = segment;
  if (std::hypot(x, z) > city_radius && floored_mod(x, band_every) > band_width &&
      floored_mod(z, band_every) > band_width)
    return "ALL";
  return pattern[floored_mod(z, 5)][floored_mod(x, 5)];
}

}  // namespace lumquist::br_core
