// item_entity.cpp: what can burn and lies in lava or flames goes up in smoke.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// An item that burns is therefore not lost at once; after each check the count begins again.
constexpr double seconds_between_checks = 10;
constexpr Field<int> flammable{"flammable"};
constexpr Field<double> ignite_timer{"ignite_timer"};

struct UsualItem {
  EntityDef usual{};
};
// Keeps the engine's own definition, which set_item and step call before they add their part.
PerGame<UsualItem> usual_item;

// The usual function runs first because it fills in the itemstring read below. Items with a rating
// of 0 get no field, and step passes over them.
void set_item(Object self, const std::optional<std::string>& item) {
  (*usual_item->usual.fields[item_entity::set_item])(self, item);
  const std::string* held = self[item_entity::itemstring];
  if (!held) return;
  if (const int rating = group(ItemStack::read(*held).name, "flammable")) self.set(flammable, rating);
}

void go_up_in_smoke(Object self) {
  const Vec pos = self.pos();
  self.remove();
  play_sound({"default_item_smoke"}, {.pos = pos, .distance = 8}, true);
  add_spawner({
      .pos = {pos + Vec{-0.1, 0.1, -0.1}, pos + Vec{0.1, 0.2, 0.1}},
      .velocity = Vec{0, 2.5, 0},
      .acceleration = {Vec{-0.15, -0.02, -0.15}, Vec{0.15, -0.01, 0.15}},
      .life = {4, 6},
      .size = 5,
      .amount = 3,
      .seconds = 0.1,
      .collides = true,
      .texture = "default_item_smoke.png",
  });
}

void step(Object self, double seconds, const Moved& moved) {
  usual_item->usual.on_step(self, seconds, moved);
  // The usual step may have removed the object, so it is checked again before its fields are read.
  if (!self || !self[flammable]) return;
  // A reference into the object's fields: adding to it and resetting it change the stored time
  // directly.
  double& since = self.get(ignite_timer);
  if ((since += seconds) <= seconds_between_checks) return;
  since = 0;
  const auto node = find_node(node_at(self.pos()));
  if (!node) return;
  // The ratings are multiplied, so either one being 0 prevents a fire. The random number runs from
  // 0 to chance and only 0 spares the item: 2 times 1 burns two times in three. Lava skips the
  // draw.
  const int chance = *self[flammable] * group(*node, "igniter");
  if (group(*node, "lava") > 0 || (chance > 0 && random_int(0, chance) != 0)) (*self[burn_up])(self);
}

}  // namespace

void load_item_entity() {
  constexpr Name item = "__builtin:item";
  // The original has to be stored before the new definition takes its name; otherwise step and
  // set_item would call themselves.
  usual_item->usual = *find_entity_def(item);
  EntityDef def = usual_item->usual;
  def.on_step = step;
  def.fields.set(item_entity::set_item(set_item));
  def.fields.set(burn_up(go_up_in_smoke));
  register_entity(":__builtin:item", def);
}

}  // namespace brenmoor::default_
