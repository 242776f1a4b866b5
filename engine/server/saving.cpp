#include "engine/server/saving.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <random>
#include <stdexcept>
#include <unordered_map>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/objects/body.h"
#include "engine/server/active.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"
#include "engine/world/packed.h"

namespace engine {
namespace {

constexpr Micros autosave_interval = 4'000'000, longest_without = 12'000'000;
constexpr double idle_seconds = 30, look_for_idle_every = 5;
// Who travels fast leaves much behind: of more blocks than these the idle ones go sooner.
constexpr double idle_seconds_of_many = 10;
constexpr std::size_t many_asleep = 3000;

// People edit these files, so what stands in them counts; the store remembers them in case they are lost.
struct SettingsFile {
  const char* name;
  const char* always_there;  // a key without which the file isn't whole
  Settings settings{};
  std::string written{}, remembered{};  // as they were last in the folder and in the store
};

struct SavedWorld {
  std::string folder;
  bool server = false, is_new = true;
  SettingsFile world{"world.vq", "gameid"}, map{"map_meta.txt", "seed"};
  double age_at_start = 0, looked_for_idle = 0;
  Micros last_save = 0;
  std::map<std::string, std::unique_ptr<Metadata>> modules;
  std::unordered_map<std::uint64_t, std::size_t> entities;  // by block: what was last stored of those awake in it
};
PerGame<SavedWorld> saved_world;

constexpr std::pair<std::string_view, std::string_view> map_defaults[] = {
    {"mg_name", "v7"},
    {"mg_flags", "caves,dungeons,light,decorations,biomes,ores"},
    {"water_level", "1"},
    {"chunksize", "5"},
    {"mapgen_limit", "31000"},
    {"mgflat_ground_level", "8"},
};

std::string path_of(std::string_view file) { return cat(saved_world->folder, "/", file); }

void open_file(SettingsFile& file) {
  if (saved_world->folder.empty()) return;
  file.settings = Settings(path_of(file.name));
  file.written = file.settings.to_text();
}

// When its most important line is missing, or it ends within a line of before, the file was damaged or lost, and what
// the store remembers takes its place.
void mend_file(SettingsFile& file) {
  file.remembered = store().get(Store::world, file.name).value_or("");
  const std::string path = path_of(file.name), text = read_file(path).value_or("");
  const bool is_cut =
      !text.ends_with('\n') && file.remembered.starts_with(text) && file.remembered.size() > text.size() + 1;
  if ((file.settings.has(file.always_there) && !is_cut) || file.remembered.empty()) return;
  put_back_file(path, file.remembered);
  open_file(file);
}

// Tried again with the next saving when it fails.
void save_file(SettingsFile& file) {
  std::string text = file.settings.to_text();
  if (text != file.written) {
    if (!file.settings.write())
      return log_error("The file ", file.settings.path(), " can't be written. It will be tried again.");
    file.written = text;
  }
  if (text == file.remembered) return;
  store().put(Store::world, file.name, text);
  file.remembered = std::move(text);
}

void set_up_world(const GameOptions& options) {
  Settings& world = saved_world->world.settings;
  const std::string owner = world.text("gameid", options.game);
  if (owner != options.game)
    throw std::runtime_error(cat("The world ", saved_world->folder, " belongs to the game ", typed_text(owner), "."));
  if (!world.has("gameid") && !saved_world->folder.empty()) {  // so that what is chosen for another world never counts
    world.set("creative_mode", false);
    world.set("enable_damage", true);
  }
  world.set("gameid", options.game);
  if (!world.has("backend")) world.set("backend", "sqlite3");
}

// The program's settings are for all games. What was asked for at this start stands, also an empty world.
void choose_generator() {
  Settings& map = saved_world->map.settings;
  const std::string wanted = settings().text("mg_name"), usual = map.text("mg_name");
  if (map.has("mg_name") || wanted.empty() || wanted == usual) return;
  if (offers_generator(Settings(game_info().path + "/game.conf"), wanted)) return;
  map.set("mg_name", usual);
  log_error("The setting mg_name is \"", typed_text(wanted), "\", and ", game_info().title,
      " has no such worlds. This one gets the usual land.");
}

void set_up_map(const GameOptions& options) {
  Settings& map = saved_world->map.settings;
  for (const auto& [key, value] : map_defaults) map.set_default(key, value);
  if (map.has("seed")) return;
  for (const auto& [key, value] : options.settings)
    if (!map.has(key)) map.set(key, value);
  choose_generator();
  map.set("seed", std::to_string(options.seed.value_or(read_seed(map.text("seed", "1")))));  // checks repeat themselves
}

// While they load, games ask the file "env_meta.txt" how old the world is. The store is exact, so it has the last word.
void open_clocks() {
  SavedWorld& s = *saved_world;
  ClockState clocks;
  const Settings before(s.folder.empty() ? "" : path_of("env_meta.txt"));
  clocks.age = before.number("game_time", 0);
  if (const auto stored = store().get(Store::world, "clocks")) {
    Unpacker from(*stored);
    clocks.age = from.real();
    clocks.time_of_day = from.real();
    clocks.day = static_cast<int>(from.whole());
  } else if (before.has("game_time") && store().lasts()) {
    if (store().keys(Store::world).empty() && !store().has_land())
      log_error(
          "The world ", s.folder, " was played before, but its file world.sqlite is lost or empty. It begins anew.");
    else
      log_error("How old the world ", s.folder, " is, and its time of day, are lost. They are as at its last start.");
  }
  s.is_new = clocks.age == 0;
  s.age_at_start = s.looked_for_idle = clocks.age;
  start_clocks(clocks);
}
void write_age_for_games() {
  if (!store().lasts()) return;
  Settings file(path_of("env_meta.txt"));
  const std::string age = std::to_string(world_age());
  if (file.text("game_time") == age) return;
  file.set("game_time", age);
  if (!file.write()) log_error("The file ", file.path(), " can't be written.");
}
void save_clocks() {
  const ClockState clocks = clock_state();
  Packer to;
  to.real(clocks.age);
  to.real(clocks.time_of_day);
  to.whole(clocks.day);
  store().put(Store::world, "clocks", std::move(to.bytes));
}

bool has_changed(const Block::Head& head) {
  return head.changed || std::any_of(head.extras.begin(), head.extras.end(), [](const auto& extra) {
    return extra.second->meta.changed || extra.second->inventory.changed;
  });
}

std::size_t sum_of(const std::vector<StoredEntity>& entities) {
  std::size_t sum = entities.size();
  const auto add = [&](std::size_t part) { sum = (sum ^ part) * 1099511628211u; };
  for (const StoredEntity& e : entities) {
    add(e.name.number());
    add(std::hash<std::string>()(e.data));
    for (const double number : {e.pos.x, e.pos.y, e.pos.z, e.velocity.x, e.velocity.y, e.velocity.z, e.yaw, e.health})
      add(std::hash<double>()(number));
  }
  return sum;
}

// Entities say what they are to be stored as, which may change nodes and what modules remember. So all of them come
// first, and only then is anything copied.
void save_blocks() {
  std::vector<std::pair<Block*, std::size_t>> inhabited;  // with the number of entities that sleep there all the same
  for (Block* block : blocks_with_entities()) inhabited.emplace_back(block, block->asleep.size());
  const auto known = std::exchange(saved_world->entities, {});
  for (const auto& [block, sleeping] : inhabited) {
    save_entities(*block);
    if (block->asleep.empty()) continue;
    const std::uint64_t key = pos_hash(block->at);
    const std::size_t sum = saved_world->entities[key] = sum_of(block->asleep);
    const auto before = known.find(key);
    block->changed |= before == known.end() || before->second != sum;
  }
  each_head(loaded_heads(), &Block::Head::changed, [](const Block::Head& head) {
    if (has_changed(head)) store().put_block(*head.block);
  });
  for (const auto& [block, sleeping] : inhabited)
    block->asleep.erase(block->asleep.begin() + static_cast<std::ptrdiff_t>(sleeping), block->asleep.end());
}

// What is awake next door may look at it.
bool has_awake_neighbour(const Block& block) {
  return std::ranges::any_of(block.around, [](const Block* next) { return next && next->active; });
}

// Blocks that nobody has been near for a while leave the memory.
void unload_idle_blocks() {
  const double now = exact_world_age();
  if (now - saved_world->looked_for_idle < look_for_idle_every) return;
  saved_world->looked_for_idle = now;
  const bool many = loaded_blocks().size() - active_blocks().size() > many_asleep;
  const double patience = many ? idle_seconds_of_many : idle_seconds;
  std::vector<Block*> idle;
  each_head(loaded_heads(), &Block::Head::last_used, [&](const Block::Head& head) {
    if (!head.active && now - head.last_used >= patience) idle.push_back(head.block);
  });
  for (Block* block : idle) {
    if (has_awake_neighbour(*block)) continue;
    if (has_changed(*block->head)) store().put_block(*block);
    unload_block(block->at);
  }
}

void save_modules() {
  for (auto& [name, storage] : saved_world->modules) {
    if (!std::exchange(storage->changed, false)) continue;
    Packer to;
    write_fields(to, storage->fields());
    store().put(Store::module, name, std::move(to.bytes));
  }
}

}  // namespace

void open_world(const GameOptions& options) {
  SavedWorld& s = *saved_world;
  s.folder = options.world;
  s.server = options.server;
  if (!s.folder.empty() && !make_folder(s.folder))
    throw std::runtime_error(cat("The folder ", s.folder, " can't be made."));
  open_file(s.world);
  open_file(s.map);
  open_store(s.world.settings.text("backend") == "dummy" ? "" : s.folder);
  mend_file(s.world);
  mend_file(s.map);
  set_up_world(options);
  set_up_map(options);
  open_clocks();
  save_file(s.world);
  save_file(s.map);
  save_clocks();
  store().commit();
  try {
    store().finish();
    write_age_for_games();  // after what it is the age of, so that it tells when that is lost
  } catch (const std::runtime_error&) {
    // The store has told it, and tries again.
  }
  s.last_save = processor_time();
}

constinit Callbacks<void()> on_saving;

// Land that is stored without what games are about to build in it would stay so if the program was killed then.
void save_world() {
  for (const Player player : players()) note_place_of_leaving(player);  // also for who is there when it was killed
  finish_new_land();
  SavedWorld& s = *saved_world;
  s.last_save = processor_time();
  for (const auto& [key, value] : map_defaults)
    if (!s.map.settings.has(key)) s.map.settings.set(key, value);
  save_file(s.world);
  save_file(s.map);
  on_saving.run("on_saving");
  save_blocks();
  save_awake_list();
  for (const Player player : players()) save_player(player);
  save_modules();
  save_clocks();
  store().commit();
}
void save_for_sure() {
  save_world();
  store().finish();
}
// What is asked for comes first, unless it takes long: then the saving has to wait for what is built in new land.
void autosave() {
  const Micros since = processor_time() - saved_world->last_save;
  if (since >= (awaits_areas() ? longest_without : autosave_interval)) save_world();
  unload_idle_blocks();
}
void close_world() {
  save_world();
  write_age_for_games();
  close_store();
}

std::string stored_player(const std::string& name) { return store().get(Store::player, name).value_or(""); }
void save_player(Player player) { store().put(Store::player, player.name(), player_record(player)); }

std::optional<Account> stored_account(const std::string& name) {
  const auto stored = store().get(Store::account, name);
  if (!stored) return {};
  Unpacker from(*stored);
  Account account;
  account.password_hash = from.text();
  account.last_login = from.whole();
  for (std::size_t left = from.count(); left > 0; --left) account.privileges.insert(std::string(from.text()));
  return account;
}
void store_account(const std::string& name, const Account& account) {
  Packer to;
  to.text(account.password_hash);
  to.whole(account.last_login);
  to.number(account.privileges.size());
  for (const std::string& privilege : account.privileges) to.text(privilege);
  store().put(Store::account, name, std::move(to.bytes));
}
std::vector<std::string> account_names() { return store().keys(Store::account); }

double known_since(Name action) {
  const std::string key = cat("action ", action);
  const auto known = store().get(Store::world, key);
  if (known) return Unpacker(*known).real();
  // Blocks saved at the very end of the last run are older.
  const double age = saved_world->is_new ? 0 : saved_world->age_at_start + 1e-6;
  Packer to;
  to.real(age);
  store().put(Store::world, key, std::move(to.bytes));
  return age;
}

double age_at_start() { return saved_world->age_at_start; }

std::string world_folder() { return saved_world->folder; }
bool single_player() { return !saved_world->server; }
Settings& world_settings() { return saved_world->world.settings; }
std::string map_setting(std::string_view key) {
  Settings& map = saved_world->map.settings;
  if (saved_world->is_new && !map.has(key) && settings().has(key)) map.set(key, settings().text(key));
  return map.text(key);
}
NoiseParams map_noise(std::string_view key, const NoiseParams& otherwise) {
  return map_setting(key).empty() ? otherwise : saved_world->map.settings.noise(key).value_or(otherwise);
}
void set_map_setting(std::string_view key, const std::string& value, bool override_stored) {
  Settings& map = saved_world->map.settings;
  if (override_stored || !map.has(key)) map.set(key, value);
}
bool offers_generator(const Settings& game, const std::string& name) {
  const auto list = [&game](const char* key) { return split(replace_all(game.text(key), " ", ""), ","); };
  const std::vector<std::string> allowed = list("allowed_mapgens"), disallowed = list("disallowed_mapgens");
  return (allowed.empty() || std::ranges::count(allowed, name)) && !std::ranges::count(disallowed, name);
}
std::uint64_t world_seed() { return read_seed(map_setting("seed")); }

Metadata& module_storage(Name module) {
  std::unique_ptr<Metadata>& storage = saved_world->modules[module.str()];
  if (storage) return *storage;
  storage = std::make_unique<Metadata>();
  if (const auto stored = store().get(Store::module, module.str())) {
    Unpacker from(*stored);
    storage->assign(read_fields(from));
    storage->changed = false;
  }
  return *storage;
}
Metadata& module_storage() {
  if (loading_module().empty()) throw std::logic_error("module_storage() without a name is for a module that loads");
  return module_storage(loading_module());
}

}  // namespace engine
