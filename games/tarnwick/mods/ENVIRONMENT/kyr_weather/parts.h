// What the files of the weather share.
#pragma once
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_weather {

inline constexpr Name lightning_layer = "lightning";  // the flash of a strike, when it is shown
void color_clouds(const char* color);              // those of all players
void put_on_top(Name layer, const std::vector<skycolor::Color>& colors);  // no effect when it is there

// rain.cpp. What falls round a player is seen by this player alone.
int particle_setting(const char* key, int otherwise);  // so many a second
bool add_spawner_player(Player player, Name kind, const std::string& texture, Particles falling);  // false: it falls already
void remove_spawners_player(Player player);
void make_weather();                               // in each step of rain and thunder
void end_rain();                                   // of either

// snow.cpp
void let_it_snow_on(Player player);
void color_snow_sky();

void load_rain();
void load_snow();
void load_dust();
void load_thunder();
void load_skycolor();

}  // namespace tarnwick::kyr_weather
