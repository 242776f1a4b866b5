// What lies on the ground: it merges with its like, is collected by who comes near, and vanishes in time.
#include <algorithm>
#include "engine/base/settings.h"
#include "engine/base/value.h"
#include "engine/server/builtin_entities.h"
#include "engine/server/play.h"

namespace engine {
namespace {

// Keeps a stack as the text in an entity's itemstring and lets the entity age, merge and be
// collected. wake_item restores it from saved data, step_item runs its life, and item_data saves
// it again. Changes to the stack go through give_item, which removes an emptied entity and
// otherwise calls the function in the set_item field, by default show_item, to store the text and
// adapt the look.
constexpr double reach_of_items = 1;        // to merge, and to be collected
constexpr double age_for_collecting = 1;    // so that who throws one away doesn't get it back at once
// Cleared as soon as the item leaves the ground, so it looks around once for each landing and not
// in each step.
constexpr Field<bool> settled{"_settled"};  // lies where it looked around for equal ones

std::string text_of(Object self) {
  const std::string* item = self[item_entity::itemstring];
  return item ? *item : "";
}
ItemStack held_by(Object self) { return ItemStack::read(text_of(self)); }

// Without an item it only brings the look in line with the text already stored, as wake_item
// needs.
void show_item(Object self, const std::optional<std::string>& item) {
  if (item) self.set(item_entity::itemstring, *item);
  const ItemStack stack = held_by(self);
  // From 0.2 to 0.3: half a stack gives 0.25. The limits keep an oversized stack from growing
  // further and a maximum of 0 from dividing by zero.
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
  self.set_acceleration({0, -settings().number("movement_gravity", 9.81), 0});
  const Value table = deserialize(data);
  // The data is either the table written by item_data or, if it doesn't read as one, the plain
  // text of an item.
  self.set(item_entity::itemstring, table ? table["itemstring"].text() : data);
  self.set(item_entity::age, table["age"].number());
  const auto* set = self[item_entity::set_item];
  if (!data.empty() && set) (*set)(self, {});
}

std::string item_data(Object self) {
  // The keys have to match those that wake_item reads.
  return serialize(Value::table({{"itemstring", text_of(self)}, {"age", self[item_entity::age].value_or(0)}}));
}

void collect(Object self, Player by) {
  // What finds no room stays on the ground: of 10 with room for 4, 6 are left. If nothing fits,
  // the entity isn't touched.
  const ItemStack all = held_by(self), rest = by.inventory().add("main", all);
  if (rest.count != all.count) give_item(self, rest);
}

bool is_beside(Player player, Vec item) {
  const Vec feet = player.pos();
  // Measures from the nearest height between feet and eyes, so an item at head height is as near
  // as one at the feet.
  return distance({feet.x, std::clamp(item.y, feet.y, feet.y + player.eye_height()), feet.z}, item) <= reach_of_items;
}

void merge_around(Object self) {
  for (const Object other : objects_near(self.pos(), reach_of_items)) {
    if (other == self || !other.is("__builtin:item")) continue;
    // Read again for each neighbour, since a merge before has changed it.
    ItemStack mine = held_by(self);
    const ItemStack theirs = held_by(other);
    // Stacks merge whole or not at all: 40 and 30 stay apart where 64 is the most. Neighbours
    // already emptied are passed over.
    if (theirs.empty() || !mine.same_kind(theirs) || mine.count + theirs.count > mine.stack_max()) continue;
    mine.count += theirs.count;
    // The younger age counts, so merging never shortens the time that the newer items have left.
    self.set(item_entity::age, std::min(self[item_entity::age].value_or(0), other[item_entity::age].value_or(0)));
    give_item(other, {});
    give_item(self, mine);
  }
}

void step_item(Object self, double seconds, const Moved& moved) {
  const double age = self[item_entity::age].value_or(0) + seconds, longest = settings().number("item_entity_ttl", 900);
  const std::string* item = self[item_entity::itemstring];
  self.set(item_entity::age, age);
  // A setting of 0 or less lets items lie for ever.
  if (!item || item->empty() || (longest > 0 && age > longest)) return self.remove();

  if (!moved.touches_ground) {
    self.set(settled, false);
  } else if (!self[settled]) {
    self.set(settled, true);
    self.set_velocity({0, 0, 0});
    merge_around(self);
  }
  // Uses the age from before a merge in this step, which may have lowered the stored one.
  if (age < age_for_collecting || self.parent()) return;  // what something carries isn't collected in passing
  std::vector<Player> near;
  for (const Player player : players())
    if (player.health() > 0 && is_beside(player, self.pos())) near.push_back(player);
  // The nearest player gets first pick; at equal distance the order of players() holds.
  std::ranges::stable_sort(near, {}, [&](Player player) { return distance(player.pos(), self.pos()); });
  for (const Player player : near)
    if (self) collect(self, player);
}

Object add_item_usually(Vec pos, const ItemStack& stack) {
  // Gives an empty Object for an empty stack, and also if the entity can't be added, so callers
  // have to check.
  if (stack.empty()) return {};
  const Object object = add_entity(pos, "__builtin:item");
  if (object) give_item(object, stack);
  return object;
}

}  // namespace

// Initialised at compile time, so global objects in other files can use or replace it while the
// program starts.
constinit Replaceable<Object(Vec, const ItemStack&)> add_item{add_item_usually};

void register_item_entity() {
  register_entity("__builtin:item",
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.3, -0.3, -0.3, 0.3, 0.3, 0.3},
                  .visual = Visual::wielditem,
                  .visible = false,
                  .automatic_rotate = 1.57,
              },
          .on_activate = wake_item,
          .on_step = step_item,
          .on_punch =
              [](Object self, Object puncher) {
                // No age is checked here, so a punch collects even an item just thrown away.
                if (puncher.is_player() && puncher.health() > 0) collect(self, puncher);
                return true;
              },
          .get_staticdata = item_data,
          .fields = {item_entity::set_item(show_item)},
      });
}

}  // namespace engine
