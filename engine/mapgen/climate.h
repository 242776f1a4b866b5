// Heat and humidity over the land, and the biome that they choose at each height.
#pragma once
#include <cmath>
#include "engine/mapgen/columns.h"
#include "engine/mapgen/noise.h"
#include "engine/mapgen/registered.h"

namespace engine {

// Noise heaps its values around the middle. This spreads them evenly from 0 to 1, so that each biome gets its share.
inline float evenly(float noise, float deviation) { return 0.5f * (1 + std::erf(noise / (deviation * 1.41421356f))); }

class Climate {
 public:
  static constexpr NoiseParams usual_heat{.spread = {1500, 1500, 1500}, .seed = 5349, .octaves = 4, .persistence = 0.5};
  static constexpr NoiseParams usual_humidity{
      .spread = {1500, 1500, 1500}, .seed = 842, .octaves = 4, .persistence = 0.5};
  Climate(std::int64_t seed, const std::deque<RegisteredBiome>& biomes, const NoiseParams& heat = usual_heat,
      const NoiseParams& humidity = usual_humidity, bool blended = true);  // not blended: with smooth borders

  // At one column. Share and blend, from 0 to 1, settle what heat and humidity leave open; the point is the nearest one
  // that any biome has.
  struct Here {
    float heat, humidity, share, blend;
    int point;
  };
  Here at(int x, int z) const;
  void fill(std::vector<Here>& to, int x, int z, int side) const;  // by x, then z
  void change(Here& here, float heat, float humidity) const;       // by so much

  static constexpr int nothing = -1;
  // Place among the registered biomes.
  int choose(const Here& here, Pos pos) const { return choose(here, pos, section(pos.y)); }
  // The same for a walk down a column: sections are ranges of heights in which the same biomes occur.
  int choose(const Here& here, Pos pos, int section) const;
  int section(int y) const;
  int lowest(int section) const { return section ? sections_[static_cast<std::size_t>(section) - 1].top + 1 : -40000; }
  bool empty() const { return points_.empty(); }

 private:
  struct Candidate {
    int index, point, max_y, blend;
    Maybe<Biome::Area> area;
  };
  struct Section {
    int top;
    std::vector<Candidate> candidates;  // by point
    std::vector<int> first;             // where those of each point begin; one more for the end
  };
  struct Point {
    float heat, humidity;
  };
  static float distance(const Here& here, Point point);
  int nearest_point(const Here& here) const;

  Noise heat_, humidity_, share_, blend_, border_;
  float jagged_;  // the borders between biomes
  std::vector<Point> points_;
  std::vector<Section> sections_;  // from the lowest; each reaches up to its top
};

}  // namespace engine
