// The running game: its steps, what is called in them, and what it offers to all modules.
#pragma once
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/clock.h"
#include "engine/base/closure.h"
#include "engine/base/settings.h"
#include "engine/base/value.h"
#include "engine/client/forms.h"
#include "engine/world/world.h"

namespace engine {

// delayed.cpp: calls f once, `seconds` later and at the earliest in the next step. What is due later than that is
// dropped at the end of the game.
struct Delayed {
  std::uint64_t id = 0;
  void cancel();
};
Delayed after(double seconds, Closure<void()> f);

// game.cpp
extern Callbacks<void(double seconds)> on_step;
extern Callbacks<void()> on_mods_loaded;  // all modules are there; items may still be registered and changed
extern Callbacks<void()> on_shutdown;     // players, inventories and entities are still there

// periodic.cpp: runs on every matching node of the active blocks, each time with chance 1 in `chance`.
struct PeriodicAction {
  Text label;
  List<Name> nodes;       // names and "group:x"
  List<Name> neighbours;  // at least one of them among the 26 around
  double interval;
  Default<1.0> chance;
  Maybe<int> min_y, max_y;
  Default<true> catch_up;  // once more for the time that its block was asleep
  Handler<void(Pos, const Node&, int objects_in_block, int objects_around)> action;
};
void register_periodic(const PeriodicAction& action);

// load_actions.cpp: runs on every matching node when its block wakes: each time, or only in blocks that are older than
// the action.
struct LoadAction {
  Name name;  // "module:name"
  Text label;
  List<Name> nodes;
  bool every_time;
  Handler<void(Pos, const Node&, double seconds_asleep)> action;
};
void register_load_action(const LoadAction& action);

// game.cpp: liquids have changed here in this second.
extern Callbacks<void(const std::vector<Pos>&, const std::vector<Node>& old)> on_liquids;

// module.cpp: modules of this game.
Name loading_module();               // defs/loading.cpp; "" when none loads now
bool has_module(Name module);        // whatever its place in the order
const std::vector<Name>& modules();  // in the order of loading
std::string module_folder(Name module);
struct GameInfo {
  std::string id, title, path;
};
const GameInfo& game_info();

// saving.cpp
std::string world_folder();  // "" for a world that lives in memory only
Metadata& module_storage();  // of the calling module while it loads: keep the reference in PerGame
Metadata& module_storage(Name module);
bool single_player();

// saving.cpp: settings of this world's map, stored with it. What a new world doesn't say itself it takes over from the
// program's settings when it is first asked for.
std::string map_setting(std::string_view key);
NoiseParams map_noise(std::string_view key, const NoiseParams& otherwise);
void set_map_setting(std::string_view key, const std::string& value, bool override_stored = false);
Settings& world_settings();  // those of its file "world.vq"
std::uint64_t world_seed();

extern Replaceable<bool(const std::string& player)> is_creative;  // eat_and_drop.cpp; "" = the world's setting

}  // namespace engine
