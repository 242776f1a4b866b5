// What games ask of the land: its climate, its biomes, and what a chunk was given.
#include "engine/base/per_game.h"
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/pipeline.h"

namespace engine {
namespace {

// Games ask for the biome of many nodes of a column and its neighbours, so the last columns are remembered: a chunk and
// what lies around it.
struct State {
  struct Known { int x, z; Climate::Here here; bool known; };
  std::vector<Known> columns = std::vector<Known>(128 * 128);
  const Climate::Here& at(int x, int z) {
    Known& column = columns[static_cast<std::size_t>((x & 127) | (z & 127) << 7)];
    if (!column.known || column.x != x || column.z != z) column = {x, z, generator().climate().at(x, z), true};
    return column.here;
  }
};
PerGame<State> state;

const std::vector<Pos>& none() {
  static const std::vector<Pos> empty;
  return empty;
}

}  // namespace

std::optional<int> spawn_height(int x, int z) {
  const std::optional<int> ground = generator().dry_ground(x, z);
  return ground ? std::optional(*ground + 1) : std::nullopt;
}

std::optional<BiomeAt> biome_at(Pos pos) { return generator().biome_at(pos, state->at(pos.x, pos.z)); }
double humidity_at(Pos pos) {
  const std::optional<BiomeAt> at = biome_at(pos);
  return at ? std::clamp(at->humidity, 0.0, 100.0) : 50;
}

const std::vector<Pos>& placed_decorations(int id) {
  const Columns* columns = current_columns();
  const auto found = columns ? columns->placed.find(id) : std::map<int, std::vector<Pos>>::const_iterator();
  return columns && found != columns->placed.end() ? found->second : none();
}
const std::vector<Pos>& placed_dungeons() { return current_columns() ? current_columns()->dungeons : none(); }
const std::vector<Pos>& placed_temples() { return current_columns() ? current_columns()->temples : none(); }

}  // namespace engine
