// The file that a world's store writes to.
#pragma once
#include <map>
#include <memory>
#include <memory_resource>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

using ThingKey = std::pair<std::string, std::string>;  // kind and key

std::int64_t sum_of(const ThingKey& key, std::string_view bytes);  // stored beside them, to notice damage

// What was put between two moments of saving. An entry without bytes was removed.
struct Batch {
  std::vector<std::shared_ptr<std::pmr::memory_resource>> memory;            // that of the blocks; none = the usual one
  std::unordered_map<std::int64_t, std::optional<std::pmr::string>> blocks;  // flat
  std::map<ThingKey, std::optional<std::string>> things;
  // Damaged or unreadable: what it was, and its bytes.
  std::vector<std::pair<std::string, std::string>> aside;

  bool empty() const { return blocks.empty() && things.empty() && aside.empty(); }
  void add_older(Batch older);  // newer entries stand
};
Batch new_batch();       // quick to fill, but its memory is freed only as a whole
void prepare_batches();  // takes its time, so that the first ones are quick too

struct DamagedFile : std::runtime_error {
  using runtime_error::runtime_error;
};

// One connection to the file; each thread needs its own. All calls throw std::runtime_error when the disk or the file
// fails them, and DamagedFile when the file isn't in order.
class Database {
 public:
  explicit Database(const std::string& path);  // makes it when it isn't there
  ~Database();
  Database(const Database&) = delete;

  std::optional<std::string> block(std::int64_t key);  // squeezed
  bool has_block(std::int64_t key);
  bool has_land();  // any block at all
  struct Thing {
    std::string bytes;
    bool whole;  // false: damaged
  };
  std::optional<Thing> thing(const ThingKey& key);
  std::vector<std::string> keys(const std::string& kind);
  void write(const Batch& batch);  // all of it or nothing
  void empty_log();                // throws when the file has no room for what stands there
  bool put_mark(int mark);         // into the head of the file; false while it stands only in the log

 private:
  class Statement;
  void close();
  void run(const char* sql);
  [[noreturn]] void fail();
  sqlite3* file_ = nullptr;
  sqlite3_stmt *get_block_, *has_block_, *any_block_, *put_block_, *remove_block_, *get_thing_, *keys_, *put_thing_,
      *remove_thing_, *put_aside_;
};

// The mark in its head, read past the log; nothing when the head is damaged.
std::optional<int> mark_in_head(const std::string& path);

// SQLite uses a log only up to its first damage, and writes over the rest. So that is rescued first, before anybody
// opens the file.
void mend_log(const std::string& path);

// A damaged file is renamed, and a new one takes over everything that can still be found in its pages. Without room for
// that everything stays as it is, and it throws std::runtime_error.
void rescue_database(const std::string& path);

}  // namespace engine
