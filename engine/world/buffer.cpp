// Bulk access to whole blocks.
#include "engine/world/buffer.h"
#include <algorithm>
#include "engine/world/map.h"

namespace engine {
namespace {

// Calls f(block position) for each block of the buffer.
template <class F> void each_block(Pos low, Pos high, F f) {
  const Pos first = block_of(low), last = block_of(high);
  for (int z = first.z; z <= last.z; ++z)
    for (int y = first.y; y <= last.y; ++y)
      for (int x = first.x; x <= last.x; ++x) f(Pos{x, y, z});
}

// Calls f(index in the block, index in the buffer) for the 256 rows of a block: 16 cells each, in x.
template <class F> void each_row(const Buffer& buffer, Pos at, F f) {
  const std::size_t start = buffer.index(at * Block::side);
  // Within a block, x takes the lowest four bits, y the next four and z the four above. For y = 2
  // and z = 1 the row begins at 256 + 32 = 288 in the block, and at start + 2 * y_step + z_step in
  // the buffer.
  for (int z = 0; z < Block::side; ++z)
    for (int y = 0; y < Block::side; ++y) f(z << 8 | y << 4, start + y * buffer.y_step + z * buffer.z_step);
}

}  // namespace

void Buffer::read(Pos corner, Pos other_corner) {
  const Pos first = block_of(low_corner(corner, other_corner)), last = block_of(high_corner(corner, other_corner));
  low_ = first * Block::side;
  // Corners at x = 40 and x = 20 touch blocks 1 and 2, so low_.x is 16, high_.x is 2 * 16 + 15 =
  // 47 and y_step is 32.
  high_ = last * Block::side + Pos{15, 15, 15};
  const Pos size = high_ - low_ + Pos{1, 1, 1};
  y_step = static_cast<std::size_t>(size.x);
  z_step = y_step * static_cast<std::size_t>(size.y);
  const std::size_t cells = z_step * static_cast<std::size_t>(size.z);
  // Blocks that can't be loaded are skipped below and keep this filling, by which write() later
  // knows cells to leave alone.
  ids.assign(cells, ignore_id);
  bytes.assign(cells, 0);
  light.assign(cells, 0);
  each_block(low_, high_, [&](Pos at) {
    const Block* block = load_block(at);
    if (!block) return;
    each_row(*this, at, [&](int from, std::size_t to) {
      std::copy_n(block->ids + from, Block::side, ids.data() + to);
      std::copy_n(block->bytes + from, Block::side, bytes.data() + to);
      std::copy_n(block->light + from, Block::side, light.data() + to);
    });
  });
}

// The reverse of index(). With y_step 32 and z_step 512, index 600 gives x = 600 % 32 = 24, y = 88
// / 32 = 2 and z = 600 / 512 = 1.
Pos Buffer::pos_of(std::size_t index) const {
  return low_ + Pos{static_cast<int>(index % y_step), static_cast<int>(index % z_step / y_step),
                    static_cast<int>(index / z_step)};
}

void Buffer::write(bool relight, bool liquids) {
  std::vector<LightChange> changes;
  each_block(low_, high_, [&](Pos at) {
    Block* block = load_block(at);
    if (!block) return;
    each_row(*this, at, [&](int to, std::size_t from) {
      const bool same_nodes = std::equal(ids.data() + from, ids.data() + from + Block::side, block->ids + to);
      // A row that equals the block's is passed over, so a block without differences isn't marked
      // as changed. Light counts as a difference only when the buffer brings its own.
      if (same_nodes && std::equal(bytes.data() + from, bytes.data() + from + Block::side, block->bytes + to) &&
          (relight || std::equal(light.data() + from, light.data() + from + Block::side, block->light + to)))
        return;
      block->changed = true;
      // Light is copied for the whole row, before the loop looks at single cells, and so also for
      // cells that hold ignore_id.
      if (!relight) std::copy_n(light.data() + from, Block::side, block->light + to);
      for (int i = 0; i < Block::side; ++i) {
        const std::uint16_t id = ids[from + i], old = block->ids[to + i];
        if (id == ignore_id) continue;  // unknown when the buffer was read: leaves what is there
        block->bytes[to + i] = bytes[from + i];
        // The byte has been written by now; content, id_changed() and light depend on the id and
        // are left alone when it stays.
        if (id == old) continue;
        block->ids[to + i] = id;
        block->add_content(id);
        block->id_changed(to + i);
        if (relight && !lit_alike(old, id)) changes.push_back({pos_in(at, to + i), old, id});
      }
    });
  });
  // Runs once, after the last block has its new ids, because light crosses the borders of blocks.
  // Without relight the list is empty.
  update_light(changes);
  if (liquids) queue_liquids(low_, high_);
}

}  // namespace engine
