// What is typed in the terminal: one table of lines, each with what it answers.
#include <algorithm>
#include <bit>
#include <cmath>
#include <set>
#include <span>
#include <utility>
#include "engine/base/clock.h"
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/objects/body.h"
#include "engine/server/commands.h"
#include "engine/server/saving.h"
#include "engine/server/steps.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/journey.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/typed.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"
#include "engine/world/world.h"

namespace engine::typed {
namespace {

// Takes one typed line to its answer: Hand::line splits off the first word, finds its Row in one
// of two tables, checks how many words follow and runs it. Words without a row are looked up among
// the hints before they are refused. The longest part is wait, which passes time moment by moment
// and asks dangers, an Alarm and a WorkWatch whether to stop. Players for whom no line runs are
// served by keep_others_afloat and by begin_work_of_others with end_work_of_others. What outlasts
// a line is kept by player name in watches and afloat, or on the player as last_doing.
constexpr double longest_step = 60;    // s
// About 69 degrees down. no_pillar_of, bar_to_pillar and WorkWatch share it, so that they agree on
// who is building under themselves and who merely looks at the ground ahead.
constexpr double straight_down = 1.2;  // of a look, in radians

// What somebody holds in vain who jumps and builds straight down: nobody stands on a torch or a rail. Who eats or
// shoots meanwhile builds nothing, and who swims rises behind their shield.
std::string no_pillar_of(Hand& hand) {
  const Player player = hand.player();
  const ItemStack held = player.wielded();
  const ItemDef& def = held.def();
  const bool is_block = def.kind == ItemKind::node && def.walkable && height_of(def) >= 0;
  const bool is_used =
      (!held.empty() && (def.on_use || def.groups["weapon_ranged"] || is_food(held))) ||
      (raises_shield(player) && (swims(player) || has_dived(player)));
  // An empty answer means that nothing speaks against the pillar. wait asks once before its first
  // step, and any other answer keeps its loop from starting, so no time is lost on jumping in
  // vain.
  if (is_block || is_used || player.look_pitch() < straight_down || is_clicked(hand.target().under)) return "";
  return held.empty() ? "your empty hand: take a block into it first"
                      : cat(called(held.name), ", which builds no pillar: take a block into the hand first");
}

// The first node above somebody into which their head or their shoulders would run.
std::optional<Pos> lid_above(Player player, double feet) {
  const Box body = player.collision_box();
  const Vec pos = player.pos();
  const double top = feet + body.y1 + 0.1;
  // The middle comes first, then the four corners of the body, because a node that covers one
  // shoulder stops a jump as well. The probes lie 0.1 over the head as it would be at `feet`: with
  // feet at 8.5 and a body 1.7 high they are at 10.3.
  for (const Vec at :
      {Vec{pos.x, top, pos.z}, Vec{pos.x + body.x0, top, pos.z + body.z0}, Vec{pos.x + body.x0, top, pos.z + body.z1},
          Vec{pos.x + body.x1, top, pos.z + body.z0}, Vec{pos.x + body.x1, top, pos.z + body.z1}})
    if (def_at(node_at(at)).walkable) return node_at(at);
  return {};
}

// Two who have fallen into the same hole.
std::string friend_on_head(Player player) {
  constexpr double wide = 0.7, low = 1, high = 2.5;
  for (const Player& other : players()) {
    const Vec off = other.pos() - player.pos();
    // The player is in this list too, but their own offset is 0 and fails off.y > low, so nobody
    // is told that they stand on their own head.
    if (std::hypot(off.x, off.z) < wide && off.y > low && off.y < high) return other.name();
  }
  return "";
}

// A block goes onto the wall of a flooded shaft, and the pillar onto that.
std::string told_first_block(Pos water) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos place = water.below();
  // A block needs a solid node beside it to lean on. Without one at the place under the water
  // there is nothing to advise, and the caller's sentence ends there. The advice begins with "; "
  // because it is appended to that sentence.
  if (std::ranges::none_of(sides, [&](Pos side) { return def_at(place + side).walkable; })) return "";
  return cat("; place ", place.x, " ", place.y, " ", place.z, " lays a block there first");
}

// Begins with what lies on them, so that it reads on after "stopped by". bar_to_pillar and
// bar_to_bridge ask this before anything else, since whoever is buried can't act on advice about
// their look or their block.
std::string told_burial(Player player) {
  const std::string sand = buries(player);
  return sand.empty() ? "" : cat(sand, " that has buried you: ", way_out_of(player, sand));
}

// The index of a side is also its bit in the masks that sides_to_step_out returns and leads_on
// reads. WorkWatch keeps such a mask from step to step, so both must go on using this one table.
constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

}  // namespace

// Gives the first reason not to dig at pos, or "". What the player has agreed to is passed over,
// but a wound from the digging itself and a walk over the edge are told even then. An answer that
// ends with digs_it_anyway is one that can be agreed to; danger_of_held_key looks for just that
// ending, so nothing may be appended behind it.
std::string danger_of_digging(Player player, Pos pos) {
  const bool is_agreed = has_agreed_to_dig(player, pos);
  if (const std::string told = is_agreed ? "" : danger_below(player, pos); !told.empty()) return told;
  if (const std::string told = is_agreed ? "" : wound_below(player, pos); !told.empty()) return told + digs_it_anyway;
  if (const std::string told = wound_by_digging(player, pos); !told.empty()) return told;
  // Asked twice: with for_sure it decides whether there is anything to tell, and without it
  // whether the advice to lean over the hole is added. The advice appears when the second call
  // finds no loss.
  if (const std::string told = is_agreed ? "" : loss_below(player, pos, for_sure); !told.empty())
    return cat(
        told, loss_below(player, pos).empty() ? "; keys; dig leans over the hole, and gets it" : "", digs_it_anyway);
  if (const ItemDef* lava = is_agreed ? nullptr : lava_behind(pos)) {
    // Who digs down under themselves can't step back from what runs into their shaft: nobody is advised to do that.
    return cat(called(lava->name), " beside ", called_at(pos), stands_on(player, pos) ? "" : digs_it_anyway);
  }
  // The search for ground starts half a node under the middle of the dug node, at its lower face:
  // for a node at height 8 it looks down from 7.5. It matters only with the forward key held, for
  // then they walk into the gap as soon as it opens.
  const bool walks_there = player.holds(Key::up) && !ground_under(Vec(pos) - Vec{0, 0.5, 0}, deepest_step);
  return walks_there ? cat(deep_drop, " behind ", called_at(pos)) : "";
}

