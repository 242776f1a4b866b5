// Objects as the engine's own folders see them. Modules use objects.h and player.h.
#pragma once
#include "engine/objects/player.h"
#include "engine/world/map.h"

namespace engine {

// player_body.cpp, entities.cpp: phases of the step.
void step_players(double seconds);   // motion from their controls, falls, node damage, breath
void step_entities(double seconds);  // moves each, then calls its step; then attached ones follow

// bodies.cpp: who has set down a foot since the last call: players, and entities whose steps are heard.
std::vector<Object> take_footsteps();

// entities.cpp: they sleep and wake with their blocks.
void wake_entities(Block& block, double seconds_asleep);
void sleep_entities(Block& block);           // deactivated, their data stored in the block
std::vector<Block*> blocks_with_entities();  // bodies.cpp; awake ones
void save_entities(Block& block);            // copies what they are now into the block for saving; they go on living
// Puts away those that were added in a sleeping block, or went there or out of the world.
void sleep_strays();

// player.cpp: players come and go. What is kept of them is one text. Joining: add_player, then the callbacks; leaving:
// disconnect_player, the callbacks, player_record, remove_player.
Player add_player(const std::string& name, const std::string& stored);  // "" = new
void set_joining(Player player, bool yes);  // meanwhile stored health may be above the maximum that the callbacks raise
void disconnect_player(Player player);      // no longer among players(), but everything about it still works
std::string player_record(Player player);
void remove_player(Player player);  // gone when this returns
void set_controls(Player player, Controls controls);

// player_body.cpp: how a player moves at a moment.
struct Course {
  Vec pos{0, 0, 0}, velocity{0, 0, 0};
  double fall_top = 0;  // the highest point since the feet last had a hold
  bool on_ground = false, at_step = false;
  Moved moved{};            // what was met on the way there
  bool is_careful = false;  // of who sneaks, or comes to rest after it
};
Course course_of(Player player);
int times_carried(Player player);  // so often a portal, say, has put them elsewhere, also on the back of an animal
// Where these keys would lead, in at most 0.1 s; as far as the land and who stands there decide it.
Course foresee(Player player, const Course& from, Controls keys, double yaw, double seconds);

bool is_swum_in(const ItemDef& node);  // pools too, whose water isn't a liquid that flows
bool swims(Player player);             // also who bobs up and down on the water
void prepare_players();                // at the start of a game, before its modules load

// player.cpp: what the program at the player's end has said about itself.
struct Client {
  std::string language;
  int form_version = 0;
  bool touch = false;
  std::optional<long long> last_login;
};
Client& client_of(Player player);

int objects_in_block(Pos block);  // bodies.cpp; players too

// health.cpp: damage that the engine itself deals, none to those who can't be hurt.
void hurt(Player player, double damage, HealthReason& reason);
// Seconds since the health last fell; nothing when it hasn't since the player joined.
std::optional<double> since_wound(Player player);
struct Wound {
  Name type, node;  // as in HealthReason
  const char* called = "";
};
Wound last_wound(Player player);
Object last_attacker(Player player);  // of their last wound; nobody when it was a fall, or when they are gone
// Of the last so many seconds, the latest first. Also those whose blows their armour takes.
std::vector<Object> attackers(Player player, double seconds);
std::vector<Object> wounding_attackers(Player player, double seconds);  // without those

// mapgen/spawn_point.cpp: where those come into the world whom no rule has placed:
// the setting "static_spawnpoint", else dry land near the middle.
Vec spawn_point();
// What was built or poured there while somebody was away doesn't bury them. Who left in the midst of it is in it again.
void note_place_of_leaving(Player player);
void find_place_of_return(Player player);

// motion.cpp: moves a box through the world. What is blocked on an axis gets a velocity of exactly 0 there.
struct Motion {
  Vec pos, velocity;
  Moved moved;
};
Motion move_box(const Box& box, Vec pos, Vec velocity, Vec acceleration, double seconds, double step_height,
    Object self, bool with_objects);

}  // namespace engine
