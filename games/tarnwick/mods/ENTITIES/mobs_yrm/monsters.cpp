// monsters.cpp: what lurks in the dark, in the underworld and in the End.
#include "kyr_armor/kyr_armor.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_potions/kyr_potions.h"
#include "mobs_yrm/catalogue.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name overworld = "overworld", nether = "nether", the_end = "end";
constexpr MobDrop some(Name name, int most, int least = 0) {
  return {.name = name, .min = least, .max = most, .looting = Looting::common};
}
constexpr MobDrop rarely(Name name, double chance) { return {.name = name, .chance = chance, .looting = Looting::rare}; }
constexpr MobDrop flesh = some("kyr_mobitems:rotten_flesh", 2), bones = some("kyr_mobitems:bone", 2),
                  string = some("kyr_mobitems:string", 2), eye = rarely("kyr_mobitems:spider_eye", 3),
                  arrows = some("kyr_bows:arrow", 2), iron = rarely("kyr_core:iron_ingot", 40),
                  gold = some("kyr_core:gold_nugget", 1), pearl = some("kyr_throwing:ender_pearl", 1),
                  porkchops = some("kyr_mobitems:porkchop", 4, 2), slime = some("kyr_mobitems:slimeball", 2);
constexpr unsigned walking_dead = undead | hunts_villagers;

void shoot_arrow(Mob& mob, Vec from, Vec direction) {
  kyr_bows::shoot_arrow({.arrow_item = "kyr_bows:arrow", .pos = from, .dir = direction, .shooter = mob.object,
                         .damage = static_cast<double>(std::max(4, random_int(2, 5)))});
}
void be_archer(MobDef& def) {
  def.attack_type = "dogshoot", def.arrow = "kyr_bows:arrow_entity", def.shoot_interval = 2, def.shoot_offset = 1.5;
  def.shoot_arrow = shoot_arrow;
  def.strafes = def.shooter_avoid_enemy = true, def.avoid_distance = 4;
}
void be_wither_skeleton(MobDef& def) { def.dealt_effect = {.name = "withering", .level = 1, .dur = 10}; }
void be_cave_spider(MobDef& def) { def.dealt_effect = {.name = "poison", .level = 1, .dur = 7}; }
void be_spider(MobDef& def) { def.armor.add({"arthropod", 100}), def.jump_height = 6; }
void be_young(MobDef& def) { def.visual_size = {0.5, 0.5, 0.5}; }

void be_stalker(MobDef& def) {
  def.attack_type = "explode", def.reach = 3;
  def.explosion_strength = 3, def.explosion_radius = 3.5, def.explosion_damage_radius = 3.5;
  def.explosiontimer_reset_radius = 3, def.explosion_timer = 1.5;
}

// Big ones fall apart into smaller ones.
void split(Mob& mob, Vec pos) {
  const std::string name = mob.name.str();
  const std::string smaller = name.ends_with("_big") ? replace_all(name, "_big", "_small") : replace_all(name, "_small", "_tiny");
  for (int left = random_int(2, 4); left > 0; --left)
    kyr_mobs::spawn(pos + Vec{random_real(-0.5, 0.5), 0.2, random_real(-0.5, 0.5)}, smaller);
}
void be_slime(MobDef& def) { def.on_die = split, def.fall_damage = false; }

void throw_potion(Mob& mob, Vec from, Vec direction) {
  constexpr const char* potions[] = {"poison", "slowness", "harming"};
  wex_projectile::create(cat("kyr_potions:", potions[random_int(0, 2)], "_splash_flying"),
                         {.pos = from, .dir = direction, .velocity = 10, .owner = mob.object});
}
void be_witch(MobDef& def) {
  def.attack_type = "shoot", def.arrow = "kyr_potions:poison_splash_flying", def.shoot_interval = 2.5, def.shoot_offset = 1;
  def.shoot_arrow = throw_potion;
}

void be_ghast(MobDef& def) {
  def.attack_type = "shoot", def.arrow = "mobs_yrm:fireball", def.shoot_interval = 5, def.shoot_offset = -5;
  def.view_range = 64, def.collisionbox.y1 = 4;
}
void be_shulker(MobDef& def) {
  def.attack_type = "shoot", def.arrow = "mobs_yrm:shulkerbullet", def.shoot_interval = 5, def.shoot_offset = 0.5;
  def.jump = false, def.walk_chance = 0, def.knock_back = false;
}

// They mind their own business until somebody hits one of them.
void leave_in_peace(MobDef& def) { def.specific_attack = {"mobs_yrm:endermite"}; }
void be_zombified_piglin(MobDef& def) { leave_in_peace(def), def.group_attack = true; }

