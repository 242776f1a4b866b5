#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_weather {
namespace {

const Module module{"kyr_weather"};

}  // namespace
}  // namespace tarnwick::kyr_weather
