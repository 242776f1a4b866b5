// Lines that take somebody about: looking, aiming, walking.
#include "engine/terminal/typed.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>
#include "engine/client/effects.h"
#include "engine/client/seen.h"
#include "engine/defs/clicked.h"
#include "engine/defs/losses.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/play.h"
#include "engine/server/server.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/harming.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/journey.h"
#include "engine/terminal/look.h"
#include "engine/terminal/riding.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"

namespace engine::typed {
namespace {

constexpr const char* key_names[] = {"up", "down", "left", "right", "jump", "sneak", "aux1", "dig", "place", "zoom"};

struct Face {
  const char* name;
  Pos side;
};

constexpr Face faces[] = {{"+x", {1, 0, 0}}, {"-x", {-1, 0, 0}}, {"+y", {0, 1, 0}}, {"-y", {0, -1, 0}},
    {"+z", {0, 0, 1}}, {"-z", {0, 0, -1}}};

}  // namespace

// Forgets what was aimed at: the look decides again.
void look_again(Hand& hand) try {
  const Player player = hand.player();
  hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);
} catch (const std::runtime_error&) {  // they have left
}

// Who was carried away no longer aims at what they did, nor does who stands before a door that has closed.
void forget_far_aim(Hand& hand) try {
  const Player player = hand.player();
  const Pointed aim = hand.target();
  const bool is_at_hand = can_be_picked_up(player, aim) || is_own_seat(player, aim);
  const bool is_shut_off = aim.target() && !is_at_hand && !is_before_hand(player.eye_pos(), aim);
  if (is_shut_off || !refuse_pointing(player, aim).empty()) look_again(hand);
} catch (const std::runtime_error&) {  // nobody has joined
}

// With a tool that is made for it, one also reads when it is too weak.
std::string aimed(Hand& hand) {
  const Pointed what = hand.target();
  const ItemStack held = hand.player().wielded();
  const bool is_made_for_it =
      what.kind == Pointed::node && !held.empty() && held.def().tool &&
      dig_params(def_at(what.under).groups, held.tool_caps(), held.wear).diggable;
  const bool in_vain = is_made_for_it && is_dug_in_vain(hand.player(), held, what.under);
  return cat(aim_words(what), in_vain ? "; dug with that it drops nothing" : "");
}

