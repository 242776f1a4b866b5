/*
 * Converts a chest with one item that is renamed and one that has a function, with an empty slot
 * between them.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "wex_legacy/wex_legacy.h"

namespace tarnwick::wex_legacy {
namespace {

const Test items{
    "old items get their new names wherever they are kept", [] {
      Game game("tarnwick");
      register_item_conversion("old:sword", "kyr_core:stick");
      register_item_conversion("old:pair", {}, [](ItemStack& stack) {
        stack.rename("kyr_core:stick");
        stack.count *= 2;
      });
      Inventory chest;
      chest.set_size("main", 3);
      // Count 5 and wear 77 have to survive the renaming; the pair below becomes 4 through its
      // function.
      chest.set("main", 1, ItemStack("old:sword", 5, 77));
      chest.set("main", 3, ItemStack("old:pair", 2));
      convert_inventory(chest);
      SAME(chest.get("main", 1).to_text(), "kyr_core:stick 5 77");
      SAME(chest.get("main", 3).to_text(), "kyr_core:stick 4");
    }};

}  // namespace
}  // namespace tarnwick::wex_legacy
