/*
 * Runs one grindstone through a table of input pairs, with a player laying the items in and taking
 * the result out. For each row it compares name, wear and curse of the output, then the range of
 * the experience paid, and that the inputs are gone.
 */
#include "testing/meadow.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_grindstone {
namespace {

using kyr_enchanting::enchant;

const Test grinding{
    "enchantments go for experience, curses stay, and two tools become one", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_grindstone:grindstone"});
      anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
      const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
      const Name pick = "kyr_tools:pick_iron", sword = "kyr_tools:sword_iron", vanishing = "curse_of_vanishing";
      const ItemStack cursed = enchant(enchant({pick, 1, 900}, "efficiency", 3), vanishing, 1),
                      book = "kyr_enchanting:book_enchanted";
      struct Row {
        ItemStack a, b;
        const char* out;
        int least_xp, most_xp;
      };
      // In the third row the curse comes from the second tool, and the wear ends at 0 because both
      // together have more left than a new one. An empty text stands for no output, as for a book
      // beside a tool.
      for (const Row& row : {
               Row{cursed, {}, "kyr_tools:pick_iron_enchanted 900 cursed", 21, 39},
               Row{{pick, 1, 40000}, {pick, 1, 40000}, "kyr_tools:pick_iron 13188", 0, 0},
               Row{{pick, 1, 10000}, cursed, "kyr_tools:pick_iron_enchanted 0 cursed", 21, 39},
               Row{enchant(book, "smite", 2), {}, "kyr_books:book 0", 14, 26},
               Row{enchant(book, vanishing, 1), {}, "kyr_enchanting:book_enchanted 0 cursed", 0, 0},
               Row{enchant(book, "smite", 2), cursed, "", 0, 0},
               Row{pick, {}, "", 0, 0},
               Row{pick, sword, "", 0, 0},
           }) {
        for (const auto& [slot, stack] : {std::pair(1, row.a), std::pair(2, row.b)}) {
          anna.holds(stack);
          if (!stack.empty()) anna.move("main", anna.player().wield_slot(), node + "input", slot);
        }
        const ItemStack out = inventory(at).get("output", 1);
        SAME(out.empty()
                 ? ""
                 : cat(out.name, " ", out.wear, kyr_enchanting::has_enchantment(out, vanishing) ? " cursed" : ""),
            row.out);
        // No row has more than one curse, so anything beyond that is an enchantment that should
        // have gone.
        CHECK(kyr_enchanting::get_enchantments(out).size() <= 1);
        if (!out.empty()) {
          anna.holds({}).move(node + "output", 1, "main", anna.player().wield_slot());
          const int xp = kyr_core::take_experience();
          CHECK(xp >= row.least_xp && xp <= row.most_xp && inventory(at).empty("input"));
        }
        // Rows without a result leave their items lying in the inputs, where they would spoil the
        // next row.
        for (const int slot : {1, 2}) inventory(at).set("input", slot, {});
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_grindstone
