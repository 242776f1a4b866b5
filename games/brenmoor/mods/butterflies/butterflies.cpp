// Butterflies flutter over flowers by day. In the dark they are hidden nodes.
#include "default/default.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::butterflies {
namespace {

constexpr int day_light = 11, height = 3;  // above the ground
constexpr double first_look = 1, next_look = 30;

struct Butterfly {
  Name color;
  const char* description;
};
constexpr Butterfly kinds[] = {{"white", "White Butterfly"}, {"red", "Red Butterfly"}, {"violet", "Violet Butterfly"}};

void register_butterfly(const Butterfly& kind) {
  const Name visible = cat("butterflies:butterfly_", kind.color),
             hidden = cat("butterflies:hidden_butterfly_", kind.color);
  const std::string image = cat("butterflies_butterfly_", kind.color),
                    hidden_image = image + ".png^default_invisible_node_overlay.png";
  const auto look_around = [](Pos pos) { start_timer(pos, first_look); };
  register_node(visible,
      ItemDef{
          .description = S(kind.description),
          .groups = {{"catchable", 1}},
          .inventory_image = image + ".png",
          .wield_image = image + ".png",
          .draw = Draw::plant,
          .tiles = {Tile(image + "_animated.png", 16, 16, 3.0)},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .pointable = false,
          .buildable_to = true,
          .floodable = true,
          .selection_box = {{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1}},
          .on_construct = look_around,
          .on_timer =
              [hidden](Pos pos) {
                if (light_at(pos).value_or(0) < day_light) set_node(pos, {hidden});
                start_timer(pos, next_look);
              },
      });
  register_node(hidden,
      ItemDef{
          .groups = {{"not_in_creative_inventory", 1}},
          .inventory_image = hidden_image,
          .wield_image = hidden_image,
          .draw = Draw::airlike,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .floodable = true,
          .drop = nothing,
          .on_construct = look_around,
          .on_timer =
              [visible](Pos pos) {
                if (light_at(pos).value_or(0) >= day_light) set_node(pos, {visible});
                start_timer(pos, next_look);
              },
      });
}

void load() {
  for (const Butterfly& kind : kinds) register_butterfly(kind);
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
  // Those that come with the land haven't been told to look around.
  register_on_generated([decoration] {
    for (const Pos ground : placed_decorations(decoration)) start_timer(ground.above(height), first_look);
  });
}

const Module module{"butterflies", {.needs = {"default", "flowers"}}, load};

}  // namespace
}  // namespace brenmoor::butterflies
