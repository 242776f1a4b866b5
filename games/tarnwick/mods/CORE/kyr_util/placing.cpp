// placing.cpp: how logs, plants and other special nodes are placed.
#include "engine/mapgen/biomes.h"
#include "engine/server/placed_row.h"
#include "kyr_util/objects.h"
#include "kyr_util/placing.h"

namespace tarnwick::kyr_util {
namespace {

constexpr Field<int> grass_index{"_kyr_grass_palette_index"}, foliage_index{"_kyr_foliage_palette_index"},
    water_index{"_kyr_water_palette_index"};

// A node without a definition counts as not replaceable, so nothing unknown is built over.
bool replaceable(const ItemDef* def) { return def && def->buildable_to; }

bool sneaks(Object player) { return Player(player).holds(Key::sneak); }

// Wall mounted kinds take their direction from the clicked face and need no placer. The others
// face by where the placer stands; without a placer, or for a kind that has no facing, the byte
// stays unset.
Byte byte_from(const ItemDef& def, Object placer, const Pointed& pointed) {
  const ByteKind kind = def.byte_kind;
  if (kind == ByteKind::wall_mounted || kind == ByteKind::color_wall_mounted)
    return direction_wall(pointed.under - pointed.above);
  if (!placer || kind == ByteKind::none || kind == ByteKind::color) return {};
  const int facing = placed_facing(Vec(pointed.above) - placer.pos());
  log_info("facedir: ", facing);
  return facing;
}

}  // namespace

bool refuse_protected(const ItemStack& stack, Object placer, const Pointed& pointed) {
  const std::string& name = placer.name();
  if (!is_protected(pointed.under, name) && !is_protected(pointed.above, name)) return false;
  log_action(name, " tried to place ", stack.name, " at protected position ", pointed.under);
  record_violation(pointed.under, name);
  return true;
}

Answer call_on_rightclick(ItemStack& stack, Object player, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !player || sneaks(player)) return {};
  const Node node = get_node(pointed.under);
  const ItemDef* def = find_item(node.name);
  if (!def || !def->on_rightclick) return {};
  const Answer answer = def->on_rightclick(pointed.under, node, player, stack, pointed);
  // A handler that answers nothing has still used the click. The stack then stands in as the
  // answer, because callers read an empty one as leave to go on and place.
  return answer ? answer : Answer(stack);
}

bool is_meant(Pos node, const ItemStack& held) {
  const ItemDef& def = def_at(node);
  // A node with a right-click handler but without this field takes the click whatever is held;
  // with the field, its function decides.
  const auto* does = def.fields[clicked_with];
  return def.on_rightclick && (!does || (*does)(held, node));
}

Answer call_if_meant(ItemStack& stack, Object player, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !is_meant(pointed.under, stack)) return {};
  return call_on_rightclick(stack, player, pointed);
}

Clicked handle_node_rightclick(ItemStack& stack, Object player, const Pointed& pointed) {
  const Answer result = call_on_rightclick(stack, player, pointed);
  if (result) return {result, true};
  return {stack, false};
}

// The answer is empty when nothing was placed, also when the node took the click itself; its own
// answer is dropped here.
Answer rotate_axis_and_place(
    ItemStack& stack, Object placer, const Pointed& pointed, bool keep_stack, bool skip_rightclick) {
  const auto under = find_node(pointed.under);
  if (pointed.kind != Pointed::node || !under) return {};
  const ItemDef* def = find_item(under->name);
  if (def && def->on_rightclick && !skip_rightclick) {
    def->on_rightclick(pointed.under, *under, placer, stack, pointed);
    return {};
  }
  if (!is_loaded(pointed.above)) return {};
  // A node that may be built over gives up its place; otherwise the log goes to the free side. The
  // target is tested again below, since that side may be occupied.
  const Pos target = replaceable(def) ? pointed.under : pointed.above;
  if (check_position_protection(target, placer) || !replaceable(find_item(get_node(target).name))) return {};
  // The axis is the one in which the two positions differ: a click on top gives 0, one from x 5 to
  // x 6 gives 12, and what is left is z with 6.
  const int byte = pointed.under.y != pointed.above.y ? 0 : pointed.under.x != pointed.above.x ? 12 : 6;
  const ItemStack rest = place_node(stack, placer, pointed, byte).stack;
  // With keep_stack the log is placed all the same, but the caller's stack keeps its count.
  // rotate_axis asks for that in creative mode.
  if (!keep_stack) stack = rest;
  return stack;
}

bool aims_high(Object placer, const Pointed& pointed) {
  const Pos face = pointed.above - pointed.under;
  // A top or bottom face settles it without the line of sight: an underside is high, a top is low.
  if (face.y) return face.y < 0;
  const Player player(placer);
  if (!player) return false;
  // Where the line of sight meets the plane of the face.
  const Vec eye = player.eye_pos(), look = player.look_dir();
  // The face lies half a node from the middle. With under.x 10, face.x 1 and the eye at x 13, it
  // is -2.5 away; a look.x of -0.5 reaches it after 5 lengths of the look, so look.y counts five
  // times in the height.
  const double distance = face.x ? pointed.under.x + face.x / 2.0 - eye.x : pointed.under.z + face.z / 2.0 - eye.z;
  const double step = face.x ? look.x : look.z;
  // A look parallel to the face never meets it. Height 0 then counts as low and avoids a division
  // by zero.
  const double height = step == 0 ? 0 : eye.y + look.y * distance / step;
  const double part = height - std::floor(height);
  // Nodes have their middle at whole heights, so a fraction below 0.5 is the upper half: 3.25 is
  // high in node 3, while 2.75 is low in the same node.
  return part > 0.001 && part < 0.5;  // the middle counts as low
}

