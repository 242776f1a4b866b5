// movement.cpp: mobs judge the ground before them and move of their own accord.
#include "engine/client/seen.h"
#include "kyr_mobs/chasing.h"
#include "kyr_mobs/flying.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double once_in_seconds = 4;  // herds are looked after, by whichever mob's turn it is
constexpr double fled_already = 3;     // of the five seconds that fleeing lasts
constexpr int jumps_at_walls = 4;
constexpr double beside_leader = 3;  // nodes
constexpr Vec down{0, -1, 0};

struct State {
  bool logs = settings().flag("kyr_logging_mobs_movement", false);
  double since_herding = 0;
  std::map<std::string, std::vector<Vec>> ways;  // of players who lead animals: where they were, the latest last
};
PerGame<State> shared;

// The place right before its feet: where it looks, or where it slides along the wall there.
Vec before_feet(const Mob& mob) {
  const Vec feet = feet_of(mob) + Vec{0, 0.1, 0}, ahead = front_reach(mob);
  if (!is_solid(node_at(feet + ahead))) return feet + ahead;
  const bool is_along_z = is_solid(node_at(feet + Vec{ahead.x, 0, 0}));
  return feet + normalize(is_along_z ? Vec{0, 0, ahead.z} : Vec{ahead.x, 0, 0}) * length(ahead);
}

bool is_feared(Mob& mob, Object other) {
  const bool is_player = other.is_player();
  if (is_player && (invis().contains(other.name()) || other.name() == mob.owner || !mob.object_in_range(other)))
    return false;
  const Name name = is_player ? Name("player") : other.entity_name();
  return !name.empty() && name != mob.name && is_among(name, mob.runaway_from);
}

bool is_fence(const ItemDef& node) { return node.groups["fence"] || node.groups["fence_gate"] || node.groups["wall"]; }

// In its fall from one ledge it would miss the next, and come down deeper than it can bear.
bool flies_past_ledge(const Mob& mob) {
  const Vec ahead = before_feet(mob);
  const double deepest = mob.old_y + mob.collisionbox.y0 - safe_fall - 0.1;
  return mob.object.velocity().y < 0 && ahead.y > deepest && !ground_below(ahead, ahead.y - deepest);
}

bool is_over_fire(Mob& mob, Vec place) {
  constexpr double far_down = 32;
  const std::optional<Pos> ground = ground_below(place, far_down);
  return ground && mob.is_node_dangerous(node_name(*ground));
}

// As from a step beside a lake of lava, at a run, or when it hops beside a fire.
bool flies_into_fire(Mob& mob) {
  constexpr double soon = 0.2, near = 0.5;  // seconds, nodes
  const Vec v = mob.object.velocity(), way{v.x, 0, v.z}, feet = feet_of(mob) + Vec{0, 0.1, 0};
  if (mob.fly || way == Vec{0, 0, 0}) return false;
  return !is_unharmed(mob, feet, feet + normalize(way) * near) ||
         (is_over_fire(mob, feet + way * soon) && !is_over_fire(mob, feet));
}

// An npc that was told to follow comes along with its owner, all others with the nearest who holds what they like.
bool leads(Mob& mob, Player player) {
  if (!player || player.health() <= 0 || !mob.object_in_range(player) || invis().contains(player.name())) return false;
  if (mob.type == "npc" && mob.order == "follow" && !mob.owner.empty()) return player.name() == mob.owner;
  return !mob.horny && mob.follow_holding(player);
}

// Its owner went too fast for it, or past what it can't cross.
bool loses(Mob& mob, Player leader) {
  return leader && leader.name() == mob.owner && leader.health() > 0 && !mob.object_in_range(leader) &&
         mob.follow_holding(leader);
}

void choose_leader(Mob& mob) {
  const bool is_busy = mob.state == "attack" || mob.state == "runaway" || mob.order == "sit";
  if (!is_busy && loses(mob, mob.following)) Player(mob.following).get(engine::strayed_pets).push_back(mob.object);
  if (is_busy || !leads(mob, mob.following)) mob.following = {};
  if (is_busy || mob.following) return;
  mob.following = nearest_player(mob.object.pos(), [&mob](Player player) { return leads(mob, player); });
  if (mob.following) std::erase(Player(mob.following).get(engine::strayed_pets), mob.object);
}

