// Liquids, and the buckets that carry them.
#pragma once
#include "brenmoor.h"

namespace brenmoor::bucket {

struct Liquid {
  Name source, flowing;
  Name itemname;     // the filled bucket; "" = no bucket takes it
  bool force_renew;  // its source stays when another one is next to it
};
const std::map<Name, Liquid>& liquids();  // by the names of the source and of the flowing node

// A later one of the same nodes replaces it. With an item name comes the filled bucket,
// under this name in any module's namespace.
void register_liquid(
    const Liquid& liquid, Text inventory_image = {}, Text description = {}, const Groups& groups = Groups());

}  // namespace brenmoor::bucket
