// avoiding.cpp: who is led somewhere goes round what would hurt it on the way.
#include "engine/defs/harm.h"
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr Name portal = "kyr_portals:portal";

// Distance is measured per axis and the larger one counts, so 0.5 from the middle is the edge of
// the node even at a corner. Height plays no part.
double away(Pos node, Vec place) { return std::max(std::abs(node.x - place.x), std::abs(node.z - place.z)); }

// How near it may come to the middle of such a node, which lies beside it or below its feet.
double keeps_away(Mob& mob, const ItemDef& node, bool is_below, bool is_brave) {
  const Groups& groups = node.groups;
  // Who lives with people would be gone from them, unless somebody leads them through.
  if (node.name == portal) return mob.type == "npc" && !mob.following ? 0.5 + mob.object.collision_box().x1 : 0;
  // Even one that swims in it stays out while it is outside. Once it is in, comes_to_harm lets it
  // go anywhere.
  if (swims_in(mob, node.name)) return 0.5;
  const bool is_bearable = (groups["fire"] && mob.fire_damage == 0) || (groups["lava"] && mob.lava_damage == 0);
  if (node.name == "air" || is_bearable) return 0;
  // At the side its body must stay clear as well, so half its width is added; over the node, or
  // for a brave one, only its middle counts.
  if (mob.is_node_dangerous(node.name)) return 0.5 + (is_below || is_brave ? 0 : mob.object.collision_box().x1);
  if (is_brave && (is_below || !node.walkable)) return 0;
  return node.fields[hurts_within].value_or(0);
}

// It stands within grass, and not on it.
Vec landing_place(Vec feet) {
  // Ground or liquid in node y 8 puts the feet at 8.5, its top. Where nothing turns up within
  // safe_fall, the feet stay where they were.
  for (Pos pos = node_at(feet); pos.y > feet.y - safe_fall; pos = pos.below())
    if (const ItemDef& node = def_at(pos); node.walkable || node.liquid != Liquid::none)
      return {feet.x, pos.y + 0.5, feet.z};
  return feet;
}

// In lava, also while it leaps out.
bool swims(const Mob& mob, Vec feet) {
  constexpr Vec a_bit{0, 0.1, 0};
  return mob.lava_damage == 0 && swims_in(mob, node_name(node_at(landing_place(feet + a_bit) - a_bit)));
}

// Who is there already may still leave.
bool comes_to_harm(Mob& mob, Vec from, Vec to, bool is_brave = false) {
  if (swims(mob, from)) return false;
  const Box body = body_of(mob);
  constexpr double farthest = 1, under_feet = 0.3;
  const Pos low = node_at(to - Vec{farthest, under_feet, farthest}),
            high = node_at(to + Vec{farthest, body.y1, farthest});
  for (int y = low.y; y <= high.y; ++y)
    for (int x = low.x; x <= high.x; ++x)
      for (int z = low.z; z <= high.z; ++z) {
        const Pos pos{x, y, z};
        const double near = away(pos, to);
        // Harm is only what it would come nearer to: if it should keep 0.9 away, a step from 0.5
        // to 0.7 is allowed, but one from 1.2 to 0.7 is not. A distance of 0 never matches.
        if (near < keeps_away(mob, def_at(pos), y < to.y, is_brave) && near < away(pos, from)) return true;
      }
  return false;
}

// The last place before it.
std::optional<Vec> find_harm(Mob& mob, Vec from, Vec to) {
  constexpr double step = 0.4;
  const double far = distance(from, to);
  Vec last = from;
  // The goal itself is not looked at: on a way of 1 node the places at 0.4 and 0.8 are.
  for (double at = step; at < far; at += step) {
    const Vec place = from + (to - from) * (at / far);
    if (comes_to_harm(mob, from, place)) return last;
    last = place;
  }
  return {};
}

}  // namespace

bool is_unharmed(Mob& mob, Vec from, Vec to) { return !find_harm(mob, from, to); }

bool is_harmful(Mob& mob, Pos place) {
  return keeps_away(mob, def_at(place), false, false) > 0 || keeps_away(mob, def_at(place.below()), true, false) > 0;
}

bool faces_harm(Mob& mob) {
  const Vec feet = feet_of(mob);
  return comes_to_harm(mob, feet, feet + front_reach(mob));
}

bool strolls_into_harm(Mob& mob, bool is_brave) {
  const Vec feet = feet_of(mob), ahead = front_reach(mob);
  // The end of its reach may lie past the node: with a reach of 1.6 and the middle 0.6 ahead, the
  // end is 1.0 away and seems harmless, while the halfway point is only 0.2 away.
  return comes_to_harm(mob, feet, feet + ahead / 2, is_brave) || comes_to_harm(mob, feet, feet + ahead, is_brave);
}

bool leads_into_danger(Mob& mob, Vec way) {
  constexpr double step = 0.4;
  Vec last = landing_place(feet_of(mob));  // it may hop
  const double far = length(way);
  // It goes on until the end is reached or passed, so a way of 1 takes three steps of 0.4. Each
  // starts where the last one landed, which follows stairs and slopes. A way of length 0 takes
  // none.
  for (double at = step; at < far + step; at += step) {
    const Vec ahead = last + way * (step / far), over = ahead + Vec{0, 0.1, 0}, place = landing_place(ahead);
    const bool is_drop = mob.fear_height != 0 && !ground_below(over, mob.fear_height);
    if (is_drop || comes_to_harm(mob, last, place)) return true;
    last = place;
  }
  return false;
}

std::optional<Vec> way_round_harm(Mob& mob, Vec goal) {
  const Vec feet = feet_of(mob);
  const Box body = body_of(mob);
  const std::optional<Vec> harm = find_harm(mob, feet, goal);
  if (!harm || !leads_to(feet, *harm, body)) return {};
  const Vec ahead = normalize({goal.x - feet.x, 0, goal.z - feet.z}), aside{ahead.z, 0, -ahead.x};
  const auto is_open = [&](Vec from, Vec to) { return leads_to(from, to, body) && is_unharmed(mob, from, to); };
  // The smallest detour wins, and both legs must have room and be unharmed. Heading along x with
  // harm at x 5, z 5, it tries x 6, z 4 first and then x 6, z 6.
  for (const double far : {1.0, 1.5, 2.0, 3.0, 4.0, 6.0})
    for (const double side : {far, -far})
      if (const Vec place = *harm + ahead + aside * side; is_open(feet, place) && is_open(place, goal)) return place;
  return {};
}

}  // namespace tarnwick::kyr_mobs
