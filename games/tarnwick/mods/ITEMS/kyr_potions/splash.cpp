// splash.cpp: splash potions reach everybody near the place where they break, the nearer the longer.
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

// In nodes, and measured from the point of breaking; it must stay in step with REDUX_MAP, whose
// last entry serves everything from 3 nodes outward.
constexpr double radius = 4;
constexpr double REDUX_MAP[] = {1, 7.0 / 8, 1.0 / 2, 1.0 / 4};  // by whole nodes of distance

void burst(Name potion, const Variant& variant, Text color, Vec pos) {
  Particles drops = droplets(potion, variant, color);
  drops.pos = {pos + Vec{-0.1, 0.5, -0.1}, pos + Vec{0.1, 0.5, 0.1}};
  drops.velocity = {{-2, 0, -2}, {2, 2, 2}};
  // Water drops fall with the world's gravity, or 9.81 if the setting is absent; other drops get
  // no acceleration here.
  if (potion == "water") drops.acceleration = Vec{0, -settings().number("movement_gravity", 9.81), 0};
  drops.life = {0.5, 1.25};
  drops.size = {1, 2};
  drops.amount = 50;
  drops.seconds = 0.1;
  add_spawner(drops);
}

void splash(const Variant& variant, Vec pos, Strength strength, Object by) {
  const int level = strength.potent + 1;
  for (const Object object : objects_near(pos, radius)) {
    if (!has_mind(object)) continue;
    variant.on_splash(pos, level);
    // The distance is cut to whole nodes, so 2.7 reads entry 2 and gives 1/2. The cap at 3 keeps
    // an object at the very edge, 4 away, inside the table of four entries.
    const double share = REDUX_MAP[std::min(static_cast<int>(distance(pos, object.pos())), 3)];
    for (const EffectEntry& entry : variant._effect_list)
      give_dose(object, entry, strength, {.variable = SPLASH_FACTOR, .always = share});
    // Here the share scales the amount: at distance 1.5 with potent 1 it is 7/8 * 2 = 1.75, times
    // SPLASH_FACTOR.
    variant.custom_effect(object, share * level * SPLASH_FACTOR, strength.plus, by);
  }
}

}  // namespace

void register_splash(Name name, Text description, Text color, const Variant& variant) {
  const Text help = S(
      "A throwable potion that will shatter on impact, where it gives all nearby players and mobs a "
      "status effect or a set of status effects.");
  const Bottle bottle{"_splash", "splash_potion", "kyr_potions_splash_bottle.png", help};
  // Everything is captured by copy, the variant included, because the handler outlives this call
  // and load_splash passes a temporary.
  register_thrown(name, description, color, variant, bottle, [=](Vec pos, Strength strength, Object by) {
    burst(name, variant, color, pos);
    if (name == "water") _extinguish_nearby_fire(pos);
    splash(variant, pos, strength, by);
  });
}

void load_splash() {
  const Text help = S(
      "A throwable water bottle that will shatter on impact, where it extinguishes nearby fire and "
      "hurts mobs that are vulnerable to water.");
  // water_bottle sets no _effect_list, so the dose loop in splash has nothing to give and the harm
  // comes from custom_effect.
  register_splash("water", S("Splash Water Bottle"), "#0022FF", water_bottle(help));
}

}  // namespace tarnwick::kyr_potions
