// Liquids, and the buckets that carry them.
#pragma once
#include "brenmoor.h"

namespace brenmoor::bucket {

struct Liquid {
  Name source, flowing;
  Name itemname;      // the filled bucket; "" = no bucket takes it
  bool force_renew;   // its source stays when another one is next to it
};
const Liquid* find_liquid(Name node);  // of a source or flowing node; nothing when it is none

// A later one of the same nodes replaces it. With an item name comes the filled bucket, under this name in any module's
// namespace.
void register_liquid(const Liquid& liquid, Text inventory_image = {}, Text description = {}, const Groups& groups = Groups());

}  // namespace brenmoor::bucket
