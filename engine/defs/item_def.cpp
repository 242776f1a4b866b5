/*
 * Edits group lists, compares tool abilities by value and isolates the colour in a node's byte,
 * where palette_index takes its step from palette_divisor.
 */
#include "engine/defs/item_def.h"
#include <algorithm>

namespace engine {

void Groups::set(Name name, int rating) {
  std::vector<Group> others;
  for (const Group& g : *this)
    if (g.name != name) others.push_back(g);
  // A name that wasn't there leaves the list alone; a changed one moves to the end, and with
  // rating 0 it is gone.
  if (others.size() != size()) *this = Groups(others.data(), others.size());
  if (rating) add({name, rating});
}

bool operator==(const ToolCaps& a, const ToolCaps& b) {
  // Order and length count: the same entries in another order are unequal.
  const auto same = [](const auto& a, const auto& b, auto equal) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), equal);
  };
  return a.interval == b.interval && a.max_drop_level == b.max_drop_level && a.punch_uses == b.punch_uses &&
         same(a.damage, b.damage,
             [](const DamageGroup& x, const DamageGroup& y) { return x.name == y.name && x.amount == y.amount; }) &&
         same(a.groups, b.groups, [&](const DigGroup& x, const DigGroup& y) {
           return x.group == y.group && x.uses == y.uses && x.max_level == y.max_level &&
                  same(x.times, y.times, std::equal_to<>());
         });
}

int palette_divisor(ByteKind kind) {
  switch (kind) {
    case ByteKind::color: return 1;
    case ByteKind::color_four_direction: return 4;
    case ByteKind::color_wall_mounted: return 8;
    case ByteKind::color_facing:
    case ByteKind::color_degrees: return 32;
    default: return 0;
  }
}
int palette_index(const ItemDef& def, int byte) {
  const int divisor = palette_divisor(def.byte_kind);
  // With color_facing, byte 77 gives 77 - 13 = 64, which is colour 2. Colour 0 is a real one,
  // hence the -1.
  return divisor ? byte - byte % divisor : -1;
}

}  // namespace engine
