/*
 * Tries places for a rider in order of preference and returns the first with room, leaving the
 * rest to free_place.
 */
#include "engine/mapgen/getting_out.h"
#include <numbers>
#include "engine/mapgen/mapgen.h"
#include "engine/mapgen/spawn_point.h"

namespace engine {

Vec place_to_get_out(Object vehicle, Object rider) {
  constexpr double gap = 0.05;
  const Box body = rider.collision_box(), box = vehicle.collision_box();
  const Vec pos = vehicle.pos(), on_top = pos + Vec{0, box.y1 - body.y0, 0};
  if (has_place(on_top, body) || can_dive(on_top, body)) return on_top;
  const Vec deeper{pos.x, node_at(pos).y - 0.5, pos.z};  // up to the chest in the water, under the lowest roofs
  for (const Vec from : {pos, deeper})
    for (const double turn : {0.5, -0.5, 0.0, 1.0}) {
      // Far enough in whatever direction for boxes square in plan: half widths 0.5 and 0.3 give
      // 1.18, at 45 degrees 0.835 on each axis, more than their 0.8.
      const Vec beside =
          from +
          yaw_direction(vehicle.yaw() + turn * std::numbers::pi) * (std::numbers::sqrt2 * (box.x1 + body.x1) + gap);
      if (has_place(beside, body)) return beside;
    }
  return free_place(pos);
}

}  // namespace engine
