/*
 * Finds ways through water to air, and steers a swimmer along them. A search spreads over the
 * nodes of a box from near to far, remembers the step that led to each, and gives the way back as
 * positions of feet. Diver turns such a way into keys and look for one step of time at a time;
 * swim_to_air plays them, and searches again without the node where they got stuck. Breaking a lid
 * is weighed against swimming in seconds. Other parts plan long dives from air to air and tell
 * those who breathe where to make room for others.
 */
#include "engine/terminal/diving.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <numbers>
#include <queue>
#include <set>
#include <utility>
#include "engine/client/seen.h"
#include "engine/objects/body.h"
#include "engine/server/clicks.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/land_reader.h"
#include "engine/terminal/look.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/way.h"
#include "engine/world/world.h"

namespace engine {

// Only monsters whose middle is in water count, not one that walks on the shore nearby.
bool is_guarded(Vec air) {
  constexpr double near = 20;
  return std::ranges::any_of(objects_near(air, near), [](Object object) {
    return object[is_monster] && is_swum_in(def_at(node_at(middle_of(Pointed{Pointed::object, {}, {}, object.id()}))));
  });
}

namespace {

constexpr double step = 0.1;  // seconds
constexpr double speed = 2;   // nodes a second, up, down and ahead
constexpr double nodes_in_a_breath = 4;
constexpr double roughly = 0.1;  // nodes: so near one is there

Vec level(Vec v) { return {v.x, 0, v.z}; }
Box moved(const Box& box, Vec by) {
  return {box.x0 + by.x, box.y0 + by.y, box.z0 + by.z, box.x1 + by.x, box.y1 + by.y, box.z1 + by.z};
}
bool overlap(const Box& a, const Box& b) {
  return a.x0 < b.x1 && a.x1 > b.x0 && a.y0 < b.y1 && a.y1 > b.y0 && a.z0 < b.z1 && a.z1 > b.z0;
}

// With another one left for what holds them up on the way.
bool has_breath_for(Player player, double nodes, double more = 0) {
  // 12 nodes take 12 / 4 = 3 breaths, and with the one in reserve 4. A negative "more" gives up
  // the reserve, as gets_up_in_time does.
  return player.breath() >= nodes / nodes_in_a_breath + 1 + more;
}

// Where whoever floats over that column gets out of it: ashore, or aside in the water.
std::optional<Vec> place_beside(Player player, Pos column) {
  // Tries the eight columns around at four heights and keeps the nearest place. There must be room
  // there and also straight above the present feet at that height, as they rise first and then go
  // aside.
  constexpr double steps_up[] = {0, 0.6, 1.1, 1.6}, deep = 1.5;
  const Vec feet = player.pos();
  std::optional<Vec> nearest;
  for (const int x : {-1, 0, 1})
    for (const int z : {-1, 0, 1})
      for (const double up : steps_up) {
        const Vec place{1.0 * column.x + x, feet.y + up, 1.0 * column.z + z};
        if ((x == 0 && z == 0) || (nearest && distance(place, feet) >= distance(*nearest, feet))) continue;
        const bool is_free = has_room(player, place) && has_room(player, feet + Vec{0, up, 0});
        if (is_free && ground_under(place, deep) && harm_at(player, place).empty()) nearest = place;
      }
  return nearest;
}
// Of their own column, so it tells whether they could leave the hole they float in.
bool can_make_room(Player player) { return swims(player) && place_beside(player, node_at(player.pos())); }

// Such as a boat in a hole in the ice. Friends who can make room aren't in the way for long.
std::vector<Box> things_near(Player player, double far, bool with_friends = false) {
  // Boxes in world positions. Other players are left out unless with_friends is set, and then only
  // those who hang on nothing and can't make room are in; the player is never an obstacle to
  // themselves.
  std::vector<Box> things;
  for (const Object thing : objects_near(player.pos(), far)) {
    const bool stays =
        thing.is_player() ? with_friends && !thing.parent() && !can_make_room(Player(thing)) : is_obstacle(thing);
    if (thing != player && stays) things.push_back(moved(thing.collision_box(), thing.pos()));
  }
  return things;
}
bool is_taken(const std::vector<Box>& things, const Box& body) {
  return std::ranges::any_of(things, [&](const Box& thing) { return overlap(body, thing); });
}

// Who holds the jump key, and doesn't rise on out of it, as from a fence under water or past the rung in a hole.
bool rises_into_air(Player player, Vec feet) {
  // Where the eyes would be if the feet were there, as the eyes' height over the feet is kept.
  const Pos head = node_at(feet + player.eye_pos() - player.pos());
  return has_air_at(player, feet) && !(is_swum_in(def_at(node_at(feet + Vec{0, 0.1, 0}))) && has_water_over(head));
}
// Below a rung they keep their height.
bool breathes_at(Player player, Vec feet) {
  const Pos head = node_at(feet + player.eye_pos() - player.pos());
  return rises_into_air(player, feet) || (def_at(head).climbable && has_air_at(player, feet));
}

// What they stand or swim on, such as a chest or a bed, is their floor.
Pos place_of_feet(Vec feet) {
  constexpr double wide = 0.3, little = 0.1;
  // For a bed whose top is 0.06 above its node's middle, feet on it are at 0.06. As 0.06 < 0.06 +
  // 0.1 and the box reaches under them, their place is the node above. Else a search would begin
  // inside something solid.
  const Pos pos = node_at(feet + Vec{0, little, 0});
  const ItemDef& def = def_at(pos);
  const Vec in = feet - Vec(pos);
  const auto is_floor = [&](const Box& box) {
    return box.y1 < in.y + little && box.x0 < in.x + wide && box.x1 > in.x - wide && box.z0 < in.z + wide &&
           box.z1 > in.z - wide;
  };
  return def.walkable && !def.climbable && std::ranges::any_of(node_boxes(pos), is_floor) ? pos.above() : pos;
}

// Of a swimmer, into the air or up against a lid.
struct Rise {
  // How far the feet can go up, in quarters of a node.
  double nodes = 0;
  bool ends_in_air = false;  // and not below a lid
};
Rise rise_of(Player player) {
  constexpr double highest = 100, little_higher = 0.25;
  const std::vector<Box> things = things_near(player, highest);
  for (double up = 0; up < highest; up += little_higher) {
    const Vec feet = player.pos() + Vec{0, up, 0};
    // Room is asked first, so a lid counts even where the head would already have air. In air from
    // the beginning the answer is 0 nodes, ending in air.
    if (!has_room(player, feet) || is_taken(things, moved(player.collision_box(), feet))) return {up, false};
    if (rises_into_air(player, feet)) return {up, true};
    if (is_gap(place_of_feet(feet))) return {up, false};
  }
  return {highest, false};
}

// Until they drown.
double farthest_swim(Player player) {
  // With 10 breaths and 20 health this is 10 * 4 + 20 * 1 = 60 nodes.
  constexpr double nodes_for_a_health = 1;
  return player.breath() * nodes_in_a_breath + player.health() * nodes_for_a_health;
}

// What it takes to break one's way up with what one carries.
class Breaker {
 public:
  // The time from the lid up to the air; the way to the lid isn't in it.
  struct Work {
    double seconds = 0;
    std::string tool{};  // to take into the hand first, or ""
  };

  // Gathers the carried tools, without those that do something of their own when used. tools_[i]
  // belongs to the times at index i + 1, because index 0 is what they hold now.
  explicit Breaker(Player player) : player_(player) {
    for (const ItemStack& stack : player.inventory().list("main"))
      if (!stack.empty() && stack.def().tool && !stack.def().on_use) tools_.push_back(stack);
  }

  // To the air, through all that lies between.
  std::optional<Work> break_up(Pos lid) {
    constexpr int thickest = 3, highest = 60;
    constexpr double click = 0.2, little = 1;        // seconds: at a hatch, and for which nobody changes tools
    constexpr double buries = 5;                     // seconds, by the sand over a hole
    std::vector<double> seconds(tools_.size() + 1);  // first that with what they hold
    int layers = 0;
    for (int up = 0;; ++up) {
      // Adds up, for each tool at once, the time for every node of the column until the air is
      // reached, so one tool is weighed for the whole way and not for each layer.
      const Pos pos = lid.above(up);
      const ItemDef& def = def_at(pos);
      // Only solid nodes in a row count as thickness: three of stone, one of water and three of
      // stone will do, but four of stone won't.
      layers = def.walkable ? layers + 1 : 0;
      // Water passes through protected land, while a solid node or a gap there ends the attempt,
      // even a hatch that a click would open.
      const bool is_shut = (def.walkable || is_gap(pos)) && is_protected(pos, player_.name());
      if (def.damage_per_second > 0 || layers > thickest || is_shut || up == highest) return {};
      // The end: this node is neither solid nor water, and no water lies on it.
      if (!def.walkable && !is_swum_in(def) && !is_swum_in(def_at(pos.above()))) break;
      const bool is_dug = is_gap(pos), opens = !is_dug && def.walkable && is_door(def) && is_clicked(pos);
      const bool falls = up > 0 && def.groups["falling_node"];
      // A hatch takes a click of 0.2 seconds, a node of water 1 / 2 = 0.5, and anything else its
      // digging time. A hatch with two nodes of water above it makes 1.2. Sand above the first
      // node costs 5 more, as it comes down into the hole.
      for (std::size_t i = 0; i < seconds.size(); ++i)
        seconds[i] += opens ? click : is_dug || def.walkable ? times_at(pos)[i] + (falls ? buries : 0) : 1 / speed;
    }
    const auto fastest = std::ranges::min_element(seconds);
    // One layer that can't be dug makes a sum infinite; when even the least is so, there is no way
    // up here.
    if (!std::isfinite(*fastest)) return {};
    // Also covers the case that index 0 is the fastest, so below the index is at least 1 and the
    // subtraction stays in range.
    if (seconds.front() <= *fastest + little) return Work{seconds.front()};
    return Work{*fastest, called(ItemStack(tools_[fastest - seconds.begin() - 1].name))};
  }

