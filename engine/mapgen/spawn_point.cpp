// Where players come into the world, and back into it.
#include "engine/mapgen/spawn_point.h"
#include <set>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/world/buffer.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr int apart = 32, rings = 64;  // columns that are looked at for dry land
constexpr int steps = 16, view = 8;    // how far around it a clearing may be, and how much room lies before it

// The first answer of find(x, z), in growing squares around the middle.
template <class Find> std::optional<Vec> first_around(int rings, Find find) {
  for (int ring = 0; ring <= rings; ++ring)
    for (int a = -ring; a <= ring; ++a)
      for (const auto& [x, z] : {std::pair(a, -ring), std::pair(a, ring), std::pair(-ring, a), std::pair(ring, a)})
        if (const std::optional<Vec> found = find(x, z)) return found;
  return {};
}

std::optional<Vec> dry_land_at(int x, int z) {
  const std::optional<int> height = spawn_height(x, z);
  return height ? std::optional(Vec(x, *height, z)) : std::nullopt;
}

bool is_free(Pos pos) {
  const ItemDef& there = def_at(pos);
  return !there.walkable || there.buildable_to;  // such as a cover of snow
}

bool is_open(Pos pos) { return force_node(pos).name != "ignore" && is_free(pos); }

// One node is climbed by a jump, and three are a fall that hurts nobody. Over the crowns of trees leads no way.
std::optional<Pos> step_to(Pos feet, Pos side) {
  constexpr int deepest = 3;
  const Pos beside = feet + side;
  if (!is_open(beside.above())) return {};
  const bool climbs = !is_open(beside);
  if (climbs && !(is_open(feet.above(2)) && is_open(beside.above(2)))) return {};
  Pos next = climbs ? beside.above() : beside;
  for (int fall = 0; fall < deepest && is_open(next.below()) && def_at(next).liquid == Liquid::none; ++fall)
    next = next.below();
  const bool holds = !is_open(next.below()) && !group(get_node(next.below()), "leaves");
  return holds || def_at(next).liquid != Liquid::none ? std::optional(next) : std::nullopt;
}

// All of it, or whoever looks around there would see something else after a restart.
Chunk load_chunk(Pos pos) {
  force_node(pos);
  const Chunk chunk = chunk_at(pos);
  const Buffer whole(chunk.low, chunk.high);
  return chunk;
}

std::vector<Pos> trees_around(Vec land) {
  const Chunk chunk = load_chunk(node_at(land));
  return find_nodes(chunk.low, chunk.high, {"group:tree"});
}

// Where there is no land at all: up from the rock or the water, to its surface.
Vec middle_of_the_sea() {
  const Vec middle{0, 0, 0};
  return has_place(middle) ? middle : free_place({0, read_number(map_setting("water_level")).value_or(1), 0});
}

// Down through the air, so many nodes at most; nothing when there is no end to it, or only that of the world.
std::optional<int> fall_from(Vec feet) {
  constexpr int deepest = 200;
  for (int fall = 0; fall < deepest; ++fall) {
    const Pos next = node_at(feet).below(fall + 1);
    if (force_node(next).name == "ignore") return {};
    const ItemDef& there = def_at(next);
    if (there.walkable || there.climbable || there.liquid != Liquid::none) return fall;
  }
  return {};
}

constexpr int harmless = 4;  // five nodes hurt nobody, and the feet may be at the upper end of theirs
bool is_safe(Vec feet, int deepest) {
  const std::optional<int> fall = fall_from(feet);
  return has_place(feet) && fall && *fall <= deepest && !hurts(get_node(node_at(feet).below(*fall + 1)));
}

// That place when nothing there kills or hurts whoever comes, else the nearest such ground; nothing when there is none,
// as in a void.
std::optional<Vec> ground_near(Vec chosen) {
  const Vec place = free_place(chosen);
  if (is_safe(place, harmless)) return place;
  const Vec landing{place.x, node_at(place).y - fall_from(place).value_or(0) - 0.5, place.z};
  for (const Vec ground : {free_place(landing), place_to_stand(landing)})
    if (is_safe(ground, 0)) return ground;
  return {};
}

// One place is fixed for all worlds. In a cave that is dark also by day nobody would live long.
std::optional<Vec> fixed_place(Vec chosen) {
  constexpr int deepest_cave = 1000;  // other dimensions lie below that, and are dark
  const std::optional<Vec> ground = ground_near(chosen);
  if (ground && light_at(node_at(*ground).above(), 0.5).value_or(0) > 0) return ground;
  const Pos column = node_at(ground.value_or(chosen));
  const std::optional<Vec> land = first_around(rings, [column](int x, int z) {
    return dry_land_at(column.x + x * apart, column.z + z * apart);
  });
  return land && land->y - column.y < deepest_cave ? free_place(*land) : ground;
}

struct Told {
  std::string unlivable;  // the fixed place of which the log has told
};
PerGame<Told> told;

std::optional<Vec> place_of_setting() {
  constexpr const char* setting = "static_spawnpoint";
  const std::optional<Vec> chosen = settings().pos(setting);
  const bool is_outside = chosen && force_node(node_at(*chosen)).name == "ignore";
  const std::optional<Vec> place = chosen && !is_outside ? fixed_place(*chosen) : std::nullopt;
  if (chosen && !place && std::exchange(told->unlivable, pos_text(*chosen)) != pos_text(*chosen))
    log_error("Nobody can live at ", *chosen, ", where the setting ", setting,
        " wants players to start. They start at the usual place.");
  return place;
}