// To a free place on the ground nearby.
void slip_away(Mob& mob) {
  constexpr int range = 16, tries = 12;
  const auto is_free = [](Pos pos) { const ItemDef& def = def_at(pos); return !def.walkable && !group(def.name, "liquid"); };
  for (int i = 0; i < tries; ++i) {
    Pos to = node_at(mob.object.pos()) + Pos{random_int(-range, range), range / 2, random_int(-range, range)};
    for (int fallen = 0; fallen < range && is_loaded(to) && !def_at(to.below()).walkable; ++fallen) to = to.below();
    if (!is_loaded(to) || !def_at(to.below()).walkable || !is_free(to) || !is_free(to.above()) || !is_free(to.above().above()))
      continue;
    return mob.object.set_pos(Vec(to) - Vec{0, 0.5, 0});
  }
}
// Whoever looks it in the eyes is its enemy, but for those who wear a pumpkin.
void mind_looks(Mob& mob) {
  if (mob.state == Name("attack")) return;
  const Vec head = mob.object.pos() + Vec{0, 2.6, 0};
  for (const Player player : players()) {
    const Vec eyes = player.pos() + Vec{0, player.eye_height(), 0};
    if (distance(head, eyes) > mob.view_range || dot(player.look_dir(), direction(eyes, head)) < 0.995) continue;
    if (kyr_armor::player_view_range_factor(player, mob.name).value_or(1) > 0 && line_of_sight(eyes, head))
      return mob.do_attack(player);
  }
}
void be_rover(MobDef& def) {
  leave_in_peace(def);
  def.view_range = 64, def.water_damage = 8, def.rain_damage = 2;
  def.do_custom = mind_looks;
  def.do_punch = [](Mob& mob) { mob.later(0, slip_away); };
}

