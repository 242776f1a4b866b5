// What players do in this step: keys, movement, what they stand in, and where their eyes are. The records are refreshed
// before the steps of the modules that read them.
#pragma once
#include <array>
#include <map>
#include "lumquist.h"

namespace lumquist::player_info {

inline constexpr std::size_t key_count = 10;

// Kept by name as long as the game runs, also while the player is away.
struct PlayerInfoRecord {
  Controls ctrl{};                              // the keys that are held
  Controls just_pressed{}, just_released{};     // those that went down or up in this step
  std::array<double, key_count> since_pressed{}, since_released{};  // seconds, by key
  bool is_moving = false, just_moved = false;   // holds a key to move; just_moved: began or stopped in this step
  bool is_sneaking = false, is_punching = false;
  struct { Name feet, head, below, above; } nodes{};
  bool in_liquid = false;                       // with the feet
  Name head_node{};                             // what the top of the body is in; "" = air
  Vec eye_offset{0, 0, 0};                      // from the feet, in nodes
  std::map<std::string, int> hud_effect{};      // shown by effects, by their names
  std::map<Name, double> damage_from{{Name("fall"), 0}};  // factors of damage, by its reason
  bool is_sprinting = false;                    // of br_sprint
};
// Nothing for who is no player, and during the step of joining.
extern Replaceable<PlayerInfoRecord*(Object)> get;

using OnKey = Handler<void(const std::string& player, Key)>;
void register_on_pressed(Key key, OnKey f);
void register_on_released(Key key, OnKey f);

// What happens while the top of a body is in a node of that name.
struct InNodeEffect {
  std::string name;
  Name node_name;
  std::optional<HudElement> hud{};
  Handler<void(Player, const InNodeEffect&)> on_enter{}, on_exit{};
};
void register_in_node_effect(const InNodeEffect& effect);

// The first node on a line that fulfils the condition, liquids included.
std::optional<Pointed> get_first_from_raycast(Vec from, Vec to, Handler<bool(const Pointed&)> condition);

}  // namespace lumquist::player_info
