/*
 * Checks the phase itself around noon, then the sky that a player sees: after a while, over two
 * days and after joining again.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_moon/kyr_moon.h"

namespace tarnwick::kyr_moon {
namespace {

const Test phases{
    "the moon's phase moves on at noon and is seen by all", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      set_time_of_day(0.4);
      const int before = get_moon_phase();
      set_time_of_day(0.6);
      SAME(get_moon_phase(), (before + 1) % MOON_PHASES);
      // Longer than the 8 seconds between two looks, so the new texture has been sent.
      anna.wait(9);
      const auto cell = [] {
        const int phase = get_moon_phase();
        return cat("kyr_moon_moon_phases.png^[sheet:4x2:", phase % 4, ",", phase / 4);
      };
      SAME(view(anna.player()).moon.texture, cell());
      view(anna.player()).moon.scale = 9;  // another module's
      for (int day = day_count(); day_count() < day + 2;) {
        const int evening = get_moon_phase();
        anna.wait(30, 5);
        // A phase that changed at midnight would be noticed in the first half of the day and fail
        // here.
        if (get_moon_phase() != evening) CHECK(time_of_day() > 0.5);
      }
      anna.wait(9);
      SAME(values(view(anna.player()).moon.texture, view(anna.player()).moon.scale), values(cell(), 9));
      anna.leave();
      anna.join("anna");
      // Joining again brings back the module's own scale.
      SAME(values(view(anna.player()).moon.texture, view(anna.player()).moon.scale), values(cell(), 3.75));
    }};

}  // namespace
}  // namespace tarnwick::kyr_moon
