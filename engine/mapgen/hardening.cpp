#include "engine/mapgen/hardening.h"
#include <algorithm>
#include <vector>
#include "engine/mapgen/mapgen.h"
#include "engine/objects/player.h"

namespace engine {
namespace {

constexpr Pos beside[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}, {0, 1, 0}, {0, -1, 0}};

bool is_lava(Pos pos, RockOf rock_of) { return !rock_of(get_node(pos)).empty(); }

struct FilledNodes {
  Pos feet, head;
  explicit FilledNodes(Object one)
      : feet(node_at(one.pos() + Vec{0, one.collision_box().y0 + 0.1, 0})),
        head(node_at(one.pos() + Vec{0, one.collision_box().y1, 0})) {}
  bool holds(Pos pos) const { return pos.x == feet.x && pos.z == feet.z && pos.y >= feet.y && pos.y <= head.y; }
};

// Onto the rock that the lava at their feet becomes.
bool can_be_lifted(const FilledNodes& body, RockOf rock_of) {
  for (Pos pos = body.feet.above(); pos.y <= body.head.y + 1; pos = pos.above())
    if (is_lava(pos, rock_of) || item_def(get_node(pos)).walkable) return false;
  return true;
}

// Who pours water at their own feet in deep lava, or to whom it runs there, couldn't be lifted out. The lava that they
// touch goes out, and hardens all round them, but not in who stands there; the water that is shut in with them dries
// up, once it has put out their fire. False when nobody stands so deep in it.
bool cool_around_body(Pos rock, RockOf rock_of) {
  constexpr double near = 3;
  constexpr std::uint8_t full = 7;
  bool is_saved = false;
  const auto is_source = [&](Pos pos) {
    return item_def(get_node(pos)).liquid == Liquid::source && !is_lava(pos, rock_of);
  };
  for (Player player : players()) {
    const FilledNodes body(player);
    if (player.parent() || !body.holds(rock) || (rock == body.feet && can_be_lifted(body, rock_of))) continue;
    std::vector<Pos> round;
    for (Pos pos = body.feet; pos.y <= body.head.y; pos = pos.above())
      for (const Pos d : beside)
        if (!body.holds(pos + d)) round.push_back(pos + d);
    const bool is_in_midst = std::ranges::any_of(round, [&](Pos pos) { return is_lava(pos, rock_of); }),
               is_poured = is_source(body.feet) || is_source(body.head) || std::ranges::any_of(round, is_source);
    if (!is_in_midst && !is_poured) continue;
    for (Pos pos = body.feet; pos.y <= body.head.y; pos = pos.above()) {
      const ItemDef& def = item_def(get_node(pos));
      if (is_source(pos) && pos == body.feet) set_node(pos, {def.liquid_flowing, full});
      else if (def.liquid != Liquid::none && pos != body.feet) remove_node(pos);
      else if (is_lava(pos, rock_of)) remove_node(pos);
    }
    const std::vector<Object> others = objects_near(player.pos(), near);
    for (const Pos pos : round) {
      const bool is_taken = std::ranges::any_of(others, [&](Object other) { return FilledNodes(other).holds(pos); });
      if (!is_lava(pos, rock_of)) continue;
      if (is_taken) remove_node(pos);
      else set_node(pos, {rock_of({item_def(get_node(pos)).liquid_flowing})});  // the softer one, to dig out of it
    }
    player.set_pos({1.0 * body.feet.x, player.pos().y, 1.0 * body.feet.z});  // and not half into the rock
    is_saved = true;
  }
  return is_saved;
}

}  // namespace

void harden(Pos pos, Name into, RockOf rock_of) {
  constexpr double near = 1.5;
  const bool is_saved = cool_around_body(pos, rock_of);
  const bool reaches_higher = std::ranges::any_of(players(), [&](Player player) {
    const FilledNodes body(player);
    return !player.parent() && body.holds(pos) && pos != body.feet;
  });
  if (!is_saved && reaches_higher && is_lava(pos, rock_of)) remove_node(pos);  // it goes out
  else if (!is_saved && !reaches_higher) set_node(pos, {into});
  const bool lies_in_lava = is_lava(pos.above(), rock_of), lies_on_lava = is_lava(pos.below(), rock_of);
  for (Object one : objects_near(pos, near)) {
    const Box box = one.collision_box();
    const Vec feet = one.pos() + Vec{0, box.y0, 0}, on_top{feet.x, pos.y + 0.5, feet.z};
    const Box body{box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1};
    const Pos within = node_at(feet + Vec{0, 0.1, 0});
    const bool is_caught = within == pos || (lies_on_lava && !lies_in_lava && within == pos.below());
    if (one.parent() || !is_caught || !has_place(on_top, body)) continue;
    one.set_pos(on_top - Vec{0, box.y0, 0});
  }
}

}  // namespace engine
