/*
 * Drives the music module through scripted players and counts the pieces that play for anna as
 * lasting effects. The first test sets the clock by hand and follows the one piece of a day: none
 * in the evening, one in the morning, and what silences it or lets it start again. The second
 * reads the chat replies to see who may switch the music of somebody else.
 */
#include "engine/client/records.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace tarnwick::kyr_music {
namespace {

const Test days{
    "one piece a day, by day, for who wants it", [] {
      // With time_speed 0 the clock stays where set_time_of_day puts it, so the waits below can't
      // drift into another part of the day.
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"time_speed", "0"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      const auto playing = [&] {
        int count = 0;
        for (const auto& effect : lasting_effects(anna.player())) count += contains(effect_text(*effect), "kyr_music_");
        return count;
      };
      set_time_of_day(0.8);
      anna.wait(16);
      SAME(playing(), 0);
      set_time_of_day(0.3);
      anna.wait(11);
      SAME(playing(), 1);
      // Empties what anna was told so far, so that only the reply to /music is compared.
      anna.told();
      anna.say("/music");
      SAME(playing(), 0);
      SAME(plain_text(join(anna.told(), "|")), "Set music for anna to: off");
      anna.say("/music on");
      anna.wait(8);
      SAME(playing(), 0);  // not again on this day
      // After joining again the same day counts anew, and a piece starts within 8 seconds.
      anna.leave();
      anna.join("anna");
      anna.wait(8);
      SAME(playing(), 1);
      anna.player().set_pos({0, -29000, 0});  // nothing is there yet
      anna.wait(8);
      SAME(playing(), 0);
    }};

const Test others{
    "only who may debug switches the music of others", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .server = true,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand berta(game, "berta"), anna(game, "anna");
      set_privileges("anna", {"interact"});
      const auto say = [&](const char* line) {
        anna.told();
        anna.say(line);
        return plain_text(join(anna.told(), "|"));
      };
      SAME(say("/music off berta"),
          "You need the debug privilege in order to turn in-game music on or off for somebody else!");
      set_privileges("anna", {"debug"});
      SAME(say("/music off berta"), "Set music for berta to: off");
      SAME(say("/music off carla"), "Could not find player carla!");
      // The choice is kept in the metadata of berta, not of anna who typed the command.
      CHECK(find_player("berta").meta().has("kyr_music:disable"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_music
