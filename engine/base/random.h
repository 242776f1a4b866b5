// Random numbers. The same seed gives the same sequence on every machine.
#pragma once
#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

class Random {
 public:
  explicit Random(std::int64_t seed);
  int next() { return static_cast<int>(bits() >> 49); }  // 0 to 32767
  std::int64_t next(std::int64_t low, std::int64_t high);  // both included; low when high is lower
  double real();                                            // 0 to below 1
  std::uint64_t bits();

 private:
  std::uint64_t state_[2];
};

// The general source that the rules of play draw from.
Random& general_random();
void seed_random(std::int64_t seed);
inline double random_real() { return general_random().real(); }
inline double random_real(double low, double high) { return low + (high - low) * random_real(); }
inline int random_int(int low, int high) { return static_cast<int>(general_random().next(low, high)); }
inline bool one_in(double n) { return random_real() * n < 1; }
template <class T> void shuffle(std::vector<T>& items, Random& random = general_random()) {
  for (std::size_t i = items.size(); i > 1; --i) std::swap(items[i - 1], items[static_cast<std::size_t>(random.next(0, static_cast<std::int64_t>(i) - 1))]);
}

}  // namespace engine