 private:
  // Kept by node name, since a column often holds the same node many times. The times hold for the
  // inventory as it was when the Breaker was made, so it mustn't outlive a change of that.
  const std::vector<double>& times_at(Pos pos) {
    std::vector<double>& times = times_[node_name(pos)];
    if (!times.empty()) return times;
    const Groups& groups = def_at(pos).groups;
    const auto time_with = [&](const ToolCaps& caps, int wear) {
      const DigParams dug = dig_params(groups, caps, wear);
      // Infinite means not at all. It needs no special case in the sums, where it stays infinite.
      return dug.diggable && def_at(pos).diggable ? dug.time : std::numeric_limits<double>::infinity();
    };
    const double by_hand = time_with(hand_of(player_).tool_caps(), 0);
    times.push_back(dig_time(player_, pos).value_or(by_hand));
    for (const ItemStack& tool : tools_) {
      const double time = time_with(tool.tool_caps(), tool.wear);
      // A tool that can't dig this is no worse than the bare hand.
      times.push_back(std::isfinite(time) ? time : by_hand);
    }
    return times;
  }

  const Player player_;
  std::vector<ItemStack> tools_;
  std::map<Name, std::vector<double>> times_;
};

// The water in which somebody looks.
struct Basin {
  // Both corners belong to it.
  Pos low, high;
  static Basin around(Vec feet, double farthest) {
    const int far = static_cast<int>(std::ceil(farthest));
    return {place_of_feet(feet) - Pos{far, far, far}, place_of_feet(feet) + Pos{far, far, far}};
  }
  bool holds(Pos pos) const {
    return pos.x >= low.x && pos.y >= low.y && pos.z >= low.z && pos.x <= high.x && pos.y <= high.y && pos.z <= high.z;
  }
  std::size_t size() const { return index_of(high) + 1; }
  // Numbers the nodes without gaps. From low 0,0,0 to high 2,3,4 the widths are 3, 4 and 5: node
  // 1,2,3 gets (1 * 4 + 2) * 5 + 3 = 33, and high gets 59, which makes the size 60. Ask holds
  // first, because a node outside gets a number that is another's or past the end.
  std::size_t index_of(Pos pos) const {
    const Pos at = pos - low, wide = high - low + Pos{1, 1, 1};
    return (std::size_t(at.x) * wide.y + at.y) * wide.z + at.z;
  }
};

// Through the water on all sides, and not only over its bottom or along the ice.
class AirSearch {
 public:
  AirSearch(
      Player player, double farthest, const std::set<Pos>& shut, bool with_friends = true, std::optional<Vec> near = {})
      : AirSearch(player, Basin::around(player.pos(), farthest), farthest, shut, with_friends, near) {}
  // An AirSearch is good for one search: the costs and places it fills are never cleared. There is
  // one list of places for each cost from 0 to the farthest, 126 of them for 12.5 nodes. With
  // "near", only air close to that point counts.
  AirSearch(Player player, const Basin& basin, double farthest, const std::set<Pos>& shut = {},
      bool with_friends = true, std::optional<Vec> near = {})
      : player_(player),
        start_(place_of_feet(player.pos())),
        basin_(basin),
        known_(basin.size()),
        places_(static_cast<std::size_t>(farthest * node_long) + 1),
        things_(things_near(player, farthest, with_friends)),
        shut_(shut),
        near_(near),
        lying_(player.collision_box()),
        upright_(upright(lying_)) {}

  std::optional<WayToAir> find() {
    return search([&](Pos place, double) { return has_air(place); });
  }

  // Where they have named it with its height.
  std::optional<WayToAir> find_named() {
    is_named_ = true;
    return find();
  }

  // Such as the next door on the way home, when they have put some up.
  std::optional<WayToAir> find_towards(Vec goal) {
    // Air must bring them more than 6 nodes nearer: from 20 nodes away one with 15 left won't do,
    // one with 13 will. After that only air still nearer to the goal replaces it.
    constexpr double considerable = 6;
    double nearest = distance(player_.pos(), goal) - considerable;
    std::optional<Pos> best;
    // The test never says yes, so the search goes through all it can reach, and the best place is
    // picked up on the side.
    search([&](Pos place, double) {
      const double left = distance(Vec(place), goal);
      if (left >= nearest || !has_air(place)) return false;
      nearest = left;
      best = place;
      return false;
    });
    return best ? std::optional(way_to(*best)) : std::nullopt;
  }

  // On from each air with all their breath, and through the dry rooms between.
  LongDive find_dive(Vec goal, double back) {
    // Goes first where the way so far and a guess at the rest are least. A place may be entered
    // again with more breath left, as a dearer way past some air can lead on where the short one
    // can't. If the goal isn't reached, the dive leads to the best place from which they can still
    // come back.
    constexpr std::size_t most = 250'000;
    constexpr int haste = 2, little = 2 * node_long;  // a way that is a little longer will do
    const std::vector<Pos> ends = ends_at(place_of_feet(goal));
    const bool ends_in_air = std::ranges::none_of(ends, [&](Pos end) { return bool(land_.kind_at(end).is_swum_in); });
    // Nothing near the goal has room for them, so there are no legs.
    if (ends.empty()) return {.ends_in_air = true};
    const Pos there = ends.front();
    // A guess at the remaining cost, with slanting steps counted as such: 3 and 2 aside and 1 up
    // make 3 * 10 + 2 * 4 + 1 = 39. Height of its own cost counts only if it is more than the way
    // aside.
    const auto left = [&](Pos place) {
      const Pos off = place - there;
      const int x = std::abs(off.x), y = std::abs(off.y), z = std::abs(off.z);
      return std::max(std::max(x, z) * node_long + std::min(x, z) * (slanting - node_long), y * node_long) + y;
    };
    const auto is_there = [&](Pos place) { return std::ranges::find(ends, place) != ends.end(); };
    const auto dive_to = [&](const std::vector<Stroke>& strokes, int end, bool arrives) {
      LongDive dive = dive_along(strokes, end, arrives);
      dive.ends_in_air = ends_in_air;
      return dive;
    };
    // Breath in the units of costs: 10 breaths are 400, and one is 40.
    const int all = cost_of(player_.properties().breath_max), one = cost_of(1);
    // What has been used of a full breath already; with the eyes out of the water it is nothing.
    const int begun = is_swum_in(def_at(node_at(player_.eye_pos()))) ? all - cost_of(player_.breath()) : 0;
    const int more_back = begun ? static_cast<int>(back * node_long) - begun : 0;
    // Whoever dives on must be able to turn round, so what is used counts twice. With 400 in all
    // and one breath to be left, up to 180 may be used. Before the first air on the way, the
    // farther way back to the air behind them is added.
    const auto comes_back = [&](const Stroke& at, int breaths_left) {
      return at.used == 0 || 2 * at.used + (at.has_breathed ? 0 : more_back) <= all - breaths_left * one;
    };
    // Nobody goes far round to come a little nearer.
    const auto badness = [&](const Stroke& at) { return distance(at.place, there) + at.cost / (2.0 * node_long); };
    std::vector<Stroke> strokes{{start_, -1, 0, begun, begun == 0}};
    std::priority_queue<std::pair<int, int>, std::vector<std::pair<int, int>>, std::greater<>> open;
    if (room_at(start_) == Room::shut) known_at(start_).room = Room::tight;  // they are there
    known_at(start_).cost = static_cast<std::uint16_t>(begun + 1);
    open.emplace(0, 0);
    int nearest = 0;
    while (!open.empty() && strokes.size() < most) {
      const int number = open.top().second;
      open.pop();
      const Stroke at = strokes[number];
      // Meanwhile somebody came there with more breath left, and that stroke is in the queue by
      // itself.
      if (known_at(at.place).cost != at.used + 1) continue;
      // The goal itself may leave one breath after the way back; a place to end at for want of it
      // has to leave two.
      if (is_there(at.place) && comes_back(at, 1)) return dive_to(strokes, number, true);
      if (comes_back(at, 2) && badness(at) < badness(strokes[nearest])) nearest = number;
      for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
          for (int z = -1; z <= 1; ++z) {
            const Pos by{x, y, z}, to = at.place + by;
            if (by == Pos{} || !basin_.holds(to)) continue;
            Known& known = known_at(to);
            // A cost of 1 means that they were there with full breath, which can't be bettered.
            if (known.cost == 1 || room_at(to) == Room::shut || !leads_on(at, by)) continue;
            // In the water it takes a place to float with the head out; in a room it's enough that
            // no water is over the node.
            const bool breathes = land_.kind_at(to).is_swum_in ? has_air(to) : !land_.kind_at(to.above()).is_swum_in;
            const int far = x && z ? slanting : node_long, used = breathes ? 0 : at.used + far;
            // At least half a breath is kept before the first air, and a whole one after it. A
            // known place is entered again only if that saves more than 20, or 2 nodes of breath;
            // else the strokes would multiply for next to nothing.
            if (used > all - (at.has_breathed ? one : one / 2) || (known.cost && known.cost <= used + 1 + little))
              continue;
            // Asked after the cheaper tests, as it may have to measure the room between the two
            // places.
            if (!leads(at.place, by)) continue;
            known.cost = static_cast<std::uint16_t>(used + 1);
            // Going up or down costs one more than going level, so between equal ways the flatter
            // one wins.
            strokes.push_back({to, number, at.cost + far + std::abs(y), used, at.has_breathed || breathes});
            open.emplace(strokes.back().cost + haste * left(to), static_cast<int>(strokes.size()) - 1);
          }
    }
    return dive_to(strokes, nearest, false);
  }

