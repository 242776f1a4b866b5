// arrows.cpp: the arrow, as an item and in flight.
#include "doc/doc.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_bows/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bows {
namespace {

using namespace wex_projectile;

// Defines the arrow item and the entity that flies, sticks and can be saved. launch in
// kyr_bows.cpp creates the entity and fills its fields; after that wex_projectile runs the
// behaviors listed in arrow_entity and calls back into strike and hit_sound. save and wake walk
// the same three lists, flags, places and texts, so a field added to one of them is both written
// and restored. dispense_arrow uses the same shooting path as the bow, but without a shooter or a
// bow.
constexpr Name entity = "kyr_bows:arrow_entity";
constexpr Name archers[] = {"mobs_yrm:skeleton", "mobs_yrm:stray", "mobs_yrm:witherskeleton"};
constexpr double sniper_distance = 20, drawn_trace = 9;

bool can_be_hit(Object object) { return object.is_player() || object[is_mob] || object[_hittable_by_projectile]; }

void sniper(Object self, Vec pos, Object hit) {
  const Object* source = self[_source_object];
  const Vec* start = self[_startpos];
  if (!source || !source->is_player() || !start || hit.is_player()) return;
  for (const Name archer : archers)
    if (hit.is(archer) && distance(pos, *start) >= sniper_distance)
      kyr_achievements::unlock(source->name(), "kyr:snipeSkeleton");
}

void strike(Object self, Vec pos, Object hit) {
  if (!can_be_hit(hit)) return;
  sniper(self, pos, hit);
  // The hook comes from the item that was shot, so another kind of arrow can add its own effect on
  // a hit and still use this function.
  if (const std::string* item = self[_arrow_item]) {
    const ItemStack shot = ItemStack::read(*item);
    if (const auto* hook = shot.def().fields[_on_collide_with_entity]) (*hook)(self, pos, hit);
  }
  // The hook may have removed the arrow, and nothing below may touch it then.
  if (!self) return;
  // A hit uses up one level and the arrow flies on. With _piercing at 2, the first two hits leave
  // 1 and then 0, and a third one on a creature removes the arrow. Players use up levels too.
  if (const int left = self[_piercing].value_or(0); left > 0) return self.set(_piercing, left - 1);
  // In a player the arrow has to remain, since sticks_in_players lets it stay there.
  if (!hit.is_player()) kyr_util::remove_entity(self);
}

void hit_sound(Vec pos, Object hit) {
  // The player who was hit hears this alone; other hits are heard around the place itself.
  if (hit.is_player()) play_sound({"kyr_bows_hit_player", 0.1}, {.to = hit.name()}, true);
  else play_sound({"kyr_bows_hit_other", 0.3}, {.pos = pos, .distance = 16}, true);
}

// What lasts while its block sleeps.
struct SavedFlag {
  const char* key;
  const Field<bool>* field;
};
constexpr SavedFlag flags[] = {{"is_critical", &_is_critical}, {"stuck", &_stuck}, {"stuckin_player", &_in_player},
    {"collectable", &_collectable}, {"harmless", &_harmless}};
struct SavedPlace {
  const char* key;
  const Field<Vec>* field;
};
constexpr SavedPlace places[] = {{"startpos", &_startpos}, {"last_pos", &_last_pos}};
struct SavedText {
  const char* key;
  const Field<std::string>* field;
};
constexpr SavedText texts[] = {{"arrow_item", &_arrow_item}, {"itemstring", &_itemstring}};

std::string save(Object self) {
  Value data = Value::table({{"damage", self[_damage].value_or(1)}, {"wex_projectile", own_table(self)}});
  // Flags that are off are not written. wake leaves a field alone when its key is missing, so
  // absent and false come to the same.
  for (const auto& [key, field] : flags)
    if (self[*field]) data.set(key, true);
  for (const auto& [key, field] : places)
    if (const Vec* place = self[*field]) data.set(key, *place);
  for (const auto& [key, field] : texts)
    if (const std::string* text = self[*field]) data.set(key, *text);
  if (const Pos* in = self[_stuckin]) data.set("stuckin", *in);
  data.set("properties", look_of(self));
  return serialize(data);
}

void wake(Object self, const std::string& text) {
  // Stands before the early return so that a new arrow, which has no saved text, gets it as well.
  self.set_armor({{"immortal", 1}});
  const Value data = text.empty() ? Value() : deserialize(text);
  // Without a table there is nothing to restore, and the defaults from arrow_entity stay.
  if (!data.is_table()) return;
  self.set(_damage, data["damage"].number(1));
  set_own_table(self, data["wex_projectile"]);
  for (const auto& [key, field] : flags)
    if (data[key].flag()) self.set(*field, true);
  for (const auto& [key, field] : places)
    if (const auto place = data[key].pos()) self.set(*field, *place);
  for (const auto& [key, field] : texts)
    if (const Value& value = data[key]) self.set(*field, value.text());
  if (const auto in = data["stuckin"].pos()) self.set(_stuckin, node_at(*in));
  if (const Player shooter = find_player(data["shootername"].text())) self.set(_source_object, shooter);
  set_look(self, data["properties"]);
  // Has to come after the flags are restored. An arrow that was in a player is not attached to him
  // again but removed.
  if (self[_in_player]) kyr_util::remove_entity(self);
}

bool cool_off(Object self, double seconds) {
  if (const double left = self[_deflection_cooloff].value_or(0); left > 0)
    self.set(_deflection_cooloff, left - seconds);
  return false;
}

}  // namespace

