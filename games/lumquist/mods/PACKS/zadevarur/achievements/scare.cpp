// The photo for who heard something.
#include "zadevarur/core/achievements.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_scare() {
  // The handler must be there although it just returns false: achieve gives no photo without one.
  // The order of 201 puts this photo behind those with the default of 200.
  achievements::register_achievement({
      .name = "whatwasthat1",
      .title = "What was that?",
      .order = 201,
      .photo = achievements::get_achievement_image("br_achievement_whatwasthat.png"),
      .show_image = true,
      .on_achieve = [] { return false; },
  });
}

}  // namespace lumquist::br_core
