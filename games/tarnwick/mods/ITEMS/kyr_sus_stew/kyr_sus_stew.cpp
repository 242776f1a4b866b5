// kyr_sus_stew.cpp: a stew with an effect that only its cook knows.
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_sus_stew {
namespace {

constexpr Name stew = "kyr_sus_stew:stew", bowl = "kyr_core:bowl";

// One possible effect: the key is what flowers and the stew's meta name it by, while effect is the
// name kyr_potions knows. They differ for "jump", which gives "leaping".
struct Hidden {
  const char* key;
  Name effect;
  // Decides in give which of the two functions of kyr_potions is called.
  bool has_level;
  double seconds;
};
// No flower leads to blindness, withering or weakness; they come only from the random choice in
// give.
constexpr Hidden effects[] = {
    {"fire_resistance", "fire_resistance", false, 4},
    {"blindness", "blindness", false, 8},
    {"poison", "poison", true, 12},
    {"saturation", "saturation", true, 0.5},
    {"jump", "leaping", true, 6},
    {"regeneration", "regeneration", true, 8},
    {"withering", "withering", true, 8},
    {"weakness", "weakness", true, 9},
    {"night_vision", "night_vision", false, 5},
};
struct Flower {
  Name name;
  // Must be a key of the effects above, or the stew gets a random effect instead.
  const char* effect;
};
constexpr Flower flowers[] = {
    {"kyr_flowers:allium", "fire_resistance"},
    {"kyr_flowers:lily_of_the_valley", "poison"},
    {"kyr_flowers:blue_orchid", "saturation"},
    {"kyr_flowers:dandelion", "saturation"},
    {"kyr_flowers:cornflower", "jump"},
    {"kyr_flowers:oxeye_daisy", "regeneration"},
    {"kyr_flowers:poppy", "night_vision"},
};

void give(Player player, const std::string& key) {
  const Hidden* hidden = std::ranges::find(effects, key, &Hidden::key);
  // A stew whose meta names no known effect, such as one that wasn't crafted, gets any of the nine
  // with equal chance. Both ends of the range count, hence the - 1.
  if (hidden == std::end(effects)) hidden = &effects[random_int(0, std::size(effects) - 1)];
  if (hidden->has_level) kyr_potions::give_effect_by_level(hidden->effect, player, 1, hidden->seconds);
  else kyr_potions::give_effect(hidden->effect, player, 1, hidden->seconds);
}

// The bowl takes the stew's place at once, in creative mode too.
void finish(Player eater, const ItemStack& eaten) {
  constexpr double points = 6;
  // The hand is filled before the effect and the meal are given. What was eaten is read from the
  // copy in eaten, as the stew has left the hand by then.
  eater.set_wielded(add_to_others(eater, bowl));
  give(eater, eaten.meta().text("effect"));
  kyr_hunger::eat(points, bowl, eaten, eater, {});
}

Answer eat(ItemStack& stack, Object user, const Pointed& pointed) {
  return kyr_hunger::eat_by_itself(stack, user, pointed, finish);
}

// All the recipes make the same plain stew, so only the grid still tells which flower went in. The
// name of its effect goes into the meta, where give finds it when the stew is eaten.
Answer hide_effect(const ItemStack& result, Player, const std::vector<ItemStack>& grid) {
  // An empty answer leaves the result of other crafts as it is.
  if (result.name != stew) return {};
  for (const Flower& flower : flowers)
    for (const ItemStack& stack : grid) {
      if (stack.name != flower.name) continue;
      // The result can't be changed in place, so a marked copy is returned for it.
      ItemStack made = result;
      made.meta().set("effect", flower.effect);
      return made;
    }
  return {};
}

void load() {
  register_craftitem(stew,
      ItemDef{
          .description = S("Suspicious Stew"),
          .groups = {{"food", 2}, {"eatable", 4}, {"can_eat_when_full", 1}, {"not_in_creative_inventory", 1}},
          .inventory_image = "sus_stew.png",
          .stack_max = 1,
          .on_place = eat,
          .on_secondary_use = eat,
          .fields = {_kyr_saturation(7.2)},
      });
  kyr_hunger::register_food(stew, {.saturation = 6, .replace = bowl});
  // Items saved under these names turn into the plain stew, which has no effect in its meta and so
  // gives a random one.
  for (const char* old : {"poison", "hunger", "jump_boost", "regneration", "night_vision"})
    register_alias(cat("kyr_sus_stew:", old, "_stew"), stew);
  // One recipe for each flower, in any arrangement; they differ in nothing but the flower.
  for (const Flower& flower : flowers)
    register_shapeless(stew, {"kyr_mushrooms:mushroom_red", "kyr_mushrooms:mushroom_brown", bowl, flower.name});
  on_craft.add(hide_effect);
}

const Module module{"kyr_sus_stew", {.needs = {"kyr_hunger", "kyr_potions"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_sus_stew
