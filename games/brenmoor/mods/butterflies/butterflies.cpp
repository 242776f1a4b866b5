// Butterflies flutter over flowers by day. In the dark they are hidden nodes.
#include "default/insects.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::butterflies {
namespace {

constexpr int height = 3;  // above the ground

struct Butterfly {
  Name color;
  const char* description;
};
// The decoration in load lists the visible nodes by their full names, so a new kind here needs its
// name there too, or none of it comes with the terrain.
constexpr Butterfly kinds[] = {{"white", "White Butterfly"}, {"red", "Red Butterfly"}, {"violet", "Violet Butterfly"}};

void register_butterfly(const Butterfly& kind) {
  register_insect({
      .visible = cat("butterflies:butterfly_", kind.color),
      .hidden = cat("butterflies:hidden_butterfly_", kind.color),
      .description = kind.description,
      .image = cat("butterflies_butterfly_", kind.color),
      .seconds_of_flutter = 3,
      .comes_by_day = true,
  });
}

void load() {
  for (const Butterfly& kind : kinds) register_butterfly(kind);
  // The offset counts from the node on top of the ground: 3 - 1 = 2 nodes higher is 3 above the
  // ground, the place where wake_insect looks below. Both come from height and must stay in step.
  const int decoration = register_decoration({
      .name = "butterflies:butterfly",
      .on = {"default:dirt_with_grass"},
      .square = 80,
      .fill = 0.005,
      .biomes = {"grassland", "deciduous_forest"},
      .min_y = 1,
      .max_y = 31000,
      .nodes = {"butterflies:butterfly_white", "butterflies:butterfly_red", "butterflies:butterfly_violet"},
      .offset = height - 1,
      .next_to = {"group:flower"},
      .next_to_count = 1,
  });
  report_decoration(decoration);
  // The id is captured by value, as load has returned when terrain is generated.
  register_on_generated([decoration] {
    for (const Pos ground : placed_decorations(decoration)) wake_insect(ground.above(height));
  });
}

const Module module{"butterflies", {.needs = {"default", "flowers"}}, load};

}  // namespace
}  // namespace brenmoor::butterflies
