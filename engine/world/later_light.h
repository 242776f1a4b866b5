// For who writes many nodes one by one. While one of these lives, nobody works out their light; at its end that happens
// for all of them together, which takes a fraction of the time. Nothing may look at the light meanwhile, so no handler
// may run.
#pragma once

namespace engine {

class LaterLight {
 public:
  LaterLight();
  ~LaterLight();
  LaterLight(const LaterLight&) = delete;
};

}  // namespace engine