EntityDef arrow_entity() {
  return {
      .properties =
          {
              .physical = true,
              .collides_with_objects = false,
              .collision_box = Box{-0.19, -0.125, -0.19, 0.19, 0.125, 0.19},
              .pointable = false,
              .visual = Visual::mesh,
              .visual_size = Vec{-1, 1, 1},
              .mesh = "kyr_bows_arrow.obj",
              .textures = {"kyr_bows_arrow.png"},
          },
      .on_activate = wake,
      .on_punch =
          [](Object self) {
            if (self[_stuck]) self.set(_stuckrechecktimer, 5);
            return true;
          },
      .get_staticdata = save,
      .fields = {_damage(1), _is_arrow(true),
          _wex_projectile({
              .behaviors = {sticks, burns, has_tracer, has_owner_grace_distance, cool_off,
                  raycast_collides_with_entities, collides_with_solids},
              .maximum_time = 60,
              .liquid_drag = true,
              .hide_tracer =
                  [](Object self) {
                    // A partly drawn bow gives at most 8, the floor of 9 times a ratio below 1, so
                    // without the power enchantment a bow's arrow shows its tracer only after a
                    // full draw.
                    return self[_stuck] || self[_in_player] || self[_damage].value_or(0) < drawn_trace;
                  },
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
      .fields =
          {
              _tt_help(cat(S("Ammunition"), "\n", S("Damage from bow: 1-10"), "\n", S("Damage from dispenser: 3"))),
              _doc_items_longdesc(cat(S("Arrows are ammunition for bows and dispensers."), "\n",
                  S("An arrow fired from a bow has a regular damage of 1-9. At full charge, there's a 20% chance of a "
                    "critical hit dealing 10 damage instead. An arrow fired from a dispenser always deals 3 damage."),
                  "\n",
                  S("Arrows might get stuck on solid blocks and can be retrieved again. They are also capable of "
                    "pushing wooden buttons."))),
              _doc_items_usagehelp(S(
                  "To use arrows as ammunition for a bow, just put them anywhere in your inventory, they will be "
                  "used up automatically. To use arrows as ammunition for a dispenser, place them in the dispenser's "
                  "inventory. To retrieve an arrow that sticks in a block, simply walk close to it.")),
              _on_dispense(dispense_arrow),
          },
  };
}

Answer dispense_arrow(ItemStack& stack, Pos dispenser, Pos, const Node&, Pos direction) {
  // A node reaches 0.5 from its centre, so 0.51 starts the arrow just outside the dispenser. The
  // power replaces the usual speed of a bow, and the stack is only read here, not reduced.
  shoot_arrow({
      .arrow_item = stack.name,
      .pos = Vec(dispenser) + Vec(direction) * 0.51,
      .dir = Vec(direction),
      .power = 19,
  });
  return {};
}

void load_arrows() {
  register_craftitem(arrow,
      arrow_item(
          "kyr_bows_arrow_inv.png", {{"ammo", 1}, {"ammo_bow", 1}, {"ammo_bow_regular", 1}, {"ammo_crossbow", 1}}));
  // launch builds the entity's name from the item's name plus "_entity", so the two names have to
  // change together.
  register_(entity, arrow_entity());
  on_respawn.add([](Player player) {
    // Takes off the arrows still attached to the player. The name only has to contain that of the
    // arrow entity, so longer names built on it match too.
    for (Object object : player.children())
      if (contains(object.entity_name().text(), entity.text())) object.remove();
    return false;
  });
  register_shaped("kyr_bows:arrow 4", {{"kyr_core:flint"}, {"kyr_core:stick"}, {"kyr_mobitems:feather"}});
  register_alias("kyr_throwing:arrow", arrow);
  doc::sub::identifier::register_object(entity, "craftitems", arrow);
}

}  // namespace tarnwick::kyr_bows
