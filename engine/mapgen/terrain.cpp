#include "engine/mapgen/terrain.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <utility>
#include "engine/mapgen/climate.h"

namespace engine {

// What the shapes of the generators are made from, at one place.
struct Terrain::Place {
  float land;   // from the depths of the sea (0) over the shore (0.5) to the inner land (1)
  float hills;  // small ones, around 0
  float ridge;  // 1 on the crests of mountain chains, 0 between them
  float range;  // 0 to 1: few broad regions have much of it. Mountains keep to them
  float wild;   // the same, of its own
  float river;  // 0 in the middle of a river, about 1 far from all
  float odd;    // from 0 in the open sea over 0.5 at the edge of a strange body to 1 in its heart
  float aloft;  // 0 to 1: land floats where it is high

  friend Place mix(const Place& a, const Place& b, float t) {
    const auto m = [t](float a, float b) { return a + (b - a) * t; };
    return {m(a.land, b.land), m(a.hills, b.hills), m(a.ridge, b.ridge), m(a.range, b.range), m(a.wild, b.wild),
        m(a.river, b.river), m(a.odd, b.odd), m(a.aloft, b.aloft)};
  }
};

namespace {

using std::max, std::min;

float smooth(float from, float to, float value) {
  const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
  return t * t * (3 - 2 * t);
}

// Height above the water from the sea to the inner land.
float profile(float land) {
  constexpr struct {
    float at, height;
  } points[] = {
      {0, -30}, {0.2f, -25}, {0.36f, -13}, {0.47f, -3}, {0.5f, 0}, {0.54f, 3}, {0.68f, 8}, {0.86f, 18}, {1, 30}};
  for (const auto* p = points + 1;; ++p)
    if (land <= p->at || p == std::end(points) - 1) {
      const float t = (land - p[-1].at) / (p->at - p[-1].at);
      return p[-1].height + (p->height - p[-1].height) * t;
    }
}
float inland(float land) { return smooth(0.5f, 0.62f, land); }

// Bodies that repeat their own outline in small, one in each cell of the world, no two alike. A point belongs to one
// when squaring it and adding a constant never leads away.
float odd_body(double x, double z, double turn) {
  constexpr double cell = 2000, reach = 1.35;
  constexpr int most_steps = 14;
  const auto folded = [](double n) { return reach * (4 * std::abs(n / cell - std::floor(n / cell + 0.5)) - 1); };
  const std::complex<double> way = std::polar(1.0, 6.2832 * turn), constant = 0.97 * (way / 2.0 - way * way / 4.0);
  std::complex<double> at(folded(x + cell / 4), folded(z + cell / 4));
  double nearest = 2;
  for (int i = 0; i < most_steps; ++i) {
    const double size = std::abs(at);
    if (size > 4) return static_cast<float>(0.5 * (i + 1 - std::log2(std::log2(size) / 2)) / most_steps);
    nearest = min(nearest, size);
    at = at * at + constant;
  }
  return static_cast<float>(1 - min(nearest, 0.5));
}

constexpr float abyss = -65;  // where ground begins below land that floats in place of all other

// Heights above the water; an island floats when its top isn't below its bottom.
struct Ground {
  float height, river = 0, island_top = -1, island_bottom = 0;
};
// The land slopes down to a river, which is deepest in its middle and ends in seas and lakes.
Ground with_river(float height, float land, float away, float width, float valley) {
  if (land <= 0.5f || height < 0) return {height};
  if (away < width) return {min(height, -0.5f - 4 * (1 - away / width)), 1};
  const float slope = smooth(0, valley, away - width);
  return {min(height, 1.5f + (height - 1) * slope), 0.9f * (1 - slope)};
}

}  // namespace

// What tells one generator's land from another's.
struct Terrain::Style {
  Name name;
  float sea;                                                    // its share of the world
  double land_spread, hill_spread, ridge_spread, river_spread;  // in nodes
  Ground (*shape)(const Place&, const Terrain&);
  bool odd;
};
const Terrain::Style Terrain::styles[] = {
    // Low hills, mountain chains, and rivers that wind between them.
    {"v7", 0.30f, 900, 110, 240, 600,
        [](const Place& p, const Terrain&) {
          float height = profile(p.land) + p.hills * (1.5f + inland(p.land) * 12 * (0.25f + p.wild * p.wild));
          height += inland(p.land) * smooth(0.5f, 0.8f, p.range) * p.ridge * p.ridge * 100;
          Ground ground = with_river(height, p.land, p.river, 0.035f, 0.12f);
          if (const float size = smooth(0.85f, 1, p.aloft); size > 0) {
            ground.island_top = below_islands + 18 + size * (14 + 5 * p.hills);
            ground.island_bottom = below_islands + 17 - 16 * size;
          }
          return ground;
        }},
    // A high country, cut by many deep valleys down to their rivers.
    {"valleys", 0.20f, 1100, 130, 260, 280,
        [](const Place& p, const Terrain&) {
          const float high = inland(p.land) * (22 + 50 * p.range + 14 * p.ridge);
          const float height = profile(p.land) + high + p.hills * (1.5f + inland(p.land) * 9);
          return with_river(height, p.land, p.river, 0.05f, 0.5f);
        }},
    // Broad hills under long, high ranges.
    {"carpathian", 0.22f, 1300, 260, 380, 800,
        [](const Place& p, const Terrain&) {
          float height = profile(p.land) + p.hills * (1.5f + inland(p.land) * (8 + 26 * p.wild));
          height += inland(p.land) * smooth(0.4f, 0.7f, p.range) * (25 + 120 * p.ridge * p.ridge);
          return with_river(height, p.land, p.river, 0.025f, 0.12f);
        }},
    // Rough hills that break off in cliffs.
    {"v5", 0.35f, 600, 55, 150, 0,
        [](const Place& p, const Terrain&) {
          const float rough = inland(p.land);
          float height = profile(p.land) + p.hills * (2 + rough * 13);
          for (float edge : {0.45f, 0.62f, 0.78f})
            height += rough * 15 * smooth(edge, edge + 0.02f, p.wild + 0.06f * p.hills);
          return Ground{height};
        }},
    // The classic land: gentle, with plateaus that rise steeply, and in cliffs where no mud has flowed down.
    {"v6", 0.30f, 700, 90, 220, 0,
        [](const Place& p, const Terrain& t) {
          if (t.choices_.flat) return Ground{4};
          const float slope = t.choices_.mudflow ? 0.04f : 0.004f;
          float height = profile(p.land) * 0.8f + p.hills * (1.5f + inland(p.land) * 6);
          const float plateau = smooth(0.59f - slope, 0.59f + slope, p.wild),
                      mountain = smooth(0.8f, 0.95f, p.range) * p.ridge;
          height += inland(p.land) * (22 * plateau + 30 * mountain);
          return Ground{height};
        }},
    // Islands of strange outlines.
    {"fractal", 0.5f, 900, 60, 90, 0,
        [](const Place& p, const Terrain& t) {
          const float inside = max(p.odd - 0.5f, 0.0f);
          const float height = -30 + 60 * p.odd + inside * (60 + 130 * p.range * p.ridge * p.ridge) + p.hills * 5;
          return t.choices_.sea ? Ground{height} : Ground{abyss, 0, height, -80 * inside};
        },
        true},
    // A plain, with hills and lakes for those who want them.
    {"flat", 0, 900, 110, 240, 0,
        [](const Place& p, const Terrain& t) {
          float height = static_cast<float>(t.flat_level_ - t.water_level_);
          if (t.choices_.hills) height += smooth(0.6f, 1, p.wild) * (25 + 10 * p.hills);
          if (t.choices_.lakes) height += smooth(0.25f, 0.1f, p.wild) * (-6 - height);
          return Ground{height};
        }},
};

namespace {

constexpr int place_step = 4;  // places are looked at in this grid, and smooth between
int down(int n) { return n >= 0 ? n / place_step * place_step : -((place_step - 1 - n) / place_step * place_step); }

Terrain::Kind kind_of(Name generator) {
  if (generator == "flat") return Terrain::Kind::flat;
  if (generator == "v6") return Terrain::Kind::classic;
  return generator == "singlenode" ? Terrain::Kind::air : Terrain::Kind::hills;
}

}  // namespace

Terrain::Terrain(Name generator, std::int64_t seed, int water_level, int flat_level, const Choices& choices)
    : kind_(kind_of(generator)),
      style_([&] {
        const auto found = std::ranges::find(styles, generator, &Style::name);
        return found == std::end(styles) ? styles : found;
      }()),
      water_level_(water_level),
      flat_level_(flat_level),
      choices_(choices),
      land_(
          {
              .spread = {style_->land_spread, style_->land_spread, 1},
              .seed = 4213,
              .octaves = 5,
              .persistence = 0.5,
          },
          seed),
      hills_(
          {
              .spread = {style_->hill_spread, style_->hill_spread, 1},
              .seed = 82341,
              .octaves = 4,
              .persistence = 0.5,
          },
          seed),
      ridges_(
          {
              .spread = {style_->ridge_spread, style_->ridge_spread, 1},
              .seed = 6671,
              .octaves = 5,
              .persistence = 0.45,
          },
          seed),
      ranges_({.spread = {700, 700, 1}, .seed = 85039, .octaves = 3, .persistence = 0.5}, seed),
      wild_({.spread = {400, 400, 1}, .seed = 3341, .octaves = 4, .persistence = 0.5}, seed),
      river_(
          {
              .spread = {style_->river_spread, style_->river_spread, 1},
              .seed = 9903,
              .octaves = 4,
              .persistence = 0.45,
          },
          seed),
      bend_({.spread = {350, 350, 1}, .seed = 771, .octaves = 2, .persistence = 0.5}, seed),
      aloft_({.spread = {120, 120, 1}, .seed = 40427, .octaves = 3, .persistence = 0.5}, seed) {}

int Terrain::sky_from() const { return has_sea() ? water_level_ : water_level_ + static_cast<int>(abyss); }

// The noises lie turned under the land, so that nothing runs along the axes; coasts and rivers are bent, too.
Terrain::Place Terrain::place(int x, int z) const {
  const double u = 0.8 * x - 0.6 * z, v = 0.6 * x + 0.8 * z;
  const double to_u = 70 * bend_.at(x, z), to_v = 70 * bend_.at(x + 7000, z);
  const auto straight = [&](const Noise& noise) { return static_cast<float>(noise.at(u, v)); };
  const auto bent = [&](const Noise& noise) { return static_cast<float>(noise.at(u + to_u, v + to_v)); };
  const float share = evenly(bent(land_), 0.45f), sea = style_->sea;
  return {
      .land = share < sea ? 0.5f * share / sea : 0.5f + 0.5f * (share - sea) / (1 - sea),
      .hills = straight(hills_),
      .ridge = 1 - min(std::abs(bent(ridges_)) * 1.6f, 1.0f),
      .range = choices_.mountains ? evenly(straight(ranges_), 0.42f) : 0,
      .wild = evenly(bent(wild_), 0.42f),
      .river = choices_.rivers && style_->river_spread > 0 ? std::abs(bent(river_)) : 1,
      .odd = style_->odd ? odd_body(u, v, wild_.at(u / 15, v / 15)) : 0,
      .aloft = choices_.floatlands ? evenly(straight(aloft_), 0.42f) : 0,
  };
}

void Terrain::fill(std::vector<Column>& to, int x, int z, int side) const {
  const std::size_t size = static_cast<std::size_t>(side) * static_cast<std::size_t>(side);
  if (kind_ == Kind::air) return to.assign(size, {no_ground, 0});
  if (kind_ == Kind::flat && !choices_.hills && !choices_.lakes) return to.assign(size, {flat_level_, 0});
  to.clear();
  const int first = down(x), points = (x + side - 1 - first) / place_step + 2;
  const auto row = [&](int z) {
    std::vector<Place> places;
    for (int i = 0; i < points; ++i) places.push_back(place(first + i * place_step, z));
    return places;
  };
  std::vector<Place> low, high = row(down(z));
  for (int at = down(z); at < z + side; at += place_step) {
    low = std::exchange(high, row(at + place_step));
    for (int to_z = max(at, z); to_z < min(at + place_step, z + side); ++to_z)
      for (int to_x = x; to_x < x + side; ++to_x) {
        const std::size_t i = static_cast<std::size_t>((to_x - first) / place_step);
        const float along = static_cast<float>((to_x - first) % place_step) / place_step,
                    across = static_cast<float>(to_z - at) / place_step;
        const Ground ground =
            style_->shape(mix(mix(low[i], low[i + 1], along), mix(high[i], high[i + 1], along), across), *this);
        const auto height = [&](float above_water) { return water_level_ + static_cast<int>(std::floor(above_water)); };
        to.push_back({height(ground.height), ground.river});
        if (ground.island_top < ground.island_bottom) continue;
        to.back().island_top = height(ground.island_top);
        to.back().island_bottom = height(ground.island_bottom);
      }
  }
}
Terrain::Column Terrain::at(int x, int z) const {
  std::vector<Column> one;
  fill(one, x, z, 1);
  return one[0];
}

}  // namespace engine
