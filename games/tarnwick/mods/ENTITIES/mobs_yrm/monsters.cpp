// monsters.cpp: what lurks in the dark, in the underworld and in the End.
#include "engine/client/seen.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_weather/kyr_weather.h"
#include "mobs_yrm/catalogue.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name overworld = "overworld", nether = "nether", the_end = "end";
// Loot that several kinds share. A number changed here changes it wherever the name is listed:
// flesh, for one, is in the drops of zombies, husks, zombified piglins and zoglins.
constexpr MobDrop
    flesh = some("kyr_mobitems:rotten_flesh", 2),
    bones = some("kyr_mobitems:bone", 2), string = some("kyr_mobitems:string", 2),
    eye = rarely("kyr_mobitems:spider_eye", 3), arrows = some("kyr_bows:arrow", 2),
    iron = rarely("kyr_core:iron_ingot", 40), gunpowder = some("kyr_mobitems:gunpowder", 2),
    gold = some("kyr_core:gold_nugget", 1), emerald = some("kyr_core:emerald", 1),
    magma_cream = some("kyr_mobitems:magma_cream", 1);
constexpr double head_one_in = 40, disc_one_in = 60;  // so many have one to lose
// Trait bits joined into one. Skeletons take undead alone, so they don't get hunts_villagers from
// here.
constexpr unsigned walking_dead = undead | hunts_villagers;

void shoot_arrow(Mob& mob, Vec from, Vec direction) {
  // The aim and the launch need the same speed: against_fall raises the direction for an arrow
  // this fast, and .power sends it off as fast. With two different numbers arrows would land short
  // or fly over.
  constexpr double speed = 40;
  // The damage is a roll from 2 to 5 that never counts as less than 4: rolls of 2, 3 and 4 all
  // give 4, and a roll of 5 gives 5.
  kyr_bows::shoot_arrow({
      .arrow_item = "kyr_bows:arrow",
      .pos = from,
      .dir = kyr_mobs::against_fall(mob, from, direction, speed),
      .shooter = mob.object,
      .power = speed,
      .damage = static_cast<double>(std::max(4, random_int(2, 5))),
  });
}
// Strays take this as it is, and skeletons through be_skeleton. The arrow leaves through the
// shoot_arrow hook above, which sets speed and damage itself, so changing def.arrow alone doesn't
// change what that hook shoots.
void be_archer(MobDef& def) {
  def.attack_type = "dogshoot";
  def.arrow = "kyr_bows:arrow_entity";
  def.shoot_interval = 2;
  def.shoot_offset = 1.5;
  def.shoot_arrow = shoot_arrow;
  def.strafes = def.shooter_avoid_enemy = true;
  def.avoid_distance = 4;
}
// The effect is only entered in the definition and comes along with a blow. It has to reach a
// player whose armour takes the whole wound, but not one behind a raised shield.
void be_wither_skeleton(MobDef& def) { def.dealt_effect = {.name = "withering", .level = 1, .dur = 10}; }
void be_cave_spider(MobDef& def) { def.dealt_effect = {.name = "poison", .level = 1, .dur = 7}; }
void be_spider(MobDef& def) {
  def.armor.add({"arthropod", 100});
  def.jump_height = 6;
}
// It goes off instead of biting, which is why the table gives it a damage of only 0.1. The reach
// of 3 lies within the blast radius of 3.5, so whoever is near enough to be attacked is also near
// enough to be hurt.
void be_stalker(MobDef& def) {
  def.fields.add(engine::hisses(true));
  def.attack_type = "explode";
  def.reach = 3;
  def.explosion_strength = 3;
  def.explosion_radius = 3.5;
  def.explosion_damage_radius = 3.5;
  def.explosiontimer_reset_radius = 3;
  def.sounds.fuse = {"tnt_ignite"};
  def.sounds.explode = {"tnt_explode"};  // where it may break nothing; else the explosion sounds by itself
  // Each disc is a drop of its own with the same rarity. A seventh name in the list would make
  // discs as a whole more frequent, not the single ones rarer.
  for (const char* disc : {"wait", "blocks", "chirp", "strad", "mellohi", "mall"})
    def.drops.add(rarely(cat("kyr_jukebox:record_", disc), disc_one_in));
}

