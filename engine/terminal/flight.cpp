#include "engine/terminal/flight.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include "engine/base/text.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "engine/objects/body.h"
#include "engine/objects/sight.h"
#include "engine/server/clicks.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/trail.h"
#include "engine/terminal/way.h"

namespace engine {
namespace {

constexpr double tick = 0.1;  // seconds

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

  explicit Runner(Player player, std::optional<Vec> towards = {}, std::vector<Vec> others = {})
      : player_(player), towards_(towards), others_(std::move(others)), first_harm_(harm_of(course_of(player))) {}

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

  // Whether they are out of reach before so many seconds have passed.
  bool gets_away(const Plan& plan, const Fuses& fuses, double left) const {
    constexpr double one_stretch = stretch * tick, margin = one_stretch / 2, goes_out = 3.1;
    Branch there = begin();
    for (const auto& yaw : plan) {
      left -= one_stretch;
      if (left < -margin || !follow(there, yaw, fuses, 0)) return false;
      if (nearest_fuse(fuses, there.at.pos) > goes_out) return true;
    }
    return false;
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

  // The same after one more step, with both feet on the land.
  bool can_stop_after(double yaw) const {
    Branch next = begin();
    next.at = foresee(player_, next.at, keys(next.at, yaw), yaw, tick);
    return follow(next, {}, {}, 0) && ground_under(next.at.pos, deepest_step);
  }

  // Nothing when they need none.
  std::optional<double> way_to_stop() const {
    for (int side = 0; side < sides && !can_stop(); ++side)
      if (const double yaw = 2 * std::numbers::pi * side / sides; can_run(yaw)) return yaw;
    return {};
  }

  // And stand there unharmed.
  bool can_run(double yaw) const {
    Branch there = begin();
    return follow(there, yaw, {}, 0) && follow(there, {}, {}, 0);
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
    constexpr double nearer = 6;                       // so much better is a node on their way
    const double left = left_from(branch.at.pos);
    for (int i = 0; i < stretch; ++i) {
      Course& at = branch.at;
      const double top = std::max(at.fall_top, at.pos.y);
      at = foresee(player_, at, keys(at, yaw), yaw.value_or(0), tick);
      if (top - at.pos.y > deepest_step && !is_swum_in(def_at(node_at(at.pos)))) return false;
      const Harm harm = harm_of(at);
      if (harm > branch.harm) return false;
      if (at.on_ground) branch.harm = harm;
      branch.kept += (kept_from(fuses, at.pos) - among_others(at.pos)) * (1 + weight);
      if (branch.harm != Harm::none) branch.kept -= branch.harm == Harm::in_it ? burning : leaning_over;
    }
    branch.kept += nearer * (left - left_from(branch.at.pos));
    const Course& end = branch.at;
    if (end.on_ground) return true;
    const auto ground = ground_under(end.pos, deepest_step - std::max(0.0, end.fall_top - end.pos.y));
    return ground && (branch.harm == Harm::in_it || harm_at(player_, {end.pos.x, ground->height, end.pos.z}).empty());
  }
  double among_others(Vec pos) const {
    constexpr double in_arms = 3, much = 6;  // nodes; so much worse is one nearer to them than one nearer to a fuse
    double sum = 0;
    for (const Vec other : others_) sum += much * std::max(0.0, in_arms - distance(other, pos));
    return sum;
  }
  double left_from(Vec pos) const { return towards_ ? std::hypot(towards_->x - pos.x, towards_->z - pos.z) : 0; }
  Harm harm_of(const Course& at) const {
    constexpr double sunk = 0.2;  // who bobs on lava comes out of it for a moment
    if (!harm_at(player_, at.pos).empty()) return Harm::in_it;
    if (harm_at(player_, at.pos - Vec{0, sunk, 0}).empty()) return Harm::none;
    return at.on_ground ? Harm::below_rim : Harm::in_it;
  }

  const Player player_;
  const std::optional<Vec> towards_;
  const std::vector<Vec> others_;  // into whose arms they don't want to run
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

struct Blow {
  Object target;
  Micros at;
};
constexpr Field<std::vector<Blow>> late_blows{"late_blows"};

// Also a blow in the moment of the hiss, as by who has waited for it.
double held_up(Player player, const BurningFuse& fuse) {
  const auto is_since = [&](const Blow& blow) {
    return blow.target == fuse.source && step_time() - blow.at <= to_micros(fuse.seconds);
  };
  return held_up_by_blow * static_cast<double>(std::ranges::count_if(player.get(late_blows), is_since));
}

// Those that still live, each by its last hiss, without the seconds for which blows have held it up; not what burns
// down by itself, such as a charge.
std::vector<BurningFuse> hissing_creatures(Player player) {
  std::map<std::uint64_t, BurningFuse> all;
  for (const BurningFuse& fuse : fuses_heard_by(player))
    if (fuse.source && is_creature(fuse.source) && !fuse.source.is_player())
      if (const auto [known, is_first] = all.try_emplace(fuse.source.id(), fuse); !is_first)
        known->second.seconds = std::min(known->second.seconds, fuse.seconds);
  std::vector<BurningFuse> creatures;
  for (const auto& [id, fuse] : all)
    creatures.push_back({fuse.place, fuse.source, fuse.seconds - held_up(player, fuse)});
  return creatures;
}

double seconds_left(Player player) {
  double left = 1e9;
  for (const BurningFuse& fuse : hissing_creatures(player))
    if (distance(fuse.place, player.pos()) <= in_reach)  // one that went out may soon burn again
      left = std::min(left, fuse_of_creature - (fuse.seconds < fuse_of_creature ? fuse.seconds : 0));
  return left;
}

// How many blows it takes before it blows up; nothing when it takes too long.
std::optional<int> blows_in_time(Object creature, const ToolCaps& weapon, double left) {
  constexpr double first = 0.2, numb = 0.6;  // seconds; until the first blow, and after each
  double damage = 0;
  for (const DamageGroup& group : weapon.damage) damage += group.amount * creature.armor()[group.name] / 100;
  if (damage <= 0) return {};
  const double more = std::ceil(health_of(creature) / damage) - 1;
  if (first + more * (std::max(numb, double{weapon.interval}) - held_up_by_blow) > left) return {};
  return static_cast<int>(more) + 1;
}

// A blow by who runs at a creature pushes it out of reach: then its fuse goes out, and it has to come again. So whoever
// steps back between their blows isn't blown up, whatever they strike with.
class Duel {
 public:
  Duel(Hand& hand, Object foe) : hand_(hand), player_(hand.player()), foe_(foe), slot_(player_.wield_slot()) {
    take_weapon();
  }
  ~Duel() {
    if (player_) player_.set_wield_slot(slot_);
  }
  Duel(const Duel&) = delete;
  Duel& operator=(const Duel&) = delete;

  // Until it is dead, or they can run from it before they have won; false when it gets away, or too much for them. Who
  // is needed by a friend has no time to win.
  bool fight() {
    constexpr int longest = 300, patience = 40;  // steps; it may stay where no blow reaches it
    constexpr double far = 12;
    const double least = hand_.player().health() / 2;
    const bool wins = is_soon_won();
    for (int i = 0, idle = 0; i < longest && idle < patience && foe_ && health_of(foe_) > 0; ++i, ++idle) {
      const Player player = hand_.player();
      if (player.health() <= least || distance(player.pos(), foe_.pos()) > far || hisses_another()) break;
      const bool is_called = !hurt_of_friends(player).empty();
      if (is_called && !burns_for()) break;
      if ((!wins || is_called) && blows_ > 0 && gets_away()) return true;
      if (take_step()) idle = 0;
    }
    hand_.keys({});
    if (!foe_ || health_of(foe_) > 0 || hand_.player().health() <= 0) return false;  // it may have blown up
    notice(hand_.player(),
        cat(name_, " was in the way: you have killed it with ", blows_, blows_ == 1 ? " blow" : " blows"));
    return true;
  }

  // Before its fuse has burnt down, with what lies ready.
  bool is_soon_won() const {
    return !!blows_in_time(foe_, caps_of(hand_.player()), fuse_of_creature - burns_for().value_or(0));
  }
  // Beside them, so that they have no time for this one.
  bool hisses_another() const {
    const Player player = hand_.player();
    return std::ranges::any_of(hissing_creatures(player), [&](const BurningFuse& fuse) {
      return fuse.source != foe_ && distance(fuse.place, player.pos()) <= in_reach;
    });
  }

 private:
  // True with a blow.
  bool take_step() {
    constexpr double touching = 1, at_hand = 2, near = 4.5, run_up = 2;  // nodes, and nodes a second
    constexpr double ready = 1e-6, urgent = 0.7;                         // seconds
    const Player player = hand_.player();
    const Runner runner(player);
    const Vec way = foe_.pos() - player.pos(), level{way.x, 0, way.z};
    const double away = length(way), yaw = yaw_of(normalize(level)), back = yaw + std::numbers::pi;
    const std::optional<double> burnt = burns_for();
    const bool is_ready = seconds_to_full_blow(player) < ready && !is_numb(foe_);
    const bool reaches = !is_out_of_arm(player, foe_) && can_see(player, pointed_object(foe_));
    const bool can_run = length(level) > touching && runner.can_run(yaw);
    const bool has_run_up = dot(player.velocity(), normalize(level)) > run_up;
    const bool is_urgent = burnt && fuse_of_creature - *burnt < urgent;
    const bool stays = is_soon_won();
    const bool strikes = is_ready && reaches && (stays || has_run_up || !can_run || is_urgent);
    if (strikes)
      refuses([&] {
        hand_.aim(foe_);
        hand_.hit();
        remember_blow(player, foe_);
      });
    // Beside a fuse they step back only when that gets them out of its reach in time.
    const bool gets_back =
        burnt ? runner.gets_away({back, back, back}, {foe_.pos()}, fuse_of_creature - *burnt) : runner.can_run(back);
    const bool steps_back = !stays && !is_ready && away < near && gets_back;
    const bool closes_in = !strikes && !steps_back && can_run && (is_ready ? away < near : burnt && away > at_hand);
    const std::optional<double> course =
        closes_in    ? std::optional(yaw)
        : steps_back ? std::optional(back)
                     : runner.way_to_stop();
    hand_.turn(course.value_or(yaw) * degrees, player.look_pitch() * degrees);
    hand_.keys(runner.keys(course_of(player), course));
    if (strikes) ++blows_;
    const double rest = seconds_to_full_blow(player), seconds = !strikes && rest > ready ? std::min(rest, tick) : tick;
    hand_.wait(seconds, seconds);  // each moment counts
    return strikes;
  }

  bool gets_away() const {
    const Player player = hand_.player();
    const Fuses fuses = burning_fuses(player);
    const Runner runner(player);
    const Plan way = runner.best_way(fuses, {});
    return !way.empty() && runner.gets_away(way, fuses, seconds_left(player));
  }
  // Seconds; nothing when its fuse doesn't burn.
  std::optional<double> burns_for() const {
    if (distance(foe_.pos(), hand_.player().pos()) > in_reach) return {};
    const std::optional<double> left = seconds_until_blast(hand_.player(), foe_);
    return left ? std::optional(fuse_of_creature - *left) : std::nullopt;
  }
  double damage_of(const ToolCaps& weapon) const {
    double damage = 0;
    for (const DamageGroup& group : weapon.damage) damage += group.amount * foe_.armor()[group.name] / 100;
    return damage;
  }
  // What hurts it most in the same time, of what lies ready.
  void take_weapon() {
    constexpr double slowest = 1;  // slower ones hardly push it
    Player player = hand_.player();
    double most = 0;
    int best = slot_;
    for (int slot = 1; slot <= hotbar(player).slots; ++slot) {
      player.set_wield_slot(slot);
      const ToolCaps caps = caps_of(player);
      const double force = damage_of(caps) / caps.interval;
      if (player.wielded().def().on_use || caps.interval > slowest || force <= most) continue;
      most = force;
      best = slot;
    }
    player.set_wield_slot(best);
  }

  Hand& hand_;
  Player player_;
  const Object foe_;
  const std::string name_ = called(foe_);
  const int slot_;
  int blows_ = 0;
};

// Too soon for a blow.
bool burns_out_soon(Player player, Object creature) {
  constexpr double too_late = fuse_of_creature - 0.3;
  return std::ranges::any_of(hissing_creatures(player), [&](const BurningFuse& fuse) {
    return fuse.source == creature && fuse.seconds > too_late && fuse.seconds < fuse_of_creature;
  });
}

}  // namespace

void remember_blow(Player player, Object target) {
  constexpr std::size_t most = 10;
  std::vector<Blow>& blows = player.get(late_blows);
  if (blows.size() == most) blows.erase(blows.begin());
  blows.push_back({target, step_time()});
}

std::optional<double> seconds_until_blast(Player player, Object creature) {
  for (const BurningFuse& fuse : hissing_creatures(player))
    if (fuse.source == creature && fuse.seconds < fuse_of_creature) return fuse_of_creature - fuse.seconds;
  return {};
}

bool is_struck_in_time(Player player, Object creature, double way) {
  constexpr double speed = 4, first = 0.2;  // nodes a second, and seconds until the first blow
  return std::ranges::none_of(hissing_creatures(player), [&](const BurningFuse& fuse) {
    const bool burns = distance(fuse.place, player.pos()) <= in_reach && fuse.seconds < fuse_of_creature;
    return fuse.source == creature && burns && fuse.seconds + way / speed + first > fuse_of_creature;
  });
}

namespace {

// The nearest that they can strike before it blows up.
Object foe_at_hand(Player player) {
  constexpr double far = 4.5;
  Object nearest;
  double least = far;
  for (const BurningFuse& fuse : hissing_creatures(player)) {
    const double away = distance(fuse.source.pos(), player.pos());
    if (away >= least || burns_out_soon(player, fuse.source) || !can_see(player, pointed_object(fuse.source))) continue;
    least = away;
    nearest = fuse.source;
  }
  return nearest;
}

// Nobody types for a friend in danger before this line has ended.
bool is_free_for_friend(Player player) { return !danger_of_friends(player).empty(); }

// Where to look so that a shield is before all that would soon blow up beside them; nothing when it comes from two
// sides, or when nothing does. Who can't get away any more turns to what comes first.
std::optional<double> yaw_before_fuses(Player player, bool needs_all = true) {
  constexpr double covered = 0.2;  // a cosine
  const auto way_to = [&](const BurningFuse& fuse) {
    const Vec way = fuse.place - player.pos();
    return normalize(Vec{way.x, 0, way.z});  // none when it stands in them: that is before them, too
  };
  std::vector<BurningFuse> fuses = hissing_creatures(player);
  std::erase_if(fuses, [&](const BurningFuse& fuse) {
    return distance(fuse.place, player.pos()) > in_reach || fuse.seconds >= fuse_of_creature;
  });
  std::ranges::sort(fuses, std::greater(), &BurningFuse::seconds);
  for (; !fuses.empty(); fuses.pop_back()) {
    Vec middle{0, 0, 0};
    for (const BurningFuse& fuse : fuses) middle = middle + way_to(fuse);
    const bool covers_all = std::ranges::all_of(fuses, [&](const BurningFuse& fuse) {
      return way_to(fuse) == Vec{0, 0, 0} || dot(way_to(fuse), normalize(middle)) > covered;
    });
    if (covers_all) return middle == Vec{0, 0, 0} ? player.look_yaw() : yaw_of(middle);
    if (needs_all) return {};
  }
  return {};
}

// With what they hold, or else with something that lies ready and leaves them the key for it.
bool takes_to_shield(Player player) {
  const int slot = player.wield_slot();
  if (raises_shield(player)) return true;
  for (int other = 1; other <= hotbar(player).slots; ++other) {
    player.set_wield_slot(other);
    if (raises_shield(player)) return true;
  }
  player.set_wield_slot(slot);
  return false;
}

// A blast also throws back who is unhurt behind their shield: into lava, or over an edge.
bool is_thrown_into_harm(Player player, double deepest) {
  constexpr int thrown = 4;
  const auto yaw = yaw_before_fuses(player);
  const Vec back = yaw ? yaw_direction(*yaw + std::numbers::pi) : Vec{0, 0, 0};
  for (int away = 1; yaw && away <= thrown; ++away) {
    const Vec feet = player.pos() + back * away;
    if (def_at(node_at(feet + Vec{0, 1.1, 0})).walkable) return false;  // a wall
    const auto ground = ground_under(feet + Vec{0, 1, 0}, deepest + 1);
    if (!ground || !harm_at(player, {feet.x, ground->height, feet.z}).empty()) return true;
  }
  return false;
}

// Whoever has no time left to run or to strike holds up their shield until it has blown up. False when they bear none.
bool hide_behind_shield(Hand& hand) {
  constexpr int longest = 30;  // steps
  Player player = hand.player();
  const int slot = player.wield_slot();
  if (!yaw_before_fuses(player) || !takes_to_shield(player)) return false;
  for (int i = 0; i < longest && player.health() > 0; ++i) {
    const auto yaw = yaw_before_fuses(player);
    if (!yaw) break;
    hand.turn(*yaw * degrees, 0);
    hand.keys({Key::place});
    hand.wait(tick);
  }
  hand.keys({});
  player.set_wield_slot(slot);
  return true;
}

// Out of reach, and round those who would strike them, if there is time for it: a blow is better than the blast.
Plan best_way_out(Player player, std::optional<Vec> towards, const Fuses& fuses, const Plan& meant) {
  constexpr double near = 16;
  std::vector<Vec> others;
  for (const Object other : objects_near(player.pos(), near))
    if (is_creature(other) && !other[hisses] && hunts(other, player)) others.push_back(other.pos());
  if (!others.empty()) {
    const Runner runner(player, towards, others);
    Plan way = runner.best_way(fuses, meant);
    if (!way.empty() && runner.gets_away(way, fuses, seconds_left(player))) return way;
  }
  return Runner(player, towards).best_way(fuses, meant);
}

// False when nothing gets them farther away. Who is under way goes on as they have meant to until they can stop there.
// In a dead end they strike what hisses, and also when that is sooner done than to get away. Who is needed by a friend
// runs no farther than they must.
bool run_on(Hand& hand, Plan& plan, const Fuses& fuses, std::optional<Vec> towards) {
  const Runner runner(hand.player(), towards);
  Plan better = best_way_out(hand.player(), towards, fuses, plan);
  const bool is_late = better.empty() || !runner.gets_away(better, fuses, seconds_left(hand.player()));
  const Object foe = is_late ? foe_at_hand(hand.player()) : Object();
  const auto fight = [&](bool must_win_soon) -> std::optional<bool> {
    if (!foe || !runner.can_stop()) return {};
    Duel duel(hand, foe);
    if (must_win_soon && (!duel.is_soon_won() || duel.hisses_another())) return {};
    plan.clear();
    return duel.fight();
  };
  if (const auto won = fight(true)) return *won;
  const auto hides = [&] {
    if (!is_late || !runner.can_stop() || !hide_behind_shield(hand)) return false;
    plan.clear();
    return true;
  };
  constexpr double bearable = 8, survived = 15;  // nodes that one rather falls than to be blown up
  if (!is_thrown_into_harm(hand.player(), better.empty() ? survived : bearable) && hides()) return true;
  if (const auto won = better.empty() ? fight(false) : std::nullopt) return *won;
  if (better.empty() && hides()) return true;
  if (!better.empty()) plan = std::move(better);
  else if (runner.can_stop()) plan.clear();
  if (plan.empty() || !plan.front()) return false;
  const double yaw = *plan.front();
  plan.erase(plan.begin());
  // From a stand they soon run faster than foreseen: before an edge they look anew.
  for (int i = 0; i < Runner::stretch && hand.player().health() > 0; ++i) {
    if (i > 0 && (!Runner(hand.player()).can_stop_after(yaw) || is_free_for_friend(hand.player()))) break;
    hand.turn(yaw * degrees, hand.player().look_pitch() * degrees);
    hand.keys(runner.keys(course_of(hand.player()), yaw));
    hand.wait(tick);
  }
  return true;
}

// What blows up beside whom it is after, and comes nearer at a walk.
class Pursuer {
 public:
  Pursuer(Player player, Object creature) : feet_(creature.pos()) {
    if (const auto left = seconds_until_blast(player, creature)) burnt_ = fuse_of_creature - *left;
  }
  // False when it blows up.
  bool follows(const Course& at) {
    constexpr double reach = 3.1, speed = 2.5, late = fuse_of_creature - tick;
    constexpr Vec eyes{0, 1.5, 0};
    const Vec way = at.pos - feet_, level{way.x, 0, way.z};
    const bool burns = length(way) < reach && line_of_sight(feet_ + eyes, at.pos + eyes);
    burnt_ = burns ? burnt_ + tick : 0;
    if (length(way) >= reach && length(level) > 1) feet_ = feet_ + normalize(level) * (speed * tick);
    return burnt_ < late;
  }

