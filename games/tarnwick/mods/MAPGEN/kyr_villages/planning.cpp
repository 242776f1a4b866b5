// planning.cpp: where each building of a village goes, on rings around its tower, and the ground that it gets.
#include "kyr_init/kyr_vars.h"
#include "kyr_util/kyr_util.h"
#include "kyr_villages/parts.h"

namespace tarnwick::kyr_villages {
namespace {

constexpr Name surface_mat[] = {"kyr_core:dirt_with_grass", "kyr_core:dirt_with_grass_snow", "kyr_core:podzol", "kyr_core:sand", "kyr_core:redsand", "kyr_core:snow"};
constexpr int most_tries = 200, rings = 20, degrees = 15, foundation_depth = 20;

bool is_free_above(Name above) {
  for (const char* word : {"air", "fern", "flower", "bush", "tree", "grass", "snow"}) if (contains(above.text(), word)) return true;
  return false;
}

Turn draw_turn(Random& random) { return static_cast<Turn>(random.next(1, 4) - 1); }

bool check_distance(const Plan& plan, Pos pos, int size) {
  return std::ranges::none_of(plan, [&](const Planned& other) {
    const double away = std::hypot(pos.x - other.pos.x, pos.z - other.pos.z);
    return away < size || away < other.building->hsize;
  });
}

std::vector<const Building*> shuffled(Random& random) {
  std::vector<const Building*> all;
  for (const Building& building : buildings) all.push_back(&building);
  for (std::size_t i = all.size(); i-- > 0;) std::swap(all[i], all[static_cast<std::size_t>(random.next(1, std::ssize(all))) - 1]);
  return all;
}

class Planner {
 public:
  Planner(Pos centre, Random& random) : centre_(centre), random_(random), wanted_(static_cast<int>(random.next(10, 25))) { debug(cat("Village ", wanted_)); }

  void surround(const Surface& tower) {
    plan.push_back({tower.pos, &buildings[0], draw_turn(random_), tower.node});
    seen_.insert(kyr_vars::get_chunk_number(Vec(centre_)));
    int radius = buildings[0].hsize;
    for (int ring = 0; ring < rings; ++ring) {
      build_ring(tower.pos, radius);
      if (std::ssize(plan) == wanted_) break;
      radius += static_cast<int>(random_.next(2, 5));
    }
    debug(cat("really ", plan.size()));
  }
  Plan plan{};

 private:
  void build_ring(Pos middle, int radius) {
    for (int angle = 0; angle <= 360; angle += degrees) {
      const double a = angle * M_PI / 180;
      const Pos point{static_cast<int>(std::floor(middle.x + radius * std::cos(a) + 0.5)), middle.y + 50, static_cast<int>(std::floor(middle.z + radius * std::sin(a) + 0.5))};
      const auto surface = find_surface(point, seen_.insert(kyr_vars::get_chunk_number(Vec(point))).second);
      if (!surface) return;
      add_building(*surface);
      if (std::ssize(plan) == wanted_) return;
    }
  }

  void add_building(const Surface& surface) {
    const std::vector<const Building*> kinds = shuffled(random_);
    for (auto kind = kinds.rbegin(); kind != kinds.rend(); ++kind) {
      if (counts_[*kind] >= (*kind)->max_num * wanted_ || !check_distance(plan, surface.pos, (*kind)->hsize)) continue;
      ++counts_[*kind];
      return plan.push_back({surface.pos, *kind, draw_turn(random_), surface.node});
    }
  }

  Pos centre_;
  Random& random_;
  int wanted_;
  std::map<const Building*, int> counts_{};
  std::set<std::uint32_t> seen_{};
};

// A few nodes of earth on stone, or all of the material that suits the ground.
void ground(Pos pos, Random& random, Name platform_material) {
  bool stone = false;
  for (int k = 1; k <= foundation_depth; ++k) {
    if (platform_material.empty() && k > random.next(2, 4)) stone = true;
    swap_node(pos.below(k), {!platform_material.empty() ? platform_material : stone ? Name("kyr_core:stone") : Name("kyr_core:dirt")});
  }
}

}  // namespace

std::optional<Surface> find_surface(Pos pos, bool wait) {
  Node node = kyr_vars::get_node(pos, wait);
  const int step = node.name == "air" || node.name == "ignore" ? -1 : 1;
  for (int tries = 0; tries < most_tries; ++tries) {
    if (std::ranges::count(surface_mat, node.name)) {
      const Name above = kyr_vars::get_node(pos.above()).name, below = kyr_vars::get_node(pos.below()).name;
      if (is_free_above(above) && !group(below, "leaves") && !contains(below.text(), "leaves")) {
        debug(cat("find_surface success: ", node.name, " ", above));
        debug(cat("node below: ", below));
        debug(cat("node below leaves group: ", group(below, "leaves")));
        return Surface{pos, node.name};
      }
      debug("find_surface2: wrong surface+1");
    } else {
      debug(cat("find_surface3: wrong surface ", node.name, " at pos ", pos));
    }
    pos.y += step;
    if (pos.y < 0) return debug("find_surface4: y<0"), std::nullopt;
    node = kyr_vars::get_node(pos);
  }
  debug("find_surface5: cnt_max overflow");
  return {};
}

Plan create_site_plan(Pos low, Pos high, Random& random) {
  const Pos centre{(low.x + high.x) >> 1, high.y, (low.z + high.z) >> 1};
  const auto surface = find_surface(centre, true);
  if (!surface) {
    log_action("Cannot build village at: ", centre);
    return {};
  }
  log_action("Village built.");
  Planner planner(centre, random);
  planner.surround(*surface);
  return planner.plan;
}

void terraform(const Plan& plan, Random& random) {
  for (const Planned& entry : plan) {
    const bool across = entry.turn == Turn::by_90 || entry.turn == Turn::by_270;
    const int width = across ? entry.building->hdepth : entry.building->hwidth, depth = across ? entry.building->hwidth : entry.building->hdepth;
    const Name material = entry.surface == "kyr_core:sand" ? Name("kyr_core:sandstone") : Name();
    kyr_util::kyr_log(cat("Surface material: ", entry.surface), "[Village - Foundation]");
    kyr_util::kyr_log(cat("Foundation material: ", material.empty() ? Name("nil") : material), "[Village - Foundation]");
    for (int x = 0; x < width; ++x)
      for (int z = 0; z < depth; ++z) {
        const Pos column = entry.pos + Pos{x, 0, z};
        ground(column, random, material);
        for (int y = 1; y <= 3 * entry.building->hheight; ++y) if (node_name(column.above(y)) != "air") swap_node(column.above(y), {"air"});
      }
  }
}

}  // namespace tarnwick::kyr_villages