namespace {

// Of which they are told now. Who is falling, or has fallen into the lava, reads other things.
std::string danger_of_held_key(Player player) {
  constexpr double fast = 2;
  // Faster than 2 nodes a second downwards, or with the feet in a node that does damage, counts as
  // falling. No dug node is looked up then, and the answer is "".
  const bool falls = player.velocity().y < -fast || def_at(node_at(player.pos())).damage_per_second > 0;
  const auto digs = falls ? std::nullopt : dug_by_held_key(player);
  const std::string danger = digs ? danger_of_digging(player, *digs) : "";
  // Just the dangers that may be agreed to are noted as a question. One without this ending, such
  // as lava beside a shaft under one's own feet, is told each time without noting anything.
  if (danger.ends_with(digs_it_anyway)) warn_of_digging(player, *digs);
  return danger;
}

// Who is left walking doesn't go over an edge on purpose.
std::string danger_of_walking(Player player) {
  // The height is taken out of the look before it is made one long, so the probe lies a full node
  // ahead also for somebody who looks steeply down.
  const Vec next = player.pos() + normalize({player.look_dir().x, 0, player.look_dir().z});
  const bool walks = player.holds(Key::up) && !player.holds(Key::sneak) && !player.parent();
  // In the air it is too late for advice, and where there is no room ahead they can't get to the
  // edge. Sneaking and sitting on something are left out by `walks`.
  if (!walks || !course_of(player).on_ground || !has_room(player, next)) return "";
  // Ground within deepest_step is judged by what it does to whoever stands on it, at the height
  // where they would stand. No ground so near is a deep drop, whatever lies below.
  const auto ground = ground_under(next, deepest_step);
  return ground ? harm_at(player, {next.x, ground->height, next.z}) : deep_drop;
}

// Lifted by 0.1, so that an animal whose position lies exactly on the top of the floor, or a
// rounding error below it, is counted in the node over the floor and not in the floor.
Pos feet_of(Object animal) { return node_at(animal.pos() + Vec{0, 0.1, 0}); }

// Into which a dog steps aside, out of the way of who builds a pillar where it stands.
bool has_niche(Object dog) {
  return std::ranges::any_of(sides, [&](Pos side) { return !def_at(feet_of(dog) + side).walkable; });
}

// Read out of the words that condition_of gives. If that wording changes, told_animal_below stops
// advising the click, and end_of_pillar waits for a dog that won't move.
bool sits(Object animal) { return contains(condition_of(animal), "sits"); }

// Goes from the least trouble to the most: another animal is just named, a pet that sits has to be
// told to get up, one with a free side needs nothing but time, and for one that is walled in a
// wall is sought that can be dug. If none will do, the bare name is the answer.
std::string told_animal_below(Player player, Object animal) {
  const std::string below = cat(called(animal), " below you");
  if (!is_pet(animal)) return below;
  if (sits(animal)) return cat(below, ": a click on it tells it to get up");
  if (has_niche(animal)) return cat(below, ", which steps aside in time");
  // A wall is proposed only if no water touches it from the sides or from above, some tool digs
  // it, no click is meant for it and danger_of_digging has nothing to say. The cheap looks at the
  // water come first, the long question about danger last.
  const auto makes_room = [&](Pos wall) {
    const auto is_wet = [&](Pos side) { return is_swum_in(def_at(wall + side)); };  // a stream would hold the dog
    const bool is_dry = std::ranges::none_of(sides, is_wet) && !is_swum_in(def_at(wall.above()));
    return is_dry && is_dug_by_some_tool(wall) && !is_clicked(wall) && danger_of_digging(player, wall).empty();
  };
  // Takes the first wall that will do in the order of `sides`, and gives its coordinates, so that
  // the player can type the line as it stands.
  for (const Pos side : sides)
    if (const Pos wall = feet_of(animal) + side; makes_room(wall))
      return cat(below, ": dig ", wall.x, " ", wall.y, " ", wall.z, " makes room for it there, and then you can go on");
  return below;
}

// Such as a torch in a shaft, onto which no block goes and which doesn't give way to one.
std::string thing_at_feet(const Pointed& ground, bool with_ladders) {
  // Looks at the node in front of the aimed face first and then at the aimed node itself. What
  // gives way to a block is passed over. A climbable node counts only when the caller asks for
  // ladders, any other one only when it isn't walkable, as a torch; a plain stone floor is thus no
  // hindrance.
  for (const Pos pos : {ground.above, ground.under})
    if (const ItemDef& there = def_at(pos); ground.kind == Pointed::node && !there.buildable_to)
      if (there.climbable ? with_ladders : !there.walkable) return cat(called(there.name), " at your feet");
  return "";
}

// What keeps somebody down who builds a pillar under themselves; "" when it is something else.
std::string bar_to_pillar(Hand& hand, double feet) {
  // `feet` is the greatest height reached, not the present one, since the question is asked at any
  // point of a jump. The order is part of the answer: each later case relies on the earlier ones
  // having returned, and the first that fits is told.
  const Player player = hand.player();
  if (const std::string sand = told_burial(player); !sand.empty()) return sand;
  const Pointed ground = hand.target();
  // looks_down asks for more than a steep look: the aimed thing must be a node and lie lower than
  // the feet. A steep look at vines before the eyes has is_steep without looks_down.
  const bool is_steep = player.look_pitch() > straight_down,
             looks_down = ground.kind == Pointed::node && ground.under.y < feet && is_steep;
  if (is_steep && ground.kind == Pointed::object) return told_animal_below(player, ground.target());
  const Pos feet_at = node_at(player.pos());
  const Pos water = node_at(player.pos() - Vec{0, 0.5, 0});  // also of who bobs up and down on it
  // Water is tried before ladders and the edge, because a steep look that meets nothing fits all
  // three. Only what is left after both is called the edge.
  if (is_steep && ground.kind == Pointed::nothing && is_swum_in(def_at(water)))
    return cat("the water: no ground is within reach", told_first_block(water));
  for (const Pos rung : {feet_at, feet_at.below(), feet_at.below(2)})  // one may have jumped at its end
    if (is_steep && ground.kind == Pointed::nothing && def_at(rung).climbable)
      return cat(called_at(rung), " under you: no other ground is within reach");
  if (is_steep && ground.kind == Pointed::nothing)
    return "the edge over which you stand: step back from it first, as walk 1 does on a bridge";
  if (is_steep && !looks_down) {  // into which they have jumped, as into vines that hang there
    // Objects and empty looks have returned by now when the look is steep, so what is aimed at
    // here is a node no lower than the feet.
    const Pos pos = ground.under;
    return cat(called_at(pos), " at ", pos, " before your eyes: dig ", pos.x, " ", pos.y, " ", pos.z, " takes it away");
  }
  // Asked only of those with a block in the hand; for others a turn of the head would change
  // nothing, and the checks below go on.
  if (!looks_down && player.wielded().def().kind == ItemKind::node)
    return "your look: turn down 90 first, to build under you";
  if (const std::string thing = thing_at_feet(ground, true); !thing.empty()) return thing;
  if (const std::string name = friend_on_head(player); !name.empty()) return cat(name, " above you");
  if (const auto lid = lid_above(player, feet)) {
    // The lid may hang over a shoulder only. Its place is added when its column isn't that of the
    // feet, since a look straight up would miss it.
    const bool is_aside = lid->x != feet_at.x || lid->z != feet_at.z;  // and hidden from who looks straight up
    return cat(called(node_name(*lid)), is_aside ? cat(" at ", *lid) : "", " above you");
  }
  // A block fits under somebody once their feet have cleared its upper face, half a node over its
  // middle. With ground.above at height 9 that is 9.5: whoever got to 9.3, having jumped from
  // something low, is told so, and whoever got to 9.6 is not. An empty hand has a hindrance of its
  // own.
  const bool is_too_low = ground.kind == Pointed::node && feet < ground.above.y + 0.5 && !player.wielded().empty();
  return is_too_low ? cat(called(node_name(ground.under)), " under you, which is too low to jump from") : "";
}

// On which they still stand with a heel.
std::optional<Pos> floor_beside(Player player) {
  const Box body = player.collision_box();
  // A tenth under the soles, to hit the node that carries them. The four corners of the body are
  // tried, not its middle, which already hangs over the gap when one leans out to build. Ladders
  // and vines don't count, as one sinks into them.
  const Vec feet = player.pos() - Vec{0, 0.1, 0};
  for (const double x : {body.x0, body.x1})
    for (const double z : {body.z0, body.z1})
      if (const Pos floor = node_at(feet + Vec{x, 0, z}); def_at(floor).walkable && !def_at(floor).climbable)
        return floor;
  return {};
}

// What keeps somebody from going on who leans out over an edge to build; "" when it is something else.
std::string bar_to_bridge(Hand& hand) {
  const Player player = hand.player();
  if (const std::string sand = told_burial(player); !sand.empty()) return sand;
  const ItemStack held = player.wielded();
  const Pointed edge = hand.target();
  constexpr double steep = 1.3;  // radians
  // 1.3 radians is some 74 degrees. So steep a look that still meets nothing, with firm floor
  // under a corner of the body, means that they stand off to the side. With a flatter look, or
  // without such a floor, it is the look that gets the blame.
  if (edge.kind == Pointed::nothing && player.look_pitch() > steep)
    if (const auto floor = floor_beside(player))
      return cat("your place beside the middle of the bridge: keys; walk ", floor->x, " ", floor->y, " ", floor->z,
          " leads there");
  if (edge.kind == Pointed::nothing) return "your look, which misses the edge; 81 down meets it";
  // From here on the look does meet something. Unless their own body is in the way of the block,
  // there is nothing to tell.
  if (!stands_in_the_way(player, edge, held)) return "";
  // The way back leaves out the height, so that it is one node long and level however steep the
  // look. The two heights tried below are those of the legs and of the head.
  const Vec look = player.look_dir(), back = normalize({-look.x, 0, -look.z});
  for (const double up : {0.1, 1.1})  // against which they lean, and not out over the edge
    if (const Pos behind = node_at(player.pos() + back + Vec{0, up, 0}); def_at(behind).walkable)
      return cat(called_at(behind), " at ", behind, " behind you");
  return cat(called(held.name), ", which would go into your own legs");
}

// Who sneaks into vines that hang there climbs down them, past the edge of their bridge.
std::string vines_behind(Player player) {
  // Less than a node, so that only a border close behind them counts. For somebody in the middle
  // of a node, 0.7 back leads into the next one; for somebody 0.3 nearer its front it still ends
  // in their own, and then nothing hangs near enough to matter.
  constexpr double near = 0.7;
  const Vec look = player.look_dir(), back = normalize({-look.x, 0, -look.z}) * near;
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0}), behind = node_at(player.pos() + back + Vec{0, 0.1, 0});
  const Pos under = node_at(player.pos() - Vec{0, 0.1, 0});
  // They may be on the vines already. A corner of the body on firm floor holds them up, so the
  // warning comes only without one.
  if (def_at(under).climbable && !floor_beside(player))
    return cat(called_at(under), " at ", under, " under you, down which you would climb: step onto firm ground first");
  const ItemDef& ground = def_at(behind.below());
  // Vines behind do no harm when something firm stands under them, because then nobody can climb
  // down there. The same node as that of the feet isn't behind at all.
  if (behind == feet || !def_at(behind).climbable || (ground.walkable && !ground.climbable)) return "";
  return cat(called_at(behind), " at ", behind, " behind you, down which you would climb: keys; dig ", behind.x, " ",
      behind.y, " ", behind.z, " takes it away");
}

// Goes up 40 nodes, from pos itself. Leaves are no roof, and neither is what lies directly on
// leaves; any other walkable node is. Nothing found within 40 nodes counts as open sky, so a cave
// with a higher roof passes too.
bool is_under_sky(Pos pos) {
  constexpr int highest_roof = 40;
  const auto is_canopy = [](Pos at) { return group(get_node(at), "leaves") > 0; };
  for (int up = 0; up < highest_roof; ++up)  // snow lies on the trees
    if (const Pos at = pos.above(up); def_at(at).walkable && !is_canopy(at) && !is_canopy(at.below())) return false;
  return true;
}

// Above somebody, as in a room or a cave, through which no shaft leads on.
bool is_under_ceiling(Pos feet) {
  constexpr int highest = 40;
  const auto is_wall = [](Pos at) { return [at](Pos side) { return def_at(at + side).walkable; }; };
  // Starts at 2, over the feet and the head. The first thing found on the way up decides: a solid
  // node makes a ceiling, but four walls around an empty node make a shaft, and that leads on. In
  // a room whose ceiling is 3 up the answer is true; with a shaft opening there it is false.
  for (int up = 2; up < highest; ++up) {
    const Pos at = feet.above(up);
    if (def_at(at).walkable) return true;
    if (std::ranges::all_of(sides, is_wall(at))) return false;
  }
  return false;
}

// From where they stand, or will when they land again, onto land in the open or the level floor of a room.
unsigned sides_to_step_out(Player player) {
  constexpr int level = 3;  // of four sides; stairs and tunnels have two
  constexpr double jump = 2, step = 0.6;
  // Looks down up to 2 nodes, so that somebody in the middle of a jump is judged by the ground
  // from which they jumped. With no ground so near, the loop doesn't run and the result is 0, no
  // way out.
  const auto own = ground_under(player.pos(), jump);
  unsigned open = 0, all = 0;
  for (std::size_t i = 0; own && i < std::size(sides); ++i) {
    const Vec beside{player.pos().x + sides[i].x, own->height, player.pos().z + sides[i].z};
    // A side counts when the body fits there at the height of one's own ground, and when there is
    // ground no more than 0.6 below that. A wall fails the first test and a drop the second.
    if (!has_room(player, beside) || !ground_under(beside, step)) continue;
    all |= 1u << i;
    // `all` takes each level side, `open` only those under the sky. With sides 0 and 2 under the
    // sky the bits are 1 and 4, and open is 5.
    if (is_under_sky(node_at(beside + Vec{0, 0.1, 0}))) open |= 1u << i;
  }
  // Under the ground at least three level sides are asked for, and a ceiling too. A tunnel with
  // two gives only its open ones, mostly 0; a room with sides 0, 1 and 2 gives 7. So a pillar
  // doesn't end at every tunnel that its shaft crosses.
  if (std::popcount(all) < level) return open;
  return is_under_ceiling(node_at({player.pos().x, own->height + 0.1, player.pos().z})) ? all : open;
}

// No ledge in a shaft, from which no way leads on.
bool leads_on(Player player, unsigned steps_out) {
  const Vec feet = player.pos();
  for (std::size_t i = 0; i < std::size(sides); ++i) {
    const auto own = ground_under(feet, 2);
    // Rounded to the middle of the column, so that it doesn't matter where in the shaft they
    // stand: from x 3.4 the side at +1 is tried at 4, not at 4.4.
    const Vec beside{std::round(feet.x) + sides[i].x, own ? own->height : feet.y, std::round(feet.z) + sides[i].z};
    // The shift binds more tightly than the &, so this tests bit i of the mask. One side that
    // isn't a pit is enough.
    if ((steps_out & 1u << i) && !is_pit(player, beside)) return true;
  }
  return false;
}

