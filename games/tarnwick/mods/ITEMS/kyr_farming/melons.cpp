// melons.cpp: melons are dug for slices.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {

// Registers the whole way from seed to slice and back. The names tie the parts together: seeds
// plant the first stage, the stages ripen into the stem, and the stem grows the melon.
void load_melons() {
  constexpr Name seeds = "kyr_farming:melon_seeds", stem = "kyr_farming:melontige_unconnect",
                 melon = "kyr_farming:melon", slice = "kyr_farming:melon_item";
  // The last value is the node that place_seed sets. It must be a stage that register_stem makes
  // below, from its prefix "kyr_farming:melontige_" and the number 1.
  register_seeds({seeds, S("Melon Seeds"), "kyr_farming_melon_seeds.png",
      S("Grows into a melon stem which in turn grows melons. Chickens like melon seeds."),
      S("Place the melon seeds on farmland (which can be created with a hoe) to plant a melon stem. Melon stems grow "
        "in sunlight and grow faster on hydrated farmland. When mature, the stem will attempt to grow a melon at the "
        "side. Rightclick an animal to feed it melon seeds."),
      "kyr_farming:melontige_1"});
  // Young and mature stems share this drop, so a change here reaches both.
  const Drop stem_drop = seeds_of_stem(seeds);
  const Text image = "kyr_farming_melon_stem_disconnected.png";
  // Seven stages and the mature stem make up the 8 that the text speaks of.
  register_stem({"kyr_farming:melontige_", S("Premature Melon Stem"),
      S("Melon stems grow on farmland in 8 stages. On hydrated farmland, the growth is a bit quicker. Mature melon "
        "stems are able to grow melons."),
      image, "plant_melon_stem", stem, stem_drop, 5.8014});
  // The stem must be the full_grown of register_stem above, or no crop would ever ripen into one
  // that bears melons. The drop goes from 7 slices, the rarest, down to 3, which has no rarity.
  // Fortune draws evenly from 3 to 7 slices instead, with 9 as the cap.
  add_gourd({
      .stem = stem,
      .connected_stem = "kyr_farming:melontige_linked",
      .stem_def = mature_stem_def(S("Mature Melon Stem"), "melon", image),
      .stem_drop = stem_drop,
      .gourd = melon,
      .gourd_def =
          {
              .description = S("Melon"),
              .groups = {{"handy", 1}, {"axey", 1}, {"plant", 1}, {"building_block", 1}, {"dig_by_piston", 1},
                  {"dig_immediate_piston", 1}, {"rover_takable", 1}, {"compostability", 65}},
              .sounds = kyr_sounds::node_sound_wood_defaults(),
              .tiles = {"farming_melon_top.png", "farming_melon_top.png", "farming_melon_side.png"},
              .drop = Drop(1, {{{"kyr_farming:melon_item 7"}, 14}, {{"kyr_farming:melon_item 6"}, 10},
                                  {{"kyr_farming:melon_item 5"}, 5}, {{"kyr_farming:melon_item 4"}, 2},
                                  {{"kyr_farming:melon_item 3"}}}),
              .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), _kyr_silk_touch_drop(true),
                  _kyr_fortune_drop(FortuneDrop{.discrete_uniform_distribution = true,
                      .items = {slice},
                      .min_count = 3,
                      .max_count = 7,
                      .cap = 9}),
                  _doc_items_longdesc(S("A melon is a block which can be grown from melon stems, which in turn are "
                                        "grown from melon seeds. It can be harvested for melon slices."))},
          },
      .interval = 5.8015,
      .chance = 35,
      .connected_texture = "kyr_farming_melon_stem_connected.png^[colorize:#FFA800:127",
  });
  // No plant is given, so slices are only eaten; the seeds have to be crafted from them.
  register_food({
      .name = slice,
      .description = S("Melon Slice"),
      .image = "farming_melon.png",
      .groups = {{"food", 2}, {"eatable", 2}, {"compostability", 50}},
      .points = 2,
      .saturation = 1.2,
  });
  // A short name, so that the recipes below look like the grid.
  constexpr Name s = slice;
  register_shaped(seeds, {{s}});
  // Nine slices make a melon, while one dug without fortune gives 7 at most, so going round in
  // circles brings no gain.
  register_shaped(melon, {{s, s, s}, {s, s, s}, {s, s, s}});
}

}  // namespace tarnwick::kyr_farming
