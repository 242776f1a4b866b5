#include "engine/mapgen/climate.h"
#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {
namespace {

constexpr int lowest_y = -32000, highest = 32000;

constexpr float from_heat = -9, heat_range = 119;  // a little beyond what biomes ask for

}  // namespace

Climate::Climate(std::int64_t seed, const std::deque<RegisteredBiome>& biomes, const NoiseParams& heat,
    const NoiseParams& humidity, bool blended)
    : heat_(heat, seed),
      humidity_(humidity, seed),
      share_({.spread = {500, 500, 500}, .seed = 7719, .octaves = 2, .persistence = 0.4}, seed),
      blend_({.spread = {6, 6, 6}, .seed = 90003, .octaves = 2, .persistence = 0.7}, seed),
      border_({.spread = {9, 9, 9}, .seed = 13, .octaves = 2, .persistence = 0.8}, seed),
      jagged_(blended ? 1.5f : 0) {
  struct Reach {
    Candidate candidate;
    int min_y;
  };
  std::vector<Reach> all;
  std::vector<int> tops{highest};
  for (const RegisteredBiome& known : biomes) {
    const Biome& b = known.biome;
    const Point point{static_cast<float>(b.heat), static_cast<float>(b.humidity)};
    const auto same = std::ranges::find_if(points_, [&](Point p) {
      return p.heat == point.heat && p.humidity == point.humidity;
    });
    const int at = static_cast<int>(same - points_.begin());
    if (same == points_.end()) points_.push_back(point);
    Reach r{{static_cast<int>(all.size()), at, b.max_y.value_or(highest), std::max(b.blend, 0), b.area},
        b.min_y.value_or(lowest_y)};
    if (b.area) {
      r.min_y = std::max(r.min_y, b.area->low.y);
      r.candidate.max_y = std::min(r.candidate.max_y, b.area->high.y);
    }
    all.push_back(r);
    tops.insert(tops.end(), {r.min_y - 1, r.candidate.max_y, r.candidate.max_y + r.candidate.blend});
  }
  std::sort(tops.begin(), tops.end());
  tops.erase(std::unique(tops.begin(), tops.end()), tops.end());
  for (int top : tops) {
    Section& s = sections_.emplace_back(Section{top, {}, {}});
    for (int point = 0; point <= static_cast<int>(points_.size()); ++point) {
      s.first.push_back(static_cast<int>(s.candidates.size()));
      for (const auto& [c, min_y] : all)
        if (c.point == point && min_y <= top && top <= c.max_y + c.blend) s.candidates.push_back(c);
    }
  }
}

int Climate::section(int y) const {
  const auto found = std::ranges::lower_bound(sections_, y, {}, &Section::top);
  return static_cast<int>(std::min<std::ptrdiff_t>(found - sections_.begin(), std::ssize(sections_) - 1));
}

float Climate::distance(const Here& here, Point p) {
  return (p.heat - here.heat) * (p.heat - here.heat) + (p.humidity - here.humidity) * (p.humidity - here.humidity);
}
int Climate::nearest_point(const Here& here) const {
  int nearest = 0;
  float least = std::numeric_limits<float>::max();
  for (std::size_t i = 0; i < points_.size(); ++i)
    if (const float d = distance(here, points_[i]); d < least) {
      least = d;
      nearest = static_cast<int>(i);
    }
  return nearest;
}

void Climate::fill(std::vector<Here>& to, int x, int z, int side) const {
  const std::size_t size = static_cast<std::size_t>(side) * static_cast<std::size_t>(side);
  std::vector<float> heat, humidity, share, blend, border, other;
  heat_.fill(heat, x, z, side, side);
  humidity_.fill(humidity, x, z, side, side);
  share_.fill(share, x, z, side, side);
  blend_.fill(blend, x, z, side, side);
  border_.fill(border, x, z, side, side);
  border_.fill(other, x + 5000, z, side, side);
  to.resize(size);
  for (std::size_t i = 0; i < size; ++i)
    to[i] = {from_heat + heat_range * evenly(heat[i], 0.5f) + jagged_ * border[i],
        from_heat + heat_range * evenly(humidity[i], 0.5f) + jagged_ * other[i], evenly(share[i], 0.45f),
        evenly(blend[i], 0.5f), 0};
  for (Here& here : to) here.point = nearest_point(here);
}
void Climate::change(Here& here, float heat, float humidity) const {
  here.heat += heat;
  here.humidity += humidity;
  here.point = nearest_point(here);
}
Climate::Here Climate::at(int x, int z) const {
  std::vector<Here> one;
  fill(one, x, z, 1);
  return one[0];
}

// The nearest point of heat and humidity whose biomes reach this height. Of those that share it one that blends upwards
// comes first; the others divide the land.
int Climate::choose(const Here& here, Pos pos, int section) const {
  const Section& s = sections_[static_cast<std::size_t>(section)];
  const auto reaches = [&](const Candidate& c) {
    if (c.area && (pos.x < c.area->low.x || pos.z < c.area->low.z || pos.x > c.area->high.x || pos.z > c.area->high.z))
      return false;
    return pos.y <= c.max_y || static_cast<float>(pos.y - c.max_y) <= here.blend * static_cast<float>(c.blend + 1);
  };
  const auto choose_at = [&](int point) {
    const Candidate* from = s.candidates.data() + s.first[static_cast<std::size_t>(point)];
    const Candidate* to = s.candidates.data() + s.first[static_cast<std::size_t>(point) + 1];
    int ties = 0;
    for (const Candidate* c = from; c != to; ++c) {
      if (!reaches(*c)) continue;
      if (pos.y > c->max_y) return c->index;
      ++ties;
    }
    int left = std::min(static_cast<int>(here.share * static_cast<float>(ties)), ties - 1);
    for (const Candidate* c = from; c != to && ties; ++c)
      if (reaches(*c) && left-- == 0) return c->index;
    return nothing;
  };
  if (points_.empty()) return nothing;
  if (const int best = choose_at(here.point); best != nothing) return best;
  // Its biomes end below or above: the next one that has any.
  int best = nothing;
  float least = std::numeric_limits<float>::max();
  for (std::size_t i = 0; i < points_.size(); ++i) {
    const float d = distance(here, points_[i]);
    if (d >= least || s.first[i] == s.first[i + 1]) continue;
    if (const int index = choose_at(static_cast<int>(i)); index != nothing) {
      best = index;
      least = d;
    }
  }
  return best;
}

}  // namespace engine
