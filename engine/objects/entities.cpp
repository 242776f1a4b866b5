// The life of an entity: it is added, wakes and sleeps with its block, takes its steps and goes.
#include <algorithm>
#include <cmath>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/objects/bodies.h"

namespace engine {
namespace {

// Leads entities from being added or woken, through their steps, to sleep or removal. Both
// beginnings build a body from a stored record and activate it; both ends deactivate it, release
// its parent and children and forget it. In a step each one moves before its handler is called,
// and afterwards those that have come into a block that isn't active are put away. Handlers may
// remove entities at nearly every point, so gone is tested after them; the memory of a gone body
// has to last until the loops here are through.
constexpr double world_edge = 31'000;  // nothing is kept beyond

Body& make_entity(const StoredEntity& from, const EntityDef& def) {
  Body& body = make_body(from.pos);
  body.def = &def;
  body.properties = def.properties;
  body.armor = def.armor.size() ? def.armor : Groups{{"fleshy", 100}};
  body.velocity = from.velocity;
  body.rotation.y = from.yaw;
  // The definition may allow less than was stored: a health of 20 under a maximum of 10 becomes
  // 10.
  body.health = std::min<double>(from.health, def.properties.hp_max);
  body.data = from.data;
  return body;
}

void activate(Body& body, double seconds_asleep) {
  const auto handler = body.def->on_activate;
  if (handler)
    guarded("on_activate of", body.def->name, [&] { handler(body.object, std::string(body.data), seconds_asleep); });
}

// A handler that fails leaves what it said the last time.
void ask_for_data(Body& body) {
  const auto handler = body.def->get_staticdata;
  if (handler) guarded("get_staticdata of", body.def->name, [&] { body.data = handler(body.object); });
}

void deactivate(Body& body, bool removed) {
  const auto handler = body.def->on_deactivate;
  if (handler) guarded("on_deactivate of", body.def->name, [&] { handler(body.object, removed); });
}

StoredEntity stored(const Body& body) {
  return {body.def->name, body.pos, body.velocity, body.rotation.y, body.health, body.data};
}

void sleep(Body& body, Block& block) {
  if (body.leaving) return;
  // Set before the handler runs, so that removing the entity from within it does nothing and it
  // isn't deactivated twice.
  body.leaving = true;
  deactivate(body, false);
  // An entity that isn't to be saved ends here for good. The others are asked for their data after
  // on_deactivate, so what that handler changed is stored as well.
  if (body.properties.saved) {
    ask_for_data(body);
    block.asleep.push_back(stored(body));
  }
  block.changed = true;
  let_go(body);
  forget_body(body);
}

// Gives a list of its own, since the callers' handlers may change the cell while they go through
// it.
std::vector<Body*> entities_in(Pos block) {
  std::vector<Body*> found;
  if (const Cell* cell = find_cell(block))
    for (const Cell::Entry& entry : cell->all)
      if (entry.body->def) found.push_back(entry.body);
  std::sort(found.begin(), found.end(), [](const Body* a, const Body* b) { return a->object < b->object; });
  return found;
}

// Toward where it goes, not faster than it may turn.
void turn_to_movement(Body& body, double seconds) {
  const Vec v = body.velocity;
  // Almost without horizontal speed there is no direction to turn to, so the yaw stays.
  if (std::abs(v.x) + std::abs(v.z) < 0.001) return;
  constexpr double circle = 2 * M_PI;
  const double wanted = yaw_of(v) + *body.properties.face_movement * M_PI / 180;
  // Finds the shorter way round: from 350 to 10 degrees it is 20 forward, not 340 back. With a
  // limit of 90 degrees a second and a step of 0.1 s, 9 of them are turned now. A limit of 0 or
  // less means turning at once.
  const double turn = std::remainder(wanted - body.rotation.y, circle);
  const double most = body.properties.face_movement_max_turn * M_PI / 180 * seconds;
  body.rotation.y += most > 0 ? std::clamp(turn, -most, most) : turn;
  carry_children(body);
}

// Whether it lies where it lay, on the same node and pulled in the same way.
bool lies_still(const Body& body) {
  const auto& rest = body.rest;
  if (!rest || body.velocity != Vec{0, 0, 0} || body.pos != rest->pos || body.acceleration != rest->pull) return false;
  const Block* block = find_block(block_of(rest->on));
  const int cell = cell_of(rest->on);
  return block && block->ids[cell] == rest->id && block->bytes[cell] == rest->byte;
}
void note_rest(Body& body) {
  const Vec pull = body.acceleration;
  const std::vector<Collision>& hits = body.moved.collisions;
  body.rest = {};
  // Only a body without speed that is pulled straight down can be at rest; any sideways pull might
  // still move it.
  if (body.velocity != Vec{0, 0, 0} || pull.x != 0 || pull.z != 0 || pull.y >= 0) return;
  if (!body.moved.touches_ground) return;  // it may have hit a ceiling
  // Just one node is remembered, so the body must have met exactly one, and no object, which could
  // walk away unnoticed.
  if (hits.size() != 1 || hits[0].axis != 'y' || hits[0].with_object) return;
  const Pos on = hits[0].node;
  const Block* block = find_block(block_of(on));
  // The shape of a connected node depends on its neighbours, and a change of those wouldn't show
  // in the id and byte that lies_still compares.
  if (!block || item_of_id(block->ids[cell_of(on)]).node_box.kind == Boxes::connected) return;
  body.rest = {body.pos, pull, on, block->ids[cell_of(on)], block->bytes[cell_of(on)]};
}

void move(Body& body, double seconds) {
  if (body.held.parent) {
    // The parent decides where it is; collisions from before it was attached must not reach
    // on_step again.
    body.moved = {};
    return;
  }
  // Spares the search for collisions. What the last motion met is kept, so on_step still hears
  // that the body touches the ground.
  if (lies_still(body)) return;
  if (!body.properties.physical) {
    const Vec before = body.velocity;
    body.velocity += body.acceleration * seconds, body.moved = {};
    // Uses the mean of old and new speed: from rest, a pull of -10 over 0.1 s gives a speed of -1
    // and a way of -0.05.
    const Vec way = (before + body.velocity) / 2 * seconds;
    if (way != Vec{0, 0, 0} && is_finite(way)) place_body(body, body.pos + way);
    return;
  }
  const Properties& p = body.properties;
  Motion motion = move_box(body.object.collision_box(), body.pos, body.velocity, body.acceleration, seconds,
      p.step_height, body.object, p.collides_with_objects);
  body.velocity = motion.velocity;
  body.moved = std::move(motion.moved);
  const Vec before = body.pos;
  if (motion.pos != before) place_body(body, motion.pos);
  if (p.footsteps && body.moved.touches_ground) walk(body, before);
  note_rest(body);
}

}  // namespace

void sleep_strays() {
  // The size is read anew each time, because handlers called on the way may add entities; these
  // are looked at in the same pass.
  for (std::size_t i = 0; i < bodies().size(); ++i) {
    Body& body = *bodies()[i];
    // Taking the mark back means that a body is looked at again only after it has entered another
    // block.
    if (body.gone || !body.def || !std::exchange(body.came, false)) continue;
    const Pos at = body.cell->block;
    if (std::max({std::abs(body.pos.x), std::abs(body.pos.y), std::abs(body.pos.z)}) > world_edge) {
      body.object.remove();
      continue;
    }
    if (const Block* block = find_block(at); block && block->active) continue;
    Block* block = load_block(at);
    // A sleeping entity needs a block to be stored in, so one is made where none can be loaded.
    sleep(body, block ? *block : make_block(at));
  }
}

Object add_entity(Vec pos, Name name, const std::string& data) {
  const EntityDef* def = find_entity_def(name);
  if (!def || !is_finite(pos) || !is_generated(node_at(pos))) return {};
  Body& body = make_entity({name, pos, {0, 0, 0}, 0, static_cast<double>(def->properties.hp_max), data}, *def);
  activate(body, 0);
  // on_activate may have removed the entity already; the handle returned then finds nothing.
  // Asking now gives the body data to store even if a later get_staticdata fails.
  if (!body.gone) ask_for_data(body);
  return body.object;
}

void Object::remove() {
  Body* b = body();
  // Players don't go this way. The last test also stops a call from within on_deactivate.
  if (!b || b->player || b->leaving) return;
  b->leaving = true;
  deactivate(*b, true);
  let_go(*b);
  forget_body(*b);
}

void Object::rightclick(Object clicker) {
  const EntityDef* d = def();
  if (!d || !d->on_rightclick) return;
  const auto handler = d->on_rightclick;
  guarded("on_rightclick of", d->name, [&] { handler(*this, clicker); });
}

void step_entities(double seconds) {
  // Entities added by handlers during this step lie beyond the count and take their first step
  // next time.
  const std::size_t count = bodies().size();
  for (std::size_t i = 0; i < count; ++i) {
    Body& body = *bodies()[i];
    if (body.gone || !body.def) continue;
    move(body, seconds);
    if (body.properties.face_movement && !body.held.parent) turn_to_movement(body, seconds);
    if (const auto handler = body.def->on_step)
      guarded("on_step of", body.def->name, [&] { handler(body.object, seconds, body.moved); });
  }
  sleep_strays();
}

void wake_entities(Block& block, double seconds_asleep) {
  std::vector<StoredEntity> unknown;
  // The list is taken out of the block first, as handlers may put entities to sleep there
  // meanwhile. Those without a definition go back in, so they aren't lost while a module is
  // absent.
  for (StoredEntity& entity : std::exchange(block.asleep, {})) {
    const EntityDef* def = find_entity_def(entity.name);
    if (def) activate(make_entity(entity, *def), seconds_asleep);
    else unknown.push_back(std::move(entity));
  }
  for (StoredEntity& entity : unknown) block.asleep.push_back(std::move(entity));
}

void sleep_entities(Block& block) {
  // The handler of one entity may have removed another that is still in the list.
  for (Body* body : entities_in(block.at))
    if (!body->gone) sleep(*body, block);
}

void save_entities(Block& block) {
  for (Body* body : entities_in(block.at)) {
    if (body->gone || !body->properties.saved) continue;
    ask_for_data(*body);
    // Asked again, because get_staticdata may remove the very entity it describes, which then must
    // not be stored.
    if (!body->gone) block.asleep.push_back(stored(*body));
  }
}

}  // namespace engine