  // Where they get through the lid soonest.
  std::optional<Opening> find_opening(Breaker& breaker) {
    // Weighs the swim and the breaking together for every lid within reach, and keeps the least
    // sum. Of equal ones the lid least far aside is taken.
    std::optional<Opening> best;
    Pos below{};
    double nearest = 0;  // of those that take equally long
    search([&](Pos place, double nodes) {
      const double away = nodes / speed;
      // Places come from near to far, so once the swim alone takes longer than the best in all,
      // nothing later can win. With a best of 6 seconds that is beyond 12 nodes.
      if (best && away > best->seconds) return true;
      // The feet are in "place" and the head in the node above, so the lid is the second.
      const Pos lid = place.above(2);
      // Either something solid so low that nobody can get their head under it upright any higher,
      // or a gap without water, into which they would have to break.
      const bool is_below_lid =
          (land_.kind_at(lid).walkable && room_at(place.above()) == Room::shut) ||
          (!land_.kind_at(lid).is_swum_in && is_gap(lid));
      if (!land_.kind_at(place).is_swum_in || !is_below_lid) return false;
      const auto work = breaker.break_up(lid);
      if (!work) return false;
      const double seconds = away + work->seconds, aside = length(level(place - start_));
      if (best && (seconds > best->seconds || (seconds == best->seconds && aside >= nearest))) return false;
      nearest = aside;
      best = Opening{.lid = {.node = lid, .axis = 'y'}, .seconds = seconds, .tool = work->tool};
      below = place;
      return false;
    });
    if (!best) return {};
    best->way = way_to(below);
    best->way.ends_below_lid = true;
    return best;
  }

 private:
  // From near to far, until one will do.
  std::optional<WayToAir> search(const std::function<bool(Pos place, double nodes)>& will_do) {
    // Takes the places in the order of their cost, so the first that will do is the cheapest.
    // Nothing costs more than places_ has lists for, which is what limits the way to "farthest".
    Known& start = known_at(start_);
    if (room_at(start_) == Room::shut) start.room = Room::tight;  // they are there
    start.cost = 1;
    places_[0].push_back(start_);
    for (std::size_t cost = 0; cost < places_.size(); ++cost)
      for (std::size_t i = 0; i < places_[cost].size(); ++i) {  // more come in meanwhile
        const Pos place = places_[cost][i];
        // The same place can stand in several lists when a cheaper way to it was found later; only
        // the entry with its present cost counts.
        if (known_at(place).cost != cost + 1) continue;
        if (will_do(place, 1.0 * cost / node_long)) return way_to(place);
        const NodeKind there = land_.kind_at(place);
        const bool is_top_rung =
            there.climbable && land_.kind_at(place.above()).is_swum_in;  // below which one breathes
        // Other dry places are looked at, as air may be there, but the way doesn't lead on through
        // them.
        if (there.is_swum_in || place == start_ || is_top_rung || there.may_be_door)
          go_on(place, static_cast<int>(cost));
      }
    return {};
  }

  // A node straight ahead costs 10, and one aslant in x and z 14, for 1.41 nodes. Height adds
  // nothing, so a step up and ahead costs 10 as well.
  static constexpr int node_long = 10, slanting = 14;  // of costs
  // Hundredths let the shift aside be kept in an int8, which reaches to 1.27 nodes.
  static constexpr double finest = 100;                // parts of a node
  // In "low" there is room only for a body that lies flat. In "tight" the body fits, but perhaps
  // aside of the middle, so steps into it and out of it are measured; between two "free" nodes a
  // straight step isn't.
  enum class Room : std::uint8_t { unknown, shut, low, tight, free };
  struct Known {
    // In search this is the cost of the way, in find_dive the breath used since the last air.
    // Either is kept one higher, so that 0 can mean unknown.
    std::uint16_t cost = 0;  // and 1; 0: nobody has been there
    Room room = Room::unknown;
    std::int8_t x = 0, y = 0, z = 0;       // the step that led there
    std::int8_t aside_x = 0, aside_z = 0;  // where there is room beside a leaf
  };

  // Who swims fast or crawls lies flat. They get up where they can, and then get under nothing low any more.
  static Box upright(Box body) {
    constexpr double high = 1.8;
    body.y1 = std::max(body.y1, high);
    return body;
  }

  // The middle of the node's floor, moved to where there is room. The shift is 0 until find_room
  // has set it, and find_room relies on this when it asks for the middle.
  Vec feet_in(Pos place) {
    const Known& known = known_at(place);
    return Vec(place) + Vec{known.aside_x / finest, -0.5, known.aside_z / finest};
  }
  Known& known_at(Pos place) { return known_[basin_.index_of(place)]; }

  bool fits(Vec feet, const Box& shape) {
    const Box body = moved(shape, feet);
    if (is_taken(things_, body)) return false;
    // A quick look settles the clear cases, and only if it is unsure are the exact boxes asked.
    const LandReader::InWay in_way = land_.look_for_room(body);
    if (in_way != LandReader::InWay::unsure) return in_way == LandReader::InWay::nothing;
    return !land_.is_stopped(body, [](Pos) { return true; });
  }
  Room room_at(Pos place) {
    Known& known = known_at(place);
    // Found once and kept. So when a search writes "tight" over a start that seems shut, that
    // stays in force for the rest of it.
    if (known.room == Room::unknown) known.room = find_room(place, known);
    return known.room;
  }
  Room find_room(Pos place, Known& known) {
    const Vec middle = feet_in(place);
    if (shut_.contains(place) || (!land_.is_calm(place) && !harm_at(player_, middle).empty())) return Room::shut;
    // Something solid here or at the head, which may have room only at one side.
    const bool is_tight = land_.kind_at(place).walkable || land_.kind_at(place.above()).walkable;  // an open door, say
    if (!is_tight && fits(middle, upright_)) return Room::free;
    constexpr double beside_friend = 0.44;
    const auto fits_there = [&](Vec feet) { return fits(feet, upright_); };
    auto room = is_tight ? middle_of_room(middle, fits_there) : std::nullopt;
    // Beside something in the way, a place farther from the middle is good enough, but only when
    // none is found nearer.
    if (is_tight && !room && !things_.empty()) room = middle_of_room(middle, fits_there, beside_friend);
    // Nobody fits upright. The flat body gets a try if it is lower at all, and only in the middle.
    if (!room) return lying_.y1 < upright_.y1 && fits(middle, lying_) ? Room::low : Room::shut;
    known.aside_x = static_cast<std::int8_t>(std::lround((room->x - middle.x) * finest));
    known.aside_z = static_cast<std::int8_t>(std::lround((room->z - middle.z) * finest));
    return Room::tight;
  }
  const Box& shape_at(Pos place) { return room_at(place) == Room::low ? lying_ : upright_; }
  // Measures the body half way between the two places; the ends were measured by room_at.
  bool leads_straight(Pos from, Pos to) { return fits((feet_in(from) + feet_in(to)) / 2, shape_at(from)); }
  // Past a friend who stands in the same door: first aside, then ahead.
  Vec place_before(Pos from, Pos to) { return feet_in(to) - Vec(to - from); }
  bool leads_round(Pos from, Pos to) {
    const Vec before = place_before(from, to);
    return fits(before, shape_at(from)) && fits((before + feet_in(to)) / 2, shape_at(from));
  }
  // Also past the corners.
  bool leads(Pos from, Pos by) {
    // From a low place one may get up, but from where one is upright nothing low is entered. A
    // straight step may go round by place_before when the direct one is blocked.
    const Pos to = from + by;
    const Room there = room_at(to), here = room_at(from);
    if (there == Room::shut || (there == Room::low && here != Room::low)) return false;
    if (std::abs(by.x) + std::abs(by.y) + std::abs(by.z) == 1)
      return (here == Room::free && there == Room::free) || leads_straight(from, to) || leads_round(from, to);
    // A slanting step cuts across its neighbours, so every node of the block it spans must be
    // free. For a step of 1 in x and z that's four nodes; tight ones are entered straight only.
    for (const int x : {0, by.x})
      for (const int y : {0, by.y})
        for (const int z : {0, by.z})
          if (room_at(from + Pos{x, y, z}) != Room::free) return false;
    return true;
  }

