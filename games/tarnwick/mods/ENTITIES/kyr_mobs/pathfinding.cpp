// pathfinding.cpp: mobs find their way to a distant place, through doors and gates that they open and close.
#include "engine/world/path.h"
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr int PATHFINDING_SEARCH_DISTANCE = 25, max_jump = 1, max_drop = 4;
// Counted for one waypoint at a time: each check_gowp that does not get it past the current point
// adds one, also while it still comes nearer, and the next point starts again from 0.
constexpr int PATHFINDING_FAIL_THRESHOLD = 200;                        // steps
// The wait after a failure belongs to one mob, the start delay to all of them together, through
// last_request.
constexpr double PATHFINDING_FAIL_WAIT = 30, PATHING_START_DELAY = 4;  // seconds
constexpr double door_radius = 16, arrival_distance = 1.8, skip_distance = 1.5;
constexpr double reached = 0.9, reached_with_action = 0.7, at_door = 1.1, touching = 0.05;
constexpr std::size_t hurries_from = 15;  // waypoints
constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

struct State {
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_mobs_pathfinding", "Mobs Pathfinding");
  bool shows = settings().flag("kyr_mobs_pathfinding_visualize", false);
  std::int64_t last_request = game_seconds();  // of any mob
  std::unordered_map<Object, Micros> clicked;  // when each player last opened or placed something
};
PerGame<State> shared;

void log(std::string_view message) { shared->log(message); }

// Where one can be who wants to a place: there, else on top of it, else beside it.
struct OpenNode {
  Pos pos;
  // gopath then takes the last point off the way, so that the mob ends beside the solid node.
  bool on_top = false;
};
// The order matters: a free node is taken as it is, and only a solid one with something solid on
// it too makes it look for air within the radius. For stone at (3,9,8) with air over it the answer
// is (3,10,8), on top. Nothing means that gopath gives up before any search.
std::optional<OpenNode> find_open_node(Vec point, double radius = 1) {
  const Pos at = node_at(point);
  if (!is_solid(at)) return OpenNode{at};
  if (!is_solid(at.above())) return OpenNode{at.above(), true};
  if (const std::optional<Pos> near = find_node_near(at, radius, {"air"})) return OpenNode{*near};
  return {};
}

// A door on the way is opened from one side and closed from the other.
struct Passage {
  Pos open, close, door;
};
// Both the near side and the door itself get the opening action, so that check_gowp can open it
// again if it has been shut while the mob took the last step. Without a passage no point has an
// action.
std::vector<Waypoint> generate_enriched_path(const std::vector<Pos>& way, const Passage* through = nullptr) {
  std::vector<Waypoint> enriched;
  for (const Pos pos : way) {
    Waypoint& point = enriched.emplace_back(Waypoint{.pos = pos});
    if (!through) continue;
    if (pos == through->open || pos == through->door) point.action = PathAction{true, through->door};
    else if (pos == through->close) point.action = PathAction{false, through->door};
  }
  return enriched;
}

// Not under the leaves of a low tree.
bool has_headroom(Pos pos) { return !def_at(pos).walkable && !def_at(pos.above()).walkable; }
// Through thorns or fire only where there is hardly another way, and close past them neither: it would cut the corner.
std::vector<Pos> search(Mob& mob, Pos from, Pos to, int jump = max_jump, int drop = max_drop) {
  // What a node adds to the way: 16 in harm, 3 with harm on one of its four sides, else nothing.
  // Straight through a hedge one node deep that makes 3 + 16 + 3 = 22, so a longer way round in
  // the open can still win.
  constexpr int round_harm = 16, beside_harm = 3;
  const auto detour = [&mob](Pos pos) {
    const auto harms = [&](Pos side) { return is_harmful(mob, pos + side); };
    return harms({}) ? round_harm : std::ranges::any_of(sides, harms) ? beside_harm : 0;
  };
  return find_path(from, to, PATHFINDING_SEARCH_DISTANCE, jump, drop, has_headroom, detour)
      .value_or(std::vector<Pos>());
}

// Empty when there is none. Without a goal it ends behind the door.
std::vector<Waypoint> calculate_path_through_door(
    Mob& mob, Pos start, std::optional<Pos> door, std::optional<Pos> goal) {
  if (!door) return {};
  // Each side is tried as the one it comes from. For a mob at (2,9,2) in a house with its door at
  // (2,9,4), both x sides are wall, (2,9,5) can't be reached from inside, and so it opens from
  // (2,9,3) and closes from (2,9,5).
  for (const Pos side : sides) {
    const Passage through{.open = *door + side, .close = *door - side, .door = *door};
    if (def_at(through.open).walkable) continue;
    std::vector<Pos> way = search(mob, start, through.open);
    if (way.empty()) continue;
    // The first search ends before the door and the second begins behind it, so the door's own
    // node has to be put between them.
    way.push_back(*door);
    const std::vector<Pos> rest = goal ? search(mob, through.close, *goal) : std::vector{through.close};
    if (rest.empty()) continue;
    way.insert(way.end(), rest.begin(), rest.end());
    return generate_enriched_path(way, &through);
  }
  return {};
}

