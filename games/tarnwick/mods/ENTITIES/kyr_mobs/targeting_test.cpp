/*
 * Checks whom mobs choose to fight, how they answer a blow and when they give up. The tests build
 * a World, a flat game with a player close to where mobs are put, change single fields of fresh
 * mobs, let time pass by having the player wait, and then compare the foe by name. Mobs act only
 * while time passes, so fields set right after put are in force before a mob looks around. A mob
 * reference is good until its entity is removed.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// Three kinds that differ in name and type alone. Fixed health of 50 lets a test see that one was
// hurt, and without a chance to walk they stay where they were put.
void define() {
  for (const Name type : {Name("monster"), Name("animal"), Name("npc")})
    register_mob(cat(":try:", type),
        {
            .type = type,
            .collisionbox = {-0.3, 0, -0.3, 0.3, 1.8, 0.3},
            .hp_min = 50,
            .hp_max = 50,
            .walk_chance = 0,
        });
}

struct World {
  Game game;
  // Must come after the game, which it is made from: members are built in the order in which they
  // are declared.
  Hand anna{game, "anna"};
  // With "false" do_attack turns down players as targets, while mobs may still fight each other.
  explicit World(const char* damage = "true")
      : game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"enable_damage", damage},
                {"mobs_griefing", "false"}},
            .pass_errors_on = true,
            .define = define,
        }) {
    force_node({3, 9, 3});
    anna.go({3, 8.5, 6});
  }
  // The name has to be that of a mob, because the result of mob_of is used without a check.
  Mob& put(Name name, Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, name)); }
  void look_around() { anna.wait(0.5); }  // all mobs have looked for somebody to attack then
};

// Takes away whatever entities there are, dropped items too, but leaves the players. References
// that came from put are dead afterwards.
void clear_mobs() {
  for (Object object : all_entities()) object.remove();
}

std::string foe(const Mob& mob) {
  return !mob.attack ? "none" : mob.attack.is_player() ? mob.attack.name() : mob.attack.entity_name().str();
}

const Test prey{
    "each kind of mob attacks what it hates", [] {
      struct Row {
        const char *who, *others;
        void (*change)(Mob&);
        const char* attacks;
      };
      const auto same = [](Mob&) {};
      World world;
      // Anna is 3 nodes away and the other mob about 1.4, so the other is chosen when both are
      // prey. A specific_attack list only narrows: with {"try:npc"} alone anna is ruled out, and
      // the npc still isn't prey without attack_npcs. Docile hours end before 0.8, so a monster
      // attacks at exactly that time. The row that hides anna must stay last, since nothing makes
      // her visible again.
      for (const Row& row :
          {Row{"try:monster", "try:animal", same, "anna"}, Row{"try:animal", "try:monster", same, "none"},
              Row{"try:animal", "try:monster", [](Mob& m) { m._aggro = true; }, "anna"},
              Row{"try:monster", "try:animal", [](Mob& m) { m.passive = true; }, "none"},
              Row{"try:monster", "try:animal", [](Mob& m) { m.docile_by_day = true, m.time_of_day = 0.5; }, "none"},
              Row{"try:monster", "try:animal", [](Mob& m) { m.docile_by_day = true, m.time_of_day = 0.8; }, "anna"},
              Row{"try:monster", "try:animal", [](Mob& m) { m.attack_animals = true; }, "try:animal"},
              Row{"try:monster", "try:npc", [](Mob& m) { m.attack_npcs = true; }, "try:npc"},
              Row{"try:monster", "try:npc", [](Mob& m) { m.attack_npcs = true, m.specific_attack = {"player"}; },
                  "anna"},
              Row{"try:monster", "try:npc", [](Mob& m) { m.specific_attack = {"try:npc"}; }, "none"},
              Row{"try:animal", "try:npc", [](Mob& m) { m.extra_hostile = true; }, "try:npc"},
              Row{"try:animal", "try:npc",
                  [](Mob& m) { m.extra_hostile = true, m.attack_exception = [](Object) { return true; }; }, "none"},
              Row{"try:npc", "try:monster", [](Mob& m) { m.attacks_monsters = true; }, "try:monster"},
              Row{"try:npc", "try:animal", [](Mob& m) { m.attacks_monsters = true; }, "none"},
              Row{"try:monster", "try:animal", [](Mob&) { invis().insert("anna"); }, "none"}}) {
        Mob& mob = world.put(row.who);
        // Passive, so that it doesn't start a fight of its own and blur the result.
        world.put(row.others, {4, 8.5, 4}).passive = true;
        row.change(mob);
        world.look_around();
        SAME(foe(mob), row.attacks);
        clear_mobs();
      }
    }};

const Test shared{
    "monsters share out the players among themselves, and gang up on a single one", [] {
      World world;
      const Mob &first = world.put("try:monster"), &second = world.put("try:monster", {4, 8.5, 3});
      world.look_around();
      // One of them takes anna first. The other finds nobody who is still free and joins in
      // against her.
      SAME(values(foe(first), foe(second)), "anna anna");
      Hand bert(world.game, "bert");
      bert.go({3, 8.5, 10});
      const Mob& third = world.put("try:monster", {5, 8.5, 3});
      world.look_around();
      // Bert is about 7.3 nodes from the third monster and anna about 3.6. He is chosen all the
      // same, because she is taken and he isn't.
      SAME(foe(third), "bert");
    }};

const Test forgetting{
    "a mob forgets who stays out of its sight, dies or goes far away", [] {
      World world;
      Mob& mob = world.put("try:monster");
      // This and the next two lines keep the mob where it is, so that it doesn't walk round the
      // wall and see her again.
      mob.attack_type = "dogfight";
      mob.order = "stand";
      mob.run_velocity = 0;
      world.look_around();
      // A wall at z 5, between the mob at z 3 and anna at z 6, wide and high enough to hide her.
      for (int x = -4; x < 11; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"kyr_core:stone"});
      // A foe out of sight is kept for 15 seconds: after 14 the mob still means her, after 17 it
      // has let go and stands.
      world.anna.wait(14);
      SAME(foe(mob), "anna");
      world.anna.wait(3);
      SAME(values(foe(mob), mob.state), "none stand");
      for (int x = -4; x < 11; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"air"});
      world.anna.wait(0.5);
      SAME(foe(mob), "anna");
      world.anna.player().set_health(0);
      // Death needs no waiting time: watch_target drops a foe without health at its next look,
      // even one in plain sight.
      world.anna.wait(0.2);
      SAME(mob.attack.id(), 0);
    }};

const Test calm{
    "a provoked animal leaves others alone once its enemy is far away, also when it fled from a stronger one meanwhile",
    [] {
      // The second time round the animal is in flight and not in attack when its enemy goes away.
      // Its anger has to end then too, or it would go for the next player it sees.
      for (const bool flees : {false, true}) {
        World world;
        Hand bert(world.game, "bert");
        // Far off for now. He is the bystander who walks up at the end.
        bert.go({3, 8.5, 30});
        Mob& mob = world.put("try:animal");
        mob.runaway_from = {"try:npc"};
        world.anna.go({3, 8.5, 5}).aim(mob.object).hit();
        world.anna.wait(0.5);
        SAME(foe(mob), "anna");
        for (int x = -4; x < 11 && flees; ++x)
          for (const int y : {9, 10, 11}) set_node({x, y, 4}, {"kyr_core:stone"});  // it can't see her any more
        Object stronger = flees ? world.put("try:npc", {3, 8.5, 0}).object : Object();
        world.anna.wait(0.5);
        SAME(mob.state, flees ? "runaway" : "attack");
        // That is 297 nodes from the mob, well beyond the 128 at which check_aggro lets a foe go.
        world.anna.go({3, 8.5, 300});
        if (stronger) stronger.remove();
        // check_aggro looks at the distance about every 5 seconds, so 12 are enough for a look
        // after she has left.
        world.anna.wait(12);
        bert.go(mob.object.pos() + Vec{0, 0, 3}).wait(1);
        // An animal hunts players only while _aggro is set. Bert stands 3 nodes from it, so being
        // left alone shows that the flag is gone.
        SAME(foe(mob), "none");
      }
    }};

const Test forgetting_together{
    "monsters don't remind each other of somebody who has hidden", [] {
      World world;
      const auto put = [&](Vec pos) -> Mob& {
        Mob& mob = world.put("try:monster", pos);
        mob.attack_type = "dogfight";
        mob.order = "stand";
        mob.run_velocity = 0;
        return mob;
      };
      const Mob& first = put({3, 8.5, 3});
      world.anna.wait(0.5);
      SAME(foe(first), "anna");
      for (int x = -4; x < 11; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"kyr_core:stone"});
      world.anna.wait(8);
      // Comes when the first has had anna out of sight for 8 seconds but still means her. It can't
      // see her itself, and mustn't take her over from a fellow who has lost sight of her.
      const Mob& second = put({5, 8.5, 3});
      // Makes 18 seconds behind the wall, past the 15 after which the first forgets her.
      world.anna.wait(10);
      SAME(values(foe(first), foe(second)), "none none");
    }};

const Test answers{
    "a hit mob strikes back; its kind and loyal pets join in", [] {
      World world;
      struct Row {
        void (*change)(Mob& victim, Mob& other);
        const char *victim, *other;
      };
      // In the row where both are passive by group, the victim strikes back although it is
      // passive: it is among those around the blow, and is of its own kind. With health 1 the blow
      // kills, so the victim does nothing, but its fellow still joins in. A victim owned by ben
      // fights anna itself, yet her pet keeps out of it.
      for (const Row& row :
          {Row{[](Mob&, Mob&) {}, "anna", "none"}, Row{[](Mob&v, Mob&) { v.passive = true; }, "none", "none"},
              Row{[](Mob&v, Mob&) { v.child = true; }, "none", "none"},
              Row{[](Mob&v, Mob&) { v.child = true, v.type = "monster"; }, "anna", "none"},
              Row{[](Mob&v, Mob&) { v.owner = "anna"; }, "none", "none"},
              Row{[](Mob&, Mob&o) { o.owner = "anna", o.owner_loyal = true; }, "anna", "try:animal"},
              Row{[](Mob&v, Mob&o) { v.owner = o.owner = "anna", o.owner_loyal = true; }, "none", "none"},
              Row{[](Mob&v, Mob&o) { v.owner = "ben", o.owner = "anna", o.owner_loyal = true; }, "anna", "none"},
              Row{[](Mob&v, Mob&o) { v.type = "npc", v.passive = true, o.owner = "anna", o.owner_loyal = true; },
                  "none", "none"},
              Row{[](Mob&, Mob&o) { o.group_attack = true; }, "anna", "anna"},
              Row{[](Mob&v, Mob&o) { v.passive = v.group_attack = o.group_attack = true; }, "anna", "anna"},
              Row{[](Mob&v, Mob&o) { v.health = 1, o.group_attack = true; }, "none", "anna"},
              Row{[](Mob&, Mob&o) { o.group_attack = true, o.owner = "anna"; }, "anna", "none"}}) {
        world.anna.wait(1);  // after the last blow
        Mob &victim = world.put("try:animal"), &other = world.put("try:animal", {5, 8.5, 3});
        // Has to come before the row's change, which may set the health to 1.
        victim.old_health = victim.health = 50;
        row.change(victim, other);
        world.anna.aim(victim.object).hit();
        SAME(cat(foe(victim), " ", foe(other)), cat(row.victim, " ", row.other));
        clear_mobs();
      }
      world.anna.wait(1);
      Mob &victim = world.put("try:animal"), &guard = world.put("try:npc", {5, 8.5, 3});
      // The guard is of another kind, so it joins in by this list and not by group_attack. On that
      // way it also gets _aggro, which fellows of the victim's kind don't.
      guard.group_attack_for = {"try:animal"};
      world.anna.aim(victim.object).hit();
      SAME(values(foe(guard), guard._aggro), "anna true");
    }};

const Test tame{
    "a tame animal fights back when a monster hits it, but not when a blast does", [] {
      World world;
      Mob& victim = world.put("try:animal");
      victim.owner = "bert";
      world.put("mobs_yrm:stalker", {4.5, 8.5, 3});
      // Waits up to ten seconds, and stops as soon as the victim has lost health.
      for (int step = 0; step < 100 && victim.health == 50; ++step) world.anna.wait(0.1);
      SAME(values(victim.health < 50, foe(victim)), "true none");
      Mob& monster = world.put("try:monster", victim.object.pos() + Vec{0, 0, 1});
      // Without this the monster wouldn't take an animal for prey.
      monster.attack_animals = true;
      monster.attack_type = "dogfight";
      monster.damage = 1;
      world.anna.wait(3);
      // Having an owner doesn't hold it back: it spares that owner alone, and the one who hit it
      // is somebody else.
      SAME(foe(victim), "try:monster");
    }};

const Test harmless{
    "where players can't be hurt, a hit mob goes on with what it did", [] {
      World world("false");
      Mob& mob = world.put("try:monster");
      world.look_around();
      SAME(foe(mob), "none");
      // turn_against empties the state before it tries to attack. As do_attack refuses a player
      // here, the state stays empty and "walk" is put back.
      mob.state = "walk";
      world.anna.aim(mob.object).hit();
      SAME(values(mob.state, foe(mob)), "walk none");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
