// root_crops.cpp: carrots, potatoes and beetroot.
#include "kyr_colors/kyr_colors.h"
#include "kyr_farming/parts.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_farming {
namespace {

// Describes three crops as plain values and turns each into nodes: one per unripe stage and one
// full-grown, plus an entry for growth. The functions carrots, potatoes and beetroots build the
// values, and register_crop reads them, so a new crop needs a new value and no new registration
// code. load_root_crops drives it all: seeds, then crops, then foods, then recipes and aliases.
// The parts meet through names, so the stage names built in register_crop must agree with those
// written out for the seeds and foods.
constexpr Name carrot = "kyr_farming:carrot_item", potato = "kyr_farming:potato_item",
               poisonous = "kyr_farming:potato_item_poison", beetroot = "kyr_farming:beetroot_item",
               beetroot_seeds = "kyr_farming:beetroot_seeds";

// Several stages look alike.
struct Look {
  const char* texture;
  // In sixteenths of a node, measured from its middle. register_crop divides by 16.0, so -5
  // becomes -0.3125.
  int top;
};
// The char pointers own nothing, so they must point at literals or other text that outlives the
// registration. S() is applied to them in register_crop.
struct Crop {
  // identifier is the name add_plant receives, and feed must be built with the same one. mature is
  // a node name and also the stem of the stage names.
  Name identifier, mature;
  const char *description, *mature_description, *longdesc, *mature_longdesc;
  int first;                // number in the name of its first stage
  // One entry per unripe stage, in order of growth. Its length decides how many stage nodes there
  // are.
  std::vector<Look> looks;  // of the stages
  Look mature_look;
  Name drop;  // before the harvest
  Drop harvest;
  FortuneDrop fortune;
  Groups groups;  // of the full-grown plant, besides those of all crops
  // Goes to the unripe stages. The full-grown plant doesn't get it.
  Feed feed;
  double interval;
};

// Seven entries share three pictures and the full-grown look adds a fourth, which gives the 8
// stages and 4 visible ones that the long description promises.
Crop carrots() {
  const Look low{"farming_carrot_1.png", -5}, middle{"farming_carrot_2.png", -4}, high{"farming_carrot_3.png", -3};
  // The name in .feed repeats .identifier, so change both together.
  return {
      .identifier = "plant_carrot",
      .mature = "kyr_farming:carrot",
      .description = "Premature Carrot Plant",
      .mature_description = "Mature Carrot Plant",
      .longdesc =
          "Carrot plants are plants which grow on farmland under sunlight in 8 stages, but only 4 stages can "
          "be visually told apart. On hydrated farmland, they grow a bit faster. They can be harvested at any "
          "time but will only yield a profit when mature.",
      .mature_longdesc = "Mature carrot plants are ready to be harvested for carrots. They won't grow any further.",
      .first = 1,
      .looks = {low, low, middle, middle, high, high, high},
      .mature_look = {"farming_carrot_4.png", -1},
      .drop = carrot,
      .harvest = Drop(1, {{{"kyr_farming:carrot_item 4"}, 5}, {{"kyr_farming:carrot_item 3"}, 2},
                             {{"kyr_farming:carrot_item 2"}, 2}, {{carrot}}}),
      .fortune = {.discrete_uniform_distribution = true, .items = {carrot}, .min_count = 2, .max_count = 4, .cap = 5},
      .feed = feeds("plant_carrot", 2, 5),
      .interval = 5.8013,
  };
}

// Laid out like the carrots, with seven entries numbered from 1, so the nodes are potato_1 to
// potato_7. The harvest also lists a poisonous potato, which .fortune leaves out.
Crop potatoes() {
  const Look low{"kyr_farming_potatoes_stage_0.png", -5}, middle{"kyr_farming_potatoes_stage_1.png", -4},
      high{"kyr_farming_potatoes_stage_2.png", -3};
  return {
      .identifier = "plant_potato",
      .mature = "kyr_farming:potato",
      .description = "Premature Potato Plant",
      .mature_description = "Mature Potato Plant",
      .longdesc =
          "Potato plants are plants which grow on farmland under sunlight in 8 stages, but only 4 stages can "
          "be visually told apart. On hydrated farmland, they grow a bit faster. They can be harvested at any "
          "time but will only yield a profit when mature.",
      .mature_longdesc = "Mature potato plants are ready to be harvested for potatoes. They won't grow any further.",
      .first = 1,
      .looks = {low, low, middle, middle, high, high, high},
      .mature_look = {"kyr_farming_potatoes_stage_3.png", -1},
      .drop = potato,
      .harvest = Drop(0, {{{potato}}, {{potato}, 2}, {{potato}, 2}, {{potato}, 2}, {{poisonous}, 50}}),
      .fortune = {.discrete_uniform_distribution = true, .items = {potato}, .min_count = 2, .max_count = 4, .cap = 5},
      .feed = feeds("plant_potato", 2, 5),
      .interval = 5.8016,
  };
}

// Has three unripe stages numbered from 0, so the nodes are beetroot_0 to beetroot_2. Unripe
// plants give back seeds, not a beetroot, because the seeds are what gets planted.
Crop beetroots() {
  // The feed is wrapped in a roll from 1 to 100. Up to 75 the inner feed runs and its answer
  // counts; from 76 the && stops and the answer is false without the inner feed being called. The
  // inner feed is built once and kept in the lambda.
  return {
      .identifier = "plant_beetroot",
      .mature = "kyr_farming:beetroot",
      .description = "Premature Beetroot Plant",
      .mature_description = "Mature Beetroot Plant",
      .longdesc = "Beetroot plants are plants which grow on farmland under sunlight in 4 stages. On hydrated farmland, "
                  "they grow a bit faster. They can be harvested at any time but will only yield a profit when mature.",
      .mature_longdesc =
          "A mature beetroot plant is a farming plant which is ready to be harvested for a beetroot and "
          "some beetroot seeds. It won't grow any further.",
      .first = 0,
      .looks = {{"kyr_farming_beetroot_0.png", -5}, {"kyr_farming_beetroot_1.png", -4},
          {"kyr_farming_beetroot_2.png", -3}},
      .mature_look = {"kyr_farming_beetroot_3.png", -1},
      .drop = beetroot_seeds,
      .harvest = Drop(2, {{{beetroot}}, {{"kyr_farming:beetroot_seeds 4"}, 6}, {{"kyr_farming:beetroot_seeds 3"}, 4},
                             {{"kyr_farming:beetroot_seeds 2"}, 3}, {{beetroot_seeds}}}),
      .fortune =
          {
              .discrete_uniform_distribution = true,
              .items = {beetroot_seeds},
              .min_count = 1,
              .max_count = 3,
              .cap = 5,
              .drop_without_fortune = {beetroot},
          },
      .groups = {{"beetroot", 4}},
      .feed = [feed = feeds("plant_beetroot", 1, 1)](ItemStack& meal, Object user,
                  const Pointed& pointed) { return random_int(1, 100) <= 75 && feed(meal, user, pointed); },
      .interval = 8.7012,
  };
}

// Builds the names first, since both register_stages and add_plant need the whole list.
void register_crop(const Crop& crop) {
  std::vector<Name> stages;
  // Carrots count from 1 and have seven looks, which gives carrot_1 to carrot_7.
  for (std::size_t i = 0; i < crop.looks.size(); ++i) stages.push_back(cat(crop.mature, "_", crop.first + i));
  // stage counts from 1 whatever crop.first is, hence the - 1 into looks: the first beetroot stage
  // is the node beetroot_0 but is described as Stage 1. The callback borrows crop, so it may be
  // called only while that crop lives.
  register_stages(stages, crop.mature, S(crop.description), S(crop.longdesc), [&crop](int stage) {
    const Look& look = crop.looks[static_cast<std::size_t>(stage) - 1];
    // top is an int, so the divisor has to be 16.0: -4 / 16.0 is -0.25, while -4 / 16 would be 0.
    // The string from cat lives until the end of the full expression, long enough for c_str().
    ItemDef def = crop_def(S(cat(crop.description, " (Stage @1)").c_str(), stage), look.texture, look.top / 16.0);
    def.drop = crop.drop;
    def.fields.add(_on_bone_meal(crop.feed));
    return def;
  });
  // The full-grown plant isn't among the stages, so it is built on its own, with the harvest as
  // its drop.
  ItemDef mature = crop_def(S(crop.mature_description), crop.mature_look.texture, crop.mature_look.top / 16.0);
  mature.drop = crop.harvest;
  for (const Group& group : crop.groups) mature.groups.add(group);
  mature.fields.add(_kyr_fortune_drop(crop.fortune));
  mature.fields.add(_doc_items_longdesc(S(crop.mature_longdesc)));
  register_node(crop.mature, mature);
  // The stages go in growing order, without the full-grown node, which is passed apart.
  add_plant({crop.identifier, crop.mature, stages, crop.interval, 35});
}

// After three meals out of five.
void perhaps_poison(Player eater) {
  // Six of the ten rolls poison, which is the 60% that both texts of the poisonous potato state.
  // Change them together.
  if (random_int(1, 10) <= 6) kyr_potions::give_effect_by_level("poison", eater, 1, 5);
}

// In each food here the eatable group carries the same number as .points, so change both together.
// Where .plant is set, it names a first stage built by register_crop and so depends on that crop's
// .mature and .first.
void register_foods() {
  register_food({
      .name = carrot,
      .description = S("Carrot"),
      .image = "farming_carrot.png",
      .groups = {{"food", 2}, {"eatable", 3}, {"compostability", 65}},
      .points = 3,
      .saturation = 3.6,
      .plant = "kyr_farming:carrot_1",
      .longdesc = S("Carrots can be eaten and planted. Pigs and rabbits like carrots."),
      .usagehelp = S(
          "Hold the right mouse button to eat it (“place 2”). Place it on top of farmland to plant the carrot. "
          "It grows in sunlight and grows faster on hydrated farmland. Rightclick an animal to feed it."),
      .tt_help = S("Grows on farmland"),
  });
  register_food({
      .name = "kyr_farming:carrot_item_gold",
      .description = S("Golden Carrot"),
      .image = "farming_carrot_gold.png",
      .groups = {{"brewitem", 1}, {"food", 2}, {"eatable", 6}},
      .points = 6,
      .saturation = 14.4,
      .longdesc = S("A golden carrot is a precious food item which can be eaten. It is really, really filling!"),
  });
  // smoker_cookable goes with the cooking recipe in load_root_crops that turns this into a baked
  // potato.
  register_food({
      .name = potato,
      .description = S("Potato"),
      .image = "farming_potato.png",
      .groups = {{"food", 2}, {"eatable", 1}, {"compostability", 65}, {"smoker_cookable", 1}},
      .points = 1,
      .saturation = 0.6,
      .plant = "kyr_farming:potato_1",
      .longdesc =
          S("Potatoes are food items which can be eaten, cooked in the furnace and planted. Pigs like potatoes."),
      .usagehelp = S(
          "Hold the right mouse button to eat it (“place 2”). Place it on top of farmland to plant it. It grows "
          "in sunlight and grows faster on hydrated farmland. Rightclick an animal to feed it."),
      .tt_help = S("Grows on farmland"),
  });
  register_food({
      .name = "kyr_farming:potato_item_baked",
      .description = S("Baked Potato"),
      .image = "farming_potato_baked.png",
      .groups = {{"food", 2}, {"eatable", 5}, {"compostability", 85}},
      .points = 5,
      .saturation = 6.0,
      .longdesc = S("Baked potatoes are food items which are more filling than the unbaked ones."),
  });
  register_food({
      .name = poisonous,
      .description = S("Poisonous Potato"),
      .image = "farming_potato_poison.png",
      .groups = {{"food", 2}, {"eatable", 2}},
      .points = 2,
      .saturation = 1.2,
      .effect = perhaps_poison,
      .longdesc = S("This potato doesn't look too healthy. You can eat it to restore hunger points, but there's a 60% "
                    "chance it will poison you briefly."),
      .tt_help = colored(kyr_colors::YELLOW, S("60% chance of poisoning")),
  });
  // Has no .plant, unlike carrot and potato, since this crop is grown from its seeds.
  register_food({
      .name = beetroot,
      .description = S("Beetroot"),
      .image = "kyr_farming_beetroot.png",
      .groups = {{"food", 2}, {"eatable", 1}, {"compostability", 65}},
      .points = 1,
      .saturation = 1.2,
      .longdesc = S("Beetroots are both used as food item and a dye ingredient. Pigs like beetroots, too."),
      .usagehelp = S("Hold the right mouse button to eat it (“place 2”). Rightclick an animal to feed it."),
  });
  // .leaves names the same bowl that the recipe in load_root_crops takes.
  register_food({
      .name = "kyr_farming:beetroot_soup",
      .description = S("Beetroot Soup"),
      .image = "kyr_farming_beetroot_soup.png",
      .groups = {{"food", 2}, {"eatable", 6}},
      .points = 6,
      .saturation = 7.2,
      .leaves = "kyr_core:bowl",
      .longdesc = S("Beetroot soup is a food item."),
      .stack_max = 1,
  });
}

}  // namespace

