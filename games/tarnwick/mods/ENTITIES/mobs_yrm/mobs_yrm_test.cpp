/*
 * Plays scenes with the creatures in small worlds and compares what is left: nodes, items,
 * pictures, fields and experience. Most scenes build a World, put creatures near its corner, let a
 * player named anna act on them and wait for game time to pass. Waiting is what lets creatures
 * move, burn or heal, so the lengths of the waits are part of each check. Some scenes also send
 * anna far away and back, or restart the game, to see what a creature keeps when it is loaded
 * again.
 */
#include "kyr_bossbars/kyr_bossbars.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_experience/kyr_experience.h"
#include "mobs_yrm/parts.h"
#include "testing/flat_land.h"
#include "testing/meadow.h"

namespace tarnwick::mobs_yrm {
namespace {

// A flat world with one player. The game is declared before the hand because the hand is built
// from it. The range counts map blocks of 16 nodes around the player; creatures beyond it don't
// move.
struct World {
  Game game;
  Hand anna{game, "anna"};
  explicit World(const char* active_range = "1")
      : game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", active_range}},
            .pass_errors_on = true,
        }) {
    force_node({3, 9, 3});
    anna.go({9, 8.5, 9});
  }
  // Follows the pointer unchecked, so the name has to be a registered mob. The reference is good
  // only while the creature is loaded: after sleep_and_wake, look it up again with only().
  Mob& put(Name mob, Vec pos = {3, 8.5, 3}) { return *kyr_mobs::mob_of(add_entity(pos, mob)); }
  Player player() { return anna.player(); }
  // It is gone from memory while nobody is near.
  void sleep_and_wake() {
    // Almost 300 nodes away the creature is far outside the active range, and three seconds give
    // the game time to unload it.
    anna.go({9, 8.5, 300}).wait(3);
    anna.go({9, 8.5, 9}).wait(0.1);
  }
  // Stands two nodes from the creature at its present place, since it may have walked since the
  // last click.
  void click(Object mob, const ItemStack& with) { anna.go(mob.pos() + Vec{0, 0, 2}).holds(with).aim(mob).place(); }
};

// Null when there is none. With several it gives the last one found, so scenes that use it keep a
// single creature of that name.
Mob* only(Name name) {
  Mob* found = nullptr;
  for (const Object object : all_entities())
    if (object.is(name)) found = kyr_mobs::mob_of(object);
  return found;
}

const Test buckets{
    "a fish that is scooped up comes out of its bucket as it was; a squid stays in the water", [] {
      World world;
      // A pool of three by three nodes, two deep, for the creatures to swim in.
      for (int x = 2; x <= 4; ++x)
        for (int z = 2; z <= 4; ++z)
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
      // Picture and mesh together tell one fish from another, so equal strings mean that the same
      // look came back.
      const auto look = [](const Mob& mob) {
        const Properties& p = mob.object.properties();
        return cat(p.textures[0], p.mesh);
      };
      for (const auto& [name, achievement] :
          {std::pair("axolotl", "kyr:cutestPredator"), std::pair("tropical_fish", "kyr:tacticalFishing")}) {
        const Name mob = cat("mobs_yrm:", name);
        const std::string before = look(world.put(mob, {3, 7.5, 3}));
        world.click(only(mob)->object, {"kyr_buckets:bucket_river_water"});
        CHECK(!only(mob) && has_achievement("anna", achievement));
        const ItemStack bucket = world.player().wielded();
        SAME(bucket.name, cat("kyr_buckets:bucket_", name));
        // Pours the bucket out over the floor of the pool, at the top face of the node below the
        // water.
        world.anna.go({3, 8.5, 5.5}).aim({3, 6, 3}, {0, 1, 0}).place();
        CHECK(only(mob) && look(*only(mob)) == before);
        world.anna.wait(45);
        world.sleep_and_wake();  // who was carried home is still there
        CHECK(only(mob) && look(*only(mob)) == before);
        only(mob)->object.remove();  // or it eats the other
      }
      // A squid can't be scooped up: it stays alive and the bucket still holds its water.
      Mob& squid = world.put("mobs_yrm:squid");
      world.click(squid.object, {"kyr_buckets:bucket_water"});
      CHECK(squid.object && world.player().wielded().name == "kyr_buckets:bucket_water");
    }};

