/*
 * Plays short scenes with tameable and ridden animals in a running game and checks what became of
 * the animal, its owner and the land. A scene spawns an animal, then tames, saddles and mounts it
 * with clicks of the right items in the right order. After that the rider moves by held keys or by
 * typed lines such as "walk 3 20", whose answers are checked as text. Each scene makes its own
 * game, so nothing carries over between tests. Land far from the start must be loaded before nodes
 * are set there or a mount is sent there.
 */
#include "kyr_burning/kyr_burning.h"
#include "engine/client/seen.h"
#include "engine/testing/check.h"
#include "engine/testing/type_lines.h"
#include "engine/terminal/called.h"
#include "engine/terminal/person.h"
#include "mobs_yrm/parts.h"
#include "testing/flat_land.h"

namespace tarnwick::mobs_yrm {
namespace {

// A game of its own with one player, who starts two nodes north of the spot where put() sets
// animals down. The ground's upper face is at y 8.5, since a node reaches half a unit up and down
// from its whole-numbered centre. So 8.5 is where feet stand, 8 is the ground node and 9 the first
// free one.
struct Meadow {
  Game game{"tarnwick"};
  Hand anna{game, "anna"};
  Meadow() {
    force_node({3, 9, 3});
    anna.go({3, 8.5, 5});
  }
  // The reference is good only while the entity lives. A test in which the animal may die or be
  // removed keeps its Object instead, which can be tested as a bool, and asks mob_of() again at
  // the end.
  Mob& put(Name mob) { return *kyr_mobs::mob_of(add_entity({3, 8.5, 3}, mob)); }
  // Clicks until the treat works, since for some animals one treat may not be enough. Sixty tries
  // at 0.1 seconds each bound the wait to about six seconds. The place and the aim are taken anew
  // for each try because the animal walks about meanwhile.
  void tame(Mob& pet, Name treat) {
    anna.holds({treat, 64});
    for (int i = 0; i < 60 && !pet.tamed; ++i) {
      anna.go(pet.object.pos() + Vec{0, 0, 2}).aim(pet.object).place();
      anna.wait(0.1);
    }
    // An animal that was still wild after the last try fails here too, because then it has no
    // owner called anna.
    SAME(pet.owner, "anna");
  }
  // Tames one animal before it puts down the next, so that the clicks have one wild animal to deal
  // with at a time. It returns Objects and not Mobs, so that a caller can still ask for an animal
  // that has died since.
  std::vector<Object> tamed(int count, Name kind, Name treat) {
    std::vector<Object> pets;
    for (int i = 0; i < count; ++i) {
      Mob& pet = put(kind);
      tame(pet, treat);
      pets.push_back(pet.object);
    }
    return pets;
  }
  // What is left in the hand after a click on it.
  std::string click(Mob& mob, const ItemStack& with) {
    // The text tells what became of the item. It is empty if a single item was taken, the item's
    // own name if it was refused, and another name if the animal gave something back in exchange.
    // The short wait lets the click take effect before the hand is read.
    anna.go(mob.object.pos() + Vec{0, 0, 2}).holds(with).aim(mob.object).place();
    anna.wait(0.1);
    return anna.player().wielded().to_text();
  }
  std::vector<std::string> drops_of(Mob& mob) {
    // The place is copied before the blow, because the animal may no longer be there to ask
    // afterwards.
    const Vec pos = mob.object.pos();
    mob.damage_mob("fall", 1000);
    // Eight nodes off on both axes is about 11 away, far outside the radius of 5 that is searched
    // below, so the player doesn't stand among the drops while they are counted.
    anna.go(pos + Vec{8, 0, 8}).wait(2);
    std::vector<std::string> all;
    for (const Object object : objects_near(pos, 5))
      if (const std::string* item = object[item_entity::itemstring]) all.push_back(*item);
    return all;
  }
};

const Test in_the_way{
    "nobody builds into an animal, but close beside it", [] {
      Meadow meadow;
      const Mob& cow = meadow.put("mobs_yrm:cow");
      meadow.anna.go({3, 8.5, 6}).holds({"kyr_core:stone", 9});
      // Each click is at the upper face of a ground node, so a stone would come to lie at y 9
      // above it. The first of the three is under the cow and must come to nothing, while the
      // other two fill the nodes beside and behind it.
      for (const Pos below : {Pos{3, 8, 3}, {4, 8, 3}, {3, 8, 4}}) meadow.anna.aim(below, {0, 1, 0}).place();
      // This raises the stone at {4, 9, 3} by one. Only then is there a side face at {4, 10, 3}
      // that looks at {3, 10, 3}, the upper of the cow's two nodes, which the next click tries to
      // fill.
      meadow.anna.aim({4, 9, 3}, {0, 1, 0}).place();
      meadow.anna.aim({4, 10, 3}, {-1, 0, 0}).place();  // at its head
      SAME(cat(node_name({3, 9, 3}), " ", node_name({3, 10, 3})), "air air");
      SAME(cat(node_name({4, 9, 3}), " ", node_name({3, 9, 4})), "kyr_core:stone kyr_core:stone");
      meadow.anna.wait(10);
      SAME(cow.health, 10);
    }};

// A mount that ran into land that isn't awake yet would be gone.
void load_meadow() {
  settings().set("active_block_range", 4);
  // Five values for x and five for z give 25 nodes that are 16 apart, which is the edge of a map
  // block. So each block in that square is touched once and no strip between them stays unloaded.
  for (int x = -24; x <= 40; x += 16)
    for (int z = -8; z <= 56; z += 16) force_node({x, 9, z});
}

const Test horses{
    "a tame horse wears a saddle and armour, carries its owner, and drops both", [] {
      Meadow meadow;
      Mob& horse = meadow.put("mobs_yrm:horse");
      constexpr const char *saddle = "kyr_mobitems:saddle", *iron = "kyr_mobitems:iron_horse_armor",
                           *diamond = "kyr_mobitems:diamond_horse_armor";
      // The horse is still wild, so the saddle stays in the hand. This is why the lists of items
      // in the tests below begin with food for animals that have to be tame first.
      SAME(meadow.click(horse, {saddle}), saddle);
      SAME(meadow.click(horse, {"kyr_core:apple"}), "");
      // An empty hand mounts only a horse that has a saddle. Here it is tame but bare, so nobody
      // sits on it yet.
      SAME(meadow.click(horse, {}), "");
      CHECK(!horse.driver);
      SAME(meadow.click(horse, {saddle}), "");
      const std::string told = engine::condition_of(horse.object);
      SAME(meadow.click(horse, {iron}), "");
      // Two readings joined by a space. The first was taken once the saddle was on and ends with
      // "stays here", and the second was taken after the iron armour and ends with "when you feed
      // it".
      SAME(values(told, engine::condition_of(horse.object)), "tame, stays here tame, stays here when you feed it");
      // The horse wears one armour at a time. The diamond one takes the place of the iron one,
      // which comes back into the hand and therefore must not be among the drops later.
      SAME(meadow.click(horse, {diamond}), iron);
      SAME(horse.object.armor()["fleshy"], 45);
      SAME(horse.object.properties().textures[0], "mobs_yrm_horse.png^mobs_yrm_horse_armor_diamond.png");
      CHECK(contains(meadow.anna.line("aim horse"), "Horse with Diamond Horse Armor ("));

      meadow.click(horse, {});
      CHECK(horse.driver == meadow.anna.player());
      const Vec start = horse.object.pos();
      meadow.anna.keys({Key::up}).wait(3);
      CHECK(distance(start, horse.object.pos()) > 8);
      meadow.anna.keys({});

      // The horse dies with its rider still in the saddle. That is why the last check of this test
      // asks whether she has been set free from the horse that is gone.
      const std::vector<std::string> drops = meadow.drops_of(horse);
      for (const char* worn : {saddle, diamond}) CHECK(std::ranges::count(drops, worn) == 1);
      CHECK(!meadow.anna.player().parent());
    }};

const Test archer{
    "who shoots from horseback at what stands close before them doesn't hit their horse", [] {
      Meadow meadow;
      Mob& horse = meadow.put("mobs_yrm:horse");
      // The order counts: the apple tames, the saddle is then accepted, and the empty string
      // stands for an empty hand, which mounts. Many tests below go through the same three clicks.
      for (const char* given : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {given});
      CHECK(horse.driver == meadow.anna.player());
      // An arrow that did hit could kill the horse, and then the reference would lead nowhere. The
      // Object outlives that, and mob_of() is asked again after the last shot.
      const Object ridden = horse.object;
      type_lines(meadow.anna, {"give kyr_bows:bow", "give \"kyr_bows:arrow 9\"", "slot bow"});
      for (const int down : {40, 50, 60, 70}) {
        meadow.anna.line(cat("turn down ", down));
        meadow.anna.line("place 1.2");
        meadow.anna.wait(0.5, 0.1);
      }
      const Mob* unhurt = kyr_mobs::mob_of(ridden);
      CHECK(unhurt && unhurt->health == unhurt->hp_max);
    }};

const Test left_behind{
    "a fence holds a horse that one has ridden, also where a slab lies before it", [] {
      Meadow meadow;
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* given : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {given});
      CHECK(horse.driver == meadow.anna.player());
      // A second click by the rider on their own mount ends the ride, so the horse that meets the
      // fence below has been ridden and is free again.
      meadow.anna.aim(horse.object).place();
      CHECK(!horse.driver);
      // The row of slabs runs right before the fence along its whole length. From a slab the horse
      // starts half a node higher than from the ground, so the fence has to hold it from there as
      // well.
      for (int x = -8; x <= 14; ++x) {
        set_node({x, 9, 7}, {"kyr_stairs:slab_stone"});
        set_node({x, 9, 8}, {"kyr_fences:fence"});
      }
      horse.object.set_pos({3, 8.5, 3});
      meadow.anna.go({3, 8.5, 12}).holds("kyr_farming:wheat_item").wait(15);
      // The lower bound shows that the wheat has really drawn the horse away from z 3, and the
      // upper one that it didn't get past the fence at z 8. Without the lower bound a horse that
      // never moved would pass.
      CHECK(horse.object.pos().z > 5 && horse.object.pos().z < 8);
    }};

const Test over_a_chasm{
    "who gets on and off an animal again and again on a narrow bridge doesn't push it into the chasm", [] {
      struct Row {
        Name mob;
        std::vector<const char*> given;
      };
      // In each row the last item is the one that mounts. Horse and llama are mounted with an
      // empty hand, pig and strider with their stick, and the llama needs no saddle.
      for (const Row& row : {Row{"mobs_yrm:horse", {"kyr_core:apple", "kyr_mobitems:saddle", ""}},
               Row{"mobs_yrm:pig", {"kyr_mobitems:saddle", "kyr_mobitems:carrot_on_a_stick"}},
               Row{"mobs_yrm:llama", {"kyr_farming:wheat_item", ""}},
               Row{"mobs_yrm:strider", {"kyr_mobitems:saddle", "kyr_mobitems:warped_fungus_on_a_stick"}}}) {
        Meadow meadow;
        for (int x = 2; x <= 4; ++x)
          for (int z = -12; z <= 18; ++z) {
            // The bridge hangs at y 30, far above the meadow, so each node is loaded before it is
            // set. It is three nodes wide, from x 2 to 4, with the animal in the middle.
            force_node({x, 30, z});
            set_node({x, 30, z}, {"kyr_core:stone"});
          }
        Mob& mob = *kyr_mobs::mob_of(add_entity({3, 30.5, 3}, row.mob));
        const Object animal = mob.object;
        for (const char* held : row.given) meadow.click(mob, {held});
        for (int i = 0; i < 12 && animal; ++i) {
          // The player is mounted when the loop begins, so she rides before each even click and
          // stands beside the animal before each odd one. A click that failed to mount or to
          // release her would break this alternation at once.
          CHECK(bool(meadow.anna.player().parent()) == (i % 2 == 0));
          const Vec before = animal.pos();
          meadow.anna.aim(animal).place();
          meadow.anna.wait(0.5);
          // Only the even clicks, which end a ride, are measured. The name of the animal stands on
          // both sides of the comparison, so that a mismatch carries the row in which it happened.
          // Other tests with rows do the same.
          if (i % 2 == 0) SAME(values(row.mob, distance(before, animal.pos()) < 0.2), values(row.mob, true));
        }
      }
    }};

const Test named_gear{
    "what a horse or llama wore lies there as it was, with the name that it was given, also when it burned", [] {
      struct Row {
        Name mob;
        const char *food, *gear;
      };
      for (const Row& row : {Row{"mobs_yrm:horse", "kyr_core:apple", "kyr_mobitems:saddle"},
               Row{"mobs_yrm:horse", "kyr_core:apple", "kyr_mobitems:iron_horse_armor"},
               Row{"mobs_yrm:llama", "kyr_farming:wheat_item", "kyr_wool:red_carpet"},
               Row{"mobs_yrm:llama", "kyr_farming:wheat_item", "kyr_chests:chest"}}) {
        Meadow meadow;
        Mob& mob = meadow.put(row.mob);
        meadow.click(mob, {row.food});
        ItemStack named(row.gear);
        named.meta().set("name", "Thunder");
        // The empty hand afterwards shows that the llama or horse has taken the named item.
        // Without this check the count at the end might fail for a reason that has nothing to do
        // with the drops.
        SAME(meadow.click(mob, named), "");
        kyr_burning::set_on_fire(mob.object, 60);  // which cooks meat alone
        // The text of the stack includes its metadata, so a saddle that lost the name "Thunder"
        // wouldn't be counted. Exactly one rules out both a lost item and a doubled one.
        CHECK(std::ranges::count(meadow.drops_of(mob), named.to_text()) == 1);
      }
    }};

const Test own_will{
    "a ridden horse stands until its rider presses a key, whoever hits it or holds out an apple", [] {
      Meadow meadow;
      Mob& horse = meadow.put("mobs_yrm:horse");
      meadow.click(horse, {"kyr_core:apple"});
      meadow.click(horse, {"kyr_mobitems:saddle"});
      meadow.click(horse, {});
      CHECK(horse.driver == meadow.anna.player());
      // A second player is needed, because both temptations must come from somebody other than the
      // rider: first the blow from close by, then the apple held out from eight nodes away for
      // five seconds.
      Hand bert(meadow.game, "bert");
      const Vec start = horse.object.pos();
      bert.go(start + Vec{0, 0, 3}).aim(horse.object).hit();
      bert.go(start + Vec{0, 0, 8}).holds({"kyr_core:apple"}).wait(5);
      // In the horses test a key that is held for three seconds carries the rider more than 8
      // nodes. Less than 1.5 after more than five seconds therefore means that the horse hasn't
      // set out by itself.
      CHECK(distance(start, horse.object.pos()) < 1.5);
    }};

const Test beside_vehicles{
    "a boat or cart beside which somebody rides doesn't take in their horse", [] {
      for (const Name vehicle : {Name("kyr_boats:boat"), Name("kyr_minecarts:minecart")}) {
        Meadow meadow;
        Mob& horse = meadow.put("mobs_yrm:horse");
        for (const Name given : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {given});
        // The vehicle appears one node from the horse, near enough to take it in if nobody sat on
        // it. The embarked test shows the other side: there a horse without a rider does end up in
        // a boat.
        add_entity(horse.object.pos() + Vec{1, 0, 0}, vehicle);
        meadow.anna.wait(8);
        SAME(values(vehicle, bool(horse.object.parent())), values(vehicle, false));
      }
    }};

const Test walls{
    "a wall behind a llama doesn't hurt its rider, who sits far back", [] {
      Meadow meadow;
      for (int y = 9; y <= 13; ++y) set_node({3, y, 2}, {"kyr_core:stone"});
      // The wall at z 2 has its near face at 2.5, so the llama stands less than half a node before
      // it. With yaw 0 it looks north, away from the wall, which puts the seat behind its middle
      // right against the stone.
      Mob& llama = *kyr_mobs::mob_of(add_entity({3, 8.5, 2.96}, "mobs_yrm:llama"));
      llama.object.set_yaw(0);
      meadow.click(llama, {"kyr_farming:wheat_item"});
      meadow.click(llama, {});
      CHECK(llama.driver == meadow.anna.player());
      meadow.anna.wait(3);
      // This proves that the scene is the one meant: the rider's own position lies in the column
      // of the wall. If she sat further forward, her full health would say nothing.
      SAME(node_at(meadow.anna.player().pos()).z, 2);
      SAME(meadow.anna.player().health(), 20);
    }};

const Test sticks{
    "pigs and striders carry whoever saddles them and holds their stick", [] {
      Meadow meadow;
      struct Row {
        Name mob;
        const char* stick;
      };
      for (const Row& row : {Row{"mobs_yrm:pig", "kyr_mobitems:carrot_on_a_stick"},
               Row{"mobs_yrm:strider", "kyr_mobitems:warped_fungus_on_a_stick"}}) {
        Mob& mob = meadow.put(row.mob);
        // Without a saddle the stick does nothing: it stays in the hand and nobody is mounted. The
        // saddle, on the other hand, is taken from an owner-to-be without any food before it.
        SAME(meadow.click(mob, {row.stick}), row.stick);
        CHECK(!mob.driver);
        SAME(meadow.click(mob, {"kyr_mobitems:saddle"}), "");
        CHECK(contains(meadow.anna.line("place"), "on a Stick"));  // which one needs
        SAME(meadow.click(mob, {row.stick}), row.stick);
        CHECK(mob.driver == meadow.anna.player());
        meadow.click(mob, {});
        CHECK(!mob.driver);
        // Both rows share one meadow here, so the pig must be gone before the strider is put on
        // the same spot, or the aim could find the wrong animal.
        mob.object.remove();
      }
    }};

const Test lava{
    "a strider carries its rider over lava, whatever it jumps", [] {
      Meadow meadow;
      // The lake begins five nodes north of the strider and is five nodes deep, with its upper
      // layer level with the ground. The nodes are loaded first because the lake reaches far
      // beyond the start.
      for (int x = -2; x <= 8; ++x)
        for (int z = 8; z <= 40; ++z)
          for (int y = 4; y <= 8; ++y) {
            force_node({x, y, z});
            set_node({x, y, z}, {"kyr_core:lava_source"});
          }
      Mob& strider = meadow.put("mobs_yrm:strider");
      meadow.click(strider, {"kyr_mobitems:saddle"});
      meadow.click(strider, {"kyr_mobitems:warped_fungus_on_a_stick"});
      Hand& anna = meadow.anna;
      anna.turn(0, 0).keys({Key::up}).wait(3);
      CHECK(strider.object.pos().z > 9);
      // Each round is a short press of the jump key and then 1.5 seconds of plain riding, so that
      // the strider comes down on the lava again before the next jump.
      for (int jumps = 0; jumps < 4; ++jumps) {
        anna.keys({Key::up, Key::jump}).wait(0.2);
        anna.keys({Key::up}).wait(1.5);
      }
      // The upper lava layer is at y 8, so a height of more than 7 means that the strider hasn't
      // sunk in after any of the landings.
      CHECK(strider.driver == anna.player() && strider.object.pos().y > 7);
      SAME(anna.player().health(), 20);
    }};

const Test lake{
    "a walk leads a strider onto a lake of lava, and a pig only to its shore", [] {
      struct Row {
        Name mob;
        const char* stick;
        bool floats;
      };
      for (const Row& row : {Row{"mobs_yrm:strider", "kyr_mobitems:warped_fungus_on_a_stick", true},
               Row{"mobs_yrm:pig", "kyr_mobitems:carrot_on_a_stick", false}}) {
        Meadow meadow;
        for (int x = -7; x <= 13; ++x)
          for (int z = 1; z <= 29; ++z)
            for (int y = 7; y <= 14; ++y) {
              force_node({x, y, z});
              // Up to z 8 the ground is stone and from z 9 on it is lava, both in layers 7 and 8
              // with clear air above. The goal of the walk at z 19 therefore lies ten nodes out on
              // the lake.
              const Name ground = z < 9 ? "kyr_core:stone" : "kyr_core:lava_source";
              set_node({x, y, z}, {y > 8 ? Name("air") : ground});
            }
        Mob& mount = meadow.put(row.mob);
        meadow.click(mount, {"kyr_mobitems:saddle"});
        meadow.click(mount, {row.stick});
        meadow.anna.line("walk 3 19");
        // The third value of a row says whether the mount should get beyond z 17. For the strider
        // that must be true and for the pig false, and the rider must have her full health in both
        // cases.
        SAME(
            values(row.mob, mount.object.pos().z > 17, meadow.anna.player().health()), values(row.mob, row.floats, 20));
      }
    }};

const Test flames{
    "who rides a strider past a fire isn't led so near that they burn behind its back, also round a corner", [] {
      struct Row {
        const char *from, *to;
        double x;
      };
      // One ride goes straight along x from -60 to 60 and the other turns a corner from {0, 60} to
      // {-10, 80}. The places belong to the land that the fixed seed makes, so with another seed
      // these lines would lead through something else.
      for (const Row& row : {Row{"go -60 -29034.5 0", "walk 60 0", 60}, Row{"go 0 -29029.5 60", "walk -10 80", -10}}) {
        Game game({.game = "tarnwick", .seed = 1, .settings = {{"mobs_spawn", "false"}}, .pass_errors_on = true});
        Person anna(game);
        type_lines(anna,
            {"join anna", row.from, "wait 1", "give kyr_mobitems:saddle", "give kyr_mobitems:warped_fungus_on_a_stick",
                "say /spawn_mob strider", "slot saddle; aim strider; place", "slot stick; aim strider; place", row.to});
        const Player rider = anna.hand().player();
        SAME(values(row.to, std::abs(rider.pos().x - row.x) < 5, rider.health()), values(row.to, true, 20));
      }
    }};

const Test fires{
    "a ride leads through a field of fires, and away from each, and nobody burns", [] {
      Meadow meadow;
      load_meadow();
      for (int x = -20; x <= 26; ++x)
        for (int z = 1; z <= 50; ++z) {
          // The fires stand in rows five apart, from z 8 to 48, with six nodes from one to the
          // next. Odd rows are shifted by three: at z 8 there are fires at x 0 and 6, at z 13 at x
          // 3 and 9. So a straight line north from one gap runs into the next row's fire.
          const bool is_fire = z % 5 == 3 && z > 5 && (x + z % 2 * 3) % 6 == 0;
          set_node({x, 8, z}, {"kyr_nether:soul_sand"});
          for (const int y : {9, 10}) set_node({x, y, z}, {is_fire ? "kyr_fire:eternal_fire" : "air"});
        }
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      for (const char* line : {"walk 4 46", "walk 3 10", "walk 9 31", "walk -6 20", "walk 6 16", "walk 2 44"}) {
        // A ride that reached its goal mentions neither a rest of the way nor a stop. Both words
        // are looked for after each line, so a failure shows up at the leg where it happened and
        // not only at the end.
        const std::string told = meadow.anna.line(line);
        CHECK(!contains(told, " left") && !contains(told, "stopped"));
      }
      SAME(meadow.anna.player().health(), 20);
    }};

const Test streams{
    "a ridden horse wades against a stream", [] {
      Meadow meadow;
      load_meadow();
      for (int x = 0; x <= 6; ++x) set_node({x, 9, 14}, {"kyr_core:water_source"});
      meadow.anna.wait(10);
      // The sources are at z 14 and the water has to come down to z 9 first. This makes sure that
      // there is a stream that runs towards the rider before the horse is set down at z 5.
      CHECK(node_name({3, 9, 9}) == "kyr_core:water_flowing");
      Mob& horse = *kyr_mobs::mob_of(add_entity({3, 8.5, 5}, "mobs_yrm:horse"));
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      meadow.anna.turn(0, 0).keys({Key::up}).wait(3);
      CHECK(horse.object.pos().z > 13);
    }};

const Test hissing{
    "who rides by a stalker is away before it explodes, also where their horse has just slowed down", [] {
      // The way leads from z 0 to z 60, and a stalker waits close to it, once at z 39 and once at
      // z 42. The fixed seed, the flat land without decorations and the lack of other mobs keep
      // the two rides alike but for that place.
      for (const Vec lurks : {Vec{1, 8.6, 39}, Vec{3, 8.6, 42}}) {
        Game game({
            .game = "tarnwick",
            .seed = 5,
            .settings = {{"mg_name", "flat"}, {"mg_flags", "nodecorations"}, {"mobs_spawn", "false"}},
        });
        Person anna(game);
        anna.hand().join("anna");
        load_meadow();
        type_lines(anna,
            {"clock 0.5", "go 0 0", "wait 1", "say /summon mobs_yrm:horse 0,9,2", "give kyr_core:apple",
                "give kyr_mobitems:saddle", "slot apple; aim horse; place", "slot saddle; aim horse; place",
                "slot 5; aim horse; place"});
        add_entity(lurks, "mobs_yrm:stalker");
        anna.line("walk 0 60");
        const Player rider = anna.hand().player();
        // The rider must still have a parent as well as full health. Getting away on foot after
        // being thrown off would not do.
        SAME(values(lurks, bool(rider.parent()), rider.health()), values(lurks, true, 20));
      }
    }};

const Test cornered{
    "who is driven into a corner by a stalker gets off their horse, and neither is hurt", [] {
      Meadow meadow;
      load_meadow();
      // The test on x and z sits in the condition of the innermost loop, so for a column inside
      // the yard that loop ends at once and nothing is built. What remains are four walls of
      // height four round a free space of three by twelve nodes.
      for (int x = 1; x <= 5; ++x)
        for (int z = 8; z <= 21; ++z)
          for (int y = 9; y <= 12 && (x == 1 || x == 5 || z == 8 || z == 21); ++y)
            set_node({x, y, z}, {"kyr_core:stone"});
      Mob& horse = *kyr_mobs::mob_of(add_entity({3, 8.5, 17}, "mobs_yrm:horse"));
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      meadow.anna.holds("kyr_tools:sword_iron");
      const Object ridden = horse.object;
      // The horse's health is noted before the stalker comes and compared with the value at the
      // end, so the test doesn't depend on how much a horse has.
      const double health = engine::health_of(ridden);
      add_entity({3, 8.5, 11}, "mobs_yrm:stalker");
      Person anna(meadow.game);
      anna.line("as anna");
      // The goal at z 10 lies behind the stalker at z 11, as seen from the horse at z 17, so the
      // way out is blocked. The line is typed again because a danger may break off a ride before
      // its end.
      for (int i = 0; i < 3; ++i) anna.line("walk 3 10");
      SAME(values(meadow.anna.player().health(), engine::health_of(ridden)), values(20, health));
    }};

const Test ladders{
    "a horse is ridden round a wall, and not up the ladder on it", [] {
      Meadow meadow;
      load_meadow();
      // The wall is three nodes high and about 20 nodes long to either side of the horse. The goal
      // is right behind it, so the way over the ladder would be by far the shortest.
      for (int x = -18; x <= 24; ++x)
        for (int y = 9; y <= 11; ++y) set_node({x, y, 8}, {"kyr_core:stone"});
      meadow.anna.holds({"kyr_core:ladder", 2});
      // Both ladders hang on the south face of the wall, which is the side where the horse starts.
      // They take up the nodes at z 7 over the very line between start and goal.
      for (const int y : {9, 10}) meadow.anna.aim({3, y, 8}, {0, 0, -1}).place();
      Mob& horse = *kyr_mobs::mob_of(add_entity({3, 8.5, 4}, "mobs_yrm:horse"));
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      Person anna(meadow.game);
      anna.line("as anna");
      anna.line("walk 3 13");
      CHECK(meadow.anna.player().parent() && meadow.anna.player().pos().z > 11);
    }};

const Test ridges{
    "who meets a stalker on a steep ridge gets away from it on their horse, and not by a fall", [] {
      for (const Vec lurks : {Vec{3, 37.6, 15}, Vec{4, 44.6, 22}, Vec{3, 49.6, 27}}) {
        Meadow meadow;
        load_meadow();
        // Up to z 8 the ridge is level at y 30, and from there each node north is one higher: 37
        // at z 15, 44 at z 22 and 49 at z 27. The three stalkers are set down just above these
        // heights. The ridge is only seven nodes wide, so there is a drop on both sides.
        for (int x = 0; x <= 6; ++x)
          for (int z = -12; z <= 40; ++z)
            for (int y = 20; y <= 30 + std::max(0, z - 8); ++y) {
              force_node({x, y, z});
              set_node({x, y, z}, {"kyr_core:stone"});
            }
        Mob& horse = *kyr_mobs::mob_of(add_entity({3, 30.5, 3}, "mobs_yrm:horse"));
        for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
        const Object ridden = horse.object;
        add_entity(lurks, "mobs_yrm:stalker");
        Person anna(meadow.game);
        anna.line("as anna");
        std::string told;
        for (int i = 0; i < 3; ++i) told += anna.line("walk 3 24");
        // The rides must have told of the stalker at least once. Otherwise a ride that never met
        // it would count as an escape.
        CHECK(contains(told, "hisses"));
        const Player rider = meadow.anna.player();
        // Still being on the same horse rules out that she got off, and a height above 30 rules
        // out that both went over the side and lived.
        SAME(values(lurks, rider.parent() == ridden && ridden.pos().y > 30, rider.health()), values(lurks, true, 20));
      }
    }};

const Test under_fire{
    "a ride ends at each wound of the horse, and tells who has struck it", [] {
      Meadow meadow;
      load_meadow();
      Person anna(meadow.game);
      anna.line("as anna");
      engine::set_time_of_day(0);
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      const Object ridden = horse.object;
      // The skeletons stand nine nodes to the left and right of the line x 3, halfway between z 4
      // and z 36. So each ride in either direction passes between them.
      for (const double x : {-6, 12}) add_entity({x, 8.5, 20}, "mobs_yrm:skeleton");
      int wounds = 0;
      for (int i = 0; i < 30 && ridden && wounds < 3; ++i) {
        const std::string told = anna.line(i % 2 ? "walk 3 4" : "walk 3 36");
        // Not every pass brings a hit, and a ride without one is skipped. The loop goes back and
        // forth until it has seen three wounds, the horse is gone, or 30 rides are over.
        if (!contains(told, "your Horse: health")) continue;
        ++wounds;
        CHECK(contains(told, "stopped by a wound") && contains(told, ": Skeleton, "));
      }
      // All checks in the loop depend on a hit, so a run in which no arrow struck would otherwise
      // pass without having tested anything.
      CHECK(wounds > 0);
    }};

const Test out_of_water{
    "whoever swims with their mount to a bank that is higher than the water gets out there, as long as they ride on",
    [] {
      struct Row {
        Name mob;
        std::vector<const char*> given;
        // Water is the default for a row, and the strider's row alone replaces it with lava.
        Name liquid = "kyr_core:water_source";
      };
      for (const Row& row : {Row{"mobs_yrm:horse", {"kyr_core:apple", "kyr_mobitems:saddle", ""}},
               Row{"mobs_yrm:donkey", {"kyr_core:apple", "kyr_mobitems:saddle", ""}},
               Row{"mobs_yrm:pig", {"kyr_mobitems:saddle", "kyr_mobitems:carrot_on_a_stick"}},
               Row{"mobs_yrm:llama", {"kyr_farming:wheat_item", ""}},
               Row{"mobs_yrm:strider", {"kyr_mobitems:saddle", "kyr_mobitems:warped_fungus_on_a_stick"},
                   "kyr_core:lava_source"}}) {
        Meadow meadow;
        load_meadow();
        // South of z 20 the liquid fills the layers 6 to 8. From z 20 on there is stone up to
        // layer 9, so the bank stands one node above the upper layer of the liquid and the mount
        // has to climb out of it.
        for (int x = -8; x <= 14; ++x)
          for (int z = 8; z <= 40; ++z)
            for (int y = 6; y <= 9; ++y)
              if (z >= 20 || y < 9) set_node({x, y, z}, {z < 20 ? row.liquid : Name("kyr_core:stone")});
        Mob& mount = meadow.put(row.mob);
        for (const char* held : row.given) meadow.click(mount, {held});
        meadow.anna.turn(0, 0).keys({Key::up}).wait(9, 0.1);
        SAME(values(row.mob, mount.object.pos().z > 20), values(row.mob, true));
      }
    }};

// A saddled horse on a road of stone, which is as high as it says at each z.
Mob& mount_on_road(Meadow& meadow, const std::function<int(int z)>& height) {
  load_meadow();
  // A column is filled from y 9 up to its height, so a road with height 8 adds nothing and leaves
  // the bare meadow. The tests that want level ground make use of this.
  for (int x = -8; x <= 14; ++x)
    for (int z = -8; z <= 50; ++z)
      for (int y = 9; y <= height(z); ++y) {
        force_node({x, y, z});
        set_node({x, y, z}, {"kyr_core:stone"});
      }
  // The horse stands on the road at z 0, whatever its height there. It belongs to the game in the
  // meadow, so the reference that is returned must not outlive the meadow.
  Mob& horse = *kyr_mobs::mob_of(add_entity({3, height(0) + 0.5, 0.4}, "mobs_yrm:horse"));
  for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
  meadow.anna.line("turn north");
  return horse;
}

const Test terraces{
    "who gallops over a ledge and down the slope below it doesn't hurt their horse", [] {
      constexpr int top = 20, edge = 16, ledge = 3, deep = 6;
      Meadow meadow;
      // Up to z 15 the road is at 20. At z 16 it drops by three at once to 17, stays there until z
      // 20, then falls by one per node to 14 at z 23 and goes on level. So one fall is followed at
      // full speed by a stair.
      const Mob& horse = mount_on_road(meadow, [=](int z) {
        return z < edge ? top : top - std::clamp(z - edge - 1, ledge, deep);
      });
      const std::string told = meadow.anna.line("walk 40");
      // If the horse didn't come beyond z 35, the answer to the walk takes the place of the empty
      // text, so that a failure says what stopped it.
      SAME(values(horse.object.pos().z > 35 ? "" : told, horse.health), values("", horse.hp_max));
    }};

const Test hill{
    "down the low steps of a hill a horse gallops on", [] {
      constexpr int top = 28, wide = 2;
      std::vector<double> took;
      for (const bool is_hill : {false, true}) {
        Meadow meadow;
        // The division rounds down, so each step is two nodes long: the road is at 28 up to z 3,
        // at 27 for z 4 and 5, at 26 for z 6 and 7, and reaches 9 at z 40. The level run comes
        // first and gives the time to compare with.
        mount_on_road(meadow, [=](int z) { return is_hill ? top - std::max(0, z / wide - 1) : 8; });
        const double start = exact_world_age();
        meadow.anna.line("walk 40");
        took.push_back(exact_world_age() - start);
      }
      // Down the steps the same 40 nodes may take at most a quarter longer than on the level.
      CHECK(took[1] < took[0] * 1.25);
    }};

const Test halted{
    "who rides up to a fence or a wall reads of it, and not of the ground before it", [] {
      // Two materials and three distances make six rides. The distance changes where in its stride
      // the horse meets the wall, which is two nodes high and runs across the whole road.
      for (const auto& [block, name] : {std::pair("kyr_fences:fence", "Oak Fence"), {"kyr_core:cobble", "Cobblestone"}})
        for (const int wall : {8, 10, 11}) {
          Meadow meadow;
          mount_on_road(meadow, [](int) { return 8; });
          for (int x = -8; x <= 14; ++x)
            for (const int y : {9, 10}) set_node({x, y, wall}, {block});
          const std::string told = meadow.anna.line("walk 20");
          // If the name is missing, the whole answer is compared with the empty text, so that it
          // can be read in the failure.
          SAME(contains(told, cat("stopped by ", name)) ? "" : told, "");
        }
    }};

const Test bank{
    "who rides a strider down a high bank into lava isn't dipped into it", [] {
      Meadow meadow;
      // Above the lava, the layers 6 to 8 are cleared. Its upper layer is then at y 5, three nodes
      // below the ground from which the strider rides off at z 5, so it comes down with some
      // speed.
      for (int x = -2; x <= 8; ++x)
        for (int z = 5; z <= 40; ++z)
          for (int y = -4; y <= 8; ++y) {
            force_node({x, y, z});
            set_node({x, y, z}, {y <= 5 ? Name("kyr_core:lava_source") : Name("air")});
          }
      Mob& strider = meadow.put("mobs_yrm:strider");
      meadow.click(strider, {"kyr_mobitems:saddle"});
      meadow.click(strider, {"kyr_mobitems:warped_fungus_on_a_stick"});
      meadow.anna.turn(0, 0).keys({Key::up}).wait(6);
      CHECK(strider.object.pos().z > 9);
      SAME(meadow.anna.player().health(), 20);
    }};

const Test getting_off{
    "who gets off an animal on a narrow bridge over lava stands on the bridge", [] {
      for (const int turn : {0, 45, 90, 200}) {
        Meadow meadow;
        // Everything but the column x 3 becomes lava, which leaves a bridge one node wide that
        // runs north and south.
        for (int x = -1; x <= 7; ++x)
          for (int z = -1; z <= 7; ++z)
            if (x != 3) set_node({x, 8, z}, {"kyr_core:lava_source"});
        Mob& pig = meadow.put("mobs_yrm:pig");
        meadow.click(pig, {"kyr_mobitems:saddle"});
        meadow.click(pig, {"kyr_mobitems:carrot_on_a_stick"});
        // The way the rider looks is varied, in case the spot where she gets off depends on it. At
        // 90 degrees, both before her and behind her there is lava.
        meadow.anna.turn(turn, 0).wait(1);
        meadow.anna.holds({}).aim(pig.object).place();
        CHECK(!pig.driver);
        meadow.anna.wait(1);
        SAME(cat(node_at(meadow.anna.player().pos()).x, " ", meadow.anna.player().health()), "3 20");
      }
    }};

const Test in_grass{
    "who gets off an animal in high grass stands beside it", [] {
      Meadow meadow;
      for (int x = 0; x <= 6; ++x)
        for (int z = 0; z <= 6; ++z) set_node({x, 9, z}, {"kyr_flowers:tallgrass"});
      Mob& pig = meadow.put("mobs_yrm:pig");
      for (const char* held : {"kyr_mobitems:saddle", "kyr_mobitems:carrot_on_a_stick"}) meadow.click(pig, {held});
      meadow.anna.wait(1);
      meadow.anna.holds({}).aim(pig.object).place();
      CHECK(!pig.driver);
      // Less than this would mean that she was left standing in the animal, as if the grass had
      // taken up the places round it.
      CHECK(distance(meadow.anna.player().pos(), pig.object.pos()) > 0.8);
    }};

const Test island{
    "who leaves the game on a strider below a high island or beside a niche comes back on the strider", [] {
      for (const bool is_niche : {false, true}) {
        Meadow meadow;
        Mob& strider = meadow.put("mobs_yrm:strider");
        meadow.click(strider, {"kyr_mobitems:saddle"});
        meadow.click(strider, {"kyr_mobitems:warped_fungus_on_a_stick"});
        // The loops change the land round a strider that already carries its rider. Layers 7 and 8
        // become lava as far as 20 nodes away, so no natural shore is near when she comes back.
        for (int x = -20; x <= 20; ++x)
          for (int z = -20; z <= 20; ++z)
            for (int y = 7; y <= 20; ++y) {
              force_node({3 + x, y, 3 + z});
              // The island is a single layer at y 18, ten nodes above the lava, and begins five
              // nodes east of the strider.
              const bool is_island = x > 4 && x < 9 && y == 18;
              // A rock whose west face is two nodes from the strider. The one column at x 2 and z
              // 0 is left open up to y 10, which makes a hole two nodes high, just room for
              // somebody who stands.
              const bool is_rock = x > 1 && x < 9 && std::abs(z) < 4 && (x != 2 || z != 0 || y > 10);
              const Name land = (is_niche ? is_rock : is_island) ? "kyr_core:stone" : "air";
              set_node({3 + x, y, 3 + z}, {y <= 8 ? Name("kyr_core:lava_source") : land});
            }
        // The niche gets a floor of stone, so it offers a dry place to stand very near to the
        // strider. She must come back on the strider all the same.
        if (is_niche) set_node({5, 8, 3}, {"kyr_core:stone"});
        Hand& anna = meadow.anna;
        anna.wait(2);
        anna.leave();
        anna.join("anna");
        anna.wait(5);
        SAME(cat(anna.player().health(), " ", anna.player().parent().entity_name()), "20 mobs_yrm:strider");
      }
    }};

const Test parting{
    "who leaves the game on a strider comes back on it, also in the midst of a lake", [] {
      // The small shore makes a pool of 5 by 5 nodes with land close by, the large one a lake of
      // 41 by 41 with the strider in its middle.
      for (const int shore : {2, 20}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        Mob& strider = meadow.put("mobs_yrm:strider");
        meadow.click(strider, {"kyr_mobitems:saddle"});
        meadow.click(strider, {"kyr_mobitems:warped_fungus_on_a_stick"});
        for (int x = -shore; x <= shore; ++x)
          for (int z = -shore; z <= shore; ++z)
            for (int y = 7; y <= 18; ++y) {  // no tree stands in it either
              force_node({3 + x, y, 3 + z});
              set_node({3 + x, y, 3 + z}, {y <= 8 ? Name("kyr_core:lava_source") : Name("air")});
            }
        anna.wait(2);
        // The lava has replaced the ground under them, and she must still be riding before she
        // leaves, or her return would prove nothing.
        CHECK(strider.driver == anna.player());
        anna.leave();
        anna.wait(40);  // the strider sleeps meanwhile
        anna.join("anna");
        anna.wait(5);
        SAME(cat(shore, " ", anna.player().health(), " ", anna.player().parent().entity_name()),
            cat(shore, " 20 mobs_yrm:strider"));
      }
    }};

const Test saddled{
    "who leaves the game on a pig still rides it after a restart", [] {
      // The folder is declared before the game and so is destroyed after it. The world is kept
      // there, and the restart finds the pig in it again.
      const TestFolder folder;
      Game game(flat_land(folder));
      Hand anna(game, "anna");
      anna.go({3, 8.5, 5});
      const Object pig = add_entity({3, 8.5, 3}, "mobs_yrm:pig");
      for (const char* held : {"kyr_mobitems:saddle", "kyr_mobitems:carrot_on_a_stick"}) {
        anna.holds({held}).aim(pig).place();
        anna.wait(0.5);
      }
      anna.restart();
      anna.join("anna");
      anna.wait(1);
      // The parent is asked for by its kind, because the Object from before the restart belongs to
      // the old run of the game.
      CHECK(anna.player().parent().is("mobs_yrm:pig"));
      const Vec before = anna.player().pos();
      anna.keys({Key::up}).wait(2);
      // It isn't enough that she is attached to the pig after the restart. It must also obey the
      // key again.
      CHECK(distance(before, anna.player().pos()) > 2);
    }};

const Test told_to_stay{
    "who aims at their llama reads how it is told to stay, and it does", [] {
      Meadow meadow;
      Mob& llama = meadow.put("mobs_yrm:llama");
      std::string told;
      for (int i = 0; i < 2; ++i) {
        // The first wheat tames the llama, whose text then says that feeding will make it stay.
        // The second one does that, and the hint disappears from the text.
        meadow.click(llama, {"kyr_farming:wheat_item"});
        told += engine::condition_of(llama.object) + "; ";
      }
      SAME(told, "tame, stays here when you feed it; tame, stays here; ");
    }};

const Test parked{
    "a horse whose owner leaves the game or dies in the saddle waits there, whatever it was told before", [] {
      for (const bool is_parked : {true, false})
        for (const char* end : {"leave", "say /kill anna"}) {
          Meadow meadow;
          Hand bert(meadow.game, "bert");
          // Bert stands near the horse and outlives Anna's part in the test, so the land there
          // stays in use for the minute in which the horse might wander off.
          bert.go({6, 8.5, 6});
          Mob& horse = meadow.put("mobs_yrm:horse");
          meadow.click(horse, {"kyr_core:apple"});
          meadow.click(horse, {"kyr_mobitems:saddle"});
          if (is_parked != contains(engine::condition_of(horse.object), "stays here"))
            meadow.click(horse, {"kyr_core:apple"});
          meadow.click(horse, {});
          CHECK(horse.driver == meadow.anna.player());
          const Vec place = horse.object.pos();
          meadow.anna.line(end);
          bert.wait(60);
          SAME(cat(is_parked, " ", end, " ", distance(horse.object.pos(), place) < 3),
              cat(is_parked, " ", end, " true"));
        }
    }};

const Test wades{
    "a ridden horse that stands in water two nodes deep keeps its head above it", [] {
      Meadow meadow;
      const Object horse = meadow.put("mobs_yrm:horse").object;
      for (const char* held : {"kyr_core:apple", "kyr_mobitems:saddle", ""})
        meadow.click(*kyr_mobs::mob_of(horse), {held});
      CHECK(meadow.anna.player().parent() == horse);
      // The horse is already ridden when the ground goes. Its feet are in the node above the
      // ground, so the depths 1 and 2 replace the two upper layers of the ground in a square of
      // nine by nine, and the horse sinks in.
      const Pos at = node_at(horse.pos());
      for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z)
          for (const int deep : {1, 2}) set_node(at + Pos{x, -deep, z}, {"kyr_core:water_source"});
      meadow.anna.wait(60, 0.1);
      const Mob* unhurt = kyr_mobs::mob_of(horse);
      // A horse that had drowned would give a null pointer here, so that is asked before its
      // health.
      CHECK(unhurt && unhurt->health == unhurt->hp_max);
    }};

