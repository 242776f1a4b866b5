#include "engine/mapgen/terrain.h"
#include <algorithm>
#include <cmath>
#include <optional>

namespace engine {

// What tells one generator's hills from another's, in nodes.
struct Terrain::Style {
  Name name;
  double land_spread;             // how far it is from sea to sea
  float sea;                      // share of the sea, 0 to 1
  double hill_spread;
  float hill_height;
  double peak_spread;
  float peak_height, peak_share;  // mountains, and how much of the land they take
  float river_width, valley;      // and how wide the land slopes down to a river
};
const Terrain::Style Terrain::styles[] = {
    {"v7", 900, 0.32f, 110, 12, 260, 85, 0.30f, 0.035f, 0.10f},
    {"valleys", 1000, 0.22f, 160, 18, 300, 60, 0.45f, 0.045f, 0.35f},
    {"carpathian", 1100, 0.25f, 90, 9, 420, 130, 0.50f, 0.030f, 0.12f},
    {"v5", 500, 0.40f, 70, 16, 160, 45, 0.35f, 0, 0},
    {"v6", 700, 0.33f, 90, 9, 220, 60, 0.30f, 0, 0},
    {"fractal", 350, 0.50f, 60, 10, 90, 110, 0.45f, 0, 0},
};

namespace {

float evenly(float noise, float deviation) { return 0.5f * (1 + std::erf(noise / (deviation * 1.41421356f))); }
float smooth(float from, float to, float value) {
  const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
  return t * t * (3 - 2 * t);
}

// From the depths of the sea (0) over the shore (0.5) to the inner land (1): height above the water.
float profile(float at) {
  constexpr struct {
    float at, height;
  } points[] = {{0, -30}, {0.2f, -25}, {0.36f, -13}, {0.47f, -3}, {0.5f, 0}, {0.54f, 3}, {0.68f, 8}, {0.86f, 18}, {1, 30}};
  for (const auto* p = points + 1;; ++p)
    if (at <= p->at || p == std::end(points) - 1) {
      const float t = (at - p[-1].at) / (p->at - p[-1].at);
      return p[-1].height + (p->height - p[-1].height) * t;
    }
}

constexpr int step = 4;  // hollows are sampled in this grid, and smooth between
constexpr Vec per_step(double x, double y, double z) { return {x / step, y / step, z / step}; }

constexpr int roof = 5;           // of rock over caves below water
constexpr int near_surface = 10;  // tunnels are narrow there, so that few come out
constexpr float wide = 0.012f, narrow = 0.003f;
constexpr int caverns_from = -256, caverns_fade = 96;

// Samples of a cube, mixed from the grid row by row.
class Field {
 public:
  Field(const Noise& noise, Pos low, int side) : points_(side / step + 1) {
    noise.fill(grid_, per_step(low.x, low.y, low.z), {points_, points_, points_});
    plane_.resize(static_cast<std::size_t>(points_ * points_)), row_.resize(static_cast<std::size_t>(points_));
  }
  void to_plane(int z) {
    const float* a = grid_.data() + z / step * points_ * points_;
    mix(plane_.data(), a, a + points_ * points_ * (z % step != 0), z, plane_.size());
  }
  // One row of samples in x.
  void to_row(int y, float* to, int side) {
    const float* a = plane_.data() + y / step * points_;
    mix(row_.data(), a, a + points_ * (y % step != 0), y, row_.size());
    for (int x = 0; x < side; ++x) {
      const float low = row_[static_cast<std::size_t>(x / step)], high = row_[static_cast<std::size_t>(x / step + 1)];
      to[x] = low + (high - low) * static_cast<float>(x % step) / step;
    }
  }

