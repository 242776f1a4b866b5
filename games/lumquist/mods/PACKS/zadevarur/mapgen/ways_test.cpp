// Whether players get on: from where they arrive on a level to a portal, and through it to the next.
#include <algorithm>
#include <numbers>
#include <set>
#include <span>
#include <unordered_map>
#include <unordered_set>
#include "testing/levels.h"
#include "zadevarur/br_core.h"

namespace lumquist::br_core {
namespace {

// Searches the nodes of a level for ways a player can go, and has a player go them with keys in a
// running game. Ways reads a column of nodes once into solids and holds, steps_from turns these
// into moves between places, and find and traps search over the moves. Apart from the test for
// traps, the tests take a way from find, and walk steers a Hand along it. Columns stay as they
// were first read, so a Ways has to be made after the nodes it looks at are in place.
constexpr double body_width = 0.6, body_height = 2.21, jump_height = 1.1, near = 1e-3;
// Opposite sides are neighbours in this list, so side ^ 1 is the way back: 0 and 1 along x, 2 and
// 3 along z. Column::to_side has the same order.
constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

// What stands in the way of somebody who is in the middle of a column, or between it and the next one.
struct Solid {
  double low, high;
};
struct Column {
  std::vector<Solid> middle, to_side[4];
  std::vector<bool> holds;  // water and ladders, by height
};

// A place to be: the column, and the height of the feet. Who swims or climbs is at the lower edge of a node.
struct Place {
  int x, z;
  double feet;
  friend bool operator==(const Place&, const Place&) = default;
};
struct Hash {
  std::size_t operator()(const Place& p) const {
    // Rounding to sixteenths just picks the bucket; equality still compares the exact height.
    // Equal places get equal hashes, as the set needs.
    return std::hash<Pos>()({p.x, static_cast<int>(std::floor(p.feet * 16)), p.z});
  }
};

int portal_at(const Place& at) { return group(get_node(node_at({at.x, at.feet + 1, at.z})), "zadevarur_portal"); }
// The group must be exactly 1 here, while the test of rooms takes any value but 0.
bool leads_on(const Place& at) { return portal_at(at) == 1; }

// Finds ways on foot as long and narrow as those of players: they jump onto a node, climb, swim, and fall unharmed.
class Ways {
 public:
  // The level reaches from low_ to high_, both included. high_ is worked out from low_, so low_
  // must stay the first of the two members.
  Ways(int level) : low_(level_bottom(level)), high_(low_ + chunk_width - 1) {}

  // The shortest way to a place that is asked for; empty when there is none within so many nodes.
  template <class F> std::vector<Place> find(Place start, int within, F wanted) {
    // Searches breadth first, so the first hit has the fewest steps; a fall of any depth counts as
    // one. The limit is a square around the start, not a length of the way. If the start itself is
    // wanted, the way is that one place.
    struct Step {
      Place place;
      std::size_t before;
    };
    // Queue and tree in one: steps are never taken out, and before is the index of the step that
    // led here. The start points at itself. The loop goes by index because push_back may move the
    // elements.
    std::vector<Step> steps{{start, 0}};
    std::unordered_set<Place, Hash> seen{start};
    for (std::size_t i = 0; i < steps.size(); ++i) {
      if (wanted(steps[i].place)) return way_to(steps, i);
      for (const Place& next : steps_from(steps[i].place))
        if (std::abs(next.x - start.x) <= within && std::abs(next.z - start.z) <= within && seen.insert(next).second)
          steps.push_back({next, i});
    }
    return {};
  }

  // Places around there from which no way leads to a portal or away, though somebody may come to be in them.
  std::vector<Place> traps(Pos middle, int within, double floor) {
    // A place's number is its index in both lists, and before[n] has the numbers of the places
    // from which n is reached in one step. The ways are later followed backwards along it.
    std::vector<Place> places;
    std::vector<std::vector<std::size_t>> before;
    std::unordered_map<Place, std::size_t, Hash> numbers;
    const auto number_of = [&](const Place& place) {
      const auto [found, is_new] = numbers.try_emplace(place, places.size());
      if (is_new) {
        places.push_back(place);
        before.emplace_back();
      }
      return found->second;
    };
    // Starts from where somebody at this floor height would come to rest in each column, if a body
    // fits all the way from there up to the floor height plus its own. The y of middle plays no
    // part.
    for (int x = middle.x - within; x <= middle.x + within; ++x)
      for (int z = middle.z - within; z <= middle.z + within; ++z)
        if (const auto place = land(x, z, floor);
            place && is_free(column_at(x, z).middle, place->feet, floor + body_height))
          number_of(*place);
    std::vector<std::size_t> open;
    // The list grows while it is gone through, as number_of adds what is newly reached. Hence the
    // index, and a copy of the place instead of a reference.
    for (std::size_t i = 0; i < places.size(); ++i) {
      const Place at = places[i];
      const bool outside = std::abs(at.x - middle.x) > within || std::abs(at.z - middle.z) > within;
      // A place beyond the square counts as a way out and isn't followed further, which keeps the
      // search finite.
      if (outside || leads_on(at)) open.push_back(i);
      else
        for (const Place& next : steps_from(at)) before[number_of(next)].push_back(i);
    }
    std::vector<bool> is_open(places.size());
    for (const std::size_t i : open) is_open[i] = true;
    // Goes from the open places back to those that lead to them. is_open is set along with the
    // push, so no place is queued twice. What stays unmarked can reach neither a portal nor the
    // edge.
    for (std::size_t k = 0; k < open.size(); ++k)
      for (const std::size_t i : before[open[k]]) {
        if (!is_open[i]) open.push_back(i);
        is_open[i] = true;
      }
    std::vector<Place> closed;
    for (std::size_t i = 0; i < places.size(); ++i)
      if (!is_open[i]) closed.push_back(places[i]);
    return closed;
  }

