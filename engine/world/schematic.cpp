// Placing schematics into the world and into buffers, and copying them out of it.
#include "engine/world/schematic.h"
#include <algorithm>
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/buffer.h"
#include "engine/world/map.h"
#include "engine/world/stamp.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// The first four turns have the values 0 to 3, which are their quarters.
int quarters_of(Turn turn, Random& random) {
  return turn == Turn::random ? static_cast<int>(random.next(0, 3)) : static_cast<int>(turn);
}

// The first pair that fits decides, and its result isn't looked up again: with a to b and b to c,
// a becomes b.
Name replaced(Name name, const std::vector<std::pair<Name, Name>>& replace) {
  for (const auto& [from, to] : replace)
    if (from == name) return to;
  return name;
}

// The blocks of the map around a placement, found once each.
class MapCells {
 public:
  // Where the node lies; nothing where no land is yet.
  Block* block(Pos pos) {
    const Pos at = block_of(pos);
    if (!last_ || at != last_->at) {
      // Neighbouring nodes mostly share a block, so the last one is remembered. One without land
      // isn't, and is asked for again at the next node.
      last_ = load_block(at);
      if (last_ && !last_->generated) last_ = nullptr;
    }
    return last_;
  }

 private:
  Block* last_ = nullptr;
};

}  // namespace

Stamp::Stamp(const Schematic& schematic, int quarters, const std::vector<std::pair<Name, Name>>& replace)
    : layer_chance(schematic.layer_chance) {
  const Pos s = schematic.size;
  // An odd number of quarters swaps the sides. This comes before the cells are filled, as their
  // places follow from the turned size.
  size = quarters & 1 ? Pos{s.z, s.y, s.x} : s;
  cells.resize(schematic.cells.size());
  // Few names stand for many cells.
  struct Known {
    Name name;
    std::uint16_t id;
    const ItemDef* def;
  };
  std::vector<Known> known;
  for (int z = 0; z < s.z; ++z)
    for (int y = 0; y < s.y; ++y)
      for (int x = 0; x < s.x; ++x) {
        const Schematic::Cell& from = schematic.at(x, y, z);
        if (!from.chance) continue;
        // Looked up by the name before replacement, so each name is replaced and resolved once.
        auto found = std::find_if(known.begin(), known.end(), [&](const Known& k) { return k.name == from.name; });
        if (found == known.end()) {
          const Name name = replaced(from.name, replace);
          found = known.insert(known.end(), {from.name, id_of(name), find_item(name)});
          if (!found->def) missing.push_back(name);
        }
        if (!found->def) continue;
        // In a pattern of 3 by 2, one quarter takes x 0, z 1 to x 1, z 2 of the turned one, which
        // is 2 by 3.
        const int to_x[] = {x, z, s.x - 1 - x, s.z - 1 - z}, to_z[] = {z, s.x - 1 - x, s.z - 1 - z, x};
        at(to_x[quarters & 3], y, to_z[quarters & 3]) = {found->id,
            static_cast<std::uint8_t>(turn_byte(found->def->byte_kind, from.byte, quarters)), from.chance, from.force};
      }
}

Pos Stamp::lowest(Pos pos, const Placement& how) const {
  // With an even size the middle is the lower of the two: 4 nodes centred on x 10 begin at 9. The
  // size is the turned one.
  if (how.centre_x) pos.x -= (size.x - 1) / 2;
  if (how.centre_y) pos.y -= (size.y - 1) / 2;
  if (how.centre_z) pos.z -= (size.z - 1) / 2;
  return pos;
}

bool place_schematic(Pos pos, const Schematic& schematic, const Placement& how) {
  Random& random = general_random();
  const Stamp stamp(schematic, quarters_of(how.turn, random), how.replace);
  if (!stamp.missing.empty())
    log_info("A schematic at ", pos, " has nodes that aren't registered, such as ", stamp.missing[0]);
  MapCells map;
  std::vector<LightChange> changes;
  stamp.each(stamp.lowest(pos, how), random, [&](Pos p, const Stamp::Cell& cell) {
    Block* block = map.block(p);
    if (!block) return;
    const int at = cell_of(p);
    // A node that is already as wanted is left out before may_overwrite is asked.
    if (block->ids[at] == cell.id && block->bytes[at] == cell.byte) return;
    const bool is_free = block->ids[at] == air_id || block->ids[at] == ignore_id;
    // Something other than air or "ignore" gives way only if the placement or the cell forces it,
    // and may_overwrite, where given, agrees.
    if (!is_free && ((!how.force && !cell.force) || (how.may_overwrite && !how.may_overwrite(p)))) return;
    const std::uint16_t old = block->ids[at];
    block->ids[at] = cell.id;
    block->bytes[at] = cell.byte;
    block->add_content(cell.id);
    block->id_changed(at);
    block->changed = true;
    // When only the byte changes, forget_node isn't called.
    if (old != cell.id) forget_node(*block, at);
    changes.push_back({p, old, cell.id});
  });
  // Light and liquids follow once all nodes are set, so they meet the finished pattern and not
  // half of it.
  update_light(changes);
  for (const LightChange& change : changes) wake_liquids(change.pos);
  return true;
}

bool place_schematic(Pos pos, const std::string& path, const Placement& how) {
  const std::shared_ptr<const Schematic> schematic = read_schematic(path);
  return schematic && place_schematic(pos, *schematic, how);
}

bool place_schematic(Buffer& buffer, Pos pos, const Schematic& schematic, const Placement& how) {
  return place_schematic(buffer, pos, schematic, how, general_random());
}
bool place_schematic(Buffer& buffer, Pos pos, const Schematic& schematic, const Placement& how, Random& random) {
  const Stamp stamp(schematic, quarters_of(how.turn, random), how.replace);
  const Pos low = stamp.lowest(pos, how);
  // Both corners are tested before anything is written, so a pattern that juts out changes nothing
  // in the buffer. A random turn has been drawn by then.
  if (!buffer.holds(low) || !buffer.holds(low + stamp.size - Pos{1, 1, 1})) return false;
  stamp.each(low, random, [&](Pos p, const Stamp::Cell& cell) {
    const std::size_t at = buffer.index(p);
    // may_overwrite isn't asked for buffers; force alone decides.
    if (!how.force && !cell.force && buffer.ids[at] != air_id && buffer.ids[at] != ignore_id) return;
    buffer.ids[at] = cell.id;
    buffer.bytes[at] = cell.byte;
  });
  return true;
}

}  // namespace engine
