// mounts.cpp: players ride some creatures. Horses and their kin must be tame, pigs and striders follow a stick; all of
// them wear a saddle, and horses armour as well. What they wear is dropped when they die.
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "kyr_mobitems/kyr_mobitems.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr double mounted_stepheight = 1.1;
constexpr Name saddle = "kyr_mobitems:saddle";

// The bool _saddle decides whether a mob counts as saddled. _needs_saddle and _follows_stick sit
// on the definition instead, and tell_gear reads them there.
constexpr Field<bool> _saddle{"_saddle"}, _needs_saddle{"_needs_saddle"};
constexpr Field<Name> _follows_stick{"_follows_stick"};
// What it wears, as item strings. Of a saddle from an old world only that it is there is known.
constexpr Field<std::string> own_saddle{"_saddle_item"}, _horse_armor{"_horse_armor"};

// The inverse of the mob's own scale, so that a rider attached to it keeps their size: a
// visual_size of 2 gives 0.5. No component may be zero.
void set_rider_scale(Mob& mob) {
  mob.driver_scale = {1 / mob.visual_size.x, 1 / mob.visual_size.y, 1 / mob.visual_size.z};
}

bool obeys(const Mob& mob, Player player) { return mob.tamed && !mob.child && mob.owner == player.name(); }

void pack_drops(Mob& mob) {
  // Starting afresh from the definition's drops lets this run after every change of gear without
  // adding an item twice. The mob's name must be a registered one, as the result is used
  // unchecked.
  mob.drops = kyr_mobs::find_mob(mob.name)->drops;
  const std::string* named = mob.object[own_saddle];
  if (mob.object[_saddle]) mob.drops.add({.name = named ? Name(*named) : saddle});
  if (const std::string* armor = mob.object[_horse_armor]) mob.drops.add({.name = *armor});
}

void put_on_saddle(Mob& mob, Player player) {
  mob.object.set(own_saddle, player.wielded().peek().to_text());
  exchange(player, {});
  mob.object.set(_saddle, true);
  pack_drops(mob);
}

// In place of the one that it wears, which its owner gets back.
void put_on_armor(Mob& horse, Player player) {
  // Kept as a copy, because the steps after the exchange still need the new armour when the hand
  // no longer holds it.
  const ItemStack armor = player.wielded().peek();
  const std::string* worn = horse.object[_horse_armor];
  // The old armour is read here, before the next line overwrites the field that worn points into.
  exchange(player, worn ? ItemStack::read(*worn) : ItemStack());
  horse.object.set(_horse_armor, armor.to_text());
  horse.armor.set("fleshy", group(armor.name, "horse_armor"));
  horse.put_on_armor_groups();

  const Text* overlay = armor.def().fields[kyr_mobitems::_horse_overlay_image];
  const std::string coat = horse.base_texture[0].str();
  // Only the part before the first '^' is kept, so overlays do not pile up: "a.png^old.png"
  // becomes "a.png^new.png". Without a '^' the whole name is kept.
  horse.base_texture = {cat(coat.substr(0, coat.find('^')), "^", overlay ? *overlay : Text("blank.png"))};
  horse.set_textures(horse.base_texture);
  if (const Name* sound = armor.def().fields[kyr_mobitems::_kyr_armor_equip])
    play_sound({*sound}, {.object = horse.object}, true);
  pack_drops(horse);
}

std::optional<bool> carry_rider(Mob& mob, const Seat& seat, double seconds) {
  // Zero marks a mob whose seat values are not filled in yet, so this block runs on its first step
  // and accel stays unset until then.
  if (mob.max_speed_forward == 0) {
    mob.max_speed_forward = seat.forward;
    mob.max_speed_reverse = seat.reverse;
    mob.accel = seat.accel;
    mob.terrain_type = 3;
    mob.driver_attach_at = seat.at;
    mob.driver_eye_offset = seat.eyes;
    set_rider_scale(mob);
  }
  if (!mob.driver) return true;
  mob.drive("walk", "stand", false, seconds);
  return false;
}

}  // namespace

void carry_riders(MobDef& def, const Seat& seat) {
  constexpr double gallops = 8;
  if (seat.accel < gallops) def.fields.add(engine::sets_out_slowly(true));
  // The seat is captured by value, since the handler outlives the reference passed in.
  def.do_custom = [seat](Mob& mob, double seconds) { return carry_rider(mob, seat, seconds); };
  def.on_die = [](Mob& mob) {
    if (mob.driver) kyr_mobs::detach(mob.driver);
  };
  def.fields.add(engine::takes_back([](Object seat, Player player) {
    // A positive accel shows that carry_rider has filled in the seat values. The driver test
    // matters because mount would make a player who is already riding get off.
    if (Mob* mob = kyr_mobs::mob_of(seat); mob && mob->accel > 0 && !mob->driver) mount(*mob, player);
  }));
}

