/*
 * Tries out an enchanting table through the hands of a player: what its slots take, what an
 * enchantment costs, how long the offers last, and what the book above it does. Each test builds a
 * fresh study with the table, its shelves and the form already open, so it can start by moving
 * stacks. The two slots are lists in the player's own inventory, which is where the checks read
 * them. Closing or reopening the form puts their contents back into the main list, and later steps
 * count on that.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/parts.h"
#include "kyr_experience/kyr_experience.h"

namespace tarnwick::kyr_enchanting {
namespace {

constexpr Pos at{3, 9, 0};

// Anna before an enchanting table, with shelves all around it.
struct Study {
  Game game{"tarnwick"};
  Hand anna{game, "anna"};
  Study() {
    force_node(at);
    set_node(at, {table});
    // The middle 3 by 3 of the 7 by 7 square is cleared to air, apart from the table itself. The
    // other 40 places get shelves at three heights, 120 in all, of which the first test expects 32
    // to count.
    for (int x = -3; x <= 3; ++x)
      for (int z = -3; z <= 3; ++z)
        for (int y = 0; y <= 2; ++y)
          if (x || y || z)
            set_node(at + Pos{x, y, z},
                {std::max(std::abs(x), std::abs(z)) >= 2 ? Name("kyr_books:bookshelf") : Name("air")});
    anna.go({2, 8.5, 0}).aim(at).place();
  }
  ItemStack in(Name list) { return anna.player().inventory().get(list, 1); }
  std::vector<Object> books() {
    std::vector<Object> all = all_entities();
    std::erase_if(all, [](Object object) { return !object.is("kyr_enchanting:book"); });
    return all;
  }
};

const Test offers{
    "the table enchants for lapis and levels, and offers the same until something is enchanted", [] {
      Study study;
      Hand& anna = study.anna;
      SAME(get_bookshelves(at).offsets.size(), 32);
      // One block between the table and a corner costs three shelves: 32 - 3 = 29.
      set_node(at + Pos{1, 0, 1}, {"kyr_core:stone"});  // before a corner
      SAME(get_bookshelves(at).offsets.size(), 29);
      SAME(anna.form_name(), "kyr_enchanting:table");

      Inventory& inventory = anna.player().inventory();
      inventory.set("main", 3, "kyr_core:lapis 64");
      inventory.set("main", 4, "kyr_core:lapis 64");
      inventory.set("main", 5, "kyr_tools:pick_iron");
      SAME(anna.move("main", 3, "enchanting_lapis", 1, 60), 60);
      // The slot holds 60 already, so only 4 more fit. The other 60 stay in main 4 and serve for
      // the refusal below.
      SAME(anna.move("main", 4), 4);
      SAME(anna.move("main", 5), 1);
      SAME(cat(study.in("enchanting_lapis").to_text(), ", ", study.in("enchanting_item").to_text()),
          "kyr_core:lapis 64, kyr_tools:pick_iron");
      CHECK(refuses([&] { anna.move("main", 4, "enchanting_item", 1); }));
      ItemStack named = "kyr_core:lapis 5";
      named.meta().set("name", "Sky");
      inventory.set("main", 6, named);
      CHECK(refuses([&] { anna.move("main", 6); }));
      CHECK(inventory.at("main", 6) == named);

      const std::string form = anna.form();
      CHECK(contains(form, "kyr_enchanting_button_off.png") && contains(form, "Level requirement: "));
      anna.press("button_3");  // without levels
      SAME(study.in("enchanting_item").name, "kyr_tools:pick_iron");
      kyr_experience::set_level(anna.player(), 40);
      anna.aim(at).place();
      CHECK(study.in("enchanting_item").empty() &&
            study.in("enchanting_lapis").empty());  // who looks up has left the table
      // Main 3 had kept 4 lapis and got 60 back when the form was opened again, so it moves a full
      // 64; the pick came back to main 1, not to main 5 where it started.
      SAME(cat(anna.move("main", 3), " ", anna.move("main", 1)), "64 1");
      CHECK(!contains(anna.form(), "Level requirement: "));
      anna.press("button_3");
      SAME(study.in("enchanting_item").name, "kyr_tools:pick_iron_enchanted");
      CHECK(!get_enchantments(study.in("enchanting_item")).empty());
      // The third offer takes three of each: 64 - 3 lapis and 40 - 3 levels.
      SAME(cat(study.in("enchanting_lapis").count, " ", kyr_experience::get_level(anna.player())), "61 37");
      CHECK(has_achievement("anna", "kyr:enchanter") && anna.player().meta().text("kyr_enchanting:slots").empty());
      anna.press("button_3");  // it is enchanted already
      SAME(study.in("enchanting_lapis").count, 61);
      anna.close();
      CHECK(study.in("enchanting_item").empty() && study.in("enchanting_lapis").empty());
    }};

const Test remembered{
    "closing the form draws no new offers", [] {
      Study study;
      Hand& anna = study.anna;
      anna.holds("kyr_tools:sword_gold");
      const int slot = anna.player().wield_slot();
      anna.move("main", slot);
      const std::string before = anna.form();
      anna.close();
      anna.aim(at).place();
      // Needs the sword back in the slot it came from, which closing the form has to see to. The
      // same text in the form then means the same offers.
      anna.move("main", slot);
      SAME(anna.form(), before);
    }};

const Test book_above{
    "a book floats above each table, opens for who comes near, and goes with it", [] {
      Study study;
      Hand& anna = study.anna;
      SAME(study.books().size(), 1);
      const Object book = study.books().at(0);
      anna.go({2, 8.5, 0}).wait(0.2);
      SAME(book.animation().first, 640);
      anna.wait(1.2);
      SAME(book.animation().first, 680);
      anna.go({12, 8.5, 0}).wait(1.5);
      SAME(book.animation().first, 0);
      // Drops what was heard so far, so that the check below sees just the next five seconds.
      anna.heard();
      anna.wait(5);
      CHECK(contains(join(anna.heard(), "\n"), "kyr_enchanting_glyph_"));

      // The name has to last all the way: from the item to the placed table, into its form, and
      // back into the item that drops.
      ItemStack named = table;
      named.meta().set("name", "Desk");
      anna.go({2, 8.5, 0}).holds({"kyr_tools:pick_diamond"}).aim(at).dig();
      SAME(study.books().size(), 0);
      anna.wait(0.1);
      anna.holds(named).aim(at.below(), {0, 1, 0}).place();
      anna.aim(at).place();
      CHECK(contains(anna.form(), "Desk"));
      anna.close();
      dig_at(at, {});
      int found = 0;
      for (const Object object : objects_near(at, 1))
        if (const std::string* item = object[item_entity::itemstring]; item && contains(*item, "Desk")) ++found;
      SAME(found, 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_enchanting
