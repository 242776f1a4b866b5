// The loaded blocks, and writing into them.
#include "engine/world/map.h"
#include <algorithm>
#include <bit>
#include <mutex>
#include "engine/base/per_game.h"
#include "engine/world/store.h"

namespace engine {
namespace {

#ifdef __SANITIZE_ADDRESS__
constexpr bool reuses_memory = false;  // else nobody would see who uses a block that is gone
#else
// Otherwise `take` and `give_back` keep the places in a list of their own.
constexpr bool reuses_memory = true;
#endif

// What blocks, or their heads, lie in side by side. It never goes back to the system, since the next ones need it soon.
template <class Thing> class Memory {
 public:
  // Gives raw memory for one `Thing`, the place given back last coming first. The constructor runs
  // afterwards, outside the lock.
  static void* take() {
    if (!reuses_memory) return ::operator new(sizeof(Thing));
    Memory& memory = all();
    const std::lock_guard guard(memory.lock_);
    if (memory.free_.empty()) memory.add_more();
    void* const place = memory.free_.back();
    memory.free_.pop_back();
    return place;
  }
  static void give_back(void* place) {
    if (!reuses_memory) return ::operator delete(place);
    Memory& memory = all();
    const std::lock_guard guard(memory.lock_);
    memory.free_.push_back(place);
  }

 private:
  static Memory& all() {
    static Memory* const memory = new Memory;  // blocks may end later than anything else
    return *memory;
  }
  // The caller holds `lock_`.
  void add_more() {
    constexpr std::size_t at_once = 64;
    char* const more = static_cast<char*>(::operator new(at_once * sizeof(Thing)));
    // Pushed from the last place to the first, because `take` works from the back: the places then
    // go out in rising order and neighbours in memory are used one after another.
    for (std::size_t i = at_once; i > 0; --i) free_.push_back(more + (i - 1) * sizeof(Thing));
  }
  std::mutex lock_;
  std::vector<void*> free_;
};

// Blocks by place, in open addressing: nearly every rule of play reads nodes, so this is looked at all the time.
class Table {
 public:
  Table() { make_room(1024); }
  // The table owns the blocks in `all`; their heads go with them.
  ~Table() {
    for (Block* block : all) delete block;
  }

  // Walks from the key's first slot to the key or to an empty slot, which `add` guarantees by
  // keeping half of them free. Block (-1, -1, -1) has the same key as an empty slot, but there the
  // loop ends with a null block, which is the right answer.
  Block* find(Pos at) const {
    const std::uint64_t key = key_of(at);
    const Slot* slot = slots_.get() + start(key);
    while (slot->key != key) {
      if (!slot->block) return nullptr;
      slot = slots_.get() + next(slot);
    }
    return slot->block;
  }
  // Takes ownership and doesn't look for a block already at that place, so callers must. With 1024
  // slots, the 513th block first doubles the table.
  Block& add(std::unique_ptr<Block> block) {
    if (all.size() * 2 >= size()) {
      make_room(size() * 2);
      for (Block* known : all) enter(known);
    }
    introduce(*block);
    block->last_used = exact_world_age();
    block->place = all.size();
    all.push_back(block.get());
    heads.push_back(block->head.get());
    enter(block.get());
    return *block.release();
  }
  // Deletes the block, so no pointer to it or its head may be used afterwards.
  void remove(Block& block) {
    // Opposite places add up to 26: the neighbour at x + 1 is number 14 here, and this block is
    // number 12 there.
    for (int i = 0; i < 27; ++i)
      if (block.around[i]) block.around[i]->around[26 - i] = nullptr;
    std::size_t free = start(key_of(block.at));
    while (slots_[free].block != &block) free = next(&slots_[free]);
    // Those that were pushed on by this one move up.
    for (std::size_t i = next(&slots_[free]); slots_[i].block; i = next(&slots_[i]))
      if (((i - start(slots_[i].key)) & last_) >= ((i - free) & last_)) {
        // An entry moves only if the hole isn't before its first slot. With the hole at 5 and an
        // entry at 7, one that starts at 4 moves (3 >= 2), but one that starts at 6 stays (1 < 2),
        // or `find` would miss it. The mask keeps this right across the table's end.
        slots_[free] = slots_[i];
        free = i;
      }
    slots_[free] = {};
    // The last block fills the gap, here and in `heads`, so both lists keep the same order and
    // `place` stays true.
    all[block.place] = all.back();
    all[block.place]->place = block.place;
    all.pop_back();
    heads[block.place] = heads.back();
    heads.pop_back();
    delete &block;
  }

