// Clouds and light change slowly, for each player by where they are.
#pragma once
#include "brenmoor.h"

namespace brenmoor::weather {

struct Parameters { std::optional<Clouds> clouds; std::optional<Lighting> lighting; };  // what isn't given stays as it is
// What a player's sky is to be like now. Asked again and again, so it may be replaced; it must always answer.
extern Replaceable<std::optional<Parameters>(Player)> get;

}  // namespace brenmoor::weather
