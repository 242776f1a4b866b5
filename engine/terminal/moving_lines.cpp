// Lines that take somebody about: looking, aiming, walking.
#include "engine/terminal/typed.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>
#include "engine/client/seen.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/play.h"
#include "engine/server/server.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/look.h"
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

// How many nodes of land lie on the way to some water: a bobber falls in a bow, and stays where it meets them.
int land_before(const Vec& eye, Pos water) {
  const Vec start{eye.x, static_cast<double>(water.y), eye.z};
  const Vec way = Vec(water) - start;
  const int steps = static_cast<int>(length(way));
  int land = 0;
  for (int i = 1; i < steps; ++i) land += def_at(node_at(start + way * (1.0 * i / steps))).liquid == Liquid::none;
  return land;
}

// A bobber flies over the near edge of the water and falls into the open.
std::optional<Pointed> water_for_rod(Player player, const std::string& wanted) {
  constexpr int farthest = 12;
  constexpr double best = 9;
  const ItemStack held = player.wielded();
  if (held.empty() || fit("fishing rod", called(held.name)) == Fit::no) return {};
  std::vector<Pointed> all = things_called(player, wanted, farthest);
  std::erase_if(all, [&](const Pointed& thing) {
    const bool is_surface =
        thing.kind == Pointed::node && def_at(thing.under).liquid == Liquid::source &&
        def_at(thing.under.above()).liquid == Liquid::none;
    return !is_surface || !can_see(player, thing);
  });
  const Vec eye = player.eye_pos();
  const auto off = [&](const Pointed& thing) {
    return std::abs(distance(eye, thing.under) - best) + land_before(eye, thing.under);
  };
  const auto chosen = std::ranges::min_element(all, {}, off);
  return chosen == all.end() ? std::nullopt : std::optional(*chosen);
}

// Beside one's feet, where there is room for what one places.
bool look_at_ground(Hand& hand) {
  constexpr double deepest = 2.5;
  const Player player = hand.player();
  const double yaw = player.look_yaw();
  for (const bool takes_flower : {false, true})  // nothing is placed where one grows
    for (const double turned : {0, 90, -90, 180}) {
      const Vec beside = player.pos() + yaw_direction(yaw + turned / degrees) + Vec{0, 1, 0};
      const auto ground = ground_under(beside, deepest);
      if (!ground || ground->is_held) continue;
      const Pos node = node_at({beside.x, ground->height - 0.1, beside.z});
      const ItemDef& above = def_at(node.above());
      if (is_clicked(node) || above.walkable) continue;  // a chest that stands there, or a wall
      if (!takes_flower && !above.buildable_to) continue;
      if (look_at(hand, pointed_node(node, node.above())) && !is_before_own_body(hand)) return true;
    }
  return false;
}

// Whoever says "spider" means one that lives, and not the eye of another at their feet.
std::optional<Pointed> living_one(Player player, const std::string& wanted, const std::vector<Pointed>& near) {
  constexpr int in_sight = 24;
  const auto is_lying = [](const Pointed& thing) { return thing.target() && thing.target()[item_entity::itemstring]; };
  if (near.empty() || !std::ranges::all_of(near, is_lying)) return {};
  for (const Pointed& thing : things_called(player, wanted, in_sight))
    if (thing.target() && is_creature(thing.target()) && can_see(player, thing)) return thing;
  return {};
}

// Within reach first, and there what the held thing can act on. Who holds a node looks for one beside which it has
// room.
std::string aim_at_name(Hand& hand, const std::string& wanted) {
  const Player player = hand.player();
  const ItemStack held = player.wielded();
  if (const auto water = water_for_rod(player, wanted)) return turn_to(hand, *water);
  const bool is_builder = !held.empty() && held.def().kind == ItemKind::node;
  std::vector<Pointed> near = things_called(player, wanted, static_cast<int>(reach(player)) + 1);
  if (const auto creature = living_one(player, wanted, near)) return turn_to(hand, *creature);
  std::ranges::stable_partition(near, [&](const Pointed& thing) { return can_act_on(player, thing); });
  if (is_builder)
    for (const Pointed& thing : near)
      if (look_at(hand, thing) && !is_before_own_body(hand)) return aimed(hand);
  for (const Pointed& thing : near) {
    if (look_at(hand, thing)) return aimed(hand);
    if (thing.kind != Pointed::node || !can_see(player, thing)) continue;
    if (const auto seen = look_into_liquid(hand, thing.under)) return *seen;
  }
  if (const auto thing = find_in_sight(player, wanted)) return turn_to(hand, *thing);
  if ((wanted == "ground" || wanted == "floor") && look_at_ground(hand)) return aimed(hand);
  refuse(unseen(player, wanted));
}

// A place that one sees, or why one doesn't.
std::string aim_at_place(Hand& hand, Pos pos, Pos side) {
  const Player player = hand.player();
  const Vec eye = player.eye_pos();
  force_node(pos);
  const Pointed thing = pointed_node(pos, pos);
  if (!is_before_hand(eye, thing))
    if (const auto before = lies_behind(eye, pos)) refuse(cat(pos, " lies behind ", called(node_name(*before))));
  if (const auto seen = look_into_liquid(hand, pos)) return *seen;
  if (side == Pos{0, 0, 0}) {
    if (!look_at(hand, thing)) hand.aim(pos);  // tells why it can't be
  } else {
    if (def_at(pos).walkable && !seen_point_of_face(eye, pos, side))
      refuse(cat("that side of ", called(node_name(pos)), " can't be seen from here"));
    hand.aim(pos, side);
  }
  return aimed(hand);
}

}  // namespace

std::string aim(Hand& hand, Words& words) {
  const std::string first = words.word("X Y Z, or the name of a thing,");
  if (first == "object" && words.left()) {
    const int id = words.whole("ID");
    const Object object(static_cast<std::uint64_t>(id));
    if (!object) refuse(cat("there is no object ", id));
    hand.aim(object);
    const Pointed thing = pointed_object(object);
    return is_before_hand(hand.player().eye_pos(), thing) ? aimed(hand) : turn_to(hand, thing);
  }
  if (!read_number(first)) {
    const std::string more = words.left() ? words.rest("NAME") : "";
    return aim_at_name(hand, more.empty() ? first : cat(first, " ", more));
  }
  const double y = words.number("Y"), z = words.number("Z");
  const Pos pos = node_at({*read_number(first), y, z});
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
  if (count == 2) return Vec{numbers[0], player.eye_pos().y, numbers[1]};
  if (count == 3) return Vec{numbers[0], numbers[1], numbers[2]};
  return {};
}

