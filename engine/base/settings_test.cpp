/*
 * Checks settings from text to values and back: what a file keeps, which keys and values are
 * refused, how values are read, and how two instances share one file. Most cases need only memory;
 * those about files work in a test folder.
 */
#include "engine/base/settings.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

const Test kept{
    "a settings file keeps its order, comments and unknown lines", [] {
      // The last quotes have no closing line, so "open" stays an unknown line and "seed" after it
      // is still a setting.
      const std::string file = R"(# mine
name = Ann

odd line
motd = """
Hello
  there = you
"""
noise = {
  offset = 1
  spread = (5,6,7)
}
open = """
seed = 12
)";
      Settings s;
      s.read_text(file);
      SAME(s.to_text(), file);
      SAME(s.text("motd"), "Hello\n  there = you");
      SAME(s.noise("noise")->spread, Vec{5, 6, 7});
      // The new key goes to the end, where "seed" stood, so the expected text is the old one with
      // two replacements.
      CHECK(s.set("name", "Bob") && s.remove("seed") && s.set("new", 2.5) && !s.remove("seed"));
      SAME(s.to_text(), replace_all(replace_all(file, "Ann", "Bob"), "seed = 12", "new = 2.5"));
    }};

const Test marked{
    "the first line of a file counts, however an editor has marked it", [] {
      const TestFolder folder;
      const std::string path = folder / "map_meta.txt";
      // The mark would otherwise belong to the first key, which then couldn't be found. The
      // carriage returns go when the values are trimmed.
      write_file(path, "\xEF\xBB\xBFmg_name = flat\r\nseed = 5\r\n");
      const Settings map(path);
      SAME(values(map.text("mg_name"), map.text("seed")), values("flat", "5"));
    }};

const Test no_smuggling{
    "no value can bring another setting into the file", [] {
      // Written plainly, the first would become two lines and " outer " would lose its blanks; the
      // sixth closes its brace early and so is no group.
      for (std::string value :
          {"a\nadmin = eve", " outer ", "\"\"\"x", "{", "{\na = 1\n}", "{\n}\nb = eve\n}", "\n", "", "x\r"}) {
        Settings s, read;
        // The second key shows that reading goes on properly behind the value.
        CHECK(s.set("motd", value) && s.set("after", "1"));
        read.read_text(s.to_text());
        SAME(read.text("motd"), value);
        // Exactly two keys: nothing inside the value has become a setting.
        SAME(read.keys().size(), 2);
      }
      Settings s;
      CHECK(!s.set("motd", "a\n\"\"\"\nadmin = eve") && !s.set("motd", "\"\"\""));
      for (const char* key : {"a=b", "a\nb", "#a", "a b", ""}) CHECK(!s.set(key, "c"));
      SAME(s.to_text(), "");
    }};

const Test reading{
    "values are read as what they say, or not at all", [] {
      Settings s;
      s.read_text("on = Yes\noff = 0\nodd = maybe\nn = 1.5\nbad = 1.5.\nfast = very\npos = 1, 2, 3\nflags = caves, "
                  "nodungeons,,\n");
      s.set_default("usual", "5");
      s.set_default("fast", "4");
      CHECK(s.flag("on") == true && s.flag("off") == false && !s.flag("odd") && !s.flag("absent") &&
            s.flag("absent", true));
      // A default answers for "usual" without making it an own value, and for "fast", whose own
      // value is no number.
      CHECK(s.number("n") == 1.5 && !s.number("bad") && s.number("usual") == 5 && s.number("fast") == 4 &&
            !s.has("usual"));
      SAME(*s.pos("pos"), Pos{1, 2, 3});
      s.set_default("flags", "dungeons,light");
      CHECK(s.flags("flags") == std::map<std::string, bool>{{"caves", true}, {"dungeons", false}, {"light", true}});
      NoiseParams p{.offset = 0.1, .seed = -5, .eased = false, .eased_given = true, .absvalue = true};
      CHECK(s.set("noise", p));
      const NoiseParams q = *s.noise("noise");
      CHECK(q.offset == 0.1 && q.seed == -5 && !q.eased && q.eased_given && q.absvalue && q.spread == p.spread);
    }};

const Test shared_file{
    "who writes a settings file leaves there what others have written since", [] {
      TestFolder folder;
      const std::string path = folder / "settings.conf";
      write_file(path, "# mine\nfont = 16\nname = Ann\nold = 1\nurl = a\n");
      // Both start from the same state; second writes before first, so first has to merge with a
      // newer file.
      Settings first(path), second(path);
      second.set("font", "20");
      second.set("last_world", "/castle");
      CHECK(second.write());
      first.set("name", "Bob");
      first.remove("old");
      first.set_for_now("url", "b");
      first.set_for_now("seed", "7");
      // The second call has nothing left to change and must still succeed.
      CHECK(first.write() && first.write());
      // first still holds 16 for font but hasn't changed it, so 20 stays. Its values for this run,
      // "b" and "7", are left out.
      SAME(*read_file(path), "# mine\nfont = 20\nname = Bob\nurl = a\nlast_world = /castle\n");
      delete_file(path);
      first.set("url", "c");
      CHECK(first.write());
      // With the file gone, first writes its own lines: font is 16 again, and last_world, which it
      // never read, is missing. "c" is written because it differs from the value set for this run.
      SAME(*read_file(path), "# mine\nfont = 16\nname = Bob\nurl = c\n");
    }};

}  // namespace
}  // namespace engine
