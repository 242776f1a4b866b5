// motion.cpp: what moves a mob without its will: gravity, water, the push of others. And how it turns.
#include "kyr_armor/kyr_armor.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_mobs/parts.h"
#include "kyr_mobs/reach.h"
#include "kyr_portals/kyr_portals.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr std::size_t ENTITY_CRAMMING_MAX = 24;
constexpr double CRAMMING_DAMAGE = 3;
constexpr double circle = 2 * M_PI;
constexpr double highest_bob = 0.25;    // nodes above where it floats
constexpr double edge_of_range = 6;     // nodes, enough for the fastest to stop
constexpr double burns_others_for = 4;  // seconds
constexpr const char* upside_down_name = "Brillowmarch";

struct State {
  double active_range = settings().number("kyr_mob_active_range", 48);
};
PerGame<State> shared;

// Of those who are led through a narrow opening the first isn't pushed aside by the others, or none would get through.
bool makes_way(const Mob& mob, Object other) {
  const Mob* fellow = mob.following ? mob_of(other) : nullptr;
  if (!fellow || fellow->following != mob.following) return false;
  const Vec leader = mob.following.pos();
  return distance(mob.object.pos(), leader) < distance(other.pos(), leader);
}

double around(double angle) { return angle - circle * std::floor(angle / circle); }

}  // namespace

bool Mob::player_in_active_range() {
  const Player nearest = nearest_player(object.pos());
  return nearest && distance(object.pos(), nearest.pos()) <= shared->active_range;
}
bool Mob::is_awake() { return step_time() < awake_until || player_in_active_range(); }
void Mob::stay_awake(double seconds) { awake_until = std::max(awake_until, step_time() + to_micros(seconds)); }

// Nobody walks to where it would fall asleep.
Player Mob::turns_back_to() {
  const Player nearest = nearest_player(object.pos());
  const bool is_at_edge =
      nearest && distance(object.pos(), nearest.pos()) > std::max(0.0, shared->active_range - edge_of_range);
  return is_at_edge ? nearest : Player();
}

// One in the air goes on falling.
void Mob::check_suspend(bool awake) {
  if (awake) return;
  const bool on_ground = node_ok(object.pos() - Vec{0, 1, 0}).name != "air";
  set_animation("stand", true);
  if (on_ground || object.acceleration().y > 0) {
    object.set_acceleration({0, 0, 0});
    object.set_velocity({0, 0, 0});
  }
}

bool Mob::object_in_range(Object other) {
  const std::optional<Vec> pos = object.find_pos(), there = other.find_pos();
  if (!pos || !there) return false;
  const double factor = other.is_player() ? kyr_armor::player_view_range_factor(other, name).value_or(1) : 1;
  return factor != 0 && distance(*pos, *there) <= view_range * factor;
}

Vec Mob::collision() {
  const std::optional<Vec> pos = object.find_pos();
  Vec push{0, 0, 0};
  if (!pos) return push;
  const double width = collisionbox.x1 - collisionbox.x0 + 0.5;
  const bool burns = kyr_burning::is_burning(object);
  for (const Object other : objects_near(*pos, width)) {
    const bool is_player = other.is_player();
    if (other == object || !(is_player || other[is_mob]) || makes_way(*this, other)) continue;
    if (is_player && burns && can_strike(*this, *pos, other.pos())) kyr_burning::set_on_fire(other, burns_others_for);
    const Vec away = *pos - other.pos();
    double force = width - std::hypot(away.x, away.z);
    if (force <= 0) continue;
    force *= force * (is_player ? 2 : 1);
    push += Vec{away.x * force, 0, away.z * force};
  }
  return push;
}

void Mob::set_speed(double speed) {
  const Vec push = pushable ? collision() : Vec{0, 0, 0};
  acc = speed > 0 ? (yaw_direction(object.yaw() + rotate) * speed + push) * 0.4 : push * 0.2;
}
double Mob::speed() {
  const Vec v = object.velocity();
  return std::hypot(v.x, v.z);
}

std::optional<double> Mob::turn_by(double angle, double delay) { return set_yaw(object.yaw() + angle, delay); }
std::optional<double> Mob::turn_in_direction(double dx, double dz, double delay) {
  if (noyaw) return {};
  if (dx == 0 && dz == 0) return object.yaw() + rotate;
  const std::optional<double> yaw = set_yaw(-std::atan2(dx, dz) - rotate, delay);
  return yaw ? std::optional(*yaw + rotate) : std::nullopt;
}
std::optional<double> Mob::set_yaw(double yaw, double delay) {
  if (noyaw) return {};
  if (_kb_turn) return yaw;
  if (!object) return {};
  this->delay = delay;
  return target_yaw = around(yaw);
}

void Mob::check_smooth_rotation(double seconds) {
  if (!target_yaw) return;
  const double now = object.yaw();
  double yaw = *target_yaw;
  if (delay > 1) {
    const double steps = seconds / kyr_util::usual_step;
    yaw = around(now + (around(*target_yaw - now + M_PI) - M_PI) * std::min(1.0, steps / delay));
    delay -= steps;
  }
  if (shaking) yaw += random_real(-1, 1) / 72 * seconds;
  if (yaw != now) object.set_yaw(yaw);
  update_roll();
}

