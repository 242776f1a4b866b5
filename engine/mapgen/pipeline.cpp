// From nothing to a chunk in the map: terrain, light, then the callbacks of the game.
#include "engine/base/text.h"
#include "engine/base/per_game.h"
#include "engine/mapgen/pipeline.h"
#include <algorithm>
#include "engine/server/server.h"

namespace engine {
namespace {

struct State {
  Callbacks<void(Pos low, Pos high, std::uint32_t seed)> on_generated;
  bool generating = false;
};
PerGame<State> state;

struct Roles {
  std::uint16_t air = id_of("air"), stone = id_of("mapgen_stone"), dirt = id_of("mapgen_dirt"), grass = id_of("mapgen_dirt_with_grass");
};

void fill_flat(Block& block, int ground, const Roles& roles) {
  const int low = block.low().y;
  for (int cell = 0; cell < Block::cells; ++cell) {
    const int y = low + (cell >> 4 & 15);
    block.ids[cell] = y > ground ? roles.air : y == ground ? roles.grass : y > ground - 4 ? roles.dirt : roles.stone;
    block.light[cell] = y > ground ? 15 : 0;
  }
}

}  // namespace

constinit Replaceable<void(Handler<void(Pos, Pos, std::uint32_t)>)> register_on_generated{[](Handler<void(Pos, Pos, std::uint32_t)> f) {
  state->on_generated.add(f);
}};

bool generate_chunk(Pos pos) {
  if (state->generating || !in_limits(pos)) return false;
  state->generating = true;
  const auto [low, high] = chunk_at(pos);
  const bool flat = map_setting("mg_name") != "singlenode";
  const int ground = flat ? static_cast<int>(read_number(map_setting("mgflat_ground_level")).value_or(8)) : -40000;
  const Roles roles;
  std::vector<Block*> made;
  for (int z = low.z; z < high.z; z += Block::side)
    for (int y = low.y; y < high.y; y += Block::side)
      for (int x = low.x; x < high.x; x += Block::side) {
        Block& block = make_block(block_of({x, y, z}));
        if (block.generated) continue;
        std::fill_n(block.bytes, Block::cells, std::uint8_t{0});
        fill_flat(block, ground, roles);
        block.generated = block.changed = true;
        block.recount();
        made.push_back(&block);
      }
  for (Block* block : made) light_arrived(*block);
  for (const auto& call : state->on_generated.all()) call(low, high, chunk_seed(low));
  state->generating = false;
  return true;
}

}  // namespace engine
