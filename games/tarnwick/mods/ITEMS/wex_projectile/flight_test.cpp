/*
 * Checks in a running game that projectiles of all the kinds it can find hit what is in their way,
 * though they fly farther in one step than a wall is thick. Battery shoots from dispensers and
 * Thrower from a player's hand, both at walls of targets that light up when hit. The kinds are
 * picked from the registered items and entities, so new ones are tested without being named here.
 * The later tests follow single cases: collecting, riding, falling, and the message after a death.
 */
#include <algorithm>
#include <set>
#include "testing/circuit.h"
#include "testing/meadow.h"
#include "kyr_mobs/kyr_mobs.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::wex_projectile {
namespace {

constexpr Name target = "kyr_target:target_off", lit = "kyr_target:target_on";

// Whatever flies, of every kind.
std::vector<Object> flying() {
  // Goes by the field in the definition, so it also finds projectiles that the test itself didn't
  // launch.
  std::vector<Object> all;
  for (const Object object : all_entities())
    if (object.def()->fields[_wex_projectile]) all.push_back(object);
  return all;
}

// In rising order, with a space after each number: 2 and 3 give "2 3 ". The expected text in the
// dispenser test ends in a space for that reason.
std::string numbers(const std::set<int>& all) {
  std::string text;
  for (const int number : all) text += cat(number, " ");
  return text;
}

// Dispensers side by side, each with a wall of targets before it, one node thick and farther from one to the next.
struct Battery : corvel::Circuit {
  static constexpr int nearest = 2, farthest = 12;
  // So far apart that nothing that hatches from an egg is in the way of its neighbours.
  static Pos place(int distance, int ahead) { return at + Pos{2 * (distance - 7), 2, ahead - 7}; }

  Battery() {
    // The two outermost lanes, with the others between them.
    for (const int distance : {nearest, farthest}) {
      force_node(place(distance, 0));
      keep_active(place(distance, 0));
    }
  }

  void build_walls() {
    // Columns five nodes high around the line of flight, as some shots rise or drop on their way.
    for (int distance = nearest; distance <= farthest; ++distance)
      for (int height = -2; height <= 2; ++height) set_node(place(distance, distance) + Pos{0, height, 0}, {target});
  }
  void load(int distance, Name item) {
    const Pos pos = place(distance, 0);
    set_node(pos, {"kyr_dispensers:dispenser", 2});
    inventory(pos).set_size("main", 9);
    ItemStack stack(item);
    if (item == "wex_fireworks:rocket") {  // without powder it would go nowhere
      stack.meta().set("wex_fireworks:duration", 6);
      stack.meta().set("wex_fireworks:force", 30);
    }
    inventory(pos).set("main", 1, stack);
  }
  // The block goes behind the dispenser, out of the line of fire. It has to come after load(), for
  // the dispenser shoots what it holds when the power arrives.
  void fire(int distance) {
    const Pos button = place(distance, -1);
    put(button, {"corvels_torch:redstoneblock"});
  }
  // Starts one node behind the dispensers, so the power goes as well. A dispenser set down later
  // is then unpowered until fire() is called.
  void clear() {
    for (Object object : all_entities()) object.remove();
    for (int lane = nearest; lane <= farthest; ++lane)
      for (int ahead = -1; ahead <= farthest; ++ahead)
        for (int height = -2; height <= 3; ++height) set_node(place(lane, ahead) + Pos{0, height, 0}, {"air"});
  }
  // Those whose wall was hit.
  std::set<int> hit(Name item, double step) {
    clear();
    build_walls();
    for (int distance = nearest; distance <= farthest; ++distance) {
      load(distance, item);
      fire(distance);
    }
    std::set<int> hits;
    for (double time = 0; time < 3; time += step) {
      // The step length is handed to the game itself, because a longer step carries a shot farther
      // between two looks at the world.
      game.step(step);
      for (int distance = nearest; distance <= farthest; ++distance)
        for (int height = -2; height <= 2; ++height)
          if (node_name(place(distance, distance) + Pos{0, height, 0}) == lit) hits.insert(distance);
    }
    return hits;
  }
  // Tells shooting from the other things a dispenser does with items: without a wall in the way, a
  // projectile must still be in the air after 0.2 seconds.
  bool launches(Name item) {
    clear();
    load(nearest, item);
    fire(nearest);
    game.run(0.2);
    return !flying().empty();
  }
};

const Test dispensed{
    "whatever a dispenser shoots is stopped by a thin wall, however far that is", [] {
      Battery battery;
      int kinds = 0;
      for (const ItemDef* item : all_items()) {
        if (!item->fields[_on_dispense] || !battery.launches(item->name)) continue;
        ++kinds;
        for (const double step : {0.05, 0.1})
          SAME(cat(item->name, " ", step, ": ", numbers(battery.hit(item->name, step))),
              cat(item->name, " ", step, ": 2 3 4 5 6 7 8 9 10 11 12 "));
      }
      // Without this the test would pass if no item were found at all.
      CHECK(kinds > 5);
    }};

const Test of_mobs{
    "what mobs shoot is stopped by a thin wall, however far that is", [] {
      Battery battery;
      int kinds = 0;
      for (const EntityDef* def : all_entity_defs()) {
        const std::optional<double> speed = def->fields[kyr_mobs::velocity];
        if (!speed || !def->fields[_wex_projectile]) continue;
        ++kinds;
        for (int distance = Battery::nearest; distance <= 8; ++distance) {
          // This is lane 7 of the battery, so clear() takes the wall away along with the missile.
          const Pos from = Battery::place(7, 0), wall = from + Pos{0, 0, distance};
          for (int height = -1; height <= 1; ++height) set_node(wall + Pos{0, height, 0}, {"kyr_core:obsidian"});
          const Object missile = create(def->name, {.pos = Vec(from)});
          missile.set(kyr_mobs::switch_, true);
          Object(missile).set_velocity({0, 0, *speed});
          double farthest = from.z;
          for (int step = 0; step < 30 && missile; ++step) {
            // Kept while it exists, since its position can't be asked once it is gone.
            farthest = std::max(farthest, missile.pos().z);
            battery.wait(0.1);
          }
          // Two ways to fail: it is still there after 30 steps, or it was seen beyond the wall
          // before it vanished.
          SAME(
              cat(def->name, missile || farthest > wall.z ? " passes " : " ", distance), cat(def->name, " ", distance));
          battery.clear();
        }
      }
      CHECK(kinds > 4);
    }};

// A player before a wall of targets, one node thick, with a quiver full of whatever is shot.
struct Thrower : kyr_core::Meadow {
  static constexpr int nearest = 2, farthest = 8;

