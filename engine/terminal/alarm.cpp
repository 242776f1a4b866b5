#include "engine/terminal/alarm.h"
#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/client/effects.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "engine/defs/losses.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"
#include "engine/world/liquids.h"

namespace engine {

Captions captions_of(Player player) {
  Captions all;
  for (const HeardCaption& heard : captions(player)) all.emplace_back(heard.words, heard.place);
  return all;
}

namespace {

// A creature walks on after its hiss.
bool comes_from(const Captions::value_type& caption, const std::vector<Vec>& fuses) {
  constexpr double near = 2;
  const std::optional<Vec>& place = caption.second;
  return place && std::ranges::any_of(fuses, [&](Vec fuse) { return distance(fuse, *place) < near; });
}

std::vector<Vec> fuses_beside(Player player) {
  constexpr double harmless = 6;
  std::vector<Vec> fuses = burning_fuses(player);
  std::erase_if(fuses, [&](Vec fuse) { return distance(fuse, player.pos()) >= harmless; });
  return fuses;
}

}  // namespace

Captions harmless_captions_of(Player player) {
  Captions all = captions_of(player);
  std::erase_if(all, [fuses = fuses_beside(player)](const auto& caption) { return comes_from(caption, fuses); });
  return all;
}

namespace {

// Of what is played to a friend alone, such as steps behind them, nobody else need know.
Captions captions_around(Player player) {
  Captions all;
  for (const HeardCaption& heard : captions(player))
    if (heard.is_heard_by_others) all.emplace_back(heard.words, heard.place);
  return all;
}

constexpr double earshot = 16;  // nodes; nobody is in danger who only hears it from far away

// Then it is no danger of a friend past whom they run from it.
bool is_after(Player player, const Captions::value_type& caption) {
  return std::ranges::any_of(captions(player), [&](const HeardCaption& heard) {
    const bool is_same = heard.words == caption.first && heard.place == caption.second;
    return is_same && heard.source && hunts(heard.source, player);
  });
}

// " beside ben", when a friend is nearer to it than they are.
std::string told_friend_beside(Player player, const Captions::value_type& caption) {
  if (!caption.second || !is_known(caption, captions_around(player)) || is_after(player, caption)) return "";
  const Vec place = *caption.second;
  double nearest = std::min(earshot, distance(player.pos(), place));
  std::string name;
  for (const Player& other : players()) {
    const double away = distance(other.pos(), place);
    if (other == player || other.health() <= 0 || away >= nearest) continue;
    nearest = away;
    name = other.name();
  }
  return name.empty() ? "" : cat(" beside ", name);
}

std::string first_new(Player player, const Captions& now, const Captions& before) {
  const auto caption = std::ranges::find_if(now, [&](const auto& c) { return !is_known(c, before); });
  return caption == now.end() ? "" : cat("\"", plain_text(caption->first), "\"", told_friend_beside(player, *caption));
}

// Such as lava or the void.
bool is_no_ground(const ItemDef& def) { return def.damage_per_second > 0 || def.draw == Draw::airlike; }

// What somebody who glides hits too hard, though they look level after so many seconds: from then on the air takes a
// tenth of their fall in each step. Water is soft, and into lava they mustn't come at all.
std::optional<Pos> end_of_glide(Player player, double later) {
  constexpr double step = 0.1, longest = 4, rest = 0.7, kept = 0.9, harmless = 8;  // seconds, and nodes a second
  Vec at = player.pos(), velocity = player.velocity();
  for (double passed = 0; passed < longest && (velocity.y < -harmless || passed < later + rest); passed += step) {
    const Vec next = at + velocity * step;
    Pos end{};
    while (!line_of_sight(at, next, &end)) {
      const bool is_new = def_at(end).name == "ignore";  // they come to new land faster than it is made
      const ItemDef& there = item_def(force_node(end));
      if (there.name == "ignore") velocity = {0, velocity.y, 0};  // at the end of the world one sinks as along a wall
      if (there.name == "ignore") break;
      if (is_new) continue;
      const bool is_hard = velocity.y < -harmless && there.liquid == Liquid::none;
      return is_hard || is_no_ground(there) ? std::optional(end) : std::nullopt;
    }
    at = {at.x + velocity.x * step, next.y, at.z + velocity.z * step};
    if (passed >= later) velocity.y *= kept;
  }
  return {};
}

// Who glides can still look up before they hit the ground. Who falls can't. A friend only does so once they are played.
struct Warning {
  int urgency = 0;  // 2: in the last moment
  std::string words{};
  bool is_for_diver = false;
};
Warning told_end_of_glide(Player player, bool sinks_faster = false, const std::string& friends_name = "") {
  constexpr double soon = 0.8, at_once = 0.2, forward = 1, steep = 60, enough = 30, degrees = 180 / std::numbers::pi;
  if (!glides(player) || player.health() <= 0) return {};
  const auto end = end_of_glide(player, soon);
  if (!end) return {};
  const int urgency = end_of_glide(player, at_once) ? 2 : 1;
  const double up = -player.look_pitch() * degrees;
  const std::string near = friends_name.empty() ? ": " : cat(" ", friends_name, ": as ", friends_name, "; ");
  const ItemDef& there = def_at(*end);
  if (is_no_ground(there))
    return {urgency,
        cat(called(there.name), ", which comes near", near, up < enough ? "look up at once; " : "",
            "a rocket carries you higher"),
        up < enough};
  // From 90 on, "turn up" looks straight up.
  const auto turned_up = [&](double by, int pitch) {
    const long yaw = std::lround(player.look_yaw() * degrees + 360) % 360;
    return by < 89 ? cat("up ", std::ceil(by)) : cat(yaw, " ", pitch);
  };
  const std::string ground = cat("the ground, which comes near", near, "turn ");
  const bool lands_softly = !end_of_glide(player, 0);
  // Who looks up for too long is carried backwards and down; else it brings them up sooner than to look level.
  const Vec look = player.look_dir();
  const bool goes_back = dot(player.velocity(), {look.x, 0, look.z}) < -forward;
  if (up > 0 && (goes_back || sinks_faster))
    return {urgency,
        cat(ground, "down ", std::ceil(up), " looks level",
            lands_softly ? ", and lands softly" : "; a rocket carries you higher")};
  if (!lands_softly && up < steep - 1)
    return {urgency, cat(ground, turned_up(steep - up, -60), " carries you up again"), up < 0};
  if (!lands_softly || up >= 0) return {};
  return {urgency, cat(ground, turned_up(-up, 0), " looks level, and lands softly"), true};
}

// Who dives on towards the ground all the same is told once more in the last moment, whatever they have read.
int known_end_of_glide(Player player) {
  const Warning end = told_end_of_glide(player);
  return end.is_for_diver ? std::min(end.urgency, 1) : end.urgency;
}

}  // namespace

std::string told_fall(Player player) {
  constexpr double falling = 7, harmless = 3, earth = 9.81;  // nodes a second, nodes, and gravity
  constexpr double highest = 96, part = 0.5, much = 0.7;     // nodes, and of their health
  Vec at = player.pos(), velocity = player.velocity();
  const bool falls = velocity.y < -falling && player.physics().gravity >= 1 && !player.parent();
  if (!falls || player.health() <= 0 || is_creative(player.name())) return "";
  while (at.y > player.pos().y - highest) {  // along a slope they fall far over ground that is always near
    const double seconds = part / length(velocity);
    at = at + velocity * seconds;
    velocity.y -= earth * seconds;
    const ItemDef& there = item_def(force_node(node_at(at)));
    if (is_swum_in(there) || there.climbable)
      return there.damage_per_second > 0 ? cat("a fall into ", called(there.name)) : "";
    if (!there.walkable) continue;
    const double deep = velocity.y * velocity.y / (2 * earth);
    return deep < harmless + much * player.health() ? "" : "a deep fall";
  }
  return "a deep fall";
}

static constexpr Field<bool> knows_fall{"knows_fall"};
void know_fall(Player player) { player.set(knows_fall, true); }
std::string newly_told_fall(Player player) {
  const bool begins_anew = course_of(player).on_ground || glides(player) || player.velocity().y > 0;
  if (begins_anew) player.set(knows_fall, false);
  const std::string fall = player[knows_fall] ? "" : told_fall(player);
  if (!fall.empty()) know_fall(player);
  return fall;
}

Friends::Friends(Player player) : player_(player) {
  constexpr double recently = 1.5, long_ago = 8;  // seconds
  constexpr double enough = 0.6;                  // of their health, with which a blow or two are no news
  for (const Player& other : players()) {
    const auto wound = since_wound(other);
    const bool fights_on = wound && *wound < recently && other.health() > enough * other.properties().hp_max;
    const Object seat = other.parent(), mount = seat && is_creature(seat) ? seat : Object();
    const auto blow = since_wound_of_mount(other);
    const bool is_mount_struck = blow && *blow < long_ago;
    if (other != player && other.health() > 0)
      before_[other.name()] = {other.health() * (fights_on ? 0.75 : 1), other.breath(), captions_around(other), mount,
          mount ? health_of(mount) * (is_mount_struck ? 0.5 : 1) : 0, told_end_of_glide(other).urgency > 0,
          suffers(other)};
  }
}

bool suffers(Player player) {
  constexpr double recently = 1.5;  // seconds; fire wounds once a second
  const auto wound = since_wound(player);
  return wound && *wound < recently && !last_attacker(player);
}

static bool is_stifled(Player player) {
  const ItemDef& head = def_at(node_at(player.eye_pos()));
  return head.walkable || (head.drowning > 0 && player.breath() <= 0);
}

bool is_freed_by(Player sufferer, Pos dug, bool burns) {
  if (is_stifled(sufferer)) return true;
  const Pos feet = node_at(sufferer.pos() + Vec{0, 0.1, 0}), off = dug - feet;
  const bool is_beside = std::abs(off.x) + std::abs(off.z) <= 1 && off.y >= -1 && off.y <= 2;
  const auto is_shut = [&](Pos side) { return def_at(feet + side).walkable || def_at(feet + side.above()).walkable; };
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  return burns && is_beside && std::ranges::all_of(sides, is_shut);
}

std::string Friends::hurt(std::optional<Pos> dug) const {
  for (const auto& [name, before] : before_) {
    const Player other = find_player(name);
    if (!other) continue;
    const Object attacker = last_attacker(other);
    const bool counts = attacker ? attacker != player_ : !dug || !is_freed_by(other, *dug, before.suffers);
    if (other.health() < before.least_health && counts) return cat("a wound of ", name);
    if (before.mount && before.mount == other.parent() && health_of(before.mount) < before.least_of_mount)
      return cat("a wound of ", name, "'s ", called(before.mount));
    if (lacks_air(other, before.breath)) return cat(name, "'s lack of air");
    if (const Warning end = told_end_of_glide(other, false, name); !before.comes_down && end.urgency > 0)
      return end.words;
  }
  return heard();
}

// Several may hear it: the nearest to it is in danger, unless that is the player, who hears it, too.
std::string Friends::heard() const {
  std::string heard;
  double nearest = earshot;
  for (const auto& [name, before] : before_) {
    const Player other = find_player(name);
    if (!other) continue;
    for (const auto& caption : captions_around(other)) {
      const std::optional<Vec>& place = caption.second;
      const double away = place ? distance(other.pos(), *place) : 0;
      const bool is_nearer_to_player = place && distance(player_.pos(), *place) < away;
      if (is_known(caption, before.captions) || is_nearer_to_player || away >= nearest) continue;
      if (is_after(player_, caption)) continue;
      nearest = away;
      heard = cat("\"", plain_text(caption.first), "\" beside ", name);
    }
  }
  return heard;
}

static constexpr Field<std::optional<Friends>> friends_before_line{"friends_before_line"};

void watch_friends(Player player) { player.get(friends_before_line).emplace(player); }
std::string hurt_of_friends(Player player) {
  const std::optional<Friends>& friends = player.get(friends_before_line);
  return friends ? friends->hurt() : "";
}

static constexpr Field<double> health_before_line{"health_before_line"};

void remember_health(Player player) { player.set(health_before_line, player.health()); }
bool is_worn_down(Player player) {
  const double before = player[health_before_line].value_or(0), half = player.properties().hp_max / 2.0;
  return before > half && player.health() < before * 2 / 3;
}

constexpr Field<std::optional<Vec>> shelter_left{"shelter_left"};
struct KnownHunters {
  Micros until;
  std::vector<Object> hunters;
};
constexpr Field<KnownHunters> known_hunters{"known_hunters"};

static std::vector<Object> hunters_near(Player player) {
  constexpr double near = 24;
  std::vector<Object> hunters = objects_near(player.pos(), near);
  std::erase_if(hunters, [&](Object object) { return !is_creature(object) || !hunts(object, player); });
  return hunters;
}

bool is_hunted(Player player) { return is_beside_fuse(player) || !hunters_near(player).empty(); }

// Who has opened their door since, before monsters, is still in it.
void remember_shelter(Player player) {
  constexpr double same = 1, inside = 4;
  const std::optional<Vec>& before = player.get(shelter_left);
  const bool stays = before && distance(*before, player.pos()) < same;
  const bool is_alone = std::ranges::none_of(hunters_near(player), [&](Object hunter) {
    return !stays || distance(hunter.pos(), player.pos()) < inside;
  });
  const bool is_safe = !player.parent() && has_roof(player.pos()) && is_alone;
  player.set(shelter_left, is_safe ? std::optional(player.pos()) : std::nullopt);
}

// Not when as many others have come, or wait elsewhere.
static bool knows_hunters(Player player) {
  const KnownHunters* known = player[known_hunters];
  if (!known || step_time() >= known->until) return false;
  const auto is_new = [&](Object hunter) { return !std::ranges::count(known->hunters, hunter); };
  return std::ranges::count_if(hunters_near(player), is_new) < std::ssize(known->hunters);
}

std::optional<Vec> shelter_behind(Player player) {
  constexpr double near = 12;
  const std::optional<Vec>& shelter = player.get(shelter_left);
  return shelter && !knows_hunters(player) && distance(*shelter, player.pos()) < near ? shelter : std::nullopt;
}

// One node wide, and low: there they come one after the other.
static bool is_in_tunnel(Vec feet) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos foot = node_at(feet + Vec{0, 0.1, 0}), head = foot.above();
  const auto is_wall = [&](Pos side) { return def_at(foot + side).walkable && def_at(head + side).walkable; };
  const bool is_low = def_at(head.above()).walkable || def_at(head.above(2)).walkable;
  return is_low && std::ranges::count_if(sides, is_wall) >= 2;
}

