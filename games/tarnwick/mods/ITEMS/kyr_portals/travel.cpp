// travel.cpp: whoever stands in a portal for a while comes out of the nearest one in the other dimension.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_portals/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

// Seconds, unlike TOUCH_CHATTER_TIME, which is in microseconds. DELAY runs from a touch to the
// attempt to travel; the two cool-offs run from the journey itself and keep the exit portal from
// sending the arrival straight back.
constexpr double PLAYER_COOLOFF = 3, MOB_COOLOFF = 14, DELAY = 3;
constexpr Micros TOUCH_CHATTER_TIME = 1'000'000;
// Its value is a position hash, read by block_saved_exit and deleted by forget_old_exits once the
// exit it leads to proves gone.
constexpr const char* old_exit = "target_portal";  // in the metadata of portals of old worlds

struct State {
  std::set<Object> cooloff{};
  std::map<Object, Micros> chatter{};  // the last touch
  // A key here means that an exit is being sought for that portal node. Its objects wait for the
  // one result, and only origin_flush takes the key away.
  std::map<Pos, std::set<Object>> origin_queue{};
  // Holds the players whose animate_overlay loop is running, so that a second touch doesn't start
  // a second loop.
  std::set<Object> sees_overlay{};
  int particles = 1;  // a second, for each node and player
};
PerGame<State> state;

bool travels(Object object) { return object.is_player() || object.def(); }
// The height is rounded up: feet at 10.2 give 11, feet at exactly 10 give 10.
Pos node_pos(Vec pos) { return {node_at(pos).x, static_cast<int>(std::ceil(pos.y)), node_at(pos).z}; }
Name partner_of(Name dimension) {
  if (dimension == "nether") return "overworld";
  return dimension == "overworld" ? Name("nether") : Name();
}

bool prevent_portal_chatter(Object object) {
  const Micros now = step_time();
  const auto [last, is_new] = state->chatter.try_emplace(object, 0);
  const bool long_ago = is_new || now - last->second > TOUCH_CHATTER_TIME;
  last->second = now;
  // Each touch starts its own timer, and only one that finds the last touch at least a second old
  // erases the entry. The entry is looked up again because cool_off may have erased it meanwhile.
  after(1, [object] {
    const auto found = state->chatter.find(object);
    if (found != state->chatter.end() && step_time() - found->second >= TOUCH_CHATTER_TIME) state->chatter.erase(found);
  });
  return long_ago;
}

// The view swims, until some time after the last touch.
void animate_overlay(Player player) {
  // The player may have left since the last round, so that is tested first. On the first round the
  // chatter entry is already there, because prevent_portal_chatter runs before touch.
  const bool goes_on = player && (state->cooloff.contains(player) || state->chatter.contains(player));
  if (!goes_on) {
    state->sees_overlay.erase(player);
    return;
  }
  const Vec pos = player.pos();
  add_spawner({
      .pos = {pos + Vec{-0.1, 1.4, -0.1}, pos + Vec{0.1, 1.6, 0.1}},
      .life = {0.1, 0.2},
      .size = {5, 15},
      .amount = 1,
      .texture = "kyr_particles_nether_portal_t.png",
      .to = player.name(),
  });
  after(0.3, [player] { animate_overlay(player); });
}

// The end of the cool-off also forgets the last touch. Whoever still stands in the portal then
// counts as newly arrived, and the wait for the way back begins.
void cool_off(Object object) {
  state->cooloff.insert(object);
  after(object.is_player() ? PLAYER_COOLOFF : MOB_COOLOFF, [object] {
    state->cooloff.erase(object);
    state->chatter.erase(object);
  });
}

void welcome(Player player, Pos exit) {
  const Name dimension = kyr_worlds::y_to_layer(exit.y).dimension;
  kyr_worlds::dimension_change(player, dimension);
  play_sound({"kyr_portals_teleport", 0.5}, {.pos = Vec(exit), .distance = 16}, true);
  log_action("[kyr_portals] Player ", player.name(), " teleported to portal at ", exit, ".");
  if (dimension == "nether") kyr_achievements::unlock(player.name(), "kyr:theNether");
}