namespace {

// Hands don't aim at liquids, and some buckets look for them by themselves: then a look at them is enough.
std::optional<std::string> look_into_liquid(Hand& hand, Pos pos) {
  constexpr double below_surface = 0.4;
  const Player player = hand.player();
  const ItemStack held = player.wielded();
  const ItemDef& there = def_at(pos);
  const ItemDef& pointer = held.empty() ? hand_of(player).def() : held.def();
  if (there.liquid == Liquid::none || can_aim_at(there, pointer)) return {};
  if (held.def().fields[casts_at]) return turn_to(hand, pointed_node(pos, pos));
  if (held.def().fields[shoots_at] && distance(player.eye_pos(), pos) > reach(player)) return {};  // it is thrown there
  const Vec eye = player.eye_pos(), surface = Vec(pos) + Vec{0, below_surface, 0};
  const auto before = lies_behind(eye, surface);  // under a low ceiling only a part of it shows
  turn_towards(hand, before && *before != pos ? seen_point(eye, pointed_node(pos, pos)).value_or(surface) : surface);
  return cat("looks at ", called(there.name), " at ", pos);
}

// Whether what is placed there would stand in one's own head or feet.
bool is_before_own_body(Hand& hand) {
  const Pointed what = hand.target();
  const Player player = hand.player();
  const Pos head = node_at(player.eye_pos()), feet = node_at(player.pos() + Vec{0, 0.1, 0});
  return what.kind == Pointed::node && (what.above == head || what.above == feet);
}

// How many nodes of land lie on the way to some water: one's own hole is meant, and not the sea beyond the ice.
int land_before(const Vec& eye, Pos water) {
  const Vec start{eye.x, static_cast<double>(water.y), eye.z};
  const Vec way = Vec(water) - start;
  const int steps = static_cast<int>(length(way));
  int land = 0;
  for (int i = 1; i < steps; ++i) land += def_at(node_at(start + way * (1.0 * i / steps))).liquid == Liquid::none;
  return land;
}

// A bobber falls in a bow, and stays where it meets the land.
bool is_fished_in(Player player, Pos water) {
  constexpr double stride = 0.25, farthest = 24, thick = 0.1;
  const Vec look = direction(player.eye_pos(), look_to_cast(player, water));
  const auto point = [&](double at) { return place_of_shot(player, look, at) - Vec{0, thick, 0}; };
  for (double at = 0; at < farthest; at += stride)
    for (const Hit& hit : cast_ray(point(at), point(at + stride), false, true)) {
      const ItemDef& met = def_at(hit.what.under);
      if (met.walkable || met.liquid != Liquid::none) return hit.what.under == water;
    }
  return false;
}

// Far enough from the bank, where fish come. A hole in the ice is as good.
std::optional<Pointed> water_for_rod(Player player, const std::string& wanted) {
  constexpr int farthest = 12;
  constexpr double best = 9, so_much_worse = 3;
  if (!player.wielded().def().fields[casts_at]) return {};
  const Vec eye = player.eye_pos();
  std::vector<Pointed> all = things_called(player, wanted, farthest);
  std::erase_if(all, [&](const Pointed& thing) {
    const bool is_surface =
        thing.kind == Pointed::node && def_at(thing.under).liquid == Liquid::source &&
        def_at(thing.under.above()).liquid == Liquid::none;
    const auto seen = is_surface ? seen_point(eye, thing) : std::nullopt;
    return !seen || !is_before_hand(eye, thing) || is_behind_object(player, *seen) ||
           !is_fished_in(player, thing.under);
  });
  const auto off = [&](const Pointed& thing) {
    return std::abs(distance(eye, thing.under) - best) + so_much_worse * land_before(eye, thing.under);
  };
  const auto chosen = std::ranges::min_element(all, {}, off);
  return chosen == all.end() ? std::nullopt : std::optional(*chosen);
}

// On whose head somebody stands: two who have jumped into the same hole, say.
Object stands_on_head_of(Player player) {
  constexpr double wide = 0.6, near = 0.2, highest = 3;
  for (const Object other : objects_near(player.pos(), highest)) {
    const Vec off = player.pos() - other.pos();
    const bool is_under =
        std::max(std::abs(off.x), std::abs(off.z)) < wide && std::abs(off.y - other.collision_box().y1) < near;
    if (is_under && other != player && is_creature(other)) return other;
  }
  return {};
}

// Beside one's feet, where there is room for what one places.
bool look_at_ground(Hand& hand) {
  constexpr double usual = 2.5, head = 2, aslant = 1.4;
  constexpr struct {
    double turned, far;
  } steps[] = {{0, 1}, {90, 1}, {-90, 1}, {180, 1}, {45, aslant}, {-45, aslant}, {135, aslant}, {-135, aslant}, {0, 2},
      {90, 2}, {-90, 2}, {180, 2}};
  const Player player = hand.player();
  const double yaw = player.look_yaw(), deepest = usual + (stands_on_head_of(player) ? head : 0);
  for (const bool takes_flower : {false, true})  // nothing is placed where one grows
    for (const auto [turned, far] : steps) {
      const Vec beside = player.pos() + yaw_direction(yaw + turned / degrees) * far + Vec{0, 1, 0};
      const auto ground = ground_under(beside, deepest);
      if (!ground) continue;
      const Pos node = node_at({beside.x, ground->height - 0.1, beside.z});
      const ItemDef& above = def_at(node.above());
      const bool is_shallow = is_swum_in(above) && def_at(node).walkable;  // and one stands in it
      if (ground->is_held && !is_shallow) continue;
      if (is_clicked(node) || above.walkable) continue;  // a chest that stands there, or a wall
      if (!takes_flower && !above.buildable_to) continue;
      if (look_at(hand, pointed_node(node, node.above())) && !is_before_own_body(hand)) return true;
    }
  return false;
}

// In a shaft one node wide there is only what they stand on.
bool look_at_own_floor(Hand& hand) {
  const Player player = hand.player();
  const Vec eye = player.eye_pos();
  const bool has_floor = lies_behind(eye, eye - Vec{0, reach(player), 0}).has_value();
  if (!has_floor || player.parent() || !buries(player).empty()) return false;
  hand.turn(player.look_yaw() * degrees, 90);
  return true;
}

// Whoever says "spider" means one that lives, and not the eye of another at their feet, nor a block named after it.
std::optional<Pointed> living_one(Player player, const std::string& wanted, const std::vector<Pointed>& near) {
  constexpr int in_sight = 24;
  const auto is_lying = [](const Pointed& thing) { return thing.target() && thing.target()[item_entity::itemstring]; };
  const auto is_named_after = [&](const Pointed& thing) {
    return thing.kind == Pointed::node && fit(wanted, called(node_name(thing.under))) < Fit::whole;
  };
  const auto is_less = [&](const Pointed& thing) { return is_lying(thing) || is_named_after(thing); };
  if (near.empty() || !std::ranges::all_of(near, is_less)) return {};
  const bool is_by_whole_name = std::ranges::any_of(near, is_named_after);
  for (const Pointed& thing : things_called(player, wanted, in_sight)) {
    const Object creature = thing.target();
    if (!creature || !is_creature(creature) || !can_see(player, thing)) continue;
    if (!is_by_whole_name || fit(wanted, called(creature)) == Fit::whole) return thing;
  }
  return {};
}

// Of several blazes an archer aims at one that no rock hides from their arrows.
std::optional<Pointed> prey_in_the_open(Player player, const std::string& wanted) {
  constexpr int in_sight = 32;
  if (!player.wielded().def().fields[shoots_at]) return {};
  const Vec eye = player.eye_pos();
  for (const Pointed& thing : things_called(player, wanted, in_sight)) {
    const Object prey = thing.target();
    if (!prey || !is_creature(prey) || health_of(prey) <= 0 || !can_see(player, thing)) continue;
    if (is_harmless_other(player, thing, wanted)) continue;
    if (gets_past_corners(eye, point_to_hit(eye, thing))) return thing;
  }
  return {};
}

// What stands high and free shows from farther away than the land: a crystal on its pillar.
std::optional<Pointed> thing_far_away(Player player, const std::string& wanted, bool to_shoot = false) {
  constexpr double in_sight = 128;
  std::optional<Pointed> nearest;
  double least = in_sight;
  for (const Object object : objects_near(player.eye_pos(), in_sight)) {
    const Pointed thing = pointed_object(object);
    const double away = distance(player.eye_pos(), middle_of(thing));
    if (object == player || away >= least || !can_be_seen(object) || !is_called(thing, wanted)) continue;
    if (!can_see(player, thing) || (to_shoot && !is_free_to_shoot(player, thing))) continue;
    least = away;
    nearest = thing;
  }
  return nearest;
}

// Of several crystals an archer aims at one that no bars keep from their arrows.
Pointed one_to_shoot(Player player, const Pointed& nearest, const std::string& wanted) {
  const bool is_shot_at = nearest.target() && player.wielded().def().fields[shoots_at];
  if (!is_shot_at || is_creature(nearest.target()) || is_free_to_shoot(player, nearest)) return nearest;
  return thing_far_away(player, wanted, true).value_or(nearest);
}

// Nothing more can be sown there.
void refuse_sown_field(Player player, const Pointed& thing, const std::string& wanted) {
  if (thing.kind == Pointed::node && is_sown_field(thing.under) && is_sown(player.wielded().def()))
    refuse(cat("something grows on all the ", wanted, " that you see"));
}

// Of several stalkers the one whose fuse burns, those beside them first: farther off it goes out.
std::optional<Pointed> hissing_one(Player player, const std::string& wanted) {
  constexpr double in_earshot = 8;
  std::optional<Pointed> first;
  std::pair least(true, fuse_of_creature + 1);
  for (const Object object : objects_near(player.pos(), in_earshot)) {
    const auto left = is_creature(object) ? seconds_until_blast(player, object) : std::nullopt;
    const std::pair now(distance(object.pos(), player.pos()) > in_reach, left.value_or(0));
    if (!left || now >= least || !is_called(pointed_object(object), wanted)) continue;
    if (!can_see(player, pointed_object(object))) continue;
    least = now;
    first = pointed_object(object);
  }
  return first;
}

// Within reach first, and there what the held thing can act on. Who holds a node looks for one beside which it has
// room.
std::string aim_at_name(Hand& hand, const std::string& wanted) {
  const Player player = hand.player();
  if (const auto fuse = hissing_one(player, wanted)) return look_at(hand, *fuse) ? aimed(hand) : turn_to(hand, *fuse);
  const ItemStack held = player.wielded();
  if (const auto water = water_for_rod(player, wanted)) return turn_to(hand, *water);
  const bool is_builder = !held.empty() && held.def().kind == ItemKind::node;
  std::vector<Pointed> near = things_called(player, wanted, static_cast<int>(reach(player)) + 1);
  if (const auto creature = living_one(player, wanted, near)) return turn_to(hand, *creature);
  const auto is_other = [&](const Pointed& thing) { return is_harmless_other(player, thing, wanted); };
  const bool shoots = held.def().fields[shoots_at].has_value();
  if (shoots) std::erase_if(near, [&](const Pointed& thing) { return is_named_after_creature(thing, wanted); });
  if (shoots || std::ranges::any_of(near, is_other))
    if (const auto meant = find_in_sight(player, wanted, false)) {
      if (!is_other(*meant)) std::erase_if(near, is_other);
      else if (shoots) refuse_harmless_other(hand, *meant, wanted, "aim");
    }
  std::ranges::stable_partition(near, [&](const Pointed& thing) { return can_act_on(player, thing); });
  // Whoever sows looks on to the next free place.
  std::erase_if(near, [](const Pointed& thing) { return thing.kind == Pointed::node && is_sown_field(thing.under); });
  const auto opens = [](const Pointed& thing) { return thing.kind == Pointed::node && is_clicked(thing.under); };
  if (is_builder)
    for (const Pointed& thing : near)
      if (look_at(hand, thing) && (opens(thing) || !is_before_own_body(hand))) return aimed(hand);
  for (const Pointed& thing : near) {
    if (look_at(hand, thing)) return aimed(hand);
    if (thing.kind != Pointed::node || !can_see(player, thing)) continue;
    if (const auto seen = look_into_liquid(hand, thing.under)) return *seen;
  }
  if (const auto prey = prey_in_the_open(player, wanted)) return turn_to(hand, *prey);
  if (const auto thing = find_in_sight(player, wanted, false)) {
    refuse_sown_field(player, *thing, wanted);
    if (shoots && is_named_after_creature(*thing, wanted))
      refuse(cat("you see no ", wanted, " near you, only ", called(*thing)));
    const bool is_field = thing->kind == Pointed::node && is_sown_field(thing->under);
    return is_field && look_at(hand, *thing) ? aimed(hand) : turn_to(hand, one_to_shoot(player, *thing, wanted));
  }
  if (const auto far = thing_far_away(player, wanted)) return turn_to(hand, one_to_shoot(player, *far, wanted));
  const bool is_ground = wanted == "ground" || wanted == "floor";
  if (is_ground && look_at_ground(hand)) return aimed(hand);
  if (const Object under = is_ground ? stands_on_head_of(player) : Object())
    refuse(cat("you see no ground from here: you stand on ", called(under)));
  if (is_ground && look_at_own_floor(hand)) return aimed(hand);
  refuse(unseen(player, wanted));
}

// A place that one sees, or why one doesn't.
std::string aim_at_place(Hand& hand, Pos pos, Pos side) {
  const Player player = hand.player();
  const Vec eye = player.eye_pos();
  force_node(pos);
  pos = lower_half_at(pos);
  const Pointed thing = pointed_node(pos, pos);
  if (!is_before_hand(eye, thing))
    if (const auto before = lies_behind(eye, pos)) refuse(cat(pos, " lies behind ", called(node_name(*before))));
  if (const auto seen = look_into_liquid(hand, pos)) return *seen;
  if (side == Pos{0, 0, 0}) {
    if (look_at(hand, thing)) return aimed(hand);
    const bool is_only_looked_at = distance(eye, pos) > reach(player) || !def_at(pos).pointable;
    if (is_only_looked_at && def_at(pos).draw != Draw::airlike) return turn_to(hand, thing);
    hand.aim(pos);  // tells why it can't be
  } else {
    if (def_at(pos).walkable && !seen_point_of_face(eye, pos, side))
      refuse(cat("that side of ", called(node_name(pos)), " can't be seen from here"));
    hand.aim(pos, side);
  }
  return aimed(hand);
}

// "ladder 3 9 1": that very one, and of a creature the one that stood there a moment ago. The name alone is left.
std::optional<Pointed> take_thing_at(Player player, std::string& name) {
  constexpr double few_steps = 3;
  const std::vector<std::string> words = split(name, " ");
  const auto id = words.size() == 2 && words[0] == "object" ? read_number(words[1]) : std::nullopt;
  if (id) {
    const Object object(static_cast<std::uint64_t>(std::max(0.0, *id)));
    if (!object) refuse(cat("there is no object ", words[1]));
    return pointed_object(object);
  }
  if (words.size() < 4) return {};
  const auto place = read_pos(join({words.end() - 3, words.end()}, ","));
  if (!place) return {};
  name = join({words.begin(), words.end() - 3}, " ");
  const Pos pos = node_at(inside_world(*place));
  force_node(pos);
  if (const Pointed node = pointed_node(pos, pos); is_called(node, name)) return node;
  std::vector<Object> near = objects_near(pos, few_steps);
  std::erase_if(near, [&](Object object) {
    return object == player || !can_be_seen(object) || !is_called(pointed_object(object), name);
  });
  const auto nearest = std::ranges::min_element(near, {}, [&](Object object) { return distance(object.pos(), pos); });
  if (nearest == near.end()) refuse(cat("no ", name, " is at ", pos));
  return pointed_object(*nearest);
}

}  // namespace

