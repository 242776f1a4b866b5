/*
 * Hashes a seed and whole coordinates into a value for each lattice point, blends between
 * neighbouring points, and sums this over octaves of changing weight and fineness. The at methods
 * do it for one sample in double; fill does it for a whole area, mostly in float, and works out
 * each lattice point once for all samples around it. Both have to use the same seeds, easing and
 * order of axes, or single samples and filled areas drift apart.
 */
#include "engine/mapgen/noise.h"
#include <algorithm>
#include <cmath>
#include "engine/server/server.h"

namespace engine {
namespace {

// The value at one point of an octave's own lattice, from -1 to 1.
float corner(std::uint32_t seed, int x, int y, int z) {
  // Unsigned numbers wrap around by definition, so neither the products nor negative coordinates
  // are a problem. Changing any constant or shift changes the land of every seed.
  std::uint32_t n = seed * 0x9E3779B1u ^ static_cast<std::uint32_t>(x) * 0x85EBCA6Bu;
  n = (n ^ n >> 15) * 0xC2B2AE35u ^ static_cast<std::uint32_t>(y) * 0x27D4EB2Fu;
  n = (n ^ n >> 13) * 0x165667B1u ^ static_cast<std::uint32_t>(z) * 0x9E3779B1u;
  n = (n ^ n >> 16) * 0x7FEB352Du;
  n = (n ^ n >> 15) * 0x846CA68Bu;
  n ^= n >> 16;
  // Maps 0 to -1 and the largest 32-bit number to 1.
  return static_cast<float>(n) * (2.0f / 4294967295.0f) - 1.0f;
}

// The lattice point before a sample, and how far the sample lies beyond it.
struct Along {
  int lattice;
  float part;
};
Along along(double at, bool eased) {
  // Infinity and NaN count as 0, because converting them to int is undefined.
  if (!std::isfinite(at)) at = 0;
  const double floor = std::floor(at);
  const float t = static_cast<float>(at - floor);
  // The clamp leaves room for lattice + 1 in an int. Easing flattens the curve at both ends, so
  // cells join without a kink: a part of 0.25 becomes about 0.10, while 0.5 stays 0.5.
  return {static_cast<int>(std::clamp(floor, -2e9, 2e9)), eased ? t * t * t * (t * (t * 6 - 15) + 10) : t};
}
float mix(float a, float b, float t) { return a + (b - a) * t; }

// The lattice points that the samples of one axis lie between, in order; a sample knows the place of its first one.
struct Axis {
  std::vector<Along> samples;
  std::vector<int> points;
  Axis(double start, double step, int size, bool eased) {
    for (int i = 0; i < size; ++i) {
      Along s = along((start + i) * step, eased);
      // Each sample needs its lattice point and the next one side by side. Samples at 0, 0.4, 1.2
      // and 2.0 give the points 0, 1, 2, 3; samples at 0 and 3 give 0, 1, 3, 4, without the unused
      // 2. This works only while samples don't run backwards.
      if (points.empty() || s.lattice >= points.back()) {
        if (points.empty() || s.lattice > points.back()) points.push_back(s.lattice);
        points.push_back(s.lattice + 1);
      }
      // From here on lattice is an index into points, no longer a coordinate: the last pair is the
      // one this sample lies in.
      s.lattice = static_cast<int>(points.size()) - 2;
      samples.push_back(s);
    }
  }
};

void mix_rows(float* to, const float* a, const float* b, float t, std::size_t size) {
  for (std::size_t i = 0; i < size; ++i) to[i] = mix(a[i], b[i], t);
}

}  // namespace

// The upper half counts too: 5 + 2^40 folds to 5 ^ 256 = 261, not to 5.
std::uint32_t fold_seed(std::uint64_t seed) { return static_cast<std::uint32_t>(seed ^ seed >> 32); }

Noise::Noise(const NoiseParams& params) : Noise(params, static_cast<std::int64_t>(world_seed())) {}
// The seeds are added as unsigned numbers, so that a sum beyond 64 bits wraps instead of being
// undefined.
Noise::Noise(const NoiseParams& params, std::int64_t added_seed)
    : params_(params),
      seed_(fold_seed(static_cast<std::uint64_t>(added_seed) + static_cast<std::uint64_t>(params.seed))) {}

double Noise::at(double x, double y) const {
  double sum = 0, weight = 1, step = 1;
  for (int octave = 0; octave < params_.octaves; ++octave, weight *= params_.persistence, step *= params_.lacunarity) {
    // A seed of its own for each octave, else all octaves would draw on the same corner values.
    const std::uint32_t seed = seed_ + static_cast<std::uint32_t>(octave);
    const Along ax = along(x / params_.spread.x * step, params_.eased),
                ay = along(y / params_.spread.y * step, params_.eased);
    const auto row = [&](int v) {
      return mix(corner(seed, ax.lattice, v, 0), corner(seed, ax.lattice + 1, v, 0), ax.part);
    };
    const double value = mix(row(ay.lattice), row(ay.lattice + 1), ay.part);
    sum += weight * (params_.absvalue ? std::abs(value) : value);
  }
  return params_.offset + params_.scale * sum;
}

double Noise::at(double x, double y, double z) const {
  // In space, easing has to be asked for explicitly; in the plane the value of eased alone
  // decides. The private fill repeats this rule.
  const bool eased = params_.eased && params_.eased_given;
  double sum = 0, weight = 1, step = 1;
  for (int octave = 0; octave < params_.octaves; ++octave, weight *= params_.persistence, step *= params_.lacunarity) {
    const std::uint32_t seed = seed_ + static_cast<std::uint32_t>(octave);
    const Along ax = along(x / params_.spread.x * step, eased), ay = along(y / params_.spread.y * step, eased),
                az = along(z / params_.spread.z * step, eased);
    const auto row = [&](int v, int w) {
      return mix(corner(seed, ax.lattice, v, w), corner(seed, ax.lattice + 1, v, w), ax.part);
    };
    const auto plane = [&](int w) { return mix(row(ay.lattice, w), row(ay.lattice + 1, w), ay.part); };
    const double value = mix(plane(az.lattice), plane(az.lattice + 1), az.part);
    sum += weight * (params_.absvalue ? std::abs(value) : value);
  }
  return params_.offset + params_.scale * sum;
}

void Noise::fill(std::vector<float>& to, double x, double y, int width, int height) const {
  fill(to, {x, y, 0}, {width, height, 1}, true);
}
void Noise::fill(std::vector<float>& to, Vec first, Pos size) const { fill(to, first, size, false); }

// Octave by octave: the lattice points of the whole area once, then planes, rows and samples between them.
void Noise::fill(std::vector<float>& to, Vec first, Pos size, bool flat) const {
  const std::size_t width = static_cast<std::size_t>(std::max(size.x, 0));
  // Negative sizes count as 0. The zeros matter, since every octave adds to what is there.
  to.assign(width * static_cast<std::size_t>(std::max(size.y, 0)) * static_cast<std::size_t>(std::max(size.z, 0)), 0);
  if (to.empty()) return;
  const bool eased = params_.eased && (flat || params_.eased_given);
  std::vector<float> planes[2], row, *low = &planes[0], *high = &planes[1], plane;
  // The scale is part of the weight from the start, so only the offset is left to add at the end.
  double weight = params_.scale, step = 1;
  for (int octave = 0; octave < params_.octaves; ++octave, weight *= params_.persistence, step *= params_.lacunarity) {
    const std::uint32_t seed = seed_ + static_cast<std::uint32_t>(octave);
    // Flat noise has a step of 0 along z, which gives a single sample at lattice point 0, the same
    // z that at(x, y) uses.
    const Axis xs(first.x, step / params_.spread.x, size.x, eased), ys(first.y, step / params_.spread.y, size.y, eased),
        zs(first.z, flat ? 0 : step / params_.spread.z, size.z, eased);
    const std::size_t xn = xs.points.size(), plane_size = xn * ys.points.size();
    const auto corners = [&](std::vector<float>& plane, int z) {
      plane.resize(plane_size);
      float* next = plane.data();
      for (int y : ys.points)
        for (int x : xs.points) *next++ = corner(seed, x, y, z);
    };
    row.resize(xn);
    plane.resize(plane_size);
    // No planes yet. Each octave starts over, since its seed makes the planes of the one before
    // useless.
    int at = -1;
    float* out = to.data();
    const float w = static_cast<float>(weight);
    for (const Along& z : zs.samples) {
      if (z.lattice != at) {
        // One layer further on, the former upper plane is the new lower one, and only the other
        // has to be worked out. After a gap in the points both are new.
        if (at >= 0 && z.lattice == at + 1) std::swap(low, high);
        else corners(*low, flat ? 0 : zs.points[static_cast<std::size_t>(z.lattice)]);
        if (!flat) corners(*high, zs.points[static_cast<std::size_t>(z.lattice) + 1]);
        at = z.lattice;
      }
      const float* mixed = low->data();
      if (!flat) {
        mix_rows(plane.data(), low->data(), high->data(), z.part, plane_size);
        mixed = plane.data();
      }
      for (const Along& y : ys.samples) {
        // The row after this one exists too, because Axis stores points in pairs.
        const float* below = mixed + static_cast<std::size_t>(y.lattice) * xn;
        mix_rows(row.data(), below, below + xn, y.part, xn);
        const float* r = row.data();
        if (params_.absvalue)
          for (const Along& x : xs.samples) *out++ += w * std::abs(mix(r[x.lattice], r[x.lattice + 1], x.part));
        else
          for (const Along& x : xs.samples) *out++ += w * mix(r[x.lattice], r[x.lattice + 1], x.part);
      }
    }
  }
  const float offset = static_cast<float>(params_.offset);
  for (float& value : to) value += offset;
}

}  // namespace engine
