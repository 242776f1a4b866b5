// Value noise: smooth random numbers over the plane and over space. At whole lattice points it is as lively as between.
#pragma once
#include <vector>
#include "engine/base/settings.h"

namespace engine {

// offset + scale * the sum over octaves; a pure function of seed and place.
class Noise {
 public:
  // With the seed of the world added, or raw.
  explicit Noise(const NoiseParams& params);
  Noise(const NoiseParams& params, std::int64_t added_seed);

  double at(double x, double y) const;
  double at(double x, double y, double z) const;
  // A lattice of samples one apart from a first point, x fastest; the result reuses its memory.
  void fill(std::vector<float>& to, double x, double y, int width, int height) const;
  void fill(std::vector<float>& to, Vec first, Pos size) const;

 private:
  void fill(std::vector<float>& to, Vec first, Pos size, bool flat) const;
  NoiseParams params_;
  std::uint32_t seed_;
};
// Spread alike along all axes.
constexpr NoiseParams even_noise(
    double offset, double scale, double spread, int seed, int octaves = 3, double persistence = 0.6) {
  return {
      .offset = offset,
      .scale = scale,
      .spread = {spread, spread, spread},
      .seed = seed,
      .octaves = octaves,
      .persistence = persistence,
  };
}
std::uint32_t fold_seed(std::uint64_t seed);  // its halves, one upon the other

}  // namespace engine
