#include "engine/terminal/called.h"
#include "testing/meadow.h"

namespace tarnwick {
namespace {

const Test forms{
    "what nobody carries is called as the item that it is a form of", [] {
      kyr_core::Meadow meadow;
      struct Row {
        Name node;
        const char* called;
      };
      for (const Row& row : {Row{"kyr_walls:cobble_5", "Cobblestone Wall"}, Row{"kyr_chests:chest_left", "Chest"},
               Row{"kyr_beds:bed_red_top", "Red Bed"}, Row{"kyr_ocean:kelp_sand", "Kelp"},
               Row{"corvels_lightstone:lightstone_on", "Redstone Lamp (on)"},
               Row{"corvels_solarpanel:solar_panel_inverted_on", "Inverted Daylight Sensor (on)"},
               Row{"kyr_mushrooms:red_mushroom_block_cap_000001", "Huge Red Mushroom Block"}})
        SAME(called(row.node), row.called);
    }};

}  // namespace
}  // namespace tarnwick
