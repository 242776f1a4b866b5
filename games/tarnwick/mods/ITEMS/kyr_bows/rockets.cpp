// rockets.cpp: arrows that explode after a second, or at once in a mob.
#include "doc/doc.h"
#include "kyr_bows/parts.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_util/kyr_util.h"
#include "wex_fireworks/wex_fireworks.h"

namespace tarnwick::kyr_bows {
namespace {

constexpr Name rocket = "kyr_bows:rocket", entity = "kyr_bows:rocket_entity";
// Seconds flown so far. It counts up, and step sets the rocket off once it is past `fuse`.
constexpr Field<double> _fuse{"_fuse"};
constexpr double fuse = 1, strength = 3, reach = 8, per_size = 17;

ToolCaps blow(double damage) { return {.interval = 1.0, .damage = {{"fleshy", damage}}}; }

void end(Object self) {
  kyr_burning::extinguish(self);
  kyr_util::remove_entity(self);
}

// The particles come before the check for harmless rockets, so those are seen too but hurt nobody.
// Damage falls by one for each node of distance: if the particle call returns 1, that is 17 at the
// centre and 12 at 5 nodes. Players and mobs within `reach` are hurt, other objects are passed
// over here.
void explode(Object self, Vec pos) {
  const double most = per_size * wex_fireworks::generic_particle_explosion(pos);
  if (self[_harmless]) return end(self);
  const Vec way = normalize(self.velocity());
  kyr_explosions::explode(pos, strength, {}, self);
  for (Object object : objects_near(pos, reach)) {
    const double damage = most - distance(pos, object.pos());
    if (object.is_player()) kyr_util::deal_damage(object, damage, {.type = "explosion"});
    else if (object[is_mob]) object.punch(self, 1.0, blow(damage), way);
  }
  end(self);
}

void step(Object self, double seconds, const Moved& moved) {
  self.get(_fuse) += seconds;
  // Returns at once, because explode has removed the rocket and there is nothing left to move.
  if (*self[_fuse] > fuse) return explode(self, self.pos());
  wex_projectile::update_projectile(self, seconds, moved);
}

// In a player it waits for its second to be over.
void strike(Object self, Vec pos, Object hit) {
  if (self[wex_projectile::_in_player]) return;
  if (!self[_harmless]) hit.punch(self, 1.0, blow(self[_damage].value_or(1)), normalize(self.velocity()));
  // The punch can have consequences that remove the rocket, so it is looked at again before it
  // explodes.
  if (self) explode(self, pos);
}

}  // namespace

void load_rockets() {
  ItemDef def = arrow_item("kyr_bows_rocket.png", {{"ammo", 1}, {"ammo_crossbow", 1}, {"ammo_bow_regular", 1}});
  def.description = S("Explosive Arrow");
  def.fields.set(_tt_help(cat(S("Ammunition for crossbows"), "\n", S("Explodes after a second"))));
  def.fields.set(_doc_items_longdesc(S(
      "An arrow with a firework rocket. It explodes a second after the shot, or at once when it hits a creature, and "
      "hurts everybody within 8 blocks.")));
  def.fields.set(_doc_items_usagehelp(S(
      "Put it anywhere in your inventory: crossbows load it as they load arrows, but bows don't. It can also be shot "
      "by a dispenser.")));
  def.fields.set(_on_collide_with_entity(strike));
  register_craftitem(rocket, def);
  // Starts from the plain arrow and changes only looks and step. What happens on a hit isn't set
  // here but in the item's field above, and the entity's name must stay the item's with "_entity"
  // added.
  EntityDef flying = arrow_entity();
  flying.properties.mesh = "kyr_bows_rocket.obj";
  flying.properties.textures = {"kyr_bows_rocket.png"};
  flying.properties.visual_size = Vec{2.5, 2.5, 2.5};
  flying.on_step = step;
  wex_projectile::register_(entity, flying);
  register_shaped(rocket, {{"kyr_core:paper"}, {"wex_fireworks:rocket"}, {arrow}});
  doc::sub::identifier::register_object(entity, "craftitems", rocket);
}

}  // namespace tarnwick::kyr_bows
