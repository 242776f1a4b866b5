// objects.cpp: players and entities alike: hurting them, naming them, and the wear of what they hold.
#include <numbers>
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_util/objects.h"
#include "tt/tt.h"

namespace tarnwick::kyr_util {

// The target's own handler comes first and replaces everything else. Mobs lose health in their own
// field, and only players and the remaining entities use the engine's health.
void deal_damage(Object target, double damage, const kyr_damage::Reason& reason) {
  if (!target) return;
  if (!target.is_player()) {
    if (const auto* own = target[takes_damage]; own && *own) return (*own)(target, damage, reason);
    if (target[is_mob]) {
      // A mob at 0 or below takes no further wound, but still returns below without touching the
      // engine's health.
      if (const double left = target[tarnwick::health].value_or(0); left > 0) {
        target.set(tarnwick::health, left - damage);
        kyr_damage::note_wound(target, reason.type, reason.source);
      }
      return;
    }
  }
  if (target.armor()["immortal"] > 0 || target.health() <= 0) return;
  HealthReason engine{.called = reason.called};
  // The full reason travels inside the engine's one, so code that sees the change of health can
  // read it there.
  engine.fields.set(kyr_damage::_kyr_reason, reason);
  target.set_health(target.health() - damage, engine);
}

// Follows the same split as `deal_damage`: the field for mobs, the engine's health for everyone
// else.
double get_hp(Object object) { return object[is_mob] ? object[tarnwick::health].value_or(0) : object.health(); }

double calculate_durability(const ItemStack& stack) {
  const int unbreaking = kyr_enchanting::get_enchantment(stack, "unbreaking");
  // Level 1 divides by 0.6 + 0.4 / 2 = 0.8, so 100 uses become 125. However high the level, the
  // result stays below uses / 0.6.
  if (const double uses = group(stack.name, "kyr_armor_uses"); uses > 0)
    return unbreaking > 0 ? uses / (0.6 + 0.4 / (unbreaking + 1)) : uses;
  // Here the enchantment multiplies: level 2 makes three times the uses. The tool's first dig
  // group is asked only when neither value is given, and 0 means that the item doesn't wear.
  if (const auto uses = stack.def().fields[_kyr_uses]) return *uses * (std::max(0, unbreaking) + 1);
  const List<DigGroup> groups = stack.tool_caps().groups;
  return stack.def().tool && groups.size() > 0 ? groups[0].uses : 0;
}

void use_item_durability(ItemStack& stack, int uses) {
  if (const double durability = calculate_durability(stack); durability > 0)
    stack.wear_by_uses(static_cast<int>(std::lround(durability)), uses);
  tt::reload_itemstack_description(stack);
}

// An inventory that the object already carries wins. A new one is made only on request and if the
// entity knows how, so callers have to expect null.
Inventory* get_inventory(Object object, bool create) {
  if (object.is_player()) return &object.inventory();
  if (const auto* own = object[carried]) return (*own)(object);
  const auto* make = object[create_inventory];
  return create && make ? (*make)(object) : nullptr;
}

ItemStack get_wielded_item(Object object) { return object.is_player() ? object.wielded() : ItemStack(); }

std::string get_object_name(Object object) {
  if (object.is_player()) return object.name();
  // An empty name tag counts as none, and the search goes on to the description and then the
  // entity's type.
  if (const std::string* name = object[nametag]; name && !name->empty()) return *name;
  if (const Text* text = object[description]) return text->str();
  return object.entity_name().str();
}

Object replace_mob(Object object, Name entity) {
  if (!object) return {};
  // Position and yaw are read first, since the old object can't be asked after its removal.
  const Vec pos = object.pos();
  const double yaw = object.yaw();
  object.remove();
  Object now = add_entity(pos, entity);
  now.set_yaw(yaw);
  return now;
}

std::optional<Pointed> get_pointed_thing(Player player, bool liquids) {
  const Vec eye = player.pos() + Vec{0, player.eye_height(), 0};
  const std::vector<Hit> hits = cast_ray(eye, eye + player.look_dir() * 5, false, liquids);
  if (hits.empty()) return {};
  return hits.front().what;
}

Vec get_object_center(Object object) {
  const Box box = object.collision_box();
  // Adds half the height: a box from 0 to 1.8 gives a point 0.9 above the object's position.
  return object.pos() + Vec{0, (box.y1 - box.y0) / 2, 0};
}

void set_bone_position(Object object, Name name, std::optional<Vec> position, std::optional<Vec> rotation) {
  constexpr double degrees = 180 / std::numbers::pi;
  Object::Bone bone = object.bone(name);
  const auto changes = [](const std::optional<Vec>& to, const Object::BonePart& now, double scale = 1) {
    // Both sides are rounded to whole numbers before comparing. Rotations are scaled to degrees
    // first, so tiny turns don't cause an update.
    return to && now.absolute && node_at(*to * scale) != node_at(now.value * scale);
  };
  if (!changes(position, bone.position) && !changes(rotation, bone.rotation, degrees)) return;
  if (position) bone.position = {*position, true, 0.1};
  if (rotation) bone.rotation = {*rotation, true, 0.1};
  object.set_bone(name, bone);
}

bool check_area_protection(Pos corner, Pos other_corner, Object player, double spacing) {
  const auto found = protected_in(corner, other_corner, player.name(), spacing);
  // Recorded at the protected position that was found, not at a corner of the area.
  if (found) record_violation(*found, player.name());
  return found.has_value();
}

// True means refused. Asking also records a violation, so call it for a real attempt and not just
// to look.
bool check_position_protection(Pos pos, Object player) {
  if (!is_protected(pos, player.name())) return false;
  record_violation(pos, player.name());
  return true;
}

}  // namespace tarnwick::kyr_util
