/*
 * Turns the flags written in a setting into the Choices that the terrain is built from. A table of
 * usual flags says which ones a setting knows and how they stand; what was said replaces only
 * those. A second table then ties each flag's name to a member of Choices.
 */
#include "engine/mapgen/choices.h"
#include <algorithm>
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// A flag that is off as a rule must still be listed, with "no" before it: one that is missing here
// is ignored when somebody sets it.
constexpr std::pair<std::string_view, std::string_view> usual_flags[] = {
    {"mg_flags", "caves,dungeons,light,decorations,biomes,ores"},
    {"mgv5_spflags", "caverns"},
    {"mgv6_spflags", "jungles,biomeblend,mudflow,snowbiomes,noflat,trees,temples"},
    {"mgv7_spflags", "mountains,ridges,nofloatlands,caverns"},
    {"mgfractal_spflags", "terrain"},
    {"mgcarpathian_spflags", "caverns,rivers"},
    {"mgvalleys_spflags", "altitude_chill,humid_rivers,vary_river_depth,altitude_dry"},
    {"mgflat_spflags", "nolakes,nohills,nocaverns"},
};

// Two names lead to the same member, but no setting above lists both, so their order doesn't
// matter.
constexpr std::pair<const char*, bool Choices::*> choices[] = {
    {"caverns", &Choices::caverns},
    {"ridges", &Choices::rivers},
    {"rivers", &Choices::rivers},
    {"mountains", &Choices::mountains},
    {"floatlands", &Choices::floatlands},
    {"terrain", &Choices::sea},
    {"hills", &Choices::hills},
    {"lakes", &Choices::lakes},
    {"altitude_chill", &Choices::altitude_chill},
    {"altitude_dry", &Choices::altitude_dry},
    {"humid_rivers", &Choices::humid_rivers},
    {"vary_river_depth", &Choices::vary_river_depth},
    {"flat", &Choices::flat},
    {"mudflow", &Choices::mudflow},
    {"trees", &Choices::trees},
    {"temples", &Choices::temples},
    {"jungles", &Choices::jungles},
    {"snowbiomes", &Choices::snowbiomes},
    {"biomeblend", &Choices::biomeblend},
};

// With "nocaverns,lakes" for "mgv7_spflags", caverns turn off, lakes are dropped as unknown, and
// the other three stay as usual.
std::map<std::string, bool> flags_of(const std::string& setting, const std::string& said) {
  Settings usual, own;
  for (const auto& [key, flags] : usual_flags) usual.set(key, flags);
  own.set(setting, said);
  std::map<std::string, bool> flags = usual.flags(setting);
  for (const auto& [flag, on] : own.flags(setting))
    if (flags.contains(flag)) flags[flag] = on;
  return flags;
}

}  // namespace

std::map<std::string, bool> known_flags(const std::string& setting) {
  return flags_of(setting, settings().text(setting));
}

Choices land_choices() {
  const std::string setting = cat("mg", map_setting("mg_name"), "_spflags");
  const std::map<std::string, bool> flags = flags_of(setting, map_setting(setting));
  Choices chosen;
  // A flag that the generator's setting doesn't know leaves the default of Choices.
  for (const auto& [flag, choice] : choices)
    if (const auto said = flags.find(flag); said != flags.end()) chosen.*choice = said->second;
  return chosen;
}

}  // namespace engine
