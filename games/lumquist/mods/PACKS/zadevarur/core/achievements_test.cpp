/*
 * Plays through the photo album as a player meets it: visiting levels earns achievements, and some
 * of them show up as photos on the screen. The tests steer a player by chat commands and let game
 * time pass between the checks, so the lengths of the runs are part of what is tested. They look
 * at both ends, the achievements that are recorded and the HUD elements or the form that show
 * them.
 */
#include "testing/levels.h"
#include "zadevarur/br_core.h"
#include "zadevarur/core/achievements.h"
#include "zadevarur/core/inventory.h"

namespace lumquist::br_core {
namespace {

// Counts by the prefix of the element's name, so other HUD elements don't disturb the result.
int photos_seen(Player player) {
  int count = 0;
  for (const auto& [_, element] : hud_of(player)) count += element.name.starts_with("photo: ");
  return count;
}

const Test photos{
    "photos of secret levels are earned and shown one after the other", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      const Player player = anna.player();
      CHECK(achievements::has(player, "level 0 visit"));
      CHECK(!achievements::has(player, "level 45 visit") && !achievements::has(player, "level 180 visit"));
      anna.say("/level 12");
      anna.say("/level 45");
      // The achievement is there before its photo: after 2.8 s none is shown, after 3.2 s there is
      // one.
      game.run(2.8);
      CHECK(achievements::has(player, "level 45 visit") && photos_seen(player) == 0);
      game.run(0.4);
      SAME(photos_seen(player), 1);
      anna.say("/level 180");
      game.run(1);
      anna.say("/level 0");
      game.run(0.2);
      CHECK(achievements::has(player, "Rebirth"));  // one may stop for the evening right here
      game.run(2);
      CHECK(photos_seen(player) >= 2);
      const auto sorted = achievements::get_sorted(player);
      // The list runs from the oldest to the newest, so the last one earned is at its end.
      SAME(sorted.back().name, "Rebirth");
      SAME(sorted[sorted.size() - 2].name, "level 180 visit");
      game.run(8);
      SAME(photos_seen(player), 2);
      game.run(22);
      SAME(photos_seen(player), 0);
      // Earning the same one a second time answers false.
      CHECK(!achievements::achieve(player, "Rebirth"));
    }};

const Test waiting{
    "who waits or walks looks up for a photo, which would be gone when they look again", [] {
      for (const char* line : {"walk 250 50", "wait 30"}) {
        Game game(with_levels());
        Hand anna(game, "anna");
        game.run(0.5);
        anna.say("/level 180");
        CHECK(contains(anna.line(line), "stopped by \"photo: level 180\""));
        // The photo has stopped the first line already, so a wait of the full 30 s now ends
        // undisturbed.
        SAME(anna.line("wait 30"), "waited 30 s");
      }
    }};

const Test refusals{
    "a photo may refuse to be taken", [] {
      Game game(with_levels({}, [] {
        // An on_achieve that answers true refuses the photo, and nothing is recorded.
        achievements::register_achievement({.name = "never", .show_image = true, .on_achieve = [] { return true; }});
        achievements::register_achievement({.name = "nobody"});
      }));
      const Player anna = Hand(game, "anna").player();
      for (const char* name : {"never", "nobody", "unknown"})
        CHECK(!achievements::achieve(anna, name) && !achievements::has(anna, name));
    }};

const Test album{
    "the album is the inventory, but not in creative mode", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(2.5);
      const std::string form = anna.form();
      // update_player_formspec hands out exactly this form to those who aren't in creative mode.
      CHECK(form == achievements::get_formspec(anna.player()));
      for (const char* part :
          {"image[11.2,0.645;1.5,1.86;", "image[1,2.795;", "list[current_player;main;6.5,10.5;6,1;0]"})
        CHECK(contains(form, part));
      set_creative(anna.player(), true);
      game.run(2.5);
      CHECK(contains(anna.form(), "craftpreview"));
      anna.press("openachievements");
      SAME(anna.form_name(), "achievements");
    }};

}  // namespace
}  // namespace lumquist::br_core
