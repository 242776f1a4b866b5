// How full a node is: liquids in eighths, levelled nodes such as layers of snow in 64ths of their height.
#include <algorithm>
#include "engine/world/map.h"

namespace engine {
namespace {

// Reads and changes the fill level of a node, whose meaning depends on its definition. add_level
// clamps the wanted level, lets set_level choose the node that stands for it, and returns the part
// that found no room. Nodes without levels have a maximum of 0, so they stay as they are and
// everything is returned.
constexpr int source_level = 8, flowing_levels = 7;

bool is_leveled(const ItemDef& def) { return def.byte_kind == ByteKind::level; }

}  // namespace

int level_of(const ItemDef& def, int byte) {
  // A byte of 0 means the level that the definition starts with, not an empty node; the top bit is
  // no part of the level.
  if (is_leveled(def)) return byte & 127 ? byte & 127 : std::min(def.leveled, static_cast<int>(def.leveled_max));
  return def.liquid == Liquid::source ? source_level : def.liquid == Liquid::flowing ? byte & flowing_levels : 0;
}
int level_at(Pos pos) {
  const Node node = get_node(pos);
  return level_of(item_def(node), node.byte);
}
int max_level_at(Pos pos) {
  const ItemDef& def = def_at(pos);
  return is_leveled(def) ? static_cast<int>(def.leveled_max) : def.liquid == Liquid::none ? 0 : source_level;
}

void set_level(Pos pos, int level) {
  const Node node = get_node(pos);
  const ItemDef& def = item_def(node);
  const int most = max_level_at(pos);
  if (!most) return;
  if (level <= 0) remove_node(pos);
  else if (is_leveled(def)) swap_node(pos, {node.name, std::min(level, most)});
  else if (level >= source_level) swap_node(pos, {def.liquid_source, 0});
  else swap_node(pos, {def.liquid_flowing, level});
}
int add_level(Pos pos, int level) {
  const int most = max_level_at(pos), now = level_at(pos), then = std::clamp(now + level, 0, most);
  if (then != now) set_level(pos, then);
  return level - (then - now);
}

}  // namespace engine
