// golems.cpp: villagers and those who guard them. Players build golems of blocks with a carved pumpkin on top.
#include "kyr_throwing/kyr_throwing.h"
#include "mobs_yrm/catalogue.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name overworld = "overworld";

void be_villager(MobDef& def) {
  def.can_open_doors = true;
  def.runaway_from = {"mobs_yrm:zombie", "mobs_yrm:baby_zombie", "mobs_yrm:villager_zombie", "mobs_yrm:husk",
                      "mobs_yrm:vindicator", "mobs_yrm:pillager", "mobs_yrm:evoker"};
}

void guard(MobDef& def) { def.attacks_monsters = true, def.group_attack = true; }
void be_iron_golem(MobDef& def) { guard(def), def.knock_back = false, def.fall_damage = false, def.breath_max = -1; }
void be_snow_golem(MobDef& def) {
  guard(def);
  def.textures = {{"mobs_yrm_snowman.png", "farming_pumpkin_side.png", "farming_pumpkin_top.png", "farming_pumpkin_top.png",
                   "farming_pumpkin_side.png", "farming_pumpkin_side.png", "farming_pumpkin_face.png"}};
  def.water_damage = def.rain_damage = 4, def.fall_damage = false;
  def.attack_type = "shoot", def.arrow = "kyr_throwing:snowball_entity", def.shoot_interval = 1, def.shoot_offset = 1;
  def.shoot_arrow = [](Mob& mob, Vec from, Vec direction) {
    kyr_throwing::throw_item("kyr_throwing:snowball", from, direction, mob.object);
  };
}

constexpr Kind people[] = {
    {"villager", "Villager", 20, 0, 0.6, 1.94, 1.2, 2.4, 0, "#503830", "#b88870", overworld, 0, {"kyr_farming:bread"}, {},
     be_villager},
    {"iron_golem", "Iron Golem", 100, 14, 1.4, 2.69, 0.6, 1.2, 0, "#d8c8b8", "#70a030", overworld, 0, {},
     {{.name = "kyr_core:iron_ingot", .min = 3, .max = 5}, {.name = "kyr_flowers:poppy", .min = 0, .max = 2}}, be_iron_golem},
    {"snowman", "Snow Golem", 4, 0.1, 0.7, 1.89, 0.6, 2, 0, "#f0f0f0", "#d88020", overworld, 0, {},
     {{.name = "kyr_throwing:snowball", .min = 0, .max = 15}}, be_snow_golem},
};

// The blocks become the golem, which stands where the lowest of them was.
bool build(Pos pumpkin, const std::vector<Pos>& body, Name block, Name golem) {
  if (!std::ranges::all_of(body, [block](Pos pos) { return node_name(pos) == block; })) return false;
  remove_node(pumpkin);
  for (const Pos pos : body) remove_node(pos);
  return static_cast<bool>(add_entity(Vec(pumpkin) - Vec{0, 2.5, 0}, golem));
}

void build_iron_golem(Pos pumpkin) {
  const Pos chest = pumpkin.below();
  for (const Pos arm : {Pos{1, 0, 0}, Pos{0, 0, 1}})
    if (build(pumpkin, {chest, chest.below(), chest + arm, chest - arm}, "kyr_core:ironblock", "mobs_yrm:iron_golem")) return;
}
void build_snow_golem(Pos pumpkin) {
  build(pumpkin, {pumpkin.below(), pumpkin.below().below()}, "kyr_core:snowblock", "mobs_yrm:snowman");
}

}  // namespace

constinit Replaceable<void(Pos)> check_iron_golem_summon{build_iron_golem}, check_snow_golem_summon{build_snow_golem};

void load_golems() { for (const Kind& kind : people) register_kind(kind, "npc"); }

}  // namespace tarnwick::mobs_yrm