// Who builds a pillar at the foot of a cliff, or beside their house, is in no hole: there is room on two sides, and not
// only along a ravine.
bool is_in_the_open(Player player) {
  constexpr int far = 8;
  // The first way stands at the end once more, so that the loop over pairs also tries the last
  // with the first. Each pair is two ways at a right angle. A ravine leaves two opposite ways
  // free, which are no pair here, and so it still counts as a hole.
  constexpr Pos round[] = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}, {1, 0, 0}};
  const Pos head = node_at(player.eye_pos());
  const auto is_free = [&](Pos way) {
    // Begins at 1, beside the head and not in it, and is at the height of the eyes: a fence or a
    // table at the feet doesn't close a way.
    for (int i = 1; i <= far; ++i)
      if (def_at(head + way * i).walkable) return false;
    return true;
  };
  for (std::size_t i = 0; i + 1 < std::size(round); ++i)
    if (is_free(round[i]) && is_free(round[i + 1])) return true;
  return false;
}

// Also a mark: let_go_for cuts an answer at this very text, because its notice says the same in
// its own words.
constexpr const char* let_go = "; you let go of the keys";

// Over whoever lets time pass while they hold the dig or the place key: tells what ends that work.
class WorkWatch {
 public:
  // Takes the state from before the work, with which rings compares each step. Make it when the
  // work begins and not earlier: a climb or a swim in between would be taken for progress of the
  // pillar.
  explicit WorkWatch(Hand& hand)
      : held_(hand.player().wielded()),
        begun_(hand.player().pos().y),
        highest_(begun_),
        place_(hand.player().pos()),
        left_(held_.count),
        open_before_(sides_to_step_out(hand.player())),
        is_in_hole_(!is_in_the_open(hand.player())) {}

  // Ask after each step; "" while it goes on. `is_last`: they also want to know why they never rose.
  std::string rings(Hand& hand, bool is_last) {
    // Keeps its counters from call to call, so it has to be called once for each step that passes.
    // First come the ends that hold for any work, then the counting, and last what belongs to the
    // keys held: jump for a pillar, sneak for a bridge, neither for placing where one looks.
    const Player player = hand.player();
    const bool works = player.holds(Key::place) || player.holds(Key::dig);
    if (works && !held_.empty() && player.wielded().empty())
      return cat("an empty hand: there is no ", called(held_.name), " left in it");
    if (spares_ore(player)) return cat(called_at(hand.target().under), told_spared);
    if (const std::string find = take_find_left(player); !find.empty()) return find;
    // Compared before highest_ is raised in the next line. The other way round no height would
    // ever be greater, and the count would never go back to 0.
    since_rise_ = player.pos().y > highest_ ? 0 : since_rise_ + 1;
    highest_ = std::max(highest_, player.pos().y);
    // Progress is a move of more than 0.1 or a changed count in the hand. As place_ is renewed
    // only upon progress, slow moves add up: at 0.04 a step the third one, 0.12 away, counts.
    const bool gets_on = distance(player.pos(), place_) > 0.1 || player.wielded().count != left_;
    since_work_ = gets_on ? 0 : since_work_ + 1;
    const bool lays_under = player.wielded().count != left_ && player.look_pitch() > straight_down;
    if (lays_under) since_rise_ = 0;  // and rises next, however long a dog stood there
    if (gets_on) place_ = player.pos();
    // Renewed only here, after gets_on and lays_under have both compared the count with that of
    // the step before.
    left_ = player.wielded().count;
    // What follows concerns placing alone. The counters above are kept up also while digging, so
    // that they are right if the keys change.
    if (!player.holds(Key::place) || player.holds(Key::dig)) return "";
    const bool rises = raises_shield(player) && (swims(player) || has_dived(player));  // behind their shield
    if (player.holds(Key::jump)) return rises ? "" : end_of_pillar(hand, is_last);
    if (player.holds(Key::sneak) && held_.def().kind == ItemKind::node) {
      // Vines are told at once, since one step back already leads down them. The bridge itself
      // gets 20 steps without progress before somebody is told what holds it up.
      const std::string vines = vines_behind(player);
      return vines.empty() && since_work_ > longest_jump ? bar_to_bridge(hand) : vines;
    }
    return builds_into_own_legs(player, hand.target()) ? "your own legs there: keys jump place builds under you" : "";
  }

 private:
  // Limits for the counters below. A jump takes a few steps up and down again, so a pillar counts
  // as stuck only after longest_jump steps without a new height. At the last step of a wait
  // whole_jump is enough, for there will be no later step in which to tell it.
  static constexpr int at_top = 3, whole_jump = 8, longest_jump = 20, longest_stroll = 200;  // steps

  std::string end_of_pillar(Hand& hand, bool is_last) {
    constexpr double half_node = 0.5, one_up = 1.5;
    // Called only while jump and place are held. Gives "" as long as the pillar may still grow;
    // any other answer also lets go of the keys.
    const Player player = hand.player();
    // Told at the end of a wait only: who hasn't come half a node over their beginning hasn't
    // built anything, even if the counter is still low from the last hop.
    const bool never_rose = is_last && highest_ < begun_ + half_node;
    const Object below = hand.target().target();
    // A pet with room beside it gets time to step aside, and the pillar isn't called stuck
    // meanwhile. The conditions before the ++ mean that just the steps with such a pet below are
    // counted. The count is never set back, so there are 199 such steps in one piece of work.
    if (is_pet(below) && !sits(below) && has_niche(below) && ++since_stroll_ < longest_stroll) since_rise_ = 0;
    const bool rises_no_more = since_rise_ > (is_last ? whole_jump : longest_jump);
    // Given highest_ and not the present height, because the counter may run out while they are on
    // their way up or down.
    std::string end = rises_no_more || never_rose ? bar_to_pillar(hand, highest_) : "";
    // Equality, so that it is asked once for each height gained: three steps after the last rise
    // they are still in the air and see what the jump failed to cover. Ladders are left out, as
    // one rises on those; bar_to_pillar names them later if nothing moves.
    if (end.empty() && since_rise_ == at_top && player.look_pitch() > straight_down)
      end = thing_at_feet(hand.target(), false);
    // Who can walk away from where they begin is in no hole, though a table or the next step of a slope stands there.
    if (open_before_ && highest_ < begun_ + one_up) open_before_ |= sides_to_step_out(player);
    else if (!sides_to_step_out(player) && !is_in_the_open(player)) {  // a shaft
      // No side to step out and no room around: from now on it is a hole, whatever it was at the
      // beginning. The sides that were open before are forgotten, so that the next one to open
      // counts as the rim.
      is_in_hole_ = true;
      open_before_ = 0;
    }
    // On a slope the rim is higher on one side than on the other.
    const unsigned steps_out = end.empty() && is_in_hole_ ? sides_to_step_out(player) & ~open_before_ : 0;
    // steps_out holds the sides that are new since the beginning: with bit 1 set before and 5 now,
    // 4 is left. leads_on then rules out a ledge in the shaft that ends in a pit.
    if (steps_out && leads_on(player, steps_out)) end = "the rim of the hole";
    if (end.empty()) return "";
    hand.keys({});  // or they would go on placing wherever they walk next
    return end + let_go;
  }

  // Members are set in the order in which they stand here. highest_ starts from begun_ and left_
  // from held_.count, so those two have to stay in front of them.
  ItemStack held_;
  double begun_, highest_;
  // Where they were at the last progress, not at the last step.
  Vec place_;
  int left_;
  // A mask of sides, as sides_to_step_out gives it. 0 means that each way out is a new one.
  unsigned open_before_;
  bool is_in_hole_;
  int since_rise_ = 0, since_work_ = 0, since_stroll_ = 0;  // steps
};

// Hand::line sets it for the lines whose question may be answered by typing them again, and
// ask_once_more sets it for others. wait and begin_work_of_others read from a beginning "keys"
// that the held keys are the player's own choice.
constexpr Field<std::string> last_doing{"last_doing"};  // the line by which somebody last went or did something
// A watch lives from the first step in which its player works for others' lines until that player
// types a line again, when Hand::line erases it. Its counters thus run on over several lines of
// other players.
PerGame<std::map<std::string, WorkWatch>> watches;      // over those who work while somebody else's line runs

void let_go_for(Hand& other, const std::string& why) {
  hold_buttons(other, {});
  // Without let_go in the text, find gives npos and substr keeps the whole of it, so reasons from
  // elsewhere need no special case.
  notice(other.player(), cat("you let go of the keys: ", why.substr(0, why.find(let_go))));
}

// Also by blows that don't wound: who stands there for long has no armour left in the end.
bool is_struck(Player player, double seconds) {
  const std::vector<Object> by = attackers(player, seconds);
  // A player can be in their own list of attackers; that is no reason to end their waiting.
  return std::ranges::any_of(by, [&](Object attacker) { return attacker != player; });
}

// Who has dived with a key that they still hold would drown there. With the jump key one rises, also while one digs or
// builds one's way up.
bool is_kept_below(Player player) {
  // True only with some key held: who holds none is left to is_adrift. The dead and those who sit
  // on something are left out, and what counts is the node at the eyes, not the one at the feet.
  const Controls keys = player.controls();
  const bool rises = keys[Key::jump] && !keys[Key::sneak];
  return player.health() > 0 && keys.bits && !rises && !player.parent() &&
         def_at(node_at(player.eye_pos())).drowning > 0;
}

// For want of air, but not of their shield before who strikes them.
std::string let_go_to_rise(Hand& hand) {
  // Presses jump in place of all other keys, and keeps the place key when it holds up a shield.
  // The result is a piece of the answer: that they let go, that they let go of sneak alone, or ""
  // when the shield stays and nothing else was given up.
  const Controls held = hand.player().controls();
  const bool shields = held[Key::place] && !held[Key::dig] && raises_shield(hand.player());
  Controls keys;
  keys.set(Key::jump);
  keys.set(Key::place, shields);
  keep_afloat(hand, keys);
  return !shields ? let_go : held[Key::sneak] ? "; you let go of the sneak key" : "";
}

// Ends early with whatever one would look up for. Those who give a step measure something and want all of it.
constexpr Field<Micros> hurt_as_they_waited{"hurt_as_they_waited"};

