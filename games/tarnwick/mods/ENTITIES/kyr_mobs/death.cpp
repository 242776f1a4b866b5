// death.cpp: mobs are hurt, die, drop what they carried, fall over and go.
#include "engine/client/seen.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_mobs/parts.h"
#include "kyr_sculk/kyr_sculk.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double DEATH_DELAY = 0.5, falls_over_for = 1;  // seconds
constexpr const char* hurt_color = "^[colorize:#d42222:175";

// Read once per game; a later change of the setting has no effect on a running one.
struct State {
  bool drops = settings().flag("mobs_drop_items", true);
};
PerGame<State> shared;

// Gives loot at most once: die calls it when on_die returned false, and end calls it again after
// the fall. Death by fire or lava drops everything cooked, without looting and without experience.
// Only a hit has a weapon to look at.
void leave_loot(Mob& mob, const Cause& cause) {
  if (std::exchange(mob.has_dropped, true)) return;
  if (cause.cause == "lava" || cause.cause == "fire") return mob.drop_items(true, 0);
  const ItemStack weapon = cause.cause == "hit" ? cause.puncher.wielded() : ItemStack();
  const bool cooked = kyr_burning::is_burning(mob.object) || kyr_enchanting::has_enchantment(weapon, "fire_aspect");
  mob.drop_items(cooked, kyr_enchanting::get_enchantment(weapon, "looting"));
  if (mob.child && mob.type == "animal") return;
  const int experience = random_int(mob.xp_min, mob.xp_max);
  const Vec pos = mob.object.pos();
  // The sculk is asked first, and only if it doesn't take the experience is any thrown, so it is
  // never given twice.
  if (!kyr_sculk::handle_death(pos, experience) && !is_creative("")) kyr_experience::throw_xp(pos, experience);
}

void take_away(Mob& mob) {
  kyr_burning::extinguish(mob.object);
  kyr_util::remove_entity(mob.object);
}

// Position and yaw are read before the object is removed, as the effect needs them afterwards.
void end(Mob& mob, const Cause& cause) {
  leave_loot(mob, cause);
  const Vec pos = mob.object.pos();
  const double yaw = mob.object.yaw();
  take_away(mob);
  death_effect(pos, yaw, mob.collisionbox, !mob.instant_death);
}

// tell_owner writes under this key and tell_loss reads it; changing it orphans the losses already
// stored.
std::string key_of_loss(const std::string& owner) { return cat("fallen_pets_of_", owner); }

// One that falls asleep while it dies goes on with that once it wakes.
constexpr Field<bool> is_told{"kyr_mobs:death_is_told"};

// Who is out of the game reads it when they come back.
void tell_owner(Mob& mob) {
  if (!mob.tamed || mob.owner.empty() || mob.object[is_told]) return;
  mob.object.set(is_told, true);
  // An owner who is in the game gets the object itself, and nothing is stored.
  if (Player owner = find_player(mob.owner)) return owner.get(engine::fallen_pets).push_back(mob.object);
  const Text* kind = mob.object[description];
  // The given name goes before the description of the kind, and that before the technical name.
  const std::string name = !mob.nametag.empty() ? mob.nametag : kind ? kind->str() : cat(mob.name);
  Metadata& storage = module_storage("kyr_mobs");
  const std::string key = key_of_loss(mob.owner);
  Value lost = deserialize(storage.text(key));
  if (!lost.is_table()) lost = Value::table();
  // Pets with the same name share an entry: two called Rex are stored as 2 and told as "2 Rex".
  lost.set(name, lost[name].whole() + 1);
  storage.set(key, serialize(lost));
}

// Runs when a player joins. It clears the stored list after telling, so that a loss is told once.
void tell_loss(Player player) {
  Metadata& storage = module_storage("kyr_mobs");
  const std::string key = key_of_loss(player.name());
  const Value lost = deserialize(storage.text(key));
  std::vector<std::string> names;
  for (const auto& [name, count] : lost.entries())
    names.push_back(count.whole() > 1 ? cat(count.whole(), " ", name.text()) : name.text());
  if (names.empty()) return;
  tell(player.name(), S("Died while you were away: @1", join(names, ", ")));
  storage.set(key, "");
}