  // Does with an item what lets it fly, if anything does.
  void launch(const ItemDef& item) {
    // Ammunition that fits both weapons is shot with the bow.
    const bool from_bow = item.groups["ammo_bow"], from_crossbow = !from_bow && item.groups["ammo_crossbow"];
    // Anything else empties the slot, so no arrow is left over from the item before.
    anna.player().inventory().set("main", 5, from_bow || from_crossbow ? item.name : Name());
    anna.slot(1).holds(from_bow ? Name("kyr_bows:bow") : from_crossbow ? Name("kyr_bows:crossbow") : item.name);
    // What is thrown by use is gone with one click. The rest is drawn by holding the place key and
    // let go after 1.2 seconds; a crossbow is only loaded by that and shoots with the dig key.
    if (item.on_use && !from_bow && !from_crossbow) return anna.aim_at_nothing().use();
    anna.aim_at_nothing().place();
    anna.keys({Key::place}).wait(1.2);
    anna.keys({}).wait(0.1);
    if (from_crossbow) anna.keys({Key::dig}).wait(0.1);
    anna.keys({});
  }
  bool hits(const ItemDef& item, int distance) {
    for (Object object : all_entities()) object.remove();
    // Back to the same spot each time, as an ender pearl may have carried the player off. They
    // look 15 degrees up, and the wall is seven nodes high to catch that.
    anna.go(Vec(at) + Vec{0, -0.5, -4}).turn(0, -15);
    // Otherwise the harm from many launches would add up and kill the player in the middle of the
    // test.
    anna.player().set_health(20);
    // The player stands at -4, so a distance of 2 puts the wall at -2.
    const Pos foot = at + Pos{0, 0, distance - 4};
    cover(foot - Pos{1, 0, 0}, foot + Pos{1, 6, 0}, target);
    launch(item);
    bool is_hit = false;
    for (int step = 0; step < 12; ++step) {
      for (int height = 0; height <= 6; ++height) is_hit |= node_name(foot.above(height)) == lit;
      if (!is_hit) anna.wait(0.1);
    }
    cover(foot - Pos{1, 0, 0}, foot + Pos{1, 6, 0}, "air");
    return is_hit;
  }
};

const Test by_hand{
    "whatever is thrown or shot by hand is stopped by a thin wall, however near that is", [] {
      Thrower thrower;
      int kinds = 0;
      for (const ItemDef* item : all_items()) {
        // An item and what flies from it share a name up to the ending: kyr_throwing:snowball
        // becomes kyr_throwing:snowball_entity.
        const bool is_thrown = item->on_use && find_entity_def(cat(item->name, "_flying"));
        const bool is_throwable = item->on_use && find_entity_def(cat(item->name, "_entity"));
        const bool is_ammunition = item->groups["ammo_bow"] || item->groups["ammo_crossbow"];
        if (!is_thrown && !is_throwable && !is_ammunition && !item->groups["spear"]) continue;
        ++kinds;
        for (int distance = Thrower::nearest; distance <= Thrower::farthest; ++distance)
          SAME(cat(item->name, " ", distance, thrower.hits(*item, distance) ? "" : " missed"),
              cat(item->name, " ", distance));
      }
      CHECK(kinds > 10);
    }};

const Test tall{
    "what is thrown at the head of a tall creature hits it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      int kinds = 0;
      for (const EntityDef* def : all_entity_defs()) {
        // Creatures without a collision box count as 0 high and are left out by the next line.
        const double height =
            def->fields[is_mob] && def->properties.collision_box ? def->properties.collision_box->y1 : 0;
        if (height < 2 || height > 4) continue;
        ++kinds;
        for (Object object : all_entities()) object.remove();
        const Vec foot = Vec(meadow.at) + Vec{0, -0.5, 3};
        add_entity(foot, def->name);
        // Starts 3 nodes away and 0.2 below the top of the head. At 22 nodes a second it covers
        // 2.2 in a step of 0.1, so it would be past the creature by the end of the second step.
        const Object ball = create("kyr_throwing:snowball_entity",
            {
                .pos = foot + Vec{0, height - 0.2, -3},
                .dir = Vec{0, 0, 1},
                .velocity = 22,
                .owner = anna.player(),
            });
        double farthest = foot.z - 3;
        for (int step = 0; step < 5 && ball; ++step) {
          farthest = std::max(farthest, ball.pos().z);
          meadow.wait(0.1, 0.1);
        }
        SAME(values(def->name, ball || farthest > foot.z + 1 ? "passed" : "hit"), values(def->name, "hit"));
      }
      CHECK(kinds > 2);
    }};

