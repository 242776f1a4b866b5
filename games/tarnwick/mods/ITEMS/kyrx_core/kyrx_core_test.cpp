/*
 * Sets two sources with a gap of one node and checks, after the water has had time to spread, how
 * far it went and what filled the gap.
 */
#include "testing/meadow.h"

namespace tarnwick::kyrx_core {
namespace {

const Test river{
    "river water flows two nodes far, and two sources make no third", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      for (const Pos source : {at, at + Pos{2, 0, 0}}) set_node(source, {"kyrx_core:river_water_source"});
      meadow.wait(10);
      // Between two sources, yet still flowing, since river water is not renewable.
      SAME(node_name(at + Pos{1, 0, 0}), "kyrx_core:river_water_flowing");
      SAME(node_name(at - Pos{2, 0, 0}), "kyrx_core:river_water_flowing");
      SAME(node_name(at - Pos{3, 0, 0}), "air");
    }};

}  // namespace
}  // namespace tarnwick::kyrx_core