// Turns a living mob into a falling body and puts off its end. If on_die returns true, the mob
// goes at once, without loot or puff from here; if false, loot drops now and the fall follows.
void die(Mob& mob, const Cause& cause) {
  Object object = mob.object;
  mob.mob_sound(&MobSounds::death);
  // Must be set before anything else can check its health: check_for_death returns early in this
  // state, and so die doesn't run twice.
  mob.state = "die";
  tell_owner(mob);
  if (mob.on_die) {
    if (mob.on_die(mob, object.pos(), cause)) return take_away(mob);
    leave_loot(mob, cause);
  }
  free_mount(object);
  mob.jockey = {};
  mob.riden_by_jock = false;
  mob.attack = {};
  mob.v_start = false;
  mob.fall_speed = DEFAULT_FALL_SPEED;
  mob.timer = mob.blinktimer = 0;
  mob.remove_texture_mod("^[colorize:#FF000040");
  mob.remove_texture_mod("^[brighten");
  mob.passive = true;
  // The body can no longer be pointed at, and objects don't bump into it while it lies there.
  object.change_properties([](Properties& p) {
    p.pointable = false;
    p.collides_with_objects = false;
  });
  mob.set_speed(0);
  object.set_acceleration({0, DEFAULT_FALL_SPEED, 0});
  if (mob.instant_death) return end(mob, cause);
  const Frames* frames = mob.animation.find("die");
  // A speed of 0 would divide by zero below, so 15 stands in for it.
  const double speed = frames && frames->speed != 0 ? frames->speed : 15;
  // Frames 0 to 30 at speed 15 take 2 seconds, and with the delay the body goes after 2.5. Without
  // an animation it is 1 + 0.5. Frames listed backwards count as 0, never as negative time.
  const double seconds = frames ? std::max((frames->last - frames->first) / speed, 0.0) : falls_over_for;
  if (frames) mob.set_animation("die");
  else mob.set_animation("stand", true);
  // The cause is copied, because the caller's may be a temporary that is gone long before this
  // runs.
  mob.later(seconds + DEATH_DELAY, [cause](Mob& mob) { end(mob, cause); });
}

// What it becomes over a fire.
ItemStack cook(const ItemStack& item) {
  // Only names go in and come out, so a count on the drop or in the recipe doesn't multiply the
  // loot; amount_of alone decides how many.
  const CraftResult cooked = craft_result(Method::cooking, 1, {ItemStack(item.name)});
  return cooked.output.empty() ? item : ItemStack(cooked.output.name);
}

// A chance of 4 means one in four, 0.25. With rare looting at level 3 and a factor of 0.01 it
// becomes 0.28, while a chance function replaces the value altogether. Common looting leaves the
// chance alone and adds 0 to 3 items at level 3, even to a missed drop if that ignores the chance.
int amount_of(const MobDrop& drop, int looting) {
  double chance = 1 / drop.chance;
  if (looting > 0 && drop.looting_chance_function) chance = drop.looting_chance_function(looting);
  else if (looting > 0 && drop.looting == Looting::rare) chance += drop.looting_factor * looting;
  const bool met = random_real() < chance;
  const int count = met ? random_int(drop.min, drop.max) : 0;
  const bool more = looting > 0 && drop.looting == Looting::common && (met || drop.looting_ignore_chance);
  return count + (more ? random_int(0, looting) : 0);
}

}  // namespace

// A hit is named first; any other cause that carries a node counts as environment, and the rest
// keep their own name.
Name Cause::type() const {
  if (cause == "hit") return "punch";
  return node.empty() ? cause : Name("environment");
}

bool Mob::damage_mob(Name cause, double damage) {
  // Fractions are dropped: 2.7 costs 2, and 0.9 costs nothing and leaves no wound.
  damage = std::floor(damage);
  if (damage <= 0) return false;
  health -= damage;
  kyr_damage::note_wound(object, cause);
  effect(object.pos(), 5, "kyr_particles_smoke.png", {.min_size = 1, .max_size = 2, .radius = 2});
  return check_for_death({.cause = cause});
}

