/*
 * Holds a map of values by key for the running game and mirrors it in one text file. A change made
 * through set_key() only raises a flag, and a step handler writes the whole map some seconds
 * later. Leaving players, the engine's own saving and the shutdown write it sooner. A world
 * without a folder is never written.
 */
#include "engine/server/saving.h"
#include "world_storage/world_storage.h"

namespace lumquist::world_storage {
namespace {

constexpr double save_every = 5;  // seconds, while there is something to save

struct State {
  std::map<std::string, Value> data;
  bool dirty = false;
  double since_save = 0;
};
PerGame<State> state;

std::string path() { return world_folder() + "/_world_storage.txt"; }

// Where the map of the world is kept.
std::string backend() {
  if (world_folder().empty()) return "dummy";
  const auto text = read_file(world_folder() + "/world.vq");
  if (!text) {
    tell_all("ERROR: CANNOT OPEN world.vq TO CHECK BACKEND. ASSUMING \"sqlite3\".");
    return "sqlite3";
  }
  for (const std::string& line : split(*text, "\n"))
    if (const auto parts = split(line, " = ", true); parts.size() > 1 && parts[0] == "backend") return parts[1];
  return "";
}

void save_in_time(double seconds) {
  State& s = *state;
  if (!s.dirty) return;
  // Time counts only while something is unsaved. With steps of 1 second, five steps bring the sum
  // to 5 and the sixth saves.
  if (s.since_save < save_every) {
    s.since_save += seconds;
  } else {
    s.since_save = 0;
    save();
  }
}

void save_changes() {
  if (state->dirty) save();
}

void begin() {
  // A dummy world doesn't read an existing file but overwrites it with the empty store. The key is
  // set afterwards, since load() clears the map.
  if (backend() == "dummy") save();
  else load();
  set_key("yay", 2987);
  on_step.add(save_in_time);
  on_leave.add([] { save(); });
  on_saving.add(save_changes);  // so that photos and levels are never older than where their players stand
  on_shutdown.add(save_changes);
}

const Module module{"world_storage", {}, begin};

}  // namespace

std::map<std::string, Value>& data() { return state->data; }

Value* get_key(const std::string& key) {
  const auto found = state->data.find(key);
  return found == state->data.end() ? nullptr : &found->second;
}
void set_key(const std::string& key, Value value) {
  state->data[key] = std::move(value);
  state->dirty = true;
}

std::fstream get_file(const char* mode) {
  return std::fstream(path(), *mode == 'w' ? std::ios::out | std::ios::trunc : std::ios::in);
}

// What can't be written is tried again with the next save.
void save() {
  if (world_folder().empty()) {
    state->dirty = false;
    return;
  }
  Value table = Value::table();
  for (const auto& [key, value] : state->data) table.set(key, value);
  const std::string text = serialize(table);
  state->dirty = text.empty() || !write_file(path(), text);
  if (state->dirty) log_warning("Photos and visited levels can't be saved to ", path());
  else log_action("saving storage");
}

void load() {
  state->data.clear();
  if (!file_exists(path())) return save();
  const std::optional<std::string> text = read_file(path());
  // Going on with an empty map would let the next save replace a file that may still be whole.
  if (!text) throw std::runtime_error(path() + " can't be read");
  if (const Value table = deserialize(*text); table.is_table()) {
    for (const auto& [key, value] : table.entries()) state->data[key.text()] = value;
    return;
  }
  // The damaged text is copied to a free name before save() overwrites the original.
  const std::string kept = unused_path(path() + "-damaged");
  write_file(kept, *text);
  save();
  log_warning("CANNOT READ world_storage FILE!");
  log_error(
      "Photos and visited levels begin anew, as ", path(), " was damaged. What was left of it is kept as ", kept, ".");
}

}  // namespace lumquist::world_storage