void remember_way(Player leader) {
  constexpr double stride = 0.5, leap = 3;
  constexpr std::size_t longest = 40;
  std::vector<Vec>& way = shared->ways[leader.name()];
  const Vec pos = leader.pos();
  const double gone = way.empty() ? stride : distance(way.back(), pos);
  if (gone < stride) return;
  if (gone > leap) way.clear();
  if (way.size() == longest) way.erase(way.begin());
  way.push_back(pos);
}

// Straight to its leader; where something is between them, the way that the leader went: round a corner, and through
// the middle of a door or a gate.
Vec next_place(Mob& mob) {
  constexpr double near = 0.7, step = 1.5;
  const Vec goal = mob.following.pos(), feet = feet_of(mob);
  const Box body = body_of(mob);
  const Vec end = goal - normalize(goal - feet) * std::min(distance(feet, goal), beside_leader);
  if (leads_to(feet, goal, body) && is_unharmed(mob, feet, end)) return goal;
  const std::vector<Vec>& way = shared->ways[Player(mob.following).name()];
  const auto is_there = [feet](Vec place) {
    return std::hypot(place.x - feet.x, place.z - feet.z) < near && std::abs(place.y - feet.y) < step;
  };
  if (const auto here = std::find_if(way.rbegin(), way.rend(), is_there); here != way.rend())
    return here == way.rbegin() ? goal : *std::prev(here);
  const auto seen = std::find_if(way.rbegin(), way.rend(), [&](Vec place) {
    return leads_to(feet, place, body) && is_unharmed(mob, feet, place);
  });
  if (seen != way.rend()) return *seen;
  const std::optional<Vec> round = way_round_harm(mob, end);
  return round ? *round : next_to_leader(mob);
}

// Below a pier the water reaches up to the planks.
bool is_without_air(Vec place) {
  Pos pos = node_at(place);
  if (!group(node_name(pos), "water")) return false;
  while (group(node_name(pos), "water")) pos = pos.above();
  return is_solid(pos);
}

bool is_open_entrance(Pos pos) {
  const ItemDef& node = def_at(pos);
  return node.groups["door"] ? meta(pos).whole("is_open") == 1 : node.groups["fence_gate"] && !node.walkable;
}

// How near it comes: right up to its leader while it is in a door or gate or has one before it, so that one can lead it
// into a small pen and shut the gate behind it.
double comes_within(const Mob& mob, Vec next) {
  constexpr double close = 1, step = 0.2;
  const Vec feet = feet_of(mob) + Vec{0, 0.1, 0}, way = next - mob.object.pos(), ahead = normalize({way.x, 0, way.z});
  for (double at = -step; at < std::hypot(way.x, way.z); at += step)
    if (is_open_entrance(node_at(feet + ahead * at))) return close;
  return beside_leader;
}

// An open door leaves less room than a node is wide, a gate hardly more than a cow: who is led through one makes itself
// as slim as its leader.
void fit_through_entrance(Mob& mob) {
  constexpr double slim = 0.3, widest = 0.5;
  const double side = mob.collisionbox.x1;
  if (side <= slim || side > widest) return;
  const std::optional<Pos> nearest =
      mob.following ? find_node_near(mob.object.pos(), 1.5, {"group:door", "group:fence_gate"}, true) : std::nullopt;
  const bool is_there = nearest && is_open_entrance(*nearest);
  Box box = mob.object.collision_box();
  const double wanted = is_there ? slim : side;
  if (box.x1 == wanted) return;
  box = {-wanted, box.y0, -wanted, wanted, box.y1, wanted};
  if (!is_there && !has_place(feet_of(mob), {box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1})) return;
  mob.object.change_properties([&box](Properties& p) { p.collision_box = box; });
}

}  // namespace

