// meadow.cpp: three biomes with their ores, trees and flowers, for worlds that aren't flat.
#include "meadow/meadow.h"
#include "engine/mapgen/biomes.h"

namespace proving::meadow {
namespace {

void register_nodes() {
  register_node("meadow:flower",
      ItemDef{
          .description = S("Flower"),
          .groups = {{"snappy", 3}, {"attached_node", 1}},
          .draw = Draw::plant,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .buildable_to = true,
          .floodable = true,
      });
  // Without ground_content, caves cut later by the generator leave the trunk whole; the leaves
  // have the same setting.
  register_node("meadow:tree", ItemDef{.description = S("Tree"), .groups = {{"choppy", 2}}, .ground_content = false});
  register_node("meadow:leaves",
      ItemDef{
          .description = S("Leaves"),
          .groups = {{"snappy", 3}},
          .draw = Draw::allfaces,
          .light_passes = true,
          .ground_content = false,
      });
  // The box runs from -0.5 to -0.375, so the snow lies an eighth of a node high. Being
  // buildable_to, it gives way to a node placed there.
  register_node("meadow:snow",
      ItemDef{
          .description = S("Snow"),
          .groups = {{"crumbly", 3}},
          .draw = Draw::boxes,
          .light_passes = true,
          .sunlight_passes = true,
          .buildable_to = true,
          .floodable = true,
          .node_box = {{-0.5, -0.5, -0.5, 0.5, -0.375, 0.5}},
      });
  register_node("meadow:gem", ItemDef{.description = S("Gem"), .groups = {{"cracky", 1}}});
}

void load() {
  // Comes before the test for a flat world, so the node names exist in every world and only the
  // generation differs.
  register_nodes();
  if (map_setting("mg_name") == "flat") return;  // there tests want bare ground
  // The three land biomes share humidity 50 and differ in heat, 10, 50 and 90, so heat alone
  // decides between them. They start at y 2, right above the sea biome, which ends at y 1; move
  // one limit and the other has to follow.
  register_biome(Biome{
      .name = "meadow",
      .heat = 50,
      .humidity = 50,
      .min_y = 2,
      .top = "ground:grass",
      .filler = "ground:dirt",
      .top_depth = 1,
      .filler_depth = 3,
  });
  register_biome(Biome{
      .name = "tundra",
      .heat = 10,
      .humidity = 50,
      .min_y = 2,
      .top = "ground:dirt",
      .filler = "ground:dirt",
      .dust = "meadow:snow",
      .top_depth = 1,
      .filler_depth = 2,
  });
  register_biome(Biome{
      .name = "desert",
      .heat = 90,
      .humidity = 50,
      .min_y = 2,
      .top = "ground:sand",
      .filler = "ground:sand",
      .top_depth = 1,
      .filler_depth = 4,
  });
  register_biome(Biome{
      .name = "sea",
      .heat = 50,
      .humidity = 50,
      .max_y = 1,
      .blend = 1,
      .top = "ground:sand",
      .filler = "ground:sand",
      .top_depth = 1,
      .filler_depth = 2,
  });
  // About one cluster for every 1000 nodes, each with up to 6 gems in a cube of 3 nodes a side,
  // and none above y 0.
  register_ore(Ore{
      .kind = OreKind::scatter,
      .ore = "meadow:gem",
      .in = {"ground:stone"},
      .scarcity = 1000,
      .count = 6,
      .size = 3,
      .max_y = 0,
  });
  // Pockets of dirt in the stone, about one for every 4096 nodes, which is a cube of 16 a side.
  // The noise shapes each pocket.
  register_ore(Ore{
      .kind = OreKind::blob,
      .ore = "ground:dirt",
      .in = {"ground:stone"},
      .scarcity = 4096,
      .count = 33,
      .size = 5,
      .noise = NoiseParams{},
  });
  // The fill is a share of the ground: 0.01 of a square of 16 by 16 is about 2.5 trees. Centring
  // on x and z puts the middle of the schematic, not its corner, over the chosen spot.
  register_decoration(Decoration{
      .name = "meadow:tree",
      .on = {"ground:grass"},
      .square = 16,
      .fill = 0.01,
      .biomes = {"meadow"},
      .file = module_folder("meadow") + "/schematics/tree.mts",
      .turn = Turn::random,
      .centre_x = true,
      .centre_z = true,
  });
  // No biome is named, but only the meadow has grass on top, so flowers stay there. With offset 0
  // the noise falls below zero in places, and those stay bare; elsewhere flowers gather in
  // patches.
  register_decoration(Decoration{
      .on = {"ground:grass"},
      .square = 16,
      .noise = NoiseParams{.offset = 0, .scale = 0.2, .spread = {50, 50, 50}},
      .nodes = {"meadow:flower"},
  });
}

const Module module{"meadow", {.needs = {"ground"}}, load};

}  // namespace
}  // namespace proving::meadow
