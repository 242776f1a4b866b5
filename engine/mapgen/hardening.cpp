#include "engine/mapgen/hardening.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/player.h"

namespace engine {
namespace {

constexpr Pos beside[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}, {0, 1, 0}, {0, -1, 0}};

bool is_lava(Pos pos, RockOf rock_of) { return !rock_of(get_node(pos)).empty(); }

// Who pours water at their own feet, with lava up to their head, couldn't be lifted out. The lava that they touch goes
// out, and hardens all round them. False when nobody stands in such lava there.
bool cool_around_body(Pos rock, RockOf rock_of) {
  bool is_saved = false;
  for (const Player player : players()) {
    const Box box = player.collision_box();
    const Pos feet = node_at(player.pos() + Vec{0, box.y0 + 0.1, 0}), head = node_at(player.pos() + Vec{0, box.y1, 0});
    const auto is_in_body = [&](Pos pos) {
      return pos.x == feet.x && pos.z == feet.z && pos.y >= feet.y && pos.y <= head.y;
    };
    if (player.parent() || !is_in_body(rock) || (rock == feet && !is_lava(feet.above(), rock_of))) continue;
    for (Pos pos = feet; pos.y <= head.y; pos = pos.above()) {
      if (is_lava(pos, rock_of)) remove_node(pos);
      for (const Pos d : beside)
        if (const Pos side = pos + d; !is_in_body(side) && is_lava(side, rock_of))
          set_node(side, {rock_of(get_node(side))});
    }
    teleport(player, {1.0 * feet.x, player.pos().y, 1.0 * feet.z});  // and not half into the rock
    is_saved = true;
  }
  return is_saved;
}

}  // namespace

void harden(Pos pos, Name into, RockOf rock_of) {
  constexpr double near = 1.5;
  if (!cool_around_body(pos, rock_of)) set_node(pos, {into});
  if (is_lava(pos.above(), rock_of)) return;
  const bool lies_on_lava = is_lava(pos.below(), rock_of);
  for (const Object one : objects_near(pos, near)) {
    const Box box = one.collision_box();
    const Vec feet = one.pos() + Vec{0, box.y0, 0}, on_top{feet.x, pos.y + 0.5, feet.z};
    const Box body{box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1};
    const Pos within = node_at(feet + Vec{0, 0.1, 0});
    const bool is_caught = within == pos || (lies_on_lava && within == pos.below());
    if (one.parent() || !is_caught || !has_place(on_top, body)) continue;
    teleport(one, on_top - Vec{0, box.y0, 0});
  }
}

}  // namespace engine
