// Where players are placed on a level, and how they come out of walls.
#include "world_storage/world_storage.h"
#include "zadevarur/parts.h"

namespace lumquist {
namespace {

struct SpawnPlaces {
  world_storage::Table player{"br_core:spawn"};  // by name: name and level
  // Names of players who wait for relocate_soon to move them.
  std::set<std::string> on_the_way;
  double since_check = 0;
};
PerGame<SpawnPlaces> spawn_places;

bool is_walkable(Vec pos) { return def_at(node_at(pos)).walkable; }

// Beyond the last rooms nobody could move.
Vec in_the_world(Vec pos) {
  // Only x and z are held within the limits. The height stays as it is, because it decides the
  // level.
  const auto [low, high] = map_limits();
  return {std::clamp<double>(pos.x, low.x, high.x), pos.y, std::clamp<double>(pos.z, low.z, high.z)};
}

bool is_full_solid(Vec pos) { return group(get_node(node_at(pos)), "full_solid") != 0; }

// Beside two posts there is room, but not where one of the two nodes is a whole block.
bool is_in_wall(Vec feet) {
  const Vec head = feet + Vec{0, 1, 0};
  return is_walkable(feet) && is_walkable(head) && (is_full_solid(feet) || is_full_solid(head));
}

// Who falls through a wall comes out of it by themselves.
bool is_stuck(Player player) { return player.velocity().y == 0 && is_in_wall(player.pos()); }

void check_stuck(double seconds) {
  if (spawn_places->since_check < 1) {
    spawn_places->since_check += seconds;
    return;
  }
  spawn_places->since_check = 0;
  for (const Player player : std::vector(players()))
    if (!is_creative(player.name()) && is_stuck(player)) br_spawn::unstuck(player);
}

void relocate_soon(Player player, int level) {
  spawn_places->on_the_way.insert(player.name());
  // The name is captured as well, because the player may have left before the time is up, and the
  // name must still be taken off the list. Only a player who is still there is moved.
  after(0.1, [player, level, name = player.name()] {
    spawn_places->on_the_way.erase(name);
    if (player) br_spawn::relocate_player(player, level);
  });
}

void place_in_level(Player player, std::optional<long long> last_login) {
  if (br_core::vars().dev_mode) add_hud(player, {.x = 0.5, .y = 0.5, .content = "crosshair2.png", .z_index = 800});
  if (br_spawn::recorded_level(player.name())) return;
  // Level -1 stands for a player not placed yet. It is recorded before the move, so that going to
  // level 0 counts as a change and its listeners are called. Players who already have a record
  // stay where they are.
  br_core::record_level(player.name(), -1);
  if (!last_login) relocate_soon(player, 0);
}

void keep_level(Player player) {
  br_core::record_level(player.name(), br_core::get_level(player.pos()));
  spawn_places->player.keep();
}

}  // namespace

void br_core::record_level(const std::string& player, int level) {
  spawn_places->player->set(player, Value::table({{"name", player}, {"level", level}}));
}

bool br_core::is_on_the_way(Player player) { return spawn_places->on_the_way.contains(player.name()); }

std::optional<int> br_spawn::recorded_level(const std::string& player) {
  const Value& record = (*spawn_places->player)[player];
  return record ? std::optional(record["level"].whole()) : std::nullopt;
}

// The height at which players arrive: the bottom of the level plus its base height, or the bottom
// alone for a level without a definition.
int br_spawn::get_level_y(int level) {
  const br_core::LevelDefinition* const definition = br_core::find_level(level);
  return br_core::level_bottom(level) + (definition ? definition->base_height : 0);
}

// Besides room for the player there must be something to stand on within ten nodes below, so that
// nobody is dropped into a deep hole.
bool br_spawn::can_arrive(Vec pos) {
  if (!has_place(pos)) return false;
  for (int down = 1; down <= 10; ++down)
    if (def_at(node_at(pos).below(down)).walkable) return true;
  return false;
}

void br_spawn::relocate_player(Player player, int level) {
  const int from = recorded_level(player.name()).value_or(-1);
  if (level != from) {
    // The listeners run before the new level is recorded, so recorded_level still gives them the
    // old one.
    br_core::on_changed_level(player, from, level);
    br_core::record_level(player.name(), level);
  }
  Vec spot = player.pos();
  // Each try starts from the spot of the last, and its reach grows from 20 nodes to 60, so the
  // search wanders outwards. If none of the eleven tries fits, the last spot is taken all the
  // same.
  for (int i = 5; i <= 15; ++i) {
    const double reach = 4 * i;
    spot = in_the_world({spot.x + random_real(-reach, reach), get_level_y(level), spot.z + random_real(-reach, reach)});
    if (can_arrive(spot)) break;
  }
  teleport(player, spot);
}

void br_spawn::unstuck(Player player) {
  const Vec feet = player.pos(), half{0.5, 0.5, 0.5};
  const Vec centre = Vec{std::floor(feet.x), std::floor(feet.y), std::floor(feet.z)} + half;
  Vec spot = centre;
  for (int i = 1; i <= 100; ++i) {
    // The tries wind outwards around the middle of the node: each turns by 1.897 radians and goes
    // two nodes further, from 2 up to 200. The fourth, for example, is 8 nodes away at 7.588 -
    // 6.28 = 1.308. After a hundred failures the last spot is used.
    spot = in_the_world(centre + yaw_direction(floored_mod(i * 1.897, 6.28)) * (2 * i));
    if (!is_in_wall(spot)) break;
  }
  teleport(player, spot);
}

void br_core::load_spawn() {
  on_join.add(place_in_level);
  // The store has saved already when somebody leaves; after the last one nothing else would.
  on_leave.add([](Player player) {
    keep_level(player);
    if (players().empty()) world_storage::save();
  });
  on_die.add([](Player player) { keep_level(player); });
  // The level was recorded at the death, so players come back to the level they died on, at a new
  // spot; as the level is the same, no change is told.
  on_respawn.add([](Player player) { relocate_soon(player, br_spawn::recorded_level(player.name()).value_or(0)); });
  on_step.add(check_stuck);
}

}  // namespace lumquist