void Mob::update_roll() {
  const bool hangs = nametag == upside_down_name;
  if (!hangs && !is_Brillowmarch) return;
  const Vec rotation = object.rotation();
  object.set_rotation({rotation.x, rotation.y, hangs ? M_PI : 0});
  if (hangs == is_Brillowmarch) return;
  is_Brillowmarch = hangs;
  const auto turned = [](const Box& box) { return Box{box.x0, -box.y1, box.z0, box.x1, -box.y0, box.z1}; };
  const Box box = hangs ? collisionbox : object.collision_box();
  const Box seen = hangs ? *selectionbox : object.selection_box();
  object.set_pos(object.pos() + Vec{0, box.y0 + box.y1, 0});
  object.change_properties([&](Properties& p) {
    p.collision_box = turned(box);
    p.selection_box = turned(seen);
  });
}

// standing_in is up to a second old: behind a vine in which it sinks it flies on at once, and not down into lava.
bool Mob::flight_check() {
  const auto bears = [this](Name node) { return node == "ignore" || is_among(node, fly_in); };
  const Name now = node_ok(feet_of(*this), "ignore").name;
  return bears(standing_in) || (now == "air" && bears(now));
}

void Mob::check_entity_cramming() {
  std::vector<Mob*> crowd;
  for (const Object other : objects_near(object.pos(), 1))
    if (Mob* mob = mob_of(other); mob && mob->health > 0) crowd.push_back(mob);
  if (crowd.size() < ENTITY_CRAMMING_MAX) {
    for (Mob* mob : crowd) mob->cram = false;
    return;
  }
  std::size_t unmarked = 0;
  for (Mob* mob : crowd) {
    if (mob->cram) mob->damage_mob("cramming", CRAMMING_DAMAGE);
    else if (!child) mob->cram = ++unmarked > ENTITY_CRAMMING_MAX;
  }
}

bool Mob::falling(Vec pos, const Moved& moved) {
  if (fly && state != "die") return false;
  if (fall_speed == 0) fall_speed = DEFAULT_FALL_SPEED;
  const double vy = object.velocity().y;
  // Who sinks slowly, as a chicken does, rises no higher than others for that.
  const double weight = vy > 0 ? std::min(fall_speed, DEFAULT_FALL_SPEED) : fall_speed;
  // On the ground a small pull keeps it there without bouncing.
  Vec pull{0, vy > fall_speed ? weight * (moved.touches_ground ? 0.01 : 1) : 0, 0};
  const bool just_came = kyr_portals::nether_portal_cooloff(object);
  const Name node = just_came ? Name() : node_ok(pos).name;
  const bool in_water = group(node, "water"), in_lava = group(node, "lava");
  // The faster it rises, the weaker; one that sinks is caught with all its strength. None leaps out of the water by it,
  // also a chicken, which falls so slowly.
  const bool is_fast_enough = vy > std::sqrt(-2 * fall_speed * highest_bob);
  const Vec rise{0, is_fast_enough ? 0 : -fall_speed / (vy < 0 ? 1 : std::max(1.0, vy * vy)), 0};
  if (floats_on_lava && in_lava) pull = rise;
  const Name head = node_ok(pos + Vec{0, collisionbox.y1 - 0.25, 0}).name;
  if (floats && ((in_water && group(head, "water")) || (in_lava && swims_in(*this, head)))) pull = rise;
  object.set_acceleration(pull);
  const bool is_caught = in_water || in_lava;
  if (is_caught || just_came) old_y = pos.y;   // that was no fall
  if (vy > 0) old_y = std::min(old_y, pos.y);  // it has bounced, and falls anew from there
  if (just_came || is_caught || !fall_damage || vy != 0) return false;

  const double depth = old_y - pos.y;
  old_y = pos.y;
  if (depth <= safe_fall) return false;
  const Name ground = node_ok(pos - Vec{0, 1, 0}).name;
  if (ground == "air" || ground == "ignore") return false;
  const double damage = depth - safe_fall;
  return damage_mob("fall", damage + damage * group(ground, "fall_damage_add_percent") / 100);
}

// Who rides through a stream gets on against it, too.
static bool is_spurred_on(Player rider) { return rider && (rider.holds(Key::up) || rider.holds(Key::down)); }

void Mob::check_water_flow() {
  const Pos at = node_at(object.pos());
  const bool flows = !is_spurred_on(Player(driver)) && def_at(at).liquid == Liquid::flowing;
  const Vec flow = flows ? flow_direction(at) : Vec{0, 0, 0};
  _flowing = flow != Vec{0, 0, 0};
  if (!_flowing) return;
  object.set_acceleration({0, 0, 0});
  object.set_velocity({1.39 * flow.x, -0.22, 1.39 * flow.z});
  if (!object.properties().physical) object.change_properties([](Properties& p) { p.physical = true; });
}

}  // namespace tarnwick::kyr_mobs
