// ways.cpp: from the door of a building on a slope into the open.
#include "engine/mapgen/mapgen.h"
#include "engine/server/play.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

constexpr int farthest = 24;
constexpr Pos above_and_beside[] = {{0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

// Land that isn't there yet may hold anything.
bool is_solid(Pos pos) { return !find_node(pos) || def_at(pos).walkable; }

bool is_liquid(Pos pos) { return def_at(pos).liquid != Liquid::none; }

bool is_wild_leaf(Pos leaf) { return !has_meta(leaf) || !meta(leaf).whole("player_leaves"); }

// The wall of a log cabin, or the edge of a field.
bool is_log_wall(Pos log) {
  const Name wood = node_name(log);
  return std::ranges::any_of(std::array{Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}}, [&](Pos side) {
    return node_name(log + side) == wood && node_name(log + side * 2) == wood;
  });
}

// At most two nodes thick, with a crown at its top.
bool is_wild_trunk(Pos trunk) {
  constexpr Pos one{1, 1, 1};
  const Name wood = node_name(trunk);
  if (is_log_wall(trunk)) return false;
  while (node_name(trunk) == wood) trunk = trunk.above();
  return std::ranges::any_of(find_nodes(trunk - one, trunk + one, {"group:leaves"}), is_wild_leaf);
}

struct Stairs {
  std::vector<Pos> steps;  // where the feet come
  bool lead_out = false;
};

class Way {
 public:
  Way(Pos doorway, Pos onward, Site site) : doorway_(doorway), onward_(onward), site_(site) {}

  void dig() {
    Stairs stairs = find();
    for (const auto& [spares_liquids, seeks_sky] : {std::pair{false, true}, {true, false}, {false, false}}) {
      if (stairs.lead_out) break;
      spares_liquids_ = spares_liquids;
      seeks_sky_ = seeks_sky;
      if (Stairs other = find(); other.lead_out || !seeks_sky) stairs = std::move(other);
    }
    Pos before = doorway_;
    for (const Pos feet : stairs.steps) {
      if (feet.y > before.y) {
        dig_dry(before.above(2));
        if (!carries(before.below())) lay(before.below());
      }
      dig_dry(feet.above());
      dig_dry(feet);
      before = feet;
    }
  }

  // Down to ground from which nobody would come up to the doorway, also at the edge of the earth on which it stands.
  // Where a cliff begins at that edge, they lead down along it, to the nearer side.
  void lay_steps() {
    Descent way = descend(doorway_, onward_, true);
    if (way.is_too_deep)
      for (const Pos aside : {Pos{onward_.z, 0, onward_.x}, Pos{-onward_.z, 0, -onward_.x}}) {
        Descent other = descend(way.edge, aside, false);
        const bool is_nearer = way.is_too_deep || other.steps.size() < way.steps.size();
        if (other.reaches_ground && is_nearer) way = {other.steps, way.edge, true, false};
      }
    if (way.is_too_deep) return;
    for (Pos step : way.steps)
      for (; !carries(step); step = step.below()) lay(step);
  }

 private:
  bool is_natures(Pos pos) const { return site_.comes_with_land && is_new_land(pos); }

  struct Descent {
    std::vector<Pos> steps;  // below the feet
    Pos edge;                // where the feet are before the first one
    bool reaches_ground = false, is_too_deep = false;
  };
  Descent descend(Pos feet, Pos onward, bool clears_leaves) {
    constexpr int court = 12;
    Descent way{{}, feet};
    for (int i = 1; i <= court || !way.steps.empty(); ++i) {
      feet = feet + onward;
      for (const Pos at : {feet, feet.above()})
        if (clears_leaves && def_at(at).groups["leaves"]) dig_free(at);
      if (is_solid(feet)) return way;
      way.is_too_deep = i > farthest || std::ssize(way.steps) > deepest_steps;
      if (way.is_too_deep) return way;
      if (!carries(feet.below())) feet = feet.below();
      way.reaches_ground = carries(feet.below()) && !way.steps.empty();
      if (way.reaches_ground) return way;
      if (!carries(feet.below())) way.steps.push_back(feet.below());
      else way.edge = feet;
    }
    return way;
  }

  // Where players may have been, what rises above the ground is theirs, and so is what they have furnished. In the
  // other dimensions all is ground.
  bool is_somebodys(Pos pos) const {
    const Groups& groups = def_at(pos).groups;
    if (groups["tree"] && is_log_wall(pos)) return true;
    if (is_natures(pos)) return false;
    if (groups["leaves"]) return !is_wild_leaf(pos);
    if (groups["tree"]) return !is_wild_trunk(pos);
    const int ground = std::max(site_.ground, spawn_height(pos.x, pos.z).value_or(site_.ground));
    return (pos.y >= ground && !groups["top_snow"]) || is_set_up(pos);
  }

  bool is_kept_dry(Pos pos) const {
    return spares_liquids_ && std::ranges::any_of(above_and_beside, [&](Pos side) {
      return is_liquid(pos + side) && !is_natures(pos + side);
    });
  }

  bool gives_way(Pos pos) const {
    if (!is_solid(pos)) return true;
    const ItemDef& def = def_at(pos);
    const bool is_wall =
        def.on_rightclick || (!def.ground_content && !def.groups["tree"] && !def.groups["leaves"]);  // or furniture
    return !is_wall && !is_somebodys(pos) && !is_kept_dry(pos);
  }

  // It is felled. A way up onto it would end in its crown.
  bool is_tree_in_the_way(Pos pos) const {
    const Groups& groups = def_at(pos).groups;
    return (groups["tree"] || groups["leaves"]) && gives_way(pos);
  }

  // Players keep their ponds and swim to the door.
  bool carries(Pos pos) const { return is_solid(pos) || (def_at(pos).groups["water"] && !is_natures(pos)); }

  // What somebody has put there lies on the ground then.
  void clear(Pos pos) {
    if (is_natures(pos) || def_at(pos).groups["leaves"]) set_node(pos, {"air"});
    else clear_place(pos);
  }

  void lay(Pos step) {
    clear(step);
    set_node(step, wall_);
  }

  void dig_free(Pos pos) {
    if (!is_solid(pos) || !gives_way(pos)) return;
    if (def_at(pos).groups["tree"]) fell_trees(pos, pos);
    clear(pos);
    for (Pos above = pos.above(); def_at(above).groups["falling_node"] || def_at(above).groups["attached_node"];
         above = above.above())
      clear(above);
  }

  // Nothing runs in from a lake beside it.
  void dig_dry(Pos pos) {
    if (!is_solid(pos)) return;
    dig_free(pos);
    for (const Pos side : above_and_beside)
      if (!is_solid(pos) && is_liquid(pos + side)) set_node(pos + side, wall_);
  }

  bool is_under_roof(Pos feet) const {
    return std::ranges::any_of(std::array{2, 3}, [&](int up) {
      const ItemDef& def = def_at(feet.above(up));
      return def.walkable && !def.ground_content && !def.groups["tree"] && !def.groups["leaves"];
    });
  }

  // Caves that open beside a house lead nowhere.
  bool is_in_cave(Pos feet) const {
    for (int up = 2; up <= farthest; ++up)
      if (const Pos roof = feet.above(up); is_solid(roof) && gives_way(roof) && !is_tree_in_the_way(roof)) return true;
    return false;
  }

  // Straight on, a step higher with each node but the first `level` ones. A court before the door isn't the open yet,
  // nor is a hole between the vines at its wall, and none lead into a lake.
  Stairs stairs_from(Pos feet, Pos onward, int level, int nearest) const {
    Stairs stairs;
    bool digs = false;
    for (int i = 1; i <= farthest; ++i) {
      const bool climbs = i > level && is_solid(feet + onward) && !is_tree_in_the_way(feet + onward);
      const Pos next = feet + onward + Pos{0, climbs, 0};
      if (is_liquid(next) || is_liquid(next.above())) break;
      const bool was_open = !is_solid(next) && !is_solid(next.above()) && !(climbs && is_solid(feet.above(2)));
      const bool is_pit = !nearest && is_solid(next + onward) && is_solid(next.above() + onward);
      stairs.lead_out =
          was_open && !is_pit && !is_under_roof(next) && !(seeks_sky_ && is_in_cave(next)) &&
          ((nearest ? i >= nearest : digs) || !is_solid(next.below()));
      if (stairs.lead_out || !find_node(next) || (climbs && !gives_way(feet.above(2))) || !gives_way(next.above()) ||
          !gives_way(next))
        break;
      digs = digs || !was_open;
      stairs.steps.push_back(next);
      feet = next;
    }
    return stairs;
  }

  Stairs find() const {
    constexpr int nearest = 4, deepest_porch = 8;
    const Pos first = doorway_ + onward_;
    Stairs stairs = stairs_from(doorway_, onward_, 1, nearest);
    // Below a steep slope the way out leads along the wall, and under the roof of a porch nobody climbs yet.
    for (int level = 0; !stairs.lead_out && level <= deepest_porch; ++level) {
      if (level > 0) stairs = stairs_from(doorway_, onward_, level + 1, nearest);
      std::vector<Pos> porch;
      for (Pos from = first; gives_way(from) && gives_way(from.above()); from = from + onward_) {
        if (from != first && (is_solid(from) || !is_under_roof(from))) break;
        porch.push_back(from);
        for (const Pos aside : {Pos{onward_.z, 0, onward_.x}, Pos{-onward_.z, 0, -onward_.x}}) {
          Stairs others = stairs_from(from, aside, level, 0);
          if (!others.lead_out || (stairs.lead_out && stairs.steps.size() <= others.steps.size() + porch.size()))
            continue;
          others.steps.insert(others.steps.begin(), porch.begin(), porch.end());
          stairs = std::move(others);
        }
      }
    }
    // In the Nether there is no open sky, but another cave.
    if (!stairs.lead_out) {
      Stairs tunnel = stairs_from(doorway_, onward_, farthest, nearest);
      if (tunnel.lead_out) stairs = std::move(tunnel);
    }
    return stairs;
  }

  Pos doorway_, onward_;
  Site site_;
  Node wall_{node_name(doorway_.below())};
  bool spares_liquids_ = true, seeks_sky_ = true;
};

}  // namespace

void clear_way(Pos doorway, Pos onward, Site site) {
  emerge(doorway.below(deepest_steps), doorway + onward * farthest + Pos{0, farthest, 0},
      [=](Pos, Emerged, int remaining) {
        if (remaining) return;
        Way way(doorway, onward, site);
        way.dig();
        way.lay_steps();
      });
}

}  // namespace tarnwick::kyr_structures
