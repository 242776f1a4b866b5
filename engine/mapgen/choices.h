// What players choose for the land of a new world: the setting "mg_flags" and each generator's own "mgNAME_spflags".
#pragma once
#include <map>
#include <string>

namespace engine {

// All flags that such a setting knows: as they are set, else as usual.
std::map<std::string, bool> known_flags(const std::string& setting);

// Each counts for the generators that have such a thing; what a generator leaves no choice of is as it stands here.
struct Choices {
  bool caverns = false;
  bool rivers = true, mountains = true;
  bool floatlands = false;            // islands high above the land
  bool sea = true;                    // and ground under it; without them odd bodies float
  bool hills = false, lakes = false;  // of the flat land
  bool altitude_chill = false, altitude_dry = false, humid_rivers = false, vary_river_depth = false;  // of valleys
  bool mixes_land_and_climate() const { return altitude_chill || altitude_dry || humid_rivers || vary_river_depth; }
  bool flat = false, mudflow = true;  // the rest is of the classic land
  bool trees = true, temples = true, jungles = true, snowbiomes = true, biomeblend = true;
};
Choices land_choices();  // of this world

}  // namespace engine
