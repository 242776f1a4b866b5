/*
 * Plays one player through setting, replacing, expiry and death, and after each wait compares the
 * visible texts with one expected string. Time adds up from step to step, so a changed wait shifts
 * what the later checks see.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_title/kyr_title.h"

namespace tarnwick::kyr_title {
namespace {

std::string shown(Player player) {
  std::string text;
  for (const auto& [_, e] : hud_of(player))
    if (e.z_index == 100 && e.size_x >= 1 && !e.content.empty())
      text += cat(e.content, " ", e.size_x, " ", e.style, ", ");
  return text;
}

const Test time{
    "a text stays for its time, anew with each one, and goes with its player's death", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      CHECK(set(player, "title", {.text = "first", .stay = 60, .italic = true}));
      CHECK(!set(player, "title", {.text = "purple", .color = "purple"}));
      anna.wait(2);
      SAME(shown(player), "first 7 2, ");
      set(player, "title", {.text = "second", .color = "#123456"});
      // Without a stay of its own the second text takes the default 70 ticks, 3.5 s: there after 3
      // s, gone after 3.7.
      anna.wait(3);
      SAME(shown(player), "second 7 0, ");
      anna.wait(0.7);
      SAME(shown(player), "");
      anna.say("/title_all_styles hello");
      anna.wait(29);
      SAME(shown(player), "hello 7 0, hello 4 1, hello 1 2, ");
      Player(player).set_health(0);
      SAME(shown(player), "");
    }};

}  // namespace
}  // namespace tarnwick::kyr_title
