// The generator "v6": five kinds of land of its own, built from the nodes of the terrain's roles alone,
// with its own trees.
#include "engine/base/random.h"
#include "engine/mapgen/generator_parts.h"
#include "engine/mapgen/pipeline.h"

namespace engine {
namespace {

enum Classic { normal, desert, jungle, tundra, taiga };
constexpr Name names[] = {"Normal", "Desert", "Jungle", "Tundra", "Taiga"};

Classic kind_of(const Climate::Here& here, const Choices& chosen) {
  if (here.heat < 36 && chosen.snowbiomes) return here.heat >= 20 && here.humidity > 45 ? taiga : tundra;
  if (here.heat > 66 && here.humidity < 50) return desert;
  if (here.heat > 55 && here.humidity > 70 && chosen.jungles) return jungle;
  return normal;
}

constexpr char round_tree[] = R"(
T mapgen_tree force
L mapgen_leaves
l mapgen_leaves chance 140
a mapgen_apple chance 20
layer 1-3
.....
.....
..T..
.....
.....
layer 4 chance 140
.....
.....
..T..
.....
.....
layer 5
lLLLl
LLaLL
LaTaL
LLaLL
lLLLl
layer 6
lLLLl
LLLLL
LLTLL
LLLLL
lLLLl
layer 7
.....
.lLl.
.LLL.
.lLl.
.....
)";
constexpr char jungle_tree[] = R"(
T mapgen_jungletree force
L mapgen_jungleleaves
l mapgen_jungleleaves chance 140
layer 1-6
.....
.....
..T..
.....
.....
layer 7-8 chance 128
.....
.....
..T..
.....
.....
layer 9-10
lLLLl
LLLLL
LLTLL
LLLLL
lLLLl
layer 11
.....
.lLl.
.LLL.
.lLl.
.....
)";
constexpr char pine[] = R"(
T mapgen_pine_tree force
L mapgen_pine_needles
l mapgen_pine_needles chance 140
layer 1-3
.....
.....
..T..
.....
.....
layer 4
lLLLl
LLLLL
LLTLL
LLLLL
lLLLl
layer 5
.....
..L..
.LTL.
..L..
.....
layer 6
.lLl.
lLLLl
LLTLL
lLLLl
.lLl.
layer 7-8
.....
..L..
.LTL.
..L..
.....
layer 9
.....
.....
..L..
.....
.....
)";

}  // namespace

struct Generator::ClassicTrees {
  ClassicTrees() {
    const char* const drawn[] = {round_tree, jungle_tree, pine};
    for (int i = 0; i < 3; ++i) trees[i] = Stamp(*parse_schematic(drawn[i]), 0);
  }
  Stamp trees[3];
};
std::shared_ptr<const Generator::ClassicTrees> Generator::plan_classic_trees() {
  return std::make_shared<ClassicTrees>();
}

bool Generator::is_classic_desert(int x, int z) const {
  return terrain_.kind() == Terrain::Kind::classic && kind_of(climate_.at(x, z), choices_) == desert;
}

std::optional<ClassicBiome> Generator::classic_biome_at(Pos pos) const {
  if (terrain_.kind() != Terrain::Kind::classic) return {};
  const Climate::Here here = climate_.at(pos.x, pos.z);
  return ClassicBiome{names[kind_of(here, choices_)], here.heat, here.humidity};
}

// Layers of the ground: what the hills of the other generators get from their biomes.
void Generator::fill_classic(
    Land& land, const std::vector<Terrain::Column>& ground, const std::vector<Climate::Here>& climate) const {
  const Columns& columns = land.columns;
  const Roles& r = *roles_;
  for (int z = columns.low.z; z <= columns.high.z; ++z)
    for (int x = columns.low.x; x <= columns.high.x; ++x) {
      const std::size_t column = columns.at(x, z);
      const int surface = ground[column].height;
      const Classic kind = kind_of(climate[column], choices_);
      const auto put = [&](int depth, std::uint16_t id) {
        const int y = surface - depth;
        if (y >= columns.low.y && y <= columns.high.y) land.ids[land.index(x, y, z)] = id;
      };
      const bool beach = surface <= water_level_ + 1 && climate[column].share > 0.5f, wet = surface < water_level_;
      const std::uint16_t below = kind == desert ? r.desert_sand : beach ? r.sand : r.dirt;
      std::uint16_t top = below;
      if (!beach && !wet && kind != desert)
        top = kind == tundra  ? (climate[column].heat < 8 ? r.snow_block : r.snowy_grass)
              : kind == taiga ? r.snowy_grass
                              : r.grass;
      put(0, top);
      for (int depth = 1; depth <= 3; ++depth) put(depth, below);
      if (kind == desert)
        for (int depth = 4; depth <= 24; ++depth) put(depth, r.desert_stone);
      if (kind == tundra && wet && water_level_ >= columns.low.y && water_level_ <= columns.high.y)
        land.ids[land.index(x, water_level_, z)] = r.ice;
    }
}

void Generator::plant_classic_trees(Land& land, const std::vector<Climate::Here>& climate, Random& random) const {
  constexpr int tries[] = {60, 0, 220, 4, 90};  // for each of the kinds, in a chunk of 80 x 80
  const Columns& columns = land.columns;
  for (int left = 220 * side_ * side_ / 6400; left > 0; --left) {
    const int x = static_cast<int>(random.next(columns.low.x, columns.high.x)),
              z = static_cast<int>(random.next(columns.low.z, columns.high.z));
    const std::size_t column = columns.at(x, z);
    const Classic kind = kind_of(climate[column], choices_);
    const int y = columns.heights[column];
    if (random.next(1, 220) > tries[kind] || std::abs(y) > 31000 || y < water_level_ + 1) continue;
    const std::uint16_t ground = land.ids[land.index(x, y, z)];
    if (ground != roles_->grass && ground != roles_->snowy_grass) continue;
    if (kind == jungle && random.next(0, 2) == 0) {
      if (std::uint16_t& above = land.ids[land.index(x, y + 1, z)]; above == air_id) above = roles_->jungle_grass;
      continue;
    }
    const Stamp& tree = classic_trees_->trees[kind == jungle ? 1 : kind == taiga || kind == tundra ? 2 : 0];
    tree.each({x - 2, y, z - 2}, random, [&](Pos at, const Stamp::Cell& cell) {
      if (!land.holds(at)) return;
      const std::size_t to = land.index(at);
      if (!cell.force && land.ids[to] != air_id && land.ids[to] != ignore_id) return;
      land.ids[to] = cell.id;
      land.bytes[to] = cell.byte;
      land.forced[to] = cell.force;
    });
  }
}

const std::vector<Name>& classic_biomes() {
  static const std::vector<Name> all(std::begin(names), std::end(names));
  return all;
}
std::optional<ClassicBiome> classic_biome_at(Pos pos) { return generator().classic_biome_at(pos); }

}  // namespace engine
