/*
 * Tests the tools in a whole game with a player: crafting, wear by digging and by hitting, repair,
 * and names from old worlds.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_tools/kyr_tools.h"

namespace tarnwick::kyr_tools {
namespace {

const Test life{
    "a pickaxe is crafted, lasts exactly its uses, and two worn ones make a better one", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Inventory& own = anna.player().inventory();
      own.set_width("craft", 3);
      own.set_size("craft", 9);
      // With a width of 3, slots 1 to 3 are the top row, and 5 and 8 are the middle column below
      // it. Birchwood stands for any group:wood.
      for (int slot : {1, 2, 3}) own.set("craft", slot, "kyr_core:birchwood");
      for (int slot : {5, 8}) own.set("craft", slot, "kyr_core:stick");
      anna.move("craftpreview", 1, "main", 1);
      SAME(own.get("main", 1).to_text(), "kyr_tools:pick_wood");
      SAME(own.get("craft", 5).count, 0);

      const Pos pos{3, 9, 0};
      force_node(pos);
      for (int dug = 1; dug <= 60; ++dug) {
        set_node(pos, {"kyr_core:stone"});
        anna.slot(1).aim(pos).dig_now();
        // Each stone costs 1093 wear, so 59 make 64487, still below 65535, and the 60th breaks the
        // pickaxe.
        if (dug == 59) CHECK(!own.get("main", 1).empty());
      }
      CHECK(own.get("main", 1).empty());

      const std::vector<ItemStack> worn(2, ItemStack("kyr_tools:axe_iron", 1, 60000));
      // Each axe has 65536 - 60000 = 5536 left, together 11072. The expected wear leaves 14349,
      // which is 3277 more: a bonus of five percent of 65536.
      SAME(craft_result(Method::normal, 2, worn).output.wear, 51187);
    }};

const Test shears{
    "shears hurt nobody and don't wear by hitting; swords do both", [] {
      Game game("tarnwick", [] {
        register_entity(":try:sheep", {.properties = {.hp_max = 20}, .armor = {{"fleshy", 100}}});
      });
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      const auto hit = [&](Name tool) {
        Object sheep = add_entity(pos, "try:sheep");
        // Waits longer than the interval of either tool, so that the blow has its full strength.
        anna.holds(tool).aim(sheep).wait(2);
        anna.hit();
        const std::string left = cat(sheep.health(), " ", anna.player().wielded().wear);
        sheep.remove();
        return left;
      };
      SAME(hit("kyr_tools:shears"), "20 0");
      // The iron sword takes 6 of 20 health. Wear by hitting is rounded down to 261, unlike wear
      // by digging.
      SAME(hit("kyr_tools:sword_iron"), cat("14 ", 65535 / 251));
    }};

const Test old_names{
    "tools of old worlds are still there", [] {
      Game game("tarnwick");
      SAME(ItemStack::read("kyr_core:pick_iron 1 500").to_text(), "kyr_tools:pick_iron 1 500");
    }};

}  // namespace
}  // namespace tarnwick::kyr_tools