std::string turn_to_place(Hand& hand, Vec place) {
  turn_towards(hand, place);
  const long away = std::lround(distance(hand.player().eye_pos(), place));
  return cat(where_words(hand.player()), "; ", place_text(place), " is ", away, " ahead; ", aimed(hand));
}

}  // namespace

// To a direction of the compass, from where one looks now, to a place or to a thing.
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
  const auto named = [&](const Way& way) { return way.name == where; };
  const double yaw = hand.player().look_yaw() * degrees, pitch = hand.player().look_pitch() * degrees;
  if (const Way* way = std::ranges::find_if(compass, named); way != std::end(compass)) {
    hand.turn(way->yaw, words.left() ? words.number("PITCH") : 0);
  } else if (const Way* side = std::ranges::find_if(sides, named); side != std::end(sides)) {
    const double by = words.left() ? std::copysign(words.number("DEGREES"), side->yaw) : side->yaw;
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
    hand.turn(*number, words.left() ? words.number("PITCH") : 0);
  }
  return cat(where_words(hand.player()), "; ", aimed(hand));
}

namespace {

// Where somebody has come to, when it isn't a good place.
std::string standing(Player player) {
  constexpr int deepest = 100;
  const Pos head = node_at(player.eye_pos()), feet = node_at(player.pos() + Vec{0, 0.1, 0});
  if (def_at(head).walkable) return cat(", inside ", called(node_name(head)));
  if (is_swum_in(def_at(feet))) return cat(", in ", called(node_name(feet)));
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
  if (!read_number(Words(words).word("X"))) refuse("go 12 -30 takes you there at once; on foot: walk 5, walk tree");
  end_pillar(hand);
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
  const bool swims = is_swum_in(def_at(node_at(player.pos() - Vec{0, 0.3, 0})));
  if (player.holds(Key::jump) && !swims && !are_buttons_held(player)) hand.keys({});  // it kept a swimmer afloat
  return cat("at ", place_text(hand.player().pos()), standing(hand.player()));
}

namespace {

// Nobody sets out on a way round of half a day for a place that lies close by, nor into a pit, unless they say so once
// more.
constexpr Field<Vec> long_way_told{"long_way_told"}, stood_when_told{"stood_when_told"};
// Who has gone elsewhere meanwhile is asked again.
void forget_question(Player player, std::optional<Vec> place) {
  constexpr Vec nowhere{any_height, any_height, any_height};
  const Vec* told = player[long_way_told];
  if (told && !(place && told->x == place->x && told->z == place->z)) player.set(long_way_told, nowhere);
}
constexpr const char* told_pit = "; no way leads back from there: type it again to take it all the same";

// Up to the nearest thing that is called so.
std::string walk_to(Hand& hand, const std::string& wanted) {
  Player player = hand.player();
  const std::string region = region_called(player.pos());
  const std::optional<Pointed> seen = find_in_sight(player, wanted);
  forget_question(player, seen ? std::optional(Vec(seen->under)) : std::nullopt);
  const Vec* told = player[long_way_told];
  if (seen && !(told && *told == Vec(seen->under)) && leads_into_pit(player, *seen)) {
    player.set(long_way_told, Vec(seen->under));
    return cat(where_words(player), "; ", turn_to(hand, *seen), told_pit);
  }
  const Approach done = approach(hand, wanted);
  const std::string stopped = done.stopped_by.empty() ? "" : cat("; stopped by ", done.stopped_by);
  // Another region is told of anyway.
  const bool is_nearby = done.is_carried && region_called(hand.player().pos()) == region;
  return cat(where_words(hand.player()), stopped, is_nearby ? "; the portal has brought you here" : "", "; ",
      done.still_away.empty() ? aimed(hand) : cat("still out of reach: ", done.still_away));
}

// The key that leads there.
std::optional<Key> key_towards(const std::string& way) {
  if (way == "ahead" || way == "forward" || way == "forwards") return Key::up;
  if (way == "back" || way == "backwards") return Key::down;
  if (way == "left") return Key::left;
  if (way == "right") return Key::right;
  return {};
}

}  // namespace

void check_alive(Hand& hand) {
  const Player player = hand.player();
  if (player.health() <= 0) refuse(cat(player.name(), " is dead; press respawn"));
  end_pillar(hand);
}

namespace {

// One falls there on the way to a place.
bool is_before_drop(Player player, Vec place) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Vec here = player.parent() ? player.parent().pos() : player.pos(), way = place - here;
  return std::ranges::any_of(sides, [&](Pos side) {
    const Vec beside = here + Vec(side);
    force_node(node_at(beside).below(static_cast<int>(deepest_step)));
    return way.x * side.x + way.z * side.z > 0 && has_room(player, beside) && !ground_under(beside, deepest_step);
  });
}

// Who joins a friend there stands beside them: at an edge, two who stand too close push each other over it. Riders
// don't, and have friends in their boat.
std::string who_stands_at(Player player, Vec feet) {
  constexpr double too_close = 0.9, storey = 2;
  double nearest = too_close;
  std::string name;
  if (player.parent()) return name;
  for (const Player& other : players()) {
    const Vec off = other.pos() - feet;
    const double away = std::hypot(off.x, off.z);
    if (other == player || away >= nearest || std::abs(off.y) >= storey) continue;
    nearest = away;
    name = other.name();
  }
  return name;
}

constexpr double beside_friend = 1.5;
bool is_at_place(Player player, Vec feet, Vec place) {
  constexpr double there = 0.51;
  const bool is_taken = !who_stands_at(player, {place.x, feet.y, place.z}).empty();
  const double off = std::hypot(feet.x - place.x, feet.z - place.z);
  return off < (is_taken ? beside_friend : there) && who_stands_at(player, feet).empty();
}

// A world that is all halls has no land, though a little daylight may fall into them.
bool is_in_halls() { return map_setting("mg_name") == "singlenode"; }

// Below the land or the sea, or above it, as on a tower.
double depth_of(Vec feet) {
  const Pos head = node_at(feet + Vec{0, 1.1, 0});
  const double sea = is_in_halls() ? head.y : read_number(map_setting("water_level")).value_or(head.y);
  return spawn_height(head.x, head.z).value_or(sea) - feet.y;
}
constexpr double same_realm = 20'000;  // in another one there is no land above

double longest_way(Player player, Vec place, bool has_height) {
  constexpr double long_way = 100, so_many_times = 4;
  const double off = std::abs(depth_of(player.pos())), climb = !has_height && off < same_realm ? off : 0;
  const Vec* told = player[long_way_told];
  // Who has built what was missing doesn't mean the way round any more.
  constexpr double block = 0.9;
  const Vec* stood = player[stood_when_told];
  const bool has_built = stood && std::abs(stood->y - player.pos().y) > block;
  const bool is_agreed = told && told->x == place.x && told->z == place.z && !has_built;
  return is_agreed ? any_height : std::max(long_way, so_many_times * std::hypot(distance(player.pos(), place), climb));
}

// Up the stairs, down into the mine or in by the door, where such a way is found.
// Where there is none, `nearest` is as near as one gets.
Walk walk_to_storey(Hand& hand, Vec place, double longest, std::optional<Vec>& nearest) {
  const Player player = hand.player();
  const Vec floor = place - Vec{0, 0.5, 0};
  const struct {
    double aside, up;
  } near_enough[] = {{0.5, 0.8}, {0.5, 2}, {1.5, 2}};  // or beside what stands there, such as a furnace
  const auto within = [&player, floor](const auto& near) {
    return [=](Vec feet) {
      return std::hypot(feet.x - floor.x, feet.z - floor.z) <= near.aside && std::abs(feet.y - floor.y) < near.up &&
             who_stands_at(player, feet).empty();
    };
  };
  // Most places in the air or in the rock are out of reach for all three.
  if (player.parent()) return {};
  const Way any = find_way(player, floor, within(near_enough[2]));
  if (!any.arrives) nearest = any.places.back();
  if (!any.arrives) return {};
  for (const auto& near : near_enough) {
    const auto is_there = within(near);
    if (is_there(player.pos())) return {};
    const Way way = find_way(player, floor, is_there);
    if (!way.arrives) continue;
    // Behind a wall one isn't there yet, when a door leads to the very place.
    const bool is_beside = &near != near_enough && has_room(player, floor);
    const auto door =
        is_beside ? door_on_way(player, floor, within(near_enough[0]), length_of(way, player.pos())) : std::nullopt;
    if (door) return {.door = door->node};
    return engine::walk_to(hand, floor, is_there, {}, 0, false, longest);
  }
  return {};
}

constexpr double cellar = 8;
// Not in a house: there the land lies no higher. In another realm there is no land above.
bool is_in_cave(Vec feet) {
  constexpr double abyss = 60;  // whatever daylight still falls down there
  const double depth = depth_of(feet);
  return (!sees_daylight(node_at(feet + Vec{0, 1.1, 0})) || depth > abyss) && depth > cellar && depth < same_realm;
}

bool is_in_daylight(Vec feet) {
  return sees_daylight(node_at(feet + Vec{0, 1.1, 0})) && !is_in_cave(feet) && !is_under_water(feet);
}
constexpr double one_step = 1.5;  // so deep one still gets out
// Where who is under the ground gets out on the way to a place: under the open sky, also when a house stands there.
Vec land_above(Player player, Vec place) {
  constexpr int widest = 16, every = 4;
  const auto land_at = [&](int x, int z) {
    const Vec column{place.x + x, place.y, place.z + z};
    return column + Vec{0, depth_of(column), 0};
  };
  load_land(node_at(land_at(0, 0)), widest);
  for (int away = 0; away <= widest; away += every)
    for (int x = -away; x <= away; x += every)
      for (int z = -away; z <= away; z += every) {
        if (std::max(std::abs(x), std::abs(z)) != away) continue;
        const Vec feet = land_at(x, z);
        if (has_room(player, feet) && ground_under(feet, 1) && is_in_daylight(feet)) return feet;
      }
  return land_at(0, 0);
}

// To a place on the map, or to one at a certain height.
class Journey {
 public:
  Journey(Hand& hand, Vec place, bool has_height)
      : hand_(hand),
        player_(hand.player()),
        place_(place),
        way_(place - player_.pos()),
        has_height_(has_height),
        longest_(longest_way(player_, place, has_height)),
        health_(player_.health()) {
    is_level_ = has_height && left() < hard_by && std::abs(way_.y) < storey;
    // Over the land one stays on it: from cave to cave one comes to where no way leads out.
    is_in_halls_ = is_in_halls();
    stays_out_ = !is_in_halls_ && sees_daylight(node_at(player_.eye_pos())) && !is_in_cave(player_.pos());
  }

