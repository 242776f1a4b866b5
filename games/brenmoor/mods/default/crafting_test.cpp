/*
 * Checks the registered recipes from the player's side, by asking the crafting code what a grid, a
 * furnace or a fuel gives, and ends with a berry eaten by hand. Each test sets up a Meadow first,
 * and the lookups then work on what its modules have registered. Some of the expected results,
 * such as the chest or the torch, don't come from the tables of crafting.cpp, so the tests cover
 * the module as a whole.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

const Test outputs{
    "everything that the base materials make has its recipe", [] {
      Meadow meadow;
      // The pieces join into one string and are split at the blanks, so every piece but the last
      // must end in a blank, or two names would run together.
      constexpr const char* crafted =
          "wood junglewood pine_wood acacia_wood aspen_wood sign_wall_steel sign_wall_wood coalblock steelblock "
          "copperblock tinblock bronzeblock bronze_ingot goldblock diamondblock sandstone sand sandstonebrick "
          "sandstone_block desert_sandstone desert_sand desert_sandstone_brick desert_sandstone_block silver_sandstone "
          "silver_sand silver_sandstone_brick silver_sandstone_block clay brick bookshelf ladder_wood ladder_steel "
          "mese meselamp obsidian obsidianbrick obsidian_block stonebrick stone_block desert_stonebrick "
          "desert_stone_block snowblock snow emergent_jungle_sapling large_cactus_seedling clay_brick clay_lump "
          "coal_lump copper_ingot diamond gold_ingot mese_crystal mese_crystal_fragment obsidian_shard paper "
          "steel_ingot stick tin_ingot book book_written chest chest_locked furnace torch glass obsidian_glass stone "
          "desert_stone";
      for (const std::string& item : split(crafted, " "))
        if (recipes_of(cat("default:", item)).empty()) check_failed(__FILE__, __LINE__, cat(item, " can't be made"));
    }};

const Test grids{
    "a grid gives what it should", [] {
      Meadow meadow;
      // Cells are read row by row, and rows at the bottom may be left out: three names fill only
      // the top row, six fill two. An empty name becomes an empty stack.
      const auto made = [](std::initializer_list<Name> items) {  // three in a row
        std::vector<ItemStack> cells;
        for (const Name item : items) cells.push_back(item.empty() ? ItemStack() : ItemStack(item));
        return craft_result(Method::normal, 3, cells).output.to_text();
      };
      constexpr Name c = "default:copper_ingot", t = "default:tin_ingot", f = "default:mese_crystal_fragment", no = "";
      SAME(made({c, c, c, c, t, c, c, c, c}), "default:bronze_ingot 9");
      SAME(made({c, c, c, c, c, c, c, c, c}), "default:copperblock");
      SAME(made({f, f, f, f, f, f, f, f, f}), "default:mese_crystal");
      // The single crystal lies in the middle, which shows that the shape isn't tied to a corner.
      SAME(made({no, "default:mese_crystal", no}), "default:mese_crystal_fragment 9");
      SAME(made({"default:desert_stone", "default:desert_stone", no, "default:desert_stone", "default:desert_stone",
               no}),
          "default:desert_stonebrick 4");
      SAME(made({"default:pine_bush_stem", no, no}), "default:pine_wood");
      constexpr Name wood = "default:acacia_wood", stick = "default:stick";
      // Acacia planks and desert stone stand for their groups here: the tools that come out are
      // the plain wooden and stone ones.
      SAME(made({wood, wood, no, wood, stick, no, no, stick, no}), "default:axe_wood");
      SAME(made({"default:desert_stone", no, no, stick, no, no, stick, no, no}), "default:shovel_stone");

      // Wear counts up to 65536, so each pick has 25536 left. Both together make 51072, the bonus
      // is 1310, and the mended pick should have 52382 left, a wear of about 13154. The check
      // allows 3 either way for rounding.
      ItemStack worn("default:pick_steel", 1, 40'000);
      const int both = 2 * (65536 - 40'000), bonus = 65536 * 2 / 100;  // as if they were one, and a little more
      const int wear = craft_result(Method::normal, 3, {worn, worn, {}}).output.wear;
      if (std::abs(65536 - wear - both - bonus) > 3)
        check_failed(__FILE__, __LINE__, cat("the mended tool is worn by ", wear));
    }};

const Test fires{
    "a thing burns as long as its own row says, else as long as its group does", [] {
      // default:aspen_tree and default:tree show the two cases next to each other: 22 seconds from
      // its own row, 30 from the group. A thing that doesn't burn, like the stone sword, gives 0.
      Meadow meadow;
      struct Row {
        Name item;
        int seconds;
      } rows[] = {
          {"default:aspen_tree", 22},
          {"default:tree", 30},
          {"default:aspen_wood", 5},
          {"default:wood", 7},
          {"default:sapling", 5},
          {"default:coal_lump", 40},
          {"default:coalblock", 370},
          {"default:stick", 1},
          {"default:book_written", 3},
          {"default:chest_locked", 30},
          {"default:sword_wood", 5},
          {"default:sword_stone", 0},
          {"default:torch", 4},
          {"bucket:bucket_lava", 60},
      };
      for (const Row& row : rows) {
        const double seconds = craft_result(Method::fuel, 1, {ItemStack(row.item)}).seconds;
        SAME(cat(row.item, " ", seconds), cat(row.item, " ", row.seconds));
      }
      const auto cooked = [](Name raw) { return craft_result(Method::cooking, 1, {ItemStack(raw)}).output.name; };
      // No row names silver sand; it gets here through group:sand.
      SAME(cooked("default:silver_sand"), "default:glass");
      SAME(cooked("default:iron_lump"), "default:steel_ingot");
      SAME(cooked("default:mossycobble"), "default:stone");
    }};

const Test berries{
    "a blueberry heals a little", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Health starts at 10, which leaves room for the two points to show. One berry of the three
      // is used up.
      anna.player().set_health(10);
      anna.holds("default:blueberries 3").aim_at_nothing().use();
      SAME(anna.player().health(), 12);
      SAME(anna.player().wielded().to_text(), "default:blueberries 2");
    }};

}  // namespace
}  // namespace brenmoor::default_