const Test colors{
    "a tropical fish keeps its colours for all its life", [] {
      World world;
      // The look is drawn at random, so the scene checks only its form here, a tinted body under a
      // tinted pattern, and compares the exact string after waking.
      const std::string look = world.put("mobs_yrm:tropical_fish").object.properties().textures[0].str();
      CHECK(look.starts_with("(extra_mobs_tropical_fish_") && look.ends_with(")") &&
            contains(look, ":127)^(extra_mobs_tropical_fish_pattern_"));
      world.sleep_and_wake();
      SAME(only("mobs_yrm:tropical_fish")->object.properties().textures[0], look);
    }};

const Test infested{
    "silverfish infest the stone bricks on which they walk, and no wood", [] {
      // She stands at z 40, two map blocks from the pen, so a range of 1 would leave the
      // silverfish frozen.
      World world("3");
      world.anna.go({8, 8.5, 40});  // they don't see her
      const auto in_pen = [](auto f) {
        for (int x = 2; x <= 6; ++x)
          for (int z = 2; z <= 6; ++z) f(x, z);
      };
      // A ring of walls around the 25 floor nodes keeps the silverfish on the floor under test.
      for (int x = 1; x <= 7; ++x)
        for (int z = 1; z <= 7; ++z)
          if (x == 1 || x == 7 || z == 1 || z == 7) set_node({x, 9, z}, {"kyr_walls:cobble"});
      for (int i = 0; i < 4; ++i) world.put("mobs_yrm:silverfish", {4, 8.5, 4});
      // Lays a new floor, waits and returns the names found there. The set drops repeats and sorts
      // them, so the result doesn't depend on which nodes were infested.
      const auto infested = [&](Name node) {
        in_pen([node](int x, int z) { set_node({x, 8, z}, {node}); });
        world.anna.wait(30);
        std::set<std::string> nodes;
        in_pen([&nodes](int x, int z) { nodes.insert(node_name({x, 8, z}).str()); });
        return join(std::vector<std::string>(nodes.begin(), nodes.end()), " ");
      };
      // Wood comes first because it must stay unchanged, which leaves the four silverfish for the
      // second floor. There both names are expected: some bricks are infested and some are not
      // yet.
      SAME(infested("kyr_core:wood"), "kyr_core:wood");
      SAME(infested("kyr_core:stonebrickmossy"),
          "kyr_core:stonebrickmossy kyr_monster_eggs:monster_egg_stonebrickmossy");
    }};

const Test fireballs{
    "a fireball sets on fire what it hits, and the air before a wall", [] {
      World world;
      // Shoots at a wall and names the node before it and the wall itself. A ball that still
      // exists adds "flies " in front, so the expected strings also demand that it is gone.
      const auto strikes = [&](Name before, Name wall, bool from_dispenser) {
        set_node({3, 10, 3}, {before});
        set_node({3, 10, 4}, {wall});
        Object ball = add_entity({3, 10, 3.6}, "mobs_yrm:blaze_fireball");
        ball.set(kyr_mobs::switch_, true);
        ball.set(_shot_from_dispenser, from_dispenser);
        ball.set_velocity({0, 0, 4});
        world.anna.wait(0.3);
        return cat(ball ? "flies " : "", node_name({3, 10, 3}), " ", node_name({3, 10, 4}));
      };
      constexpr Name stone = "kyr_core:stone", target = "kyr_target:target_off";
      SAME(strikes("air", stone, false), "kyr_fire:fire kyr_core:stone");
      // Fire takes the place of air only; water before the wall stays.
      SAME(strikes("kyr_core:water_source", stone, false), "kyr_core:water_source kyr_core:stone");
      SAME(strikes("air", target, false), "kyr_fire:fire kyr_target:target_off");
      // The same shot switches the target on only when it comes from a dispenser.
      SAME(strikes("air", target, true), "kyr_fire:fire kyr_target:target_on");
      // Starts three nodes from her at 10 nodes a second, so half a second is enough to reach her.
      Object ball = add_entity(world.player().pos() + Vec{0, 1, -3}, "mobs_yrm:blaze_fireball");
      ball.set(kyr_mobs::switch_, true);
      ball.set_velocity({0, 0, 10});
      world.anna.wait(0.5);
      CHECK(kyr_burning::is_burning(world.player()));
    }};