  std::string go() {
    constexpr double farthest = 1000;
    if (left() > farthest) refuse(cat("that is more than ", farthest, " nodes away"));
    if (!player_.holds(Key::dig) && !player_.holds(Key::place))  // who travels looks ahead
      hand_.turn(player_.look_yaw() * degrees, 0);
    come_down();
    has_seen_place_ = is_generated(node_at(place_));
    if (has_height_ && !player_.parent() && go_whole_way(place_ - Vec{0, 0.5, 0})) {
      if (goes_on()) see(walk_to_storey(hand_, place_, longest_, nearest_));
      return told();
    }
    if (has_height_ && !player_.parent() && go_to_step_before(place_ - Vec{0, 0.5, 0}, longest_)) return told();
    // Over the map one would leave the mine, or come to stand on the roof.
    const bool stays_below = is_in_cave(player_.pos()) && is_in_cave(place_);
    if (has_height_ && (left() < in_sight || stays_below) && goes_on()) go_to_storey();
    if (is_beside_place()) {
      const Vec there{place_.x, player_.pos().y, place_.z};
      const bool is_aside = node_at(there) == node_at(player_.pos()) && left() > 0.1 && has_room(player_, there);
      if (is_aside && goes_on() && who_stands_at(player_, there).empty()) walk_onto(hand_, there);
      return told();
    }
    if (high_step_ || go_through_own_room()) return told();
    const bool leaves_cave = !has_height_ && !is_in_halls_ && !player_.parent() && is_in_cave(player_.pos());
    if (leaves_cave) {
      const Vec land = land_above(player_, place_);
      if (go_whole_way(land)) stays_out_ = !is_in_cave(player_.pos());
      else if (go_to_step_before(land, any_height)) return told();
      if (!goes_on()) return told();
    }
    if (goes_on() && go_as_near_as_one_gets()) return told();
    go_over_land();
    if (goes_on() && left() > near) go_round_cliff();
    if (goes_on() && left() > near) go_to_rubble();
    // Who comes over the land looks for the way into the cave, too, in which the place lies.
    if (has_height_ && goes_on() && !high_step_ && left() < (stays_out_ ? in_sight : hard_by)) go_to_storey();
    if (has_height_ && !door_ && stopped_by_.empty()) door_ = door_below();
    const bool is_told = high_step_ || rubble_ || player_.parent() || left() <= near;
    const Vec goal = has_height_ ? place_ - Vec{0, 0.5, 0} : land_above(player_, place_);
    const bool lies_higher = !is_in_halls_ && goal.y > player_.pos().y + one_step;
    if (goes_on() && !is_told && (lies_higher || is_below_ground())) go_to_step_before(goal, any_height);
    return told();
  }

