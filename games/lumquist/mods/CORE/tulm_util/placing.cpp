// Where items may be placed, what stands around a node, and how nodes turn.
#include "engine/server/placed_row.h"
#include "player_info/player_info.h"
#include "tulm_util/parts.h"

namespace lumquist::tulm_util {
namespace {

constexpr Pos up{0, 1, 0}, down{0, -1, 0}, east{1, 0, 0}, west{-1, 0, 0}, north{0, 0, 1}, south{0, 0, -1};

// An empty list of groups allows nothing.
bool is_on_any(const Pointed& pointed, const List<Name>& groups) {
  const Node below = get_node(pointed.above.below());
  return std::any_of(groups.begin(), groups.end(), [&](Name name) { return group(below, name) != 0; });
}

// Notes who has tried it.
bool is_forbidden(Pos pos, Object placer) {
  if (!is_protected(pos, placer.name())) return false;
  record_violation(pos, placer.name());
  return true;
}

// Where somebody looks, as a facing from 0 to 3.
int look_facing(Object placer) {
  const Player player(placer);
  // A placer that isn't a player is judged by its yaw.
  return placed_facing(player ? player.look_dir() : yaw_direction(placer.yaw()));
}

// The node in the result is the last match in the order of directions, so has_adjacent prefers
// south and has_vertically prefers up. A group matches with any rating but 0.
Neighbours count_around(Pos pos, Name name_or_group, std::initializer_list<Pos> directions) {
  Neighbours found;
  for (const Pos to : directions) {
    const Node node = get_node(pos + to);
    if (node.name != name_or_group && !group(node, name_or_group)) continue;
    ++found.count;
    found.node = node;
  }
  return found;
}

}  // namespace

ItemStack only_place_above(ItemStack stack, Object placer, const Pointed& pointed, const List<Name>& groups) {
  return is_on_any(pointed, groups) ? place_item(stack, placer, pointed, {}).stack : stack;
}

ItemStack only_place_above_buildable_to(
    ItemStack stack, Object placer, const Pointed& pointed, const List<Name>& groups) {
  const ItemDef* const there = find_item(node_name(pointed.above));
  // A node without a definition counts as free.
  if ((there && !there->buildable_to) || !is_on_any(pointed, groups)) return stack;
  // Asked last, so that a violation is recorded only if nothing else stood in the way.
  if (is_forbidden(pointed.above, placer)) return stack;
  dig_at(pointed.above);
  set_node(pointed.above, {stack.name});
  stack.take();
  return stack;
}

// The answer is empty, and no handler runs, if player_info has nothing on the placer, if the
// player sneaks, or if the node has no on_rightclick.
Answer try_to_rightclick_node(ItemStack& stack, Object placer, const Pointed& pointed) {
  const Node node = get_node(pointed.under);
  const ItemDef& def = item_def(node);
  if (!player_info::get(placer) || Player(placer).holds(Key::sneak) || !def.on_rightclick) return {};
  return def.on_rightclick(pointed.under, node, placer, stack, pointed);
}

bool has_pointable_node_at(Vec pos) { return !cast_ray(pos, pos, false, false).empty(); }
void dig_not_under_pointable(Pos pos) {
  // A node reaches 0.5 from its middle, so 0.51 lies just inside the one above.
  if (!has_pointable_node_at(pos + Vec{0, 0.51, 0})) dig_at(pos);
}
void dig_not_above_pointable(Pos pos) {
  if (!has_pointable_node_at(pos - Vec{0, 0.51, 0})) dig_at(pos);
}

Neighbours has_adjacent(Pos pos, Name what) { return count_around(pos, what, {down, up, east, west, north, south}); }
Neighbours has_to_side(Pos pos, Name what) { return count_around(pos, what, {east, west, north, south}); }
Neighbours has_vertically(Pos pos, Name what) { return count_around(pos, what, {down, up}); }

// Only the six unit directions have a code; a diagonal or a zero offset gives nothing.
std::optional<int> node_dirs(Pos direction) {
  constexpr std::pair<Pos, int> codes[] = {{east, 13}, {south, 10}, {north, 4}, {west, 19}, {up, 0}, {down, 20}};
  for (const auto& [to, code] : codes)
    if (to == direction) return code;
  return {};
}

// Keeps the longest axis at its length. In a tie y loses and z wins over x: {2, 2, 1} gives {2, 0,
// 0}, and {1, 0, -1} gives {0, 0, -1}.
Vec get_face_dir_vector(Vec v) {
  const double x = std::abs(v.x), y = std::abs(v.y), z = std::abs(v.z);
  if (y > x && y > z) return {0, v.y, 0};
  return x > z ? Vec{v.x, 0, 0} : Vec{0, 0, v.z};
}

ItemStack rotate_and_place_from(
    Pos pos, Object placer, const ItemStack& stack, const Pointed&, const RotateFlags& flags) {
  // The sum stays from 0 to 23 even with a negative offset: facing 0 with -1 gives 23.
  if (placer) swap_node(pos, {node_name(pos), floored_mod(look_facing(placer) + flags.offset, 24)});
  return stack;
}

// The node must already stand at pos, since its name is read from there. On a floor, with facing 1
// and no flags set, the code goes from 20 to 21 and is flipped to 1; under a ceiling it goes from
// 0 to 1 and then to 21.
ItemStack rotate_and_place_against(
    Pos pos, Object placer, const ItemStack& stack, const Pointed& pointed, const RotateFlags& flags) {
  if (!placer) return stack;
  const Name name = node_name(pos);
  const Node against = get_node(pointed.under);
  int code = against.byte;
  // Against a node of the same name, copy_same_node takes over its byte, with neither yaw nor
  // flip.
  if (!flags.copy_same_node || against.name != name) {
    code = node_dirs(pointed.under - pointed.above).value_or(0);
    // Only floors and ceilings turn the node with the placer; on a wall the direction alone
    // decides.
    if (!flags.no_yaw && (code == 0 || code == 20))
      code = floored_mod(code + floored_mod(look_facing(placer) + flags.offset, 4) + flags.force_offset, 24);
    // Swaps the codes in blocks of four: 0-3 with 20-23, 4-7 with 8-11, 12-15 with 16-19.
    if (!flags.vflip) code = (code + (code / 4 % 2 == 0 ? 20 : 4)) % 24;
  }
  set_node(pos, {name, code});
  return stack;
}

ItemStack rotate_and_place_stair(
    ItemStack stack, Object placer, const Pointed& pointed, std::optional<RotateFlags> flags) {
  if (pointed.kind != Pointed::node || !def_at(pointed.above).buildable_to) return stack;
  const Player player(placer);
  const Vec eye = placer.pos() + Vec{0, placer.properties().eye_height, 0};
  const Vec look = player ? player.look_dir() : yaw_direction(placer.yaw());
  // Cast anew because the exact height of the hit is needed. What this ray meets, not pointed,
  // decides where the stair goes.
  const std::vector<Hit> hits = cast_ray(eye, eye + look * 4, false, false);
  if (hits.empty()) return stack;
  const double y = hits[0].point.y;
  // The height within one unit decides: 2.7 gives 20 and 2.2 gives 0, while -0.3 counts as 0.7 and
  // gives 20.
  int code = y == 0 || floored_mod(y, 1.0) >= 0.5 ? 20 : 0;
  // Without flags the stair isn't turned to the placer.
  if (flags && !flags->no_yaw) code += look_facing(placer);
  const Pointed& met = hits[0].what;
  if (is_forbidden(met.above, placer)) return stack;
  log_action("node under ", met.under, " above ", met.above);
  set_node(met.above, {stack.name, code});
  if (player && !is_creative(player.name())) stack.take();
  return stack;
}

bool rotate_to_any_walkable(Pos pos) {
  // The first match wins, so the order is a preference.
  for (const Pos to : {west, east, south, north}) {
    if (!def_at(pos + to).walkable) continue;
    swap_node(pos, {node_name(pos), direction_facing(to)});
    return true;
  }
  return false;
}

bool rotate_to_group(Pos pos, Name name) {
  for (const Pos to : {down, west, east, south, north, up}) {
    if (!group(get_node(pos + to), name)) continue;
    // The code is that of the direction from the neighbour to this node. node_dirs knows all six
    // directions tried here, so there is a value to take.
    swap_node(pos, {node_name(pos), *node_dirs(-to)});
    return true;
  }
  return false;
}

}  // namespace lumquist::tulm_util
