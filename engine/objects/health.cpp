// The health of everybody changes here, whatever the cause.
#include "engine/objects/bodies.h"
#include <algorithm>
#include <cmath>

namespace engine {

void Object::set_health(double health) {
  HealthReason reason;
  set_health(health, reason);
}

void Object::set_health(double health, HealthReason& reason) {
  Body* b = body();
  if (!b || !std::isfinite(health)) return;
  const double most = std::max(0, hp_max());
  double change = std::clamp(std::trunc(health), 0.0, most) - b->health;
  if (change == 0) return;
  if (b->player) {
    for (const auto& f : on_health_change.modifiers.all()) change = f(*this, change, reason);
    for (const auto& f : on_health_change.observers.all()) f(*this, change, reason);
  }
  const bool lived = b->health > 0;
  b->health = std::clamp(std::trunc(b->health + change), 0.0, most);
  if (b->health > 0 || !lived) return;
  if (b->player) {
    for (const auto& f : on_die.all()) f(*this, reason);
  } else {
    if (b->def->on_death) b->def->on_death(*this, reason.by);
    remove();
  }
}

constinit HealthCallbacks on_health_change;
constinit Replaceable<double(Player, Object, std::optional<double>, const ToolCaps&, Vec, double, double)> knockback;

}  // namespace engine
