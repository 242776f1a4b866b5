/*
 * Crafts one paper and two gunpowder in the player's own grid and expects the three rockets taken
 * from the preview to carry their flight duration, 4.5, in their metadata.
 */
#include "testing/meadow.h"

namespace tarnwick::wex_fireworks {
namespace {

const Test duration{
    "fireworks know how long they fly", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      int slot = 0;
      for (const char* item : {"kyr_core:paper", "kyr_mobitems:gunpowder", "kyr_mobitems:gunpowder"})
        anna.holds(item).move("main", 1, "craft", ++slot);
      anna.move("craftpreview", 1, "main", 7);
      const ItemStack rocket = anna.player().inventory().get("main", 7);
      SAME(cat(rocket.name, " ", rocket.count, " ", rocket.meta().real("wex_fireworks:duration")),
          "wex_fireworks:rocket 3 4.5");
    }};

}  // namespace
}  // namespace tarnwick::wex_fireworks
