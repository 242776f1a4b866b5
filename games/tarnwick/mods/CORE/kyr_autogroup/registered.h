// The dig groups as the pass over all definitions sees them.
#pragma once
#include "kyr_autogroup/kyr_autogroup.h"

namespace tarnwick::kyr_autogroup {

struct Registered {
  Name name;
  Name dig, dig_default;           // derived groups: of an unlevelled one, and of a levelled one without harvest
  std::vector<Name> levels;        // derived groups, one a level
  std::vector<double> hardnesses;  // of all its nodes, ascending: the first has rating 1
};
std::vector<Registered>& registered_diggroups();
Registered* find_diggroup(Name group);

}  // namespace tarnwick::kyr_autogroup
