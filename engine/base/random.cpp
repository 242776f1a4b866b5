/*
 * Draws evenly from a range, turns texts into seeds and holds the general source; secret_bits()
 * has no part in that and asks the system.
 */
#include "engine/base/random.h"
#include "engine/base/secret.h"
#include <charconv>
#include <random>
#include "engine/base/text.h"

namespace engine {
namespace {
constinit Random general{1};
}

std::int64_t Random::next(std::int64_t low, std::int64_t high) {
  if (high <= low) return low;
  const std::uint64_t width = static_cast<std::uint64_t>(high) - static_cast<std::uint64_t>(low) + 1;
  // The full range of 64 bits wraps to a width of 0; any bits will do then.
  if (width == 0) return static_cast<std::int64_t>(bits());
  // The upper half of the product is even over the width once the few values that would come too often are drawn again.
  __extension__ using Wide = unsigned __int128;
  Wide product = static_cast<Wide>(bits()) * width;
  // With a width of 3, `surplus` is 1, so only a lower half of 0 is drawn again. The comparison
  // with `width` spares most calls the division.
  if (static_cast<std::uint64_t>(product) < width)
    for (const std::uint64_t surplus = -width % width; static_cast<std::uint64_t>(product) < surplus;)
      product = static_cast<Wide>(bits()) * width;
  return static_cast<std::int64_t>(static_cast<std::uint64_t>(low) + static_cast<std::uint64_t>(product >> 64));
}

std::uint64_t read_seed(std::string_view text) {
  text = trim(text);
  std::uint64_t seed = 0;
  const char* end = text.data() + text.size();
  const bool negative = text.starts_with('-');
  const auto [rest, error] = std::from_chars(text.data() + negative, end, seed);
  if (error == std::errc() && rest == end) return negative ? -seed : seed;
  // 16 hexadecimal digits fill the 64 bits. "12abc" left 12 in `seed`, which is overwritten here.
  const std::string digits = sha1(text).substr(0, 16);
  std::from_chars(digits.data(), digits.data() + digits.size(), seed, 16);
  return seed;
}

Random& general_random() { return general; }
void seed_random(std::int64_t seed) { general = Random(seed); }
std::uint64_t secret_bits() {
  std::random_device source;
  return std::uint64_t{source()} << 32 | source();
}

}  // namespace engine