  std::optional<Place> land(int x, int z, double from) {
    const Column& column = column_at(x, z);
    // Stands for no ground at all. A real top in the lowest node is at low_ - 0.5 or higher, which
    // is what the return tests.
    double ground = low_ - 1;
    for (const Solid& solid : column.middle)
      if (solid.high <= from + near) ground = std::max(ground, solid.high);
    // Water or a ladder above the ground catches the fall. With ground at 0.5, water in node 3 and
    // a fall from 5.5, nodes 6, 5 and 4 are passed and the feet end at 2.5, the lower edge of node
    // 3.
    for (int y = node_of(from + near); y >= low_ && y + 0.5 > ground + near; --y)
      if (holds(column, y)) return Place{x, z, y - 0.5};
    return ground >= low_ - 0.5 ? std::optional(Place{x, z, ground}) : std::nullopt;
  }

 private:
  template <class Steps> static std::vector<Place> way_to(const Steps& steps, std::size_t last) {
    std::vector<Place> way{steps[last].place};
    // Follows the indices back to step 0, so the way is gathered from its end and has to be
    // reversed.
    for (; last != 0; last = steps[last].before) way.push_back(steps[steps[last].before].place);
    std::ranges::reverse(way);
    return way;
  }

  // Node y reaches from y - 0.5 up to y + 0.5, and the upper edge belongs to the next one: feet at
  // 2.5, on top of node 2, are in node 3.
  static int node_of(double height) { return static_cast<int>(std::floor(height + 0.5)); }
  bool holds(const Column& column, int y) const {
    return y >= low_ && y <= high_ && column.holds[static_cast<std::size_t>(y - low_)];
  }
  // Touching is not overlapping, thanks to near: who stands at 0.5 on a solid that ends at 0.5 is
  // free.
  static bool is_free(const std::vector<Solid>& solids, double low, double high) {
    return std::ranges::none_of(solids, [&](const Solid& s) { return s.low < high - near && s.high > low + near; });
  }

  // References into an unordered_map outlive later insertions. steps_from relies on this when it
  // keeps one column while asking for its neighbours.
  const Column& column_at(int x, int z) {
    const auto [found, is_new] = columns_.try_emplace({x, 0, z});
    Column& column = found->second;
    if (!is_new) return column;
    force_node({x, low_, z});
    for (int y = low_; y <= high_; ++y) {
      const ItemDef& def = def_at({x, y, z});
      // Comes before the skip below, so that there is one entry for each node and y - low_ is the
      // right index.
      column.holds.push_back(def.climbable || def.liquid_movement);
      if (!def.walkable) continue;
      if (def.draw == Draw::cube) add(column, y, {-0.5, -0.5, -0.5, 0.5, 0.5, 0.5});
      else
        for (const Box& box : node_boxes({x, y, z})) add(column, y, box);
    }
    return column;
  }
  static void add(Column& column, int y, const Box& b) {
    constexpr double half = body_width / 2;
    const bool x_in = b.x0 < half && b.x1 > -half, z_in = b.z0 < half && b.z1 > -half;
    // Towards a side, everything counts from the body's back edge in the middle out to that side.
    // A rail at z 0.44 to 0.56 is beyond the body's 0.3: it is not in the middle and blocks
    // neither x direction nor -z, but it does block +z.
    const bool in_way[] = {z_in && b.x1 > -half, z_in && b.x0 < half, x_in && b.z1 > -half, x_in && b.z0 < half};
    const auto put = [solid = Solid{y + b.y0, y + b.y1}](std::vector<Solid>& to) {
      // Nodes come from the bottom up, so a box that begins where the last solid ends makes it
      // taller. Cubes 1 and 2 become one solid from 0.5 to 2.5, and land can't take the seam at
      // 1.5 for ground.
      if (!to.empty() && std::abs(to.back().high - solid.low) < near) to.back().high = solid.high;
      else to.push_back(solid);
    };
    if (x_in && z_in) put(column.middle);
    for (int side = 0; side < 4; ++side)
      if (in_way[side]) put(column.to_side[side]);
  }

