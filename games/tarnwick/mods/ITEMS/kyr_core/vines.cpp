// vines.cpp: what vines hold on to, how they creep along their walls, and how they fall.
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

constexpr int crowded = 5;  // with so many vines around, none is added but by hanging down

Pos wall_of(const Node& vine) { return node_at(wall_direction(vine.byte)); }

bool is_crowded(Pos pos) { return count_nodes(pos - Pos{4, 1, 4}, pos + Pos{4, 1, 4}, {"kyr_core:vine"}) >= crowded; }

// It goes on where its wall goes on; around no corner.
void creep(Pos pos, const Node& vine, Pos direction) {
  const Pos wall = wall_of(vine), to = pos + direction;
  if (direction == wall || is_crowded(pos)) return;
  if (node_name(to) == "air" && supports_vines(get_node(to + wall).name)) add_node(to, {vine.name, vine.byte});
}

void grow(Pos pos, const Node& vine) {
  if (!check_vines_supported(pos, vine)) return decay_vine(pos, vine);
  constexpr Pos directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}};
  const Pos direction = directions[random_int(1, 6) - 1];
  if (direction.y && one_in(2)) return;
  if (direction.y >= 0) return creep(pos, vine, direction);
  if (node_name(pos.below()) == "air") add_node(pos.below(), {vine.name, vine.byte});
}

// Out of a thin layer at its wall.
void scatter_pieces(Pos pos, const Node& vine) {
  const Vec wall = wall_of(vine);
  if (wall.y != 0) return;
  const Vec along{std::abs(wall.z), 0, std::abs(wall.x)}, deep{std::abs(wall.x), 0, std::abs(wall.z)};
  const Vec middle = Vec(pos) + wall * 0.425, half = along * 0.5 + deep * 0.025 + Vec{0, 0.4, 0};
  add_spawner({
      .pos = {middle - half, middle + half},
      .velocity = {{-0.2, -0.2, -0.2}, {0.2, 0.1, 0.2}},
      .acceleration = Vec{0, -9.81, 0},
      .life = {0.1, 0.5},
      .size = {0.5, 1.0},
      .amount = static_cast<double>(random_int(8, 16)),
      .seconds = 0.1,
      .collides = true,
      .node = vine.name,
  });
}

}  // namespace

bool supports_vines(Name node) {
  const ItemDef* def = find_item(node);
  return def && def->walkable && def->node_box.kind == Boxes::regular && def->collision_box.kind == Boxes::regular;
}

// What isn't loaded holds it.
bool check_vines_supported(Pos pos, const Node& vine) {
  const Pos wall = wall_of(vine);
  const Name support = get_node(pos + wall).name;
  if (support == "ignore" || supports_vines(support)) return true;
  const Node above = get_node(pos.above());
  return wall.y == 0 && (above.name == "ignore" || (above.name == "kyr_core:vine" && above.byte == vine.byte));
}

void decay_vine(Pos pos, const Node& vine) {
  remove_node(pos);
  scatter_pieces(pos, vine);
  check_falling_around(pos);
}

void load_vines() {
  register_periodic(
      PeriodicAction{.label = "Vine growth", .nodes = {"kyr_core:vine"}, .interval = 47, .chance = 4, .action = grow});
  // Often and by few at a time, so that a large field of vines doesn't come down at once.
  register_periodic(PeriodicAction{
      .label = "Vines decay",
      .nodes = {"kyr_core:vine"},
      .neighbours = {"air"},
      .interval = 4,
      .chance = 8,
      .action =
          [](Pos pos, const Node& vine) {
            if (!check_vines_supported(pos, vine)) decay_vine(pos, vine);
          },
  });
}

}  // namespace tarnwick::kyr_core
