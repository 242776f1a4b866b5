// What nodes remember: metadata and inventories.
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// Bookkeeping for extras that extra_at and clear_extra leave behind and forget_empty_meta sweeps
// up.
struct MetaExtras {
  std::vector<Pos> maybe_empty;  // extras that were made or emptied in this step
  Block::Extra nowhere;          // of places outside the generated world
};
PerGame<MetaExtras> meta_extras;

// The getters of OldMeta return references, so what they give for "not found" has to outlive the
// call.
constinit const std::string no_text;
constinit const std::vector<ItemStack> no_stacks;

// Only looks and makes no entry. Null when there is no block or nothing is kept for the cell.
Block::Extra* find_extra(Pos pos) {
  Block* block = load_block(block_of(pos));
  if (!block || block->extras.empty()) return nullptr;
  const auto found = block->extras.find(static_cast<std::uint16_t>(cell_of(pos)));
  return found == block->extras.end() ? nullptr : found->second.get();
}

// Makes the entry if there is none. It lies behind a unique_ptr, so a reference to it stays good
// while the map of extras grows.
Block::Extra& extra_at(Pos pos) {
  if (Block::Extra* known = find_extra(pos)) return *known;
  Block* block = block_with(pos);
  if (!block) {
    // All places outside share this one entry. It is emptied at each request, so what is written
    // there is lost, and an earlier reference to it sees the change.
    meta_extras->nowhere.clear();
    return meta_extras->nowhere;
  }
  meta_extras->maybe_empty.push_back(pos);
  return *(block->extras[static_cast<std::uint16_t>(cell_of(pos))] = std::make_unique<Block::Extra>());
}

}  // namespace

Metadata& meta(Pos pos) { return extra_at(pos).meta; }
Inventory& inventory(Pos pos) { return extra_at(pos).inventory; }
bool has_meta(Pos pos) {
  const Block::Extra* extra = find_extra(pos);
  return extra && !extra->empty();
}

// The entry holds the shared pointer and callers get a weak one, which expires when clear_extra
// resets it. Until then all calls for the node share one life.
std::weak_ptr<const char> life_of_node(Pos pos) {
  std::shared_ptr<char>& life = extra_at(pos).life;
  if (!life) life = std::make_shared<char>();
  return life;
}

// Empties the entry but doesn't erase it, because callers may still hold references from meta or
// inventory. forget_empty_meta erases it later.
void clear_extra(Block& block, int cell) {
  const auto found = block.extras.find(static_cast<std::uint16_t>(cell));
  if (found == block.extras.end()) return;
  found->second->clear();
  found->second->life.reset();
  meta_extras->maybe_empty.push_back(pos_in(block.at, cell));
}
// References to an entry that is erased here end, so this must not run while one to an empty entry
// is in use. An entry that was filled again or has a life stays. A position may be listed twice;
// the second time finds nothing.
void forget_empty_meta() {
  for (Pos pos : std::exchange(meta_extras->maybe_empty, {})) {
    Block* block = find_block(block_of(pos));
    if (!block) continue;
    const auto found = block->extras.find(static_cast<std::uint16_t>(cell_of(pos)));
    if (found != block->extras.end() && found->second->empty() && !found->second->life) block->extras.erase(found);
  }
}

// The corners may come in any order. Only blocks that find_block knows are searched; none is
// loaded for this.
std::vector<Pos> nodes_with_meta(Pos corner, Pos other_corner) {
  const Pos low = low_corner(corner, other_corner), high = high_corner(corner, other_corner);
  const Pos first = block_of(low), last = block_of(high);
  std::vector<Pos> found;
  for (int z = first.z; z <= last.z; ++z)
    for (int y = first.y; y <= last.y; ++y)
      for (int x = first.x; x <= last.x; ++x) {
        const Block* block = find_block({x, y, z});
        if (!block) continue;
        for (const auto& [cell, extra] : block->extras) {
          const Pos p = pos_in(block->at, cell);
          // Blocks at the rim reach beyond the box, so each position is checked. With low at (0,
          // 0, 0), a p of (3, -1, 2) gives the low corner (0, -1, 0), which isn't low: p is
          // outside.
          if (low_corner(p, low) == low && high_corner(p, high) == high && !extra->empty()) found.push_back(p);
        }
      }
  // The loops go block by block, so positions of neighbouring blocks would not be in order by z,
  // y, x without this.
  std::sort(found.begin(), found.end(), [](Pos a, Pos b) {
    return a.z != b.z ? a.z < b.z : a.y != b.y ? a.y < b.y : a.x < b.x;
  });
  return found;
}

const std::string& OldMeta::text(std::string_view key) const {
  const auto found = fields.find(key);
  return found == fields.end() ? no_text : found->second;
}
const std::vector<ItemStack>& OldMeta::list(Name name) const {
  for (const List& list : lists)
    if (list.name == name) return list.stacks;
  return no_stacks;
}
OldMeta copy_meta(Pos pos) {
  OldMeta copy;
  const Block::Extra* extra = find_extra(pos);
  if (!extra) return copy;
  copy.fields = extra->meta.fields();
  const Inventory& inventory = extra->inventory;
  for (Name list : inventory.lists()) copy.lists.push_back({list, inventory.width(list), inventory.list(list)});
  return copy;
}
// Clears first, so that fields and lists which the copy doesn't have are gone afterwards. An empty
// copy thus empties the place.
void restore_meta(Pos pos, const OldMeta& old) {
  Block::Extra& extra = extra_at(pos);
  extra.clear();
  extra.meta.assign(old.fields);
  for (const auto& [name, width, stacks] : old.lists) {
    extra.inventory.set_list(name, stacks);
    extra.inventory.set_width(name, width);
  }
}

}  // namespace engine