 private:
  Vec feet_;
  double burnt_ = 0;
};

// Who runs to a refuge thinks each step through to its end, and where something would blow up beside them, runs round
// it first.
class Dash {
 public:
  Dash(Player player, const std::vector<Vec>& way, std::size_t entry) : player_(player), way_(way), entry_(entry) {}

  bool run(Hand& hand) {
    constexpr int longest = 120;  // steps
    for (int i = 0; i < longest && player_.health() > 0; ++i) {
      const Course now = course_of(player_);
      while (!way_.empty() && is_at(now, way_.front(), way_.size() == 1)) way_.erase(way_.begin());
      if (way_.empty()) return true;
      if (is_worn_down(player_) && !is_almost_there()) return false;
      if (!seconds_along(way_) && !find_way_round()) return false;
      const Stride next = stride(now, way_.front());
      hand.turn(next.yaw * degrees, player_.look_pitch() * degrees);
      hand.keys(next.keys);
      hand.wait(tick);
    }
    return false;
  }

 private:
  struct Stride {
    Controls keys{};
    double yaw = 0;
  };
  bool is_almost_there() const {
    constexpr double steps = 2.5;
    Vec feet = player_.pos();
    double left = 0;
    for (const Vec place : way_) {
      if (is_rung(place) && place.y < feet.y) break;  // down there nobody sees them
      left += distance(std::exchange(feet, place), place);
    }
    return left < steps;
  }
  static bool is_rung(Vec feet) { return def_at(node_at(feet)).climbable; }
  static Vec level(Vec way) { return {way.x, 0, way.z}; }
  static bool is_at(const Course& at, Vec place, bool is_last) {
    constexpr double passes = 0.6, step = 1.2, on_rung = 0.3;
    const double away = length(level(place - at.pos)), up = std::abs(place.y - at.pos.y);
    return is_rung(place) ? away < on_rung && up < on_rung : away < (is_last ? on_rung : passes) && up < step;
  }

