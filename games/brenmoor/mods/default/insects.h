// Insects that come and go with the light. While they are hidden, their nodes are like air.
#pragma once
#include "default/default.h"

namespace brenmoor {

struct Insect {
  Name visible, hidden;
  const char *description, *hidden_description = nullptr;
  std::string image;  // without its ending
  double seconds_of_flutter;
  int glow = 0;
  bool comes_by_day;
  bool gives_way_when_hidden = false;  // to who builds there
};
void register_insect(const Insect& insect);
void wake_insect(Pos pos);  // one that came with the land: the others look around by themselves

}  // namespace brenmoor
