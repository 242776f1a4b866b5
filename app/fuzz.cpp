// fuzz [SECONDS [SEED]]: feeds broken texts to every reader of what comes from outside. None may crash, hang or tell
// two stories about one text. Meant for a build with sanitizers; the seed that it names repeats a run.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include "engine/base/random.h"
#include "engine/client/form_parse.h"
#include "engine/client/records.h"
#include "engine/objects/body.h"
#include "engine/server/game.h"
#include "engine/server/joining.h"
#include "engine/server/server.h"
#include "engine/world/packed.h"
#include "engine/world/schematic.h"
#include "engine/world/store.h"

namespace engine {
namespace {

// The exception leaves the reader and run, and is caught in the child process of main, which
// prints it and ends with 1. So the first broken rule ends the whole run.
void expect(bool holds, const char* what) {
  if (!holds) throw std::runtime_error(what);
}

void read_table(const std::string& text) {
  const Value value = deserialize(text);
  // Called without looking at the results, as is dump: these only have to get through the text.
  deserialize_entries(text);
  dump(value);
  expect(deserialize(serialize(value)) == value, "a table reads back as another one");
}
void read_json_text(const std::string& text) {
  const Value value = read_json(text);
  const std::string written = write_json(value);
  // Compares the two written texts rather than the values: what was written once must come out the
  // same when read and written again.
  expect(write_json(read_json(written)) == written, "JSON reads back as something else");
}
void read_settings(const std::string& text) {
  Settings s, again, with_text;
  // Whatever the text holds, the settings got from it must survive being written and read. The
  // typed getters in the loop are only called to see that they cope with any value.
  s.read_text(text);
  again.read_text(s.to_text());
  for (const std::string& key : s.keys()) {
    expect(again.text(key) == s.text(key), "a setting reads back as another one");
    s.number(key);
    s.flag(key);
    s.flags(key);
    s.pos(key);
    s.noise(key);
  }
  // A text that set refuses can't get into a file, so there is nothing more to check.
  if (!with_text.set("key", text)) return;
  // The second setting comes after the text, so a value that isn't closed properly would swallow
  // it and one that ends early would add keys. Either way there wouldn't be exactly two.
  with_text.set("last", "1");
  Settings read;
  read.read_text(with_text.to_text());
  expect(read.keys().size() == 2 && read.text("key") == text, "a value got out of its setting");
}
void read_item(const std::string& text) {
  const ItemStack stack = ItemStack::read(text);
  expect(ItemStack::read(stack.to_text()) == stack, "an item string reads back as another stack");
  stack.tool_caps();
  stack.description();
}
void read_form(const std::string& text) {
  // Needs at least one player in the game; run sees to that after every text.
  Player player = players().front();
  show_form(player, "form", text);
  FormFields fields;
  for (const FormElement& e : visible_form(player)) {
    // At most ten elements are taken, and the text itself comes on top as an eleventh field.
    if (fields.all.size() < 10) fields.all.emplace_back(e.name, e.value);
    try {
      // Refusing a value with a runtime_error is a proper answer here, so it is dropped. Other
      // kinds of exceptions still end the run.
      if (!e.name.empty()) fill_in(visible_form(player), {{e.name, e.text}});
    } catch (const std::runtime_error&) {
    }
  }
  fields.all.emplace_back(text, text);
  submit_form(player, "form", fields);
  // The same fields once more, now with the broken text as the name of the form, which needn't be
  // one that is shown.
  submit_form(player, text, fields);
  form_event(text);
  // Put into a label, the escaped text must still give one element. A bracket or semicolon that
  // took effect would end the label early or begin another.
  expect(parse_form("label[0,0;" + form_escape(text) + "]").size() == 1, "an escaped text got out of its element");
}
void read_small(const std::string& text) {
  // Only asks that the written position can be read, not that it is the same: the text may have
  // rounded it.
  if (const auto pos = read_pos(text)) expect(read_pos(pos_text(*pos)).has_value(), "a position doesn't read back");
  read_color(text);
  read_number(text);
  read_whole(text);
  plain_text(text);
  translate(text, text);
  typed_text(text);
  // Half of the bytes may end in the middle of a letter of several bytes.
  cut_text(text, text.size() / 2);
  // The text stands between "<" and ">", with a coloured "|" behind. If it began a colour or
  // translation that isn't closed, that could eat the signs after it, and the plain text would no
  // longer end with ">|".
  const std::string around = plain_text(cat(S("<@1>", text), colored("red", "|")));
  expect(around.starts_with('<') && around.ends_with(">|"), "a text got hold of those around it");
}
void read_schematic_text(const std::string& text) {
  const auto schematic = parse_schematic(text);
  // A null pointer means that the text was refused, which is fine. Once accepted, its written form
  // must be accepted too.
  if (schematic) expect(parse_schematic(schematic_text(*schematic)) != nullptr, "a schematic doesn't read back");
}
// The result is dropped: a block may be refused or accepted, as long as reading it ends well.
void read_block(const std::string& text) { unpack_block({0, 0, 0}, text); }
// Nearly all changes to a packed block end at its check sum; behind that, anything must be read safely as well.
void read_flat_block(const std::string& text) {
  if (const auto block = unflatten_block({0, 0, 0}, text)) pack_block(*block);
}
// The player is removed at once, so that the next text can use the same name.
void read_player(const std::string& text) { remove_player(add_player("other", text)); }
void read_line(const std::string& text) {
  say("reader", text);
  // The same text first as chat and then as a command. Commands may throw the reader out of the
  // game, which run puts right.
  say("reader", "/" + text);
}

struct Reader {
  const char* name;
  void (*read)(const std::string&);
  std::vector<std::string> seeds;
};
// Some seeds are taken from the live world and its first player, so the game must run and somebody
// must have joined.
std::vector<Reader> readers() {
  const Player player = players().front();
  // Gives the block that is packed below a form, an inventory and a timer, so that changes to its
  // bytes can hit those as well.
  meta({0, 1, 0}).set("formspec", "size[1,1]");
  inventory({0, 1, 0}).set_size("main", 2);
  start_timer({0, 1, 0}, 5);
  return {
      {"table", read_table,
          {"return {1,2.5,\"a\\nb\",{x=true,[\"a b\"]=-1/0,[3]=nil}}",
              "return {[[long]], -- note\n 0x1F; a = 'b\\065\\x41',}", "return math.huge"}},
      {"JSON", read_json_text, {"{\"a\":[1,-2.5e3,null,true],\"b\":\"\\u00e4\\ud83d\\ude00\\n\"}", "[[],{},\"\"]"}},
      {"settings", read_settings,
          {"# note\nname = Ann\nlong = \"\"\"\na\nb = c\n\"\"\"\nflags = a,nob\n",
              "noise = {\n  offset = 1\n  spread = (1,2,3)\n  flags = eased\n}\n"}},
      {"item", read_item,
          {"ground:stone 12 300", "ground:pick 1 5 {\"description\":\"a b\",\"x\":\"1\"}", "\"a b\" 2",
              "ground:stick"}},
      {"form", read_form,
          {"size[8,9]field[0,0;3,1;name;Label;${key}]button[1,2;3,4;go;Go]text_list[0,0;1,1;l;a,b\\,c;2;false]",
              "scroll_area[0,0;1,1;s;vertical;0.1]scrollbar[0,0;1,1;vertical;s;5]scroll_area_end[]",
              "list[current_player;main;0,0;8,4;8]listring[]tooltip[go;a]checkbox[0,0;c;x;true]",
              "tabheader[0,0;t;a,b;1]drop_down[0,0;1,1;d;a,b;1;true]", "CHG:3:1"}},
      {"small text", read_small,
          {"(1,-2.5,3e1)", "1 2 3", "#ff8800cc", "darkred", colored("red", S("a @1 b", S("c"))),
              "12345678901234567890"}},
      {"schematic", read_schematic_text,
          {"T a:tree byte 3 force\nL a:leaf chance 100\n\nlayer 0-1\n...\n.T.\n\nlayer 3 chance 7\nLL.\n..T\n"}},
      {"block", read_block, {pack_block(make_block({0, 0, 0}))}},
      {"flat block", read_flat_block, {*unsqueeze_block(pack_block(make_block({0, 0, 0})))}},
      {"player", read_player, {player_record(player)}},
      {"line", read_line,
          {"hello all", "help all", "msg reader hi", "teleport reader 1,2,3", "teleport 5,5,5", "time 12:30", "time 5",
              "spawnentity __builtin:item 1,2,3", "grant reader all", "privs reader", "revoke reader fly",
              "clearinv reader", "give reader x:y 5", "pulverize", "unban reader"}},
  };
}

// Makes one to six random changes to the text, each on top of those before. Everything random
// comes from the given generator, so the same state of it gives the same text.
std::string broken(std::string text, const std::vector<std::string>& seeds, Random& random) {
  constexpr const char* pieces[] = {"-1", "99999999999999999999", "1e999", "nan", "0", "{", "}", "[", "]", "\"", "\\",
      ";", ",", "=", "\n", "\"\"\"", "${", "--[[", "return ", "\x0e", "\x1f", "\x0f", "\x11", "\xff"};
  // Gives 0 to n - 1, so n must be at least 1. That is why sizes that may be 0 get 1 added below.
  const auto below = [&](std::size_t n) {
    return static_cast<std::size_t>(random.next(0, static_cast<std::int64_t>(n) - 1));
  };
  for (int changes = 1 + static_cast<int>(below(6)); changes > 0; --changes) {
    // at may be the very end of the text, where inserting appends. length is at most 20 and never
    // goes past the end: with 5 letters and at = 3 it is 0 to 2.
    const std::size_t at = below(text.size() + 1), length = below(std::min<std::size_t>(text.size() - at, 20) + 1);
    switch (below(6)) {
      case 0: text.erase(at, length); break;
      case 1: text.insert(at, pieces[below(std::size(pieces))]); break;
      case 2: text.insert(at, 1, static_cast<char>(random.bits())); break;
      case 3:
        // Flips a single bit; at the very end there is no letter to change.
        if (at < text.size()) text[at] ^= static_cast<char>(1 << below(8));
        break;
      case 4:
        // Repeats the piece up to 299 times, for deep nesting and long runs. Each copy goes in
        // front of the last, so the same piece still stands at this place for the next turn.
        for (std::size_t i = below(300), part = 0; i > part; --i) text.insert(at, text, at, length);
        break;
      case 5: {
        const std::string& other = seeds[below(seeds.size())];
        // Puts in the tail of a seed of the same reader, from a random place on, which may be
        // empty.
        text.insert(at, other, below(other.size() + 1));
        break;
      }
    }
  }
  return text;
}

// What is being read, seen by the process that watches.
struct Shown {
  char reader[32];
  std::size_t size;
  std::uint64_t count;
  char text[1 << 20];
};

int run(Shown& shown, std::int64_t seed, double seconds) {
  Game game("proving");
  join_game("reader");
  // Comes after joining, since the seeds are built from the player.
  const std::vector<Reader> all = readers();
  Random random(seed);
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  // The count goes up only after a text is done, so the one that fails isn't counted and the
  // watcher can tell progress by it.
  for (; std::chrono::steady_clock::now() < end; ++shown.count) {
    const Reader& reader = all[shown.count % all.size()];
    // The readers take turns, and each moves to its next seed once a round. With 11 readers, count
    // 25 is reader 25 % 11 = 3, the items, with seed 25 / 11 % 4 = 2.
    const std::string text = broken(reader.seeds[shown.count / all.size() % reader.seeds.size()], reader.seeds, random);
    // Shown before it is read, so that it is still there after a crash. The copied text has no
    // closing zero, hence the size.
    std::snprintf(shown.reader, sizeof shown.reader, "%s", reader.name);
    shown.size = std::min(text.size(), sizeof shown.text);
    text.copy(shown.text, shown.size);
    reader.read(text);
    // Lets the game work on what the texts have set going, and empties the log, which would
    // otherwise grow all the while.
    if (shown.count % 1000 == 0) {
      game.step();
      clear_log();
    }
    // A line may have removed or banned the player whom the other readers need.
    if (!find_player("reader")) {
      unban("reader");
      join_game("reader");
    }
  }
  return 0;
}

}  // namespace
}  // namespace engine

