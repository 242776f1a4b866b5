/*
 * Plays two stories on a small test world: a player who catches fire, is hurt and is put out by
 * water, and one who dies burning, leaves and comes back without the fire.
 */
#include "kyr_burning/kyr_burning.h"
#include "testing/meadow.h"
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_burning {
namespace {

Object find(Name entity) {
  for (const Object object : all_entities())
    if (object.is(entity)) return object;
  return {};
}

struct State {
  double hurt = 0;
};
PerGame<State> state;

// Adds up fire damage alone, so that hurt from other causes can't spoil the sum.
void count_fire_damage() {
  kyr_damage::register_on_damage([](Object, double damage, kyr_damage::Reason& why) {
    if (why.type == "on_fire") state->hurt += damage;
  });
}

const Test burning{
    "whoever steps into fire burns until the time is over or water puts it out", [] {
      kyr_core::Meadow meadow(count_fire_damage);
      Player player = meadow.anna.player();
      const Pos at = meadow.at;
      set_node(at, {"kyr_fire:eternal_fire"});
      meadow.anna.go(Vec(at) - Vec{0, 0.5, 0});
      meadow.wait(0.2, 0.1);
      CHECK(is_burning(player) && find("kyr_burning:fire"));
      // Still the full 8 although time has passed, because touching the fire renews it after each
      // tick.
      SAME(*player[burn_time], 8.0);
      meadow.anna.go(Vec(at) + Vec{3, -0.5, 0});
      meadow.wait(3, 0.1);
      // One point for each full second away from the fire. About 5 of the 8 seconds are left now,
      // so it must be the water that ends it below.
      SAME(state->hurt, 3);
      set_node(at + Pos{3, 0, 0}, {"kyr_core:water_source"});
      meadow.wait(0.3, 0.1);
      // The flame goes in its own step, after it sees that its parent has stopped burning.
      CHECK(!is_burning(player) && !find("kyr_burning:fire"));
    }};

const Test reborn{
    "who dies in a fire and leaves the game comes back without it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at, {"kyr_fire:eternal_fire"});
      anna.go(Vec(meadow.at) - Vec{0, 0.5, 0}).wait(0.2);
      anna.player().set_health(0);
      anna.wait(0.2);
      anna.leave();
      anna.join("anna");
      anna.wait(0.2);
      // Being alive is checked too, since a player still dead wouldn't prove anything about the
      // fire.
      CHECK(anna.player().health() > 0 && !is_burning(anna.player()));
    }};

}  // namespace
}  // namespace tarnwick::kyr_burning
