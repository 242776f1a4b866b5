/*
 * Drives the books through a simulated player's hand: it uses the book, submits the form as a
 * client would, and then looks at the wielded item, the inventory or the form that is shown. Using
 * the book has to come before submitting, since that is what makes the game remember the slot. The
 * cases cover saving and its limits, turning pages as owner and as stranger, and the conversion of
 * old metadata.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

struct Study : Meadow {
  Study() { anna.aim_at_nothing(); }
  void write(const std::string& title, const std::string& text) {
    anna.use();
    anna.press({{"save", "Save"}, {"title", title}, {"text", text}, {"quit", "true"}});
  }
  std::string remembers(const char* key) { return plain_text(anna.player().wielded().meta().text(key)); }
};

const Test writing{
    "a blank book becomes its writer's when it is saved", [] {
      Study study;
      Hand& anna = study.anna;
      anna.holds("default:book 5");
      study.write("First\nand last", "a");
      SAME(anna.player().wielded().to_text(), "default:book 4");
      SAME(plain_text(anna.player().inventory().at("main", 2).description()), "\"First and last\" by anna");

      anna.holds("default:book");
      // A title of 39 is the shortest that gets dots. The text mixes both kinds of line break with
      // two control characters that must vanish and a tab that must stay.
      study.write(std::string(39, 'x'), "one\r\ntwo\nthree\x01\x7F\t!\n");
      const ItemStack book = anna.player().wielded();
      SAME(book.name, "default:book_written");
      SAME(study.remembers("description"), cat("\"", std::string(35, 'x'), "...\" by anna"));
      SAME(study.remembers("text"), "one\ntwo\nthree\t!\n");
      // Each is one longer than its limit. The hand now holds the written book, so this save also
      // shows that its owner may overwrite it.
      study.write(std::string(81, 'x'), std::string(10'001, 'y'));
      SAME(study.remembers("title").size(), 80u);
      SAME(study.remembers("text").size(), 10'000u);

      anna.holds("default:book").use();
      // The slot gets other contents while the form is still open, so the save must end in a
      // message.
      anna.holds("default:dirt");
      CHECK(refuses([&] { anna.press({{"save", "Save"}, {"title", "a"}, {"text", "b"}}); }));
      SAME(plain_text(anna.told().back()), "The book you were writing to mysteriously disappeared.");
    }};

std::string lines(int count) {
  std::string text = "line1";
  for (int i = 2; i <= count; ++i) text += cat("\nline", i);
  return text;
}

const Test reading{
    "a book opens at the page where it was left; its owner may also write on", [] {
      Study study;
      Hand& anna = study.anna;
      anna.holds("default:book");
      study.write("Tale", lines(14));
      SAME(study.remembers("page_max"), "1");
      study.write("Tale", lines(30));
      SAME(study.remembers("page_max"), "3");
      const ItemStack book = anna.player().wielded();

      anna.use();
      CHECK(contains(anna.form(), "book_header"));
      CHECK(contains(anna.form(), "save"));
      anna.press("book_header", "2");
      CHECK(contains(anna.form(), "book_header"));
      CHECK(contains(anna.form(), "line14") && !contains(anna.form(), "line15"));
      // Starting from page 1 of 3, the third step wraps round to 1.
      for (const char* page : {"2", "3", "1"}) {
        anna.press("book_next", ">");
        SAME(study.remembers("page"), page);
      }
      anna.press("book_prev", "<");
      // Back from page 1 leads to page 3, which starts with line29 because two pages of 14 lines
      // come before it.
      CHECK(contains(anna.form(), "line29") && !contains(anna.form(), "line28"));
      anna.close();

      const ItemStack left = anna.player().wielded();
      anna.join("ben");
      anna.holds(left).aim_at_nothing().use();
      CHECK(contains(anna.form(), "line29") && !contains(anna.form(), "book_header") && !contains(anna.form(), "save"));
      // What counts is the comparison below: the stranger's attempt must leave the stack as it
      // was, down to its page.
      refuses([&] { anna.press({{"save", "Save"}, {"title", "Mine"}, {"text", "now"}}); });
      SAME(anna.player().wielded().to_text(), left.to_text());
    }};

const Test old_form{
    "a book of an older world keeps what is written in it", [] {
      Study study;
      ItemStack book("default:book_written");
      // The old layout is one serialized table whose page numbers are numbers, not text. Using the
      // book once must be enough to convert it.
      book.meta().set("",
          serialize(
              Value::table({{"owner", "ben"}, {"title", "Old"}, {"text", "a\nb"}, {"page", 1}, {"page_max", 1}})));
      study.anna.holds(book).use();
      SAME(study.remembers("title"), "Old");
      SAME(study.remembers("page_max"), "1");
      SAME(study.remembers(""), "");
    }};

}  // namespace
}  // namespace brenmoor::default_