std::string aim(Hand& hand, Words& words) {
  const std::string first = words.word("X Y Z, or the name of a thing,");
  if (!read_number(first)) {
    const std::string more = words.left() ? words.rest("NAME") : "";
    std::string name = more.empty() ? first : cat(first, " ", more);
    const auto thing = take_thing_at(hand.player(), name);
    if (!thing) return aim_at_name(hand, name);
    if (!thing->target()) return aim_at_place(hand, thing->under, {0, 0, 0});
    return look_at(hand, *thing) ? aimed(hand) : turn_to(hand, *thing);
  }
  const double y = words.number("Y"), z = words.number("Z");
  const Pos pos = node_at(inside_world({*read_number(first), y, z}));
  Pos side{0, 0, 0};
  if (words.left()) {
    const std::string name = words.word("the face");
    const Face* face = std::find_if(std::begin(faces), std::end(faces), [&](const Face& f) { return f.name == name; });
    if (face == std::end(faces)) refuse(cat("a face is one of +x -x +y -y +z -z, not \"", name, "\""));
    side = face->side;
  }
  return aim_at_place(hand, pos, side);
}

namespace {

// "12 -30" or "12 9 -30": a place on the map. Without a height it is that of one's own eyes.
std::optional<Vec> read_place(Player player, Words words) {
  const int count = words.left();
  std::vector<double> numbers;
  while (words.left())
    if (const auto number = read_number(words.word("X"))) numbers.push_back(*number);
  if (static_cast<int>(numbers.size()) != count) return {};
  if (count == 2) return inside_world({numbers[0], player.eye_pos().y, numbers[1]});
  if (count == 3) return inside_world({numbers[0], numbers[1], numbers[2]});
  return {};
}

std::string turn_to_place(Hand& hand, Vec place) {
  turn_towards(hand, place);
  const long away = std::lround(distance(hand.player().eye_pos(), place));
  return cat(where_words(hand.player()), "; ", place_text(place), " is ", away, " ahead; ", aimed(hand));
}

}  // namespace

// To a direction of the compass, from where one looks now, to a place or to a thing.
// "30" or "30 down", "30 up" or "up 30".
static double read_pitch(Words& words) {
  std::string side;
  const auto take_side = [&] {
    const std::string next = words.left() ? Words(words).word("PITCH") : "";
    if (next == "up" || next == "down") side = words.word("PITCH");
  };
  take_side();
  const double pitch = words.number("PITCH");
  take_side();
  return side.empty() ? pitch : std::abs(pitch) * (side == "up" ? -1 : 1);
}

std::string turn(Hand& hand, Words& words) {
  struct Way {
    const char* name;
    double yaw;
  };
  constexpr Way compass[] = {{"north", 0}, {"north-west", 45}, {"west", 90}, {"south-west", 135}, {"south", 180},
      {"south-east", 225}, {"east", 270}, {"north-east", 315}};
  constexpr Way sides[] = {{"left", 90}, {"right", -90}, {"back", 180}, {"around", 180}};
  if (words.left() == 3)
    if (const auto place = read_place(hand.player(), words)) return turn_to_place(hand, *place);
  const std::string where = words.word("YAW, or a direction such as north, left or down,");
  if (where == "to" && words.left()) {
    if (const auto place = read_place(hand.player(), words)) return turn_to_place(hand, *place);
    return aim(hand, words);
  }
  constexpr std::string_view turned_by[] = {"left", "right", "up", "down"};
  if (words.left() == 1 && read_number(where) && std::ranges::count(turned_by, Words(words).word("SIDE"))) {
    Words side_first(cat(words.word("SIDE"), " ", where));
    return turn(hand, side_first);
  }
  const auto named = [&](const Way& way) { return way.name == where; };
  const double yaw = hand.player().look_yaw() * degrees, pitch = hand.player().look_pitch() * degrees;
  if (const Way* way = std::ranges::find_if(compass, named); way != std::end(compass)) {
    hand.turn(way->yaw, words.left() ? read_pitch(words) : 0);
  } else if (const Way* side = std::ranges::find_if(sides, named); side != std::end(sides)) {
    const double by = words.left() ? std::copysign(words.number("DEGREES"), side->yaw) : side->yaw;
    if (std::abs(side->yaw) == 180 && by != 180)
      refuse(cat("turn ", where, " turns you right round; turn left ", by, " or turn right ", by, " by so much"));
    hand.turn(yaw + by, pitch);
  } else if (where == "up" || where == "down") {
    const double by = words.left() ? words.number("DEGREES") : 30, way = where == "up" ? -1 : 1;
    hand.turn(yaw, by >= 90 ? 90 * way : pitch + by * way);  // wherever one has looked before
  } else {
    const auto number = read_number(where);
    const std::string thing = number ? "" : words.left() ? cat(where, " ", words.rest("NAME")) : where;
    if (!number && find_in_sight(hand.player(), thing)) return aim_at_name(hand, thing);
    if (!number)
      refuse(cat("\"", thing,
          "\" is no direction: north north-west ... left right back up down, or degrees to the left from north"));
    hand.turn(*number, words.left() ? read_pitch(words) : 0);
  }
  return cat(where_words(hand.player()), "; ", aimed(hand));
}

namespace {

// Where somebody has come to, when it isn't a good place.
std::string standing(Player player) {
  constexpr int deepest = 100;
  const Vec eye = player.eye_pos();
  const Pos head = node_at(eye), feet = node_at(player.pos() + Vec{0, 0.1, 0});
  const auto holds_eye = [in = eye - Vec(head)](const Box& box) {  // and doesn't end above it, as an upper slab
    return in.x >= box.x0 && in.x <= box.x1 && in.y >= box.y0 && in.y <= box.y1 && in.z >= box.z0 && in.z <= box.z1;
  };
  if (def_at(head).walkable && std::ranges::any_of(node_boxes(head), holds_eye))
    return cat(", inside ", called(node_name(head)));
  if (is_swum_in(def_at(feet))) return cat(", in ", called(node_name(feet)));
  if (ground_under(player.pos(), 0.1)) return "";  // a slab, say
  int down = 1;
  while (down < deepest && !def_at(feet.below(down)).walkable && !is_swum_in(def_at(feet.below(down)))) {
    ++down;
    force_node(feet.below(down));
  }
  return down < 3 ? "" : cat(", in the air, ", down == deepest ? "far" : number_text(down - 1), " above the ground");
}

}  // namespace

// With whatever else one does, or blocks would be laid wherever they go.
static void end_pillar(Hand& hand) {
  const Player player = hand.player();
  if (player.holds(Key::jump) && player.holds(Key::place)) hold_buttons(hand, {});
}

std::string go(Hand& hand, Words& words) {
  if (!read_number(Words(words).word("X")))
    refuse("go 12 -30 takes you there at once; on foot: walk 5, walk tree, walk home");
  check_alive(hand);
  if (words.left() == 2) {
    const Vec before = hand.player().pos();
    const int x = words.whole("X"), z = words.whole("Z");
    hand.go(x, z);
    if (contains(standing(hand.player()), " far ")) {  // and would fall to their death
      hand.go(before);
      refuse(cat("there is no ground at ", x, " ", z, "; go X Y Z takes you there all the same"));
    }
  } else {
    hand.go(words.vec());
  }
  const Player player = hand.player();
  know_fall(player);
  if (player.holds(Key::jump) && !swims(player) && !are_buttons_held(player))
    hand.keys({});  // it kept a swimmer afloat
  return cat("at ", place_text(hand.player().pos()), standing(hand.player()));
}

namespace {

// Of who doesn't get on, such as after felling the tree under them.
std::string told_way_off_tree(Player player) {
  const auto fall = least_fall_off_tree(player);
  if (!fall) return "";
  const Pos feet = node_at(fall->from + Vec{0, 0.1, 0});
  const long deep = std::lround(fall->deep);
  const std::string hole = deep > 0 ? cat("a fall of ", deep) : "a hole";  // as over water, or through vines
  return cat(
      "; only ", hole, " leads down from these leaves: walk ", feet.x, " ", feet.y, " ", feet.z, "; turn down 90; dig");
}

// Of who stands on a pillar.
std::string told_drop_around(Player player) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const auto is_drop = [&](Pos side) {
    const Vec beside = player.pos() + Vec(side);
    return has_room(player, beside) && !ground_under(beside, deepest_step);
  };
  return !player.parent() && !swims(player) && std::ranges::all_of(sides, is_drop)
             ? "; a deep drop is all round you"
             : "";
}

