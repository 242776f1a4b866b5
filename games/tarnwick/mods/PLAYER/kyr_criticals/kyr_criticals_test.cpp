/*
 * Checks the stronger blow twice: as numbers straight from the damage modifiers, and as a player
 * would strike it with sword and keys. The first test sets the hitter's velocity by hand and takes
 * the mean of many blows, since the factor is random. The second lets anna jump or run for a while
 * and compares lost health and the victim's speed.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_damage/kyr_damage.h"
#include "kyr_luck/kyr_luck.h"

namespace tarnwick::kyr_criticals {
namespace {

const Test criticals{
    "falling players strike harder, and luck helps", [] {
      Game game("tarnwick");
      Hand berta(game, "berta"), anna(game, "anna");
      Player hitter = anna.player(), victim = berta.player();
      // The mean of many blows of 1, and their range.
      struct Blows {
        double least, mean, most;
      };
      const auto strike = [&](Name type = "player") {
        constexpr int count = 2000;
        // The least value starts far above any possible blow, so the first one replaces it.
        Blows blows{1000, 0, 0};
        for (int i = 0; i < count; ++i) {
          kyr_damage::Reason reason{.type = type, .direct = hitter};
          const double damage = kyr_damage::run_modifiers(victim, 1000, reason) / 1000;  // armour rounds
          blows = {std::min(blows.least, damage), blows.mean + damage / count, std::max(blows.most, damage)};
        }
        return blows;
      };
      // Moving sideways without falling must leave the damage at 1.
      hitter.set_velocity({3, 0, 0});
      SAME(strike().most, 1);
      hitter.set_velocity({3, -1, 0});
      // She falls now, but an arrow is not a player's blow and gets no factor.
      SAME(strike("arrow").most, 1);
      struct Row {
        double luck, mean;
      };
      // Without luck the factor is spread evenly from 1.5 to 2.5, with mean 2. Luck 1 and -1 shift
      // the mean by about 0.18 up or down, but never past the ends.
      for (const Row& row : {Row{0, 2}, {1, 2.18}, {-1, 1.82}}) {
        // The key "try" stays the same, so each row replaces the luck of the one before.
        kyr_luck::apply_luck_modifier("anna", "try", row.luck);
        const Blows blows = strike();
        CHECK(blows.least >= 1.5 && blows.most <= 2.5);
        // The mean of random blows is never exact, so 0.04 is allowed. SAME is reached only beyond
        // that, to show both numbers.
        if (std::abs(blows.mean - row.mean) > 0.04) SAME(cat(row.luck, " ", blows.mean), row.mean);
      }
    }};

const Test blows{
    "a blow in a jump hurts more, one in a run pushes more", [] {
      Game game("tarnwick");
      Hand berta(game, "berta"), anna(game, "anna");
      const Player victim = berta.player();
      anna.holds("kyr_tools:sword_wood");
      // How much it hurts, and how fast the victim flies.
      const auto strike = [&](std::initializer_list<Key> keys, double seconds) {
        // The victim waits out of the way and is put two nodes in front only after anna has moved,
        // wherever that took her.
        berta.go({9, 8.5, 0});
        anna.keys({}).go({0, 8.5, 0}).turn(0, 0).wait(1);
        anna.keys(keys).wait(seconds);
        berta.go(anna.player().pos() + Vec{0, 0, 2});
        const double before = victim.health();
        anna.aim(victim).hit();
        return std::pair(before - victim.health(), victim.velocity().z);
      };
      const auto [standing, pushed] = strike({}, 0.1);
      SAME(standing, 4);
      // After 0.6 seconds the jump is past its top and she is falling. The 4 points of a plain
      // blow become 4 * 1.5 = 6 up to 4 * 2.5 = 10.
      const double falling = strike({Key::jump}, 0.6).first;
      CHECK(falling >= 6 && falling <= 10);
      const auto [running, pushed_far] = strike({Key::aux1, Key::up}, 1);
      SAME(running, 4);
      // The sprinting hitter's own velocity is added to the victim's, on top of the usual push.
      CHECK(pushed_far > pushed + 4);
    }};

}  // namespace
}  // namespace tarnwick::kyr_criticals