// An animal comes out on the ground: above it, its rider's head would be in the frame.
Vec place_in(Pos exit, Object traveller) {
  constexpr double hair = 0.01;
  // With a rider, the bottom of the collision box comes to 0.49 below the exit's centre, a hair
  // above the floor at 0.5 below. For a box with y0 = -0.5 the offset is 0.01, for y0 = 0 it is
  // -0.49.
  const double feet = traveller.children().empty() ? 0 : hair - 0.5 - traveller.collision_box().y0;
  return Vec(exit) + Vec{0, feet, 0};
}

void finalize_teleport(Object object, Pos exit) {
  const auto pos = object.find_pos();
  if (!pos) return;
  // Searching and generating take time, so the object may have vanished or walked away since it
  // was queued. Its present node counts, not the origin of the queue.
  const Pos from = node_pos(*pos);
  if (node_name(from) != portal) return log_action("[kyr_portals] Entity no longer standing in portal");
  add_exits({from});
  // Riders and pets are collected before anything moves. Cool-offs also start before the move, so
  // no portal can take the arrivals in between. Riders aren't teleported themselves, since they go
  // along with their seat; pets are.
  const std::vector<Object> riders = object.children();
  const std::vector<Object> pets = pets_with(object);
  cool_off(object);
  for (const Object rider : riders) cool_off(rider);
  teleport(object, place_in(exit, object));
  for (const Object pet : pets) {
    cool_off(pet);
    teleport(pet, place_in(exit, pet));
  }
  if (!object.is_player()) say(cat("Entity ", object.entity_name(), " teleported to portal at ", exit));
  if (const Player player(object); player) welcome(player, exit);
  for (const Object rider : riders)
    if (const Player player(rider); player) welcome(player, exit);
}

std::vector<Pos> portal_around(Pos pos) { return find_nodes(pos - Pos{5, 1, 5}, pos + Pos{5, 5, 5}, {portal}); }

void forget_old_exits(Pos pos) {
  for (const Pos old : portal_around(pos))
    if (has_meta(old)) meta(old).remove(old_exit);
}

void check_portal_then_teleport(Object object, Pos origin, Pos exit) {
  // The callback comes once for each emerged block, and only the last call, with nothing
  // remaining, may judge the exit: before that its node may not be loaded.
  emerge(exit, exit, [object, origin, exit](Pos, Emerged, int remaining) {
    if (remaining) return;
    if (node_name(exit) == portal) return origin_flush(origin, exit);
    log_warning("[kyr_portals] removing bogus portal exit encountered at ", exit, ", exit no longer exists");
    // The dead exit is dropped from the list and from the metadata of nearby portals, or the next
    // attempt would find it again. The flush without an exit frees the queue; otherwise the origin
    // would count as queued for good.
    remove_exits({exit});
    if (const auto pos = object.find_pos()) forget_old_exits(node_pos(*pos));
    origin_flush(origin, {});
  });
}

// The first nearby portal with a readable hash decides, even when find_exit then finds nothing
// within reach of it. The caller falls back to the ordinary search on an empty result.
std::optional<Pos> block_saved_exit(Pos origin) {
  for (const Pos old : portal_around(origin)) {
    const auto hash = has_meta(old) ? read_whole(meta(old).text(old_exit)) : std::nullopt;
    if (!hash) continue;
    const Pos pos = pos_of_hash(static_cast<std::uint64_t>(*hash));
    say(cat("Using block-saved portal exit: ", pos, "."));
    return find_exit(Vec(pos), 10, 10);
  }
  return {};
}

