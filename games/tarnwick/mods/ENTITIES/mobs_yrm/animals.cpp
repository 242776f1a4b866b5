// animals.cpp: the animals of farms, woods and waters, and what they give to players.
#include "kyr_util/kyr_util.h"
#include "mobs_yrm/catalogue.h"
#include "tt/tt.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name wheat = "kyr_farming:wheat_item", carrot = "kyr_farming:carrot_item", seeds = "kyr_farming:wheat_seeds",
               cod = "kyr_fishing:fish_raw", salmon = "kyr_fishing:salmon_raw", apple = "kyr_core:apple",
               grass = "kyr_core:dirt_with_grass", overworld = "overworld", nether = "nether";
constexpr MobDrop leather{.name = "kyr_mobitems:leather", .min = 0, .max = 2, .looting = Looting::common};
constexpr MobDrop bone{.name = "kyr_mobitems:bone", .min = 0, .max = 2, .looting = Looting::common};
constexpr MobDrop meat(Name name, int min, int max) { return {.name = name, .min = min, .max = max, .looting = Looting::common}; }

// One thing in the hand becomes another one.
void exchange(Player player, Name gets) {
  ItemStack held = player.wielded();
  held.take();
  if (held.empty()) return void(player.set_wielded(ItemStack(gets)));
  player.set_wielded(held);
  if (const ItemStack rest = player.inventory().add("main", ItemStack(gets)); !rest.empty()) add_item(player.pos(), rest);
}

// Fills vessels, in place of being fed.
template <class Fills> void fill_vessels(MobDef& def, Fills fills) {
  def.on_rightclick = [feed = def.on_rightclick, fills](Mob& mob, Object clicker) {
    const Name full = clicker.is_player() && !mob.child ? fills(clicker.wielded().name) : Name();
    full.empty() ? feed(mob, clicker) : exchange(clicker, full);
  };
}
Name milk(Name vessel) { return vessel == Name("kyr_buckets:bucket_empty") ? Name("kyr_mobitems:milk_bucket") : Name(); }

void be_cow(MobDef& def) { fill_vessels(def, milk); }
void be_shorn(MobDef& def) {
  def.on_rightclick = [otherwise = def.on_rightclick](Mob& mob, Object clicker) {
    ItemStack held = clicker.wielded();
    if (!clicker.is_player() || !group(held.name, "shears") || !shear(mob, held)) return otherwise(mob, clicker);
    if (!is_creative(clicker.name())) clicker.set_wielded(held);
  };
}
void be_mooshroom(MobDef& def) {
  def.textures = {{"mobs_yrm_mooshroom.png"}, {"mobs_yrm_mooshroom_brown.png"}};
  fill_vessels(def, [](Name vessel) {
    return vessel == Name("kyr_core:bowl") ? Name("kyr_mushrooms:mushroom_stew") : milk(vessel);
  });
  be_shorn(def);
}

// Wool grows back on those who eat grass.
void be_sheep(MobDef& def) {
  def.textures = {{"mobs_yrm_sheep_fur.png", "mobs_yrm_sheep.png"}};
  def.replace_rate = 80, def.replace_delay = 1.3;
  def.replace_what = {{grass, "kyr_core:dirt", -1}, {"kyr_flowers:tallgrass", "air", 0}};
  def.on_replace = [](Mob& sheep) {
    if (!sheep.gotten) return;
    const MobDef& fresh = *kyr_mobs::find_mob(sheep.name);
    sheep.gotten = false, sheep.drops = fresh.drops;
    sheep.base_texture = fresh.textures[0], sheep.set_textures(sheep.base_texture);
  };
  be_shorn(def);
}

constexpr Field<double> until_egg{"_egg_timer"};
void be_chicken(MobDef& def) {
  def.fall_damage = false, def.fall_speed = -2.25;
  def.do_custom = [](Mob& hen, double seconds) {
    if (hen.child) return;
    const double left = hen.object[until_egg].value_or(random_real(300, 600)) - seconds;
    if (left <= 0) add_item(hen.object.pos(), "kyr_throwing:egg");
    left <= 0 ? hen.object.fields().remove(until_egg.name) : hen.object.set(until_egg, left);
  };
}

