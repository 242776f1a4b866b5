// Fireflies glow in forests and swamps by night. They are caught with a net and kept in bottles.
#include "default/insects.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::fireflies {
namespace {

void load_fireflies() {
  register_insect({
      .visible = "fireflies:firefly",
      .hidden = "fireflies:hidden_firefly",
      .description = "Firefly",
      .hidden_description = "Hidden Firefly",
      .image = "fireflies_firefly",
      .seconds_of_flutter = 1.5,
      .glow = 6,
      .comes_by_day = false,
      .gives_way_when_hidden = true,
  });
}

void load_net() {
  // The firefly can be aimed at only with something that makes its group pointable, as the net
  // does for "catchable".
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
  // The insect goes two nodes up if it can, or else one. The lower place must be air in both
  // cases, since it lies on the way.
  const Pos low = bottle.above(1), high = bottle.above(2);
  const auto is_open = [&](Pos pos) { return !is_protected(pos, player.name()); };
  // Nothing has changed yet at this point, so a blocked or protected bottle keeps its firefly.
  if (!is_open(bottle) || node_name(low) != "air") return;
  // A protected upper place isn't a refusal; the firefly just stays lower. The lower place is
  // tested for protection only if it is the one chosen.
  const Pos to = is_open(high) && node_name(high) == "air" ? high : low;
  if (!is_open(to)) return;
  // The bottle stays where it stands, now empty, so the firefly is neither doubled nor lost.
  set_node(bottle, {"vessels:glass_bottle"});
  set_node(to, {"fireflies:firefly"});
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
  // The firefly goes above the bottle in the grid.
  register_shaped("fireflies:firefly_bottle", {{"fireflies:firefly"}, {"vessels:glass_bottle"}});
}

// Those that come with the land haven't been told to look around.
void add_to_land(Name name, int height) {
  // The offset counts from the node on top of the ground, hence the 1 less: height 3 gives offset
  // 2, the third node above the ground. These values suit the map generator "v6", for which no
  // biomes are named.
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
    // On a square of 80 * 80 = 6400 columns this means about 3.2 fireflies, against 1.28 with the
    // thinner fill above.
    fireflies.fill = 0.0005;
    fireflies.biomes = {"deciduous_forest", "coniferous_forest", "rainforest", "rainforest_swamp"};
    fireflies.min_y = -1;
  }
  const int id = register_decoration(fireflies);
  report_decoration(id);
  // Goes through the places where this decoration was just put and wakes the insect there. The
  // height is counted from the ground itself, so it has to match the offset above. Both values are
  // captured by copy, as the handler outlives this call.
  register_on_generated([id, height] {
    for (const Pos ground : placed_decorations(id)) wake_insect(ground.above(height));
  });
}

void load() {
  load_fireflies();
  load_net();
  load_bottle();
  // Two decorations with their own ids, so that each handler knows the height of its insects.
  add_to_land("fireflies:firefly_low", 3);
  add_to_land("fireflies:firefly_high", 4);
}

const Module module{"fireflies", {.needs = {"default", "vessels"}}, load};

}  // namespace
}  // namespace brenmoor::fireflies
