// What caves and caverns take out of the rock.
#pragma once
#include "engine/mapgen/terrain.h"

namespace engine {

class Hollows {
 public:
  static constexpr NoiseParams usual_caverns{
      .offset = 0.1, .spread = {90, 50, 90}, .seed = 723, .octaves = 4, .persistence = 0.5};
  // Caverns lie deep, where their noise is above the threshold.
  struct Kinds {
    bool caves = true, caverns = false;
    float cavern_threshold = 0.7f;
    NoiseParams cavern_noise = usual_caverns;
  };
  Hollows(std::int64_t seed, const Kinds& kinds);
  bool any() const { return kinds_.caves || kinds_.caverns; }

  // Of a cube below the ground and the layers right below and above it: 0 rock, 1 hollow; x fastest, then y, then z.
  void fill(std::vector<std::uint8_t>& to, Pos low, int side, const std::vector<Terrain::Column>& ground,
      const Terrain& terrain) const;

 private:
  Kinds kinds_;
  Noise tunnel_, other_tunnel_, cavern_;
};

}  // namespace engine
