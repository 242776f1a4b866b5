/*
 * Puts a lamp between two redstone blocks and takes them away one by one: it must still glow after
 * the first and go out after the second. The same run is done for the plain and the red lamp, and
 * the crafting grid is tried at the end.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

const Test glows{
    "a lamp glows until its last power is gone; a coloured one keeps its colour", [] {
      Circuit c;
      const Pos at = c.at, one = at + Pos{1, 0, 0}, other = at - Pos{0, 0, 1};
      // Midnight, so that daylight can't hide the lamp's own light.
      set_time_of_day(0);
      constexpr Name source = "corvels_torch:redstoneblock";
      for (const std::string color : {"", "_red"}) {
        const std::string unlit = "corvels_lightstone:lightstone_off" + color,
                          lit = "corvels_lightstone:lightstone_on" + color;
        c.put(at, {unlit});
        c.put(one, {source});
        c.put(other, {source});
        c.wait();
        c.take(one);
        c.wait();
        SAME(node_name(at), lit);
        // The lamp gives 14, and light loses one on the way to the next node.
        SAME(*light_at(at.above()), 13);
        SAME(node_drops(get_node(at)).front().to_text(), unlit);
        c.take(other);
        c.wait();
        SAME(node_name(at), unlit);
      }
      const auto craft = [](Name lamp) {
        return craft_result(Method::normal, 2, {ItemStack(lamp), "kyr_dye:violet"}).output.to_text();
      };
      SAME(craft("corvels_lightstone:lightstone_off"), "corvels_lightstone:lightstone_off_purple");
      SAME(craft("corvels_lightstone:lightstone_off_red"), "");
    }};

}  // namespace
}  // namespace tarnwick::corvel
