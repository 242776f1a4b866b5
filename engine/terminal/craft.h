// Crafting by name, for those who know what they want to make.
#pragma once
#include <string>
#include "engine/terminal/hand.h"

namespace engine {

// Lays the recipe into the grid by hand and takes what comes out, until there are so many. Answers what was made;
// throws what is missing.
std::string craft(Hand& hand, const std::string& wanted, int count);

}  // namespace engine
