/*
 * The first test places a lever on several blocks, faces and looks, reads the byte it got, and
 * turns it with a screwdriver. The second flips a lever and reads a wire that touches only the
 * block under it, so the signal has to pass through that block.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off", lever = "corvels_walllever:wall_lever_off";

const Test placing{
    "levers hang on whole blocks only, on floors and ceilings along the look; they can be turned there", [] {
      Circuit c;
      Hand anna(c.game, "anna");
      const Pos block = c.at.above(3);
      struct Row {
        Name block;
        Pos face;
        double yaw;
        // The node's byte as text after placing and after the screwdriver; empty where no lever
        // may hang.
        const char *placed, *turned;
        bool sneaks;
      };
      for (const Row& row :
          std::initializer_list<Row>{
              {"kyr_core:stone", {1, 0, 0}, 0, "3", "3"},
              {"kyr_core:stone", {0, 0, -1}, 0, "0", "0"},
              {"kyr_core:stone", {0, 1, 0}, 40, "10", "13"},
              {"kyr_core:stone", {0, 1, 0}, 50, "13", "10"},
              {"kyr_core:stone", {0, 1, 0}, 180, "10", "13"},
              {"kyr_core:stone", {0, -1, 0}, 180, "8", "15"},
              {"kyr_core:stone", {0, -1, 0}, -90, "15", "8"},
              {"kyr_core:glass", {1, 0, 0}, 0, "", ""},
              {"kyr_stairs:slab_wood", {0, -1, 0}, 0, "", ""},
              {"kyr_crafting_table:crafting_table", {1, 0, 0}, 0, "", ""},
              {"kyr_crafting_table:crafting_table", {1, 0, 0}, 0, "3", "3", true},
          }) {
        set_node(block, {row.block});
        const Pos at = block + row.face;
        // Her eyes are before that face, and look the given way.
        const double way = row.yaw * M_PI / 180;
        // A point 1.5 before the face, and from there 1.5 back against the look. With yaw 0 she
        // looks to +z, so her eyes are 1.5 towards -z from that point.
        const Vec eyes = Vec(block) + Vec(row.face) * 1.5 + Vec{std::sin(way), 0, -std::cos(way)} * 1.5;
        // Her eyes are 1.6 above the position that she is sent to.
        anna.go(eyes - Vec{0, 1.6, 0}).keys(row.sneaks ? Controls{1 << static_cast<int>(Key::sneak)} : Controls{});
        anna.holds(lever).aim(block, row.face).place();
        // A form left open by the crafting table would disturb the next row.
        if (!anna.form_name().empty()) anna.close();
        const auto byte = [&] { return node_name(at) == lever ? cat(int{get_node(at).byte}) : ""; };
        SAME(byte(), row.placed);
        // Without a lever there is nothing to turn, and both texts stay empty.
        if (!byte().empty()) anna.holds("screwdriver:screwdriver").aim(at).use();
        SAME(byte(), row.turned);
        remove_node(at);
      }
      // Grass gives way, and what is behind it carries the lever.
      set_node(block, {"kyr_flowers:tallgrass"});
      // The last row left her sneaking, so the keys are released first.
      anna.keys({}).holds(lever).aim(block, {0, 1, 0}).place();
      SAME(node_name(block), "kyr_flowers:tallgrass");
      set_node(c.at, {"kyr_flowers:tallgrass"});
      anna.aim(c.at, {0, 1, 0}).place();
      SAME(node_name(c.at), lever);
    }};

const Test flips{
    "a lever stays as it was left, and powers wires through its block", [] {
      Circuit c;
      Hand anna(c.game, "anna");
      // The wire is beside the stone but only diagonal to the lever, so the lever can't power it
      // directly.
      const Pos at = c.at.above(), far = c.at - Pos{1, 0, 0};
      c.put(c.at, {"kyr_core:stone"});
      c.put(far, {wire});
      // Byte 10 is a lever on the floor, fixed to the stone below.
      c.put(at, {lever, 10});
      anna.go(Vec(at) + Vec{2, 0, 0});
      c.wait();
      anna.aim(at).place();
      // Long enough to tell the lever from a button, which would have gone off again.
      c.wait(5);
      CHECK(is_power_on(far));
      SAME(there(at), "corvels_walllever:wall_lever_on 10");
      anna.place();
      c.wait();
      CHECK(is_power_off(far));
      // On and off again with no wait between: the two signals must take effect in order and leave
      // the wire off.
      anna.place();
      anna.place();
      c.wait();
      CHECK(is_power_off(far));
    }};

}  // namespace
}  // namespace tarnwick::corvel
