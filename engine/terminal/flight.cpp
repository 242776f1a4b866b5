#include "engine/terminal/flight.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include "engine/base/text.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/objects/body.h"
#include "engine/server/clicks.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/trail.h"

namespace engine {
namespace {

constexpr double tick = 0.1;      // seconds
constexpr double in_reach = 3.5;  // nodes; farther away the fuse of a stalker goes out

using Fuses = std::vector<Vec>;

double nearest_fuse(const Fuses& fuses, Vec place) {
  double least = 1e9;
  for (const Vec fuse : fuses) least = std::min(least, distance(fuse, place));
  return least;
}
// So far away nothing hurts any more.
double kept_from(const Fuses& fuses, Vec place) {
  constexpr double far = 8;
  return std::min(far, nearest_fuse(fuses, place));
}

// Down a steep slope an animal trots, or it would fly off.
constexpr double gallop = 9, trot = 3, stand = 0;  // nodes a second

struct Pace {
  double yaw, most_speed;
};

// Where an animal comes that is to run that way, as far as the land and who stands there let it.
class Rider {
 public:
  explicit Rider(Player rider) : rider_(rider), mount_(rider.parent()), box_(mount_.collision_box()) {}

  double yaw() const { return mount_.yaw(); }

  // How far from the fuses it is all the while; nothing when it gets hurt, or would before it stands again. Where it is
  // hurt already, it gets away soon, and not back.
  std::optional<double> distance_kept(const Pace& course, const Fuses& fuses) const {
    constexpr int steps = 12, until_it_stands = 4;
    constexpr double push = 2.1, kept = 0.7, pull = -9.8, harmless = 4.5, burning = 20;
    Vec pos = mount_.pos(), velocity = mount_.velocity();
    double heading = mount_.yaw(), top = pos.y, sum = 0;
    bool is_in_danger = is_danger(pos);
    for (int i = 0; i < steps + until_it_stands; ++i) {
      const bool swims = is_swum_in(def_at(node_at(pos + Vec{0, box_.y0, 0})));
      if (swims) velocity.y = 0;
      const Motion moved =
          move_box(box_, pos, velocity, {0, swims ? 0 : pull, 0}, tick, mount_.properties().step_height, mount_, true);
      pos = moved.pos;
      const bool was_in_danger = std::exchange(is_in_danger, is_danger(pos));
      if (top - pos.y > harmless || (is_in_danger && !was_in_danger)) return {};
      if (moved.moved.touches_ground || swims) top = pos.y;
      heading += std::remainder(course.yaw - heading, 2 * std::numbers::pi) / 2;  // it turns by half of what is left
      const Vec ahead = yaw_direction(heading);
      const double glides = kept * dot(Vec{moved.velocity.x, 0, moved.velocity.z}, ahead),
                   speed = glides + (i < steps && glides < course.most_speed ? push : 0);
      velocity = {ahead.x * speed, moved.velocity.y, ahead.z * speed};
      sum += kept_from(fuses, pos) - (is_in_danger ? burning : 0);
    }
    return sum;
  }

  Controls keys(const Pace& course) const {
    const Vec velocity = mount_.velocity();
    Controls keys;
    keys.set(Key::up, std::hypot(velocity.x, velocity.z) < course.most_speed);
    return keys;
  }

 private:
  bool is_danger(Vec pos) const { return !danger_on_mount(rider_, pos + Vec{0, box_.y0, 0}).empty(); }

  const Player rider_;
  const Object mount_;
  const Box box_;
};

using Plan = std::vector<std::optional<double>>;  // nothing: to stand

// Who runs on their own feet may also turn: out of a hollow, round a corner, past what hisses in a dead end.
class Runner {
 public:
  static constexpr int stretch = 4;  // steps in one direction

  explicit Runner(Player player) : player_(player), first_harm_(harm_of(course_of(player))) {}

