// What players do in this step: keys, movement, what they stand in, and where their eyes are. The records are refreshed
// before the steps of the modules that read them.
#pragma once
#include <array>
#include <map>
#include "lumquist.h"

namespace lumquist::player_info {

inline constexpr const char version[] = "b1";
inline constexpr std::size_t key_count = 10;

// Other modules may change these.
struct Vars {
  double default_falldamage = 0;  // the factor of falls in new records: they don't hurt
  struct {
    Vec feet{0, 0, 0}, head{0, 1.05, 0}, below{0, -0.55, 0}, above{0, 1.55, 0};
  } nodes_to_check;  // from the feet
};
Vars& vars();

// Kept by name as long as the game runs, also while the player is away.
struct PlayerInfoRecord {
  Controls ctrl{};                                                  // the keys that are held
  Controls just_pressed{}, just_released{};                         // those that went down or up in this step
  std::array<double, key_count> since_pressed{}, since_released{};  // seconds, by key
  bool is_moving = false, just_moved = false;  // holds a key to move; just_moved: began or stopped in this step
  bool is_sneaking = false, is_punching = false;
  struct {
    Name feet, head, below, above;
  } nodes{};
  bool in_liquid = false;                   // with the feet
  Name head_node{};                         // what the top of the body is in; "" = air
  Vec eye_offset{0, 0, 0};                  // from the feet, in nodes
  std::map<std::string, int> hud_effect{};  // shown by effects, by their names
  std::map<Name, double> damage_from{};     // factors of damage, by its reason
  bool is_sprinting = false;                // of br_sprint
};
// Nothing for who is no player, and during the step of joining.
extern Replaceable<PlayerInfoRecord*(Object)> get;
std::map<std::string, PlayerInfoRecord>& p();  // all records, by name

// What is called when a key goes down or up: append to it.
using OnKey = Handler<void(const std::string& player, Key)>;
std::vector<OnKey>& on_pressed(Key key);
std::vector<OnKey>& on_released(Key key);
void press(const std::string& player, Key key);
void release(const std::string& player, Key key);

// What is done for each player in every step, in this order. controls_on_step does the first two, positions_on_step the
// next two.
void count_time_since_released(const std::string& player, double seconds);
void reset_just_pressed(const std::string& player);
void controls_on_step(Player player, double seconds);
void do_node_checks(Player player);  // what stands at the points of the body
void do_raycasts(Player player);     // what the top of the body is in
void positions_on_step(Player player);
void on_step(double seconds);

// What happens while a part of the body is in a node of that name. Only "eyes", the top of the body, are followed.
struct InNodeEffect {
  Name body_part = "eyes";
  Name node_name;
  std::string name;
  std::optional<HudElement> hud{};
  Handler<void(Player, const InNodeEffect&)> on_enter{}, on_exit{};
};
void register_in_node_effect(const InNodeEffect& effect);
void on_enter_node(Player player, Name body_part, Name entered, Name left);

// The first node on a line that fulfils the condition, liquids included.
std::optional<Pointed> get_first_from_raycast(Vec from, Vec to, Handler<bool(const Pointed&)> condition);

}  // namespace lumquist::player_info
