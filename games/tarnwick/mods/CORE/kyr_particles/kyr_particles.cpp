/*
 * Keeps particle spawners by the position of their node, so that they can be removed together. The
 * level of detail is read once at load and decides which spawners are made at all. Smoke goes the
 * same way, as nine spawners at level "high".
 */
#include "kyr_particles/kyr_particles.h"

namespace tarnwick::kyr_particles {
namespace {

// Unknown words rank 0, just like "none". As a setting that turns the particles off.
int rank(std::string_view level) { return level == "high" ? 3 : level == "medium" ? 2 : level == "low" ? 1 : 0; }

struct State {
  int detail = 0;
  // Holds ids of spawners that were really made; a position without any has no entry.
  std::unordered_map<Pos, std::vector<int>> spawners;
  std::map<Name, std::vector<Particles>> smoke;  // nine of each kind, made at its first use
};
PerGame<State> state;

// Smoke thins out in three lengths of life and three shades.
std::vector<Particles> make_smoke(const Particles& base) {
  std::vector<Particles> nine;
  for (const double life : {0.175, 0.375, 1.0})
    for (const int darkening : {199, 209, 243}) {
      Particles& p = nine.emplace_back(base);
      // An amount of 18 gives 2 to each of the nine.
      p.amount = base.amount / 9.0;
      p.seconds = 0;
      p.collides = true;
      // The upper end takes base.life.high as a factor, not as seconds. For these three lengths
      // the lower end is the length itself, as with 1.0 against 1.0625.
      p.life = {std::min(life, 7.0 / 8 * (life + 0.1) + 0.1), life * base.life.high};
      p.animation = Tile("", 8, 8, life + 0.1);
      p.texture = cat("kyr_particles_smoke_anim.png^[colorize:#000000:", darkening);
    }
  return nine;
}

void load() { state->detail = rank(settings().text("kyr_node_particles", "none")); }

const Module module{"kyr_particles", {}, load};

}  // namespace

std::optional<int> add_node_particlespawner(Pos pos, const Particles& spawner, Name level) {
  // Comes before add_spawner, so a spawner above the chosen detail costs nothing.
  if (state->detail == 0 || rank(level.text()) > state->detail) return {};
  const int id = add_spawner(spawner);
  // -1 means that no spawner was made, so there is no id to remember.
  if (id == -1) return {};
  state->spawners[pos].push_back(id);
  return id;
}

bool delete_node_particlespawners(Pos pos) {
  const auto found = state->spawners.find(pos);
  if (state->detail == 0 || found == state->spawners.end()) return false;
  for (const int id : found->second) remove_spawner(id);
  // Erasing the entry makes a second call return false instead of removing the same ids again.
  state->spawners.erase(found);
  return true;
}

void spawn_smoke(Pos pos, Name kind, const Particles& base) {
  std::vector<Particles>& nine = state->smoke[kind];
  // The first call for a kind settles its look. Later calls take just the position box from
  // `base`, so a kind should be used with one base.
  if (nine.empty()) nine = make_smoke(base);
  for (Particles& p : nine) {
    // Set anew at each call, as the nine are shared by the nodes of that kind.
    p.pos = {base.pos.low + pos, base.pos.high + pos};
    add_node_particlespawner(pos, p, "high");
  }
}

}  // namespace tarnwick::kyr_particles
