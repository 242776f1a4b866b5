// dust.cpp: dust drifts round everybody in the underworld.
#include "kyr_weather/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_weather {
namespace {

constexpr int brightest = 14;

struct State {
  int density = particle_setting("kyr_weather_dust_particles", 150);
  // An entry is the mark that dust drifts round this player, so it has to come and go together
  // with the spawners.
  std::map<std::string, std::vector<int>> spawners{};  // by player
};
PerGame<State> now;

// True when it has just begun.
bool begin(Player player) {
  // False means either that there is no dust here or that it drifts already, which keeps a second
  // set from being added to the first.
  if (!kyr_worlds::has_dust(player.pos()) || now->spawners.contains(player.name())) return false;
  nether_dust::add_particlespawners(player);
  return true;
}

}  // namespace

void nether_dust::add_particlespawners(Player player) {
  // Rolled once before the loop, so the three textures share one glow, from 0 to 14.
  const int glow = random_int(0, brightest);
  for (const char* texture :
      {"kyr_particles_nether_dust1.png", "kyr_particles_nether_dust2.png", "kyr_particles_nether_dust3.png"})
    now->spawners[player.name()].push_back(add_spawner({
        .pos = {{-15, -15, -15}, {15, 15, 15}},
        .velocity = {{-0.3, -0.15, -1}, {0.3, 0.15, 0.3}},
        .acceleration = {{-1, -0.4, -1}, {1, 0.4, 1}},
        .life = {1, 10},
        .size = {0.2, 0.7},
        .amount = double(now->density),
        .seconds = 0,
        .texture = texture,
        .glow = glow,
        .attached = player,
        .to = player.name(),
    }));
}

void nether_dust::delete_particlespawners(Player player) {
  // For a player without dust, [] makes an empty entry, the loop does nothing, and the erase takes
  // the entry away again.
  for (const int spawner : now->spawners[player.name()]) remove_spawner(spawner, player.name());
  now->spawners.erase(player.name());
}

void load_dust() {
  on_join.add([](Player player) { begin(player); });
  kyr_worlds::register_on_dimension_change([](Player player) {
    if (!begin(player)) nether_dust::delete_particlespawners(player);
  });
  // Otherwise the entry would outlive the visit, and begin would add no dust when the player joins
  // again.
  on_leave.add(nether_dust::delete_particlespawners);
}

}  // namespace tarnwick::kyr_weather
