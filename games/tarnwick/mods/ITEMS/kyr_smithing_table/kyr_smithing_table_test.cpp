#include "kyr_core/meadow.h"

namespace tarnwick::kyr_smithing_table {
namespace {

const Test upgrade{"diamond tools become netherite with all that they remember, and use up one ingot", [] {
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
  SAME(cat(upgraded.name, " ", upgraded.wear, " ", upgraded.meta().text("name")), "kyr_tools:pick_netherite 1000 Old Friend");
  SAME(cat(inventory(at).at("upgrade_item", 1).to_text(), inventory(at).at("mineral", 1).count), "2");
}};

}  // namespace
}  // namespace tarnwick::kyr_smithing_table