const Test lost_at_sea{
    "who left the game on a horse at sea swims there when the horse has gone, and doesn't come to be in a cave below",
    [] {
      Meadow meadow;
      for (int x = -20; x <= 26; ++x)
        for (int z = -20; z <= 26; ++z)
          for (int y = -2; y <= 8; ++y) {
            // The cave is one node high and five by five wide, right below the horse. It has a
            // roof of stone at y 1, and above that the water fills the layers 2 to 8. It would be
            // the nearest dry place downwards.
            const bool is_cave = y == 0 && std::max(std::abs(x - 3), std::abs(z - 3)) < 3;
            set_node({x, y, z}, {is_cave ? "air" : y < 2 ? "kyr_core:stone" : "kyr_core:water_source"});
          }
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* held : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {held});
      meadow.anna.wait(2);
      CHECK(horse.driver == meadow.anna.player());
      const Vec place = meadow.anna.player().pos();
      Hand bert(meadow.game, "bert");
      bert.go({6, 8.5, 6});
      meadow.anna.leave();
      // The horse disappears while its rider is away, so on her return there is nothing to sit on
      // and she needs a place of her own.
      horse.object.remove();
      bert.wait(1);
      meadow.anna.join("anna");
      meadow.anna.wait(2);
      // The cave lies about eight nodes below the surface, so being within 4 of the old place
      // rules it out.
      CHECK(distance(meadow.anna.player().pos(), place) < 4);
    }};

