// growth.cpp: the first shoot of a stalk remembers how high the whole will be, its leafy top included.
#include "kyr_bamboo/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bamboo {
namespace {

constexpr int least_light = 8;

int full_height(Pos shoot) {
  Metadata& record = meta(shoot);
  if (!record.has("height")) record.set("height", random_int(least_height, most_height));
  return static_cast<int>(record.whole("height"));
}

// One chance in 32. The seed comes from place and step time, so asking twice for a place in one
// step gives the same answer.
bool grows_double(Pos pos) { return Random(static_cast<std::int64_t>(pos_hash(pos)) + step_time()).next(1, 32) == 1; }

void live(Pos pos) {
  if (!def_at(pos.below()).walkable) return break_orphaned(pos);
  grow_bamboo(pos, false);
}

}  // namespace

bool grow_bamboo(Pos pos, bool bone_meal) {
  // Left to itself, a stalk grows only from its highest stalk node and in light of 8 or more; bone
  // meal is bound by neither.
  if (!bone_meal && (is_bamboo(node_name(pos.above())) || light_at(pos).value_or(0) < least_light)) return false;
  const kyr_util::Traced ground = kyr_util::trace_nodes(pos, -1, bamboo_index, most_height - 1);
  if (!ground.pos) return false;
  const Pos shoot = ground.pos->above();
  const int height = full_height(shoot);
  const kyr_util::Traced tip = kyr_util::trace_nodes(shoot, 1, bamboo_index, height - 1);
  if (!tip.pos) return false;
  const int more = bone_meal && grows_double(pos) ? 2 : 1;
  for (int i = 0; i < more; ++i) {
    const Pos next = tip.pos->above(i);
    // Something in the way ends the growth; the result is still true if the first of two nodes was
    // set.
    if (node_name(next) != "air") return i > 0;
    // With a height of 12 and 11 stalk nodes standing, 11 + 0 + 1 is 12, so this node becomes the
    // leafy top and nothing is set above it.
    const bool complete = tip.steps + i + 1 == height;
    set_node(next, {complete ? endcap : node_name(shoot)});
    if (complete) break;
  }
  return true;
}

void break_orphaned(Pos pos) {
  const Name ground = node_name(pos.below());
  // Unloaded ground (ignore) counts as ground, or stalks at the edge of the loaded world would
  // break.
  if (ground == "ignore" || is_dirt(ground) || is_bamboo(ground) || !is_bamboo(node_name(pos))) return;
  bring_down(pos, bamboo);
}

void load_growth() {
  register_periodic({
      .label = "Bamboo growth",
      .nodes = {bamboo_index, std::size(bamboo_index)},
      .interval = 40,
      .chance = 5,
      .action = live,
  });
  on_dig.add([](Pos dug) { break_orphaned(dug.above()); });
}

}  // namespace tarnwick::kyr_bamboo
