/*
 * Checks the lifetimes of tagged sounds and how they are stopped, in games that have levels and
 * one player. The first test drives the passes by hand and compares what is left of two sounds
 * after certain numbers of them. The second calls the functions for playing and stopping directly
 * and looks at the lists they leave behind. The last goes through chat commands to a level and
 * asks what the player hears there.
 */
#include "testing/levels.h"
#include "zadevarur/br_core.h"
#include "zadevarur/core/sounds.h"

namespace lumquist::br_core {
namespace {

const Test lifetimes{
    "sounds of levels fade in, fade out and end after their time", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      const Player player = anna.player();
      CHECK(!sound_get_tag("try", player));
      sound_play("try", player, {.name = "long", .level = 0, .gain = 0.4, .fade = 0.02, .time = 8});
      sound_play("short", player, {.name = "short", .level = 0});
      const auto left = [&](const char* tag) { return sound_get_tag(tag, player)->size(); };
      struct {
        int passes;
        std::size_t longs, shorts;
        bool fading;
      } cases[] = {
          {1, 1, 1, false}, {2, 1, 0, false}, {6, 1, 0, false}, {7, 1, 0, true}, {8, 1, 0, true}, {9, 0, 0, false}};
      int passed = 0;
      for (const auto& c : cases) {
        // The first step fills up the second, and the small one after it runs the pass.
        for (; passed < c.passes; ++passed) {  // one pass
          game.step(1);
          game.step(0.01);
        }
        CHECK(left("try") == c.longs && left("short") == c.shorts);
        if (c.longs) CHECK(sound_get_tag("try", player)->front().fading == c.fading);
      }
    }};

const Test stops{
    "tags are stopped, faded or replaced, and end with their level", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      const Player player = anna.player();
      const auto sounds = [&](const char* tag) -> const std::vector<RunningSound>& {
        return *sound_get_tag(tag, player);
      };
      const TaggedSoundSpec plain{.name = "try"}, fading{.name = "try", .fade = 0.5, .time = 9, .single_sound = true};
      sound_play("a", player, plain);
      sound_play("a", player, plain);
      // A spec with a fade leaves both sounds in the list; the call without a spec then removes
      // them.
      sound_stop_tag("a", player, &fading);
      CHECK(sounds("a").size() == 2 && sounds("a")[0].fading && sounds("a")[1].fading);
      sound_stop_tag("a", player);
      CHECK(sounds("a").empty());
      sound_play("a", player, plain);
      sound_play("a", player, fading);
      CHECK(sounds("a").size() == 2 && sounds("a")[0].fading && !sounds("a")[1].fading);
      sound_play("b", player, {.name = "try", .level = 5, .time = 9});
      // Both "a" sounds belong to level 0, the default, and stop when it is left; "b" belongs to
      // level 5 and goes on.
      on_changed_level(player, 0, 12);
      CHECK(sounds("a").empty() && sounds("b").size() == 1);
    }};

const Test pools{
    "one hears the water drip at the pools, though it begins softly", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      for (const char* line : {"wait 1", "say /level 37", "wait 3"}) anna.line(line);
      CHECK(contains(anna.line("heard"), "dripping water"));
    }};

}  // namespace
}  // namespace lumquist::br_core