  // Out of an open hatch in the water only with a jump.
  bool rises_from(Pos from) {
    // In the water and on a ladder one can go up anywhere; elsewhere it takes firm ground to jump
    // from.
    const NodeKind there = land_.kind_at(from);
    return there.is_swum_in || there.climbable || course_of(player_).on_ground;
  }

  void go_on(Pos from, int cost) {
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y)
        for (int z = -1; z <= 1; ++z) {
          const Pos by{x, y, z}, to = from + by;
          const std::size_t next = cost + (x && z ? slanting : node_long);
          // The box is asked before known_at, whose index would be wrong outside of it.
          if (next >= places_.size() || !basin_.holds(to) || (by.y > 0 && !rises_from(from))) continue;
          // An equally cheap way replaces the known one if its last step is level and the old
          // one's wasn't. The place already stands in the list for that cost, so it isn't put in
          // again.
          Known& known = known_at(to);
          // Up or down at once, and then ahead: who is struck on the way is no longer above the door then.
          const bool is_level = known.cost == next + 1 && by.y == 0 && known.y != 0;
          if ((known.cost && known.cost <= next + 1 && !is_level) || !leads(from, by)) continue;
          known.cost = static_cast<std::uint16_t>(next + 1);
          known.x = static_cast<std::int8_t>(x);
          known.y = static_cast<std::int8_t>(y);
          known.z = static_cast<std::int8_t>(z);
          if (!is_level) places_[next].push_back(to);
        }
  }

  // Of who names that place: there, or below it when it's at the height of their head; else on top of what stands
  // there, beside it, such as the wall of a ruin or of a mine, or on the bottom in which it is buried.
  std::vector<Pos> ends_at(Pos place) {
    constexpr int deepest = 3;
    const auto is_free = [&](Pos at) { return room_at(at) != Room::shut; };
    if (is_free(place)) return {place};
    const bool is_open = !land_.kind_at(place).walkable;
    // An open node with no room for the feet is taken as the height of the head; a solid one as
    // something to stand on.
    if (const Pos end = is_open ? place.below() : place.above(); is_free(end)) return {end};
    std::vector<Pos> ends;
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y)
        for (int z = -1; z <= 1; ++z)
          if (const Pos beside = place + Pos{x, y, z}; is_free(beside)) ends.push_back(beside);
    // Only for a solid place with nothing free around it. One above was tried already, so this
    // looks at two and three above, and the lowest free one wins.
    for (int up = 2; up <= deepest && ends.empty() && !is_open; ++up)
      if (is_free(place.above(up))) ends.push_back(place.above(up));
    return ends;
  }

  // Of a long dive.
  struct Stroke {
    // The steps of a dive refer to each other by number, since the vector that holds them moves as
    // it grows. The first has -1 before it.
    Pos place;
    int before;         // the number of that one
    int cost, used;     // of all, and since the last air
    bool has_breathed;  // on the way there
  };
  static int cost_of(double breaths) { return static_cast<int>(breaths * nodes_in_a_breath * node_long); }
  // In a room one walks, climbs and jumps.
  enum class Hold { none, falls, low, stands };
  // Says how somebody gets on in a dry node. With ground 0.5 below the feet they stand, at 1.0
  // they are low, and past 1.6 they fall. Full daylight at noon, or light that isn't known, counts
  // as open sky and holds nobody.
  Hold hold_at(Pos place) {
    constexpr double step_up = 0.6, jump = 1.6, noon = 0.5;
    constexpr int full = 15;
    if (land_.kind_at(place).climbable || land_.kind_at(place.below()).climbable) return Hold::stands;
    if (natural_light_at(place.above(), noon).value_or(full) >= full) return Hold::none;  // as over the ice
    const Vec feet = feet_in(place);
    const auto ground = land_.ground_under(feet, deepest_step);
    if (!ground) return Hold::none;
    const double deep = feet.y - ground->height;
    return ground->is_held || deep > jump ? Hold::falls : deep > step_up ? Hold::low : Hold::stands;
  }
  // Along the top of the water nobody dives.
  bool leads_on(const Stroke& at, Pos by) {
    // Under water any step is allowed, but with no breath used, so at the surface, only a step
    // down or the very first. In a room one goes up or down without going aside, climbs up only
    // from a firm stand, and from a low place goes level only onto a firm one.
    const Pos to = at.place + by;
    const bool swims = land_.kind_at(at.place).is_swum_in, dives = land_.kind_at(to).is_swum_in;
    if (swims && dives) return at.used > 0 || by.y < 0 || at.before < 0;
    if (by.y && (by.x || by.z)) return false;
    const Hold there = dives ? Hold::stands : hold_at(to), here = swims ? Hold::stands : hold_at(at.place);
    if (there == Hold::none) return false;
    if (by.y == 0) return here == Hold::stands || (here == Hold::low && there == Hold::stands);
    return by.y < 0 || here == Hold::stands;
  }
  // Past air that they don't need yet.
  LongDive dive_along(const std::vector<Stroke>& strokes, int end, bool arrives) {
    // Cuts the strokes into legs, each either a walk through dry rooms or a swim from air to air.
    // The strokes point backwards, so they are gathered from the end and turned round.
    constexpr int in_one_go = 24 * node_long, beside = 2 * node_long;
    std::vector<Stroke> all;
    for (int at = end; at >= 0; at = strokes[at].before) all.push_back(strokes[at]);
    std::ranges::reverse(all);
    const std::size_t last = all.size() - 1;
    const auto is_dry = [&](std::size_t i) { return all[i].used == 0 && !land_.kind_at(all[i].place).is_swum_in; };
    const auto walks_on = [&](std::size_t i) { return i < last && is_dry(i) && is_dry(i + 1); };
    // The next place with air after i, or the last one if there is none.
    const auto next_air = [&](std::size_t i) {
      for (++i; i < last && all[i].used > 0;) ++i;
      return i;
    };
    const auto cost = [&](std::size_t from, std::size_t to) { return all[to].cost - all[from].cost; };
    // From under water they set out with less breath, and from an end under water they want back to the last air.
    const auto lasts_until = [&](std::size_t from, std::size_t to) {
      return all[from].used + cost(from, to) + all[to].used <= in_one_go;
    };
    LongDive dive{.arrives = arrives};
    for (std::size_t from = 0, to = 0; from < last; from = to) {
      const bool walks = walks_on(from), breathes = all[from].used == 0;
      if (walks)
        while (walks_on(to)) ++to;
      else to = next_air(from);
      // Skips air that isn't needed, but never the beginning of a walk, as that is a leg of its
      // own. Air within 2 nodes of where they breathed is always skipped.
      while (!walks && to < last && !walks_on(to) &&
             ((breathes && cost(from, to) <= beside) || lasts_until(from, next_air(to))))
        to = next_air(to);
      WayToAir way{.nodes = 1.0 * cost(from, to) / node_long, .ends_below_lid = all[to].used > 0, .passes_air = true};
      // go_back gives the places from the end to the beginning, which the reverse below puts
      // right.
      for (std::size_t at = to; at > from; --at) go_back(way.places, all[at].place, all[at - 1].place);
      way.places.push_back(feet_in(all[from].place));
      std::ranges::reverse(way.places);
      if (!walks && !way.ends_below_lid) get_up(way, all[to].place);
      dive.legs.push_back({std::move(way), walks});
    }
    return dive;
  }

  // Such as the place of the door that they have just dug.
  static bool is_filling(Pos gap) {
    constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    // An empty node with a water source at one of its four sides will hardly stay empty, so it
    // doesn't count as air.
    const auto is_source = [&](Pos side) {
      const ItemDef& def = def_at(gap + side);
      return is_swum_in(def) && def.liquid == Liquid::source;
    };
    return def_at(gap).draw == Draw::airlike && std::ranges::any_of(sides, is_source);
  }