// Its lower half.
std::optional<Pos> nearest_door(Pos pos) {
  // The search may hit either half of a door. With a door node below, it was the upper one, and
  // the way has to lead through the lower, at the height of the feet.
  const std::optional<Pos> door = find_node_near(pos, door_radius, {"group:door"});
  return door && group(node_name(door->below()), "door") ? door->below() : door;
}

// Four attempts, and the first that yields a way wins: straight, through the door nearest the
// target, through the one nearest the start, and through both. An empty answer means that all have
// failed.
std::vector<Waypoint> find_way(Mob& mob, Pos start, Pos goal, Pos target) {
  if (std::vector<Waypoint> way = generate_enriched_path(search(mob, start, goal)); !way.empty()) {
    log("We have a direct route");
    return way;
  }
  log("### No direct path. Path through door closest to target.");
  const std::optional<Pos> last_door = nearest_door(target);
  if (std::vector<Waypoint> way = calculate_path_through_door(mob, start, last_door, goal); !way.empty()) return way;
  log("### No path though door closest to target. Try door closest to origin.");
  const std::optional<Pos> first_door = nearest_door(start);
  if (std::vector<Waypoint> way = calculate_path_through_door(mob, start, first_door, goal); !way.empty()) return way;
  log("### Still not wp. Need to path through 2 doors.");
  std::vector<Waypoint> way = calculate_path_through_door(mob, start, first_door, {});
  if (way.empty()) return {};
  std::vector<Waypoint> rest = calculate_path_through_door(mob, way.back().pos, last_door, goal);
  // A single point would only be the place where the first way ends already. The copy that stays
  // below is the first way's, as it carries the action that closes the first door.
  if (rest.size() <= 1) return {};
  rest.erase(rest.begin());  // the first way ends there
  append_paths(way, rest);
  return way;
}

bool is_barrier(Pos pos) {
  const Name node = node_name(pos);
  return group(node, "fence") || group(node, "wall");
}

// A way that climbs onto a fence at this point goes around it instead, when that is possible on the same level. Answers
// the point at which to go on cleaning up.
std::size_t go_around(Mob& mob, std::vector<Waypoint>& way, std::size_t climb) {
  // Needs climb > 0, since the point before it is where the detour starts. From there to the first
  // point that no longer stands on a fence or wall, the way is replaced.
  const auto first = way.begin() + static_cast<std::ptrdiff_t>(climb);
  const auto after = std::find_if(first + 1, way.end(), [](const Waypoint& point) {
    return !is_barrier(point.pos.below());
  });
  const Pos before = way[climb - 1].pos;
  if (after == way.end() || after->pos.y != before.y) return climb + 1;
  // No jump and no drop: the detour has to stay on this level, or the old way over the fence is
  // kept.
  const std::vector<Pos> detour = search(mob, before, after->pos, 0, 0);
  if (detour.empty()) return climb + 1;
  std::vector<Waypoint> inner = generate_enriched_path(detour);
  // Both ends of the detour are in the way already, as the points before and after the climb, so
  // only what lies between them goes in. Of seven points five are inserted, and clean_up goes on
  // at climb + 4, the last of them.
  inner.pop_back();
  if (!inner.empty()) inner.erase(inner.begin());
  way.insert(way.erase(first, after), inner.begin(), inner.end());
  return inner.empty() ? climb : climb + inner.size() - 1;  // its last point comes before what follows
}

