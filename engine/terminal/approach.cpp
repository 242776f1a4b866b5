#include "engine/terminal/approach.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/words.h"

namespace engine {
namespace {

// What lies there to be picked up comes by itself once somebody stands beside it.
Approach approach_thing(Hand& hand, const Pointed& thing) {
  constexpr int patience = 8;
  constexpr double arm = 3;  // creatures aren't hit from further away
  const bool moves = thing.kind == Pointed::object;
  const auto needs_no_aim = [&] { return moves && (!thing.target() || can_be_picked_up(hand.player(), thing)); };
  Approach result{.is_too_far = true};
  for (int tries = 0; result.is_too_far && tries < (moves ? patience : 1); ++tries) {
    result.stopped_by = walk_to(hand, moves ? thing.target().pos() : Vec(thing.under)).stopped_by;
    const bool is_near = !moves || !thing.target() || distance(thing.target().pos(), hand.player().pos()) < arm;
    result.is_too_far = !needs_no_aim() && (!look_at(hand, thing) || !is_near);
    if (!result.stopped_by.empty()) break;
  }
  return result;
}

}  // namespace

bool look_at(Hand& hand, const Pointed& wanted) try {
  if (!can_see(hand.player(), wanted)) return false;
  if (wanted.kind == Pointed::object) hand.aim(wanted.target());
  else hand.aim(wanted.under);
  return true;
} catch (const std::runtime_error&) {
  return false;
}

Approach approach(Hand& hand, const std::string& wanted) {
  const std::optional<Pointed> thing = find_in_sight(hand.player(), wanted);
  if (!thing) refuse(cat("no ", wanted, " can be seen from here"));
  return approach_thing(hand, *thing);
}

}  // namespace engine
