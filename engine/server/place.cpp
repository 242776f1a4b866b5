// Placing nodes: what an item does at the node that is pointed at.
#include <algorithm>
#include <cmath>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/client/effects.h"
#include "engine/server/placed_row.h"
#include "engine/server/play.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// The pointed node's right-click handler, unless the user sneaks past it. Nothing: there is none to run.
std::optional<ItemStack> click_node(ItemStack stack, Object user, const Pointed& pointed) {
  const Node node = get_node(pointed.under);
  const auto& handler = item_def(node).on_rightclick;
  if (!handler || !user || Player(user).holds(Key::sneak)) return {};
  const Answer answer = handler(pointed.under, node, user, stack, pointed);
  return answer ? *answer : stack;
}

struct BeingPlaced {
  std::optional<int> facing;
};
PerGame<BeingPlaced> row;

bool can_build_into(const Node& node) {
  const ItemDef* def = find_item(node.name);
  return def && def->buildable_to;
}

int turned_byte(const ItemDef& def, Object placer, const Pointed& pointed) {
  switch (def.byte_kind) {
    case ByteKind::wall_mounted:
    case ByteKind::color_wall_mounted: return direction_wall(pointed.under - pointed.above);
    case ByteKind::facing:
    case ByteKind::color_facing:
    case ByteKind::four_direction:
    case ByteKind::color_four_direction: return placer ? placed_facing(Vec(pointed.above) - placer.pos()) : 0;
    default: return 0;
  }
}

// A fixed byte overrules everything; else the given one or the direction, with the colour that the item carries.
int placed_byte(const ItemStack& stack, Object placer, const Pointed& pointed, Byte given) {
  const ItemDef& def = stack.def();
  if (def.place_byte.given()) return def.place_byte;
  const int byte = given.given() ? int(given) : turned_byte(def, placer, pointed);
  const int divisor = palette_divisor(def.byte_kind);
  if (!divisor || !stack.meta().has("palette_index")) return byte;
  const int color = static_cast<int>(stack.meta().whole("palette_index"));
  return color / divisor * divisor + byte % divisor;
}

// The same node, whatever colour it has taken on from the land.
bool stands_there(const Node& old, const Node& placed, const ItemStack& stack) {
  if (old.name != placed.name) return false;
  const int divisor = stack.meta().has("palette_index") ? 0 : palette_divisor(item_def(placed).byte_kind);
  return divisor ? old.byte % divisor == placed.byte % divisor : old.byte == placed.byte;
}

// Of players the heads, which reach down to the chin, and which they lower to sneak: their legs get out of a block by
// themselves. Animals don't, and would suffocate.
std::vector<Vec> bodies_in(Pos pos) {
  constexpr Vec chin{0, -0.2, 0};  // from the eyes
  constexpr Field<double> own_health{"health"};
  constexpr double largest = 8, from_skin = 0.1, apart = 0.4;
  std::vector<Vec> points;
  for (const Player& player : players())
    for (const Vec point : {player.eye_pos(), player.eye_pos() + chin}) points.push_back(point);
  for (const Object object : objects_near(Vec(pos), largest)) {
    if (object[own_health].value_or(0) <= 0) continue;
    const Box body = object.collision_box();
    for (double y = body.y0 + from_skin; y < body.y1; y += apart) points.push_back(object.pos() + Vec{0, y, 0});
  }
  std::erase_if(points, [pos](Vec point) { return node_at(point) != pos; });
  return points;
}

// Nobody walls in a head, their own or another's, nor an animal.
bool would_hold_somebody(Pos pos, const Node& node) {
  if (!item_def(node).walkable) return false;
  const std::vector<Vec> held = bodies_in(pos);
  if (held.empty()) return false;
  const auto block = std::make_unique<Block>(block_of(pos));  // with nothing but that node
  block->ids[cell_of(pos)] = id_of(node.name);
  block->bytes[cell_of(pos)] = node.byte;
  std::vector<Box> boxes;
  add_node_boxes(boxes, *block, cell_of(pos), BoxKind::collision);
  return std::ranges::any_of(held, [&](Vec point) {
    return std::ranges::any_of(boxes, [point](const Box& b) {
      return point.x > b.x0 && point.x < b.x1 && point.y > b.y0 && point.y < b.y1 && point.z > b.z0 && point.z < b.z1;
    });
  });
}

// A block at their own feet would push off the edge who sneaks out over it to build on.
bool is_at_own_feet(Player player, Pos pos) {
  if (!player || !player.holds(Key::sneak) || player.velocity().y != 0) return false;
  const Box body = player.collision_box();
  const Vec to = Vec(pos) - player.pos();
  return to.x - 0.5 < body.x1 && to.x + 0.5 > body.x0 && to.z - 0.5 < body.z1 && to.z + 0.5 > body.z0 &&
         std::abs(to.y - 0.5) < 0.5;
}