// Compares health with what it was at the last call, so code may change health directly and the
// next call notices. True means dying or dead.
bool Mob::check_for_death(const Cause& cause) {
  if (state == "die") return true;
  if (health == old_health && health > 0) return false;
  // Has to be found before the next line overwrites old_health, which also caps healing at hp_max.
  const bool is_hurt = health < old_health;
  old_health = health = std::min(health, hp_max);
  if (health <= 0) {
    die(*this, cause);
    return true;
  }
  if (is_hurt) {
    if (Player keeper = find_player(engine::keeper_of(object))) keeper.get(engine::wounded_pets).push_back(object);
    add_texture_mod(hurt_color);
    later(1, [](Mob& mob) { mob.remove_texture_mod(hurt_color); });
    mob_sound(&MobSounds::damage);
  }
  if (nametag2.empty()) nametag2 = nametag;
  return false;
}

// True only for a dead mob without a "die" animation, which is tipped over here by hand. One that
// has the animation gives false although it is dead, so this is no test for being alive.
bool Mob::check_dying() {
  if ((state != "die" && !check_for_death()) || animation.find("die")) return false;
  const Vec rotation = object.rotation();
  // A fifth of the remaining way to lying flat at each call: from 0 to 18 degrees, then 32.4, ever
  // slower.
  object.set_rotation({rotation.x, rotation.y, rotation.z + (M_PI / 2 - rotation.z) * 0.2});
  return true;
}

bool Mob::check_death_and_slow_mob(double seconds) {
  const bool dying = check_dying();
  if (const Vec v = object.velocity(); v.x != 0 || v.z != 0) {
    const double kept = kyr_util::kept(dying ? 0.92 : kept_of_speed, seconds);
    // Only sideways speed is braked; slowing y as well would make it hang in its fall.
    object.set_velocity({v.x * kept, v.y, v.z * kept});
  }
  return dying;
}

// Young ones drop nothing unless they are monsters. Drops and armor are emptied at the end, so
// that a second call finds nothing to give.
void Mob::drop_items(bool cooked, int looting) {
  if (!shared->drops || (child && type != "monster")) return;
  const Vec pos = object.pos();
  const List<MobDrop>& flesh = find_mob(name)->drops;  // the rest is what players have put on it: no fire cooks that
  for (const MobDrop& drop : drops) {
    const bool cooks = cooked && std::ranges::find(flesh, drop.name, &MobDrop::name) != flesh.end();
    const ItemStack raw = ItemStack::read(drop.name.text()), item = cooks ? cook(raw) : raw;
    if (!item.known()) continue;
    // Items are thrown one by one, so that they scatter instead of lying in one stack.
    for (int left = amount_of(drop, looting); left > 0; --left)
      add_item(pos, item).set_velocity({random_real(-0.75, 0.75), 6, random_real(-0.75, 0.75)});
  }
  drops = {};
  for (const ItemStack& worn : {armor_list.helmet, armor_list.chestplate, armor_list.leggings, armor_list.boots})
    if (!worn.empty()) add_item(pos, worn);
  armor_list = {};
}

// For a body on its side, the corners of the box are turned by a quarter and by its yaw. Turning
// can swap which corner is lower on an axis, so the bounds are sorted anew, then halved. One that
// died at once never fell, and keeps its upright box.
void death_effect(Vec pos, double yaw, const Box& box, bool is_lying) {
  Vec low{box.x0, box.y0, box.z0}, high{box.x1, box.y1, box.z1};
  if (is_lying) {
    const Vec a = rotate(low, {0, yaw, M_PI / 2}), b = rotate(high, {0, yaw, M_PI / 2});
    low = Vec{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)} / 2;
    high = Vec{std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)} / 2;
  }
  add_spawner({
      .pos = {pos + low, pos + high},
      .velocity = {{-5, -5, -5}, {5, 5, 5}},
      .life = {1.1, 1.5},
      .size = {1, 2},
      .amount = 50,
      .seconds = 0.001,
      .texture = "kyr_particles_mob_death.png^[colorize:#000000:255",
  });
  play_sound({"kyr_mobs_mob_poof"}, {.pos = pos, .gain = 1.0, .distance = 8}, true);
}

void load_death() { on_join.add(tell_loss); }

}  // namespace tarnwick::kyr_mobs