bool has_wild_land() {
  const std::string generator = map_setting("mg_name");
  return generator != "flat" && generator != "singlenode";
}

}  // namespace

std::optional<Vec> wooded_land_near(Vec land) {
  constexpr int rings = 6, stride = 160;
  constexpr std::size_t enough = 12;  // pieces of trunk
  constexpr double in_sight = 40;
  return first_around(rings, [&](int x, int z) -> std::optional<Vec> {
    const Pos column = node_at(land) + Pos{x, 0, z} * stride;
    const std::optional<Vec> place = x || z ? dry_land_at(column.x, column.z) : land;
    const std::vector<Pos> trees = place ? trees_around(*place) : std::vector<Pos>();
    if (trees.size() < enough) return {};
    if (!x && !z && std::ranges::any_of(trees, [&](Pos tree) { return distance(land, tree) < in_sight; })) return land;
    const Pos tree = trees[trees.size() / 2];
    const std::optional<Vec> beside = dry_land_at(tree.x, tree.z);
    return beside ? beside : place;
  });
}

bool can_begin(Pos feet) {
  constexpr int dent = 1;
  return is_open(feet) && is_open(feet.above()) && fall_from(Vec(feet)).value_or(dent + 1) <= dent;
}

bool leads_away(Pos feet) {
  constexpr int far = 20;
  std::set<Pos> seen;
  std::vector<Pos> open{feet};
  while (!open.empty()) {
    const Pos at = open.back();
    open.pop_back();
    if (std::max(std::abs(at.x - feet.x), std::abs(at.z - feet.z)) >= far) return true;
    for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
      if (const auto next = step_to(at, side); next && seen.insert(*next).second) open.push_back(*next);
  }
  return false;
}

// Newcomers look north. They should see the land there, not stand in a bush or before a trunk: where there is most
// light, and most room before their eyes. Nobody begins in a hole.
Vec clearing_near(Pos land) {
  constexpr int sky = 15;
  const Chunk chunk = load_chunk(land);
  Vec best(land);
  int most = 0;
  bool has_way = false;
  first_around(steps, [&](int x, int z) -> std::optional<Vec> {
    const std::optional<Vec> place = dry_land_at(land.x + x, land.z + z);
    if (!place) return {};
    const Pos feet = node_at(*place), ground = feet.below(), eyes = feet.above();
    if (high_corner(ground, chunk.low) != ground || low_corner(eyes, chunk.high) != eyes) return {};
    if (is_free(ground) || !is_free(feet) || !is_free(eyes)) return {};
    int ahead = 0;
    while (ahead < view && is_free(eyes + Pos{0, 0, ahead + 1})) ++ahead;
    const int good = light_at(eyes, 0.5).value_or(0) + ahead;
    if (good <= most && has_way) return {};
    const bool leads = leads_away(feet);
    if (leads == has_way ? good > most : leads) {
      most = good;
      best = *place;
      has_way = leads;
    }
    return has_way && most == sky + view ? place : std::nullopt;
  });
  return most > 0 || can_begin(land) ? best : place_to_stand(best);
}

// Found once and kept with the world, whatever grows or is built there later.
Vec spawn_point() {
  constexpr const char* key = "spawn_point";
  if (const std::optional<Vec> fixed = place_of_setting()) return *fixed;
  const std::optional<Vec> kept = read_pos(store().get(Store::world, key).value_or(""));
  if (kept && can_begin(node_at(*kept))) return *kept;
  const std::optional<Vec> land = kept ? kept : first_around(rings, [](int x, int z) {
    return dry_land_at(x * apart, z * apart);
  });
  if (!land) return middle_of_the_sea();
  const std::optional<Vec> wooded = !kept && has_wild_land() ? wooded_land_near(*land) : std::nullopt;
  const Vec found = clearing_near(node_at(wooded.value_or(*land)));
  if (!kept) store().put(Store::world, key, pos_text(found));
  return found;
}

constexpr const char *left_in_trouble = "left_in_trouble", *left_on_ground = "left_on_ground";
void note_place_of_leaving(Player player) {
  if (player.health() <= 0) return;
  player.meta().set(left_in_trouble, has_place(player.pos()) ? "" : "true");
  player.meta().set(left_on_ground, is_safe(player.pos(), harmless) ? "true" : "");
}
// Somebody may have built there since, or dug the ground away.
void find_place_of_return(Player player) {
  if (player.health() <= 0 || player.meta().has(left_in_trouble)) return;
  const Vec place = free_place(player.pos());
  const bool would_fall = player.meta().has(left_on_ground) && !is_safe(place, harmless);
  player.set_pos(would_fall ? ground_near(place).value_or(spawn_point()) : place);
}

// Rules that place the player all run; only when none of them has done so, the engine does.
void Player::respawn() {
  if (!*this || health() > 0) return;
  HealthReason reason{.type = "respawn", .from_engine = true};
  set_health(hp_max(), reason);
  set_breath(properties().breath_max);
  detach();
  set_controls(*this, {});  // the keys that they held when they died
  set_velocity({0, 0, 0});
  bool placed = false;
  for (const auto& place : on_respawn.all()) guarded("on_respawn", [&] { placed |= place(*this); });
  if (!placed) set_pos(spawn_point());
}

}  // namespace engine
