// golems.cpp: villagers and those who guard them. Players build golems of blocks with a carved pumpkin on top.
#include "kyr_throwing/kyr_throwing.h"
#include "kyr_util/kyr_util.h"
#include "mobs_yrm/catalogue.h"

namespace tarnwick::mobs_yrm {
namespace {

void be_villager(MobDef& def) {
  def.can_open_doors = true;
  def.fear_height = 2.05;  // also in flight it jumps down no more than one node
  def.do_custom = [](Mob& villager, double seconds) {
    watch_steps(villager);
    keep_hours(villager, seconds);
  };
  def.runaway_from = {"mobs_yrm:zombie", "mobs_yrm:baby_zombie", "mobs_yrm:villager_zombie", "mobs_yrm:husk",
      "mobs_yrm:vindicator", "mobs_yrm:pillager", "mobs_yrm:evoker"};
  def.on_spawn = [](Mob& villager) {
    villager.object.set(_id, kyr_util::assign_uuid(villager.object));
    return true;
  };
  def.on_breed = [](Mob& parent, Mob&) { return has_free_bed(parent) ? std::nullopt : std::optional(false); };
  // One that has stopped following would eat anything.
  def.on_rightclick = [feed = def.on_rightclick](Mob& villager, Object clicker) {
    if (kyr_mobs::eats(villager, clicker.wielded().name)) feed(villager, clicker);
  };
}

// While it can't get at its foe, behind a fence for example, it fights whoever beats or shoots it.
void turn_to_nearer_foe(Mob& guard, Object hitter) {
  const Object* archer = hitter[_source_object];
  const Object by = archer ? *archer : hitter;
  const Mob* foe = kyr_mobs::mob_of(by);
  const bool is_busy = guard.attack && distance(guard.attack.pos(), guard.object.pos()) <= guard.reach;
  if (!foe || foe->type == "npc" || guard.attack == by || is_busy) return;
  guard.state = "stand";
  guard.do_attack(by);
}

void guard(MobDef& def) {
  def.attacks_monsters = true;
  def.group_attack = true;
  def.do_punch = turn_to_nearer_foe;
}

// Through a door or a gate, for which it is too broad: it would only leave them open.
bool leads_through_entrance(const Mob& golem) {
  const auto opens = [](const kyr_mobs::Waypoint& point) { return point.action.has_value(); };
  return (golem.current_target && opens(*golem.current_target)) || std::ranges::any_of(golem.waypoints, opens);
}

// It stays where it was built, or where its village has put it: it strolls down nothing that it can't climb again, and
// comes back from its fights, and now and then from its rounds. Whoever takes it along in a boat gives it another post.
void keep_post(Mob& golem, double seconds) {
  constexpr double at_post = 4, near_post = 16, farthest = 64;  // nodes
  constexpr int rounds = 60;                                    // looks, one every four seconds
  watch_steps(golem);
  if (!kyr_util::check_dtime_timer(golem.object, seconds, "keep_post", 4)) return;
  const Vec pos = golem.object.pos();
  if (golem.object.parent()) return golem._home.reset();
  if (!golem._home && !group(node_name(node_at(pos)), "water")) golem._home = pos;
  const bool is_idle = golem.state == "stand" || golem.state == "walk";
  if (!is_idle || !golem._home || !golem.ready_to_path()) return;
  const double away = distance(pos, *golem._home);
  if (away > farthest || (away < near_post && (away < at_post || !one_in(rounds)))) return;
  golem.gopath(*golem._home, [](Mob& mob) { mob.order = {}; });
  if (!leads_through_entrance(golem)) return;
  golem.stand();
  golem._pf_last_failed = static_cast<double>(step_time()) / 1e6;  // it strolls on for a while
}

void be_iron_golem(MobDef& def) {
  guard(def);
  def.do_custom = keep_post;
  def.knock_back = false;
  def.fall_damage = false;
  def.breath_max = -1;
}
void be_snow_golem(MobDef& def) {
  guard(def);
  def.textures = {{"mobs_yrm_snowman.png", "farming_pumpkin_side.png", "farming_pumpkin_top.png",
      "farming_pumpkin_top.png", "farming_pumpkin_side.png", "farming_pumpkin_side.png", "farming_pumpkin_face.png"}};
  be_shorn(def);
  def.gotten_texture = {
      "mobs_yrm_snowman.png", "blank.png", "blank.png", "blank.png", "blank.png", "blank.png", "blank.png"};
  def.water_damage = def.rain_damage = 4;
  def.fall_damage = false;
  def.attack_type = "shoot";
  def.arrow = "kyr_throwing:snowball_entity";
  def.shoot_interval = 1;
  def.shoot_offset = 1;
  def.shoot_arrow = [](Mob& mob, Vec from, Vec direction) {
    const Vec way = kyr_mobs::against_fall(mob, from, direction, kyr_throwing::default_velocity);
    kyr_throwing::throw_item("kyr_throwing:snowball", from, way, mob.object);
  };
}

constexpr Kind people[] = {
    {
        .id = "villager",
        .title = "Villager",
        .background = "#503830",
        .overlay = "#b88870",
        .hp = 20,
        .walk = 1.2,
        .run = 2.4,
        .food = {"kyr_farming:bread"},
        .more = be_villager,
    },
    {
        .id = "iron_golem",
        .title = "Iron Golem",
        .background = "#d8c8b8",
        .overlay = "#70a030",
        .hp = 100,
        .damage = 14,
        .width = 1.4,
        .height = 2.69,
        .walk = 0.6,
        .run = 2.4,
        .drops = {{.name = "kyr_core:iron_ingot", .min = 3, .max = 5},
            {.name = "kyr_flowers:poppy", .min = 0, .max = 2}},
        .more = be_iron_golem,
    },
    {
        .id = "snowman",
        .title = "Snow Golem",
        .background = "#f0f0f0",
        .overlay = "#d88020",
        .hp = 4,
        .damage = 0.1,
        .width = 0.7,
        .height = 1.89,
        .walk = 0.6,
        .run = 2,
        .drops = {{.name = "kyr_throwing:snowball", .min = 0, .max = 15}},
        .more = be_snow_golem,
    },
};

// The blocks become the golem, which stands where the lowest of them was.
bool build(Pos pumpkin, const std::vector<Pos>& body, Name block, Name golem) {
  if (!std::ranges::all_of(body, [block](Pos pos) { return node_name(pos) == block; })) return false;
  remove_node(pumpkin);
  for (const Pos pos : body) lose_node(pos);
  return static_cast<bool>(add_entity(Vec(pumpkin) - Vec{0, 2.5, 0}, golem));
}

}  // namespace

void check_iron_golem_summon(Pos pumpkin) {
  const Pos chest = pumpkin.below();
  for (const Pos arm : {Pos{1, 0, 0}, Pos{0, 0, 1}})
    if (build(pumpkin, {chest, chest.below(), chest + arm, chest - arm}, "kyr_core:ironblock", "mobs_yrm:iron_golem"))
      return;
}

void check_snow_golem_summon(Pos pumpkin) {
  build(pumpkin, {pumpkin.below(), pumpkin.below().below()}, "kyr_core:snowblock", "mobs_yrm:snowman");
}

void load_golems() {
  for (const Kind& kind : people) register_kind(kind, "npc");
}

}  // namespace tarnwick::mobs_yrm
