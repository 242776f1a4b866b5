// breeding.cpp: mobs are fed, tamed and have young ones, which grow up; tame ones sit down when they are told.
#include "engine/client/seen.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

// One counter, hornytimer, serves all of these. In a child it is the age, up to 60. In a grown one
// that is in love it runs to 30 while it looks for a partner, then to 60 while it rests, and then
// goes back to 0.
constexpr double HORNY_TIME = 30, HORNY_AGAIN_TIME = 30, CHILD_GROW_TIME = 60;  // seconds
constexpr double birth_after = 5, partner_radius = 3;
constexpr int full_brightness = 14;

struct State {
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_mobs_villager", "kyr_mobs");
};
PerGame<State> shared;

// The first use that it has for the food. False: none.
bool eat(Mob& mob, Player feeder, int feed_count, bool breed, bool tame) {
  // Taming comes before healing, so the first food given to a hurt mob without an owner makes it
  // tame and leaves its health as it is.
  if (tame && !mob.child && mob.owner.empty()) {
    mob.tamed = true;
    mob.owner = feeder.name();
  } else if (mob.health < mob.hp_max) {
    mob.health = std::min(mob.health + 4, mob.hp_max);
    if (mob.htimer < 1) mob.htimer = 5;
    mob.object.set_health(mob.health);
  } else if (mob.child) {
    // Each meal takes off a tenth of the time that is left, so it never finishes growing up by
    // food alone: from 0 to 6, then to 11.4.
    mob.hornytimer += (CHILD_GROW_TIME - mob.hornytimer) * 0.1;
  } else if (breed && mob.hornytimer == 0 && !mob.horny) {
    // Food short of feed_count is still eaten and counted. As the timer has to be 0, nothing
    // counts towards the next young one until the rest is over.
    if (++mob.food < feed_count) return true;
    mob.food = 0;
    mob.horny = mob.persistent = true;
    mob._luck = kyr_luck::get_luck(feeder.name());
  } else {
    return false;
  }
  return true;
}

// One that touches a fence or a wall grows into it: then it takes the middle of its node, also above the hole of a
// hopper and close below a ceiling, or else the nearest one beside it where it has room.
void find_room(Mob& mob, Vec feet) {
  // This thin box is led from the old feet to the new place, so that the mob isn't put on the
  // other side of a wall where there happens to be room.
  constexpr Box thin{-0.05, 0.1, -0.05, 0.05, 0.4, 0.05};
  const Box& box = mob.collisionbox;
  const Box body{box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1};
  const Vec middle{std::round(feet.x), feet.y, std::round(feet.z)};
  std::vector<Vec> places;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) places.push_back(middle + Vec(x, 0, z));
  std::ranges::sort(places, {}, [feet](Vec place) { return distance(place, feet); });
  places.insert(places.begin(), {feet, middle, middle - Vec{0, body.y1 / 2, 0}});  // the young are half as tall
  // Where leaves hang too low for it everywhere, at least its legs come free.
  for (const double height : {body.y1, std::min(body.y1, 0.9)}) {
    const Box part{body.x0, 0, body.z0, body.x1, height, body.z1};
    const auto free = std::ranges::find_if(places, [&](Vec place) {
      return has_place(place, part) && leads_to(feet, place, thin);
    });
    if (free != places.end()) return mob.object.set_pos(*free - Vec{0, box.y0, 0});
  }
}

void grow_up(Mob& mob) {
  mob.child = false;
  mob.hornytimer = 0;
  mob.animation = find_mob(mob.name)->animation;
  stand_upright(mob);
  // Its feet must be worked out from the small box, before take_on_look changes it; find_room
  // starts from them.
  const Vec feet = mob.object.pos() + Vec{0, mob.collisionbox.y0, 0};
  take_on_look(mob);
  // A mob with its own on_grown has to find itself room, as find_room is then left out.
  if (mob.on_grown) mob.on_grown(mob);
  else if (!mob.fly) find_room(mob, feet);
  const Name playing = std::exchange(mob._current_animation, Name());
  mob.set_animation(playing);
}

// A sheep is a sheep, whatever its colour: "mobs_yrm:sheep" of "mobs_yrm:sheep_red".
std::string_view kind(Name mob) {
  // The search for "_" starts behind the colon, because the mod's name may have one too. Without a
  // "_" there the whole name is the kind.
  const std::string_view name = mob.text();
  return name.substr(0, name.find('_', name.find(':') + 1));
}

// A lamb of a shorn sheep has its wool.
List<Text> inherited_look(const Mob& parent) {
  // The selected texture counts from 1, and 0 means none. A negative number turns into a huge one
  // here and fails the check against the size, so it falls back to base_texture too.
  const auto look = static_cast<std::size_t>(parent.texture_selected);
  return parent.gotten && look > 0 && look <= parent.textures.size() ? parent.textures[look - 1] : parent.base_texture;
}

