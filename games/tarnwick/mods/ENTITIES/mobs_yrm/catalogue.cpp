// catalogue.cpp: a row of a table becomes a creature.
#include "engine/client/seen.h"
#include "kyr_init/kyr_vars.h"
#include "mobs_yrm/catalogue.h"

namespace tarnwick::mobs_yrm {
namespace {

// register_kind turns one row of the table into a full definition: common values come first, then
// changes by trait, then the row's own hook, and only then is the mob registered. Afterwards each
// used home becomes a spawn rule through settle, which takes its heights from heights_of. Traits
// are bits of one number and may be combined freely. The small handlers are stored in the
// definition and run later on single mobs, so they work from the mob and not from the row.
constexpr int armor_slot = 2;  // of the textures of those who wear armour
constexpr Name armory[] = {"kyr_armor:helmet_leather", "kyr_armor:chestplate_leather", "kyr_armor:helmet_gold",
    "kyr_armor:boots_gold", "kyr_armor:helmet_chain", "kyr_armor:chestplate_chain", "kyr_armor:leggings_chain",
    "kyr_armor:boots_chain"};

struct Heights {
  int low, high;
};
// The surface is tested before the dimension, so a water home gets the band around the water level
// in whichever dimension it names: a level of 0 gives -16 to 1. An empty dimension, or one not
// listed here, gets the overworld's heights.
Heights heights_of(const Home& home) {
  const kyr_vars::Vars& v = kyr_vars::vars();
  if (home.surface == "water") return {water_level() - 16, water_level() + 1};
  if (home.dimension == "nether") return {v.mg_nether_min, v.mg_nether_max};
  if (home.dimension == "end") return {v.mg_end_min, v.mg_end_max};
  return {v.mg_overworld_min, v.mg_overworld_max};
}

void settle(Name mob, const Home& home) {
  const Heights heights = heights_of(home);
  kyr_mobs::SpawnEntry entry{
      .name = mob,
      .dimension = home.dimension,
      .type_of_spawning = home.surface,
      .chance = home.chance,
      .min_height = heights.low,
      .max_height = heights.high,
  };
  List<Name> biomes{};
  for (const Name biome : home.biomes)
    if (!biome.empty()) biomes.add(biome);
  // Unused places in the row's fixed array are empty names and were skipped above. With none left,
  // the field keeps its default, since an entry without biomes stands for all of them.
  if (biomes.size()) entry.biomes = biomes;
  kyr_mobs::spawn_setup(entry);
}

// The type is decided before the traits, so a monster that swims is still hostile and not
// water_ambient.
Name spawn_class_of(const Kind& kind, Name type) {
  if (type == "monster") return "hostile";
  if (type == "npc") return "npc";  // they take no place from the animals around a village
  return kind.traits & swims ? Name("water_ambient") : Name("passive");
}

// This is the other half of the do_punch handler in register_kind: a blow clears passive, and this
// step sets it again once the mob is neither attacking nor marked _aggro.
void calm_down(Mob& mob) {
  if (mob.state != "attack" && !mob._aggro) mob.passive = true;
}

}  // namespace

void tell_untamed(Name mob) {
  // Each tameable kind wraps the function once more. An object of another kind, or a tamed animal,
  // is passed on to the previous layer, so the wrappers of several kinds work side by side.
  engine::condition_of.wrap([mob](auto previous, Object object) -> std::string {
    const Mob* animal = object.is(mob) ? kyr_mobs::mob_of(object) : nullptr;
    if (!animal || animal->tamed) return previous(object);
    return animal->owner.empty() ? "not tame yet" : "belongs to somebody else";  // such as a witch's cat
  });
}

void register_kind(const Kind& kind, Name type) {
  const Name name = cat("mobs_yrm:", kind.id);
  const Text title = S(kind.title);
  const bool is_monster = type == "monster";
  const auto is = [&kind](Trait trait) { return (kind.traits & trait) != 0; };
  // Half the width goes to either side of the middle: the default 0.6 gives a box from -0.3 to
  // 0.3.
  const double side = kind.width / 2;
  const auto sound = [&kind](const char* what) { return Sound{cat("mobs_yrm_", kind.id, what)}; };
  // A damage of 0 settles several fields at once: there is no attack type, the mob is passive, and
  // it runs away unless it is a monster. A kind that keeps to itself also starts passive but keeps
  // its attack type, so that it can fight once roused.
  MobDef def{
      .description = title,
      .type = type,
      .spawn_class = spawn_class_of(kind, type),
      .mesh = cat("mobs_yrm_", kind.id, ".b3d"),
      .textures = {{cat("mobs_yrm_", kind.id, ".png")}},
      .collisionbox = {-side, -0.01, -side, side, kind.height, side},
      .makes_footstep_sound = !is(flies) && !is(swims),
      .animation = {{{"stand", 0, 0}, {"walk", 0, 40}, {"run", 0, 40}}},
      .sounds =
          {
              .random = sound("_random"),
              .damage = sound("_hurt"),
              .death = sound("_death"),
              .distance = usual_hearing,
          },
      .hp_min = kind.hp,
      .hp_max = kind.hp,
      .damage = kind.damage,
      .armor = {{"fleshy", 100}},
      .xp_min = is_monster ? 5 : 1,
      .xp_max = is_monster ? 5 : 3,
      .breath_max = is(undead) || is(fireproof) ? -1.0 : 15.0,  // they also live in lava
      .breathes_in_water = is(swims),
      .lava_damage = is(fireproof) ? 0.0 : 8.0,
      .fire_damage = is(fireproof) ? 0.0 : 1.0,
      .fall_damage = !is(flies),
      .fire_resistant = is(fireproof),
      .ignited_by_sunlight = is(burns_by_day),
      .harmed_by_heal = is(undead),
      .walk_velocity = kind.walk,
      .run_velocity = kind.run,
      .follow_velocity = kind.run,
      .jump = !is(swims),
      .fly = is(flies) || is(swims),
      .fear_height = 4,
      .pathfinding = is_monster ? 1 : 0,
      .view_range = 16,
      .runaway = !is_monster && kind.damage == 0,
      .attack_type = kind.damage > 0 ? Name("dogfight") : Name(),
      .reach = 2,
      .passive = kind.damage == 0 || is(keeps_to_itself),
      .docile_by_day = is(is_docile_by_day),
      .attack_npcs = is(hunts_villagers),
      .on_rightclick =
          [tames = is(tameable)](Mob& mob, Object clicker) {
            // The trait was copied into the handler at registration, so a click does not need the
            // row to exist any more.
            if (clicker.is_player()) mob.feed_tame(clicker, 1, true, tames);
          },
  };
  if (type == "npc") def.can_despawn = false;
  if (is(undead)) def.armor.add({"undead", 100});
  if (is(swims)) def.fly_in = {water, river_water};
  if (is(wears_armor)) {
    def.wears_armor = armor_slot;
    // Both names stand in one inner list, so they are layers of a single look. Slots count from 1:
    // the blank second texture is the one armor_slot points to.
    def.textures = {{cat("mobs_yrm_", kind.id, ".png"), "blank.png"}};
    def.may_wear = List<Name>(std::begin(armory), std::size(armory));
  }
  if (is(keeps_to_itself)) {
    def.do_punch = [](Mob& mob) { mob.passive = false; };
    def.do_custom = calm_down;
  }
  for (const Name food : kind.food)
    if (!food.empty()) def.follow.add(food);
  for (const MobDrop& drop : kind.drops)
    if (!drop.name.empty()) def.drops.add(drop);
  // The hook runs after all the common settings and before registration, so it can override any of
  // them, including the handlers. Moved further up, its changes could be overwritten.
  if (kind.more) kind.more(def);
  if (is(tameable)) tell_untamed(name);
  kyr_mobs::register_mob(name, def);
  for (const Home& home : kind.homes)
    if (home.chance > 0) settle(name, home);
  // Only the first home is looked at, so a row must fill its homes from the front. A chance of 0
  // there marks a kind that does not come into the world by itself.
  if (kind.homes[0].chance == 0) kyr_mobs::non_spawn_specific(name, "overworld", 0, is_monster ? 7 : 15);
  kyr_mobs::register_egg(name, title, kind.background, kind.overlay);
}

}  // namespace tarnwick::mobs_yrm