int main(int count, char** words) {
  using namespace engine;
  const double seconds = count > 1 ? std::atof(words[1]) : 10;
  const std::int64_t now = std::chrono::system_clock::now().time_since_epoch().count();
  // Without a given seed the clock picks one from 0 to 999,999.
  const std::int64_t seed = count > 2 ? std::atoll(words[2]) : now % 1'000'000;
  std::printf("seed %lld\n", static_cast<long long>(seed));
  // Sent out before the fork, or the child would hold a copy of the buffered line and print it
  // again.
  std::fflush(stdout);
  // Shared, so the parent sees what the child writes even after that has died. Such memory starts
  // as zeros, so the count does too.
  Shown& shown =
      *static_cast<Shown*>(mmap(nullptr, sizeof(Shown), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  const pid_t reader = fork();
  if (reader == 0) {
    try {
      // The child ends here or in the handler and never reaches the watching below.
      std::exit(run(shown, seed, seconds));
    } catch (const std::exception& error) {
      std::printf("%s\n", error.what());
      std::exit(1);
    }
  }
  int status = 0;
  // Looks once a second whether the child has ended; waitpid gives 0 while it runs. still counts
  // the looks in a row that found no new text done, starting the game included.
  for (std::uint64_t last = 0, still = 0; waitpid(reader, &status, WNOHANG) == 0; sleep(1)) {
    still = shown.count == last ? still + 1 : 0;
    last = shown.count;
    if (still == 30) {
      std::printf("no answer for 30 s\n");
      // Doesn't leave the loop: the next waitpid collects the killed child, whose status isn't 0,
      // so the text it hung on is printed below.
      kill(reader, SIGKILL);
    }
  }
  std::printf("%llu texts read\n", static_cast<unsigned long long>(shown.count));
  if (status == 0) return 0;
  // Any bytes may be in the text, so it is printed through dump instead of raw.
  std::printf("failed at this %s:\n%s\n", shown.reader, dump(std::string(shown.text, shown.size)).c_str());
  return 1;
}
