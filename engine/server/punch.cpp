// What a blow does to whom it hits.
#include <algorithm>
#include <cmath>
#include "engine/base/guarded.h"
#include "engine/base/settings.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// Lives only as long as the call of Object::punch that makes it, since `caps` is a reference to
// what the caller holds. `damage` has the armour taken into account already.
struct Blow {
  Object by;
  std::optional<double> since_last;
  const ToolCaps& caps;
  Vec direction;
  double damage;
};

void hit_player(Player player, Blow blow) {
  double damage = blow.damage;
  for (const auto& ask : on_punch_player.all())
    guarded("on_punch_player", [&] {
      // Each rule is told the original damage, not what an earlier one answered. The last finite
      // answer wins: 5 and then 0.5 gives 0.5.
      const std::optional<double> instead =
          ask(player, blow.by, blow.since_last, blow.caps, blow.direction, blow.damage);
      if (instead && std::isfinite(*instead)) damage = *instead;
    });
  HealthReason reason{.type = "punch", .by = blow.by};
  hurt(player, damage, reason);
  // Handlers that run while the player is hurt may have removed the player.
  if (!player) return;
  const double far = blow.by ? distance(blow.by.pos(), player.pos()) : 0;
  const Vec push = blow.direction * knockback(player, blow.by, blow.since_last, blow.caps, blow.direction, far, damage);
  // A push below 1 in every direction is left out.
  if (std::max({std::abs(push.x), std::abs(push.y), std::abs(push.z)}) >= 1) player.add_velocity(push);
}

// False: the entity has dealt with it in its own way.
bool hit_entity(Object entity, const Blow& blow) {
  const EntityDef& def = *entity.def();
  bool done = false;
  // A copy, which outlives a change of the definition by the handler itself.
  if (const auto handler = def.on_punch)
    guarded("on_punch of", def.name, [&] {
      done = handler(entity, blow.by, blow.since_last, blow.caps, blow.direction, blow.damage);
    });
  if (done) return false;
  HealthReason reason{.type = "punch", .by = blow.by, .from_engine = true};
  entity.set_health(entity.health() - blow.damage, reason);
  return true;
}

void wear_tool(Player player, const ToolCaps& caps) {
  ItemStack tool = player.wielded();
  // With punch_uses at 0 or less, hitting never wears the tool.
  if (caps.punch_uses <= 0 || !tool.def().tool || is_creative(player.name())) return;
  tool.wear_by_uses(caps.punch_uses);
  player.set_wielded(tool);
}

}  // namespace

void Object::punch(Object puncher, std::optional<double> since_last, const ToolCaps& caps, Vec direction) {
  if (!*this || !is_finite(direction)) return;
  if (is_player() && (health() <= 0 || (puncher.is_player() && !settings().flag("enable_pvp", true)))) return;
  // An immortal target takes no damage and wears no tool, but its handlers are still called.
  const bool immortal = armor()["immortal"] > 0;
  const Blow blow{puncher, since_last, caps, direction, immortal ? 0 : punch_damage(armor(), caps, since_last)};
  bool wears = !immortal;
  // With `&=`, unlike `&&`, hit_entity is called for immortal entities too.
  if (is_player()) hit_player(*this, blow);
  else wears &= hit_entity(*this, blow);
  if (wears && puncher.is_player()) wear_tool(puncher, caps);
}

constinit Replaceable<double(Player, Object, std::optional<double>, const ToolCaps&, Vec, double, double)> knockback{
    [](Player player, Object, std::optional<double>, const ToolCaps&, Vec, double, double damage) {
      // As strong as the damage, up to 8: 6 pushes with 6, 20 with 8. Whoever is attached to
      // something isn't pushed.
      return damage <= 0 || player.parent() ? 0.0 : std::min(8.0, damage);
    }};

}  // namespace engine
