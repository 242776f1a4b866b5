/*
 * Lays wires side by side and one step uphill, then reads their node names, which carry both the
 * links and the power state.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off";

const Test looks{
    "wires show what they are linked to, also up and down hill, and keep their power", [] {
      Circuit c;
      const Pos at = c.at, east = at + Pos{1, 0, 0}, north = at + Pos{0, 0, 1}, uphill = at + Pos{-1, 1, 0};
      c.put(at, {wire});
      c.put(east, {wire});
      SAME(node_name(at), "corvels:wire_10000000_off");
      SAME(node_name(east), "corvels:wire_00100000_off");
      c.put(north, {wire});
      c.put(uphill.below(), {"kyr_core:stone"});
      c.put(uphill, {wire});
      // Digits one to three are links to +x, +z and -x, and the seventh says that the -x link
      // climbs.
      SAME(node_name(at), "corvels:wire_11100010_off");
      SAME(node_name(uphill), "corvels:wire_10000000_off");
      c.put(north + Pos{0, 0, 1}, {"corvels_torch:redstoneblock"});
      c.wait();
      c.take(uphill);
      // The links are renewed a moment later, so right after the take the old ones still show.
      SAME(node_name(at), "corvels:wire_11100010_on");
      c.wait(0.1);
      SAME(node_name(at), "corvels:wire_11000000_on");
      SAME(node_drops({node_name(at)})[0].to_text(), wire);
    }};

}  // namespace
}  // namespace tarnwick::corvel
