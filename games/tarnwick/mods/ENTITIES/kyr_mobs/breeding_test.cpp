/*
 * Plays the feeding, breeding and sitting of mobs through in a small world, with clicks from a
 * player's hand and with waiting. Each test builds its own World, puts in mobs of three test
 * kinds, and compares their fields after every step. Timers are set close to their end where
 * waiting a whole minute would take too long. The steps within a test build on each other, so
 * their order matters.
 */
#include "testing/meadow.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// The two sheep differ only behind the "_" and so may breed with each other, while the goat is
// there to be refused. Two apples make them fall in love.
void define() {
  for (const char* name : {":try:sheep", ":try:sheep_red", ":try:goat"})
    register_mob(name,
        {
            .type = "animal",
            .textures = {{name + 1}},
            .collisionbox = {-0.4, 0, -0.4, 0.4, 1.2, 0.4},
            .hp_min = 10,
            .hp_max = 10,
            .walk_chance = 0,
            .follow = {"kyr_core:apple"},
            .passive = true,
            .on_rightclick = [](Mob& mob, Object clicker) { mob.feed_tame(clicker, 2, true, true); },
        });
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    anna.go({9, 8.5, 9});
  }
  Mob& put(Name name, Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, name)); }
  // How much of it the mob eats.
  int feed(Mob& mob, const char* food = "kyr_core:apple") {
    // One click with five in hand, from two nodes away; what is missing afterwards was eaten.
    anna.holds(ItemStack(food, 5)).go(mob.object.pos() + Vec{0, 0, 2}).aim(mob.object).place();
    return 5 - anna.player().wielded().count;
  }
};

const Test feeding{
    "food tames, heals, lets grow, and makes fall in love: one thing at a time", [] {
      World world;
      Mob& mob = world.put("try:sheep");
      SAME(world.feed(mob, "kyr_core:stick"), 0);
      mob.health = 3;
      SAME(values(world.feed(mob), mob.tamed, mob.owner, mob.health), "1 true anna 3");
      SAME(values(world.feed(mob), mob.health), "1 7");
      // 7 and 4 would be 11, but health stops at hp_max.
      SAME(values(world.feed(mob), mob.health), "1 10");
      mob.child = true;
      SAME(values(world.feed(mob), mob.hornytimer), "1 6");
      // A tenth of the 54 that are left is 5.4.
      SAME(values(world.feed(mob), mob.hornytimer), "1 11.4");
      mob.child = false;
      // With the timer still at 11.4 it would refuse to breed.
      mob.hornytimer = 0;
      SAME(values(world.feed(mob), mob.horny), "1 false");
      SAME(values(world.feed(mob), mob.horny, mob.persistent), "1 true true");
      SAME(world.feed(mob), 0);  // it is in love already
    }};

const Test birth{
    "two in love have a young one after five seconds, which grows up in a minute", [] {
      World world;
      Mob &mother = world.put("try:sheep"), &father = world.put("try:sheep_red", {4, 8.5, 3}),
          &goat = world.put("try:goat", {3, 8.5, 4});
      mother.owner = "anna";
      mother.horny = father.horny = goat.horny = true;
      mother.order = father.order = "stand";
      world.anna.wait(1.2);
      // One check has passed: the sheep have found each other and jumped to 31, and the goat only
      // counts.
      SAME(values(mother.hornytimer > 30, father.hornytimer > 30, goat.hornytimer > 30), "true true false");
      // The parents were never tamed here, so the only tame mob is the newborn.
      const auto young = [] {
        Mob* found = nullptr;
        for (const Object object : all_entities())
          if (Mob* mob = mob_of(object); mob && mob->tamed) found = mob;
        return found;
      };
      world.anna.wait(3);
      // About 4.2 seconds have passed, and the birth comes five seconds after the pair was found;
      // at 7.2 it is over.
      CHECK(!young());
      world.anna.wait(3);
      Mob* lamb = young();
      CHECK(lamb && lamb->child);
      const int xp = kyr_core::take_experience() + kyr_experience::get_xp(world.anna.player());
      CHECK(xp >= 1 && xp <= 7);
      SAME(cat(lamb->owner, " ", lamb->object.collision_box().y1, " ", lamb->object.properties().visual_size->x),
          "anna 0.6 0.5");
      // Two more checks bring it to 60, when it grows up.
      lamb->hornytimer = 58;
      world.anna.wait(3);
      SAME(values(lamb->child, lamb->object.collision_box().y1), "false 1.2");
      mother.hornytimer = 58;
      world.anna.wait(3);
      SAME(values(mother.horny, mother.hornytimer), "false 0");
    }};

const Test orders{
    "a tame mob roams and sits in turn, for its owner alone", [] {
      World world;
      Mob& mob = world.put("try:sheep");
      mob.tamed = true;
      mob.owner = "anna";
      const auto click = [&](Hand& hand) {
        hand.go(mob.object.pos() + Vec{0, 0, 2}).aim(mob.object).place();
        return cat(mob.order, " ", mob.walk_chance, " ", mob.jump);
      };
      // Its order is still empty, so the first click gives "roam".
      SAME(click(world.anna), "roam 50 true");
      SAME(click(world.anna), "sit 0 false");
      Hand bert(world.game, "bert");
      // Bert isn't the owner, so his click changes nothing.
      SAME(click(bert), "sit 0 false");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
