// What one walks on, falls onto and stands in.
#include "testing/meadow.h"

namespace tarnwick::kyr_playerplus {
namespace {

// Plays through small scenes in a running game and checks where a player, a dropped item or a cow
// ends up, or how much health is left. Most scenes take place on a meadow with the player anna: a
// test sets the nodes, puts her in position, lets game time pass with wait and then reads her
// state. Health, keys and nodes last from one round of a loop to the next, so the rounds set them
// anew or clear them away. Where many cases share a loop, the compared text carries the node
// names, so a failure tells which case it was.
const Test landings{
    "what is soft catches a fall wherever on it one lands, and so does water that is one node deep", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // The pit is one node below meadow.at and the ground under it is two below, so what is put
      // into the pit is the first thing met in a fall.
      const Pos under = meadow.at - Pos{0, 2, 0}, pit = under.above();
      const auto fall = [&](Name ground, Name over, double beside) {
        set_node(under, {ground});
        set_node(pit, {over});
        anna.player().set_health(20);
        // The drop is 15.5 nodes from the middle of the pit, and beside moves the landing point
        // off the centre of the node along both x and z.
        anna.go(Vec(pit) + Vec{beside, 15.5, beside}).wait(2);
        // Soft means that fewer than 4 of the 20 health points were lost.
        return anna.player().health() > 16;
      };
      struct Row {
        Name ground, over;
      };
      for (const double beside : {0.25, -0.25}) {
        // Dirt over stone must hurt. Without this control the soft rows would also pass if falls
        // did no damage at all.
        CHECK(!fall("kyr_core:stone", "kyr_core:dirt", beside));
        for (const Row& row :
            {Row{"kyr_core:stone", "kyr_core:slimeblock"}, Row{"kyr_core:stone", "kyr_farming:hay_block"},
                Row{"kyr_core:stone", "kyr_core:water_source"}, Row{"kyr_core:grass_path", "kyr_core:water_source"},
                Row{"kyr_nether:soul_sand", "kyr_core:water_source"}})
          SAME(cat(row.over, " over ", row.ground, fall(row.ground, row.over, beside) ? " is soft" : " is hard"),
              cat(row.over, " over ", row.ground, " is soft"));
      }
    }};

const Test harm{
    "lava burns as much on ground that is lower than its node", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos under = meadow.at - Pos{0, 2, 0}, pit = under.above();
      for (const Name ground : {"kyr_core:dirt", "kyr_nether:soul_sand", "kyr_mud:mud", "kyr_farming:soil_wet",
               "kyr_core:grass_path", "kyr_stairs:slab_stone"}) {
        set_node(under, {ground});
        set_node(pit, {"kyr_core:lava_source"});
        // Health is filled up for each ground, so the damage of one round does not count in the
        // next.
        anna.player().set_health(20);
        // Half a node below the middle of the pit is its lower edge, so she starts at the very
        // bottom of the lava. On ground lower than a full node her feet can sink beneath that
        // edge, which is the case tested here.
        anna.go(Vec(pit) - Vec{0, 0.5, 0}).wait(2);
        // More than 14 of the 20 points must be gone after two seconds.
        CHECK(anna.player().health() < 6);
        // Water takes the place of the lava for a second before the ground is changed for the next
        // round.
        set_node(pit, {"kyr_core:water_source"});
        anna.wait(1);
      }
    }};

const Test growing{
    "who lays more onto the slab or the snow that they stand on stands on top of it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // Eight nodes up, the stone set below is what carries the slab or the snow.
      const Pos at = meadow.at + Pos{0, 8, 0};
      for (const Name item : {"kyr_stairs:slab_stone", "kyr_core:snow"}) {
        set_node(at.below(), {"kyr_core:stone"});
        set_node(at, {item});
        anna.go(Vec(at) + Vec{0.3, 0, 0.3}).holds(cat(item, " 9")).wait(0.5);
        // The height is read after half a second of settling, so the later comparison measures the
        // placing and not the end of her drop onto the node.
        const double before = anna.player().pos().y;
        // The upper face of the node she stands on is aimed at, so the new layer goes where her
        // feet are.
        anna.aim(at, {0, 1, 0}).place();
        anna.wait(1);
        CHECK(anna.player().pos().y > before);
        remove_node(at.below());
        anna.wait(1);
      }
    }};