constexpr Kind monsters[] = {
    {"zombie", "Zombie", 20, 3, 0.6, 1.94, 1, 1.6, walking_dead | burns_by_day, "#00a0a0", "#709060", overworld, 1000, {},
     {flesh, iron}},
    {"baby_zombie", "Baby Zombie", 20, 3, 0.4, 0.99, 1.2, 2.4, walking_dead | burns_by_day, "#00a0a0", "#709060", overworld, 50,
     {}, {flesh, iron}, be_young},
    {"husk", "Husk", 20, 3, 0.6, 1.94, 1, 1.6, walking_dead, "#707060", "#e0c890", overworld, 0, {}, {flesh, iron}},
    {"baby_husk", "Baby Husk", 20, 3, 0.4, 0.99, 1.2, 2.4, walking_dead, "#707060", "#e0c890", overworld, 0, {}, {flesh, iron},
     be_young},
    {"villager_zombie", "Zombie Villager", 20, 3, 0.6, 1.94, 1, 1.6, walking_dead | burns_by_day, "#503830", "#709060",
     overworld, 50, {}, {flesh, iron}},
    {"skeleton", "Skeleton", 20, 2, 0.6, 1.98, 1.2, 2, undead | burns_by_day, "#c0c0c0", "#484848", overworld, 800, {},
     {bones, arrows}, be_archer},
    {"stray", "Stray", 20, 2, 0.6, 1.98, 1.2, 2, undead | burns_by_day, "#607880", "#e0e8e8", overworld, 0, {}, {bones, arrows},
     be_archer},
    {"witherskeleton", "Wither Skeleton", 20, 7, 0.7, 2.39, 1.2, 2, undead | fireproof, "#181818", "#484848", nether, 0, {},
     {bones, rarely("kyr_core:coal_lump", 3), rarely("kyr_heads:wither_skeleton", 40)}, be_wither_skeleton},
    {"stalker", "Stalker", 20, 0.1, 0.6, 1.69, 1.05, 2, 0, "#409040", "#101010", overworld, 1000, {},
     {some("kyr_mobitems:gunpowder", 2)}, be_stalker},
    {"spider", "Spider", 16, 2, 1.4, 0.89, 1.3, 2.4, is_docile_by_day, "#383028", "#a01010", overworld, 1000, {}, {string, eye},
     be_spider},
    {"cave_spider", "Cave Spider", 12, 2, 0.7, 0.49, 1.3, 2.4, is_docile_by_day, "#104858", "#a01010", overworld, 0, {},
     {string, eye}, be_cave_spider},
    {"slime_big", "Slime", 16, 4, 2.04, 2.04, 1.9, 1.9, 0, "#60a050", "#90d080", overworld, 30, {}, {}, be_slime},
    {"slime_small", "Small Slime", 4, 3, 1.02, 1.02, 1.8, 1.8, 0, "#60a050", "#90d080", overworld, 0, {}, {}, be_slime},
    {"slime_tiny", "Tiny Slime", 1, 0.1, 0.51, 0.51, 1.7, 1.7, 0, "#60a050", "#90d080", overworld, 0, {}, {slime}},
    {"witch", "Witch", 26, 2, 0.6, 1.94, 1.2, 2.4, 0, "#380008", "#509840", overworld, 10, {},
     {some("kyr_mobitems:gunpowder", 2), some("kyr_core:stick", 2), some("kyr_core:sugar", 2)}, be_witch},
    {"vindicator", "Vindicator", 24, 13, 0.6, 1.94, 1.2, 2.4, hunts_villagers, "#909898", "#286068", overworld, 0, {},
     {some("kyr_core:emerald", 1)}},
    {"evoker", "Evoker", 24, 6, 0.6, 1.94, 0.8, 2, hunts_villagers, "#909898", "#181818", overworld, 0, {},
     {some("kyr_core:emerald", 1), {.name = "kyr_totems:totem"}}, [](MobDef& def) { def.reach = 6, def.attack_frequency = 2; }},
    {"killer_bunny", "Killer Bunny", 3, 8, 0.4, 0.5, 1, 4, 0, "#f0f0f0", "#c01010", overworld, 0, {},
     {some("kyr_mobitems:rabbit", 1)}},
    {"zombified_piglin", "Zombified Piglin", 20, 8, 0.6, 1.94, 1, 2.4, undead | fireproof, "#e89090", "#507040", nether, 1000,
     {}, {flesh, gold}, be_zombified_piglin},
    {"piglin", "Piglin", 16, 5, 0.6, 1.94, 1.2, 2.4, 0, "#785028", "#f8f0a0", nether, 300, {}, {gold}},
    {"piglin_brute", "Piglin Brute", 50, 12, 0.6, 1.94, 1.2, 2.4, 0, "#583010", "#f8f060", nether, 0, {}, {gold}},
    {"hoglin", "Hoglin", 40, 6, 1.4, 1.4, 1, 2.4, 0, "#c07060", "#585040", nether, 200, {},
     {porkchops, some("kyr_mobitems:leather", 1)}},
    {"zoglin", "Zoglin", 40, 6, 1.4, 1.4, 1, 2.4, undead | fireproof, "#c07060", "#e0e0e0", nether, 0, {}, {flesh}},
    {"ghast", "Ghast", 10, 1, 4, 4, 1.6, 3.2, flies | fireproof, "#f0f0f0", "#b8b8b8", nether, 100, {},
     {some("kyr_mobitems:gunpowder", 2), some("kyr_mobitems:ghast_tear", 1)}, be_ghast},
    {"magma_cube_big", "Magma Cube", 16, 6, 2.04, 2.04, 2.5, 2.5, fireproof, "#300000", "#f0f000", nether, 100, {},
     {some("kyr_mobitems:magma_cream", 1)}, be_slime},
    {"magma_cube_small", "Small Magma Cube", 4, 4, 1.02, 1.02, 2, 2, fireproof, "#300000", "#f0f000", nether, 0, {},
     {some("kyr_mobitems:magma_cream", 1)}, be_slime},
    {"magma_cube_tiny", "Tiny Magma Cube", 1, 3, 0.51, 0.51, 1.8, 1.8, fireproof, "#300000", "#f0f000", nether, 0},
    {"rover", "Rover", 40, 7, 0.6, 2.89, 1, 3.4, 0, "#181818", "#a838c0", the_end, 1000, {}, {pearl}, be_rover},
    {"shulker", "Shulker", 30, 4, 1, 1, 0, 0, 0, "#906890", "#483848", the_end, 0, {},
     {rarely("kyr_mobitems:shulker_shell", 2)}, be_shulker},
};

void register_missiles() {
  const auto blast = [](Object self) { kyr_mobs::boom(self, self.pos(), 1, true); };
  kyr_mobs::register_arrow("mobs_yrm:fireball", {
      .textures = {"kyr_fire_fire_charge.png"}, .velocity = 15,
      .hit_player = blast, .hit_mob = blast, .hit_node = blast,
      ._is_fireball = true, .damage = {{"fleshy", 6}},
  });
  const auto lift = [](Object, Object target) { kyr_potions::give_effect_by_level("levitation", target, 1, 10); };
  kyr_mobs::register_arrow("mobs_yrm:shulkerbullet", {
      .visual_size = {0.25, 0.25, 0.25}, .textures = {"mobs_yrm_shulkerbullet.png"}, .velocity = 5,
      .hit_player = lift, .hit_mob = lift, .hit_node = [](Object) {},
      .homing = true, .damage = {{"fleshy", 4}},
  });
}

}  // namespace

void load_monsters() {
  for (const Kind& kind : monsters) register_kind(kind, "monster");
  register_missiles();
}

}  // namespace tarnwick::mobs_yrm
