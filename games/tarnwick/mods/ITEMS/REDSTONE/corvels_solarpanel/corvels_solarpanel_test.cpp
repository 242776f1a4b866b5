/*
 * A sensor is watched while the time of day is set to noon and midnight, first plain, then
 * inverted by a click, and at last under a roof at noon.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

const Test light{
    "a daylight sensor sends by day, an inverted one by night or under a roof", [] {
      Circuit c;
      const Pos at = c.at;
      Hand anna(c.game, "anna");
      anna.go(Vec(at) + Vec{2, -0.5, 0});
      c.put(at, {"corvels_solarpanel:solar_panel_off"});
      const auto sends_at = [&](double time) {
        set_time_of_day(time);
        // Longer than the one second between two looks of the sensor.
        c.wait(1.2);
        return is_power_on(at);
      };
      CHECK(sends_at(0.5) && !sends_at(0) && sends_at(0.5));
      anna.aim(at).place();
      SAME(node_name(at), "corvels_solarpanel:solar_panel_inverted_off");
      CHECK(!sends_at(0.5) && sends_at(0) && !sends_at(0.5));
      // The roof reaches seven nodes to each side, so the daylight that comes in under its rim is
      // too weak at the sensor.
      for (int x = -7; x <= 7; ++x)
        for (int z = -7; z <= 7; ++z) set_node(at + Pos{x, 2, z}, {"kyr_core:stone"});
      CHECK(sends_at(0.5));
      // The inverted form drops the plain one.
      SAME(node_drops(get_node(at)).front().to_text(), "corvels_solarpanel:solar_panel_off");
    }};

}  // namespace
}  // namespace tarnwick::corvel
