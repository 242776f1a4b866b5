// Items that lie on the ground, and nodes on their way down.
#include <algorithm>
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/base/value.h"
#include "engine/client/effects.h"
#include "engine/server/play.h"

namespace engine {
namespace {

// Runs two entities, a stack lying on the ground and a node on its way down, each by the same
// path: it wakes from saved text, steps, and can be written back to text. What they hold lies in
// entity fields, not in C++ objects. Merging, collecting and adding change a stack through
// give_item, which calls whatever handler the set_item field holds; a saved node is likewise
// handed to set_node. Steps lead an item to merging, collecting or its end, and a falling node to
// land, which builds it in or scatters it as items.
Vec gravity() { return {0, -settings().number("movement_gravity", 9.81), 0}; }

// ---- Items on the ground

constexpr double reach_of_items = 1;       // to merge, and to be collected
constexpr double age_for_collecting = 1;   // so that who throws one away doesn't get it back at once
constexpr Field<bool> settled{"_settled"};  // lies where it looked around for equal ones

std::string text_of(Object self) {
  const std::string* item = self[item_entity::itemstring];
  return item ? *item : "";
}
ItemStack held_by(Object self) { return ItemStack::read(text_of(self)); }

// Without a text, the stored one stays and only the look is brought up to date, which is what
// wake_item needs.
void show_item(Object self, const std::optional<std::string>& item) {
  if (item) self.set(item_entity::itemstring, *item);
  const ItemStack stack = held_by(self);
  // Half the width: with a stack_max of 99, one item gives about 0.201 and a full stack 0.3. An
  // overfull stack grows no further, and a stack_max of 0 can't divide by zero.
  const double size = 0.2 + 0.1 * std::min(1.0, static_cast<double>(stack.count) / std::max(1, stack.stack_max()));
  self.change_properties([&](Properties& p) {
    p.visible = !stack.empty();
    p.item = stack.name.str();
    p.infotext = stack.description();
    p.glow = stack.def().glow;
    p.visual_size = Vec{size, size, size};
    p.collision_box = Box{-size, -size, -size, size, size, size};
  });
}

void give_item(Object self, const ItemStack& stack) {
  const std::string text = stack.to_text();
  if (text.empty()) {
    self.set(item_entity::itemstring, "");  // whoever still looks at it finds nothing to take
    self.remove();
  } else if (const auto* set = self[item_entity::set_item]) {
    (*set)(self, text);
  }
}

void wake_item(Object self, const std::string& data) {
  self.set_armor({{"immortal", 1}});
  self.set_acceleration(gravity());
  const Value table = deserialize(data);
  // Text that doesn't deserialize to a value is taken as the itemstring itself.
  self.set(item_entity::itemstring, table ? table["itemstring"].text() : data);
  self.set(item_entity::age, table["age"].number());
  const auto* set = self[item_entity::set_item];
  if (!data.empty() && set) (*set)(self, {});
}

// The keys have to stay those that wake_item reads, or saved items lose their stack and age.
std::string item_data(Object self) {
  return serialize(Value::table({{"itemstring", text_of(self)}, {"age", self[item_entity::age].value_or(0)}}));
}

// The inventory returns what didn't fit: of 10 items with room for 6, 4 stay on the ground. When
// all fit, the rest is empty and give_item removes the entity; when none fit, nothing is touched.
void collect(Object self, Player by) {
  const ItemStack all = held_by(self), rest = by.inventory().add("main", all);
  if (rest.count != all.count) give_item(self, rest);
}

// Measures from the nearest point between feet and eyes. With feet at 10 and eyes at 11.5, an item
// at height 11 counts by its sideways distance alone, one at 12 is also half a node too high.
bool is_beside(Player player, Vec item) {
  const Vec feet = player.pos();
  return distance({feet.x, std::clamp(item.y, feet.y, feet.y + player.eye_height()), feet.z}, item) <= reach_of_items;
}

void merge_around(Object self) {
  for (const Object other : objects_near(self.pos(), reach_of_items)) {
    if (other == self || !other.is("__builtin:item")) continue;
    // Read anew for each neighbour, since the one before may have added to it.
    ItemStack mine = held_by(self);
    const ItemStack theirs = held_by(other);
    // Stacks merge whole or not at all: with a stack_max of 99, 60 and 30 become 90, but 60 and 50
    // stay apart.
    if (theirs.empty() || !mine.same_kind(theirs) || mine.count + theirs.count > mine.stack_max()) continue;
    mine.count += theirs.count;
    // The younger age counts, so that fresh items don't vanish early with an old stack.
    self.set(item_entity::age, std::min(self[item_entity::age].value_or(0), other[item_entity::age].value_or(0)));
    // Emptied before the sum is stored, so that the items never lie in both at once.
    give_item(other, {});
    give_item(self, mine);
  }
}

void step_item(Object self, double seconds, const Moved& moved) {
  const double age = self[item_entity::age].value_or(0) + seconds, longest = settings().number("item_entity_ttl", 900);
  self.set(item_entity::age, age);
  // A limit of 0 or less lets items lie for ever.
  if (text_of(self).empty() || (longest > 0 && age > longest)) return self.remove();

  if (!moved.touches_ground) {
    self.set(settled, false);
  } else if (!self[settled]) {
    // Set once per landing and cleared in the air, so the search for neighbours doesn't run at
    // every step.
    self.set(settled, true);
    self.set_velocity({0, 0, 0});
    merge_around(self);
  }
  if (age < age_for_collecting) return;
  // Asks for self each time, because collecting may have removed it; what one player has no room
  // for is offered to the next.
  for (const Player player : players())
    if (self && player.health() > 0 && is_beside(player, self.pos())) collect(self, player);
}

// ---- Nodes on their way down

constexpr Field<double> fallen_to{"_fallen_to"};  // height of the last cell that was looked at

Value meta_value(const OldMeta& meta) {
  Value fields, lists;
  for (const auto& [key, text] : meta.fields) fields.set(key, text);
  for (const auto& [name, stacks] : meta.lists) {
    std::vector<Value> texts;
    // Empty stacks are written too, so that those behind them keep their slots when meta_of reads
    // the list.
    for (const ItemStack& stack : stacks) texts.push_back(stack.to_text());
    lists.set(name.str(), Value::list(texts));
  }
  return Value::table({{"fields", fields}, {"inventory", lists}});
}

OldMeta meta_of(const Value& value) {
  OldMeta meta;
  for (const auto& [key, text] : value["fields"].entries()) meta.fields[key.text()] = text.text();
  for (const auto& [name, texts] : value["inventory"].entries()) {
    std::vector<ItemStack> stacks;
    for (const auto& entry : texts.entries()) stacks.push_back(ItemStack::read(entry.second.text()));
    meta.lists.emplace_back(Name(name.text()), std::move(stacks));
  }
  return meta;
}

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
  self.set_acceleration(gravity());
  self.set(fallen_to, node_at(self.pos()).y);
  const Value table = deserialize(data), &node = table["node"];
  const auto* set = self[falling_entity::set_node];
  // Without a saved node, someone has to call set_node before the first step, since step_falling
  // removes an entity that carries nothing.
  if (node && set) (*set)(self, {Name(node["name"].text()), node["byte"].whole()}, meta_of(table["meta"]));
}

std::string falling_data(Object self) {
  const Node* node = self[falling_entity::node];
  if (!node) return "";
  const OldMeta* meta = self[falling_entity::meta];
  return serialize(Value::table({{"node", Value::table({{"name", node->name.str()}, {"byte", int(node->byte)}})},
                                 {"meta", meta_value(meta ? *meta : OldMeta())}}));
}

// Becomes a node again, or breaks where something stands that can't be built into.
void land(Object self, Pos pos, const Node& node) {
  const OldMeta* kept = self[falling_entity::meta];
  // Copied, because kept points into the entity that is removed next.
  const OldMeta meta = kept ? *kept : OldMeta();
  self.remove();
  const ItemDef *def = find_item(node.name), *there = find_item(get_node(pos).name);
  if (def && there && there->buildable_to && add_node(pos, node)) {
    if (!meta.empty()) restore_meta(pos, meta);
    if (!def->sounds.place.name.empty()) play_sound(def->sounds.place, {.pos = pos}, true);
  } else {
    // Where it can't be built in, its drops and the contents of its lists are thrown out; its text
    // fields are lost.
    for (const ItemStack& stack : node_drops(node)) add_item(pos, stack);
    for (const auto& list : meta.lists) for (const ItemStack& stack : list.second) add_item(pos, stack);
  }
  check_falling_around(pos);
}

// Looks at every cell that it has passed since the last step, so that a fast one stops on water too. What stands on a
// fence, which is higher than its node, lands in the cell above that node.
void step_falling(Object self, double, const Moved& moved) {
  const Node* carried = self[falling_entity::node];
  if (!carried) return self.remove();
  // A copy, since its byte may change below and land still needs it after the entity is gone.
  Node node = *carried;
  const bool floats = group(node, "float");
  const Pos now = node_at(self.pos());
  // On a fence whose top is at 11, the middle rests at 11.5 and may count as cell 12, with only
  // air below it. Looking at 11 as well finds the fence.
  const int last = moved.touches_ground ? now.y - 1 : now.y;
  // From 20 down to 17 in the air, it tries 20, 19, 18 and 17, each for what lies below it.
  for (Pos pos{now.x, std::max(now.y, static_cast<int>(self[fallen_to].value_or(now.y))), now.z}; pos.y >= last; --pos.y) {
    const auto below = find_node(pos.below());
    if (!below) break;
    const ItemDef* def = find_item(below->name);
    const bool on_water = floats && def && def->liquid != Liquid::none;
    // An unknown node has no def and so counts as solid.
    if (def && !def->walkable && !on_water) continue;
    if (def && below->name == node.name && def->byte_kind == ByteKind::level) {
      // On its own kind, a levelled node fills up the one below. If nothing is left over, the
      // entity ends here; otherwise the rest lands on top as its new level.
      const int rest = add_level(pos.below(), node.byte ? int(node.byte) : int(def->leveled));
      if (!rest) return self.remove();
      node.byte = rest;
    } else if (def && def->buildable_to && !on_water) {
      // Walkable, yet can be built into: it is crushed, and the fall goes on through its cell.
      remove_node(pos.below());
      continue;
    }
    return land(self, pos, node);
  }
  self.set(fallen_to, now.y);
}

Object add_item_usually(Vec pos, const ItemStack& stack) {
  if (stack.empty()) return {};
  const Object object = add_entity(pos, "__builtin:item");
  if (object) give_item(object, stack);
  return object;
}

}  // namespace