// With a STEP, or with nobody in the game, the time passes in one call and nothing stops it.
// Otherwise a swim to the air comes first if they need one, and the rest goes moment by moment
// until stopped_by has a text. The swim counts as waiting, since everything is measured from
// `before`.
std::string wait(Hand& hand, Words& words) {
  constexpr int soon = 10, at_once = 4;  // steps
  constexpr double little = 0.02;        // nodes
  const double seconds = words.number("SECONDS");
  const std::optional<double> step = words.left() ? std::optional(words.number("STEP")) : std::nullopt;
  // An empty optional compares as less than any number, so a line without STEP passes here without
  // a test of its own.
  if (step > longest_step) refuse(cat("STEP is at most ", longest_step));
  // Written with ! so that a NaN is refused as well: it fails every comparison, and "seconds < 0"
  // would let it through.
  if (!(seconds >= 0) || (step && !(*step > 0))) refuse("time only goes forward");
  const double before = exact_world_age();
  std::string stopped_by, swum;
  // hand.player() refuses when this hand has no player; that is an ordinary case here and not an
  // error.
  const bool is_nobody = refuses([&] { hand.player(); });
  if (step || is_nobody) {
    hand.wait(seconds, step.value_or(moment));
  } else {
    // Whoever chose these keys with their last such line and waits on them isn't lifted out of the
    // water before the first step. Who holds them from something else is.
    const bool holds_on = lower(hand.player().get(last_doing)).starts_with("keys");  // and knows it
    if (is_kept_below(hand.player()) && !has_air(hand.player()) && !holds_on) {
      swum = let_go_to_rise(hand);
    }
    Controls keys = hand.player().controls();
    // Jump is taken out because it leads up anyway. What bits are left tells whether they steer by
    // themselves: with none, and without jump held, swim_to_air takes over.
    keys.set(Key::jump, false);
    const auto has_waited = [&] { return exact_world_age() - before >= seconds; };
    const bool swims_by_hand = hand.player().holds(Key::jump) ? gets_up_in_time(hand.player()) : keys.bits != 0;
    const Walk to_air = swims_by_hand ? Walk() : swim_to_air(hand, has_waited);
    stopped_by = to_air.stopped_by;
    if (to_air.nodes > 0) swum += cat("; short of air, you swim to ", node_at(hand.player().pos()));
    // Who has read that they burn and waits once more knows it, as long as that doesn't cost them half of their health.
    const bool waits_on = hand.player()[hurt_as_they_waited] == step_time();
    const double half = hand.player().properties().hp_max / 2.0;
    double health = hand.player().health();
    Alarm alarm(hand.player(), waits_on || (hand.player().holds(Key::place) && raises_shield(hand.player())));
    const std::string form = hand.form_name();
    std::set<std::string> pictures = pictures_over_view(hand.player());
    // Counted after the swim: wait 3 with 1 s spent swimming leaves 2 s, divided by moment and
    // rounded to whole steps. It can be 0, and then the loop doesn't run.
    const double steps = std::round((seconds - (exact_world_age() - before)) / moment);
    WorkWatch work(hand);
    const bool slept = lies_in_bed(hand.player());
    if (hand.player().holds(Key::jump) && hand.player().holds(Key::place)) stopped_by = no_pillar_of(hand);
    Vec place = hand.player().pos();
    int held_up = 0;  // steps, by ice, say
    bool has_made_room = false;
    for (double i = 0; i < steps && stopped_by.empty(); ++i) {
      // Asked before time passes, unlike the rest of the loop: once the node is dug, the warning
      // would be too late.
      stopped_by = danger_of_held_key(hand.player());
      if (!stopped_by.empty()) break;
      // |= calls makes_room in each step, also after it has once been true. With || it would be
      // skipped, and they would stop giving way.
      has_made_room |= makes_room(hand.player());
      turn_shield(hand);
      hand.wait(moment);
      // The alarm speaks first. Each test below leaves a reason that is already there alone, so
      // their order says which one is told when several things happen in one step.
      stopped_by = alarm.rings();
      // Exchanged in each step, outside any condition, so that the next one compares with the
      // health just before it.
      const double before_step = std::exchange(health, hand.player().health());
      // Only the step that crosses the half stops the wait. With hp_max 20, falling from 11 to 10
      // ends it; a further fall from 10 to 8 doesn't, for they had read that already.
      if (stopped_by.empty() && waits_on && before_step > half && health <= half) stopped_by = "a wound";
      if (stopped_by.empty() && is_struck(hand.player(), moment)) stopped_by = "a blow";
      // A window that closes, or one that was open before the wait, is no reason to stop.
      if (const std::string now = hand.form_name(); stopped_by.empty() && !now.empty() && now != form)
        stopped_by = "a window that opens";
      const Player player = hand.player();
      if (stopped_by.empty()) stopped_by = told_new_missile(player);
      // What comes with a key that they hold is their own doing, such as a shield before them.
      if (i < at_once && player.holds(Key::place)) pictures.merge(pictures_over_view(player));
      for (const std::string& picture : pictures_over_view(player))  // it may be gone again before the time has passed
        if (stopped_by.empty() && !pictures.contains(picture)) stopped_by = cat("\"", picture, "\"");
      if (stopped_by.empty() && slept && !lies_in_bed(player)) stopped_by = "getting out of bed";
      // The last step is announced only when i is over 10, so in waits of 12 steps or more. In a
      // shorter one a jump may not have had the time to gain any height, and "never rose" would
      // say nothing.
      if (stopped_by.empty()) stopped_by = work.rings(hand, i + 1 >= steps && i > soon);
      const double risen = std::abs(player.pos().y - std::exchange(place, player.pos()).y);
      // Jump is held, the eyes are under water, air is short but not yet gone: these should be
      // rising now. Whether they do is measured by `risen`, the change of height in this step.
      const bool needs_way =
          !has_air(player) && player.breath() > 0 && player.holds(Key::jump) &&
          is_swum_in(def_at(node_at(player.eye_pos())));
      const bool bobs = is_gap(node_at(player.pos() + Vec{0, 0.5, 0}));
      // Counts steps in a row: a single one in which they rise 0.02 or more sets it back to 0,
      // unless they bob in a gap. At the fourth the wait ends.
      held_up = needs_way && (risen < little || bobs) ? held_up + 1 : 0;
      if (stopped_by.empty() && held_up == at_once) stopped_by = "lack of air";
    }
    // Kept for the next line, where waits_on compares it with the time then.
    if (stopped_by == "a wound") hand.player().set(hurt_as_they_waited, step_time());
    end_making_room(hand.player());
    if (has_made_room) swum += "; you make room for who is short of air";
    // From deep down they set out with more than half of it.
    if (stopped_by == "lack of air" && !hand.player().controls().bits) keep_afloat(hand);
    if (stopped_by == "a window that opens" && hand.player().holds(Key::jump) && hand.player().holds(Key::place))
      stopped_by +=
          hand.target().target()
              ? "; hit it away first"  // a cart opens also to who sneaks
              : "; keys jump sneak place builds there instead";
  }
  // Also after a stop for another reason: somebody who is hit while short of air shouldn't be left
  // sinking under the key that they hold.
  const bool needs_air = !stopped_by.empty() && (stopped_by == "lack of air" || !has_air(hand.player()));
  if (needs_air && is_kept_below(hand.player())) {
    swum += let_go_to_rise(hand);
  }
  std::string more = step || is_nobody ? "" : swum + told_lid(hand.player());
  // A friend's trouble is told with the way out of it. The text compared must be the one that the
  // alarm gives for others. told_lid begins with "; ", which substr(2) takes off to put the name
  // in between.
  for (const Player& other : players())
    if (stopped_by == cat(other.name(), "'s lack of air"))
      if (const std::string lid = told_lid(other); !lid.empty()) more += cat("; ", other.name(), ": ", lid.substr(2));
  // An undisturbed wait repeats the number that was typed; a stopped one tells how much time has
  // really passed, the swim included.
  if (stopped_by.empty()) return cat("waited ", seconds, " s", more);
  return cat("waited ", rounded(exact_world_age() - before), " s; stopped by ", stopped_by, more);
}

// What they have done since the disk was full would be lost with the game.
std::string quit() {
  // Saved before the shutdown is asked for. If that fails, refuse leaves the function, the
  // shutdown isn't requested and the game goes on with everything still in memory.
  try {
    save_for_sure();
  } catch (const std::runtime_error& error) {
    refuse(cat(error.what(), ". Make room on the disk and quit again. Ctrl-D leaves without saving."));
  }
  request_shutdown();
  return "bye";
}

// One row a line. `run` gets the words behind the first one, at most `most` of them.
struct Row {
  // `words` is read by the code too: a pattern that begins with anything but "[" makes Hand::line
  // refuse the bare name. "WHERE [DEGREES]" needs a word, "[KEY ...]" doesn't. An empty `more`
  // adds nothing to the help.
  const char *name, *words, *does, *more;
  // Hand::line refuses a line with more words than this before it runs. 99 stands in rows that
  // count or join their words themselves.
  int most;
  // May be null for a line that Hand::line deals with before it looks for a row. say is the one
  // such row, and stands in the table for the help and the list of names.
  std::string (*run)(Hand& hand, Words& words);
};