// Its body overlaps where it was a step before, so nothing fits between.
bool leads_to(Vec from, Vec to, const Box& body) {
  const double far = distance(from, to), step = body.x1 - body.x0;
  for (double at = 0; at < far; at += step)
    if (!has_place(from + (to - from) * (at / far), body)) return false;
  return true;
}

void log_movement(const Mob& mob, std::string_view what) {
  if (shared->logs) log_action("[kyr_mobs] ", mob.name, what);
}

bool is_solid(Pos pos) {
  const ItemDef* def = find_item(node_name(pos));
  return !def || def->walkable;
}

// A ladder or an open trapdoor on the wall of a shaft is no floor.
static bool is_floor(Pos pos, const ItemDef& node) {
  if (!node.walkable || node.collision_box.kind == Boxes::regular) return node.walkable;
  return std::ranges::any_of(node_boxes(pos), [](const Box& box) {
    return box.x0 <= 0 && box.x1 >= 0 && box.z0 <= 0 && box.z1 >= 0;
  });
}

std::optional<Pos> ground_below(Vec from, double depth) {
  const auto ends_fall = [](Pos pos) {
    const ItemDef& node = def_at(pos);
    const bool is_known = node.name != "ignore";
    return !is_known || is_floor(pos, node) || node.liquid != Liquid::none || node.damage_per_second > 0 ||
           node.groups["fire"];
  };
  for (Pos pos = node_at(from); pos.y + 0.5 > from.y - depth; pos = pos.below())
    if (ends_fall(pos)) return pos;
  return {};
}

void Mob::stand() {
  set_speed(0);
  state = "stand";
  set_animation("stand");
}

bool Mob::is_node_dangerous(Name node) {
  const ItemDef* def = find_item(node);
  return def && ((lava_damage > 0 && group(node, "lava")) || (fire_damage > 0 && group(node, "fire")) ||
                    def->damage_per_second > 0);
}
bool Mob::is_node_waterhazard(Name node) {
  const ItemDef* def = find_item(node);
  return def && group(node, "water") &&
         (water_damage > 0 || (!breathes_in_water && breath_max != -1 && def->drowning > 0));
}

bool is_open(Vec from, Vec to) {
  const auto blocks = [](const Hit& hit) { return def_at(hit.what.under).walkable; };
  return std::ranges::none_of(cast_ray(from, to, false), blocks);
}

bool Mob::target_visible(Vec origin) {
  const std::optional<Vec> target = attack.find_pos();
  if (!target) return false;
  const Vec eye = origin + Vec{0, head_eye_height, 0};
  const auto sees = [&eye](Vec point) { return is_open(eye, point); };
  return sees(*target + Vec{0, collisionbox.y1, 0}) ||
         sees(*target + Vec{0, attack.is_player() ? 0 : collisionbox.y0, 0}) ||
         is_open(eyes_of(object), eyes_of(attack));
}

// A chain, a stalk of bamboo or a lantern.
static bool is_thin(Pos pos) {
  constexpr double widest = 0.5;
  const Groups& groups = def_at(pos).groups;
  if (is_fence(def_at(pos)) || groups["pane"]) return false;
  return std::ranges::all_of(node_boxes(pos), [](const Box& box) {
    return box.x1 - box.x0 <= widest && box.z1 - box.z0 <= widest;
  });
}

bool hides(Pos pos) { return is_solid(pos) && !def_at(pos).climbable && !is_open_entrance(pos) && !is_thin(pos); }

// It looks through what it could walk through, and past a fence on which somebody leans on its own side.
bool Mob::can_see(Vec from, Vec to) {
  return line_of_sight(from, to) || std::ranges::none_of(cast_ray(from, to, false), [](const Hit& hit) {
    return hides(hit.what.under);
  });
}