std::string told_approach(Hand& hand, const Approach& done, const std::string& region_before) {
  const std::string stopped = done.stopped_by.empty() ? "" : cat("; stopped by ", done.stopped_by);
  // Another region is told of anyway.
  const bool is_nearby = done.is_carried && region_called(hand.player().pos()) == region_before;
  const Object met = hand.target().target();
  const std::string depth =
      met && is_creature(met) && is_out_of_arm(hand.player(), met) ? told_depth(hand.player(), met.pos()) : "";
  const std::string there =
      !done.still_away.empty()
          ? cat("still out of reach: ", done.still_away, told_way_off_tree(hand.player()),
                told_drop_around(hand.player()))
      : !done.gone.empty()
          ? cat(done.gone, " is gone")
          : cat(aimed(hand), depth);
  return cat(where_words(hand.player()), stopped, is_nearby ? "; the portal has brought you here" : "", "; ", there,
      told_way_past(hand.player(), stopped));
}

Vec place_before(Player player, Pos thing);

}  // namespace

Approach find_obstacle(Hand& hand, const Approach& done) {
  const Player player = hand.player();
  const Vec floor = done.kept_from ? place_before(player, *done.kept_from) : Vec();
  if (!done.kept_from || floor == Vec(*done.kept_from)) return done;
  constexpr double near = 24;  // farther off nobody goes to see what keeps them from an ore, say
  if (!is_clicked(*done.kept_from) && distance(player.pos(), floor) > near) return done;
  const Pointed thing = pointed_node(*done.kept_from, *done.kept_from);
  const std::string told = travel(hand, floor, true), here = where_words(player);
  const bool is_bed = group(get_node(*done.kept_from), "bed") != 0;  // into which no hand gets one
  if (told == here || (look_at(hand, thing) && !is_bed)) return approach(hand, thing);
  return {.still_away = cat(called(thing), " at ", *done.kept_from, told.substr(here.size()))};
}

namespace {

// Who has agreed to go far, and was stopped on the way, isn't asked again, until they name another place.
constexpr Field<Vec> far_goal{"far_goal"};
constexpr Vec nowhere{any_height, any_height, any_height};

// What a walk has named behind a closed door. Once that is open, the same line leads on to it, and not to another one
// that shows far off.
constexpr Field<std::optional<Pos>> behind_door{"behind_door"};
std::optional<Pointed> find_behind_door(Player player, const std::string& wanted) {
  constexpr double few_steps = 16;
  const std::optional<Pos> pos = player.get(behind_door);
  const double away = pos ? distance(player.pos(), *pos) : few_steps;
  if (away >= few_steps || !is_called(pointed_node(*pos, *pos), wanted)) return {};
  const auto seen = find_goal(player, wanted);
  return seen && distance(player.pos(), middle_of(*seen)) < away
             ? std::nullopt
             : std::optional(pointed_node(*pos, *pos));
}

// Right before its rim no pearl gets into a gateway, and a few steps away it flies flat enough.
constexpr double far_from_rim = 10;
bool gets_pearl_in(Player player, Vec feet, const Pointed& gateway) {
  constexpr double steepest = 0.17;
  const Vec eye = feet + (player.eye_pos() - player.pos()), way = Vec(gateway.under) - eye;
  return length(way) < far_from_rim && std::abs(way.y) < steepest * std::hypot(way.x, way.z) &&
         seen_point(eye, gateway);
}
// False when they find no such place.
bool stand_before_rim(Hand& hand, const Pointed& gateway) {
  const Player player = hand.player();
  const auto gets_in = [&](Vec feet) { return gets_pearl_in(player, feet, gateway); };
  if (distance(player.pos(), gateway.under) < far_from_rim && !gets_in(player.pos()))
    engine::walk_to(hand, gateway.under, gets_in);
  return gets_in(player.pos());
}

// Up to the nearest thing that is called so.
std::string walk_to(Hand& hand, const std::string& wanted) {
  Player player = hand.player();
  player.set(far_goal, nowhere);
  const std::string region = region_called(player.pos());
  const std::optional<Pointed> seen = find_goal(player, wanted), known = seen ? seen : find_passed(player, wanted);
  if (known) forget_question(player, middle_of(*known));  // else they are asked about what lies round a corner
  if (known) refuse_sown_field(player, *known, wanted);
  if (seen) refuse_harmless_other(hand, *seen, wanted, "walk");  // the next blow would be at it
  const auto pit = seen && !is_asked_about(player, middle_of(*seen)) ? way_into_pit(player, *seen) : std::nullopt;
  if (pit) {
    constexpr double long_way = 60;
    ask_about(player, middle_of(*seen));
    const std::string told =
        *pit > long_way
            ? cat("; the only way there is about ", std::lround(*pit),
                  " long, and none leads back: type it again to take it")
            : told_pit;
    return cat(where_words(player), "; ", turn_to(hand, *seen), told);
  }
  const auto* way_in = known && !known->target() ? def_at(known->under).fields[entered_by] : nullptr;
  const bool stands_there = way_in && gets_pearl_in(player, player.pos(), *known);
  const std::string told = stands_there ? "" : told_approach(hand, find_obstacle(hand, approach(hand, wanted)), region);
  const std::string named = known && !known->target() ? cat(called(*known), " at ", known->under) : "";
  if (!named.empty() && contains(told, named) && contains(told, "; the closed ")) player.set(behind_door, known->under);
  if (!way_in || !(stands_there || contains(told, "still out of reach"))) return told;
  const std::string way = plain_text(*way_in);
  if (stand_before_rim(hand, *known)) return cat(where_words(player), "; ", turn_to(hand, *known), "; ", way);
  return cat(told, "; ", way, ", from a few steps away and at its height");
}

// What somebody gets who comes to it.
ItemStack stack_lying(Object thing) {
  if (const std::string* item = thing[item_entity::itemstring]) return ItemStack(*item);
  const ItemStack* stuck = thing[comes_along];
  return stuck ? *stuck : ItemStack();
}

// What lies near by, the nearest first; also in the hole that they have just dug, what they had when they died, and
// what they have seen before, though a rock hides it now.
std::vector<Object> lying_near(Player player, const std::vector<Object>& seen = {}) {
  constexpr double near = 20, at_hand = 6, known = 32;
  const std::vector<Object> lost = things_lost(player);
  std::vector<Object> all = objects_near(player.eye_pos(), known);
  std::erase_if(all, [&](Object object) {
    const double away = distance(player.pos(), object.pos());
    const bool is_item = object[item_entity::itemstring];
    if (!is_item && (stack_lying(object).empty() || !can_be_picked_up(player, pointed_object(object)))) return true;
    if (away <= at_hand || std::ranges::count(lost, object) || std::ranges::count(seen, object)) return false;
    return away > near || (!has_seen_fall(player, object) && !can_see(player, pointed_object(object)));
  });
  std::ranges::sort(all, {}, [&](Object object) { return distance(player.pos(), object.pos()); });
  return all;
}

// The height of the ceiling above a place under water.
std::optional<int> sunken_ceiling(Vec feet) {
  Pos top = node_at(feet + Vec{0, 0.1, 0});
  if (!is_swum_in(def_at(top))) return {};
  while (is_swum_in(def_at(top))) top = top.above();
  return def_at(top).walkable && !def_at(top).groups["ice"] ? std::optional(top.y) : std::nullopt;
}
// And not in a hole from which one has dug some ore.
std::optional<int> ceiling_of_sunken_hall(Vec feet) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos there = node_at(feet + Vec{0, 0.1, 0});
  const auto open = std::ranges::count_if(sides, [&](Pos side) { return is_swum_in(def_at(there + side)); });
  return open > 1 ? sunken_ceiling(feet) : std::nullopt;
}

// Also when only a long way leads there, or from the roof of a hall down into it. What somebody had when they died they
// fetch from farther off, but before monsters not from deep below, say.
bool lies_far(Player player, Object thing, Vec start, bool is_lost) {
  constexpr double near = 16, near_loss = 24, at_hand = 1.5;
  const Vec goal = thing.pos();
  if (distance(start, goal) > (is_lost ? near_loss : near)) return true;
  if (is_lost && !is_hunted(player)) return false;
  const auto ceiling = ceiling_of_sunken_hall(goal);
  const bool leads_in = is_under_water(start) && !sunken_ceiling(start) && ceiling && start.y > *ceiling;
  const Way way = find_way(player, goal, [&](Vec feet) {
    return distance(feet, goal) < at_hand && (!leads_in || ceiling_of_sunken_hall(feet));  // and not on the roof
  });
  // Through a cave nobody goes round for a piece that lies a step below them.
  const double few_steps = 8 + 4 * distance(player.pos(), goal);
  const double long_way = leads_in ? 8 : is_lost ? 28 : std::min(24.0, few_steps);
  return (leads_in && !way.arrives) || length_of(way, player.pos()) > long_way;
}

// Whether there may be too few free places for all of them.
bool lacks_room(Player player, const std::vector<Object>& things) {
  std::set<Name> kinds;
  std::ptrdiff_t needed = 0;
  for (const Object thing : things) {
    const ItemStack stack = stack_lying(thing);
    if (stack.stack_max() == 1 || kinds.insert(stack.name).second) ++needed;
  }
  return needed > std::ranges::count_if(player.inventory().list("main"), &ItemStack::empty);
}

