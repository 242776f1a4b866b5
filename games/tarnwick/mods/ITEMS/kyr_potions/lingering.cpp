// lingering.cpp: lingering potions leave a cloud, which shrinks with time and with everybody whom it serves.
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

// With one player served on each pass, a cloud loses 1 + 3.25 a second, so 30 seconds shrink to
// about 8 passes.
constexpr double life = 30, life_per_service = 3.25, pass_interval = 1;
constexpr double PARTICLE_DENSITY = 4;  // how far the cloud is seen to every side, and reaches at first

struct Cloud {
  Vec pos;
  Name potion;
  Text color;
  const Variant* def;
  Strength strength;
  Object by;
  double timer = life;
};
struct State {
  std::vector<Cloud> lingering_effect_at;
  double since_pass = 0;
};
PerGame<State> state;

// Called again on each pass, as the drops live only 1 to 2 seconds. They fill the full reach even
// when the cloud already serves a smaller circle.
void show(const Cloud& cloud) {
  Particles drops = droplets(cloud.potion, *cloud.def, cloud.color);
  const Vec reach{PARTICLE_DENSITY, 0, PARTICLE_DENSITY};
  drops.pos = {cloud.pos - reach + Vec{0, 0.5, 0}, cloud.pos + reach + Vec{0, 1, 0}};
  drops.velocity = {{-0.5, 0, -0.5}, {0.5, 0.5, 0.5}};
  drops.acceleration = {{-0.2, 0, -0.2}, {0.2, 0.05, 0.2}};
  drops.life = {1, 2};
  drops.size = {2, 4};
  drops.amount = 10 * PARTICLE_DENSITY * PARTICLE_DENSITY;
  add_spawner(drops);
}

// The |= doesn't stop at the first success, so all entries and the custom effect get their turn.
bool serve(const Cloud& cloud, Object object) {
  bool served = false;
  for (const EffectEntry& entry : cloud.def->_effect_list)
    served |= give_dose(object, entry, cloud.strength, {.variable = LINGERING_FACTOR});
  served |=
      cloud.def->custom_effect(object, (cloud.strength.potent + 1) * LINGERING_FACTOR, cloud.strength.plus, cloud.by);
  return served;
}

// The radius follows the time left: 29 of 30 seconds give 3.87, 15 give 2. It is worked out once,
// so whoever is served shrinks the cloud only for the next pass.
void linger(Cloud& cloud, double seconds) {
  cloud.timer -= seconds;
  const double radius = PARTICLE_DENSITY * cloud.timer / life;
  show(cloud);
  if (cloud.def->while_lingering(cloud.pos, radius, cloud.strength.potent + 1)) cloud.timer -= life_per_service;
  for (const Object object : objects_near(cloud.pos, radius))
    if (has_mind(object) && serve(cloud, object)) cloud.timer -= life_per_service;
}

void step(double seconds) {
  if (!reached(state->since_pass += seconds, pass_interval)) return;
  // Clouds age by the time that really passed, which may be more than one interval.
  const double passed = std::exchange(state->since_pass, 0);
  // What a cloud does may leave another one.
  std::vector<Cloud> clouds = std::exchange(state->lingering_effect_at, {});
  // The clouds are a local list here, so one that is added meanwhile can't move them. An error in
  // one is meant to stay with that cloud.
  for (Cloud& cloud : clouds) guarded("lingering potion", cloud.potion, [&] { linger(cloud, passed); });
  // True once the timer is at 0 or below, where services may have pushed it.
  std::erase_if(clouds, [](const Cloud& cloud) { return reached(0, cloud.timer); });
  std::vector<Cloud>& all = state->lingering_effect_at;
  // Older clouds go back in front of those added during the pass.
  all.insert(all.begin(), clouds.begin(), clouds.end());
}

}  // namespace

void register_lingering(Name name, Text description, Text color, const Variant& variant) {
  const Text help = S(
      "A throwable potion that will shatter on impact, where it creates a magic cloud that lingers around for a while. "
      "Any player or mob inside the cloud will receive the potion's effect or set of effects, possibly repeatedly.");
  const Bottle bottle{"_lingering", "ling_potion", "kyr_potions_lingering_bottle.png", help};
  // The handler runs whenever a bottle breaks, so it holds copies and a kept variant, to which the
  // clouds point.
  register_thrown(
      name, description, color, variant, bottle, [=, kept = keep(variant)](Vec pos, Strength strength, Object by) {
        // Shown at once, because the first pass, which also gives the first doses, may be up to a
        // second away.
        show(state->lingering_effect_at.emplace_back(Cloud{pos, name, color, kept, strength, by}));
        kept->on_splash(pos, strength.potent + 1);
      });
}

void load_lingering() {
  Variant water = water_bottle(S(
      "A throwable water bottle that will shatter on impact, where it creates a cloud of water vapor that lingers on "
      "the ground for a while. This cloud extinguishes fire and hurts mobs that are vulnerable to water."));
  // Putting out a fire returns true, which costs the cloud as much time as serving somebody.
  water.while_lingering = [](Vec pos, double radius) { return _extinguish_nearby_fire(pos, radius); };
  register_lingering("water", S("Lingering Water Bottle"), "#0022FF", water);
  on_step.add(step);
}

}  // namespace tarnwick::kyr_potions
