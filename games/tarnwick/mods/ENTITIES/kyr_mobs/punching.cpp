// punching.cpp: what a hit does to a mob.
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobs/parts.h"
#include "kyr_potions/kyr_potions.h"
#include "tt/tt.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_mobs {
namespace {

// Half a second, in the unit of step_time.
constexpr double one_blow_lasts = 500'000;  // microseconds
// The interval and the time are in seconds, the reach is in nodes.
constexpr double usual_interval = 1.4, usual_reach = 3, shortest_time = 0.2;
constexpr double lift = 2.625, knocked_frame_speed = 2.3;
constexpr double farther_by_level = 9;  // of the enchantment, and with a hammer
constexpr int full_wear = 65535;

// The sum of both parts, not the length: (3, 0, 4) gives 7, not 5.
double horizontal(Vec v) { return std::abs(v.x) + std::abs(v.z); }

// The part of its body that is nearest to somebody's eyes: a dragon flies far above its position.
double distance_to_body(const Mob& mob, Vec eyes) {
  // Works relative to the mob, as its box does. Clamping the eyes into the box gives its nearest
  // point: with a box up to 1.4, eyes 3 above the position are 1.6 away.
  const Vec pos = mob.object.pos(), to = eyes - pos;
  const Box box = mob.object.collision_box();
  const Vec nearest{
      std::clamp(to.x, box.x0, box.x1), std::clamp(to.y, box.y0, box.y1), std::clamp(to.z, box.z0, box.z1)};
  return distance(to, nearest);
}

// A bare hand, or a weapon that gives no range, reaches as far as usual_reach. Protection of the
// place counts only for a mob that is itself marked as protected.
bool refuses(Mob& mob, Player hitter) {
  const ItemStack weapon = hitter.wielded();
  const Default<0.0> range = weapon.def().range;
  const double reach = !weapon.empty() && range.given() ? double{range} : usual_reach;
  return distance_to_body(mob, hitter.eye_pos()) > reach ||
         (mob.protected_ && is_protected(node_at(mob.object.pos()), hitter.name()));
}

// Without the effect the factor is 1 and leaves the product as it is.
double effect_factor(Object hitter, Name effect) {
  const kyr_potions::EffectValues* values = kyr_potions::get_effect(hitter, effect);
  return values ? values->factor : 1;
}

// An immunity to the weapon gives its fixed damage at once, whatever the charge, armour and
// effects; otherwise the groups add up. An amount of 5, half charged, against an armour value of
// 80 gives 5 * 0.5 * 80 / 100 = 2.
double damage_of(const Mob& mob, Object hitter, const ToolCaps& caps, double charged) {
  double damage = 0;
  for (const Immunity& immunity : mob.immune_to)
    if (immunity.item == hitter.wielded().name) return immunity.damage;
  for (const DamageGroup& group : caps.damage) damage += group.amount * charged * mob.object.armor()[group.name] / 100;
  return damage * effect_factor(hitter, "strength") * effect_factor(hitter, "weakness");
}

// Works after the present step, so it keeps the name and looks the player up again, who may have
// left or hold something else by then. The division needs uses above 0, which on_punch checks; 250
// uses add 262 of wear to a blow.
void wear_weapon(Object hitter, int uses) {
  after(0, [name = hitter.name(), uses] {
    Player player = find_player(name);
    if (!player) return;
    ItemStack weapon = player.wielded();
    if (weapon.empty() || !weapon.def().tool || !weapon.def().tool->punch_uses) return;
    weapon.add_wear(full_wear / uses);
    tt::reload_itemstack_description(weapon);
    player.set_wielded(weapon);
  });
}

// Blocks and armour have sounds of their own, but none for hitting.
void be_heard(const Mob& mob, const ItemDef& weapon) {
  const Sounds& s = weapon.sounds;
  if (const List<Name>* sounds = weapon.fields[hit_sounds]) {
    // A list without entries keeps the weapon silent, while a missing list leads to the usual
    // sound below.
    if (!sounds->size()) return;
    const auto chosen = static_cast<std::size_t>(random_int(1, static_cast<int>(sounds->size()))) - 1;
    play_sound({(*sounds)[chosen]}, {.object = mob.object, .distance = 8}, true);
  } else if (s.footstep.name.empty() && s.dig.name.empty() && s.dug.name.empty() && s.place.name.empty() &&
             !weapon.fields.has("_kyr_armor_equip")) {
    play_sound({"default_punch"}, {.object = mob.object, .distance = 5}, true);
  }
}

// Lives just for the call of knock_back: caps is a reference, so a callback that runs later must
// not keep it.
struct Hit {
  Object hitter;
  const ToolCaps& caps;
  double interval;
  Vec direction;
  bool is_deadly;
};

// Adds up the push from the mob's own movement, the weapon and the run of the hitter. A quick
// weapon has the larger share: an interval of 0.6 gives 0.8, one of 1.4 or more gives 0.
void knock_back(Mob& mob, const Hit& hit) {
  const Vec v = mob.object.velocity(), running = hit.hitter.velocity();
  const double share = usual_interval - std::min(hit.interval, usual_interval);
  double push = share * horizontal(v) * (hit.is_deadly ? 1.25 : 1) * 1.25;
  // A knockback group replaces the push so far, so this has to come before the enchantment and the
  // run are added.
  for (const DamageGroup& group : hit.caps.damage)
    if (group.name == "knockback") push = group.amount;
  if (hit.hitter.is_player()) {
    const ItemStack weapon = hit.hitter.wielded();
    push += farther_by_level * (kyr_enchanting::get_enchantment(weapon, "knockback") + group(weapon.name, "hammer"));
    // The hitter has to move the way the blow goes, which the positive product tells, and the mob
    // must have at most 0.625 of his speed.
    const bool runs_at_it =
        running.x * hit.direction.x + running.z * hit.direction.z > 0 &&
        mob.speed() <= 0.625 * std::hypot(running.x, running.z);
    if (runs_at_it) push += horizontal(running) * share;
  } else if (const std::optional<double> more = hit.hitter[wex_projectile::_knockback]) {
    push += hit.is_deadly ? *more / 4 : *more;
  }
  mob._kb_turn = true;
  mob.frame_speed_multiplier = knocked_frame_speed;
  mob.set_animation(mob.has_animation("run") ? Name("run") : Name("walk"));
  // Undoes the turn and the quicker animation after 0.2 seconds.
  mob.later(0.2, [](Mob& mob) {
    mob.frame_speed_multiplier = 1;
    mob._kb_turn = false;
  });
  // A mob that already rises or falls isn't lifted again, so quick blows don't carry it higher and
  // higher.
  const double rises = std::abs(v.y) > 0.1 || mob.fly ? 0 : lift;
  mob.object.add_velocity({hit.direction.x * push, 2 * rises, hit.direction.z * push});
  mob.pause_timer = 0.25;
}

void turn_away(Mob& mob, Vec from) {
  const Vec way = mob.object.pos() - from;
  mob.turn_in_direction(way.x, way.z, 1);
}

// The blow has lifted it: where it would come down in danger it sets out on the ground.
void set_out(Mob& mob) {
  constexpr double in_air = 0.4;  // seconds
  mob.set_speed(mob.run_velocity);
  // Looks as far as the blow may carry it: half its width, half a node, and its run during the
  // time in the air. With 0.3 and a speed of 3 that is 0.3 + 0.5 + 1.2 = 2.
  const double far = mob.collisionbox.x1 + 0.5 + mob.run_velocity * in_air;
  if (!mob.fly && leads_into_danger(mob, normalize(mob.acc) * far)) mob.acc = {0, 0, 0};
}

// Turns away at once and again after 0.2 seconds, when the blow has moved it, and sets out only
// then. The hitter may be gone by that time.
void flee(Mob& mob, Object hitter) {
  turn_away(mob, hitter.pos());
  mob.later(0.2, [hitter](Mob& mob) {
    if (!hitter) return;
    turn_away(mob, hitter.pos());
    set_out(mob);
  });
  mob.state = "runaway";
  mob.runaway_timer = 0;
  mob.following = {};
}

// It flees from whoever shot, not from the arrow, but answer_hit gets the weapon itself. A mob
// that is ridden, flopping or dying doesn't flee.
void respond(Mob& mob, Object weapon, bool is_deadly) {
  const Object hitter = who_is_behind(weapon);
  if (hitter.is_player() && !is_deadly && mob.runaway && !mob.driver && mob.state != "flop") flee(mob, hitter);
  answer_hit(mob, weapon, is_deadly);
}

}  // namespace