// The order here is the order in the help. A new row that only tells something has to be named in
// only_tells as well, which keeps its own list.
constexpr Row player_rows[] = {
    {"look", "", "shows what you see, where you are and what you aim at",
        "Under the picture stand the place, the direction, what the mark in the middle aims at, the time and the "
        "weather, what moves or lies near,\n"
        "the hotbar with > before what you hold, and your bars.\n"
        "With a spyglass in the hand, keys place; wait 1; look shows what is far away, and keys lowers it.",
        0, [](Hand& hand, Words&) { return look(hand.player(), hand.target(), screen()); }},
    {"turn", "WHERE [DEGREES]", "turns you: north, south-west, left, right, back, up, down",
        "turn left 20, turn down, turn east. Two numbers also do: degrees to the left from north, and downwards.\n"
        "turn to 120 -40 faces a place on the map.",
        99, turn},
    {"walk", "NODES | NAME | X Z",
        "walks so far, up to the nearest thing called so, or to a place; stops before danger",
        "walk 10, walk back 2, walk left 3, walk oak wood, walk 120 -40; walk 120 9 -40 also up stairs and into "
        "houses. Whole nodes end in the middle of one.\n"
        "Onto things that lie on the ground, so that you pick them up; walk items fetches all that lies near.\n"
        "keys dig; walk 10 digs its way straight ahead.\n"
        "From a saddle it rides there, and in a boat it sails, also round islands.\n"
        "walk home leads to the bed in which you have slept, and walk chest to one that you have "
        "placed or opened.\n"
        "In water it keeps to the surface; after keys sneak, walk 20 goes along the bottom. Who has dived also stays\n"
        "below on short ways, and where they are while they fight, drink or wait, until the air gets short.\n"
        "keys up; wait 2 goes on where walk stops: over an edge, say, and down.",
        99, walk},
    {"aim", "NAME | X Y Z", "looks at the nearest thing that is called so, or at a place",
        "aim wood, aim cow. Also at what is out of reach, to shoot or throw there. Of several things it takes the one\n"
        "that you can do something with: a field with nothing on it. With a place also the face: +x -x +y -y +z -z.\n"
        "Or: aim object ID, as `objects` lists them.",
        99, aim},
    {"dig", "[NAME] [X Y Z [X Y Z]]", "digs what you aim at, or goes to the nearest thing called so and digs it",
        "The left mouse button, held. dig wood; dig 3 9 1 digs at a place, dig 3 9 1 3 10 5 a row two high, as far as "
        "you see and reach it.\n"
        "dig now: at once, where that is allowed.",
        99, dig},
    {"hit", "[NAME]", "strikes what you aim at, or the nearest thing called so",
        "The left mouse button. hit fireball waits until a fireball that flies towards you is at hand, and strikes it "
        "back.",
        99, hit},
    {"place", "[NAME] [SECONDS | X Y Z [X Y Z]]", "places what you hold, opens what you aim at; place 2 eats or drinks",
        "The right mouse button; with a time it is held for so long: place 2 also draws a bow.\n"
        "place torch takes a torch into the hand first, place bread 2 eats bread.\n"
        "It opens doors and chests, gets you into beds and boats, and uses most tools.\n"
        "place 3 9 1 builds at a place, place 3 9 1 3 11 5 a wall: as far as you see and reach it, and it can lean on "
        "something.",
        99, place},
    {"use", "[NAME]", "uses what you hold, where place doesn't: throws it, shoots, in some games eats",
        "The left mouse button with an item that has a use of its own.", 99, use},
    {"slot", "N | NAME", "takes a slot of your hotbar into the hand, or what is called so",
        "slot 3, slot torch. What lies deeper in your pockets comes into the hotbar.", 99, slot},
    {"stacks", "[LIST]", "what you carry, or what another list holds",
        "A LIST is one that `form` shows, such as craft; also node:X,Y,Z:LIST and detached:NAME:LIST.", 1, stacks},
    {"tips", "[NAME | LIST SLOT]", "tells all about what you hold, or about what is called so or lies in a slot",
        "tips bread, tips main 3", 99, tips},
    {"drop", "[COUNT] [NAME]", "throws away what you hold, or what is called so", "drop, drop 5, drop 5 dirt", 99,
        drop},
    {"form", "", "shows the open window, else what you carry and craft with", "", 0,
        [](Hand& hand, Words&) { return form(hand); }},
    {"press", "FIELD [VALUE] [...]", "presses a button or fills in a field, by its number or what stands on it",
        "press 3, press recipe book, press 5 \"some text\"; several fields at once: press 1 Ann 2 \"red\"\n"
        "Of a list it chooses the row that is called so.\n"
        "In double quotes a text may hold blanks, and \\n begins a new line: press text \"Lake\\nHouse\".",
        99, press},
    {"move", "[COUNT] NAME | all [LIST [SLOT ...]]", "moves items from list to list, as `form` calls them",
        "move coal fuel, move 5 stone chest, move dirt sand chest, move all chest; move all takes everything out, and "
        "move fuel main what lies there as fuel.\n"
        "move planks craft 1-3, move stick craft 5 8: one into each of these slots; move 8 stone craft 1-3 eight.\n"
        "move result takes what the grid makes, as much as it gives.\n"
        "By slots: move main 1 craft 2 1 moves one item out of the first slot; move main 1 is a click with shift.",
        99, move},
    {"close", "", "leaves the open window", "The escape key.", 0,
        [](Hand& hand, Words&) {
          hand.close();
          hand.wait(moment);
          return std::string("closed");
        }},
    {"keys", "[KEY ...]", "holds these keys until the next keys: up down left right jump sneak aux1 dig place zoom",
        "up is forward; aux1 is the special key, which runs. Some seats are left by sneaking. keys alone lets go.\n"
        "On a ladder and in water, jump leads up and sneak leads down.\n"
        "While time passes, dig goes on digging and hitting, and place goes on placing: keys jump place, straight "
        "down, "
        "builds a pillar under you; keys sneak down place, your back to the gap and 81 down, a bridge behind you.\n"
        "keys jump sneak place also builds on a furnace or a chest, which a click would open.",
        99, keys},
    {"say", "TEXT", "speaks, or gives a command such as /help", "The rest of the line as it stands.", 99, nullptr},
    {"wait", "SECONDS [STEP]", "lets time pass, until something happens to you",
        "Time stands between your lines. A wound, a bite or a hiss ends the waiting, and so does Ctrl-C.\n"
        "With a STEP all of it passes, whatever happens: wait 60 0.1",
        2, wait},
    {"heard", "", "what there was to hear, and particles to see", "Since the last time.", 0,
        [](Hand& hand, Words&) { return heard(hand); }},
    {"objects", "[RADIUS]", "who and what is near, within 16 nodes unless told", "", 1, objects},
    {"picture", "FILE.png", "saves what you see as a picture", "", 1, picture},
    {"quit", "", "saves and leaves", "", 0, [](Hand&, Words&) { return quit(); }},
};

// Searched after player_rows, so a name that stood in both would be taken from there. Help lists
// them under a heading of their own.
constexpr Row tester_rows[] = {
    {"pause", "", "does nothing: time stands between your lines anyway", "", 0,
        [](Hand&, Words&) { return std::string("time only passes when a line takes some"); }},
    {"go", "X Z | X Y Z", "takes you there at once, onto the ground unless a height is given", "", 3, go},
    {"give", "ITEM", "gives you an item: give diamond 5, or an item string in quotes", "", 99, give},
    {"set", "X Y Z NAME [BYTE]", "puts a node there", "", 5, [](Hand&, Words& words) { return set(words); }},
    {"node", "X Y Z", "what stands there", "node (0,8,0) NAME light 0 byte 0", 3,
        [](Hand&, Words& words) { return node_line(words.pos()); }},
    {"meta", "X Y Z", "what the node remembers, its lists and its timer", "", 3,
        [](Hand&, Words& words) { return remembered(words); }},
    {"count", "X Y Z X Y Z NAME", "how many nodes there are of a name or group:NAME", "", 99,
        [](Hand&, Words& words) { return count(words); }},
    {"hud", "", "what lies over the view", "", 0, [](Hand& hand, Words&) { return hud(hand); }},
    {"told", "", "chat lines since the last time", "", 0,
        [](Hand& hand, Words&) { return plain_text(lines_of(hand.told(), "told nothing")); }},
    {"log", "[LEVEL]", "log lines since the last time: error warning action info verbose",
        "Without a level all but verbose.", 1, [](Hand&, Words& words) { return log(words); }},
    {"clock", "TIME", "sets the time of day, 0 to 1", "", 1,
        [](Hand&, Words& words) {
          const double time = words.number("TIME");
          // The day goes from 0 up to but not including 1: 0.99 is taken and 1 is refused, being
          // the 0 of the next day.
          if (time < 0 || time >= 1) refuse("TIME must be 0 to 1");
          set_time_of_day(time);
          return cat("clock ", time, " day ", day_count());
        }},
    {"random", "SEED", "seeds the random numbers that the rules draw", "", 1,
        [](Hand&, Words& words) {
          const int seed = words.whole("SEED");
          // Two generators take the same seed; with one left out, the same SEED wouldn't repeat
          // the same events.
          seed_random(seed);
          seed_periodic(seed);
          return cat("random ", seed);
        }},
    {"join", "NAME", "a player joins; the next lines speak for them",
        "as NAME changes between several players. The others stand where they are, or go on with the keys "
        "that they hold, and run from what hisses beside them: when one is hurt, your line ends.\n"
        "leave takes one out of the game, where nothing happens to them.",
        1,
        [](Hand& hand, Words& words) {
          // The place in the answer is read after the short wait, so it is where the rules have
          // put the newcomer and not where they first appeared.
          hand.join(words.word("NAME"));
          wake_land_near_players();
          hand.wait(0.1);  // some games lead newcomers elsewhere
          return cat("joined ", hand.player().name(), " at ", place_text(hand.player().pos()));
        }},
    {"leave", "", "this player leaves", "", 0,
        [](Hand& hand, Words&) {
          // The name is copied first, because after leave there may be no player left to ask for
          // it.
          const std::string name = hand.player().name();
          hand.leave();
          return cat("left ", name, "; join ", name, " comes back, quit ends the game");
        }},
    {"as", "NAME", "the next lines speak for this player", "", 1,
        [](Hand& hand, Words& words) {
          const std::string name = words.word("NAME");
          hand.as(name);
          return cat("as ", name);
        }},
    {"restart", "", "saves, stops and starts the same world again", "", 0,
        [](Hand& hand, Words&) {
          hand.restart();
          return std::string("restarted");
        }},
};