  std::vector<Place> steps_from(Place at) {
    std::vector<Place> next;
    const Column& here = column_at(at.x, at.z);
    const int y = node_of(at.feet + near);
    // The node below counts too, so somebody just above the water or at the top of a ladder is
    // still held. Who is held can go down again, but can't jump to a side.
    const bool held = holds(here, y) || holds(here, y - 1);
    if (holds(here, y) && is_free(here.middle, at.feet, at.feet + 1 + body_height))
      next.push_back({at.x, at.z, y + 0.5});
    if (holds(here, y - 1) && is_free(here.middle, y - 1.5, at.feet)) next.push_back({at.x, at.z, y - 1.5});
    for (int side = 0; side < 4; ++side) {
      const Column& there = column_at(at.x + sides[side].x, at.z + sides[side].z);
      // Takes the lowest rise at which the body fits through both halves of the passage, with
      // headroom for the jump itself. From 0.5 onto a slab that ends at 1.0, rise 0 is blocked and
      // 0.5 fits. The 1.1 is for feet slightly below a node's edge: from 0.494 to 1.5 is more than
      // 1.
      for (const double rise : {0.0, 0.5, 1.0, 1.1}) {
        if (rise > (held ? 0 : jump_height)) break;
        const double over = at.feet + rise;
        if (!is_free(here.middle, at.feet, over + body_height) ||
            !is_free(here.to_side[side], over, over + body_height) ||
            !is_free(there.to_side[side ^ 1], over, over + body_height))
          continue;
        if (const auto down = land(at.x + sides[side].x, at.z + sides[side].z, over)) next.push_back(*down);
        break;
      }
    }
    return next;
  }

