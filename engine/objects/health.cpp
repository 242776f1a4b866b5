// The health of everybody changes here, whatever the cause.
#include <algorithm>
#include <cmath>
#include "engine/base/clock.h"
#include "engine/base/guarded.h"
#include "engine/base/settings.h"
#include "engine/objects/bodies.h"

namespace engine {
namespace {

// What the rules of the game make of a change. They see the health as it was.
double ask_rules(Player player, double change, HealthReason& reason) {
  // Each modifier gets the change as the one before it left it, and a result that isn't finite is
  // dropped. The observers then get the outcome, still before it is applied.
  for (const auto& modify : on_health_change.modifiers.all())
    guarded("on_health_change", [&] {
      if (const double changed = modify(player, change, reason); std::isfinite(changed)) change = changed;
    });
  on_health_change.observers.run("on_health_change", player, change, reason);
  return change;
}

void note_attacker(std::vector<Attacker>& attackers, Object by, bool wounds) {
  constexpr std::size_t most = 4;
  if (!by) return;
  // A known attacker moves to the front and keeps its wounded_at when this blow doesn't wound. The
  // copy is taken first, because the erase invalidates the iterator.
  const auto known = std::ranges::find(attackers, by, &Attacker::object);
  Attacker latest = known == attackers.end() ? Attacker{by} : *known;
  latest.struck_at = step_time();
  if (wounds) latest.wounded_at = step_time();
  if (known != attackers.end()) attackers.erase(known);
  attackers.insert(attackers.begin(), latest);
  attackers.resize(std::min(attackers.size(), most));
}

// The dead ride nothing.
void die(Body& body, HealthReason& reason) {
  if (body.player) {
    on_die.run("on_die", body.object, reason);
    return body.object.detach();
  }
  // The handler runs before the removal, so it can still ask the object about itself.
  if (const auto handler = body.def->on_death)
    guarded("on_death of", body.def->name, [&] { handler(body.object, reason.by); });
  body.object.remove();
}

}  // namespace

void Object::set_health(double health) {
  HealthReason reason;
  set_health(health, reason);
}

void Object::set_health(double health, HealthReason& reason) {
  Body* b = body();
  if (!b || !std::isfinite(health)) return;
  // The rules see the whole loss, or armour would make little of a hit that is deadly without it.
  double change = std::min<double>(std::floor(health), hp_max()) - b->health;
  // The dead can't lose more, but they may gain, which brings them back to life.
  if (change == 0 || (change < 0 && b->health <= 0)) return;
  const bool loses = change < 0;
  if (b->player) change = ask_rules(*this, change, reason);  // they may also name whoever has shot the arrow
  // Whether it was a loss is settled before the rules, who did it after them. So a blow that a
  // rule reduces to nothing still counts as a strike.
  const bool is_struck = loses && reason.by;
  if (b->gone) return;
  const double before = b->health;  // a rule may have changed it as well
  // Cut toward zero: 19 with a change of -0.8 is 18.2 and becomes 18, so any loss costs at least
  // one.
  b->health = std::clamp<double>(std::trunc(before + change), 0, hp_max());
  if (b->player && b->health < before) {
    b->player->wounded_at = step_time();
    b->player->wounded_by = reason.by;
    b->player->wound = {reason.type, reason.node, reason.called};
  }
  if (b->player && (b->health < before || is_struck))
    note_attacker(b->player->attackers, reason.by, b->health < before);
  // If a rule has already killed the player in a call of its own, before is 0 and death isn't run
  // twice. This comes last, so on_die finds the wound and the attackers noted.
  if (before > 0 && b->health == 0) die(*b, reason);
}

std::optional<double> since_wound(Player player) {
  const Body* body = find_body(player.id());
  if (!body || !body->player->wounded_at) return {};
  return static_cast<double>(step_time() - *body->player->wounded_at) / 1e6;
}

Wound last_wound(Player player) {
  const Body* body = find_body(player.id());
  return body && body->player ? body->player->wound : Wound();
}

Object last_attacker(Player player) {
  const Body* body = find_body(player.id());
  return body && body->player->wounded_by ? body->player->wounded_by : Object();
}

// The member pointer picks which of the two times counts. The order is that of the last strike for
// both: whoever wounded earlier and has just struck without effect stands first. Attackers that
// are gone are left out.
static std::vector<Object> attackers_since(Player player, double seconds, std::optional<Micros> Attacker::*time) {
  std::vector<Object> all;
  if (const Body* body = find_body(player.id()))
    for (const Attacker& by : body->player->attackers)
      if (by.object && by.*time && static_cast<double>(step_time() - *(by.*time)) / 1e6 < seconds)
        all.push_back(by.object);
  return all;
}
std::vector<Object> attackers(Player player, double seconds) {
  return attackers_since(player, seconds, &Attacker::struck_at);
}
std::vector<Object> wounding_attackers(Player player, double seconds) {
  return attackers_since(player, seconds, &Attacker::wounded_at);
}

void hurt(Player player, double damage, HealthReason& reason) {
  if (player.armor()["immortal"] > 0 || !settings().flag("enable_damage", true)) return;
  reason.from_engine = true;
  // A damage of 0.5 at 20 asks for 19.5, which set_health floors to 19.
  player.set_health(player.health() - damage, reason);
}

constinit HealthCallbacks on_health_change;

}  // namespace engine