static void remember_tunnel(Player player) {
  constexpr double near = 6;  // deep enough in the one of which they know
  const std::optional<Vec>& shelter = player.get(shelter_left);
  if ((!shelter || distance(*shelter, player.pos()) > near) && is_in_tunnel(player.pos()))
    player.set(shelter_left, std::optional(player.pos()));
}

static bool leads_nearer(Vec feet, std::span<const Vec> way, Vec foe) {
  constexpr double soon = 16, close = 8, nearer = 1;
  const double least = std::min(close, distance(feet, foe) - nearer);
  double left = soon;
  for (const Vec place : way)
    while (left > 0 && feet != place) {
      feet = distance(feet, place) > 1 ? feet + normalize(place - feet) : place;
      left -= 1;
      if (distance(feet, foe) < least) return true;
    }
  return false;
}

bool leads_to_charge(Player player, std::span<const Vec> way) {
  return std::ranges::any_of(hunters_near(player), [&](Object hunter) {
    return hunter[hisses] && leads_nearer(player.pos(), way, hunter.pos());
  });
}

std::string hunters_met(Player player, std::span<const Vec> way) {
  constexpr double usual_blow = 5;
  const std::vector<Object> hunters = hunters_near(player);
  if (hunters.empty()) remember_tunnel(player);
  const bool are_many = static_cast<double>(hunters.size()) * usual_blow >= player.health();
  if (hunters.empty() || !are_many || knows_hunters(player)) return "";
  const auto is_ahead = [&](Object hunter) { return leads_nearer(player.pos(), way, hunter.pos()); };
  const bool swims = is_swum_in(def_at(node_at(player.pos())));  // and gets away from none of them
  if (!swims && !shelter_behind(player) && std::ranges::none_of(hunters, is_ahead)) return "";
  const auto seen = std::ranges::find_if(hunters, [&](Object hunter) {
    return can_be_seen(hunter) && can_see(player, pointed_object(hunter));
  });
  if (seen == hunters.end()) return "";
  const std::size_t others = hunters.size() - 1;
  return others ? cat(called(*seen), " and ", others, " more, which come after you")
                : cat(called(*seen), ", which comes after you");
}