// What they would miss most, when not all of it has room; of that the nearest first.
void sort_by_worth(Player player, std::vector<Object>& things) {
  if (!lacks_room(player, things)) return;
  std::map<Object, int> worth;
  for (const Object thing : things) {
    const ItemStack stack = stack_lying(thing);
    const bool is_own_tool = stack.def().kind == ItemKind::tool && !is_plain(stack);
    worth[thing] = is_own_tool || is_treasured(stack) || !packed_in(stack).empty() ? 2 : is_missed(stack) ? 1 : 0;
  }
  std::ranges::stable_sort(things, std::greater(), [&](Object thing) { return worth[thing]; });
}

std::string told_passed(const std::vector<Object>& passed) {
  for (const Object thing : passed) {
    if (!thing) continue;
    const Pos at = node_at(thing.pos());
    return cat("; ", called(thing), " lies farther off: walk ", at.x, " ", at.y, " ", at.z, " leads there");
  }
  return "";
}

// Who has died finds thirty stacks in the grass, and needn't name each of them.
std::string pick_up_all(Hand& hand) {
  constexpr std::size_t most_left = 8;
  const Player player = hand.player();
  std::vector<Object> left;
  Object under_lid;  // such as ice
  Object kept_away;  // the first of them
  std::string away, stopped;
  std::vector<std::string> without_room;
  const Vec start = player.pos();  // near it, and not from one to the next, far away
  const std::vector<Object> lost = things_lost(player);
  std::vector<Object> passed;
  const Vec agreed = place_asked_about(player);
  std::optional<Vec> asked;
  const auto has_room_for = [&](Object thing) { return player.inventory().has_room("main", stack_lying(thing)); };
  std::vector<Object> seen;
  const auto next = [&]() -> Object {
    std::vector<Object> things = lying_near(player, seen);
    seen = things;
    sort_by_worth(player, things);
    for (const Object thing : things) {
      if (std::ranges::count(left, thing) || std::ranges::count(passed, thing)) continue;
      if (lies_far(player, thing, start, std::ranges::count(lost, thing) > 0)) {
        passed.push_back(thing);
        continue;
      }
      if (has_room_for(thing)) return thing;
      left.push_back(thing);
      without_room.push_back(called(stack_lying(thing)));
    }
    return {};
  };
  for (Object thing = next(); thing && stopped.empty() && left.size() - without_room.size() < most_left;
       thing = next()) {
    const Pointed piece = pointed_object(thing);
    const double health = player.health();
    if (!away.empty() && is_kept_from(player, thing)) {  // the first one is told, and nobody tries all in vain
      left.push_back(thing);
      continue;
    }
    const Approach way = approach(hand, piece);
    if (way.asked) {  // to go on to the next thing is no answer
      if (!asked) asked = way.asked;
      ask_about(player, agreed);
    }
    if (way.stopped_by != "a deep drop") stopped = way.stopped_by;
    if (stopped.empty() && player.health() < health && last_attacker(player)) stopped = "a wound";  // as they got it
    Wounds wounds(player);
    wait_while(hand, 1, [&] { return thing && way.still_away.empty() && stopped.empty(); });  // it comes by itself
    if (stopped.empty()) stopped = wounds.told();
    if (!thing) continue;
    left.push_back(thing);  // such as what lies in a crack
    if (!away.empty() || way.still_away.empty()) continue;
    kept_away = thing;
    away = cat(way.still_away, told_leaves(player, piece));
    if (way.still_away.ends_with(told_first)) under_lid = thing;
  }
  // They are to dig there, and not where they have tried another one since.
  const bool is_off = under_lid && distance(player.eye_pos(), under_lid.pos()) > reach(player);
  if (is_off && stopped.empty()) approach(hand, pointed_object(under_lid));
  // From the top of a fence, say, they have gone down on its other side.
  const auto question = asked && kept_away ? away.find(told_pit) : away.npos;
  if (question != away.npos && !way_into_pit(player, pointed_object(kept_away))) {
    away.resize(question);
    asked.reset();
  }
  if (asked) ask_about(player, *asked);
  if (kept_away && stopped.empty() && !asked && !under_lid) {
    Approach way{.still_away = away};
    pass_doors(hand, pointed_object(kept_away), way);
    if (way.still_away.empty() && way.stopped_by.empty()) return pick_up_all(hand);
    stopped = way.stopped_by;
    if (!way.still_away.empty()) away = way.still_away;
  }
  std::ranges::sort(without_room);  // each kind is told once
  without_room.erase(std::ranges::unique(without_room).begin(), without_room.end());
  const auto others = std::ranges::count_if(left, [&](Object thing) { return thing && has_room_for(thing); }) - 1;
  const Object seat = player.parent();
  const std::string on_foot = seat ? cat("; get off ", called(seat), " first") : "";
  return cat(where_words(player), stopped.empty() ? "" : cat("; stopped by ", stopped),
      away.empty() ? "" : cat("; still out of reach: ", away),
      away.empty() || others < 1 ? "" : cat("; and ", others, " more"), away.empty() || !stopped.empty() ? "" : on_foot,
      without_room.empty() ? "" : cat("; you have no room for ", join(without_room, ", ")), told_passed(passed));
}

// The key that leads there.
std::optional<Key> key_towards(const std::string& way) {
  if (way == "ahead" || way == "forward" || way == "forwards") return Key::up;
  if (way == "back" || way == "backwards") return Key::down;
  if (way == "left") return Key::left;
  if (way == "right") return Key::right;
  return {};
}

// Also one to which one has to turn first.
bool is_way(const std::string& word) {
  constexpr std::string_view turned_to[] = {"up", "down", "north", "south", "east", "west"};
  return key_towards(word) || read_number(word) || std::ranges::count(turned_to, word);
}

}  // namespace

void check_alive(Hand& hand) {
  const Player player = hand.player();
  if (player.health() <= 0) refuse(cat(player.name(), " is dead; press respawn"));
  end_pillar(hand);
}

namespace {

// One walks over the map: who names a place in a mine may come to stand above it, and who names one in a sunken temple
// to swim there.
std::string told_height(Player player, Vec wanted, const std::string& told) {
  constexpr double near = 4, same = 2, feet = 0.5;  // the roof of a low house isn't its floor
  constexpr double other_realm = 20'000;            // into which a portal has brought them
  const Vec way = wanted - player.pos();
  if (std::abs(way.y - feet) < same || std::abs(way.y) > other_realm) return "";
  const bool tells_dive = std::hypot(way.x, way.z) < near && !contains(told, "keys sneak");
  return cat("; it lies ", std::lround(std::abs(way.y)), way.y < 0 ? " below" : " above", " you",
      tells_dive ? told_depth(player, wanted) : "");
}

// The pillar by which somebody came up may fill the only hole that leads down again.
std::string told_way_below(Player player, double wanted, const std::string& told) {
  constexpr int highest = 4;
  constexpr std::size_t passage = 5;  // places
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0});
  const bool is_barred =
      contains(told, " is in the way") && !contains(told, "place opens it");  // not by their trapdoor
  if (!is_barred || wanted > player.pos().y - 1 || player.parent()) return "";
  // Nobody takes their own rails up for that: level ones lie at their feet, on sloping ones they stand.
  if (def_at(feet).pointable || def_at(feet.below()).groups["attached_node"]) return "";
  const auto floor_at = [&](Vec beside) {
    return has_room(player, beside) ? ground_under(beside, deepest_step) : std::nullopt;
  };
  const auto is_liquid = [](Pos pos) { return def_at(pos).liquid != Liquid::none; };
  const auto lets_liquid_in = [&](Pos dug) {
    return is_liquid(dug.below()) || std::ranges::any_of(sides, [&](Pos side) { return is_liquid(dug + side); });
  };
  for (int deep = 1; deep <= highest && def_at(feet.below(deep)).walkable && !lets_liquid_in(feet.below(deep)); ++deep)
    for (const Pos side : sides) {
      const Vec beside = Vec(feet.below(deep) + side) - Vec{0, 0.5, 0};
      if (deep == 1 && floor_at(beside + Vec{0, 1, 0})) continue;  // there they step down without that
      const auto floor = floor_at(beside);
      if (floor && room_around(player, {beside.x, floor->height, beside.z}) >= passage)
        return cat("; a way leads on under you: turn down 90; ", deep, " dig opens it");
    }
  return "";
}