// Now and then one comes riding.
template <int one_in_so_many> void ride(MobDef& def, Name mount, double height) {
  // This takes the place of an on_spawn hook set earlier, so a kind that needs both has to join
  // them. Mount and height are copied into the hook, because it runs long after ride has returned.
  def.on_spawn = [mount, height](Mob& mob) {
    const Vec seat{0, height, 0};
    // The mount comes only after the spawning is done, by way of later(0). The inner function is
    // handed its rider anew and doesn't hold on to the mob of the outer one, which could be gone
    // by then.
    if (one_in(one_in_so_many)) mob.later(0, [mount, seat](Mob& rider) { rider.jock_to(mount, seat, {0, 0, 0}); });
    return true;
  };
}

// Big ones fall apart into smaller ones.
void split(Mob& mob, Vec pos) {
  // The next size is found by name alone: "mobs_yrm:slime_big" leaves "mobs_yrm:slime_small", and
  // that one leaves "mobs_yrm:slime_tiny". Magma cubes follow the same pattern, so a new family
  // needs these three endings.
  const std::string name = mob.name.str();
  // A name with neither ending would come out unchanged, and the mob would leave copies of itself
  // without end. That is why the tiny kinds don't have be_slime.
  const std::string smaller =
      name.ends_with("_big") ? replace_all(name, "_big", "_small") : replace_all(name, "_small", "_tiny");
  // Two to four pieces, so one big slime can come to 4 small and 16 tiny ones at most. They start
  // a little above the ground and up to half a node aside, so as not to sit in one spot.
  for (int left = random_int(2, 4); left > 0; --left)
    kyr_mobs::spawn(pos + Vec{random_real(-0.5, 0.5), 0.2, random_real(-0.5, 0.5)}, smaller);
}
// Only the looks are halved here. The body that collides gets its size from the table, 0.4 wide
// and 0.99 high, and both have to be changed together. One in twenty rides a chicken.
void be_young(MobDef& def) {
  def.visual_size = {0.5, 0.5, 0.5};
  ride<20>(def, "mobs_yrm:chicken", 5);
}
// One skeleton in a hundred rides a spider. Strays use be_archer directly and so come on foot.
void be_skeleton(MobDef& def) {
  be_archer(def);
  ride<100>(def, "mobs_yrm:spider", 7);
}
// For the sizes that still have a smaller one below them. The pieces come from the on_die hook, so
// a slime that is merely removed without dying has no reason to leave any.
void be_slime(MobDef& def) {
  def.on_die = split;
  def.fall_damage = false;
}

// In an arc that ends at its target.
void throw_potion(Mob& mob, Vec from, Vec) {
  // The roll from 0 to 2 further down has to be changed along with the length of this list.
  constexpr const char* potions[] = {"poison", "slowness", "harming"};
  constexpr double speed = 10, shortest_flight = 0.2, chest = 1;
  // The direction handed in is left unnamed and unused, since a thrown bottle needs the real way
  // to its target. It aims one node above the feet.
  const Vec way = mob.attack.pos() + Vec{0, chest, 0} - from;
  // Only the level distance counts for the time. The lower limit keeps the divisor below from
  // being zero when the target stands right above or beneath the witch.
  const double seconds = std::max(shortest_flight, std::hypot(way.x, way.z) / speed);
  // Half of what gravity adds in the whole flight, given as speed upwards, just makes up for the
  // fall. At 6 nodes the flight takes 0.6 seconds and this is 9.81 * 0.6 / 2, about 2.94; in that
  // time the bottle gains and loses about 1.77 nodes.
  const double falls = settings().number("movement_gravity", 9.81) * seconds / 2;
  const Vec velocity = way * (1 / seconds) + Vec{0, falls, 0};
  // The projectile wants direction and speed apart, so the velocity is split again. Together they
  // give the same vector.
  const Object bottle = wex_projectile::create(cat("kyr_potions:", potions[random_int(0, 2)], "_splash_flying"),
      {.pos = from, .dir = normalize(velocity), .velocity = length(velocity), .owner = mob.object});
  // Creating the bottle can fail, and then there is nothing to mark with its thrower.
  if (bottle) bottle.set(_source_object, mob.object);
}
// The arrow named here is the poison bottle, but throw_potion doesn't look at it and picks one of
// its three by itself.
void be_witch(MobDef& def) {
  def.attack_type = "shoot";
  def.arrow = "kyr_potions:poison_splash_flying";
  def.shoot_interval = 2.5;
  def.shoot_offset = 1;
  def.shoot_arrow = throw_potion;
  def.fields.add(kyr_mobs::shoots_within(10));  // as far as players throw theirs
}

