// thrown.cpp: bottles that fly and break.
#include "engine/client/bursts.h"
#include "engine/client/seen.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/parts.h"
#include "kyr_target/kyr_target.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_potions {
namespace {

// Speeds are in nodes per second; throw_height is the hand's height above the player's position,
// and is also part of the grace distance in register_thrown.
constexpr double throw_speed = 10, dispense_speed = 22, throw_height = 1.64;

// The strength moves from the item to the flying object, because the stack is out of reach when
// the bottle breaks; flying_strength reads it back there.
void fill(Object bottle, const ItemStack& potion) {
  const Strength strength = strength_of(potion);
  bottle.set(_potency, strength.potent);
  bottle.set(_plus, strength.plus);
}

void play_throw(Vec pos) { play_sound({"kyr_throwing_throw", 0.4}, {.pos = pos, .distance = 16}, true); }

void throw_bottle(ItemStack& potion, Player player, Name bottle) {
  play_throw(player.pos());
  const Vec look = player.look_dir(), hand = player.pos() + Vec{0, throw_height, 0};
  // The bottle starts one look vector ahead of the hand, and the hand is passed along as well.
  const Object thrown = wex_projectile::create(
      bottle, {.pos = hand + look, .dir = look, .velocity = throw_speed, .owner = player, .hand = hand});
  // The thrower is kept twice: is_obj_hit compares the name, and thrower_of returns the object
  // that is answerable for the harm.
  thrown.set(_thrower, player.name());
  thrown.set(_source_object, player);
  fill(thrown, potion);
  if (!is_creative(player.name())) potion.take();
}

// For direction {1, 0, 0} the mouth is 0.51 from the dispenser's centre, just outside its face,
// and the bottle starts at 1.51. No thrower is set, so thrower_of gives an empty Object later. The
// stack is only read here, not reduced.
void dispense_bottle(const ItemStack& potion, Pos dispenser, Pos direction, Name bottle) {
  const Vec mouth = dispenser + 0.51 * Vec(direction), start = mouth + Vec(direction);
  play_throw(start);
  const Object thrown =
      wex_projectile::create(bottle, {.pos = start, .dir = Vec(direction), .velocity = dispense_speed, .hand = mouth});
  fill(thrown, potion);
}

// Both collision handlers end here. Strength and thrower are read from the bottle itself, since
// the handlers know nothing of the throw.
void shatter(Object bottle, Vec pos, const Breaks& breaks) {
  play_sound({"kyr_potions_breaking_glass"}, {.pos = pos, .distance = 16}, true);
  breaks(pos, flying_strength(bottle), thrower_of(bottle));
}

// Water hurts those mobs that can't stand it.
bool water_splash(Object object, double damage, int, Object by) {
  constexpr Name weakness = "water_vulnerable";
  if (!object[is_mob] || !object.armor()[weakness]) return false;
  // The mob is given as its own puncher, so the thrower has to be named separately to answer_harm.
  // A share far from the centre may fall below 1, but the damage never does.
  object.punch(object, {}, {.damage = {{weakness, std::max(1.0, damage)}}}, {0, 0, 0});
  kyr_mobs::answer_harm(object, by);
  return true;
}

}  // namespace

// Serves tipped arrows as well as bottles; the empty Object stands for nobody.
Object thrower_of(Object flying) {
  const Object* by = flying[_source_object];
  return by ? *by : Object();
}
// Fields that were never set read as 0, the plain strength, which callers turn into level 1 by
// adding 1.
Strength flying_strength(Object object) { return {object[_potency].value_or(0), object[_plus].value_or(0)}; }

Variant water_bottle(Text longdesc) {
  return {
      ._tt = S("Extinguishes fire and hurts some mobs"),
      ._longdesc = longdesc,
      .no_effect = true,
      .custom_effect = water_splash,
  };
}