// The search leads over what one walks on; bodies go through carpets, doors and gates. The last point stays.
void clean_up(Mob& mob, std::vector<Waypoint>& way) {
  std::size_t next = 0;
  // The size is read anew each time, because go_around can lengthen or shorten the way.
  while (next + 1 < way.size()) {
    const std::size_t i = next++;
    Pos& pos = way[i].pos;
    // Never down into land that isn't there.
    while (is_loaded(pos.below()) && !is_solid(pos.below()) && !group(node_name(pos.below()), "carpet") &&
           !group(node_name(pos.below()), "door"))
      pos = pos.below();
    const Pos below = pos.below();
    const Name node = node_name(below);
    if (!find_item(node)) {
      log_warning("There must not be unknown nodes on path");
    } else if (group(node, "carpet") || group(node, "door")) {
      pos = below;
    } else if (group(node, "fence_gate")) {
      pos = below;
      // The search went over the gate, as (3,9,5), (3,10,6), (3,9,7). The middle point sinks to
      // (3,9,6), the one before it opens and the one after it closes. If that next point is the
      // last, it gets no action, and the delayed closing in interact_with_door takes care of the
      // gate.
      way[i > 0 ? i - 1 : 0].action = PathAction{true, below};
      if (i + 2 < way.size()) way[i + 1].action = PathAction{false, below};
    } else if (i > 0 && is_barrier(below) && pos.y > way[i - 1].pos.y) {
      // This may move the points in memory, so neither pos nor i may be used after it.
      next = go_around(mob, way, i);
    }
  }
}

// Height counts for less, as a mob's position is at its feet and a waypoint is the middle of a
// node. At 8.5 over a point of height 9 that adds 0.5 * 0.25 = 0.125 under the root, which leaves
// about 0.83 sideways of the 0.9 in reached.
double weighted_distance(Vec from, Vec to) {
  const Vec d = to - from;
  return std::sqrt(d.x * d.x + 0.5 * d.y * d.y + d.z * d.z);
}

void show(Vec pos, const char* texture, double size, double seconds, double sinks) {
  if (shared->shows)
    add_particle({.pos = pos, .velocity = Vec{0, -sinks, 0}, .life = seconds, .size = size, .texture = texture});
}

void show_way(const std::vector<Waypoint>& way) {
  // A double, so that the divisions below keep their fractions. The first point is drawn at size 5
  // for 3.3 seconds, the sixth at 3.3 for 5, which shows the direction of the way.
  double n = 0;
  for (const Waypoint& point : way) {
    ++n;
    show(point.pos, "kyr_copper_anti_oxidation_particle.png", 3 + 2 / n, 3 + n / 3, 0.02);
  }
}

// For arrival and for giving up alike. It leaves the order alone and doesn't call
// callback_arrived; that is up to check_gowp.
void end_way(Mob& mob) {
  mob.state = "stand";
  mob.waypoints.clear();
  mob.current_target.reset();
  mob._target.reset();
  mob.object.set_velocity({0, 0, 0});
  mob.object.set_acceleration({0, 0, 0});
}

// Nobody is shut in between the posts.
bool is_anybody_in(Pos doorway) {
  constexpr double widest = 3;
  // The doorway's node reaches half a node to each side of its middle. With the middle at z 4 it
  // ends at 4.5: a body 0.3 to each side is still in it at z 4.7 and out of it at 5. Bodies that
  // merely touch it don't count.
  const Vec low = Vec(doorway) - Vec{0.5, 0.5, 0.5}, high = low + Vec{1, 1, 1};
  return std::ranges::any_of(objects_near(Vec(doorway), widest), [&](Object object) {
    const Vec pos = object.pos();
    const Box body = object.collision_box();
    return (object.is_player() || object[is_mob]) && pos.x + body.x0 < high.x && pos.x + body.x1 > low.x &&
           pos.y + body.y0 < high.y && pos.y + body.y1 > low.y && pos.z + body.z0 < high.z && pos.z + body.z1 > low.z;
  });
}

// Who has just opened it from the other side.
bool is_player_coming(Pos doorway) {
  constexpr double reach = 5;
  constexpr Micros comes_within = 5'000'000;
  // The press may have been for something else than this door, so the player must also be near it.
  return std::ranges::any_of(players(), [&](Player player) {
    const auto clicked = shared->clicked.find(player);
    return clicked != shared->clicked.end() && step_time() - clicked->second < comes_within &&
           distance(player.pos(), doorway) < reach;
  });
}

Waypoint take_first(std::vector<Waypoint>& way) {
  const Waypoint first = way.front();
  way.erase(way.begin());
  return first;
}

double top_of(Pos node) {
  // The bottom of the node, for one without boxes. A full node at height 8 gives 8.5, a lower slab
  // 8.
  double top = -0.5;
  for (const Box& box : node_boxes(node)) top = std::max(top, box.y1);
  return node.y + top;
}

// On the edge of a bridge somebody's middle is over the void, and the node beside holds them.
std::optional<Pos> held_by_edge(Vec feet) {
  // A full floor lies one below the feet's node, while a slab beside may be in the same one; both
  // are tried, and its top must be level with the feet.
  const Pos at = node_at(feet);
  std::optional<Pos> nearest;
  for (const Pos side : sides)
    for (const Pos floor : {at + side, at.below() + side})
      if (is_solid(floor) && !is_solid(floor.above()) && std::abs(top_of(floor) - feet.y) < touching &&
          (!nearest || distance(feet, floor.above()) < distance(feet, *nearest)))
        nearest = floor.above();
  return nearest;
}

}  // namespace

