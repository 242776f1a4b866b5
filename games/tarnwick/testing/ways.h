// Where one gets on foot.
#pragma once
#include <set>
#include "engine/world/world.h"
#include "tarnwick.h"

namespace tarnwick {

// Whether somebody who stands there can walk away without digging: farther than any way up through a slope leads. Over
// drops of one node they also come back.
inline bool leads_out(Pos start, int deepest_fall = 3) {
  constexpr int away = 27;
  const auto is_free = [](Pos pos) { return !def_at(pos).walkable; };
  std::vector<Pos> reached{start};
  std::set<Pos> known{start};
  for (std::size_t i = 0; i < reached.size(); ++i) {
    const Pos feet = reached[i];
    if (std::max(std::abs(feet.x - start.x), std::abs(feet.z - start.z)) > away) return true;
    for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}}) {
      Pos next = feet + side;
      const bool climbs = !is_free(next);
      if (climbs) next = next.above();
      if (!is_free(next) || !is_free(next.above()) || (climbs && !is_free(feet.above(2)))) continue;
      while (is_free(next.below()) && next.y > feet.y - deepest_fall) --next.y;
      if (is_free(next.below())) continue;
      if (known.insert(next).second) reached.push_back(next);
    }
  }
  return false;
}

}  // namespace tarnwick
