/*
 * Holds a chunk and a border of 16 nodes around it as arrays while the land is made, and then puts
 * the result into the map. begin() must come first: it reads the nodes and keeps a pointer to the
 * columns that the other methods use. Ores, decorations and schematics change the arrays,
 * light_up() works out the light, and write() copies back what differs. Three members follow the
 * light from one step to the next: the value it starts from, whether that holds in the whole
 * chunk, and whether it is still as read.
 */
#include "engine/mapgen/chunk_buffer.h"
#include <algorithm>
#include "engine/mapgen/cell_light.h"
#include "engine/mapgen/pipeline.h"
#include "engine/world/light_traits.h"

namespace engine {

// The columns are kept by pointer, so they must outlive the work on this chunk.
void ChunkBuffer::begin(Columns& columns) {
  read(columns.low - Pos{16, 16, 16}, columns.high + Pos{16, 16, 16});
  columns_ = &columns;
  chunk_low_ = columns.low;
  chunk_high_ = columns.high;
  start_ = 0;
  everywhere_ = light_as_read_ = true;
}

const std::vector<int>& ChunkBuffer::heights() const { return columns_->heights; }
const std::vector<int>& ChunkBuffer::biomes() const { return columns_->biomes; }
const std::vector<float>& ChunkBuffer::heat() const { return columns_->heat; }
const std::vector<float>& ChunkBuffer::humidity() const { return columns_->humidity; }

void ChunkBuffer::place_decorations(Pos low, Pos high) {
  generator().place_decorations(*this, nullptr, *columns_, low, high);
}
void ChunkBuffer::place_ores(Pos low, Pos high) { generator().place_ores(*this, *columns_, low, high); }
bool ChunkBuffer::place(Pos pos, const Schematic& schematic, const Placement& how) {
  // Drawn from the position and the chunk's seed, so the same call in the same chunk gets the same
  // random numbers, whatever was placed before.
  Random random(static_cast<std::int64_t>(pos_hash(pos)) ^ static_cast<std::int64_t>(chunk_seed(chunk_low_)) << 16);
  return place_schematic(*this, pos, schematic, how, random);
}
bool ChunkBuffer::place(Pos pos, const std::string& path, const Placement& how) {
  const std::shared_ptr<const Schematic> schematic = read_schematic(path);
  return schematic && place(pos, *schematic, how);
}

void ChunkBuffer::set_light(int sunlight, int lamplight) {
  // Sunlight 15 and lamplight 3 give 15 | 3 << 4 = 63. Values out of range are cut to 0 to 15, so
  // neither half spills into the other.
  std::ranges::fill(light, static_cast<std::uint8_t>(std::clamp(sunlight, 0, 15) | std::clamp(lamplight, 0, 15) << 4));
  // light_up() resets cells to this value, so light set here stays as the least they have.
  start_ = light[0];
  everywhere_ = true;
  light_as_read_ = false;
}

// Whether the ground goes on above the chunk.
bool ChunkBuffer::is_buried(int x, int z) const {
  // Above 31000 is taken as the mark of a column whose surface isn't in the chunk. Outside the
  // chunk, or without heights, nothing is known and the answer is no.
  const bool inside = x >= chunk_low_.x && x <= chunk_high_.x && z >= chunk_low_.z && z <= chunk_high_.z;
  return inside && !heights().empty() && heights()[column(x, z)] > 31000;
}

// Whether the map holds the same nodes. Then its light is right, too.
bool ChunkBuffer::has_old_nodes() const {
  for (int z = low().z; z < high().z; z += Block::side)
    for (int y = low().y; y < high().y; y += Block::side)
      for (int x = low().x; x < high().x; x += Block::side) {
        // A block that the map doesn't have can't differ, so it counts as the same.
        const Block* block = find_block(block_of({x, y, z}));
        for (int row = 0; block && row < Block::cells; row += Block::side) {
          const std::uint16_t* here = ids.data() + index(pos_in(block->at, row));
          if (!std::equal(here, here + Block::side, block->ids + row)) return false;
        }
      }
  return true;
}

// Where the sun comes in shows above the box: in the buffer, or there is nothing yet but ground and sky.
void ChunkBuffer::light_up(Pos low, Pos high, bool shadow) {
  low = high_corner(low, this->low());
  high = low_corner(high, this->high());
  if (low.x > high.x || low.y > high.y || low.z > high.z || (light_as_read_ && has_old_nodes())) return;
  // From here on the light is the buffer's own, and later calls may not skip the work even if the
  // nodes match the map.
  light_as_read_ = false;
  const int sky = generator().sky_from();
  const std::uint8_t* traits = light_traits();
  std::vector<std::uint8_t> sun;
  // A box that covers the whole chunk settles the question anew; the loop below takes it back if a
  // column starts from another value.
  everywhere_ |= low_corner(low, chunk_low_) == low && high_corner(high, chunk_high_) == high;
  for (int z = low.z; z <= high.z; ++z)
    for (int x = low.x; x <= high.x; ++x) {
      const Pos above{x, high.y + 1, z};
      const bool known = holds(above) && ids[index(above)] != ignore_id;
      sun.push_back(known ? light[index(above)] & 15 : above.y > sky && !is_buried(x, z) ? 15 : 0);
      // With shadow, a column without full sun from above starts dark instead of at the value that
      // was set.
      const std::uint8_t start = !shadow || sun.back() == 15 ? start_ : 0;
      everywhere_ &= start == start_;
      std::size_t at = index(x, low.y, z);
      // light_up_cells() only raises light, so old values have to go first. Cells that pass no
      // light start at 0.
      for (int y = low.y; y <= high.y; ++y, at += y_step) light[at] = traits[ids[at]] & LightTraits::passes ? start : 0;
    }
  light_up_cells(*this, low, high, sun, traits);
}

// Cells that nobody knew when the buffer was made stay as they are. Around the chunk only nodes change; the light there
// follows them.
void ChunkBuffer::write(bool liquids) {
  std::vector<LightChange> around;
  for (int z = low().z; z < high().z; z += Block::side)
    for (int y = low().y; y < high().y; y += Block::side)
      for (int x = low().x; x < high().x; x += Block::side) {
        Block* block = load_block(block_of({x, y, z}));
        if (!block) continue;
        const Pos from = low_corner({x, y, z}, chunk_low_);
        // Inside means that no coordinate of the corner is below chunk_low_ or above chunk_high_.
        const bool inside = from == chunk_low_ && low_corner({x, y, z}, chunk_high_) == Pos{x, y, z};
        write_block(*block, inside, around);
        // start_ is a true lower bound only if every column of the chunk started from it;
        // otherwise only 0 is.
        if (inside) block->least_light = everywhere_ ? start_ : 0;
      }
  light_arrived(block_of(chunk_low_), block_of(chunk_high_));
  update_light(around);
  if (liquids) queue_liquids(chunk_low_, chunk_high_);
}

void ChunkBuffer::write_block(Block& block, bool inside, std::vector<LightChange>& around) const {
  for (int row = 0; row < Block::cells; row += Block::side) {
    const std::size_t from = index(pos_in(block.at, row));
    const std::uint16_t* new_ids = ids.data() + from;
    const bool same = std::equal(new_ids, new_ids + Block::side, block.ids + row);
    // Rows that are equal are skipped, so a block without differences isn't marked as changed.
    // Outside the chunk a difference in light alone doesn't count, as that light isn't written.
    if (same && std::equal(block.bytes + row, block.bytes + row + Block::side, bytes.data() + from) &&
        (!inside || std::equal(block.light + row, block.light + row + Block::side, light.data() + from)))
      continue;
    block.changed = true;
    // Runs before the new ids are copied, since the old ones are still read from the block.
    for (int i = 0; i < Block::side && !same; ++i) {
      const std::uint16_t old = block.ids[row + i];
      if (new_ids[i] == old) continue;
      block.add_content(new_ids[i]);
      block.id_changed(row + i);
      if (!inside && block.generated) around.push_back({pos_in(block.at, row + i), old, new_ids[i]});
    }
    std::copy_n(new_ids, Block::side, block.ids + row);
    std::copy_n(bytes.data() + from, Block::side, block.bytes + row);
    if (inside) std::copy_n(light.data() + from, Block::side, block.light + row);
  }
}

}  // namespace engine
