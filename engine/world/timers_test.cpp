/*
 * Runs node timers in a small world, advancing the clocks by 0.1 s a step, and compares what the
 * handlers wrote down. They append to one string kept per game, and reading it empties it, so a
 * check covers what has happened since the last reading. Both positions lie in block (0,0,0),
 * which is put to sleep and woken by hand here. The expected times follow from counting steps.
 */
#include "engine/base/clock_state.h"
#include "engine/base/per_game.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

constexpr Pos here{0, 0, 0}, there{1, 0, 0};

struct State {
  std::string seen;
};
PerGame<State> state;

// Notes when a timer runs out, with the time that has passed; the answer says whether it runs again.
template <bool again> ItemDef timed() {
  return {
      .on_timer =
          [](Pos pos, double elapsed) {
            state->seen += cat(pos, " after ", elapsed, "; ");
            return again;
          },
  };
}
std::string seen() { return std::exchange(state->seen, ""); }

// As the server does it.
void wake(bool yes) {
  Block& block = *find_block({0, 0, 0});
  const double asleep = block.last_active < 0 ? 0 : exact_world_age() - block.last_active;
  if (!yes) {
    block_sleeps(block);
    block.last_active = exact_world_age();
  }
  // Active first, because block_woke queues timers just for an active block.
  block.active = yes;
  if (yes) block_woke(block, asleep);
}
void run(int steps) {
  for (; steps > 0; --steps) {
    advance_clocks(0.1);
    run_timers();
  }
}

struct TimerWorld : SmallWorld {
  explicit TimerWorld(void (*define)()) : SmallWorld(define) {
    start_clocks({});
    wake(true);
  }
};

const Test due{
    "timers run out in the order of their due times, to the microsecond", [] {
      TimerWorld world([] { register_node("a:once", timed<false>()), register_node("a:again", timed<true>()); });
      set_node(here, {"a:once"});
      set_node(there, {"a:again"});
      start_timer(here, 1);
      // Due at 0.3 s and, since its handler answers true, again at 1.3 s; the timer at `here`
      // comes due between them, at 1 s.
      set_timer(there, 1, 0.7);
      run(2);
      SAME(seen(), "");
      SAME(timer_at(there)->elapsed, 0.9);
      run(1);
      SAME(seen(), "(1,0,0) after 1; ");
      run(6);
      SAME(seen(), "");
      run(1);
      SAME(seen(), "(0,0,0) after 1; ");
      CHECK(!timer_at(here));
      run(3);
      SAME(seen(), "(1,0,0) after 1; ");
      stop_timer(there);
      run(20);
      SAME(seen(), "");

      // Both come due within the third step, 0.21 before 0.25 although it was started later. The
      // handlers get the 0.3 s that have really passed, not the timeouts.
      start_timer(there, 0.25);
      start_timer(here, 0.21);
      run(3);
      SAME(seen(), "(0,0,0) after 0.3; (1,0,0) after 0.3; ");
    }};

const Test kept{
    "a swap keeps the timer, a full write ends it, one started while the node is made survives", [] {
      TimerWorld world([] {
        register_node("a:old", timed<false>());
        register_node("a:new", timed<false>());
        ItemDef starts = timed<false>();
        starts.on_construct = [](Pos pos) { start_timer(pos, 0.2); };
        starts.on_destruct = [](Pos pos) { state->seen += timer_at(pos) ? "runs; " : "gone; "; };
        register_node("a:starts", starts);
      });
      set_node(here, {"a:old"});
      start_timer(here, 0.2);
      swap_node(here, {"a:new"});
      run(2);
      SAME(seen(), "(0,0,0) after 0.2; ");
      start_timer(here, 0.2);
      set_node(here, {"a:starts"});
      run(1);
      // Replaces the timer one step into its 0.2 s. The old queue entry comes due a step later,
      // but its number no longer matches, so the handler runs once, a step after that.
      set_node(here, {"a:starts"});
      run(2);
      SAME(seen(), "runs; (0,0,0) after 0.2; ");
    }};

const Test own{
    "a timer that its handler starts anew stands, and waits for the next step however short it is", [] {
      TimerWorld world([] {
        register_node("a:short", ItemDef{.on_timer = [](Pos pos, double) {
          state->seen += "short; ";
          // Due at once, but run_timers has already collected what it runs in this step. The
          // answer true doesn't bring back the old timeout of 0.1 s, since a timer stands by then.
          start_timer(pos, 0);
          return true;
        }});
        register_node("a:other",
            ItemDef{
                .on_timer =
                    [](Pos pos, double) {
                      state->seen += "other; ";
                      set_node(pos, {"a:short"});
                      return true;
                    },
            });
      });
      set_node(here, {"a:short"});
      start_timer(here, 5);
      start_timer(here, 0.1);
      run(2);
      SAME(seen(), "short; short; ");
      SAME(timer_at(here)->timeout, 0);
    }};

const Test asleep{
    "a block that wakes hands over the time asleep in one call", [] {
      TimerWorld world([] { register_node("a:furnace", timed<true>()); });
      set_nodes({here, there}, {"a:furnace"});
      start_timer(here, 1);
      run(4);
      wake(false);
      const auto stored = unpack_block({0, 0, 0}, pack_block(*find_block({0, 0, 0})));
      // 0.4 s had run, so the start lies 400,000 microseconds before the moment of falling asleep.
      SAME(stored->timers.begin()->second.started, -400'000);
      run(50);
      start_timer(there, 2);  // somebody builds far away
      run(10);
      SAME(seen(), "");
      SAME(timer_at(here)->elapsed, 6.4);
      SAME(timer_at(there)->elapsed, 1);
      // `here` now has 6.4 s on a timeout of 1 s and runs out in the next step, once for the whole
      // time. `there` has 1 s of its 2 s and needs ten more steps.
      wake(true);
      run(1);
      SAME(seen(), "(0,0,0) after 6.5; ");
      run(9);
      SAME(seen(), "(1,0,0) after 2; ");
      run(1);
      SAME(seen(), "(0,0,0) after 1; ");
    }};

const Test silent{
    "a node without a handler may have a timer; it only marks time", [] {
      TimerWorld world([] { register_node("a:hopper", ItemDef{}); });
      set_node(here, {"a:hopper"});
      start_timer(here, 0.2);
      run(1);
      CHECK(timer_at(here));
      run(1);
      // run_out erases the timer before it looks for a handler.
      CHECK(!timer_at(here));
    }};

}  // namespace
}  // namespace engine
