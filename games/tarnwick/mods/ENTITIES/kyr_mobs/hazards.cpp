// hazards.cpp: what its surroundings do to a mob: sun, rain, water, lava, fire, cacti, too little air.
#include "kyr_burning/kyr_burning.h"
#include "kyr_mobs/parts.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr int full_sun = 14, bright = 12;  // light must exceed them
constexpr double burns_for = 10, burns_in_fire_for = 5;
constexpr double cactus_damage = 2, suffocation_damage = 2, drowning_damage = 4;
constexpr int suffocates_after = 3;  // looks in a row
constexpr const char *smoke = "kyr_particles_smoke.png", *flame = "fire_basic_flame.png";

// How near a cactus pricks. Others: 1.04.
struct Reach {
  Name mob;
  double cactus;
};
constexpr Reach reaches[] = {
    {"mobs_yrm:slime_big", 1.25},
    {"mobs_yrm:magma_cube_big", 1.25},
    {"mobs_yrm:ghast", 1.25},
    {"mobs_yrm:guardian_elder", 1.25},
    {"mobs_yrm:wither", 1.25},
    {"mobs_yrm:enderdragon", 1.25},
    {"mobs_yrm:spider", 1.165},
    {"mobs_yrm:iron_golem", 1.165},
    {"mobs_yrm:horse", 1.165},
    {"mobs_yrm:donkey", 1.165},
    {"mobs_yrm:mule", 1.165},
    {"mobs_yrm:polar_bear", 1.165},
    {"mobs_yrm:cave_spider", 1.165},
    {"mobs_yrm:skeleton_horse", 1.165},
    {"mobs_yrm:zombie_horse", 1.165},
    {"mobs_yrm:strider", 1.165},
    {"mobs_yrm:hoglin", 1.165},
    {"mobs_yrm:zoglin", 1.165},
};
// The distance goes from the point a node above the feet to the cactus. At 1.1 it pricks a spider,
// whose reach is 1.165, but not a mob that isn't listed.
double cactus_reach(Name mob) {
  for (const Reach& reach : reaches)
    if (reach.mob == mob) return reach.cactus;
  return 1.04;
}

void puff(Vec pos, const char* texture, double radius = 1) { effect(pos, 5, texture, {.radius = radius}); }

Vec feet_of(const Mob& mob, Vec pos) { return pos + Vec{0, mob.collisionbox.y0 * (mob.child ? 0.5 : 1) + 0.25, 0}; }

// What the top of its head is in: a tall one that swims has only that above the water.
const ItemDef& around_head(const Mob& mob, Vec above_feet) {
  constexpr double below_ceiling = 0.01;
  // The higher of two points counts: a node above the feet, or just under the top of the box. So a
  // low mob is judged by the first and a tall one by its head.
  above_feet.y = std::max(above_feet.y, mob.object.pos().y + mob.collisionbox.y1 - below_ceiling);
  return node_ok(above_feet, "air");
}

// Where it stands, a node above its feet, and what else every check of one look needs.
class Look {
 public:
  // in_ is bound here once, so standing_in must be up to date before a Look is made.
  Look(Mob& mob, Vec pos) : mob_(mob), pos_(pos), in_(item_def(mob.standing_in)), above_(around_head(mob, pos)) {}

  // The first case that applies returns, so at most one of them hurts in a look. As in the other
  // checks, true means that the mob is dead and must be left alone.
  bool liquids_and_fire() {
    const Name in = mob_.standing_in;
    const bool is_lava = group(in, "lava") || is_pressed_to_fence(), is_fire = group(in, "fire");
    if (mob_.water_damage > 0 && group(in, "water")) {
      puff(pos_, smoke);
      return hurt("water", mob_.water_damage);
    }
    if (mob_.lava_damage > 0 && is_lava) {
      puff(pos_, flame);
      burn(burns_for);
      return hurt("lava", mob_.lava_damage);
    }
    if (mob_.fire_damage > 0 && group(mob_.standing_on, "fire")) return hurt("fire", mob_.fire_damage);
    if (mob_.fire_damage > 0 && is_fire) {
      puff(pos_, flame);
      burn(burns_in_fire_for);
      return hurt("fire", mob_.fire_damage);
    }
    // Lava and fire are left out here even for a mob that takes no damage from them; otherwise the
    // damage of the node itself would hurt it after all.
    if (in_.damage_per_second == 0 || is_lava || is_fire) return false;
    puff(pos_, smoke, 2);
    return hurt("dps", in_.damage_per_second);
  }

