#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_damage/kyr_damage.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_sprint/kyr_sprint.h"

namespace tarnwick::kyr_criticals {
namespace {

const Test criticals{
    "falling players strike harder, luck helps, and running ones push", [] {
      Game game("tarnwick");
      Hand berta(game, "berta"), anna(game, "anna");
      Player hitter = anna.player(), victim = berta.player();
      // The mean of many blows of 1, and their range.
      struct Blows {
        double least, mean, most;
      };
      const auto strike = [&](Name type = "player") {
        constexpr int count = 2000;
        Blows blows{1000, 0, 0};
        for (int i = 0; i < count; ++i) {
          kyr_damage::Reason reason{.type = type, .direct = hitter};
          const double damage = kyr_damage::run_modifiers(victim, 1000, reason) / 1000;  // armour rounds
          blows = {std::min(blows.least, damage), blows.mean + damage / count, std::max(blows.most, damage)};
        }
        return blows;
      };
      hitter.set_velocity({3, 0, 0});
      SAME(strike().most, 1);
      hitter.set_velocity({3, -1, 0});
      SAME(strike("arrow").most, 1);
      struct Row {
        double luck, mean;
      };
      for (const Row& row : {Row{0, 2}, {1, 2.18}, {-1, 1.82}}) {
        kyr_luck::apply_luck_modifier("anna", "try", row.luck);
        const Blows blows = strike();
        CHECK(blows.least >= 1.5 && blows.most <= 2.5);
        if (std::abs(blows.mean - row.mean) > 0.04) SAME(cat(row.luck, " ", blows.mean), row.mean);
      }

      anna.keys({Key::aux1, Key::up}).wait(0.1);
      CHECK(kyr_sprint::is_sprinting("anna"));
      hitter.set_velocity({5, -1, 0});
      victim.set_velocity({1, 0, 0});
      kyr_damage::Reason reason{.type = "player", .direct = hitter};
      SAME(kyr_damage::run_modifiers(victim, 4, reason), 4);
      SAME(victim.velocity(), Vec{6, -1, 0});
    }};

}  // namespace
}  // namespace tarnwick::kyr_criticals
