/*
 * Writes armour points straight into a player's metadata, lets the game run for 0.3 seconds and
 * then reads the bar's state.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "hudbars/hudbars.h"

namespace tarnwick::kyr_hbarmor {
namespace {

const Test shown{
    "the bar of armour follows its points, up to 20, and is hidden without any", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr struct {
        int points;
        const char* bar;
      } table[] = {{0, "hidden"}, {3, "3"}, {25, "20"}, {-4, "hidden"}};
      // 25 points are cut to 20, and -4 hides the bar just as 0 does.
      for (const auto& [points, bar] : table) {
        anna.player().meta().set("kyr_armor:armor_points", points);
        anna.wait(0.3);
        const hb::BarState state = *hb::get_hudbar_state(anna.player(), "armor");
        SAME(state.hidden ? "hidden" : cat(state.value), bar);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_hbarmor
