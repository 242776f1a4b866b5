/*
 * Puts a player on a glass floor high above the meadow, places liquids around her and compares the
 * sounds she was sent, with their gain and position.
 */
#include "testing/meadow.h"

namespace brenmoor::env_sounds {
namespace {

constexpr Pos at = Meadow::at;

const Test ambience{
    "flowing water and lava are heard from their middle, the louder the more there is of them", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(at + Pos{0, 30, 0});
      Meadow::cover(at + Pos{-3, 29, -3}, at + Pos{3, 29, 3}, "default:glass");
      // Waits a little longer than the 3.5 seconds between cycles, so that one falls into the
      // wait.
      const auto hear = [&] {
        anna.wait(3.6);
        std::string sounds;
        for (const std::string& line : anna.heard())
          if (contains(line, "env_sounds")) sounds += line + "; ";
        return sounds;
      };
      // Takes away what was heard before the liquids are placed.
      hear();
      const Pos ears = at.above(30);
      set_node(ears + Pos{0, -8, 0}, {"default:water_source"});
      SAME(hear(), "");
      Meadow::cover(ears + Pos{-1, 4, -1}, ears + Pos{5, 6, 1}, "default:glass");
      // The glass encloses the five sources, so no flowing lava adds to the sum. They lie at x 0
      // to 4, so the middle is 2, and the gain is 5 * 0.008 = 0.04.
      for (int x = 0; x < 5; ++x) swap_node(ears + Pos{x, 5, 0}, {"default:lava_source"});
      SAME(hear(), cat("sound env_sounds_lava gain 0.04 at ", ears + Pos{2, 5, 0}, "; "));
    }};

}  // namespace
}  // namespace brenmoor::env_sounds