// A shot whose shooter is unknown or gone stands for itself.
Object who_is_behind(Object weapon) {
  const Object* archer = weapon[_source_object];
  return archer && *archer ? *archer : weapon;
}

// A timestamp of 0 means that no blow has been noted, and one that lies ahead of the clock doesn't
// count.
bool was_just_struck(const Mob& mob) {
  const double since = static_cast<double>(step_time()) - mob.invul_timestamp;
  return mob.invul_timestamp != 0 && since >= 0 && since <= one_blow_lasts;
}

// For harm that comes without a punch: do_punch gets empty values for time, tool and direction and
// can still forbid the answer. The health has to be lowered before this call, since it tells
// whether the harm was deadly.
void answer_harm(Object victim, Object by) {
  Mob* mob = mob_of(victim);
  if (!mob || !by || (mob->do_punch && mob->do_punch(*mob, by, {}, {}, {}) == false)) return;
  respond(*mob, by, mob->health <= 0);
}

// Checks reach and protection, works out the damage, then lets do_punch refuse before anything is
// changed on the mob. Fire, wear, the wound, the push and the mob's answer follow in this order.
void Mob::on_punch(Object hitter, std::optional<double> since_last, const ToolCaps& caps, Vec direction) {
  const Player player(hitter);
  if (player) {
    if (refuses(*this, player)) return;
    kyr_potions::update_haste_and_fatigue(player);
  }
  const double interval = caps.interval.given() ? double{caps.interval} : usual_interval;
  // Without a time the blow counts as fully charged, and a time of 0 counts as 0.2 seconds. With
  // an interval of 1.4, a wait of 0.7 gives half the charge; more than the interval is cut to 1
  // below.
  const double waited = since_last.value_or(interval), charged = (waited == 0 ? shortest_time : waited) / interval;
  const double damage = damage_of(*this, hitter, caps, std::clamp(charged, 0.0, 1.0));
  // Shortly after a blow another one, whoever strikes it, only adds what it does more.
  const bool is_same_blow = was_just_struck(*this);
  const double dealt = is_same_blow ? last_blow : 0;
  // After a blow of 4, one of 3 does nothing and one of 6 takes 2 more.
  if (is_same_blow && damage <= dealt) return;
  if (do_punch && do_punch(*this, hitter, since_last, caps, direction) == false) return;
  if (player) {
    // Leaves no health, so a blow of at least 0.1 finds the mob dead in check_for_death.
    if (is_creative(player.name())) health = 0;
    kyr_hunger::exhaust(player.name(), kyr_hunger::EXHAUST_ATTACK);
  }

  const ItemStack weapon = hitter.wielded();
  if (const int level = kyr_enchanting::get_enchantment(weapon, "fire_aspect"); level > 0)
    kyr_burning::set_on_fire(object, 4 * level);
  // Negative damage heals: -4 adds 4 to the health, and the blow ends here without wear, push or
  // answer.
  if (damage <= -1) {
    health -= std::floor(damage);
    return;
  }
  if (caps.punch_uses > 0 && !is_creative("")) wear_weapon(hitter, caps.punch_uses);

  bool is_deadly = false;
  if (damage >= 0.1) {
    be_heard(*this, weapon.def());
    damage_effect(damage - dealt);
    health -= damage - dealt;
    kyr_damage::Reason reason;
    kyr_damage::from_punch(reason, hitter);
    kyr_damage::finish_reason(reason);
    kyr_damage::note_wound(object, reason.type, reason.source);
    // Keeps the whole damage, not the added part, for the next comparison. The timestamp stays
    // that of the first blow, so further hits don't make the half second longer.
    last_blow = damage;
    if (!is_same_blow) invul_timestamp = static_cast<double>(step_time());
    is_deadly = check_for_death({.cause = "hit", .puncher = hitter});
  }
  // Only a blow that has waited its full interval pushes. The field of this name hides the
  // function, which is why the call below names its namespace.
  if (damage >= 0 && knock_back && waited >= interval) {
    // Death may have taken the object away already.
    if (!object) return;
    kyr_mobs::knock_back(*this, {hitter, caps, interval, direction, is_deadly});
  }
  stay_awake(returns_within);
  const bool is_fun = damage < 0.1 && who_is_behind(hitter) != hitter;  // a snowball
  if (!is_fun) respond(*this, hitter, is_deadly);
}

}  // namespace tarnwick::kyr_mobs
