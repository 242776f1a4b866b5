/*
 * Digs and furnishes a mineshaft node by node: the dirt room, corridor cubes, plank floors, rails,
 * chests, cobwebs and wooden supports. Most writes pass through SetNodeIfCanBuild, which refuses
 * nodes that mustn't be replaced and reports the others to on_place_node; Cube and Platform also
 * write directly where they have made their own checks. The random sources and the bounds of the
 * latest room are shared state, kept for each game. InitRandomizer has to run before anything is
 * dug, and DirtRoom before IsInDirtRoom is asked.
 */
#include "kyr_loot/kyr_loot.h"
#include "kyr_railcorridors/parts.h"

namespace tarnwick::kyr_railcorridors {
namespace {

struct State {
  Sources sources{0};
  Pos room_min{}, room_max{};
};
PerGame<State> state;

Noise web_noise(int seed, double spread) {
  return Noise({.spread = {spread, spread, spread}, .seed = seed, .octaves = 3, .persistence = 0.6});
}

// What stands there, unless nobody knows.
const ItemDef* known(Name node) { return node == "ignore" || node == "unknown" ? nullptr : find_item(node); }
const ItemDef* known_at(Pos pos) { return known(node_name(pos)); }
// A node that is "ignore" or unknown counts as not walkable, so it never serves as support.
bool is_walkable(Pos pos) {
  const ItemDef* def = known_at(pos);
  return def && def->walkable;
}
bool is_air(Pos pos) { return node_name(pos) == "air"; }
bool is_liquid(const ItemDef& def) { return def.liquid != Liquid::none; }
bool is_full_block(const ItemDef& def) { return def.walkable && def.node_box.kind == Boxes::regular; }

// Tells whether the node under this one may be changed. Attached nodes would lose their hold and
// liquids would run in; cobwebs pass even if their definition has a liquid type. An unknown node
// above means no.
bool may_lie_below(Name above) {
  const ItemDef* def = known(above);
  return def && !def->groups.has("attached_node") && (!is_liquid(*def) || above == nodes.cobweb);
}

// Rails, cobwebs and torches are judged by name before ground_content is looked at. What remains
// must be natural ground and not liquid, so a corridor can't dig away water or lava.
bool may_replace(Name node, bool rails) {
  const ItemDef* def = known(node);
  if (!def) return false;
  if (node == nodes.rail) return rails;  // caves may cut rails, but a corridor keeps those of the one that it leaves
  if (node == nodes.cobweb || node == nodes.torch_wall || node == nodes.torch_floor) return true;
  return def->ground_content && !is_liquid(*def);
}

}  // namespace

// Decoration and carts get sequences of their own, so that their draws don't shift those that
// shape the corridors. The noises don't depend on the seed given here, so neighbouring systems
// share the same web areas: broad ones from the spread of 500, small patches from that of 50.
Sources::Sources(std::int64_t seed)
    : pr(seed),
      pr_deco(seed + 25),
      pr_carts(seed - 654),
      webperlin_major(web_noise(934, 500)),
      webperlin_minor(web_noise(834, 50)) {}
Sources& sources() { return state->sources; }
void InitRandomizer(std::int64_t seed) { state->sources = Sources(seed); }

// The bounds include walls, floor and ceiling, and belong to the room dug last.
bool IsInDirtRoom(Pos pos) {
  const Pos min = state->room_min, max = state->room_max;
  return pos.x >= min.x && pos.x <= max.x && pos.y >= min.y && pos.y <= max.y && pos.z >= min.z && pos.z <= max.z;
}

// Radius and bounds include the shell. With radius 4 and height 5 the box is 9 wide and reaches
// from p.y to p.y + 6, which leaves 7 by 7 nodes of air in 5 layers. In a dirt_mode other than 1
// the walls and ceiling stay as they are, except for falling nodes overhead.
void DirtRoom(Pos p, int radius, int height, int dirt_mode, bool strewn_rails) {
  const Pos min = state->room_min = p - Pos{radius, 0, radius},
            max = state->room_max = p + Pos{radius, height + 1, radius};
  for (int x = min.x; x <= max.x; ++x)
    for (int z = min.z; z <= max.z; ++z)
      for (int y = max.y; y >= min.y; --y) {
        const Pos pos{x, y, z};
        if (x == min.x || x == max.x || z == min.z || z == max.z || y == min.y || y == max.y) {
          // Sand or gravel in the ceiling would drop into the room. As each column is worked from
          // the top, it has become dirt before the node below is dug out.
          const bool would_fall = y == max.y && group(get_node(pos), "falling_node") == 1;
          if (dirt_mode == 1 || y == min.y || would_fall) SetNodeIfCanBuild(pos, {nodes.dirt});
        } else {
          const bool rail = strewn_rails && y == min.y + 1 && draw(sources().pr_deco, 1, 3) == 2;
          if (!rail || !SetNodeIfCanBuild(pos, {nodes.rail})) SetNodeIfCanBuild(pos, {"air"});
        }
      }
}

// The one place where rails get recorded, through on_place_node. False means that nothing was
// changed, and callers use it to stop or to try something else.
bool SetNodeIfCanBuild(Pos pos, const Node& node, bool check_above, bool can_replace_rail) {
  if (check_above && !may_lie_below(node_name(pos.above()))) return false;
  if (!may_replace(node_name(pos), can_replace_rail)) return false;
  set_node(pos, node);
  on_place_node(pos, node);
  return true;
}

bool IsGround(Pos pos) {
  const ItemDef* def = known_at(pos);
  return def && def->ground_content && def->walkable && !is_liquid(*def);
}

// Asks about the node under a future rail. The rail would stand at pos.above(), so one at
// pos.above(2) would sit directly on top of it.
bool IsRailSurface(Pos pos) {
  const ItemDef* def = known_at(pos);
  return def && is_full_block(*def) && def->name != nodes.rail && node_name(pos.above(2)) != nodes.rail;
}

// Looks at the node below pos, which has to be natural ground that is either falling or not
// walkable. A gap with dirt beneath it is left alone, the same gap over stone gets a platform.
Floor NeedsPlatform(Pos pos) {
  const ItemDef* below = known_at(pos.below());
  const bool falls = below && below->groups["falling_node"] == 1;
  const bool is_open =
      below && !below->walkable && node_name(pos.below(2)) != nodes.dirt;  // dirt: the floor of the room
  return {below && below->ground_content && (is_open || falls), falls};
}

// Fills a cube of 2 * radius + 1 nodes a side and returns whether each node could be written. With
// replace_air_only, other nodes stay and make the result false. Otherwise, posts and planks of the
// given timber are cut by force, but only in the two middle planes, so that a corridor can cross
// an older one while the supports at its corners stay.
bool Cube(Pos p, int radius, const Node& node, bool replace_air_only, Timber timber) {
  const ItemDef* def = find_item(node.name);
  const bool solid = def && is_full_block(*def) && !is_liquid(*def);
  std::vector<Pos> beside_cut_planks;
  const auto write = [&](Pos pos, Name old) {
    if (replace_air_only) return old == "air" && SetNodeIfCanBuild(pos, node);
    const bool in_middle = pos.x == p.x || pos.z == p.z;
    if (!in_middle || (old != timber.post && old != timber.wood)) return SetNodeIfCanBuild(pos, node);
    if (old == timber.wood) {
      // Columns go from the top down, so the node above may just have been turned to air, and then
      // this plank stays. A plank in the top layer under stone is cut.
      if (!is_walkable(pos.above()) || node_name(pos.above()) == timber.wood) return false;
      if (node.name == "air")
        for (const Axis axis : {Axis::x, Axis::z})
          for (const bool negative : {false, true}) beside_cut_planks.push_back(pos + step(axis, negative));
    }
    set_node(pos, node);
    return true;
  };
  bool complete = true;
  for (int x = p.x - radius; x <= p.x + radius; ++x)
    for (int z = p.z - radius; z <= p.z + radius; ++z) {
      // What is attached to a node needs it, and liquids would flow in.
      const ItemDef* above = find_item(node_name({x, p.y + radius + 1, z}));
      bool is_needed = !above || above->groups["attached_node"] == 1 || is_liquid(*above);
      for (int y = p.y + radius; y >= p.y - radius; --y) {
        const Pos pos{x, y, z};
        const Name old = node_name(pos);
        // A node that is needed by the one above may only be swapped for a solid block. The test
        // uses what stood above before this pass, so the block under a torch stays even when the
        // torch has just been removed.
        if ((is_needed && !solid) || !write(pos, old)) complete = false;
        is_needed = group(old, "attached_node") == 1;
      }
    }
  // These torches may have hung on the planks just cut. They can lie one node outside the cube, so
  // the loop above doesn't reach them all.
  for (const Pos pos : beside_cut_planks)
    if (const Name torch = node_name(pos); torch == nodes.torch_wall || torch == nodes.torch_floor) set_node(pos, node);
  return complete;
}

// Lays the floor one node below p.y, only where NeedsPlatform asks for it. Falling ground becomes
// dirt, gaps get the given node.
void Platform(Pos p, int radius, Name node) {
  std::vector<Pos> open, falling;
  for (int z = p.z - radius; z <= p.z + radius; ++z)
    for (int x = p.x - radius; x <= p.x + radius; ++x) {
      const Pos pos{x, p.y, z};
      if (const Floor floor = NeedsPlatform(pos); floor.needs_platform)
        (floor.falls ? falling : open).push_back(pos.below());
    }
  set_nodes(open, {node});
  set_nodes(falling, {nodes.dirt});
}

// Damage is the chance of a gap in about percent: the draw has 101 values, so damage 10 leaves out
// 11 of 101 rails. Damage 0 takes no draw.
bool PlaceRail(Pos pos, int damage) {
  if (damage > 0 && draw(sources().pr, 0, 100) <= damage) return false;
  return SetNodeIfCanBuild(pos, {nodes.rail});
}

void PlaceChest(Pos pos, int facing) {
  // The chest has to stand before its inventory can be filled, and where it can't stand no loot is
  // drawn.
  if (!SetNodeIfCanBuild(pos, {nodes.chest, facing})) return;
  const std::vector<ItemStack> treasures = get_treasures(sources().pr);
  kyr_loot::fill_inventory(inventory(pos), "main", treasures, sources().pr);
}

// With needs_check, a web needs a walkable node beside, above or below it, or it would hang in the
// air.
bool TryPlaceCobweb(Pos pos, bool needs_check, Pos side_vector) {
  if (needs_check && !is_walkable(pos + side_vector) && !is_walkable(pos.above()) && !is_walkable(pos.below()))
    return false;
  return SetNodeIfCanBuild(pos, {nodes.cobweb});
}

void WoodBulk(Pos pos, int height, Name wood) {
  for (int y = 0; y < height; ++y)
    for (const Pos corner : {Pos{1, y, 1}, Pos{-1, y, 1}, Pos{1, y, -1}, Pos{-1, y, -1}})
      SetNodeIfCanBuild(pos + corner, {wood}, false, true);
}

// Here p is the middle of the corridor, so the ceiling is at p.above(2) and the floor at
// p.below(2). Each side gets two posts with a plank on top, and a third plank joins them only when
// both sides stand.
void WoodSupport(Pos p, Timber timber, bool torches, Axis axis) {
  const Pos sides[] = {p + step(other(axis)), p - step(other(axis))};
  if (is_air(sides[0].above(2)) && is_air(sides[1].above(2)) && is_air(p.above(2))) {  // nothing to hold up
    if (!torches) return;
    for (const Pos side : sides)
      SetNodeIfCanBuild(side.below(is_walkable(side.below(2)) ? 1 : 2), {nodes.torch_floor, 1}, true);
    return;
  }
  const auto hold = [&](Pos side) {
    return SetNodeIfCanBuild(side.below(), {timber.post}) && SetNodeIfCanBuild(side, {timber.post}) &&
           SetNodeIfCanBuild(side.above(), {timber.wood}, false, true);
  };
  const bool holds[] = {hold(sides[0]), hold(sides[1])};
  const bool has_plank = holds[0] && holds[1] && SetNodeIfCanBuild(p.above(), {timber.wood});
  // Where the middle of the floor is open, the posts reach one node further down.
  if (is_air(p.below(2)))
    for (int i : {0, 1})
      if (holds[i]) SetNodeIfCanBuild(sides[i].below(2), {timber.post});
  if (!torches || !has_plank) return;
  for (const bool behind : {false, true}) {
    const Pos along = step(axis, behind);
    // A torch on each face of the middle plank, turned back towards the plank that carries it.
    SetNodeIfCanBuild(p.above() + along, {nodes.torch_wall, direction_wall(Vec(-along))}, true);
  }
}

}  // namespace tarnwick::kyr_railcorridors
