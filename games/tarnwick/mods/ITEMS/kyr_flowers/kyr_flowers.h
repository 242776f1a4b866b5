// The small wild plants: flowers, grasses, ferns and clovers, double plants, and the lily pad.
#pragma once
#include <map>
#include "tarnwick.h"

namespace tarnwick::kyr_flowers {

struct SimpleFlower {
  Text desc, image;
  Box selection_box;
  bool potted = false;  // can stand in a flower pot, too
  Drop drop = {};       // itself, unless given
  std::optional<OtherDrop> silk_touch_drop = {};
};
// While the game loads: the node "kyr_flowers:NAME".
void register_simple_flower(const std::string& name, const SimpleFlower& flower);

struct RegisteredFlower {
  std::string name;
  Text desc, image;
};
const std::map<Name, RegisteredFlower>& registered_simple_flowers();

}  // namespace tarnwick::kyr_flowers
