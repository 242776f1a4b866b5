/*
 * Checks where bars stand, how long they are, what text they carry and when breath is hidden. Each
 * test starts a game of its own, mostly with a player called anna, and reads the elements on her
 * screen or the stored state. Settings are given before the game starts, because the bars read
 * them into state kept for each game.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "hudbars/hudbars.h"

namespace tarnwick::hb {
namespace {

// Finds the bar itself: init_hudbar gives its name to that element and not to the background, icon
// or text.
const HudElement* element(Player player, const std::string& name) {
  for (const auto& [id, e] : hud_of(player))
    if (e.name == name) return &e;
  return nullptr;
}
std::string place(Player player, const std::string& name) {
  const HudElement* e = element(player, name);
  // A missing bar yields "none", so a comparison fails with a readable text instead of a null
  // pointer.
  return e ? cat(e->offset_x, ",", e->offset_y) : "none";
}

Game with_settings(std::map<std::string, std::string> settings) {
  // Inserting doesn't overwrite, so a test can set these two itself.
  settings.insert({{"mg_name", "flat"}, {"active_block_range", "1"}});
  return Game(GameOptions{.game = "tarnwick", .settings = settings, .pass_errors_on = true});
}

const Test places{
    "bars stand in their slots, and lower in creative worlds", [] {
      {
        Game game("tarnwick");
        Hand anna(game, "anna");
        const Player player = anna.player();
        std::string places;
        for (const char* bar : {"health", "hunger", "armor", "breath", "absorption"})
          places += place(player, bar) + " ";
        // Health and hunger share the first row, armor and breath the one 28 higher. Absorption
        // has no fixed slot and gets 6, the fourth row on the left: -110 - 3 * 28 = -194.
        SAME(places, "-258,-110 234,-110 -258,-138 234,-138 -258,-194 ");
      }
      {
        Game game = with_settings({{"creative_mode", "true"}});
        Hand anna(game, "anna");
        // In creative mode the 20 pixels for experience aren't added.
        SAME(place(anna.player(), "health"), "-258,-90");
      }
      // The sorting swaps the usual sides: breath, which grows to the left, goes to slot 0 at -42,
      // and health to slot 1 at 16. The unknown bar type has to fall back to the default and be
      // logged.
      Game game = with_settings({{"hudbars_sorting", "breath=0 health=1"}, {"hudbars_bar_type", "lines"}});
      Hand anna(game, "anna");
      SAME(cat(place(anna.player(), "breath"), " ", place(anna.player(), "health")), "-42,-110 16,-110");
      bool told = false;
      for (const LogLine& line : log_lines())
        told |= line.text == "[hudbars] Invalid value for hudbars_bar_type! Using default value (statbar_modern).";
      CHECK(told);
    }};

const Test lengths{
    "a bar has the length of its value, and none that is hidden", [] {
      Game game("tarnwick", [] {
        register_hudbar("try", {.icon = "try.png", .bgicon = "back.png", .default_start_hidden = true});
      });
      Hand anna(game, "anna");
      const Player player = anna.player();
      constexpr struct {
        double value, max;
        int length;
      } table[] = {{7, 20, 7}, {1, 3, 7}, {-1, 3, -7}, {5, 0, 0}};
      for (const auto& [value, max, length] : table) SAME(value_to_barlength(value, max), length);
      // An empty change is true even for no player and no bar; with something to change, or to set
      // up, the answer is false.
      CHECK(change_hudbar({}, "none", {}) && !change_hudbar(player, "none", {.value = 1}) && !init_hudbar({}, "try"));
      // The bar is registered but not yet set up for this player, which counts as having none.
      CHECK(!hide_hudbar(player, "try"));
      CHECK(init_hudbar(player, "try"));
      // The change is taken while the bar is hidden, so its length stays 0 until it is shown. Then
      // 5 of 10 gives 10 out of 20.
      CHECK(change_hudbar(player, "try", {.value = 5, .max = 10}));
      SAME(element(player, "try")->number, 0);
      CHECK(unhide_hudbar(player, "try"));
      SAME(cat(element(player, "try")->number, " ", element(player, "try")->item), "10 20");
      CHECK(hide_hudbar(player, "try"));
      SAME(cat(element(player, "try")->number, " ", element(player, "try")->item), "0 0");
      // Hiding clears what is drawn, not the stored value.
      SAME(get_hudbar_state(player, "try")->value, 5);
    }};

const Test texts{
    "a bar in one piece has a text, which follows it", [] {
      Game game = with_settings({{"hudbars_bar_type", "progress_bar"}});
      Hand anna(game, "anna");
      const Player player = anna.player();
      // Counts elements by their text, so a text left behind or drawn twice would show up as well.
      const auto shown = [&](const std::string& text) {
        return std::ranges::count_if(hud_of(player), [&](const auto& e) {
          return plain_text(e.second.content) == text;
        });
      };
      SAME(shown("Health: 20/20"), 1);
      SAME(element(player, "health")->number, 160);
      // The copy is there because player is const. No wait is needed, as the health bar follows
      // the change itself and not the tick.
      Player(player).set_health(7);
      SAME(shown("Health: 7/20"), 1);
      // 7 / 20 * 160 = 56.
      SAME(element(player, "health")->number, 56);
      change_hudbar(player, "health", {.label = "Life"});
      SAME(shown("Life: 7/20"), 1);
      hide_hudbar(player, "health");
      SAME(shown("Life: 7/20"), 0);
    }};

const Test breath{
    "breath is shown while it is short, and nothing where nobody gets hurt", [] {
      {
        Game game("tarnwick");
        Hand anna(game, "anna");
        Player player = anna.player();
        CHECK(get_hudbar_state(player, "breath")->hidden);
        player.set_breath(4);
        // Breath is looked at only on a tick, so the game has to run for longer than the 0.1
        // seconds of the default one.
        anna.wait(0.3);
        CHECK(!get_hudbar_state(player, "breath")->hidden);
        player.set_breath(10);
        anna.wait(0.3);
        CHECK(get_hudbar_state(player, "breath")->hidden);
      }
      // The bars are registered even without damage, because forcing them is the default. So there
      // is a state to read, and it must say hidden.
      Game game = with_settings({{"enable_damage", "false"}});
      Hand anna(game, "anna");
      anna.wait(0.3);
      CHECK(get_hudbar_state(anna.player(), "health")->hidden && get_hudbar_state(anna.player(), "breath")->hidden);
    }};

}  // namespace
}  // namespace tarnwick::hb