// What people try first who know such games from elsewhere, and the line that does it here.
struct Hint {
  // Whole words with one blank between them, in lower case: other_way compares them with a lowered
  // word, so "boats" isn't found by "boat".
  std::string_view words;
  // Lines that can be typed as they stand, since this text is put unchanged into the refusal and
  // into the help.
  const char* way;
  std::string_view with = "";  // only in games that know such a thing
};
// The first hint that has the word and fits the game is taken, so order matters where a word
// stands twice. "cart" gives the minecart lines where an item's name contains "minecart", and
// otherwise those with "carts:cart". "equip" speaks of helmets only where there are any, and else
// falls through to the next.
constexpr Hint hints[] = {
    {"light lamp torch flashlight", "slot 1, and place switches the flashlight on and off", "flashlight"},
    {"photo photos album", "form shows your photo album", "flashlight"},
    {"portal level levels", "walk portal goes into the nearest one that you see"},
    {"light lamp torch", "place torch", "torch"},
    {"inventory inv i items bag backpack e", "form shows what you carry"},
    {"craft make recipe recipes crafting",
        "form shows the grid; move planks craft 1-3 lays one into each slot, move "
        "result takes what it makes; press recipes tells how things are made",
        "pick_"},
    {"fly glide wings elytra",
        "wear the wings; keys jump; wait 0.5; keys; wait 0.1; keys jump; wait 0.1 opens them, use rocket drives them, "
        "turn down 10 flies on, and who comes down looks straight ahead, which slows them until they fly backwards",
        "elytra"},
    {"jump", "keys jump holds that key while time passes: keys jump; walk 2. Steps one climbs by walking"},
    {"run sprint", "keys aux1; walk 20"},
    {"shield block defend guard parry raise",
        "keys place holds up your shield, also while you walk; keys lowers it, and then you can strike",
        "shields:shield"},
    {"gateway gateways island islands",
        "each dragon that dies opens a gateway to the outer End, high over the rim of its island, the first in the "
        "east: build up to it, and throw an ender pearl into it",
        "portal_gateway"},
    {"sneak crouch", "keys sneak holds that key; keys lets go"},
    {"sleep bed", "walk bed; place gets you into it at night", "bed_"},
    {"north south east west n s", "turn north looks there, walk 10 goes on"},
    {"left right back up down forward forwards w a d", "walk 5, walk back 2, walk left 3; turn left, turn down 20"},
    {"move_to goto", "walk NAME, or walk X Z"},
    {"exit bye logout leave_game q", "quit saves and leaves"},
    {"save", "all is saved by itself; quit leaves"},
    {"fish", "slot rod; aim water; place throws the line; wait 60 ends when something bites, and place pulls it in",
        "rod"},
    {"ride mount board enter embark sit horse",
        "aim boat; place gets you in; a horse wants to be tame first, and a saddle", "boat"},
    {"row sail boat", "aim boat; place gets you in, and walk 40 0 sails there", "boat"},
    {"cart carts minecart minecarts rail rails train track",
        "place rail lays the track, and aim rail; place minecart puts one onto it; aim minecart; place gets you in, "
        "and keys up "
        "sets out; keys sneak; wait 1; keys gets you off, and keys sneak; hit minecart; keys takes it along",
        "minecart"},
    {"cart carts minecart minecarts rail rails train track",
        "place rail lays the track, and aim rail; place cart puts one onto it; aim cart; place gets you in and off, "
        "and hit cart "
        "pushes it, and keys left or keys right turns off at a junction; keys sneak; hit cart; keys takes it along",
        "carts:cart"},
    {"feed tame breed cow sheep dog wolf cat", "slot wheat; aim cow; place feeds it; aim tells what it likes", "wheat"},
    {"shear", "slot shears; aim sheep; place shears it", "shears"},
    {"smelt cook bake roast furnace",
        "aim furnace; place opens it; move raw iron input, move coal fuel, wait 60, and move "
        "output takes what is done",
        "furnace"},
    {"wake", "place gets you out of bed", "bed_"},
    {"flee escape", "walk back 10, or walk 120 -40 to a safe place"},
    {"plant sow farm seeds", "slot seeds; aim at tilled soil; place sows them. A hoe tills it", "seed"},
    {"harvest reap", "dig wheat; it leaves what still grows", "wheat"},
    {"shut", "aim door; place shuts it"},
    {"get",
        "walk NAME picks up what lies there; aim boat; place gets you in. keys sneak; wait 1 gets you off most seats, "
        "aim boat; place off others"},
    {"open click interact", "aim door; place opens it, as it does with all that can be opened"},
    {"attack kill fight punch", "hit zombie strikes it", "sword"},
    {"mine break chop cut", "dig wood digs it", "pick_"},
    {"build put", "place stone; place 3 9 1 builds at a place"},
    {"take pickup pick loot collect gather",
        "walk NAME picks up what lies there, and walk items all that lies near; move all takes everything out of an "
        "open chest"},
    {"die death died lost", "what you carried lies where you died: go back there, and walk items picks it up", "pick_"},
    {"home spawn", "walk home leads to the bed in which you have slept", "bed_"},
    {"house wall walls roof bridge",
        "place 3 9 1 3 11 5 builds from corner to corner; look and aim tell such places. A roof goes between the "
        "walls, "
        "and help keys tells how a bridge is built",
        "pick_"},
    {"pillar tower", "turn down 90; keys jump place; wait 3; keys builds one under you", "pick_"},
    {"stairs shaft cave", "9 turn south; dig; turn south 55; dig; dig; walk 1 cuts stairs down into the ground",
        "pick_"},
    {"heal food hungry starving", "who has eaten gets well; help eat tells how", "bread"},
    {"night day dark sun", "look tells what time it is; place torch gives light, and walk bed; place lets a night pass",
        "bed_"},
    {"command commands cheat cheats creative gamemode", "/help lists the commands"},
    {"teleport tp", "go 120 -40 takes you there at once"},
    {"trade buy sell", "nobody trades here", "emerald"},
    {"enchant", "aim enchanting table; place opens it", "enchanting_table"},
    {"brew", "aim brewing stand; place opens it", "brewing_stand"},
    {"sound sounds music listen hear", "heard tells what you would hear"},
    {"equip", "slot torch takes it into the hand; form, then move helmet puts on what is worn", "helmet"},
    {"equip hold select wield", "slot torch takes it into the hand"},
    {"wear", "form, then move helmet puts it on", "helmet"},
    {"throw shoot", "use throws what is made for it, and place 2 draws a bow; drop throws things away", "bow"},
    {"examine x inspect", "look shows what you see, tips all about what you hold"},
    {"chat talk shout tell", "say hello"},
    {"rest z", "wait 10"},
    {"swim dive climb", "walk swims and climbs; keys sneak dives, keys jump comes up"},
    {"choose double", "press 2 4 chooses the fourth row of list 2 in a window"},
    {"menu options settings", "the launcher has the settings: ./play without --game"},
    {"dismount unmount stand",
        "keys sneak; wait 1 gets you off most seats, a click on it off others: aim horse; place"},
    {"l see where whereami position health hp hunger time status map",
        "look shows what you see, where you are, how you are and what time it is"},
    {"respawn revive", "press respawn, once you are dead"},
    {"again repeat g", "an empty line does the last one again; 8 dig does it eight times"},
};

// In some games one eats with a click, in others with a held key.
std::string way_to_eat() {
  // Asks the items that are registered instead of the name of a game: bread that acts on use and
  // has nothing to do on place is eaten by a click. One such item decides.
  const bool by_click = std::ranges::any_of(all_items(), [](const ItemDef* item) {
    return item->groups["food_bread"] && item->on_use && !item->on_place;
  });
  return by_click ? "use bread eats it" : "place bread 2 eats it, once you are hungry";
}

std::string way_with_bucket() {
  const bool by_click = std::ranges::any_of(all_items(), [](const ItemDef* item) {
    return contains(item->name.text(), "bucket_empty") && item->on_use;
  });
  return by_click ? "use fills it" : "place fills it";
}

bool knows(std::string_view thing) {
  // Any part of an item's name will do, so "pick_" finds a pickaxe of whatever material and from
  // whatever mod.
  return std::ranges::any_of(all_items(), [&](const ItemDef* item) { return contains(item->name.text(), thing); });
}

// Whoever asks for help with a sword or a lever.
bool is_thing(const std::string& word) {
  return std::ranges::any_of(all_items(), [&](const ItemDef* item) {
    // Items that are hidden from the creative inventory don't count, as nobody could be advised to
    // take them into the hand.
    return !item->groups["not_in_creative_inventory"] && fit(word, called(item->name)) >= Fit::by_end;
  });
}

// What does that instead; "" when nobody can tell.
std::string other_way(const std::string& name) {
  // Goes from the special to the general: buckets, potions and food depend on the rules of the
  // game, then come the hints, and last any word that names an item. For "drink" the potion wins
  // where one exists, and bread is the answer otherwise.
  const std::string word = lower(name);
  if ((word == "fill" || word == "milk") && knows("bucket"))
    return cat("slot bucket, then aim water or aim cow; ", way_with_bucket());
  if (word == "drink" && knows("potion")) return "place potion 2 drinks it";
  if ((word == "eat" || word == "drink") && knows("bread")) return way_to_eat();
  for (const Hint& hint : hints)
    if (knows(hint.with) && std::ranges::count(split(hint.words, " "), word)) return hint.way;
  // Comes last, because many words of the hints are names of items too, such as torch or furnace,
  // and the hint tells more about them.
  if (is_thing(word))
    return cat("aim ", word, " looks at one that you see, slot ", word, " takes yours into the hand, and tips ", word,
        " tells about it then");
  return "";
}

[[noreturn]] void refuse_line(const std::string& name) {
  // A number alone gets here when somebody writes "8" and nothing to repeat. The answer shows it
  // in front of dig.
  if (read_whole(name)) refuse(cat("a number stands before what it repeats: ", name, " dig"));
  // A similar name is sought only when other_way has found nothing, so the refusal holds one piece
  // of advice: the way, else the name that was meant, else the pointer to help.
  const std::string way = other_way(name), known = way.empty() ? meant(name, line_names()) : "";
  refuse(cat("there is no line \"", name, "\"",
      !way.empty()     ? cat("; ", way)
      : !known.empty() ? known
                       : "; help lists them"));
}

// Names are compared exactly, so the caller has to lower what was typed. The pointer goes into the
// constant tables and stays good; it is null when there is no such line.
const Row* find_row(const std::string& name) {
  for (const std::span<const Row> rows : {std::span<const Row>(player_rows), std::span<const Row>(tester_rows)})
    for (const Row& row : rows)
      if (name == row.name) return &row;
  return nullptr;
}

}  // namespace

// Any word that begins with a slash is speech, known command or not. Hand::line then sends it on
// without looking at its words.
bool is_speech(std::string_view first_word) { return first_word == "say" || first_word.starts_with('/'); }
bool is_line(std::string_view word) { return word == "say" || word == "help" || find_row(std::string(word)); }

std::set<std::string> line_names() {
  // help has no row, as it is answered before the tables are searched, so it is put in by hand.
  std::set<std::string> names{"help"};
  for (const std::span<const Row> rows : {std::span<const Row>(player_rows), std::span<const Row>(tester_rows)})
    for (const Row& row : rows) names.insert(row.name);
  return names;
}

bool only_tells(std::string_view line) {
  constexpr std::string_view telling[] = {"look", "stacks", "tips", "form", "help", "heard", "objects", "picture",
      "node", "meta", "count", "hud", "told", "log"};
  // The word ends at a blank, a tab or a comment sign, and is the whole line if there is none:
  // find_first_of gives npos then, which substr takes as "to the end". Upper case isn't matched.
  return std::ranges::count(telling, line.substr(0, line.find_first_of(" \t#"))) > 0;
}

