// What one asks an object, and what one sets on it. A gone one answers nothing and takes nothing.
#include "engine/objects/bodies.h"

namespace engine {
namespace {

// Methods that return a reference need something that outlives the call when the body is gone.
constexpr Properties no_properties{};
constexpr Groups no_armor{};
constinit const std::string no_text;

// No box at all is sound, and so is one without thickness. A NaN or infinite edge isn't, nor one
// whose low side lies above its high side.
bool is_sound(const Maybe<Box>& box) {
  if (!box) return true;
  const Vec low{box->x0, box->y0, box->z0}, high{box->x1, box->y1, box->z1};
  return is_finite(low) && is_finite(high) && low.x <= high.x && low.y <= high.y && low.z <= high.z;
}

}  // namespace

Pointed pointed_object(Object object) { return {Pointed::object, {}, {}, object.id()}; }
// Pointing at anything but an object gives nobody.
Object Pointed::target() const { return kind == object ? Object(object_id) : Object(); }

// Looked up by id on each call and not kept in the handle, which is why a handle may outlive its
// body. Each method asks once and tests the result before use.
Body* Object::body() const { return find_body(id_); }
bool Object::is_player() const {
  const Body* b = body();
  return b && b->player;
}
Name Object::entity_name() const {
  const Body* b = body();
  return b && b->def ? b->def->name : Name();
}
const std::string& Object::name() const {
  const Body* b = body();
  return b && b->player ? b->player->name : no_text;
}
const EntityDef* Object::def() const {
  const Body* b = body();
  return b ? b->def : nullptr;
}

// The entity's own value hides the one of the definition. The result points into one of these
// records, or is null when neither has the name.
const FieldValue* Object::find_field(Name name) const {
  const Body* b = body();
  if (!b) return nullptr;
  if (const FieldValue* own = b->fields.find(name)) return own;
  return b->def ? b->def->fields.find(name) : nullptr;
}
// A reference has to refer to something, so for a gone object the scrap kept under its id takes
// what is written.
Record& Object::fields() const {
  Body* b = body();
  return b ? b->fields : scrap_of(id_).fields;
}
Inventory& Object::inventory() const {
  Body* b = body();
  return b ? b->inventory : scrap_of(id_).inventory;
}

// The origin also stands for a gone object; find_pos tells the two apart.
Vec Object::pos() const {
  const Body* b = body();
  return b ? b->pos : Vec{0, 0, 0};
}
std::optional<Vec> Object::find_pos() const {
  const Body* b = body();
  return b ? std::optional(b->pos) : std::nullopt;
}
// An attached body stays put, as its parent decides where it is. Once that parent is gone,
// held.parent tests false and the body can be set again.
void Object::set_pos(Vec pos) {
  Body* b = body();
  if (!b || b->held.parent || !is_finite(pos)) return;
  place_body(*b, pos);
  let_fall(*b);
}
void Object::move_to(Vec pos) { set_pos(pos); }

Vec Object::velocity() const {
  const Body* b = body();
  return b ? b->velocity : Vec{0, 0, 0};
}
void Object::set_velocity(Vec velocity) {
  if (Body* b = body(); b && is_finite(velocity)) b->velocity = velocity;
}
// The sum goes through the check in set_velocity, so one that overflows to infinity leaves the old
// velocity as it was.
void Object::add_velocity(Vec velocity) { set_velocity(this->velocity() + velocity); }
Vec Object::acceleration() const {
  const Body* b = body();
  return b ? b->acceleration : Vec{0, 0, 0};
}
void Object::set_acceleration(Vec acceleration) {
  if (Body* b = body(); b && is_finite(acceleration)) b->acceleration = acceleration;
}
double Object::yaw() const { return rotation().y; }
// Writes all three angles back through set_rotation, so the check, the wrapping for players and
// the carrying of children hold here too.
void Object::set_yaw(double yaw) {
  const Vec r = rotation();
  set_rotation({r.x, yaw, r.z});
}
Vec Object::rotation() const {
  const Body* b = body();
  return b ? b->rotation : Vec{0, 0, 0};
}
void Object::set_rotation(Vec rotation) {
  Body* b = body();
  if (!b || !is_finite(rotation)) return;
  // Only a player's yaw is brought within a turn; an entity keeps the number it was given.
  b->rotation = b->player ? Vec{rotation.x, within_turn(rotation.y), rotation.z} : rotation;
  // Has to follow the new rotation, since where the children are depends on it.
  carry_children(*b);
}

Box Object::collision_box() const { return properties().collision_box.value_or({-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}); }
// Falls back to the collision box, and that one to a full node around the position.
Box Object::selection_box() const { return properties().selection_box.value_or(collision_box()); }
const Properties& Object::properties() const {
  const Body* b = body();
  return b ? b->properties : no_properties;
}

// Health above a lowered maximum is cut without a callback.
void Object::set_properties(const Properties& properties) {
  Body* b = body();
  if (!b) return;
  // The old properties are kept so that a bad box or eye height can be put back on its own, while
  // the rest of the change stands.
  const Properties old = std::exchange(b->properties, properties);
  for (const auto box : {&Properties::collision_box, &Properties::selection_box})
    if (!is_sound(properties.*box)) b->properties.*box = old.*box;
  if (!std::isfinite(properties.eye_height)) b->properties.eye_height = old.eye_height;
  b->rest = {};
  // The health of a player who is still joining is left alone, whatever the maximum is now.
  if (b->player && b->player->joining) return;
  // Health 20 under a new maximum of 10 becomes 10, and a negative maximum counts as 0. A raised
  // maximum heals nobody.
  b->health = std::min<double>(b->health, std::max(0, static_cast<int>(properties.hp_max)));
}
const Groups& Object::armor() const {
  const Body* b = body();
  return b ? b->armor : no_armor;
}
void Object::set_armor(const Groups& armor) {
  if (Body* b = body()) b->armor = armor;
}
double Object::health() const {
  const Body* b = body();
  return b ? b->health : 0;
}

Object Object::parent() const {
  const Body* b = body();
  return b ? b->held.parent : Object();
}
// Points into the body, so it shouldn't be kept; null when there is no parent or the parent is
// gone.
const Object::Attachment* Object::attachment() const {
  const Body* b = body();
  return b && b->held.parent ? &b->held : nullptr;
}
// A copy, so a caller can detach the children while walking through them.
std::vector<Object> Object::children() const {
  const Body* b = body();
  return b ? b->children : std::vector<Object>();
}

void Object::set_animation(const Animation& animation) {
  if (Body* b = body()) b->animation = animation;
}
Object::Animation Object::animation() const {
  const Body* b = body();
  return b ? b->animation : Animation();
}
void Object::set_animation_speed(double speed) {
  if (Body* b = body()) b->animation.speed = speed;
}
void Object::set_sprite(const Sprite& sprite) {
  if (Body* b = body()) {
    // The cell is kept in the properties as well, and sprite() reads it from there, so a later
    // set_properties can change it too.
    b->properties.sprite_x = sprite.x;
    b->properties.sprite_y = sprite.y;
    b->sprite = sprite;
  }
}
Object::Sprite Object::sprite() const {
  Sprite sprite = body() ? body()->sprite : Sprite();
  sprite.x = properties().sprite_x;
  sprite.y = properties().sprite_y;
  return sprite;
}
void Object::set_bone(Name bone, const Bone& how) {
  if (Body* b = body()) b->bones[bone] = how;
}
Object::Bone Object::bone(Name bone) const {
  const Body* b = body();
  // Without a body there is no map to search; the empty iterator just gives the expression its
  // type, and the test of b below keeps it from being used.
  const auto found = b ? b->bones.find(bone) : decltype(b->bones.find(bone)){};
  return b && found != b->bones.end() ? found->second : Bone();
}
void Object::set_texture_modifier(const std::string& modifier) {
  if (Body* b = body()) b->texture_modifier = modifier;
}
const std::string& Object::texture_modifier() const {
  const Body* b = body();
  return b ? b->texture_modifier : no_text;
}

ItemStack Object::wielded() const {
  const Body* b = body();
  return b && b->player ? b->inventory.get("main", b->player->wield_slot) : ItemStack();
}
bool Object::set_wielded(ItemStack stack) {
  Body* b = body();
  // False for a gone object, an entity, or a slot beyond the end of the main list; the stack is
  // then not stored.
  if (!b || !b->player || b->player->wield_slot > b->inventory.size("main")) return false;
  b->inventory.set("main", b->player->wield_slot, std::move(stack));
  return true;
}

}  // namespace engine
