/*
 * Casts rays through small worlds of a few nodes and entities and compares what they meet, in
 * order, with a line of text. hits() writes the answer of cast_ray as that text. define()
 * registers the nodes that the tests then set by name, so each SmallWorld gets it before set_node.
 * The last test asks line_of_sight, which goes by air and not by selection boxes.
 */
#include "engine/objects/sight.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

// The normal isn't written, but shows for nodes: above is under moved by it, so (3,0,0)(2,0,0) is
// a hit on the side towards -x.
std::string hits(const std::vector<Hit>& all) {
  std::string text;
  for (const Hit& hit : all)
    text +=
        hit.what.kind == Pointed::node
            ? cat(node_name(hit.what.under), hit.what.under, hit.what.above, hit.point, " ")
            : cat("object", hit.point, " ");
  return text;
}

void define() {
  register_node("a:stone", ItemDef{});
  register_node("a:slab", ItemDef{.selection_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}}});
  // Reaches to z = 1.5 while its own node ends at 0.5, so rays have to look for it from the nodes
  // beside it, too.
  register_node("a:bed", ItemDef{.byte_kind = ByteKind::facing, .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0, 1.5}}});
  register_node("a:water", ItemDef{.draw = Draw::liquid, .pointable = false, .liquid = Liquid::source});
  register_node("a:bush", ItemDef{.draw = Draw::plant, .liquid = Liquid::source});
  register_node("a:fog", ItemDef{.pointable = false});
}

const Test rays{
    "a ray meets the selection boxes on its way, liquids only when asked", [] {
      SmallWorld world(define);
      set_node({2, 0, 0}, {"a:water"});
      set_node({3, 0, 0}, {"a:bush"});
      set_node({4, 0, 0}, {"a:fog"});
      set_node({5, 0, 0}, {"a:slab"});
      set_node({7, 0, 0}, {"a:stone"});
      // No slab here: its box ends at y = 0, and the rays along x pass at 0.25.
      const std::string bush = "a:bush(3,0,0)(2,0,0)(2.5,0.25,0) ", stone = "a:stone(7,0,0)(6,0,0)(6.5,0.25,0) ";
      SAME(hits(cast_ray({0, 0.25, 0}, {9, 0.25, 0}, false)), bush + stone);
      SAME(
          hits(cast_ray({0, 0.25, 0}, {9, 0.25, 0}, false, true)), "a:water(2,0,0)(1,0,0)(1.5,0.25,0) " + bush + stone);
      SAME(hits(cast_ray({9, 0.25, 0}, {6, 0.25, 0}, false)), "a:stone(7,0,0)(8,0,0)(7.5,0.25,0) ");
      SAME(hits(cast_ray({5, 3, 0}, {5, -3, 0}, false)), "a:slab(5,0,0)(5,1,0)(5,0,0) ");
      SAME(hits(cast_ray({7, 0, 0}, {7, 0, 0}, false)), "a:stone(7,0,0)(7,0,0)(7,0,0) ");
      SAME(hits(cast_ray({4, 0, 0}, {4, 0, 0}, false)), "");
      // Both lists are asked before liquids_pointable, so the bush is left out though it is a
      // liquid.
      const ItemDef bottle{.liquids_pointable = true, .makes_pointable = {"a:fog"}, .blocks_pointing = {"a:bush"}};
      SAME(hits(cast_ray({0, 0.25, 0}, {5, 0.25, 0}, false, bottle)),
          "a:water(2,0,0)(1,0,0)(1.5,0.25,0) a:fog(4,0,0)(3,0,0)(3.5,0.25,0) ");
    }};

const Test objects{
    "a ray meets objects and nodes in the order of their distance", [] {
      SmallWorld world([] {
        define();
        register_entity("a:pig", EntityDef{.properties = {.selection_box = Box{-0.5, 0, -0.5, 0.5, 1, 0.5}}});
        register_entity("a:ghost", EntityDef{.properties = {.pointable = false}});
      });
      for (int x : {2, 8}) add_entity({x, 0, 0}, "a:pig");
      add_entity({3, 0, 0}, "a:ghost");
      set_node({5, 0, 0}, {"a:stone"});
      SAME(
          hits(cast_ray({0, 0.25, 0}, {7.25, 0.25, 0}, true)), "object(1.5,0.25,0) a:stone(5,0,0)(4,0,0)(4.5,0.25,0) ");
      SAME(hits(cast_ray({2, 0.5, 0}, {2, 4, 0}, true)), "object(2,0.5,0) ");
      SAME(hits(cast_ray({0, -0.25, 0}, {7, -0.25, 0}, true)), "a:stone(5,0,0)(4,0,0)(4.5,-0.25,0) ");
    }};