// It floats above the ground, out of reach of swords.
constexpr double lowest_flight = 7, highest_flight = 12, climbs = 1.5;
void hover(Mob& ghast, double seconds) {
  // The ray is cast only twice a second. In half a second at 1.5 nodes per second the ghast moves
  // 0.75 nodes, far less than the 5 between the two limits, so it doesn't swing from one to the
  // other.
  if (!kyr_util::check_dtime_timer(ghast.object, seconds, "hover", 0.5)) return;
  const Vec pos = ghast.object.pos();
  const std::vector<Hit> ground = cast_ray(pos, pos - Vec{0, highest_flight, 0}, false, true);
  // With nothing found within 12 nodes the height counts as 13, just over the upper limit, so a
  // ghast above a chasm sinks until there is ground within reach of the ray.
  const double height = ground.empty() ? highest_flight + 1 : pos.y - ground.front().point.y;
  Vec v = ghast.object.velocity();
  // Only the upward part is replaced. At a height of 5 it climbs with 1.5, at 9 it stays level, at
  // 13 it sinks with 1.5, and its way across the land stays as it was.
  v.y = height < lowest_flight ? climbs : height > highest_flight ? -climbs : 0;
  ghast.object.set_velocity(v);
}
void be_ghast(MobDef& def) {
  def.attack_type = "shoot";
  def.arrow = "mobs_yrm:fireball";
  def.shoot_interval = 5;
  def.view_range = 64;
  def.do_custom = hover;
  def.fields.add(kyr_mobs::spawnbox(Box{-1.4, 0, -1.4, 1.4, 4, 1.4}));  // it rises out of narrow places
}
// With walk and run at 0 in the table, and no jumping, strolling or being knocked back, it stays
// where it was put. It fights through bullets that seek their target.
void be_shulker(MobDef& def) {
  def.attack_type = "shoot";
  def.arrow = "mobs_yrm:shulkerbullet";
  def.shoot_interval = 5;
  def.shoot_offset = 0.5;
  def.jump = false;
  def.walk_chance = 0;
  def.knock_back = false;
}

// Its trait keeps_to_itself makes it leave players alone. This flag makes the others join in once
// one of them is hit.
void be_zombified_piglin(MobDef& def) { def.group_attack = true; }

bool rains_on(Vec pos) {
  // It must be raining, the place must lie open, and its biome must have rain at all. In a desert
  // this is false in the middle of a storm.
  return kyr_weather::rain::raining() && kyr_weather::is_outdoor(pos) && kyr_weather::has_rain(pos);
}

