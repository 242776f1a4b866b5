// Ores: one after the other, each over what the former ones left.
#include <algorithm>
#include <cmath>
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/mapgen/generator_parts.h"
#include "engine/mapgen/pipeline.h"

namespace engine {
namespace {

// Both corners belong to it, hence the + 1 wherever a size is taken.
struct Span {
  Pos low, high;
};

// Puts one ore into one box, replacing only nodes whose ids are in in_. It holds references, so
// the buffer, columns, biome test and id set have to outlive it. The random numbers are its own
// copy; the order in which they are drawn decides the land, so an added or moved draw changes
// every cluster after it.
class Placer {
 public:
  Placer(Buffer& to, const Columns& columns, const BiomeTest& biomes, const IdSet& in, std::uint16_t ore, Random random)
      : to_(to), columns_(columns), biomes_(biomes), in_(in), ore_(ore), random_(random) {}

  // How many clusters come to a volume, the fraction by chance.
  int clusters(const Span& box, int scarcity) {
    const Pos size = box.high - box.low + Pos{1, 1, 1};
    // A volume of 1000 with scarcity 400 gives 2.5, so two or three clusters. Starting with 1.0
    // makes the product a double, which can't overflow like an int.
    return static_cast<int>(1.0 * size.x * size.y * size.z / std::max(scarcity, 1) + random_.real());
  }
  void scatter(const Span& box, int scarcity, int count, int size) {
    // The chance of a single node, as a share of 2^32: a count of 4 in a cube of size 2 gives 4 /
    // 8, so 2147483648. A full chance is 2^32 itself, above every 32-bit number, and so always
    // hits.
    const auto chance =
        static_cast<std::uint64_t>(std::min(1.0, 1.0 * count / (1.0 * size * size * size)) * 4294967296.0);
    for (int left = clusters(box, scarcity); left > 0; --left) {
      const Pos from = corner(box, size);
      // The corner alone decides for the whole cluster, which may therefore reach into a
      // neighbouring biome.
      if (!biomes_(from.x, from.z)) continue;
      std::uint64_t bits = 0;
      int ready = 0;
      for (int z = 0; z < size; ++z)
        for (int y = 0; y < size; ++y)
          for (int x = 0; x < size; ++x) {
            // One draw of 64 bits serves two nodes, 32 bits each.
            if (!ready--) {
              bits = random_.bits();
              ready = 1;
            }
            if ((bits & 0xFFFFFFFF) < chance) put(from + Pos{x, y, z}, box);
            bits >>= 32;
          }
    }
  }

  // Round lumps of about twice the count, since the noise leaves out about half of them; rough at their surface.
  void blob(const Span& box, int scarcity, int count, int size, const Noise* noise, float threshold) {
    // The radius of a ball of volume V is the cube root of V * 3 / (4 * pi), and 3 / (4 * pi) is
    // about 0.239. A count of 8 gives the cube root of 3.82, about 1.56. The cap keeps lumps from
    // being cut into cubes by their box of size nodes; without a count they fill that box.
    const double reach = size / 2.0, wanted = count ? std::min(std::cbrt(2.0 * count * 0.239), reach * 1.15) : reach;
    for (int left = clusters(box, scarcity); left > 0; --left) {
      const Pos from = corner(box, size);
      if (!biomes_(from.x, from.z)) continue;
      // Moves the place where the noise is read by a random distance, so each cluster gets a
      // reading of its own.
      const double draw = random_.real() * 1e5;
      const double above = noise ? noise->at(from.x + draw, from.y, from.z - draw) - threshold : 0.5;
      if (above <= 0) continue;
      // The further the noise is above the threshold, the larger the lump, from 0.8 to 1.2 times
      // the wanted radius. Without noise, 0.5 gives exactly 1.
      const double radius = wanted * (0.8 + 0.4 * std::min(above, 1.0)), middle = (size - 1) / 2.0;
      for (int z = 0; z < size; ++z)
        for (int y = 0; y < size; ++y) {
          const std::uint64_t bits = random_.bits();
          for (int x = 0; x < size; ++x) {
            const double dx = x - middle, dy = y - middle, dz = z - middle;
            // Four bits for each node make a factor from 0.85 to 1.15 on the squared radius. A
            // draw lasts for 16 nodes; the mask with 60 starts again at the first bits beyond that
            // and keeps the shift below 64.
            const double rough = 0.85 + 0.3 / 15 * static_cast<double>(bits >> (x * 4 & 60) & 15);
            if (dx * dx + dy * dy + dz * dz <= radius * radius * rough) put(from + Pos{x, y, z}, box);
          }
        }
    }
  }

