// mapping.cpp: eight nodes of the overworld are one of the underworld. Heights lie between lava and bedrock in both.
#include "kyr_portals/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

// Turns a position in one dimension into its counterpart in the other and gives the bounds within
// which portals are built; both rest on the same two ranges of height, worked out from vars() at
// each call.
constexpr int NETHER_COMPRESSION = 8;
struct Heights {
  int low, high;
};
Heights nether_heights() { return {vars().mg_lava_nether_max + 1, vars().mg_bedrock_nether_top_min}; }
Heights overworld_heights() {
  const Heights below = nether_heights();
  const int low = std::max(vars().mg_lava_overworld_max + 1, vars().central_chunk_offset_in_nodes);
  // At least two chunks high with both ends counted, hence the - 1, unless the official maximum
  // cuts it short.
  return {low, std::min(vars().mg_overworld_max_official,
                   low + std::max(below.high - below.low, 2 * vars().chunk_size_in_nodes - 1))};
}

}  // namespace

void load_mapping() {
  const Heights nether = nether_heights(), overworld = overworld_heights();
  say(cat("N_Y_MIN=", nether.low, ".0, N_Y_MAX=", nether.high, ".0, O_Y_MIN=", overworld.low,
      ".0, O_Y_MAX=", overworld.high, ".0"));
  say(cat("Nether span is ", nether.high - nether.low + 1, ".0, overworld span is ", overworld.high - overworld.low + 1,
      ".0"));
}

std::optional<Vec> get_target(Vec pos) {
  const bool up = kyr_worlds::y_to_layer(pos.y).dimension == "nether";
  // Rounded down on both sides of zero: x = -5 in the overworld gives -0.625 and so -1; x = 100
  // gives 12, which leads back to 96.
  const double factor = up ? NETHER_COMPRESSION : 1.0 / NETHER_COMPRESSION, x = std::floor(pos.x * factor),
               z = std::floor(pos.z * factor);
  for (const double n : {x, z})
    if (n >= vars().mapgen_edge_max || n <= vars().mapgen_edge_min) return {};
  const Heights from = up ? nether_heights() : overworld_heights(), to = up ? overworld_heights() : nether_heights();
  // Height is shifted, not scaled: the distance from the lower bound is kept, and what exceeds the
  // other range ends at its top.
  const double y = std::clamp<double>(pos.y, from.low, from.high) - from.low + to.low;
  return Vec{x, std::clamp<double>(y, to.low, to.high), z};
}

Limits build_limits(Name dimension) {
  const Heights heights = dimension == "nether" ? nether_heights() : overworld_heights();
  return {{vars().mapgen_edge_min, heights.low, vars().mapgen_edge_min},
      {vars().mapgen_edge_max, heights.high, vars().mapgen_edge_max}};
}

}  // namespace tarnwick::kyr_portals