// Nobody wants to stand on their chest. Who is near comes to the side to which a way leads.
Vec place_before(Player player, Pos thing) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  load_land(thing, 2);
  const auto has_floor = [&](Pos pos) {
    const Vec feet = Vec(pos) - Vec{0, 0.5, 0};
    return has_room(player, feet) && ground_under(feet, 0.5);
  };
  const ItemDef& def = def_at(thing);
  if (def.climbable || is_portal(def)) return thing;
  std::vector<Pos> floors;
  for (const Pos floor : {thing, thing.below()})
    for (const Pos side : sides)
      if (has_floor(floor + side)) floors.push_back(floor + side);
  // In a small room other things may stand all round it.
  constexpr int near = 2;
  const Vec eye = player.eye_pos() - player.pos() - Vec{0, 0.5, 0};
  for (int x = -near; x <= near; ++x)
    for (int z = -near; z <= near; ++z)
      if (const Pos floor = thing + Pos{x, 0, z};
          has_floor(floor) && !def_at(floor.below()).climbable && seen_point(floor + eye, pointed_node(thing, thing)))
        floors.push_back(floor);
  // Right beside it, of a bed also beside its other half, and so inside of the house.
  constexpr double in_house = 12;
  if (distance(player.pos(), thing) < in_house) {
    const auto is_part = [&](Pos pos) { return pos == thing || pos == other_half_of_bed(thing); };
    const auto is_beside = [&](Vec feet) {
      const Pos floor = node_at(feet + Vec{0, 0.1, 0});
      const bool is_doorway = is_door(def_at(floor)) || is_door(def_at(floor.above()));
      return !is_doorway && std::ranges::any_of(sides, [&](Pos side) { return is_part(floor + side); });
    };
    const Way way = find_way(player, thing, is_beside);
    if (way.arrives && !way.places.empty()) return node_at(way.places.back() + Vec{0, 0.1, 0});
  }
  // A corner between furniture is no place to which one comes, but a room is one, however much land lies outside.
  constexpr std::size_t room = 5;
  const auto roomiest = std::ranges::max_element(floors, {}, [&](Pos floor) {
    return std::min(room, room_around(player, Vec(floor) - Vec{0, 0.5, 0}));
  });
  return roomiest == floors.end() ? thing : *roomiest;
}

// From a boat that has come over the ice, say, to above their house.
bool gets_off_above(Hand& hand, Vec goal) {
  constexpr double near = 4, storey = 2;
  const Player player = hand.player();
  const Object seat = player.parent();
  const Vec way = goal - player.pos();
  if (!seat || is_creature(seat) || is_afloat(seat.pos()) || runs_on_rails(seat)) return false;
  if (std::hypot(way.x, way.z) > near || std::abs(way.y) < storey) return false;
  hand.keys({Key::sneak});
  hand.wait(moment);
  hand.keys({});
  if (player.parent()) return false;
  notice(player, cat("you get off ", called(seat)));
  return true;
}

// To a thing of which they know where it stands, from however far away, and to no other that is called so: theirs may
// stand behind a closed door.
std::string walk_to_known(Hand& hand, Pos place, const std::string& name) {
  constexpr double near = 4;
  Player player = hand.player();
  player.set(far_goal, place);
  Vec goal = place_before(player, place);
  if (is_asked_about(player, place)) ask_about(player, goal);  // they have agreed to go that far
  forget_question(player, goal);
  const std::string region = region_called(player.pos());
  std::string told = travel(hand, goal, true);
  if (!contains(told, "stopped by") && gets_off_above(hand, goal)) told = travel(hand, goal, true);
  // From close by one sees another side of it to which a way leads.
  const Vec other = contains(told, " left") && !contains(told, "stopped by") ? place_before(player, place) : goal;
  if (other != goal) {
    goal = other;
    told = travel(hand, goal, true);
  }
  const Pointed thing = pointed_node(place, place);
  const bool is_near = distance(player.pos(), place) < near && !contains(told, "stopped by lack of air");
  if (is_near) player.set(far_goal, nowhere);
  if (is_near) player.set(behind_door, {});
  if (is_near && def_at(place).draw != Draw::airlike && can_see(player, thing))
    return told_approach(hand, approach(hand, thing), region);
  const auto animal = is_near && def_at(place).draw == Draw::airlike ? find_in_sight(player, name) : std::nullopt;
  if (animal && animal->target()) return told_approach(hand, approach(hand, *animal), region);
  return cat(told, told_height(player, goal, told), told_way_below(player, goal.y, told),
      told == where_words(player) ? "" : told_way_off_tree(player));
}

// Who looks for a chest in a ruin doesn't mean the one at home, and who has slept in a village since may say "home" for
// their own house.
std::string question_before_far_one(Player player, Pos place, const std::string& name) {
  if (player.get(far_goal) == Vec(place)) return "";
  constexpr double far = 100, far_from_home = 300;
  constexpr double farthest = 1000;  // beyond that no walk leads, and nobody is asked whether they want it
  const double away = distance(player.pos(), place),
               over_land = std::hypot(place.x - player.pos().x, place.z - player.pos().z);
  const bool is_home = lower(name) == "home", is_bed = lower(name) == "bed";  // in a village one may mean another
  if (away < (is_home ? far_from_home : far) || over_land > farthest || is_asked_about(player, place)) return "";
  ask_about(player, place);
  const std::string where = cat(" is ", std::lround(away), " away, at ", place, ": type it again to go there");
  if (is_home) return cat("home, ", called_at(place), ",", where);
  return cat("no ", name, " can be seen from here, and ", is_bed ? "your own" : "the nearest of yours", where);
}

// Who holds the sneak key at the surface wants to the bottom, or as deep as they get in a few breaths.
void dive_first(Hand& hand) {
  constexpr double longest = 4;
  const Player player = hand.player();
  const ItemDef& water = def_at(node_at(player.pos() - Vec{0, 0.3, 0}));
  const bool dives = player.holds(Key::sneak) && !player.parent() && is_swum_in(water) && !water.damage_per_second;
  if (!dives || is_under_water(player.pos())) return;
  wait_while(hand, longest, [&] { return !def_at(node_at(player.pos() - Vec{0, 0.1, 0})).walkable; });
}

// Who glides, floats or falls far is carried by the air, wherever their feet want to go.
bool is_carried_by_air(Hand& hand) {
  constexpr double longest = 3;  // s, until who has landed with wings comes to rest
  const Player player = hand.player();
  if (glides(player) && speed_on_foot(player) > rushing) return true;
  wait_while(hand, longest, [&] { return speed_on_foot(player) > rushing && !is_high_up(player); });
  const bool stays_up = glides(player) || !lands_soon(player);
  return (is_high_up(player) && stays_up) || !come_down(hand);
}

// What hangs on a wall right before somebody who digs a tunnel.
std::map<Pos, Node> hung_at_body(Player player) {
  std::map<Pos, Node> hung;
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0});
  for (const Pos pos : {feet, feet.above()})
    if (player.holds(Key::dig) && group(get_node(pos), "attached_node")) hung[pos] = get_node(pos);
  return hung;
}
// Who goes on with their tunnel would believe that its light stays there.
std::string told_fallen(const std::map<Pos, Node>& hung) {
  for (const auto& [pos, node] : hung)
    if (node_name(pos) != node.name && !has_support(pos, node))
      return cat("; ", called(node.name), " at ", pos,
          " has come down, as you have dug what it hung on: after turn down 90 one places it on the floor");
  return "";
}

}  // namespace

// An animal keeps out of portals, unless its rider names one, or the place where it stands.
static std::optional<Pos> portal_ridden_to(Player rider, Vec place, bool has_height) {
  constexpr double in_sight = 40;
  constexpr int high = 8;
  const Vec here = rider.pos();
  const bool rides = rider.parent() && is_creature(rider.parent());
  if (!rides || std::hypot(place.x - here.x, place.z - here.z) > in_sight) return {};
  const Pos at = node_at({place.x, has_height ? place.y : here.y, place.z});
  force_node(at);
  for (int off = 0; off <= (has_height ? 0 : high); ++off)
    for (const Pos pos : {at.above(off), at.below(off)})
      if (is_portal(pos)) return pos;
  return {};
}

// Who is short of air below a jetty, a hut on stilts or the ice means the top of it, and not the water there.
static std::optional<double> top_of_cover(Player player, Vec place) {
  constexpr int highest = 24, room = 2;
  if (has_air(player) || player.parent() || !is_under_water(player.pos())) return {};
  Pos pos = node_at({place.x, player.eye_pos().y, place.z});
  load_land(pos, room);
  bool is_covered = false;
  for (int up = 0; up < highest; ++up, pos = pos.above()) {
    const ItemDef& def = def_at(pos);
    if (def.draw == Draw::airlike) return is_covered ? std::optional<double>(pos.y) : std::nullopt;
    is_covered = def.walkable;
  }
  return {};
}

// And who names the place above them, where they have just broken the ice, wants up there.
static void come_up_to(Hand& hand, Vec place) {
  constexpr double same = 1.5, longest = 10;  // nodes, and seconds
  const Player player = hand.player();
  const bool is_above = std::hypot(place.x - player.pos().x, place.z - player.pos().z) < same;
  if (!is_above || has_air(player) || player.parent() || !is_under_water(player.pos())) return;
  if (swim_to_air(hand).nodes > 0) return void(get_breath(hand));
  if (lid_over(player, player.pos())) return;
  keep_afloat(hand);
  wait_while(hand, longest, [&] { return is_swum_in(def_at(node_at(player.eye_pos()))); });
}

constexpr const char* let_go = "; you let go of the keys";

