// Sky, sun, moon, stars, clouds and light of one player's view. Change what is needed; assign {} to reset.
#pragma once
#include "engine/objects/player.h"

namespace engine {

struct Sky {
  std::string kind = "regular";  // or box, plain
  std::string base_color = "#ffffff";
  std::vector<std::string> textures{};  // six, of a box
  bool clouds = true;
  std::string day_sky = "#61b5f5", day_horizon = "#90d3f6", dawn_sky = "#b4bafa", dawn_horizon = "#bac1f0",
              night_sky = "#006bff", night_horizon = "#4090ff", indoors = "#646464", fog_sun_tint = "#f47d1d",
              fog_moon_tint = "#7f99cc", fog_tint_type = "default";
  double fog_distance = -1, fog_start = -1;
  std::string fog_color{};
};
struct Sun {
  bool visible = true;
  std::string texture = "sun.png", sunrise = "sunrisebg.png";
  double scale = 1;
  bool sunrise_visible = true;
};
struct Moon {
  bool visible = true;
  std::string texture = "moon.png";
  double scale = 1;
};
struct Stars {
  bool visible = true;
  int count = 1000;
  std::string color = "#ebebff69";
  double scale = 1, day_opacity = 0;
};
struct Clouds {
  double density = 0.4;
  std::string color = "#fff0f0e5", ambient = "#000000";
  double height = 120, thickness = 16, speed_x = 0, speed_z = -2;
};
struct Lighting {
  double shadows = 0, saturation = 1, bloom = 0, volumetric = 0;
  double luminance_min = -3, luminance_max = -3, exposure_correction = 0;
  double speed_dark_bright = 1000, speed_bright_dark = 1000;  // of the eyes
};
struct View {
  Sky sky;
  Sun sun;
  Moon moon;
  Stars stars;
  Clouds clouds;
  Lighting lighting;
  std::optional<double> day_night_ratio;  // nothing = by the time of day
};
View& view(Player player);

}  // namespace engine
