// Where somebody who is put somewhere can stand.
#include <algorithm>
#include <functional>
#include <set>
#include "engine/mapgen/getting_out.h"
#include "engine/mapgen/mapgen.h"
#include "engine/mapgen/pipeline.h"
#include "engine/mapgen/spawn_point.h"

namespace engine {
namespace {

constexpr double hair = 1e-5;
constexpr int farthest_up = 200;  // so far up and down the own column is looked at when there is no ground around

bool is_land(Pos pos) { return find_node(pos) || (in_limits(pos) && force_node(pos).name != "ignore"); }

bool overlaps(const Box& a, const Box& b) {
  return a.x0 < b.x1 - hair && a.x1 > b.x0 + hair && a.y0 < b.y1 - hair && a.y1 > b.y0 + hair && a.z0 < b.z1 - hair &&
         a.z1 > b.z0 + hair;
}
Box moved(const Box& b, Vec by) {
  return {b.x0 + by.x, b.y0 + by.y, b.z0 + by.z, b.x1 + by.x, b.y1 + by.y, b.z1 + by.z};
}

enum class Hold { no_place, under_water, air, water, ground };

// What holds a body that has its feet there; no place where there is no room for it, or something hurts. Under water it
// has room, but no air.
Hold hold_at(Vec feet, const Box& body) {
  const Box room = moved(body, feet);
  const Pos low = node_at({room.x0 + hair, room.y0 - hair, room.z0 + hair}),
            high = node_at({room.x1 - hair, room.y1 - hair, room.z1 - hair}), inside = node_at(feet);
  Hold hold = Hold::air;
  bool is_under_water = false;
  for (int x = low.x; x <= high.x; ++x)
    for (int z = low.z; z <= high.z; ++z)
      for (int y = low.y - 1; y <= high.y; ++y) {  // fences reach up into the node above
        const Pos pos{x, y, z};
        if (!is_land(pos)) return Hold::no_place;
        const Node node = get_node(pos);
        const ItemDef& def = item_def(node);
        if (y >= low.y && hurts(node)) return Hold::no_place;
        if (def.liquid != Liquid::none && y >= inside.y) {
          is_under_water |= y > inside.y;
          if (hold == Hold::air) hold = Hold::water;
        }
        if (!def.walkable) continue;
        for (const Box& own : node_boxes(pos)) {
          const Box box = moved(own, pos);
          if (overlaps(box, room)) return Hold::no_place;
          if (std::abs(box.y1 - feet.y) <= hair && overlaps(box, moved(room, {0, -3 * hair, 0}))) hold = Hold::ground;
        }
      }
  return is_under_water ? Hold::under_water : hold;
}

// The heights at which something may hold feet in that node: on the one below, on what stands in it, or in water.
std::optional<Vec> stand_in(Pos pos, Vec at, const Box& body, Hold wanted) {
  if (!is_land(pos)) return {};
  const ItemDef& def = def_at(pos);
  const auto fits = [&](double y) { return hold_at({at.x, y, at.z}, body) == wanted; };
  const double floor = pos.y - 0.5;
  if (wanted == Hold::water)
    return def.liquid != Liquid::none && fits(floor) ? std::optional(Vec(at.x, floor, at.z)) : std::nullopt;
  if (def.walkable) {
    for (const Box& box : node_boxes(pos))
      if (box.y1 < 0.5 && fits(pos.y + box.y1)) return Vec(at.x, pos.y + box.y1, at.z);
  } else if (is_land(pos.below()) && def_at(pos.below()).walkable && fits(floor)) {
    return Vec(at.x, floor, at.z);
  }
  return {};
}

// Straight up through the water, to where a head is in the air.
std::optional<Vec> surface_above(Vec feet) {
  if (hold_at(feet, person) != Hold::under_water) return {};
  Vec up{feet.x, node_at(feet).y - 0.5, feet.z};
  while (hold_at(up, person) == Hold::under_water) up.y += 1;
  return has_place(up) ? std::optional(up) : std::nullopt;
}

bool is_floor(Pos pos) { return def_at(pos).walkable; }
bool is_passable(Pos pos) {  // above rails and slabs, too
  const auto is_low = [](const Box& box) { return box.y1 <= 0; };
  return find_node(pos) && (!is_floor(pos) || std::ranges::all_of(node_boxes(pos), is_low));
}

// All that is open to there, the nearest first, until `ends` says so: out of a low tunnel to its end, and not through
// its wall or a closed door.
void walk_around(Pos start, const std::function<bool(Pos)>& ends) {
  constexpr std::size_t farthest = 2000;  // nodes that are looked at
  constexpr Pos sides[] = {{0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}};
  if (!is_passable(start)) return;
  std::vector<Pos> around{start};
  std::set<Pos> seen{start};
  for (std::size_t i = 0; i < around.size() && i < farthest; ++i) {
    if (ends(around[i])) return;
    if (!is_passable(around[i])) continue;
    for (const Pos side : sides) {
      const Pos pos = around[i] + side;
      const bool is_shut = (side.y < 0 && is_floor(around[i])) || (side.y > 0 && is_floor(pos));
      if (!is_shut && seen.insert(pos).second) around.push_back(pos);
    }
  }
}

std::optional<Vec> way_out(Vec from) {
  std::optional<Vec> found;
  walk_around(node_at(from), [&](Pos pos) {
    for (const Hold hold : {Hold::ground, Hold::water})
      if (!found) found = stand_in(pos, Vec(pos), person, hold);
    return found.has_value();
  });
  return found;
}

Player who_is_at(Vec feet, Player except) {
  const auto found = std::ranges::find_if(players(), [&](Player other) {
    return other != except && overlaps(moved(person, other.pos()), moved(person, feet));
  });
  return found == players().end() ? Player{} : *found;
}

// The nearest of all nodes that are so far away to one side at least.
std::optional<Vec> stand_around(Vec wish, int away, const Box& body, Hold wanted) {
  const Pos middle = node_at(wish);
  std::optional<Vec> best;
  for (int x = -away; x <= away; ++x)
    for (int y = -away; y <= away; ++y) {
      const bool is_side = std::abs(x) == away || std::abs(y) == away;
      for (int z = -away; z <= away; z += is_side || !away ? 1 : 2 * away) {
        const Pos pos = middle + Pos{x, y, z};
        if (best && distance(Vec(pos), wish) - 1 > distance(*best, wish)) continue;
        auto found = stand_in(pos, x || z ? Vec(pos) : wish, body, wanted);
        if (!found && !x && !z) found = stand_in(pos, Vec(pos), body, wanted);  // not so close to a wall
        if (found && (!best || distance(*found, wish) < distance(*best, wish))) best = found;
      }
    }
  return best;
}

}  // namespace

constinit Replaceable<bool(const Node&)> hurts{[](const Node& node) { return item_def(node).damage_per_second > 0; }};

bool has_place(Vec feet, const Box& body) { return hold_at(feet, body) > Hold::under_water; }
bool can_dive(Vec feet, const Box& body) { return hold_at(feet, body) == Hold::under_water; }
bool can_stand(Vec feet, const Box& body) { return hold_at(feet, body) == Hold::ground; }

Vec place_to_stand(Vec wish, int reach, const Box& body) {
  const Chunk world = map_limits();
  const auto within = [](double at, int low, int high) { return std::clamp<double>(at, low + 1, high - 3); };
  const Vec start{within(wish.x, world.low.x, world.high.x), within(wish.y, world.low.y, world.high.y),
      within(wish.z, world.low.z, world.high.z)};
  if (can_stand(start, body)) return start;
  for (const Hold hold : {Hold::ground, Hold::water})
    for (int away = 0; away <= reach; ++away)
      if (const auto found = stand_around(start, away, body, hold)) return *found;
  for (int away = reach + 1; away <= farthest_up; ++away)
    for (const int way : {1, -1})
      for (const Hold hold : {Hold::ground, Hold::water})
        if (const auto found = stand_in(node_at(start).above(way * away), start, body, hold)) return *found;
  return start;
}

Vec free_place(Vec chosen) {
  if (has_place(chosen)) return chosen;
  // The nearest ground may be that of a cave below the sea.
  if (const auto surface = surface_above(chosen)) return *surface;
  const auto place = way_out(chosen);
  return place ? *place : place_to_stand(chosen);
}

Vec place_beside_bed(Player player, Vec bed, Vec stood) {
  const Pos head = node_at(stood).above();  // whoever stands in a door that was closed has theirs in it
  std::optional<Vec> free, shared;
  const auto note = [&](Vec feet) {
    const Player other = who_is_at(feet, player);
    if (other && !shared) shared = other.pos();  // in the very same place friends don't push each other
    if (!other && (!free || distance(feet, stood) < distance(*free, stood))) free = feet;
  };
  walk_around(node_at(bed).above(), [&](Pos pos) {
    if (pos == head && (is_passable(pos) || def_at(pos).climbable) && has_place(stood)) note(stood);
    if (const auto found = stand_in(pos, Vec(pos), person, Hold::ground)) note(*found);
    return free == stood;
  });
  return free.value_or(shared.value_or(stood));
}

}  // namespace engine
