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
      ItemStack pick("kyr_tools:pick_diamond", 1, 1000);
      pick.meta().set("name", "Old Friend");
      anna.holds("kyr_core:stick").aim(at).place();
      anna.player().inventory().set("main", 5, pick);
      anna.player().inventory().set("main", 6, "kyr_nether:netherite_ingot 3");
      const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
      CHECK(anna.refuses([&] { anna.move("main", 6, node + "upgrade_item", 1); }));
      anna.move("main", 5, node + "upgrade_item", 1);
      anna.move("main", 6, node + "mineral", 1);
      anna.move(node + "upgraded_item", 1, "main", 5);
      const ItemStack upgraded = anna.player().inventory().get("main", 5);
      SAME(cat(upgraded.name, " ", upgraded.wear, " ", upgraded.meta().text("name")),
          "kyr_tools:pick_netherite 1000 Old Friend");
      SAME(cat(inventory(at).at("upgrade_item", 1).to_text(), inventory(at).at("mineral", 1).count), "2");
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
      put("kyr_armor:boots_diamond", "template");
      CHECK(inventory(at).empty("upgraded_item"));
      put("kyr_armor:vex", "template");  // in place of the boots
      SAME(own.at("main", 5).name, "kyr_armor:boots_diamond");
      anna.move(node + "upgraded_item", 1, "main", 6);
      CHECK(kyr_armor::is_trimmed(own.at("main", 6)) && has_achievement("anna", "kyr:trim"));
      CHECK(inventory(at).empty("upgrade_item") && inventory(at).empty("template"));
      SAME(inventory(at).at("mineral", 1).count, 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_smithing_table