// Who is short of air and names such below them wants to breathe there. Nothing when they are elsewhere, else what has
// stopped them, or "".
static std::optional<std::string> swim_to_named_air(Hand& hand, Vec place) {
  const Player player = hand.player();
  const bool dives = !player.parent() && is_swum_in(def_at(node_at(player.eye_pos())));
  const auto way =
      dives && is_short_of_air(player) ? way_to_named_air(player, air_in_door(place).value_or(place)) : std::nullopt;
  if (!way) return {};
  Wounds wounds(player);
  swim_to_air(hand, {}, way);
  if (std::string wound = wounds.told(); !wound.empty() && player.breath() > 0) return wound;
  return get_breath(hand) ? std::optional(wounds.told()) : std::nullopt;
}

// Who has come to a door for air gets their head into it.
static bool gets_into_air(Hand& hand, Vec place) {
  constexpr double near = 4;
  const Player player = hand.player();
  const auto door = air_in_door(place);
  const bool is_beside = door && !player.parent() && distance(player.pos(), *door) < near;
  if (!is_beside || !is_swum_in(def_at(node_at(player.eye_pos())))) return false;
  const auto way = way_to_named_air(player, *door);
  if (!way) return false;
  const Controls held = player.controls();
  swim_to_air(hand, {}, way);
  if (held[Key::sneak]) hand.keys(held);
  return has_air_at(player, player.pos());
}

// Who comes to the last rungs under water gets their head between them, and doesn't climb down out of that air again.
static bool breathe_between_rungs(Hand& hand, Vec place) {
  constexpr double near = 1.5;
  const Player player = hand.player();
  const Vec feet = place - Vec{0, 0.35, 0};
  const bool is_there = !player.parent() && def_at(node_at(place)).climbable && distance(player.pos(), feet) < near;
  if (!is_there || !has_air_at(player, feet) || !has_water_over(node_at(place))) return false;
  swim_to_air(hand, {}, WayToAir{{feet}});
  return true;
}

static std::string told_way_to_air(Player player, const WayToAir& way) {
  constexpr double near = 5;
  const Vec end = way.places.back();
  const Pos air = node_at(end + Vec{0, 0.1, 0});
  const bool is_below = end.y < player.pos().y, lies_under_water = has_water_over(air.above());
  const std::string height = is_below || lies_under_water || top_of_cover(player, end) ? cat(" ", air.y) : "";
  return cat("walk ", air.x, height, " ", air.z, is_below ? " leads down to air " : " leads up ",
      way.nodes > near ? cat(std::lround(way.nodes), " nodes from here") : "beside it");
}

// "slot iron pickaxe; turn up 90; dig breaks it", once one is there.
static std::string told_opening(Player player, const Opening& opening) {
  constexpr int reach = 4;
  const Collision& lid = opening.lid;
  const Pos pos = lid.with_object ? node_at(Object(lid.object_id).pos()) : lid.node;
  const std::string way =
      !opening.way.places.empty() ? cat("wait 9 leads to ", called_at(pos), " at ", pos, ", and there ")
      : pos.y > node_at(player.eye_pos()).y + reach
          ? "wait 9 leads up to it, and there "
          : "";
  if (lid.with_object) return cat(way, "9 hit ", lower(called(Object(lid.object_id))), " takes it out of the way");
  const bool is_hatch = is_door(def_at(pos)) && is_clicked(pos);
  if (is_hatch && !is_gap(pos)) return cat(way, "aim ", pos.x, " ", pos.y, " ", pos.z, "; place opens it");
  std::string digs = opening.tool.empty() ? "" : cat("slot ", lower(opening.tool), "; ");
  if (is_hatch || def_at(pos.above()).walkable)  // who drifts would dig one each in two columns
    for (int up = 0; up == 0 || def_at(pos.above(up)).walkable; ++up)
      digs += cat(up ? "; " : "", "dig ", pos.x, " ", pos.y + up, " ", pos.z);
  else digs += "turn up 90; dig";
  return cat(way, digs, " breaks it");
}

std::string told_lid(Player player) {
  const Pos eye = node_at(player.eye_pos());
  const bool dives = is_swum_in(def_at(eye)) || (is_gap(eye) && swims(player));  // through which they only look
  if (player.parent() || player.health() <= 0 || !dives || !is_short_of_air(player)) return "";
  const auto opened = lid_to_open(player);
  const auto lid = lid_over(player, player.pos());
  const auto way = way_to_air(player);
  if (!lid) return way && !way->only_rises ? cat("; ", told_way_to_air(player, *way)) : "";
  const std::string keeps =
      lid->with_object
          ? cat("; ", called(Object(lid->object_id)), " above you keeps you from the air")
          : cat("; ", called_at(lid->node), " at ", lid->node, " keeps you from the air");
  const bool is_hatch = !lid->with_object && is_door(def_at(lid->node)) && is_clicked(lid->node) && !is_gap(lid->node);
  const std::string opening = opened || is_hatch ? cat(": ", told_opening(player, opened.value_or(Opening{*lid}))) : "";
  if (lid->with_object && place_to_make_room(Player(Object(lid->object_id))))
    return cat(keeps, ", and makes room as you wait");
  return cat(keeps, opening, way && !opened ? cat(", and ", told_way_to_air(player, *way)) : "");
}

// Who stands in air under water that is no wider than a door or a ladder.
static bool fills_air(Player player) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos head = node_at(player.eye_pos());
  return player.health() > 0 && has_air_at(player, player.pos()) && has_water_over(head) &&
         std::ranges::all_of(sides, [&](Pos side) {
           const ItemDef& def = def_at(head + side);
           return def.walkable || is_swum_in(def);
         });
}

// Or they would come back to the same place again and again.
static std::string told_taken_air(Player player, Vec goal, const std::string& told) {
  constexpr double near = 24;
  if (!contains(told, "stopped by lack of air")) return "";
  for (const Player& other : players())
    if (other != player && distance(other.pos(), player.pos()) < near &&
        distance(other.pos(), goal) < distance(player.pos(), goal) && fills_air(other))
      return cat("; ", other.name(), " stands in the air on the way, at ", node_at(other.pos() + Vec{0, 0.1, 0}));
  return "";
}

// Who walks back or aside faces whoever comes after them, and their shield stops blows.
static bool walks_behind_shield(Player player, Words words) {
  if (player.health() <= 0 || !player.holds(Key::place) || !raises_shield(player)) return false;
  for (int i = 0; i < 2 && words.left(); ++i)
    if (const auto key = key_towards(words.word("the way"))) return key != Key::up;
  return false;
}

// In their room on the bottom of the sea nobody means the waves above it by the place of their bed or chest.
static bool is_thing_in_own_sea_room(Player player, Vec place) {
  constexpr double near = 24;
  const Vec feet{place.x, player.pos().y, place.z};
  if (distance(feet, player.pos()) > near || !is_dry_room_in_sea(player, player.pos())) return false;
  const Pos there = node_at(feet + Vec{0, 0.5, 0});
  const ItemDef& above = def_at(there.above());
  if (!def_at(there).walkable || above.walkable || is_swum_in(above)) return false;
  constexpr double beside = 1.6;
  const Way way = find_way(player, feet, [&](Vec at) { return distance(at, feet) < beside; });
  return way.arrives && !is_dive(player, way);
}