  const int low_, high_;
  std::unordered_map<Pos, Column> columns_;
};

std::vector<Place> way_from(Ways& ways, Vec feet) {
  const Pos node = node_at(feet);
  const auto start = ways.land(node.x, node.z, feet.y);
  return start ? ways.find(*start, 400, leads_on) : std::vector<Place>();
}

// With the keys, until she is on another level. False: she halts.
bool walk(Game& game, Hand& hand, std::span<const Place> way) {
  // At 0.1 seconds a step, she has six seconds for each place before she counts as halted.
  constexpr int most_steps = 60;
  const int level = get_level(hand.player().pos());
  for (const Place& next : way)
    for (int steps = 0;; ++steps) {
      const Vec at = hand.player().pos(), to{next.x, next.feet, next.z};
      if (get_level(at) != level) return true;
      // Near enough. The height is taken loosely, from 0.55 below to 1.4 above, so that bobbing in
      // water or being in the middle of a jump doesn't hold her up.
      if (std::hypot(at.x - to.x, at.z - to.z) < 0.3 && at.y > to.y - 0.55 && at.y < to.y + 1.4) break;
      if (steps == most_steps) return false;
      hand.turn(yaw_of(direction({at.x, 0, at.z}, {to.x, 0, to.z})) * 180 / std::numbers::pi, 0);
      Controls keys;
      keys.set(Key::up);
      const bool is_stopped = steps > 10;  // by a handrail
      if (to.y > at.y + 0.1 || is_stopped) keys.set(Key::jump);
      hand.keys(keys);
      game.step(0.1);
    }
  // Gives a portal at the end of the way a moment to act. An empty way comes straight here.
  game.run(0.3);
  return get_level(hand.player().pos()) != level;
}

// A world whose levels come into being as somebody comes near.
GameOptions built() {
  return {
      .game = "lumquist",
      .seed = 1,
      .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
  };
}

const Test traps{
    "nobody is shut in, wherever they arrive or fall", [] {
      Game game(built());
      for (const int level : level_for_index()) {
        const std::vector<Place> closed = Ways(level).traps({400, 0, 300}, 35, get_level_y(level));
        // The two texts can't be equal, so this fails on purpose and shows how many places are
        // closed and where the first is.
        if (!closed.empty())
          SAME(cat(closed.size(), " places of level ", level, " at ", closed[0].x, ",", closed[0].z), "open");
      }
    }};

const Test journey{
    "portals lead through all levels and back to the first, and every photo is earned on the way", [] {
      Game game(built());
      Hand anna(game, "anna");
      game.run(0.5);
      std::vector<int> levels = level_for_index();
      levels.push_back(0);
      for (std::size_t i = 0; i + 1 < levels.size(); ++i) {
        SAME(get_level(anna.player().pos()), levels[i]);
        Ways ways(levels[i]);
        // walk leaves its last keys pressed, so they are released before she waits.
        anna.keys({});
        game.run(levels[i] == 1 ? 90 : 2.5);  // somebody walks behind her there; elsewhere she comes out of the wall
        std::vector<Place> way = way_from(ways, anna.player().pos());
        if (way.empty()) {  // she has come out with a foot in a step, where the search finds no place
          anna.slot(6).aim_at_nothing().place();
          game.run(2.5);
          way = way_from(ways, anna.player().pos());
        }
        if (!way.empty() && walk(game, anna, way)) continue;
        SAME(cat("level ", levels[i], " at ", anna.player().pos(), " of ", way.size(), " nodes"), "gets on");
        // Takes her on by command after a failure, so that the remaining levels are still tried.
        anna.say(cat("/level ", levels[i + 1]));
      }
      game.run(5);  // the last photo comes after two seconds, and the album is looked through every two
      const std::string album = anna.form();
      for (const int level : level_for_index()) CHECK(contains(album, cat("br_achievement_visit_", level, ".png")));
      CHECK(contains(album, "br_achievement_rebirth.png") && contains(album, "br_achievement_whatwasthat.png"));
    }};

const Test channel{
    "who falls into the channel climbs out of it", [] {
      constexpr int level = 12;
      Game game(built());
      Hand anna(game, "anna");
      game.run(0.5);
      anna.say(cat("/level ", level));
      for (const double x : {20, 100, 195}) {
        anna.go({x, get_level_y(level), 60});
        game.run(4);
        // Makes sure that she has really fallen in; otherwise the climb would prove nothing.
        CHECK(anna.player().pos().y < get_level_y(level) - 4);
        Ways ways(level);
        const Pos at = node_at(anna.player().pos());
        const auto on_land = [](const Place& place) { return place.feet > get_level_y(level) - 1; };
        const std::vector<Place> way = ways.find(*ways.land(at.x, at.z, anna.player().pos().y), 200, on_land);
        walk(game, anna, way);
        CHECK(anna.player().pos().y > get_level_y(level) - 1);
      }
    }};

const Test entered{
    "every portal of every room can be walked into", [] {
      constexpr int empty_level = 3;
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      std::set<std::string> rooms;
      for (const auto& [_, level] : level())
        for (const LevelBiomeDefinition* const biome : level.biome)
          for (const BiomeSchematicEntry& entry : biome->schems) rooms.insert(entry.name);
      int count = 0;
      Pos corner{0, level_bottom(empty_level), 0};
      for (const std::string& room : rooms) {
        const auto schematic = read_schematic(room);
        const Pos size = schematic->size, far = corner + size - Pos{1, 1, 1};
        if (std::ranges::none_of(schematic->cells, [](const auto& cell) {
              return cell.name.str().starts_with("br_core:portal");
            }))
          continue;
        force_node(corner);
        force_node(far);
        place_schematic(corner, *schematic, {.force = true});
        Ways ways(empty_level);
        const std::vector<Pos> portals = find_nodes(corner, far, {"group:zadevarur_portal"});
        for (const Pos portal : portals) {
          // Portals may be several nodes high. Counting just the lowest node of each stack tries
          // each once.
          if (group(get_node(portal.below()), "zadevarur_portal")) continue;
          ++count;
          std::vector<Place> way;
          // Tries the middle of each edge of the room, from low to high, until a way is found.
          for (const Pos side :
              {Pos{size.x / 2, 0, 0}, {size.x / 2, 0, size.z - 1}, {0, 0, size.z / 2}, {size.x - 1, 0, size.z / 2}})
            for (int y = 1; y < size.y && way.empty(); ++y)
              if (const auto start = ways.land(corner.x + side.x, corner.z + side.z, corner.y + y + 0.5))
                way = ways.find(*start, size.x, [&](const Place& at) {
                  return at.x == portal.x && at.z == portal.z && portal_at(at);
                });
          // The search covers the whole way, but she is set down at most four places before its
          // end and walks from there.
          const std::size_t last = std::min<std::size_t>(way.size(), 4);
          const std::span<const Place> rest(way.end() - static_cast<std::ptrdiff_t>(last), way.end());
          if (last > 0) anna.go({rest[0].x, rest[0].feet, rest[0].z});
          if (last == 0 || !walk(game, anna, rest)) SAME(cat(room, " ", portal - corner), "entered");
        }
        corner.x += 80;
      }
      // Without this the test would pass if no portal were found at all.
      CHECK(count >= 37);
    }};

}  // namespace
}  // namespace lumquist::br_core