  // Also on ice, on which one has to brake in time.
  Stride stride(const Course& at, Vec place) const {
    constexpr double fastest = 5.2, soon = 0.25, on_rung = 0.2, little = 0.4;
    const Vec off = level(place - at.pos);
    const bool climbs = is_rung(place) && is_rung(at.pos), is_below = place.y < at.pos.y;
    Stride next{.yaw = player_.look_yaw()};
    if (climbs && length(off) < on_rung && (!is_below || !at.on_ground)) {
      next.keys.set(is_below ? Key::sneak : Key::jump);
      return next;
    }
    const Vec wanted = length(off) > fastest * soon ? normalize(off) * fastest : off * (1 / soon),
              change = wanted - level(at.velocity);
    if (length(change) < little) return next;
    next.yaw = yaw_of(normalize(change));
    next.keys.set(Key::up);
    next.keys.set(Key::aux1);
    const Course ahead = foresee(player_, at, next.keys, next.yaw, tick);
    const bool meets_step = std::ranges::any_of(ahead.moved.collisions, [](const Collision& hit) {
      return hit.axis != 'y';
    });
    next.keys.set(Key::jump, is_swum_in(def_at(node_at(at.pos))) || (at.on_ground && meets_step));
    return next;
  }

  std::optional<double> seconds_along(const std::vector<Vec>& way) const {
    constexpr double near = 16, harmless = 3.5;
    constexpr int longest = 80;  // steps
    std::vector<Pursuer> pursuers;
    for (const Object creature : objects_near(player_.pos(), near))
      if (creature[hisses] && health_of(creature) > 0) pursuers.emplace_back(player_, creature);
    Course at = course_of(player_);
    std::size_t next = 0;
    for (int i = 0; i < longest; ++i) {
      while (next < way.size() && is_at(at, way[next], next + 1 == way.size())) ++next;
      if (next == way.size()) return i * tick;
      const Stride pressed = stride(at, way[next]);
      at = foresee(player_, at, pressed.keys, pressed.yaw, tick);
      if (at.fall_top - at.pos.y > harmless || !harm_at(player_, at.pos).empty()) return {};
      for (Pursuer& pursuer : pursuers)
        if (!pursuer.follows(at)) return {};
    }
    return {};
  }

