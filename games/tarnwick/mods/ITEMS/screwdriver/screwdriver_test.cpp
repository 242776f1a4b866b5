/*
 * Runs the tool against real nodes, row by row, and compares the resulting byte together with the
 * wear, so that a refused turn must show up in both. A last case makes every place protected and
 * expects that neither changes.
 */
#include "testing/meadow.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::screwdriver {
namespace {

const Test turning{
    "the tool turns what may be turned, wears only then, and spares protected nodes", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      struct Row {
        Node node;
        int mode, byte;
        bool worn;
      };
      for (const Row& row : {Row{{"kyr_stairs:stair_wood", 1}, ROTATE_FACE, 2, true},
               Row{{"kyr_stairs:stair_wood", 1}, ROTATE_AXIS, 23, true},
               Row{{"kyr_core:tree", 0}, ROTATE_AXIS, 6, true}, Row{{"kyr_core:tree", 12}, ROTATE_AXIS, 0, true},
               Row{{"kyr_fences:fence_gate", 3}, ROTATE_AXIS, 3, false},
               Row{{"kyr_fences:fence_gate", 3}, ROTATE_FACE, 0, true},
               Row{{"kyr_core:stone", 0}, ROTATE_FACE, 0, false}}) {
        set_node(at, row.node);
        anna.holds("screwdriver:screwdriver").aim(at);
        if (row.mode == ROTATE_FACE) anna.use();
        else anna.place();
        const std::string which = cat(row.node.name, " ", int{row.node.byte}, " ", row.mode, ": ");
        // One turn costs 65535 / 199 = 329, and each row starts with an unworn tool.
        SAME(cat(which, int{get_node(at).byte}, " ", anna.player().wielded().wear),
            cat(which, row.byte, " ", row.worn ? 329 : 0));
      }
      set_node(at, {"kyr_core:tree"});
      is_protected.replace([](Pos, const std::string&) { return true; });
      // Unprotected, this would turn the trunk from 0 to 6.
      anna.holds("screwdriver:screwdriver").place();
      SAME(cat(int{get_node(at).byte}, " ", anna.player().wielded().wear), "0 0");
    }};

}  // namespace
}  // namespace tarnwick::screwdriver
