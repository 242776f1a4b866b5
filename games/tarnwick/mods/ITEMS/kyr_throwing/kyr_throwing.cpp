// kyr_throwing.cpp: snowballs, eggs and ender pearls, and how they and others are thrown.
#include "kyr_throwing/kyr_throwing.h"
#include "engine/client/seen.h"
#include "engine/defs/losses.h"
#include "engine/mapgen/spawn_point.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_target/kyr_target.h"
#include "kyr_util/kyr_util.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_throwing {
namespace {

using wex_projectile::Projectile, wex_projectile::impact;

// What flies for an item, and how fast when the throw names no speed of its own.
struct Flying {
  Name entity;
  double speed;
};
struct State {
  // Filled by register_throwable_object, for other modules' items too, and read by throw_item.
  std::map<Name, Flying> by_item{};
};
PerGame<State> state;

// In seconds of flight. Without it a projectile could hit its thrower right where it starts.
constexpr double thrower_is_safe_for = 1;

// Who throws from a saddle doesn't hit the horse.
bool may_hit(Object self, Object object) {
  const Object* thrower = self[_thrower];
  // A timer that isn't set yet counts as 0, which is fresh.
  const bool is_fresh = self[wex_projectile::timer].value_or(0) < thrower_is_safe_for;
  if (is_fresh && thrower && (object == *thrower || object == thrower->parent())) return false;
  // Players, mobs and entities that ask for it are hit; the projectile passes by other objects,
  // such as dropped items.
  return object.is_player() || object[is_mob] || object[wex_projectile::_hittable_by_projectile];
}

// Does nothing unless a node was hit and it is a target that is off, so it can be called for every
// impact.
void hit_target(Object self) {
  const std::optional<Pos> hit = wex_projectile::node_hit(self);
  if (hit && node_name(*hit) == "kyr_target:target_off") kyr_target::hit(*hit, 0.4);
}

void snow_burst(Object self) {
  const Vec* last = self[wex_projectile::_last_pos];
  // The flakes start at the last place before the impact, if one is known, and fly back the way
  // the ball came, spread by 2 to each side and thrown up by 3 to 5.
  const Vec pos = last ? *last : self.pos(), back = -normalize(self.velocity());
  add_spawner({
      .pos = pos,
      .velocity = {back + Vec{-2, 3, -2}, back + Vec{2, 5, 2}},
      .acceleration = Vec{0, -9.81, 0},
      .life = {1, 3},
      .size = 0.7,
      .amount = 20,
      .seconds = 0.001,
      .collides = true,
      .vanishes = true,
      .texture = cat("weather_pack_snow_snowflake", random_int(1, 2), ".png"),
  });
}

// Finds a free place for the chicks first, then rolls the dice: one egg in 8 hatches, and one in
// 32 of those brings four chicks, which is 1 in 256 of all eggs.
void hatch(Object self) {
  // A step of 0.35 back from the impact, out of what was hit. Right before a dispenser that step
  // leads into the dispenser: from 0.6 in front of its centre to 0.25. Then the node the egg
  // itself is in is taken.
  const Vec before = self.pos() - normalize(self.velocity()) * 0.35;
  const bool was_inside = def_at(node_at(before)).walkable;  // of the dispenser that has just thrown it
  const Vec pos = was_inside ? Vec(node_at(self.pos())) : round_away(before);
  if (random_int(1, 8) != 1) return;
  constexpr Name chicken = "mobs_yrm:chicken";
  kyr_mobs::spawn_child(pos, chicken);
  if (random_int(1, 32) != 1) return;
  // Three more around the first, at least 0.7 away from it.
  for (const Vec beside : {Vec{0.7, 0, 0}, Vec{-0.7, 0, -0.7}, Vec{-0.7, 0, 0.7}})
    kyr_mobs::spawn_child(pos + beside, chicken);
}

// Into the free space before what it hit.
Vec landing(Vec pos, Vec velocity, const Node& node) {
  const auto solid = [](const Node& at) {
    const ItemDef* def = find_item(at.name);
    // An unknown node counts as solid.
    return !def || def->walkable;
  };
  Vec to = pos;
  if (solid(node) && find_item(node.name)) {
    // Steps back along the axis on which the pearl flew fastest, by that part of its direction:
    // straight along z, to.z goes back by 1.
    const Vec way = normalize(velocity);
    const double x = std::abs(way.x), y = std::abs(way.y), z = std::abs(way.z);
    if (z > std::max(x, y)) to.z -= way.z;
    else if (x > y) to.x -= way.x;
    else to.y += way.y > 0 ? -2.3 : way.y < 0 ? 0.5 : 0;
  }
  // The step back may itself end in something solid, as in a corner or a low room. Then a pearl
  // that was falling goes up and any other goes down.
  if (solid(get_node(node_at(to)))) to.y += velocity.y < 0 ? 0.5 : -2.3;
  return to;
}

void teleport(Object self, Vec pos) {
  // Comes before the returns below, so a target is set off even when nobody is teleported.
  hit_target(self);
  const std::optional<Pos> hit = wex_projectile::node_hit(self);
  const std::string* owner = self[wex_projectile::_owner];
  // The owner is kept by name and may have left the game meanwhile; then the pearl has no effect
  // on anyone.
  Player thrower = owner ? find_player(*owner) : Player();
  const Node node = get_node(node_at(pos));
  // "ignore" stands for nodes that aren't loaded or lie beyond the map, where nobody should be
  // put.
  const bool is_at_end_of_map = node.name == "ignore" || (hit && node_name(*hit) == "ignore");
  if (is_at_end_of_map || !thrower) return;
  // Read before the teleport, for the endermite appears where the thrower stood.
  const Vec old = thrower.pos();
  const Vec to = landing(pos, self.velocity(), node);
  // Where the landing place hurts, the thrower goes exactly there and isn't moved to a better one.
  engine::teleport(thrower, hurts(get_node(node_at(to))) ? to : free_place(to));
  kyr_util::deal_damage(thrower, 5, {.type = "fall"});
  if (random_int(1, 20) == 1) add_entity(old, "mobs_yrm:endermite");
}

// Makes both halves of a throwable: the entity that flies, with the item's picture, and the item
// that throws it. Callers give only what happens on impact; behaviors and allow_punching are set
// here for all of them.
void register_throwable(Name item, const ItemDef& def, double size, Projectile flies) {
  flies.behaviors = {wex_projectile::collides_with_entities, wex_projectile::collides_with_solids};
  flies.allow_punching = may_hit;
  const Name entity = cat(item, "_entity");
  wex_projectile::register_(entity,
      EntityDef{
          .properties =
              {
                  .physical = true,
                  .collision_box = Box{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1},
                  .pointable = false,
                  .visual = Visual::sprite,
                  .visual_size = Vec{size, size, size},
                  .textures = {def.inventory_image},
              },
          .fields = {wex_projectile::_wex_projectile(flies)},
      });
  ItemDef thrown = def;
  thrown.on_use = get_player_throw_function();
  thrown.fields.add(shoots_at(default_velocity));
  thrown.fields.add(_doc_items_usagehelp(S("Use the punch key to throw (“use”).")));
  register_craftitem(item, thrown);
  // Must follow the registration of the entity, which it looks up and throws without.
  register_throwable_object(item, entity);
}

void load() {
  register_throwable("kyr_throwing:snowball",
      ItemDef{
          .description = S("Snowball"),
          .groups = {{"weapon_ranged", 1}},
          .inventory_image = "kyr_throwing_snowball.png",
          .fields = {_tt_help(S("Throwable")), _on_dispense(dispense_function), engine::is_common(true),
              _doc_items_longdesc(S(
                  "Snowballs can be thrown or launched from a dispenser for fun. They hurt blazes, and "
                  "trigger targets."))},
      },
      0.5,
      {
          .damage_groups = {{"snowball_vulnerable", 3}},
          .on_collide_with_solid =
              [](Object self) {
                hit_target(self);
                snow_burst(self);
              },
          .on_collide_with_entity = [](Object self) { snow_burst(self); },
          .on_solid_collision = impact("kyr_throwing_snowball_impact_hard", 0.7, 16),
          .on_entity_collision = impact("kyr_throwing_snowball_impact_soft", 0.7, 16),
      });
  // Shared by both kinds of impact of the egg.
  const auto crack = impact("kyr_throwing_egg_impact", 0.5, 10);
  register_throwable("kyr_throwing:egg",
      ItemDef{
          .description = S("Egg"),
          .groups = {{"craftitem", 1}},
          .inventory_image = "kyr_throwing_egg.png",
          .fields = {_tt_help(cat(S("Throwable"), "\n", S("Chance to hatch chicks when broken"))),
              _on_dispense(dispense_function),
              _doc_items_longdesc(S("Eggs can be thrown or launched from a dispenser and break on impact. There is a "
                                    "small chance that 1 or even 4 chicks will pop out of the egg."))},
      },
      0.45,
      {
          .on_collide_with_solid =
              [](Object self) {
                hit_target(self);
                hatch(self);
              },
          .on_collide_with_entity = hatch,
          .on_solid_collision = crack,
          .on_entity_collision = crack,
      });
  // Has no dispense handler, unlike the two above: teleport needs an owner to move.
  register_throwable("kyr_throwing:ender_pearl",
      ItemDef{
          .description = S("Ender Pearl"),
          .groups = {{"transport", 1}},
          .inventory_image = "kyr_throwing_ender_pearl.png",
          .wield_image = "kyr_throwing_ender_pearl.png",
          .stack_max = 16,
          .fields = {_tt_help(cat(S("Throwable"), "\n",
                         colored(kyr_colors::YELLOW, S("Teleports you on impact for cost of 5 HP")))),
              _doc_items_longdesc(S(
                  "An ender pearl is an item which can be used for teleportation at the cost of health. It can be "
                  "thrown, and teleports the thrower to its impact location when it hits a solid block or a plant. "
                  "Each teleportation hurts the user by 5 hit points."))},
      },
      0.9,
      {
          .collides_with = {"kyr_core:vine", "kyr_core:deadbush", "group:flower", "group:sapling", "group:plant",
              "group:mushroom"},
          .on_collide_with_solid = teleport,
          .on_collide_with_entity = teleport,
      });
}

const Module module{"kyr_throwing", {.needs = {"kyr_mobs", "kyr_util", "wex_projectile", "kyr_target"}}, load};

}  // namespace

