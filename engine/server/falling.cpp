// Nodes that fall when nothing carries them, and nodes that drop when what they hang on is gone.
#include <deque>
#include "engine/base/guarded.h"
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/client/effects.h"
#include "engine/server/play.h"
#include "engine/server/server.h"

namespace engine {
namespace {

constexpr Pos sides[] = {{0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

// Places that wait for their check. A long tower falls node by node, and the handlers of what falls may ask for further
// checks: all of them join the one walk that goes on already.
struct FallingNodes {
  std::deque<Pos> waiting;
  bool walks = false;
  std::vector<Pos> soon;  // in the next step
};
PerGame<FallingNodes> falling_nodes;

Pos whole(Vec direction) { return round_away(direction); }

// The direction of a facing byte; to the north when it names none.
Vec front(int byte) {
  const Vec direction = facing_direction(byte);
  return direction == Vec{0, 0, 0} ? Vec{0, 0, 1} : direction;
}

// The cell that an attached node hangs on; its own for one that should hang on what it faces, but can't be turned.
Pos support_cell(Pos pos, const Node& node) {
  const ByteKind kind = item_def(node).byte_kind;
  switch (group(node, "attached_node")) {
    case 3: return pos.below();
    case 4: return pos.above();
    case 2:
      if (kind == ByteKind::facing || kind == ByteKind::color_facing) return pos + whole(front(node.byte));
      if (kind == ByteKind::four_direction || kind == ByteKind::color_four_direction)
        return pos + whole(facing_direction(node.byte % 4));
      return pos;
    default:
      if (kind == ByteKind::wall_mounted || kind == ByteKind::color_wall_mounted)
        return pos + whole(wall_direction(node.byte));
      return pos.below();
  }
}

bool can_fall(Pos pos, const Node& node) {
  const Node below = get_node(pos.below());
  const ItemDef* def = find_item(below.name);
  if (!def || below.name == "ignore") return false;
  if (below.name == node.name)
    return def->byte_kind == ByteKind::level && level_at(pos.below()) < max_level_at(pos.below());
  if (group(node, "float") && def->liquid != Liquid::none) return false;
  return !def->walkable || def->buildable_to;
}

void play_fall(Pos pos, const Node& node) {
  const Sound& sound = item_def(node).sounds.fall;
  if (!sound.name.empty()) play_sound(sound, {.pos = pos}, true);
}

bool start_falling(Pos pos, const Node& node) {
  Object entity = add_entity(pos, "__builtin:falling_node");
  const auto* take = entity[falling_entity::set_node];
  if (!take) {
    entity.remove();
    return false;
  }
  const OldMeta old = copy_meta(pos);
  play_fall(pos, node);
  bool taken = false;
  guarded("set_node of", "__builtin:falling_node", [&] {
    (*take)(entity, node, old);
    taken = true;
  });
  if (taken && lose_node(pos)) return true;
  entity.remove();
  return false;
}

bool check_usually(Pos pos) {
  const auto node = find_node(pos);
  if (!node) return false;
  if (group(*node, "falling_node") && can_fall(pos, *node)) return start_falling(pos, *node);
  if (!group(*node, "attached_node") || node_name(support_cell(pos, *node)) == "ignore" || has_support(pos, *node))
    return false;
  drop_attached(pos, *node);
  return true;
}

}  // namespace

constinit Replaceable<bool(Pos)> check_falling{check_usually};

void drop_attached(Pos pos, const Node& node) {
  std::vector<ItemStack> drops = node_drops(node);
  const ItemDef& def = item_def(node);
  if (def.keep_metadata)
    guarded("keep_metadata of", node.name, [&] { def.keep_metadata(pos, node, copy_meta(pos), drops); });
  play_fall(pos, node);
  if (!lose_node(pos)) return;
  for (const ItemStack& stack : drops) {
    const double x = random_real(-0.25, 0.25), y = random_real(-0.25, 0.25), z = random_real(-0.25, 0.25);
    add_item(Vec(pos) + Vec{x, y, z}, stack);
  }
}

bool has_support(Pos pos, const Node& attached) {
  const ItemDef* def = find_item(get_node(support_cell(pos, attached)).name);
  return !def || def->walkable;
}

void check_falling_soon(Pos pos) {
  std::vector<Pos>& soon = falling_nodes->soon;
  soon.push_back(pos);
  if (soon.size() > 1) return;
  after(0, [] {
    for (const Pos lost : std::exchange(falling_nodes->soon, {})) check_falling_around(lost);
  });
}

void check_falling_around(Pos pos) {
  FallingNodes& s = *falling_nodes;
  s.waiting.push_back(pos);
  if (s.walks) return;
  s.walks = true;
  const struct End {
    FallingNodes& s;
    ~End() {
      s.walks = false;
      s.waiting.clear();
    }
  } end{s};
  while (!s.waiting.empty()) {
    const Pos middle = s.waiting.front();
    s.waiting.pop_front();
    const auto check = [&](Pos p) {
      guarded("check_falling", [&] {
        if (check_falling(p)) s.waiting.push_back(p);
      });
    };
    check(middle);
    for (const Pos side : sides) check(middle + side);
  }
}

}  // namespace engine
