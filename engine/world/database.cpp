/*
 * Keeps a world in one SQLite file: blocks under a number, other things under kind and key, and
 * damaged bytes set aside. Opening turns away files that it mustn't touch, sets up the log, makes
 * the tables and prepares the statements once. Later calls wrap one of these in a short-lived
 * Statement, which binds values in order, steps through the rows and resets at its end. Changes
 * arrive as a Batch, whose block bytes can live in recycled memory, and write() stores it in one
 * transaction. Failed steps and SQL end in fail(), which tells damage from other trouble.
 */
#include "engine/world/database.h"
#include <sqlite3.h>
#include <unistd.h>
#include <algorithm>
#include <ctime>
#include <fstream>
#include <mutex>
#include "engine/base/text.h"
#include "engine/world/packed.h"

namespace engine {
namespace {

// A newer version than this one writes its number into `user_version` and `application_id`. With a number in one of
// them alone the file is damaged. Above the lowest byte, `application_id` has room for a mark.
constexpr int version = 1;

// secure_delete keeps rows that are gone from coming back when a damaged file is searched for what is left. What is
// written goes from the log into the file at once: the log alone is easily lost, and one wrong bit ends it.
constexpr const char* manner = R"(
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = FULL;
  PRAGMA wal_autocheckpoint = 1;
  PRAGMA secure_delete = ON;
  PRAGMA cell_size_check = ON;)";
// The version is set in the same transaction as the tables, so a file never carries the number
// without them. IF NOT EXISTS lets this run over a file that has its tables but not the right
// number.
constexpr const char* tables = R"(
  BEGIN IMMEDIATE;
  CREATE TABLE IF NOT EXISTS blocks(at INTEGER PRIMARY KEY, bytes BLOB NOT NULL);
  CREATE TABLE IF NOT EXISTS things(id INTEGER PRIMARY KEY, kind TEXT NOT NULL, key TEXT NOT NULL, bytes BLOB NOT NULL, sum INTEGER NOT NULL, UNIQUE(kind, key));
  CREATE TABLE IF NOT EXISTS aside(id INTEGER PRIMARY KEY, what TEXT NOT NULL, noticed TEXT NOT NULL, bytes BLOB NOT NULL);
  PRAGMA user_version = 1;
  COMMIT;)";

// Gives 1 when there are tables but none with a name used here. A new, empty file gives 0: its
// count is 0, which settles the AND although sum() over no rows is NULL.
constexpr const char* are_foreign =
    "SELECT count(*) > 0 AND sum(name IN ('blocks', 'things', 'aside')) = 0 FROM sqlite_master WHERE type = 'table'";

// Memory that goes round between batches: fresh pages can cost more time than what is copied into them.
class UsedMemory : public std::pmr::memory_resource {
  // Only a piece of exactly the wanted size is used again, since do_deallocate() files pieces
  // under their size. The lock is needed because one resource serves all batches.
  void* do_allocate(std::size_t size, std::size_t) override {
    const std::lock_guard guard(lock_);
    const auto fitting = free_.find(size);
    if (fitting == free_.end()) return ::operator new(size);
    kept_ -= size;
    return free_.extract(fitting).mapped();
  }
  void do_deallocate(void* memory, std::size_t size, std::size_t) override {
    const std::lock_guard guard(lock_);
    // At most 64 MiB wait for reuse; a piece that would exceed that goes back to the heap.
    if (kept_ + size > most_kept) return ::operator delete(memory);
    kept_ += size;
    free_.emplace(size, memory);
  }
  bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }

  static constexpr std::size_t most_kept = 64 << 20;
  std::mutex lock_;
  std::multimap<std::size_t, void*> free_;
  std::size_t kept_ = 0;
};

std::string now() {
  const std::time_t time = std::time(nullptr);
  char text[32];
  std::tm parts;
  std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", localtime_r(&time, &parts));
  return text;
}

