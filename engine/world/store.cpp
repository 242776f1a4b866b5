#include "engine/world/store.h"
#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <random>
#include <stdexcept>
#include <thread>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/world/database.h"
#include "engine/world/folder_lock.h"
#include "engine/world/packed.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr int attempts_at_end = 3;

struct Running {
  std::unique_ptr<Store> store;
};
PerGame<Running> running;

std::int64_t key_of(Pos at) { return static_cast<std::int64_t>(pos_hash(at)); }

constexpr const char* kind_names[] = {"player", "account", "module", "world"};
ThingKey key_of(Store::Kind kind, const std::string& key) { return {kind_names[kind], key}; }

constexpr std::uintmax_t head = 100, log_head = 32;
std::uintmax_t size_of(const std::string& file) {
  std::error_code none;
  const std::uintmax_t size = std::filesystem::file_size(file, none);
  return none ? 0 : size;
}

// A file that was cut off, or that is lost while its log is still there, would be taken for a new one.
bool has_lost_head(const std::string& path) {
  const std::uintmax_t size = size_of(path);
  return size < head && (size > 0 || size_of(path + "-wal") > log_head);
}

// Who copies a backup over a world that was cut off leaves its log there, which would be worked into the older file. So
// each opening puts a new mark into the file, which stands in another file as well while the world is open.
std::string mark_of(const std::string& path) { return path + "-mark"; }

void set_foreign_log_aside(const std::string& path) {
  const auto mark = read_file(mark_of(path));
  const std::string log = path + "-wal";
  if (!mark || size_of(path) < head || size_of(log) <= log_head) return;
  const std::optional<int> own_mark = mark_in_head(path);
  if (!own_mark || *mark == std::to_string(*own_mark)) return;
  const std::string kept = unused_path(path + ".other-wal");
  std::filesystem::rename(log, kept);
  delete_file(path + "-shm");
  log_error("The log beside ", path, " belongs to another state of this world. It isn't used, and kept as ", kept, ".");
}

// A log without the other file counts as the world's own. So that file is there only while the mark is sure to be in
// the head of the world's file: a game that is killed in between, or finds the disk full, loses nothing.
void mark_file(Database& file, const std::string& path) try {
  if (file_exists(mark_of(path)) && !delete_file(mark_of(path))) return;
  file.empty_log();
  std::random_device chance;
  const int mark = static_cast<int>((chance() >> 1 | 256) & ~255u);
  if (file.put_mark(mark)) write_file(mark_of(path), std::to_string(mark));
} catch (const std::exception&) {
  // The world can be played without it.
}

// Opens the file; a damaged one is first replaced by what is left of it.
std::unique_ptr<Database> open_database(const std::string& path) {
  try {
    if (has_lost_head(path)) throw DamagedFile("its head is gone");
    return std::make_unique<Database>(path);
  } catch (const DamagedFile&) {
    rescue_database(path);
    return std::make_unique<Database>(path);
  }
}

}  // namespace

// A change waits in `open` until the next commit, then in `queued` until the writing thread takes it, and in `writing`
// until it is on disk. What is asked for is looked up in that order, and last in the file. In a world without a
// folder everything stays in `open`.
struct Store::Inside {
  Batch open;
  Packer flat;  // used again for each block

  std::string path;
  std::unique_ptr<FolderLock> folder;
  std::unique_ptr<Database> reader, writer;
  std::thread thread;

  std::mutex lock;  // of all that follows
  std::condition_variable changed;
  Batch queued, writing;
  bool wanted = false, busy = false, ending = false;
  std::atomic<bool> damaged = false;
  std::string trouble;  // why the last attempt to write failed

  void write_on() {
    prepare_batches();
    std::unique_lock guard(lock);
    while (true) {
      changed.wait(guard, [&] { return wanted || ending; });
      if (!wanted) return;
      wanted = false;
      busy = true;
      writing = std::exchange(queued, {});
      guard.unlock();
      std::string failure = write();
      guard.lock();
      std::optional<Batch> done(std::exchange(writing, {}));
      if (!failure.empty()) queued.add_older(*std::exchange(done, {}));
      trouble = std::move(failure);
      busy = false;
      changed.notify_all();
      guard.unlock();
      done.reset();  // frees much
      guard.lock();
    }
  }
  std::string write() try {
    if (!writer) throw DamagedFile("the file is damaged");
    writer->write(writing);
    return "";
  } catch (const std::exception& error) {
    log_error("The world can't be saved: ", error.what(), ". It will be tried again.");
    if (dynamic_cast<const DamagedFile*>(&error)) damaged = true;
    return error.what();
  }