// Usually runs DELAY seconds after the touch, so everything is tested afresh: the object may be
// gone, mounted, cooling off or out of the portal by now.
void teleport_no_delay(Object object) {
  const auto pos = object.find_pos();
  const bool rides{object.parent()};  // and goes along with their seat
  if (!pos || !travels(object) || rides || state->cooloff.contains(object)) return;
  const Name dimension = partner_of(kyr_worlds::y_to_layer(pos->y).dimension);
  if (stays_here(object, dimension)) return;
  const Pos origin = node_pos(*pos);
  if (dimension.empty() || node_name(origin) != portal) return;
  const auto target = get_target(Vec(origin));
  if (!target) return say(cat("No target found for position ", origin, " - no valid exit found"));
  for (const auto& [_, queue] : state->origin_queue)
    if (queue.contains(object)) return say("Entity already queued");
  // Must be asked before the next line creates the key. Only the first object at an origin starts
  // a search: if three animals stand in one node, one search serves all three, and one flush moves
  // them.
  const bool first = !state->origin_queue.contains(origin);
  state->origin_queue[origin].insert(object);
  if (!first) return say(cat("Origin ", origin, " already queued"));
  std::optional<Pos> exit = block_saved_exit(origin);
  if (!exit) exit = find_exit(*target, search_distance(dimension), search_distance(dimension));
  // The object stays in the queue while the new portal is made.
  if (!exit) return create_portal(origin, *target, dimension, object.name());
  say(cat("Exit found at ", *exit, " for target ", *target, " traveling from ", origin));
  check_portal_then_teleport(object, origin, *exit);
}

void touch(Object object) {
  if (const Player player(object); player && state->sees_overlay.insert(player).second) animate_overlay(player);
  if (state->cooloff.contains(object)) return;
  if (is_creative(object.name())) teleport_no_delay(object);
  else after(DELAY, [object] { teleport_no_delay(object); });
}

void show_particles(Pos pos, bool along_z) {
  const double life = random_real(0.5, 2.4), side = random_int(0, 1) ? -1 : 1;
  const auto draw = [&](double least, double most) {
    const auto away = [&] { return random_real(least, most) * side; };
    const auto near = [] { return random_real(-0.5, 0.5); };
    return along_z ? Vec{away(), near(), near()} : Vec{near(), near(), away()};
  };
  const Vec velocity = draw(0.3, 1), acceleration = draw(0.3, 1.4);
  // Solves the path backwards, so that each particle reaches the node just as its life ends. With
  // speed 0.5, acceleration 1 and life 2 it starts 0.5 * 2 + 1 * 4 / 2 = 3 nodes away.
  const Vec start = Vec(pos) - velocity * life - acceleration * (life * life / 2);
  for (const Player player : players())
    if (distance(player.pos(), Vec(pos)) <= 15)
      add_spawner({
          .pos = start,
          .velocity = velocity,
          .acceleration = acceleration,
          .life = life,
          .size = {0.3, 1.8},
          .amount = double(state->particles),
          .texture = "kyr_particles_nether_portal.png",
          .to = player.name(),
      });
}

}  // namespace

bool nether_portal_cooloff(Object object) { return state->cooloff.contains(object); }

void origin_flush(Pos origin, std::optional<Pos> exit) {
  // The queue is taken out and its key erased before anyone travels, so the loop runs over a set
  // that nothing else can change. Without an exit the objects are released where they stand.
  const std::set<Object> queue = std::exchange(state->origin_queue[origin], {});
  state->origin_queue.erase(origin);
  if (exit)
    for (const Object object : queue) finalize_teleport(object, *exit);
  say(cat("Finished flushing entities waiting for origin ", origin, ": removed ", exit ? 0 : queue.size(),
      ", proceeded to teleport ", exit ? queue.size() : 0));
}

void load_travel() {
  constexpr std::string_view levels[] = {"none", "low", "medium", "high"};
  const auto level = std::ranges::find(levels, settings().text("kyr_node_particles"));
  // The index plus one: "medium" stands at index 2 and gives 3. An unknown or unset level gives 1.
  state->particles = level == std::end(levels) ? 1 : static_cast<int>(level - levels) + 1;
  register_periodic({
      .label = "Nether portal teleportation and particles",
      .nodes = {portal},
      .interval = 1,
      .action =
          [](Pos pos, const Node& node) {
            show_particles(pos, node.byte == 1);
            // The chatter test comes last in the condition below because it records the touch;
            // objects that wouldn't travel leave no entry.
            const Name there = partner_of(kyr_worlds::pos_to_dimension(Vec(pos)));
            for (const Object object : objects_near(Vec(pos), 1))
              if (travels(object) && !stays_here(object, there) && prevent_portal_chatter(object)) touch(object);
          },
  });
}

}  // namespace tarnwick::kyr_portals
