/*
 * Holds the folder, server flag and settings of each game's world, which the accessors below read
 * from one per-game state. The map settings are kept as text, the seed included, and parsed on
 * request. Opening the world fills them, so it has to come before the readers.
 */
#include "engine/server/world_settings.h"
#include <random>
#include "engine/base/per_game.h"
#include "engine/base/text.h"
#include "engine/server/server.h"

namespace engine {
namespace {

struct State {
  std::string folder;
  bool server = false;
  Settings world, map;
};
PerGame<State> state;

struct MapDefault { std::string_view key, value; };
constexpr MapDefault map_defaults[] = {
    {"mg_name", "v7"}, {"mg_flags", "caves,dungeons,light,decorations,biomes,ores"}, {"water_level", "1"}, {"chunksize", "5"},
    {"mapgen_limit", "31000"}, {"mgflat_ground_level", "8"},
};

}  // namespace

// Order matters: defaults come first, then the game's own settings, and the seed last, so a "seed"
// among those settings is replaced.
void open_world(const GameOptions& options) {
  State& s = *state;
  s.folder = options.world;
  s.server = options.server;
  for (const auto& [key, value] : map_defaults) s.map.set_default(key, value);
  for (const auto& [key, value] : options.settings) s.map.set(key, value);
  s.map.set("seed", std::to_string(options.seed ? *options.seed : std::random_device()()));
}

std::string world_folder() { return state->folder; }
bool single_player() { return !state->server; }
Settings& world_settings() { return state->world; }
std::string map_setting(std::string_view key) { return state->map.text(key); }
void set_map_setting(std::string_view key, const std::string& value, bool override_stored) {
  if (override_stored || !state->map.has(key)) state->map.set(key, value);
}
// Text without leading digits gives 0.
std::uint64_t world_seed() { return std::strtoull(map_setting("seed").c_str(), nullptr, 10); }

}  // namespace engine
