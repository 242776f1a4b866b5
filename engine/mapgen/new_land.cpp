/*
 * Rewrites the parameter bytes of registered nodes in new land by the biome of their column.
 * plan_biome_bytes has to run first: it gives each registration a bit and marks every node id with
 * the bits that concern it. byte_plans finds the bits whose heights a chunk touches, and only
 * plans set in both masks change a byte.
 */
#include "engine/mapgen/new_land.h"
#include <stdexcept>
#include "engine/mapgen/generator_parts.h"

namespace engine {

void Generator::plan_biome_bytes() {
  const Registered& land = registered_land();
  // Each registration takes one bit of a std::uint8_t in colored_, so a ninth would have no place.
  if (land.biome_bytes.size() > 8) throw std::logic_error("bytes of biomes are registered for too many kinds of nodes");
  colored_.resize(65536);
  for (const BiomeBytes& b : land.biome_bytes) {
    BytePlan plan{b.min_y.value_or(-31000), b.max_y.value_or(31000), b.shapes, {b.color(nullptr)}};
    for (const auto& [biome, id] : land.biomes) {
      // A color stands at its biome's id; index 0 starts with the answer for no biome. Shrinking
      // would cut off colors already stored, so this relies on ids that come in rising order.
      plan.colors.resize(static_cast<std::size_t>(id) + 1);
      plan.colors.back() = b.color(&biome);
    }
    const IdSet& nodes = ids_of(b.nodes);
    for (std::size_t id = 0; id < colored_.size(); ++id)
      if (nodes[static_cast<std::uint16_t>(id)]) colored_[id] |= static_cast<std::uint8_t>(1 << byte_plans_.size());
    byte_plans_.push_back(std::move(plan));
  }
}

// Those plans that count for a chunk, a bit each.
std::uint8_t Generator::byte_plans(const Columns& columns) const {
  int plans = 0;
  for (std::size_t i = 0; i < byte_plans_.size(); ++i)
    plans |= (columns.low.y <= byte_plans_[i].max_y && columns.high.y >= byte_plans_[i].min_y) << i;
  return static_cast<std::uint8_t>(plans);
}

std::uint8_t Generator::byte_by_biome(int plans, int biome, std::uint8_t byte) const {
  for (std::size_t i = 0; plans; ++i, plans >>= 1) {
    if (!(plans & 1)) continue;
    const BytePlan& plan = byte_plans_[i];
    // With 4 shapes, color 3 turns byte 6 into 3 * 4 + 6 % 4 = 14. A later plan for the same node
    // starts from that result.
    if (const std::optional<int> color = plan.colors[static_cast<std::size_t>(biome)])
      byte = static_cast<std::uint8_t>(*color * plan.shapes + byte % plan.shapes);
  }
  return byte;
}

std::uint8_t Generator::byte_by_biome(const Columns& columns, Pos pos, std::uint16_t id, std::uint8_t byte) const {
  return byte_by_biome(colored_[id] & byte_plans(columns), columns.biome(columns.at(pos.x, pos.z)), byte);
}

void Generator::color(Land& land) const {
  const Columns& columns = land.columns;
  const int here = byte_plans(columns);
  if (!here) return;
  for (int z = columns.low.z; z <= columns.high.z; ++z)
    for (int y = columns.low.y; y <= columns.high.y; ++y) {
      std::size_t at = land.index(columns.low.x, y, z);
      for (int x = columns.low.x; x <= columns.high.x; ++x, ++at)
        if (const int plans = colored_[land.ids[at]] & here)
          land.bytes[at] = byte_by_biome(plans, columns.biome(columns.at(x, z)), land.bytes[at]);
    }
}

}  // namespace engine
