/*
 * Turns generated land into blocks, each paired with its flattened bytes. The generator first
 * fills the caller's land, then cut_out copies it out block by block, and each copy is stamped
 * with its age before it is packed. The columns are moved out at the end, so the caller's land is
 * left without them.
 */
#include "engine/mapgen/made_chunk.h"
#include <algorithm>
#include "engine/world/packed.h"

namespace engine {
namespace {

// Repairs of old land ask when it was saved. This is later than what they know since the start of the game.
constexpr double a_moment = 1e-5;

std::unique_ptr<Block> cut_out(const Land& land, Pos at) {
  auto block = std::make_unique<Block>(at);
  for (int row = 0; row < Block::cells; row += Block::side) {
    const std::size_t from = land.index(pos_in(at, row));
    // One row in x lies in one piece in both layouts, so whole rows can be copied.
    std::copy_n(land.ids.data() + from, Block::side, block->ids + row);
    std::copy_n(land.bytes.data() + from, Block::side, block->bytes + row);
    std::copy_n(land.light.data() + from, Block::side, block->light + row);
  }
  block->generated = true;
  block->recount();
  return block;
}

}  // namespace

MadeChunk::MadeChunk(const Generator& generator, Land& land, Pos low, double age) {
  generator.make(land, low);
  const Pos first = block_of(land.columns.low), last = block_of(land.columns.high);
  Packer flat;
  for (int z = first.z; z <= last.z; ++z)
    for (int y = first.y; y <= last.y; ++y)
      for (int x = first.x; x <= last.x; ++x) {
        std::unique_ptr<Block> block = cut_out(land, {x, y, z});
        block->last_saved = age + a_moment;
        flat.bytes.clear();
        flatten_block(flat, *block);
        parts.push_back({std::move(block), flat.bytes});
      }
  columns = std::move(land.columns);
  beyond = land.beyond;
}

}  // namespace engine