int facing_from(Object placer, Pos pos) { return placer ? placed_facing(Vec(pos) - placer.pos()) : 0; }

Answer place_away(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  const Pos d = pointed.above - pointed.under;
  // A click on a top face passes all five tests and turns with the placer instead, 0 to 3.
  const int byte =
      d.y < 0   ? 20
      : d.x < 0 ? 16
      : d.x > 0 ? 12
      : d.z < 0 ? 8
      : d.z > 0 ? 4
                : facing_from(placer, pointed.above);
  return place_item(stack, placer, pointed, byte).stack;
}

int upside_down(int facing) {
  // Each branch undoes the other for 0 to 3 and 20 to 23: 1 becomes 23, and (24 - 23) % 4 is 1
  // again. Facings from 4 to 19 lose their tilt, as 5 also becomes 23.
  constexpr int turned[] = {20, 23, 22, 21};
  return facing >= 20 ? (24 - facing) % 4 : turned[facing % 4];
}

Answer rotate_axis(ItemStack& stack, Object placer, const Pointed& pointed) {
  rotate_axis_and_place(stack, placer, pointed, is_creative(placer.name()), sneaks(placer));
  return stack;
}

PlaceHandler generate_on_place_plant_function(Handler<PlantRule(Pos, const Node&, ItemStack&, Object)> condition) {
  return [condition](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
    if (pointed.kind != Pointed::node) return stack;
    if (const Answer clicked = call_on_rightclick(stack, placer, pointed)) return clicked;
    const Node under = get_node(pointed.under), above = get_node(pointed.above);
    const ItemDef *under_def = find_item(under.name), *above_def = find_item(above.name);
    if (!under_def || !above_def) return stack;
    Pointed at = pointed;
    // A plant doesn't replace one of its own kind. Clicking such a plant tries the free node at
    // its face instead.
    if (replaceable(under_def) && under.name != stack.name) at.under = pointed.under;
    else if (replaceable(above_def) && above.name != stack.name) at.under = pointed.above;
    else return stack;
    // The position is where the plant would stand, but the node is the clicked one. They belong
    // together only when the plant takes the clicked node's place.
    const PlantRule rule = condition(at.under, under, stack, placer);
    if (!rule.allowed) return stack;
    const Placed placed = place_node(stack, placer, at, rule.byte);
    if (const Sound& sound = stack.def().sounds.place; placed.pos && !sound.name.empty())
      play_sound({sound.name, 1.0}, {.pos = Vec(pointed.above)}, true);
    return placed.stack;
  };
}

// The usual placement, but a node that refuses is built upon instead of being replaced.
Handler<Answer(ItemStack&, Object, const Pointed&, Byte)> bypass_buildable_to(Handler<bool(Name)> refuse) {
  return [refuse](ItemStack& stack, Object placer, const Pointed& pointed, Byte byte) -> Answer {
    const ItemDef* def = find_item(stack.name);
    if (!def || def->kind != ItemKind::node || pointed.kind != Pointed::node) return stack;
    const Node under = get_node(pointed.under);
    const bool is_open = replaceable(find_item(under.name));
    // The function is asked only about nodes that may be built over; on others the usual placement
    // builds at the face anyway.
    if (!is_open || !refuse(under.name)) {
      if (is_open && placer) log_info("node under is buildable to");
      return place_node(stack, placer, pointed, byte).stack;
    }
    if (!replaceable(find_item(get_node(pointed.above).name))) return stack;
    // This must come before the positions are made equal below: from two equal ones no wall
    // direction could be told.
    if (!byte.given()) byte = byte_from(*def, placer, pointed);
    return place_node(stack, placer, pointed_node(pointed.above, pointed.above), byte).stack;
  };
}

std::optional<Pos> get_double_container_neighbor_pos(Pos pos, int byte, bool left) {
  // The halves find each other: with byte 0 a left half at x 4 gets 5, and a right half at x 5
  // gets 4. Bytes above 3 have no neighbour.
  const int sign = left ? -1 : 1;
  switch (byte) {
    case 0: return pos - Pos{sign, 0, 0};
    case 1: return pos + Pos{0, 0, sign};
    case 2: return pos + Pos{sign, 0, 0};
    case 3: return pos - Pos{0, 0, sign};
    default: return {};
  }
}

PaletteIndexes get_palette_indexes_from_pos(Pos pos) {
  const Biome* biome = biome_here(pos);
  if (!biome) return {};
  const auto grass = biome->fields[grass_index], foliage = biome->fields[foliage_index],
             water = biome->fields[water_index];
  // A biome that lacks one of the three gets 0 for all of them.
  return grass && foliage && water ? PaletteIndexes{*grass, *foliage, *water} : PaletteIndexes{};
}

int get_colorwallmounted_rotation(Pos pos) {
  // Colours come in steps of 8 above the direction: 19 goes to 11 and then to 3.
  int byte = get_node(pos).byte;
  while (byte >= 6) byte -= 8;
  return byte;
}

int get_natural_light(Pos pos, double time) {
  // Any negative time means now. The warning below shows the time as it was passed, so -1 there is
  // no real time of day.
  if (const auto light = natural_light_at(pos, time < 0 ? time_of_day() : time)) return *light;
  log_warning("Failed to get natural light at pos: ", pos, ", time: ", time);
  log_warning("Node at pos: ", dump(get_node(pos).name.text()));
  return 0;
}

}  // namespace tarnwick::kyr_util