void give_birth(Mob& mob, Mob& other, Vec pos) {
  // The experience is thrown before on_breed is asked, so it is there even if on_breed returns
  // false and no young one is made here.
  kyr_experience::throw_xp(pos, static_cast<int>(random_int(1, 7) + mob._luck + other._luck));
  if (mob.on_breed && mob.on_breed(mob, other) == false) return;
  Mob* young = mob_of(spawn_child(pos, mob.name));
  if (!young) return;
  young->base_texture = inherited_look(one_in(2) ? mob : other);
  young->set_textures(young->base_texture);
  young->tamed = true;
  young->owner = mob.owner;
}

void look_for_partner(Mob& mob) {
  const Vec pos = mob.object.pos();
  effect(pos + Vec{0, 1, 0}, 8, "heart.png", {.min_size = 3, .max_size = 4, .radius = 1, .gravity = 0.1});
  shared->log("In breed function. All good. Do the magic.");
  for (const Object object : objects_near(pos, partner_radius)) {
    Mob* other = mob_of(object);
    if (!other || kind(other->name) != kind(mob.name)) continue;
    shared->log("In breed function. Can mate.");
    // A timer above 30 means that the other has a partner already or is resting.
    if (other == &mob || !other->horny || other->hornytimer > HORNY_TIME) continue;
    // Both go to 31 at once, so neither looks for a partner again before the birth, and both have
    // the rest before them.
    mob.hornytimer = other->hornytimer = HORNY_TIME + 1;
    // The object is kept, and not the pointer to its mob, because the partner may be gone after
    // five seconds; then nothing is born. The young one appears where the pair was found.
    return mob.later(birth_after, [object, pos](Mob& mob) {
      if (Mob* other = mob_of(object)) give_birth(mob, *other, pos);
    });
  }
}

}  // namespace

bool Mob::feed_tame(Player clicker, int feed_count, bool breed, bool tame, bool notake) {
  ItemStack food = clicker.wielded();
  // False means that the click was no feeding at all. Food that it has no use for still gives
  // true, but none is taken.
  if (!follow.size() || food.def().fields[_kyr_not_consumable] || !(nofollow || follow_holding(clicker))) return false;
  const bool is_eaten = eat(*this, clicker, feed_count, breed, tame);
  update_tag();
  if (!is_eaten) {
    mob_sound(&MobSounds::random, true);
    return true;
  }
  object.set(engine::meals, object[engine::meals].value_or(0) + 1);
  if (!notake && !is_creative(clicker.name())) {
    food.take();
    clicker.set_wielded(food);
  }
  mob_sound(&MobSounds::eat, false, true);
  return true;
}

void Mob::check_breeding() {
  if (child) {
    if (++hornytimer >= CHILD_GROW_TIME) grow_up(*this);
    return;
  }
  if (!horny) return;
  // Who finds nobody within 30 counts on to 60 in the same way as a pair does, and must then be
  // fed again.
  if (++hornytimer >= HORNY_TIME + HORNY_AGAIN_TIME) {
    hornytimer = 0;
    horny = false;
  } else if (hornytimer <= HORNY_TIME) look_for_partner(*this);
}

void Mob::tell_to_sit(bool sits) {
  order = sits ? Name("sit") : Name("roam");
  state = "stand";
  walk_chance = sits ? 0 : 50;
  jump = !sits;
  set_animation(sits && has_animation("sit") ? Name("sit") : Name("stand"));
}

void Mob::toggle_sit(Object clicker, double icon_height) {
  if (!tamed || child || owner != clicker.name()) return;
  // One that has had no order yet is told to roam first, and only the next click makes it sit.
  tell_to_sit(!order.empty() && order != "sit");
  add_particle({
      .pos = object.pos() + Vec{0, 1.4 + icon_height, 0},
      .velocity = Vec{0, 0.2, 0},
      .life = 1,
      .size = 4,
      .texture = cat("mobs_yrm_wolf_icon_", order, ".png"),
      .glow = full_brightness,
      .to = owner,
  });
}

bool eats(const Mob& mob, Name item) { return is_among(item, mob.follow); }

Object spawn_child(Vec pos, Name name) {
  const Object object = add_entity(pos, name);
  Mob* mob = mob_of(object);
  if (!mob || !object) return {};
  effect(pos, 15, "kyr_particles_smoke.png", {.min_size = 1, .max_size = 2, .radius = 2, .gravity = 15, .glow = 5});
  // It must be a child before take_on_look gives it its size. The animation is cleared so that
  // "stand" is set afresh.
  mob->child = true;
  take_on_look(*mob);
  mob->_current_animation = {};
  mob->set_animation("stand");
  return object;
}

}  // namespace tarnwick::kyr_mobs
