// potion_list.cpp: the potions of the game, dragon's breath, and potions of older worlds.
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

// Those that give the effect of their own name.
struct Row {
  // Doubles as the item's name and the effect's, so an effect of exactly this name has to be
  // registered first, or register_potion throws.
  Name name;
  const char *suffix, *longdesc, *color;
  // Time at level 1, halved for each further level: slowness starts at DURATION_INV, 90 seconds,
  // and at its stronger level 4 lasts 90 / 8 = 11.25.
  Default<DURATION> seconds;
  // Counts from 1, while Strength counts steps above the first level: 4 here means a potent
  // strength of 3.
  Default<2> potent_level;
  // Put the negative way round so that a row which leaves it out gets an arrow;
  // register_plain_potion turns it over.
  bool stacks, no_arrow;
};
// Values go by position, so a row that sets the last field must spell out those before it, as
// glowing does with its usual 180 seconds and level 2.
constexpr Row plain_potions[] = {
    {"night_vision", "of Night Vision", "Increases the perceived brightness of light under a dark sky.", "#1F1FA1"},
    {"swiftness", "of Swiftness", "Increases walking speed.", "#7CAFC6"},
    {"slowness", "of Slowness", "Decreases walking speed.", "#5A6C81", DURATION_INV, 4},
    {"leaping", "of Leaping", "Increases jump strength.", "#22FF4C"},
    {"withering", "of Withering", "Applies the withering effect which deals damage at a regular interval and can kill.",
        "#292929", DURATION_POISON},
    {"poison", "of Poison", "Applies the poison effect which deals damage at a regular interval.", "#4E9331",
        DURATION_POISON},
    {"regeneration", "of Regeneration", "Regenerates health over time.", "#CD5CAB", DURATION_POISON},
    {"invisibility", "of Invisibility", "Grants invisibility.", "#7F8392"},
    {"water_breathing", "of Water Breathing", "Grants limitless breath underwater.", "#2E5299"},
    {"fire_resistance", "of Fire Resistance", "Grants immunity to damage from heat sources like fire.", "#E49A3A"},
    {"strength", "of Strength", "Increases attack power.", "#932423"},
    {"weakness", "of Weakness", "Decreases attack power.", "#484D48"},
    {"slow_falling", "of Slow Falling", "Instead of falling, you descend gracefully.", "#ACCCFF"},
    {"levitation", "of Levitation", "Floats body slowly upwards.", "#420E7E"},
    {"darkness", "of Darkness", "Surrounds with darkness.", "#000000"},
    {"glowing", "of Glowing", "Highlights for others to see.", "#FFFF77", DURATION, 2, false, true},
    {"health_boost", "of Health Boost", "Increases health.", "#BE1919"},
    {"absorption", "of Absorption", "Absorbs some incoming damage.", "#B59500"},
    {"resistance", "of Resistance", "Decreases damage taken.", "#2552A5"},
    {"luck", "of Luck", "Increases luck.", "#7BFF42"},
    {"bad_luck", "of Bad Luck", "Decreases luck.", "#887343"},
    {"frost", "of Frost", "Freezes...", "#5B7DAA", DURATION_POISON, 2, true},
    {"blindness", "of Blindness", "Impairs sight.", "#586868"},
    {"nausea", "of Nausea", "Disintegrates senses.", "#715C7F"},
    {"food_poisoning", "of Food Poisoning", "Moves bowels too fast.", "#83A061", DURATION_POISON, 2, true},
    {"saturation", "of Saturation", "Satisfies hunger.", "#CEAE29", DURATION_POISON},
    {"haste", "of Haste", "Increases digging and attack speed.", "#FFFF00"},
    {"fatigue", "of Fatigue", "Decreases digging and attack speed.", "#64643D"},
};

// The entry leaves uses_level open, so it follows the effect: with a potent strength of 1,
// night_vision stays at level 1 for 180 seconds, while swiftness goes to level 2 for 90.
void register_plain_potion(const Row& row) {
  register_potion({
      .name = row.name,
      .desc_suffix = S(row.suffix),
      ._longdesc = S(row.longdesc),
      .color = row.color,
      ._effect_list = {{.effect = row.name, .dur = row.seconds, .effect_stacks = row.stacks}},
      .has_arrow = !row.no_arrow,
      .default_potent_level = row.potent_level,
  });
}