void remember_hunters(Player player) {
  constexpr double soon = 60;  // seconds
  player.set(known_hunters, KnownHunters{step_time() + to_micros(soon), hunters_near(player)});
}

// "magic", or the fire on them; "" when nothing like that has wounded them lately, and where it is the place that
// hurts.
static std::string pain_of(Player player) {
  constexpr double lately = 4;  // seconds; a weak poison takes its time
  const auto wound = since_wound(player);
  const bool lasts = wound && *wound < lately && !last_attacker(player) && last_wound(player).type != "fall";
  return lasts && !is_stifled(player) && harm_at(player, player.pos()).empty() ? wound_called(player) : "";
}

// By what has just wounded them.
static bool is_spared(Player player) {
  constexpr double same = 0.01;  // seconds
  const auto wound = since_wound(player);
  const std::optional<Micros> spared = player[spared_at];
  return wound && spared && static_cast<double>(step_time() - *spared) / 1e6 < *wound + same;
}

static bool is_under_water(Player player) { return def_at(node_at(player.eye_pos())).drowning > 0; }

std::string lava_coming_to(Player player) {
  const bool is_spared = player.parent() || !harmful_liquid_around(player).empty();
  const ItemDef* def = is_spared ? nullptr : find_item(liquid_coming_to(node_at(player.pos() + Vec{0, 0.1, 0})));
  return def && def->damage_per_second > 0 ? called(def->name) : "";
}