// To a free place on the ground nearby, and out of the rain. The dead leave their pearl where they fell.
void slip_away(Mob& mob) {
  // After a punch this runs a moment later, and the blow may have killed the mob in between.
  if (mob.state == "die") return;
  constexpr int range = 16, tries = 12;
  const bool is_hit_by_rain = rains_on(mob.object.pos());  // then a cave will do as well
  // Grass and flowers may be stood in, water and lava may not, though neither of them is walkable.
  const auto is_free = [](Pos pos) {
    const ItemDef& def = def_at(pos);
    return !def.walkable && !group(def.name, "liquid");
  };
  for (int i = 0; i < tries; ++i) {
    // In the rain the search starts anywhere from 16 nodes below to 8 above, because a start
    // overhead would come down on top of a roof, where it is just as wet. Otherwise it starts 8
    // above and comes down from there.
    const int from = is_hit_by_rain ? random_int(-range, range / 2) : range / 2;
    Pos to = node_at(mob.object.pos()) + Pos{random_int(-range, range), from, random_int(-range, range)};
    // The place sinks until something walkable lies below it, at most 16 nodes. At the edge of the
    // loaded land it stops, as nothing is known of the nodes beyond.
    for (int fallen = 0; fallen < range && is_loaded(to) && !def_at(to.below()).walkable; ++fallen) to = to.below();
    // Running out of depth also ends the loop above, so the ground is checked once more. Three
    // free nodes are needed because the rover is 2.89 high. If twelve tries all fail, it stays
    // where it is until the next call.
    if (!is_loaded(to) || !def_at(to.below()).walkable || !is_free(to) || !is_free(to.above()) ||
        !is_free(to.above().above()) || rains_on(to.above()))
      continue;
    // A node's position is its middle, and the feet belong on its lower face, half a node down.
    return teleport(mob.object, Vec(to) - Vec{0, 0.5, 0});
  }
}
// From afar a look hardly ever meets a face.
bool looks_at(Player player, Vec face) {
  constexpr double size_of_face = 0.4;
  const Vec to = face - player.eye_pos(), look = player.look_dir();
  // The length of the way to the face as measured along the look. It is negative for a face behind
  // the player, who would otherwise be taken to look at it with the back of their head.
  const double ahead = dot(look, to);
  // What is left after taking that part away is how far the look passes from the face. At 20 nodes
  // a look 4 degrees aside misses by about 1.4, well over 0.4.
  return ahead > 0 && length(to - look * ahead) < size_of_face;
}
// Whoever looks it in the eyes is its enemy, but for those who wear a pumpkin.
constexpr Name stare = "mobs_yrm_rover_stare";
void mind_looks(Mob& mob) {
  // One that is already fighting keeps its enemy, and the sound below isn't started again at each
  // step.
  if (mob.state == "attack") return;
  const Vec head = mob.object.pos() + Vec{0, 2.6, 0};
  // The nearest of those who pass every test. Checking the line of sight comes last, after the
  // cheaper tests have ruled out most players. No factor from the armour counts as 1; a factor of
  // 0 hides the wearer.
  const Player enemy = kyr_mobs::nearest_player(head, [&](Player player) {
    const Vec eyes = player.eye_pos();
    return player.health() > 0 && distance(head, eyes) <= mob.view_range && looks_at(player, head) &&
           kyr_armor::player_view_range_factor(player, mob.name).value_or(1) > 0 && line_of_sight(eyes, head);
  });
  if (enemy) mob.do_attack(enemy);
  // The state is asked again because do_attack may not have led to a fight. Only the one who
  // looked hears the sound.
  if (mob.state == "attack") play_sound({stare}, {.object = mob.object, .to = enemy.name()}, true);
}
void flee_from_water(Mob& mob, double seconds) {
  const Vec pos = mob.object.pos();
  // Looks one node ahead at every step, before the timer below, since a walker would be out in the
  // wet before the next second is over.
  if (mob.state == "walk" && !rains_on(pos) && rains_on(pos + normalize(mob.acc))) {
    mob.stand();  // under its roof
    mob.turn_by(M_PI, 8);
  }
  if (!kyr_util::check_dtime_timer(mob.object, seconds, "flee_from_water", 1)) return;
  // Once a second is enough here. Each round has twelve tries of its own, so one that finds no
  // shelter at first goes on searching.
  if (group(mob.standing_in, "water") || rains_on(pos)) slip_away(mob);
}
void be_rover(MobDef& def) {
  def.fields.add(minds_looks(true));
  def.fields.add(_doc_items_usagehelp(S(
      "A rover attacks whoever looks it in the face, even from afar. Keep your eyes on the ground while one is near, "
      "or wear a carved pumpkin. Water hurts it.")));
  caption_sound(stare, S("You looked a Rover in the face: it comes for you!"));
  def.view_range = 64;
  def.water_damage = 8;
  // The earlier hook is copied into the new one before it is replaced, and still runs last.
  // Without it the rover would lose what its traits had set up. Neither this nor do_punch is
  // tested before the call, so both must be set before be_rover runs.
  def.do_custom = [calm_down = def.do_custom](Mob& rover, double seconds) {
    mind_looks(rover);
    flee_from_water(rover, seconds);
    calm_down(rover, seconds);
  };
  def.do_punch = [strike_back = def.do_punch](
                     Mob& rover, Object hitter, std::optional<double> since_last, const ToolCaps& caps, Vec direction) {
    // The leap waits until the blow has been dealt with. Moving at once would take the rover away
    // before its death is known, and the pearl with it.
    rover.later(0, slip_away);
    return strike_back(rover, hitter, since_last, caps, direction);
  };
}

