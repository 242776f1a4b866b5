/*
 * Puts blocks and records into a store, harms the bytes of its files or the process that writes
 * them, and checks what a newly opened store still gives back. Most tests work on plain copies:
 * fill makes a world of known content, its file is read as a string, changed and written into a
 * new folder, and what_is_left opens that folder and counts. A file is read after its Store is
 * destroyed when it must hold everything, and while the Store is open when the log is wanted too.
 * The count of errors_logged runs from the last clear_log, so the order of these calls matters.
 */
#include "engine/base/random.h"
#include "engine/world/store.h"
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <csignal>
#include "engine/base/log.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/testing/refusal.h"
#include "engine/testing/test_folder.h"
#include "engine/world/packed.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// Something of everything that a block can hold.
std::unique_ptr<Block> full_block(Pos at = {3, -2, 1}) {
  // The "gone:" names stand for content without a definition, which must survive storing by name.
  // Every seventh cell gets one: cell 7 is "gone:node_7", and cell 301 is "gone:node_1", since 301
  // % 300 is 1. Bytes and light wrap at 256, so cell 9 holds 279 - 256 = 23.
  auto block = std::make_unique<Block>(at);
  for (int cell = 0; cell < Block::cells; ++cell) {
    block->ids[cell] = id_of_stored(cell % 7 ? Name("ground:stone") : Name(cat("gone:node_", cell % 300)));
    block->bytes[cell] = static_cast<std::uint8_t>(cell * 31);
    block->light[cell] = static_cast<std::uint8_t>(cell / 3);
  }
  block->recount();
  auto& extra = block->extras[4095] = std::make_unique<Block::Extra>();
  // The length is given because the text holds a zero byte, at which a plain C string would end.
  // The 12 counts that byte and the final \xff.
  extra->meta.set("infotext", std::string_view("zero \0 and \xff", 12));
  extra->meta.set("number", 0.1);
  extra->inventory.set_size("main", 4);
  extra->inventory.set_width("main", 2);
  ItemStack stack("gone:tool", 500, 65535);
  stack.meta().set("description", "Old");
  extra->inventory.set("main", 3, stack);
  block->timers[17] = {.started = -1'234'567, .timeout = 68'280'000};
  // The long text also makes the flat form of the block much longer. The test of damaged bytes
  // picks its positions by this length of 100,000, so both must change together.
  block->asleep.push_back({"gone:mob", {0.1, -20.5, 1e-9}, {0, -9.81, 0}, 1.5, 20, std::string(100'000, 'x')});
  block->last_active = 12.5;
  block->last_saved = 13.25;
  block->generated = true;
  return block;
}

const Test comes_back{
    "a stored block comes back byte for byte", [] {
      Game game("proving");
      const auto block = full_block();
      const std::string packed = pack_block(*block);
      const auto back = unpack_block(block->at, packed);
      CHECK(back);
      // Ids can be compared directly because both blocks live in the same game. The name of cell 7
      // is looked up as well, to show that a node without a definition kept its own name.
      CHECK(!std::memcmp(back->ids, block->ids, sizeof block->ids));
      CHECK(!std::memcmp(back->bytes, block->bytes, sizeof block->bytes) &&
            !std::memcmp(back->light, block->light, sizeof block->light));
      SAME(item_of_id(back->ids[7]).name, "gone:node_7");
      CHECK(back->extras.at(4095)->meta == block->extras.at(4095)->meta);
      CHECK(back->extras.at(4095)->inventory.get("main", 3) == block->extras.at(4095)->inventory.get("main", 3));
      SAME(back->extras.at(4095)->inventory.width("main"), 2);
      SAME(back->timers.at(17).started, -1'234'567);
      // Packing again covers the fields that aren't compared one by one above. It needs packing to
      // give the same bytes for the same content.
      CHECK(pack_block(*back) == packed);
      // The right bytes under a wrong position must be refused, so a block can't turn up in
      // another place.
      CHECK(!unpack_block({0, 0, 0}, packed));
    }};

const Test damaged_bytes{
    "damaged blocks are noticed, whatever the damage", [] {
      Game game("proving");
      const auto block = full_block();
      const std::string packed = pack_block(*block), flat = *unsqueeze_block(packed);
      // The steps grow with the size: 0 to 10 one by one, then 12, 14 and so on. That tries the
      // beginning closely and still gets through a long block in few rounds.
      for (std::size_t size = 0; size < packed.size(); size += 1 + size / 10)
        CHECK(!unpack_block(block->at, packed.substr(0, size)));
      CHECK(!unpack_block(block->at, packed + "x"));
      for (std::size_t at = 0; at < packed.size(); at += 1 + at / 20) {
        std::string flipped = packed;
        // Flips exactly one bit, and which one depends on the place: the shift binds tighter than
        // ^, and % tighter than the shift. At byte 22 it is bit 6, as 22 % 8 is 6.
        flipped[at] = static_cast<char>(flipped[at] ^ 1 << at % 8);
        const auto back = unpack_block(block->at, flipped);
        CHECK(!back || pack_block(*back) == packed);  // a few bits of the squeezed form mean nothing
      }
      // With a right check sum around wrong data, as another program may write it. Anything may come out, but safely.
      Random random(1);
      for (int i = 0; i < 500; ++i) {
        std::string changed = flat;
        // Anything but 0 counts as true, so most rounds aim at the tail. Their window starts about
        // 100,400 bytes before the end, to reach what lies around the start of the long text
        // rather than spend the changes inside it.
        const bool in_tail = random.next(0, 3);  // metadata and the rest lie behind the cells
        for (std::int64_t n = random.next(1, 4); n > 0; --n) {
          const auto last = static_cast<std::int64_t>(flat.size()) - 1;
          changed[static_cast<std::size_t>(random.next(in_tail ? last - 100'400 : 0, in_tail ? last - 99'900 : last))] =
              static_cast<char>(random.next(0, 255));
        }
        // Some rounds also shorten the data, down to nothing at the least, so that reading has to
        // cope with an end at any place.
        if (random.next(0, 1))
          changed.resize(static_cast<std::size_t>(random.next(0, static_cast<std::int64_t>(flat.size()))));
        // squeeze_block puts a fitting check sum around the changed data, so it gets past that
        // check to the reading of the fields. Whatever is accepted is packed again to walk through
        // all of it; the result doesn't matter, only that nothing crashes.
        if (const auto back = unpack_block(block->at, squeeze_block(changed))) pack_block(*back);
      }
    }};

int errors_logged() {
  int count = 0;
  for (const LogLine& line : log_lines()) count += line.level == Level::error;
  return count;
}

// The light depends on x alone: cell 16 gets 256 * 1 >> 6 = 4 at x = 0 and 8 at x = 1. Blocks that
// must be told apart by their bytes therefore need a different x.
std::unique_ptr<Block> small_block(Pos at) {
  auto block = std::make_unique<Block>(at);
  for (int cell = 0; cell < Block::cells; ++cell)
    block->light[cell] = static_cast<std::uint8_t>(cell * cell * (at.x + 1) >> 6);
  return block;
}

// A world of 300 blocks and 50 players.
void fill(Store& store) {
  // The digits of i become the place, so all 300 places differ: i = 257 gives {7, 5, 2}.
  // what_is_left must count with the same formulas, for the players' texts too.
  for (int i = 0; i < 300; ++i) store.put_block(*small_block({i % 10, i / 10 % 10, i / 100}));
  for (int i = 0; i < 50; ++i)
    store.put(Store::player, cat("player", i), std::string(500, static_cast<char>('a' + i % 20)));
}
void fill(const std::string& folder) {
  // Nothing is committed here by hand. The Store's destructor commits and waits for the writing,
  // so the file is complete when this returns.
  Store store(folder);
  fill(store);
}
// A block counts when it can be unpacked, a player only when the text is exactly the one that fill
// wrote. Opening may mend the file and set damaged entries aside, so this can change the folder.
std::pair<int, int> what_is_left(const std::string& folder) {
  Store store(folder);
  int blocks = 0, players = 0;
  for (int i = 0; i < 300; ++i) blocks += store.get_block({i % 10, i / 10 % 10, i / 100}) != nullptr;
  for (int i = 0; i < 50; ++i)
    players += store.get(Store::player, cat("player", i)) == std::string(500, static_cast<char>('a' + i % 20));
  return {blocks, players};
}

const Test damaged_file{
    "a damaged file costs only what was damaged, and is kept", [] {
      Game game("proving");
      TestFolder whole;
      fill(whole);
      const std::string bytes = *read_file(whole / "world.sqlite");
      const std::size_t pages = bytes.size() / 4096;
      // The two numbers are the least that must be left, not the exact result, as how much one
      // page holds may vary.
      struct Damage {
        const char* what;
        std::string bytes;
        int blocks, players;
      };
      const auto without_page = [&](std::size_t page) {
        return std::string(bytes).replace(page * 4096, 4096, std::string(4096, '\xa5'));
      };
      // The extra 100 bytes make the cut fall inside a page instead of between two.
      std::vector<Damage> damages{
          {"nothing", bytes, 300, 50},
          {"its second half is gone", bytes.substr(0, pages / 2 * 4096 + 100), 100, 0},
          {"nonsense instead of the head", without_page(0), 300, 50},
          {"the root of the blocks", without_page(1), 300, 50},
          {"the root of the players", without_page(2), 300, 40},
      };
      // Samples about five pages spread over the file: with 200 pages these are 3, 43, 83, 123 and
      // 163. The file must have at least 5 pages, or the step would be 0 and the loop endless.
      for (std::size_t page = 3; page < pages; page += pages / 5)
        damages.push_back({"some page", without_page(page), 290, 40});
      for (const Damage& damage : damages) {
        TestFolder folder;
        CHECK(write_file(folder / "world.sqlite", damage.bytes));
        clear_log();
        const auto [blocks, players] = what_is_left(folder);
        if (blocks < damage.blocks || players < damage.players)
          check_failed(
              __FILE__, __LINE__, cat(damage.what, ": ", blocks, " blocks and ", players, " players are left"));
        // The full count is 300 + 50. Any loss must have been reported, even one within the
        // allowed bounds.
        if (blocks + players < 350) CHECK(errors_logged() > 0);
        // The second opening must find the same: mending is lasting and doesn't cost more each
        // time.
        const auto again = what_is_left(folder);
        CHECK(again == std::pair(blocks, players));
      }
    }};

const Test damaged_head{
    "a flipped bit in the head of the file costs nothing, and the world is saved on", [] {
      Game game("proving");
      TestFolder whole;
      fill(whole);
      const std::string bytes = *read_file(whole / "world.sqlite");
      struct {
        const char* what;
        std::size_t at;
        char bit = 1;
      } bits[] = {{"who may write", 18}, {"the count of free pages", 39}, {"the format", 47},
          {"the version of the program", 61}, {"its lowest byte", 63, 2},
          {"the names of the columns", bytes.find("bytes BLOB")}};
      for (const auto& bit : bits) {
        TestFolder folder;
        std::string flipped = bytes;
        flipped[bit.at] ^= bit.bit;
        write_file(folder / "world.sqlite", flipped);
        {
          // The new blocks lie at z = 9, apart from the 300 that are counted afterwards. finish is
          // called because it throws when writing fails, which the destructor doesn't do.
          Store store(folder);
          for (int i = 0; i < 200; ++i) store.put_block(*small_block({i % 10, i / 10, 9}));
          store.put(Store::module, "new", std::string(100'000, 'x'));
          store.commit();
          store.finish();
        }
        const auto [blocks, players] = what_is_left(folder);
        // The label stands on both sides so that a failed comparison tells which case it was.
        SAME(cat(bit.what, ": ", blocks, " blocks, ", players, " players"), cat(bit.what, ": 300 blocks, 50 players"));
        SAME(Store(folder).get(Store::module, "new").value_or("").size(), 100'000);
      }
    }};

const Test cut_off{
    "what was written is in the file itself, whatever becomes of its log, and a lost file is read from the log", [] {
      Game game("proving");
      TestFolder whole;
      // This store stays open through the whole test. Closing it would work the log into the file
      // and leave nothing to copy.
      Store open(whole);
      const std::string old = *read_file(whole / "world.sqlite");
      fill(open);
      open.commit();
      open.finish();
      const std::string file = *read_file(whole / "world.sqlite"), log = *read_file(whole / "world.sqlite-wal");
      const auto flipped = [&](std::size_t at) {
        std::string bytes = log;
        bytes[at] ^= 4;
        return bytes;
      };
      // Unless a case says otherwise, everything must come back. One harmed page of the log costs
      // nothing beside the complete file, but one block beside the old file, where the log is the
      // only source.
      struct {
        const char* what;
        std::string file, log;
        int blocks = 300, players = 50;
      } cuts[] = {{"only the file was copied", file, ""}, {"the head of the log", file, flipped(17)},
          {"a page in the log", file, flipped(log.size() / 2)}, {"the file is empty", "", log},
          {"a page in the log beside an old file", old, flipped(log.size() / 2), 299},
          {"the head of the log beside an old file", old, flipped(17)}, {"the file is one byte", "x", log},
          {"nothing but a byte", "x", "", 0, 0}};
      for (const auto& cut : cuts) {
        TestFolder folder;
        // No mark file is copied along, so the store takes the log for the world's own and doesn't
        // put it aside as foreign.
        write_file(folder / "world.sqlite", cut.file);
        if (!cut.log.empty()) write_file(folder / "world.sqlite-wal", cut.log);
        clear_log();
        const auto [blocks, players] = what_is_left(folder);
        SAME(cat(cut.what, ": ", blocks, " blocks, ", players, " players"),
            cat(cut.what, ": ", cut.blocks, " blocks, ", cut.players, " players"));
        // Errors are expected exactly when the file isn't the complete one. A harmed log beside a
        // complete file costs nothing and isn't reported as an error.
        CHECK((errors_logged() > 0) == (cut.file != file));
        const bool is_damaged = !cut.log.empty() && cut.log != log;
        // A harmed log must be kept byte for byte. If the kept file is missing, the empty optional
        // differs from the text and the check fails too.
        SAME(cat(cut.what, is_damaged && read_file(folder / "world.sqlite.damaged-wal") != cut.log),
            cat(cut.what, false));
      }
    }};

const Test copied_over{
    "a backup that is copied over a world that was cut off opens as it was", [] {
      Game game("proving");
      TestFolder home;
      fill(home);
      const std::string backup = *read_file(home / "world.sqlite");
      // Opening again puts a new mark into the file, so the backup taken before carries another
      // one than the mark file that is copied below.
      Store open(home);
      for (int i = 0; i < 300; ++i) open.put_block(*full_block({i, 5, 0}));
      open.put(Store::module, "later", "1");
      open.commit();
      open.finish();
      for (const bool is_restored : {false, true}) {
        TestFolder cut_off;
        // Copying all files while the store is open gives the state of a killed game: the log and
        // the mark file are still there.
        for (const std::string& name : files_in(home))
          write_file(cut_off / name.c_str(), *read_file(home / name.c_str()));
        if (is_restored) write_file(cut_off / "world.sqlite", backup);
        clear_log();
        CHECK(what_is_left(cut_off) == std::pair(300, 50));
        // The count of blocks and players is the same in both cases, so "later" tells which state
        // was opened. With the backup, the log is put aside with one error and "later" is gone;
        // without it, "later" comes from the log and nothing is reported.
        SAME(values(bool(Store(cut_off).get(Store::module, "later")), errors_logged()),
            values(!is_restored, int(is_restored)));
      }
    }};

const Test read_by_others{
    "a killed game loses nothing, also while another program reads its world", [] {
      TestFolder folder;
      { Store store(folder); }
      int ready[2];
      CHECK(pipe(ready) == 0);
      const pid_t reader = fork();
      if (reader == 0) {
        sqlite3* file;
        sqlite3_open((folder / "world.sqlite").c_str(), &file);
        // BEGIN alone doesn't read yet. The SELECT starts the reading, and the open transaction
        // then holds on to that state of the database while the game writes.
        sqlite3_exec(file, "BEGIN; SELECT count(*) FROM things", nullptr, nullptr, nullptr);
        // The one byte is the zero at the end of "". It tells the parent that the transaction is
        // open, so the game can't start too early; the sleep keeps it open until the kill.
        if (write(ready[1], "", 1) == 1) sleep(60);
        _exit(0);
      }
      char byte;
      CHECK(read(ready[0], &byte, 1) == 1);
      const pid_t game = fork();
      if (game == 0) {
        Store store(folder);
        store.put(Store::player, "anna", "at home");
        store.commit();
        store.finish();
        // _exit runs no destructors, so the store isn't closed and its log and mark stay, as with
        // a killed game.
        _exit(0);
      }
      waitpid(game, nullptr, 0);
      kill(reader, SIGKILL);
      waitpid(reader, nullptr, 0);
      SAME(Store(folder).get(Store::player, "anna").value_or(""), "at home");
    }};

const Test mended_without_room{
    "a damaged file is left as it is while there is no room to mend it", [] {
      TestFolder folder;
      // 4000 records of 1000 bytes need over 4,000,000 bytes, more than the limit of 3,000,000 set
      // below, so a mended copy can't fit.
      constexpr int records = 4000;
      {
        Store store(folder);
        for (int i = 0; i < records; ++i) store.put(Store::module, std::to_string(i), std::string(1000, 'x'));
      }
      const std::string damaged = std::string(100, 'x') + read_file(folder / "world.sqlite")->substr(100);
      write_file(folder / "world.sqlite", damaged);
      // Without this, writing beyond the limit would end the process by a signal instead of giving
      // an error.
      std::signal(SIGXFSZ, SIG_IGN);
      rlimit limit;
      getrlimit(RLIMIT_FSIZE, &limit);
      // Only the soft limit is lowered. The hard one stays, so that the old limit can be set
      // again.
      const rlimit small{3'000'000, limit.rlim_max};
      setrlimit(RLIMIT_FSIZE, &small);
      const std::string told = refusal([&] { const Store store(folder); });
      setrlimit(RLIMIT_FSIZE, &limit);
      CHECK(contains(told, "Make room on the disk"));
      CHECK(*read_file(folder / "world.sqlite") == damaged);
      // No half-made copy may stay behind, as it would take up the room that is missing.
      SAME(files_in(folder).size(), 1);
      SAME(Store(folder).keys(Store::module).size(), records);
    }};

const Test foreign_file{
    "a file of another program is refused and left as it is", [] {
      TestFolder folder;
      { Store store(folder); }
      std::string bytes = *read_file(folder / "world.sqlite");
      // Each name is replaced by one of the same length, so every offset in the file still fits
      // and it remains a readable database.
      for (const auto& [ours, theirs] : {std::pair("blocks", "trains"), {"things", "tracks"}, {"aside", "depot"}})
        bytes = replace_all(bytes, ours, theirs);
      bytes[63] = 42;  // their version
      write_file(folder / "world.sqlite", bytes);
      const std::string told = refusal([&] { const Store store(folder); });
      CHECK(contains(told, "belongs to another program"));
      CHECK(*read_file(folder / "world.sqlite") == bytes);
    }};

const Test newer_version{
    "a world of a newer version is refused and left as it is", [] {
      TestFolder folder;
      { Store store(folder); }
      std::string bytes = *read_file(folder / "world.sqlite");
      // The names of the tables stay as they are, unlike in the test before, and the message must
      // speak of the version instead of another program.
      bytes[63] = bytes[71] = 99;  // where the file keeps its version
      write_file(folder / "world.sqlite", bytes);
      const std::string told = refusal([&] { const Store store(folder); });
      CHECK(contains(told, "newer version"));
      CHECK(*read_file(folder / "world.sqlite") == bytes);
    }};

const Test damaged_rows{
    "a flipped byte costs one block or one player", [] {
      Game game("proving");
      TestFolder folder;
      const auto block = small_block({1, 2, 3}), other = small_block({4, 2, 3});
      {
        Store store(folder);
        store.put(Store::player, "anna", "the story of anna");
        store.put(Store::player, "bert", "the story of bert");
        store.put_block(*block);
        store.put_block(*other);
      }
      std::string bytes = *read_file(folder / "world.sqlite");
      bytes[bytes.find("story of anna")] = 'S';
      // The two blocks differ in x and so in their bytes, which lets the search find the right
      // one. put_block has updated last_saved in the block itself, so packing it now gives what
      // was stored.
      bytes[bytes.find(pack_block(*block).substr(0, 300)) + 200] ^= 1;
      write_file(folder / "world.sqlite", bytes);
      clear_log();
      {
        Store store(folder);
        CHECK(!store.get(Store::player, "anna") && store.get(Store::player, "bert"));
        CHECK(!store.get_block({1, 2, 3}) && store.get_block({4, 2, 3}));
        // One error for each damaged entry. Setting it aside also removes it, so later questions
        // would find nothing and report nothing.
        SAME(errors_logged(), 2);
        store.put(Store::player, "anna", "a new story");
        store.put_block(*block);
      }
      Store store(folder);
      CHECK(store.get(Store::player, "anna") && store.get_block({1, 2, 3}));
      CHECK(contains(*read_file(folder / "world.sqlite"), "the Story of anna"));
    }};

const Test set_aside{
    "what somebody can't read is set aside and makes room", [] {
      Game game("proving");
      TestFolder folder;
      {
        Store store(folder);
        store.put(Store::player, "anna", "unreadable");
        // The record hasn't been committed yet, so this takes the value from the waiting changes
        // and not from the file.
        store.set_aside(Store::player, "anna");
        CHECK(!store.get(Store::player, "anna"));
        store.put(Store::player, "anna", "new");
      }
      SAME(*Store(folder).get(Store::player, "anna"), "new");
      CHECK(contains(*read_file(folder / "world.sqlite"), "unreadable"));
    }};

const Test one_program{
    "a world that is open elsewhere is refused", [] {
      TestFolder folder;
      const Store store(folder);
      const std::string told = refusal([&] { const Store store(folder); });
      // The folder is locked before the part of the constructor that wraps errors into "can't be
      // opened", so the message arrives unchanged.
      SAME(told, cat("The world ", std::string(folder), " is in use by another program."));
    }};

const Test full_disk{
    "what a full disk refuses is reported and written later", [] {
      TestFolder folder;
      std::signal(SIGXFSZ, SIG_IGN);
      Store store(folder);
      store.put(Store::player, "anna", "1");
      store.commit();
      store.finish();
      clear_log();
      rlimit limit;
      getrlimit(RLIMIT_FSIZE, &limit);
      const rlimit small{100'000, limit.rlim_max};
      setrlimit(RLIMIT_FSIZE, &small);
      // Both records go into one commit, so the small one can't be written either while the big
      // one doesn't fit.
      store.put(Store::player, "anna", "2");
      store.put(Store::module, "big", std::string(1'000'000, 'x'));
      store.commit();
      CHECK(refuses([&] { store.finish(); }) && errors_logged() > 0);
      // The failed batch is back in the queue, which is asked before the file. The file still has
      // "1".
      SAME(*store.get(Store::player, "anna"), "2");
      setrlimit(RLIMIT_FSIZE, &limit);
      store.put(Store::player, "bert", "3");
      // This commit is merged with the older changes that failed, where newer values win. Once
      // finish returns, the queue is empty and the answers below come from the file.
      store.commit();
      store.finish();
      SAME(*store.get(Store::player, "anna"), "2");
      SAME(store.get(Store::module, "big")->size(), 1'000'000);
    }};

const Test killed{
    "killed at any moment, a world is of one moment and loses nothing that was finished", [] {
      TestFolder folder;
      int last = 0;
      for (int round = 0; round < 10; ++round) {
        int ends[2];
        CHECK(pipe(ends) == 0);
        const pid_t child = fork();
        if (child == 0) {
          Store store(folder);
          // The numbers go on from the last round, so an older state can't pass for a newer one.
          // Each n is one commit of six records.
          for (int n = last + 1;; ++n) {
            for (const auto kind : {Store::player, Store::account, Store::module}) {
              store.put(kind, cat("thing", n % 5), std::to_string(n));
              store.put(kind, "n", std::to_string(n));
            }
            store.commit();
            if (n % 3 == 0) store.finish();
            // A number is sent only after finish has returned, so whatever the parent reads from
            // the pipe must be on disk.
            if (n % 3 == 0 && write(ends[1], &n, sizeof n) != sizeof n) _exit(1);
          }
        }
        // The parent must close its own writing end, or the loop that empties the pipe would never
        // see its end.
        close(ends[1]);
        int finished = 0;
        CHECK(read(ends[0], &finished, sizeof finished) == sizeof finished);
        // Moves the kill to another moment in each round: 0, 7919, 15,838 microseconds and so on,
        // below 30,000.
        usleep(static_cast<useconds_t>(round * 7919 % 30'000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // The child may have finished more before it died. The last number in the pipe is the one
        // that counts.
        for (int n; read(ends[0], &n, sizeof n) == sizeof n;) finished = n;
        close(ends[0]);
        Store store(folder);
        const std::string n = store.get(Store::player, "n").value_or("0");
        // All three kinds were put before the same commit, so a difference between them would mean
        // that half a commit was kept.
        for (const auto kind : {Store::account, Store::module}) SAME(store.get(kind, "n").value_or("0"), n);
        last = std::stoi(n);
        // A later commit may have reached the disk without being reported, so last can be greater,
        // but never less. With last = 17, "thing2" must hold 17 as well.
        CHECK(last >= finished);
        SAME(*store.get(Store::module, cat("thing", last % 5)), n);
      }
    }};

}  // namespace
}  // namespace engine