void register_special_potions() {
  const Text no_effect = S("No effect");
  // Swiftness opts out of levels and stays at 2. With a potent strength of 4, strength reaches
  // level 5 for 180 / 16 = 11.25 seconds, while swiftness keeps its 180.
  register_potion({
      .name = "trolling",
      .desc_prefix = S("Mighty"),
      .desc_suffix = S("of Trolling"),
      ._tt = S("trololo"),
      ._dynamic_tt = [](double) { return S("trolololoooololo").str(); },
      ._longdesc = S("Trolololololo"),
      .stack_max = 2,
      .color = "#00AA00",
      .nocreative = true,
      ._effect_list = {{.effect = "night_vision"}, {.effect = "strength"},
          {.effect = "swiftness", .uses_level = false, .level = 2}, {.effect = "poison", .dur = 10.0}},
      .has_arrow = true,
      .default_potent_level = 5,
      .default_extend_level = 3,
      .custom_splash_effect = [](Vec pos, int level) { _extinguish_nearby_fire(pos, level); },
  });
  register_potion({
      .name = "awkward",
      .desc_prefix = S("Awkward"),
      ._tt = no_effect,
      ._longdesc = S("Has an awkward taste and is used for brewing potions."),
      .color = "#0000FF",
  });
  register_potion({
      .name = "mundane",
      .desc_prefix = S("Mundane"),
      ._tt = no_effect,
      ._longdesc = S("Has a terrible taste and is not really useful for brewing potions."),
      .color = "#0000FF",
  });
  register_potion({
      .name = "thick",
      .desc_prefix = S("Thick"),
      ._tt = no_effect,
      ._longdesc = S("Has a bitter taste and may be useful for brewing potions."),
      .color = "#0000FF",
  });
  // uses_level must be given here: with an empty effect list register_potion would find no levels,
  // and has_potent would be false. Tooltip and effect both reckon 4 HP a level, so change them
  // together; a potent strength of 1 is level 2 and heals 8 HP.
  register_potion({
      .name = "healing",
      .desc_suffix = S("of Healing"),
      ._dynamic_tt = [](double level) { return S("+@1 HP", 4 * level); },
      ._longdesc = S("Instantly heals."),
      .color = "#F82423",
      .uses_level = true,
      .has_arrow = true,
      .custom_effect = [](Object object, double level, int, Object by) { return healing_func(object, 4 * level, by); },
  });
  // The negative amount makes healing_func take health away. The level may be a fraction: 0.75 of
  // a level takes 4.5 HP.
  register_potion({
      .name = "harming",
      .desc_suffix = S("of Harming"),
      ._dynamic_tt = [](double level) { return S("-@1 HP", 6 * level); },
      ._longdesc = S("Instantly deals damage."),
      .color = "#430A09",
      .uses_level = true,
      .has_arrow = true,
      .custom_effect = [](Object object, double level, int, Object by) { return healing_func(object, -6 * level, by); },
  });
}

// Slowness gains two levels for each one of resistance: a potent strength of 1 gives resistance 4
// and slowness 6, both for 10 seconds instead of 20.
void register_stone_cloak() {
  register_potion({
      .name = "stone_cloak",
      .desc_suffix = S("of Stone Cloak"),
      ._longdesc = S("Decreases damage taken at the cost of speed."),
      .color = "#255235",
      ._effect_list = {{.effect = "resistance", .level = 3, .dur = 20.0},
          {.effect = "slowness", .level = 4, .level_scaling = 2, .dur = 20.0}},
      .has_arrow = true,
  });
}

// This one can only be drunk: both thrown forms are turned off, and has_arrow is false when left
// out.
void register_ominous_potion() {
  register_potion({
      .name = "ominous",
      .desc_prefix = S("Ominous"),
      ._longdesc = S("Attracts danger."),
      .image = "(kyr_potions_potion_overlay.png^[colorize:red:100)^kyr_potions_splash_overlay.png^[colorize:black:100"
               "^kyr_potions_potion_bottle.png",
      ._effect_list = {{.effect = "bad_omen", .dur = 6000.0}},
      .has_splash = false,
      .has_lingering = false,
  });
}

