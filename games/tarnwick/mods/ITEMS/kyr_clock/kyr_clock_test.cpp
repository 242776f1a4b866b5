/*
 * Holds three clocks in a player's hand and checks that their item follows the time of day,
 * already showing 0 just before midnight, while the count stays the same.
 */
#include "testing/meadow.h"
#include "kyr_clock/kyr_clock.h"

namespace tarnwick::kyr_clock {
namespace {

const Test clocks{
    "clocks in players' hands show the time, and new ones are right at once", [] {
      kyr_core::Meadow meadow;
      meadow.anna.holds("kyr_clock:clock 3");
      meadow.wait(0.2, 0.1);
      SAME(meadow.anna.player().wielded().to_text(), "kyr_clock:clock_32 3");
      set_time_of_day(0.995);
      meadow.wait(0.2, 0.1);
      SAME(meadow.anna.player().wielded().to_text(), "kyr_clock:clock_0 3");
      SAME(old_time(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_clock