const Test collected{
    "arrows and spears in a wall are collected by whoever walks up to it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(meadow.at + Pos{-1, 0, 3}, meadow.at + Pos{1, 4, 3}, "kyr_core:stone");
      constexpr struct {
        Name weapon, shot;
      } shots[] = {{"kyr_bows:bow", "kyr_bows:arrow"}, {"wex_weaponry:spear_iron", "wex_weaponry:spear_iron"}};
      for (const auto& [weapon, shot] : shots) {
        // The arrow collected in the first round must not be counted in the second.
        anna.player().inventory().set_list("main", {});
        // A spear is its own shot and needs nothing in the other slot.
        if (shot != weapon) anna.player().inventory().set("main", 5, shot);
        anna.go(Vec(meadow.at) + Vec{0, -0.5, -4}).slot(1).holds(weapon).turn(0, 0).aim_at_nothing().place(1.5);
        meadow.wait(0.5, 0.1);
        const auto count = [&anna, wanted = shot] {
          return std::ranges::count(anna.stacks("main"), wanted, &ItemStack::name);
        };
        // Shows that it really left the hand; without this a failed shot would look like a
        // collected one.
        SAME(count(), 0);
        // The wall's face is at 2.5, which leaves about half a node to the arrow, inside the reach
        // of 1.
        anna.go(Vec(meadow.at) + Vec{0, -0.5, 2});
        meadow.wait(2.5, 0.1);
        SAME(cat(shot, " ", count()), cat(shot, " 1"));
      }
    }};

