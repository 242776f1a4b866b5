/*
 * Builds ponds of water or lava in a fresh game, puts creatures into them and lets time pass, then
 * checks where they are or whether anybody was hurt. Each test digs its own pool by overwriting
 * nodes up to y 8, so the ground and the liquid both end at 8.5. A node reaches half a node beyond
 * its centre, which is why the limits are written as shore plus about a half.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

// Two of each kind start in the top layer of a pond 9 nodes wide and 3 deep, where getting out is
// easiest. They are looked at once a second for 20 seconds, so a short trip ashore between two
// looks goes unnoticed.
const Test fish{
    "what swims at the surface of a pond stays in it", [] {
      Game game{"tarnwick"};
      Hand anna{game, "anna"};
      constexpr int shore = 4;
      for (int x = -shore; x <= shore; ++x)
        for (int z = -shore; z <= shore; ++z)
          for (int y = 6; y <= 8; ++y) {
            force_node({x, y, z});
            set_node({x, y, z}, {water});
          }
      anna.go({0, 8.5, 8});

      std::vector<Object> all;
      for (const char* kind : {"cod", "salmon", "tropical_fish", "squid", "axolotl"})
        for (const int x : {-2, 2}) all.push_back(add_entity({double(x), 8, 0}, cat("mobs_yrm:", kind)));
      for (int second = 0; second < 20; ++second) {
        anna.wait(1);
        for (const Object swimmer : all) {
          if (!swimmer) continue;  // axolotls eat fish
          const Vec pos = swimmer.pos();
          // The outermost water nodes are centred at 4 and end at 4.5. The larger of the two
          // distances is what counts, as the pond is square.
          CHECK(std::max(std::abs(pos.x), std::abs(pos.z)) < shore + 0.5);
        }
      }
    }};

const Test floating{
    "land animals swim, and those who live in lava stand in it; none of them dies of it", [] {
      struct Row {
        Name mob, liquid;
      };
      constexpr Name lava = "kyr_core:lava_source";
      for (const Row& row : {Row{"mobs_yrm:cow", water}, Row{"mobs_yrm:horse", water}, Row{"mobs_yrm:villager", water},
               Row{"mobs_yrm:strider", lava}, Row{"mobs_yrm:magma_cube_big", lava},
               Row{"mobs_yrm:zombified_piglin", lava}}) {
        // A new game for each row, so that no liquid, glass or animal is left over from the row
        // before.
        Game game(GameOptions{
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        // The liquid fills y -3 to 8, twelve layers, so an animal that sinks doesn't soon find a
        // floor to stand on.
        constexpr int shore = 5, deep = 12;
        for (int x = -shore; x <= shore; ++x)
          for (int z = -shore; z <= shore; ++z)
            for (int y = 9 - deep; y <= 8; ++y) {
              force_node({x, y, z});
              set_node({x, y, z}, {row.liquid});
            }
        // The glass stands at 6, just outside the liquid, and fills y 9 to 11. Without it an
        // animal could climb out and pass the test on dry land.
        for (int i = -shore - 1; i <= shore + 1; ++i)  // nobody comes ashore
          for (const int edge : {-shore - 1, shore + 1})
            for (const Pos pos : {Pos{i, 9, edge}, Pos{edge, 9, i}})
              for (int y = 0; y < 3; ++y) set_node(pos.above(y), {"kyr_core:glass"});
        anna.go({0, 8.5, 12});
        const Object animal = add_entity({0, 8.5, 0}, row.mob);
        const double unhurt = *animal[health];
        anna.wait(45);
        // An animal that is gone counts as health 0, so its death shows up as a difference instead
        // of reading an empty value. The name in both texts tells which row failed.
        SAME(cat(row.mob, " ", animal[health].value_or(0)), cat(row.mob, " ", unhurt));
      }
    }};

const Test bathers{
    "who is in lava that doesn't hurt it swims ashore, and doesn't stroll into it again", [] {
      for (const char* kind : {"zombified_piglin", "zoglin", "witherskeleton", "magma_cube_small"})
        for (const int deep : {1, 2}) {
          Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}}});
          Hand anna(game, "anna");
          constexpr int shore = 3, wall = 8;
          for (int x = -shore; x <= shore; ++x)
            for (int z = -shore; z <= shore; ++z)
              for (int y = 9 - deep; y <= 8; ++y) {
                force_node({x, y, z});
                set_node({x, y, z}, {"kyr_core:lava_source"});
              }
          // This wall stands at 8, well away from the lava's edge at 3.5, which leaves a strip of
          // ground to stroll on and keeps the bather near the pool.
          for (int i = -wall; i <= wall; ++i)
            for (const Pos pos : {Pos{i, 9, -wall}, {i, 9, wall}, {-wall, 9, i}, {wall, 9, i}})
              for (int y = 0; y < 3; ++y) set_node(pos.above(y), {"kyr_core:glass"});
          kyr_gamemode::set_gamemode(anna.player(), "creative");
          // Puts anna back on her spot outside the wall before each second, so that nothing can
          // shift her for long.
          const auto wait = [&] { anna.go({0, 8.5, 12}).wait(1); };
          wait();
          // Its feet start on the floor of the pool: at 7.5 with one layer of lava, at 6.5 with
          // two.
          const Object bather = add_entity({0, 8.5 - deep, 0}, cat("mobs_yrm:", kind));
          // Both limits lie 0.1 short of the real edges, 8.5 for the ground and 3.5 for the lava,
          // to allow for small deviations in position.
          const auto is_ashore = [&] {
            const Vec pos = bather.pos();
            return pos.y > 8.4 && std::max(std::abs(pos.x), std::abs(pos.z)) > shore + 0.4;
          };
          // It has up to 40 seconds to get out. If it fails, the first look in the loop below
          // already finds it in the lava.
          for (int i = 0; i < 40 && !is_ashore(); ++i) wait();
          wait();
          bool stays = true;
          // One look a second for a minute. A single look that finds it off the shore settles the
          // result, even if it climbs out again.
          for (int i = 0; i < 60; ++i, wait()) stays = stays && is_ashore();
          SAME(cat(kind, " ", deep, stays ? "" : " is in it"), cat(kind, " ", deep));
        }
    }};

// Looks every 0.1 seconds for 20 seconds, and anna is put back at z 8 each time, so she remains a
// steady lure 4.5 nodes from the water's edge.
const Test shores{
    "a guardian stays in its pond, whoever stands on the shore", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr int shore = 3;
      for (int x = -shore; x <= shore; ++x)
        for (int z = -shore; z <= shore; ++z)
          for (int y = 5; y <= 8; ++y) {
            force_node({x, y, z});
            set_node({x, y, z}, {water});
          }
      const Object guardian = add_entity({0, 7, 0}, "mobs_yrm:guardian");
      for (int step = 0; step < 200; ++step) {
        anna.go({0, 8.5, 8}).wait(0.1);
        CHECK(guardian.pos().y < 8.5 && std::abs(guardian.pos().z) < shore + 0.5);
      }
      SAME(anna.player().health(), 20);
    }};

// The water begins at z 1.5, half a node from anna at z 1, while the guardian starts almost 11
// nodes away from her. Only her health is compared, after 40 seconds; natural spawning is off so
// that no other monster spoils the result.
const Test deep_guardian{
    "a guardian swims below the top of the sea, and doesn't strike who stands on the bank", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"mobs_spawn", "false"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      for (int x = -8; x <= 8; ++x)
        for (int z = 2; z <= 18; ++z)
          for (int y = 5; y <= 8; ++y) {
            force_node({x, y, z});
            set_node({x, y, z}, {water});
          }
      anna.go({0, 8.5, 1});
      add_entity({4, 8, 11}, "mobs_yrm:guardian");
      anna.wait(40);
      SAME(anna.player().health(), 20);
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
