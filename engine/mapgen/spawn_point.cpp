// Where players come into the world, and back into it.
#include "engine/base/guarded.h"
#include "engine/base/settings.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"

namespace engine {
namespace {

constexpr int apart = 32, rings = 64;  // columns that are looked at, in growing squares around the middle

std::optional<Vec> dry_land_at(int x, int z) {
  const std::optional<int> height = spawn_height(x, z);
  return height ? std::optional(Vec(x, *height, z)) : std::nullopt;
}

std::optional<Vec> nearest_dry_land() {
  for (int ring = 0; ring <= rings; ++ring)
    for (int a = -ring; a <= ring; ++a)
      for (const auto& [x, z] : {std::pair(a, -ring), std::pair(a, ring), std::pair(-ring, a), std::pair(ring, a)})
        if (const auto land = dry_land_at(x * apart, z * apart)) return land;
  return {};
}

}  // namespace

Vec spawn_point() {
  if (const std::optional<Vec> fixed = settings().pos("static_spawnpoint")) return *fixed;
  return nearest_dry_land().value_or(Vec{0, 0, 0});
}

// Rules that place the player all run; only when none of them has done so, the engine does.
void Player::respawn() {
  if (!*this || health() > 0) return;
  HealthReason reason{.type = "respawn", .from_engine = true};
  set_health(hp_max(), reason);
  set_breath(properties().breath_max);
  detach();
  set_velocity({0, 0, 0});
  bool placed = false;
  for (const auto& place : on_respawn.all()) guarded("on_respawn", [&] { placed |= place(*this); });
  if (!placed) set_pos(spawn_point());
}

}  // namespace engine
