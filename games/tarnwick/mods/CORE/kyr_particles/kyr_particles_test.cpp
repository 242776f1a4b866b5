/*
 * Starts a game for each detail setting and checks which spawners are made and that deleting them
 * reports truly.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_particles/kyr_particles.h"

namespace tarnwick::kyr_particles {
namespace {

const Test detail{
    "particles of nodes show by the level of detail, and go with their node", [] {
      struct Row {
        const char* setting;
        bool medium, high;
      };
      // An empty word and the unknown "full" both rank 0, so neither shows anything.
      for (const Row& row :
          {Row{"", false, false}, Row{"medium", true, false}, Row{"high", true, true}, Row{"full", false, false}}) {
        Game game(GameOptions{
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"kyr_node_particles", row.setting}},
            .pass_errors_on = true,
        });
        const Pos torch{0, 9, 0}, other{3, 9, 0};
        SAME(add_node_particlespawner(torch, {}, "medium").has_value(), row.medium);
        SAME(delete_node_particlespawners(torch), row.medium);
        // Smoke needs "high", so at "medium" there is nothing to delete.
        for (const Pos pos : {torch, other}) spawn_smoke(pos, "torch", {.amount = 18});
        // Deleting at one node must leave the other's spawners, and a second deletion finds none.
        CHECK(delete_node_particlespawners(other) == row.high && delete_node_particlespawners(torch) == row.high &&
              !delete_node_particlespawners(torch));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_particles
