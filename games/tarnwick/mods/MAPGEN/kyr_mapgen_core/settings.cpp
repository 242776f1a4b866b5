// settings.cpp: fits the engine's generator to the game, at every start of a world.
#include <algorithm>
#include <map>
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

constexpr std::string_view with_caverns[] = {"v7", "valleys", "carpathian", "v5", "fractal"};

// What the players have chosen for this world. The text that the engine reads is written anew at every start, so the
// choice has a key of its own; worlds from before that go by the settings.
std::map<std::string, bool> chosen_flags() {
  constexpr const char* key = "kyr_chosen_flags";
  std::map<std::string, bool> flags = settings().flags("mg_flags");
  if (exact_world_age() == 0) set_map_setting(key, map_setting("mg_flags"));
  Settings chosen;
  chosen.set(key, map_setting(key));
  for (const auto& [flag, on] : chosen.flags(key)) flags[flag] = on;
  return flags;
}

}  // namespace

// The game builds dungeons of its own; the classic flat land has neither caves nor plants.
void load_settings() {
  std::map<std::string, bool> flags = chosen_flags();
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
