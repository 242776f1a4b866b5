/*
 * Replaces the engine's falling block with one that hurts what it hits, lifts those who stand on
 * it, adds up layers and can float. A node comes in through carry, either from the engine's
 * set_node field or from stored data in activate, and lives in the Fall record on the entity. Each
 * step then looks at the node below and either lets the block fall on, dealing damage on its way,
 * or calls land. Landing merges levels, clears away a replaceable node below, or turns the block
 * into a node or dropped items.
 */
#include "kyr_falling_nodes/kyr_falling_nodes.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_falling_nodes {
namespace {

// Reached after a fall of 21 nodes, as the first one is free and each further one counts 2.
constexpr double most_damage = 40;

// An empty node name means that nothing has been handed over yet; step removes such an entity and
// save stores nothing for it.
struct Fall {
  Node node{};
  int level = 0;
  OldMeta meta;
  std::optional<Pos> start;
  std::optional<int> last_below;  // the height of the node below it in the last step
  Value hit_players;              // kept for whoever wrote it
  std::vector<Object> hit;
};
constexpr Field<Fall> fall{"kyr_falling_nodes:fall"};

// In whole nodes: from a start at y = 10 down to 4 it is 6.
double depth(Object self) { return self.get(fall).start.value_or(Pos{}).y - round_away(self.pos()).y; }

// Both ways into the entity end here. Direction and glow follow the definition of the node given,
// even when the alternative below changes the name under which it falls and lands.
void carry(Object self, const Node& given, const OldMeta& meta) {
  Fall& f = self.get(fall);
  const ItemDef* def = find_item(given.name);
  f.node = given;
  f.meta = meta;
  if (def && def->leveled) f.level = given.byte;
  if (const Name* other = def ? def->fields[_kyr_falling_node_alternative] : nullptr) f.node.name = *other;
  // The engine's own fields are kept in step for code that reads them instead of the Fall record.
  self.set(falling_entity::node, f.node);
  self.set(falling_entity::meta, meta);
  if (def && given.byte) {
    const bool faces = def->byte_kind == ByteKind::facing || def->byte_kind == ByteKind::color_facing;
    const bool hangs = def->byte_kind == ByteKind::wall_mounted || def->byte_kind == ByteKind::color_wall_mounted;
    if (faces) self.set_yaw(yaw_of(facing_direction(given.byte)));
    if (hangs) self.set_yaw(yaw_of(wall_direction(given.byte)));
  }
  // The entity is registered invisible and shows itself now that it has something to show.
  self.change_properties([&](Properties& p) {
    p.visible = true;
    p.item = f.node.name.str();
    if (def && given.byte) p.glow = def->light_source;
  });
}

Value node_value(const Fall& f) {
  return Value::table(
      {{"name", f.node.name.str()}, {"param1", int(f.node.light)}, {"param2", int(f.node.byte)}, {"level", f.level}});
}
// Reads back what node_value writes, except for the level, which activate sets itself.
Node node_of(const Value& value) {
  return {Name(value["name"].text()), value["param2"].whole(), static_cast<std::uint8_t>(value["param1"].whole())};
}

void activate(Object self, const std::string& data) {
  self.set_armor({{"immortal", 1}});
  Fall& f = self.get(fall);
  // Takes three forms of data: a table with "node", as save writes it, a table that is itself a
  // node, and a bare node name.
  if (const Value t = deserialize(data); t.is_table()) {
    if (const Value& start = t["_startpos"]; start)
      f.start = round_away({start["x"].number(), start["y"].number(), start["z"].number()});
    f.hit_players = t["_hit_players"];
    if (t["node"]) {
      carry(
          self, node_of(t["node"]), meta_of(Value::table({{"fields", t["meta"]["fields"]}, {"inventory", t["_inv"]}})));
      // After carry, which has set the level from the node's byte.
      f.level = t["node"]["level"].whole();
    } else if (t["name"]) {
      carry(self, node_of(t), {});
    }
  } else if (!data.empty()) {
    carry(self, {Name(data)}, {});
  }
  // A stored start is kept, so a block that was unloaded halfway still counts its whole fall.
  if (!f.start) f.start = round_away(self.pos());
}

std::string save(Object self) {
  const Fall& f = self.get(fall);
  if (f.node.name.empty()) return "";
  // Fields and inventory go under separate keys, and activate joins them again.
  const Value meta = meta_value(f.meta);
  const Pos start = f.start.value_or(Pos{});
  return serialize(Value::table({{"node", node_value(f)}, {"meta", Value::table({{"fields", meta["fields"]}})},
      {"_inv", meta["inventory"]}, {"_startpos", Value::table({{"x", start.x}, {"y", start.y}, {"z", start.z}})},
      {"_hit_players", f.hit_players}}));
}

// A helmet takes a quarter, and wears.
double through_helmet(Object object, double damage) {
  Inventory* worn = kyr_util::get_inventory(object);
  if (!worn) return damage;
  ItemStack helmet = worn->get("armor", 2);
  if (!group(helmet.name, "combat_armor")) return damage;
  kyr_util::use_item_durability(helmet, 1);
  // The wear was put on a copy of the stack, so it has to be written back.
  worn->set("armor", 2, helmet);
  return damage * 0.75;
}

std::vector<Object> items_near(Vec pos) {
  constexpr double thrown_out = 2;
  std::vector<Object> items = objects_near(pos, thrown_out);
  std::erase_if(items, [](Object object) { return !object.is("__builtin:item"); });
  return items;
}

// Who comes down on top of a block stays there, and doesn't sink into it.
void carry_riders(Vec block) {
  constexpr double around = 2, near = 0.65, lowest = -0.35, top = 0.5;  // who is below it stands on the ground, at -0.5
  for (Object object : objects_near(block + Vec{0, top, 0}, around)) {
    const Vec off = object.pos() - block;
    // Height of the feet above the block's middle, whose top is at 0.5. Feet at 0.1 are lifted by
    // 0.4; below -0.35 the object counts as standing beside the block.
    const double feet = off.y + object.collision_box().y0;
    const bool is_there = std::abs(off.x) < near && std::abs(off.z) < near && feet > lowest && feet < top;
    if (is_there && !object.parent() && kyr_util::get_hp(object) > 0)
      object.set_pos(object.pos() + Vec{0, top - feet, 0});
  }
}

// It destroys what lies there, but not what comes out of a cart that it breaks.
void deal_falling_damage(Object self) {
  Fall& f = self.get(fall);
  if (!group(f.node, "falling_node_damage")) return;
  const auto is_known = [](const std::vector<Object>& known, Object object) {
    return std::ranges::find(known, object) != known.end();
  };
  // A fall of 5 nodes gives (5 - 1) * 2 = 8, and 6 through a helmet; up to one node gives nothing.
  const double damage = std::clamp((f.start.value_or(Pos{}).y - self.pos().y - 1) * 2, 0.0, most_damage);
  for (Object object : objects_near(self.pos(), 1)) {
    if (object == self) continue;
    if (is_known(f.hit, object)) continue;
    if (object.is("__builtin:item")) {
      kyr_util::remove_entity(object);
    } else if (kyr_util::get_hp(object) > 0) {
      // Noted even if the damage is too small to deal. Since this runs at each step of the fall,
      // an object would otherwise be hit again and again.
      f.hit.push_back(object);
      if (damage < 1) continue;
      const Vec place = object.pos();
      const std::vector<Object> before = items_near(place);
      kyr_util::deal_damage(object, through_helmet(object, damage),
          {.type = group(f.node, "anvil") ? Name("anvil") : Name("falling_node")});
      // Whatever item wasn't there before the blow came out of the object, and is put on the list
      // so that later passes spare it.
      for (const Object item : items_near(place))
        if (!is_known(before, item)) f.hit.push_back(item);
    }
  }
}

void call_after_falling(const Fall& f, Pos pos, double fallen) {
  if (const auto* handler = item_def(f.node).fields[_kyr_after_falling]) (*handler)(pos, fallen);
}

void become_node(Object self, Pos pos) {
  // Copies, so that the callbacks below can't change the node and its contents by touching the
  // entity.
  const Fall f{.node = self.get(fall).node, .meta = self.get(fall).meta};
  const double fallen = depth(self);
  if (!find_item(f.node.name)) return;
  const Node before = get_node(pos);
  add_node(pos, f.node);
  // After add_node, since placing a node clears its metadata, and before the handler, which may
  // need the contents.
  if (!f.meta.empty()) restore_meta(pos, f.meta);
  call_after_falling(f, pos, fallen);  // an anvil that breaks gives out what lies in it
  // The node is read again because the handler may have changed it.
  on_place.run("a callback for placed nodes", pos, get_node(pos), {}, before, {}, {});  // signals, walls, ...
  if (const Sound& sound = item_def(f.node).sounds.place; !sound.name.empty())
    play_sound(sound, {.pos = Vec(pos)}, true);
}

// Layers on layers: the levels add up. What the lower node can't take stays with the block.
bool merge_levels(Object self, Pos below, const ItemDef& ground) {
  Fall& f = self.get(fall);
  if (!ground.leveled || ground.name != f.node.name) return false;
  // Gives back what found no room. If that is 3, the block keeps 3 as its level and byte, and land
  // goes on to put it on top; at 0 nothing is left to place and the entity ends here.
  f.level = add_level(below, f.level ? f.level : ground.leveled);
  if (f.level) {
    f.node.byte = f.level;
    return false;
  }
  call_after_falling(f, below, depth(self));
  deal_falling_damage(self);
  self.remove();
  return true;
}

void land(Object self, Pos target, Pos below, const ItemDef* ground) {
  const Fall& f = self.get(fall);
  const bool floats = group(f.node, "float"), on_liquid = ground && ground->liquid != Liquid::none;
  if (ground && merge_levels(self, below, *ground)) return;
  // Something replaceable below, such as a plant, is cleared away and the block lives on to fall
  // into its place. A floating block on a liquid stays on top instead.
  if (ground && ground->buildable_to && !(floats && on_liquid) && ground->name != f.node.name) {
    remove_node(below);
    return;
  }
  deal_falling_damage(self);  // before anything lies there that has come with it
  const Node old = get_node(target);
  const ItemDef* there = find_item(old.name);
  // Without a replaceable node at the target, a block lands as items, unless its group lets it
  // crush what is there.
  if ((there && there->buildable_to) || group(f.node, "crush_after_fall")) {
    remove_node(target);
    on_dig.run("on_dig", target, old, {});
    become_node(self, target);
    // Asked anew, as the callbacks may have left something else there, and nobody needs lifting
    // onto a node that can't be stood on.
    if (def_at(target).walkable) carry_riders(target);
  } else {
    for (const ItemStack& stack : node_drops(f.node)) add_item(target, stack);
  }
  self.remove();
  // The change may have taken away the support of nodes around it.
  check_falling_around(target);
}

// What floats stays on top, however fast it came.
std::optional<Pos> surface_passed(Fall& f, Pos below) {
  // Looks through the nodes passed since the last step, from the top. If the height went from 12
  // to 9, it checks 12, 11 and 10; 9 is left to the normal test in step. In the first step there
  // is nothing to look through.
  const int from = f.last_below.value_or(below.y);
  f.last_below = below.y;
  if (!group(f.node, "float")) return {};
  for (Pos pos{below.x, from, below.z}; pos.y > below.y; --pos.y)
    if (def_at(pos).liquid != Liquid::none) return pos;
  return {};
}

// What is solid up into the node above, so that a block comes to rest on it half a node too high.
bool is_post(Pos pos) {
  const ItemDef& def = def_at(pos);
  return def.walkable && (def.groups["fence"] || def.groups["wall"] || def.groups["fence_gate"]);
}

void step(Object self) {
  if (self.acceleration() != Vec{0, -10, 0}) self.set_acceleration({0, -10, 0});
  Fall& f = self.get(fall);
  // Returns before anything below reads the node.
  if (f.node.name.empty()) return self.remove();  // nobody has given it anything to carry
  const Vec pos = self.pos();
  carry_riders(pos);
  // One follows from the other: rounded each for itself, they may lie two nodes apart, and no block ever lands.
  const Pos below = node_at(pos - Vec{0, 0.7, 0}), target = below.above();
  // Before the look at the ground, which may already be deep under the surface.
  if (const std::optional<Pos> surface = surface_passed(f, below))
    return land(self, surface->above(), *surface, &def_at(*surface));
  if (node_name(target) == "kyr_portals:portal_end") return self.remove();
  // Without a known node below, the block doesn't land. An unknown kind of node does hold it.
  if (const auto lower = find_node(below)) {
    const ItemDef* ground = find_item(lower->name);
    if (!ground || ground->walkable || (ground->liquid != Liquid::none && group(f.node, "float")))
      return land(self, target, below, ground);
  }
  // At rest, yet not landed. On a fence at y = 8 that reaches up to 9, the block's middle hangs at
  // 9.5, which rounds to 10; two below is the fence, so it lands at 9. In other cases it is moved
  // to the middle of its node and goes on from there.
  if (self.velocity() == Vec{0, 0, 0}) {
    const Pos rounded = round_away(pos);
    if (is_post(rounded.below(2))) return land(self, rounded.below(), rounded.below(2), nullptr);
    self.set_pos(rounded);
  }
  deal_falling_damage(self);
}

void load() {
  // The leading colon allows a name outside this mod's own prefix, which is needed to take the
  // place of the engine's entity.
  register_entity(":__builtin:falling_node",
      EntityDef{
          .properties =
              {
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5},
                  .visual = Visual::wielditem,
                  .visual_size = Vec{0.667, 0.667, 0.667},
                  .visible = false,
              },
          .on_activate = activate,
          .on_step = step,
          .get_staticdata = save,
          .fields = {falling_entity::set_node(carry)},
      });
}

const Module module{"kyr_falling_nodes", {.needs = {"kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_falling_nodes