// Registers two things that belong together: the item held in the hand and the entity it turns
// into in flight. For potion "poison" and suffix "_splash" their names end in "poison_splash" and
// "poison_splash_flying". What happens on breaking is left to breaks, which both collision
// handlers copy.
void register_thrown(
    Name potion, Text description, Text color, const Variant& variant, const Bottle& bottle, Breaks breaks) {
  const std::string item = cat(loading_module(), ":", potion, bottle.suffix);
  const Name flying = cat(item, "_flying");
  const std::string image = cat("kyr_potions_splash_overlay.png", colorize, color, ":127^", bottle.image);
  const Groups groups{{"brewitem", 1}, {"bottle", 1}, {bottle.group, 1}, {"_kyr_potion", 1}};
  ItemDef def = variant_item(variant, description, image, groups);
  // throw_bottle has already taken the bottle from the stack, so the stack returned is the one
  // that is left; a user who is no player gets it back unchanged.
  def.on_use = [flying](ItemStack& stack, Object user) {
    if (user.is_player()) throw_bottle(stack, user, flying);
    return stack;
  };
  // A potion without effect drops the bottle's general help and shows its own text; the newline
  // goes in only when both are present.
  std::string help = variant.no_effect ? "" : bottle.help.str();
  if (!variant._longdesc.empty()) help += cat(help.empty() ? "" : "\n", variant._longdesc);
  constexpr double ahead = 1.12;  // it leaves the hand a node ahead, and so falls as if it were that much faster
  def.fields.add(shoots_at(throw_speed * ahead));
  constexpr Name harmful[] = {"harming", "poison", "withering"};
  // Only these three names mark the bottle as hurtful; a new harmful potion must be added to the
  // list to count as one.
  def.fields.add(bursts({.around = 4, .hurts = std::ranges::count(harmful, potion) > 0}));
  def.fields.add(_doc_items_longdesc(help));
  def.fields.add(_doc_items_usagehelp(S("Use the “Punch” key to throw it (“use”).")));
  def.fields.add(_on_dispense([flying](ItemStack& stack, Pos dispenser, Pos, const Node&, Pos direction) {
    dispense_bottle(stack, dispenser, direction, flying);
  }));
  register_craftitem(item, def);

  // Comes to 3.24 nodes. The bottle starts well above the player's position, so this must grow
  // with throw_height.
  constexpr double far_from_thrower = 1.5 + throw_height + 0.1;
  wex_projectile::register_(flying,
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .collision_box = Box{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1},
                  .pointable = false,
                  .visual = Visual::sprite,
                  .visual_size = Vec{0.35, 0.35, 0.35},
                  .textures = {image},
              },
          .fields = {wex_projectile::_wex_projectile({
              .behaviors = {wex_projectile::has_owner_grace_distance, wex_projectile::collides_with_entities,
                  wex_projectile::collides_with_solids},
              .grace_distance = far_from_thrower,
              .on_collide_with_solid =
                  [breaks](Object self, Vec pos, const Node& node) {
                    shatter(self, pos, breaks);
                    // The glass breaks first, whatever was hit; a target then reacts only if it is
                    // in its "off" form.
                    const std::optional<Pos> hit = wex_projectile::node_hit(self);
                    if (hit && node.name == "kyr_target:target_off") kyr_target::hit(*hit, 0.4);
                  },
              .on_collide_with_entity = [breaks](Object self, Vec pos) { shatter(self, pos, breaks); },
          })},
      });
}

// Fills in the look alone; the caller adds place, speed, life and amount, as burst does. The water
// picture overrides the instant one.
Particles droplets(Name potion, const Variant& variant, Text color) {
  const char* drop = variant.instant ? "kyr_particles_instant_effect.png" : "kyr_particles_effect.png";
  if (potion == "water") drop = "kyr_particles_droplet_bottle.png";
  return {.collides = true, .texture = cat(drop, colorize, color, ":127")};
}

}  // namespace tarnwick::kyr_potions
