// arrows.cpp: the arrow, as an item and in flight.
#include "doc/doc.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_bows/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bows {
namespace {

using namespace wex_projectile;

constexpr Name entity = "kyr_bows:arrow_entity";
constexpr Name archers[] = {"mobs_yrm:skeleton", "mobs_yrm:stray", "mobs_yrm:witherskeleton"};
constexpr double sniper_distance = 20, drawn_trace = 9;

bool can_be_hit(Object object) { return object.is_player() || object[is_mob] || object[_hittable_by_projectile]; }

void sniper(Object self, Vec pos, Object hit) {
  const Object* source = self[_source_object];
  const Vec* start = self[_startpos];
  if (!source || !source->is_player() || !start || hit.is_player() || kyr_util::get_hp(hit) <= 0) return;
  for (const Name archer : archers)
    if (hit.is(archer) && distance(pos, *start) >= sniper_distance) kyr_achievements::unlock(source->name(), "kyr:snipeSkeleton");
}

void strike(Object self, Vec pos, Object hit) {
  if (!can_be_hit(hit)) return;
  sniper(self, pos, hit);
  if (const Name* item = self[_arrow_item])
    if (const auto* hook = item_def(*item).fields[_on_collide_with_entity]) (*hook)(self, pos, hit);
  if (!self) return;
  if (const int left = self[_piercing].value_or(0); left > 0) return self.set(_piercing, left - 1);
  if (!hit.is_player()) kyr_util::remove_entity(self);
}

void hit_sound(Vec pos, Object hit) {
  if (hit.is_player()) play_sound({"kyr_bows_hit_player", 0.1}, {.to = hit.name()}, true);
  else play_sound({"kyr_bows_hit_other", 0.3}, {.pos = pos, .distance = 16}, true);
}

// What lasts while its block sleeps.
constexpr const Field<double>* numbers[] = {&_damage, &maximum_time};
constexpr const Field<bool>* flags[] = {&_is_critical, &_stuck, &_collectable, &_in_player};

std::string save(Object self) {
  Value data = Value::table();
  for (const Field<double>* field : numbers) if (const auto value = self[*field]) data.set(field->name.str(), *value);
  for (const Field<bool>* field : flags) if (self[*field]) data.set(field->name.str(), true);
  if (const Vec* start = self[_startpos]) data.set("startpos", *start);
  if (const Vec* last = self[_last_pos]) data.set("last_pos", *last);
  if (const Pos* in = self[_stuckin]) data.set("stuckin", *in);
  if (const Name* item = self[_arrow_item]) data.set("arrow_item", *item);
  if (const std::string* item = self[_itemstring]) data.set("itemstring", *item);
  const List<Text> textures = self.properties().textures;
  if (textures.size()) data.set("texture", textures[0].str());
  return serialize(data);
}

void wake(Object self, const std::string& text) {
  self.set_armor({{"immortal", 1}});
  const Value data = text.empty() ? Value() : deserialize(text);
  if (!data.is_table()) return;
  for (const Field<double>* field : numbers) if (const Value& value = data[field->name.str()]) self.set(*field, value.number());
  for (const Field<bool>* field : flags) if (data[field->name.str()].flag()) self.set(*field, true);
  if (const auto start = data["startpos"].pos()) self.set(_startpos, *start);
  if (const auto last = data["last_pos"].pos()) self.set(_last_pos, *last);
  if (const auto in = data["stuckin"].pos()) self.set(_stuckin, node_at(*in));
  if (const Value& item = data["arrow_item"]) self.set(_arrow_item, Name(item.text()));
  if (const Value& item = data["itemstring"]) self.set(_itemstring, item.text());
  if (const Value& texture = data["texture"]) self.change_properties([&](Properties& p) { p.textures = {Text(texture.text())}; });
  if (self[_in_player]) kyr_util::remove_entity(self);
}

bool cool_off(Object self, double seconds) {
  if (const double left = self[_deflection_cooloff].value_or(0); left > 0) self.set(_deflection_cooloff, left - seconds);
  return false;
}

}  // namespace

EntityDef arrow_entity() {
  return {
      .properties = {.physical = true, .collides_with_objects = false, .collision_box = Box{-0.19, -0.125, -0.19, 0.19, 0.125, 0.19}, .pointable = false,
                     .visual = Visual::mesh, .visual_size = Vec{-1, 1, 1}, .mesh = "kyr_bows_arrow.obj", .textures = {"kyr_bows_arrow.png"}},
      .on_activate = wake,
      .on_punch = [](Object self) { return self[_stuck] ? self.set(_stuckrechecktimer, 5) : void(), true; },
      .get_staticdata = save,
      .fields = {_damage(1), _is_arrow(true), _wex_projectile({
          .behaviors = {sticks, burns, has_tracer, has_owner_grace_distance, cool_off, collides_with_solids, raycast_collides_with_entities},
          .maximum_time = 60,
          .liquid_drag = true,
          .hide_tracer = [](Object self) { return self[_stuck] || self[_in_player] || self[_damage].value_or(0) < drawn_trace; },
          .sticks_in_nodes = true,
          .sticks_in_players = true,
          .survive_collision = true,
          .damages_players = true,
          .damage = [](Object self) { return self[_damage].value_or(1); },
          .on_collide_with_entity = strike,
          .on_entity_collision = hit_sound,
      })},
  };
}

ItemDef arrow_item(Text image, const Groups& groups) {
  return {
      .description = S("Arrow"),
      .groups = groups,
      .inventory_image = image,
      .fields = {
          _tt_help(cat(S("Ammunition"), "\n", S("Damage from bow: 1-10"), "\n", S("Damage from dispenser: 3"))),
          _doc_items_longdesc(cat(S("Arrows are ammunition for bows and dispensers."), "\n",
                                  S("An arrow fired from a bow has a regular damage of 1-9. At full charge, there's a 20% chance of a critical hit dealing 10 damage instead. An arrow fired "
                                    "from a dispenser always deals 3 damage."), "\n",
                                  S("Arrows might get stuck on solid blocks and can be retrieved again. They are also capable of pushing wooden buttons."))),
          _doc_items_usagehelp(S("To use arrows as ammunition for a bow, just put them anywhere in your inventory, they will be used up automatically. To use arrows as ammunition for a "
                                 "dispenser, place them in the dispenser's inventory. To retrieve an arrow that sticks in a block, simply walk close to it.")),
          _on_dispense(dispense_arrow),
      },
  };
}

Answer dispense_arrow(ItemStack& stack, Pos dispenser, Pos, const Node&, Pos direction) {
  shoot_arrow({.arrow_item = stack.name, .pos = Vec(dispenser) + Vec(direction) * 0.51, .dir = Vec(direction), .power = 19});
  return {};
}

void load_arrows() {
  register_craftitem(arrow, arrow_item("kyr_bows_arrow_inv.png", {{"ammo", 1}, {"ammo_bow", 1}, {"ammo_bow_regular", 1}, {"ammo_crossbow", 1}}));
  register_(entity, arrow_entity());
  on_respawn.add([](Player player) {
    for (Object object : player.children())
      if (contains(object.entity_name().text(), entity.text())) object.remove();
    return false;
  });
  register_shaped("kyr_bows:arrow 4", {{"kyr_core:flint"}, {"kyr_core:stick"}, {"kyr_mobitems:feather"}});
  register_alias("kyr_throwing:arrow", arrow);
  doc::sub::identifier::register_object(entity, "craftitems", arrow);
}

}  // namespace tarnwick::kyr_bows