// "walk 3 back" and "walk back 3" are one.
static std::string walk_once(Hand& hand, Words words) {
  const Thinking thinking;
  // The key that keeps a swimmer afloat makes no pillar of their raised shield.
  if (!swims(hand.player()) || !walks_behind_shield(hand.player(), words)) check_alive(hand);
  if (lies_in_bed(hand.player())) return cat(where_words(hand.player()), "; stopped by ", own_bed);
  if (is_carried_by_air(hand))
    return cat(where_words(hand.player()), "; no walk leads through the air: wait",
        hand.player().physics().gravity < 1 ? ", and turn to where you want to glide" : " until you have come down");
  if (words.left() > 1)
    if (auto place = read_place(hand.player(), words)) {
      const auto top = words.left() == 2 ? top_of_cover(hand.player(), *place) : std::nullopt;
      const bool stays_in = words.left() == 2 && !top && is_thing_in_own_sea_room(hand.player(), *place);
      if (top) place->y = *top;
      else if (stays_in) place->y = hand.player().pos().y + 0.5;
      else if (words.left() == 2) come_up_to(hand, *place);
      const bool has_height = top || stays_in || words.left() == 3;
      forget_question(hand.player(), place);
      Player(hand.player()).set(far_goal, nowhere);
      if (const auto portal = portal_ridden_to(hand.player(), *place, has_height)) {
        const std::string region = region_called(hand.player().pos());
        return told_approach(hand, approach(hand, pointed_node(*portal, *portal)), region);
      }
      const bool sneaks = hand.player().holds(Key::sneak);
      if (const auto stopped = top || !has_height ? std::nullopt : swim_to_named_air(hand, *place))
        return cat(where_words(hand.player()), stopped->empty() ? "" : "; stopped by ", *stopped, sneaks ? let_go : "",
            told_lid(hand.player()));
      std::string told = travel(hand, *place, has_height);
      if (has_height && !contains(told, "stopped by") && gets_into_air(hand, *place)) told = where_words(hand.player());
      const std::string held = has_height && breathe_between_rungs(hand, *place) && sneaks ? let_go : "";
      const std::string off_tree = told == where_words(hand.player()) ? "" : told_way_off_tree(hand.player());
      const std::string below = has_height ? told_way_below(hand.player(), place->y, told) : "";
      return cat(told, held, has_height ? told_height(hand.player(), *place, told) : "", below, off_tree,
          told_taken_air(hand.player(), *place, told), told_lid(hand.player()));
    }
  std::string first = words.word("NODES");
  const bool is_counted = read_number(first) && words.left() && !is_way(Words(words).word("NAME"));
  if (is_counted) first = words.word("NAME");  // "2 coal", as one sees them lie there
  auto nodes = read_number(first);
  auto key = key_towards(first);
  if (!nodes && !key) {
    std::string name = words.left() ? cat(first, " ", words.rest("NAME")) : first;
    auto thing = take_thing_at(hand.player(), name);
    if (!thing) thing = find_behind_door(hand.player(), name);
    const std::string region = region_called(hand.player().pos());
    if (thing && thing->target()) return told_approach(hand, approach(hand, *thing), region);
    if (means_all_items(name)) {
      watch_the_dying(hand);
      if (!lying_near(hand.player()).empty()) return pick_up_all(hand);
      refuse(unseen(hand.player(), name));  // what hangs in an item frame isn't meant
    }
    const auto place = thing ? std::optional(thing->under) : find_remembered(hand.player(), name);
    const std::string question = place && !thing ? question_before_far_one(hand.player(), *place, name) : "";
    if (!question.empty()) return cat(where_words(hand.player()), "; ", question);
    return place ? walk_to_known(hand, *place, name) : walk_to(hand, name);
  }
  forget_question(hand.player(), {});
  if (!nodes) nodes = words.left() ? words.number("NODES") : 1;
  else key = key_towards(words.left() ? words.word("the way") : "ahead");
  if (!(*nodes > 0 && *nodes <= 200)) refuse("NODES must be 1 to 200");
  if (!key) refuse("one walks ahead, back, left or right; turn north, say, comes first");
  if (*key == Key::up) look_up_from_goal(hand);
  dive_first(hand);
  const std::map<Pos, Node> hung = hung_at_body(hand.player());
  const Walk done = engine::walk(hand, *nodes, *key);
  const std::string stopped = done.stopped_by.empty() ? "" : cat("; stopped by ", done.stopped_by);
  return cat(where_words(hand.player()), stopped, stopped.empty() ? "" : told_way_off_tree(hand.player()),
      told_way_past(hand.player(), stopped), told_lid(hand.player()), told_fallen(hung));
}

// Who is chased home, and stands before their shut door. False when it leads into no house, nor down a ladder, or when
// a monster is in there.
static bool open_door_of_refuge(Hand& hand) {
  const Player player = hand.player();
  const Pos door = hand.target().under;
  const Vec way = Vec(door) - player.pos();
  const bool is_hatch = def_at(door).groups["trapdoor"] > 0, is_along_x = std::abs(way.x) > std::abs(way.z);
  const Pos in = is_hatch ? Pos{0, -1, 0} : is_along_x ? Pos{way.x > 0 ? 1 : -1, 0, 0} : Pos{0, 0, way.z > 0 ? 1 : -1};
  const Pos inside = door + in;
  const bool leads_in = is_hatch ? def_at(inside).climbable : has_roof(inside);
  const Vec eyes{1.0 * inside.x, is_hatch ? inside.y : player.eye_pos().y, 1.0 * inside.z};
  if (!leads_in || !is_hunted(player) || is_held_by_monster(player, eyes, Vec(in))) return false;
  hand.keys({});
  hand.place();
  if (!is_hatch && walk_onto(hand, {1.0 * inside.x, player.pos().y, 1.0 * inside.z}).stopped_by.empty())
    shut_behind(hand, door);
  return true;
}

// Of who has shut it before them, and may have forgotten it.
static std::string told_monsters_outside(Hand& hand) {
  const Player player = hand.player();
  const Pos door = hand.target().under;
  const Vec way = Vec(door) - player.pos();
  const bool is_along_x = std::abs(way.x) > std::abs(way.z);
  const Pos out = is_along_x ? Pos{way.x > 0 ? 1 : -1, 0, 0} : Pos{0, 0, way.z > 0 ? 1 : -1};
  return has_roof(player.pos()) && !has_roof(door + out) && is_hunted(player) ? "; monsters wait outside" : "";
}

std::string walk(Hand& hand, Words& words) {
  const bool sneaks = hand.player().holds(Key::sneak);
  std::string told = walk_once(hand, words);
  const Player player = hand.player();
  const bool floats = sneaks && !player.holds(Key::sneak) && !player.parent() && swims(player) && player.health() > 0;
  if (floats && !contains(told, "let go of")) told += "; you let go of the sneak key, to stay afloat";
  if (!contains(told, opens_it)) return told;
  return open_door_of_refuge(hand) ? walk_once(hand, words) : cat(told, told_monsters_outside(hand));
}

bool is_retreat(Player player, const std::string& line) {
  constexpr double near = 12;
  Words words(line);
  if (!words.left() || words.word("walk") != "walk" || !words.left()) return false;
  const std::string first = words.word("NODES"), second = words.left() ? words.word("the way") : "ahead";
  const auto key = read_number(first) ? key_towards(second) : key_towards(first);
  if (!key || words.left()) return false;
  const Vec way = yaw_direction(player.look_yaw() + turn_of(*key));
  return std::ranges::none_of(burning_fuses(player), [&](Vec fuse) {
    const Vec off = fuse - player.pos();
    return length(off) < near && dot(off, way) > 0;
  });
}

// What they hold may be for building, and the look of who aims at something may meet a bush before it, or a door behind
// it, for which the key is.
std::string told_lowered_shield(Hand& hand) {
  constexpr int steepest = 60, step = 10;  // degrees
  const Player player = hand.player();
  const ItemStack held = player.wielded();
  const bool is_needed = !player.holds(Key::jump) && bears_shield(player) && is_hunted(player);
  if (held.def().kind == ItemKind::node && is_needed)
    return cat("; your shield stays down where ", called(held.name), " can be placed: take a weapon into the hand");
  if (held.def().groups["weapon_ranged"] && is_needed)
    return cat("; your shield stays down, as the key draws your ", called(held.name), ": take a sword into the hand");
  const auto met = raises_shield(player) ? met_by_click(player, player.look_dir()) : std::nullopt;
  if (!met || hand.target().under == *met) return "";
  std::string how;
  for (int up = step; up <= steepest && how.empty(); up += step)
    if (!met_by_click(player, look_direction(player.look_yaw(), player.look_pitch() - up / degrees)))
      how = cat("; turn up ", up, " raises it");
  return cat(
      "; your shield stays down: your look meets ", called_at(*met), " at ", *met, ", for which the key is", how);
}

std::string keys(Hand& hand, Words& words) {
  constexpr double one_jump = 1.5;
  Controls controls;
  std::string names;
  while (words.left()) {
    const std::string name = words.word("KEY");
    if (name == "none" && names.empty() && !words.left()) break;
    const auto key = std::find_if(std::begin(key_names), std::end(key_names), [&](const char* known) {
      return known == name;
    });
    if (key == std::end(key_names))
      refuse(cat("there is no key \"", name, "\": up down left right jump sneak aux1 dig place zoom"));
    controls.set(static_cast<Key>(key - std::begin(key_names)));
    names += " " + name;
  }
  const bool is_dead = hand.player().health() <= 0;                           // then the window is the way back
  if (!names.empty() && !hand.form_name().empty() && !is_dead) hand.close();  // or they would have no hand free
  // Who has jumped up and built below themselves lands before they go on: nobody sneaks in the air. Whoever only jumps
  // may want to open their wings.
  const bool is_in_air = !hand.player().parent() && hand.player().velocity().y != 0,
             lands = !controls[Key::jump] && (controls[Key::sneak] || hand.player().holds(Key::place));
  if (is_in_air && lands && ground_under(hand.player().pos(), one_jump)) {
    hold_buttons(hand, {});
    come_down(hand);
  }
  const Pointed clicked = hand.target();
  if (controls[Key::place] && (controls[Key::sneak] || !is_clicked(clicked.under)))
    ask_before_pouring(hand.player(), clicked);
  if (!controls[Key::place]) keep_shield_up(hand);
  hold_buttons(hand, controls);
  const bool was_seated = static_cast<bool>(hand.player().parent());
  if (was_seated && controls[Key::sneak]) hand.wait(moment);  // the boat or cart lets them go
  const bool gets_off = was_seated && !hand.player().parent();
  const ItemStack held = hand.player().wielded();
  const bool digs_nothing = controls[Key::dig] && !held.empty() && held.def().on_use;
  return cat("keys", names.empty() ? " none" : names, gets_off ? "; you get off" : "",
      controls[Key::place] ? told_lowered_shield(hand) : "",
      digs_nothing ? cat("; ", called(held.name), " digs nothing: take something else into the hand") : "");
}

}  // namespace engine::typed
