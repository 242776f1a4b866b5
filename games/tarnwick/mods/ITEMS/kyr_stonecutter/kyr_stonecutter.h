// What the stonecutter makes of a block. What B can be cut into, all that is cut into B can be cut into as well.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_stonecutter {

void register_recipe(Name input, Name output, int count = 1);  // both must be registered
int recipe(Name input, Name output);                           // how many of one block; 0 = none
// All of them: for each block what it can be cut into, and how many. In the order of their names' texts.
using Cuts = std::map<std::string, int>;
const std::map<std::string, Cuts>& registered_recipes();
void show_stonecutter_form(Player player, const BelongsTo& of = {});

}  // namespace tarnwick::kyr_stonecutter
