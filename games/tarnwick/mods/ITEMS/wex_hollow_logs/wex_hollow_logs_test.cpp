/*
 * Crafts four hollow birch logs, places one against the side of a wall and strips it with an axe.
 */
#include "testing/meadow.h"

namespace tarnwick::wex_hollow_logs {
namespace {

const Test hollow{
    "four logs in a ring make hollow ones, which lie along the face they are placed at and let people through", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const ItemStack none, log("kyr_core:birchtree");
      const ItemStack made = craft_result(Method::normal, 3, {none, log, none, log, none, log, none, log, none}).output;
      SAME(made.to_text(), "wex_hollow_logs:birchtree_hollow 4");

      // The log has to appear in the node before the wall's -z face, the one aimed at below.
      const Pos wall = meadow.at.above(), beside = wall + Pos{0, 0, -1};
      set_node(wall, {"kyr_core:stone"});
      anna.go(Vec(beside) + Vec{0, -1, -2}).holds(made).aim(wall, {0, 0, -1}).place();
      SAME(cat(get_node(beside).name, " ", int{get_node(beside).byte}), "wex_hollow_logs:birchtree_hollow 6");
      SAME(anna.player().wielded().count, 3);
      // Stripping swaps the node for another, but the byte must stay 6, or the log would turn as
      // it loses its bark.
      anna.holds("kyr_tools:axe_iron").aim(beside).place();
      SAME(cat(get_node(beside).name, " ", int{get_node(beside).byte}), "wex_hollow_logs:stripped_birch_hollow 6");
    }};

}  // namespace
}  // namespace tarnwick::wex_hollow_logs