  bool cactus() {
    static constexpr Name cactus = "kyr_core:cactus";
    bool pricks = mob_.standing_on == cactus || mob_.standing_in == cactus || mob_.standing_under == cactus;
    // Only if none of its three nodes is a cactus does it search around, and then the distance
    // decides.
    if (const auto near = pricks ? std::nullopt : find_node_near(node_at(pos_), 1, {cactus}))
      pricks = distance(pos_, *near) < cactus_reach(mob_.name);
    return pricks && mob_.damage_mob("cactus", cactus_damage);
  }

  // Breath falls by 1 in each look without air and rises by 1 in the others, up to breath_max.
  // Only at 0 does it hurt. A breath_max of -1 means that it can't drown.
  bool drowning() {
    if (mob_.breath_max == -1) return false;
    // For those that breathe air, has_breathed is read and cleared only when both feet and head
    // are in something that drowns. One breath since the last look is thus enough to count as air.
    const bool drowns =
        mob_.breathes_in_water
            ? !group(mob_.standing_in, "water")
            : in_.drowning > 0 && above_.drowning > 0 && !std::exchange(mob_.has_breathed, false);
    if (!drowns) {
      mob_.breath = std::min(mob_.breath + 1, mob_.breath_max);
      return false;
    }
    mob_.breath = std::max(mob_.breath - 1, 0.0);
    effect(pos_, 2, "bubble.png", {.radius = 1});
    if (mob_.breath > 0) return mob_.check_for_death(cause("drowning"));
    // A fish on land stands in a node without drowning damage, so it gets the default of 4.
    const double damage = in_.drowning > 0 ? in_.drowning : drowning_damage;
    mob_.damage_effect(damage);
    return hurt("drowning", damage);
  }

  bool suffocation() {
    const bool is_full =
        in_.walkable && in_.collision_box.kind == Boxes::regular && in_.node_box.kind == Boxes::regular;
    const bool is_tight = is_full && group(in_.name, "disable_suffocation") != 1 && group(in_.name, "opaque") == 1;
    const bool stuck = mob_.suffocation && is_tight;
    // One look in the open sets the count back to 0. Stuck, it is hurt at the third look and at
    // each one after that.
    mob_.suffocation_timer = stuck ? mob_.suffocation_timer + 1 : 0;
    return mob_.suffocation_timer >= suffocates_after && hurt("suffocation", suffocation_damage);
  }

  // The wound is noted before the check for death, under the name that kyr_damage uses for it;
  // names not listed here pass as they are.
  bool hurt(Name why, double damage) {
    mob_.health -= damage;
    kyr_damage::note_wound(mob_.object,
        why == "fire"       ? "in_fire"
        : why == "drowning" ? "drown"
        : why == "suffocation"
            ? "in_wall"
            : why);
    return mob_.check_for_death(cause(why));
  }

 private:
  // The middle of who is pressed to a fence lies in the node of that, and the rest may lie in lava.
  bool is_pressed_to_fence() const {
    const bool is_thin = in_.node_box.kind == Boxes::connected || group(in_.name, "fence_gate");
    return is_thin && !kyr_burning::get_touching_nodes(mob_.object, {"group:lava"}).empty();
  }
  Cause cause(Name why) const { return {.cause = why, .pos = pos_, .node = mob_.standing_in}; }
  void burn(double seconds) { kyr_burning::set_on_fire(mob_.object, seconds); }

  Mob& mob_;
  const Vec pos_;
  const ItemDef &in_, &above_;
};

