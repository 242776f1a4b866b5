#include "kyr_villages/kyr_villages.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"
#include "kyr_villages/parts.h"

namespace tarnwick::kyr_villages {
namespace {

constexpr Name marker = "kyr_villages:structblock";
constexpr int max_height_difference = 56, unfit = max_height_difference + 1, farthest = 31000;
constexpr int rows_from = 20, rows_to = 59, columns_to = 60;

struct Waiting { Pos low, high; std::uint32_t seed; };
struct State { std::map<Pos, Waiting> villagegen{}; };
PerGame<State> state;

int evaluate_heightmap(int side) {
  const std::vector<int>& heights = chunk_buffer().heights();
  if (heights.empty()) {
    log_action("No heightmap. That should not happen");
    return unfit;
  }
  int lowest = farthest, highest = -farthest;
  for (int z = rows_from; z <= rows_to; ++z)
    for (int x = rows_from; x <= columns_to; ++x) {
      if (z >= side || x >= side) continue;
      const int height = heights[static_cast<std::size_t>(z * side + x)];
      if (std::abs(height) >= farthest) return unfit;
      lowest = std::min(lowest, height), highest = std::max(highest, height);
    }
  const int difference = highest - lowest;
  if (difference <= 1) return unfit;
  debug(cat("heightdiff ", difference));
  return difference;
}

void look_for_place(Pos low, Pos high, std::uint32_t seed) {
  if (high.y < 0 || seed % 77 != 17 || node_name(low) == marker || state->villagegen.contains(low)) return;
  set_node(low, {marker});
  if (evaluate_heightmap(high.x - low.x + 1) > max_height_difference) return log_action("Do not spawn village here as heightmap not good");
  state->villagegen[low] = {low, high, seed};
}

// The marked corner has been loaded: then the land around is there, too.
void begin(Pos pos) {
  swap_node(pos, {"air"});
  const auto found = state->villagegen.find(pos);
  if (found == state->villagegen.end()) return;
  const Waiting waiting = found->second;
  state->villagegen.erase(found);
  emerge(waiting.low, waiting.high, [waiting](Pos, Emerged, int remaining) {
    if (!remaining) build_a_settlement(waiting.low, waiting.high, waiting.seed);
  });
}

const Module module{"kyr_villages", {.needs = {"doc", "kyr_loot", "kyr_mapgen_core", "kyr_sounds", "kyr_structures", "kyr_util", "kyr_wip"}}, [] {
  register_node(marker, {.groups = {{"not_in_creative_inventory", 1}}, .draw = Draw::airlike});
  register_items();
  if (map_setting("mg_name") != "singlenode") kyr_mapgen_core::register_generator("villages", {}, look_for_place);
  register_load_action({.name = marker, .label = "Begin villages", .nodes = {marker}, .every_time = true, .action = [](Pos pos) { begin(pos); }});
}};

}  // namespace

void build_a_settlement(Pos low, Pos high, std::int64_t seed) {
  Random random(seed);
  const Plan plan = create_site_plan(low, high, random);
  if (plan.empty()) return;
  terraform(plan, random);
  lay_paths(plan);
  place_schematics(plan, random);
}

}  // namespace tarnwick::kyr_villages