void be_ridden(MobDef& def) {
  def.do_custom = carry_rider;
  def.on_die = [](Mob& mob) { if (mob.driver) kyr_mobs::detach(mob.driver); };
  def.on_rightclick = [feed = def.on_rightclick](Mob& mob, Object clicker) {
    const bool is_fed = clicker.is_player() && std::ranges::find(mob.follow, clicker.wielded().name) != mob.follow.end();
    if (!is_fed && clicker.is_player() && mob.tamed && !mob.child && mob.owner == clicker.name()) return mount(mob, clicker);
    feed(mob, clicker);
  };
}

// Fish that fit into a bucket of water.
void be_fish(MobDef& def) {
  def.on_rightclick = [](Mob& fish, Object clicker) {
    const std::string kind = fish.name.str().substr(fish.name.str().find(':') + 1);
    if (clicker.is_player()) scoop(fish, clicker, cat("kyr_buckets:bucket_", kind), "kyr:tacticalFishing");
  };
}

void be_strider(MobDef& def) { def.floats_on_lava = true, def.water_damage = 1; }
void be_bear(MobDef& def) { def.runaway = false; }

constexpr Kind animals[] = {
    {"pig", "Pig", 10, 0, 0.9, 0.9, 1, 3, 0, "#e8a0a0", "#c46a6a", overworld, 100, {carrot, "kyr_farming:potato_item"},
     {meat("kyr_mobitems:porkchop", 1, 3)}},
    {"cow", "Cow", 10, 0, 0.9, 1.4, 1, 3, 0, "#4a3828", "#a8a8a8", overworld, 80, {wheat},
     {meat("kyr_mobitems:beef", 1, 3), leather}, be_cow},
    {"mooshroom", "Mooshroom", 10, 0, 0.9, 1.4, 1, 3, 0, "#a01818", "#b8b8b8", overworld, 0, {wheat},
     {meat("kyr_mobitems:beef", 1, 3), leather}, be_mooshroom},
    {"sheep", "Sheep", 8, 0, 0.9, 1.3, 1, 3, 0, "#e4e4e4", "#f8b8b8", overworld, 120, {wheat},
     {meat("kyr_mobitems:mutton", 1, 2), {.name = "kyr_wool:white"}}, be_sheep},
    {"chicken", "Chicken", 4, 0, 0.4, 0.7, 1, 3, 0, "#a0a0a0", "#f80808", overworld, 100, {seeds, "kyr_farming:beetroot_seeds"},
     {meat("kyr_mobitems:chicken", 1, 1), {.name = "kyr_mobitems:feather", .min = 0, .max = 2, .looting = Looting::common}},
     be_chicken},
    {"horse", "Horse", 22, 0, 1.4, 1.6, 1, 7, tameable, "#c09870", "#e8e000", overworld, 40, {wheat, apple}, {leather},
     be_ridden},
    {"donkey", "Donkey", 22, 0, 1.3, 1.5, 1, 4, tameable, "#504038", "#807060", overworld, 10, {wheat, apple}, {leather},
     be_ridden},
    {"mule", "Mule", 22, 0, 1.4, 1.6, 1, 5, tameable, "#180800", "#503020", overworld, 0, {wheat, apple}, {leather}, be_ridden},
    {"skeleton_horse", "Skeleton Horse", 15, 0, 1.4, 1.6, 1, 7, undead | tameable, "#606050", "#e0e0d0", overworld, 0, {},
     {bone}, be_ridden},
    {"zombie_horse", "Zombie Horse", 15, 0, 1.4, 1.6, 1, 6, undead | tameable, "#305030", "#90c080", overworld, 0, {},
     {meat("kyr_mobitems:rotten_flesh", 0, 2)}, be_ridden},
    {"cat", "Cat", 10, 0, 0.6, 0.7, 1, 3, tameable, "#a88060", "#f0c890", overworld, 0, {cod, salmon},
     {{.name = "kyr_mobitems:string", .min = 0, .max = 2, .looting = Looting::common}}},
    {"parrot", "Parrot", 6, 0, 0.5, 0.9, 1, 3, flies | tameable, "#10a010", "#f02020", overworld, 0,
     {seeds, "kyr_farming:melon_seeds"},
     {{.name = "kyr_mobitems:feather", .min = 1, .max = 2, .looting = Looting::common}}},
    {"polar_bear", "Polar Bear", 30, 6, 1.3, 1.4, 1.2, 2.4, 0, "#f0f0f0", "#909088", overworld, 0, {cod, salmon},
     {meat(cod, 0, 2), meat(salmon, 0, 2)}, be_bear},
    {"strider", "Strider", 20, 0, 0.9, 1.7, 0.8, 2, fireproof, "#983838", "#483840", nether, 0, {"kyr_crimson:warped_fungus"},
     {{.name = "kyr_mobitems:string", .min = 2, .max = 5, .looting = Looting::common}}, be_strider},
    {"cod", "Cod", 3, 0, 0.5, 0.3, 1, 2, swims, "#c0a880", "#e0c8a0", overworld, 150, {},
     {{.name = cod}, {.name = "kyr_bone_meal:bone_meal", .chance = 20}}, be_fish},
    {"salmon", "Salmon", 3, 0, 0.7, 0.4, 1, 2, swims, "#a01010", "#108070", overworld, 100, {},
     {{.name = salmon}, {.name = "kyr_bone_meal:bone_meal", .chance = 20}}, be_fish},
    {"glow_squid", "Glow Squid", 10, 0, 0.8, 0.9, 1, 2, swims, "#085868", "#80f0c0", overworld, 0, {},
     {{.name = "kyr_mobitems:glow_ink_sac", .min = 1, .max = 3, .looting = Looting::common}}, [](MobDef& def) { def.glow = 14; }},
};

