// idle.cpp: what mobs do when nothing happens: they stand about, wander, and run until they feel safe.
#include "engine/defs/harm.h"
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double circle = 2 * M_PI;
constexpr Field<Vec> walked_from{"kyr_mobs:walked_from"};
constexpr Field<bool> braves_thorns{"kyr_mobs:braves_thorns"};  // on its stroll

bool happens(double chance) { return random_real() < chance; }
void turn_about(Mob& mob, double most, double delay) { mob.turn_by(random_real(-most, most), delay); }

// To where it can stroll on unhurt, if its random looks find such a side.
bool turn_to_open_side(Mob& mob, double delay) {
  constexpr int looks = 8;
  constexpr double stroll = 2;  // nodes
  const Vec feet = feet_of(mob);
  double turn = 0;
  bool is_open = false;
  for (int i = 0; i < looks && !is_open; ++i) {
    turn = random_real(-circle / 2, circle / 2);
    const Vec place = feet + yaw_direction(mob.object.yaw() + turn) * stroll;
    is_open = leads_to(feet, place, body_of(mob)) && is_unharmed(mob, feet, place);
  }
  mob.turn_by(turn, delay);
  return is_open;
}

void turn_to(Mob& mob, Vec pos, double delay) {
  const Vec way = pos - mob.object.pos();
  mob.turn_in_direction(way.x, way.z, delay);
}

// Where it lives, else where it sleeps.
std::optional<Vec> home_of(const Mob& mob) { return mob._home ? mob._home : mob._bed; }

void stop_before(Mob& mob) {
  if (mob.state != "stand") mob.stand();
  turn_about(mob, circle / 4, 10);
}

// Not on a bank that is too high for it.
std::vector<Pos> land_around(Mob& mob) {
  const Vec pos = mob.object.pos();
  const Pos at = node_at(pos);
  const int highest = at.y + swims_in(mob, node_name(at.above()));  // it rises there
  for (const double around : {5, 10}) {
    const Vec low = pos - Vec{around, 0.5, around}, high = pos + Vec{around, 1, around};
    std::vector<Pos> land = find_nodes_under_air(node_at(low), node_at(high), {"group:solid"});
    std::erase_if(land, [&](Pos pos) { return pos.y > highest || mob.is_node_dangerous(node_name(pos)); });
    if (!land.empty()) return land;
  }
  return {};
}
std::optional<Pos> find_land(Mob& mob) {
  const std::vector<Pos> land = land_around(mob);
  if (land.empty()) return {};
  return land[static_cast<std::size_t>(random_int(1, static_cast<int>(land.size()))) - 1];
}

// As among bushes that prick, or on magma, it walks out.
bool is_being_hurt(const Mob& mob) {
  return std::ranges::any_of(std::array{mob.standing_in, mob.standing_on}, [](Name node) {
    const ItemDef* def = find_item(node);
    return def && def->fields[hurts_within];
  });
}

// While it turns, slides or is pushed by others it doesn't go where it looks.
void stop_drifting(Mob& mob) {
  constexpr double slow = 0.02, straight = 0.95, sliding = 0.35;  // seconds
  const Vec v = mob.object.velocity(), way{v.x, 0, v.z};
  if (mob.fly || mob.following || v.y != 0 || length(way) < slow || mob._flowing || mob._kb_turn) return;
  if (mob.state == "walk" && dot(yaw_direction(mob.object.yaw() + mob.rotate), normalize(way)) > straight) return;
  if (stands_in_danger(mob) || is_being_hurt(mob) || !leads_into_danger(mob, way * sliding)) return;
  mob.acc = {0, 0, 0};
  mob.object.set_velocity({0, 0, 0});
}

bool shies_from_harm(Mob& mob) {
  return !mob.fly && !is_being_hurt(mob) && !stands_in_danger(mob) && strolls_into_harm(mob, mob.object[braves_thorns]);
}

void walk_on(Mob& mob) {
  mob.set_speed(mob.walk_velocity);
  mob.animate_walk_or_fly();
}

bool faces_wall(const Mob& mob) {
  const Box& box = mob.collisionbox;
  const auto is_wall = [&](double side) {
    const Vec ahead = yaw_direction(mob.object.yaw() + side) * (box.x1 + 0.5);
    return node_ok(mob.object.pos() + ahead + Vec{0, box.y1 - box.y0, 0}).walkable;
  };
  return is_wall(circle / 8) && is_wall(-circle / 8);
}

// By a fence, a wall over which it looks, or a crowd: since its last look it has hardly come on.
bool is_held_up(Mob& mob) {
  constexpr double hardly = 0.3;  // of what it would walk in a second
  const Vec pos = mob.object.pos();
  const Vec* before = mob.object[walked_from];
  const bool is_there = before && std::hypot(pos.x - before->x, pos.z - before->z) < hardly * mob.walk_velocity;
  mob.object.set(walked_from, pos);
  return is_there;
}

// Beyond the land in which it can move it would stand for ever.
bool turn_back(Mob& mob) {
  if (mob.state != "walk" && mob.state != "runaway") return false;
  const Player player = mob.turns_back_to();
  if (!player || dot(mob.acc, player.pos() - mob.object.pos()) >= 0) return false;
  mob.stand();
  turn_to(mob, player.pos(), 4);
  return true;
}

