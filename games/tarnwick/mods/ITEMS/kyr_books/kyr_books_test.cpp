/*
 * Plays books through a player's hand, forms and inventory, each test in its own meadow. The first
 * follows one book from writing to its last copy, so every step needs the state left by the one
 * before. The others look at text lost when the hand changes, and at what a shelf accepts and
 * drops.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_books {
namespace {

const Test life{
    "a book is written, signed and copied twice, but no further", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      anna.holds("kyr_books:writable_book").aim_at_nothing().place();
      // 100 characters over the limit, so that the cut to 4500 shows.
      anna.press({{"text", std::string(4600, 'a')}, {"ok", "Done"}});
      SAME(anna.player().wielded().meta().text("text").size(), 4500u);
      anna.place();
      anna.press({{"text", "Once"}, {"sign", "Sign"}});
      // The empty title is on purpose: it has to turn into "Nameless Book".
      anna.press({{"title", ""}, {"sign", "Sign and Close"}});
      ItemStack book = anna.player().wielded();
      SAME(book.name.text(), "kyr_books:written_book");
      SAME(plain_text(book.description()), "“Nameless Book”\nby anna");

      Inventory& inventory = anna.player().inventory();
      // Each round copies the book made in the round before, so the name gains one "Copy of" each
      // time.
      for (const char* named : {"Copy of “Nameless Book”", "Copy of Copy of “Nameless Book”"}) {
        inventory.set("main", 1, book);
        inventory.set("main", 2, "kyr_books:writable_book");
        inventory.set("main", 3, "kyr_books:writable_book");
        inventory.set("main", 4, {});
        anna.move("main", 1, "craft", 1);
        anna.move("main", 2, "craft", 2);
        anna.move("main", 3, "craft", 3);
        // Taking the preview is what crafts: two writable books went in, so two copies come out.
        anna.move("craftpreview", 1, "main", 4);
        const ItemStack copies = inventory.get("main", 4);
        SAME(copies.count, 2);
        CHECK(plain_text(copies.description()).starts_with(named));
        SAME(copies.meta().text("text"), "Once");
        // The source must be back in its slot unchanged, while the writable books are gone.
        CHECK(inventory.get("craft", 1) == book);
        SAME(inventory.get("craft", 2).count, 0);
        book = copies.peek();
        inventory.set("craft", 1, {});
      }
      // The book is now a copy of a copy, and one more writable book must not even give a preview.
      inventory.set("craft", 1, book);
      inventory.set("main", 2, "kyr_books:writable_book");
      anna.move("main", 2, "craft", 2);
      CHECK(inventory.get("craftpreview", 1).empty());

      anna.holds("kyr_books:writable_book").place();
      anna.press({{"text", "Twice"}, {"sign", "Sign"}});
      // The line break in the title has to become a space, while the angle brackets stay.
      anna.press({{"title", "Home\n<bert> boo"}, {"sign", "Sign and Close"}});
      SAME(plain_text(anna.player().wielded().description()), "“Home <bert> boo”\nby anna");
      CHECK(contains(anna.line("slot boo"), "“Home <bert> boo”"));
      set_node(meadow.at, {"kyr_core:dirt"});
      // Digging with the book in hand must not change its description.
      anna.aim(meadow.at).dig();
      SAME(plain_text(anna.player().wielded().description()), "“Home <bert> boo”\nby anna");
    }};

const Test own_text{
    "what is written stands in its own book, or its writer is told that it is lost", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const auto text_in = [&](int slot) { return anna.player().inventory().at("main", slot).meta().text("text"); };
      // Slot 2 goes first so that the loop ends with slot 1 in hand, which the next part writes in
      // before it switches to 2.
      for (const int slot : {2, 1}) {
        anna.slot(slot).holds("kyr_books:writable_book").aim_at_nothing().place();
        anna.press("text", cat("book ", slot));
        SAME(anna.form_name(), "kyr_books:writable_book");  // Enter only begins a new line
        anna.press("ok");
        SAME(text_in(slot), cat("book ", slot));
      }
      anna.place();
      anna.press("text", "more");
      // The answer is dropped here, so that the check below sees only what the change of slot
      // brings.
      anna.told();
      anna.slot(2).wait(0.1);
      SAME(join(anna.told(), "|"), "You hold something else now; the form closes.|What you wrote is lost.");
      SAME(cat(text_in(1), ", ", text_in(2)), "book 1, book 2");
    }};

const Test shelf{
    "a shelf takes books only, and gives them back", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_books:bookshelf"});
      anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
      const std::string place = cat("node:", at.x, ",", at.y, ",", at.z, ":main");
      Inventory& inventory = anna.player().inventory();
      // moved is both the count expected to go in and, plus 1, the target slot, so the rows aim at
      // slots 4, 2 and 1 and don't meet.
      struct Row {
        const char* item;
        int moved;
      };
      for (const Row& row :
          {Row{"kyr_books:book 3", 3}, {"kyr_enchanting:book_enchanted", 1}, {"kyr_core:paper 2", 0}}) {
        inventory.set("main", 9, row.item);
        int moved = 0;
        // If the move throws, moved keeps its 0, which is what the paper row expects.
        try {
          moved = anna.move("main", 9, place, 1 + row.moved);
        } catch (const std::exception&) {
        }
        SAME(moved, row.moved);
      }
      inventory.set("main", 9, {});
      anna.aim(at).dig_now();
      // Three books were put in, and the shelf itself drops three more.
      SAME(meadow.lying("kyr_books:book"), 6);
      SAME(meadow.lying("kyr_enchanting:book_enchanted"), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_books