  // Asks the file. When it can't answer, it is replaced by what is left of it, and the question asked once more.
  template <class Question> auto ask(Question question) -> decltype(question(*reader)) {
    if (path.empty()) return {};
    try {
      if (reader) return question(*reader);
    } catch (const std::runtime_error& error) {
      log_error("The world's file can't be read: ", error.what());
    }
    std::unique_lock guard(lock);
    rescue(guard);
    return question(*reader);
  }
  // Once more what failed before, too.
  void write_queued(std::unique_lock<std::mutex>& guard) {
    if (!queued.empty()) wanted = true;
    changed.notify_all();
    changed.wait(guard, [&] { return !wanted && !busy; });
  }
  void rescue(std::unique_lock<std::mutex>& guard) {
    changed.wait(guard, [&] { return !busy; });
    reader.reset();
    writer.reset();
    rescue_database(path);
    writer = std::make_unique<Database>(path);
    mark_file(*writer, path);
    reader = std::make_unique<Database>(path);
    damaged = false;
  }

  // The newest of what isn't in the file yet; nothing when the file must be asked.
  template <class Member, class Key> std::optional<std::optional<std::string>> find(Member member, const Key& key) {
    std::optional<std::optional<std::string>> found;
    const auto look = [&](const Batch& batch) {
      const auto at = (batch.*member).find(key);
      if (at == (batch.*member).end()) return false;
      found.emplace();
      if (at->second) found->emplace(*at->second);
      return true;
    };
    if (look(open) || path.empty()) return found;
    const std::lock_guard guard(lock);
    look(queued) || look(writing);
    return found;
  }
};

Store::Store(const std::string& folder) : inside_(new Inside) {
  if (folder.empty()) return;
  Inside& in = *inside_;
  if (!make_folder(folder)) throw std::runtime_error(cat("The folder ", folder, " can't be made."));
  in.folder = std::make_unique<FolderLock>(folder);
  in.path = folder + "/world.sqlite";
  try {
    set_foreign_log_aside(in.path);
    mend_log(in.path);
    in.writer = open_database(in.path);
    mark_file(*in.writer, in.path);
    in.reader = open_database(in.path);
  } catch (const std::exception& error) {
    throw std::runtime_error(cat("The world ", folder, " can't be opened: ", error.what()));
  }
  in.open = new_batch();
  in.thread = std::thread([&in] { in.write_on(); });
}

Store::~Store() {
  Inside& in = *inside_;
  if (!in.thread.joinable()) return;
  commit();
  {
    const std::lock_guard guard(in.lock);
    in.ending = true;
  }
  in.changed.notify_all();
  in.thread.join();
  in.reader.reset();
  in.writer.reset();
  delete_file(mark_of(in.path));
}

bool Store::lasts() const { return !inside_->path.empty(); }

std::optional<std::string> Store::get(Kind kind, const std::string& key) {
  const ThingKey full = key_of(kind, key);
  if (const auto waiting = inside_->find(&Batch::things, full)) return *waiting;
  const auto thing = inside_->ask([&](Database& file) { return file.thing(full); });
  if (!thing) return {};
  if (thing->whole) return thing->bytes;
  set_aside(kind, key);
  return {};
}
std::vector<std::string> Store::keys(Kind kind) {
  Inside& in = *inside_;
  const std::string name = kind_names[kind];
  std::map<std::string, bool> there;  // false: removed
  const auto look = [&](const Batch& batch) {
    for (auto at = batch.things.lower_bound({name, ""}); at != batch.things.end() && at->first.first == name; ++at)
      there.emplace(at->first.second, at->second.has_value());
  };
  look(in.open);
  {
    const std::lock_guard guard(in.lock);
    look(in.queued);
    look(in.writing);
  }
  // The file comes last: what was being written just now may have reached it.
  for (std::string& key : in.ask([&](Database& file) { return file.keys(name); })) there.emplace(std::move(key), true);
  std::vector<std::string> keys;
  for (const auto& [key, is_there] : there)
    if (is_there) keys.push_back(key);
  return keys;
}
void Store::put(Kind kind, const std::string& key, std::string bytes) {
  inside_->open.things[key_of(kind, key)] = std::move(bytes);
}
void Store::remove(Kind kind, const std::string& key) { inside_->open.things[key_of(kind, key)] = std::nullopt; }
void Store::set_aside(Kind kind, const std::string& key) {
  Inside& in = *inside_;
  const ThingKey full = key_of(kind, key);
  const auto waiting = in.find(&Batch::things, full);
  const auto stored = waiting ? std::nullopt : in.ask([&](Database& file) { return file.thing(full); });
  if (waiting && *waiting) in.open.aside.emplace_back(cat(full.first, " ", key), **waiting);
  if (stored) in.open.aside.emplace_back(cat(full.first, " ", key), stored->bytes);
  remove(kind, key);
  log_error("What was stored of ", full.first, " ", key, " is damaged. It was set aside.");
}