const Test blazes{
    "a blaze burns those who touch it", [] {
      World world;
      const Object blaze = world.put("mobs_yrm:blaze", {3, 9, 3}).object;
      world.anna.go({3, 9, 7}).wait(0.3);  // it has seen her
      // The blaze's reach lies between the two distances: 1.4 nodes away she doesn't burn, 1 node
      // away she does. Its place is read anew each time because it may have moved.
      world.anna.go(blaze.pos() + Vec{0, 0, 1.4}).wait(0.1);
      CHECK(!kyr_burning::is_burning(world.player()));
      world.anna.go(blaze.pos() + Vec{0, 0, 1}).wait(0.1);
      CHECK(kyr_burning::is_burning(world.player()));
    }};

const Test packing{
    "a llama waits for whoever looks into its chest, and its window stays open", [] {
      World world;
      const Object llama = world.put("mobs_yrm:llama").object;
      world.anna.go(llama.pos() + Vec{0, 0, 2}).holds("kyr_chests:chest").aim(llama).place();
      // The chest went onto the llama with the click before, so sneaking now opens the window.
      world.anna.keys({Key::sneak}).aim(llama).place();
      // A minute would be long enough for a llama to wander out of reach if looking into it didn't
      // stop it.
      world.anna.wait(60);
      CHECK(contains(world.anna.line("form"), "Llama"));
    }};

const Test llamas{
    "a llama wears one carpet and one chest, and carries nobody but its owner", [] {
      World world;
      Mob& llama = world.put("mobs_yrm:llama");
      world.anna.go({3, 8.5, 5});
      // Gives the count left in the hand, with " rides" when somebody sits on the llama. "0" after
      // a click with one item thus means that it was used up.
      const auto click = [&](const ItemStack& with) {
        world.anna.holds(with).aim(llama.object).place();
        return cat(world.player().wielded().count, llama.driver ? " rides" : "");
      };
      // Kept from before the chest is put on, because the chest slot must show this same picture
      // later.
      const Text coat = llama.base_texture[2];
      // Nobody owns it yet, so the carpet stays in the hand and she doesn't mount. The wheat after
      // it tames the llama.
      SAME(click({"kyr_wool:red_carpet"}), "1");
      SAME(click({"kyr_farming:wheat_item"}), "0");
      SAME(values(llama.tamed, llama.owner), "true anna");
      llama.health = llama.hp_max;
      SAME(click({"kyr_wool:red_carpet"}), "0");
      // It wears the red one already, so the blue carpet stays in the hand and the click mounts;
      // the empty click after it dismounts.
      SAME(click({"kyr_wool:blue_carpet"}), "1 rides");
      SAME(click({}), "0");
      // Of two chests one goes onto the llama. The next click finds it laden and mounts instead.
      SAME(click({"kyr_chests:chest", 2}), "1");
      SAME(click({"kyr_chests:chest"}), "1 rides");
      world.anna.wait(0.1);
      SAME(llama.max_speed_forward, 4);
      SAME(join(std::vector<std::string>{llama.worn_textures[0].str(), llama.worn_textures[1].str()}, " "),
          cat(coat, " mobs_yrm_llama_decor_red.png"));
      std::string drops;
      for (const MobDrop& drop : llama.drops) drops += values(drop.name, drop.min, drop.max) + "; ";
      SAME(drops, "kyr_mobitems:leather 0 2; kyr_wool:red_carpet 1 1; kyr_chests:chest 1 1; ");

      // The size is random at birth, so it is fixed here: 9 slots divided by 3 give the strength 3
      // in the title.
      llama.object.set(kyr_entity_invs::_inv_size, 9);
      world.anna.keys({Key::sneak});
      click({});
      world.anna.wait(0.2);
      CHECK(contains(world.anna.form(), " - Strength 3"));
      world.anna.keys({}).close();
      world.sleep_and_wake();
      Mob& again = *only("mobs_yrm:llama");
      // Carpet, drops and size have to come back from the stored fields. A size drawn again on
      // waking could differ from 9.
      SAME(values(again.worn_textures[1], again.drops.size(), again.object[kyr_entity_invs::_inv_size].value_or(0)),
          "mobs_yrm_llama_decor_red.png 3 9");

      again.object.remove();
      Mob& young = world.put("mobs_yrm:llama");  // it drops nothing when it dies
      // A young llama takes no chest, so the item must still be in her hand.
      young.child = true;
      world.anna.go({3, 8.5, 5}).holds("kyr_chests:chest").aim(young.object).place();
      SAME(world.player().wielded().name, "kyr_chests:chest");
    }};

