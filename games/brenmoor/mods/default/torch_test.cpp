/*
 * Checks torches as a player meets them: which node and byte each side of a block gives, that the
 * item stays the same, how a clicked bookshelf or a lost support matters, and what water and lava
 * do. Both tests work at the same spot in a Meadow of their own, and clear it between rounds,
 * since leftovers would spoil the next one.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

const Test placing{
    "a torch stands, leans or hangs where it is held, and is one item", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Two above the ground spot, so that there is air under it for the hanging torch.
      const Pos block = at.above(2);
      set_node(block, {"default:stone"});
      struct Row {
        Pos face;
        Name node;
        int byte;
      } rows[] = {
          {{0, 1, 0}, "default:torch", 1},
          {{0, -1, 0}, "default:torch_ceiling", 0},
          {{1, 0, 0}, "default:torch_wall", 3},
          {{0, 0, 1}, "default:torch_wall", 5},
      };
      anna.holds("default:torch 9");
      for (const Row& row : rows) {
        anna.go(at + Pos{2, 0, 2}).aim(block, row.face).place();
        const Node torch = get_node(block + row.face);
        SAME(cat(torch.name, " ", int(torch.byte)), cat(row.node, " ", row.byte));
        // Frees the place and brings the torch back, which is why there are still 9 after four
        // rounds.
        anna.aim(block + row.face).dig();
      }
      SAME(anna.player().wielded().to_text(), "default:torch 9");

      set_node(block, {"default:bookshelf"});
      anna.aim(block, {1, 0, 0}).place();
      SAME(node_name(block + Pos{1, 0, 0}), "air");
      anna.close();
      // The same click as before, but sneaking skips the bookshelf's own answer, so the torch is
      // placed.
      anna.keys({Key::sneak}).aim(block, {1, 0, 0}).place();
      SAME(node_name(block + Pos{1, 0, 0}), "default:torch_wall");
      remove_node(block);
      // Removing the node directly does not look at its neighbours; this makes the torch notice
      // that its support is gone.
      check_falling_around(block);
      SAME(meadow.lying("default:torch"), 1);
    }};

const Test flood{
    "liquids wash torches away, and water hisses", [] {
      Meadow meadow;
      for (const char* liquid : {"water", "lava"}) {
        set_node(at, {"default:torch", 1});
        // Read and thrown away, so that earlier sounds are not counted below.
        meadow.anna.heard();
        set_node(at + Pos{1, 0, 0}, {cat("default:", liquid, "_source")});
        meadow.anna.wait(5);
        SAME(node_name(at), cat("default:", liquid, "_flowing"));
        int hisses = 0;
        for (const std::string& line : meadow.anna.heard()) hisses += contains(line, "default_cool_lava");
        SAME(hisses, int{liquid == std::string_view("water")});
        set_node(at + Pos{1, 0, 0}, {"air"});
        set_node(at, {"air"});
        // With the source gone, the flow gets time to dry up before the next liquid.
        meadow.anna.wait(20);
      }
    }};

}  // namespace
}  // namespace brenmoor::default_
