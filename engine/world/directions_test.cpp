/*
 * Checks direction bytes from the bare tables up to the boxes of nodes in a map, and then the
 * levels of snow and liquid. The first two tests need no world and compare bytes with vectors. The
 * last two register their own nodes in a small world, write them at the origin and read back boxes
 * or levels, so each step there builds on what the steps before it left.
 */
#include "engine/testing/small_world.h"

namespace engine {
namespace {

// Joins the corners of all boxes into one text, so a single comparison covers their number, order
// and size.
std::string boxes_at(Pos pos, BoxKind kind = BoxKind::collision) {
  std::string text;
  for (const Box& b : node_boxes(pos, kind)) text += cat(Vec{b.x0, b.y0, b.z0}, Vec{b.x1, b.y1, b.z1}, " ");
  return text;
}

const Test turning{
    "a node turned with the map points where the map turned it to", [] {
      // A quarter turn carries what lies toward +z to +x.
      const auto turned = [](Vec v) { return Vec{v.z, v.y, -v.x}; };
      for (int byte = 0; byte < 24; ++byte) {
        // The added 64 lies above the five direction bits. It must neither disturb the turn nor
        // the reading of the direction.
        SAME(facing_direction(turn_byte(ByteKind::color_facing, byte + 64, 1)), turned(facing_direction(byte)));
        SAME(turn_byte(ByteKind::facing, byte, 4), byte);
        // Three turns and one more make a full circle, which fails if two bytes are turned into
        // the same one.
        SAME(turn_byte(ByteKind::facing, turn_byte(ByteKind::facing, byte, 3), 1), byte);
      }
      // Bytes 6 and 7 are included: they read as up and down again and stay so when turned.
      for (int byte = 0; byte < 8; ++byte)
        SAME(wall_direction(turn_byte(ByteKind::wall_mounted, byte, 1)), turned(wall_direction(byte)));
      // 7 is 4 + 3: the direction wraps from 3 to 0 and the 4 above it stays.
      SAME(turn_byte(ByteKind::color_four_direction, 7, 1), 4);
      // 200 + 60 is 260, which wraps at 240 to 20.
      SAME(turn_byte(ByteKind::degrees, 200, 1), 20);
      SAME(turn_byte(ByteKind::color_degrees, 32 + 20, 1), 32 + 2);
      SAME(turn_byte(ByteKind::none, 7, 1), 7);
    }};

const Test directions{
    "a direction gives the facing and the wall that it points to most", [] {
      struct Case {
        Vec direction;
        int facing, wall;
      };
      // The later cases are ties and the zero vector: z wins over x, and y counts for a wall only
      // when it is strictly the longest, so {-2, 2, 1} gives the west wall.
      for (const Case& c : {Case{{0, 0, 1}, 0, 4}, {{1, 0, 0}, 1, 2}, {{0, 0, -1}, 2, 5}, {{-1, 0, 0}, 3, 3},
               {{1, 0, 1}, 0, 4}, {{-1, 0, -1}, 2, 5}, {{0.3, -0.9, 0.5}, 0, 1}, {{0, 1, 0}, 0, 0}, {{0, 0, 0}, 0, 4},
               {{-2, 2, 1}, 3, 3}}) {
        SAME(direction_facing(c.direction), c.facing);
        SAME(direction_wall(c.direction), c.wall);
      }
    }};

const Test shapes{
    "boxes turn with the byte and join their neighbours", [] {
      SmallWorld world([] {
        // Each half of the slab differs from the other in y and z, so a wrong turn or flip shows
        // in the numbers.
        const Boxes slab{{-0.5, -0.5, -0.5, 0.5, 0, 0.25}};
        register_node("a:slab", ItemDef{.draw = Draw::boxes, .byte_kind = ByteKind::facing, .node_box = slab});
        register_node("a:bud",
            ItemDef{.byte_kind = ByteKind::wall_mounted, .selection_box = {{-0.25, -0.5, -0.25, 0.25, 0, 0.125}}});
        register_node(
            "a:ladder", ItemDef{.byte_kind = ByteKind::color_wall_mounted, .selection_box = {Boxes::wall_mounted, {}}});
        register_node("a:snow",
            ItemDef{
                .byte_kind = ByteKind::level,
                .collision_box = {Boxes::level, {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}}},
                .leveled = 16,
            });
        Boxes fence{Boxes::connected, {{-0.125, -0.5, -0.125, 0.125, 1, 0.125}}};
        // Side 2 has a box but no neighbour in this test, so its box must not turn up in the
        // results. Side 5 is the one toward +x.
        fence.sides[2] = {{-0.125, -0.5, -0.5, 0.125, 1, -0.125}};
        fence.sides[5] = {{0.125, -0.5, -0.125, 0.5, 1, 0.125}};
        fence.alone = {{0, 0, 0, 0.5, 0.5, 0.5}};
        register_node("a:fence",
            ItemDef{.groups = {{"fence", 1}}, .collision_box = fence, .connects_to = {"group:fence", "a:gate"}});
        register_node("a:gate", ItemDef{.byte_kind = ByteKind::facing, .connect_sides = {"left", "right"}});
      });
      const Pos pos{0, 0, 0};
      struct Case {
        Node node;
        BoxKind kind;
        const char* boxes;
      };
      // Slab 1 swaps its short side from z to x, and slab 20 hangs from the top. The bud's
      // selection box leaves its collision box a full cube. Snow with byte 0 takes its 16 from the
      // definition: 16/64 of the height puts the top at -0.25.
      for (const Case& c :
          {Case{{"a:slab"}, BoxKind::collision, "(-0.5,-0.5,-0.5)(0.5,0,0.25) "},
              Case{{"a:slab", 1}, BoxKind::selection, "(-0.5,-0.5,-0.5)(0.25,0,0.5) "},
              Case{{"a:slab", 20}, BoxKind::collision, "(-0.5,0,-0.5)(0.5,0.5,0.25) "},
              Case{{"a:bud", 1}, BoxKind::selection, "(-0.25,-0.5,-0.25)(0.25,0,0.125) "},
              Case{{"a:bud", 2}, BoxKind::selection, "(0,-0.25,-0.25)(0.5,0.125,0.25) "},
              Case{{"a:bud", 2}, BoxKind::collision, "(-0.5,-0.5,-0.5)(0.5,0.5,0.5) "},
              Case{{"a:ladder", 8 + 3}, BoxKind::selection, "(-0.5,-0.5,-0.5)(-0.4375,0.5,0.5) "},
              Case{{"a:ladder", 8 + 4}, BoxKind::selection, "(-0.5,-0.5,0.4375)(0.5,0.5,0.5) "},
              Case{{"a:ladder", 0}, BoxKind::selection, "(-0.5,0.4375,-0.5)(0.5,0.5,0.5) "},
              Case{{"a:snow", 0}, BoxKind::collision, "(-0.5,-0.5,-0.5)(0.5,-0.25,0.5) "},
              Case{{"a:snow", 32}, BoxKind::collision, "(-0.5,-0.5,-0.5)(0.5,0,0.5) "}}) {
        set_node(pos, c.node);
        SAME(boxes_at(pos, c.kind), c.boxes);
      }

      const std::string post = "(-0.125,-0.5,-0.125)(0.125,1,0.125) ", east = "(0.125,-0.5,-0.125)(0.5,1,0.125) ";
      set_node(pos, {"a:fence"});
      // The box for standing alone is there only while no neighbour connects.
      SAME(boxes_at(pos), post + "(0,0,0)(0.5,0.5,0.5) ");
      set_node({1, 0, 0}, {"a:fence"});
      SAME(boxes_at(pos), post + east);
      set_node({1, 0, 0}, {"a:gate", 0});
      SAME(boxes_at(pos), post + east);
      // Turned by a quarter, the gate no longer has its left or right side toward the fence, so
      // the fence stands alone again.
      set_node({1, 0, 0}, {"a:gate", 1});
      SAME(boxes_at(pos), post + "(0,0,0)(0.5,0.5,0.5) ");
    }};

const Test levels{
    "what doesn't fit into a node is given back", [] {
      SmallWorld world([] {
        register_node("a:snow", ItemDef{.byte_kind = ByteKind::level, .leveled = 8, .leveled_max = 64});
        register_node(
            "a:water", ItemDef{.liquid = Liquid::source, .liquid_source = "a:water", .liquid_flowing = "a:flowing"});
        register_node(
            "a:flowing", ItemDef{.liquid = Liquid::flowing, .liquid_source = "a:water", .liquid_flowing = "a:flowing"});
      });
      const Pos pos{0, 0, 0};
      set_node(pos, {"a:snow"});
      SAME(level_at(pos), 8);
      SAME(add_level(pos, 50), 0);
      // 58 + 10 would be 68, but 64 is the most, so 4 come back.
      SAME(add_level(pos, 10), 4);
      SAME(level_at(pos), 64);
      // Only 64 can be taken away, so -6 is left over and the empty node goes.
      SAME(add_level(pos, -70), -6);
      SAME(node_name(pos), "air");
      SAME(add_level(pos, 3), 3);
      set_node(pos, {"a:flowing", 8 + 5});
      SAME(level_at(pos), 5);
      // Level 5 takes 3 more to reach 8 and become a source; 6 of the 9 are left.
      SAME(add_level(pos, 9), 6);
      SAME(node_name(pos), "a:water");
    }};

}  // namespace
}  // namespace engine