bool Mob::can_jump_cliff() {
  const Vec pos = object.pos() + down * 0.5, ahead = front_reach(*this);
  const auto is_ground = [&](double reaches) {
    const ItemDef& node = node_ok(pos + ahead * reaches, "air");
    return node.walkable && !is_fence(node);
  };
  const auto can_land = [&](double reaches) {  // where no wall stands
    return is_ground(reaches) && leads_to(feet_of(*this), feet_of(*this) + ahead * reaches, body_of(*this));
  };
  const bool has_way = state == "attack" && path.following;  // over a bridge, from which it would leap
  const auto is_over_harm = [&] {
    const std::optional<Pos> ground = ground_below(pos + ahead, safe_fall);
    return ground && is_hazard(*this, node_name(*ground));
  };
  // A leap leads farther than the gap is wide, perhaps into a fire behind it, and seldom straight there: walls turn it
  // aside, and so does who is led elsewhere meanwhile.
  const auto leads_into_fire = [&] {
    constexpr int longest_leap = 8;
    constexpr double aside = 0.5;  // up to 60 degrees
    for (int x = -longest_leap; x <= longest_leap; ++x)
      for (int z = -longest_leap; z <= longest_leap; ++z) {
        const Vec way{static_cast<double>(x), 0, static_cast<double>(z)};
        const double far = length(way);
        if (far > longest_leap || dot(way, normalize(ahead)) < aside * far) continue;
        if (is_over_fire(*this, pos + way - down)) return true;
      }
    return false;
  };
  _jumping_cliff =
      !has_way && is_ground(0) && !is_ground(0.6) && (can_land(1.6) || can_land(2.5)) &&
      ((state == "attack" && !tamed) || (!is_over_harm() && !leads_into_fire()));  // no pet, nor on a stroll
  if (_jumping_cliff) later(0.1, [](Mob& mob) { mob._jumping_cliff = false; });
  return _jumping_cliff;
}

std::string Mob::is_at_cliff_or_danger() {
  if (fear_height == 0 || _jumping_cliff || _can_jump_cliff || !object || fly) return {};
  const Vec probe = before_feet(*this);
  const std::optional<Pos> ground = ground_below(probe, probe.y - std::floor(probe.y - fear_height));
  if (!ground) return "free fall";
  const double drop = probe.y + 0.4 - ground->y;  // about 1 over level ground, and one more for each node down
  // The chance that it shies: the greater, the better it jumps, and the smaller, the deeper it is.
  const double shies = jump_height * 0.25 / (drop * drop);
  if (drop >= fear_height && random_real() < shies) {
    log_movement(*this, cat(" avoiding drop of ", drop));
    return cat("drop of ", drop);
  }
  if (is_hazard(*this, standing_in) || is_node_dangerous(standing_on)) return {};  // it walks out
  const Name node = node_name(*ground);
  return is_hazard(*this, node) ? node.str() : "";
}

Name Mob::is_at_water_danger() {
  if (fly || strolls_round(*this, standing_in) || strolls_round(*this, standing_on)) return {};
  if (!object || _jumping_cliff || _can_jump_cliff) return {};
  const std::optional<Pos> ground = ground_below(before_feet(*this), 3);
  if (!ground) return {};
  const Name node = node_name(*ground);
  return strolls_round(*this, node) ? node : Name();
}

bool Mob::stops_at_danger() {
  constexpr double far_down = 32;
  if (const double vy = object.velocity().y; vy != 0) {
    if ((fall_damage && flies_past_ledge(*this)) || flies_into_fire(*this)) object.set_velocity({0, vy, 0});
    return false;
  }
  if (!faces_harm(*this)) {
    if (!fall_damage || is_at_cliff_or_danger().empty()) return false;
    const std::optional<Pos> below = ground_below(before_feet(*this), far_down);
    if (below && group(node_name(*below), "water")) return false;
  }
  set_speed(0);
  object.set_velocity({0, 0, 0});
  return true;
}

// On a step, and no higher than it jumps.
static bool is_low_snow(Pos pos, Vec feet) {
  constexpr double highest = 1.25;
  const int layers = group(node_name(pos), "top_snow");
  return layers > 0 && pos.y - 0.5 + layers / 8.0 < feet.y + highest;
}

