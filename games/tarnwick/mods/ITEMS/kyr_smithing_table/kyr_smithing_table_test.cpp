/*
 * Plays the smithing table through a player's hand: items are moved into its slots, the result is
 * taken out, and then the stacks on both sides are compared. This exercises the slot rules, the
 * renewed result and the using up of inputs together. Each test builds a meadow of its own, so no
 * slots or achievements carry over.
 */
#include "kyr_armor/kyr_armor.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_smithing_table {
namespace {

const Test upgrade{
    "diamond tools become netherite with all that they remember, and use up one ingot", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_smithing_table:table"});
      // The wear of 1000 and the name given below are what the upgrade has to carry over.
      ItemStack pick("kyr_tools:pick_diamond", 1, 1000);
      pick.meta().set("name", "Old Friend");
      anna.holds("kyr_core:stick").aim(at).place();
      anna.player().inventory().set("main", 5, pick);
      anna.player().inventory().set("main", 6, "kyr_nether:netherite_ingot 3");
      const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
      // An ingot is no upgradable item, so its slot must refuse it.
      CHECK(refuses([&] { anna.move("main", 6, node + "upgrade_item", 1); }));
      anna.move("main", 5, node + "upgrade_item", 1);
      anna.move("main", 6, node + "mineral", 1);
      anna.move(node + "upgraded_item", 1, "main", 5);
      const ItemStack upgraded = anna.player().inventory().get("main", 5);
      SAME(cat(upgraded.name, " ", upgraded.wear, " ", upgraded.meta().text("name")),
          "kyr_tools:pick_netherite 1000 Old Friend");
      CHECK(inventory(at).at("upgrade_item", 1).empty());
      // One of the three ingots was used.
      SAME(inventory(at).at("mineral", 1).count, 2);
    }};

const Test trimming{
    "armour is trimmed by templates, and by nothing else", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_smithing_table:table"});
      anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
      const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
      Inventory& own = anna.player().inventory();
      const auto put = [&](const char* item, const char* list) {
        own.set("main", 5, item);
        anna.move("main", 5, node + list, 1);
      };
      put("kyr_armor:helmet_iron", "upgrade_item");
      put("kyr_core:emerald 2", "mineral");
      // Boots are allowed into the template slot because their name contains "kyr_armor", but they
      // are no template, so the result must stay empty.
      put("kyr_armor:boots_diamond", "template");
      CHECK(inventory(at).empty("upgraded_item"));
      put("kyr_armor:vex", "template");  // in place of the boots
      // The move exchanged the two stacks, which brings the boots back to where the template was.
      SAME(own.at("main", 5).name, "kyr_armor:boots_diamond");
      anna.move(node + "upgraded_item", 1, "main", 6);
      CHECK(kyr_armor::is_trimmed(own.at("main", 6)) && has_achievement("anna", "kyr:trim"));
      CHECK(inventory(at).empty("upgrade_item") && inventory(at).empty("template"));
      // Of two emeralds one is left, while the single helmet and the single template are gone.
      SAME(inventory(at).at("mineral", 1).count, 1);
      own.set("main", 1, "kyr_armor:vex");
      SAME(anna.line("move template template"), "Smithing Template 'vex': template");
    }};

const Test enchanted{
    "enchanted tools gain as much by netherite as plain ones", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at, {"kyr_smithing_table:table"});
      anna.aim(meadow.at).place();
      Inventory& own = anna.player().inventory();
      const auto upgraded = [&](const ItemStack& tool) {
        // Replaces the whole list, so leftovers of an earlier call can't disturb the next one.
        own.set_list("main", {tool, "kyr_nether:netherite_ingot"});
        // These moves name no target; the form's listrings decide that the tool and the ingot
        // reach their slots.
        for (const int slot : {1, 2}) anna.move("main", slot);
        // The position is written out, so this holds only as long as meadow.at is 8,18,8.
        anna.move("node:8,18,8:upgraded_item", 1, "main", 5);
        return plain_text(own.get("main", 5).description());
      };
      const auto sharp = [](const char* sword) { return kyr_enchanting::enchant(sword, "sharpness", 5); };
      // Both swords get the same enchantment, one before the upgrade and one without any upgrade,
      // and must then read alike.
      SAME(upgraded(sharp("kyr_tools:sword_diamond")), plain_text(sharp("kyr_tools:sword_netherite").description()));
      // Only the taking matters here: the enchanted hoe goes by another item name than the plain
      // one, and must still unlock the achievement.
      upgraded(kyr_enchanting::enchant("kyr_farming:hoe_diamond", "unbreaking", 1));
      CHECK(has_achievement("anna", "kyr:seriousDedication"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_smithing_table
