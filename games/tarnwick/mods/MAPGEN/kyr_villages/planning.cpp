// planning.cpp: where each building of a village goes, on rings around its tower, and the ground that it gets.
#include "engine/mapgen/chunk_buffer.h"
#include "engine/mapgen/mapgen.h"
#include "engine/world/later_light.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_util/kyr_util.h"
#include "kyr_villages/kyr_villages.h"

namespace tarnwick::settlements {
namespace {

// Measures new land, finds a spot for the tower and plans the other buildings before any node is
// changed. create_site_plan hands the tower's place to a Planner, which walks round it in growing
// rings and asks find_place at each point. find_place answers as if the pits were already closed,
// so the planned heights hold only once close_pits has run. All draws come from one Random in
// turn, so one draw more or less shifts those after it.
constexpr Name surface_mat[] = {"kyr_core:dirt_with_grass", "kyr_core:dirt_with_grass_snow", "kyr_core:podzol",
    "kyr_core:sand", "kyr_core:redsand", "kyr_core:snow"};
constexpr int max_height_difference = 56, unfit = max_height_difference + 1, farthest = 31000;
constexpr int rows_from = 20, rows_to = 59, columns_to = 60;
constexpr int most_tries = 200, rings = 20, degrees = 15;

bool is_free_above(Name above) {
  for (const char* word : {"air", "fern", "flower", "bush", "tree", "grass", "snow"})
    if (contains(above.text(), word)) return true;
  return false;
}

Turn draw_turn(Random& random) { return static_cast<Turn>(random.next(1, 4) - 1); }

void debug(const std::string& text) { log_verbose("[kyr_villages] ", text); }

std::vector<const Building*> shuffled(Random& random) {
  std::vector<const Building*> all;
  for (const Building& building : schematic_table) all.push_back(&building);
  for (std::size_t i = all.size(); i-- > 0;)
    std::swap(all[i], all[static_cast<std::size_t>(random.next(1, std::ssize(all))) - 1]);
  return all;
}

// A cave that comes to the surface, and closes with the village. Elsewhere than in new land it may be somebody's mine.
struct Pit {
  Pos top, floor;  // the ground that is missing there, and what lies open instead
  const Biome* biome;
};
constexpr int thickness = 4;  // of the ground above a cave

// Ponds and buildings stay open. Over water far below, as in any cave, there is room for the ground.
std::optional<Pit> find_pit(int x, int z) {
  const auto feet = spawn_height(x, z);
  const Pos top{x, feet.value_or(0) - 1, z};
  if (!feet || !kyr_structures::is_new_land(top)) return {};
  Pos floor = top;
  while (node_name(floor) == "air") floor = floor.below();
  const ItemDef& def = def_at(floor);
  // With top at 10, a liquid at 6 or higher stays open and one at 5 is covered. Any other floor
  // keeps the pit open unless it is ground_content.
  const bool stays = def.liquid != Liquid::none ? floor.y >= top.y - thickness : !def.ground_content;
  const Biome* biome = floor != top && !stays ? biome_here(top) : nullptr;
  if (!biome || biome->top.empty()) return {};
  return Pit{top, floor, biome};
}

void close_pit(const Pit& pit) {
  const auto& [top, floor, biome] = pit;
  // The cave further down may stay hollow, and a filler that falls would drop into it, so stone
  // takes its place.
  const bool holds = !biome->filler.empty() && !item_def(biome->filler).groups["falling_node"];
  // With top at 10 and floor at 3 this is max(3, 6) + 1 = 7: nodes 7 to 9 are filled, 10 becomes
  // the top, and the cave below 7 stays. With floor at 9 it is top itself, and the loop does
  // nothing.
  const Pos bottom{top.x, std::max(floor.y, top.y - thickness) + 1, top.z};
  for (Pos pos = bottom; pos != top; pos = pos.above())
    swap_node(pos, {holds ? biome->filler : Name("kyr_core:stone")});
  const bool has_color = item_def(biome->top).groups["grass_palette"];
  swap_node(top, {biome->top, has_color ? kyr_util::get_palette_indexes_from_pos(top).grass : 0});
  if (!biome->dust.empty() && node_name(top.above()) == "air") swap_node(top.above(), {biome->dust});
  kyr_structures::free_everybody(bottom.below(), top, bottom.y - 1);
}

// Where a building comes: on the ground that will be there when the pits are closed.
std::optional<Surface> find_place(Pos pos) {
  const auto surface = find_surface(pos, true);
  const auto pit = find_pit(pos.x, pos.z);
  if (!pit) return surface;
  const Name snow = pit->biome->dust;
  // close_pit lays the dust on the new top, so the surface is then one node higher.
  return snow.empty() ? Surface{pit->top, pit->biome->top} : Surface{pit->top.above(), snow};
}

// What somebody has set down on the land, before they have a door, a bed or a chest. Below it old mines hold the same.
bool is_handmade(Pos pos) {
  const ItemDef& def = def_at(pos);
  return def.name == "kyr_crafting_table:crafting_table" || def.name == "kyr_core:cobble" || def.groups["wood"] ||
         def.groups["fence"] || def.groups["torch"];
}

// Somebody lives there already, also on the slope below it, or has just come through a portal. That stands within its
// frame.
bool is_settled(Pos pos) {
  constexpr Pos low{-1, -foundation_depth, -1}, high{13, 15, 13};
  for (int y = low.y; y <= high.y; ++y)
    for (int x = low.x; x <= high.x; ++x)
      for (int z = low.z; z <= high.z; ++z)
        if (is_set_up(pos + Pos{x, y, z}) || (y >= 0 && is_handmade(pos + Pos{x, y, z}))) return true;
  return false;
}

// In the middle of the land, or beside whoever lives there.
std::optional<Surface> find_tower_place(Pos centre) {
  constexpr int aside = 18;
  const auto middle = find_place(centre);
  if (!middle || !is_settled(middle->pos)) return middle;
  for (const Pos side : {Pos{aside, 0, 0}, {-aside, 0, 0}, {0, 0, aside}, {0, 0, -aside}})
    if (const auto surface = find_place(centre + side); surface && !is_settled(surface->pos)) return surface;
  return {};
}

class Planner {
 public:
  explicit Planner(Random& random) : random_(random), count_(initialize_settlement_info(random)) {}