namespace {

std::string pattern(const Row& row) { return cat(row.name, *row.words ? " " : "", row.words); }

std::string help_for(std::span<const Row> rows) {
  constexpr std::size_t width = 24;
  std::string text;
  for (const Row& row : rows) {
    const std::string line = pattern(row);
    // The name and its words are filled up to 24 characters: "look" gets 20 blanks. A pattern that
    // is as long or longer gets two, and its description starts further to the right.
    text += cat("\n  ", line, line.size() < width ? std::string(width - line.size(), ' ') : "  ", row.does);
  }
  return text;
}

std::string help(Words& words) {
  // Without a word it asks about itself, which gives the whole list, the same as "help help".
  const std::string name = words.left() ? words.word("WORD") : "help";
  if (name == "help")
    return cat("What you can do:", help_for(player_rows), "\nFor builders and tests:", help_for(tester_rows),
        "\nhelp WORD tells more about one. Put a text with blanks into double quotes. # starts a comment."
        "\nSeveral lines in one: aim wood; dig. A number repeats all that stands behind it, up to the first that can't "
        "be "
        "done: 8 aim wood; dig, or slot axe; 8 dig wood.");
  const Row* row = find_row(name);
  // A row comes before a hint, so "help place" explains the line. Only words without a row, such
  // as eat or pillar, are answered by other_way.
  if (const std::string way = row ? "" : other_way(name); !way.empty()) return way;
  if (!row) refuse_line(name);
  return cat(pattern(*row), ": ", row->does, *row->more ? "\n" : "", row->more);
}

}  // namespace
}  // namespace engine::typed

