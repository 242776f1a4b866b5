/*
 * The first test switches the support of a wall torch on and off and reads a wire above a stone on
 * top of the torch, which gets power only through that stone. The second builds a loop in which a
 * torch turns itself off and on until it burns out, then opens the loop and checks when it is lit
 * again.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

constexpr Name torch = "corvels_torch:corvel_torch_on", source = "corvels_torch:redstoneblock";
constexpr Name wire = "corvels:wire_00000000_off";

const Test inverts{
    "a torch is lit while its support has no power, and powers what is above it strongly", [] {
      Circuit c;
      const Pos at = c.at, support = at + Pos{1, 0, 0};
      c.put(support, {"kyr_core:stone"});
      // Byte 2 says that the support is at +x; it has to stay through all changes of state.
      c.put(at, {"corvels_torch:corvel_torch_on_wall", 2});
      c.put(at.above(), {"kyr_core:stone"});
      c.put(at.above(2), {wire});
      c.wait();
      SAME(there(at), "corvels_torch:corvel_torch_on_wall 2");
      CHECK(is_power_on(at.above(2)));
      // The block of redstone powers this wire, and the wire the support; the block isn't next to
      // the torch.
      c.put(support + Pos{1, 0, 0}, {wire});
      c.put(support + Pos{2, 0, 0}, {source});
      c.wait();
      SAME(there(at), "corvels_torch:corvel_torch_off_wall 2");
      CHECK(is_power_off(at.above(2)));
      c.take(support + Pos{2, 0, 0});
      c.wait();
      SAME(there(at), "corvels_torch:corvel_torch_on_wall 2");
      CHECK(is_power_on(at.above(2)));
      // Whatever takes it withdraws its power.
      remove_node(at);
      c.wait();
      CHECK(is_power_off(at.above(2)));
    }};

const Test burns{
    "a torch that powers its own support burns out, and is lit again after two minutes, whether somebody is near", [] {
      for (const bool near : {true, false}) {
        Circuit c;
        const Pos at = c.at;
        c.put(at, {"kyr_core:stone"});
        c.put(at.above(), {torch, 1});
        c.put(at.above() + Pos{1, 0, 0}, {wire});
        // The two wires lead the torch's power down to the side of its own support: lit, it puts
        // itself out, and unlit, it lights itself again.
        c.put(at + Pos{1, 0, 0}, {wire});
        const auto is = [&](const char* state) {
          return load_node(at.above()).name == cat("corvels_torch:corvel_torch_", state);
        };
        c.wait(10);
        CHECK(is("overheated"));
        keep_active(at, near);
        // With the loop open the support stays without power, so the torch can light up for good
        // when it has cooled.
        c.take(at + Pos{1, 0, 0});
        // It burnt out at some time in the first 10 seconds, so at most 110 have passed, less than
        // 120.
        c.wait(100);
        CHECK(is("overheated"));
        // Now at least 120 seconds have passed since it burnt out.
        c.wait(20);
        CHECK(is("on"));
      }
    }};

}  // namespace
}  // namespace tarnwick::corvel
