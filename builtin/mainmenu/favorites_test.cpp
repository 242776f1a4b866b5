/*
 * Tests the favorites through their public functions, with real files in the folder of a House.
 * Each Menu made with open_launcher is one start of the launcher, so a later Menu shows what came
 * back from the file. The results are compared as plain text: a line of name, address, port and
 * description for each favorite, and the names of the files in one row. Where a test needs a
 * certain file or setting, it puts that in place before the Menu opens.
 */
#include "builtin/mainmenu/test_house.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/testing/check.h"

namespace mainmenu {
namespace {

constexpr const char* folder = "voxel-games/client/serverlist/";

std::string favorites() {
  std::string all;
  for (const server_entry& f : serverlistmgr::get_favorites())
    all += cat(f.name, "|", f.address, "|", f.port, "|", f.description, "\n");
  return all;
}
std::string files(const House& house) { return join(files_in(house.folder / folder), " "); }

const Test changes{
    "the latest favorite comes first and none is there twice", [] {
      const House house{{"a", ""}};
      const server_entry a{.name = "A", .description = "two\nlines", .address = "a.org", .port = 1, .clients = 5},
          b{.address = "b.org", .port = 2};
      {
        Menu menu(open_launcher);
        // Adding `a` again moves it before `b` instead of listing it twice.
        for (const server_entry& entry : {a, b, a}) serverlistmgr::add_favorite(entry);
        // remove() tells "A.org" from "a.org", so both are listed here.
        serverlistmgr::add_favorite({.address = "A.org", .port = 1});
        SAME(favorites(), "|A.org|1|\nA|a.org|1|two\nlines\n|b.org|2|\n");
        // Nothing goes, because b.org is known at port 2. The next line passes a reference into
        // the list itself, which must survive the reading anew.
        serverlistmgr::delete_favorite({.address = "b.org", .port = 1});
        serverlistmgr::delete_favorite(serverlistmgr::get_favorites()[0]);
      }
      {
        Menu menu(open_launcher);
        SAME(favorites(), "A|a.org|1|two\nlines\n|b.org|2|\n");
        serverlistmgr::delete_favorite(a);
        serverlistmgr::delete_favorite(b);
      }
      Menu menu(open_launcher);
      SAME(favorites(), "");
      // The last deletion leaves a file with an empty list, not an empty file.
      SAME(read_file(house.folder / folder + files(house)).value_or(""), "[]");
    }};

const Test two_launchers{
    "a favorite that another launcher has added stays", [] {
      const House house{{"a", ""}};
      Menu menu(open_launcher);
      serverlistmgr::add_favorite({.address = "a.org", .port = 1});
      // Overwrites the file behind the open launcher's back, as a second one would.
      house.add(cat(folder, "favorites.json"), R"([{"address": "b.org", "port": 2}, {"address": "a.org", "port": 1}])");
      serverlistmgr::add_favorite({.address = "c.org", .port = 3});
      // The list is c, b, a by now, so index 2 is a.org.
      serverlistmgr::delete_favorite(serverlistmgr::get_favorites()[2]);
      SAME(favorites(), "|c.org|3|\n|b.org|2|\n");
    }};

constexpr const char* legacy =
    "junk\n[Server]\n A \na.org\n30000\n\n[server]\n\nb.org\n70000\ntoo high\n[server]\nC\nc\n1\n\n"
    "[server]\nD\nd.org\n4\n[SERVER]\nE\ne.org\n5\nlost\n[server]\n\nA.ORG\n30000\ndouble\n[server]\nF\nf.org\n6";

// `name` is the setting; `left` the files afterwards, `next` the setting.
const Test files_of_all_kinds{
    "favorites are found in files of all kinds, and no file is lost", [] {
      constexpr const char* found = "A|a.org|30000|\nF|f.org|6|\n";
      // Where "f.txt" is set but only "f.json" exists, the setting stays as it is, because reading
      // JSON saves nothing.
      const struct {
        const char *name, *file, *text, *next, *left, *favorites;
      } cases[] = {
          {"f.txt", "f.txt", legacy, "f.json", "f.json", found},
          {"f.json", "f.txt", legacy, "f.json", "f.json", found},
          {"f", "f", legacy, "f", "f", found},
          {"f.txt", "f.json", R"([{"address": "a.org", "port": 5}])", "f.txt", "f.json", "|a.org|5|\n"},
          {"F.JSON", "F.JSON",
              R"([{"address": "a.org", "port": 5}, {"address": "A.org", "port": 5}, {"port": 6}, {"address": "b", "port": 1.5}, 7])",
              "F.JSON", "F.JSON", "|a.org|5|\n"},
          {"f.json", "f.json", "[{", "f.json", "f.json", ""},
          {"f.json", "f.json", "\xEF\xBB\xBF[{\"address\": \"a.org\", \"port\": 5}]", "f.json", "f.json",
              "|a.org|5|\n"},
          {"f.txt", "f.txt", "\xEF\xBB\xBF[server]\nG\ng.org\n7\n", "f.json", "f.json", "G|g.org|7|\n"},
      };
      for (const auto& c : cases) {
        const House house{{"a", ""}};
        house.add(cat(folder, c.file), c.text);
        settings().set("serverlist_file", c.name);
        // The second start reads what the first one left, so a conversion must give the same list,
        // setting and files again.
        for (int start = 1; start <= 2; ++start) {
          Menu menu(open_launcher);
          SAME(favorites(), c.favorites);
          SAME(cat(settings().text("serverlist_file"), ": ", files(house)), cat(c.next, ": ", c.left));
        }
      }
      std::string warnings;
      // Several cases read the same old text, so each warning is collected once.
      for (const LogLine& line : log_lines())
        if (line.level == Level::warning && contains(line.text, " at line ") && !contains(warnings, line.text))
          warnings += line.text + "\n";
      SAME(warnings,
          "Malformed favorites file, missing port at line 12\nMalformed favorites file, missing address at line 17\n"
          "Potentially malformed favorites file, overran at line 22\n");
    }};

const Test kept{
    "what can't be read isn't written over", [] {
      const House house{{"a", ""}};
      house.add(cat(folder, "f.json"), "[{");
      settings().set("serverlist_file", "f.json");
      Menu menu(open_launcher);
      // The first favorite moves the unreadable text to "f.json.old". The second finds the
      // launcher's own file and makes no further copy.
      for (int port : {1, 2}) serverlistmgr::add_favorite({.address = "a.org", .port = port});
      SAME(files(house), "f.json f.json.old");
      SAME(read_file(house.folder / folder + "f.json.old").value_or(""), "[{");
    }};

}  // namespace
}  // namespace mainmenu
