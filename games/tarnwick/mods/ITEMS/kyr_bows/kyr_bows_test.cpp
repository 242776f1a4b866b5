/*
 * Plays out shots in small game worlds and checks what they leave behind: speed, damage, wear,
 * ammunition left, health. Tests that need an archer before a target build a Range, let its hand
 * draw a weapon, let time pass and then look at the entities and at the player's stacks. Others
 * set up a bare Meadow or a Game of their own. Each test starts from a new world, but within one
 * test arrows, creatures and stacks stay until they are removed or set anew, so the order of shots
 * and clean-ups matters.
 */
#include "kyr_bows/kyr_bows.h"
#include "kyr_burning/kyr_burning.h"
#include "testing/meadow.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_shields/kyr_shields.h"
#include "kyr_util/kyr_util.h"
#include "wex_fireworks/wex_fireworks.h"

namespace tarnwick::kyr_bows {
namespace {

// A lane along z: anna stands at z -6 and looks at a wooden wall 12 nodes ahead, which catches
// arrows. Her ten arrows lie in slot 5, clear of slots 1 and 2, which tests use for weapons. The
// tests work out distances and counts from these places.
struct Range : kyr_core::Meadow {
  Range() {
    cover(at + Pos{-2, 0, 6}, at + Pos{2, 4, 6}, "kyr_core:wood");
    anna.go(Vec(at) + Vec{0, -0.5, -6}).turn(0, 0);
    anna.player().inventory().set("main", 5, "kyr_bows:arrow 10");
  }
  // A click comes first, then the key is held for `seconds` in steps of 0.05 s. The step after
  // letting go gives the game time to notice the release; without it flying() would look too
  // early.
  void draw(double seconds) {
    anna.aim_at_nothing().place();
    anna.keys({Key::place});
    wait(seconds, 0.05);
    anna.keys({});
    wait(0.05, 0.05);
  }
  // The first plain arrow found, a stuck one included, or an empty Object when there is none. A
  // test that shoots again must remove the earlier arrow first, or it may be handed that one.
  Object flying() {
    for (const Object object : all_entities())
      if (object.is("kyr_bows:arrow_entity")) return object;
    return {};
  }
};

const Test bow{
    "the longer a bow is drawn the faster its arrow; it sticks, and can be taken back", [] {
      Range range;
      Hand& anna = range.anna;
      anna.slot(1).holds("kyr_bows:bow");
      range.draw(0.3);
      CHECK(range.flying() && length(range.flying().velocity()) < 30);
      // Refilled to ten, and the slow arrow removed below, so that the count of 9 and the arrow
      // found after the next draw belong to the second shot alone.
      anna.player().inventory().set("main", 5, "kyr_bows:arrow 10");
      range.flying().remove();
      range.draw(0.6);
      Object arrow = range.flying();
      CHECK(arrow && length(arrow.velocity()) > 35 && *arrow[_damage] >= 9);
      SAME(anna.player().inventory().at("main", 5).count, 9);
      CHECK(anna.player().wielded().wear > 0);
      range.wait(2, 0.05);
      CHECK(arrow[wex_projectile::_stuck]);
      // She steps to the stuck arrow. Within 0.2 s it must be gone from the world and back in her
      // stack: 9 + 1 = 10.
      anna.go(arrow.pos() - Vec{0, 0.5, 0.5});
      range.wait(0.2, 0.05);
      CHECK(!arrow);
      SAME(anna.player().inventory().at("main", 5).count, 10);
    }};

const Test hits{
    "arrows hurt whom they hit, and none comes from an empty quiver", [] {
      Range range;
      Hand& anna = range.anna;
      Object ben = anna.join("ben");
      // After join the hand steers ben, so this moves him to z -1, and as("anna") returns to her.
      // The shot then starts at z -5, between the two.
      anna.go(Vec(range.at) + Vec{0, -0.5, -1}).as("anna");
      range.wait(0.5);
      shoot_arrow({
          .arrow_item = "kyr_bows:arrow",
          .pos = ben.pos() + Vec{0, 1, -4},
          .dir = {0, 0, 1},
          .shooter = anna.player(),
          .power = 20,
          .damage = 6,
      });
      range.wait(0.5, 0.05);
      SAME(ben.health(), 14);
      // The arrow hangs on ben as his child, so flying() still finds it. It has to be removed
      // before the empty quiver is tried.
      CHECK(range.flying().parent() == ben);
      range.flying().remove();
      anna.player().inventory().set("main", 5, {});
      anna.slot(1).holds("kyr_bows:bow");
      range.draw(0.6);
      CHECK(!range.flying() && !anna.player().wielded().wear);
    }};

const Test clicks{
    "who opens a chest or tells a wolf to sit neither shoots an arrow nor throws their spear", [] {
      for (const Name weapon : {Name("kyr_bows:bow"), Name("wex_weaponry:spear_iron")}) {
        Range range;
        Hand& anna = range.anna;
        anna.go(Vec(range.at) + Vec{0, -0.5, -2}).holds("mobs_yrm:wolf").aim(range.at.below(), {0, 1, 0}).place();
        // The wolf was placed last, so it is taken from the end of the list.
        const Object wolf = all_entities().back();
        const double unhurt = *wolf[health];
        anna.holds(weapon).aim(wolf).place();
        range.wait(0.3, 0.1);
        set_node(range.at + Pos{2, 0, -2}, {"kyr_chests:chest_small"});
        anna.aim(range.at + Pos{2, 0, -2}).place();
        anna.close();
        range.wait(0.3, 0.1);
        // One text serves both weapons: a thrown spear would leave the hand without a name, a shot
        // arrow would leave 9 instead of 10.
        SAME(cat(anna.player().wielded().name, " ", anna.player().inventory().at("main", 5).count), cat(weapon, " 10"));
        SAME(*wolf[health], unhurt);
      }
    }};

const Test in_the_open{
    "bows and spears are drawn, shields raised and food eaten before what a click changes only with other things", [] {
      Range range;
      Hand& anna = range.anna;
      const Pos before = range.at + Pos{0, 1, -4};
      // Tries bow, spear, shield and food in turn on a node two ahead of anna, and returns the
      // node's name with those that worked. The words come in this fixed order, so the expected
      // text must keep it. A spent arrow tells of the bow, an empty hand of the spear and the
      // food.
      const auto uses = [&](Name node) {
        set_node(before, {node});
        anna.player().inventory().set("main", 5, "kyr_bows:arrow 10");
        anna.slot(1).holds("kyr_bows:bow").aim(before).place(0.7);
        anna.wait(0.2);
        std::string used = anna.player().inventory().at("main", 5).count == 9 ? "bow " : "";
        anna.holds("wex_weaponry:spear_iron").aim(before).place(0.7);
        if (anna.player().wielded().empty()) used += "spear ";
        anna.holds("kyr_shields:shield").aim(before).keys({Key::place}).wait(0.4);
        if (kyr_shields::is_blocking(anna.player())) used += "shield ";
        anna.keys({}).wait(0.4);
        kyr_hunger::set_hunger(anna.player(), 10);
        anna.holds("kyr_mobitems:cooked_beef").aim(before).place(2);
        if (anna.player().wielded().empty()) used += "food ";
        anna.close();
        // Arrows and spears from this node must not be in the way at the next one.
        for (Object object : all_entities()) object.remove();
        return cat(node, ": ", used);
      };
      for (const char* node : {"kyr_crimson:twisting_vines", "kyr_crimson:weeping_vines", "kyr_composters:composter",
               "kyr_beehives:bee_nest_5", "kyr_cauldrons:cauldron_3", "kyr_farming:sweet_berry_bush_0",
               "kyr_flowerpots:flower_pot", "kyr_compass:lodestone", "kyr_armor_stand:armor_stand",
               "kyr_jukebox:jukebox", "kyr_beds:respawn_anchor"})
        SAME(uses(node), cat(node, ": bow spear shield food "));
      // A chest takes the click for itself, so none of the four is used and nothing follows the
      // colon.
      SAME(uses("kyr_chests:chest_small"), "kyr_chests:chest_small: ");
    }};

const Test crossbow{
    "a crossbow stays loaded until the dig key shoots it", [] {
      Range range;
      Hand& anna = range.anna;
      anna.slot(1).holds("kyr_bows:crossbow");
      // Half a second is too short to load, so the name must not change; the 1.2 s below are
      // enough. The arrow leaves the stack at loading, not at the shot.
      range.draw(0.5);
      SAME(anna.player().wielded().name.text(), "kyr_bows:crossbow");
      range.draw(1.2);
      SAME(anna.player().wielded().name.text(), "kyr_bows:crossbow_loaded");
      SAME(anna.player().inventory().at("main", 5).count, 9);
      // Putting the crossbow away for half a second and taking it up again must not unload it.
      anna.slot(2);
      range.wait(0.5);
      anna.slot(1);
      SAME(anna.line("use"), "your Crossbow is no longer loaded");
      CHECK(anna.player().wielded().wear > 0);
      CHECK(length(range.flying().velocity()) > 60);

      anna.holds("kyr_bows:crossbow_enchanted");
      // Loading and shooting must lead from one enchanted item to the other, not back to the plain
      // crossbow.
      SAME(anna.line("place 2"), "in the hand: Crossbow (loaded, enchanted)");
      SAME(anna.line("use"), "in the hand: Crossbow (enchanted)");
    }};

const Test down{
    "who shoots steeply down over an edge doesn't hit their own legs", [] {
      Game game(GameOptions{.game = "tarnwick", .settings = {{"mobs_spawn", "false"}, {"mg_name", "flat"}}});
      Hand anna(game, "anna");
      // A single stone, whose top is at 16 + 0.5 = 16.5, gives an edge on every side. Sneaking
      // lets her walk up to it without falling, and at 82 degrees down the shot passes close by
      // her legs.
      set_node({0, 16, 0}, {"kyr_core:stone"});
      anna.go({0, 16.5, 0});
      for (const char* line : {"give kyr_bows:crossbow", "give \"kyr_bows:arrow 9\"", "turn south", "keys sneak up",
               "wait 3", "keys sneak", "slot crossbow", "place 2", "turn south", "turn down 82", "use", "wait 1"})
        anna.line(line);
      SAME(anna.player().health(), 20.0);
    }};

// Who stands `distance` nodes before the archer is hit by the weapon in his hand; 0.1 s a step, as in play.
std::string shot_at(Range& range, Object who, const std::vector<int>& distances, bool from_crossbow) {
  Hand& anna = range.anna;
  std::string hits;
  for (const int distance : distances) {
    // Every distance starts with full health, so anything below 20 afterwards comes from this one
    // shot.
    who.set_pos(anna.player().pos() + Vec{0, 0, 1.0 * distance});
    who.set_health(20);
    anna.slot(1).holds(from_crossbow ? "kyr_bows:crossbow" : "kyr_bows:bow").aim_at_nothing().place();
    anna.keys({Key::place}).wait(from_crossbow ? 1.2 : 0.7);
    anna.keys({}).wait(0.1);
    // Letting go of the place key has shot the bow already; a crossbow is only loaded by then and
    // needs the dig key.
    if (from_crossbow) anna.keys({Key::dig}).wait(0.1);
    anna.keys({}).wait(0.5);
    if (who.health() < 20) hits += cat(distance, " ");
    for (Object object : all_entities()) object.remove();
  }
  return hits;
}

const Test in_the_way{
    "an arrow hits the first in its way, however near, and nobody behind a wall", [] {
      Range range;
      Hand& anna = range.anna;
      const Object ben = anna.join("ben");
      anna.as("anna");
      // Twelve shots in the open and eight at the wall need 20 arrows, more than the ten a Range
      // starts with.
      anna.player().inventory().set("main", 5, "kyr_bows:arrow 64");
      // At a speed of 40 an arrow covers 4 nodes in a step of 0.1 s, at 68 nearly 7. Looking only
      // at where a step ends would miss the near distances, so this fails unless the whole way is
      // searched.
      for (const bool from_crossbow : {false, true})
        SAME(shot_at(range, ben, {2, 3, 4, 5, 6, 7}, from_crossbow), "2 3 4 5 6 7 ");
      // The wall stands at z -3, 3 nodes before anna. Ben is therefore tried only from 4 nodes on,
      // where he is behind it.
      range.cover(range.at + Pos{-2, 0, -3}, range.at + Pos{2, 3, -3}, "kyr_core:stone");
      for (const bool from_crossbow : {false, true}) SAME(shot_at(range, ben, {4, 5, 6, 7}, from_crossbow), "");
    }};

const Test at_hand{
    "bows, crossbows and spears can be drawn at a creature within reach", [] {
      Range range;
      Hand& anna = range.anna;
      Object cow = add_entity(anna.player().pos() + Vec{0, 0, 2.5}, "mobs_yrm:cow");
      for (const char* weapon : {"kyr_bows:bow", "kyr_bows:crossbow", "wex_weaponry:spear_iron"}) {
        cow.set_pos(anna.player().pos() + Vec{0, 0, 2.5});
        anna.slot(1).holds(weapon).aim(cow).place(1.5);
        anna.wait(0.3);
        // A loaded crossbow counts without a shot. For bow and spear the cow must be dead and gone
        // or have lost health.
        const bool ready =
            anna.player().wielded().name == "kyr_bows:crossbow_loaded" || !cow || kyr_util::get_hp(cow) < 8;
        SAME(values(weapon, ready ? "was drawn" : "wasn't drawn"), values(weapon, "was drawn"));
        // A new cow for the next weapon, so that earlier wounds don't count for it.
        if (cow) cow.remove();
        cow = add_entity(anna.player().pos() + Vec{0, 0, 2.5}, "mobs_yrm:cow");
      }
    }};

const Test passing_by{
    "who draws at a creature that runs past shoots, though it has left their aim by then", [] {
      Range range;
      Hand& anna = range.anna;
      std::string left;
      for (const Name weapon : {Name("kyr_bows:bow"), Name("kyr_bows:crossbow"), Name("wex_weaponry:spear_iron")}) {
        Object horse = add_entity(anna.player().pos() + Vec{0, 0, 2.5}, "mobs_yrm:horse");
        anna.slot(1).holds(weapon).aim(horse);
        // At 14 nodes a second sideways the horse is out of the aim long before the 1.5 s of
        // drawing are over.
        horse.set_velocity({14, 0, 0});
        anna.place(1.5);
        left += values(anna.player().wielded().name, anna.player().inventory().at("main", 5).count, ";");
        horse.remove();
      }
      // The arrows aren't refilled between weapons: the bow takes one (9), loading the crossbow
      // another (8), and the thrown spear leaves an empty name and the same 8.
      SAME(left, "kyr_bows:bow 9 ;kyr_bows:crossbow_loaded 8 ; 8 ;");
    }};

const Test duel{
    "a skeleton that is shot dead from afar counts", [] {
      Range range;
      const Player anna = range.anna.player();
      // The skeleton stands at z -6 + 24 = 18, so the map is loaded that far. It gets a stone
      // floor, and the air cuts a gap into the wooden wall at z 6, which would stop the arrow.
      emerge(range.at - Pos{0, 4, 0}, range.at + Pos{0, 4, 20});
      range.cover(range.at + Pos{-1, -1, 9}, range.at + Pos{1, -1, 20}, "kyr_core:stone");
      range.cover(range.at + Pos{-1, 0, 5}, range.at + Pos{1, 4, 20}, "air");
      Object skeleton = add_entity(anna.pos() + Vec{0, 0, 24}, "mobs_yrm:skeleton");
      skeleton.set_health(1);
      // The object and its mob each hold a health value; with both at 1 a single hit is enough.
      kyr_mobs::mob_of(skeleton)->health = 1;
      shoot_arrow({.arrow_item = "kyr_bows:arrow",
          .pos = anna.pos() + Vec{0, 1.5, 0},
          .dir = {0, 0.07, 1},
          .shooter = anna,
          .power = 40,
          .damage = 9});
      range.wait(1, 0.1);
      CHECK(!skeleton || kyr_util::get_hp(skeleton) <= 0);
      CHECK(has_achievement("anna", "kyr:snipeSkeleton"));
    }};

const Test kindled{
    "an arrow that flies through lava burns, however thin that is", [] {
      Range range;
      // At 4 nodes a step an arrow from 2 nodes away goes from -2 to 2 and never ends a step in
      // the lava, which reaches from -0.5 to 0.5. From 3 and 5 away it leaps over it too; only
      // from 4 away does a step end inside.
      for (const double distance : {2.0, 3.0, 4.0, 5.0}) {
        const Pos lava = range.at + Pos{0, 1, 0};
        set_node(lava, {"kyr_core:lava_source"});
        const Object arrow =
            shoot_arrow({.arrow_item = "kyr_bows:arrow", .pos = Vec(lava) + Vec{0, 0.3, -distance}, .power = 40});
        range.wait(0.2, 0.1);
        CHECK(kyr_burning::is_burning(arrow));
        Object(arrow).remove();
        remove_node(lava);
      }
    }};

const Test piercing{
    "an arrow with Piercing passes through as many as its level", [] {
      Range range;
      const ItemStack crossbow = kyr_enchanting::enchant("kyr_bows:crossbow", "piercing", 2);
      std::vector<Object> herd;
      // The cows stand at z -2, 0, 2 and 4, all in the line of the arrow that starts at z -5. With
      // level 2 it passes through two and ends in the third, hence "xxx-".
      for (int i = 0; i < 4; ++i)
        herd.push_back(add_entity(Vec(range.at) + Vec{0, -0.5, -2.0 + 2 * i}, "mobs_yrm:cow"));
      shoot_arrow_crossbow({
          .arrow_item = "kyr_bows:arrow",
          .pos = Vec(range.at) + Vec{0, 0.3, -5},
          .damage = 2,
          .bow = crossbow,
      });
      range.wait(0.5, 0.1);
      std::string hurt;
      for (const Object cow : herd) hurt += *cow[health] < 10 ? "x" : "-";
      SAME(hurt, "xxx-");
    }};

const Test lasting{
    "a bow lasts for 385 shots", [] {
      Range range;
      Hand& anna = range.anna;
      ItemStack bow("kyr_bows:bow");
      // Worn by 383 of 385 uses, the bow has two left: it must outlive the first shot and break
      // with the second.
      bow.wear_by_uses(385, 383);
      anna.slot(1).holds(bow);
      range.draw(0.2);
      CHECK(!anna.player().wielded().empty());
      range.draw(0.2);
      CHECK(anna.player().wielded().empty());
    }};

const Test under_water{
    "who aims at something far away under water hits it", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      // A stone trough filled with water. Anna stands at its end at z -14, so the goals 8, 16 and
      // 24 nodes away lie at z -6, 2 and 10, the last just before the far wall.
      meadow.cover(at + Pos{-2, -1, -15}, at + Pos{2, 4, 11}, "kyr_core:stone");
      meadow.cover(at + Pos{-1, 0, -14}, at + Pos{1, 4, 10}, "kyr_core:water_source");
      Hand& anna = meadow.anna;
      anna.holds("kyr_bows:bow").give({"kyr_bows:arrow", 9});
      for (const int away : {8, 16, 24}) {
        const Pos goal = at + Pos{0, 1, away - 14};
        set_node(goal, {"kyr_core:wood"});
        anna.go(Vec(at) + Vec{0, -0.5, -14}).keys({Key::sneak});
        anna.line(cat("aim ", goal.x, " ", goal.y, " ", goal.z));
        anna.line("place 1");
        anna.wait(2, 0.1);
        bool hits = false;
        // Arrows of earlier rounds may still be about, but the goals are 8 nodes apart, so only
        // one shot at this goal can be within a node of it.
        for (const Object object : all_entities())
          hits |= object.is("kyr_bows:arrow_entity") && distance(object.pos(), goal) < 1;
        SAME(values(away, hits), values(away, true));
        set_node(goal, {"kyr_core:water_source"});
      }
    }};

const Test recovered{
    "who aimed when the program died walks as fast as ever after coming back", [] {
      // The factors are still there when nobody has taken them away.
      const auto die = [] {
        // Slowing the player as she leaves imitates a crash in the middle of aiming. Joining again
        // must lift both factors, or her speed stays below 1.
        on_leave.add([](Player player) {
          for (const char* slowing : {"kyr_bows:use_bow", "kyr_bows:use_crossbow"})
            set_factor(player, Factor::speed, slowing, 0.3);
        });
      };
      kyr_core::Meadow meadow(die);
      meadow.anna.leave();
      meadow.anna.join("anna");
      SAME(meadow.anna.player().physics().speed, 1);
    }};

const Test fireworks{
    "a firework rocket flies for its time, whichever way it was shot", [] {
      kyr_core::Meadow meadow;
      ItemStack rocket("wex_fireworks:rocket");
      rocket.meta().set("wex_fireworks:duration", 1.5);
      rocket.meta().set("wex_fireworks:force", 10);
      for (const Vec way : {Vec{0, 1, 0}, Vec{1, 0, 0}}) {
        wex_fireworks::shoot_firework(rocket, Vec(meadow.at) + Vec{-6, 3, 0}, way);
        const auto flies = [] {
          return std::ranges::any_of(all_entities(), [](Object o) { return o.is("wex_fireworks:rocket"); });
        };
        // The rocket's 1.5 s lie between the two looks: still there after 1.4 s, gone after 1.7 s.
        meadow.wait(1.4, 0.1);
        CHECK(flies());
        meadow.wait(0.3, 0.1);
        CHECK(!flies());
      }
    }};

const Test rockets{
    "a rocket from a crossbow explodes after a second; one for the eyes only hurts nobody, even after a sleep", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Vec above = Vec(meadow.at) + Vec{0, 2, 0};
      // Lets a rocket go up 3 nodes beside anna and returns the health she has left. At 0.8 s it
      // must still be there, as its fuse is one second.
      const auto left_after = [&](bool harmless, bool sleeps) {
        anna.go(Vec(meadow.at) + Vec{3, -0.5, 0});
        anna.player().set_health(20);
        const Object rocket =
            wex_projectile::create("kyr_bows:rocket_entity", {.pos = above, .dir = Vec{0, 1, 0}, .velocity = 5});
        rocket.set(_harmless, harmless);
        meadow.wait(0.8, 0.1);
        CHECK(rocket);
        if (sleeps) {
          // From 300 nodes away the rocket's surroundings go to sleep and it leaves the world. It
          // comes back with her return, and must still know then that it is harmless.
          anna.go(Vec(meadow.at) + Vec{300, 0, 0});
          meadow.wait(3, 0.1);
          CHECK(!rocket);
          anna.go(Vec(meadow.at) + Vec{3, -0.5, 0});
        }
        meadow.wait(1.5, 0.1);
        return anna.player().health();
      };
      SAME(left_after(true, false), 20);
      SAME(left_after(true, true), 20);
      // The same place without the flag has to hurt, or the two checks above would prove nothing.
      CHECK(left_after(false, false) < 20);
    }};

}  // namespace
}  // namespace tarnwick::kyr_bows
