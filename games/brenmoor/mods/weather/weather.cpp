/*
 * Gives each player clouds and light that follow the age of the world and the humidity where they
 * are. A round every 8 seconds, and one more when somebody joins, asks the replaceable get for
 * each player and writes what it answers into that player's view. At loading, get is set to
 * compute the weather, unless a setting or the map generator rules that out.
 */
#include "weather/weather.h"
#include <stdexcept>
#include "engine/mapgen/biomes.h"

namespace brenmoor::weather {
namespace {

constexpr double seconds_between = 8;
constexpr int longest_offset = 300000;

struct Noises {
  Noise density{even_noise(0.5, 0.5, 600, 813, 1, 0)}, thickness{even_noise(0.5, 0.5, 600, 96, 1, 0)};
  Noise speed_x{even_noise(0, 1, 600, 911923, 1, 0)}, speed_z{even_noise(0, 1, 600, 5728, 1, 0)};
};
PerGame<Noises> noises;

Lighting light(double shadows) { return {.shadows = shadows, .bloom = 0.05, .volumetric = 0.2}; }

// The more humid a place, the more clouds there may be, and the thicker.
Parameters weather_of(Player player, long long offset) {
  const double time = std::floor(static_cast<double>(world_age() - offset)),
               humidity = humidity_at(node_at(player.pos()));
  // Humidity 50 allows a density of up to 0.8 and humidity 0 up to 0.25; at 100 the sum of 1.35 is
  // cut to 1.
  const double most = std::clamp(0.8 + (humidity - 50) / 50 * 0.55, 0.2, 1.0);
  Clouds clouds = view(player).clouds;
  clouds.density = most * noises->density.at(time, 0);
  clouds.thickness =
      std::max(2.0, std::floor(std::clamp(32 * humidity / 100, 8.0, 32.0) * noises->thickness.at(time, 0)));
  clouds.speed_x = noises->speed_x.at(time, 0) * 4;
  clouds.speed_z = noises->speed_z.at(time, 0) * 4;
  return {clouds, light(0.7 * (1 - clouds.density))};
}

void do_update() {
  for (const Player player : players()) {
    const auto now = get(player);
    if (!now) throw std::logic_error("weather.get() must not return nil");
    if (now->clouds) view(player).clouds = *now->clouds;
    if (now->lighting) view(player).lighting = *now->lighting;
  }
}

void cycle() {
  // The next round is ordered before this one runs, so an exception from the update doesn't end
  // the cycle.
  after(seconds_between, cycle);
  do_update();
}

void load() {
  after(0, cycle);
  on_join.add([] { do_update(); });
  // The rounds are set up before this return, so a replaced get is asked even where this weather
  // is off.
  if (!settings().flag("enable_weather", true)) return;
  const std::string generator = map_setting("mg_name");
  if (generator == "v6" || generator == "singlenode")
    return on_join.add([](Player player) { view(player).lighting = light(0.33); });

  Metadata& storage = module_storage();
  // Drawn once and then kept in the storage, so later loads count from the same offset.
  if (!storage.has("time_offset")) storage.set("time_offset", random_int(0, longest_offset));
  const long long offset = storage.whole("time_offset");
  get.replace([offset](Player player) -> std::optional<Parameters> { return weather_of(player, offset); });
}

const Module module{"weather", {}, load};

}  // namespace

constinit Replaceable<std::optional<Parameters>(Player)> get{[](Player) -> std::optional<Parameters> {
  return Parameters{};
}};

}  // namespace brenmoor::weather
