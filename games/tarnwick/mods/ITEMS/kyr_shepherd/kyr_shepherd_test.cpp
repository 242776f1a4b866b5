/*
 * Takes a player with a staff beside a sheep through two dates and two times of day, and reads the
 * flag to see that both must fit.
 */
#include "engine/base/clock_state.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_shepherd {
namespace {

const Test midnight{
    "at midnight a staff and a sheep brighten the sky, but only in the last days of the year", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      anna.go(pos).holds("kyr_shepherd:shepherd_staff");
      add_entity(Vec(pos) + Vec{1, 0, 0}, "mobs_yrm:sheep");
      // The wait lets a game step see the new time before the flag is read.
      const auto special = [&](double time) {
        set_time_of_day(time);
        anna.wait(0.2);
        return anna.player().meta().whole("kyr_shepherd:special") == 1;
      };
      constexpr std::int64_t midsummer = 1'718'884'800, day = 86400;
      constexpr int to_christmas = 187;
      set_wall_time(midsummer);
      CHECK(!special(0.01) && !special(0));
      set_wall_time(midsummer + to_christmas * day);
      CHECK(!special(0.01) && special(0));
      // Outlasts the 45 bright seconds; 0.01 lies outside the window, so nothing brightens the sky
      // again.
      anna.wait(45.2);
      SAME(special(0.01), false);
    }};

}  // namespace
}  // namespace tarnwick::kyr_shepherd