  // Fills the heights from low to high, both included, as far as the box goes. An empty range does
  // nothing. Chance is drawn only for nodes that can be replaced, and not at all when one_in is 1
  // or less.
  void column(int x, int z, int low, int high, const Span& box, int one_in) {
    low = std::max(low, box.low.y);
    high = std::min(high, box.high.y);
    if (low > high || !biomes_(x, z)) return;
    std::size_t at = to_.index(x, low, z);
    for (int y = low; y <= high; ++y, at += to_.y_step)
      if (in_[to_.ids[at]] && (one_in <= 1 || random_.next(1, one_in) == 1)) {
        to_.ids[at] = ore_;
        // Otherwise the ore would keep the parameter byte of the node it replaced.
        to_.bytes[at] = 0;
      }
  }

  Random& random() { return random_; }

 private:
  // Keeps a cluster inside the box where it fits. In a box that is too small it starts at the low
  // side, and put drops what sticks out.
  Pos corner(const Span& box, int size) {
    const auto along = [&](int low, int high) {
      return static_cast<int>(random_.next(low, std::max(low, high - size + 1)));
    };
    const int x = along(box.low.x, box.high.x), y = along(box.low.y, box.high.y);
    return {x, y, along(box.low.z, box.high.z)};
  }
  void put(Pos pos, const Span& box) {
    // The low sides need no test: corner never starts below them, and offsets are only added.
    if (pos.x > box.high.x || pos.y > box.high.y || pos.z > box.high.z) return;
    const std::size_t at = to_.index(pos);
    if (in_[to_.ids[at]]) {
      to_.ids[at] = ore_;
      to_.bytes[at] = 0;
    }
  }