const Test wolves{
    "a bone may tame a wolf, which then comes along and fights for its owner", [] {
      Meadow meadow;
      Mob& wolf = meadow.put("mobs_yrm:wolf");
      meadow.tame(wolf, "kyr_mobitems:bone");
      CHECK(meadow.anna.player().wielded().count < 64);

      // True if the wolf stays more than 10 nodes away although it had five seconds to come. With
      // 16 nodes between them at first, a wolf that follows at all is soon within that distance.
      const auto leaves_behind = [&](double away) {
        meadow.anna.go(wolf.object.pos() + Vec{0, 0, away}).holds({}).wait(5);
        return distance(wolf.object.pos(), meadow.anna.player().pos()) > 10;
      };
      CHECK(!leaves_behind(16));
      // A click changes the order, but which one the wolf has at this point isn't taken for
      // granted. So it is clicked at most twice and left alone as soon as it sits.
      for (int i = 0; i < 2 && wolf.order != "sit"; ++i) meadow.click(wolf, {});
      CHECK(leaves_behind(16));

      // The wolf's target is read right after the blow, and then the cow is removed so that no
      // fight goes on into the next question. It is asked first of the sitting wolf and again
      // after a click has made it get up.
      const auto helps_against = [&](Mob& cow) {
        meadow.anna.holds({}).go(cow.object.pos() + Vec{0, 0, 2}).aim(cow.object).hit();
        const bool helps = wolf.attack == cow.object;
        cow.object.remove();
        return helps;
      };
      CHECK(!helps_against(meadow.put("mobs_yrm:cow")));
      meadow.click(wolf, {});
      CHECK(helps_against(meadow.put("mobs_yrm:cow")));

      // One after the other.
      meadow.anna.wait(1);
      Object struck[] = {meadow.put("mobs_yrm:cow").object, meadow.put("mobs_yrm:pig").object};
      for (const Object animal : struck) {
        // The cow is put three nodes to one side of the wolf and the pig three to the other. The
        // owner strikes both before the wolf is asked.
        Object(animal).set_pos(wolf.object.pos() + Vec{animal == struck[0] ? 3.0 : -3.0, 0, 0});
        meadow.anna.go(animal.pos() + Vec{0, 0, 2}).aim(animal).hit();
      }
      for (Object& animal : struck) {
        // The wolf keeps to the first animal although the second was struck later. Once the first
        // is gone, it must turn to the other one within 0.2 seconds, without a new blow.
        CHECK(wolf.attack == animal);
        animal.remove();
        meadow.anna.wait(0.2);
      }

      const Vec peak{3, 40.5, 3};  // from there it comes down to its owner unhurt
      meadow.anna.wait(1);
      force_node(node_at(peak));
      // The peak is at feet height, so the stone goes into the node below and has its upper face
      // exactly there, 32 nodes above the meadow.
      set_node(node_at(peak).below(), {"kyr_core:stone"});
      wolf.object.set_pos(peak);
      meadow.anna.wait(0.3);
      SAME(cat(distance(wolf.object.pos(), meadow.anna.player().pos()) < 10, " ", wolf.health),
          cat("true ", wolf.hp_max));
    }};