// One row for each kind. Fields left out keep the defaults of Kind, and those given must stand in
// the order in which Kind declares them. A kind without homes, such as the smaller slimes, needs
// another way into the world; for those it is split. What a row can't express goes into .more,
// which gets the definition to change.
constexpr Kind monsters[] = {
    {
        .id = "zombie",
        .title = "Zombie",
        .background = "#00a0a0",
        .overlay = "#709060",
        .hp = 20,
        .damage = 3,
        .run = 1.6,
        .traits = walking_dead | burns_by_day | wears_armor,
        .homes = {{overworld, 1000}},
        .drops = {flesh, iron, rarely("kyr_heads:zombie", head_one_in)},
    },
    {
        .id = "baby_zombie",
        .title = "Baby Zombie",
        .background = "#00a0a0",
        .overlay = "#709060",
        .hp = 20,
        .damage = 3,
        .width = 0.4,
        .height = 0.99,
        .walk = 1.2,
        .run = 2.4,
        .traits = walking_dead | burns_by_day,
        .homes = {{overworld, 50}},
        .drops = {flesh, iron},
        .more = be_young,
    },
    {
        .id = "husk",
        .title = "Husk",
        .background = "#707060",
        .overlay = "#e0c890",
        .hp = 20,
        .damage = 3,
        .run = 1.6,
        .traits = walking_dead | wears_armor,
        .homes = {{overworld, 800, {"Desert"}}},
        .drops = {flesh, iron, some("kyr_mobitems:earthen_ash", 1)},
    },
    {
        .id = "baby_husk",
        .title = "Baby Husk",
        .background = "#707060",
        .overlay = "#e0c890",
        .hp = 20,
        .damage = 3,
        .width = 0.4,
        .height = 0.99,
        .walk = 1.2,
        .run = 2.4,
        .traits = walking_dead,
        .homes = {{overworld, 40, {"Desert"}}},
        .drops = {flesh, iron},
        .more = be_young,
    },
    {
        .id = "villager_zombie",
        .title = "Zombie Villager",
        .background = "#503830",
        .overlay = "#709060",
        .hp = 20,
        .damage = 3,
        .run = 1.6,
        .traits = walking_dead | burns_by_day | wears_armor,
        .homes = {{overworld, 50}},
        .drops = {flesh, iron, rarely("kyr_heads:morvik", head_one_in)},
    },
    {
        .id = "skeleton",
        .title = "Skeleton",
        .background = "#c0c0c0",
        .overlay = "#484848",
        .hp = 20,
        .damage = 2,
        .height = 1.98,
        .walk = 1.2,
        .run = 2,
        .traits = undead | burns_by_day | wears_armor,
        .homes = {{overworld, 800}},
        .drops = {bones, arrows, rarely("kyr_heads:skeleton", head_one_in)},
        .more = be_skeleton,
    },
    {
        .id = "stray",
        .title = "Stray",
        .background = "#607880",
        .overlay = "#e0e8e8",
        .hp = 20,
        .damage = 2,
        .height = 1.98,
        .walk = 1.2,
        .run = 2,
        .traits = undead | burns_by_day | wears_armor,
        .homes = {{overworld, 800, {"IcePlains", "IcePlainsSpikes", "ColdTaiga"}}},
        .drops = {bones, arrows, some("kyr_mobitems:shiny_ice_crystal", 1)},
        .more = be_archer,
    },
    {
        .id = "witherskeleton",
        .title = "Wither Skeleton",
        .background = "#181818",
        .overlay = "#484848",
        .hp = 20,
        .damage = 7,
        .width = 0.7,
        .height = 2.39,
        .walk = 1.2,
        .run = 2,
        .traits = undead | fireproof,
        .drops = {bones, rarely("kyr_core:coal_lump", 3), rarely("kyr_heads:wither_skeleton", head_one_in),
            rarely("kyr_flowers:wither_rose", 20)},
        .more = be_wither_skeleton,
    },
    {
        .id = "stalker",
        .title = "Stalker",
        .background = "#409040",
        .overlay = "#101010",
        .hp = 20,
        .damage = 0.1,
        .height = 1.69,
        .walk = 1.05,
        .run = 2,
        .homes = {{overworld, 1000}},
        .drops = {gunpowder, rarely("kyr_heads:stalker", head_one_in)},
        .more = be_stalker,
    },
    {
        .id = "spider",
        .title = "Spider",
        .background = "#383028",
        .overlay = "#a01010",
        .hp = 16,
        .damage = 2,
        .width = 1.4,
        .height = 0.89,
        .walk = 1.3,
        .run = 2.4,
        .traits = is_docile_by_day,
        .homes = {{overworld, 1000}},
        .drops = {string, eye},
        .more = be_spider,
    },
    {
        .id = "cave_spider",
        .title = "Cave Spider",
        .background = "#104858",
        .overlay = "#a01010",
        .hp = 12,
        .damage = 2,
        .width = 0.7,
        .height = 0.49,
        .walk = 1.3,
        .run = 2.4,
        .traits = is_docile_by_day,
        .drops = {string, eye},
        .more = be_cave_spider,
    },
    {
        .id = "slime_big",
        .title = "Slime",
        .background = "#60a050",
        .overlay = "#90d080",
        .hp = 16,
        .damage = 4,
        .width = 2.04,
        .height = 2.04,
        .walk = 1.9,
        .run = 1.9,
        .homes = {{overworld, 30}, {overworld, 800, {"Swampland"}}},
        .more = be_slime,
    },
    {
        .id = "slime_small",
        .title = "Small Slime",
        .background = "#60a050",
        .overlay = "#90d080",
        .hp = 4,
        .damage = 3,
        .width = 1.02,
        .height = 1.02,
        .walk = 1.8,
        .run = 1.8,
        .more = be_slime,
    },
    {
        .id = "slime_tiny",
        .title = "Tiny Slime",
        .background = "#60a050",
        .overlay = "#90d080",
        .hp = 1,
        .damage = 0.1,
        .width = 0.51,
        .height = 0.51,
        .walk = 1.7,
        .run = 1.7,
        .drops = {some("kyr_mobitems:slimeball", 2)},
    },
    {
        .id = "witch",
        .title = "Witch",
        .background = "#380008",
        .overlay = "#509840",
        .hp = 26,
        .damage = 2,
        .walk = 1.2,
        .run = 2.4,
        .homes = {{overworld, 10}, {overworld, 200, {"Swampland"}}},
        .drops = {gunpowder, some("kyr_core:stick", 2), some("kyr_core:sugar", 2)},
        .more = be_witch,
    },
    {
        .id = "vindicator",
        .title = "Vindicator",
        .background = "#909898",
        .overlay = "#286068",
        .hp = 24,
        .damage = 13,
        .walk = 1.2,
        .run = 2.4,
        .traits = hunts_villagers,
        .drops = {emerald},
    },
    {
        .id = "evoker",
        .title = "Evoker",
        .background = "#909898",
        .overlay = "#181818",
        .hp = 24,
        .damage = 6,
        .walk = 0.8,
        .run = 2,
        .traits = hunts_villagers,
        .drops = {emerald, {.name = "kyr_totems:totem"}},
        .more =
            [](MobDef& def) {
              // An evoker is given neither an arrow nor an attack type here, so the long reach is
              // what lets it hit from some way off.
              def.reach = 6;
              def.attack_frequency = 2;
            },
    },
    {
        .id = "killer_bunny",
        .title = "Killer Bunny",
        .background = "#f0f0f0",
        .overlay = "#c01010",
        .hp = 3,
        .damage = 8,
        .width = 0.4,
        .height = 0.5,
        .run = 4,
        .homes = {{overworld, 5, {"FlowerForest", "Taiga", "IcePlains"}}},
        .drops = {some("kyr_mobitems:rabbit", 1)},
    },
    {
        .id = "zombified_piglin",
        .title = "Zombified Piglin",
        .background = "#e89090",
        .overlay = "#507040",
        .hp = 20,
        .damage = 8,
        .run = 2.4,
        .traits = undead | fireproof | keeps_to_itself,
        .homes = {{nether, 1000}},
        .drops = {flesh, gold},
        .more = be_zombified_piglin,
    },
    {
        .id = "piglin",
        .title = "Piglin",
        .background = "#785028",
        .overlay = "#f8f0a0",
        .hp = 16,
        .damage = 5,
        .walk = 1.2,
        .run = 2.4,
        .homes = {{nether, 300}},
        .drops = {gold},
    },
    {
        .id = "piglin_brute",
        .title = "Piglin Brute",
        .background = "#583010",
        .overlay = "#f8f060",
        .hp = 50,
        .damage = 12,
        .walk = 1.2,
        .run = 2.4,
        .drops = {gold},
    },
    {
        .id = "hoglin",
        .title = "Hoglin",
        .background = "#c07060",
        .overlay = "#585040",
        .hp = 40,
        .damage = 6,
        .width = 1.4,
        .height = 1.4,
        .run = 2.4,
        .homes = {{nether, 200}},
        .drops = {some("kyr_mobitems:porkchop", 4, 2), some("kyr_mobitems:leather", 1)},
    },
    {
        .id = "zoglin",
        .title = "Zoglin",
        .background = "#c07060",
        .overlay = "#e0e0e0",
        .hp = 40,
        .damage = 6,
        .width = 1.4,
        .height = 1.4,
        .run = 2.4,
        .traits = undead | fireproof,
        .homes = {{nether, 50, {"SoulsandValley", "BasaltDelta"}}},
        .drops = {flesh},
    },
    {
        .id = "ghast",
        .title = "Ghast",
        .background = "#f0f0f0",
        .overlay = "#b8b8b8",
        .hp = 10,
        .damage = 1,
        .width = 4,
        .height = 4,
        .walk = 1.6,
        .run = 3.2,
        .traits = flies | fireproof,
        .homes = {{nether, 2500}},  // few places have room for it
        .drops = {gunpowder, some("kyr_mobitems:ghast_tear", 1), some("kyr_mobitems:aery_charge", 1)},
        .more = be_ghast,
    },
    {
        .id = "magma_cube_big",
        .title = "Magma Cube",
        .background = "#300000",
        .overlay = "#f0f000",
        .hp = 16,
        .damage = 6,
        .width = 2.04,
        .height = 2.04,
        .walk = 2.5,
        .run = 2.5,
        .traits = fireproof,
        .homes = {{nether, 100}},
        .drops = {magma_cream},
        .more = be_slime,
    },
    {
        .id = "magma_cube_small",
        .title = "Small Magma Cube",
        .background = "#300000",
        .overlay = "#f0f000",
        .hp = 4,
        .damage = 4,
        .width = 1.02,
        .height = 1.02,
        .walk = 2,
        .run = 2,
        .traits = fireproof,
        .drops = {magma_cream},
        .more = be_slime,
    },
    {
        .id = "magma_cube_tiny",
        .title = "Tiny Magma Cube",
        .background = "#300000",
        .overlay = "#f0f000",
        .hp = 1,
        .damage = 3,
        .width = 0.51,
        .height = 0.51,
        .walk = 1.8,
        .run = 1.8,
        .traits = fireproof,
    },
    {
        .id = "rover",
        .title = "Rover",
        .background = "#181818",
        .overlay = "#a838c0",
        .hp = 40,
        .damage = 7,
        .height = 2.89,
        .run = 3.4,
        .traits = keeps_to_itself,
        .homes = {{the_end, 1000}, {overworld, 150}, {nether, 200}},
        .drops = {some("kyr_throwing:ender_pearl", 1)},
        .more = be_rover,
    },
    {
        .id = "shulker",
        .title = "Shulker",
        .background = "#906890",
        .overlay = "#483848",
        .hp = 30,
        .damage = 4,
        .width = 1,
        .height = 1,
        .walk = 0,
        .run = 0,
        .drops = {rarely("kyr_mobitems:shulker_shell", 2)},
        .more = be_shulker,
    },
};

