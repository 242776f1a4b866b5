/*
 * Crafts a stew with a cornflower in the player's own grid, eats it with the place key held, and
 * looks at the effect and the slots afterwards. Taking the craft preview is what runs the crafting
 * handler that marks the stew.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_sus_stew {
namespace {

const Test stew{
    "a stew hides the effect of its flower and leaves a bowl in its own slot", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Inventory& inventory = anna.player().inventory();
      inventory.set_size("craft", 9);
      int slot = 0;
      for (const char* item :
          {"kyr_mushrooms:mushroom_red", "kyr_mushrooms:mushroom_brown", "kyr_core:bowl", "kyr_flowers:cornflower"})
        inventory.set("craft", ++slot, item);
      anna.move("craftpreview", 1, "main", 1);
      SAME(inventory.at("main", 1).name, "kyr_sus_stew:stew");
      // A full neighbouring slot that must stay untouched while the bowl replaces the stew.
      inventory.set("main", 2, "kyr_core:diamond 64");

      anna.slot(1).aim_at_nothing().keys({Key::place}).place();
      // Waits in steps of 0.1 seconds for the bowl, and gives up after 3 seconds.
      for (int steps = 0; steps < 30 && inventory.at("main", 1).name != "kyr_core:bowl"; ++steps) anna.wait(0.1);
      anna.slot(2).wait(0.5);
      CHECK(kyr_potions::has_effect(anna.player(), "leaping"));
      SAME(cat(inventory.at("main", 1).to_text(), ", ", inventory.at("main", 2).to_text()),
          "kyr_core:bowl, kyr_core:diamond 64");
    }};

}  // namespace
}  // namespace tarnwick::kyr_sus_stew
