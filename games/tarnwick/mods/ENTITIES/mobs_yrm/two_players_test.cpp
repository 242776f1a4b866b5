/*
 * Plays short scenes with two players and one creature, and compares what comes out, as text, with
 * the expected outcome. Each scene is played twice in a fresh game, with the leading role given
 * once to the player who joined first and once to the other. A creature that simply picks the
 * first player would pass one round and fail the other.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Vec middle{3, 8.5, 3};

struct Case {
  const char* name;
  std::string (*play)(Hand& doer, Hand& other);
  const char* outcome;
};

// Needs a running game, and a name that is registered as a mob, since the result is dereferenced
// unchecked.
Mob& put(Name mob) { return *kyr_mobs::mob_of(add_entity(middle, mob)); }

constexpr Case cases[] = {
    {"a cow comes to the one who holds wheat",
        [](Hand& doer, Hand& other) {
          const Mob& cow = put("mobs_yrm:cow");
          other.go(middle + Vec{0, 0, -6});
          // The other player is nearer, at 6 nodes against 9, but holds no wheat. The cow has to
          // cover more than 5 nodes in 8 seconds to pass.
          doer.go(middle + Vec{0, 0, 9}).holds({"kyr_farming:wheat_item"}).wait(8);
          return cat(distance(cow.object.pos(), doer.player().pos()) < 4);
        },
        "true"},
    {"a fist that strikes first doesn't shield from the sword",
        [](Hand& doer, Hand& other) {
          const Mob& golem = put("mobs_yrm:iron_golem");
          other.go(middle + Vec{0, 0, 2}).aim(golem.object).hit();
          doer.go(middle + Vec{2, 0, 0}).holds({"kyr_tools:sword_diamond"}).aim(golem.object).hit();
          // Counts the loss from both blows together, so it also shows if the sword's damage were
          // added in full to the fist's.
          return cat(golem.hp_max - golem.health);
        },
        "7"},
    {"a zombie hunts the one who is nearer",
        [](Hand& doer, Hand& other) {
          other.go(middle + Vec{0, 0, -12});
          doer.go(middle + Vec{0, 0, 5});
          // Midnight, as daylight would burn the zombie.
          set_time_of_day(0);
          const Mob& zombie = put("mobs_yrm:zombie");
          doer.wait(0.5);
          return cat(zombie.attack == doer.player());
        },
        "true"},
    {"a rover is angry with the nearer one of those who stare at it",
        [](Hand& doer, Hand& other) {
          const Mob& rover = put("mobs_yrm:rover");
          const auto stare = [&](Hand& hand, double away) {
            // The angle from the player's eyes to a point 2.6 above the ground: with eyes at 1.6
            // it is about 9.5 degrees from 6 nodes away. It is negated below because a positive
            // pitch looks down.
            const double up = std::atan2(2.6 - hand.player().eye_height(), away) * 180 / M_PI;
            hand.go(middle + Vec{0, 0, -away}).turn(0, -up);
          };
          // The farther player stares first, so being first must not outweigh being nearer.
          stare(other, 12);
          stare(doer, 6);
          doer.wait(0.2);
          return cat(rover.attack == doer.player());
        },
        "true"},
};

const Test alike{
    "creatures treat all players alike, whoever joined first", [] {
      for (const Case& c : cases)
        for (const bool doer_is_first : {true, false}) {
          Game game("tarnwick");
          force_node(node_at(middle));
          Hand first(game, "anna"), second(game, "bert");
          Hand &doer = doer_is_first ? first : second, &other = doer_is_first ? second : first;
          SAME(cat(c.name, ": ", c.play(doer, other)), cat(c.name, ": ", c.outcome));
        }
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
