// Nodes on their way down: they land as nodes, with all that they remember, or break into their drops.
#include <algorithm>
#include "engine/base/settings.h"
#include "engine/base/value.h"
#include "engine/client/effects.h"
#include "engine/server/builtin_entities.h"
#include "engine/server/play.h"

namespace engine {
Value meta_value(const OldMeta& meta) {
  Value fields, lists, widths;
  for (const auto& [key, text] : meta.fields) fields.set(key, text);
  for (const auto& [name, width, stacks] : meta.lists) {
    std::vector<Value> texts;
    for (const ItemStack& stack : stacks) texts.push_back(stack.to_text());
    lists.set(name.str(), Value::list(texts));
    if (width) widths.set(name.str(), width);
  }
  return Value::table({{"fields", fields}, {"inventory", lists}, {"widths", widths}});
}

OldMeta meta_of(const Value& value) {
  OldMeta meta;
  for (const auto& [key, text] : value["fields"].entries()) meta.fields[key.text()] = text.text();
  for (const auto& [name, texts] : value["inventory"].entries()) {
    std::vector<ItemStack> stacks;
    for (const auto& entry : texts.entries()) stacks.push_back(ItemStack::read(entry.second.text()));
    meta.lists.push_back({Name(name.text()), value["widths"][name].whole(), std::move(stacks)});
  }
  return meta;
}

namespace {

constexpr Field<double> fallen_to{"_fallen_to"};  // height of the last cell that was looked at

void carry_node(Object self, const Node& node, const OldMeta& meta) {
  self.set(falling_entity::node, node);
  self.set(falling_entity::meta, meta);
  self.change_properties([&](Properties& p) {
    p.visible = true;
    p.item = node.name.str();
    p.glow = item_def(node).light_source;
  });
}

void wake_falling(Object self, const std::string& data) {
  self.set_armor({{"immortal", 1}});
  self.set_acceleration({0, -settings().number("movement_gravity", 9.81), 0});
  self.set(fallen_to, node_at(self.pos()).y);
  const Value table = deserialize(data), &node = table["node"];
  const auto* set = self[falling_entity::set_node];
  if (node && set) (*set)(self, {Name(node["name"].text()), node["byte"].whole()}, meta_of(table["meta"]));
}

std::string falling_data(Object self) {
  const Node* node = self[falling_entity::node];
  if (!node) return "";
  const OldMeta* meta = self[falling_entity::meta];
  return serialize(Value::table({{"node", Value::table({{"name", node->name.str()}, {"byte", int(node->byte)}})},
      {"meta", meta_value(meta ? *meta : OldMeta())}}));
}

// What would break into nothing, such as a lit charge that falls onto a torch, lands all the same, and breaks the
// torch.
void make_way(Pos pos, const Node& node) {
  const ItemDef& there = def_at(pos);
  const bool leaves_nothing = item_def(node).drop.kind == Drop::none;
  if (leaves_nothing && !there.buildable_to && !there.walkable) drop_attached(pos, get_node(pos));
}

// Water takes away what falls into it just as it does when it flows there. Otherwise a spring would be gone.
bool is_washed_away(Pos pos, const Node& node) {
  return item_def(node).floodable && def_at(pos).liquid != Liquid::none;
}

// Becomes a node again, or breaks where something stands that can't be built into.
void land(Object self, Pos pos, const Node& node) {
  const OldMeta* kept = self[falling_entity::meta];
  const OldMeta meta = kept ? *kept : OldMeta();
  self.remove();
  if (is_washed_away(pos, node)) return;
  make_way(pos, node);
  const ItemDef *def = find_item(node.name), *there = find_item(get_node(pos).name);
  if (def && there && there->buildable_to && add_node(pos, node)) {
    if (!meta.empty()) restore_meta(pos, meta);
    if (!def->sounds.place.name.empty()) play_sound(def->sounds.place, {.pos = pos}, true);
  } else {
    for (const ItemStack& stack : node_drops(node)) add_item(pos, stack);
    for (const auto& list : meta.lists)
      for (const ItemStack& stack : list.stacks) add_item(pos, stack);
  }
  check_falling_around(pos);
}

// Looks at every cell that it has passed since the last step, so that a fast one stops on water too. What stands on a
// fence, which is higher than its node, lands in the cell above that node.
void step_falling(Object self, double, const Moved& moved) {
  const Node* carried = self[falling_entity::node];
  if (!carried) return self.remove();
  Node node = *carried;
  const bool floats = group(node, "float");
  const Pos now = node_at(self.pos());
  const int last = moved.touches_ground ? now.y - 1 : now.y;
  for (Pos pos{now.x, std::max(now.y, static_cast<int>(self[fallen_to].value_or(now.y))), now.z}; pos.y >= last;
       --pos.y) {
    const auto below = find_node(pos.below());
    if (!below) break;
    const ItemDef* def = find_item(below->name);
    const bool on_water = floats && def && def->liquid != Liquid::none;
    if (def && !def->walkable && !on_water) continue;
    if (def && below->name == node.name && def->byte_kind == ByteKind::level) {
      const int rest = add_level(pos.below(), node.byte ? int(node.byte) : int(def->leveled));
      if (!rest) return self.remove();
      node.byte = rest;
    } else if (def && def->buildable_to && !on_water) {
      remove_node(pos.below());
      continue;
    }
    return land(self, pos, node);
  }
  self.set(fallen_to, now.y);
}

}  // namespace

void register_falling_entity() {
  register_entity("__builtin:falling_node",
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5},
                  .visual = Visual::wielditem,
                  .visible = false,
              },
          .on_activate = wake_falling,
          .on_step = step_falling,
          .on_punch = [] { return true; },
          .get_staticdata = falling_data,
          .fields = {falling_entity::set_node(carry_node)},
      });
}

}  // namespace engine
