#include "kyr_spawn/kyr_spawn.h"

namespace tarnwick::kyr_spawn {
namespace {

constexpr const char* own_point = "kyr_beds:spawn";

const Module module{"kyr_spawn"};

}  // namespace

Vec get_world_spawn_pos() { return settings().pos("static_spawnpoint").value_or(Vec{0, 8, 0}); }
bool search() { return false; }
void shadow_worker() {}

Place get_bed_spawn_pos(Player player) {
  const std::optional<Vec> own = player ? read_pos(player.meta().text(own_point)) : std::nullopt;
  return own ? Place{*own, true} : Place{get_world_spawn_pos(), false};
}
Place get_player_spawn_pos(Player player) { return get_bed_spawn_pos(player); }
bool set_spawn_pos(Player player, std::optional<Pos> pos, bool message) {
  const std::string now = pos ? pos_text(*pos) : "";
  const bool changes = player.meta().text(own_point) != now;
  player.meta().set(own_point, now);
  return changes;
}
bool spawn(Player player) { return player.set_pos(get_player_spawn_pos(player).pos), false; }

}  // namespace tarnwick::kyr_spawn