  Buffer& to_;
  const Columns& columns_;
  const BiomeTest& biomes_;
  const IdSet& in_;
  std::uint16_t ore_;
  Random random_;
};

std::optional<Noise> noise_of(const Maybe<NoiseParams>& params) {
  // This constructor adds the seed of the world, so that has to be known when ores are planned.
  return params ? std::optional<Noise>(*params) : std::nullopt;
}

}  // namespace

void Generator::plan_ores() {
  std::uint32_t number = 0;
  int waiting = 0;
  for (const Ore& ore : registered_land().ores) {
    // Counted before anything is skipped: the number goes into the random seed, so an ore without
    // a node doesn't change the places of those after it.
    ++number;
    if (!find_item(ore.ore)) {
      ++waiting;
      continue;
    }
    const int size = ore.size > 0 ? ore.size : ore.kind == OreKind::scatter ? 1 : 5;
    // Without a maximum the size serves as one; it never falls below the minimum, so the range to
    // draw from isn't empty.
    const int min_height = ore.min_height.value_or(1), max_height = std::max(ore.max_height.value_or(size), min_height);
    ores_.push_back({ore.kind, id_of(ore.ore), &ids_of(ore.in), std::max(ore.scarcity, 1), ore.count, size,
        ore.min_y.value_or(-31000), ore.max_y.value_or(31000), biome_set(ore.biomes), noise_of(ore.noise),
        noise_of(ore.thickness_noise), static_cast<float>(ore.threshold), static_cast<float>(ore.thickness),
        static_cast<float>(ore.midpoint.value_or(0.5)), min_height, max_height, number});
  }
  if (waiting) log_info(waiting, " ores are left out: their nodes aren't registered");
}

void Generator::place_ores(Buffer& to, const Columns& columns, Pos low, Pos high) const {
  // Cuts the area to what the buffer holds, since the placer works on its arrays directly.
  low = high_corner(low, to.low());
  high = low_corner(high, to.high());
  if (low.x > high.x || low.y > high.y || low.z > high.z) return;
  // Taken from the chunk's own corner, not from the area asked for.
  const std::uint32_t seed = chunk_seed(seed_, columns.low);
  const PresentBiomes present(columns);
  std::vector<float> middle, thickness;
  for (const OrePlan& ore : ores_) {
    const Span box{{low.x, std::max(low.y, ore.min_y), low.z}, {high.x, std::min(high.y, ore.max_y), high.z}};
    if (box.low.y > box.high.y || !present.any_of(ore.biomes)) continue;
    const BiomeTest biomes(columns, ore.biomes);
    // The ore's number fills the upper 32 bits and the chunk's seed the lower ones. So each ore
    // has its own sequence, whatever the ores before it drew.
    Placer place(to, columns, biomes, *ore.in, ore.ore,
        Random(static_cast<std::int64_t>(seed) + (std::int64_t{ore.seed} << 32)));
    const int width = high.x - low.x + 1, depth = high.z - low.z + 1;
    switch (ore.kind) {
      case OreKind::scatter: place.scatter(box, ore.scarcity, std::max(ore.count, 1), ore.size); break;
      case OreKind::blob:
        place.blob(box, ore.scarcity, ore.count, ore.size, ore.noise ? &*ore.noise : nullptr, ore.threshold);
        break;
      case OreKind::sheet: {
        // At one height of the chunk; over the ground where the range of heights leaves that open.
        const bool everywhere = ore.min_y <= columns.low.y && ore.max_y >= columns.high.y;
        const int level = static_cast<int>(place.random().next(box.low.y, box.high.y));
        if (ore.noise) ore.noise->fill(middle, low.x, low.z, width, depth);
        for (int z = low.z, i = 0; z <= high.z; ++z)
          for (int x = low.x; x <= high.x; ++x, ++i) {
            if (ore.noise && middle[static_cast<std::size_t>(i)] <= ore.threshold) continue;
            const int height = static_cast<int>(place.random().next(ore.min_height, ore.max_height));
            // The area may reach past the chunk's columns, and only they have a height of the
            // ground.
            const bool inside = x >= columns.low.x && z >= columns.low.z && x <= columns.high.x && z <= columns.high.z;
            const int ground = everywhere && inside ? columns.heights[columns.at(x, z)] : 40000;
            // The 40000 from above is no real height and leads to the common level. With ground at
            // 10, a height of 5 and a midpoint of 0.5, the sheet starts at 10 - 2 = 8 and ends at
            // 12.
            const int from =
                (std::abs(ground) <= 31000 ? ground : level) -
                static_cast<int>(static_cast<float>(height) * ore.midpoint);
            place.column(x, z, from, from + height - 1, box, 1);
          }
        break;
      }
      case OreKind::stratum: {
        if (ore.noise) ore.noise->fill(middle, low.x, low.z, width, depth);
        if (ore.noise && ore.thickness_noise) ore.thickness_noise->fill(thickness, low.x, low.z, width, depth);
        for (int z = low.z, i = 0; z <= high.z; ++z)
          for (int x = low.x; x <= high.x; ++x, ++i) {
            // Without noise there is no layer to follow: the whole height of the box is open, one
            // node in scarcity.
            if (!ore.noise) {
              place.column(x, z, box.low.y, box.high.y, box, ore.scarcity);
              continue;
            }
            const float half = (ore.thickness_noise ? thickness[static_cast<std::size_t>(i)] : ore.thickness) / 2,
                        at = middle[static_cast<std::size_t>(i)];
            // Only whole heights within the layer count: a middle of 10.3 and a half of 1.5 give 9
            // to 11. A thin layer between two heights gives an empty range, which column ignores.
            if (half > 0)
              place.column(x, z, static_cast<int>(std::ceil(at - half)), static_cast<int>(std::floor(at + half)), box,
                  ore.scarcity);
          }
        break;
      }
    }
  }
}

}  // namespace engine