void load_pathfinding() {
  *shared;
  on_press.add([](Player player, Key key) {
    if (key == Key::place) shared->clicked[player] = step_time();
  });
}

// A free node counts if it has ground below, else the edge beside that holds the feet. In a solid
// node it either stands on top, as on a slab, or leans against it: at (3, 8.5, 5.55) the feet are
// in the fence at (3,9,6), and the nearest free side is (3,9,5). With no free side the solid node
// itself is the answer, and find_open_node has to cope.
Pos place_of(Vec feet) {
  const Pos at = node_at(feet);
  if (!is_solid(at)) return is_solid(at.below()) ? at : held_by_edge(feet).value_or(at);
  if (top_of(at) < feet.y + touching) return at.above();
  std::optional<Pos> nearest;
  for (const Pos side : sides)
    if (const Pos beside = at + side;
        !is_solid(beside) && (!nearest || distance(feet, beside) < distance(feet, *nearest)))
      nearest = beside;
  return nearest.value_or(at);
}

void output_table(const std::vector<Waypoint>& way) {
  if (!shared->log.enabled()) return;
  log(cat("wp items: ", way.size()));
  for (std::size_t i = 0; i < way.size(); ++i) log(cat(i + 1, ": ", way[i].pos));
}
void append_paths(std::vector<Waypoint>& first, const std::vector<Waypoint>& second) {
  // With either of them empty, the first stays as it was.
  if (first.empty() || second.empty()) return log("Cannot append wp's");
  first.insert(first.end(), second.begin(), second.end());
}

bool Mob::ready_to_path(bool prioritised) {
  const std::int64_t now = game_seconds(), since = now - shared->last_request;
  const double since_failure = static_cast<double>(now) - _pf_last_failed;  // below 0: by the clock of an older world
  // Priority doesn't help here: who failed at second 100 may try again from second 130. A 0 stands
  // for no failure, which works because game_seconds is never 0.
  if (_pf_last_failed != 0 && since_failure >= 0 && since_failure < PATHFINDING_FAIL_WAIT) return false;
  const bool ready = prioritised || since > PATHING_START_DELAY;
  log(cat(ready ? "We are ready to pathfind, no previous fail or we are past threshold: " : "time_since_path_start: ",
      since));
  return ready;
}

// True only when it sets out along a way, and then arrived is called later, from check_gowp. False
// can mean that nothing was begun, but also that it now simply walks towards the target, without a
// callback.
bool Mob::gopath(Vec target, Handler<void(Mob&)> arrived, bool prioritised) {
  if (state == "gowp") {
    log("Already pathfinding, don't set another until done.");
    return false;
  }
  if (!ready_to_path(prioritised)) return false;
  // Counts before it is known whether there is a way, so a failed search delays the other mobs
  // just as a good one does.
  shared->last_request = game_seconds();
  order = {};
  const Vec pos = object.pos();
  const std::optional<OpenNode> start = find_open_node(place_of(pos)),
                                goal = start ? find_open_node(target) : std::nullopt;
  if (!start || !goal) {
    const Vec solid = start ? target : pos;
    log_action(
        "Cannot path ", start ? "to " : "from ", solid, " because it is solid. Nodetype: ", node_name(node_at(solid)));
    return false;
  }

  std::vector<Waypoint> way = find_way(*this, start->pos, goal->pos, node_at(target));
  if (way.empty()) {
    log("Could not calculate path");
    // No return here: the steps below do nothing with an empty way, and the mob ends up walking in
    // the target's direction.
    _pf_last_failed = static_cast<double>(game_seconds());
  }
  clean_up(*this, way);
  // clean_up leaves the last point alone, so it can still be compared with the goal.
  if (goal->on_top && !way.empty() && way.back().pos == goal->pos) way.pop_back();  // beside it, not onto it
  output_table(way);
  show_way(way);
  while (!way.empty() && way.front().pos == start->pos) way.erase(way.begin());
  // Either no way was found, or the mob is at its goal already and no other point was left.
  if (way.empty()) {
    const Vec d = target - pos;
    turn_in_direction(d.x, d.z, 4);
    state = "walk";
    waypoints.clear();
    current_target.reset();
    return false;
  }
  _target = goal->pos;
  callback_arrived = arrived;
  current_target = take_first(way);
  waypoints = std::move(way);
  const Vec d = Vec(current_target->pos) - pos;
  turn_in_direction(d.x, d.z, 2);
  state = "gowp";
  return true;
}