// Whoever hits a fireball sends it back to its shooter.
void hit_back(Object ball, Object puncher, Vec way) {
  // The field may never have been set, or the shooter may be gone. In both cases the ball simply
  // flies the way the puncher hit it. Otherwise it aims one node above the shooter's feet.
  const Object* shooter = ball[kyr_mobs::_shooter];
  if (shooter && *shooter) way = direction(ball.pos(), shooter->pos() + Vec{0, 1, 0});
  // Only the direction changes, the speed stays that of the ball as it came.
  ball.set_velocity(way * length(ball.velocity()));
  // From now on the ball belongs to the puncher, and strike_ghast relies on this to tell a
  // returned ball from a fresh one. The shooter stays noted, so a second punch sends it to the
  // same ghast.
  ball.set(wex_projectile::_owner, kyr_util::get_entity_id(puncher));
  ball.set(_source_object, puncher);
}

// A ghast doesn't survive its own one.
void strike_ghast(Object ball, Object hit) {
  const std::string* sender = ball[wex_projectile::_owner];
  // The owner is kept as text, and only the name of a player leads to one. A ball still owned by a
  // ghast therefore ends at the test below.
  const Player player = sender ? find_player(*sender) : Player();
  Mob* ghast = hit.is("mobs_yrm:ghast") ? kyr_mobs::mob_of(hit) : nullptr;
  if (!player || !ghast) return;
  // Setting the health doesn't finish the mob by itself. The check that follows does, and it is
  // told who struck, so that the death has a cause.
  ghast->health = 0;
  ghast->check_for_death({.cause = "hit", .puncher = player});
  kyr_achievements::unlock(player.name(), "kyr:fireball_redir_serv");
}