  // Nothing when no way leads out of reach. It begins as they have meant to go on, as long as no other is much better.
  Plan best_way(const Fuses& fuses, const Plan& meant) const {
    constexpr int stretches = 5;
    constexpr std::size_t many = 32;
    constexpr double much = 8, finely = 2;  // who is half a node further may be past a corner
    std::vector<Branch> branches{begin()};
    for (int i = 0; i < stretches; ++i) {
      std::map<Pos, Branch> ends;
      for (const Branch& branch : branches)
        for (int side = 0; side <= sides; ++side) {
          const auto yaw = side < sides ? std::optional(2 * std::numbers::pi * side / sides) : std::nullopt;
          Branch next = branch;
          next.way.push_back(yaw);
          if (i == 0 && !meant.empty() && yaw == meant.front()) next.kept += much;
          if (!follow(next, yaw, fuses, i)) continue;
          const auto [end, is_first] = ends.try_emplace(node_at(next.at.pos * finely), next);
          if (!is_first && end->second.kept < next.kept) end->second = next;
        }
      branches.clear();
      for (const auto& [pos, branch] : ends) branches.push_back(branch);
      std::ranges::sort(branches, std::greater(), &Branch::kept);
      if (branches.size() > many) branches.resize(many);
    }
    for (Branch& branch : branches)
      if (follow(branch, {}, fuses, 0)) {
        const bool gets_out = first_harm_ == Harm::in_it && branch.harm != Harm::in_it;
        return gets_out || nearest_fuse(fuses, branch.at.pos) > in_reach ? branch.way : Plan();
      }
    return {};
  }

  bool leads_away(double yaw, const Fuses& fuses) const {
    constexpr int stretches = 3;
    Branch there = begin();
    for (int i = 0; i < stretches; ++i)
      if (!follow(there, yaw, fuses, 0)) return false;
    return nearest_fuse(fuses, there.at.pos) > in_reach;
  }

  // Or they would glide on into lava, or over an edge.
  bool can_stop() const {
    Branch here = begin();
    return follow(here, {}, {}, 0);
  }

  // They jump at steps, and keep afloat.
  Controls keys(const Course& at, std::optional<double> yaw) const {
    const ItemDef& there = def_at(node_at(at.pos));
    Controls keys;
    keys.set(Key::up, !!yaw);
    keys.set(Key::aux1, !!yaw);
    keys.set(Key::jump, is_swum_in(there) || (there.climbable && yaw));
    if (!yaw || !at.on_ground) return keys;
    const Course next = foresee(player_, at, keys, *yaw, tick);
    keys.set(
        Key::jump, std::ranges::any_of(next.moved.collisions, [](const Collision& hit) { return hit.axis != 'y'; }));
    return keys;
  }

 private:
  static constexpr int sides = 16;

  enum class Harm : std::uint8_t { none, below_rim, in_it };  // such as lava, below the edge on which they stand

  struct Branch {
    Course at{};
    Plan way{};
    double kept = 0;
    Harm harm = Harm::none;
  };
  Branch begin() const { return {.at = course_of(player_), .harm = first_harm_}; }

  // False when they would get hurt. Who is in lava already gets out of it soon, and nobody gets back in. Where they are
  // later counts more: then it blows up.
  bool follow(Branch& branch, std::optional<double> yaw, const Fuses& fuses, int weight) const {
    constexpr double burning = 80, leaning_over = 10;  // so much worse is a step there
    for (int i = 0; i < stretch; ++i) {
      Course& at = branch.at;
      const double top = std::max(at.fall_top, at.pos.y);
      at = foresee(player_, at, keys(at, yaw), yaw.value_or(0), tick);
      if (top - at.pos.y > deepest_step && !is_swum_in(def_at(node_at(at.pos)))) return false;
      const Harm harm = harm_of(at);
      if (harm > branch.harm) return false;
      if (at.on_ground) branch.harm = harm;
      branch.kept += kept_from(fuses, at.pos) * (1 + weight);
      if (branch.harm != Harm::none) branch.kept -= branch.harm == Harm::in_it ? burning : leaning_over;
    }
    const Course& end = branch.at;
    if (end.on_ground) return true;
    const auto ground = ground_under(end.pos, deepest_step - std::max(0.0, end.fall_top - end.pos.y));
    return ground && (branch.harm == Harm::in_it || harm_at(player_, {end.pos.x, ground->height, end.pos.z}).empty());
  }
  Harm harm_of(const Course& at) const {
    constexpr double sunk = 0.2;  // who bobs on lava comes out of it for a moment
    if (!harm_at(player_, at.pos).empty()) return Harm::in_it;
    if (harm_at(player_, at.pos - Vec{0, sunk, 0}).empty()) return Harm::none;
    return at.on_ground ? Harm::below_rim : Harm::in_it;
  }

