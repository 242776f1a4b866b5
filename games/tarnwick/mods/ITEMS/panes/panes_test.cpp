/*
 * Builds up one crossing step by step around a red pane and checks the name and byte of that
 * middle pane after each placement. The rows depend on each other, since every bar stays in place
 * for the next. Digging one bar then has to bring the flat form back.
 */
#include "testing/meadow.h"

namespace tarnwick::panes {
namespace {

const Test forms{
    "panes stand flat in rows and at ends, and have arms at corners and crossings", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(Vec(at) + Vec{0, 0, -3});
      struct Row {
        Pos pos;
        Name item;
        const char* middle;
      };
      const auto middle = [&] { return cat(get_node(at).name, " ", int{get_node(at).byte}); };
      for (const Row& row : {Row{{0, 0, 0}, "panes:pane_red_flat", "panes:pane_red_flat 0"},
               Row{{0, 0, 1}, "panes:bar_flat", "panes:pane_red_flat 1"},
               Row{{0, 0, -1}, "panes:bar_flat", "panes:pane_red_flat 3"},
               Row{{1, 0, 0}, "panes:bar_flat", "panes:pane_red 0"}}) {
        anna.holds(row.item).aim(at + row.pos.below(), {0, 1, 0}).place();
        SAME(middle(), row.middle);
      }
      // The middle post and three arms.
      SAME(node_boxes(at).size(), 4u);
      anna.aim(at + Pos{1, 0, 0}).dig_now();
      SAME(middle(), "panes:pane_red_flat 3");
      CHECK(node_drops(get_node(at)).empty());
      SAME(resolve("panes:bar_15").text(), "panes:bar_flat");
    }};

}  // namespace
}  // namespace tarnwick::panes