void register_missiles() {
  // Used for players, mobs and nodes alike, so a fireball bursts on whatever it meets.
  const auto blast = [](Object self) { kyr_mobs::boom(self, self.pos(), 1, true); };
  kyr_mobs::register_arrow("mobs_yrm:fireball",
      {
          .textures = {"kyr_fire_fire_charge.png"},
          .velocity = 15,
          .hit_player = blast,
          .hit_mob =
              [blast](Object self, Object mob) {
                // The owner is read from the ball, so this comes before the blast, after which
                // nothing here touches the ball any more.
                strike_ghast(self, mob);
                blast(self);
              },
          .hit_node = blast,
          ._is_fireball = true,
          .damage = {{"fleshy", 6}},
          .on_punch = hit_back,
          .fields = {description(S("Fireball")), engine::is_struck_back(true)},
      });
  // A bullet stopped on its way, as by a shield, lifts nobody. Otherwise the target floats at
  // level 1 for 10 seconds.
  const auto lift = [](Object bullet, Object target) {
    if (!bullet[wex_projectile::was_stopped]) kyr_potions::give_effect_by_level("levitation", target, 1, 10);
  };
  // It is slow but homing, and against a wall it does nothing, unlike the fireball.
  kyr_mobs::register_arrow("mobs_yrm:shulkerbullet",
      {
          .visual_size = {0.25, 0.25, 0.25},
          .textures = {"mobs_yrm_shulkerbullet.png"},
          .velocity = 5,
          .hit_player = lift,
          .hit_mob = lift,
          .hit_node = [](Object) {},
          .homing = true,
          .damage = {{"fleshy", 4}},
          .fields = {description(S("Shulker Bullet"))},
      });
}

}  // namespace

// The kinds name their missiles as text only, which is why these can be registered after them.
void load_monsters() {
  for (const Kind& kind : monsters) register_kind(kind, "monster");
  register_missiles();
}

}  // namespace tarnwick::mobs_yrm