// Along an edge or a fire, and not into it. In the air it only stops driving itself on.
void flee_past_danger(Mob& mob) {
  constexpr double part = circle / 12, stopping = 0.35;  // seconds
  const Vec v = mob.object.velocity();
  const double yaw = mob.object.yaw(), reach = mob.collisionbox.x1 + 0.5;
  const bool is_in_air = v.y != 0;
  if (mob.fly || !leads_into_danger(mob, yaw_direction(yaw) * reach + Vec{v.x, 0, v.z} * stopping)) {
    if (!is_in_air && mob.acc == Vec{0, 0, 0}) mob.set_speed(mob.run_velocity);
    return;
  }
  mob.set_speed(0);
  if (is_in_air) return;
  mob.object.set_velocity({0, 0, 0});
  for (const double turn : {1, -1, 2, -2, 3, -3, 4, -4, 5, -5})
    if (const double aside = yaw + turn * part; !leads_into_danger(mob, yaw_direction(aside) * reach)) {
      mob.object.set_yaw(aside);
      mob.set_yaw(aside, 1);
      return mob.set_speed(mob.run_velocity);
    }
}

void look_about(Mob& mob, bool awake) {
  if (awake && mob.look_at_players)
    for (const Object other : objects_near(mob.object.pos(), 3))
      if (other.is_player()) return turn_to(mob, other.pos(), 10);
  if (const auto home = home_of(mob); home && happens(0.3)) turn_to(mob, *home, 8);
  else turn_about(mob, circle / 8, 10);
}

}  // namespace

bool stands_in_danger(Mob& mob) {
  const auto wants_out = [&mob](Name node) { return is_hazard(mob, node) || strolls_round(mob, node); };
  return wants_out(mob.standing_in) || (!mob.fly && wants_out(mob.standing_on));
}

bool runs_out_of_fire(Mob& mob) {
  constexpr Vec a_bit{0, 0.1, 0};
  const Vec feet = feet_of(mob);
  const auto is_hot = [&mob](Vec place) { return mob.is_node_dangerous(node_name(node_at(place))); };
  if (!is_hot(feet + a_bit) && !is_hot(feet - a_bit)) return false;
  const std::vector<Pos> land = land_around(mob);
  if (land.empty()) return false;
  // The nearest, and rather a farther one than through the next fire.
  const auto effort = [&](Pos pos) {
    const Vec place{pos.x, feet.y, pos.z};
    return std::pair(!is_unharmed(mob, feet, place), distance(feet, place));
  };
  turn_to(mob, *std::ranges::min_element(land, {}, effort), 1);
  mob.set_speed(mob.run_velocity);
  mob.set_animation("run");
  return true;
}

void Mob::env_danger_movement_checks(bool awake) {
  if (!awake || turn_back(*this)) return;
  if (state == "runaway") return flee_past_danger(*this);
  if (state == "stand" || state == "walk") stop_drifting(*this);
  for (const Name other : {Name("gowp"), Name("attack"), Name("stand")})
    if (state == other) return;
  if (state == "walk" && facing_fence && !following) turn_to_open_side(*this, 2);
  if (state == "walk" && shies_from_harm(*this)) {
    object.set_velocity({0, object.velocity().y, 0});
    return stop_before(*this);
  }
  if (!is_at_water_danger().empty()) {
    log_movement(*this, " at water danger, stop and rotate?");
    if (happens(0.9)) return stop_before(*this);
  }
  if (_can_jump_cliff || is_at_cliff_or_danger().empty()) return;
  log_movement(*this, " at cliff danger, rotate");
  if (happens(0.99)) stop_before(*this);
}

void Mob::do_states_walk() {
  if (stands_in_danger(*this))
    if (const std::optional<Pos> land = find_land(*this)) {
      log_movement(*this, cat(" heading to land ", node_name(*land)));
      turn_to(*this, *land, 8);
      return walk_on(*this);
    }
  if (following || happens(0.3)) return stand();  // who is led doesn't wander on into its leader
  const bool is_stuck = is_held_up(*this);
  if (is_stuck || faces_wall(*this)) {
    log_movement(*this, " facing a wall, turning.");
    turn_to_open_side(*this, 6);
  } else if (happens(0.3)) {
    if (const auto home = home_of(*this); home && happens(0.1)) turn_to(*this, *home, 8);
    else turn_about(*this, circle / 16, 10);
  }
  walk_on(*this);
}

void Mob::do_states_stand(bool awake) {
  if (happens(0.25)) look_about(*this, awake);
  set_speed(0);
  set_animation(order == "sit" ? Name("sit") : Name("stand"));
  for (const Name stays : {Name("stand"), Name("sleep"), Name("work")})
    if (order == stays) return;
  if (!awake || walk_chance == 0) return;
  if (stands_in_danger(*this)) {
    state = "walk";
    return do_states_walk();
  }
  if (following || random_int(1, 100) > walk_chance) return;
  if (facing_fence) {
    turn_to_open_side(*this, 10);
    return;
  }
  if (!is_at_cliff_or_danger().empty()) return turn_about(*this, circle / 4, 10);
  object.fields().remove(braves_thorns.name);
  if (shies_from_harm(*this)) {
    // Nobody stays for ever within a ring of thorns. Who has a bed gets out on the way home.
    if ((happens(0.99) && turn_to_open_side(*this, 10)) || _bed) return;
    object.set(braves_thorns, true);
  }
  set_speed(walk_velocity);
  state = "walk";
  object.fields().remove(walked_from.name);
  set_animation("walk");
}

void Mob::do_states_runaway() {
  const bool is_in_air = object.velocity().y != 0;  // once it lands it turns along the danger
  if (++runaway_timer > 5 || (!is_in_air && !is_at_cliff_or_danger().empty())) {
    runaway_timer = 0;
    stand();
    turn_by(random_real(circle / 4, circle * 3 / 4), 8);
  } else {
    set_speed(run_velocity);
    set_animation("run");
  }
}

}  // namespace tarnwick::kyr_mobs
