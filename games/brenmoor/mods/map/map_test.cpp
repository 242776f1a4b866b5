/*
 * Reads both flags without a kit, with one, and in creative mode without one.
 */
#include "testing/meadow.h"

namespace brenmoor::map {
namespace {

const Test kit{
    "the minimap needs a kit in the inventory, and the radar creative mode", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const auto sees = [&] {
        return cat(hud_flags(anna.player()).minimap, " ", hud_flags(anna.player()).minimap_radar);
      };
      SAME(sees(), "false false");
      anna.holds("map:mapping_kit");
      // Just over the 5.3 seconds between two checks, so one has surely run.
      meadow.game.run(5.4);
      SAME(sees(), "true false");
      anna.holds({});
      // Replaced for every name, with the hand emptied first, so the kit cannot be the reason for
      // the minimap.
      is_creative.replace([](const std::string&) { return true; });
      meadow.game.run(5.4);
      SAME(sees(), "true true");
    }};

}  // namespace
}  // namespace brenmoor::map
