// Nine shades of fog that one can stand on.
#include "lumquist.h"

namespace lumquist::orv_fog {
namespace {

void load() {
  // Makes fog_0 to fog_8, each brighter and denser than the one before. Shade 0 has the colour
  // #14141EFF and opacity 70, shade 8 has #64646EFF and 230, still below the limit of 255.
  for (unsigned i = 0; i <= 8; ++i) {
    const unsigned red = 20 + 10 * i, blue = 30 + 10 * i;
    // Nine characters and the closing zero fill it exactly.
    char color[10];
    std::snprintf(color, sizeof color, "#%02X%02X%02XFF", red, red, blue);
    register_node(cat("orv_fog:fog_", i),
        ItemDef{
            .description = "Foggy stuff",
            .groups = {{"item_fog", 1}, {"solid", 1}, {"fog", 1}},
            .draw = Draw::glasslike,
            .tiles = {cat("orv_fog_base.png^[colorize:", color, "^[opacity:", 70 + 20 * i)},
            .alpha = Alpha::blend,
            .light_passes = true,
            .sunlight_passes = true,
            .pointable = false,
            .drop = nothing,
        });
  }
}

const Module module{"orv_fog", {}, load};

}  // namespace
}  // namespace lumquist::orv_fog
