#include "engine/terminal/gallop.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include "engine/client/effects.h"
#include "engine/objects/body.h"
#include "engine/terminal/look.h"
#include "engine/terminal/trail.h"

namespace engine {
namespace {

constexpr double tick = 0.1;  // seconds

double nearest_fuse(const std::vector<Vec>& fuses, Vec place) {
  double least = 1e9;
  for (const Vec fuse : fuses) least = std::min(least, distance(fuse, place));
  return least;
}

// Down a steep slope it trots, or it would fly off.
constexpr double gallop = 9, trot = 3, stand = 0;  // nodes a second

struct Pace {
  double yaw, most_speed;
};

// Where an animal comes that is to run that way, as far as the land and who stands there let it.
class Run {
 public:
  explicit Run(Player rider)
      : rider_(rider),
        mount_(rider.parent()),
        box_(mount_.collision_box()),
        begins_in_danger_(is_danger(mount_.pos())) {}

  // How far from the fuses it is all the while; nothing when it gets hurt, or would before it stands again.
  std::optional<double> distance_kept(const Pace& course, const std::vector<Vec>& fuses) const {
    constexpr int steps = 12, until_it_stands = 4;
    constexpr double push = 2.1, kept = 0.7, pull = -9.8, far = 8, harmless = 4.5;
    Vec pos = mount_.pos(), velocity = mount_.velocity();
    double heading = mount_.yaw(), top = pos.y, sum = 0;
    for (int i = 0; i < steps + until_it_stands; ++i) {
      const bool swims = is_swum_in(def_at(node_at(pos + Vec{0, box_.y0, 0})));
      if (swims) velocity.y = 0;
      const Motion moved =
          move_box(box_, pos, velocity, {0, swims ? 0 : pull, 0}, tick, mount_.properties().step_height, mount_, true);
      pos = moved.pos;
      if (top - pos.y > harmless || (is_danger(pos) && !begins_in_danger_)) return {};
      if (moved.moved.touches_ground || swims) top = pos.y;
      heading += std::remainder(course.yaw - heading, 2 * std::numbers::pi) / 2;  // it turns by half of what is left
      const Vec ahead = yaw_direction(heading);
      const double glides = kept * dot(Vec{moved.velocity.x, 0, moved.velocity.z}, ahead),
                   speed = glides + (i < steps && glides < course.most_speed ? push : 0);
      velocity = {ahead.x * speed, moved.velocity.y, ahead.z * speed};
      sum += std::min(far, nearest_fuse(fuses, pos));
    }
    return sum;
  }

 private:
  bool is_danger(Vec pos) const { return !danger_on_mount(rider_, pos + Vec{0, box_.y0, 0}).empty(); }

  const Player rider_;
  const Object mount_;
  const Box box_;
  const bool begins_in_danger_;
};

}  // namespace

void gallop_from_fuses(Hand& hand) {
  constexpr int longest = 30, ways = 16;  // steps; to all sides
  constexpr double safe = 6, much = 40;   // better, or they would turn to and fro until it is too late
  Pace course{0, stand};
  for (int i = 0; i < longest; ++i) {
    const Player rider = hand.player();
    const Object mount = rider.parent();
    const std::vector<Vec> fuses = burning_fuses(rider);
    if (!mount || nearest_fuse(fuses, rider.pos()) > safe) return;
    const Run run(rider);
    const auto before = course.most_speed > stand ? run.distance_kept(course, fuses) : std::nullopt;
    if (!before) course = {mount.yaw(), stand};
    double best = before ? *before + much : run.distance_kept(course, fuses).value_or(0);
    for (int way = 0; way < ways; ++way)
      for (const double speed : {gallop, trot}) {
        const Pace other{mount.yaw() + 2 * std::numbers::pi * way / ways, speed};
        const auto kept = run.distance_kept(other, fuses);
        if (!kept || *kept <= best) continue;
        best = *kept;
        course = other;
      }
    const Vec velocity = mount.velocity();
    hand.turn(course.yaw * degrees, rider.look_pitch() * degrees);
    Controls keys;
    keys.set(Key::up, std::hypot(velocity.x, velocity.z) < course.most_speed);
    hand.keys(keys);
    hand.wait(tick);
  }
}

}  // namespace engine
