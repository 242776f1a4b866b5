// Random numbers. The same seed gives the same sequence on every machine.
#pragma once
#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Random {
 public:
  constexpr explicit Random(std::int64_t seed) : state_{} {
    std::uint64_t n = static_cast<std::uint64_t>(seed);
    for (std::uint64_t& s : state_) s = mixed(n += 0x9E3779B97F4A7C15u);
  }
  int next() { return static_cast<int>(bits() >> 49); }                  // 0 to 32767
  std::int64_t next(std::int64_t low, std::int64_t high);                // both included; low when high is lower
  double real() { return static_cast<double>(bits() >> 11) * 0x1p-53; }  // 0 to below 1
  std::uint64_t bits() {
    const std::uint64_t a = state_[0], b = state_[1] ^ a, sum = a + state_[1];
    state_[0] = turned(a, 49) ^ b ^ b << 21;
    state_[1] = turned(b, 28);
    return turned(sum, 17) + a;
  }

 private:
  static constexpr std::uint64_t turned(std::uint64_t n, int by) { return n << by | n >> (64 - by); }
  static constexpr std::uint64_t mixed(std::uint64_t n) {
    n = (n ^ n >> 30) * 0xBF58476D1CE4E5B9u;
    n = (n ^ n >> 27) * 0x94D049BB133111EBu;
    return n ^ n >> 31;
  }
  std::uint64_t state_[2];
};

// The seed that a text stands for: a whole number of 64 bits, below 0 too; any other text gives a number of its own.
std::uint64_t read_seed(std::string_view text);

// The general source that the rules of play draw from.
Random& general_random();
void seed_random(std::int64_t seed);
inline double random_real() { return general_random().real(); }
inline double random_real(double low, double high) { return low + (high - low) * random_real(); }
inline int random_int(int low, int high) { return static_cast<int>(general_random().next(low, high)); }
inline bool one_in(double n) { return random_real() * n < 1; }
template <class T> void shuffle(std::vector<T>& items, Random& random = general_random()) {
  for (std::size_t i = items.size(); i > 1; --i) {
    const auto other = static_cast<std::size_t>(random.next(0, static_cast<std::int64_t>(i) - 1));
    std::swap(items[i - 1], items[other]);
  }
}

}  // namespace engine