  std::vector<Block*> all;
  std::vector<Block::Head*> heads;  // in the same order

 private:
  // To the blocks around it, and those to it.
  void introduce(Block& block) {
    for (int z = -1; z <= 1; ++z)
      for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) {
          const int place = place_around(x, y, z);
          const bool is_itself = x == 0 && y == 0 && z == 0;
          Block* other = is_itself ? &block : find(block.at + Pos{x, y, z});
          block.around[place] = other;
          if (other) other->around[26 - place] = &block;
        }
    // Needs the links made above, as it reaches the neighbours through them: what they found out
    // may depend on nodes in this block.
    block.contents_changed();
  }
  struct Slot {
    std::uint64_t key = ~0ull;
    Block* block = nullptr;
  };
  // Packs 21 bits of x, 21 of y and 22 of z. Blocks whose x or y differ by a multiple of 2097152
  // would share a key.
  static std::uint64_t key_of(Pos at) {
    return (at.x & 0x1fffffull) | (at.y & 0x1fffffull) << 21 | static_cast<std::uint64_t>(at.z) << 42;
  }
  std::size_t size() const { return last_ + 1; }
  std::size_t start(std::uint64_t key) const { return key * 0x9E3779B97F4A7C15u >> shift_; }
  std::size_t next(const Slot* slot) const { return static_cast<std::size_t>(slot - slots_.get() + 1) & last_; }
  void enter(Block* block) {
    std::size_t i = start(key_of(block->at));
    while (slots_[i].block) i = next(&slots_[i]);
    slots_[i] = {key_of(block->at), block};
  }
  // Leaves all slots empty, so the known blocks must be entered again. `size` must be a power of
  // two, since `last_` serves as a mask.
  void make_room(std::size_t size) {
    slots_ = std::make_unique<Slot[]>(size);
    last_ = size - 1;
    // For 1024 slots `last_` is 1023, with 54 leading zeros, and a shift by 54 leaves 10 bits: 0
    // to 1023.
    shift_ = std::countl_zero(last_);
  }
  std::unique_ptr<Slot[]> slots_;
  std::size_t last_ = 0;  // their number less one; a power of two less one
  int shift_ = 0;         // from a product of 64 bits to a slot
};

struct LoadedMap {
  Table blocks;
};
PerGame<LoadedMap> loaded_map;

// What the generator has only begun can hold single nodes that reach over from next door; the rest isn't there yet.
bool is_there(const Block& block, int cell) { return block.generated || block.ids[cell] != ignore_id; }

}  // namespace

// The size is ignored, so a derived type with more members wouldn't fit into such a place.
void* Block::operator new(std::size_t) { return Memory<Block>::take(); }
void Block::operator delete(void* block) { Memory<Block>::give_back(block); }
void* Block::Head::operator new(std::size_t) { return Memory<Head>::take(); }
void Block::Head::operator delete(void* head) { Memory<Head>::give_back(head); }

// The constructor fills `ids` with zeros, and these must mean "ignore" to agree with `contents`.
static_assert(ignore_id == 0);
Block::Block(Pos at) : head(new Head{.block = this, .at = at}), at(at), ids{}, bytes{}, light{}, contents{ignore_id} {}

