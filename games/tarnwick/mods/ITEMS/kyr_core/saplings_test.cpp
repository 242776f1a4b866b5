/*
 * Checks how saplings grow, from planting by a player to the finished tree. One test lets the
 * world's own timers do the work, while the table of soils and roofs and the test in the dark call
 * grow_sapling directly, so that each call is one visit. The last two set "last_gametime" back to
 * feign days that have passed, and the final one also sends the player away and back so that the
 * land is loaded anew.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_core {
namespace {

const Test by_itself{
    "a sapling that somebody plants in the light becomes a tree", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      // Two saplings are in hand: one goes onto the meadow, and the other must still be there
      // after the try on sand.
      meadow.anna.holds("kyr_core:sapling 2").aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at), "kyr_core:sapling");
      const Pos sand = at + Pos{2, -1, 2};
      set_node(sand, {"kyr_core:sand"});
      meadow.anna.aim(sand, {0, 1, 0}).place();
      SAME(meadow.anna.player().wielded().to_text(), "kyr_core:sapling");  // it refuses sand
      // An interval of 25 and a chance of 2 make a visit about every 50, so 500 leaves time for
      // some ten visits where three are enough.
      meadow.wait(25 * 2 * 10, 5);
      SAME(node_name(at), "kyr_core:tree");
    }};

void define() {
  // A rating of 1 feeds an oak but not an acacia, which needs 2.
  register_node(":try:field", ItemDef{.groups = {{"soil_sapling", 1}}});
  // Glass is in none of the groups that give way, yet lets the light through, so a failure under
  // it is due to room and not to darkness.
  register_node(":try:glass", ItemDef{.light_passes = true, .sunlight_passes = true});
}

const Test room{
    "saplings need their soil, their number and room; those without room stay for good", [] {
      // The roof heights probe the limits: a birch needs 6 clear layers, so glass at 6 stops it
      // and glass at 7 doesn't. Leaves at 4 are within the oak's 5 but give way.
      struct Row {
        Name sapling;
        int count;
        Name soil, roof;
        int roof_height;
        Name becomes;
      } rows[] = {
          {"kyr_core:sapling", 1, "kyr_core:dirt", "air", 1, "kyr_core:tree"},
          {"kyr_core:sapling", 1, "try:field", "kyr_core:leaves", 4, "kyr_core:tree"},
          {"kyr_core:birchsapling", 1, "kyr_core:dirt", "try:glass", 6, "kyr_core:birchsapling"},
          {"kyr_core:birchsapling", 1, "kyr_core:dirt", "try:glass", 7, "kyr_core:birchtree"},
          {"kyr_core:acaciasapling", 1, "try:field", "air", 1, "kyr_core:acaciasapling"},
          {"kyr_core:acaciasapling", 1, "kyr_core:dirt", "air", 1, "kyr_core:acaciatree"},
          {"kyr_core:darksapling", 1, "kyr_core:dirt", "air", 1, "kyr_core:darksapling"},
          {"kyr_core:darksapling", 4, "kyr_core:dirt", "air", 1, "kyr_core:darktree"},
          {"kyr_core:sprucesapling", 4, "kyr_core:dirt", "air", 1, "kyr_core:sprucetree"},
          {"kyr_core:junglesapling", 4, "kyr_core:dirt", "try:glass", 20, "kyr_core:jungletree"},
      };
      Meadow meadow(define);
      for (const Row& row : rows)
        // Whichever of the four is the last one.
        for (const Pos corner : {Pos{0, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{-1, 0, 1}}) {
          const Pos at = meadow.at;
          Pos square[] = {
              at + corner, at + corner + Pos{1, 0, 0}, at + corner - Pos{0, 0, 1}, at + corner + Pos{1, 0, -1}};
          meadow.cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 3}, row.soil);
          for (Pos pos : square)
            if (row.count == 4 || pos == at) set_node(pos, {row.sapling});
          set_node(at.above(row.roof_height), {row.roof});
          // In the light each call adds one stage, so the third one brings the tree or the final
          // failure.
          for (int i = 0; i < 3; ++i) grow_sapling(at, get_node(at));
          const std::string which = cat(row.sapling, " x", row.count, " on ", row.soil, " under ", row.roof, ": ");
          SAME(values(which, node_name(at)), values(which, row.becomes));
          if (row.count == 4) {
            // Glass at 20 is too low for the huge jungle tree of 23 but not for the single one of
            // 8.
            const bool thick = row.roof == "air";  // else one of them has found room alone
            for (Pos pos : square)
              if (pos != at) SAME(values(which, node_name(pos)), values(which, thick ? row.becomes : row.sapling));
          }
          // Clears trees, leftover saplings and roofs, so that the next round starts with open
          // ground.
          set_nodes(find_nodes(at - Pos{8, 0, 8}, at + Pos{8, 27, 8},
                        {"group:tree", "group:leaves", "group:sapling", "group:cocoa", "kyr_core:vine", "try:glass"}),
              {"air"});
        }
    }};

const Test asleep{
    "in the dark a sapling waits, but it catches up on the days that its land was asleep", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      const auto grow = [&] {
        grow_sapling(at, get_node(at));
        return meta(at).whole("stage");
      };
      set_node(at, {"kyr_core:birchsapling"});
      set_time_of_day(0);
      // The first visit in the dark records the time but adds no stage; the second comes too soon
      // after it.
      SAME(grow(), 0);
      SAME(grow(), 0);
      const double now = *read_number(meta(at).text("last_gametime"));
      // A gap of 2.5 days exceeds 1.2 and adds two stages. The next call finds almost no gap and
      // adds none, and 1.5 days then supply the third.
      meta(at).set("last_gametime", now - 2.5);
      SAME(grow(), 2);
      SAME(grow(), 2);
      meta(at).set("last_gametime", now - 1.5);
      grow();
      SAME(node_name(at), "kyr_core:birchtree");
    }};

const Test woken{
    "a sapling whose land has slept for days is a tree as soon as somebody comes back", [] {
      Meadow meadow;
      set_node(meadow.at, {"kyr_core:sapling"});
      meta(meadow.at).set("last_gametime", day_count() + time_of_day() - 5);
      // Both waits are short beside the interval of 25, so the growth is left to the load action.
      meadow.anna.go({500, 20, 0}).wait(3);
      meadow.anna.go(meadow.at + Pos{3, 0, 0}).wait(3);
      SAME(node_name(meadow.at), "kyr_core:tree");
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