  // Where they also stay. Beside a waterfall they would fall, and from a fence under water they rise on.
  bool has_air(Pos place) {
    constexpr double beside = 1.5;
    if (near_ && length(level(Vec(place) - *near_)) > beside) return false;
    if (near_ && is_named_ && std::abs(place.y - near_->y) > beside) return false;
    const NodeKind there = land_.kind_at(place);
    // Who lies flat has the head in the same node as the feet.
    const Pos head = room_at(place) == Room::low ? place : place.above();
    if (land_.kind_at(head).is_swum_in ||
        (there.is_swum_in && has_water_over(head) && !land_.kind_at(head).climbable) || is_filling(head))
      return false;
    // Something must be below within the deepest step, or else they would only fall past the air.
    const auto ground = land_.ground_under(feet_in(place), deepest_step);
    return ground && (there.is_swum_in || there.climbable || !ground->is_held);
  }
  void go_back(std::vector<Vec>& places, Pos at, Pos from) {
    const Pos by = at - from;
    places.push_back(feet_in(at));
    const bool is_round_corner = std::abs(by.x) + std::abs(by.y) + std::abs(by.z) == 1 && !leads_straight(from, at);
    // The corner comes after the place because the list is still backwards; turned round, it is
    // passed first.
    if (is_round_corner && leads_round(from, at)) places.push_back(place_before(from, at));
  }
  // So that their head is in the air.
  void get_up(WayToAir& way, Pos end) {
    constexpr double afloat = 0.4, on_rung = 0.15;  // off whose end nobody slips back into the water
    const NodeKind there = land_.kind_at(end);
    if (there.is_swum_in && land_.kind_at(end.above()).climbable) return;  // above its rung may be water again
    const Vec higher = way.places.back() + Vec{0, there.is_swum_in ? afloat : on_rung, 0};
    // Only where an upright body has room that high; otherwise the end stays as it was.
    if ((there.is_swum_in || there.climbable) && fits(higher, upright_)) way.places.back() = higher;
  }
  WayToAir way_to(Pos end) {
    WayToAir way;
    // Follows the remembered steps back to the start. The result always has at least the start in
    // it, so callers may take its last place without asking.
    way.nodes = 1.0 * (known_at(end).cost - 1) / node_long;
    for (Pos at = end; at != start_;) {
      const Known& known = known_at(at);
      const Pos from = at - Pos{known.x, known.y, known.z};
      go_back(way.places, at, from);
      at = from;
    }
    const Vec first = feet_in(start_);  // where no shoulder meets what lies beside
    // Level with the feet as they are now, but moved aside to where there is room.
    way.places.push_back({first.x, player_.pos().y, first.z});
    std::ranges::reverse(way.places);
    if (end == start_ && land_.kind_at(end).climbable) way.places.push_back(first);  // a little down the ladder, or up
    get_up(way, end);
    return way;
  }

  const Player player_;
  const Pos start_;
  const Basin basin_;
  std::vector<Known> known_;
  std::vector<std::vector<Pos>> places_;  // by what the way there costs
  const std::vector<Box> things_;
  // A copy, so the set that was passed in may go away.
  const std::set<Pos> shut_;
  const std::optional<Vec> near_;
  bool is_named_ = false;
  // In this order, as upright_ is made from lying_.
  const Box lying_, upright_;
  LandReader land_{true};
};

// Weighs a way found by searching against just rising in the column. The search must be at least 2
// nodes shorter than the rise if that ends in air: with 20 nodes up it looks no farther than 18.
std::optional<WayToAir> find_air(Player player, const std::set<Pos>& shut) {
  constexpr double farthest = 60, considerable = 2, in_need = 2;  // breaths, which cost some health
  const Rise rise = rise_of(player);
  double most = std::min(farthest, farthest_swim(player));
  if (rise.ends_in_air) most = std::min(most, rise.nodes - considerable);
  // First with the friends who can't make room as obstacles, then as if they weren't there. Alone,
  // the second round would find the same as the first.
  for (const bool past_friends : {true, false})  // when there is no other, one may move in time
    if (most >= 1 && (past_friends || players().size() > 1))
      if (auto way = AirSearch(player, most, shut, past_friends).find()) {
        constexpr double near = 8, weak = 10;  // nodes, health
        const double breath = player.breath() + (player.health() > weak ? in_need : 0);
        // Rising may be better than a long way to a lower place with a monster near, such as an
        // air pocket. It must be within their breath, with 2 more breaths counted if they have
        // health to spare.
        const bool comes_up = rise.ends_in_air && way->nodes > near && rise.nodes < breath * nodes_in_a_breath;
        if (comes_up && way->places.back().y < player.pos().y && is_guarded(way->places.back())) break;
        return way;
      }
  if (!rise.ends_in_air) return {};
  // One place straight above, marked as only rising.
  return WayToAir{{player.pos() + Vec{0, rise.nodes, 0}}, rise.nodes, true};
}

}  // namespace

std::optional<Vec> middle_of_room(Vec feet, const std::function<bool(Vec feet)>& fits, double widest) {
  // Scans along one axis in steps of 0.04 and takes the middle between the first and the last that
  // fit: from -0.12 to 0.28 that is 0.08. Then the same along the other axis from there.
  constexpr double finely = 0.04;
  const auto go_to_middle = [&](Vec& place, double Vec::*axis) {
    const double middle = place.*axis;
    double low = widest, high = -widest;
    // Half a step past the end, so that rounding doesn't lose the last one.
    for (double off = -widest; off < widest + finely / 2; off += finely) {
      place.*axis = middle + off;
      if (!fits(place)) continue;
      low = std::min(low, off);
      high = std::max(high, off);
    }
    place.*axis = middle + (low + high) / 2;
    // If nothing fitted, low is still at +widest and high at -widest, so this is false.
    return low <= high;
  };
  // In both orders, because a scan along x may find nothing until z has been set right, and the
  // other way round.
  for (const auto& [first, second] : {std::pair(&Vec::x, &Vec::z), std::pair(&Vec::z, &Vec::x)})
    if (Vec place = feet; go_to_middle(place, first) && go_to_middle(place, second)) return place;
  return {};
}

// A node without water that has water right above it, such as an open hatch or an air pocket.
bool is_gap(Pos pos) {
  const ItemDef& def = def_at(pos);
  return !is_swum_in(def) && !def.climbable && is_swum_in(def_at(pos.above()));
}

// Rungs above the head are passed over, as a ladder doesn't say whether water is there.
bool has_water_over(Pos head) {
  Pos above = head.above();
  while (def_at(above).climbable) above = above.above();
  return is_swum_in(def_at(above));
}

std::optional<Vec> air_in_door(Vec place) {
  constexpr double deep = 2;
  const Pos pos = node_at(place);
  // Before the nodes are read, as the place may be far from everybody.
  load_block(block_of(pos));
  const bool lies_in_water = has_water_over(pos) || has_water_over(pos.above());  // of its lower half
  const auto hold = is_door(def_at(pos)) && lies_in_water ? ground_under(place - Vec{0, 0.5, 0}, deep) : std::nullopt;
  return hold ? std::optional(Vec{place.x, hold->height + 0.5, place.z}) : std::nullopt;
}

std::optional<WayToAir> way_to_air(Player player) { return find_air(player, {}); }

// Takes the way that way_to_air gives if it ends there, so that both agree. Else it searches only
// round the place, in height too, and only as far as breath lasts with one to spare: 6 breaths
// reach (6 - 1) * 4 = 20 nodes.
std::optional<WayToAir> way_to_named_air(Player player, Vec place) {
  constexpr double beside = 1.5;
  const auto is_there = [&](const std::optional<WayToAir>& way) {
    if (!way) return false;
    const Vec off = way->places.back() - place;
    return length(level(off)) < beside && std::abs(off.y) < beside;
  };
  const auto way = way_to_air(player);  // as an answer tells them
  if (is_there(way)) return way;
  const double most = (player.breath() - 1) * nodes_in_a_breath;
  return most >= 1 ? AirSearch(player, most, {}, true, place).find_named() : std::nullopt;
}

std::optional<WayToAir> way_to_air_near(Player player, Vec goal) {
  const double most = (player.breath() - 1) * nodes_in_a_breath;
  return most >= 1 ? AirSearch(player, most, {}, true, goal).find() : std::nullopt;
}

// Health isn't counted in here, as it is in find_air: nobody should be hurt to come nearer to a
// goal.
std::optional<WayToAir> way_to_air_towards(Player player, Vec goal) {
  const double most = (player.breath() - 1) * nodes_in_a_breath;
  return most >= 1 ? AirSearch(player, most, {}).find_towards(goal) : std::nullopt;
}