void load_root_crops() {
  // Names beetroot_0 before register_crop has created it, so at this point it is a name and
  // nothing more.
  register_seeds({beetroot_seeds, S("Beetroot Seeds"), "kyr_farming_beetroot_seeds.png",
      S("Grows into a beetroot plant. Chickens like beetroot seeds."),
      S("Place the beetroot seeds on farmland (which can be created with a hoe) to plant a beetroot plant. They grow "
        "in sunlight and grow faster on hydrated farmland. Rightclick an animal to feed it beetroot seeds."),
      "kyr_farming:beetroot_0"});
  // The braced list keeps its three crops alive until the loop ends, so the reference captured in
  // register_crop holds throughout each pass.
  for (const Crop& crop : {carrots(), potatoes(), beetroots()}) register_crop(crop);
  register_foods();
  constexpr Name g = "kyr_core:gold_nugget", b = beetroot;
  // Eight nuggets around one carrot.
  register_shaped("kyr_farming:carrot_item_gold", {{g, g, g}, {g, carrot, g}, {g, g, g}});
  register_cooking("kyr_farming:potato_item_baked", potato, 10);
  // Six beetroots over one bowl make one soup.
  register_shaped("kyr_farming:beetroot_soup", {{b, b, b}, {b, b, b}, {"", "kyr_core:bowl", ""}});
  register_alias("beetroot_seeds", beetroot_seeds);
  register_alias("beetroot", beetroot);
}

}  // namespace tarnwick::kyr_farming