  const Player player_;
  const Harm first_harm_;
};

void ride_on(Hand& hand, Pace& course, const Fuses& fuses) {
  constexpr int ways = 16;     // to all sides
  constexpr double much = 40;  // better, or they would turn to and fro until it is too late
  const Rider rider(hand.player());
  const auto before = course.most_speed > stand ? rider.distance_kept(course, fuses) : std::nullopt;
  if (!before) course = {rider.yaw(), stand};
  double best = before ? *before + much : rider.distance_kept(course, fuses).value_or(0);
  for (int way = 0; way < ways; ++way)
    for (const double speed : {gallop, trot}) {
      const Pace other{rider.yaw() + 2 * std::numbers::pi * way / ways, speed};
      const auto kept = rider.distance_kept(other, fuses);
      if (!kept || *kept <= best) continue;
      best = *kept;
      course = other;
    }
  hand.turn(course.yaw * degrees, hand.player().look_pitch() * degrees);
  hand.keys(rider.keys(course));
  hand.wait(tick);
}

// False when nothing gets them farther away. Who is under way goes on as they have meant to until they can stop there.
bool run_on(Hand& hand, Plan& plan, const Fuses& fuses) {
  const Runner runner(hand.player());
  if (Plan better = runner.best_way(fuses, plan); !better.empty()) plan = std::move(better);
  else if (runner.can_stop()) plan.clear();
  if (plan.empty() || !plan.front()) return false;
  const double yaw = *plan.front();
  plan.erase(plan.begin());
  for (int i = 0; i < Runner::stretch && hand.player().health() > 0; ++i) {
    hand.turn(yaw * degrees, hand.player().look_pitch() * degrees);
    hand.keys(runner.keys(course_of(hand.player()), yaw));
    hand.wait(tick);
  }
  return true;
}

// Those that still live, each by its last hiss; not what burns down by itself, such as a charge.
std::vector<BurningFuse> hissing_creatures(Player player) {
  std::map<std::uint64_t, BurningFuse> all;
  for (const BurningFuse& fuse : fuses_heard_by(player))
    if (fuse.source && is_creature(fuse.source) && !fuse.source.is_player())
      if (const auto [known, is_first] = all.try_emplace(fuse.source.id(), fuse); !is_first)
        known->second.seconds = std::min(known->second.seconds, fuse.seconds);
  std::vector<BurningFuse> creatures;
  for (const auto& [id, fuse] : all) creatures.push_back(fuse);
  return creatures;
}

constexpr double fuse_of_creature = 1.5;  // seconds

// How many blows it takes before it blows up; nothing when it takes too long.
std::optional<int> blows_in_time(Object creature, const ToolCaps& weapon, double left) {
  constexpr double first = 0.2, held_up = 0.3, numb = 0.6;  // seconds; until the first blow, by each, and after it
  double damage = 0;
  for (const DamageGroup& group : weapon.damage) damage += group.amount * creature.armor()[group.name] / 100;
  if (damage <= 0) return {};
  const double more = std::ceil(health_of(creature) / damage) - 1;
  if (first + more * (std::max(numb, double{weapon.interval}) - held_up) > left) return {};
  return static_cast<int>(more) + 1;
}

}  // namespace

// Nothing to who has several near, as another blows up while they strike one, nor to who strikes already.
void tell_defence(Player player, Object creature) {
  constexpr double near = 12;
  if (!creature || health_of(creature) <= 0 || distance(creature.pos(), player.pos()) > near || is_numb(creature))
    return;
  const auto is_like_it = [&](Object other) {
    return other != creature && is_creature(other) && health_of(other) > 0 && called(other) == called(creature);
  };
  if (std::ranges::any_of(objects_near(player.pos(), near), is_like_it)) return;
  double burnt = fuse_of_creature;
  for (const BurningFuse& fuse : hissing_creatures(player))
    if (fuse.source == creature) burnt = fuse.seconds;
  const std::string name = called(creature);
  const bool is_lit = distance(player.pos(), creature.pos()) <= in_reach && burnt < fuse_of_creature;
  const double left = fuse_of_creature - (is_lit ? burnt : 0);
  const auto tell = [&](const std::string& weapon, int blows) {
    notice(player,
        cat(name, " stands in the way: ", is_lit ? "" : "wait until it hisses beside you, and ", weapon, "hit ",
            lower(name), " kills it before it blows up", blows > 1 ? cat(", with ", blows, " blows") : ""));
  };
  if (const auto blows = blows_in_time(creature, caps_of(player), left)) return tell("", *blows);
  for (const ItemStack& stack : player.inventory().list("main"))
    if (const auto blows = stack.empty() ? std::nullopt : blows_in_time(creature, stack.tool_caps(), left))
      return tell(cat("slot ", lower(called(stack.name)), "; "), *blows);
  notice(player, cat(name, " stands in the way: a wall between you puts out its fuse"));
}

Object fuse_on_way(Player player, std::span<const Vec> way) {
  constexpr double past = 2;
  const std::vector<BurningFuse> creatures = hissing_creatures(player);
  Vec feet = player.pos();
  for (const Vec place : way)
    while (!creatures.empty() && feet != place) {
      const Vec left = place - feet;
      feet = length(left) > 1 ? feet + normalize(left) : place;
      for (const BurningFuse& fuse : creatures)
        if (distance(feet, fuse.place) < past) return fuse.source;
    }
  return {};
}

void tell_defence_in_dead_end(Player player) {
  if (player.health() <= 0) return;
  for (const BurningFuse& fuse : hissing_creatures(player)) {
    if (distance(player.pos(), fuse.place) > in_reach || !can_see(player, pointed_object(fuse.source))) continue;
    if (player.parent() || Runner(player).best_way(burning_fuses(player), {}).empty())
      tell_defence(player, fuse.source);
    return;
  }
}

bool is_held_up_beside_fuse(Player player, double yaw) {
  constexpr double ahead = 0.3;  // a cosine
  const Fuses fuses = burning_fuses(player);
  if (player.parent() || nearest_fuse(fuses, player.pos()) > in_reach) return false;
  const auto is_sought = [&](Vec fuse) { return dot(normalize(fuse - player.pos()), yaw_direction(yaw)) > ahead; };
  return std::ranges::none_of(fuses, is_sought) && !Runner(player).leads_away(yaw, fuses);
}

void run_from_fuses(Hand& hand) {
  constexpr int longest = 30, until_at_rest = 5;  // steps
  constexpr double safe = 6, at_rest = 0.1;
  const bool rides = !!hand.player().parent();
  const auto is_beside_fuse = [&] {
    const Player player = hand.player();
    return player.health() > 0 && !!player.parent() == rides &&
           nearest_fuse(burning_fuses(player), player.pos()) <= safe;
  };
  const auto must_run_on = [&] {
    const Player player = hand.player();
    return is_beside_fuse() || (!rides && player.health() > 0 && !player.parent() && !Runner(player).can_stop());
  };
  Pace course{0, stand};
  Plan plan;
  for (int i = 0; i < longest && must_run_on(); ++i) {
    const Fuses fuses = burning_fuses(hand.player());
    if (rides) ride_on(hand, course, fuses);
    else if (!run_on(hand, plan, fuses)) break;
  }
  const auto glides = [&] { return std::hypot(hand.player().velocity().x, hand.player().velocity().z) > at_rest; };
  for (int i = 0; i < until_at_rest && !rides && glides() && !is_beside_fuse(); ++i) {
    hand.keys({});
    hand.wait(tick);
  }
}

}  // namespace engine