  void surround(const Surface& tower) {
    plan.push_back({tower.pos, &schematic_table[0], draw_turn(random_), tower.node});
    // Each ring lies 2 to 5 nodes outside the last. From a radius of 14, the twentieth is at most
    // 14 + 19 * 5 = 109 from the tower.
    int radius = schematic_table[0].hsize;
    for (int ring = 0; ring < rings; ++ring) {
      build_ring(tower.pos, radius);
      if (count_.built == count_.wanted) break;
      radius += static_cast<int>(random_.next(2, 5));
    }
    debug(cat("really ", count_.built));
  }
  Plan plan{};

 private:
  void build_ring(Pos middle, int radius) {
    for (int angle = 0; angle <= 360; angle += degrees) {
      const double a = angle * M_PI / 180;
      // Starts 50 nodes above the tower. From air there, the 200 tries of find_surface reach down
      // to 149 nodes below the tower.
      const Pos point = node_at(Vec(middle) + Vec{radius * std::cos(a), 50, radius * std::sin(a)});
      const auto surface = find_place(point);
      // One point without a surface ends this ring; surround goes on with the next.
      if (!surface) return;
      add_building(*surface);
      if (count_.built == count_.wanted) return;
    }
  }

  void add_building(const Surface& surface) {
    const std::vector<const Building*> kinds = shuffled(random_);
    for (auto kind = kinds.rbegin(); kind != kinds.rend(); ++kind) {
      int& alike = count_.buildings[*kind];
      // With 20 wanted and a max_num of 0.08 the limit is 1.6: the first and the second pass, the
      // third finds alike at 2 and is refused. A max_num of 0 refuses the kind from the start.
      if (alike >= (*kind)->max_num * count_.wanted || !check_distance(plan, surface.pos, (*kind)->hsize)) continue;
      // The answer does not depend on the kind, so no other kind is tried here. It comes after the
      // cheaper tests because it may look at thousands of nodes.
      if (is_settled(surface.pos)) return;
      ++alike;
      ++count_.built;
      return plan.push_back({surface.pos, *kind, draw_turn(random_), surface.node});
    }
  }

