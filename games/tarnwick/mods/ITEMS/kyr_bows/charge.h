// Weapons that are held ready before they shoot: bows, crossbows, spears. Whoever does so walks as slowly as one who
// crouches, until the shot or until something else is in the hand.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bows {

struct Charge {
  Micros since = 0;  // the key is held
  int slot = 0;      // where the weapon lies
  int stage = 0;
};

class Charges {
 public:
  // The name of the factor that slows them, and whether they see nearer meanwhile.
  Charges(const char* slowing, bool zooms) : slowing_(slowing), zooms_(zooms) {}
  Charge* of(Player player);  // nothing while he holds none ready
  void begin(Player player);
  void end(Player player);  // also for one who joins: what slowed him when the game died is still there
  Micros held_for(Player player);
  // Those who took another slot, or hold something else now.
  std::vector<Player> distracted(bool (*is_weapon)(const ItemStack&));

 private:
  const char* slowing_;
  bool zooms_;
  double pace_ = settings().number("movement_speed_crouch", 1.2) / settings().number("movement_speed_walk", 4);
  std::map<std::string, Charge> by_player_{};
};

inline constexpr Name drawn_view = "bowcomplete";  // the change of the view
inline bool is_charging_key(Key key) { return key == Key::place || key == Key::zoom; }
// A creature takes the click that would ready the weapon. Then holding the key does, also when the creature has stepped
// aside since; but not before a chest or the like, which the click has opened.
bool is_readied_by_key(Player player, double seconds_held);
// A shorter one only told a wolf to sit, or opened a chest.
inline constexpr Micros longest_click = 150'000;

}  // namespace tarnwick::kyr_bows
