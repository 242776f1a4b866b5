// Flowers, mushrooms and waterlilies. They spread by themselves, as grasses do.
#pragma once
#include "default/default.h"

namespace brenmoor::flowers {

struct Flower {
  Name name;
  Text description;
  Box selection_box;
  Groups groups;
};
const std::vector<Flower>& datas();

// One try of the plant at the position; the rules call them anew each time.
extern Replaceable<void(Pos, const Node&)> flower_spread, mushroom_spread;

void register_mgv6_decorations();  // for the generator "v6"
void register_decorations();

}  // namespace brenmoor::flowers