LongDive long_dive_to(Player player, Vec goal) {
  constexpr int around = 32, deep = 16, high = 32;  // nodes round both ends
  const Pos here = place_of_feet(player.pos()), there = place_of_feet(goal);
  const Basin basin{
      Pos{std::min(here.x, there.x) - around, std::min(here.y, there.y) - deep, std::min(here.z, there.z) - around},
      Pos{std::max(here.x, there.x) + around, std::max(here.y, there.y) + high, std::max(here.z, there.z) + around}};
  const Pos low = block_of(basin.low), last = block_of(basin.high);
  // The search reads nodes all over the box, so its blocks have to be loaded first.
  for (int x = low.x; x <= last.x; ++x)
    for (int y = low.y; y <= last.y; ++y)
      for (int z = low.z; z <= last.z; ++z) load_block({x, y, z});
  const auto air = way_to_air(player);
  // The way to the nearest air says how much farther it is back before the first rest. If none is
  // found, 32 nodes are assumed.
  return AirSearch(player, basin, around).find_dive(goal, air ? air->nodes : around);
}

static const ItemDef* water_around(Player player, bool only_running) {
  // Looks at feet and head. Water that does harm doesn't count.
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0});
  for (const Pos pos : {feet, feet.above()}) {
    const ItemDef& def = def_at(pos);
    if (is_swum_in(def) && def.damage_per_second <= 0 && (!only_running || def.liquid == Liquid::flowing)) return &def;
  }
  return nullptr;
}
std::string water_come_in(Player player) {
  const ItemDef* water = water_around(player, true);
  return water ? called(water->name) : "";
}
bool is_dry_in_dark(Player player) {
  return !player.parent() && !sees_daylight(node_at(player.eye_pos())) && !water_around(player, false);
}

std::optional<Collision> lid_over(Player player, Vec feet) {
  // 150 steps of 0.1 seconds are 15 seconds of rising. It begins at rest, and foresee moves the
  // body as the jump key would, without touching the player.
  constexpr int longest = 150;  // steps
  constexpr double little = 0.02, higher = 0.3;
  Controls rising;
  rising.set(Key::jump);
  Course at = course_of(player);
  at.pos = feet;
  at.velocity = {};
  for (int i = 0; i < longest && !rises_into_air(player, at.pos); ++i) {
    if (const Pos in = place_of_feet(at.pos); is_gap(in)) return Collision{.node = in, .axis = 'y'};
    const Course next = foresee(player, at, rising, player.look_yaw(), step);
    // A hit from below on something over the body, and not the ground under the feet.
    const auto is_lid = [&](const Collision& hit) {
      const double height = hit.with_object ? Object(hit.object_id).pos().y : hit.node.y;
      return hit.axis == 'y' && height > at.pos.y + 1;
    };
    const auto lid = std::ranges::find_if(next.moved.collisions, is_lid);
    if (lid != next.moved.collisions.end()) {
      // Past an open hatch, or what only meets a shoulder, they get in the middle.
      const Pos column = node_at(at.pos);
      const auto room = middle_of_room({1.0 * column.x, next.pos.y + higher, 1.0 * column.z}, [&](Vec place) {
        return has_room(player, place);
      });
      // Already in the middle and still struck means that it is a lid. Otherwise the rise goes on
      // from the middle, as something met by a shoulder only doesn't hold them up.
      if (!lid->with_object && room && length(level(*room - at.pos)) > little) {
        at.pos = {room->x, next.pos.y, room->z};
        continue;
      }
      Collision met = *lid;
      const Pos overhead{column.x, met.node.y, column.z};
      if (!met.with_object && def_at(overhead).walkable) met.node = overhead;  // and not what a shoulder touches
      return met;
    }
    at = next;
  }
  return {};
}

// A boat takes 2 seconds of blows, and a player above isn't to be broken through at all.
static std::optional<Breaker::Work> work_to_open(Breaker& breaker, const Collision& lid) {
  constexpr double blows = 2;  // seconds, on a boat
  if (!lid.with_object) return breaker.break_up(lid.node);
  return Object(lid.object_id).is_player() ? std::nullopt : std::optional(Breaker::Work{blows});
}

// Gives something to break only when the way to air is beyond their breath. The lid overhead comes
// first, and others aside must be better by more than 2 seconds, so that nobody swims off for a
// small gain.
static std::optional<Opening> find_opening(Player player, const std::set<Pos>& shut) {
  constexpr double much = 2, farthest = 60;  // seconds, and nodes
  const auto lid = lid_over(player, player.pos());
  if (!lid) return {};
  const auto way = way_to_air(player);
  if (way && has_breath_for(player, way->nodes)) return {};
  Breaker breaker(player);
  std::optional<Opening> best;
  if (const auto work = work_to_open(breaker, *lid)) {
    const double high = lid->with_object ? Object(lid->object_id).pos().y : lid->node.y;
    // From the top of the head to the lid, and not below 0 when they already touch it.
    const double rises = std::max(0.0, high - player.pos().y - player.collision_box().y1) / speed;
    best = Opening{.lid = *lid, .seconds = rises + work->seconds, .tool = work->tool};
  }
  // A lid aside can't win if the swim alone takes too long. With 6 seconds for the one overhead,
  // it looks no farther than (6 - 2) * 2 = 8 nodes.
  const double most = std::min(farthest, farthest_swim(player)),
               sooner = best ? std::min(most, (best->seconds - much) * speed) : most;
  if (sooner >= 1)
    if (auto aside = AirSearch(player, sooner, shut).find_opening(breaker))
      if (!best || aside->seconds + much < best->seconds) best = std::move(aside);
  // Not if they would drown before it's open.
  if (!best || best->seconds > most / speed) return {};
  return !way || best->seconds + much < way->nodes / speed ? best : std::nullopt;
}
std::optional<Opening> lid_to_open(Player player) { return find_opening(player, {}); }

bool gets_up_in_time(Player player) {
  constexpr double last_breath = 1;  // nothing holds them up any more
  const Rise rise = rise_of(player);
  return rise.ends_in_air && has_breath_for(player, rise.nodes, -last_breath);
}

bool breathes_on_ladder(Player player) {
  return def_at(node_at(player.pos() + Vec{0, 0.1, 0})).climbable && has_air_at(player, player.pos());
}

std::optional<double> height_below_rung(Player player) {
  const Vec eyes = player.eye_pos(), feet = player.pos();
  const Pos rung = node_at(eyes);
  // Eyes at a rung with water above and below it: there they have to keep their height. If the
  // eyes are 1.5 over the feet and the rung is at 10, the feet belong at 8.5.
  const bool floats_there =
      !player.parent() && def_at(rung).climbable && has_water_over(rung) && is_swum_in(def_at(rung.below()));
  return floats_there ? std::optional(rung.y - (eyes.y - feet.y)) : std::nullopt;
}

// Says when it is high time, but only if there is a way at all. A way of 20 nodes round corners
// needs 5 breaths, one in reserve and 2 more, so with fewer than 8 left the answer is yes.
bool must_come_up(Player player) {
  const Rise rise = rise_of(player);
  if (rise.ends_in_air && has_breath_for(player, rise.nodes)) return false;
  constexpr double round_corners = 2;  // breaths, one of them for who has swum on since they last breathed out
  const auto way = way_to_air(player);
  return way && !has_breath_for(player, way->nodes, way->only_rises ? 0 : round_corners);
}

bool must_rise(Player player) {
  // The cheap tests stand first, so the searches run only for somebody who is really under water
  // and isn't rising yet.
  const bool dives = player.breath() < player.properties().breath_max && def_at(node_at(player.eye_pos())).drowning > 0,
             rises = player.holds(Key::jump) && player.velocity().y > 0;
  return dives && !rises && !player.parent() && rise_of(player).ends_in_air && must_come_up(player);
}

bool is_short_of_air(Player player) {
  const double most = player.properties().breath_max;
  return player.breath() <= most / 2 || (player.breath() < most && must_come_up(player));
}

// In that column.
static std::vector<Vec> places_with_air(Pos column, Player who, double height) {
  // Tries 7 by 7 places, up to 0.45 from the column's middle.
  constexpr double farthest = 0.45, finely = 0.15;
  std::vector<Vec> places;
  for (double x = -farthest; x < farthest + finely / 2; x += finely)
    for (double z = -farthest; z < farthest + finely / 2; z += finely)
      if (const Vec place{column.x + x, height, column.z + z}; has_room(who, place) && breathes_at(who, place))
        places.push_back(place);
  return places;
}

// In air that is no wider than a door, where both have room side by side. Nothing when they have it already.
static std::optional<Vec> place_aside(Player player, Player diver) {
  constexpr double little = 0.1, apart = 0.05;
  const Pos column = node_at(player.pos() + Vec{0, little, 0});
  const auto places_of = [&](Player who, double height) { return places_with_air(column, who, height); };
  // If the diver has no place at their own height, those at the player's height are tried.
  std::vector<Vec> for_diver = places_of(diver, diver.pos().y);
  if (for_diver.empty()) for_diver = places_of(diver, player.pos().y);
  // Whether the diver has at least one place left that this body, with 0.05 around it, doesn't
  // touch.
  const auto leaves_room = [&](Vec place) {
    Box body = moved(player.collision_box(), place);
    body = {body.x0 - apart, body.y0, body.z0 - apart, body.x1 + apart, body.y1, body.z1 + apart};
    return std::ranges::any_of(for_diver, [&](Vec there) {
      return !overlap(body, moved(diver.collision_box(), there));
    });
  };
  if (!breathes_at(player, player.pos()) || leaves_room(player.pos())) return {};
  std::optional<Vec> best;
  // Of the places that leave room, the farthest from the diver.
  for (const Vec place : places_of(player, player.pos().y))
    if (leaves_room(place) && (!best || distance(place, diver.pos()) > distance(*best, diver.pos()))) best = place;
  return best;
}

