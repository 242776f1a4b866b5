// Lightning strikes when somebody asks for it, as thunderstorms do.
#pragma once
#include "tarnwick.h"

namespace tarnwick::lightning {

// Asked before a strike lands: it may be led elsewhere or called off. `from` is where it begins in the sky.
struct Fate {
  std::optional<Vec> pos{};
  bool is_off = false;
};
extern Callbacks<Fate(Vec pos, Vec from, const std::vector<Object>& hit)> on_strike;

// Without a place: somewhere under the open sky near a player. False when there is none, or when it was called off.
bool strike(std::optional<Vec> pos = {});

}  // namespace tarnwick::lightning
