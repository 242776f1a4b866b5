/*
 * Boils map blocks down to what a search for ways asks of them: a few flags for each node id and,
 * for a reader that reads a lot, bits of air and rock for each column. The inline lookups of the
 * class try the eight near places first and call find() on a miss, which turns to the blocks
 * already read and then to the map. Flags are worked out at the first use of an id and kept in a
 * table outside the reader.
 */
#include "engine/terminal/land_reader.h"
#include <algorithm>
#include <limits>
#include <vector>
#include "engine/base/per_game.h"
#include "engine/defs/harm.h"
#include "engine/defs/portals.h"
#include "engine/objects/body.h"
#include "engine/terminal/finding.h"

namespace engine {
namespace {

struct NodeKinds {
  // Readers hold a bare pointer into this, so it must never be resized.
  std::vector<NodeKind> all{std::size_t{1} << 16};  // by id; definitions stay as they are during a game
};
PerGame<NodeKinds> node_kinds;

}  // namespace

LandReader::LandReader(bool reads_a_lot) : kinds_(node_kinds->all.data()), reads_a_lot_(reads_a_lot) {}
NodeKind LandReader::read_kind(std::uint16_t id) {
  const ItemDef& def = item_of_id(id);
  return kinds_[id] = {.is_read = true,
             .is_unknown = def.name == "ignore",
             .walkable = def.walkable,
             .is_cube = def.walkable && def.collision_box.kind == Boxes::regular && def.draw != Draw::boxes,
             .is_swum_in = is_swum_in(def),
             .climbable = def.climbable,
             .is_leaves = def.draw == Draw::allfaces,
             .may_be_door = def.walkable && (!def.pointable || is_door(def)),
             .may_go_off = def.fields[goes_off_within].has_value(),
             .may_hurt = def.damage_per_second > 0 || def.fields[hurts_within],
             .is_portal = is_portal(def),
             .lets_pass = def.fields[lets_pass]};
}
bool LandReader::find(Pos at) {
  if (const auto known = all_.find(at); known != all_.end()) {
    place_for(at) = known->second.seen;
    return true;
  }
  // A missing block leaves the near place as it was, so the next lookup asks the map again.
  const Block* block = find_block(at);
  if (block) place_for(at) = reads_a_lot_ ? read(*block) : Seen{.at = at, .block = block};
  return block;
}
void LandReader::look_at(Seen& seen) {
  for (const std::uint16_t id : seen.block->contents) {
    seen.may_hurt |= kind_of(id).may_hurt;
    seen.holds_ladder |= kind_of(id).climbable;
  }
  seen.is_looked_at = true;
}
const LandReader::Seen& LandReader::read(const Block& block) {
  // Map entries stay where they are as others are added, so copies of `seen` may keep pointing to
  // these columns until forget(). A new entry starts with all bits zero, which the |= below needs.
  Whole& all = all_[block.at];
  all.seen = {.at = block.at, .block = &block, .columns = all.columns};
  look_at(all.seen);
  const auto is_like = [&](NodeKind kind) {
    return std::ranges::all_of(block.contents, [&](std::uint16_t id) { return kind_of(id) == kind; });
  };
  const auto all_heights = std::numeric_limits<std::uint16_t>::max();
  if (is_like(NodeKind::rock())) {
    std::ranges::fill(all.columns, Column{0, all_heights});
  } else if (is_like(NodeKind::air())) {
    std::ranges::fill(all.columns, Column{all_heights, 0});
  } else {
    for (int cell = 0; cell < Block::cells; ++cell) {
      const NodeKind kind = kind_of(block.ids[cell]);
      // Cell 805 has x 5, y 2 and z 3: bit 2 of column 5 + 3 * 16 = 53.
      Column& column = all.columns[(cell & 15) | cell >> 8 << 4];
      column.air |= static_cast<std::uint16_t>((kind == NodeKind::air()) << (cell >> 4 & 15));
      column.rock |= static_cast<std::uint16_t>((kind == NodeKind::rock()) << (cell >> 4 & 15));
    }
  }
  return all.seen;
}
bool LandReader::is_under_water(Vec feet) {
  const Pos cell = cell_of_feet(feet);
  // A web above the feet doesn't count as water over the head, though one can swim in it.
  return kind_at(cell).is_swum_in && kind_at(cell.above()).is_swum_in && !is_web(def_at(cell.above()));
}

}  // namespace engine
