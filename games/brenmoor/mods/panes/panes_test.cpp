/*
 * Builds up a crossing step by step, comparing the name and byte of the middle pane each time,
 * then digs two neighbours away until it has to stand flat again.
 */
#include "testing/meadow.h"

namespace brenmoor::panes {
namespace {

const Test forms{
    "panes stand flat in rows and at ends, and have arms at corners and crossings", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(Vec(at) + Vec{0, 0, -2});
      const auto middle = [&] { return cat(get_node(at).name, " ", int{get_node(at).byte}); };
      struct Row {
        Pos side;
        Name item;
        const char* middle;
      };
      for (const Row& row :
          {Row{{0, 0, 0}, "panes:pane_flat", "panes:pane_flat 0"}, Row{{-1, 0, 0}, "walls:cobble", "panes:pane_flat 0"},
              Row{{1, 0, 0}, "default:wood", "panes:pane_flat 0"}, Row{{0, 0, 1}, "panes:bar_flat", "panes:pane 0"}}) {
        anna.holds(row.item).aim(at + row.side.below(), {0, 1, 0}).place();
        SAME(middle(), row.middle);
      }
      SAME(node_boxes(at).size(), 4u);
      SAME(int{get_node(at + Pos{0, 0, 1}).byte}, 3);
      dig_at(at + Pos{-1, 0, 0}, anna.player());
      // The wood at x + 1 and the bar at z + 1 are left, a corner, so the arms stay.
      SAME(middle(), "panes:pane 0");
      dig_at(at + Pos{1, 0, 0}, anna.player());
      // With just the bar at z + 1 left the pane is flat again, now with byte 1 where the row
      // along x gave 0.
      SAME(middle(), "panes:pane_flat 1");
      SAME(resolve("panes:pane_5"), "panes:pane_flat");
      CHECK(find_item("panes:door_steel_bar_a") && find_item("panes:trapdoor_steel_bar_open"));
    }};

}  // namespace
}  // namespace brenmoor::panes
