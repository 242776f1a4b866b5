/*
 * Tests the text helpers of engine/base: numbers, positions, cutting, translation, typed text,
 * colours and the log. Each Test pairs a sentence with a lambda that compares results through SAME
 * and CHECK. Two of them touch state outside themselves: the translation test writes a catalogue
 * into the project folder and deletes it again, and the log test empties the shared log before and
 * after.
 */
#include "engine/base/log.h"
#include "engine/base/files.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test numbers{
    "numbers are written in their shortest form and read back as wholes", [] {
      // 0.1 + 0.2 is 0.30000000000000004 and a third ends after 14 digits, so fractions are
      // rounded, while the whole number 1e15 keeps all its 16 digits.
      struct {
        double number;
        const char* text;
      } cases[] = {{3, "3"}, {-0.0, "0"}, {-2.5, "-2.5"}, {0.1 + 0.2, "0.3"}, {1.0 / 3, "0.33333333333333"},
          {1e-7, "1e-07"}, {1e15, "1000000000000000"}};
      for (const auto& c : cases) SAME(number_text(c.number), c.text);
      SAME(cat("at ", Pos{1, -2, 3}, ' ', Vec{0.5, 0, -1e-3}, true, 7u), "at (1,-2,3) (0.5,0,-0.001)true7");
      CHECK(
          read_number(" +2.5 ") == 2.5 && read_whole("-9223372036854775808") == std::numeric_limits<long long>::min());
      for (const char* bad : {"2.5x", "", "inf", "nan", "+-1"}) CHECK(!read_number(bad));
      for (const char* bad : {"9223372036854775808", "1.5", "-"}) CHECK(!read_whole(bad));
    }};

const Test positions{
    "position texts are read with blanks and without parentheses", [] {
      for (const char* text : {"(1,2.5,-3)", " 1 , 2.5, -3 ", "1 2.5 -3", "( 1,2.5 ,-3 )"})
        SAME(read_pos(text).value_or(Vec{}), "(1,2.5,-3)");
      for (const char* text : {"", "1,2", "(1,2,3,4)", "1,,2,3", "a,b,c", "1,2,inf", "(,,)"}) CHECK(!read_pos(text));
    }};

const Test cutting{
    "texts are split, joined and cut at whole characters", [] {
      SAME(join(split(",a,,b,", ","), "|"), "a|b");
      SAME(join(split(",a,,b,", ",", true), "|"), "|a||b|");
      SAME(replace_all("aXbXX", "X", "XX"), "aXXbXXXX");
      SAME(cut_text("a\u00e4\u20ac", 3), "a\u00e4");
      // The characters take 1, 2 and 3 bytes. Five bytes would split the last one, so the cut
      // falls back to 3.
      SAME(cut_text("a\u00e4\u20ac", 5), "a\u00e4");
      SAME(cut_text("\x80\x80\x80\x80\x80", 4), "\x80");
      SAME(sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    }};

const Test translating{
    "a translated text holds its source, and every player reads the own language", [] {
      const std::string folder = cat(project_folder(), "/engine/base/locale");
      CHECK(make_folder(folder));
      // Must come before the first translate into "xx": a catalogue is read once for each path and
      // then kept, even an empty one.
      CHECK(write_file(
          folder + "/base.xx.txt", "# for the test\nIron @1 = @1 aus Eisen\nPick = Hacke\n\\= @@ = \\n@@\n"));
      const std::string text = S("Iron @1", S("Pick"));
      CHECK(contains(text, "Iron"));
      SAME(translate(text, "xx"), "Hacke aus Eisen");
      SAME(translate(text, "xx_AT"), "Hacke aus Eisen");
      // A dot or slash makes the language code invalid, so no path is built from it and the source
      // text is filled in.
      SAME(translate(cat("<", text, ">"), "../xx"), "<Iron Pick>");
      SAME(translate(S("= @@"), "xx"), "\n@");
      SAME(plain_text(colored("red", text)), "Iron Pick");
      SAME(plain_text(S("$2 of @1 for $5, @3", "a", "b")), "b of a for $5, @3");
      // Marks in what a player typed can't take hold of the text around them.
      SAME(plain_text(S("@1 left, @2", "\x0f\x1f oops", "Ann")), " oops left, Ann");
      // The nested text has no end mark: "b" is taken as its domain and its source is empty, so
      // nothing of it remains.
      SAME(plain_text("a\x0e"
                      "b\x1f"),
          "a");
      CHECK(delete_folder(folder));
    }};

const Test typing{
    "what somebody typed steers no terminal", [] {
      // The last case holds ESC and U+009B in overlong forms, a surrogate and a number above
      // U+10FFFF; each is dropped byte by byte.
      struct {
        const char* typed;
        const char* left;
      } cases[] = {{"a\tb\nc", "a\tb\nc"}, {"\x1b[2J\x7f", "[2J"}, {"\u009b2J\u009d0;title\u009c", "2J0;title"},
          {"\u00a0\u00e4\u20ac\U0001F600", "\u00a0\u00e4\u20ac\U0001F600"},
          {"a\x9b"
           "b\xe2\x82",
              "ab"},
          {"\u202ea\u202c\u2066b\u2069\u2026", "ab\u2026"}, {"\xc0\x9b\xe0\x82\x9b\xed\xa0\x80\xf4\x90\x80\x80", ""}};
      for (const auto& c : cases) SAME(typed_text(c.typed), c.left);
    }};

const Test colors{
    "colours of every writing become one", [] {
      struct {
        const char* written;
        const char* is;
      } cases[] = {{"#F80", "#ff8800"}, {"#5F2458", "#5f2458"}, {"#11223344", "#11223344"}, {"#112233ff", "#112233"},
          {"Tomato", "#ff6347"}};
      for (const auto& c : cases) SAME(color_text(read_color(c.written).value_or(0)), c.is);
      // "#-12" has three characters after the "#", so counting them is not enough: each must be a
      // hex digit.
      for (const char* bad : {"", "#", "#12", "#12345g", "# 123", "#-12", "reddish"}) CHECK(!read_color(bad));
      SAME(strip_colors(colored("#123", "a\nb")), "a\nb");
    }};

const Test logging{
    "the log keeps the latest lines", [] {
      clear_log();
      for (int i = 0; i < 25'000; ++i) log_info("line ", i);
      SAME(log_lines().size(), 10'000);
      SAME(log_lines().back().text, "line 24999");
      clear_log();
    }};

}  // namespace
}  // namespace engine
