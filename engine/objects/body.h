// Objects as the engine's own folders see them. Modules use objects.h and player.h.
#pragma once
#include "engine/objects/player.h"
#include "engine/world/map.h"

namespace engine {

// Phases of the step.
void step_players(double seconds);   // motion from their controls, falls, node damage, breath
void step_entities(double seconds);  // moves each, then calls its step; then attached ones follow

// Entities sleep and wake with their blocks.
void wake_entities(Block& block, double seconds_asleep);
void sleep_entities(Block& block);          // deactivated, their data stored in the block
void save_entities(Block& block);           // copies what they are now into the block for saving; they go on living

// Players come and go. What is kept of them is one text.
Player add_player(const std::string& name, const std::string& stored);  // "" = new
std::string player_record(Player player);
void remove_player(Player player);          // the handle lives until this returns
void set_controls(Player player, Controls controls);

// Moves a box through the world. What is blocked on an axis gets a velocity of exactly 0 there.
struct Motion { Vec pos, velocity; Moved moved; };
Motion move_box(const Box& box, Vec pos, Vec velocity, Vec acceleration, double seconds, double step_height, Object self, bool with_objects);

}  // namespace engine
