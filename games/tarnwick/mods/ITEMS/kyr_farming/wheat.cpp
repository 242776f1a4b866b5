// wheat.cpp: wheat, bread, cookies and hay.
#include "kyr_farming/parts.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_farming {
namespace {

// Registers the wheat plant with its seeds, and what is made from the harvest: bread, cookies and
// hay bales. register_plant builds the stage names, the stage nodes, the full-grown node and the
// growth entry, in that order, because the later steps use the names. load_wheat calls it after
// the seeds, which refer to the first stage by name, and closes with the recipes.
constexpr Name wheat = "kyr_farming:wheat", item = "kyr_farming:wheat_item", seeds = "kyr_farming:wheat_seeds",
               hay = "kyr_farming:hay_block";

void register_plant() {
  // Doubles, so that dividing by 16 keeps the fraction: stage 1 ends at -0.3125 and stage 7 at
  // 0.4375. The length of this list also sets the number of stages.
  constexpr double tops[] = {-5, -2, 0, 3, 5, 6, 7};  // sixteenths
  std::vector<Name> stages;
  // Counts from 1, which gives wheat_1 to wheat_7. The seeds in load_wheat rely on wheat_1.
  for (std::size_t i = 1; i <= std::size(tops); ++i) stages.push_back(cat(wheat, "_", i));
  // The callback borrows tops, a local array, so it can't be called after register_plant returns.
  register_stages(stages, wheat, S("Premature Wheat Plant"),
      S("Premature wheat plants grow on farmland under sunlight in 8 stages.\nOn hydrated farmland, they grow faster. "
        "They can be harvested at any time but will only yield a profit when mature."),
      [&tops](int stage) {
        // Pictures count from 0 and stages from 1: stage 1 shows picture 0 and stage 7 picture 6,
        // which leaves picture 7 for the full-grown plant.
        ItemDef def = crop_def(S("Premature Wheat Plant (Stage @1)", stage),
            cat("kyr_farming_wheat_stage_", stage - 1, ".png"), tops[stage - 1] / 16);
        def.drop = seeds;
        // The name must be the one add_plant gets below.
        def.fields.add(_on_bone_meal(feeds("plant_wheat", 2, 5)));
        return def;
      });
  ItemDef mature = crop_def(S("Mature Wheat Plant"), "kyr_farming_wheat_stage_7.png", 0.5);
  mature.drop = Drop(4, {{{seeds}}, {{seeds}, 2}, {{seeds}, 5}, {{item}}});
  // The extra drops are seeds only; wheat is named apart, under drop_without_fortune.
  mature.fields.add(_kyr_fortune_drop(FortuneDrop{
      .discrete_uniform_distribution = true,
      .items = {seeds},
      .min_count = 1,
      .max_count = 6,
      .cap = 7,
      .drop_without_fortune = {item},
  }));
  mature.fields.add(_doc_items_longdesc(
      S("Mature wheat plants are ready to be harvested for wheat and wheat seeds.\nThey won't grow any further.")));
  register_node(wheat, mature);
  add_plant({"plant_wheat", wheat, stages, 5.8020, 35});
}

}  // namespace

void load_wheat() {
  register_seeds({seeds, S("Wheat Seeds"), "kyr_farming_wheat_seeds.png",
      S("Grows into a wheat plant. Chickens like wheat seeds."),
      S("Place the wheat seeds on farmland (which can be created with a hoe) to plant a wheat plant.\nThey grow in "
        "sunlight and grow faster on hydrated farmland. Rightclick an animal to feed it wheat seeds."),
      "kyr_farming:wheat_1"});
  register_plant();
  // A plain craft item, without food values or a plant, since wheat goes into recipes and the
  // seeds do the planting.
  register_craftitem(item,
      ItemDef{
          .description = S("Wheat"),
          .groups = {{"craftitem", 1}, {"compostability", 65}},
          .inventory_image = "farming_wheat_harvested.png",
          .fields = {_doc_items_longdesc(S("Wheat is used in crafting. Some animals like wheat.")),
              _doc_items_usagehelp(S("Use the “Place” key on an animal to try to feed it wheat."))},
      });
  register_food({
      .name = "kyr_farming:bread",
      .description = S("Bread"),
      .image = "farming_bread.png",
      .groups = {{"food", 2}, {"eatable", 5}, {"compostability", 85}},
      .points = 5,
      .saturation = 6.0,
  });
  register_food({
      .name = "kyr_farming:cookie",
      .description = S("Cookie"),
      .image = "farming_cookie.png",
      .groups = {{"food", 2}, {"eatable", 2}, {"compostability", 85}},
      .points = 2,
      .saturation = 0.4,
  });
  // on_place, the facing byte and rotate_3way belong together: the way a bale lies is kept in its
  // byte.
  ItemDef bale{
      .description = S("Hay Bale"),
      .groups = {{"handy", 1}, {"hoey", 1}, {"building_block", 1}, {"fall_damage_add_percent", -80}, {"flammable", 2},
          {"fire_encouragement", 60}, {"fire_flammability", 20}, {"compostability", 85}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .on_place = kyr_util::rotate_axis,
      .tiles = {"kyr_farming_hayblock_top.png", "kyr_farming_hayblock_top.png", "kyr_farming_hayblock_side.png"},
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), on_rotate(screwdriver::rotate_3way),
          _doc_items_longdesc(S("Hay bales are decorative blocks made from wheat."))},
  };
  register_node(hay, bale);
  constexpr Name w = item;
  register_shaped("kyr_farming:bread", {{w, w, w}});
  // Two wheat and one portion of cocoa beans make eight cookies.
  register_shaped("kyr_farming:cookie 8", {{w, "kyr_cocoas:cocoa_beans", w}});
  // Nine wheat make one bale and the next recipe gives nine back, so storing wheat as hay loses
  // nothing.
  register_shaped(hay, {{w, w, w}, {w, w, w}, {w, w, w}});
  register_shaped("kyr_farming:wheat_item 9", {{hay}});
}

}  // namespace tarnwick::kyr_farming
