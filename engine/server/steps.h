// The parts of a step that belong to the server, in the order in which the game runs them.
#pragma once
#include "engine/base/clock_state.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"

namespace engine {

void finish_area_requests();    // before the end, with those that they make
void run_area_requests();       // those made before this step, in order
void finish_new_land();         // at once: what is still to be built in it, lest it is saved without
bool awaits_areas();            // whether there are requests that nobody has served yet
void update_active_blocks();    // puts to sleep what players left, wakes what they come near to
void wake_land_near_players();  // at once, for who has just come and looks round
void run_delayed();
void finish_next_step();  // before the end: the calls that the next step would bring, or sand would hang in the air
void run_periodic(double seconds);
void seed_periodic(std::int64_t seed);  // the draws of periodic actions come from a source of their own
void run_keys();                        // control-key events
void press_keys(Player player);         // those that have gone down since the last step, before what comes next
void release_keys(Player player);       // and those that have gone up, before they go down again
void run_walk_over(double seconds);
void run_footsteps();
void tell_of_liquids();  // calls on_liquids with all that has changed since

}  // namespace engine