const Test birds{
    "a tame parrot flies up and down to where its owner is, but doesn't drown with them", [] {
      Meadow meadow;
      Mob& parrot = meadow.put("mobs_yrm:parrot");
      meadow.tame(parrot, "kyr_farming:wheat_seeds");
      set_node({3, 14, 3}, {"kyr_core:stone"});
      // The stone at y 14 carries the owner at 14.5, above the parrot. Then she goes back to the
      // meadow at 8.5, a little to the side, so the parrot has to fly up first and down
      // afterwards.
      for (const double feet : {14.5, 8.5}) {
        meadow.anna.holds({}).go({3, feet, feet > 9 ? 3 : 6}).wait(10);
        CHECK(std::abs(parrot.object.pos().y - feet) < 3);
      }
      const auto flood = [](int from, int to) {
        for (int x = -5; x <= 11; ++x)
          for (int z = -5; z <= 11; ++z)
            for (int y = from; y <= to; ++y) set_node({x, y, z}, {"kyr_core:water_source"});
      };
      flood(3, 8);
      // She stands at the bottom of a basin six layers deep for eight seconds. The parrot must not
      // come after her, and after she is out it must still have its full health of 6.
      meadow.anna.go({3, 3, 3}).wait(8);
      meadow.anna.go({3, 8.5, 8}).wait(10);
      SAME(values(parrot.health, parrot.object.pos().y > 8), values(6, true));
      // This time the water rises past the parrot itself. It has to leave the layers 9 to 12 on
      // its own and must be found in a node of air.
      flood(9, 12);  // and it comes up again
      meadow.anna.wait(8);
      SAME(values(parrot.health, node_name(node_at(parrot.object.pos()))), values(6, "air"));
    }};

