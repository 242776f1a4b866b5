// wex_projectile.cpp: how projectiles come, fly and end.
#include "kyr_util/kyr_util.h"
#include "kyr_util/steps.h"
#include "wex_projectile/parts.h"

namespace tarnwick::wex_projectile {
namespace {

// Set by create and taken away by the first step that gets as far as repair_start, so it exists
// only in between.
constexpr Field<Vec> _starting_velocity{"_starting_velocity"};
// In seconds. create writes it into the projectile's own maximum_time, which update_projectile
// prefers to the one of its kind.
constexpr double usual_time = 300;

struct State {
  // Read once, when the state is made; a later change of the setting isn't noticed by a state that
  // exists already.
  double gravity = settings().number("movement_gravity", 9.81);
};
PerGame<State> state;

// Whatever slowed it down in the moment of its making doesn't count.
void repair_start(Object self) {
  const Vec* start = self[_starting_velocity];
  if (!start) return;
  const double speed = length(*start), change = distance(*start, self.velocity());
  // Made with 30 and now at 20 in the same direction, the change is 10, less than 30, so it gets
  // its 30 back. One that was stopped entirely has a change of 30 and stays stopped. A caller who
  // alters the velocity right after create by less than its speed has that undone as well.
  if (speed > change) self.set_velocity(*start);
  self.fields().remove(_starting_velocity.name);
}

// False: one of them has ended the step.
bool behave(Object self, double seconds, const Projectile& kind) {
  // A behaviour may remove the projectile, so the object and its mark are checked after each call,
  // before the next one touches it.
  for (const Behavior& behavior : kind.behaviors)
    if (behavior(self, seconds) || !self || self[kyr_util::_removed]) return false;
  return true;
}

const Module module{"wex_projectile", {.needs = {"kyr_util", "kyr_burning"}}};

}  // namespace

// x comes first in atan2, so the angle is counted from the z axis: flying along +z gives -pi/2,
// along +x gives -pi.
double heading(Vec velocity) { return -std::atan2(velocity.x, velocity.z) - M_PI / 2; }

const Projectile& kind_of(Object self) {
  // For objects without a definition or without the field. Callers thus get a valid reference,
  // with no behaviours and with gravity.
  static const Projectile none{};
  const EntityDef* def = self.def();
  const Projectile* kind = def ? def->fields[_wex_projectile] : nullptr;
  return kind ? *kind : none;
}

void register_(Name name, EntityDef def) {
  const Projectile* kind = def.fields[_wex_projectile];
  if (!kind) throw std::logic_error("wex_projectile.register() requires definition to define _wex_projectile");
  if (!kind->behaviors.size())
    throw std::logic_error("wex_projectile.register() requires definition to define _wex_projectile.behaviors");
  // The message counts from one, the loop from zero.
  for (std::size_t i = 0; i < kind->behaviors.size(); ++i)
    if (!kind->behaviors[i]) throw std::logic_error(cat("def._wex_projectile.behaviors[", i + 1, " is malformed"));
  // A definition with its own on_step keeps it, and must call update_projectile itself if it wants
  // the usual step.
  if (!def.on_step) def.on_step = update_projectile;
  def.properties.clears_fences = true;
  // Its behaviours say whom it hits. Who throws one down as they fall would bump into it.
  def.properties.collides_with_objects = false;
  // The former handler is captured before it is replaced. The flight begins first, so that handler
  // already finds it when it runs.
  def.on_activate = [own = def.on_activate](Object self, const std::string& data, double seconds_asleep) {
    begin_flight(self, self.pos());
    own(self, data, seconds_asleep);
  };
  register_entity(name, def);
}

void projectile_physics(Object self, std::optional<Vec> given, Vec acceleration, double seconds) {
  const std::optional<Vec> pos = self.find_pos();
  if (!pos) return;
  Vec velocity = given.value_or(self.velocity());
  const Projectile& kind = kind_of(self);
  if (!kind.ignore_gravity) acceleration.y -= state->gravity;
  if (kind.liquid_drag) {
    if (const ItemDef& in = def_at(node_at(*pos)); in.liquid != Liquid::none) {
      // Viscosity 1 gives 0.88 as the base of what is kept, and from 8.8 on it stays at 0.1, so
      // that it can't reach zero or go below. Only the horizontal parts are slowed.
      const double left = kyr_util::kept(std::max(0.1, 0.98 - 0.1 * in.viscosity), seconds);
      for (double* part : {&velocity.x, &velocity.z})
        if (std::abs(*part) > 0.001) *part *= left;
    }
  }
  self.set_velocity(velocity);
  self.set_acceleration(acceleration);
  // A stuck one still gets velocity and acceleration, but keeps the rotation with which it went
  // in.
  if (self[_stuck]) return;
  // The y of a unit vector is the sine of its climb: 0.5 means 30 degrees upwards.
  const double pitch = std::asin(normalize(velocity).y);
  self.set_rotation({0, heading(velocity) + kind.yaw_offset, pitch + kind.pitch_offset});
}

Object create(Name name, const Options& options) {
  Object made = add_entity(options.pos, name, options.staticdata);
  if (!made) return made;
  const Vec velocity = options.dir ? *options.dir * options.velocity : Vec{0, 0, 0};
  // Drag works against the flight: velocity 20 and drag 0.5 brake with 10, whatever the sign of
  // drag. This acceleration lasts until the next call of projectile_physics sets another. The
  // length of dir counts too, as it is multiplied by the velocity.
  projectile_physics(made, velocity, velocity * -std::abs(options.drag));
  // An id that is given wins over the owner object.
  if (!options.owner_id.empty()) made.set(_owner, options.owner_id);
  else if (options.owner) made.set(_owner, kyr_util::get_entity_id(options.owner));
  made.set(_starting_velocity, made.velocity());
  made.set(_startpos, options.pos);
  made.set(maximum_time, usual_time);
  if (options.extra) made.set(extra, options.extra);
  // Begins the flight anew at the hand, in place of the spot where the entity was added.
  if (options.hand) begin_flight(made, *options.hand);
  return made;
}

void update_projectile(Object self, double seconds, const Moved& moved) {
  const std::optional<Vec> pos = self.find_pos();
  if (!pos || self[kyr_util::_removed]) return;
  look_back(self, seconds, moved);
  repair_start(self);
  const Projectile& kind = kind_of(self);
  self.set(timer, self[timer].value_or(0) + seconds);
  // Checked before the behaviours, so one whose time is over meets nobody in this step. Its own
  // limit comes first, then that of its kind.
  if (*self[timer] > self[maximum_time].value_or(kind.maximum_time)) return kyr_util::remove_entity(self);
  if (behave(self, seconds, kind)) {
    // Asked only now, because a behaviour may have made it stick in this very step.
    if (!self[_stuck]) projectile_physics(self, {}, {0, 0, 0}, seconds);
    // The position read at the start of the step, which the next step compares with its own.
    self.set(_last_pos, *pos);
  }
  // Reached also when a behaviour has ended the step, even by removing the projectile.
  end_step(self);
}

// Holds only what is set, and set_own_table leaves alone what is absent, so a projectile without
// its own limit still follows its kind afterwards. The timer isn't included.
Value own_table(Object self) {
  Value table = Value::table();
  if (const auto most = self[maximum_time]) table.set("maximum_time", *most);
  if (const Value* data = self[extra]) table.set("extra", *data);
  return table;
}
void set_own_table(Object self, const Value& table) {
  if (const Value& most = table["maximum_time"]) self.set(maximum_time, most.number());
  if (const Value& data = table["extra"]) self.set(extra, data);
}

Value look_of(Object self) {
  Value textures = Value::table();
  for (const Text& texture : self.properties().textures) textures.add(texture.str());
  return Value::table({{"mesh", self.properties().mesh.str()}, {"textures", textures}});
}
void set_look(Object self, const Value& look) {
  if (!look.is_table()) return;
  self.change_properties([&](Properties& p) {
    p.mesh = look["mesh"].text();
    // Emptied first, or the textures would be added behind the old ones. The table counts from
    // one.
    p.textures = {};
    for (std::size_t i = 1; i <= look["textures"].size(); ++i) p.textures.add(look["textures"][i].text());
  });
}

void replace_with_item_drop(Object self, Vec pos) {
  const std::string* own = self[_arrow_item];
  const ItemStack item = ItemStack::read(own ? *own : kind_of(self).item.str());
  const bool comes_back = !item.empty() && self[_collectable] && !is_creative("");
  if (Object dropped = comes_back ? add_item(pos, item) : Object()) {
    dropped.set_velocity({0, 0, 0});
    dropped.set_yaw(self.yaw());
  }
  // Must come before the removal: that can run an _on_remove handler such as drop_back of the
  // spears, which would otherwise drop the item a second time. It is set even when nothing was
  // dropped.
  self.set(_picked_up, true);
  kyr_util::remove_entity(self);
}

}  // namespace tarnwick::wex_projectile
