// What the files of the weather share.
#pragma once
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_weather {

inline constexpr Name lightning_layer = "lightning";                      // the flash of a strike, when it is shown
void color_clouds(const char* color);                                     // those of all players
void put_on_top(Name layer, const std::vector<skycolor::Color>& colors);  // no effect when it is there

int particle_setting(const char* key, int otherwise);  // so many a second

void load_rain();
void load_snow();
void load_dust();
void load_thunder();
void load_skycolor();

}  // namespace tarnwick::kyr_weather