const Test wild_birds{
    "a wild parrot comes down out of the sky, and then to whoever holds seeds", [] {
      Meadow meadow;
      Mob& parrot = meadow.put("mobs_yrm:parrot");
      parrot.object.set_pos({3, 28, 3});
      meadow.anna.holds("kyr_farming:wheat_seeds").wait(20);
      CHECK(distance(parrot.object.pos(), meadow.anna.player().pos()) < 4);
    }};

const Test birds_and_fires{
    "tame parrots round their owner fly over fires, magma and cactuses, and not into them", [] {
      for (const Name hot : {"kyr_fire:eternal_fire", "kyr_nether:magma", "kyr_core:cactus"}) {
        Meadow meadow;
        std::vector<Object> parrots = meadow.tamed(6, "mobs_yrm:parrot", "kyr_farming:wheat_seeds");
        meadow.anna.holds({}).go({7, 8.5, 7});
        for (Object& parrot : parrots) parrot.set_pos({7, 13, 7});
        // The hot nodes form a grid with two free nodes between them, 121 in all. The owner stands
        // at {7, 7}, which is free, but there is one right next to her at {6, 6}.
        for (int x = -12; x <= 18; x += 3)
          for (int z = -12; z <= 18; z += 3) set_node({x, 9, z}, {hot});
        meadow.anna.wait(120);
        // A parrot that has died makes the first half false, so mob_of() is only followed for one
        // that lives. Any wound counts as a failure, since 6 is its full health.
        const auto is_well = [](Object parrot) { return parrot && kyr_mobs::mob_of(parrot)->health == 6; };
        SAME(values(hot, std::ranges::count_if(parrots, is_well)), values(hot, 6));
      }
    }};

