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

// Where an animal comes that is to run that way, as far as the land and who stands there let it.
class Run {
 public:
  explicit Run(Player rider)
      : rider_(rider),
        mount_(rider.parent()),
        box_(mount_.collision_box()),
        begins_in_danger_(is_danger(mount_.pos())) {}

  // How far from the fuses it is all the while; nothing when it gets hurt, or would before it stands again.
  std::optional<double> distance_kept(double yaw, bool sets_out, const std::vector<Vec>& fuses) const {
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
      heading += std::remainder(yaw - heading, 2 * std::numbers::pi) / 2;  // it turns by half of what is left
      const Vec ahead = yaw_direction(heading);
      const double speed =
          kept * dot(Vec{moved.velocity.x, 0, moved.velocity.z}, ahead) + (sets_out && i < steps ? push : 0);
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
  double course = 0;
  bool runs = false;
  for (int i = 0; i < longest; ++i) {
    const Player rider = hand.player();
    const Object mount = rider.parent();
    const std::vector<Vec> fuses = burning_fuses(rider);
    if (!mount || nearest_fuse(fuses, rider.pos()) > safe) return;
    const Run run(rider);
    const auto before = runs ? run.distance_kept(course, true, fuses) : std::nullopt;
    runs = before.has_value();
    double best = runs ? *before + much : run.distance_kept(mount.yaw(), false, fuses).value_or(0);
    for (int way = 0; way < ways; ++way) {
      const double yaw = mount.yaw() + 2 * std::numbers::pi * way / ways;
      const auto kept = run.distance_kept(yaw, true, fuses);
      if (!kept || *kept <= best) continue;
      best = *kept;
      course = yaw;
      runs = true;
    }
    hand.turn((runs ? course : mount.yaw()) * degrees, rider.look_pitch() * degrees);
    Controls keys;
    keys.set(Key::up, runs);
    hand.keys(keys);
    hand.wait(tick);
  }
}

}  // namespace engine