 private:
  static constexpr double near = 1, hard_by = 8, in_sight = 100, storey = 5;
  static constexpr double about_land = 3;
  static constexpr double stretch = 40, about = 8;  // one sees no farther over the land, and goes about there first

  // In the midst of a jump one doesn't set out.
  void come_down() {
    constexpr int longest = 20;  // steps
    const auto is_in_air = [&] {
      const Course now = course_of(player_);
      return !now.on_ground && now.velocity.y != 0 && !def_at(node_at(now.pos)).climbable &&
             !is_swum_in(def_at(node_at(now.pos)));
    };
    for (int i = 0; i < longest && !player_.parent() && is_in_air(); ++i) hand_.wait(0.1);
  }
  double left() const { return std::hypot(place_.x - player_.pos().x, place_.z - player_.pos().z); }
  // In the same storey; over the land one would come to stand above it.
  bool is_beside_place() const {
    constexpr double beside = 1.5, above = 2;
    return has_height_ && !player_.parent() && left() <= beside && std::abs(player_.pos().y + 0.5 - place_.y) < above;
  }
  bool goes_on() const { return stopped_by_.empty() && !way_round_ && !leads_into_pit_ && !door_; }
  // A river may lead away from what one sees of the way, and yet to the place.
  bool sails() const { return player_.parent() && !is_creature(player_.parent()); }
  Vec next_goal() const {
    const Vec here = player_.pos(), way = normalize({place_.x - here.x, 0, place_.z - here.z});
    Vec goal = left() > stretch && !sails() ? here + way * stretch : place_;
    // To a place in the wall of a mine no way leads, and not to that on the hill above it either.
    goal.y = is_level_ ? place_.y - 0.5 : any_height;
    return goal;
  }

  // Who stays out means the land, not the cave under it, even when a little daylight falls in there.
  bool is_below_land(Vec feet) const {
    const Vec way = player_.pos() - feet;
    const bool is_far_below = way.y > cellar + std::hypot(way.x, way.z) / 4 && depth_of(feet) > cellar;
    return stays_out_ && (is_in_cave(feet) || is_far_below);
  }

  // By a tree or a rock: who stays out means the land beside it, not the cave under it.
  double land_at_place() const { return place_.y + depth_of(place_); }
  bool means_land() const { return stays_out_ && !has_height_ && !player_.parent(); }
  bool is_taken_up() const {
    if (!means_land()) return false;
    const Vec above{place_.x, land_at_place() + one_step, place_.z};
    const auto ground = ground_under(above, 2 * one_step);
    return !ground || !has_room(player_, {above.x, ground->height, above.z});
  }
  bool is_beside_on_land(Vec feet) const {
    constexpr double beside = 1.5;
    return std::hypot(place_.x - feet.x, place_.z - feet.z) <= beside &&
           std::abs(feet.y - land_at_place()) <= about_land && who_stands_at(player_, feet).empty();
  }

  // A place in the rock, or in a cave without a way out, isn't reached over the land either.
  bool is_shut_in() const {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    return has_height_ && is_in_cave(place_) &&
           (is_in_rock(player_, floor) || (left() < in_sight && !leads_into_daylight(player_, floor)));
  }
  void go_near_in_mine() {
    const Vec end = nearest_in_mine(player_, place_ - Vec{0, 0.5, 0});
    const auto is_there = [end](Vec feet) { return distance(feet, end) < near; };
    if (!is_there(player_.pos())) stopped_by_ = engine::walk_to(hand_, end, is_there, {}, health_).stopped_by;
    if (stopped_by_.empty()) door_ = door_to_place();
  }

