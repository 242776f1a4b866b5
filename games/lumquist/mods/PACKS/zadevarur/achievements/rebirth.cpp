// The photo for who comes back from the end.
#include "zadevarur/core/achievements.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_rebirth() {
  achievements::register_achievement({
      .name = "Rebirth",
      .order = 180.1,
      .photo = achievements::get_achievement_image("br_achievement_rebirth.png"),
      .show_image = true,
      .on_achieve = [] { return false; },
  });
  register_on_changed_level([](Player player, int from, int to) {
    if (from == 180 && to == 0) achievements::achieve(player, "Rebirth", 2);
  });
}

}  // namespace lumquist::br_core