Alarm::Alarm(Player player, bool bears_pain)
    : player_(player),
      bears_pain_(bears_pain),
      pain_(pain_of(player)),
      region_(region_called(player.pos())),
      health_(player.health()),
      breath_(player.breath()),
      had_time_to_rise_(!is_under_water(player) || !must_come_up(player)),
      escapes_(player[escapes].value_or(0)),
      lava_(harmful_liquid_around(player)),
      lava_coming_(lava_coming_to(player)),
      fall_speed_(-player.velocity().y),
      end_of_glide_(known_end_of_glide(player)),
      captions_(harmless_captions_of(player)),
      friends_(player) {
  is_mount_hurt();
}

// Since this was last asked.
bool Alarm::is_mount_hurt() {
  const Object seat = player_.parent(), before = std::exchange(mount_, seat && is_creature(seat) ? seat : Object());
  const double health = std::exchange(health_of_mount_, mount_ ? health_of(mount_) : 0);
  return mount_ && mount_ == before && health_of_mount_ < health;
}

bool is_known(const Captions::value_type& caption, const Captions& before) {
  return std::ranges::count(before, caption) > 0;
}

std::string newly_heard(Player player, const Captions& before) {
  return first_new(player, captions_of(player), before);
}

std::string newly_hissing(Player player, const Captions& before) {
  Captions hisses = captions_of(player);
  std::erase_if(hisses, [fuses = burning_fuses(player)](const auto& caption) { return !comes_from(caption, fuses); });
  return first_new(player, hisses, before);
}