void Mob::check_gowp(double) {
  const std::optional<Vec> pos = object.find_pos();
  if (!pos || !_target) return;
  // Measured to the goal and not along the way, so it may arrive with waypoints left over, whose
  // actions are then not carried out.
  if (distance(*pos, *_target) < arrival_distance) {
    log("Arrived at _target");
    // The state is reset before the callback, which could not send the mob on with gopath while it
    // is still "gowp".
    end_way(*this);
    order = "stand";
    return callback_arrived(*this);
  }
  if (!current_target) return;
  double far = weighted_distance(*pos, current_target->pos);
  // A point with an action is not skipped, or a door would stay shut before it or open behind it.
  // Nor is the last point moved up to in this way.
  if (!current_target->action && waypoints.size() > 1 && far < skip_distance)
    if (const double next = weighted_distance(*pos, waypoints.front().pos); next < far) {
      log("Skipped one waypoint.");
      current_target = take_first(waypoints);
      far = next;
    }
  show(current_target->pos, "kyr_particles_flame.png", 3, 0.1, 0.2);

  // The last point doesn't count as reached here: the way ends by the distance to _target above,
  // or by too many attempts.
  if (!waypoints.empty() && far < (current_target->action ? reached_with_action : reached)) {
    if (current_target->action) do_pathfind_action(*current_target->action);
    const double speed = order == "sleep" || waypoints.size() > hurries_from ? run_velocity : walk_velocity;
    current_target = take_first(waypoints);
    const Vec to = current_target->pos;
    // Before an action or at the end it heads for the exact point. Elsewhere, with (4,9,5) next
    // and (4,9,6) after it, it aims at z 0.7 * 5 + 0.3 * 6 = 5.3.
    if (waypoints.empty() || current_target->action) {
      go_to_pos(to, speed);
      return;
    }
    const Vec next = waypoints.front().pos;  // it cuts corners
    go_to_pos({0.7 * to.x + 0.3 * next.x, to.y, 0.7 * to.z + 0.3 * next.z}, speed);
  } else if (++current_target->failed_attempts >= PATHFINDING_FAIL_THRESHOLD) {
    // Logged before end_way, which clears current_target.
    log(cat("Failed to reach position ", current_target->pos, " too many times. At: ", *pos,
        " Abandon route. Times tried: ", current_target->failed_attempts, " current distance ", far));
    end_way(*this);
    _pf_last_failed = static_cast<double>(game_seconds());
  } else {
    // Somebody may have shut the door again right before it.
    const std::optional<PathAction>& action = current_target->action;
    // Only the point in the doorway has itself as the action's target. From the middle of the node
    // before it, with the feet half a node lower, the distance is the root of 1.125, about 1.06,
    // just within at_door.
    if (action && action->open && action->target == current_target->pos && far < at_door)
      interact_with_door(true, action->target);
    go_to_pos(current_target->pos, walk_velocity);
  }
}

void Mob::do_pathfind_action(const PathAction& action) {
  object.set_velocity({0, 0, 0});
  interact_with_door(action.open, action.target);
}

void Mob::interact_with_door(bool open, Pos target) {
  const Node node = get_node(target);
  const std::string name = node.name.str();
  const bool is_door = contains(name, "_b_") || contains(name, "_t_");
  if (!is_door && !contains(name, "_gate")) return log("Not door");
  // Doors and gates keep this under different keys. The same click opens and closes, so without
  // the comparison below a second call would undo the first.
  const bool is_open = meta(target).whole(is_door ? "is_open" : "state") != 0;
  const ItemDef& def = item_def(node);
  if (is_open == open || !def.on_rightclick) return;
  if (!open && (is_anybody_in(target) || is_player_coming(target))) {
    constexpr double until_next_look = 0.2;  // seconds
    // The later call comes through all the checks again, so it ends by itself once somebody else
    // has shut the door.
    return later(until_next_look, [target](Mob& mob) { mob.interact_with_door(false, target); });
  }
  constexpr double until_it_is_through = 8;  // also when its way ends right behind it
  // Comes on top of the closing action on the way; whichever is second finds it shut and does
  // nothing.
  if (open) later(until_it_is_through, [target](Mob& mob) { mob.interact_with_door(false, target); });
  log(cat(open ? "Open " : "Close ", is_door ? "door" : "gate"));
  ItemStack hand;
  def.on_rightclick(target, node, object, hand, pointed_node(target, target));
}

}  // namespace tarnwick::kyr_mobs
