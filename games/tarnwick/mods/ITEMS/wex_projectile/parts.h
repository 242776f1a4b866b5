#pragma once
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::wex_projectile {

const Projectile& kind_of(Object self);
double heading(Vec velocity);  // the yaw that its model needs

// flight.cpp: the way that a projectile came in its last step, up to the first node that stopped it.
struct Flight {
  Vec from{0, 0, 0}, to{0, 0, 0};
  Vec velocity{0, 0, 0};      // it had before it was stopped
  std::optional<Pos> stop{};  // the node that it bumped into
  double harmless = 0;        // on this share of its way it hits nobody
  bool has_flown = false;     // in an earlier step
};
inline constexpr Field<Flight> flight{"wex_projectile:flight"};
void begin_flight(Object self, Vec from);
void look_back(Object self, double seconds, const Moved& moved);  // at the step that has just passed
void end_step(Object self);

// Whom it met on that way, in their order. Nobody behind a wall is among them.
struct Meeting {
  Object who;
  Vec point;
  double share;
};
std::vector<Meeting> met_within(Object self, double radius, bool (*counts)(Object));
std::vector<Meeting> met_head_on(Object self, bool (*counts)(Object));

}  // namespace tarnwick::wex_projectile