// A helmet keeps the sun off altogether. Those that ignite catch fire, unless they touch something
// that puts it out; in rain, they go the way of those that only take damage, and deal_light_damage
// decides.
void meet_sunlight(Mob& mob, Vec pos) {
  if ((mob.sunlight_damage == 0 && !mob.ignited_by_sunlight) || !mob.armor_list.helmet.empty()) return;
  if (!kyr_burning::is_affected_by_sunlight(mob.object, full_sun)) return;
  if (!mob.ignited_by_sunlight || kyr_burning::is_affected_by_rain(mob.object))
    mob.deal_light_damage(pos, mob.sunlight_damage);
  else if (kyr_burning::get_touching_nodes(mob.object, {"group:puts_out_fire"}).empty())
    kyr_burning::set_on_fire(mob.object, burns_for);
}

}  // namespace

// True means that the mob is dead or gone, and the caller must not go on with it. Fire is dealt
// with in every step, the rest only about once a second.
bool Mob::step_damage(double seconds, Vec pos) {
  if (!fire_resistant) {
    kyr_burning::tick(object, seconds);
    // The tick may have removed the object, so that is tested before anything else uses it.
    if (!object || check_for_death({.cause = "fire"})) return true;
  }
  // Swimmers bob up and down about once a second, so each look may find them under water. Far from all players they
  // are held still, at times below the surface.
  if (!has_breathed && !breathes_in_water && item_def(standing_in).drowning > 0)
    has_breathed = !is_awake() || around_head(*this, feet_of(*this, pos) + Vec{0, 1, 0}).drowning == 0;
  // The time beyond a second is dropped: steps of 0.3 give a look at 1.2, and then it counts from
  // 0 again.
  if ((env_damage_timer += seconds) <= 1) return false;
  env_damage_timer = 0;
  check_entity_cramming();
  if (do_env_damage()) return true;
  replace_node(pos);
  return false;
}

bool Mob::do_env_damage() {
  // htimer counts looks, not seconds. While it runs, nametag2 keeps the tag that returns when it
  // ends.
  if (htimer > 0) --htimer;
  if (htimer < 1 && !nametag2.empty()) {
    nametag = std::exchange(nametag2, "");
    update_tag();
  }
  if (!object) return false;
  const Vec pos = object.pos();
  time_of_day = engine::time_of_day();
  if (!within_limits(pos)) {
    kyr_burning::extinguish(object);
    kyr_util::remove_entity(object);
    return true;
  }
  const bool is_lit = light_damage > 0 && kyr_burning::is_affected_by_sunlight(object, bright);
  if (is_lit && deal_light_damage(pos, light_damage)) return true;
  meet_sunlight(*this, pos);

  const Vec feet = feet_of(*this, pos);
  // Three nodes in a column: at feet of 8.75 they are 9, 8 and 10. standing_under is the one above
  // the feet.
  standing_in = node_ok(feet, "air").name;
  standing_on = node_ok(feet - Vec{0, 1, 0}, "air").name;
  standing_under = node_ok(feet + Vec{0, 1, 0}, "air").name;
  if (standing_in == "ignore") object.set_velocity({0, 0, 0});  // it waits for the land to come
  else if (standing_in == "kyr_flowers:wither_rose") kyr_potions::give_effect_by_level("withering", object, 2, 2);

  // Made only now, as it reads the standing_in set above.
  Look look(*this, feet + Vec{0, 1, 0});
  if (rain_damage > 0 && kyr_burning::is_affected_by_rain(object) && look.hurt("rain", rain_damage)) return true;
  // Several of these may hurt in one look, but the first that kills ends the chain. The last check
  // catches health that was lost in other ways, such as to sunlight.
  return look.liquids_and_fire() || look.cactus() || look.drowning() || look.suffocation() ||
         check_for_death({.cause = "unknown"});
}

// Under the open sky, rain or snow prevents the damage; under a roof the weather makes no
// difference.
bool Mob::deal_light_damage(Vec pos, double damage) {
  const bool something_falls = kyr_weather::rain::raining() || kyr_weather::get_weather() == "snow";
  if (something_falls && kyr_weather::is_outdoor(pos)) return false;
  health -= damage;
  puff(pos, smoke, 2);
  return check_for_death({.cause = "light"});
}

}  // namespace tarnwick::kyr_mobs
