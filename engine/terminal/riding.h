// Rides on animals, in boats and in carts.
#pragma once
#include "engine/terminal/walk.h"

namespace engine {

inline constexpr const char* sunken_seat =
    ", which is under water; keys sneak gets you off, and keys jump up to the air";
// Of a rider and their animal.
class Wounds {
 public:
  explicit Wounds(Player rider);
  // "a wound", "a wound of your Horse"; "" when there was none since this was last asked.
  std::string told();

 private:
  const Player rider_;
  Object mount_;
  double health_ = 0, health_of_mount_ = 0;
};

Vec velocity_of(Object seat);  // also of a cart, which rolls along its rails

inline constexpr double evening = 0.753;  // then a rider looks up at the sky, also on a long way round a mountain
// As `walk` and `walk_to`, for who sits on something.
Walk ride(Hand& hand, double nodes, Key key);
Walk ride_to(Hand& hand, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out, double longest);

}  // namespace engine
