/*
 * Follows one raid through its life: a single start out of two offered, two stages, completion, a
 * new start at the next try and the end once the player has gone. The handlers write to a shared
 * log, and a flag set by the test releases one stage at a time.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_events/kyr_events.h"

namespace tarnwick::kyr_events {
namespace {

struct State {
  std::string log;
  bool go = false;
};
PerGame<State> state;

const Test stages{
    "an event starts where no other one runs, goes through its stages and ends when everybody has left", [] {
      Game game("tarnwick", [] {
        register_node(":try:floor", {});
        register_event("raid",
            {
                .readable_name = "Raid",
                .max_stage = 2,
                .enable_bossbar = true,
                .exclusive_to_area = 128,
                .cond_start =
                    [] {
                      // The two places are 100 apart and the exclusive area is 128, so the second
                      // one is refused.
                      return running_events() ? std::vector<Start>() : std::vector<Start>{{{0, 9, 0}}, {{100, 9, 0}}};
                    },
                .on_start = [](Event&, Vec pos) { state->log += cat("start", pos, " "); },
                .cond_progress =
                    [](Event&) { return std::exchange(state->go, false) ? std::optional(next_stage) : std::nullopt; },
                .on_stage_begin = [](Event& event) { state->log += cat("stage", event.stage, " "); },
                .on_complete = [](Event&) { state->log += "done "; },
            });
      });
      Hand anna(game, "anna");
      force_node({0, 8, 0});
      set_node({0, 8, 0}, {"try:floor"});
      // An event with nobody within 64 is dropped in the step that starts it, so anna has to stand
      // here before the wait.
      anna.go({0, 9, 0});
      anna.wait(0.1);
      SAME(running_events(), 1);
      const auto shows = [&anna](const std::string& bar) {
        return std::ranges::any_of(hud_of(anna.player()), [&](const auto& element) {
          return element.second.content == bar;
        });
      };
      state->go = true;
      anna.wait(0.2);
      CHECK(shows("Raid: Wave 1 / 2"));
      // Stage 2 equals max_stage, so the next step completes the raid and its bar goes.
      state->go = true;
      anna.wait(0.3);
      CHECK(!shows("Raid: Wave 1 / 2"));
      SAME(state->log, "start(0,9,0) stage1 stage2 done ");
      anna.wait(10);
      SAME(running_events(), 1);
      anna.go({500, 9, 0});
      anna.wait(1);
      // Still running although anna is 500 away: loneliness is looked at only every ten seconds.
      SAME(running_events(), 1);
      anna.wait(10);
      // In the step that drops the raid, cond_start was asked first and still saw it running, so
      // no new one has taken its place.
      SAME(running_events(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_events
