/*
 * Marks the hollow nodes of a cube from smooth noise: tunnels where two noises are both near 0,
 * caverns where a third exceeds a threshold. Hollows::fill walks the cube by z, then y, and
 * NoiseField must follow that order, since to_plane mixes the plane that the following to_row
 * calls read. A last pass puts rock back under low or flat ground.
 */
#include <algorithm>
#include <optional>
#include "engine/mapgen/hollows.h"

namespace engine {
namespace {

constexpr int step = 4;  // the noises are sampled in this grid, and smooth between
constexpr Vec per_step(double x, double y, double z) { return {x / step, y / step, z / step}; }
// Positions are divided by step as well, so shapes keep their size in nodes: a spread of 46
// becomes 11.5 grid steps.
NoiseParams per_step(NoiseParams noise) {
  noise.spread = noise.spread / step;
  return noise;
}

constexpr int roof = 5;           // of rock over caves below water
constexpr int near_surface = 10;  // tunnels are narrow there, so that few come out
// Compared with a sum of squares, so four times the value makes a tunnel about twice as wide.
constexpr float wide = 0.012f, narrow = 0.003f;
constexpr int caverns_from = -256, caverns_fade = 96;

// Samples of a cube and of a few layers below it, mixed from the grid row by row.
class NoiseField {
 public:
  // The grid starts one step below the cube, which gives y = -1 its samples. For side 80 that is
  // 21 points across and 22 layers; side must be a multiple of step.
  NoiseField(const Noise& noise, Pos low, int side) : points_(side / step + 1) {
    noise.fill(grid_, per_step(low.x, low.y - step, low.z), {points_, points_ + 1, points_});
    plane_.resize(static_cast<std::size_t>(points_ * (points_ + 1)));
    row_.resize(static_cast<std::size_t>(points_));
  }
  void to_plane(int z) {
    const std::ptrdiff_t size = std::ssize(plane_);
    const float* a = grid_.data() + z / step * size;
    mix(plane_.data(), a, a + size * (z % step != 0), z, plane_.size());
  }
  // One row of samples in x.
  void to_row(int y, float* to, int side) {
    y += step;
    const float* a = plane_.data() + y / step * points_;
    // On a grid layer both inputs are the same row. At y = side that is the last one, and the next
    // would lie past the end.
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

Hollows::Hollows(std::int64_t seed, const Kinds& kinds)
    : kinds_(kinds),
      tunnel_({.spread = per_step(46, 30, 46), .seed = 3000, .octaves = 2, .persistence = 0.5}, seed),
      other_tunnel_({.spread = per_step(46, 30, 46), .seed = 10325, .octaves = 2, .persistence = 0.5}, seed),
      cavern_(per_step(kinds.cavern_noise), seed) {}

// Two noises that are both near 0 make winding tunnels.
void Hollows::fill(std::vector<std::uint8_t>& to, Pos low, int side, const std::vector<Terrain::Column>& ground,
    const Terrain& terrain) const {
  const std::size_t n = static_cast<std::size_t>(side), layers = n + 2;
  to.assign(n * layers * n, 0);
  const bool caverns = kinds_.caverns && low.y < caverns_from;
  if (!kinds_.caves && !caverns) return;
  if (std::ranges::all_of(ground, [&](const Terrain::Column& c) { return c.height < low.y; })) return;
  NoiseField tunnel(tunnel_, low, side), other(other_tunnel_, low, side);
  std::optional<NoiseField> cavern;
  if (caverns) cavern.emplace(cavern_, low, side);
  std::vector<float> a(n), b(n), c(n, -9), width(n);
  std::uint8_t* out = to.data();
  for (int z = 0; z < side; ++z) {
    tunnel.to_plane(z);
    other.to_plane(z);
    if (cavern) cavern->to_plane(z);
    for (int y = -1; y <= side; ++y, out += side) {
      tunnel.to_row(y, a.data(), side);
      other.to_row(y, b.data(), side);
      if (cavern) cavern->to_row(y, c.data(), side);
      const int at = low.y + y;
      for (std::size_t x = 0; x < n; ++x) {
        const bool is_deep = at <= ground[static_cast<std::size_t>(z) * n + x].height - near_surface;
        // No sum of squares is below -1, so this turns tunnels off and leaves caverns.
        width[x] = !kinds_.caves ? -1 : is_deep ? wide : narrow;
      }
      // Caverns thin out upwards: the threshold is as given up to -352, 0.5 higher at -304 and 1
      // higher at -256.
      const float open =
          kinds_.cavern_threshold + std::max(0.0f, static_cast<float>(at - caverns_from + caverns_fade) / caverns_fade);
      for (std::size_t x = 0; x < n; ++x) out[x] = (a[x] * a[x] + b[x] * b[x] < width[x]) | (c[x] > open);
    }
  }
  // The sea doesn't pour in, and flat land has no holes.
  const bool flat = terrain.kind() == Terrain::Kind::flat;
  for (std::size_t i = 0; i < ground.size(); ++i) {
    if (ground[i].height >= terrain.water_level() && !flat) continue;
    // Layer 0 is low.y - 1. With height -20 and low.y -32 this gives 8, which is y = -25, and rock
    // fills the column from there up.
    const int from = std::max(ground[i].height - (flat ? 2 * roof : roof) - low.y + 1, 0);
    for (std::size_t layer = static_cast<std::size_t>(from); layer < layers; ++layer)
      to[(i / n * layers + layer) * n + i % n] = 0;
  }
}

}  // namespace engine