void register_builtin_entities() {
  register_entity("__builtin:item", EntityDef{
      .properties = {.hp_max = 1, .physical = true, .collides_with_objects = false, .collision_box = Box{-0.3, -0.3, -0.3, 0.3, 0.3, 0.3},
                     .visual = Visual::wielditem, .visible = false, .automatic_rotate = 1.57},
      .on_activate = wake_item,
      .on_step = step_item,
      .on_punch = [](Object self, Object puncher) {
        // Unlike step_item, a punch doesn't wait for the age.
        if (puncher.is_player() && puncher.health() > 0) collect(self, puncher);
        return true;
      },
      .get_staticdata = item_data,
      .fields = {item_entity::set_item(show_item)},
  });
  register_entity("__builtin:falling_node", EntityDef{
      .properties = {.hp_max = 1, .physical = true, .collides_with_objects = false, .collision_box = Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5},
                     .visual = Visual::wielditem, .visible = false},
      .on_activate = wake_falling,
      .on_step = step_falling,
      .on_punch = [] { return true; },
      .get_staticdata = falling_data,
      .fields = {falling_entity::set_node(carry_node)},
  });
}

// Initialised at compile time, so start-up code in other files can already use or replace it.
constinit Replaceable<Object(Vec, const ItemStack&)> add_item{add_item_usually};

}  // namespace engine