namespace engine {

// Gives a text back in a form that can be typed as one word. Without blanks, quotes, a backslash
// or a comment sign it stays as it is; an empty text becomes a pair of quotes, or it would vanish
// from the line.
std::string quoted(std::string_view text) {
  if (!text.empty() && text.find_first_of(" \t\r\n\"#\\") == text.npos) return std::string(text);
  std::string all = "\"";
  for (const char c : text) {
    // A quote or backslash gets a backslash in front and is then added itself by the else below,
    // while a line break is replaced by two characters. A text of a, quote, b becomes \"a\\\"b\"
    // without its outer escapes: a, backslash, quote, b between quotes.
    if (c == '"' || c == '\\') all += '\\';
    if (c == '\n') all += "\\n";
    else all += c;
  }
  return all + '"';
}

namespace typed {
namespace {

// Kept by name and not by player, so that it can be asked with the name a Hand holds. `players`
// marks a jump key that the code pressed; that mark is what lets let_go_on_land take the key away
// again without touching one that was typed.
struct Afloat {
  std::set<std::string> swimmers;  // who have swum, left a seat or dived, and haven't come ashore since
  std::set<std::string> players;   // whom the jump key keeps at the surface, though they haven't typed it
  std::set<std::string> divers;    // who have dived since they last chose their keys
  // Without a diver it records a search that found nothing, and leads_to_air repeats that only
  // when the breath has changed. With one it is a way being followed.
  struct Friend {
    double breath = 0;  // with which they have looked for a way
    std::optional<Diver> diver{};
  };
  std::map<std::string, Friend> friends;        // who are short of air while somebody else is played
  std::map<std::string, Controls> making_room;  // for a diver, and the keys that they held before
  std::map<std::string, Vec> swimming_out;      // to where they leave them the air of a door
};
PerGame<Afloat> afloat;

bool holds_jump(Hand& hand) {
  bool holds = false;
  // refuses swallows the refusal of a hand without a player, and holds stays false. Whether there
  // was one is of no interest here.
  static_cast<void>(refuses([&] { holds = hand.player().holds(Key::jump); }));
  return holds;
}

// Or so close above it that a jump leads back, and not on a deck or on ice over it.
bool is_at_water(Player player) {
  const auto below = [&](double deep) -> const ItemDef& { return def_at(node_at(player.pos() - Vec{0, deep, 0})); };
  // Either water 0.3 under the feet, or water 1.3 under them with nothing solid at 0.3. The second
  // is somebody at the top of a hop; with a deck or ice between, the first node is walkable and
  // the answer is no.
  return is_swum_in(below(0.3)) || (!below(0.3).walkable && is_swum_in(below(1.3)));
}

// Also in water so shallow that nobody would call it a dive.
bool is_head_wet(Player player) {
  const ItemDef& around = def_at(node_at(player.eye_pos()));
  // Water that does damage is left out, so what is meant for swimmers isn't applied to somebody in
  // lava.
  return !player.parent() && is_swum_in(around) && !around.damage_per_second;
}

// Who has left their boat or come up and holds no key would sink, and so would a diver who is short of air.
bool is_adrift(Player player) {
  const std::string name = player.name();
  // Asking also keeps the list of swimmers up to date, and this has to stand before the first
  // return: whoever holds a key now must still be known as a swimmer once they let go.
  if (player.parent() || is_head_wet(player)) afloat->swimmers.insert(name);
  else if (!is_at_water(player)) afloat->swimmers.erase(name);
  if (player.controls().bits || player.parent() || is_web(def_at(node_at(player.pos())))) return false;
  // Under water and without keys they may stay as long as they have air, since they may have dived
  // on purpose.
  if (is_head_wet(player)) return !has_air(player);
  if (breathes_on_ladder(player) || height_below_rung(player)) return false;
  // Near the water but never in it is no swimmer: somebody who walks along the shore or jumps
  // there isn't given the jump key.
  return afloat->swimmers.contains(name) && is_at_water(player) && !course_of(player).on_ground;
}

// Both keys keep them where they are.
bool stays_on_ladder(Player player) {
  const bool hangs = def_at(node_at(player.pos() + Vec{0, 0.1, 0})).climbable && !course_of(player).on_ground;
  // Sneaking on a rung in the air. let_go_on_land leaves such a player alone, because without the
  // jump key the sneak key would lead them down.
  return player.holds(Key::sneak) && hangs;
}

// Where the water or ladder is gone they would hop for ever. Who stands on the bottom of the sea still has to rise.
void let_go_on_land(Hand& hand) {
  const Player player = hand.player();
  // Only those are touched whose jump key was pressed for them, and only once neither feet nor
  // head are at water. The other keys they hold are given back as they were.
  if (!afloat->players.contains(player.name()) || is_at_water(player) || is_head_wet(player)) return;
  if (stays_on_ladder(player)) return;
  afloat->players.erase(player.name());
  Controls keys = player.controls();
  keys.set(Key::jump, false);
  hand.keys(keys);
}

}  // namespace

bool has_dived(Player player) {
  const Vec eye = player.eye_pos();
  const auto is_wet = [](Vec at) { return is_swum_in(def_at(node_at(at))) && !def_at(node_at(at)).damage_per_second; };
  // The node one over the eyes decides between diving and swimming at the surface: if it is drawn
  // as air, the head is wet but the next breath is at hand.
  return !player.parent() && is_wet(eye) && is_wet(player.pos()) &&
         def_at(node_at(eye + Vec{0, 1, 0})).draw != Draw::airlike;
}
// The mark stays until the player types a new keys line, where Hand::line erases it, even if they
// come up in between.
void remember_dive(Player player) {
  if (has_dived(player)) afloat->divers.insert(player.name());
}
bool is_kept_down_by_key(Player player) {
  return is_at_water(player) || is_head_wet(player) || has_water_over(node_at(player.eye_pos())) ||
         stays_on_ladder(player);
}
bool sneaks_as_diver(Player player) { return player.holds(Key::sneak) && afloat->divers.contains(player.name()); }
// More than half and not just half: with breath_max 10, 6 is enough and 5 is short.
bool has_air(Player player) { return player.breath() > player.properties().breath_max / 2.0; }

void keep_afloat(Hand& hand, Controls keys) {
  hand.keys(keys);
  // The mark and the key go together. A jump pressed without it would be taken for the player's
  // own, and they would go on hopping ashore.
  afloat->players.insert(hand.player().name());
}
void keep_afloat(Hand& hand) {
  Controls keys;
  keys.set(Key::jump);
  keep_afloat(hand, keys);
}

// As they would if they waited themselves.
static bool leads_to_air(Player other) {
  // True when this has set the player's keys for the step, so that keep_others_afloat must not set
  // them again. A way once found is followed to its end, and no new one is sought meanwhile.
  const std::string name = other.name();
  auto known = afloat->friends.find(name);
  if (known == afloat->friends.end() || !known->second.diver) {
    // A search is costly, so it isn't repeated with the same breath. As the breath sinks, each new
    // value allows one more try.
    if (!is_head_wet(other) || (known != afloat->friends.end() && known->second.breath == other.breath())) return false;
    // Written down before the search and without a diver, so that a failure is remembered as well.
    known = afloat->friends.insert_or_assign(name, Afloat::Friend{other.breath()}).first;
    // Keys that the player typed themselves and that don't hold them below are respected, as long
    // as gets_up_in_time agrees. Only otherwise is a way looked for.
    const bool rises_by_hand = other.controls().bits && !afloat->players.contains(name) && !is_kept_below(other);
    const auto way = rises_by_hand && gets_up_in_time(other) ? std::nullopt : way_beside_lid(other, false);
    if (!way) return false;
    if (is_kept_below(other)) notice(other, "you let go of the keys: your air is short");
    known->second.diver.emplace(other, *way);
  }
  const auto keys = known->second.diver->next();
  Controls rising;
  rising.set(Key::jump, swims(other) && !breathes_on_ladder(other));
  // No more keys from the diver means that the way is done. Then jump alone keeps them at the
  // surface, or nothing if they swim no longer or breathe on a ladder.
  set_controls(other, keys.value_or(rising));
  afloat->players.insert(name);
  if (!keys) afloat->friends.erase(known);
  return true;
}

void end_making_room(Player player) {
  // extract takes the entry out and hands over its keys in one go, so a second call finds nothing
  // and changes nothing.
  const auto known = afloat->making_room.extract(player.name());
  if (!known) return;
  Controls keys;  // ashore they would hop for ever
  // Of the keys saved only jump comes back, and only to somebody off the ground. The others would
  // lead them away from where they have just been put.
  keys.set(Key::jump, known.mapped()[Key::jump] && !course_of(player).on_ground);
  set_controls(player, keys);
}

// They don't stop in the door.
static std::optional<Vec> place_out_of_way(Player player) {
  constexpr double there = 0.3;
  auto& out = afloat->swimming_out;
  if (const auto place = place_to_make_room(player)) {
    // Remembered when the way out leads from air into water. As soon as they are through the
    // opening, place_to_make_room may have no more to say, and without the note they would stop
    // right in it.
    if (is_under_water(*place) && !is_head_wet(player)) out.insert_or_assign(player.name(), *place);
    return place;
  }
  const auto known = out.find(player.name());
  if (known == out.end()) return {};
  const Vec place = known->second;
  // The noted place holds while they have air and are between 0.3 and 2 nodes from it. Nearer they
  // have arrived, farther something has carried them off; both end it, and so does short air.
  if (has_air(player) && distance(place, player.pos()) > there && distance(place, player.pos()) < 2) return place;
  out.erase(known);
  return {};
}

// True when it has set the keys for this step. Who holds buttons is working and isn't asked to
// move, but if they were already making room, that is still brought to an end below.
bool makes_room(Player player) {
  constexpr double slow = 0.3;  // nodes a second
  const auto place = are_buttons_held(player) ? std::nullopt : place_out_of_way(player);
  const auto known = afloat->making_room.find(player.name());
  if (!place && known == afloat->making_room.end()) return false;
  const Course now = course_of(player);
  Controls keys;
  if (place) {
    // try_emplace keeps the first entry. From the second step on the controls are those set here,
    // and storing them would lose what the player had held.
    afloat->making_room.try_emplace(player.name(), player.controls());
    const Vec way = *place - player.pos();
    const bool is_higher = way.y > 0.1;  // than the diver's head, on which they may stand
    const Pos from = node_at(player.pos()), to = node_at(*place);
    const bool climbs = def_at(node_at(player.pos() + Vec{0, 0.1, 0})).climbable;
    // In the same column and not upwards they have to move within one node, where a full step
    // ahead would be too coarse. The diver gives the direction and fills in keys itself; without a
    // direction the keys stay as they are.
    if (from.x == to.x && from.z == to.z && !is_higher) {  // in air that is no wider than a door
      if (const auto yaw = Diver(player, {{*place}}).yaw_towards(*place, keys)) {
        player.set_look(*yaw, player.look_pitch());
        keys.set(Key::up);
      }
    } else if (climbs && from.x == to.x && from.z == to.z) {  // in a shaft that is no wider than they
      // Straight up a ladder. When the diver has nothing to say, keys stays empty and they hang
      // where they are.
      keys = Diver(player, {{*place}}).next().value_or(keys);
    } else {
      player.set_look(yaw_of(way), player.look_pitch());
      keys.set(Key::up);
      // In water or on the way up jump has to be held, or they would sink while they swim aside.
      keys.set(Key::jump, is_higher || !now.on_ground);
    }
  } else if (now.on_ground && !is_head_wet(player) && std::hypot(now.velocity.x, now.velocity.z) > slow) {
    keys.set(Key::sneak);  // or they would slide on over the edge of the ice
  } else {
    // Room has been made and they stand still enough: the keys are handed back, and false lets the
    // caller go on to care for their own air.
    end_making_room(player);
    return false;
  }
  set_controls(player, keys);
  return true;
}

void keep_others_afloat(const std::string& self) {
  // Whoever is played now steers by themselves. A way begun for them earlier is dropped, so that
  // it doesn't go on from an old place later.
  afloat->friends.erase(self);
  for (const Player other : players()) {
    // makes_room comes before leads_to_air, and either one that acts leaves the player out of the
    // rest, so that keys are set once in a step. What remains is the simple remedy: hold jump.
    if (other.name() == self || makes_room(other) || leads_to_air(other)) continue;
    const bool is_kept = is_kept_below(other) && !has_air(other);
    if (!is_kept && !is_adrift(other)) continue;
    if (is_kept) notice(other, "you let go of the keys: your air is short");
    Controls keys;
    keys.set(Key::jump);
    set_controls(other, keys);
    afloat->players.insert(other.name());
  }
}

void ask_once_more(Player player, const std::string& line, Vec place) {
  // Hand::line drops an open question unless the new line equals last_doing. Setting it here lets
  // the player answer by typing exactly this line, also when the question came from another one.
  player.set(last_doing, line);
  ask_about(player, place);
}

}  // namespace typed

namespace typed {

// The first half of a step for those who work while somebody else's line runs; end_work_of_others
// is the second, for the hands returned here. Whoever is stopped by a danger isn't among them.
std::vector<Hand> begin_work_of_others(const Hand& hand, const std::string& self, double seconds) {
  std::vector<Hand> others;
  for (const Player& player : players()) {
    const std::string name = player.name();
    // Who has gone elsewhere since may have forgotten the key, and stand before their own wall.
    if (name == self || !lower(player.get(last_doing)).starts_with("keys")) continue;
    // A copy of the hand that is switched to the other player, so the one that runs the line keeps
    // its own.
    Hand other = hand;
    other.as(name);
    // Walking is checked before the test for buttons, because it concerns also those who neither
    // dig nor place. If let_go_for has emptied their keys, the next line skips them.
    if (const std::string danger = danger_of_walking(player); !danger.empty()) let_go_for(other, danger);
    if (!are_buttons_held(player) || (!player.holds(Key::dig) && !player.holds(Key::place))) continue;
    if (player.health() <= 0) {
      hold_buttons(other, {});
      continue;
    }
    // try_emplace, so that a watch from an earlier step goes on counting and isn't begun anew each
    // time.
    watches->try_emplace(name, other);
    begin_held_work(other, seconds);
    const std::string danger = danger_of_held_key(player);
    if (danger.empty()) others.push_back(other);
    else let_go_for(other, danger);
  }
  return others;
}

void end_work_of_others(std::vector<Hand>& others, double seconds) {
  for (Hand& other : others) {
    // Somebody may have left the game in the step between the two halves; their hand then refuses
    // and is passed over.
    if (refuses([&] { other.player(); })) continue;  // they have left
    end_held_work(other, seconds);
    const auto watch = watches->find(other.player().name());
    // Never the last step, as nobody knows here how long the other line still runs. So a pillar
    // that doesn't rise is told after the longer limit.
    const std::string end = watch == watches->end() ? "" : watch->second.rings(other, false);
    if (!end.empty()) let_go_for(other, end);
  }
}

}  // namespace typed

// Refusals leave it as exceptions. Those about the form of the line come before anything is
// changed; from forget_far_aim on the state of the player is touched, and whatever row->run does
// is followed by `end`.
std::string Hand::line(const std::string& line) {
  const std::string_view trimmed = trim(line);
  // Cut by hand, before the line is taken apart, to tell speech from the rest: in a chat text
  // quotes and # are ordinary characters and must arrive as typed.
  const std::string first = lower(std::string(trimmed.substr(0, trimmed.find_first_of(" \t#"))));
  if (first.empty()) return "";
  if (typed::is_speech(first)) {
    // say loses its own word, while a command keeps its slash, by which it is recognized.
    const std::string text(first == "say" ? trim(trimmed.substr(first.size())) : trimmed);
    if (text.empty()) refuse("write say TEXT");
    const std::string answer = say(text);
    // A moment passes, so that chat takes time as other actions do.
    wait(typed::moment);
    return answer.empty() ? "said" : plain_text(answer);
  }
  Words words(trimmed);
  const std::string name = lower(words.word("a line"));
  constexpr std::string_view in_capitals_too[] = {
      "walk", "aim", "turn", "dig", "hit", "place", "use", "slot", "drop", "keys", "help"};
  if (std::ranges::count(in_capitals_too, name)) words.ignore_case();
  constexpr std::string_view with_names[] = {
      "walk", "aim", "turn", "dig", "hit", "place", "use", "slot", "drop", "tips", "move"};
  // turn gets false here, unlike the others, as some of its small words carry a meaning of their
  // own.
  if (std::ranges::count(with_names, name)) words.skip_small_words(name != "turn");
  if (name == "walk" || name == "turn" || name == "wait") words.skip_units();
  if (name == "help" || name == "?") return typed::help(words);
  const typed::Row* row = typed::find_row(name);
  if (!row) typed::refuse_line(name);
  // Too many words are refused and not ignored, so that nobody thinks a part had an effect that it
  // hadn't.
  if (words.left() > row->most) {
    std::string_view more;
    if (name == "look") more = "; turn up, turn north or aim cow looks elsewhere";
    if (name == "close") more = ", which leaves the window; aim door; place shuts a door";
    if (name == "leave") more = ", which leaves the game; help dismount tells how to leave a seat";
    refuse(cat("too much: write ", typed::pattern(*row), more));
  }
  const bool needs_words = *row->words && *row->words != '[';
  if (needs_words && !words.left()) refuse(cat("write ", typed::pattern(*row), "; help ", name, " tells more"));
  typed::forget_far_aim(*this);
  typed::watches->erase(name_);
  // Only who types the same again takes the long way, and not who has built what was missing on it meanwhile, or who
  // goes to the sword beside the pickaxe about which they were asked.
  constexpr std::string_view answers[] = {"walk", "dig", "place", "keys", "use", "go"};
  // The exchange stores this line and compares it with the one before. "dig 3 9 1" typed twice
  // keeps the question, and the second counts as a yes; "dig 3 9 2" in between drops it. Names
  // outside the list don't touch last_doing, so a look in between does no harm.
  if (std::ranges::count(answers, name) && std::exchange(player().get(typed::last_doing), trimmed) != trimmed)
    forget_question(player(), {});
  // Read before the row runs; `end` compares it to see whether the jump key is new.
  const bool held_jump = typed::holds_jump(*this);
  // New keys are a new choice. This must happen before the row runs, so that a dive under the new
  // keys can be marked again.
  if (name == "keys") typed::afloat->divers.erase(name_);
  if (const Player self = find_player(name_)) on_glance.run("on_glance", self);
  const Player diver = find_player(name_);
  const bool is_below = diver && (typed::has_dived(diver) || height_below_rung(diver));
  // Holds for this line only: `end` resets it, also after a refusal, so that the next line isn't
  // measured by an old depth.
  depth_ = is_below ? std::optional(diver.pos().y) : std::nullopt;
  if (diver) watch_friends(diver);
  if (diver) remember_shelter(diver);
  if (diver) remember_health(diver);
  // A line that ends with a refusal may have led into deep water, too.
  const auto end = [&] {
    depth_.reset();
    show_death_forms();  // no time passes before the next line, which may press the button there
    // Looked up again, because join, as and leave change whom this hand plays, and the `diver`
    // from above may be gone.
    const Player self = find_player(name_);
    const Pos feet = self ? node_at(self.pos() + Vec{0, 0.1, 0}) : Pos();
    if (self && is_portal(feet)) remember_opened(self, feet);  // walk portal leads back to it
    if (self && typed::is_adrift(self)) {
      typed::keep_afloat(*this);
    } else if (typed::holds_jump(*this)) {
      // After keys the jump key is the player's own, and the mark that would let let_go_on_land
      // take it away is removed.
      if (name == "keys") typed::afloat->players.erase(self.name());
      else if (!held_jump && name != "as")  // a walk has ended in water
        for (auto* each : {&typed::afloat->players, &typed::afloat->swimmers}) each->insert(self.name());
      // Comes after the marks are set, since it acts only on names in `players`: somebody whose
      // walk ended ashore is marked and let go again in the same call.
      typed::let_go_on_land(*this);
    }
  };
  std::string answer;
  try {
    answer = row->run(*this, words);
  } catch (const std::runtime_error&) {
    // The same settling as after success, then the exception goes on unchanged with its text for
    // the player.
    end();
    throw;
  }
  end();
  return answer;
}

}  // namespace engine