bool Mob::do_jump() {
  if (!jump || driver || jump_height == 0 || fly || order == "stand" || !object) return false;
  facing_fence = _jumping_cliff = false;
  Vec v = object.velocity();
  if (state != "stand" && speed() > 0.5 && v.y != 0) return false;
  const Vec pos = object.pos(), feet = pos + Vec{0, collisionbox.y0, 0};
  const Name around = node_ok(pos).name;
  const bool in_water = group(around, "water") || swims_in(*this, around);
  // In the air the node under its feet may be a fence beside which it rises: from there it would climb over it.
  if (!in_water && (v.y != 0 || !node_ok(feet + down * 0.2).walkable)) return false;

  const Vec ahead = feet + front_reach(*this) + Vec{v.x, 0, v.z} / 4;
  const double above_step = in_water ? 2.5 : 1.5;  // out of the water a jump leads half as high again
  const ItemDef &front = node_ok(ahead + Vec{0, 0.5, 0}), &over = node_ok(ahead + Vec{0, above_step, 0}, "air");
  if (front.name == "kyr_core:snow" || front.groups["carpet"]) return false;
  const Pos above = node_at(ahead + Vec{0, above_step, 0});
  const bool is_shut = over.walkable && !is_open_entrance(above) && !is_low_snow(above, feet);  // a doorstep
  if (is_shut && !(attack && state == "attack")) return false;
  if (walk_chance != 0 && !front.walkable && !_can_jump_cliff) return false;
  facing_fence = is_fence(front) || (in_water && is_fence(node_ok(ahead, "air")));  // one that swims looks over it
  // In a fight a wild one takes the risk, a way that it has found leads past it, and its rider decides for themselves.
  const bool looks_out = (state != "attack" || tamed) && state != "gowp" && !driver;
  if (facing_fence || (looks_out && (faces_harm(*this) || !is_unharmed(*this, feet, ahead)))) return false;

  v.y = jump_height + 0.3;
  if (in_water) v = {v.x * 1.2, v.y * 1.5, v.z * 1.2};
  else if (_can_jump_cliff) v = {v.x * 2.5, v.y * 1.1, v.z * 2.5};
  set_animation("jump");
  object.set_velocity(v);
  for (const double seconds : {0.1, 0.2, 0.3})
    later(seconds, [v](Mob& mob) {
      if (mob.state != "die") mob.object.set_acceleration({v.x * 2, DEFAULT_FALL_SPEED, v.z * 2});
    });
  if (jump_sound_cooloff <= 0) {
    mob_sound(&MobSounds::jump);
    jump_sound_cooloff = 0.5;
  }
  if (v.x * v.x + v.z * v.z >= 0.1) {
    _jump_count = 0;
    return true;
  }
  if (++_jump_count < jumps_at_walls) return true;
  turn_by(random_real(-M_PI, M_PI), 8);
  _jump_count = 0;
  return false;
}

bool Mob::follow_holding(Player player) {
  return !nofollow && !invis().contains(player.name()) && is_among(player.wielded().name, follow);
}

void Mob::replace_node(Vec pos) {
  if (!replace_rate || !replace_what.size() || child || object.velocity().y != 0 || random_int(1, replace_rate) != 1)
    return;
  const Replacement& chosen =
      replace_what[static_cast<std::size_t>(random_int(1, static_cast<int>(replace_what.size()))) - 1];
  const Pos at = node_at(pos + Vec{0, chosen.offset, 0});
  const Node old = get_node(at), now{chosen.with, old.byte, 0};
  if (old.name != chosen.what || (on_replace && on_replace(*this, at, old, now) == false) || !rules().griefing) return;
  later(replace_delay, [at, now, eaten = old.name](Mob& mob) {
    if (mob.health > 0 && node_name(at) == eaten) set_node(at, now);
  });
}