void Block::recount() {
  contents.clear();
  std::uint16_t last = ids[0];
  contents.push_back(last);
  for (const std::uint16_t id : ids) {
    // Equal nodes often lie in runs, so the search through `contents` is made only where the id
    // changes: 5 5 7 5 searches twice and lists 5 and 7.
    if (id == last) continue;
    last = id;
    if (!may_hold(id)) contents.push_back(id);
  }
  contents_changed();
}
// `around` includes the block itself. It is empty until the block is in the table, where
// `introduce` calls this again.
void Block::contents_changed() {
  summary.version = 0;
  for (Block* block : around)
    if (block) block->head->findings.version = 0;
}
// Resets the findings of just those blocks that touch the cell: one for a cell inside, two at a
// face, four at an edge, eight at a corner. The summary stays, as it depends only on which ids
// occur.
void Block::id_changed(int cell) {
  const auto from = [](int i) { return i == 0 ? -1 : 0; };
  const auto to = [](int i) { return i == side - 1 ? 1 : 0; };
  const int cell_x = cell & 15, cell_y = cell >> 4 & 15, cell_z = cell >> 8;
  for (int z = from(cell_z); z <= to(cell_z); ++z)
    for (int y = from(cell_y); y <= to(cell_y); ++y)
      for (int x = from(cell_x); x <= to(cell_x); ++x)
        if (Block* block = around[place_around(x, y, z)]) block->head->findings.version = 0;
}

Block* find_block(Pos block) { return loaded_map->blocks.find(block); }
Block* load_block(Pos block) {
  if (Block* known = find_block(block)) return known;
  std::unique_ptr<Block> stored = store().get_block(block);
  if (!stored) return nullptr;
  Block& loaded = loaded_map->blocks.add(std::move(stored));
  // Only after `add`, when the block is linked to its neighbours.
  light_arrived(loaded);
  return &loaded;
}
Block& make_block(Pos block) {
  // Tries the store too, so that an empty block never takes the place of a saved one.
  if (Block* known = load_block(block)) return *known;
  return add_block(std::make_unique<Block>(block));
}
Block& add_block(std::unique_ptr<Block> block) { return loaded_map->blocks.add(std::move(block)); }
Block* block_with(Pos node) {
  Block* block = load_block(block_of(node));
  return block && is_there(*block, cell_of(node)) ? block : nullptr;
}
void unload_block(Pos block) {
  if (Block* known = find_block(block)) loaded_map->blocks.remove(*known);
}
// Callers mustn't reorder this list: `place` and the list of heads rely on its order.
std::vector<Block*>& loaded_blocks() { return loaded_map->blocks.all; }
const std::vector<Block::Head*>& loaded_heads() { return loaded_map->blocks.heads; }

// Here, beside the table: nothing else is called so often.
Node get_node(Pos pos) {
  const Block* block = loaded_map->blocks.find(block_of(pos));
  if (!block) return {"ignore"};
  const int cell = cell_of(pos);
  return {item_of_id(block->ids[cell]).name, block->bytes[cell], block->light[cell]};
}
std::uint16_t id_at(Pos pos) {
  const Block* block = loaded_map->blocks.find(block_of(pos));
  return block ? block->ids[cell_of(pos)] : ignore_id;
}

// Unlike `block_with`, it never loads, so a node that is only in the store counts as missing.
std::optional<Node> find_node(Pos pos) {
  const Block* block = find_block(block_of(pos));
  return block && is_there(*block, cell_of(pos)) ? std::optional(get_node(pos)) : std::nullopt;
}

void write_cell(Block& block, int cell, std::uint16_t id, std::uint8_t byte) {
  const std::uint16_t old = block.ids[cell];
  block.bytes[cell] = byte;
  block.changed = true;
  const Pos pos = pos_in(block.at, cell);
  if (old != id) {
    block.ids[cell] = id;
    // Both calls are needed: `add_content` does nothing for an id already listed, yet the findings
    // nearby are out of date even then.
    block.add_content(id);
    block.id_changed(cell);
    update_light(pos, old, id);
  }
  // Also when only the byte has changed, since it holds a flow's level.
  wake_liquids(pos);
}

}  // namespace engine
