// kyr_railcorridors.cpp: abandoned mineshafts. Corridors with rails lead away from a hollow
// in the ground, turn and fork.
#include "kyr_init/kyr_vars.h"
#include "kyr_railcorridors/parts.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_railcorridors {
namespace {

struct Choices {
  int way_min, way_max;                              // sections of a line
  double torches, slope, fork, chest, cart, damage;  // what a draw without range must stay below
  bool cobwebs, spawners;
  bool chaos;           // nothing stops the digging
  int lowest, highest;  // slopes stay between
};
struct Cart {
  Pos pos;
  int cart_type;
};
constexpr int most_lines = 500;  // of a system, whatever the chance of forks; usual ones have less than 50
struct State {
  Choices choices{};
  std::vector<Cart> carts{};  // that will stand on the rails of the system
  int lines = 0;              // that it has
};
PerGame<State> state;

// Probabilities become limits on the scale of a draw without range: 0.2 gives floor(6553.4) =
// 6553, and a draw below that is a hit. A probability of 0 never hits.
Choices read_choices() {
  const auto key = [](const char* name) { return cat("kyr_railcorridors_", name); };
  const auto whole = [&](const char* name, int otherwise) {
    return static_cast<int>(settings().number(key(name), otherwise));
  };
  const auto limit = [&](const char* name, double otherwise) {
    return std::floor(32767 * settings().number(cat("kyr_railcorridors_probability_", name), otherwise));
  };
  const kyr_vars::Vars& vars = kyr_vars::vars();
  return {
      .way_min = whole("way_min", 4),
      .way_max = whole("way_max", 7),
      .torches = limit("torches_in_segment", 0.5),
      .slope = limit("up_or_down", 0.2),
      .fork = limit("fork", 0.04),
      .chest = limit("chest", 0.05),
      .cart = limit("cart", 0.05),
      .damage = limit("damage", 0.55),
      .cobwebs = settings().flag(key("place_cobwebs"), true),
      .spawners = settings().flag(key("place_mob_spawners"), true),
      .chaos = settings().flag(key("chaos"), false),
      .lowest = (vars.mg_lava ? vars.mg_lava_overworld_max : vars.mg_bedrock_overworld_max) + 2,
      .highest = static_cast<int>(*kyr_worlds::layer_to_y(60)),
  };
}

// Draws from the system's own sources. create_corridor_system hides this function behind a lambda
// that uses the generator it was given.
int draw(int low, int high) { return kyr_railcorridors::draw(sources().pr, low, high); }
bool chance(double limit) { return sources().pr.next() < limit; }
// Both noises have to be high, so webs come in small patches within broad areas.
bool is_web_place(Pos pos, double major, double minor) {
  return sources().webperlin_major.at(pos.x, pos.y, pos.z) > major &&
         sources().webperlin_minor.at(pos.x, pos.y, pos.z) > minor;
}

enum class Grade : std::int8_t { down = -1, level = 0, up = 1 };
// Direction and slope of a section. On the level a segment is 3 nodes long, the width of a cube;
// on a slope it is one node forward and one up or down. Five segments thus make 15 rails on the
// level, but 5 on a slope.
struct Course {
  Axis axis;
  bool negative;
  Grade grade;
  bool level() const { return grade == Grade::level; }
  Pos forward() const { return step(axis, negative); }
  Pos unit() const { return forward().above(static_cast<int>(grade)); }  // from one rail to the next
  Pos segment() const { return level() ? unit() * 3 : unit(); }
  int rails(int segments) const { return level() ? segments * 3 : segments; }
};

// When the digging stopped early, segments tells how many had been finished, so that rails are
// laid only that far.
struct Dug {
  bool complete;
  int segments;
};
// Carves overlapping or adjoining cubes of 3 nodes a side, one for each segment and one more at
// the end. Five level segments have their centres at 0, 3, 6, 9, 12 and 15. Torches are drawn
// once, so the supports of a section have them all or not at all.
Dug dig_corridor_section(Pos start, const Course& course, int segment_count, Timber timber, bool previous_slope) {
  const bool torches = chance(state->choices.torches), chaos = state->choices.chaos;
  const Pos along = step(course.axis), across = step(other(course.axis));
  const auto carve = [&](Pos p) { return Cube(p, 1, {"air"}, false, course.level() ? timber : Timber{}); };
  Pos p = start;
  for (int k = 0; k < segment_count; ++k, p += course.segment()) {
    // The first cube overlaps what has been dug before, so it may be incomplete without stopping
    // the section.
    if (!carve(p) && !chaos && k > 0) return {false, k};
    if (!course.level())
      for (const int side : {-1, 0, 1}) Platform(p.below(2) + across * side, 0, timber.wood);
    else if (k == 0 && previous_slope)
      for (const int ahead : {-1, 0, 1}) Platform(p.below() + along * ahead, 0, timber.wood);
    else Platform(p.below(), 1, timber.wood);
    // Supports stand at every second segment: with five segments at k = 1 and 3, six nodes apart.
    if (course.level() && k % 2 == 1) WoodSupport(p, timber, torches, course.axis);
  }
  if (!carve(p) && !chaos) return {false, segment_count};
  if (course.level()) Platform(p.below(), 1, timber.wood);
  return {true, segment_count};
}

// In cobwebs; one a line.
bool place_spawner(Pos p) {
  // Placing comes last in this test because it changes the world; the switch and the noise have to
  // agree first.
  if (!state->choices.spawners || !is_web_place(p, 0.3, 0.5) || !SetNodeIfCanBuild(p, {nodes.spawner})) return false;
  // Only air becomes cobweb, so the spawner in the middle stays. Where the broad noise is stronger
  // the nest is 5 nodes wide instead of 3.
  if (state->choices.cobwebs) Cube(p, is_web_place(p, 0.5, 0.5) ? 2 : 1, {nodes.cobweb}, true);
  on_construct_spawner(p);
  return true;
}

void place_cobwebs(Pos p, Pos left) {
  if (!state->choices.cobwebs) return;
  for (const Pos side : {left, -left}) {
    if (draw(1, 5) != 1) continue;
    // A web at height 0 needs no support check; those at 1 or 2 have to touch something.
    const int height = draw(0, 2);
    const Pos pos = (p + side).above(height);
    if (is_web_place(pos, 0.05, 0.1)) TryPlaceCobweb(pos, height != 0, side);
  }
}

struct Reached {
  std::optional<Pos> end;  // nowhere when something was in the way
  bool no_spawner;
};
// Digs one straight section, then walks along it again to place chest, cart, spawner, rails and
// webs, and returns the waypoint for the next section. Waypoints are at the middle of the
// corridor's height, so the rails run one node below them.
Reached create_corridor_section(
    Pos waypoint, const Course& course, bool previous_slope, Timber timber, bool first, int damage, bool no_spawner) {
  const Choices& choices = state->choices;
  const Pos forward = course.forward(), left{-forward.z, 0, forward.x};
  Pos start = waypoint;
  // A descent begins one node further on, after a cube at the waypoint itself. The end is moved
  // forward by the same node below.
  if (course.grade == Grade::down) {
    Cube(waypoint, 1, {"air"});
    start += forward;
  }
  const int segments = draw(4, 6);
  const Dug dug = dig_corridor_section(start, course, segments, timber, previous_slope);

  // Rails count from 1, so 0 means none. The draw goes up to segments + 1, which with 5 segments
  // is at most rail 6 of 15, so chests and carts stand in the first part of a section.
  int chest = 0, cart = 0;  // at which rail
  if (dug.complete && course.level()) {
    const int earliest = first ? 2 : 1;
    if (chance(choices.chest)) chest = draw(earliest, segments + 1);
    if (chance(choices.cart)) cart = draw(earliest, segments + 1);
  }
  // After an early stop only the finished segments get rails: two level segments give 6.
  const int rails = course.rails(dug.complete || choices.chaos ? segments : dug.segments);
  for (int i = 1; i <= rails; ++i) {
    Pos p = (waypoint + course.unit() * i).below();
    // Moves a chest or cart that is due at a lowered spot on to the next rail. If this goes on
    // past the last rail, it is dropped.
    const auto later = [i](int& due) {
      if (due == i) ++due;
    };
    if (node_name(p.below()) == "air" && node_name(p.below(3)) != nodes.rail) {
      p = p.below();
      later(chest);
      later(cart);
    }
    if (chest == i) {
      const Pos side = draw(1, 2) == 1 ? left : -left;
      // A post on that side or the room itself puts the chest off to the next rail, where the side
      // is drawn again.
      if (node_name(p + side) == timber.post || IsInDirtRoom(p)) ++chest;
      else PlaceChest(p + side, direction_facing(Vec(side)));
    }
    if (cart == i) {
      const Pos pos = p + (draw(1, 2) == 1 ? left : -left);
      if (node_name(pos) == timber.post) ++cart;
      else if (IsRailSurface(pos.below()) && PlaceRail(pos, damage))
        state->carts.push_back(
            {pos, kyr_railcorridors::draw(sources().pr_carts, 1, static_cast<int>(std::size(carts)))});
    }
    if (!no_spawner) no_spawner = place_spawner(p);
    if (IsRailSurface(p.below())) PlaceRail(p, damage);
    place_cobwebs(p, left);
  }

  // With 5 segments, a level section ends 15 nodes ahead, an ascent 5 ahead and 4 higher, a
  // descent 6 ahead and 5 lower.
  Pos end = waypoint + course.segment() * segments;
  if (course.grade == Grade::up) end = end.below();
  if (course.grade == Grade::down) end += forward;
  // The loop above follows the slope, so the foot or head of it gets its own floor node and rail
  // here.
  if (!course.level()) {
    Platform(end.below(), 0, timber.wood);
    if (IsRailSurface(end.below(2))) PlaceRail(end.below(), damage);
  }
  return {dug.complete ? std::optional(end) : std::nullopt, no_spawner};
}

// Digs up to length sections with a turn between them and calls itself for the lines of a fork. It
// ends when a section is blocked, at a fork, or once the system has its most_lines, counted over
// all recursion. As no_spawner is passed by value, each branch can still get a spawner if none
// came before the fork.
void create_corridor_line(
    Pos waypoint, Axis axis, bool negative, int length, Timber timber, int damage, bool no_spawner) {
  if (++state->lines > most_lines) return;
  const Choices& choices = state->choices;
  bool slope = false, next_slope = false, up = false;
  for (int i = 1; i <= length; ++i) {
    const bool previous_slope = std::exchange(slope, false);
    const bool needs_platform = NeedsPlatform(waypoint.below(2)).needs_platform;
    // A slope that is due waits while the ground under the waypoint is open.
    if (next_slope && !needs_platform) {
      const bool high = waypoint.y >= choices.highest - 12, low = waypoint.y <= choices.lowest + 12;
      slope = !previous_slope || !(high || low);
      // Near the top it goes down, near the bottom up. A slope has at most 6 segments and so
      // changes the height by no more than 6, half of the margin of 12.
      if (high || low) up = !high;
      else if (!previous_slope || choices.chaos) up = draw(1, 2) == 1;
    }
    const bool drawn = chance(choices.slope);
    // Decides about the section after this one. The first two sections are always level, because
    // nothing is due at the start and the draw at i = 1 doesn't count. A slope is never followed
    // directly by another, since next_slope is cleared when it is used.
    if (!needs_platform) next_slope = drawn && i != 1 && !next_slope && i != length;  // else it is still due

    const Course course{axis, negative, !slope ? Grade::level : up ? Grade::up : Grade::down};
    const bool first = i == 1 && i != length;
    const Reached reached =
        create_corridor_section(waypoint, course, previous_slope, timber, first, damage, no_spawner);
    if (!reached.end) return;
    waypoint = *reached.end;
    no_spawner = reached.no_spawner;

    if (chance(choices.fork)) {
      // Three of four forks are crossings that use all three ways: both sides and straight on. The
      // others leave out one way at random.
      const bool crossing = draw(0, 3) < 3;
      struct Way {
        Axis axis;
        bool negative;
      };
      std::vector<Way> ways{{other(axis), negative}, {other(axis), !negative}, {axis, negative}};
      for (int lines = crossing ? 3 : 2; lines > 0; --lines) {
        const auto taken = ways.begin() + draw(1, static_cast<int>(ways.size())) - 1;
        const Way way = *taken;
        ways.erase(taken);
        const int sections = draw(choices.way_min, choices.way_max);
        create_corridor_line(waypoint, way.axis, way.negative, sections, timber, damage, no_spawner);
      }
      // The pillars come after the branches, whose digging could otherwise cut into them.
      if (crossing && !IsInDirtRoom(waypoint)) WoodBulk(waypoint.below(), 4, timber.wood);
      return;
    }
    axis = other(axis);
    negative = draw(1, 2) == 1;
  }
}

// Runs when all corridors are dug, since a later one may have removed the rail meant for a cart.
// It has to come before on_finish(), which turns the carts along the connected rails.
void spawn_carts() {
  for (const Cart& cart : state->carts) {
    if (node_name(cart.pos) != nodes.rail) continue;
    log_info("[kyr_railcorridors] Cart spawn attempt: ", cart.pos);
    const Name kind = carts[cart.cart_type - 1];
    add_entity(Vec(cart.pos), kind, create_cart_staticdata(kind, cart.pos, sources().pr, sources().pr_carts));
  }
  state->carts.clear();
}

// Around the middle of the room's floor. False, and nothing built, when that isn't inside the ground.
bool create_corridor_system(Pos start, Random& pr) {
  const Choices& choices = state->choices;
  const auto draw = [&pr](int low, int high) { return kyr_railcorridors::draw(pr, low, high); };
  // Half the width of the room, walls included, so that corner is the outermost node inside them.
  // The floor's middle and these four corners all have to be ground.
  const int half = draw(3, choices.chaos ? 9 : 6), corner = half - 1;
  if (!IsGround(start)) return false;
  for (const int x : {-corner, corner})
    for (const int z : {-corner, corner})
      if (!IsGround(start + Pos{x, 0, z})) return false;
  const Node ground = get_node(start);
  // Never higher than half the width: a room with half = 3 gets height 3 whatever is drawn.
  const int height = std::min(draw(4, 7), half);
  const int floor_diff = draw(0, 100) < 50 ? 0 : 1;
  const int dirt_mode = draw(1, 2);
  DirtRoom(start, half, height, dirt_mode, draw(1, 1000) == 1000);

  // A corridor reaches one node below and above its middle, so 2 above the room's floor puts its
  // own floor level with it, and 3 puts it one node higher.
  const Pos middle = start.above(2 + floor_diff);
  // Drawn once for the whole system: either all rails are laid where they can be, or each has the
  // same chance to be missing.
  const int damage = pr.next() < choices.damage ? draw(10, 50) : 0;
  const Timber timber = choose_timber(ground, pr);
  int corridors = 2;
  for (int i = 0; i < 2; ++i)
    if (draw(0, 100) < 70) ++corridors;
  // Five corridors need a room with half over 4, so that two of them fit side by side in one wall.
  if (choices.chaos && half > 4 && draw(0, 100) < 50) corridors = 5;
  const bool centred = corridors <= 4 && draw(1, 20) >= 11;
  const int distance = half - draw(1, floor_diff == 1 && height <= 4 ? 4 : 3);

  struct Way {
    Axis axis;
    bool negative;
    int offset;
  };
  std::vector<Way> ways{{Axis::x, false, 0}, {Axis::x, true, 0}, {Axis::z, false, 0}, {Axis::z, true, 0}};
  const auto leave = [&](const Way& way) {
    const Pos from = middle + step(way.axis, way.negative) * distance + step(other(way.axis)) * way.offset;
    create_corridor_line(from, way.axis, way.negative, draw(choices.way_min, choices.way_max), timber, damage, false);
  };
  std::optional<Way> first;
  for (int i = 0; i < std::min(4, corridors); ++i) {
    const auto taken = ways.begin() + draw(1, static_cast<int>(ways.size())) - 1;
    Way way = *taken;
    // Taking the way out of the list keeps two of these corridors from leaving through the same
    // wall.
    ways.erase(taken);
    if (!centred && half != 3) {
      // The offset keeps 2 nodes from the outer edge: with half = 5 it lies between -3 and 3. With
      // five corridors the first is at least 2 off the middle, because the fifth leaves by the
      // same wall at the mirrored offset. At 2 and -2 the two are 4 apart, which leaves one node
      // between them.
      if (first || corridors < 5) way.offset = draw(2 - half, half - 2);
      else if (way.offset = draw(2, half - 2); draw(1, 2) == 1) way.offset = -way.offset;
    }
    if (!first) first = way;
    leave(way);
  }
  if (corridors == 5) leave({first->axis, first->negative, -first->offset});
  spawn_carts();
  return true;
}

// Moves the start 10 to 50 nodes below the spot found, but at least 5 above the bottom of the
// overworld. Above -10 nothing is built: from 5, a draw of -12 gives -7 and is skipped, while -30
// gives -25 and is dug. The result is true in each case.
bool place(Pos pos, const kyr_structures::StructureDefinition&, Random& pr, std::int64_t seed) {
  Pos start = pos.above(kyr_railcorridors::draw(pr, -50, -10));
  start.y = std::max(start.y, kyr_vars::vars().mg_overworld_min + 5);
  if (start.y > -10) return true;
  // The sources, the line count and the rail list all start afresh here, so that nothing of the
  // previous system carries over.
  InitRandomizer(seed);
  state->lines = 0;
  on_start();
  create_corridor_system(start, pr);
  on_finish();
  return true;
}

const Module module{
    "kyr_railcorridors", {.needs = {"kyr_init", "kyr_minecarts", "kyr_structures", "kyr_worlds"}}, [] {
      state->choices = read_choices();
      kyr_structures::register_structure("mineshaft",
          {
              .place_on = {"group:sand", "group:grass_block", "kyr_core:water_source", "group:dirt",
                  "kyr_core:dirt_with_grass", "kyr_core:gravel", "group:material_stone", "kyr_core:snow"},
              .fill_ratio = 0.0001,
              .all_floors = true,
              .y_min = kyr_vars::vars().mg_overworld_min,
              .y_max = 40,
              .sidelen = 32,
              .place_func = place,
          });
    }};

}  // namespace
}  // namespace tarnwick::kyr_railcorridors
