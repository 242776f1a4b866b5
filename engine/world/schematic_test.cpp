/*
 * Places small schematics, written as text, into fresh worlds and compares what stands there
 * afterwards with what is expected. Each round builds its own SmallWorld from define(), so nothing
 * placed in one round can show up in the next. parse_schematic gives the cells, place_schematic
 * puts them into the world or a buffer, and layer() or node_name() reads the result back.
 */
#include "engine/world/schematic.h"
#include "engine/base/random.h"
#include "engine/world/buffer.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

// Has one node for each kind of byte that the turning test puts down, besides a plain one.
void define() {
  register_node("a:stone", ItemDef{});
  for (const auto& [name, kind] : {std::pair("a:facing", ByteKind::facing), std::pair("a:wall", ByteKind::wall_mounted),
           std::pair("a:quarter", ByteKind::four_direction), std::pair("a:degrees", ByteKind::degrees)})
    register_node(std::string(name), ItemDef{.byte_kind = kind});
}

// One layer as a map, north at the top: the first letter of the node after its colon and its byte.
std::string layer(Pos low, int width, int depth) {
  std::string text;
  for (int z = depth - 1; z >= 0; --z) {
    for (int x = 0; x < width; ++x) {
      const Node node = get_node(low + Pos{x, 0, z});
      // Taking the letter at index 2 relies on names with a prefix of two characters: a:stone with
      // byte 0 becomes s0.
      text +=
          node.name == "air"
              ? cat(x ? " " : "", ".")
              : cat(x ? " " : "", std::string_view(node.name.text()).substr(2, 1), int{node.byte});
    }
    if (z) text += " / ";
  }
  return text;
}

const Test turned{
    "a schematic turns with the direction of its nodes", [] {
      // Looking north, fixed to the east, and so on: all of it turns clockwise.
      const auto s = parse_schematic(
          "f a:facing\nw a:wall byte 2\no a:quarter byte 3\nd a:degrees byte 200\nlayer 0\nfw\no.\nd.\n");
      // A quarter moves each kind along its own cycle: facing 0, 1, 2, 3 but wall 2, 5, 3, 4.
      // Degrees gain 60 and wrap at 240, so 200 becomes 20.
      const char* const expected[] = {
          "f0 w2 / q3 . / d200 .", "d20 q0 f1 / . . w5", ". d80 / . q1 / w3 f2", "w4 . . / f3 q2 d140"};
      for (int quarters = 0; quarters < 4; ++quarters) {
        SmallWorld world(define);
        CHECK(place_schematic({3, 0, 3}, *s, {.turn = static_cast<Turn>(quarters)}));
        // Odd turns swap width and depth: 2 by 3 becomes 3 by 2.
        SAME(layer({3, 0, 3}, quarters & 1 ? 3 : 2, quarters & 1 ? 2 : 3), expected[quarters]);
      }
    }};

const Test fills{
    "only air gives way, unless a cell or the whole placement is forced", [] {
      // The cells are air, stone, a forced node and an open one. The open one keeps the old node
      // even when the whole placement is forced.
      const auto s = parse_schematic("a air\ns a:stone\nF a:quarter force\nlayer 0\nasF.\n");
      const struct {
        bool force;
        const char* after;
      } table[] = {{false, "w1 w1 q0 w1"}, {true, ". s0 q0 w1"}};
      for (const auto& [force, after] : table) {
        SmallWorld world(define);
        for (int x = 0; x < 4; ++x) set_node({x, 0, 0}, {"a:wall", 1});
        place_schematic({0, 0, 0}, *s, {.force = force});
        SAME(layer({0, 0, 0}, 4, 1), after);
      }
    }};

const Test buried{
    "what a schematic puts in the place of a chest knows nothing of its items", [] {
      SmallWorld world(define);
      set_nodes({{0, 0, 0}, {1, 0, 0}}, {"a:wall"});
      for (const int x : {0, 1}) {
        inventory({x, 0, 0}).set_size("main", 3);
        start_timer({x, 0, 0}, 5);
      }
      // The first cell is open, so the chest there must keep its metadata and timer.
      place_schematic({0, 0, 0}, *parse_schematic("s a:stone\nlayer 0\n.s\n"), {.force = true});
      CHECK(has_meta({0, 0, 0}) && timer_at({0, 0, 0}));
      CHECK(!has_meta({1, 0, 0}) && !timer_at({1, 0, 0}));
    }};

const Test middle{
    "a centred schematic has its middle at the position, also when it is turned", [] {
      // Both sides are odd, so one cell is the exact middle: x 2 of 5, z 1 of 3.
      const auto s = parse_schematic("s a:stone\nf a:quarter\nlayer 0\nsssss\nssfss\nsssss\n");
      for (int quarters = 0; quarters < 4; ++quarters) {
        SmallWorld world(define);
        place_schematic({5, 5, 5}, *s, {.turn = static_cast<Turn>(quarters), .centre_x = true, .centre_z = true});
        SAME(node_name({5, 5, 5}), "a:quarter");
      }
    }};

const Test chances{
    "a layer that is left out lets the ones above it sink", [] {
      const auto s = parse_schematic("s a:stone\nf a:quarter\nlayer 0 chance 128\ns\nlayer 1\nf\n");
      int low = 0, high = 0;
      for (int i = 0; i < 100; ++i) {
        SmallWorld world(define, 0);
        // A seed per round varies the draws but repeats them in each run of the test.
        seed_random(i);
        place_schematic({0, 0, 0}, *s);
        const std::string column = cat(node_name({0, 0, 0}), " ", node_name({0, 1, 0}));
        low += column == "a:quarter air";
        high += column == "a:stone a:quarter";
      }
      // The two outcomes must add up to all rounds, so a column with a gap or a lost node fails
      // here.
      SAME(low + high, 100);
      CHECK(low > 30 && high > 30);
    }};

const Test buffers{
    "a buffer takes a schematic whole or not at all", [] {
      SmallWorld world(define);
      const auto s = parse_schematic("s a:stone\nlayer 0\nss\n");
      Buffer buffer({0, 0, 0}, {0, 0, 0});
      CHECK(!place_schematic(buffer, {15, 0, 0}, *s));
      // The schematic is two wide: from 14 it ends at 15 and fits, from 15 it would need 16.
      CHECK(place_schematic(buffer, {14, 0, 0}, *s));
      buffer.write();
      SAME(node_name({15, 0, 0}), "a:stone");
      CHECK(!place_schematic({0, 0, 0}, "/no/such/file.mts"));
    }};

}  // namespace
}  // namespace engine