  bool find_way_round() {
    constexpr int sides = 16;
    const std::vector<Vec> entry(way_.end() - static_cast<std::ptrdiff_t>(std::min(entry_, way_.size())), way_.end());
    double least = 1e9;
    for (int side = 0; side < sides; ++side)
      for (const double away : {0, 3, 6, 10}) {
        std::vector<Vec> way = entry;
        if (away > 0)
          way.insert(way.begin(), player_.pos() + yaw_direction(2 * std::numbers::pi * side / sides) * away);
        const auto seconds = seconds_along(way);
        if (!seconds || *seconds >= least) continue;
        least = *seconds;
        way_ = way;
      }
    return least < 1e9;
  }

  const Player player_;
  std::vector<Vec> way_;
  const std::size_t entry_;
};

// Another one like it is near.
bool has_company(Object creature, Player player) {
  constexpr double near = 12;
  return std::ranges::any_of(objects_near(player.pos(), near), [&](Object other) {
    return other != creature && is_creature(other) && health_of(other) > 0 && called(other) == called(creature);
  });
}

// One node wide, so that nobody gives way there.
bool is_narrow(Vec feet) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos foot = node_at(feet + Vec{0, 0.1, 0});
  return std::ranges::count_if(sides, [&](Pos side) {
    return def_at(foot + side).walkable && def_at(foot + side.above()).walkable;
  }) >= 2;
}

// Where they are after each tick on that way.
struct Footstep {
  Vec feet;
  bool is_in_passage;  // and not only in a doorway
};
std::vector<Footstep> footsteps(Vec feet, std::span<const Vec> way) {
  constexpr double farthest = 20, every = 4 * tick;
  constexpr std::size_t passage = 10;
  std::vector<Footstep> steps;
  std::size_t narrow = 0;
  for (const Vec place : way)
    while (feet != place && static_cast<double>(steps.size()) * every < farthest) {
      const Vec left = place - feet;
      feet = length(left) > every ? feet + normalize(left) * every : place;
      steps.push_back({feet, false});
      narrow = is_narrow(feet) ? narrow + 1 : 0;
      if (narrow >= passage)
        for (std::size_t i = steps.size() - narrow; i < steps.size(); ++i) steps[i].is_in_passage = true;
    }
  return steps;
}

}  // namespace

std::string met_in_passage(Player player, std::span<const Vec> way) {
  constexpr double near = 20, close = 12, wide = 1, high = 2;
  std::vector<Object> creatures = objects_near(player.pos(), near);
  std::erase_if(creatures, [&](Object creature) {
    if (!creature[hisses] || health_of(creature) <= 0) return true;
    return !hunts(creature, player) && !can_see(player, pointed_object(creature));
  });
  if (creatures.empty()) return "";
  const std::vector<Footstep> steps = footsteps(player.pos(), way);
  const auto mouth = std::ranges::find_if(steps, &Footstep::is_in_passage);
  if (mouth == steps.end()) return "";
  // Where there is room for it they rather run from a pack than before it.
  const auto pack = std::ranges::count_if(creatures, [&](Object creature) {
    return hunts(creature, player) && distance(creature.pos(), player.pos()) < close;
  });
  const bool has_room = mouth != steps.begin() && !has_roof(player.pos());
  if (pack > 1 && is_hissed_after(player) && has_room && distance(mouth->feet, player.pos()) < close)
    return cat(called(creatures.front()), " and others, which would follow you into ", passage_ahead,
        ": first get away from them, into a house, say");
  for (const Object creature : creatures) {
    const bool is_soon_dead = !!blows_in_time(creature, caps_of(player), fuse_of_creature);
    if (is_soon_dead && !has_company(creature, player)) continue;
    Pursuer pursuer(player, creature);
    for (const Footstep& step : steps) {
      const Vec off = creature.pos() - step.feet;
      const bool is_in_way = std::hypot(off.x, off.z) < wide && std::abs(off.y) < high;
      const bool blows_up = !pursuer.follows({.pos = step.feet});
      if (step.is_in_passage && (is_in_way || blows_up))
        return cat(called(creature), ", which ", is_in_way ? "stands in " : "would catch you in ", passage_ahead, ": ",
            past_passage);
      if (blows_up) break;
    }
  }
  return "";
}

// Nothing to who has several near, as another blows up while they strike one, nor to who strikes already.
void tell_defence(Player player, Object creature) {
  constexpr double near = 12;
  if (!creature || health_of(creature) <= 0 || distance(creature.pos(), player.pos()) > near || is_numb(creature))
    return;
  if (has_company(creature, player)) return;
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
  std::optional<int> least;
  std::string weapon;
  for (const ItemStack& stack : player.inventory().list("main")) {
    const auto blows = stack.empty() ? std::nullopt : blows_in_time(creature, stack.tool_caps(), left);
    if (!blows || (least && *least <= *blows)) continue;
    least = blows;
    weapon = lower(called(stack.name));
  }
  if (least) return tell(cat("slot ", weapon, "; "), *least);
  const Object seat = player.parent();
  notice(player,
      seat && !is_creature(seat)
          ? cat(name, " blows up before ", called(seat), " gets away: walk 9 gets you off and runs")
          : cat(name, " stands in the way: a wall between you puts out its fuse"));
}

bool run_past_fuses(Hand& hand, const std::vector<Vec>& way, std::size_t entry) {
  return Dash(hand.player(), way, entry).run(hand);
}

constexpr Field<std::vector<Object>> hissed_after{"hissed_after"};

bool is_hissed_after(Player player) {
  constexpr double near = 16;
  std::vector<Object>& pack = player.get(hissed_after);
  for (const BurningFuse& fuse : hissing_creatures(player))
    if (!std::ranges::count(pack, fuse.source)) pack.push_back(fuse.source);
  std::erase_if(pack, [&](const Object& creature) {
    return !creature || health_of(creature) <= 0 || distance(creature.pos(), player.pos()) > near;
  });
  return std::ranges::any_of(pack, [&](Object creature) { return hunts(creature, player); });
}

std::string pack_near(Player player) {
  constexpr double near = 24;
  for (const BurningFuse& fuse : hissing_creatures(player)) {
    const std::string name = called(fuse.source);
    const auto count = std::ranges::count_if(objects_near(player.pos(), near), [&](Object other) {
      return is_creature(other) && health_of(other) > 0 && called(other) == name;
    });
    if (count > 1) return cat(name, ", ", count, " of them");
  }
  return "";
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

// In a cart that is soon past whatever hisses.
static bool rolls_on(Player player) {
  constexpr double fast = 3;  // nodes a second
  const Object seat = player.parent();
  const Vec* rolling = seat ? seat[rolls] : nullptr;
  return rolling && length(*rolling) > fast;
}

void tell_defence_in_dead_end(Player player) {
  if (player.health() <= 0 || rolls_on(player)) return;
  for (const BurningFuse& fuse : hissing_creatures(player)) {
    if (distance(player.pos(), fuse.place) > in_reach || !can_see(player, pointed_object(fuse.source))) continue;
    if (player.parent() || Runner(player).best_way(burning_fuses(player), {}).empty())
      tell_defence(player, fuse.source);
    return;
  }
}

bool clear_way(Hand& hand, Object creature) {
  constexpr double near = 12;
  const Player player = hand.player();
  if (!creature || health_of(creature) <= 0 || player.parent() || player.health() <= 0) return false;
  if (distance(creature.pos(), player.pos()) > near || has_company(creature, player)) return false;
  if (burns_out_soon(player, creature) || !hurt_of_friends(player).empty()) return false;
  Duel duel(hand, creature);
  return duel.is_soon_won() && duel.fight() && hurt_of_friends(player).empty();
}

// Of who goes on towards it, and past.
static bool blows_up_before_they_are_past(Player player, double yaw) {
  constexpr double speed = 4.3, first = 0.2, goes_out = 3.1;  // nodes a second, seconds until then, and nodes
  return std::ranges::any_of(hissing_creatures(player), [&](const BurningFuse& fuse) {
    const double ahead = dot(fuse.place - player.pos(), yaw_direction(yaw));
    return fuse.seconds < fuse_of_creature && fuse.seconds + first + (ahead + goes_out) / speed > fuse_of_creature;
  });
}

bool is_held_up_beside_fuse(Player player, double yaw) {
  constexpr double ahead = 0.3;  // a cosine
  const Fuses fuses = burning_fuses(player);
  if (player.parent() || nearest_fuse(fuses, player.pos()) > in_reach) return false;
  if (blows_up_before_they_are_past(player, yaw)) return true;
  const auto is_sought = [&](Vec fuse) { return dot(normalize(fuse - player.pos()), yaw_direction(yaw)) > ahead; };
  return std::ranges::none_of(fuses, is_sought) && !Runner(player).leads_away(yaw, fuses);
}

namespace {

// As it was taken. Who lies in bed looks down at it.
void click_seat_or_bed(Hand& hand) {
  refuses([&] {
    if (const Object seat = hand.player().parent()) hand.aim(seat);
    else hand.turn(hand.player().look_yaw() * degrees, 90);
    hand.place();
  });
}

void get_off_to_run(Hand& hand) {
  const Object seat = hand.player().parent();
  if (is_creature(seat)) click_seat_or_bed(hand);
  else {
    hand.keys({Key::sneak});
    hand.wait(tick);
    hand.keys({});
    if (hand.player().parent()) click_seat_or_bed(hand);  // in some games that key leaves no boat
  }
  if (!hand.player().parent()) notice(hand.player(), cat("you get off ", called(seat), " to run"));
}

// An animal that has run into a corner stays there, whatever hisses behind it.
class Corner {
 public:
  explicit Corner(Player rider) : rider_(rider) {}
  // Once each time.
  bool has_come() {
    constexpr int patience = 3;  // steps
    constexpr double little = 0.15;
    const Vec now = rider_.pos(), way = now - std::exchange(before_, now);
    const bool gets_on = std::hypot(way.x, way.z) > little;
    waited_ = gets_on || nearest_fuse(burning_fuses(rider_), now) > in_reach ? 0 : waited_ + 1;
    return waited_ == patience;
  }

 private:
  const Player rider_;
  Vec before_ = rider_.pos();
  int waited_ = 0;
};

}  // namespace

std::string danger_of_friends(Player player) {
  constexpr double follows = 1.5;  // nodes, after who stops, before its fuse goes out
  return nearest_fuse(burning_fuses(player), player.pos()) > in_reach + follows ? hurt_of_friends(player) : "";
}

namespace {

struct Getaway {
  Plan plan{};
  int steps = 0;  // left in its first direction
  Object seat{};  // that they leave
};
PerGame<std::map<std::string, Getaway>> getaways;  // of those who aren't played at the moment
struct LastPlaces {
  std::map<std::string, Vec> places;  // where whoever plays believes them to be
};
PerGame<LastPlaces> last_places;

constexpr double safe = 6, safe_from_charge = 8;  // nodes

bool is_reached(Player player) {
  return std::ranges::any_of(fuses_heard_by(player), [&](const BurningFuse& fuse) {
    const bool is_charge = !fuse.source || !is_creature(fuse.source);
    return distance(fuse.place, player.pos()) <= (is_charge ? safe_from_charge : safe);
  });
}

bool sits_or_lies(Player player) { return player.parent() || lies_in_bed(player); }

// How long it has burnt already; nothing when it won't hurt them where they are. A creature first comes nearer.
std::optional<double> longest_fuse_beside(Player player) {
  std::optional<double> longest;
  for (const BurningFuse& fuse : fuses_heard_by(player)) {
    const bool comes = fuse.source && is_creature(fuse.source);
    if (distance(fuse.place, player.pos()) <= (comes ? in_reach : safe_from_charge))
      longest = std::max(longest, {fuse.seconds});
  }
  return longest;
}

// Boats and carts are left by the sneak key, if that gets them off, and all else by a click. At first somebody may
// still type for them, and ride off.
Controls leave_seat_or_bed(Hand hand, double burnt) {
  constexpr double hesitation = 0.6;
  const Object seat = hand.player().parent();
  if (seat) (*getaways)[hand.player().name()].seat = seat;
  if (burnt > hesitation) click_seat_or_bed(hand);
  Controls keys;
  keys.set(Key::sneak, seat && !is_creature(seat));
  return keys;
}

void tell_seat_left(Player player) {
  const auto known = getaways->find(player.name());
  const Object seat = known == getaways->end() ? Object() : std::exchange(known->second.seat, {});
  if (seat) notice(player, cat("you get off ", called(seat), " at ", node_at(seat.pos()), " to run"));
}

std::optional<Controls> next_keys_from_fuses(const Hand& hand) {
  Player player = hand.player();
  if (sits_or_lies(player)) {
    const auto burnt = longest_fuse_beside(player);
    if (!burnt || rolls_on(player)) return {};
    const Controls keys = leave_seat_or_bed(hand, *burnt);
    if (sits_or_lies(player)) return keys;
  }
  tell_seat_left(player);
  const Fuses fuses = burning_fuses(player);
  const Runner runner(player);
  const auto known = getaways->find(player.name());
  const bool is_safe = !is_reached(player) && (known == getaways->end() || runner.can_stop());
  if (is_safe) {
    getaways->erase(player.name());
    return {};
  }
  Getaway& getaway = (*getaways)[player.name()];
  const auto can_go_on = [&] {
    return !getaway.plan.empty() && getaway.plan.front() && runner.can_stop_after(*getaway.plan.front());
  };
  if (getaway.steps == 0 || !can_go_on()) {  // before an edge they look anew, and get away from it
    if (!getaway.plan.empty()) getaway.plan.erase(getaway.plan.begin());
    if (Plan better = best_way_out(player, {}, fuses, getaway.plan); !better.empty()) getaway.plan = std::move(better);
    getaway.steps = Runner::stretch;
  }
  --getaway.steps;
  const auto yaw = getaway.plan.empty() ? runner.way_to_stop() : getaway.plan.front();
  if (!yaw) return {};
  player.set_look(*yaw, player.look_pitch());
  return runner.keys(course_of(player), yaw);
}

}  // namespace

std::map<std::string, Controls> run_others_from_fuses(const Hand& hand, const std::string& self) {
  constexpr double far = 16;
  std::map<std::string, Controls> runners;
  last_places->places.erase(self);
  getaways->erase(self);
  for (const Player& other : players()) {
    Controls held = other.controls(), afloat;
    afloat.set(Key::jump, held[Key::jump]);
    const bool does_something = held.bits != afloat.bits;
    if (other.name() == self || other.health() <= 0) continue;
    if (does_something && !longest_fuse_beside(other)) continue;
    Hand of_other = hand;
    of_other.as(other.name());
    if (held[Key::place] && raises_shield(other) && yaw_before_fuses(other)) {
      turn_shield(of_other);
      continue;
    }
    const auto keys = next_keys_from_fuses(of_other);
    if (!keys) continue;
    if (does_something) {
      hold_buttons(of_other, {});
      notice(other, "you let go of the keys to run from what hisses");
    }
    if (does_something || course_of(other).on_ground) held = {};  // who has swum ashore doesn't hop about there
    set_controls(other, *keys);
    runners[other.name()] = held;
    Vec& place = last_places->places.try_emplace(other.name(), other.pos()).first->second;
    if (distance(place, other.pos()) <= far) continue;
    place = other.pos();
    if (const Player player = find_player(self))
      notice(player, cat(other.name(), " runs from what hisses, and is at ", node_at(place), " now"));
  }
  return runners;
}

void keep_shield_up(Hand& hand) {
  constexpr double at_once = 0.35;  // s; sooner than a blow after it
  const Player player = hand.player();
  const auto is_needed = [&] {
    const auto yaw = player.health() > 0 && seconds_left(player) < at_once ? yaw_before_fuses(player) : std::nullopt;
    return yaw && std::cos(*yaw - player.look_yaw()) > 0;
  };
  while (player.holds(Key::place) && raises_shield(player) && is_needed()) hand.wait(tick);
}

void turn_shield(Hand& hand) {
  constexpr double ahead = 0.85, steep = 30 / degrees;  // a cosine, and down
  const Player player = hand.player();
  Controls keys = player.controls();
  if (!keys[Key::place]) return;
  keys.set(Key::place, false);
  keys.set(Key::sneak, false);
  if (keys.bits || player.parent() || !raises_shield(player)) return;
  const auto yaw = yaw_before_fuses(player, false);
  const bool looks_at_ground = player.look_pitch() > steep;  // and the blast may come from a step above
  if (yaw && (looks_at_ground || std::cos(*yaw - player.look_yaw()) < ahead)) hand.turn(*yaw * degrees, 0);
}

void run_from_fuses(Hand& hand, std::optional<Vec> towards) {
  const Object seat = hand.player().parent();
  if (seat && (!is_creature(seat) || (seat[sets_out_slowly] && !seat[floats_on]))) get_off_to_run(hand);
  constexpr int longest = 30, until_at_rest = 5;  // steps
  constexpr double at_rest = 0.1;
  bool rides = !!hand.player().parent();
  Corner corner(hand.player());
  const auto is_beside_fuse = [&] {
    const Player player = hand.player();
    return player.health() > 0 && !!player.parent() == rides && is_reached(player) && !is_free_for_friend(player);
  };
  const auto must_run_on = [&] {
    const Player player = hand.player();
    return is_beside_fuse() || (!rides && player.health() > 0 && !player.parent() && !Runner(player).can_stop());
  };
  Pace course{0, stand};
  Plan plan;
  for (int i = 0; i < longest && must_run_on(); ++i) {
    if (rides && corner.has_come()) {
      get_off_to_run(hand);
      rides = !!hand.player().parent();
    }
    const Fuses fuses = burning_fuses(hand.player());
    if (rides) ride_on(hand, course, fuses);
    else if (!run_on(hand, plan, fuses, towards)) break;
  }
  const auto glides = [&] { return std::hypot(hand.player().velocity().x, hand.player().velocity().z) > at_rest; };
  for (int i = 0; i < until_at_rest && !rides && glides() && !is_beside_fuse(); ++i) {
    hand.keys({});
    if (is_free_for_friend(hand.player())) break;
    hand.wait(tick);
  }
}

}  // namespace engine