 private:
  static void mix(float* to, const float* a, const float* b, int at, std::size_t size) {
    const float t = static_cast<float>(at % step) / step;
    for (std::size_t i = 0; i < size; ++i) to[i] = a[i] + (b[i] - a[i]) * t;
  }
  int points_;
  std::vector<float> grid_, plane_, row_;
};

}  // namespace

Terrain::Terrain(Name generator, std::int64_t seed, int water_level, int flat_level)
    : kind_(generator == "flat"         ? Kind::flat
            : generator == "v6"         ? Kind::classic
            : generator == "singlenode" ? Kind::air
                                        : Kind::hills),
      style_([&] {
        const auto found = std::ranges::find(styles, generator, &Style::name);
        return found == std::end(styles) ? styles : found;
      }()),
      water_level_(water_level), flat_level_(flat_level),
      land_({.spread = {style_->land_spread, style_->land_spread, 1}, .seed = 4213, .octaves = 5, .persistence = 0.5}, seed),
      hills_({.spread = {style_->hill_spread, style_->hill_spread, 1}, .seed = 82341, .octaves = 5, .persistence = 0.5}, seed),
      rough_({.spread = {400, 400, 1}, .seed = 3341, .octaves = 3, .persistence = 0.5}, seed),
      peaks_({.spread = {style_->peak_spread, style_->peak_spread, 1}, .seed = 6671, .octaves = 5, .persistence = 0.45}, seed),
      where_peaks_({.spread = {700, 700, 1}, .seed = 85039, .octaves = 3, .persistence = 0.5}, seed),
      river_({.spread = {500, 500, 1}, .seed = 9903, .octaves = 4, .persistence = 0.45}, seed),
      tunnel_({.spread = per_step(46, 30, 46), .seed = 3000, .octaves = 2, .persistence = 0.5}, seed),
      other_tunnel_({.spread = per_step(46, 30, 46), .seed = 10325, .octaves = 2, .persistence = 0.5}, seed),
      cavern_({.offset = 0.1, .spread = per_step(90, 50, 90), .seed = 723, .octaves = 4, .persistence = 0.5}, seed) {}

void Terrain::fill(std::vector<Column>& to, int x, int z, int side) const {
  const std::size_t size = static_cast<std::size_t>(side) * static_cast<std::size_t>(side);
  if (kind_ == Kind::air || kind_ == Kind::flat) return to.assign(size, {kind_ == Kind::air ? no_ground : flat_level_, false});
  to.resize(size);
  std::vector<float> land, hills, rough, peaks, where_peaks, river;
  for (const auto& [noise, values] :
       {std::pair(&land_, &land), std::pair(&hills_, &hills), std::pair(&rough_, &rough), std::pair(&peaks_, &peaks),
        std::pair(&where_peaks_, &where_peaks), std::pair(&river_, &river)})
    noise->fill(*values, x, z, side, side);
  const Style& s = *style_;
  for (std::size_t i = 0; i < size; ++i) {
    const float share = evenly(land[i], 0.45f);
    const float at = share < s.sea ? 0.5f * share / s.sea : 0.5f + 0.5f * (share - s.sea) / (1 - s.sea);
    float height = profile(at);
    const float inland = smooth(0.5f, 0.62f, at);
    const float wild = evenly(rough[i], 0.42f);
    height += hills[i] * (1.5f + inland * s.hill_height * (0.25f + wild * wild));
    const float range = smooth(1 - s.peak_share - 0.08f, 1 - s.peak_share + 0.25f, evenly(where_peaks[i], 0.42f));
    const float ridge = 1 - std::min(std::abs(peaks[i]) * 1.6f, 1.0f);
    height += inland * range * ridge * ridge * s.peak_height;
    bool wet = false;
    if (s.river_width > 0 && at > 0.5f) {
      const float away = std::abs(river[i]);
      const float bed = -4 * (1 - away / s.river_width);  // below the water, deepest in the middle
      if (away < s.river_width) wet = true, height = std::min(height, bed - 0.5f);
      else height = std::min(height, 1 + (height - 1) * smooth(0, s.valley, away - s.river_width) + 0.5f);
    }
    to[i] = {water_level_ + static_cast<int>(std::floor(height)), wet};
  }
}
Terrain::Column Terrain::at(int x, int z) const {
  std::vector<Column> one;
  fill(one, x, z, 1);
  return one[0];
}

// Two noises that are both near 0 make winding tunnels.
void Terrain::hollow(std::vector<std::uint8_t>& to, Pos low, int side, const std::vector<Column>& columns,
                     const Hollows& which) const {
  const std::size_t n = static_cast<std::size_t>(side);
  to.assign(n * n * n, 0);
  const bool caverns = which.caverns && low.y < caverns_from;
  if (kind_ == Kind::air || (!which.caves && !caverns)) return;
  if (std::ranges::all_of(columns, [&](const Column& c) { return c.height < low.y; })) return;
  Field tunnel(tunnel_, low, side), other(other_tunnel_, low, side);
  std::optional<Field> cavern;
  if (caverns) cavern.emplace(cavern_, low, side);
  std::vector<float> a(n), b(n), c(n, -9), width(n);
  std::uint8_t* out = to.data();
  for (int z = 0; z < side; ++z) {
    tunnel.to_plane(z), other.to_plane(z);
    if (cavern) cavern->to_plane(z);
    for (int y = 0; y < side; ++y, out += side) {
      tunnel.to_row(y, a.data(), side), other.to_row(y, b.data(), side);
      if (cavern) cavern->to_row(y, c.data(), side);
      const int at = low.y + y;
      for (std::size_t x = 0; x < n; ++x)
        width[x] = !which.caves ? -1 : at > columns[static_cast<std::size_t>(z) * n + x].height - near_surface ? narrow : wide;
      const float open =
          which.cavern_threshold + std::max(0.0f, static_cast<float>(at - caverns_from + caverns_fade) / caverns_fade);
      for (std::size_t x = 0; x < n; ++x) out[x] = (a[x] * a[x] + b[x] * b[x] < width[x]) | (c[x] > open);
    }
  }
  // The sea doesn't pour in, and flat land has no holes.
  const bool flat = kind_ == Kind::flat;
  for (std::size_t i = 0; i < columns.size(); ++i) {
    if (columns[i].height >= water_level_ && !flat) continue;
    const int from = std::max(columns[i].height - (flat ? 2 * roof : roof) - low.y, 0);
    for (int y = from; y < side; ++y) to[(i / n * n + static_cast<std::size_t>(y)) * n + i % n] = 0;
  }
}

}  // namespace engine