// Such a file would open, and never be saved. A log that can't be written keeps its file from being written too.
void refuse_read_only(const std::string& path) {
  // A missing file is no obstacle: SQLite creates the database and its two companions when it
  // needs them.
  for (const char* end : {"", "-wal", "-shm"})
    if (::access((path + end).c_str(), W_OK) != 0 && errno != ENOENT)
      throw std::runtime_error(cat("the file ", path, end, " can't be written to"));
}

}  // namespace

// Mixing in the length after each part keeps the borders apart: kind "ab" with key "c" gives other
// steps than "a" with "bc". The result is stored as a signed number, as SQLite has no unsigned
// 64-bit integers. Any change to this calculation makes things already stored look damaged.
std::int64_t sum_of(const ThingKey& key, std::string_view bytes) {
  std::uint64_t sum = 14695981039346656037u;
  for (const std::string_view part : {std::string_view(key.first), std::string_view(key.second), bytes}) {
    for (const unsigned char c : part) sum = (sum ^ c) * 1099511628211u;
    sum = (sum ^ part.size()) * 1099511628211u;
  }
  return static_cast<std::int64_t>(sum);
}

std::optional<int> mark_in_head(const std::string& path) {
  constexpr std::size_t place = 68, size = 4;
  // Starts as zeros, so a missing or empty file fails the test for SQLite's opening words and
  // yields nothing.
  std::string head(place + size, 0);
  std::ifstream(path, std::ios::binary).read(head.data(), place + size);
  if (!head.starts_with("SQLite format 3")) return {};
  std::uint32_t mark = 0;
  // The highest byte comes first: 0, 0, 3, 1 gives 3 * 256 + 1 = 769. The cast keeps bytes above
  // 127 from being extended with their sign.
  for (const char c : head.substr(place)) mark = mark << 8 | static_cast<std::uint8_t>(c);
  return static_cast<int>(mark);
}

Batch new_batch() {
  // Never deleted, so that a batch which lives until the program ends can still give its memory
  // back.
  static UsedMemory* const used = new UsedMemory;
  Batch batch;
  batch.memory.push_back(std::make_shared<std::pmr::monotonic_buffer_resource>(1 << 18, used));
  return batch;
}
void prepare_batches() {
  Batch batch = new_batch();
  // Writes to 4 MiB in steps of 4 KiB, so that the system really provides the pages. When the
  // batch ends here, its pieces go to the UsedMemory for later batches.
  for (int i = 0; i < 4 << 20; i += 1 << 12) std::memset(batch.memory[0]->allocate(1 << 12), 0, 1 << 12);
}
void Batch::add_older(Batch older) {
  // The strings taken over below still lie in the older batch's memory, so this batch must share
  // its ownership.
  memory.insert(memory.end(), older.memory.begin(), older.memory.end());
  // merge() takes only keys that are absent here. A removal is an entry too, so it also keeps an
  // older value from coming back.
  blocks.merge(older.blocks);
  things.merge(older.things);
  aside.insert(aside.begin(), std::move_iterator(older.aside.begin()), std::move_iterator(older.aside.end()));
}

// One use of a prepared statement: values in, rows out, ready for the next use at its end.
class Database::Statement {
 public:
  Statement(Database& database, sqlite3_stmt* statement) : database_(database), statement_(statement) {}
  ~Statement() {
    sqlite3_reset(statement_);
    sqlite3_clear_bindings(statement_);
  }
  Statement& with(std::int64_t value) {
    sqlite3_bind_int64(statement_, ++bound_, value);
    return *this;
  }
  // SQLite gets only the pointer, so the text must live until the last row(). A temporary in the
  // same chained expression does.
  Statement& with(std::string_view text) {
    sqlite3_bind_text64(statement_, ++bound_, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    return *this;
  }
  Statement& with_bytes(std::string_view bytes) {
    // A null pointer would be bound as NULL, which the NOT NULL columns refuse; an empty string
    // must arrive as an empty blob.
    sqlite3_bind_blob64(statement_, ++bound_, bytes.data() ? bytes.data() : "", bytes.size(), SQLITE_STATIC);
    return *this;
  }
  // Writing statements need this call as well, for it is what executes them; they give false at
  // once.
  bool row() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) database_.fail();
    return result == SQLITE_ROW;
  }
  // Copies, because SQLite's pointer holds only until the next step or reset. For an empty blob
  // that pointer is null.
  std::string bytes(int column) {
    const void* data = sqlite3_column_blob(statement_, column);
    return data ? std::string(static_cast<const char*>(data),
                      static_cast<std::size_t>(sqlite3_column_bytes(statement_, column)))
                : "";
  }
  std::int64_t whole(int column) { return sqlite3_column_int64(statement_, column); }

 private:
  Database& database_;
  sqlite3_stmt* statement_;
  int bound_ = 0;
};

