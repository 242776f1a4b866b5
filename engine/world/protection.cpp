// Who may change what: the rule itself comes from modules.
#include <algorithm>
#include "engine/world/world.h"

namespace engine {

constinit Replaceable<bool(Pos, const std::string&)> is_protected;
constinit Callbacks<void(Pos, const std::string&)> on_violation;

void record_violation(Pos pos, const std::string& player) { on_violation.run("on_violation", pos, player); }

namespace {

// Evenly spread from low to high, both included, at most `spacing` apart.
struct Lattice {
  int low, length, parts;
  Lattice(int low, int high, int spacing) : low(low), length(high - low), parts((length + spacing - 1) / spacing) {}
  int at(int i) const { return parts ? low + static_cast<int>(static_cast<long long>(length) * i / parts) : low; }
};

}  // namespace

std::optional<Pos> protected_in(Pos corner, Pos other_corner, const std::string& player, double spacing) {
  const Pos low = low_corner(corner, other_corner), high = high_corner(corner, other_corner);
  const int step = static_cast<int>(std::clamp(spacing, 1.0, 1000.0));
  const Lattice x(low.x, high.x, step), y(low.y, high.y, step), z(low.z, high.z, step);
  for (int k = 0; k <= z.parts; ++k)
    for (int j = 0; j <= y.parts; ++j)
      for (int i = 0; i <= x.parts; ++i)
        if (const Pos pos{x.at(i), y.at(j), z.at(k)}; is_protected(pos, player)) return pos;
  return {};
}

}  // namespace engine
