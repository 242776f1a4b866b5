#include "engine/server/saving.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <stdexcept>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"
#include "engine/world/packed.h"

// Parts of the engine that are still on their way: called as soon as they are there.
namespace engine {
[[gnu::weak]] void save_entities(Block& block);
[[gnu::weak]] const std::vector<Player>& players();
[[gnu::weak]] std::string player_record(Player player);
}

namespace engine {
namespace {

constexpr Micros autosave_interval = 4'000'000;

struct State {
  std::string folder;
  bool server = false, is_new = true;
  Settings world, map;
  bool map_changed = false;
  double age_at_start = 0;
  Micros last_save = 0;
  std::map<std::string, std::unique_ptr<Metadata>> modules;
};
PerGame<State> state;

struct MapSetting { std::string_view key, value; };
constexpr MapSetting map_defaults[] = {
    {"mg_name", "v7"}, {"mg_flags", "caves,dungeons,light,decorations,biomes,ores"}, {"water_level", "1"}, {"chunksize", "5"},
    {"mapgen_limit", "31000"}, {"mgflat_ground_level", "8"},
};
bool is_map_setting(std::string_view key) {
  return key.starts_with("mg") || std::any_of(std::begin(map_defaults), std::end(map_defaults), [&](const MapSetting& s) { return s.key == key; });
}

std::string in_folder(std::string_view file) { return cat(state->folder, "/", file); }

void must_write(const Settings& settings) {
  if (!settings.write()) throw std::runtime_error(cat("The file ", settings.path(), " can't be written."));
}

void open_settings(const GameOptions& options) {
  State& s = *state;
  if (!s.folder.empty()) {
    if (!make_folder(s.folder)) throw std::runtime_error(cat("The folder ", s.folder, " can't be made."));
    s.world = Settings(in_folder("world.vq")), s.map = Settings(in_folder("map_meta.txt"));
  }
  const std::string owner = s.world.text("gameid", options.game);
  if (owner != options.game) throw std::runtime_error(cat("The world ", s.folder, " belongs to the game ", owner, "."));
  if (!s.world.has("gameid")) s.world.set("gameid", options.game), s.world.set("backend", "sqlite3"), must_write(s.world);
}

void open_map_settings(const GameOptions& options) {
  State& s = *state;
  for (const auto& [key, value] : map_defaults) s.map.set_default(key, value);
  if (s.map.has("seed")) return;
  for (const auto& [key, value] : options.settings) if (is_map_setting(key)) s.map.set(key, value);
  s.map.set("seed", std::to_string(options.seed ? *options.seed : std::uint64_t{std::random_device()()} << 32 | std::random_device()()));
  must_write(s.map);
}

void open_clocks() {
  ClockState clocks;
  if (const auto stored = store().get(Store::world, "clocks")) {
    Unpacker from(*stored);
    clocks.age = from.real(), clocks.time_of_day = from.real(), clocks.day = static_cast<int>(from.whole());
    state->is_new = false;
  }
  state->age_at_start = clocks.age;
  start_clocks(clocks);
}
void save_clocks() {
  const ClockState clocks = clock_state();
  Packer to;
  to.real(clocks.age), to.real(clocks.time_of_day), to.whole(clocks.day);
  store().put(Store::world, "clocks", std::move(to.bytes));
}

void save_map_settings() {
  if (!std::exchange(state->map_changed, false) || state->map.write()) return;
  log_error("The file ", state->map.path(), " can't be written.");
  state->map_changed = true;
}

bool has_changed(const Block& block) {
  return block.changed || std::any_of(block.extras.begin(), block.extras.end(), [](const auto& extra) {
    return extra.second->meta.changed || extra.second->inventory.changed;
  });
}

void save_blocks() {
  for (Block* block : loaded_blocks()) {
    const std::size_t sleeping = block->asleep.size();
    if (block->active && save_entities) save_entities(*block);
    if (has_changed(*block) || block->asleep.size() != sleeping) store().put_block(*block);
    block->asleep.resize(sleeping);
  }
}

void save_modules() {
  for (auto& [name, storage] : state->modules) {
    if (!std::exchange(storage->changed, false)) continue;
    Packer to;
    write_fields(to, storage->fields());
    store().put(Store::module, name, std::move(to.bytes));
  }
}

}  // namespace

void open_world(const GameOptions& options) {
  state->folder = options.world, state->server = options.server;
  open_settings(options);
  open_store(state->world.text("backend") == "dummy" ? "" : state->folder);
  open_map_settings(options);
  open_clocks();
  state->last_save = processor_time();
}

void load_held_blocks() {}

void save_world() {
  state->last_save = processor_time();
  save_map_settings();
  save_blocks();
  if (players && player_record) for (const Player player : players()) save_player(player);
  save_modules();
  save_clocks();
  store().commit();
}
void autosave() {
  if (processor_time() - state->last_save >= autosave_interval) save_world();
}
void close_world() {
  save_world();
  close_store();
}

std::string stored_player(const std::string& name) { return store().get(Store::player, name).value_or(""); }
void save_player(Player player) { store().put(Store::player, player.name(), player_record(player)); }

std::optional<Account> stored_account(const std::string& name) {
  const auto stored = store().get(Store::account, name);
  if (!stored) return {};
  Unpacker from(*stored);
  Account account;
  account.password_hash = from.text(), account.last_login = from.whole();
  for (std::size_t left = from.count(); left > 0; --left) account.privileges.insert(std::string(from.text()));
  return account;
}
void store_account(const std::string& name, const Account& account) {
  Packer to;
  to.text(account.password_hash), to.whole(account.last_login);
  to.number(account.privileges.size());
  for (const std::string& privilege : account.privileges) to.text(privilege);
  store().put(Store::account, name, std::move(to.bytes));
}
std::vector<std::string> account_names() { return store().keys(Store::account); }

double known_since(Name action) {
  const std::string key = cat("action ", action);
  const auto known = store().get(Store::world, key);
  double age = state->is_new ? 0 : state->age_at_start + 1e-6;  // blocks saved at the very end of the last run are older
  if (known) return Unpacker(*known).real();
  Packer to;
  to.real(age);
  store().put(Store::world, key, std::move(to.bytes));
  return age;
}

std::string world_folder() { return state->folder; }
bool single_player() { return !state->server; }
Settings& world_settings() { return state->world; }
std::string map_setting(std::string_view key) { return state->map.text(key); }
void set_map_setting(std::string_view key, const std::string& value, bool override_stored) {
  if (state->map.has(key) && !override_stored) return;
  state->map.set(key, value);
  state->map_changed = true;
}
std::uint64_t world_seed() { return std::strtoull(map_setting("seed").c_str(), nullptr, 10); }

Metadata& module_storage(Name module) {
  std::unique_ptr<Metadata>& storage = state->modules[module.str()];
  if (storage) return *storage;
  storage = std::make_unique<Metadata>();
  if (const auto stored = store().get(Store::module, module.str())) {
    Unpacker from(*stored);
    storage->assign(read_fields(from));
    storage->changed = false;
  }
  return *storage;
}
Metadata& module_storage() { return module_storage(loading_module()); }

}  // namespace engine