  // With which one has closed one's mine for the night, and daylight lies behind it.
  std::optional<Pos> plug_beside(Vec feet) const {
    constexpr Vec ways[] = {
        {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {1, 1, 0}, {-1, 1, 0}, {0, 1, 1}, {0, 1, -1}};
    for (const Vec way : ways) {
      if (has_room(player_, feet + way) || !is_in_daylight(feet + way * 2)) continue;
      return node_before(player_, feet + way);
    }
    return {};
  }

  // Before what bars the way to a place in a mine or on a tower, and not onto the land above or below it.
  bool go_as_near_as_one_gets() {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    const double off_land = std::abs(depth_of(floor));
    const bool is_in_other_realm = std::abs(player_.pos().y - floor.y) > same_realm;
    if (!nearest_ || off_land < storey || is_in_other_realm) return false;
    const auto is_level = [&](Vec feet) { return std::abs(feet.y - floor.y) < storey; };
    const bool stays_level = is_level(player_.pos()) && is_level(*nearest_);
    if (distance(*nearest_, floor) > off_land - near && !stays_level) return false;
    const auto is_there = [end = *nearest_](Vec feet) { return distance(feet, end) < near; };
    leads_into_pit_ =
        longest_ < any_height && is_in_cave(*nearest_) &&
        leads_down_for_good(player_, find_way(player_, *nearest_, is_there));
    if (leads_into_pit_) return true;
    if (!is_there(player_.pos())) stopped_by_ = engine::walk_to(hand_, *nearest_, is_there, {}, health_).stopped_by;
    return true;
  }
  // Up one's own stairs, of which the last step is closed.
  void go_before_shut_house() {
    constexpr double beside = 16;
    const Vec floor = place_ - Vec{0, 0.5, 0};
    if (!nearest_ || distance(*nearest_, floor) > std::min(beside, distance(player_.pos(), floor) / 2)) return;
    go_before({*nearest_, {}});
  }
  void see(const Walk& walked) {
    stopped_by_ = walked.stopped_by;
    way_round_ = walked.way_round;
    leads_into_pit_ = walked.leads_into_pit;
    door_ = walked.door;
  }
  void go_to_storey() {
    nearest_.reset();
    see(walk_to_storey(hand_, place_, longest_, nearest_));
    if (nearest_ && goes_on()) go_to_door();
    else if (door_ && !way_round_ && opens_before_them()) go_to_storey();
  }
  // Over the land, into or out of the mine, or in by the door. False when none is known.
  bool go_whole_way(Vec goal) {
    constexpr int most = 12;
    constexpr double as_high = 2;
    const auto ground = ground_under(goal + Vec{0, as_high / 2, 0}, as_high);
    const bool is_free = ground && has_room(player_, {goal.x, ground->height, goal.z});
    const double beside = is_free ? 0.5 : 1.5;  // what lies beside may be another cave
    const auto is_there = [&](Vec feet) {
      return std::hypot(feet.x - goal.x, feet.z - goal.z) < beside && std::abs(feet.y - goal.y) < as_high;
    };
    for (int i = 0; i < most && !is_there(player_.pos()); ++i) {
      const Vec start = player_.pos();
      const auto way = find_whole_way(player_, goal, is_there, shut_);
      if (!way) return false;
      const double length = length_of(*way, start) + way->beyond;
      leads_into_pit_ = i == 0 && longest_ < any_height && is_in_cave(goal) && leads_down_for_good(player_, *way);
      if (length > longest_) {
        way_round_ = length;
        high_step_ = high_step_before(player_, goal, is_there, length / 2);
        if (high_step_) go_before(*high_step_);
        return true;
      }
      if (leads_into_pit_) return true;
      const Doors shut = way->door ? Doors{{*way->door, node_name(*way->door)}} : Doors();
      const bool is_at_end = follow_stages(*way);
      if (!is_at_end && distance(player_.pos(), start) < near) return !stopped_by_.empty();
      if (!stopped_by_.empty() || (is_at_end && !way->door)) return true;
      if (is_one_turned(hand_, shut)) continue;
      if (is_at_end) door_ = way->door;
      if (door_ && !opens_before_them()) return true;
    }
    return true;
  }
  // Such as a stem, and not what somebody has to know of.
  bool is_obstacle(const std::string& stopped_by) const {
    const auto tells_of = [&](const char* words) { return contains(stopped_by, words); };
    return !tells_of("\"") && !tells_of("wound") && !tells_of("lack of air") && player_.health() >= health_;
  }
  // False when something has stopped them, or the land isn't as it was.
  bool follow_stages(const Way& way) {
    constexpr int most_misses = 3;
    constexpr double stage = 30;
    double gone = 0;
    Vec from = player_.pos();
    const Vec* begin = way.places.data();
    for (const Vec& place : way.places) {
      gone += distance(std::exchange(from, place), place);
      if (gone < stage && &place != &way.places.back()) continue;
      gone = 0;
      const auto is_there = [&](Vec feet) {  // leaves may have fallen under it
        return std::hypot(feet.x - place.x, feet.z - place.z) < near && std::abs(feet.y - place.y) < one_step;
      };
      stopped_by_ = engine::walk_to(hand_, place, is_there, {}, health_).stopped_by;
      const bool is_stopped = !stopped_by_.empty();
      if (is_stopped && (!is_obstacle(stopped_by_) || misses_++ == most_misses)) return false;
      stopped_by_.clear();
      if (is_stopped || !is_there(player_.pos())) {
        const auto off = [&](Vec feet) { return distance(feet, player_.pos()); };
        for (const Vec *next = std::min_element(begin, &place, [&](Vec a, Vec b) { return off(a) < off(b); });
             next < &place;)
          shut_.insert(node_at(*++next + Vec{0, 0.1, 0}));
        return false;
      }
      begin = &place + 1;
    }
    return true;
  }
  // Which bars the way there, and may open when one steps onto its plate.
  void go_to_door() {
    const auto is_there = [this](Vec feet) {
      return std::hypot(feet.x - place_.x, feet.z - place_.z) < 1.5 && std::abs(feet.y + 0.5 - place_.y) < 2;
    };
    const auto door = door_on_way(player_, place_ - Vec{0, 0.5, 0}, is_there, longest_);
    if (!door) return;
    door_ = door->node;
    if (opens_before_them()) go_to_storey();
  }
  bool opens_before_them() {
    if (has_tried_door_ || player_.parent()) return false;
    has_tried_door_ = true;
    const Doors shut{{*door_, node_name(*door_)}};
    approach(hand_, pointed_node(*door_, *door_));
    if (!is_one_turned(hand_, shut)) return false;
    door_.reset();
    return true;
  }

  // Who names a place on the floor on which they stand, under a roof, doesn't mean the roof. False when it is no such.
  bool go_through_own_room() {
    constexpr int highest = 8;
    constexpr double as_high = 1.5, little = 8;
    const double so_many_times = is_in_cave(player_.pos()) ? 1.5 : 2;
    const Pos head = node_at(player_.eye_pos());
    bool has_roof = false;
    for (int up = 1; up <= highest; ++up) has_roof |= def_at(head.above(up)).walkable;
    if (!has_roof || has_height_ || player_.parent() || left() > in_sight) return false;
    const Vec start = player_.pos(), floor{place_.x, start.y, place_.z};
    const auto is_there = [&](Vec feet) {
      return is_at_place(player_, feet, place_) && std::abs(feet.y - start.y) < as_high;
    };
    const Way way = find_way(player_, floor, is_there);
    if (!way.arrives || length_of(way, start) > so_many_times * left() + little) return false;
    see(engine::walk_to(hand_, floor, is_there, {}, health_));
    return true;
  }

  // As far as the land between is known when one comes there; on from there to what shows next.
  void go_over_land() {
    for (double before = left() + 2 * near; left() > near / 2 && left() < before - near && goes_on();) {
      before = left();
      if (has_height_ && !player_.parent() && before < in_sight && !std::exchange(has_seen_place_, true)) {
        force_node(node_at(place_));
        if (go_whole_way(place_ - Vec{0, 0.5, 0})) return;
      }
      const bool goes_far = stays_out_ && before > stretch && !player_.parent();
      if (goes_far && go_through_known_land()) {
        if (high_step_) break;
        before = left() + 2 * near;
        continue;
      }
      const Vec goal = next_goal();
      const auto will_do = [&](Vec feet) {
        if (is_level_ && std::abs(feet.y - goal.y) > storey) return false;
        if (before <= stretch || sails()) return is_at_place(player_, feet, goal) && !is_below_land(feet);
        if (stays_out_ && !sees_daylight(node_at(feet + Vec{0, 1.1, 0}))) return false;
        return std::hypot(feet.x - goal.x, feet.z - goal.z) < about && !is_pit(player_, feet, stays_out_);
      };
      if (!stays_out_ && !is_level_ && !player_.parent() && is_in_cave(player_.pos())) {
        if (is_shut_in()) {
          go_near_in_mine();
          break;
        }
        const Way way = find_way(player_, goal, will_do);
        const bool leaves_mine = has_height_ && !is_in_cave(place_);  // and doesn't go below the house
        if ((leaves_mine || !way.arrives) && !plug_beside(way.places.back())) {
          go_before_shut_house();
          break;
        }
      }
      const bool is_close = before <= stretch && means_land();
      const bool looks_ahead = is_close || (stays_out_ && is_below_ground());
      const Way ahead = looks_ahead ? find_way(player_, goal, will_do, true) : Way();
      if (looks_ahead && ends_far_below(ahead)) {
        if (is_below_ground()) go_to_step_before(land_above(player_, place_), any_height);
        go_round_cliff();
        if (high_step_ || !goes_on() || left() < near) break;
      }
      if (is_in_halls_ && !has_height_ && !sails() && go_on_own_floor(goal, before, will_do)) continue;
      const bool ends_in_hollow = is_close && depth_of(ahead.places.back()) > storey;
      const Vec land{place_.x, land_at_place(), place_.z};
      const std::function<bool(Vec)> is_on_land = [&](Vec feet) {
        return is_taken_up() ? is_beside_on_land(feet) : will_do(feet) && std::abs(feet.y - land.y) <= about_land;
      };
      const bool is_above_hollow =
          ends_in_hollow && (is_taken_up() || find_way(player_, land, is_on_land, true).arrives);
      const std::function<bool(Vec)> ends_there = is_above_hollow ? is_on_land : will_do;
      leads_into_pit_ =
          is_above_hollow && longest_ < any_height && find_way(player_, land, is_on_land, true).ends_in_pit;
      if (leads_into_pit_) break;
      const Walk walked =
          engine::walk_to(hand_, is_above_hollow ? land : goal, ends_there, {}, health_, stays_out_, longest_);
      see(walked);
      const bool is_kept_away = !ends_there(player_.pos()) && (stopped_by_.empty() || stopped_by_ == "something");
      if (is_kept_away && !door_) door_ = door_before(player_, goal, will_do);
      if (!door_ || !opens_before_them()) continue;
      stopped_by_.clear();
      way_round_ = 0;
      before = left() + 2 * near;
    }
  }

  // By the best way through all the land that is known, and on from where that ends. False when there is none.
  bool go_through_known_land() {
    constexpr int far = 112;
    constexpr double as_high = 5, so_many_times = 2.5, little = 60;
    const Vec start = player_.pos();
    load_land(node_at(start), far);
    const double land = has_height_ && !is_in_cave(place_) ? place_.y : land_at_place();  // not below a bridge
    const Way way = find_way_over_land(
        player_, {place_.x, any_height, place_.z},
        [&](Vec feet) {
          return std::hypot(feet.x - place_.x, feet.z - place_.z) < about && std::abs(feet.y - land) < as_high &&
                 sees_daylight(node_at(feet + Vec{0, 1.1, 0}));
        },
        shut_);
    const Vec above = land_above(player_, place_);
    const bool is_seen = is_generated(node_at(above));
    if (way.places.empty()) return is_seen && go_to_step_before(above, any_height);
    const double length = length_of(way, start) + way.beyond;
    if (most_ == 0) most_ = so_many_times * length;
    gone_ += length_of(way, start);
    if (gone_ > most_) return false;
    // Nobody goes far round for want of a block, as on a steep mountain or at the shore of an island.
    const bool is_long = length > longest_ || (!way.arrives && length > so_many_times * left() + little);
    if (is_long && longest_ < any_height && is_seen) go_to_step_before(above, length / 2);
    if (length > longest_ || high_step_) {
      way_round_ = length;
      is_guessed_ = !way.arrives;
      return true;
    }
    follow_stages(way);
    return distance(player_.pos(), start) > about;
  }

  // Where no way leads on but over a step that is too high. What lies before that is dug away first.
  bool go_to_step_before(Vec goal, double longest) {
    const auto is_there = [&](Vec feet) { return distance(feet, goal) < 2; };
    high_step_ = high_step_before(player_, goal, is_there, longest);
    if (!high_step_) return false;
    const auto rubble = rubble_before(player_, goal, is_there);
    if (rubble && distance(player_.pos(), *rubble) < distance(player_.pos(), high_step_->before) - near)
      high_step_.reset();
    if (!high_step_) return false;
    const auto is_before = [&](Vec feet) { return distance(feet, high_step_->before) < 0.5; };
    leads_into_pit_ =
        longest_ < any_height && !is_in_cave(player_.pos()) && is_in_cave(high_step_->before) &&
        leads_down_for_good(player_, find_way(player_, high_step_->before, is_before));
    if (!leads_into_pit_) go_before(*high_step_);
    return true;
  }

  // Who has built their way up a shaft doesn't jump back down it, only as it is nearer there by air.
  bool ends_far_below(const Way& way) const { return !way.arrives && way.places.back().y < player_.pos().y - storey; }

  // Where all is halls, a place on the map is the one on the same floor, or beside what stands there, and not that on
  // the roof or in the basement. False when there is no such choice.
  bool go_on_own_floor(Vec goal, double away, const std::function<bool(Vec feet)>& will_do) {
    constexpr double as_high = 3, beside = 1.5;
    const double floor = place_.y - way_.y;  // on which one has begun
    const Way usual = find_way(player_, goal, will_do);
    if (!usual.arrives || std::abs(usual.places.back().y - floor) < storey) return false;
    const auto within = [&](double near) {
      return [=, this](Vec feet) {
        return std::abs(feet.y - floor) < as_high && std::hypot(feet.x - goal.x, feet.z - goal.z) <= near &&
               who_stands_at(player_, feet).empty();
      };
    };
    const double nearest = away > stretch ? about : near / 2, farthest = away > stretch ? about : beside;
    if (!find_way(player_, goal, within(farthest)).arrives) return false;
    const bool is_free = find_way(player_, goal, within(nearest)).arrives;
    const Walk walked =
        engine::walk_to(hand_, goal, within(is_free ? nearest : farthest), {}, health_, stays_out_, longest_);
    see(walked);
    return true;
  }

  // To the top of a cliff a way may lead up from the other side, and else a step may be missing.
  void go_round_cliff() {
    Vec land{place_.x, land_at_place(), place_.z};
    if (!means_land() || high_step_ || left() > stretch || is_in_halls_ || land.y < player_.pos().y + storey) return;
    load_land(node_at(land), 2);
    if (const auto ground = ground_under(land + Vec{0, about_land, 0}, 2 * about_land)) land.y = ground->height;
    const auto is_there = [&](Vec feet) {
      return is_taken_up() ? is_beside_on_land(feet)
                           : is_at_place(player_, feet, place_) && std::abs(feet.y - land.y) <= about_land;
    };
    if (const Way way = find_way(player_, land, is_there); way.arrives) {
      leads_into_pit_ = way.ends_in_pit && longest_ < any_height;
      if (!leads_into_pit_) see(engine::walk_to(hand_, land, is_there, {}, health_, false, longest_));
      return;
    }
    high_step_ = high_step_before(player_, land, is_there, any_height);
    if (high_step_) go_before(*high_step_);
  }

  // What has come down in the way out of a mine, also where that leads away from the place at first.
  void go_to_rubble() {
    const bool is_inside = !sees_daylight(node_at(player_.eye_pos()));
    if (!is_inside || stays_out_ || high_step_ || player_.parent() || (has_height_ && is_in_cave(place_))) return;
    rubble_ = rubble_before(player_, {place_.x, any_height, place_.z}, is_in_daylight);
    if (rubble_) go_beside(*rubble_);
  }
  bool is_below_ground() const {
    const double depth = depth_of(player_.pos());
    return !is_in_halls_ && depth > one_step && depth < same_realm && !(has_height_ && is_in_cave(place_));
  }
  void go_before(const HighStep& step) {
    const auto is_there = [&](Vec feet) { return distance(feet, step.before) < 0.5; };
    stopped_by_ = engine::walk_to(hand_, step.before, is_there, {}, health_).stopped_by;
  }
  void go_beside(Vec node) {
    const auto is_beside = [node](Vec feet) {
      return std::hypot(feet.x - node.x, feet.z - node.z) < 1.1 && std::abs(feet.y - node.y) < deepest_step;
    };
    stopped_by_ = engine::walk_to(hand_, node, is_beside, {}, health_).stopped_by;
  }

  // Of a house or cellar that is shut: one has come onto its roof.
  std::optional<Pos> door_below() const {
    constexpr double other_storey = 3;
    return std::abs(player_.pos().y + 0.5 - place_.y) < other_storey ? std::nullopt : door_to_place();
  }
  std::optional<Pos> door_to_place() const {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    if (is_in_cave(player_.pos()) && is_in_rock(player_, floor)) return {};  // no door leads there
    return door_before(player_, floor, [&](Vec feet) {
      return std::hypot(feet.x - floor.x, feet.z - floor.z) < 1.5 && std::abs(feet.y - floor.y) < 2;
    });
  }

  std::string told() {
    player_.set(stood_when_told, player_.pos());
    const std::string friend_there =
        left() < beside_friend ? who_stands_at(player_, {place_.x, player_.pos().y, place_.z}) : "";
    const bool is_beside = stopped_by_.empty() && !friend_there.empty();
    const double there = player_.parent() ? 2 * near : near;  // no mount or boat stops on the spot
    if (goes_on() && !high_step_ && !is_beside && left() > there - 0.1 && is_before_drop(player_, place_))
      stopped_by_ = "a deep drop";
    // The last steps may lead back: "walk 20" goes on from there.
    if (!door_ && stopped_by_.empty() && !player_.parent() && std::hypot(way_.x, way_.z) > near)
      hand_.turn(yaw_of(way_) * degrees, player_.look_pitch() * degrees);
    const bool is_off = has_height_ && !player_.parent() && std::abs(player_.pos().y + 0.5 - place_.y) > 2;
    const bool is_kept_away = goes_on() && !is_beside && (left() > there - 0.1 || is_off);
    const std::optional<Pos> barrier = door_ ? door_ : is_kept_away && !high_step_ ? obstacle() : std::nullopt;
    const std::string why =
        door_        ? told_door(*door_)
        : high_step_ ? told_high_step()
        : barrier    ? cat(called_at(*barrier), " at ", *barrier, " is in the way")
                     : "you see no way that leads nearer";
    // To open it next, or to dig it.
    const auto shows = [&] { return !player_.parent() && look_at(hand_, pointed_node(*barrier, *barrier)); };
    if (barrier && (door_ || shows())) approach(hand_, pointed_node(*barrier, *barrier));
    const std::string told = cat(where_words(player_), stopped_by_.empty() ? "" : cat("; stopped by ", stopped_by_));
    if (is_beside) return cat(told, "; ", friend_there, " stands there");
    if (way_round_ && !door_ && !high_step_) {
      player_.set(long_way_told, place_);
      return cat(told, "; the only way there ", is_guessed_ ? "may be" : "is", " about ", std::lround(way_round_),
          " long", leads_into_pit_ ? ", and none leads back" : "", ": type it again to take it");
    }
    if (leads_into_pit_) {
      player_.set(long_way_told, place_);
      return cat(told, told_pit);
    }
    if (way_round_) {
      player_.set(long_way_told, place_);
      return cat(told, "; ", why, "; the way round it ", is_guessed_ ? "may be" : "is", " about ",
          std::lround(way_round_), " long: type it again to take it");
    }
    if (left() <= there - 0.1) return door_ || (is_off && stopped_by_.empty()) ? cat(told, "; ", why) : told;
    return cat(told, "; ", std::lround(left()), " left", door_ || stopped_by_.empty() ? cat(": ", why) : "");
  }

  // Such as the plug with which one has closed a tunnel for the night, the fence of a yard, or a step without the one
  // before it.
  std::optional<Pos> thin_wall_ahead() const {
    constexpr int farthest = 8, thickest = 3;
    const Vec here = player_.pos(), left = place_ - here, step{0, 1, 0};
    const Vec ahead =
        std::abs(left.x) > std::abs(left.z) ? Vec{std::copysign(1, left.x), 0, 0} : Vec{0, 0, std::copysign(1, left.z)};
    const Vec feet{std::round(here.x), here.y, std::round(here.z)};
    const auto is_room = [&](double up) { return has_room(player_, feet + ahead + step * up); };
    // Onto a little snow, say, but not where one's head would be in the lintel.
    const auto leads_up = [&](Vec next) {
      const auto top = ground_under(next + step, 1);
      return top && has_room(player_, {next.x, top->height, next.z}) &&
             has_room(player_, {next.x - ahead.x, top->height, next.z - ahead.z});
    };
    const bool is_high_step = !is_room(0) && !is_room(1) && (is_room(2) || is_room(3));
    if (is_high_step && std::hypot(left.x, left.z) >= 2) {
      const Pos second = node_at(feet + ahead + Vec{0, 1.1, 0});
      return def_at(second).walkable ? second : second.above();  // some of it may be dug away already
    }
    for (const Vec way : {ahead, ahead + step}) {  // or up the stairs
      std::optional<Pos> wall;
      for (int i = 1, thick = 0; i <= farthest && thick <= thickest; ++i) {
        const Vec next = feet + way * i;
        const bool is_open = has_room(player_, next) || leads_up(next);
        if (is_open && wall) return wall;
        if (is_open) continue;
        if (!wall) wall = node_before(player_, next);
        ++thick;
      }
      if (!leads_higher()) break;
    }
    return {};
  }
  bool leads_higher() const {
    const Vec here = player_.pos();
    return has_height_ ? place_.y > here.y + 1 : depth_of(here) > 2;
  }
  // Over a ladder, where the way goes on above or beside it.
  std::optional<Pos> ceiling() const {
    constexpr int thickest = 3;
    constexpr Vec ways[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const Vec here = player_.pos(), feet{std::round(here.x), std::floor(here.y) + 0.5, std::round(here.z)};
    const bool climbs = def_at(node_at(here + Vec{0, 0.1, 0})).climbable && (!has_height_ || leads_higher());
    if (!climbs || has_room(player_, feet + Vec{0, 1, 0})) return {};
    for (int up = 1; up <= thickest; ++up)
      for (const Vec way : ways)
        if (has_room(player_, feet + way + Vec{0, up, 0})) return node_before(player_, feet + Vec{0, 1, 0});
    return {};
  }

  std::string told_high_step() const {
    const Vec before = high_step_->before;
    const Pos feet = node_at(before + Vec{0, 0.1, 0});
    const bool is_rung = def_at(high_step_->node).climbable;
    const long up = is_rung ? high_step_->node.y - feet.y : std::lround(high_step_->node.y + 0.5 - before.y);
    const long missing = std::max(1L, up - 1);  // one jumps up the last one
    if (def_at(feet).climbable) return cat("the ladder ends at ", feet, ", ", missing, " too low");
    return cat("the step onto ", called_at(high_step_->node), " at ", high_step_->node, " is too high; place ",
        missing > 1 ? cat(missing, " blocks") : "a block", " before it, at ", feet,
        def_at(feet).buildable_to ? "" : cat(", once ", called_at(feet), " is gone from there"),
        ": turn down 90, and keys jump place builds under you");
  }

  // One has come up to it: other lava bars no way.
  std::optional<Pos> harm_ahead(Vec goal, const std::function<bool(Vec feet)>& is_there) const {
    constexpr double close = 5;
    const auto harm = harm_before(player_, goal, is_there);
    return harm && distance(*harm, player_.pos()) < close ? harm : std::nullopt;
  }
  std::optional<Pos> obstacle() const {
    constexpr double in_view = 16;  // what has come down in some cave bars no tunnel
    // Who stands beside the place seeks no way that leads over or below it.
    constexpr double beside = 2, as_high = 1.5;
    const Vec here = player_.pos(), goal = next_goal();
    const double close = left() > stretch ? about : near;
    const bool is_beside_place = left() < beside;
    const auto is_there = [&](Vec feet) {
      if (is_beside_place && std::abs(feet.y - here.y) > as_high) return false;
      return std::hypot(feet.x - goal.x, feet.z - goal.z) < close && !is_below_land(feet);
    };
    std::optional<Pos> obstacle = rubble_ ? rubble_ : ceiling();
    if (!obstacle) obstacle = rubble_before(player_, goal, is_there);
    if (obstacle && distance(*obstacle, here) > in_view) obstacle.reset();
    const bool leaves_mine = depth_of(here) > 2 && !(has_height_ && is_in_cave(place_));
    if (!obstacle) obstacle = harm_ahead(goal, is_there);
    if (!obstacle && leaves_mine && !is_in_daylight(here)) obstacle = harm_ahead(goal, is_in_daylight);
    if (!obstacle && leaves_mine && !is_in_daylight(here)) obstacle = plug_beside(here);
    if (!obstacle) obstacle = thin_wall_ahead();
    if (!obstacle && left() < in_view) obstacle = wall_before(player_, goal, is_there);
    // Such as one's own pillar, or a branch.
    if (!obstacle && is_beside_place) obstacle = node_before(player_, {place_.x, here.y, place_.z});
    return obstacle;
  }

  Hand& hand_;
  const Player player_;
  const Vec place_, way_;
  const bool has_height_;
  const double longest_, health_;
  bool is_level_, is_in_halls_, stays_out_, has_tried_door_ = false, has_seen_place_ = false;
  std::string stopped_by_;
  double way_round_ = 0;  // how long the only way is, when it was too long to be taken
  bool leads_into_pit_ = false;
  std::optional<Pos> door_, rubble_;
  std::optional<HighStep> high_step_;
  std::optional<Vec> nearest_;
  double gone_ = 0, most_ = 0;  // over the land
  bool is_guessed_ = false;     // the way round leads through unknown land
  int misses_ = 0;
  std::set<Pos> shut_;  // where a way didn't lead on, whatever it looked like
};

// One walks over the map: who names a place in a mine may come to stand above it.
std::string told_height(Player player, double wanted) {
  constexpr double same = 2, feet = 0.5;  // the roof of a low house isn't its floor
  const double up = wanted - player.pos().y;
  return std::abs(up - feet) < same
             ? ""
             : cat("; it lies ", std::lround(std::abs(up)), up < 0 ? " below" : " above", " you");
}

// Who comes back from far away, or another day, still knows where their bed stands.
std::string walk_home(Hand& hand, Vec home) {
  constexpr double near = 4;
  forget_question(hand.player(), home);
  const std::string told = Journey(hand, home, true).go();
  const bool is_there = distance(hand.player().pos(), home) < near && find_in_sight(hand.player(), "bed");
  return is_there ? walk_to(hand, "bed") : cat(told, told_height(hand.player(), home.y));
}

}  // namespace

// "walk 3 back" and "walk back 3" are one.
std::string walk(Hand& hand, Words& words) {
  const Thinking thinking;
  check_alive(hand);
  if (words.left() > 1)
    if (const auto place = read_place(hand.player(), words)) {
      const bool has_height = words.left() == 3;
      forget_question(hand.player(), place);
      const std::string told = Journey(hand, *place, has_height).go();
      return has_height ? cat(told, told_height(hand.player(), place->y)) : told;
    }
  const std::string first = words.word("NODES");
  auto nodes = read_number(first);
  auto key = key_towards(first);
  if (!nodes && !key) {
    const std::string name = words.left() ? cat(first, " ", words.rest("NAME")) : first;
    const auto home = knows_only_home(hand.player(), name);
    return home ? walk_home(hand, *home) : walk_to(hand, name);
  }
  forget_question(hand.player(), {});
  if (!nodes) nodes = words.left() ? words.number("NODES") : 1;
  else key = key_towards(words.left() ? words.word("the way") : "ahead");
  if (!(*nodes > 0 && *nodes <= 200)) refuse("NODES must be 1 to 200");
  if (!key) refuse("one walks ahead, back, left or right; turn north, say, comes first");
  if (*key == Key::up) look_up_from_goal(hand);
  const Walk done = engine::walk(hand, *nodes, *key);
  return cat(where_words(hand.player()), done.stopped_by.empty() ? "" : cat("; stopped by ", done.stopped_by));
}

std::string keys(Hand& hand, Words& words) {
  Controls controls;
  std::string names;
  while (words.left()) {
    const std::string name = words.word("KEY");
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
  hold_buttons(hand, controls);
  const bool was_seated = static_cast<bool>(hand.player().parent());
  if (was_seated && controls[Key::sneak]) hand.wait(moment);  // the boat or cart lets them go
  const bool gets_off = was_seated && !hand.player().parent();
  return cat("keys", names.empty() ? " none" : names, gets_off ? "; you get off" : "");
}

}  // namespace engine::typed