constexpr double last_breaths = 2;

// Where there is air for two, and a third has none left: whoever has the most breath swims out beside it for a while.
static std::optional<Vec> place_outside(Player player, Player diver) {
  constexpr double much = 4, near = 2.5, finely = 0.25;  // breaths, and nodes
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const auto breathes = [](Player who) { return breathes_at(who, who.pos()); };
  // Only for a gain worth the trouble: for a diver with 2 breaths, the other must have at least 6.
  if (!breathes(player) || player.breath() < diver.breath() + much) return {};
  const std::vector<Box> friends = things_near(diver, near, true);
  const Pos column = node_at(player.pos() + Vec{0, 0.1, 0});
  const bool is_urgent = diver.breath() <= last_breaths;  // they may keep each other from the room that there is
  // While there is still a free spot, nobody swims out, unless the diver is down to the last
  // breaths.
  for (const Vec place : places_with_air(column, diver, player.pos().y))
    if (!is_urgent && !is_taken(friends, moved(diver.collision_box(), place))) return {};
  // All who breathe there reckon the same, so just one should go: who has the most breath, and of
  // equals the first by name.
  for (const Player& other : players()) {
    const bool is_beside = other != player && distance(other.pos(), player.pos()) < near && breathes(other);
    const bool goes_first =
        other.breath() > player.breath() || (other.breath() == player.breath() && other.name() < player.name());
    if (is_beside && other.health() > 0 && goes_first) return {};
  }
  const std::vector<Box> others = things_near(player, near, true);
  const Vec feet = player.pos(), middle = Vec(column) - Vec{0, column.y - feet.y, 0};
  std::optional<Vec> best;
  for (const Pos side : sides) {
    const Vec place = middle + Vec(side) * 1.5;
    bool is_free = is_under_water(place);
    // Tries the way out at its quarters, since something may stand between here and there.
    for (double part = finely; part <= 1; part += finely) {
      const Vec at = feet + (place - feet) * part;
      is_free &= has_room(player, at) && !is_taken(others, moved(player.collision_box(), at));
    }
    if (is_free && (!best || distance(place, diver.pos()) > distance(*best, diver.pos()))) best = place;
  }
  return best;
}

std::optional<Vec> place_to_make_room(Player player) {
  constexpr double body = 0.95, high = 3.5, beside = 1.5, high_as_one = 1.8, little = 0.1;
  if (player.health() <= 0 || player.parent()) return {};
  const Pos feet = node_at(player.pos() + Vec{0, little, 0});
  const Vec middle{1.0 * feet.x, player.pos().y, 1.0 * feet.z}, higher = middle + Vec{0, 1, 0};
  // Climbing is worth it if they breathe higher up as well, or don't breathe here anyway.
  const bool climbs_on =  // the ladder at whose foot they breathe
      def_at(feet).climbable && def_at(feet.above()).climbable && has_room(player, middle + Vec{0, little, 0}) &&
      (breathes_at(player, higher) || !breathes_at(player, player.pos()));  // and not back into the water
  for (const Player& diver : players()) {
    const Vec off = player.pos() - diver.pos();
    const bool is_above = std::abs(off.x) < body && std::abs(off.z) < body && off.y > 0.5 && off.y < high;
    const bool is_beside = length(level(off)) < beside && std::abs(off.y) < high_as_one;
    const bool is_short = diver.breath() <= diver.properties().breath_max / 2.0;
    if (diver == player || diver.health() <= 0 || diver.parent() || !is_short) continue;
    if (!(is_above || is_beside) || breathes_at(diver, diver.pos())) continue;
    // From the least trouble to the most: up the ladder, aside in the same air, or out into the
    // water. With hardly any breath left for the diver, swimming out goes before stepping aside,
    // which is then the last resort.
    if (climbs_on) return higher;
    const auto aside = is_beside ? place_aside(player, diver) : std::nullopt;
    if (aside && diver.breath() > last_breaths) return aside;
    if (const auto outside = is_beside ? place_outside(player, diver) : std::nullopt) return outside;
    if (aside) return aside;
    if (!is_above) continue;
    const auto lid = lid_over(diver, diver.pos());
    // They are themselves the lid over the diver, so they leave the diver's column.
    if (lid && lid->with_object && Object(lid->object_id) == player) return place_beside(player, node_at(diver.pos()));
  }
  return {};
}

std::optional<Controls> Diver::next() {
  constexpr double close = 1, finely = 0.25, little_higher = 0.6, beside = 0.3, level_with = 0.2, little = 0.05,
                   taller = 0.3;
  constexpr int patience = 15;  // steps
  const Vec feet = player_.pos();
  // Looks for room at every quarter of a node on the straight line.
  const auto is_free_to = [&](Vec place) {
    const int pieces = static_cast<int>(std::ceil(distance(feet, place) / finely));
    for (int i = 1; i <= pieces; ++i)
      if (!has_room(player_, feet + (place - feet) * (1.0 * i / pieces))) return false;
    return true;
  };
  // A point counts as passed when it is reached, or when it is close and the one after it can be
  // swum to directly, which rounds off the corners. The loop below makes sure that there is one
  // after it.
  const auto is_past = [&](std::size_t i) {
    const double away = distance(feet, way_.places[i]);
    return away < roughly || (away < close && is_free_to(way_.places[i + 1]));
  };
  while (passed_ + 1 < way_.places.size() && is_past(passed_)) {
    ++passed_;
    // The new point is farther away, and with the old distance kept it would seem that they don't
    // get on.
    nearest_ = std::numeric_limits<double>::infinity();
  }
  const Vec end = way_.places.back(), to = way_.places[passed_] - feet;
  const bool swims = is_swum_in(def_at(node_at(feet + Vec{0, 0.1, 0}))),
             is_at_end = length(level(end - feet)) < beside && std::abs(end.y - feet.y) < little_higher;
  // Who has climbed down a ladder sneaks, and holds their head higher afterwards.
  const bool climbs = player_.holds(Key::sneak) && def_at(node_at(feet + Vec{0, 0.1, 0})).climbable;
  // Who swims may stop at the first air on the way, unless the way leads past air on purpose; then
  // it has to be the end.
  const bool ends_here = (swims && !way_.passes_air) || is_at_end;
  if (breathes_at(player_, feet + Vec{0, climbs ? taller : 0, 0}) && ends_here) return {};
  if (way_.ends_below_lid && length(level(end - feet)) < roughly && std::abs(end.y - feet.y) < little_higher) return {};
  constexpr int long_enough = 8, most_times = 2;
  // After three steps without progress a friend may have to go first. They turn away for 8 steps,
  // or 0.8 seconds, and at most twice, so that two can't hold each other up for ever.
  if (held_up_ > 2 && lets_past_ == 0 && times_let_past_ < most_times && yaw_to_let_past()) {
    lets_past_ = long_enough;
    ++times_let_past_;
  }
  if (lets_past_ > 0) {
    --lets_past_;
    held_up_ = 0;
    nearest_ = std::numeric_limits<double>::infinity();
    const auto away = yaw_to_let_past();
    if (away) player_.set_look(*away, 0);
    Controls back;
    back.set(Key::up, away.has_value());
    return back;
  }
  // Only 0.05 nearer than ever before counts as getting on. After 15 steps without it, or 1.5
  // seconds, they give up, and swim_to_air looks for another way.
  const bool gets_on = length(to) < nearest_ - little;
  if (gets_on) nearest_ = length(to);
  held_up_ = gets_on ? 0 : held_up_ + 1;
  if (player_.health() <= 0 || player_.parent() || held_up_ == patience) return {};
  Controls keys;
  if (to.y > (swims ? -little : 0)) keys.set(Key::jump);  // lower they would meet the edges of the bottom
  if (to.y < -level_with) keys.set(Key::sneak);
  // Thrown aside by a blow, before the frame of a door, say, they get back in front of it at once.
  const auto place_in_row = [&] {
    // If the straight line is blocked, the smaller distance is taken four times: with 0.2 left in
    // x and 0.5 in z they aim at 0.8 and 0.5, so that they get in line first and then go ahead.
    constexpr double so_many_times = 4;
    Vec place = way_.places[passed_];
    const Vec left = level(place - feet);
    if (is_free_to(place)) return place;
    if (std::abs(left.x) < std::abs(left.z)) place.x = feet.x + so_many_times * left.x;
    else place.z = feet.z + so_many_times * left.z;
    return place;
  };
  // Without a yaw they are close enough on the level, and the keys only lift or sink them.
  if (const auto yaw = yaw_towards(place_in_row(), keys)) {
    player_.set_look(*yaw, 0);
    keys.set(Key::up);
  }
  return keys;
}

