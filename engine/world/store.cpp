#include "engine/world/store.h"
#include <map>
#include <stdexcept>
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/world/packed.h"

namespace engine {
namespace {

struct Running { std::unique_ptr<Store> store; };
PerGame<Running> running;

std::int64_t key_of(Pos at) { return static_cast<std::int64_t>(pos_hash(at)); }

}  // namespace

struct Store::Inside {
  std::map<std::pair<Kind, std::string>, std::string> things;
  std::unordered_map<std::int64_t, std::string> blocks;  // flat
};

Store::Store(const std::string&) : inside_(new Inside) {}
Store::~Store() = default;

std::optional<std::string> Store::get(Kind kind, const std::string& key) {
  const auto found = inside_->things.find({kind, key});
  return found == inside_->things.end() ? std::nullopt : std::optional(found->second);
}
std::vector<std::string> Store::keys(Kind kind) {
  std::vector<std::string> keys;
  for (const auto& [key, bytes] : inside_->things) if (key.first == kind) keys.push_back(key.second);
  return keys;
}
void Store::put(Kind kind, const std::string& key, std::string bytes) { inside_->things[{kind, key}] = std::move(bytes); }
void Store::remove(Kind kind, const std::string& key) { inside_->things.erase({kind, key}); }
void Store::set_aside(Kind kind, const std::string& key) { remove(kind, key); }

std::unique_ptr<Block> Store::get_block(Pos at) {
  const auto found = inside_->blocks.find(key_of(at));
  return found == inside_->blocks.end() ? nullptr : unflatten_block(at, found->second);
}
void Store::put_block(Block& block) {
  block.last_saved = exact_world_age();
  inside_->blocks[key_of(block.at)] = flat_block(block);
  block.changed = false;
  for (auto& [cell, extra] : block.extras) extra->meta.changed = extra->inventory.changed = false;
}
void Store::remove_block(Pos at) { inside_->blocks.erase(key_of(at)); }
bool Store::has_block(Pos at) { return inside_->blocks.contains(key_of(at)); }

void Store::commit() {}
void Store::finish() {}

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

void open_store(const std::string& folder) { running->store = std::make_unique<Store>(folder); }
void close_store() { running->store.reset(); }
Store& store() {
  if (!running->store) throw std::logic_error("no world is open");
  return *running->store;
}

}  // namespace engine
