/*
 * Clicks one pot with a wrong item, a sapling and poppies in turn, then digs it. The steps build
 * on each other, since each click finds the pot as the last one left it.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_flowerpots {
namespace {

const Test potting{
    "a pot takes a small plant and gives it back", [] {
      kyr_core::Meadow meadow;
      const Pos pot = meadow.at;
      set_node(pot, {"kyr_flowerpots:flower_pot"});
      const auto click = [&](const ItemStack& stack) {
        meadow.anna.holds(stack).aim(pot).place();
        return node_name(pot);
      };
      SAME(click({"kyr_core:stick", 5}).text(), "kyr_flowerpots:flower_pot");
      SAME(click({"kyr_core:sapling", 5}).text(), "kyr_flowerpots:flower_pot_sapling");
      SAME(meadow.anna.player().wielded().count, 4);
      // A filled pot only gives its plant back, even to someone holding another: the five poppies
      // stay in hand, and it takes a second click to plant one.
      SAME(click({"kyr_flowers:poppy", 5}).text(), "kyr_flowerpots:flower_pot");
      SAME(meadow.anna.player().wielded().count, 5);
      SAME(meadow.lying("kyr_core:sapling"), 1);
      SAME(click({"kyr_flowers:poppy", 5}).text(), "kyr_flowerpots:flower_pot_poppy");
      dig_at(pot);
      SAME(meadow.lying("kyr_flowers:poppy"), 1);
      SAME(meadow.lying("kyr_flowerpots:flower_pot"), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_flowerpots