bool lacks_air(Player player, double before) {
  const double half = player.properties().breath_max / 2;
  return before > half && player.breath() <= half;
}

static bool rises(Player player) { return player.holds(Key::jump) && player.velocity().y > 0; }
bool is_stopped_by_lack_of_air(Player player, double before) {
  return lacks_air(player, before) && is_under_water(player) && !rises(player);
}

std::string Alarm::rings() {
  if (!player_) return "leaving";
  const double health = std::exchange(health_, player_.health());
  const std::string region = std::exchange(region_, region_called(player_.pos()));
  if (health > 0 && health_ <= 0) return "your death";
  const int known = std::exchange(escapes_, player_[escapes].value_or(0));  // who has one heart left keeps it
  constexpr double few = 4, least = 2;  // they look up once while they can still do much, and then at each wound
  const bool is_deadly = health_ <= least || (health_ <= few && health > few);
  const bool goes_on = !pain_.empty() && pain_of(player_) == pain_,
             is_borne = !is_deadly && goes_on && (bears_pain_ || is_spared(player_));
  if ((health_ < health && !is_borne) || known != escapes_) return "a wound";
  if (is_mount_hurt()) return cat("a wound of your ", called(mount_));
  if (const std::string seat = broken_seat(player_); !seat.empty()) return cat("the end of your ", seat);
  if (const std::string heard = newly_heard(player_, captions_); !heard.empty()) return heard;
  if (region != region_) return "a journey";
  // Who burns already hears nothing new when lava runs onto them, and one moment in it may be the last.
  const std::string lava = harmful_liquid_around(player_);
  if (std::exchange(lava_, lava).empty() && !lava.empty() && is_aflame(player_)) return lava;
  const std::string coming = lava_coming_to(player_);
  if (std::exchange(lava_coming_, coming).empty() && !coming.empty()) return cat(coming, ", which runs towards you");
  const double fall_speed = -player_.velocity().y;
  const Warning end = told_end_of_glide(player_, fall_speed > std::exchange(fall_speed_, fall_speed));
  if (end.urgency > std::exchange(end_of_glide_, end.urgency)) return end.words;
  if (const std::string fall = newly_told_fall(player_); !fall.empty()) return fall;
  // Who has less than half of it has read so, but not that the way up will soon take all that is left.
  const bool has_most = player_.breath() > player_.properties().breath_max / 2.0,
             breathes_out = player_.breath() < breath_ && (has_most || had_time_to_rise_);
  const bool lacks =
      is_under_water(player_) && (lacks_air(player_, breath_) || (breathes_out && must_come_up(player_)));
  if (lacks && rises(player_) && (!lacks_air(player_, breath_) || gets_up_in_time(player_))) return friends_.hurt();
  breath_ = player_.breath();
  return lacks ? "lack of air" : friends_.hurt();
}

bool is_beside_fuse(Player player) { return !fuses_beside(player).empty(); }

void wait_a_moment(Hand& hand, double longest, const std::function<bool()>& goes_on) {
  constexpr double step = 0.1;
  for (double left = longest; left > step / 2 && goes_on() && !is_beside_fuse(hand.player()); left -= step)
    hand.wait(step);
}
void wait_while(Hand& hand, double longest, const std::function<bool()>& goes_on) {
  Alarm alarm(hand.player());
  wait_a_moment(hand, longest, [&] { return goes_on() && alarm.rings().empty(); });
}

}  // namespace engine
