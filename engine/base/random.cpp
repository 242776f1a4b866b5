#include "engine/base/random.h"

namespace engine {
namespace {
constinit Random general{1};
}

std::int64_t Random::next(std::int64_t low, std::int64_t high) {
  if (high <= low) return low;
  const std::uint64_t width = static_cast<std::uint64_t>(high) - static_cast<std::uint64_t>(low) + 1;
  if (width == 0) return static_cast<std::int64_t>(bits());
  // The upper half of the product is even over the width once the few values that would come too often are drawn again.
  __extension__ using Wide = unsigned __int128;
  Wide product = static_cast<Wide>(bits()) * width;
  if (static_cast<std::uint64_t>(product) < width)
    for (const std::uint64_t surplus = -width % width; static_cast<std::uint64_t>(product) < surplus;)
      product = static_cast<Wide>(bits()) * width;
  return static_cast<std::int64_t>(static_cast<std::uint64_t>(low) + static_cast<std::uint64_t>(product >> 64));
}

Random& general_random() { return general; }
void seed_random(std::int64_t seed) { general = Random(seed); }

}  // namespace engine