void register_throwable_object(Name item, Name entity, double speed) {
  const EntityDef* def = find_entity_def(entity);
  if (!def) throw std::logic_error(cat(entity, " not registered"));
  if (!def->fields[wex_projectile::_wex_projectile]) throw std::logic_error(cat(entity, " is no projectile"));
  // Registering an item again replaces its entity and speed.
  state->by_item[item] = {entity, speed};
}

Object throw_item(Name item, Vec pos, Vec direction, Object thrower, std::optional<double> speed) {
  // Comes before the sound, so an item that doesn't fly makes no noise.
  const auto found = state->by_item.find(item);
  if (found == state->by_item.end()) return {};
  play_sound({"kyr_throwing_throw", 0.4}, {.pos = pos, .distance = 16}, true);
  const Flying& kind = found->second;
  const Object made = wex_projectile::create(
      kind.entity, {.pos = pos, .dir = direction, .velocity = speed.value_or(kind.speed), .drag = 3, .owner = thrower});
  // may_hit reads this to spare the thrower at the start of the flight.
  made.set(_thrower, thrower);
  if (thrower) made.set(_source_object, thrower);
  return made;
}

Thrower get_player_throw_function(Name, std::optional<double> speed) {
  // Only the speed is kept. The entity is found through the item in hand at the moment of the
  // throw, so one handler serves any registered item.
  return [speed](ItemStack& stack, Object user, const Pointed&) {
    const Player player(user);
    if (!player) return stack;
    // From 1.5 above the feet, about where the player looks from.
    throw_item(stack.name, player.pos() + Vec{0, 1.5, 0}, player.look_dir(), player, speed);
    if (!is_creative(player.name())) stack.take();
    return stack;
  };
}

Answer dispense_function(ItemStack& stack, Pos dispenser, Pos, const Node&, Pos direction) {
  // 0.51 from the centre is just outside the dispenser's face at 0.5. No thrower is named, so the
  // projectile belongs to nobody.
  throw_item(stack.name, Vec(dispenser) + Vec(direction) * 0.51, Vec(direction));
  return {};
}

}  // namespace tarnwick::kyr_throwing
