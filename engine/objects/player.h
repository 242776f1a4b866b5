// What only players have. A Player made from another object is nobody.
#pragma once
#include "engine/objects/objects.h"

namespace engine {

enum class Key : std::uint8_t { up, down, left, right, jump, sneak, aux1, dig, place, zoom };
struct Controls {
  std::uint16_t bits = 0;
  constexpr bool operator[](Key key) const { return bits >> static_cast<int>(key) & 1; }
  void set(Key key, bool down = true) {
    bits = static_cast<std::uint16_t>((bits & ~(1 << static_cast<int>(key))) | down << static_cast<int>(key));
  }
};

// What multiplies the movement settings: the products of the named factors below.
struct Physics {
  double speed = 1, jump = 1, gravity = 1;
};

class Player : public Object {
 public:
  constexpr Player() = default;
  Player(Object object);

  double look_yaw() const { return yaw(); }
  double look_pitch() const;  // grows downwards
  void set_look(double yaw, double pitch);
  Vec look_dir() const;
  double eye_height() const { return properties().eye_height; }
  Vec eye_pos() const;  // with the offset of the first-person view
  // In tenths of a node.
  struct EyeOffsets {
    Vec first{0, 0, 0}, third{0, 0, 0}, third_front{0, 0, 0};
  };
  EyeOffsets eye_offsets() const;
  void set_eye_offsets(const EyeOffsets& offsets);

  Controls controls() const;
  bool holds(Key key) const { return controls()[key]; }
  double breath() const;
  void set_breath(double breath);
  const Physics& physics() const;
  struct Fov {
    double value = 0;  // 0 = the usual one
    bool is_factor = false;
    double seconds = 0;
  };
  Fov fov() const;
  void set_fov(Fov fov);

  int wield_slot() const;  // in the list "main"
  void set_wield_slot(int slot);
  Metadata& meta() const;  // saved with the player
  const std::string& language() const;
  int form_version() const;  // 0 = not known yet
  bool touch() const;
  std::optional<long long> last_login() const;
  void respawn();  // of a dead one

  struct Animations {
    Object::Animation stand, walk, dig, walk_dig;
    double speed = 30;
  };
  Animations animations() const;
  void set_animations(const Animations& animations);
};

double reach(Player player);  // from the eye, with what is in the hand

const std::vector<Player>& players();         // connected ones, in the order of joining
Player find_player(const std::string& name);  // nobody when not connected

// Named factors of the speed, the jump or the gravity of a player; kept with the player.
enum class Factor : std::uint8_t { speed, jump, gravity };
void set_factor(Player player, Factor of, const std::string& name, double factor);
void remove_factor(Player player, Factor of, const std::string& name);

extern Callbacks<void(Player)> on_new_player;  // before they join for the first time
extern Callbacks<void(Player, std::optional<long long> last_login)> on_join;
extern Callbacks<void(Player, bool timed_out)> on_leave;  // no longer connected, but still there
extern Callbacks<void(Player, HealthReason&)> on_die;
extern Callbacks<bool(Player)> on_respawn;  // true = placed; all of them run
// Answers the damage to deal instead; the last answer counts.
extern Callbacks<std::optional<double>(
    Player, Object hitter, std::optional<double> since_last, const ToolCaps&, Vec direction, double damage)>
    on_punch_player;

}  // namespace engine