std::unique_ptr<Block> Store::get_block(Pos at) {
  Inside& in = *inside_;
  if (const auto waiting = in.find(&Batch::blocks, key_of(at)))
    return *waiting ? unflatten_block(at, **waiting) : nullptr;
  const auto bytes = in.ask([&](Database& file) { return file.block(key_of(at)); });
  if (!bytes) return nullptr;
  if (auto block = unpack_block(at, *bytes)) return block;
  in.open.aside.emplace_back(cat("block ", at), *bytes);
  remove_block(at);
  log_error("The map block ", at, " is damaged. It was set aside.");
  return nullptr;
}
void Store::put_block(Block& block) {
  // Load-time actions run when a block wakes. One that has only been written to keeps its age.
  block.last_saved =
      block.active || block.last_saved < 0 ? exact_world_age() : std::max(block.last_saved, block.last_active);
  Packer& flat = inside_->flat;
  flat.bytes.clear();
  flatten_block(flat, block);
  put_flat_block(block.at, flat.bytes);
  block.changed = false;
  for (auto& [cell, extra] : block.extras) extra->meta.changed = extra->inventory.changed = false;
}
void Store::put_flat_block(Pos at, std::string_view flat) {
  Batch& open = inside_->open;
  open.blocks[key_of(at)].emplace(flat, open.memory.empty() ? std::pmr::new_delete_resource() : open.memory[0].get());
}
void Store::remove_block(Pos at) { inside_->open.blocks[key_of(at)] = std::nullopt; }
bool Store::has_block(Pos at) {
  if (const auto waiting = inside_->find(&Batch::blocks, key_of(at))) return waiting->has_value();
  return inside_->ask([&](Database& file) { return file.has_block(key_of(at)); });
}

bool Store::has_land() {
  return inside_->ask([&](Database& file) { return file.has_land(); });
}

void Store::commit() {
  Inside& in = *inside_;
  if (in.path.empty()) return;
  std::unique_lock guard(in.lock);
  try {
    if (in.damaged) in.rescue(guard);
  } catch (const std::exception& error) {
    log_error("The world's file can't be mended: ", error.what());
  }
  Batch newer = std::exchange(in.open, new_batch());
  newer.add_older(std::exchange(in.queued, {}));
  in.queued = std::move(newer);
  in.wanted = !in.queued.empty();
  in.changed.notify_all();
}
void Store::finish() {
  Inside& in = *inside_;
  std::unique_lock guard(in.lock);
  in.write_queued(guard);
  if (in.damaged) {
    in.rescue(guard);
    in.write_queued(guard);
  }
  if (!in.queued.empty()) throw std::runtime_error(cat("The world can't be saved: ", in.trouble));
}

long long Store::next_number(const std::string& counter) {
  const long long number = read_whole(get(world, "counter " + counter).value_or("0")).value_or(0) + 1;
  put(world, "counter " + counter, std::to_string(number));
  return number;
}
int Store::number_of(const std::string& list, const std::string& name) {
  const std::string key = cat("number ", list, " ", name);
  if (const auto known = get(world, key)) return static_cast<int>(read_whole(*known).value_or(0));
  const long long number = next_number(list);
  put(world, key, std::to_string(number));
  return static_cast<int>(number);
}

int rail_number(Name kind) { return store().number_of("rails", kind.str()); }

void put_back_file(const std::string& path, const std::string& text) {
  const std::string kept = unused_path(path + ".damaged");
  const bool was_there = std::rename(path.c_str(), kept.c_str()) == 0;
  if (was_there)
    log_error("The file ", path, " was damaged. It is as before again; what was left of it is kept as ", kept, ".");
  else log_error("The file ", path, " was lost. It is as before again.");
  write_file(path, text);
}

void open_store(const std::string& folder) { running->store = std::make_unique<Store>(folder); }
void close_store() {
  store().commit();
  for (int attempt = 1;; ++attempt) {
    try {
      store().finish();
      return running->store.reset();
    } catch (const std::runtime_error&) {
      if (attempt == attempts_at_end) throw;
      std::this_thread::sleep_for(std::chrono::seconds(1));
    }
  }
}
Store& store() {
  if (!running->store) open_store("");
  return *running->store;
}

}  // namespace engine