const Test seats_of_birds{
    "a parrot that is told to sit comes down to the ground, but neither into grass nor into water", [] {
      for (const Name ground : {"kyr_core:stone", "kyr_flowers:tallgrass", "kyr_core:water_source"}) {
        Meadow meadow;
        Mob& parrot = meadow.put("mobs_yrm:parrot");
        meadow.tame(parrot, "kyr_farming:wheat_seeds");
        for (int x = -5; x <= 11; ++x)
          for (int z = -5; z <= 11; ++z) set_node({x, 9, z}, {ground});
        parrot.object.set_pos({3, 12, 3});
        for (int i = 0; i < 2 && parrot.order != "sit"; ++i) meadow.click(parrot, {});
        meadow.anna.wait(20);
        // Measured from the upper face of the layer that was just laid. On stone and on grass the
        // parrot must sit within half a node of that face, so in grass it doesn't sink into the
        // plants. Over water it must stay higher than that.
        const double height = parrot.object.pos().y - 9.5;
        SAME(values(ground, height > -0.1, height < 0.5), values(ground, true, ground != "kyr_core:water_source"));
      }
    }};

const Test shaft{
    "who is in a narrow shaft with their parrot gets up again on a pillar", [] {
      // The owner starts in the middle of the shaft or a little towards a corner of it, since the
      // room that she has there for the parrot and for the next stone differs.
      for (const double start : {0.0, 0.2, -0.2}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        Mob& parrot = meadow.put("mobs_yrm:parrot");
        meadow.tame(parrot, "kyr_farming:wheat_seeds");
        // A solid block eight nodes high with one open column in the middle. The parrot is in the
        // same column above its owner, just where she will jump.
        for (int x = 0; x <= 6; ++x)
          for (int z = 0; z <= 6; ++z)
            for (int y = 9; y <= 16; ++y)
              set_node({x, y, z}, {x == 3 && z == 3 ? Name("air") : Name("kyr_core:stone")});
        anna.go({3 + start, 8.5, 3 + start}).holds({"kyr_core:cobble", 64});
        parrot.object.set_pos({3, 12, 3});
        anna.wait(10);
        anna.line("turn down 90");
        anna.line("keys jump place");
        anna.line("wait 20");
        // A height above 16 means that she has come out at the top. The parrot must not sit,
        // because a click that was meant for the ground and hit the parrot could have told it to.
        SAME(values(start, anna.player().pos().y > 16, parrot.order != "sit"), values(start, true, true));
      }
    }};