const Test low_steps{
    "from a path or a field one steps onto what lies on the next block, but not over a fence", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, next = at + Pos{0, 0, 1};
      struct Row {
        Name ground, ahead;
      };
      std::string stuck;
      for (const Row& row :
          {Row{"kyr_core:grass_path", "kyr_minecarts:rail_v2"}, Row{"kyr_core:grass_path", "kyr_stairs:slab_wood"},
              Row{"kyr_farming:soil_wet", "kyr_wool:red_carpet"}, Row{"kyr_core:grass_path", "kyr_fences:fence"}}) {
        set_node(at.below(), {row.ground});
        set_node(next, {row.ahead});
        anna.go(Vec(at)).turn(0, 0).wait(0.3);
        // Half a second of walking towards +z has to bring her at least to the middle of the next
        // node, or the row counts as stuck.
        anna.keys({Key::up}).wait(0.5);
        anna.keys({});
        if (anna.player().pos().z < next.z) stuck += cat(" ", row.ahead);
        remove_node(next);
      }
      // One comparison covers both sides: a carpet, rail or slab that stops her adds its name, and
      // a fence that lets her over leaves its name out.
      SAME(stuck, " kyr_fences:fence");
    }};

const Test stairs{
    "no staircase hurts who runs down it, at any length of the steps", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(0, 0);
      constexpr int top = 32;
      set_node({0, top, 0}, {"kyr_core:stone"});
      // The steps go down one node for each node forward: z = 1 lies at height 32, level with the
      // stone, and the last one, z = 23, at height 10.
      for (int z = 1; z < top - 8; ++z) set_node({0, top + 1 - z, z}, {"kyr_stairs:stair_cobble", 2});
      anna.say("/effect swiftness 100 2");
      for (const double step : {0.05, 0.1, 0.2}) {
        // She starts on top of the stone and runs with swiftness for 4.4 seconds, while step sets
        // how finely that time is cut up.
        anna.go({0, top + 0.5, 0}).turn(0, 0).keys({Key::up, Key::aux1}).wait(4.4, step);
        // Full health and a height of 8.5 together show that she reached the ground below the
        // stairs and took no damage on the way.
        SAME(cat(anna.player().health(), " ", anna.player().pos().y), "20 8.5");
      }
      // Who sneaks gets down a stair, but not off a whole node.
      anna.keys({Key::sneak, Key::up}).go({0, top + 0.5, 0}).wait(3);
      // With top at 32 she must be between 27 and 31: lower than the stone, so she did go down,
      // but still high up on the stairs.
      CHECK(anna.player().pos().y < top - 1 && anna.player().pos().y > top - 5);
    }};

const Test bouncing{
    "who holds the jump key on slime bounces as high as others", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at.below(), {"kyr_core:slimeblock"});
      const auto second_height = [&](std::initializer_list<Key> keys) {
        anna.keys(keys).go(Vec(meadow.at) + Vec{0, 11.5, 0});
        double highest = 0;
        // Samples are taken every 0.1 seconds, 80 at most, so a player who stops bouncing ends the
        // loop after 8 seconds.
        for (int i = 0, bounces = 0; i < 80 && bounces < 3; ++i) {
          const double speed = anna.player().velocity().y;
          anna.wait(0.1);
          // A bounce is a change from falling to rising between two samples. Heights count from
          // the second bounce to the third, which leaves out the first drop from 11.5 nodes.
          if (speed < 0 && anna.player().velocity().y > 0) ++bounces;
          if (bounces == 2) highest = std::max(highest, anna.player().pos().y - meadow.at.y);
        }
        return highest;
      };
      CHECK(std::abs(second_height({}) - second_height({Key::jump})) < 1);
    }};

const Test held_up{
    "cobwebs hold up what flies through them, and slime throws back what falls onto it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const auto thrown = [&](Name through) {
        // The curtain is three nodes wide, four high and two deep, and stands one node in front of
        // the thrower. Air clears it for the throw that serves as the measure.
        meadow.cover(meadow.at + Pos{-1, 0, -6}, meadow.at + Pos{1, 3, -5}, through);
        anna.go(Vec(meadow.at) + Vec{0, -0.5, -7}).turn(0, 0).holds("kyr_core:diamond").drop();
        anna.wait(0.9);
        for (Object object : all_entities())
          if (object.is("__builtin:item")) {
            const double far = distance(object.pos(), anna.player().pos());
            // The item is removed once measured, or the search after the next throw could find
            // this one instead.
            object.remove();
            return far;
          }
        return 0.0;
      };
      const double free = thrown("air"), held = thrown("kyr_core:cobweb");
      CHECK(held < free - 1);

      set_node(meadow.at.below(), {"kyr_core:slimeblock"});
      const Object cow = add_entity(Vec(meadow.at) + Vec{0, 6, 0}, "mobs_yrm:cow");
      double highest = 0;
      for (int i = 0; i < 30; ++i) {
        const bool rose = cow.velocity().y > 0;
        anna.wait(0.1);
        // Heights count just while the cow was rising before the wait, so the 6 nodes from which
        // it is dropped do not pass for a bounce.
        if (rose) highest = std::max(highest, cow.pos().y - meadow.at.y);
      }
      CHECK(highest > 2 && highest < 6);
    }};

}  // namespace
}  // namespace tarnwick::kyr_playerplus