int uses_of(const ItemStack& shears) {
  if (const auto* groups = shears.def().fields[_kyr_diggroups])
    for (const ToolDigGroup& group : *groups) if (group.group == Name("shearsy")) return group.uses;
  return 0;
}

}  // namespace

void load_animals() { for (const Kind& kind : animals) register_kind(kind, "animal"); }

bool shear(Mob& mob, ItemStack& shears) {
  if (mob.child || mob.gotten) return false;
  const Vec pos = mob.object.pos();
  Mob* shorn = &mob;
  if (mob.name == Name("mobs_yrm:sheep")) {
    if (mob.drops.size() > 1) add_item(pos, ItemStack(mob.drops[1].name, random_int(1, 3)));
    if (!mob.field("color")) mob.set_field("color", "unicolor_white");
    mob.base_texture = {"blank.png", "mobs_yrm_sheep.png"}, mob.set_textures(mob.base_texture);
    mob.drops = {{.name = "kyr_mobitems:mutton", .chance = 1, .min = 1, .max = 2}};
  } else if (mob.name == Name("mobs_yrm:snowman")) {
    constexpr const char* none = "blank.png";
    mob.set_textures({"mobs_yrm_snowman.png", none, none, none, none, none, none});
  } else if (mob.name == Name("mobs_yrm:mooshroom")) {  // what is left is a cow
    const bool is_brown = mob.base_texture.size() && mob.base_texture[0].str() == "mobs_yrm_mooshroom_brown.png";
    add_item(pos + Vec{0, 1.4, 0}, is_brown ? "kyr_mushrooms:mushroom_brown 5" : "kyr_mushrooms:mushroom_red 5");
    shorn = kyr_mobs::mob_of(kyr_util::replace_mob(mob.object, "mobs_yrm:cow"));
  } else {
    return false;
  }
  if (shorn) shorn->gotten = true;
  play_sound({"kyr_tools_shears_cut"}, {.pos = pos}, true);
  shears.wear_by_uses(uses_of(shears));
  tt::reload_itemstack_description(shears);
  return true;
}

}  // namespace tarnwick::mobs_yrm