void Mob::check_runaway_from() {
  if (!runaway_from.size()) return;
  const Vec pos = object.pos();
  const Object threat = nearest_visible(*this, objects_near(pos, view_range), [this](Object o) {
    return is_feared(*this, o);
  });
  if (!threat) return;
  const Vec away = pos - threat.pos();
  turn_in_direction(away.x, away.z, 4);
  state = "runaway";
  runaway_timer = fled_already;
  following = {};
}

void Mob::check_follow() {
  choose_leader(*this);
  fit_through_entrance(*this);
  if (!following) return;
  remember_way(Player(following));
  const Vec place = next_place(*this), way = place - object.pos();
  const bool has_come = distance(following.pos(), object.pos()) <= comes_within(*this, place);
  if (has_come && stands_in_danger(*this)) return;  // such as on magma: it walks out first
  turn_in_direction(way.x, way.z, 2.35);
  // Its leader may stand on a pier, under which it would drown.
  const bool needs_air = !breathes_in_water && breath_max != -1;
  if (needs_air && (is_without_air(object.pos()) || is_without_air(before_feet(*this)))) {
    turn_in_direction(-way.x, -way.z, 1);
    return set_speed(follow_velocity);
  }
  const bool is_at_pier = needs_air && is_without_air(before_feet(*this) + normalize({way.x, 0, way.z}));
  if (is_at_pier) object.set_velocity({0, object.velocity().y, 0});
  if (has_come || order == "stand" || is_at_pier) {
    set_speed(0);
    return set_animation("stand");
  }
  // Round a corner it turns before it runs, and slows down before it is there, or it would run past the door.
  constexpr double stopping = 0.5;  // seconds
  const double left = std::hypot(way.x, way.z),
               ahead = dot(yaw_direction(object.yaw() + rotate), {way.x, 0, way.z}) / left;
  const double speed = std::min(follow_velocity, left / stopping);
  set_speed(place == following.pos() ? follow_velocity : speed * std::max(0.1, ahead * ahead * ahead));
  if (walk_chance != 0) set_animation("run");
}

void Mob::flop() {
  if (!fly) return;
  if (flight_check()) {
    if (state == "flop") {
      state = "stand";
      object.set_acceleration({0, 0, 0});
      object.set_velocity({0, 0, 0});  // nothing pulls a flyer down again that hopped out of the grass
      set_speed(0);
    }
    return;
  }
  if (leaves_water(*this)) return object.set_acceleration({0, 0, 0});
  state = "flop";
  object.set_acceleration({0, DEFAULT_FALL_SPEED, 0});
  const Vec below = object.pos() + Vec{0, collisionbox.y0 - 0.2, 0};
  if (node_ok(below).walkable && object.velocity().y < 0.1) {
    mob_sound(&MobSounds::flop);
    object.set_velocity({random_real(-1.5, 1.5), 6, random_real(-1.5, 1.5)});
  }
  set_animation("stand", true);
}

bool Mob::go_to_pos(Vec pos, std::optional<double> speed) {
  const Vec way = pos - object.pos();
  if (length(way) < 0.4) return true;
  if (way.y > 0.2) do_jump();
  turn_in_direction(way.x, way.z, 2);
  set_speed(speed.value_or(walk_velocity));
  set_animation(speed.value_or(walk_velocity) <= walk_velocity ? Name("walk") : Name("run"));
  return false;
}

void Mob::check_herd(double seconds) {
  if (!object || state == "attack" || !move_in_group) return;
  if ((shared->since_herding += seconds) < once_in_seconds) return;
  // All steps are equally long: after the same time it would be the same one's turn for ever.
  shared->since_herding = random_real(-1, 1);
  for (const Object other : objects_near(object.pos(), view_range)) {
    const Mob* mob = other.is(name) ? mob_of(other) : nullptr;
    if (!mob) continue;
    if (horny && mob->horny) go_to_pos(other.pos());
    else set_yaw(other.yaw(), 8);
  }
}

bool Mob::teleport(Object target) { return do_teleport && do_teleport(*this, target); }

void Mob::animate_walk_or_fly() { set_animation(flight_check() && has_animation("fly") ? Name("fly") : Name("walk")); }

}  // namespace tarnwick::kyr_mobs
