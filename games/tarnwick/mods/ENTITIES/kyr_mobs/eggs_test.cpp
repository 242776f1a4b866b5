/*
 * Places spawn eggs in a small flat game and compares what comes of them as text. A World starts
 * the game with what define registers: a mob of an old name that converts, its egg, and a node
 * with a click of its own. World::place gives anna two eggs, lets her place one, and reports the
 * mobs and the eggs left, then clears all entities for the next call. The last test adds an entity
 * of the old name directly, without an egg.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// The click of the chest leaves its trace here, and World::place reads and empties it.
struct State {
  std::string log;
};
PerGame<State> state;

// The leading colon lets a mod register a name outside its own prefix; it isn't part of the name,
// so the egg is later found as old:cow.
void define() {
  register_conversion(":old:cow", "mobs_yrm:cow");
  register_egg(":old:cow", "Old cow", "#111111", "#222222", true);
  register_node(":try:chest",
      ItemDef{
          .on_rightclick =
              [](Pos, const Node&, Object, ItemStack&, const Pointed&) {
                state->log += "chest";
                return Answer();
              },
      });
}

struct World {
  Game game;
  Hand anna{game, "anna"};
  explicit World(bool server = false)
      : game({
            .game = "tarnwick",
            .server = server,
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
            .pass_errors_on = true,
            .define = define,
        }) {
    force_node({3, 9, 3});
    // She aims at the upper face of the node at {3, 8, 3}. That is the node which place_egg sees
    // as under, so the tests exchange it for a chest or a spawner.
    anna.go({1, 8.5, 1}).aim({3, 8, 3}, {0, 1, 0});
  }
  // What comes of two eggs when one is placed.
  std::string place(ItemStack eggs) {
    // With two, the number left tells what happened: 1 if an egg was used up, 2 if it was refused
    // or cost nothing.
    eggs.count = 2;
    anna.holds(eggs);
    anna.place();
    std::string all = std::exchange(state->log, "");
    for (const Object object : all_entities()) {
      // The empty nametag of a plain cow leaves two spaces before "of anna".
      if (const Mob* mob = mob_of(object))
        all += cat(mob->name, " ", mob->nametag, mob->tamed ? " of " : "", mob->owner);
      Object(object).remove();
    }
    return cat(all, ", ", anna.player().wielded().count);
  }
};

const Test placing{
    "an egg becomes its mob, which belongs to who placed it unless it is a monster", [] {
      World world;
      SAME(world.place({"mobs_yrm:cow"}), "mobs_yrm:cow  of anna, 1");
      SAME(world.place({"mobs_yrm:zombie"}), "mobs_yrm:zombie , 1");
      ItemStack named("mobs_yrm:cow");
      named.meta().set("name", std::string(40, 'x'));
      world.anna.keys({Key::sneak});
      // Of the 40 letters 30 remain, and as she sneaks, the cow has no owner.
      SAME(world.place(named), cat("mobs_yrm:cow ", std::string(30, 'x'), ", 1"));
      world.anna.keys({});
      set_node({3, 8, 3}, {"try:chest"});
      SAME(world.place({"mobs_yrm:cow"}), "chest, 2");
      set_node({3, 8, 3}, {"kyr_core:stone"});
      settings().set("only_peaceful_mobs", true);
      SAME(world.place({"mobs_yrm:zombie"}), ", 2");
      settings().remove("only_peaceful_mobs");
      SAME(plain_text(world.anna.told().at(0)), "Only peaceful mobs allowed!");
      // This isn't undone in the test, so the checks that expect an egg to be used up come before
      // it.
      is_creative.replace([](const std::string&) { return true; });
      SAME(world.place({"mobs_yrm:cow"}), "mobs_yrm:cow  of anna, 2");
      SAME(find_item("old:cow")->inventory_image,
          "mobs_chicken_egg.png^((spawn_egg.png^[multiply:#111111)^(spawn_egg_overlay.png^[multiply:#222222)"
          "^[mask:mobs_chicken_egg_overlay.png)");
    }};

const Test spawners{
    "an egg changes what a mob spawner makes, for those who may", [] {
      World world(true);
      set_node({3, 8, 3}, {"kyr_mobspawners:spawner"});
      set_privileges("anna", {"interact"});
      SAME(world.place({"mobs_yrm:cow"}), ", 2");
      SAME(plain_text(world.anna.told().at(0)), "You need the “maphack” privilege to change the mob spawner.");
      set_privileges("anna", {"interact", "maphack"});
      // The egg has the old name, but the spawner must store the new one.
      SAME(world.place({"old:cow"}), ", 1");
      SAME(meta({3, 8, 3}).text("Mob"), "mobs_yrm:cow");
    }};

const Test conversion{
    "a mob of an old name becomes one of today, with all but its looks", [] {
      World world;
      add_entity({3, 9, 3}, "old:cow",
          serialize(Value::table({{"health", 4}, {"tamed", true}, {"base_texture", Value::list({"old.png"})}})));
      // Just one: the new mob is there and the old entity is gone.
      SAME(all_entities().size(), 1);
      const Mob& mob = *mob_of(all_entities()[0]);
      SAME(values(mob.name, mob.health, mob.tamed), "mobs_yrm:cow 4 true");
      CHECK(mob.object.properties().textures[0] != Text("old.png"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
