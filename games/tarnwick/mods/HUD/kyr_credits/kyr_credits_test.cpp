/*
 * Follows the logo's offset to measure how fast the credits roll, and compares the number of HUD
 * elements to see that they are gone.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_credits/kyr_credits.h"

namespace tarnwick::kyr_credits {
namespace {

const Test rolling{
    "the credits roll faster on request, end by themselves and can be skipped", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      anna.wait(1);
      const std::size_t before = hud_of(player).size();
      const auto logo = [&] {
        for (const auto& [_, e] : hud_of(player))
          if (e.content == "dunvale_logo.png") return e.offset_y;
        return 0.0;
      };
      anna.keys({Key::sneak});
      show(player);
      // A second call mustn't add anything or start again.
      show(player);
      anna.wait(0.1);
      // Sneak is held, yet the first step still scrolls; the second one closes.
      SAME(logo(), 299);
      anna.wait(0.1);
      SAME(hud_of(player).size(), before);

      show(player);
      anna.keys({Key::aux1}).wait(0.1);
      anna.keys({Key::jump}).wait(0.1);
      anna.keys({Key::jump, Key::aux1}).wait(0.1);
      // Aux1 alone, jump alone, then both.
      SAME(logo(), 300 - 1 - 3 - 8);
      anna.wait(150);
      SAME(hud_of(player).size(), before);
    }};

}  // namespace
}  // namespace tarnwick::kyr_credits