const Test packs{
    "what a llama carried falls out once when it dies, also when the world stops meanwhile", [] {
      // The world lives in a folder, so that it outlasts the restart further down.
      const TestFolder folder;
      Game game(flat_land(folder));
      Hand anna(game, "anna");
      anna.go({3, 8.5, 5}).wait(0.2);
      const Mob& llama = *kyr_mobs::mob_of(add_entity({3, 8.5, 3}, "mobs_yrm:llama"));
      const auto click = [&](const ItemStack& with) {
        anna.go(llama.object.pos() + Vec{0, 0, 2}).holds(with).aim(llama.object).place();
        anna.wait(0.1);
      };
      click({"kyr_farming:wheat_item"});
      click({"kyr_chests:chest"});
      anna.keys({Key::sneak});
      click({"kyr_core:diamond", 5});
      // Moves the stack from her first slot into the llama's own inventory, which is found by the
      // id stored on the llama.
      anna.move("main", 1, cat("detached:", *llama.object[kyr_entity_invs::_inv_id], ":main"), 1);
      anna.keys({}).close();
      // Saves while the diamonds are still inside, so that an older state exists from which they
      // could come back a second time.
      game.save();
      // Adds up the stacks that lie on the ground, so one heap of five diamonds counts as 5.
      const auto lying = [](Name item) {
        int count = 0;
        for (const Object object : all_entities())
          if (const std::string* text = object[item_entity::itemstring]; text && ItemStack(*text).name == item)
            count += ItemStack(*text).count;
        return count;
      };
      kyr_mobs::mob_of(llama.object)->health = 1;
      anna.go({3, 8.5, 9})
          .go(llama.object.pos() + Vec{0, 0, 2})
          .holds({"kyr_tools:sword_iron"})
          .aim(llama.object)
          .hit();
      // Stops right after the blow, before another wait can let the death run its course.
      anna.restart();
      anna.join("anna");
      anna.go({12, 8.5, 12}).wait(0.5);
      // No llama, five diamonds and one chest: nothing is lost, and nothing is doubled by the
      // restart.
      SAME(
          values(only("mobs_yrm:llama") != nullptr, lying("kyr_core:diamond"), lying("kyr_chests:chest")), "false 5 1");
    }};

const Test young_llamas{
    "two llamas have one young one, without what its parents wear", [] {
      World world;
      Mob &mother = world.put("mobs_yrm:llama"), &father = world.put("mobs_yrm:llama", {5, 8.5, 3});
      // Sets by hand what feeding would do, and keeps the parents from walking apart before the
      // young one is born.
      for (Mob* parent : {&mother, &father}) {
        parent->tamed = true;
        parent->owner = "anna";
        parent->horny = true;
        parent->walk_chance = 0;
      }
      world.anna.wait(8);
      int young = 0;
      for (const Object object : all_entities())
        if (const Mob* mob = kyr_mobs::mob_of(object); mob && mob->child) {
          ++young;
          SAME(values(mob->tamed, mob->owner, mob->worn_textures[1]), "true anna blank.png");
        }
      // Both parents are ready, yet the pair must have one young llama and not one for each of
      // them.
      SAME(young, 1);
    }};

const Test crossbows{
    "a pillager draws its crossbow again after each shot", [] {
      World world;
      const Mob& pillager = world.put("mobs_yrm:pillager");
      world.anna.go({3, 8.5, 13});
      std::string seen;
      // Looks ten times a second for eight seconds, which is long enough for two full rounds of
      // loading and shooting.
      for (int step = 0; step < 80; ++step) {
        world.anna.wait(0.1);
        // The first frame of the running animation tells whether the bow is being drawn: 61 and
        // 151 are the starts that count as drawn.
        const double picture = pillager.object.animation().first;
        const std::string look = cat(contains(pillager.worn_textures[1].str(), "crossbow_0") ? "empty" : "loaded",
            picture == 61 || picture == 151 ? " drawn, " : ", ");
        // Adds a look only when it differs from the last one, so the string lists changes and not
        // single steps. The second condition covers the very first look, which has no comma before
        // it.
        if (!seen.ends_with(", " + look) && seen != look) seen += look;
      }
      SAME(seen, "loaded, empty drawn, loaded drawn, loaded, empty drawn, loaded drawn, ");
    }};