const Test borders{
    "a ray on the border between nodes meets a wall but not the floor that it ends on", [] {
      SmallWorld world(define);
      for (int x = -1; x <= 2; ++x)
        for (int y = 0; y <= 1; ++y) set_node({x, y, 3}, {"a:stone"});
      // Four stones share this corner. A box owns its low borders but not its high ones, which
      // leaves (1,1,3).
      SAME(hits(cast_ray({0.5, 0.5, 0}, {0.5, 0.5, 5}, false)), "a:stone(1,1,3)(1,1,2)(0.5,0.5,2.5) ");
      // It comes to the stone's top, y = 1.5, at share 1, just where it ends, and that isn't
      // entering.
      SAME(hits(cast_ray({0, 2, 0}, {0, 1.5, 3}, false)), "");  // somebody's feet
      SAME(hits(cast_ray({0, 1.5, 3}, {0, 3, 3}, false)), "");
    }};

const Test seam{
    "no ray goes through where two blocks touch by an edge, but one goes past the edge of a single block", [] {
      for (const Pos side : {Pos{1, 0, 1}, {1, 0, -1}, {-1, 0, 1}, {-1, 0, -1}, {1, 1, 0}, {0, -1, 1}}) {
        // For side (1,0,1) these are (1,0,0) and (0,0,1), and the ray passes between them at
        // (0.5,0,0.5).
        const Pos one = side.x ? Pos{side.x, 0, 0} : Pos{0, side.y, 0}, other = side - one;
        const Vec far = Vec(side) * 3;
        SmallWorld world(define);
        set_node(one, {"a:stone"});
        SAME(hits(cast_ray({0, 0, 0}, far, false)), "");
        set_node(other, {"a:stone"});
        SAME(cast_ray({0, 0, 0}, far, false).size(), 1U);
        SAME(cast_ray(far, {0, 0, 0}, false).size(), 1U);
        set_node(one, {"air"});
        SAME(hits(cast_ray({0, 0, 0}, far, false)), "");
      }
    }};

const Test wide{
    "a bed is hit beside its own place, once", [] {
      SmallWorld world(define);
      set_node({0, 0, 0}, {"a:bed", 1});
      // Turned this way the bed reaches to x = 1.5. The ray stays at x = 1, outside the bed's own
      // node, yet above is counted from that node.
      SAME(hits(cast_ray({1, 3, 0}, {1, -3, 0}, false)), "a:bed(0,0,0)(0,1,0)(1,0,0) ");
      SAME(hits(cast_ray({3, -0.25, 0}, {-3, -0.25, 0}, false)), "a:bed(0,0,0)(1,0,0)(1.5,-0.25,0) ");
    }};

const Test sight{
    "only air lets one see through", [] {
      SmallWorld world(define);
      set_node({5, 2, 0}, {"a:fog"});
      Pos blocked{};
      CHECK(!line_of_sight({0, 0, 0}, {10, 4, 0}, &blocked));
      SAME(blocked, Pos{5, 2, 0});
      // At x = 5 this line is at z = 0.6, in the nodes of z = 1, and so passes the fog.
      CHECK(line_of_sight({0, 0, 0}, {10, 4, 1.2}));
      CHECK(line_of_sight({0, 0, 0}, {4, 0, 0}) && line_of_sight({1, 1, 1}, {1, 1, 1}));
      // Nothing was set at x = 32, but id_at doesn't answer air there, which ends the line as a
      // node would.
      CHECK(!line_of_sight({0, 0, 0}, {40, 0, 0}, &blocked));
      SAME(blocked, Pos{32, 0, 0});
    }};

}  // namespace
}  // namespace engine
