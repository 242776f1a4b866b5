/*
 * Runs Buffer against small worlds and looks at the result through the ordinary node functions.
 * The tests cover what a write keeps and replaces, cells that are unknown, and the two ways of
 * treating light. Each registers its own nodes, reads a buffer, changes its arrays in place and
 * writes them back.
 */
#include "engine/world/buffer.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

const Test whole{
    "a buffer holds whole blocks and writes them back without handlers", [] {
      SmallWorld world([] {
        // The write below destroys a chest and puts a wire in its place, so either handler would
        // throw if it were called.
        register_node("a:chest", ItemDef{.on_destruct = [](Pos) { throw std::logic_error("a handler ran"); }});
        register_node("a:wire",
            ItemDef{
                .light_passes = true,
                .sunlight_passes = true,
                .on_construct = [](Pos) { throw std::logic_error("a handler ran"); },
            });
      });
      set_node({3, 2, 1}, {"a:chest", 4});
      meta({3, 2, 1}).set("owner", "anna");
      start_timer({3, 2, 1}, 5);

      Buffer one({3, 2, 1}, {3, 2, 1});
      SAME(one.low(), Pos{0, 0, 0});
      SAME(one.high(), Pos{15, 15, 15});
      const std::size_t at = one.index(3, 2, 1);
      SAME(at, 3 + 2 * 16 + 1 * 256);
      SAME(one.pos_of(at), Pos{3, 2, 1});
      SAME(item_of_id(one.ids[at]).name, "a:chest");
      one.ids[at] = id_of("a:wire");
      one.bytes[at] = 9;
      one.write(false);
      SAME(node_name({3, 2, 1}), "a:wire");
      SAME(int{get_node({3, 2, 1}).byte}, 9);
      SAME(meta({3, 2, 1}).text("owner"), "anna");
      CHECK(timer_at({3, 2, 1}));
      SAME(count_nodes({0, 0, 0}, {9, 9, 9}, {"a:wire"}), 1);
    }};

const Test edge{
    "what lies beyond the generated world reads as \"ignore\" and isn't written", [] {
      SmallWorld world([] { register_node("a:wire", ItemDef{.light_passes = true, .sunlight_passes = true}); });
      // The corners are given in reverse and are put in order by read(). The box grows to x = 16
      // to 47: two blocks, of which only the first is there.
      Buffer box({40, 0, 0}, {20, 0, 0});
      SAME(box.size(), 2 * 4096);
      CHECK(box.ids[box.index(31, 5, 5)] == air_id && box.ids[box.index(32, 5, 5)] == ignore_id);
      std::fill(box.ids.begin(), box.ids.end(), id_of("a:wire"));
      // A single cell of "ignore" inside a loaded block must leave the air that was there, while
      // the cells around it become wire.
      box.ids[box.index(20, 0, 0)] = ignore_id;
      box.write(false);
      SAME(node_name({31, 5, 5}), "a:wire");
      SAME(node_name({20, 0, 0}), "air");
      CHECK(!is_loaded({32, 5, 5}));
    }};

const Test lit{
    "light follows what a buffer writes, unless the buffer brings its own", [] {
      SmallWorld world([] {
        register_node("a:stone", ItemDef{});
        register_node("a:lamp", ItemDef{.light_source = 14});
      });
      const Pos lamp{15, 5, 5};
      Buffer box(lamp, lamp);
      box.ids[box.index(lamp)] = id_of("a:lamp");
      box.ids[box.index({13, 5, 5})] = id_of("a:stone");
      box.write();
      // The lamp gives 14 and each step takes one away: three steps leave 11. The cell lies in the
      // next block, outside the buffer, so light has to cross the border. The shift picks the
      // upper four bits of the light byte.
      SAME(get_node(lamp + Pos{3, 0, 0}).light >> 4, 11);
      SAME(int{get_node({13, 5, 5}).light}, 0);
      // The straight way of three steps leads through the stone at x = 13. The way around it takes
      // five, and 14 - 5 = 9.
      SAME(get_node({12, 5, 5}).light >> 4, 9);  // round the stone

      Buffer own(lamp, lamp);
      std::fill(own.light.begin(), own.light.end(), 3);
      // No id changes here; the differing light alone must be enough for the rows to be written.
      own.write(false);
      SAME(int{get_node({12, 5, 5}).light}, 3);
    }};

}  // namespace
}  // namespace engine