Placed place_item_usually(const ItemStack& stack, Object placer, const Pointed& pointed, Byte byte) {
  if (pointed.kind != Pointed::node) return {stack, {}};
  if (auto clicked = click_node(stack, placer, pointed)) return {*clicked, {}};
  if (stack.empty() || stack.def().kind != ItemKind::node) return {stack, {}};
  return place_node(stack, placer, pointed, byte);
}

// Only the player who has tried hears it.
Placed refuse(const ItemStack& given, const std::string& player) {
  const Sound& sound = given.def().sounds.place_failed;
  if (!player.empty() && !sound.name.empty()) play_sound(sound, {.to = player}, true);
  return {given, {}};
}

Placed place_node_usually(const ItemStack& given, Object placer, const Pointed& pointed, Byte given_byte) {
  const ItemDef* def = find_item(given.name);
  if (pointed.kind != Pointed::node || given.empty() || !def || def->kind != ItemKind::node) return {given, {}};
  const std::string player = placer.name();
  const auto under = find_node(pointed.under), above = find_node(pointed.above);
  if (!under || !above) {
    if (!player.empty()) log_info(player, " tried to place node in unloaded position ", pointed.above);
    return refuse(given, player);
  }
  const bool into = can_build_into(*under);
  if (!into && !can_build_into(*above)) {
    if (!player.empty())
      log_info(player, " tried to place node in invalid position ", pointed.above, ", replacing ", above->name);
    return refuse(given, player);
  }
  const Pos pos = into ? pointed.under : pointed.above;
  const Node old = into ? *under : *above;

  if (is_protected(pos, player)) {
    if (!player.empty()) log_action(player, " tried to place ", given.name, " at protected position ", pos);
    record_violation(pos, player);
    return refuse(given, player);
  }
  if (def->walkable && is_at_own_feet(Player(placer), pos)) return refuse(given, player);
  const Node placed{def->name, placed_byte(given, placer, pointed, given_byte)};
  if (Player(placer) && would_hold_somebody(pos, placed)) return refuse(given, player);
  if (stands_there(old, placed, given)) return refuse(given, player);
  if (group(placed, "attached_node") && !has_support(pos, placed)) {
    if (!player.empty()) log_action("attached node ", def->name, " cannot be placed at ", pos);
    return refuse(given, player);
  }

  if (!player.empty()) log_action(player, " places node ", given.name, " at ", pos);
  if (!add_node(pos, placed)) return refuse(given, player);
  if (!def->sounds.place.name.empty()) play_sound(def->sounds.place, {.pos = pos, .except = player}, true);

  ItemStack stack = given;
  bool keep_item = false;
  if (def->after_place)
    guarded("after_place of", def->name, [&] { keep_item |= def->after_place(pos, placer, stack, pointed); });
  for (const auto& f : on_place.all())
    guarded("on_place", [&] { keep_item |= f(pos, placed, placer, old, stack, pointed); });
  if (!keep_item) stack.take();
  check_falling_around(pos);
  return {stack, pos};
}

// Facing bytes of a node that stands, lies with its top toward the placer, or hangs upside down. `look` is 0 to 3.
int standing(int look) { return look; }
int lying(int look) {
  constexpr int top_to_placer[] = {8, 16, 4, 12};
  return top_to_placer[look];
}
int hanging(int look) { return 20 + (4 - look) % 4; }

}  // namespace

constinit Replaceable<Placed(const ItemStack&, Object, const Pointed&, Byte)> place_item{place_item_usually},
    place_node{place_node_usually};
constinit Callbacks<bool(Pos, const Node&, Object, const Node&, const ItemStack&, const Pointed&)> on_place;

int placed_facing(Vec direction) { return row->facing.value_or(direction_facing(direction)); }
PlacedRow::PlacedRow(Vec direction) { row->facing = direction_facing(direction); }
PlacedRow::~PlacedRow() { row->facing.reset(); }

ItemStack rotate_and_place(const ItemStack& stack, Object placer, const Pointed& pointed, const RotateFlags& flags) {
  if (pointed.kind != Pointed::node) return stack;
  if (auto clicked = click_node(stack, placer, pointed)) return *clicked;
  const int look = placer ? placed_facing(Player(placer) ? Player(placer).look_dir() : yaw_direction(placer.yaw())) : 0;
  const int turn = flags.force_facing ? 0 : look;
  // What is built into is no wall to lean on.
  const int side = can_build_into(get_node(pointed.under)) ? 1 : pointed.above.y - pointed.under.y;
  const bool swapped = flags.invert_wall != Player(placer).holds(Key::sneak);

  int byte;
  if (flags.force_ceiling) byte = hanging(turn);
  else if (flags.force_floor) byte = standing(turn);
  else if (flags.force_wall || (side == 0) != swapped) byte = lying(look);
  else byte = side < 0 ? hanging(turn) : standing(turn);
  const ItemStack rest = place_node(stack, placer, pointed, byte).stack;
  return flags.endless ? stack : rest;
}

}  // namespace engine