  Random& random_;
  Count count_;
};

}  // namespace

// Looks at rows 20 to 59 and columns 20 to 60, or up to the end of a smaller chunk. If that leaves
// none, difference is -31000 - 31000 = -62000, which counts as unfit, like flat land with 0 or 1.
int evaluate_heightmap() {
  const std::vector<int>& heights = chunk_heights();
  if (heights.empty()) {
    log_action("No heightmap. That should not happen");
    return unfit;
  }
  const int side = chunk_side();
  int lowest = farthest, highest = -farthest;
  for (int z = rows_from; z <= std::min(rows_to, side - 1); ++z)
    for (int x = rows_from; x <= std::min(columns_to, side - 1); ++x) {
      const int height = heights[static_cast<std::size_t>(z * side + x)];
      if (std::abs(height) >= farthest) return unfit;
      lowest = std::min(lowest, height);
      highest = std::max(highest, height);
    }
  const int difference = highest - lowest;
  if (difference <= 1) return unfit;
  debug(cat("heightdiff ", difference));
  return difference;
}

// Only how a search ends is told: its steps would fill the whole log.
std::optional<Surface> find_surface(Pos pos, bool wait) {
  Node node = kyr_vars::get_node(pos, wait);
  // The first node fixes the direction for the whole search: down from air or ignore, else up. On
  // the way it passes through every node that is not an accepted surface, solid ones too.
  const int step = node.name == "air" || node.name == "ignore" ? -1 : 1;
  for (int tries = 0; tries < most_tries; ++tries) {
    if (std::ranges::count(surface_mat, node.name)) {
      const Name above = kyr_vars::get_node(pos.above()).name, below = kyr_vars::get_node(pos.below()).name;
      // Keeps snow on a crown from being taken for ground.
      const bool on_leaves = group(below, "leaves") || contains(below.text(), "leaves");
      if (is_free_above(above) && !on_leaves) return Surface{pos, node.name};
    }
    pos.y += step;
    if (pos.y < 0) {
      debug(cat("find_surface4: y<0 at ", pos));
      return {};
    }
    node = kyr_vars::get_node(pos, wait);
  }
  debug(cat("find_surface5: cnt_max overflow at ", pos));
  return {};
}

// The count starts at 1 because surround adds the tower without counting it.
Count initialize_settlement_info(Random& random) {
  const int wanted = static_cast<int>(random.next(10, 25));
  debug(cat("Village ", wanted));
  return {{}, wanted, 1};
}

// Only the horizontal distance matters, and the larger of both sizes decides: with sizes 13 and
// 10, 12 nodes apart is refused and 13 will do.
bool check_distance(const Plan& plan, Pos pos, int size) {
  return std::ranges::none_of(plan, [&](const Planned& other) {
    const double away = std::hypot(pos.x - other.pos.x, pos.z - other.pos.z);
    return away < size || away < other.building->hsize;
  });
}

// A few nodes of earth on stone, or all of the material that suits the ground.
void ground(Pos pos, Random& random, Name platform_material) {
  bool stone = false;
  for (int k = 1; k <= foundation_depth; ++k) {
    // At k = 1 and 2 it is earth for sure, 3 and 4 depend on the draw, and from 5 on it is stone.
    // Once set, stone stays, so no earth comes back below it. A given material takes no draws.
    if (platform_material.empty() && k > random.next(2, 4)) stone = true;
    swap_node(pos.below(k),
        {!platform_material.empty() ? platform_material
            : stone                 ? Name("kyr_core:stone")
                                    : Name("kyr_core:dirt")});
  }
}

Plan create_site_plan(Pos high, Pos low, Random& random) {
  // The shift rounds down also below zero: -80 and -1 give -41, where a division by 2 would give
  // -40. The search starts at the height of high.
  const Pos centre{(low.x + high.x) >> 1, high.y, (low.z + high.z) >> 1};
  const auto surface = find_tower_place(centre);
  if (!surface) {
    log_action("Cannot build village at: ", centre);
    return {};
  }
  log_action("Village built.");
  Planner planner(random);
  planner.surround(*surface);
  return planner.plan;
}

// plan must not be empty. An entry's pos is its lowest corner, so the widest building is added on
// the high side only: one at x = 100 gives 92 to 121.
Area area_of(const Plan& plan) {
  constexpr Pos yard{8, 16, 8}, widest_building{13, 0, 13};
  Area area{plan[0].pos, plan[0].pos};
  for (const Planned& entry : plan) {
    area.low = low_corner(area.low, entry.pos - yard);
    area.high = high_corner(area.high, entry.pos + widest_building + yard);
  }
  return area;
}

void close_pits(const Plan& plan) {
  const auto [from, to] = area_of(plan);
  emerge(from, to, [from = from, to = to](Pos, Emerged, int remaining) {
    if (remaining) return;
    const LaterLight later;
    for (int x = from.x; x <= to.x; ++x)
      for (int z = from.z; z <= to.z; ++z)
        if (const auto pit = find_pit(x, z)) close_pit(*pit);
  });
}

Pos far_corner(const Planned& entry) {
  const Building& kind = *entry.building;
  // A quarter turn swaps the sides: a building 12 wide and 8 deep then ends at x + 7 and z + 11.
  // The far corner still belongs to the building, hence the - 1 below.
  const bool across = entry.turn == Turn::by_90 || entry.turn == Turn::by_270;
  const int width = across ? kind.hdepth : kind.hwidth, depth = across ? kind.hwidth : kind.hdepth;
  return entry.pos + Pos{width - 1, 3 * kind.hheight, depth - 1};
}

void terraform(const Planned& entry, Random& random) {
  // An empty material makes ground lay earth on stone; only plain sand gets sandstone.
  const Name material = entry.surface == "kyr_core:sand" ? Name("kyr_core:sandstone") : Name();
  kyr_util::kyr_log(cat("Surface material: ", entry.surface), "[Village - Foundation]");
  kyr_util::kyr_log(cat("Foundation material: ", material.empty() ? Name("nil") : material), "[Village - Foundation]");
  const LaterLight later;
  // The foundation also cuts the trees further down a slope. Elsewhere they may be log cabins.
  const Pos lowest = kyr_structures::is_new_land(entry.pos) ? entry.pos.below(foundation_depth) : entry.pos.above();
  const Pos highest = far_corner(entry);
  kyr_structures::fell_trees(lowest, highest);
  for (int x = entry.pos.x; x <= highest.x; ++x)
    for (int z = entry.pos.z; z <= highest.z; ++z) {
      ground({x, entry.pos.y, z}, random, material);
      // Starts above the surface node, which neither this loop nor ground replaces.
      for (int y = entry.pos.y + 1; y <= highest.y; ++y)
        if (node_name({x, y, z}) != "air") swap_node({x, y, z}, {"air"});
    }
  kyr_structures::free_everybody(entry.pos.below(foundation_depth), highest, entry.pos.y);
}

}  // namespace tarnwick::settlements