const Test eggs{
    "the first dragon leaves an egg, which lies on the pillar of the open portal", [] {
      World world;
      constexpr Pos portal{3, 8, 3};
      Mob& dragon = world.put("mobs_yrm:enderdragon", {3, 16, 3});
      // A dragon put here by hand knows no portal and isn't the first one, so both fields are set
      // before it dies.
      dragon.object.set(_portal_pos, Vec(portal));
      dragon.object.set(_initial, true);
      // With one point of health left a single blow kills it.
      dragon.health = 1;
      world.anna.go(dragon.object.pos() + Vec{0, 1, -2.5}).holds({"kyr_tools:sword_diamond"}).aim(dragon.object).hit();
      world.anna.wait(1);
      // The egg is expected five nodes above the portal's position, and an open portal node one
      // above it and one to the side.
      SAME(cat(node_name(portal.above(5)), " ", node_name(portal.above() + Pos{1, 0, 0})),
          "kyr_end:dragon_egg kyr_portals:portal_end");
    }};

const Test dragons{
    "a dragon heals at a crystal, stays near its portal, and opens it when it dies", [] {
      // The dragon is later moved to y 80 while she sits at y -5. That is six map blocks apart, so
      // a smaller range would stop it.
      World world("6");
      Hand& anna = world.anna;
      constexpr Pos portal{3, 8, 3}, cave{12, -5, 12};
      set_node(cave, {"air"});
      set_node(cave.above(), {"air"});
      anna.go(Vec(cave) - Vec{0, 0.5, 0});  // where no dragon sees her
      const auto meet_dragon = [&](bool is_first) -> Mob& {
        Mob& dragon = world.put("mobs_yrm:enderdragon", {3, 20, 3});
        dragon.object.set(_initial, is_first);
        return dragon;
      };
      // Gives the experience and whether a portal opened nearby. It adds what still lies about to
      // what she has already picked up, then sets hers to 0 so that the next kill counts alone.
      const auto kill = [&](Mob& dragon) {
        dragon.health = 1;
        anna.go(dragon.object.pos() + Vec{0, 1, -2.5}).holds({"kyr_tools:sword_diamond"}).aim(dragon.object).hit();
        anna.wait(1);
        const int xp = kyr_core::take_experience() + kyr_experience::get_xp(anna.player());
        kyr_experience::set_xp(anna.player(), 0);
        return cat(xp, " ", count_nodes(portal - Pos{4, 4, 4}, portal + Pos{4, 4, 4}, {"kyr_portals:portal_end"}) > 0);
      };
      // A later dragon gives 500 and opens nothing; the first one, below, gives 12000 and opens
      // the portal.
      SAME(kill(meet_dragon(false)), "500 false");

      Mob& dragon = meet_dragon(true);
      dragon.object.set(Field<std::string>{"_portal_pos"}, "(3,8,3)");  // as old worlds have it
      dragon.health = 100;
      anna.go(Vec(cave) - Vec{0, 0.5, 0}).wait(1);
      // Without a crystal there is no healing. With one, 12 seconds must bring 20 to 24 points,
      // about 2 a second.
      SAME(dragon.health, 100);
      add_entity({3, 12, 3}, "kyr_end:crystal");
      anna.wait(12);
      CHECK(dragon.health >= 120 && dragon.health <= 124);
      // This is 72 nodes above the portal. After 16 seconds it has to be less than 80 away, so it
      // can't have flown off.
      dragon.object.set_pos({3, 80, 3});
      anna.wait(16);
      CHECK(distance(dragon.object.pos(), Vec(portal)) < 80);
      SAME(kill(dragon), "12000 true");
      CHECK(has_achievement("anna", "kyr:freeTheEnd"));
    }};

const Test withers{
    "each wither counts itself for its dimension in every step", [] {
      World world;
      world.put("mobs_yrm:wither", {3, 12, 3});
      world.put("mobs_yrm:wither", {3, 12, 6});
      // Set to 0 only after both withers stand there, so that the short wait below counts each of
      // them once.
      wither_counts() = {};
      world.anna.wait(0.1);
      SAME(values(wither_counts().wither_count_overworld, wither_counts().wither_count_nether), "2 0");
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
