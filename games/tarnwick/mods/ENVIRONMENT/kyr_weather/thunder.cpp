// thunder.cpp: a thunderstorm is a dense rain with lightning.
#include "kyr_weather/parts.h"
#include "lightning/lightning.h"

namespace tarnwick::kyr_weather {
namespace {

constexpr Name layer = "weather-pack-thunder-sky";
constexpr int min_delay = 3, max_delay = 12;  // seconds from strike to strike

struct State {
  // In the world's age. With 0 the first strike comes at once.
  long long next_strike = 0;
  bool has_begun = false;
};
PerGame<State> now;

void storm() {
  if (get_weather() != "thunder") return;
  rain::make_weather();
  // The layer and the clouds are set once a storm; `clear` makes it possible again.
  if (!std::exchange(now->has_begun, true)) {
    put_on_top(layer, {{0, 0, 0}, {40, 40, 40}, {85, 86, 86}, {40, 40, 40}, {0, 0, 0}});
    color_clouds("#3D3D3FE8");
  }
  if (now->next_strike > world_age()) return;
  lightning::strike();
  // Counted anew even when the strike found no place or was called off.
  now->next_strike = world_age() + random_int(min_delay, max_delay);
}

}  // namespace

void thunder::clear() {
  // Ends what `make_weather` set up: particles, sounds and clouds.
  rain::clear();
  skycolor::remove_layer(layer);
  skycolor::remove_layer(lightning_layer);
  now->has_begun = false;
}

void load_thunder() {
  reg_weathers().try_emplace("thunder", Weather{600, 1200, 0.33333, {{100, "rain"}}, thunder::clear});
  // Holds for any strike, not only a storm's: where it can't rain it is called off.
  lightning::on_strike.add([](Vec pos) { return lightning::Fate{.is_off = !has_rain(pos)}; });
  on_step.add(storm);
}

}  // namespace tarnwick::kyr_weather
