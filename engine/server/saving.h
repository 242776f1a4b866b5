// The world of the running game on disk: opened at the start, saved every few seconds, closed at the end.
#pragma once
#include "engine/base/settings.h"
#include "engine/objects/player.h"
#include "engine/server/commands.h"
#include "engine/server/game.h"

namespace engine {

// Before the modules load: the folder with its settings, the store, the clocks. From then on world_folder(),
// world_settings(), map_setting(), module_storage() and stored_account() answer. Throws std::runtime_error with the
// reason when the world can't be used, as when another program has it open.
void open_world(const GameOptions& options);
void save_world();  // everything that has changed, as it is at this moment; written in the background
// Runs first in each saving: what modules keep in memory goes to their module_storage, to be stored with the nodes.
extern Callbacks<void()> on_saving;
void save_for_sure();  // the same, and waits until it is written; throws when that fails
void autosave();       // the last thing in a step: the same every 4 s of real time. Idle blocks leave the memory
void close_world();    // saves and waits until it is written; throws when that fails

std::string stored_player(const std::string& name);  // for add_player; "" = never seen
void save_player(Player player);                     // when it leaves; saving the world includes those who are there
void store_account(const std::string& name, const Account& account);
std::vector<std::string> account_names();

// The world age at which this world first knew a load-time action. Ask for each one before the first step. "Once"
// means: in blocks with 0 <= last_saved < known_since(action); mark them as changed afterwards.
double known_since(Name action);
double age_at_start();  // the world age when this run of it began: that of the last saving before

// Whether the game to which that "game.conf" belongs has new worlds of that map generator.
bool offers_generator(const Settings& game, const std::string& name);

}  // namespace engine
