/*
 * Places a comparator with inputs behind and beside it, lets time pass and reads the power in
 * front. A table covers both modes with signals, containers and signal nodes; further tests cover
 * repeaters at the side and the change of mode. Many waits are longer than a second, since
 * contents change without a signal and are found by the periodic check.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off", source = "corvels_torch:redstoneblock";

// Bare nodes with just the group that the comparator looks at.
void define() {
  engine::register_node(":try:chest", ItemDef{.groups = {{"container", 2}}});
  engine::register_node(":try:cauldron", ItemDef{.groups = {{"comparator_signal", 3}}});
}

const Test compares{
    "a comparator tells what is behind it; it can subtract what comes from the sides", [] {
      Circuit c(define);
      const Pos at = c.at, behind = at - Pos{0, 0, 1}, side = at + Pos{1, 0, 0}, front = at + Pos{0, 0, 1};
      c.put(front, {"kyr_core:stone"});
      // The power is read beyond a stone, so the comparator has to power the block in front and
      // not just a wire.
      c.put(front + Pos{0, 0, 1}, {wire});
      const auto fill = [](Pos pos) {
        inventory(pos).set_size("fuel", 1);
        inventory(pos).set("fuel", 1, "kyr_core:stick");
      };
      struct Row {
        const char* mode;
        Name behind;
        bool filled;
        Name side;
        bool sends;
      };
      for (const Row& row :
          std::initializer_list<Row>{
              {"comp", "air", false, source, false},
              {"comp", source, false, "air", true},
              {"comp", source, false, source, true},
              {"comp", "kyr_core:stone", false, "air", false},
              {"comp", "try:chest", false, "air", false},
              {"comp", "try:chest", true, "air", true},
              {"comp", "try:cauldron", false, "air", true},
              {"sub", "try:chest", true, "air", true},
              {"sub", "try:chest", true, source, false},
              {"sub", source, false, "try:cauldron", true},
              {"sub", "air", false, "air", false},
          }) {
        // The comparator goes in before its inputs, so a later signal or check has to light it,
        // not its placing.
        for (const Pos pos : {behind, side, at}) c.take(pos);
        c.wait(0.2);
        c.put(at, {cat("kyr_comparators:comparator_off_", row.mode), 0});
        c.put(behind, {row.behind});
        c.put(side, {row.side});
        if (row.filled) fill(behind);
        // Longer than the one-second check and the 0.1 delay of the output together.
        c.wait(1.5);
        const std::string what = cat(row.mode, " ", row.behind, " ", row.side, " ");
        SAME(values(what, is_power_on(front + Pos{0, 0, 1})), values(what, row.sends));
      }
      // Contents that go, and a container that goes with them.
      c.put(at, {"kyr_comparators:comparator_off_comp", 0});
      c.put(behind, {"try:chest"});
      fill(behind);
      c.wait(1.5);
      CHECK(is_power_on(at));
      inventory(behind).set("fuel", 1, {});
      c.wait(1.5);
      CHECK(is_power_off(at));
      fill(behind);
      c.wait(1.5);
      remove_node(behind);
      c.wait(1.5);
      CHECK(is_power_off(at) && is_power_off(front + Pos{0, 0, 1}));
    }};

const Test repeaters{
    "a comparator subtracts what a repeater sends into its side, when it sends it, and not what it sends past", [] {
      Circuit c;
      const Pos at = c.at, behind = at - Pos{0, 0, 1}, side = at + Pos{1, 0, 0}, front = at + Pos{0, 0, 1};
      c.put(at, {"kyr_comparators:comparator_off_sub", 0});
      c.put(front, {wire});
      const auto steps_with_power = [&](Pos behind_repeater) {
        int steps = 0;
        c.put(behind, {source});
        c.put(behind_repeater, {source});
        for (int i = 0; i < 15; ++i) {
          c.wait(0.1);
          steps += is_power_on(front);
        }
        c.take(behind);
        c.take(behind_repeater);
        c.wait(1.3);  // the next turn comes at another part of the second
        return steps;
      };
      // Facing 3 points to -x, into the comparator. The main input has power first and the
      // repeater sends later, so the front has power just in between, for 5 or 6 of the 15 steps.
      c.put(side, {"corvels_delayer:delayer_off_4", 3});
      // A turn lasts 1.5 + 1.3 = 2.8 seconds, which moves the one-second check by 0.8 each time.
      // Five turns meet it at five different points, and the count has to hold at each.
      for (int turn = 0; turn < 5; ++turn) {
        const int steps = steps_with_power(side + Pos{1, 0, 0});
        CHECK(steps == 5 || steps == 6);
      }
      c.take(side);
      // Facing 0 points to +z, past the comparator, so this signal takes nothing away.
      c.put(side, {"corvels_delayer:delayer_off_1", 0});
      CHECK(steps_with_power(side - Pos{0, 0, 1}) > 10);
    }};

const Test modes_change{
    "using a comparator changes its mode, which it follows within a second", [] {
      Circuit c(define);
      const Pos at = c.at;
      c.put(at, {"kyr_comparators:comparator_off_comp", 1});
      // For facing 1 the main input is at -x, and +z is a side.
      c.put(at - Pos{1, 0, 0}, {source});
      c.put(at + Pos{0, 0, 1}, {source});
      c.wait(1);
      Hand anna(c.game, "anna");
      anna.go(Vec(at) + Vec{2, -0.5, 0}).aim(at).place();
      // Just after the click it is still lit although the side has power, and it has kept its
      // facing 1.
      SAME(there(at), "kyr_comparators:comparator_on_sub 1");
      c.wait(1.2);
      SAME(there(at), "kyr_comparators:comparator_off_sub 1");
      SAME(node_drops(get_node(at)).front().to_text(), "kyr_comparators:comparator_off_comp");
    }};

}  // namespace
}  // namespace tarnwick::corvel