const Test embarked{
    "a horse that has got into a boat gets out for its rider", [] {
      Meadow meadow;
      load_meadow();
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* given : {"kyr_core:apple", "kyr_mobitems:saddle"}) meadow.click(horse, {given});
      // Nobody rides the horse yet, so the boat may take it in, and the next check makes sure that
      // it did before the rider comes.
      add_entity(horse.object.pos() + Vec{0.5, 0.5, 0.5}, "kyr_boats:boat");
      meadow.anna.wait(3);
      CHECK(horse.object.parent().is("kyr_boats:boat"));
      meadow.click(horse, {});
      const Vec start = horse.object.pos();
      meadow.anna.keys({Key::up}).wait(3);
      CHECK(horse.driver == meadow.anna.player() && distance(start, horse.object.pos()) > 8);
    }};

const Test in_love{
    "a pet that has eaten enough to be in love comes along with its owner, too", [] {
      Meadow meadow;
      load_meadow();
      Mob& pet = meadow.put("mobs_yrm:cat");
      for (int i = 0; i < 2; ++i) meadow.click(pet, {"kyr_fishing:fish_raw"});
      // The second fish is what matters: the first one tames, and only with both marks set does
      // the walk below test the case in question.
      CHECK(pet.tamed && pet.horny);
      meadow.anna.go(pet.object.pos() + Vec{0, 0, 30}).wait(5);
      CHECK(distance(pet.object.pos(), meadow.anna.player().pos()) < 10);
    }};

const Test covered_ground{
    "a pet that has fallen behind comes after its owner onto snow, carpets and slabs, and into deep water, too", [] {
      Meadow meadow;
      load_meadow();
      Mob& pet = meadow.put("mobs_yrm:cat");
      meadow.click(pet, {"kyr_fishing:fish_raw"});
      const Vec home = pet.object.pos();
      int row = 0;
      for (const Name floor :
          {"kyr_core:snow", "kyr_wool:red_carpet", "kyr_stairs:slab_wood", "kyr_core:water_source"}) {
        // The goal changes between the first place and one 30 nodes north of it with each floor,
        // so the pet is left behind anew each time. The water comes last, on the same patch as the
        // carpet before it.
        const Vec goal = home + Vec{0, 2, ++row % 2 ? 30.0 : 0.0};
        for (int x = -2; x <= 2; ++x)
          for (int z = -2; z <= 2; ++z)
            for (int y = floor == "kyr_core:water_source" ? 6 : 9; y <= 9; ++y)
              set_node({node_at(goal).x + x, y, node_at(goal).z + z}, {floor});
        meadow.anna.go(goal).wait(4);
        const double away = distance(pet.object.pos(), meadow.anna.player().pos());
        // The distance is added to the name only if the pet is too far away, so a failure shows
        // both the floor and how far behind it was.
        SAME(cat(floor, away < 10 ? "" : cat(" ", away)), floor.str());
      }
    }};

const Test tower{
    "pets that crowd round their owner on a narrow tower don't push them off", [] {
      Meadow meadow;
      load_meadow();
      for (int i = 0; i < 3; ++i) meadow.click(meadow.put("mobs_yrm:cat"), {"kyr_fishing:fish_raw"});
      // Three nodes in the shape of an L hang 30 nodes above the meadow. They are all the room
      // there is for the owner and three cats.
      const Pos top = node_at(meadow.anna.player().pos()) + Pos{0, 30, 0};
      force_node(top);
      for (const Pos pos : {top, top + Pos{1, 0, 0}, top + Pos{0, 0, 1}}) set_node(pos, {"kyr_core:stone"});
      const Vec stand = top + Vec{0, 0.5, 0};
      meadow.anna.go(stand).wait(60, 0.1);
      CHECK(distance(meadow.anna.player().pos(), stand) < 0.2);
    }};

const Test narrow_top{
    "pets that crowd round their owner on a narrow tower don't push one another off", [] {
      Meadow meadow;
      std::vector<Object> pets = meadow.tamed(5, "mobs_yrm:wolf", "kyr_mobitems:bone");
      // A pillar of three by three nodes and twelve high, so a wolf that is pushed off has a long
      // fall.
      for (int x = 2; x <= 4; ++x)
        for (int z = 2; z <= 4; ++z)
          for (int y = 9; y <= 20; ++y) set_node({x, y, z}, {"kyr_core:stone"});
      meadow.anna.holds({}).go({3, 20.5, 3});
      // The five wolves start a quarter of a node apart, from x 2.5 to 3.5, so they overlap from
      // the beginning and have to make room for one another.
      for (std::size_t i = 0; i < pets.size(); ++i) pets[i].set_pos({2.5 + static_cast<double>(i) / 4, 20.5, 2.5});
      meadow.anna.wait(300, 0.1);
      // Five minutes later each must be alive with its full 10. A wolf that fell and came back
      // would have lost health and so would still be noticed.
      const auto is_well = [](Object pet) { return pet && kyr_mobs::mob_of(pet)->health == 10; };
      SAME(std::ranges::count_if(pets, is_well), 5);
    }};

const Test above_shaft{
    "pets wait at the top of the shaft in which their owner digs, and don't fall into it", [] {
      Meadow meadow;
      std::vector<Object> pets = meadow.tamed(5, "mobs_yrm:cat", "kyr_fishing:fish_raw");
      // A block of 13 by 13 nodes and twelve high, with one open column in which the owner stands
      // at the bottom. The cats begin on top, about 1.5 nodes from the opening.
      for (int x = -3; x <= 9; ++x)
        for (int z = -3; z <= 9; ++z)
          for (int y = 9; y <= 20; ++y)
            if (x != 3 || z != 3) set_node({x, y, z}, {"kyr_core:stone"});
      meadow.anna.go({3, 8.5, 3});
      for (std::size_t i = 0; i < pets.size(); ++i) pets[i].set_pos({1.5 + static_cast<double>(i) / 2, 20.5, 1.5});
      meadow.anna.wait(60, 0.1);
      const auto is_up = [](Object pet) { return pet && pet.pos().y > 20; };
      SAME(std::ranges::count_if(pets, is_up), 5);
    }};

const Test behind_wall{
    "a wolf that stands behind a hut comes along all the same", [] {
      Meadow meadow;
      load_meadow();
      Mob& wolf = meadow.put("mobs_yrm:wolf");
      meadow.tame(wolf, "kyr_mobitems:bone");
      wolf.object.set_pos({3, 8.5, 3});
      // The inner loop starts at z 1 for the two side walls and at z 5 for the others, so the hut
      // has a back wall in the north, two sides, and is open to the south. The wolf inside must
      // first walk away from its owner, who waits in the north.
      for (int y = 9; y <= 11; ++y)
        for (int x = -1; x <= 7; ++x)
          for (int z = x == -1 || x == 7 ? 1 : 5; z <= 5; ++z) set_node({x, y, z}, {"kyr_core:stone"});
      meadow.anna.go({3, 8.5, 18}).holds({}).wait(15, 0.1);
      CHECK(distance(wolf.object.pos(), meadow.anna.player().pos()) < 9);
    }};

const Test past_campfire{
    "dogs that come along past a campfire don't run into it", [] {
      Meadow meadow;
      load_meadow();
      std::vector<Object> pets = meadow.tamed(5, "mobs_yrm:wolf", "kyr_mobitems:bone");
      // The campfire stands on the line x 3 between both ends of the walk, so the dogs have it
      // before them on each of the 20 crossings.
      set_node({3, 9, 12}, {"kyr_campfires:campfire_lit"});
      meadow.anna.holds({});
      for (int crossing = 0; crossing < 20; ++crossing) {
        meadow.anna.line(crossing % 2 ? "walk 3 2" : "walk 3 22");
        meadow.anna.wait(3, 0.1);
      }
      const auto is_well = [](Object pet) { return pet && kyr_mobs::mob_of(pet)->health == 10; };
      SAME(std::ranges::count_if(pets, is_well), 5);
    }};

const Test friends_wolf{
    "a tame wolf doesn't take it ill when somebody else strikes another wolf", [] {
      Meadow meadow;
      Mob& wolf = meadow.put("mobs_yrm:wolf");
      meadow.tame(wolf, "kyr_mobitems:bone");
      Hand ben(meadow.game, "ben");
      const Mob& wild = meadow.put("mobs_yrm:wolf");
      ben.go(wild.object.pos() + Vec{0, 0, 2}).aim(wild.object).hit();
      // The struck wolf does turn on Ben, so the blow has landed. Only then does it mean something
      // that the tame one has no target.
      CHECK(wild.attack == ben.player());
      CHECK(!wolf.attack);
    }};

const Test bridge{
    "pets that come after their owner onto a narrow bridge don't push them aside", [] {
      Meadow meadow;
      load_meadow();
      std::vector<Object> pets = meadow.tamed(2, "mobs_yrm:cat", "kyr_fishing:fish_raw");
      const Pos middle = node_at(pets[0].pos()) + Pos{0, 30, 0};
      force_node(middle);
      for (int x = -2; x <= 2; ++x) set_node(middle + Pos{x, 0, 0}, {"kyr_core:stone"});
      const Vec stand = middle + Vec{0, 0.5, 0};
      meadow.anna.go(stand).wait(8);
      CHECK(distance(meadow.anna.player().pos(), stand) < 0.2);
      // The pets must have come onto the bridge, which is one node wide and 30 nodes up. If they
      // had stayed below, nobody would have been there to push.
      for (const Object pet : pets) CHECK(distance(pet.pos(), stand) < 3);
    }};

