// The life of an entity: it is added, wakes and sleeps with its block, takes its steps and goes.
#include "engine/objects/bodies.h"
#include <algorithm>

namespace engine {
namespace {

Body& make_entity(const StoredEntity& from, EntityDef& def) {
  Body& body = make_body(from.pos);
  body.name = def.name, body.def = &def;
  body.properties = def.properties;
  body.armor = def.armor;
  body.velocity = from.velocity;
  body.rotation.y = from.yaw;
  body.health = from.health;
  return body;
}

}  // namespace

Object add_entity(Vec pos, Name name, const std::string& data) {
  EntityDef* def = find_entity_def(name);
  if (!def || !is_finite(pos) || !is_generated(node_at(pos))) return {};
  const Object object = make_entity({.name = name, .pos = pos, .velocity = {0, 0, 0}, .health = def->properties.hp_max}, *def).object;
  if (def->on_activate) def->on_activate(object, data, 0);
  if (object && def->get_staticdata) def->get_staticdata(object);
  return object;
}

void Object::remove() {
  Body* b = body();
  if (!b || b->player) return;
  if (b->def->on_deactivate) b->def->on_deactivate(*this, true);
  forget_body(*b);
}

void step_entities(double seconds) {
  const std::size_t count = bodies().size();
  for (std::size_t i = 0; i < count; ++i) {
    Body& body = *bodies()[i];
    if (body.gone || !body.def) continue;
    if (body.def->on_step) body.def->on_step(body.object, seconds, {});
  }
}

constinit Replaceable<Object(Vec, const ItemStack&)> add_item;

}  // namespace engine
