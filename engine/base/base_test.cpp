/*
 * Tests the basic helpers for stored values, random numbers, paths, files and clocks through their
 * public functions. The tests don't depend on each other. The file test works in a temporary
 * folder that it deletes, and the clock test puts the shared clocks back at its end.
 */
#include <cstdlib>
#include "engine/base/clock_state.h"
#include "engine/base/files.h"
#include "engine/base/metadata.h"
#include "engine/base/random.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test metadata{
    "metadata gives numbers back exactly and forgets empty texts", [] {
      Metadata m;
      constexpr long long lowest = std::numeric_limits<long long>::min();
      m.set("clock", 1'700'000'123'456'789.25);
      m.set("big", lowest);
      m.set("text", "12.7 apples");
      m.set("odd", "x");
      CHECK(m.real("clock") == 1'700'000'123'456'789.25 && m.whole("big") == lowest);
      // A number is read from the beginning of the text, and what has none or is absent gives 0.
      CHECK(m.whole("text") == 12 && m.real("text") == 12.7 && m.whole("odd") == 0 && m.whole("absent") == 0);
      m.changed = false;
      m.set("odd", "x");
      m.remove("absent");
      // Setting the same value or removing an absent key must not count as a change.
      CHECK(!m.changed);
      for (const char* key : {"clock", "big", "text", "odd"}) m.set(key, "");
      CHECK(m.empty() && m.changed && m.fields().empty());
    }};

const Test random{
    "a seed gives one sequence, spread evenly over any range", [] {
      Random a(-5), b(-5), c(-4);
      CHECK(a.bits() == b.bits() && a.bits() != c.bits());
      int counts[7] = {};
      for (int i = 0; i < 70'000; ++i) ++counts[a.next(-3, 3) + 3];
      // 70,000 draws over 7 values make about 10,000 each, and 500 more or fewer is allowed.
      for (int n : counts) CHECK(n > 9'500 && n < 10'500);
      // An upper end below the lower one gives the lower one.
      CHECK(a.next(5, 5) == 5 && a.next(5, 1) == 5);
      // This range has 2^64 values, a count that doesn't fit into 64 bits. Nothing is compared, it
      // just has to run.
      a.next(std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max());
    }};

const Test seeds{
    "a number is its own seed, and any other text has a steady one", [] {
      CHECK(read_seed("77") == 77 && read_seed(" -2 ") == static_cast<std::uint64_t>(-2) &&
            read_seed("18446744073709551615") == ~0ull);
      // 18446744073709551616 is one above the largest 64-bit number, so it must be treated as text
      // and not be cut down to the largest.
      std::set<std::uint64_t> seeds;
      for (const char* text : {"hello", "Hello", "18446744073709551616", "99999999999999999999", "7 seas", "-", ""})
        seeds.insert(read_seed(text));
      CHECK(seeds.size() == 7 && !seeds.contains(0) && !seeds.contains(~0ull));
      // A fixed number, so that a change to the way texts become seeds is noticed.
      SAME(std::to_string(read_seed("hello")), "12318688712325458082");
    }};

const Test modules{
    "the folder of a module holds all its files", [] {
      struct {
        const char* file;
        const char* folder;
      } cases[] = {{"games/a/mods/CORE/b/b.cpp", "games/a/mods/CORE/b"},
          {"/x/mods/y/games/a/mods/ITEMS/MORE/b/parts/c.cpp", "/x/mods/y/games/a/mods/ITEMS/MORE/b"},
          {"games/a/mods/PACKS/b/core/c.cpp", "games/a/mods/PACKS/b"},
          {"builtin/mainmenu/tabs.cpp", "builtin/mainmenu"}, {"c.cpp", "c.cpp"}};
      for (const auto& c : cases) SAME(module_folder_of(c.file), c.folder);
    }};

const Test files{
    "a file is written whole or not at all", [] {
      std::string folder = "/tmp/files_test.XXXXXX";
      CHECK(mkdtemp(folder.data()));
      const std::string path = folder + "/sub/file";
      // The first write must fail because its folder doesn't exist yet, so the order matters.
      CHECK(!write_file(path, "x") && make_folder(folder + "/sub"));
      CHECK(write_file(path, "old") && write_file(path, std::string(100'000, 'n')));
      SAME(read_file(path)->size(), 100'000);
      CHECK(!read_file(folder) && !read_file(path + "2") && !write_file(folder + "/sub", "x"));
      SAME(join(files_in(folder + "/sub"), " "), "file");
      SAME(join(folders_in(folder), " "), "sub");
      CHECK(delete_folder(folder) && !file_exists(folder));
    }};

const Test clocks{
    "the clocks follow the steps", [] {
      start_clocks({.age = 5.5, .time_of_day = 0.999, .day = 2});
      const Micros begin = step_time();
      // 3 seconds at 72 times the speed are 216 of a day's 86400, or 0.0025. So 0.999 passes
      // midnight to about 0.0015 on day 3.
      for (int i = 0; i < 30; ++i) advance_clocks(0.1);
      SAME(step_time() - begin, 3'000'000);
      SAME(exact_world_age(), 8.5);
      SAME(world_age(), 8);
      CHECK(day_count() == 3 && time_of_day() < 0.01);
      set_time_of_day(0.49);
      SAME(time_of_day(), 0.49);
      SAME(day_count(), 3);
      const Calendar c = calendar();
      SAME(cat(c.year, '-', c.month, '-', c.day, ' ', c.hour, ':', c.minute, ':', c.second), "2024-1-15 12:0:3");
      SAME(c.weekday, 1);
      start_clocks({});
    }};

}  // namespace
}  // namespace engine
