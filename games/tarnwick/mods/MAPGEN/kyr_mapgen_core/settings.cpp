// settings.cpp: fits the engine's generator to the game, at every start of a world.
#include <algorithm>
#include <map>
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

constexpr std::string_view with_caverns[] = {"v7", "valleys", "carpathian", "v5", "fractal"};

}  // namespace

// The game builds dungeons of its own; the classic flat land has neither caves nor plants.
void load_settings() {
  std::map<std::string, bool> flags = settings().flags("mg_flags");
  vars().mg_dungeons = flags["dungeons"] && !is_classic_superflat();
  flags["dungeons"] = false;
  if (is_classic_superflat()) {
    flags["caves"] = flags["decorations"] = false;
    set_map_setting("mgflat_spflags", "nolakes,nohills", true);
  }
  const std::string generator = map_setting("mg_name");
  if (std::ranges::count(with_caverns, generator)) {
    set_map_setting(cat("mg", generator, "_cavern_threshold"), "0.20", true);
    flags["caverns"] = true;
  }
  std::string text;
  for (const auto& [flag, on] : flags) text += cat(text.empty() ? "" : ",", on ? "" : "no", flag);
  set_map_setting("mg_flags", text, true);
}

}  // namespace tarnwick::kyr_mapgen_core