// Works as a toggle: the current driver gets off, a free mob gains a driver, and a mob ridden by
// someone else is left alone.
void mount(Mob& mob, Player player) {
  if (mob.driver == player) {
    // The rider is detached only once a place was found, and otherwise stays seated and is told
    // why.
    if (kyr_mobs::place_beside(mob.object)) kyr_mobs::detach(player);
    else tell(player.name(), S("There is no place to stand nearby.").str());
    return;
  }
  if (mob.driver) return;
  mob.object.change_properties([](Properties& p) { p.step_height = mounted_stepheight; });
  set_rider_scale(mob);  // it may have grown since it last was asked
  kyr_mobs::attach(mob, player);
}

void be_ridden_by_owner(MobDef& def, const Seat& seat, bool wears_armor) {
  carry_riders(def, seat);
  def.fields.add(_needs_saddle(true));
  // The earlier handler is captured before it is replaced, so clicks that are not about riding
  // still reach it.
  def.on_rightclick = [feed = def.on_rightclick, wears_armor](Mob& mob, Object clicker) {
    const Player player(clicker);
    if (!player) return;
    const Name held = player.wielded().name;
    // Tested before ownership, so a rider can get off whatever they hold and whoever owns the mob.
    if (mob.driver == player) return mount(mob, player);
    // Food goes first, so an owner holding something it eats feeds the mob rather than mounting
    // it.
    if (!obeys(mob, player) || kyr_mobs::eats(mob, held)) return feed(mob, clicker);
    if (held == saddle && !mob.object[_saddle]) return put_on_saddle(mob, player);
    if (wears_armor && group(held, "horse_armor")) return put_on_armor(mob, player);
    if (mob.object[_saddle]) mount(mob, player);
  };
}

void tell_gear() {
  // Each wrapper here answers for the mobs it knows and otherwise passes on what the previous
  // function says.
  engine::armor_on.wrap([](auto previous, Object object) {
    const std::string* armor = object[_horse_armor];
    return armor ? std::vector<Name>{ItemStack::read(*armor).name} : previous(object);
  });
  engine::keeper_of.wrap([](auto previous, Object object) -> std::string {
    return object.is("mobs_yrm:pig") && !object[_saddle] ? "" : previous(object);  // it is kept for its meat
  });
  engine::condition_of.wrap([](auto previous, Object object) {
    const std::string told = previous(object);
    const bool has_none = object.def() && object.def()->fields[_needs_saddle] && !object[_saddle];
    const Name* stick = object.def() ? object.def()->fields[_follows_stick] : nullptr;
    // Mobs that follow a stick are settled here, tame or not; unsaddled ones fall through and,
    // having no _needs_saddle from be_ridden_with, are not reported as lacking a saddle.
    if (stick && object[_saddle])
      return cat(told, told.empty() ? "" : ", ", "has a saddle, is ridden with ",
          plain_text(ItemStack(*stick).short_description()));
    const Mob* mob = kyr_mobs::mob_of(object);
    const bool is_ready = !has_none && !stick;  // a llama is ridden without a saddle
    const bool is_idle = told.starts_with("tame") && mob && mob->order != "sit" && !mob->child;
    const bool strolls = is_idle && is_ready && mob->accel > 0 && !mob->driver;
    if (strolls) return cat(told, ", stays here when you feed it");
    const char* comes = is_idle && mob->follow.size() ? ", comes only for food" : "";
    // An idle "tame" horse with food to follow gives "tame, has no saddle, comes only for food";
    // an untamed one keeps its text unchanged.
    return told.starts_with("tame") && has_none ? cat(told, ", has no saddle", comes) : told;
  });
}

void be_ridden_with(MobDef& def, const Seat& seat, Name stick) {
  carry_riders(def, seat);
  def.follow.add(stick);
  def.fields.add(_follows_stick(stick));
  def.on_rightclick = [feed = def.on_rightclick, stick](Mob& mob, Object clicker) {
    const Player player(clicker);
    if (!player) return;
    const Name held = player.wielded().name;
    const bool is_saddled = mob.object[_saddle];
    // Getting on takes both the stick in hand and a saddle, but no ownership; getting off takes
    // neither.
    if (mob.driver == player || (held == stick && is_saddled)) return mount(mob, player);
    if (held == saddle && !is_saddled && !mob.child) return put_on_saddle(mob, player);
    feed(mob, clicker);
  };
}

}  // namespace tarnwick::mobs_yrm