const Test shared{
    "an arrow in a wall goes to the nearest player, whoever joined first, and waits for room in their pockets", [] {
      // Run both ways round, since the list of players might happen to begin with the nearer one.
      for (const bool anna_is_near : {true, false}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        Hand berta(meadow.game, "berta");
        Hand &near = anna_is_near ? anna : berta, &far = anna_is_near ? berta : anna;
        meadow.cover(meadow.at + Pos{-1, 0, 3}, meadow.at + Pos{1, 4, 3}, "kyr_core:stone");
        near.go(Vec(meadow.at) + Vec{0, -0.5, -4}).slot(1).holds("kyr_bows:bow");
        near.give("kyr_bows:arrow");
        near.turn(0, 0).aim_at_nothing().place(1.5);
        near.wait(0.5);
        const int slots = near.player().inventory().size("main");
        // Slot 1 holds the bow and the others are filled with dirt, so there is no room for the
        // arrow while they wait beside it.
        for (int slot = 2; slot <= slots; ++slot) near.player().inventory().set("main", slot, "kyr_core:dirt 64");
        const auto has_arrow = [](Hand& hand) { return hand.player().inventory().contains("main", "kyr_bows:arrow"); };
        near.go(Vec(meadow.at) + Vec{0, -0.5, 2});
        near.wait(1);
        near.player().inventory().set("main", 2, {});
        // Both are now in reach, at about 0.5 and 0.86 from the arrow, and both have room, so that
        // distance alone decides.
        far.go(Vec(meadow.at) + Vec{0.7, -0.5, 2});
        near.wait(0.5);
        SAME(values(has_arrow(near), has_arrow(far)), "true false");
      }
    }};

const Test from_a_saddle{
    "who throws from a horse doesn't hit it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Vec foot = Vec(meadow.at) + Vec{0, -0.5, -6};
      Object horse = add_entity(foot, "mobs_yrm:horse");
      kyr_mobs::Mob& mob = *kyr_mobs::mob_of(horse);
      // Set directly, to spare the test the taming. The saddle goes on first, and the empty hand
      // then mounts.
      mob.set_field("tamed", true);
      mob.set_field("owner", "anna");
      anna.go(foot + Vec{2, 0, 0}).slot(1).holds("kyr_mobitems:saddle").aim(horse).place();
      anna.slot(2).aim(horse).place();
      CHECK(anna.player().parent() == horse);
      anna.holds("kyr_throwing:ender_pearl").turn(0, 10).aim_at_nothing().use();
      meadow.wait(2, 0.1);
      // The pearl takes its thrower to where it lands. Had it hit the horse, they would come down
      // next to it and not more than 4 nodes ahead.
      CHECK(!anna.player().parent() && anna.player().pos().z > foot.z + 4);
    }};

const Test bottles{
    "a Bottle o' Enchanting breaks on a thin floor, from however high it falls", [] {
      kyr_core::Meadow meadow;
      const Pos floor = meadow.at.above(2);
      meadow.cover(floor - Pos{1, 0, 1}, floor + Pos{1, 0, 1}, "kyr_core:stone");
      // Different heights make the steps end at different places around the floor, so a bottle
      // that could slip through between two of them would show.
      for (int height = 2; height < 14; ++height) {
        meadow.anna.go(Vec(floor) + Vec{0, height + 0.5, 0})
            .holds("kyr_experience:bottle")
            .turn(0, 90)
            .aim_at_nothing()
            .use();
        meadow.anna.go(Vec(meadow.at) + Vec{7, 0, 7});
        for (int step = 0; step < 20; ++step) {
          meadow.wait(0.1, 0.1);
          // A bottle that has broken is no longer in the list; one that is still there must be
          // above the floor.
          for (const Object object : all_entities())
            if (object.is("kyr_experience:bottle")) CHECK(object.pos().y > floor.y);
        }
      }
    }};

const Test steep{
    "an ender pearl thrown steeply up comes down again before it takes its thrower along", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      anna.slot(1).holds("kyr_throwing:ender_pearl").turn(0, -82).aim_at_nothing().use();
      double highest = 0;
      for (int step = 0; step < 70; ++step) {
        meadow.wait(0.1, 0.1);
        // If the pearl struck its thrower on the way up or ended there, they would be carried into
        // the air, and the highest point would show it.
        highest = std::max(highest, anna.player().pos().y);
      }
      // The lost health tells that the pearl did land and take them along, and wasn't merely lost.
      CHECK(flying().empty() && highest < meadow.at.y + 1 && anna.player().health() < 20);
    }};

const Test named{
    "who is shot by a mob is told which one it was", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      add_entity(Vec(meadow.at) + Vec{-6, 0, 0}, "mobs_yrm:blaze");
      std::string told;
      for (int second = 0; second < 60 && !contains(told, "anna was"); ++second) {
        // Kept at 3 or less, so that a single hit is likely to kill and the message names the shot
        // and not a later cause.
        if (anna.player().health() > 3) anna.player().set_health(3);
        anna.wait(1);
        for (const std::string& line : anna.told()) told += line;
      }
      CHECK(contains(told, "by Blaze"));
    }};

}  // namespace
}  // namespace tarnwick::wex_projectile
