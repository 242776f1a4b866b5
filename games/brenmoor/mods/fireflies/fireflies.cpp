// Fireflies glow in forests and swamps by night. They are caught with a net and kept in bottles.
#include "default/default.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::fireflies {
namespace {

constexpr int brightest_night = 11;
constexpr double first_look = 1, next_look = 30;

void look_around(Pos pos) { start_timer(pos, first_look); }

void load_fireflies() {
  const Text image = "fireflies_firefly.png", hidden_image = "fireflies_firefly.png^default_invisible_node_overlay.png";
  register_node("fireflies:firefly",
      ItemDef{
          .description = S("Firefly"),
          .groups = {{"catchable", 1}},
          .inventory_image = image,
          .wield_image = image,
          .draw = Draw::plant,
          .tiles = {Tile("fireflies_firefly_animated.png", 16, 16, 1.5)},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = 6,
          .walkable = false,
          .pointable = false,
          .buildable_to = true,
          .floodable = true,
          .selection_box = {{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1}},
          .on_construct = look_around,
          .on_timer =
              [](Pos pos) {
                if (light_at(pos).value_or(0) > brightest_night) set_node(pos, {"fireflies:hidden_firefly"});
                start_timer(pos, next_look);
              },
      });
  register_node("fireflies:hidden_firefly",
      ItemDef{
          .description = S("Hidden Firefly"),
          .groups = {{"not_in_creative_inventory", 1}},
          .inventory_image = hidden_image,
          .wield_image = hidden_image,
          .draw = Draw::airlike,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .buildable_to = true,
          .floodable = true,
          .drop = nothing,
          .on_construct = look_around,
          .on_timer =
              [](Pos pos) {
                if (light_at(pos).value_or(0) <= brightest_night) set_node(pos, {"fireflies:firefly"});
                start_timer(pos, next_look);
              },
      });
}

void load_net() {
  register_tool("fireflies:bug_net",
      ItemDef{
          .description = S("Bug Net"),
          .inventory_image = "fireflies_bugnet.png",
          .makes_pointable = {"group:catchable"},
          .tool = keep(ToolCaps{.groups = {{.group = "catchable", .times = {0, 0, 0}, .uses = 256, .max_level = 1}}}),
      });
  const Name string = "farming:string";
  register_shaped("fireflies:bug_net", {{string, string}, {string, string}, {"group:stick", ""}});
}

// It flies up if there is room.
void release(Pos bottle, const Node&, Object player) {
  const Pos low = bottle.above(1), high = bottle.above(2);
  const auto is_open = [&](Pos pos) { return !is_protected(pos, player.name()); };
  if (!is_open(bottle) || node_name(low) != "air") return;
  const Pos to = is_open(high) && node_name(high) == "air" ? high : low;
  if (!is_open(to)) return;
  set_node(bottle, {"vessels:glass_bottle"});
  set_node(to, {"fireflies:firefly"});
  look_around(to);
}

void load_bottle() {
  register_node("fireflies:firefly_bottle",
      ItemDef{
          .description = S("Firefly in a Bottle"),
          .groups = {{"vessel", 1}, {"dig_immediate", 3}, {"attached_node", 1}},
          .inventory_image = "fireflies_bottle.png",
          .wield_image = "fireflies_bottle.png",
          .sounds = default_::node_sound_glass_defaults(),
          .draw = Draw::plant,
          .tiles = {Tile("fireflies_bottle_animated.png", 16, 16, 1.5)},
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = 9,
          .walkable = false,
          .selection_box = {{-0.25, -0.5, -0.25, 0.25, 0.3, 0.25}},
          .on_rightclick = release,
      });
  register_shaped("fireflies:firefly_bottle", {{"fireflies:firefly"}, {"vessels:glass_bottle"}});
}

// Those that come with the land haven't been told to look around.
void add_to_land(Name name, int height) {
  Decoration fireflies{
      .name = name,
      .on = {"default:dirt_with_grass"},
      .square = 80,
      .fill = 0.0002,
      .min_y = 1,
      .max_y = 31000,
      .nodes = {"fireflies:hidden_firefly"},
      .offset = height - 1,
  };
  if (map_setting("mg_name") != "v6") {
    fireflies.on = {"default:dirt_with_grass", "default:dirt_with_coniferous_litter",
        "default:dirt_with_rainforest_litter", "default:dirt"};
    fireflies.fill = 0.0005;
    fireflies.biomes = {"deciduous_forest", "coniferous_forest", "rainforest", "rainforest_swamp"};
    fireflies.min_y = -1;
  }
  const int id = register_decoration(fireflies);
  report_decoration(id);
  register_on_generated([id, height] {
    for (const Pos ground : placed_decorations(id)) look_around(ground.above(height));
  });
}

void load() {
  load_fireflies();
  load_net();
  load_bottle();
  add_to_land("fireflies:firefly_low", 3);
  add_to_land("fireflies:firefly_high", 4);
}

const Module module{"fireflies", {.needs = {"default", "vessels"}}, load};

}  // namespace
}  // namespace brenmoor::fireflies
