// idle.cpp: what mobs do when nothing happens: they stand about, wander, and run until they feel safe.
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double circle = 2 * M_PI;

bool happens(double chance) { return random_real() < chance; }
void turn_about(Mob& mob, double most, double delay) { mob.turn_by(random_real(-most, most), delay); }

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
std::optional<Pos> find_land(Mob& mob) {
  const Vec pos = mob.object.pos();
  const int highest = node_at(pos).y;
  for (const double around : {5, 10}) {
    const Vec low = pos - Vec{around, 0.5, around}, high = pos + Vec{around, 1, around};
    std::vector<Pos> land = find_nodes_under_air(node_at(low), node_at(high), {"group:solid"});
    std::erase_if(land, [&](Pos pos) { return pos.y > highest || mob.is_node_dangerous(node_name(pos)); });
    if (!land.empty()) return land[static_cast<std::size_t>(random_int(1, static_cast<int>(land.size()))) - 1];
  }
  return {};
}

bool stands_in_danger(Mob& mob) {
  return is_hazard(mob, mob.standing_in) || (!mob.fly && is_hazard(mob, mob.standing_on));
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

// Beyond the land in which it can move it would stand for ever.
bool turn_back(Mob& mob) {
  if (mob.state != "walk" && mob.state != "runaway") return false;
  const Player player = mob.turns_back_to();
  if (!player || dot(mob.acc, player.pos() - mob.object.pos()) >= 0) return false;
  mob.stand();
  turn_to(mob, player.pos(), 4);
  return true;
}

void look_about(Mob& mob, bool awake) {
  if (awake && mob.look_at_players)
    for (const Object other : objects_near(mob.object.pos(), 3))
      if (other.is_player()) return turn_to(mob, other.pos(), 10);
  if (const auto home = home_of(mob); home && happens(0.3)) turn_to(mob, *home, 8);
  else turn_about(mob, circle / 8, 10);
}

}  // namespace

void Mob::env_danger_movement_checks(bool awake) {
  if (!awake || turn_back(*this)) return;
  for (const Name other : {Name("gowp"), Name("attack"), Name("stand"), Name("runaway")})
    if (state == other) return;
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
  if (faces_wall(*this)) {
    log_movement(*this, " facing a wall, turning.");
    turn_about(*this, circle / 2, 6);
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
  if (following || facing_fence || random_int(1, 100) > walk_chance) return;
  if (!is_at_cliff_or_danger().empty()) return turn_about(*this, circle / 4, 10);
  set_speed(walk_velocity);
  state = "walk";
  set_animation("walk");
}

void Mob::do_states_runaway() {
  if (++runaway_timer > 5 || !is_at_cliff_or_danger().empty()) {
    runaway_timer = 0;
    stand();
    turn_by(random_real(circle / 4, circle * 3 / 4), 8);
  } else {
    set_speed(run_velocity);
    set_animation("run");
  }
}

}  // namespace tarnwick::kyr_mobs
