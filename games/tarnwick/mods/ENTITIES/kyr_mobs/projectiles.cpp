// projectiles.cpp: what mobs shoot: fireballs, spit and the like. It flies straight on until it hits something or ends.
#include "kyr_burning/kyr_burning.h"
#include "kyr_mobs/parts.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_mobs {
namespace {

using kyr_util::remove_entity;
using wex_projectile::Projectile;

// A shot starts close to its shooter and would otherwise hit him at once.
constexpr double owner_is_safe_for = 2;  // seconds
constexpr Field<const MobArrow*> kind_of{"kyr_mobs:kind"};
// Where the shot was at the end of its last step.
constexpr Field<Vec> lastpos{"lastpos"};

// A shot without an owner spares nobody, and one without a timer counts as just launched.
bool is_safe_from(Object self, Object object) {
  const std::string* owner = self[wex_projectile::_owner];
  return self[wex_projectile::timer].value_or(0) < owner_is_safe_for && owner &&
         *owner == kyr_util::get_entity_id(object);
}

// Nodes that can be walked through, such as water, and unknown ones don't stop it. hit_node is
// called unchecked because register_arrow asks for collisions with solids only if the kind has
// one.
void hit_solid(const MobArrow& kind, Object self, Vec pos, const Node& node) {
  if (const ItemDef* def = find_item(node.name); !def || !def->walkable) return;
  kind.hit_node(self, pos, node);
  const Vec* last = self[lastpos];
  // The item appears where the shot was before this step, outside the node it hit. A shot that
  // hits in its first step has no such place yet, and the item goes one node above the hit.
  if (kind.drop) add_item(last ? *last : pos + Vec{0, 1, 0}, ItemStack(self.entity_name()));
  remove_entity(self);
}

// A player is dealt with by hit_player or not at all. Shots of the same kind and the shooter in
// his grace time are passed over. A mob gets hit_mob if the kind has it and otherwise hit_object,
// like other objects. Where no handler fits, the early return keeps the shot.
void hit_entity(const MobArrow& kind, Object self, Object object) {
  if (object.is_player() && kind.hit_player) {
    kind.hit_player(self, object);
  } else {
    if (object.is_player() || object.is(self.entity_name()) || is_safe_from(self, object)) return;
    if (object[is_mob] && kind.hit_mob) kind.hit_mob(self, object);
    else if (kind.hit_object) kind.hit_object(self, object);
    else return;
  }
  remove_entity(self);
}

// A hit sends it back, and its first shooter isn't safe from it any more.
void fly_back(Object self, Object puncher, Vec direction) {
  // The speed stays the same if direction has length one. The owner decides whom the shot spares,
  // and the source object is whom who_is_behind names for the harm it does, so both have to
  // change.
  self.set_velocity(direction * length(self.velocity()));
  self.set(wex_projectile::_owner, kyr_util::get_entity_id(puncher));
  self.set(_source_object, puncher);
}

void follow_target(const MobArrow& kind, Object self, Vec pos) {
  const Object* target = self[_target];
  if (!target) return;
  // Forgets a target that is gone, so that later steps keep the last course without looking for
  // it.
  if (!target->find_pos()) return self.fields().remove(_target.name);
  // If no part of the target is open to it, the shot keeps its present course.
  if (const std::optional<Vec> part = open_part(pos, *target)) self.set_velocity(direction(pos, *part) * kind.velocity);
}

}  // namespace

// Turns the description of a shot into an entity with the behaviours its handlers need: it
// collides with entities or solids only if the kind has a handler for them, and without hit_node
// it passes through nodes.
void register_arrow(Name name, const MobArrow& arrow) {
  if (name.empty()) return;
  // The handlers below outlive this call, so they hold the kept pointer and not the reference to
  // arrow.
  const MobArrow* kind = keep(arrow);
  Projectile flies{
      .ignore_gravity = true,
      .passes_nodes = !arrow.hit_node,
      .damages_players = true,
      .damage_groups = arrow.damage,
  };
  flies.behaviors.add(wex_projectile::has_owner_grace_distance);
  if (arrow.hit_player || arrow.hit_mob || arrow.hit_object)
    flies.behaviors.add(wex_projectile::collides_with_entities);
  if (arrow.hit_node) flies.behaviors.add(wex_projectile::collides_with_solids);
  // The kind can only forbid more: even if its own allow_punching agrees, the shooter stays exempt
  // during his grace time.
  flies.allow_punching = [kind](Object self, Object object) {
    return !(kind->allow_punching && kind->allow_punching(self, object) == false) && !is_safe_from(self, object);
  };
  flies.on_collide_with_solid = [kind](Object self, Vec pos, const Node& node) { hit_solid(*kind, self, pos, node); };
  flies.on_collide_with_entity = [kind](Object self, Vec, Object object) { hit_entity(*kind, self, object); };

  // A kind with its own on_step replaces update_arrow altogether, and has to call it itself if it
  // wants the lifetime, the tail and the homing.
  EntityDef def{
      .properties =
          {
              .collision_box = arrow.collisionbox,
              .visual = arrow.visual,
              .visual_size = arrow.visual_size,
              .textures = arrow.textures,
              .glow = arrow.glow,
          },
      .on_activate = arrow.on_activate,
      .on_step = arrow.on_step ? arrow.on_step : Handler<void(Object, double)>(update_arrow),
      .on_punch =
          [kind](Object self, Object puncher, std::optional<double>, const ToolCaps&, Vec direction) {
            // A kind's own on_punch takes the place of flying back.
            if (kind->on_punch) kind->on_punch(self, puncher, direction);
            else fly_back(self, puncher, direction);
            return true;
          },
      .fields = {kind_of(kind), velocity(arrow.velocity), homing(arrow.homing),
          tarnwick::_is_fireball(arrow._is_fireball), _is_arrow(!arrow._is_fireball),
          wex_projectile::_wex_projectile(flies)},
  };
  if (arrow.rotate) def.properties.face_movement = *arrow.rotate - M_PI / 180;
  for (const FieldValue& field : arrow.fields) def.fields.add(field);
  wex_projectile::register_(name, def);
}

void update_arrow(Object self, double seconds) {
  wex_projectile::update_projectile(self, seconds);
  // The update above may have hit something and removed the shot, so its position has to be asked
  // for afterwards.
  const std::optional<Vec> pos = self.find_pos();
  if (!pos) return;
  const MobArrow& kind = **self[kind_of];
  // A shot whose switch wasn't set goes in its first step; the others go when their timer has
  // passed the lifetime or they leave the world.
  if (!self[switch_] || self[wex_projectile::timer].value_or(0) > kind._lifetime || !within_limits(*pos)) {
    kyr_burning::extinguish(self);
    return remove_entity(self);
  }
  if (!kind.tail_texture.empty())
    add_particle({
        .pos = *pos,
        .life = kind.expire,
        .size = kind.tail_size,
        .texture = kind.tail_texture.str(),
        .glow = kind.glow,
    });
  if (self[homing]) follow_target(kind, self, *pos);
  // Set last, so that a hit during the next step finds the place from before that step.
  self.set(lastpos, *pos);
}

// The type is looked up once, here and not at the hit, so a type has to be registered before this
// call; otherwise the shot counts as an arrow.
Handler<void(Object, Object)> get_arrow_damage_func(double damage, Name type) {
  if (!kyr_damage::find_type(type)) type = "arrow";
  return [damage, type](Object self, Object object) {
    kyr_util::deal_damage(object, damage, {.type = type, .direct = self});
  };
}

}  // namespace tarnwick::kyr_mobs