// Items of older worlds held the strength in their names: "..._2" was stronger, "..._plus" lasted longer.
constexpr Name stronger[] = {
    "healing", "harming", "swiftness", "slowness", "leaping", "withering", "poison", "regeneration"};
// healing and harming are missing here because they work at once and have no time to lengthen. A
// name in both lists gets placeholders with both endings.
constexpr Name longer[] = {"fire_resistance", "water_breathing", "invisibility", "regeneration", "poison", "withering",
    "leaping", "slowness", "swiftness", "night_vision"};

bool drop_end(std::string& text, std::string_view end) {
  if (!text.ends_with(end)) return false;
  text.resize(text.size() - end.size());
  return true;
}

// Takes an old name apart from its end: "swiftness_plus_splash" loses "_splash", then "_plus", and
// becomes "swiftness_splash" with a plus of 1. A name without a strength, such as that of
// compat_potion, gives an empty answer, and the stack stays as it is.
Answer identify(ItemStack& stack) {
  std::string name = stack.name.str(), form;
  for (const char* suffix : {"_splash", "_lingering", "_arrow"})
    if (form.empty() && drop_end(name, suffix)) form = suffix;
  Strength strength;
  // The old name tells only the kind of strength; the amount comes from the fields of the
  // drinkable potion. For slowness_2 that is level 4, so potent becomes 3. A missing field gives 0
  // either way.
  if (drop_end(name, "_plus")) strength.plus = item_def(Name(name)).fields[_default_extend_level].value_or(0);
  else if (drop_end(name, "_2")) strength.potent = item_def(Name(name)).fields[_default_potent_level].value_or(1) - 1;
  else return {};
  // The copy keeps the count, so three old potions become three new ones. The rename goes before
  // set_strength, which also rebuilds the description.
  ItemStack known = stack;
  known.rename(name + form);
  set_strength(known, strength);
  return known;
}

void register_legacy_potions() {
  const auto placeholder = [](Text description, const char* image) {
    return ItemDef{
        .description = cat(description, "\n", colored("#ff0", S("Right-click to identify"))),
        .groups = {{"not_in_creative_inventory", 1}},
        .inventory_image = image,
        .on_place = identify,
        .on_secondary_use = identify,
    };
  };
  const ItemDef potion = placeholder(S("Unknown Potion"),
      "kyr_potions_potion_overlay.png^[colorize:#00F:127^kyr_potions_potion_bottle.png^wex_unknown.png");
  const ItemDef arrow = placeholder(S("Unknown Tipped Arrow"),
      "kyr_bows_arrow_inv.png^(kyr_potions_arrow_inv.png^[colorize:#FFF:100)^wex_unknown.png");
  register_craftitem("kyr_potions:compat_potion", potion);
  register_craftitem("kyr_potions:compat_arrow", arrow);
  // Joins the parts in the order that identify undoes, with the form last. A new form or ending
  // has to be added in both places.
  const auto register_all = [&](Name name, const char* strength) {
    for (const char* form : {"", "_splash", "_lingering"})
      register_craftitem(cat("kyr_potions:", name, strength, form), potion);
    register_craftitem(cat("kyr_potions:", name, strength, "_arrow"), arrow);
  };
  for (const Name name : stronger) register_all(name, "_2");
  for (const Name name : longer) register_all(name, "_plus");
}

}  // namespace

void load_potion_list() {
  register_special_potions();
  for (const Row& row : plain_potions) {
    register_plain_potion(row);
    if (row.name == "resistance") register_stone_cloak();  // it gives both
  }
  register_ominous_potion();
  // Registered as a simple item, so it gets no other forms and doesn't appear in
  // registered_potions().
  register_craftitem("kyr_potions:dragon_breath",
      {
          .description = S("Dragon's Breath"),
          .groups = {{"brewitem", 1}, {"bottle", 1}},
          .inventory_image = "kyr_potions_dragon_breath.png",
          .stack_max = 64,
          .fields = {_doc_items_longdesc(
              S("This item is used in brewing and can be combined with splash potions to create lingering potions."))},
      });
  register_legacy_potions();
}

}  // namespace tarnwick::kyr_potions