const Test wood{
    "a ride leads through a wood, where a horse needs more room than who walks", [] {
      Meadow meadow;
      for (const int z : {20, 40}) force_node({3, 9, z});
      // Rows four apart hold trunks every four nodes, which leaves three free nodes between two of
      // them. Every second row is shifted by two, so behind each gap stands a trunk and the way
      // has to wind.
      for (int row = 0; row < 8; ++row)
        for (int x = -9 + row % 2 * 2; x <= 15; x += 4)
          for (const int y : {9, 10}) set_node({x, y, 8 + row * 4}, {"kyr_core:tree"});
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      for (const char* line : {"walk 4 44", "walk 3 4", "walk 2 44"}) CHECK(!contains(meadow.anna.line(line), " left"));

      // It jumps at a wall, and gets nowhere.
      const Pos at = node_at(horse.object.pos());
      // A ring of seven by seven nodes and three high closes round the horse where it stands, so
      // that there is no way out in any direction.
      for (int x = -3; x <= 3; ++x)
        for (int z = -3; z <= 3; ++z)
          for (int y = 0; y <= 2; ++y)
            if (std::abs(x) == 3 || std::abs(z) == 3) set_node(at + Pos{x, y, z}, {"kyr_core:cobble"});
      const double before = world_age();
      CHECK(contains(meadow.anna.line("walk 9"), "stopped by "));
      // The time is that of the game. A ride that gets nowhere has to be given up within 20
      // seconds and not go on jumping.
      CHECK(world_age() - before < 20);

      // With her head in a crown she still gets off.
      for (const Pos side : {Pos{}, Pos{0, -1, 0}})
        set_node(node_at(meadow.anna.player().eye_pos()) + side, {"kyr_core:leaves"});
      type_lines(meadow.anna, {"slot 9", "aim horse", "place"});
      CHECK(!meadow.anna.player().parent());
    }};

const Test holes{
    "a ride leads past narrow holes, and ends where it was to", [] {
      Meadow meadow;
      load_meadow();
      // Each hole is one node wide and eight deep. They are six apart in a row, the rows are six
      // apart too, and every second row is shifted by three.
      for (int row = 0; row < 5; ++row)
        for (int x = -9 + row % 2 * 3; x <= 15; x += 6)
          for (int y = 8; y > 0; --y) set_node({x, y, 8 + row * 6}, {"air"});
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      for (const char* line : {"walk 4 44", "walk 3 4", "walk -4 40", "walk 8 20", "walk 2 44", "walk -6 4"}) {
        const std::string told = meadow.anna.line(line);
        CHECK(!contains(told, " left") && !contains(told, "stopped"));
      }
    }};

const Test gaps{
    "a ride leads up a hill through gaps that are just wide enough, and not down where no way leads back", [] {
      Meadow meadow;
      load_meadow();
      const auto fill = [](Pos low, Pos high, Name node) {
        for (int x = low.x; x <= high.x; ++x)
          for (int z = low.z; z <= high.z; ++z)
            for (int y = low.y; y <= high.y; ++y) set_node({x, y, z}, {node});
      };
      for (int row = 0; row < 6; ++row) {
        // Each row starts five nodes further north and is one node higher. Its terrace is longer
        // than that and reaches under the next, so the slope is a stair without holes.
        const int z = 8 + row * 5, gap = row % 2 ? 6 : -1, up = 9 + row;
        fill({-8, 9, z}, {14, up, z + 8}, "kyr_core:dirt");
        // Two rows of trunks on each terrace leave exactly two nodes free. In the first one, at z
        // 10, they fill x -8 to -2 and 1 to 14, so the way leads through at -1 and 0. The next
        // opening is at 6 and 7, on the other side.
        for (const int x : {-8, gap + 2})
          fill({x, up + 1, z + 2}, {x < gap ? gap - 1 : 14, up + 3, z + 2}, "kyr_core:tree");
      }
      // A trench seven nodes deep south of the start. The last walk aims into it, and the horse
      // has to stay above, because it couldn't climb out again.
      fill({-8, 2, -8}, {14, 8, -4}, "air");
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      for (const char* line : {"walk 3 38", "walk 4 4"}) CHECK(!contains(meadow.anna.line(line), " left"));
      meadow.anna.line("walk 3 -7");
      CHECK(horse.object.pos().y > 8);
    }};

const Test edges{
    "whoever types it again, a ride ends before a cliff and before lava, and leads away from there", [] {
      for (const Name& ahead : {Name("air"), Name("kyr_core:lava_source")}) {
        Meadow meadow;
        load_meadow();
        // The pit begins at z 14 and is 17 nodes long, so 20 nodes north from the start would end
        // in the middle of it.
        for (int x = -9; x <= 15; ++x)
          for (int z = 14; z <= 30; ++z)
            for (int y = 2; y <= 8; ++y) set_node({x, y, z}, {ahead});
        Mob& horse = meadow.put("mobs_yrm:horse");
        for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
        meadow.anna.line("turn north");
        // The way back differs by a fifth of a node from one round to the next, so that each new
        // ride comes to the edge with another stride.
        for (const double back : {2.0, 2.2, 2.4, 2.6, 2.8}) {
          CHECK(contains(meadow.anna.line("walk 20"), "stopped by "));
          CHECK(!contains(meadow.anna.line(cat("walk back ", back)), "stopped"));
        }
        // Now the ride is asked for again right at the edge, four times without a step back, so
        // that small advances would add up and show.
        for (int i = 0; i < 4; ++i) CHECK(contains(meadow.anna.line("walk 20"), "stopped by "));
        meadow.anna.wait(3);
        SAME(values(ahead, node_at(horse.object.pos()).y, horse.health), values(ahead, 9, horse.hp_max));
        meadow.anna.line("turn south");
        CHECK(!contains(meadow.anna.line("walk 6"), "stopped"));
      }
    }};

const Test bends{
    "a ride leads round a wall, and round branches that hang too low over a step", [] {
      Meadow meadow;
      load_meadow();
      // The wall is two nodes high at z 8. The leaves at z 19 leave two nodes free below them, and
      // the ground rises by one at z 21 behind them. Both are equally wide, so each walk to the
      // other side has to go round an end.
      for (int x = -6; x <= 12; ++x) {
        for (const int y : {9, 10}) set_node({x, y, 8}, {"kyr_core:cobble"});
        set_node({x, 11, 19}, {"kyr_core:leaves"});
      }
      for (int x = -20; x <= 26; ++x)
        for (int z = 21; z <= 30; ++z) set_node({x, 9, z}, {"kyr_core:dirt_with_grass"});
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      for (const char* line : {"walk 3 12", "walk 3 4", "walk 3 12", "walk 3 26", "walk 3 12"}) {
        const std::string told = meadow.anna.line(line);
        CHECK(!contains(told, " left") && !contains(told, "stopped"));
      }
    }};

const Test ceilings{
    "who rides under a low ceiling sees where to ride", [] {
      Meadow meadow;
      // The ceiling leaves the layers 9 to 11 free, three nodes for the horse and its rider
      // together.
      for (int x = -8; x <= 14; ++x)
        for (int z = -4; z <= 24; ++z) set_node({x, 12, z}, {"kyr_core:stone"});
      set_node({3, 9, 20}, {"kyr_crafting_table:crafting_table"});
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      CHECK(contains(meadow.anna.line("walk crafting table"), "aims at Crafting Table"));
    }};

const Test low_hole{
    "who rides in a hole that is just high enough for the animal ducks, and neither suffocates nor sees only rock", [] {
      Meadow meadow;
      // Rock from layer 11 up leaves only two nodes free, and the llama is set down right under
      // it.
      for (int x = -8; x <= 14; ++x)
        for (int z = -4; z <= 24; ++z)
          for (int y = 11; y <= 14; ++y) set_node({x, y, z}, {"kyr_core:stone"});
      Mob& llama = meadow.put("mobs_yrm:llama");
      for (const char* held : {"kyr_farming:wheat_item", ""}) meadow.click(llama, {held});
      CHECK(llama.driver == meadow.anna.player());
      meadow.anna.wait(3, 0.1);
      SAME(meadow.anna.player().health(), 20);
      // The eyes are what counts here: the node in which they are must not be a solid one,
      // although the seat on a llama is high.
      CHECK(!def_at(node_at(meadow.anna.player().eye_pos())).walkable);
    }};

const Test swum{
    "a ride leads through a wide water, round what stands in it", [] {
      Meadow meadow;
      for (const int z : {20, 40, 60, 80}) force_node({3, 9, z});
      for (int x = -8; x <= 14; ++x)
        for (int z = 8; z <= 76; ++z)
          for (int y = 6; y <= 10; ++y) {
            // Two piers cross the water and rise two nodes above it. The one at z 30 leaves only x
            // -8 to -4 open and the one at z 50 only x 10 to 14, so the way has to cross from one
            // side to the other between them.
            const bool is_pier = (z == 30 && x > -4) || (z == 50 && x < 10);
            if (y <= 8 || is_pier) set_node({x, y, z}, {is_pier ? "kyr_core:cobble" : "kyr_core:water_source"});
          }
      Mob& horse = meadow.put("mobs_yrm:horse");
      for (const char* worn : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) meadow.click(horse, {worn});
      CHECK(horse.driver == meadow.anna.player());
      CHECK(!contains(meadow.anna.line("walk 3 80"), " left"));
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
