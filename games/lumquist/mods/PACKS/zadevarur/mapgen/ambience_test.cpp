/*
 * Sends one player through seven levels by chat command and compares what she hears on each with
 * the sound expected there, then keeps her on level 1 until an achievement is due.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "zadevarur/br_core.h"
#include "zadevarur/core/achievements.h"

namespace lumquist::br_core {
namespace {

const Test sounds{
    "each level sounds like itself, and somebody walks behind who stays on level 1", [] {
      Game game({
          .game = "lumquist",
          .seed = 1,
          .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      game.run(0.5);
      struct {
        int level;
        const char* sound;
      } cases[] = {{0, "br_fluorescent_hum"}, {1, "br_traffic_distant_cc0_drommelhaus"},
          {2, "br_dripsandwater_WTFPL_Torvaline"}, {17, "br_dripsandwater_WTFPL_Torvaline"},
          {45, "br_wind_noise_WTFPL_Torvaline"}, {62, "br_fluorescent_hum"}, {96, ""}};
      for (const auto& c : cases) {
        anna.say(cat("/level ", c.level));
        game.run(0.2);
        // The result is thrown away, so that only the next 2.2 seconds count.
        anna.heard();
        game.run(2.2);
        const std::string heard = join(anna.heard(), "\n");
        // No expected sound, as for level 96, means that nothing with br_ may be heard. SAME runs
        // only after a mismatch, when its two texts are bound to differ.
        if (*c.sound ? !contains(heard, c.sound) : contains(heard, "br_")) SAME(heard, c.sound);
      }
      anna.say("/level 1");
      CHECK(!achievements::has(anna.player(), "whatwasthat1"));
      game.run(200, 1);
      CHECK(achievements::has(anna.player(), "whatwasthat1"));
    }};

}  // namespace
}  // namespace lumquist::br_core
