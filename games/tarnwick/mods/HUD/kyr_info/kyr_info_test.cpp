/*
 * Plays the debug display and its two commands through a player's chat. The first test moves the
 * player about and reads the text off the HUD; the second sends levels inside and outside the
 * ranges and compares the answers.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_info/kyr_info.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_info {
namespace {

const Test lines{
    "the debug display shows as many lines as its level says", [] {
      Game game("tarnwick", [] {
        register_debug_field("Always", {}, [](Player, Vec) { return std::string("here"); });
      });
      Hand anna(game, "anna");
      // The wait is longer than the 0.63 seconds between refreshes. The text colour tells the main
      // element from its shadow, which has the same content.
      const auto shown = [&] {
        anna.wait(0.7);
        for (const auto& [_, e] : hud_of(anna.player()))
          if (e.number == 0xCCCAC0) return e.content;
        return std::string("none");
      };
      force_node({3, 9, 4});
      anna.go({3, 9, 4});
      SAME(shown(), "Always: here\n");
      anna.say("/whereami 1");
      SAME(shown(), "Location: Overworld: x:3.0 y:9.0 z:4.0\nAlways: here\n");
      anna.say("/debug 4");
      CHECK(shown().starts_with("Node feet: air p1:"));
      anna.go({0, kyr_vars::vars().mg_nether_min + 41, 0});
      // 2.7 becomes level 2, which still includes the Location line of level 1.
      anna.say("/debug 2.7");
      CHECK(contains(shown(), "Nether: x:0.0 y:41."));
    }};

const Test commands{
    "levels out of range are refused, and the present one is told", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr struct {
        const char *line, *answer;
      } table[] = {
          {"/debug 3", "Debug bit mask set to 3"},
          {"/debug 5", "Current bitmask: 3"},
          {"/debug", "Debug bitmask is 3"},
          {"/whereami -1", "Current bitmask: 3"},
          {"/whereami", "Location bitmask is 3"},
          {"/debug abc", "Debug bit mask set to 0"},
          {"/debug -1", "Debug bit mask set to -1"},
      };
      // The rows build on one another: the refused 5 leaves the 3 of the first row in place, and
      // whereami reports that same 3.
      for (const auto& [line, answer] : table) SAME(anna.say(line), answer);
      const std::string told = plain_text(join(anna.told(), "\n"));
      CHECK(contains(told, "Error! Possible values are integer numbers from -1 to 4"));
      CHECK(contains(told, "Error! Possible values are integer numbers from 0 to 1"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_info
