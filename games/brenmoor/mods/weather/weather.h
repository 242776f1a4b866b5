// Clouds and light change slowly, for each player by where they are.
#pragma once
#include "brenmoor.h"

namespace brenmoor::weather {

// What isn't given stays as it is.
struct Parameters {
  std::optional<Clouds> clouds;
  std::optional<Lighting> lighting;
};
// What a player's sky is to be like now. Asked again and again, so it may be replaced; it must always answer.
extern Replaceable<std::optional<Parameters>(Player)> get;

}  // namespace brenmoor::weather
