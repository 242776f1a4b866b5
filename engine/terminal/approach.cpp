#include "engine/terminal/approach.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include "engine/base/clock.h"
#include "engine/base/settings.h"
#include "engine/client/seen.h"
#include "engine/defs/clicked.h"
#include "engine/defs/losses.h"
#include "engine/defs/ripe.h"
#include "engine/objects/body.h"
#include "engine/server/play.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/journey.h"
#include "engine/terminal/look.h"
#include "engine/terminal/riding.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"
#include "engine/terminal/words.h"

namespace engine {
namespace {

constexpr double arm = 3;  // creatures aren't hit from further away

Pos node_of_feet(Vec feet) { return node_at(feet + Vec{0, 0.1, 0}); }

// What one goes into, not up to.
bool is_entered(const Pointed& thing) { return thing.kind == Pointed::node && is_portal(thing.under); }

// Also from a little aside: nobody stands so exactly that they look through between two corners.
bool stays_before_hand(Vec eye, const Pointed& thing) {
  constexpr double off = 0.02;
  return is_before_hand(eye + Vec{off, 0, off}, thing) && is_before_hand(eye + Vec{off, 0, -off}, thing);
}

// What lies there is fetched, also from a ledge to which steps lead.
bool is_fetched(Player player, const Pointed& thing) {
  const Object object = thing.target();
  return can_be_picked_up(player, thing) || (object && object[item_entity::itemstring]);
}

bool is_bed(const Pointed& thing) { return thing.kind == Pointed::node && group(node_name(thing.under), "bed"); }

// At either half of it, since furniture may stand beside its head, and not from below the floor on which it stands.
bool gets_into_bed(Vec feet, Pos bed) {
  constexpr double near = 2;
  return distance(feet, bed) < near || distance(feet, other_half_of_bed(bed)) < near;
}

bool rides(Player player) { return player.parent() && is_creature(player.parent()); }
// From up there a small one is farther away than from beside it.
// A blow reaches less far than a hand that feeds.
double arm_to_creature(Player player) {
  const bool feeds = !player.wielded().def().groups["weapon"];
  return rides(player) && feeds ? std::max(arm, reach(player) - 0.5) : arm;
}

// Where feet have to be for it; those of their mount when a rider goes to a creature.
bool is_beside(Player player, Vec feet, const Pointed& thing) {
  const Pos cell = node_of_feet(feet);
  const bool is_creature_below = thing.kind == Pointed::object && rides(player) && !is_fetched(player, thing);
  const double high = player.eye_pos().y - (is_creature_below ? player.parent() : Object(player)).pos().y;
  const Vec eye = feet + Vec{0, high, 0}, middle = middle_of(thing);
  if (is_entered(thing)) {
    if (player.parent() && is_portal(cell)) return true;  // a horse has no room to choose its place in it
    // Of a high one only the upper part may have shown.
    const bool is_in_it = std::abs(cell.y - thing.under.y) <= 1 || is_portal(cell);
    return cell.x == thing.under.x && cell.z == thing.under.z && is_in_it;
  }
  constexpr double beside = 0.9;  // as from within a pen, in the corner of whose fence it lies
  if (is_fetched(player, thing)) {
    const bool is_on_fence = group(get_node(cell.below()), "fence") != 0;  // from which one doesn't get it
    const double high = is_on_fence ? 1 : 1.5;
    if (std::hypot(feet.x - middle.x, feet.z - middle.z) >= beside) return false;
    // What floats under a ceiling comes to who swims below it, and not to who stands on it.
    constexpr double comes_from = 1.9;
    if (is_under_water(feet)) return distance(feet + Vec{0, 0.8, 0}, middle) < comes_from;
    return std::abs(feet.y - middle.y) < high;
  }
  if (distance(eye, middle) > (thing.kind == Pointed::object ? arm_to_creature(player) : arm + 0.5)) return false;
  const int aside = std::abs(cell.x - thing.under.x) + std::abs(cell.z - thing.under.z);
  const bool is_close = is_bed(thing) ? gets_into_bed(feet, thing.under) : aside <= 1;
  // From among the sugar canes on the shore no bucket gets to the water, also when they have just been cut.
  const ItemDef& at_feet = def_at(cell);
  const bool is_among_canes =
      def_at(node_at(eye)).pointable ||
      (at_feet.pointable && !at_feet.walkable && !at_feet.buildable_to && !is_swum_in(at_feet));
  const bool is_hidden = thing.kind == Pointed::node && is_swum_in(def_at(thing.under)) && is_among_canes;
  return (thing.kind == Pointed::object || is_close) && !is_hidden && stays_before_hand(eye, thing);
}

}  // namespace

std::string told_depth(Player player, Vec sunken) {
  const auto is_water = [](Vec at) { return is_swum_in(def_at(node_at(at))); };
  const Object seat = player.parent();
  const bool is_in_boat = seat && !is_creature(seat) && is_afloat(seat.pos());
  const bool lies_below = sunken.y < player.pos().y && is_water(sunken + Vec{0, 1, 0});
  if (!lies_below || !(seat ? is_in_boat : swims(player)) || !harmful_liquid_around(player).empty()) return "";
  if (is_in_boat) return "; keys sneak gets you off and dives";
  if (!player.holds(Key::sneak)) return "; keys sneak dives";
  const double half_the_air = player.properties().breath_max / 2.0;
  return player.breath() <= half_the_air ? "; get your breath first, at the surface" : "";
}

bool is_out_of_arm(Player player, Object creature) {
  return distance(player.eye_pos(), middle_of(pointed_object(creature))) > arm;
}

namespace {

std::string where_it_is(Player player, const Pointed& thing) {
  const Vec at = thing.kind == Pointed::object ? thing.target().pos() : Vec(thing.under), eye = player.eye_pos();
  const double away = distance(eye, middle_of(thing));
  const auto before = away < reach(player) ? lies_behind(eye, middle_of(thing)) : std::nullopt;
  const bool is_hidden = before && *before != thing.under;
  return cat(called(thing), " at ", place_text(at), ", ", std::lround(away), " away",
      is_hidden ? cat(", behind ", called(node_name(*before))) : "", told_depth(player, at));
}

// Down to what has sunk, and up again before the air runs out.
void dive(Hand& hand, const Pointed& thing, const std::function<bool()>& is_gone) {
  constexpr int longest = 60;  // steps
  constexpr double beside = 1.5, moment = 0.1;
  const Player player = hand.player();
  const auto is_water = [&](Vec at) { return is_swum_in(def_at(node_at(at))) && harm_at(player, at).empty(); };
  const Vec way = thing.target().pos() - player.pos();
  const bool is_in_water = is_water(player.pos()) || is_water(player.pos() - Vec{0, 0.3, 0});  // or bobs on it
  if (way.y > 0 || std::hypot(way.x, way.z) > beside || !is_in_water) return;

  const Controls before = player.controls();
  const double health = player.health(), half_the_air = player.properties().breath_max / 2.0;
  const bool has_dived = is_water(player.eye_pos());  // and stays there while the air lasts
  const auto move = [&](Key key, const std::function<bool()>& goes_on) {
    Controls keys;
    keys.set(key);
    hand.keys(keys);
    for (int i = 0; i < longest && player.health() >= health && goes_on(); ++i) hand.wait(moment);
  };
  move(Key::sneak, [&] {
    return !is_gone() && player.breath() > half_the_air && is_water(player.pos() - Vec{0, 0.5, 0});
  });
  if (!has_dived || player.breath() <= half_the_air) move(Key::jump, [&] { return is_water(player.eye_pos()); });
  hand.keys(before);
}

// What has been dropped, dug or thrown up comes down first. False when somebody strikes them meanwhile: the next blow
// comes soon.
bool let_land(Hand& hand, const Pointed& thing) {
  constexpr double longest_flight = 2, moment = 0.1;
  const Player player = hand.player();
  const double health = player.health();
  const auto is_struck = [&] { return player.health() < health && last_attacker(player); };
  const auto is_item = [&] {
    const Object item = thing.target();
    return item && item[item_entity::itemstring] && can_be_seen(item);
  };
  const auto floats = [&] { return is_swum_in(def_at(node_at(thing.target().pos()))); };  // and bobs for ever
  // It begins to fall a moment after it was dug.
  if (is_item() && !floats() && !def_at(node_at(thing.target().pos() - Vec{0, 0.5, 0})).walkable) hand.wait(moment);
  wait_while(hand, longest_flight, [&] {
    return is_item() && !floats() && thing.target().velocity() != Vec{0, 0, 0} && !is_struck();
  });
  return !is_struck();
}

bool is_wound(const std::string& reason) { return reason == "a wound" || reason.starts_with("a wound of your "); }

// Who sits on an animal reaches only what lies right below them, which is behind its middle. Answers the wound or the
// loss of their animal that has ended it, or "".
std::string ride_over(Hand& hand, Vec place, const std::function<bool()>& is_gone) {
  constexpr int tries = 3;
  constexpr double near = 2.5, behind = 0.5;
  Wounds wounds(hand.player());
  for (int i = 0; i < tries && hand.player().parent() && !is_gone(); ++i) {
    const Vec from = hand.player().parent().pos();
    const double away = std::hypot(place.x - from.x, place.z - from.z);
    if (away > near) break;
    turn_towards(hand, hand.player().eye_pos() + Vec{place.x - from.x, 0, place.z - from.z});
    const std::string stopped = ride(hand, away + behind, Key::up).stopped_by;
    if (!hand.player().parent()) return stopped;
    if (!stopped.empty()) break;
  }
  return wounds.told();
}

double longest_way_to(Player player, Vec thing) {
  constexpr double long_way = 50, so_many_times = 4;
  return is_asked_about(player, thing) ? any_height : std::max(long_way, so_many_times * distance(player.pos(), thing));
}

// From there the hand gets to it, if not as well as from beside it.
bool is_clickable_from(Player player, Vec feet, const Pointed& thing) {
  const Vec eye = feet + (player.eye_pos() - player.pos());
  return distance(eye, middle_of(thing)) < reach(player) - 0.5 && stays_before_hand(eye, thing);
}

// Asks before a long way, and looks to where the thing is. False when it was no such.
bool asks_first(Hand& hand, const Pointed& thing, const Walk& walked, Approach& result) {
  if (!walked.way_round) return false;
  turn_to(hand, thing);
  result.still_away = where_it_is(hand.player(), thing);
  result.still_away += walked.door ? cat("; ", told_door(*walked.door)) : told_way_round(walked.way_round);
  if (!walked.door) result.asked = middle_of(thing);
  if (result.asked) ask_about(hand.player(), *result.asked);
  return true;
}

bool has_room_for(Player player, Object lying) {
  const std::string* item = lying[item_entity::itemstring];
  ItemStack one = item ? ItemStack::read(*item) : ItemStack();
  if (!one.empty()) one.count = 1;
  return player.inventory().has_room("main", one);
}

[[noreturn]] void refuse_without_room(const Pointed& lying) { refuse(cat("you have no room for ", called(lying))); }

// What lies in the hole of an ore beside their tunnel, and doesn't come out by itself.
void take_by_hand(Hand& hand, const Pointed& thing) {
  const Player player = hand.player();
  const bool is_free = !player.parent() && !player.wielded().def().on_use,
             is_item = thing.target()[item_entity::itemstring];
  if (!is_free || !is_item || !is_before_hand(player.eye_pos(), thing) || !look_at(hand, thing)) return;
  hand.hit();
  hand.wait(0.1);
}

// The ice above what floats in the water.
std::optional<Pos> lid_over_water(Object floating) {
  constexpr int deepest = 8;
  const Pos at = node_at(floating.pos());
  Pos lid = at;
  for (int up = 0; up < deepest && is_swum_in(def_at(lid)); ++up) lid = lid.above();
  const bool is_lid = lid != at && def_at(lid).groups["ice"] && !def_at(lid.above()).walkable;
  return is_lid ? std::optional(lid) : std::nullopt;
}

// As the wall of a dry house in the sea does.
bool keeps_water_out(Pos wall) {
  constexpr Pos sides[] = {{0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const auto is_wet = [&](Pos side) { return is_swum_in(def_at(wall + side)); };
  const auto is_dry = [&](Pos side) { return !def_at(wall + side).walkable && !is_wet(side); };
  return std::ranges::any_of(sides, is_wet) && std::ranges::any_of(sides, is_dry);
}

// Such as the ice above what somebody carried who has drowned.
std::string told_lid(Player player, Object lying) {
  constexpr double aside = 1.5;
  const Vec to = lying.pos() - player.pos();
  const auto ice = lid_over_water(lying), lid = ice ? ice : lies_behind(player.eye_pos(), lying.pos());
  const bool is_at_hand = ice ? distance(player.eye_pos(), *ice) < reach(player) : std::hypot(to.x, to.z) <= aside;
  if (!lid || is_door(def_at(*lid)) || to.y > 0 || !is_at_hand || !dig_time(player, *lid) ||
      (!ice && keeps_water_out(*lid)))
    return "";
  return cat(": dig ", lid->x, " ", lid->y, " ", lid->z, told_first);
}

// Below a hole in the ice, say, something may float beside its rim, on which they would stay.
Vec place_to_get(Player player, Vec thing) {
  const Pos hole = node_at(thing);
  const Vec middle{1.0 * hole.x, player.pos().y, 1.0 * hole.z};
  const bool floats_below = !player.parent() && is_swum_in(def_at(hole)) && thing.y < middle.y - 1;
  const bool leads_in = floats_below && has_room(player, middle) && !lies_behind(middle, thing);
  return leads_in ? middle : thing;
}

// What lies there to be picked up comes by itself once somebody stands there.
Approach approach_item(Hand& hand, const Pointed& thing) {
  const auto is_gone = [&] { return !thing.target() || !can_be_seen(thing.target()); };
  const auto will_do = [&](Vec feet) { return !is_gone() && is_beside(hand.player(), feet, thing); };
  const double longest = longest_way_to(hand.player(), middle_of(thing));
  Approach result;
  if (!is_asked_about(hand.player(), middle_of(thing)) && way_into_pit(hand.player(), thing)) {
    turn_to(hand, thing);
    ask_about(hand.player(), middle_of(thing));
    return {.still_away = cat(where_it_is(hand.player(), thing), told_pit), .asked = middle_of(thing)};
  }
  constexpr int tries = 4;
  for (int i = 0; i < tries && !is_gone() && !will_do(hand.player().pos()); ++i) {
    const Vec place = thing.target().pos();
    const Walk walked = walk_to(hand, place, will_do, is_gone, 0, false, longest);
    if (asks_first(hand, thing, walked, result)) return result;
    result.stopped_by = walked.stopped_by;
    result.is_carried = walked.is_carried;
    if (result.is_carried) return result;
    const bool has_risen = !is_gone() && thing.target().pos().y > place.y + 1;  // under water
    if (!has_risen || !result.stopped_by.empty()) break;
  }
  if (const Object seat = hand.player().parent();
      seat && is_creature(seat) && result.stopped_by.empty() && !is_gone()) {
    result.stopped_by = ride_over(hand, thing.target().pos(), is_gone);
  } else if (result.stopped_by.empty() && will_do(hand.player().pos())) {
    const Vec place = place_to_get(hand.player(), thing.target().pos());
    if (harm_at(hand.player(), {place.x, hand.player().pos().y, place.z}).empty()) walk_onto(hand, place);
  }
  if (!is_gone() && !has_room_for(hand.player(), thing.target())) refuse_without_room(thing);
  const auto comes = [&] {  // out of its niche, as what has just been dug does a moment later
    constexpr double near = 2;
    return !is_gone() && !is_wound(result.stopped_by) &&
           distance(hand.player().pos() + Vec{0, 1, 0}, thing.target().pos()) < near;
  };
  constexpr double longest_pull = 1.2;
  Wounds wounds(hand.player());
  hand.wait(0.1);
  wait_while(hand, longest_pull, comes);
  if (result.stopped_by.empty()) result.stopped_by = wounds.told();
  if (result.stopped_by.empty() && !is_gone()) dive(hand, thing, is_gone);
  if (result.stopped_by.empty() && !is_gone()) take_by_hand(hand, thing);
  if (is_gone()) return result;
  std::string lid = result.stopped_by.empty() ? told_lid(hand.player(), thing.target()) : "";
  const bool is_kept_away = lid.empty() && result.stopped_by.empty() && !will_do(hand.player().pos());
  const auto low = is_kept_away ? block_at_head(hand.player(), thing.target().pos(), will_do) : std::nullopt;
  if (low && !is_door(def_at(*low)))  // which they open
    lid = cat(": dig ", low->x, " ", low->y, " ", low->z, told_first);
  if (!lid.empty() || !will_do(hand.player().pos())) result.still_away = cat(where_it_is(hand.player(), thing), lid);
  return result;
}

// Such as lava that runs past a portal.
std::string harm_before(Player player, Vec goal) {
  constexpr double deep = 3;  // also below the wall from which they come
  const Vec feet = player.pos(), way{goal.x - feet.x, 0, goal.z - feet.z};
  for (const double part : {0.25, 0.5, 0.75}) {
    Vec place = feet + way * part;
    if (const std::string harm = harm_at(player, place); !harm.empty()) return harm;
    if (const auto ground = ground_under(place, deep)) place.y = ground->height;
    if (const std::string harm = harm_at(player, place); !harm.empty()) return harm;
  }
  return "";
}

// Over the rim of a portal that lies in the ground, whatever is below it: one is carried away before one falls. False
// for who stays outside.
bool step_into(Hand& hand, const Pointed& portal, const std::function<bool()>& is_carried) {
  constexpr double near = 2.5;
  constexpr int longest = 15;  // steps
  const Vec goal = portal.under;
  const auto traveller = [&] { return hand.player().parent() ? hand.player().parent().pos() : hand.player().pos(); };
  const bool lies_below = node_of_feet(traveller()).y > portal.under.y;
  const auto is_outside = [&] {
    return !is_carried() && (lies_below || !is_beside(hand.player(), traveller(), portal));
  };
  if (!is_outside()) return true;
  const auto away = [&] { return std::hypot(goal.x - traveller().x, goal.z - traveller().z); };
  if (away() > near) return false;
  if (!lies_below && !harm_before(hand.player(), goal).empty()) return false;
  // A horse has to be stopped in it, and may glide past.
  const bool rides{hand.player().parent()};
  constexpr double glides = 0.4;
  for (int tries = 0; tries < 5 && hand.player().parent() && is_outside() && away() <= near; ++tries) {
    turn_towards(hand, {goal.x, hand.player().eye_pos().y, goal.z});
    if (!ride(hand, std::max(0.1, away() - glides), Key::up).stopped_by.empty()) break;
  }
  if (rides) return !is_outside();
  turn_towards(hand, {goal.x, hand.player().eye_pos().y, goal.z});
  hand.keys({Key::up});
  for (int i = 0; i < longest && is_outside(); ++i) hand.wait(0.1);
  hand.keys({});
  return !is_outside();
}

// Such as a fire that has burnt down or that water has put out.
bool is_empty(Pos pos) { return def_at(pos).draw == Draw::airlike || is_swum_in(def_at(pos)); }

// Who stands in a portal there; "" when it is free.
std::string friend_in(Player player, Pos portal) {
  constexpr double shoulders = 0.6, tall = 2;
  for (const Player other : players()) {
    const Vec off = other.pos() - Vec(portal);
    if (other != player && std::hypot(off.x, off.z) < shoulders && std::abs(off.y) < tall) return called(other);
  }
  return "";
}

// Beside a friend who stands in one half of a portal the other half is free.
Pointed free_half(Player player, const Pointed& thing) {
  constexpr Pos sides[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  if (!is_entered(thing)) return thing;
  for (const Pos side : sides)
    if (const Pos node = thing.under + side; is_portal(node) && friend_in(player, node).empty())
      return pointed_node(node, node);
  return thing;
}

Approach approach_thing(Hand& hand, const Pointed& wanted) {
  const Pointed thing = free_half(hand.player(), wanted);
  constexpr int patience = 20;
  constexpr double moment = 0.5;
  const std::string name = called(thing);
  const bool was_empty = is_empty(thing.under);
  if (!let_land(hand, thing) && is_fetched(hand.player(), thing))
    return {.stopped_by = "a wound", .still_away = where_it_is(hand.player(), thing)};
  if (is_fetched(hand.player(), thing)) return approach_item(hand, thing);
  const bool moves = thing.kind == Pointed::object;
  // A diver has no air to spare for the last steps to a chest at which they can open it.
  if (!moves && !is_entered(thing) && is_under_water(hand.player().pos()) && look_at(hand, thing)) return {};
  const auto is_gone = [&] {  // or in somebody's pocket by now
    const Object target = thing.target();
    const std::string* item = target ? target[item_entity::itemstring] : nullptr;
    return moves && (!target || (item && item->empty()));
  };
  const auto is_near = [&] {
    const Player player = hand.player();
    return is_gone() ||
           (moves && distance(player.eye_pos(), middle_of(thing)) < arm_to_creature(player) && can_see(player, thing) &&
               is_before_hand(player.eye_pos(), thing));
  };
  const double health = hand.player().health();
  const auto is_carried = [&, before = times_carried(hand.player())] { return times_carried(hand.player()) != before; };
  const bool is_agreed = is_asked_about(hand.player(), middle_of(thing));
  Approach result;
  // Each walk after who moves knows what is heard as it begins, but not what began during the one before.
  const Captions heard = captions_of(hand.player());
  const auto alarm = [&] { return moves ? newly_heard(hand.player(), heard) : ""; };
  const auto is_in_pit = [&](const std::function<bool(Vec feet)>& is_there) {  // such as under the end of a ladder
    if (is_agreed) return false;
    const Way way = find_way(hand.player(), middle_of(thing), is_there);
    return leads_down_for_good(hand.player(), way) && is_pit(hand.player(), way.places.back());
  };
  const auto ask_about_pit = [&]() -> Approach {
    turn_to(hand, thing);
    ask_about(hand.player(), middle_of(thing));
    return {.still_away = cat(where_it_is(hand.player(), thing), told_pit), .asked = middle_of(thing)};
  };
  Wounds wounds(hand.player());
  for (int tries = 0; tries < patience; ++tries) {
    if (const std::string wound = wounds.told(); !wound.empty() && hand.player().parent()) result.stopped_by = wound;
    if (!result.stopped_by.empty() || is_near() || !alarm().empty()) break;
    const Vec goal = middle_of(thing);
    // Who goes away is followed, not waited for where they were.
    const auto ends = [&] { return is_near() || distance(goal, middle_of(thing)) > arm; };
    const auto will_do = [&](Vec feet) { return is_beside(hand.player(), feet, thing); };
    if (!moves && will_do(hand.player().pos()) && !is_entered(thing)) break;
    if (!moves && !is_entered(thing) && is_in_pit(will_do)) return ask_about_pit();
    const double longest = is_agreed ? any_height : longest_way_to(hand.player(), goal);
    const Walk walked = walk_to(
        hand, goal, will_do, [&] { return moves && ends(); }, moves ? health : 0, false, longest, thing.target());
    // Over a closed hatch, say, the hand gets to it as it is.
    const bool is_at_hand = walked.way_round && !moves && !is_entered(thing) && !is_bed(thing) && look_at(hand, thing);
    if (is_at_hand) return result;
    if (asks_first(hand, thing, walked, result)) return result;
    result.stopped_by = walked.stopped_by;
    result.is_carried = walked.is_carried;
    if (result.is_carried) return result;
    if (!moves || !result.stopped_by.empty()) break;
    if (walked.nodes >= 0.1 || is_near()) continue;
    // Who is in the midst of a leap, or on a ledge, soon comes to where a way leads.
    const Vec before = middle_of(thing);
    hand.wait(moment);
    if (distance(before, middle_of(thing)) < 0.1) break;
  }
  if (is_gone() || (!moves && !was_empty && is_empty(thing.under))) {
    result.gone = name;
    return result;
  }
  if (is_entered(thing)) {
    if (is_wound(result.stopped_by)) return result;
    if (step_into(hand, thing, is_carried)) result.stopped_by.clear();
    else if (result.stopped_by.empty()) {
      const std::string harm = harm_before(hand.player(), thing.under);
      result.still_away = cat(where_it_is(hand.player(), thing), harm.empty() ? "" : cat("; ", harm, " is in the way"));
    }
    result.is_carried = is_carried();
    constexpr double rim = 0.45;  // from its middle: there no portal carries anybody
    const Player player = hand.player();
    const std::string other = friend_in(player, thing.under);
    const bool is_kept_out = std::hypot(player.pos().x - thing.under.x, player.pos().z - thing.under.z) > rim;
    const bool is_free = result.stopped_by.empty() || result.stopped_by == other;
    if (!result.is_carried && is_free && is_kept_out && !other.empty()) {
      result.stopped_by.clear();
      result.still_away = cat(where_it_is(player, thing), "; ", other, " stands there");
    }
    return result;
  }
  // Leaves around a trunk keep one off it; from further back the hand gets past them.
  const auto is_clickable = [&](Vec feet) { return is_clickable_from(hand.player(), feet, thing); };
  if (!moves && result.stopped_by.empty() && !look_at(hand, thing)) {
    if (is_in_pit(is_clickable)) return ask_about_pit();
    // An ore in the ceiling close by may hang over the far end of another tunnel.
    const double longest = is_agreed ? any_height : longest_way_to(hand.player(), middle_of(thing));
    const Walk walked = walk_to(hand, thing.under, is_clickable, {}, 0, false, longest);
    if (asks_first(hand, thing, walked, result)) return result;
    result.stopped_by = walked.stopped_by;
  }
  if (const std::string hiss = alarm(); !hiss.empty() && !is_wound(result.stopped_by)) result.stopped_by = hiss;
  else if (look_at(hand, thing) && !is_wound(result.stopped_by)) result.stopped_by.clear();  // it got there
  const Player player = hand.player();
  const bool is_far_bed = is_bed(thing) && result.stopped_by.empty() && !gets_into_bed(player.pos(), thing.under);
  if (look_at(hand, thing) && !is_far_bed) return result;  // a hand that gets there gets nobody into bed
  if (can_see(player, thing)) turn_to(hand, thing);
  const ItemDef& there = def_at(thing.under);
  const bool is_liquid = !moves && is_swum_in(there) && !there.pointable;  // one wades through bushes, too
  if (!is_liquid || distance(player.eye_pos(), middle_of(thing)) > reach(player))
    result.still_away = where_it_is(player, thing);
  return result;
}

bool is_field(Pos pos) { return group(get_node(pos), "soil") || group(get_node(pos), "soil_nether_wart"); }

// Clicks meet the face that the eye sees. Seeds go onto the top of a field, not to its side.
bool aim_at_shown_face(Hand& hand, Pos node) {
  constexpr Pos faces[] = {{0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}};
  const Vec eye = hand.player().eye_pos();
  const Pos top{0, 1, 0};
  const bool sows = is_sown(hand.player().wielded().def()) && is_field(node);
  if (sows && seen_point_of_face(eye, node, top)) {
    hand.aim(node, top);
    return true;
  }
  hand.aim(node);
  const Pos usual = hand.target().above - node;
  const bool carves = hand.player().wielded().def().groups["shears"] && usual == top;  // which they do at a side
  if (!def_at(node).walkable || (!carves && seen_point_of_face(eye, node, usual))) return true;
  for (const Pos face : faces)
    if (!(carves && face == top) && seen_point_of_face(eye, node, face)) {
      hand.aim(node, face);
      break;
    }
  return true;
}

}  // namespace

bool is_clicked(Pos pos) { return def_at(pos).on_rightclick || (has_meta(pos) && !meta(pos).text("formspec").empty()); }

bool look_at(Hand& hand, const Pointed& wanted) try {
  const Player player = hand.player();
  if (!can_see(player, wanted)) return false;
  const bool is_at_hand = can_be_picked_up(player, wanted) || is_own_seat(player, wanted);
  if (!is_at_hand && !is_before_hand(player.eye_pos(), wanted)) {
    if (!is_looked_at(player, wanted)) return false;
    hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);  // whatever they have aimed at before
    return true;
  }
  if (wanted.kind == Pointed::node) return aim_at_shown_face(hand, wanted.under);
  hand.aim(wanted.target());
  return true;
} catch (const std::runtime_error&) {
  return false;
}

bool is_sown(const ItemDef& def) { return def.on_place && (def.kind == ItemKind::craftitem || def.groups["seed"]); }

void aim_at_field(Hand& hand) {
  const Pointed what = hand.target();
  const bool is_beside = what.kind == Pointed::node && what.above.y <= what.under.y;
  const ItemDef& held = hand.player().wielded().def();
  const bool is_bucket = held.fields[pours] || (held.on_secondary_use && !held.groups["food"]);
  if (is_beside && is_sown(held) && !is_bucket && is_field(what.under)) look_at(hand, what);
}

void refuse_harmless_other(Hand& hand, const Pointed& thing, const std::string& wanted, const char* line) {
  constexpr double notices = 1.5;  // s
  const auto is_other = [&] { return is_harmless_other(hand.player(), thing, wanted); };
  if (!is_other()) return;
  wait_while(hand, notices, is_other);
  if (!is_other()) return;
  const std::string name = called(thing);
  refuse(cat("you see no ", wanted, " near you, only ", name, ": ", line, " ", lower(name), " if you mean that"));
}

static void look_along(Hand& hand, Vec way) {
  const double yaw = way.x == 0 && way.z == 0 ? hand.player().look_yaw() : yaw_of(way);
  hand.turn(yaw * degrees, -std::asin(way.y) * degrees);
}
void turn_towards(Hand& hand, Vec point) {
  const Vec eye = hand.player().eye_pos();
  look_along(hand, direction(eye, upright(eye, point)));
}

// What they shoot or throw, or the bobber of their rod.
static double speed_of_shot(const ItemDef& held) {
  return held.fields[shoots_at].value_or(held.fields[casts_at].value_or(0));
}

// How long it is under way. Water slows arrows down.
static double seconds_of_shot(Player player, double away) {
  constexpr double lost = 1.28;  // of its speed, each second
  const ItemDef& held = player.wielded().def();
  const double speed = speed_of_shot(held);
  if (speed <= 0) return 0;
  const bool is_slowed =
      (held.groups["bow"] || held.groups["crossbow"]) && is_swum_in(def_at(node_at(player.eye_pos())));
  constexpr double least = 0.1;  // it gets no further than so far from its end
  return is_slowed ? -std::log(std::max(least, 1 - away * lost / speed)) / lost : away / speed;
}

// How far below a straight line it flies there that somebody shoots so far with what they hold.
static double fall_of_shot(Player player, double away) {
  constexpr double straight = 0.1;  // s; so long it flies as it was shot
  const double seconds = std::max(0.0, seconds_of_shot(player, away) - straight);
  return settings().number("movement_gravity", 9.81) / 2 * seconds * seconds;
}

// So much steeper it gets: water slows it down on its way ahead, and not on that up or down.
static double steepened(Player player, double away) {
  const double speed = speed_of_shot(player.wielded().def());
  return speed > 0 && away > 0 ? seconds_of_shot(player, away) * speed / away : 1;
}
// On horseback the eyes are higher than on foot, but what one shoots begins as far above the feet.
static Vec raised_eyes(Player player) {
  return player.wielded().def().fields[shoots_at] ? player.eye_offsets().first / 10 : Vec{0, 0, 0};
}
// Higher than what an arrow is to hit, the more the farther away that is.
Vec point_to_shoot(Player player, Vec goal) {
  constexpr int tries = 5;  // each comes nearer to it
  const Vec raised = raised_eyes(player), eye = player.eye_pos() - raised;
  const double steepest = distance(eye, goal);
  double up = 0;
  for (int i = 0; i < tries; ++i) {
    const double away = distance(eye, goal + Vec{0, up, 0}), height = goal.y - eye.y;
    up = std::min(steepest, (height + fall_of_shot(player, away)) / steepened(player, away) - height);
  }
  return goal + Vec{0, up, 0} + raised;
}

Vec look_to_cast(Player player, Pos water) {
  const double over_rod = player.eye_pos().y - player.pos().y - shot_height;
  return point_to_shoot(player, Vec(water) + Vec{0, 0.5, 0}) + Vec{0, over_rod, 0};
}

Vec place_of_shot(Player player, Vec look, double away) {
  const double height = look.y * away * steepened(player, away) - fall_of_shot(player, away);
  return player.pos() + Vec{look.x * away, shot_height + height, look.z * away};
}

std::optional<Vec> end_of_shot(Player player) {
  constexpr double far = 64;
  const auto point = [&](double at) { return place_of_shot(player, player.look_dir(), at); };
  for (double at = 0; at < far; ++at)
    for (const Hit& hit : cast_ray(point(at), point(at + 1), false))
      if (def_at(hit.what.under).walkable) return hit.point;
  return {};
}

// What the arrow of somebody who aims there meets on its way: it is thicker than a look. With so much room to spare.
static std::optional<Pos> keeps_arrow(Player player, Vec aimed, double spare = 0) {
  constexpr double broad = 0.19, high = 0.125, short_of = 0.6, stride = 2;
  const double over = player.wielded().def().groups["weapon_ranged"] ? high : 0.4;  // what is thrown begins higher
  const Vec eye = player.eye_pos(), look = direction(eye, aimed);
  const double away = distance(eye, aimed);
  const auto point = [&](double at) { return place_of_shot(player, look, at); };
  for (double at = 0, next = 0; at < away - short_of; at = next) {
    next = std::min(at + stride, away - short_of);
    for (const double x : {0.0, -broad, broad})
      for (const double y : {0.0, -high - spare, over})
        for (const double z : {0.0, -broad, broad})
          if (const auto bar = lies_behind(point(at) + Vec{x, y, z}, point(next) + Vec{x, y, z})) return bar;
  }
  return {};
}

// Of what stands high on a pillar one sees but the top, and an arrow that comes down on it meets its middle.
static Vec point_to_hit(Player player, const Pointed& thing) {
  constexpr double spare = 0.15;  // or it catches on the edge of a block in the line
  const Vec middle = middle_of(thing);
  const bool is_met =
      player.wielded().def().fields[shoots_at] && !keeps_arrow(player, point_to_shoot(player, middle), spare);
  return is_met ? middle : point_to_hit(player.eye_pos(), thing);
}

// Whom the shot meets first when it flies a little aside of where they aim.
static Object met_by_shot(Player player, Object goal, Vec aside) {
  constexpr double stride = 2;
  const double away = distance(player.eye_pos(), middle_of(pointed_object(goal)));
  const auto point = [&](double at) { return place_of_shot(player, player.look_dir(), at) + aside; };
  for (double at = 0; at < away; at += stride)
    for (const Hit& hit : cast_ray(point(at), point(std::min(at + stride, away)))) {
      const Object met = hit.what.target();
      const bool is_in_same_spot = hit.normal == Vec{0, 0, 0} && at == 0;
      if (met && met != player && met != player.parent() && !is_in_same_spot) return met;
    }
  return {};
}

Object friend_in_line(Player player, Object goal) {
  constexpr double broad = 0.2, high = 0.15;
  const Vec right = yaw_direction(player.look_yaw() - std::numbers::pi / 2) * broad;
  for (const Vec aside : {Vec{0, 0, 0}, right, right * -1})
    for (const double up : {0.0, -high, high})
      if (const Object met = met_by_shot(player, goal, aside + Vec{0, up, 0}); met && met != goal)
        if (met.is_player() || is_pet(met) || met[is_bystander]) return met;
  return {};
}
// Whoever aims at a monster doesn't mean the sheep before it. Of friends they read anyway.
static Object animal_in_line(Player player, Object goal) {
  const Object met = goal[is_monster] ? met_by_shot(player, goal, {0, 0, 0}) : Object();
  const bool is_meant = !is_creature(met) || met == goal || met == goal.parent() || met[is_monster];
  return is_meant || hunts(met, player) || is_pet(met) || met[is_bystander] ? Object() : met;
}

constexpr Field<Pointed> aimed_at{"aimed_at"};
constexpr Field<Vec> look_at_aim{"look_at_aim"};

std::optional<Pointed> thing_aimed_at(Player player) {
  const Pointed* thing = player[aimed_at];
  const Vec* look = player[look_at_aim];
  return thing && look && *look == player.look_dir() ? std::optional(*thing) : std::nullopt;
}
Object creature_aimed_at(Player player) {
  const auto thing = thing_aimed_at(player);
  const Object creature = thing ? thing->target() : Object();
  return creature && is_creature(creature) ? creature : Object();
}

namespace {

struct Shot {
  Vec aimed{0, 0, 0};
  std::optional<Pos> bar{};  // that it meets on its way
};
Shot shot_at(Player player, const Pointed& thing, Vec point) {
  const double away = distance(player.eye_pos(), point);
  const ItemDef& held = player.wielded().def();
  Shot shot{thing.target() || away > reach(player) ? point_to_shoot(player, point) : point};
  // Of a blaze behind the edge of a rock an eye may see an ear, past which an arrow doesn't get.
  if (thing.target() && held.fields[shoots_at]) shot.bar = keeps_arrow(player, shot.aimed);
  if (!shot.bar || shot.bar->y <= player.eye_pos().y) return shot;
  // In a tunnel it flies flat, and a bottle may break at their feet.
  const bool bursts = !held.groups["weapon_ranged"];
  const double harmless = bursts ? 3 : 0.8;
  const Vec straight = point + raised_eyes(player);
  const std::optional<Pos> floor = keeps_arrow(player, straight);
  const bool hits = floor ? bursts && distance(*floor, point) < harmless : fall_of_shot(player, away) < harmless;
  if (hits || bursts) shot.aimed = straight;
  if (hits) shot.bar.reset();
  else if (bursts && floor) shot.bar = floor;
  return shot;
}

}  // namespace

bool is_free_to_shoot(Player player, const Pointed& thing) {
  return !shot_at(player, thing, point_to_hit(player, thing)).bar;
}

std::string turn_to(Hand& hand, const Pointed& thing) {
  const Player player = hand.player();
  const Vec eye = player.eye_pos();
  const Vec point = thing.target() ? point_to_hit(player, thing) : seen_point(eye, thing).value_or(middle_of(thing));
  const double away = distance(eye, point);
  const bool shoots = thing.target() && player.wielded().def().fields[shoots_at];
  const auto [aimed, bar] = shot_at(player, thing, point);
  const Vec goal = point_past_clicked(player, thing, aimed);
  const bool casts =
      player.wielded().def().fields[casts_at] && thing.kind == Pointed::node &&
      def_at(thing.under).liquid != Liquid::none;
  if (casts) turn_towards(hand, look_to_cast(player, thing.under));
  else if (shoots) look_along(hand, direction(eye, goal));  // also at whom stands below their feet, a little aside
  else turn_towards(hand, goal);
  hand.player().set(aimed_at, thing);
  hand.player().set(look_at_aim, player.look_dir());
  const auto before = lies_behind(eye, point);
  std::string why;
  const bool is_open = !before || !lies_behind(eye, middle_of(thing));
  // Over the rim of a hole an arrow doesn't get, either, however near that is.
  const bool is_rim = bar && thing.target() && thing.target().pos().y + 0.1 < bar->y + height_of(def_at(*bar));
  if (bar && is_open && bar->y < player.pos().y && !is_rim) why = cat(", out of range: it comes down at ", *bar);
  else if (bar) why = cat(", behind ", called_at(*bar), " at ", *bar);
  else if (const Object animal = shoots ? animal_in_line(player, thing.target()) : Object())
    why = cat(", behind ", called(animal));
  else if (away > reach(player)) why = ", out of reach";
  else if (before && *before != thing.under) why = cat(", behind ", called(node_name(*before)));
  const Object met = shoots && is_creature(thing.target()) ? friend_in_line(player, thing.target()) : Object();
  if (met) why += cat("; ", called(met), " stands in the line");
  return cat("looks at ", called(thing), told_armor(thing.target()), ", ", std::lround(away), " ahead", why);
}

std::optional<Pointed> met_far_ahead(Player player) {
  constexpr double far = 64;
  const Vec eye = player.eye_pos();
  if (player.wielded().def().fields[shoots_at]) return {};
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * far))
    if (hit.what.target() != player)
      return distance(eye, middle_of(hit.what)) > reach(player) ? std::optional(hit.what) : std::nullopt;
  return {};
}

void aim_again(Hand& hand, const std::optional<Pointed>& goal) {
  if (goal && hand.player().wielded().def().fields[shoots_at]) turn_to(hand, *goal);
}

constinit Replaceable<bool(Object, const ItemStack&)> is_sated;
constinit Replaceable<bool(Object, Player)> hunts;

namespace {

bool is_ripe(Name plant) {
  return std::ranges::any_of(all_items(), [&](const ItemDef* def) {
    const Name* ripe = def->fields[ripens_into];
    return ripe && *ripe == plant;
  });
}

// Who lies there covers both halves, and none of the next bed.
bool is_slept_in(const Pointed& bed) {
  constexpr double half = 0.75;
  return is_bed(bed) && std::ranges::any_of(players(), [&](const Player& other) {
    const Vec off = other.pos() - Vec(bed.under);
    return lies_in_bed(other) && std::hypot(off.x, off.z) < half && std::abs(off.y) < 1;
  });
}

// By friends or cats, say, so that nobody else gets on.
bool is_taken(Player player, Object seat) {
  constexpr double near = 2;
  const auto sits = [&](Object rider) { return rider.parent() == seat && rider != player && is_creature(rider); };
  return seat && std::ranges::count_if(objects_near(seat.pos(), near), sits) >= seat[seats].value_or(1);
}

// A friend's horse lets nobody else get on, but eats from their hand.
bool obeys_friend(Player player, Object creature) {
  const std::string keeper = creature ? keeper_of(creature) : "";
  if (keeper.empty() || keeper == player.name()) return false;
  return !std::ranges::count(food_of(creature), player.wielded().name);
}

}  // namespace

bool can_act_on(Player player, const Pointed& thing) {
  if (is_slept_in(thing) || is_taken(player, thing.target()) || obeys_friend(player, thing.target())) return false;
  const ItemStack held = player.wielded();
  if (held.empty()) return true;
  const Object object = thing.target();
  if (object) return !is_sated(object, held) && !(held.def().fields[shoots_at] && is_companion(object));
  const ItemDef& def = held.def();
  if (def.liquids_pointable && def_at(thing.under).liquid == Liquid::flowing) return false;  // a bucket takes sources
  if (is_sown(def) && is_ripe(node_name(thing.under))) return false;  // bone meal is for what still grows
  return !(is_sown(def) || def.groups["hoe"]) || def_at(thing.under.above()).name == "air";
}

namespace {

constexpr Field<Vec> look_at_goal{"look_at_goal"};  // how somebody looks who has come up to a thing

Vec look_of(Player player) { return {player.look_yaw(), player.look_pitch(), 0}; }

// Who has dug a hole looks round its corners for what fell down there. What can't be got at is told when it is close
// by.
std::optional<Pointed> find_round_corner(Player player, const std::string& wanted) {
  constexpr int few_steps = 12, most_looks = 8;
  std::optional<Pointed> close_by;
  int looks = 0;
  for (const Pointed& thing : things_called(player, wanted, few_steps)) {
    if (!thing.target() || !thing.target()[item_entity::itemstring]) continue;
    const auto will_do = [&](Vec feet) { return is_beside(player, feet, thing); };
    if (++looks <= most_looks && find_way(player, thing.target().pos(), will_do).arrives) return thing;
    if (!close_by && distance(player.eye_pos(), middle_of(thing)) < reach(player)) close_by = thing;
  }
  return close_by;
}

constexpr Field<double> chased{"chased"};        // the id of the creature to which somebody has come
constexpr Field<double> chased_at{"chased_at"};  // seconds

double now() { return static_cast<double>(step_time()) / 1e6; }
void remember_chase(Player player, const Pointed& thing) {
  if (!is_creature(thing.target())) return;
  player.set(chased, static_cast<double>(thing.target().id()));
  player.set(chased_at, now());
}
struct Flight {
  Object from;
  Micros at;
};
constexpr Field<Flight> fled_from{"fled_from"};

// It comes before all others that are called so.
std::optional<Pointed> find_fled_from(Player player, const std::string& wanted) {
  constexpr double recently = 60, near = 48;
  const Flight* flight = player[fled_from];
  if (!flight || !flight->from || step_time() - flight->at > to_micros(recently)) return {};
  const Pointed thing = pointed_object(flight->from);
  const bool is_meant =
      health_of(flight->from) > 0 && distance(flight->from.pos(), player.pos()) < near && is_called(thing, wanted);
  return is_meant ? std::optional(thing) : std::nullopt;
}

// Who runs away over a hill has just been seen to do so.
std::optional<Pointed> find_chased(Player player, const std::string& wanted) {
  constexpr double recently = 10, near = 16;
  const auto id = player[chased], time = player[chased_at];
  if (!id || now() - *time > recently) return {};
  const Object creature(static_cast<std::uint64_t>(*id));
  if (!creature || distance(creature.pos(), player.pos()) > near) return {};
  const Pointed thing = pointed_object(creature);
  return is_called(thing, wanted) ? std::optional(thing) : std::nullopt;
}

constexpr Field<std::vector<Pos>> come_to_in_vain{
    "come_to_in_vain"};  // to which somebody has come as near as they could

bool is_dropped_item(const Pointed& thing) {
  const Object object = thing.target();
  return object && object[item_entity::itemstring];
}

// Nobody goes back to it while no way leads there.
bool is_given_up(Player player, const Pointed& thing) {
  constexpr double near = 24;
  const Vec middle = middle_of(thing);
  const double away = distance(player.eye_pos(), middle);
  const bool is_item = is_dropped_item(thing), lies_there = thing.kind == Pointed::node || is_item;
  if (!lies_there || away > near || !std::ranges::count(player.get(come_to_in_vain), node_at(middle))) return false;
  const auto will_do = [&](Vec feet) { return is_beside(player, feet, thing); };
  const bool is_at_hand = !is_item && away < reach(player) && is_before_hand(player.eye_pos(), thing);
  return !is_at_hand && !find_way(player, middle, will_do).arrives;
}
void give_up(Player player, const Pointed& thing) {
  constexpr std::size_t most = 20;
  if (thing.kind == Pointed::node && def_at(thing.under).fields[entered_by]) return;  // they only want to come near
  const Pos place = node_at(middle_of(thing));
  std::vector<Pos>& all = player.get(come_to_in_vain);
  if (std::ranges::count(all, place)) return;
  if (all.size() == most) all.erase(all.begin());
  all.push_back(place);
}
// What was just dug out may lie in the hole that it left, or behind the next step.
std::optional<Pointed> find_piece_at_hand(Player player, const std::string& wanted, Fit least) {
  constexpr double at_hand = 6, longest_way = 16;
  std::vector<Object> all = objects_near(player.pos(), at_hand);
  std::ranges::sort(all, {}, [&](Object object) { return distance(player.pos(), object.pos()); });
  for (const Object object : all) {
    const std::string* item = object[item_entity::itemstring];
    const Pointed piece = pointed_object(object);
    if (!item || fit_of_item(wanted, ItemStack(*item).name) < least || !has_room_for(player, object)) continue;
    const auto will_do = [&](Vec feet) { return is_beside(player, feet, piece); };
    if (is_given_up(player, piece)) continue;
    const Way way = find_way(player, object.pos(), will_do);
    if (way.arrives && length_of(way, player.pos()) < longest_way) return piece;
  }
  return {};
}

// Another that lies or stands there like it.
std::optional<Pointed> find_instead_of(Player player, const Pointed& thing, const std::string& wanted) {
  constexpr int in_view = 24;
  for (const Pointed& other : things_called(player, wanted, in_view)) {
    const bool is_alike = is_dropped_item(thing) ? is_dropped_item(other) : !other.target();
    if (is_alike && can_see(player, other) && !is_given_up(player, other)) return other;
  }
  return {};
}

// On the next step towards it, or onto the bank on which it lies.
std::optional<Pos> leaves_before(Player player, const Pointed& thing) {
  const Vec feet = player.pos(), way = middle_of(thing) - feet;
  const Pos next = node_at(feet + normalize({way.x, 0, way.z}));
  const auto is_leaves = [](const std::optional<Pos>& node) { return node && group(get_node(*node), "leaves"); };
  const Vec ahead{1.0 * next.x, feet.y, 1.0 * next.z}, up{0, 1, 0};
  for (const Vec place : {ahead, ahead + up, feet + up})  // also those that keep them from jumping there
    if (const auto node = node_before(player, place); is_leaves(node)) return node;
  const auto before = lies_behind(player.eye_pos(), middle_of(thing));
  return is_leaves(before) && distance(player.eye_pos(), *before) < reach(player) ? before : std::nullopt;
}

// A door, a fence or a block at their feet, where one could go straight to a creature without it.
std::string told_bar(Player player, const Pointed& creature) {
  constexpr double close = 5, level = 1.5;
  const Vec middle = middle_of(creature);
  const auto will_do = [&](Vec feet) { return is_beside(player, feet, creature); };
  if (std::abs(creature.target().pos().y - player.pos().y) > level) return "";
  if (const auto door = door_before(player, middle, will_do)) return cat("; ", told_door(*door));
  auto bar = rubble_before(player, middle, will_do);
  if (!bar) bar = wall_before(player, middle, will_do);
  if (!bar || distance(*bar, player.pos()) > close) return "";
  return cat("; ", called_at(*bar), " at ", *bar, " is in the way");
}

constexpr Field<std::string> seen_to_fall_by{"seen_to_fall_by"};
constexpr double longest_death = 4;  // seconds in which who has died falls over and leaves what they had
bool is_dying(Object object) { return is_creature(object) && !object.is_player() && health_of(object) <= 0; }

// Of those that are after them, the nearest.
std::optional<Pointed> find_hunter(Player player, const std::string& wanted) {
  constexpr double near = 16;
  std::vector<Pointed> all;
  for (const Object object : objects_near(player.pos(), near)) {
    const Pointed thing = pointed_object(object);
    if (hunts(object, player) && is_called(thing, wanted) && can_see(player, thing)) all.push_back(thing);
  }
  const auto off = [&](const Pointed& thing) { return distance(player.pos(), thing.target().pos()); };
  const auto nearest = std::ranges::min_element(all, {}, off);
  return nearest == all.end() ? std::nullopt : std::optional(*nearest);
}

// Of those in sight, the nearest.
std::optional<Pointed> find_living(Player player, const std::string& wanted) {
  constexpr int in_sight = 24;
  for (const Pointed& thing : things_called(player, wanted, in_sight))
    if (is_creature(thing.target()) && health_of(thing.target()) > 0 && can_see(player, thing)) return thing;
  return {};
}

// Who goes to a sheep that they have just killed comes for its wool. In a fight that has time.
std::optional<Approach> approach_dying(Hand& hand, const std::string& wanted) {
  constexpr double thrown_back = 12, around = 3;
  const std::vector<Object> near = objects_near(hand.player().pos(), thrown_back);
  const auto dying = std::ranges::find_if(near, [&](Object object) {
    return is_dying(object) && is_called(pointed_object(object), wanted);
  });
  if (dying == near.end()) return {};
  Vec place = dying->pos();
  const double health = hand.player().health();
  const auto is_hunted = [&] { return find_hunter(hand.player(), wanted).has_value(); };
  wait_while(hand, longest_death, [&] {
    if (*dying) place = dying->pos();
    return *dying && !is_hunted();
  });
  Approach result;
  if (hand.player().health() < health) result.stopped_by = "a wound";
  else if (is_hunted()) return {};
  std::optional<Pointed> without_room;
  for (const Object left : objects_near(place, around)) {
    if (!result.stopped_by.empty() || !left || !left[item_entity::itemstring]) continue;
    if (has_room_for(hand.player(), left)) result = approach_thing(hand, pointed_object(left));
    else without_room = pointed_object(left);
  }
  if (!without_room || !result.stopped_by.empty()) return result;
  if (find_living(hand.player(), wanted)) return {};
  refuse_without_room(*without_room);
}

}  // namespace

int count_carried(Player player) {
  int all = 0;
  for (const ItemStack& stack : player.inventory().list("main")) all += stack.count;
  return all;
}

bool watch_the_dying(Hand& hand) {
  constexpr double near = 24, around = 3;
  const Player player = hand.player();
  std::vector<std::pair<Object, Vec>> dying;  // and where they fall
  for (const Object object : objects_near(player.pos(), near))
    if (is_dying(object)) dying.emplace_back(object, object.pos());
  if (dying.empty()) return false;
  wait_while(hand, longest_death, [&] {
    for (auto& [object, place] : dying)
      if (object) place = object.pos();
    return std::ranges::any_of(dying, [](const auto& one) { return bool(one.first); });
  });
  for (const auto& [object, place] : dying)
    for (Object left : objects_near(place, around))
      if (!object && left[item_entity::itemstring]) left.set(seen_to_fall_by, player.name());
  return true;
}
bool has_seen_fall(Player player, Object thing) {
  const std::string* name = thing[seen_to_fall_by];
  return name && *name == player.name();
}

std::string told_leaves(Player player, const Pointed& thing) {
  const auto leaves = leaves_before(player, thing);
  return leaves ? cat("; dig ", *leaves, " takes away the leaves before it") : "";
}

std::string told_door(Pos door) {
  const std::string name = called_at(door);
  const auto thing = thing_before_door(door);
  return cat(contains(name, " (open)") ? "the " : "the closed ", name, " at ", door, " is in the way",
      thing ? cat(", with ", called_at(*thing), " at ", *thing, " before it") : "");
}

bool opens_before(Hand& hand, Pos door) {
  const Doors shut{{door, node_name(door)}};
  approach_thing(hand, pointed_node(door, door));
  return is_one_turned(hand, shut);
}

// By one half or the other. Iron ones need a switch.
std::string told_key(Hand& hand, Pos door) {
  const Pointed target = hand.target();
  const Pos aimed = target.under;
  const bool is_it =
      target.kind == Pointed::node && aimed.x == door.x && aimed.z == door.z && std::abs(aimed.y - door.y) <= 1 &&
      is_door(def_at(aimed));
  return is_it && is_clicked(aimed) && !contains(called_at(aimed), " (open)") ? opens_it : "";
}

std::string told_gap(Pos door) {
  const bool has_two_halves = group(get_node(door), "door") && called_at(door.above()) == called_at(door);
  if (has_two_halves && !def_at(door.below()).walkable)
    return cat("; a gap stays open under it, at ", door.below());  // through which hens get out
  if (!leaves_gap(door)) return "";
  // The second leaf of a double door is hung like the first one, also while that stands open.
  std::string shut;
  for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
    if (const Pos leaf = door + side; called_at(leaf) == cat(called_at(door), " (open)"))
      shut = cat(" shut ", called_at(leaf), " at ", leaf, ",");
  return cat(
      "; it stands across the gap, which stays open: dig it,", shut, " and place it from straight before the gap");
}

std::optional<double> way_into_pit(Player player, const Pointed& thing) {
  const auto will_do = [&](Vec feet) { return is_beside(player, feet, thing); };
  const bool lies_there = thing.kind == Pointed::node || is_dropped_item(thing);
  if (!lies_there || is_entered(thing) || player.parent() || will_do(player.pos())) return {};
  const Way way = find_way(player, middle_of(thing), will_do);
  const bool is_in_dark = !sees_daylight(node_at(way.places.back() + Vec{0, 1.1, 0}));
  if (!way.ends_in_pit && !(is_in_dark && leads_down_for_good(player, way))) return {};
  return length_of(way, player.pos());
}

bool is_kept_from(Player player, Object lying) {
  if (player.parent()) return false;
  const Pointed thing = pointed_object(lying);
  const Way way = find_way(player, lying.pos(), [&](Vec feet) { return is_beside(player, feet, thing); });
  return !way.arrives && !is_clickable_from(player, way.places.back(), thing);
}

bool reach_from_ledge(Hand& hand, const Pointed& node) {
  constexpr double jump = 1.25;  // higher ledges lead only down
  const Player player = hand.player();
  if (player.parent()) return false;
  const auto leads_down = [&](const Way& way) {
    const auto is_ledge = [](Vec from, Vec to) { return from.y - to.y > jump; };
    return is_ledge(player.pos(), way.places.front()) ||
           std::ranges::adjacent_find(way.places, is_ledge) != way.places.end();
  };
  const Way beside = find_way(player, node.under, [&](Vec feet) { return is_beside(player, feet, node); });
  const bool is_in_dark = !sees_daylight(node_at(beside.places.back() + Vec{0, 1.1, 0}));
  if (!(beside.ends_in_pit || is_in_dark) || !leads_down(beside)) return false;
  const auto will_do = [&](Vec feet) { return is_clickable_from(player, feet, node); };
  const Way edge = find_way(player, node.under, will_do);
  const bool is_far = length_of(edge, player.pos()) > longest_way_to(player, middle_of(node));
  if (!edge.arrives || leads_down(edge) || is_far) return false;
  walk_to(hand, node.under, will_do);
  return look_at(hand, node);
}

void remember_flight(Player player, Object from) { player.set(fled_from, Flight{from, step_time()}); }

Approach approach(Hand& hand, const Pointed& thing) { return approach_thing(hand, thing); }

// Who burns wants to get into the water, and not only to its bank. Their wounds on the way come from the fire.
static std::optional<Approach> put_out_fire(Hand& hand, const Pointed& thing) {
  constexpr int most_wounds = 8;
  const Player player = hand.player();
  const auto is_water = [](const ItemDef& def) { return is_swum_in(def) && !def.damage_per_second; };
  const auto is_in_water = [&](Vec feet) { return is_water(def_at(node_of_feet(feet))); };
  const bool is_wanted = thing.kind == Pointed::node && is_water(def_at(thing.under));
  if (!is_wanted || !is_aflame(player) || player.parent() || is_in_water(player.pos())) return {};
  Approach result;
  for (int i = 0; i < most_wounds && player.health() > 0 && !last_attacker(player); ++i) {
    result.stopped_by = walk_to(hand, thing.under, is_in_water).stopped_by;
    if (!is_wound(result.stopped_by)) break;
  }
  if (is_in_water(player.pos())) result.stopped_by.clear();
  return result;
}

static bool is_kept_away(const Pointed& thing, const Approach& done) {
  const bool is_told_why = contains(done.still_away, "; the ");
  return !done.still_away.empty() && !is_told_why && (thing.kind == Pointed::node || thing.target());
}

void pass_doors(Hand& hand, const Pointed& thing, Approach& done) {
  constexpr int most_doors = 3;
  const Player player = hand.player();
  const auto will_do = [&](Vec feet) { return is_beside(player, feet, thing); };
  const auto find_door = [&] {
    return is_kept_away(thing, done) ? door_before(player, middle_of(thing), will_do) : std::nullopt;
  };
  std::optional<Pos> door = find_door();
  for (int i = 0; i < most_doors && door && done.stopped_by.empty() && opens_before(hand, *door); ++i) {
    const auto next = door_before(player, middle_of(thing), will_do);  // behind it, as at an inner wall
    if (next && next != door) {
      door = next;
      continue;
    }
    done = approach_thing(hand, thing);
    door = find_door();
  }
  if (door && is_kept_away(thing, done))
    done.still_away = cat(where_it_is(player, thing), "; ", told_door(*door), told_key(hand, *door));
}

Approach approach(Hand& hand, const std::string& wanted) {
  constexpr int near = 16;
  const Player player = hand.player();
  std::optional<Pointed> thing = find_fled_from(player, wanted);
  if (!thing) thing = find_hunter(player, wanted);
  const bool is_hunted = thing.has_value();
  if (!thing) thing = find_goal(player, wanted);
  const bool is_met = thing && distance(player.eye_pos(), middle_of(*thing)) < arm;  // who strikes back comes first
  if (!is_met && !is_hunted) {
    if (const auto done = approach_dying(hand, wanted)) return *done;
    if (const auto hunter = find_hunter(player, wanted)) thing = hunter;  // it has come meanwhile
  }
  if (thing && thing->kind == Pointed::object && !thing->target())
    thing = find_in_sight(player, wanted);  // it has died
  // Whose pockets are full can only mean the spider that lives, and not the eye of another.
  if (thing && is_dropped_item(*thing) && !has_room_for(player, thing->target()))
    if (const auto living = find_living(player, wanted)) thing = living;
  if (!thing && watch_the_dying(hand)) thing = find_in_sight(player, wanted);
  if (!thing) thing = find_chased(player, wanted);
  if (!thing) thing = find_round_corner(player, wanted);
  if (!thing) thing = find_passed(player, wanted);
  if (!thing) refuse(unseen(player, wanted));
  if (!can_act_on(player, *thing))  // such as a cow that has eaten, or a friend's bed
    for (const Pointed& other : things_called(player, wanted, near)) {
      const bool is_tilled = player.wielded().def().groups["hoe"] && other.kind == thing->kind;
      const bool is_alike = other.target() || is_tilled || (is_slept_in(*thing) && is_bed(other));
      if (!is_alike || !can_act_on(player, other) || !can_see(player, other)) continue;
      thing = other;
      break;
    }
  if (is_given_up(player, *thing)) {
    const auto next = find_instead_of(player, *thing, wanted);
    if (!next && !is_dropped_item(*thing))  // that may float up, say
      return {.still_away = where_it_is(player, *thing), .kept_from = thing->under};
    if (next) thing = next;
  }
  if (const auto done = put_out_fire(hand, *thing)) return *done;
  const bool is_picked_up = is_dropped_item(*thing);
  const std::string name = called(*thing);
  const int before = count_carried(player);
  Approach result = approach_thing(hand, *thing);
  // What drifts or lies close together becomes one stack: then one goes on to that.
  constexpr int most_stacks = 5;
  for (int i = 0; i < most_stacks && is_picked_up && !thing->target() && count_carried(player) == before; ++i) {
    const std::optional<Pointed> joined = find_in_sight(player, wanted);
    if (!result.stopped_by.empty() || !joined || !is_dropped_item(*joined)) break;
    thing = joined;
    result = approach_thing(hand, *thing);
  }
  if (is_picked_up && !thing->target() && count_carried(player) == before) result.gone = name;
  // What lies in a hole too narrow for them stays there while more of it lies free.
  constexpr int most_left = 8;
  const auto is_left = [&] {
    const bool lies_dry = is_picked_up && thing->target() && !is_swum_in(def_at(node_at(middle_of(*thing))));
    const bool is_asked = contains(result.still_away, "type it again");
    return lies_dry && !result.still_away.empty() && !is_asked && result.stopped_by.empty();
  };
  for (int i = 0; i < most_left && is_left(); ++i) {
    give_up(player, *thing);
    const auto next = find_instead_of(player, *thing, wanted);
    if (!next) break;
    thing = next;
    result = approach_thing(hand, *thing);
  }
  pass_doors(hand, *thing, result);
  if (is_kept_away(*thing, result)) {
    if (const std::string leaves = is_picked_up ? told_leaves(player, *thing) : ""; !leaves.empty())
      result.still_away += leaves;
    else if (thing->kind == Pointed::node && result.stopped_by.empty()) result.kept_from = thing->under;
    if (result.kept_from) give_up(player, *thing);
  }
  const Object creature = thing->target();
  if (creature && is_creature(creature) && is_out_of_arm(player, creature) && result.stopped_by.empty()) {
    const std::string bar = contains(result.still_away, "; ") ? "" : told_bar(player, *thing);
    if (!bar.empty()) result.still_away = cat(where_it_is(player, *thing), bar);
  }
  remember_chase(hand.player(), *thing);
  remember_led_look(hand.player());
  return result;
}

std::optional<Pointed> find_goal(Player player, const std::string& wanted) {
  const std::optional<Pointed> seen = find_in_sight(player, wanted);
  if (seen && seen->kind == Pointed::object) return seen;
  const Fit least = seen ? fit_of_item(wanted, node_name(seen->under)) : Fit::by_phrase;
  const auto piece = find_piece_at_hand(player, wanted, least);
  return piece ? piece : seen;
}

void remember_led_look(Player player) { player.set(look_at_goal, look_of(player)); }
bool is_look_led(Player player) {
  const Vec* look = player[look_at_goal];
  return look && *look == look_of(player);
}
void look_up_from_goal(Hand& hand) {
  if (is_look_led(hand.player())) hand.turn(hand.player().look_yaw() * degrees, 0);
}

}  // namespace engine