double Diver::left() const {
  double left = distance(player_.pos(), way_.places[passed_]);
  for (std::size_t i = passed_ + 1; i < way_.places.size(); ++i) left += distance(way_.places[i - 1], way_.places[i]);
  return left;
}

// Two who come to the same hole at once would shut each other off from it.
std::optional<double> Diver::yaw_to_let_past() const {
  constexpr double touching = 1, high = 1.8;
  for (const Player& other : players()) {
    const Vec off = player_.pos() - other.pos();
    const bool is_beside = length(level(off)) < touching && std::abs(off.y) < high;
    // Names decide, so of two only one gives way. The other must also be alive, short of breath
    // and still under water.
    const bool goes_first =
        other.name() < player_.name() && other.health() > 0 && !other.parent() &&
        other.breath() <= other.properties().breath_max / 2.0;
    if (is_beside && goes_first && def_at(node_at(other.eye_pos())).drowning > 0) return yaw_of(off);
  }
  return {};
}

// Who may be in the way on the same ladder.
static bool has_friend_beside(Player player) {
  constexpr double touching = 1, high = 1.8;
  return std::ranges::any_of(players(), [&](const Player& other) {
    const Vec off = player.pos() - other.pos();
    return other != player && length(level(off)) < touching && std::abs(off.y) < high;
  });
}

// A stroke in the water leads on for a while. To a place that is nearer than that lead two, aslant.
std::optional<double> Diver::yaw_towards(Vec place, Controls keys) const {
  constexpr double exactly = 0.02, glides = 0.12;  // nodes, and seconds
  const Course now = course_of(player_);
  // Where they would come to rest: the foreseen step, and 0.12 seconds of gliding after it.
  const auto end_after = [&](Controls pressed, double yaw) {
    const Course next = foresee(player_, now, pressed, yaw, step);
    return level(next.pos + next.velocity * glides);
  };
  const Vec end = end_after(keys, 0), left = level(place) - end;
  // Measured from where they drift to anyway. Once held up they aim more finely, as a tenth of a
  // node can be what catches at an edge.
  if (length(left) < (held_up_ > 1 ? exactly : roughly)) return {};
  const double yaw = yaw_of(left);
  keys.set(Key::up);
  const double stroke = distance(end_after(keys, yaw), end);
  const bool is_short = length(left) < stroke * 0.9;
  if (!is_short) return yaw;
  // Two equal strokes at this angle to either side end on the spot. For 0.1 left and strokes of
  // 0.2 it is acos(0.25), about 76 degrees. The quotient stays below 0.45 here, so acos has an
  // answer.
  const double aslant = std::acos(length(left) / (2 * stroke));
  const double one = distance(end_after(keys, yaw + aslant), end), other = distance(end_after(keys, yaw - aslant), end);
  // A friend on the ladder stops the stroke to one side, so they begin with the other.
  const bool is_blocked =
      breathes_on_ladder(player_) && has_friend_beside(player_) && one < stroke * 0.9 && one < other;
  return is_blocked ? yaw - aslant : yaw + aslant;
}

static std::optional<WayToAir> find_way_beside_lid(Player player, const std::set<Pos>& shut, bool opens = true) {
  const bool dives = player.health() > 0 && !player.parent() && def_at(node_at(player.eye_pos())).drowning > 0;
  if (!dives || !is_short_of_air(player)) return {};
  auto way = find_air(player, shut);
  // Straight up with no lid needs no way aside, so none is given.
  if (way && way->only_rises && !lid_over(player, player.pos())) return {};
  const auto opening = opens ? find_opening(player, shut) : std::nullopt;
  if (!opening) return way;
  // No places means that the lid to open is the one overhead, where they already are.
  return opening->way.places.empty() ? std::nullopt : std::optional(opening->way);
}
std::optional<WayToAir> way_beside_lid(Player player, bool opens) { return find_way_beside_lid(player, {}, opens); }

// Towards the nearest who comes after them.
static std::optional<double> yaw_to_hunter(Player player) {
  constexpr double near = 16;
  std::vector<Object> hunters = objects_near(player.pos(), near);
  std::erase_if(hunters, [&](Object object) { return !is_creature(object) || !hunts(object, player); });
  const auto away = [&](Object hunter) { return distance(hunter.pos(), player.pos()); };
  const auto nearest = std::ranges::min_element(hunters, {}, away);
  return nearest == hunters.end() ? std::nullopt : std::optional(yaw_of(nearest->pos() - player.pos()));
}

// The way ahead that their look and keys lead to, but backwards or aside, so that the shield is before the hunter.
static Controls behind_shield(Player player, Controls keys, double left) {
  constexpr double slower = 2;  // so many times
  const auto facing = yaw_to_hunter(player);
  const double drowning = player.breath() > 0 ? 0 : 3;  // nodes that they can no more be sure of
  // Backwards takes about twice as long. If that could drown them, the shield must wait and the
  // keys stay as they were.
  if (!facing || left * slower + drowning > farthest_swim(player)) return keys;
  keys.set(Key::place);
  constexpr double eighth = std::numbers::pi / 4, little = 0.1;
  // Only eighths of a turn can be made good by the keys. With the hunter 100 degrees to the side
  // the look turns by 90; cos is then 0 and sin 1, so "right" takes the place of "up" and the way
  // stays the same.
  const double turn = keys[Key::up] ? std::round((*facing - player.look_yaw()) / eighth) * eighth : 0;
  player.set_look(keys[Key::up] ? player.look_yaw() + turn : *facing, 0);
  if (!keys[Key::up]) return keys;
  keys.set(Key::up, std::cos(turn) > little);
  keys.set(Key::down, std::cos(turn) < -little);
  keys.set(Key::right, std::sin(turn) > little);
  keys.set(Key::left, std::sin(turn) < -little);
  return keys;
}

Walk swim_to_air(Hand& hand, const std::function<bool()>& ends, std::optional<WayToAir> way) {
  constexpr int tries = 5;
  const Player player = hand.player();
  if (!way) way = way_beside_lid(player);
  if (!way) return {};
  const Vec start = player.pos();
  const double health = player.health(), yaw = player.look_yaw(), pitch = player.look_pitch();
  const bool shields = player.holds(Key::place) && !player.holds(Key::dig) && raises_shield(player);
  // A loss of health with no breath left comes from drowning and is no reason to stop.
  const auto is_over = [&] { return (player.health() < health && player.breath() > 0) || (ends && ends()); };
  std::set<Pos> shut;  // there it didn't go on, whatever it looked like
  for (int i = 0; i < tries && way && !is_over(); ++i) {
    Diver diver(player, *way);
    constexpr double little = 2;  // nodes, for which nobody turns round, whatever strikes them
    // Even after a wound they finish a way to air that has less than 2 nodes left, but not one
    // that ends below a lid.
    while (!is_over() || (player.health() < health && !way->ends_below_lid && diver.left() < little)) {
      const auto keys = diver.next();
      if (!keys) break;
      hand.keys(shields ? behind_shield(player, *keys, diver.left()) : *keys);
      hand.wait(step);
    }
    constexpr double below = 0.4;
    const bool is_below_lid = way->ends_below_lid && distance(player.pos(), way->places.back()) < below;
    if (player.health() <= 0 || breathes_at(player, player.pos()) || is_below_lid || way->passes_air) break;
    // They got stuck here, so the next search goes round this node. The set grows with each try.
    shut.insert(diver.next_node());
    way = find_way_beside_lid(player, shut);
  }
  Controls keys;
  const Vec end = way ? way->places.back() : player.pos();
  const Pos head = node_at(end + player.eye_pos() - player.pos());
  const bool ends_below_rung = is_swum_in(def_at(node_at(end))) && def_at(head).climbable;  // past which one may glide
  const bool stays = breathes_on_ladder(player) || height_below_rung(player) || ends_below_rung;
  // Holding jump keeps a swimmer's head up. At a rung it would carry them past the air, so there
  // it's let go.
  keys.set(Key::jump, player.health() > 0 && swims(player) && !stays);  // stays up
  keys.set(Key::place, shields && player.health() > 0);
  hand.keys(keys);
  if (shields) hand.turn(yaw_to_hunter(player).value_or(yaw) * degrees, pitch * degrees);
  else hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);
  const bool has_arrived = breathes_at(player, player.pos());
  // Losing health is told first, even if they have arrived. Nothing is told if they breathe or the
  // caller ended it.
  const char* stopped_by = player.health() < health ? "a wound" : has_arrived || is_over() ? "" : "lack of air";
  return {distance(player.pos(), start), stopped_by};
}

}  // namespace engine
