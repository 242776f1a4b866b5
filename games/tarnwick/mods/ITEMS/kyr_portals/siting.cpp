// siting.cpp: a place for a portal where none is near: solid ground with air above it, not far from where it should be.
#include "kyr_portals/parts.h"

namespace tarnwick::kyr_portals {
namespace {

// Finds or makes the far end of a portal. create_portal marks out an area in the target's chunk,
// start claims that chunk and has the land loaded, and search_for_build_location runs once it is
// there. That takes a portal already standing in reach, else builds on good ground or open water,
// else tries one chunk above or below, and at last forces a portal. The outcome goes to
// origin_flush, without an exit where a chunk was busy. A chunk stays in the shared set from start
// until its search ends.
constexpr int W_MIN = 4, H_MIN = 5, ACCEPTABLE_PORTAL_REPLACES = 2;
// Both widen the land that start loads as well as the land searched for springs, so the two places
// have to use the same numbers.
constexpr int highest_fall = 64, longest_stream = 32;  // of lava, from springs in the ceiling and down a slope

struct Spot {
  Pos pos;
  int air;
  double distance;
};
struct Search {
  Pos origin;
  // The target moves with the second search while the ideal one stays, so distances from both
  // searches can be compared.
  Vec target, ideal_target;
  Name dimension;
  std::string player;
  // Where the lowest corner of a portal may lie, not all the room it fills.
  Limits area{};
  std::optional<Spot> fallback{};
  bool second = false;
};
struct State {
  std::set<std::uint32_t> chunk_building{};  // one search in a chunk at a time
};
PerGame<State> state;

void tell_limits(const Limits& area, const Chunk& chunk, Pos ideal_low, Pos ideal_high) {
  const Pos size = area.high - area.low;
  say(cat("Portal build area between ", area.low, "-", area.high, ", a ", size.x, "x", size.y, "x", size.z,
      " cuboid with floor area of ", size.x * size.z, " nodes. Chunk limit was at [", chunk.low, ",", chunk.high,
      "]. Ideal build area was at [(", ideal_low.x, ",*,", ideal_low.z, "),(", ideal_high.x, ",*,", ideal_high.z,
      ")]."));
}

Limits find_build_limits(Vec pos, Name dimension) {
  const Chunk chunk = chunk_at(node_at(pos));
  // Drawn in by 3, 4 and 3 nodes, so that a box of 4x5x4 begun at the upper corner still ends
  // within the chunk.
  Pos low = chunk.low, high = high_corner(chunk.low, chunk.high - Pos{W_MIN - 1, H_MIN - 1, W_MIN - 1});
  const Pos middle = node_at(pos);
  // 24 + 1 - 3 = 22: a box begun there ends 25 nodes from the middle, which is as far as
  // search_distance goes in the nether.
  constexpr int reach = BUILD_DISTANCE_XZ + 1 - (W_MIN - 1);
  low.x = std::max(low.x, middle.x - BUILD_DISTANCE_XZ);
  low.z = std::max(low.z, middle.z - BUILD_DISTANCE_XZ);
  high.x = std::min(high.x, middle.x + reach);
  high.z = std::min(high.z, middle.z + reach);
  const Limits limits = build_limits(dimension);
  const Limits area{high_corner(low, limits.low), low_corner(high, limits.high)};
  tell_limits(area, chunk, middle - Pos{BUILD_DISTANCE_XZ, 0, BUILD_DISTANCE_XZ}, middle + Pos{reach, 0, reach});
  return area;
}

void search_for_build_location(Search search);
// False: somebody else searches there.
bool start(const Search& search) {
  // The claim is made before the land is loaded, and search_for_build_location gives it back under
  // the same chunk number.
  if (!state->chunk_building.insert(kyr_vars::get_chunk_number(search.target)).second) return false;
  const Pos around{longest_stream, 0, longest_stream};
  emerge(
      search.area.low - around, search.area.high.above(highest_fall) + around, [search](Pos, Emerged, int remaining) {
        // Only the call with nothing remaining begins the search, as until then part of the land
        // may not be there.
        if (!remaining) search_for_build_location(search);
      });
  return true;
}

bool is_any(Pos low, Pos high, auto is_so) {
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z)
        if (is_so(Pos{x, y, z})) return true;
  return false;
}

// Where lava runs, or will: in the land of older worlds the springs sleep until somebody is near.
std::map<Pos, int> find_lava_streams(Pos low, Pos high, int lava) {
  constexpr int full = 8;
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  std::map<Pos, int> levels;
  std::vector<Pos> ends;
  const auto run_to = [&](Pos pos, int level) {
    const ItemDef& def = def_at(pos);
    if (!def.floodable && def.liquid != Liquid::flowing) return;
    int& there = levels[pos];
    // A node is taken up again only for a higher level, so the loop ends even where streams meet
    // or run in a circle.
    if (there >= level) return;
    there = level;
    ends.push_back(pos);
  };
  low.y = std::max(low.y, lava + 1);
  const Pos around{longest_stream, 0, longest_stream};
  for (const Pos spring : find_nodes(low - around, high.above(highest_fall) + around, {"group:lava"})) {
    if (def_at(spring).liquid != Liquid::source) continue;
    levels[spring] = full;
    run_to(spring.below(), full);
    for (const Pos side : sides) run_to(spring + side, full - 1);
  }
  while (!ends.empty()) {
    const Pos pos = ends.back(), below = pos.below();
    ends.pop_back();
    run_to(below, full);
    const int level = levels[pos] - 1;
    // Lava that can fall does not spread. On flat ground a spring reaches 7 nodes, at levels 7
    // down to 1, but after each fall it starts from 8 again, so a slope carries it further.
    const bool falls = levels.contains(below) || def_at(below).liquid == Liquid::source;
    if (level > 0 && !falls)
      for (const Pos side : sides) run_to(pos + side, level);
  }
  return levels;
}

// The first good one, or the best of the others is remembered.
std::optional<Spot> find_spot(Search& search, int lava) {
  constexpr Pos size{W_MIN - 1, H_MIN - 1, W_MIN - 1};
  constexpr int floor = W_MIN * W_MIN, room = floor * (H_MIN - 1);
  const auto far = [&](Pos pos) { return distance(search.ideal_target, Vec(pos + Pos{1, 1, 1})); };
  const auto find_ground = [&](const Filters& filters) {
    std::vector<Pos> ground = find_nodes_under_air(search.area.low, search.area.high, filters);
    std::ranges::sort(ground, {}, far);
    return ground;
  };
  const std::map<Pos, int> streams = find_lava_streams(search.area.low, search.area.high, lava);
  const auto burns = [&](Pos pos) { return streams.contains(pos); };
  // Nobody's chests, beds and signs give way to a portal, while there is another place, and nobody steps into lava.
  const auto may_stand = [&](Pos pos) {
    const Pos high = pos + size;
    // With pos at (10,20,30) the box ends at (13,24,33), and lava is looked for from (8,18,28) to
    // (15,24,35): two nodes around and below.
    return pos.y > lava && !protected_in(pos, high, search.player) && !is_any(pos, high, is_set_up) &&
           !is_any(pos - Pos{2, 2, 2}, high + Pos{2, 0, 2}, burns);
  };
  for (const Pos pos : find_ground({"group:building_block"})) {
    const Spot spot{pos, count_nodes(pos.above(), pos + size, {"air"}), far(pos)};
    // 62 of the 64 nodes above the floor are enough. The ground is sorted by distance, so the
    // first good spot is also the nearest.
    const bool is_good = spot.air >= room - ACCEPTABLE_PORTAL_REPLACES;
    std::optional<Spot>& best = search.fallback;
    const bool is_best = !best || spot.air > best->air || (spot.air == best->air && spot.distance < best->distance);
    if ((!is_good && !is_best) || !may_stand(pos)) continue;
    if (is_good) {
      say(cat("Found acceptable location at ", pos, ", distance ", spot.distance, ", air nodes ", spot.air));
      return spot;
    }
    say(cat("Found fallback location at ", pos, ", distance ", spot.distance, ", air nodes ", spot.air));
    best = spot;
  }
  // Out at sea it stands on the water: on its ground, whoever comes out would be buried, or drown.
  for (const Pos pos : find_ground({"group:water"})) {
    const Spot spot{pos, count_nodes(pos.above(), pos + size, {"air"}), far(pos)};
    const bool is_open = spot.air == room && count_nodes(pos, pos + Pos{size.x, 0, size.z}, {"group:water"}) == floor;
    if (!is_open || !may_stand(pos)) continue;
    say(cat("Found open water at ", pos, ", distance ", spot.distance));
    return spot;
  }
  return {};
}

// One chunk higher or lower, where there is more room. False: there is none.
bool search_on(const Search& search) {
  const Limits limits = build_limits(search.dimension);
  // In a range from 2 to 100, a target at 30 has 70 nodes above it and 28 below, so the search
  // goes up.
  const bool up = limits.high.y - search.target.y > search.target.y - limits.low.y;
  say(up ? "No space found, emerging one chunk above" : "No space found, emerging one chunk below");
  // The copy takes the fallback along, so a spot in the second chunk has to beat the best of the
  // first.
  Search next = search;
  next.second = true;
  next.target.y += up ? vars().chunk_size_in_nodes : -vars().chunk_size_in_nodes;
  next.area = find_build_limits(next.target, next.dimension);
  if (next.area.high.y - next.area.low.y + 1 < H_MIN) return false;
  if (!start(next)) {
    say(cat("Secondary chunk ", kyr_vars::get_chunk_number(next.target), " is currently busy, backing off"));
    // The request is answered here, so the result is true all the same: on false the caller would
    // force a portal as well.
    origin_flush(search.origin, {});
  }
  return true;
}

void search_for_build_location(Search search) {
  const std::uint32_t chunk = kyr_vars::get_chunk_number(search.target);
  const int lava = search.target.y > -1000 ? vars().mg_lava_overworld_max : vars().mg_lava_nether_max;
  const int distance = search_distance(search.dimension);
  // Portals standing in the area are entered as exits first, so that one in reach is used and no
  // other is built beside it. Reach is 25 nodes in the nether and 25 * 8 = 200 elsewhere.
  add_exits(find_nodes(search.area.low, search.area.high, {portal}));
  if (const auto exit = find_exit(search.target, distance, distance)) {
    say(cat("Using a newly found exit at ", *exit));
    origin_flush(search.origin, exit);
  } else if (const auto spot = find_spot(search, lava)) {
    say(cat("Building portal at ", spot->pos, ", distance ", spot->distance));
    origin_flush(search.origin, build_nether_portal(spot->pos, {.player = search.player}));
  } else if (search.second || !search_on(search)) {
    Pos pos = search.fallback ? search.fallback->pos : node_at(search.ideal_target);
    if (search.fallback)
      say(cat("Falling back to the most airy position at ", pos, ", distance ", search.fallback->distance));
    // A fallback has passed may_stand, but the bare target has not and may lie in the lava.
    if (pos.y <= lava) pos.y = lava + 1;
    say(cat("Forcing portal at ", pos, ", lava at ", lava));
    origin_flush(search.origin, build_nether_portal(pos, {.player = search.player, .clear = true}));
  }
  // All branches come through here. A return before this line would leave the chunk claimed, and
  // later searches in it would be turned away.
  state->chunk_building.erase(chunk);
}

}  // namespace

void create_portal(Pos origin, Vec target, Name dimension, const std::string& player) {
  const Search search{
      .origin = origin,
      .target = target,
      .ideal_target = target,
      .dimension = dimension,
      .player = player,
      .area = find_build_limits(target, dimension),
  };
  if (start(search)) return;
  say(cat("Primary chunk ", kyr_vars::get_chunk_number(target), " is currently busy, backing off"));
  origin_flush(origin, {});
}

}  // namespace tarnwick::kyr_portals