Database::Database(const std::string& path) {
  const auto prepare = [&](const char* sql) {
    sqlite3_stmt* statement;
    if (sqlite3_prepare_v3(file_, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK) fail();
    return statement;
  };
  refuse_read_only(path);
  try {
    // NOMUTEX leaves out SQLite's own locking, so one connection must not be used by two threads
    // at the same time.
    if (sqlite3_open_v2(path.c_str(), &file_, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX,
            nullptr) != SQLITE_OK)
      fail();
    sqlite3_busy_timeout(file_, 10'000);
    const auto number = [&](const char* question) {
      sqlite3_stmt* found = prepare(question);
      const int known = sqlite3_step(found) == SQLITE_ROW ? sqlite3_column_int(found, 0) : -1;
      sqlite3_finalize(found);
      return known;
    };
    // Asked before the settings are run, since switching to the log would already alter another
    // program's file.
    if (number(are_foreign) == 1) throw std::runtime_error(cat(path, " belongs to another program."));
    run(manner);
    const int known = number("PRAGMA user_version");
    if (sqlite3_db_readonly(file_, "main")) throw DamagedFile("its head says that it can't be written to");
    // With user_version 2, an application_id of 770 (3 * 256 + 2) confirms a newer version. With
    // 769 the two disagree, so the number counts as damage and the next step sets it back to 1.
    if (known > version && known == (number("PRAGMA application_id") & 255))
      throw std::runtime_error(cat(path, " was written by a newer version of this program."));
    if (known != version) run(tables);
    get_block_ = prepare("SELECT bytes FROM blocks WHERE at = ?");
    has_block_ = prepare("SELECT 1 FROM blocks WHERE at = ?");
    any_block_ = prepare("SELECT 1 FROM blocks LIMIT 1");
    put_block_ = prepare("INSERT OR REPLACE INTO blocks VALUES(?, ?)");
    remove_block_ = prepare("DELETE FROM blocks WHERE at = ?");
    get_thing_ = prepare("SELECT bytes, sum FROM things WHERE kind = ? AND key = ?");
    keys_ = prepare("SELECT key FROM things WHERE kind = ?");
    // Unlike INSERT OR REPLACE, this keeps the id of a row that exists already.
    put_thing_ = prepare(
        "INSERT INTO things(kind, key, bytes, sum) VALUES(?, ?, ?, ?) ON CONFLICT(kind, key) DO "
        "UPDATE SET bytes = excluded.bytes, sum = excluded.sum");
    remove_thing_ = prepare("DELETE FROM things WHERE kind = ? AND key = ?");
    put_aside_ = prepare("INSERT INTO aside(what, noticed, bytes) VALUES(?, ?, ?)");
  } catch (...) {
    // The destructor doesn't run for an object whose constructor throws, so the connection is
    // closed here.
    close();
    throw;
  }
}
Database::~Database() { close(); }

// Statements go first, because sqlite3_close refuses to close a connection that still has some.
void Database::close() {
  while (sqlite3_stmt* statement = sqlite3_next_stmt(file_, nullptr)) sqlite3_finalize(statement);
  sqlite3_close(file_);
}

void Database::run(const char* sql) {
  if (sqlite3_exec(file_, sql, nullptr, nullptr, nullptr) != SQLITE_OK) fail();
}
void Database::fail() {
  const std::string text = sqlite3_errmsg(file_);
  switch (sqlite3_errcode(file_)) {
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: throw DamagedFile(text);
    // The statements are sound, so the file's own account of its tables isn't.
    case SQLITE_ERROR: throw DamagedFile(text);
    default: throw std::runtime_error(text);
  }
}

std::optional<std::string> Database::block(std::int64_t key) {
  Statement get(*this, get_block_);
  return get.with(key).row() ? std::optional(get.bytes(0)) : std::nullopt;
}
bool Database::has_block(std::int64_t key) { return Statement(*this, has_block_).with(key).row(); }
bool Database::has_land() { return Statement(*this, any_block_).row(); }

std::optional<Database::Thing> Database::thing(const ThingKey& key) {
  Statement get(*this, get_thing_);
  if (!get.with(key.first).with(key.second).row()) return {};
  Thing thing{get.bytes(0), false};
  // The sum covers the key as well, so bytes that ended up under a wrong key are noticed too.
  // Damaged things are still returned, and the caller decides.
  thing.whole = sum_of(key, thing.bytes) == get.whole(1);
  return thing;
}
std::vector<std::string> Database::keys(const std::string& kind) {
  std::vector<std::string> keys;
  Statement get(*this, keys_);
  for (get.with(kind); get.row();) keys.push_back(get.bytes(0));
  return keys;
}

void Database::empty_log() { run("PRAGMA wal_checkpoint(TRUNCATE)"); }
// The mark goes through the log like any other change, and the checkpoint then moves what it can
// without waiting for readers. If the log has 5 pages and only 3 reached the file, the result is
// false.
bool Database::put_mark(int mark) {
  run(cat("PRAGMA application_id = ", mark).c_str());
  int all = 0, in_file = 0;  // pages of the log; they stay there while another program reads the file
  return sqlite3_wal_checkpoint_v2(file_, nullptr, SQLITE_CHECKPOINT_PASSIVE, &all, &in_file) == SQLITE_OK &&
         all == in_file;
}

void Database::write(const Batch& batch) {
  // IMMEDIATE takes the write lock at once, so waiting for another writer happens before anything
  // is changed.
  run("BEGIN IMMEDIATE");
  try {
    for (const auto& [what, bytes] : batch.aside)
      Statement(*this, put_aside_).with(what).with(now()).with_bytes(bytes).row();
    // In the order of the table: neighbours share pages.
    std::vector<std::pair<std::int64_t, const std::pmr::string*>> blocks;
    // Pointers spare a copy of the bytes, and null stands for a removal. Keys are unique, so the
    // sorting never gets to compare pointers.
    for (const auto& [key, flat] : batch.blocks) blocks.emplace_back(key, flat ? &*flat : nullptr);
    std::sort(blocks.begin(), blocks.end());
    for (const auto& [key, flat] : blocks) {
      // Blocks are squeezed only now, one at a time, so filling a batch doesn't pay for it.
      if (flat) Statement(*this, put_block_).with(key).with_bytes(squeeze_block(*flat)).row();
      else Statement(*this, remove_block_).with(key).row();
    }
    for (const auto& [key, bytes] : batch.things) {
      if (bytes)
        Statement(*this, put_thing_)
            .with(key.first)
            .with(key.second)
            .with_bytes(*bytes)
            .with(sum_of(key, *bytes))
            .row();
      else Statement(*this, remove_thing_).with(key.first).with(key.second).row();
    }
    run("COMMIT");
  } catch (...) {
    // After some errors, such as a full disk, SQLite may have rolled back by itself, and a second
    // ROLLBACK would fail. Its result is ignored, so the caller gets the first error.
    if (!sqlite3_get_autocommit(file_)) sqlite3_exec(file_, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

}  // namespace engine
