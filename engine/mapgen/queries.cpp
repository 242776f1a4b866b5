// What games ask of the land: its climate, its biomes, and what a chunk was given.
#include "engine/base/per_game.h"
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/pipeline.h"

namespace engine {
namespace {

// Games ask for the biome of many nodes of a chunk and of what lies around it. The climate is worked out for small
// squares at once, and the last ones are remembered.
struct KnownClimate {
  static constexpr int side = 8, squares = 16;
  struct Square {
    int x, z;
    std::vector<Climate::Here> columns;
  };
  std::vector<Square> known = std::vector<Square>(squares * squares);
  const Climate::Here& at(int x, int z) {
    const int from_x = x & -side, from_z = z & -side;
    Square& square =
        known[static_cast<std::size_t>((from_x / side & (squares - 1)) * squares + (from_z / side & (squares - 1)))];
    if (square.columns.empty() || square.x != from_x || square.z != from_z) {
      square.x = from_x;
      square.z = from_z;
      generator().fill_climate(square.columns, from_x, from_z, side);
    }
    return square.columns[static_cast<std::size_t>((z - from_z) * side + x - from_x)];
  }
};
PerGame<KnownClimate> known_climate;

const std::vector<Pos>& none() {
  static const std::vector<Pos> empty;
  return empty;
}

}  // namespace

std::optional<int> spawn_height(int x, int z) {
  const std::optional<int> ground = generator().dry_ground(x, z);
  return ground && in_limits({x, *ground + 1, z}) ? std::optional(*ground + 1) : std::nullopt;
}

std::optional<int> sea_floor(int x, int z) { return generator().sea_floor(x, z); }

std::optional<BiomeAt> biome_at(Pos pos) { return generator().biome_at(pos, known_climate->at(pos.x, pos.z)); }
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
