// Where portals have sent somebody, whoever comes after them is sent, too.
#pragma once
#include "lumquist.h"

namespace lumquist::br_core {

struct RiftRecord {
  int from_level, to_level;
  Vec pos, dest;
  double timer = 30;  // seconds left
};
void relocator_add_rift(Vec pos, Vec dest);
const RiftRecord* relocator_get_rift_or_nil(Vec pos);  // one on this level and near

}  // namespace lumquist::br_core
