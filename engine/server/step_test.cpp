/*
 * Pins the order of work within one server step by letting hooks, callbacks and nodes write to a
 * shared diary. A first step runs with the hooks in place, and reading the diary then drops its
 * notes. After that a timer, a delayed call, an area request, an entity, water and a key press are
 * queued, so that one more step must report them all in a fixed sequence.
 */
#include "engine/client/chat.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/testing/games/proving/mods/CORE/diary/diary.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

using proving::diary::note, proving::diary::read;

// The flat map's ground level is 8 by default, so ann stands in the thorns on top of the page.
constexpr Pos page{0, 8, 0}, thorns{0, 9, 0};

GameOptions small_range() {
  return {
      .game = "proving",
      .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
  };
}

const Test order{
    "everything in a step has its place", [] {
      // Both the 1 s timer and the 0.5 s call fall due within the single step of 1 s.
      Game game(small_range());
      force_node(page);
      Hand hand(game, "ann");
      hand.go(thorns);
      set_node(page, {"diary:page"});
      set_node(thorns, {"diary:thorns"});
      on_health_change.observers.add([] { note("node damage"); });
      on_press.add([] { note("key"); });
      on_step.add([] { note("first callback"); });
      on_step.add([] { note("second callback"); });
      on_liquids.add([] { note("liquids"); });
      game.step(1);
      read();

      start_timer(page, 1);
      after(0.5, [] { note("delayed call"); });
      emerge(page, page, [](Pos, Emerged, int) { note("area request"); });
      add_entity(thorns, "diary:writer");
      set_node({3, 9, 0}, {"ground:water"});
      hand.keys({Key::zoom});
      SAME(read(), "entity wakes after 0");
      game.step(1);
      SAME(read(),
          "node damage, area request, timer after 1, delayed call, key, walked over, first callback, second "
          "callback, periodic action, liquids, entity step");
    }};

}  // namespace
}  // namespace engine
