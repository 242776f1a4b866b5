// Riders, and what is held: an attached object stands where its parent holds it.
#include "engine/base/guarded.h"
#include "engine/objects/bodies.h"

namespace engine {
namespace {

// Ties objects to parents and keeps both sides of the link in step: the child's record of where it
// is held, and the parent's list of children. Attaching to a new parent detaches from the former
// one first, and both report to the parent's definition. These handlers may change any link, so a
// link is cleared before its handler runs and conditions are tested again afterwards.
bool holds(Object above, Object below) {
  for (Object o = below; o; o = o.parent())
    if (o == above) return true;
  return false;
}

void tell(Object parent, Handler<void(Object, Object)> EntityDef::*handler, const char* what, Object child) {
  const EntityDef* def = parent.def();
  if (!def || !(def->*handler)) return;
  const auto call = def->*handler;
  guarded(what, def->name, [&] { call(parent, child); });
}

}  // namespace

// Another place at the same parent is no new attachment. Nobody holds what holds him.
void Object::attach(Object parent, Name bone, Vec offset, Vec rotation, bool forced_visible) {
  if (!parent) return detach();
  Body* b = body();
  if (!b || !is_finite(offset) || !is_finite(rotation) || holds(*this, parent)) return;
  // With the same parent only the seat changes: the list of children stays as it is and no handler
  // is called.
  const bool is_new = b->held.parent != parent;
  if (is_new) {
    detach();
    // The handler called by detach may have removed either object, or attached the parent to this
    // one, which would close a loop.
    if (b->gone || !parent || holds(*this, parent)) return;
    parent.body()->children.push_back(*this);
  }
  b->held = {parent, bone, offset, rotation, forced_visible};
  b->velocity = {0, 0, 0};
  place_body(*b, seat_at(*parent.body(), b->held));
  if (is_new) tell(parent, &EntityDef::on_attach_child, "on_attach_child of", *this);
}

void Object::detach() {
  Body* b = body();
  if (!b || !b->held.parent) return;
  // The link is emptied first, so a handler that detaches the same object again finds nothing to
  // do.
  const Object parent = std::exchange(b->held, {}).parent;
  let_fall(*b);
  if (Body* above = parent.body()) std::erase(above->children, *this);
  tell(parent, &EntityDef::on_detach_child, "on_detach_child of", *this);
}

void teleport(Object object, Vec pos) {
  if (!is_finite(pos)) return;
  // A player who stayed attached would be put back on the seat when the parent next moves.
  if (object.is_player()) object.detach();
  object.set_pos(pos);
  std::vector<Object> carried = object.children();
  carried.push_back(object);
  for (const Object who : carried)
    if (who.is_player()) ++find_body(who.id())->player->times_carried;
  on_teleport.run("on_teleport", object);
}
constinit Callbacks<void(Object)> on_teleport;

void let_go(Body& body) {
  body.object.detach();
  // Goes through a copy, since each detach erases from the list itself.
  for (Object child : std::vector(body.children)) child.detach();
}

}  // namespace engine
