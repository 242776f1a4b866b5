// Short names that hold for all modules: "kyr_core:stone" is also "dunvale:stone" and "ostrevan:stone".
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_item_id {

void set_mod_namespace(Name modname, Name with = {});  // not given: the module's own name, and no short ones
Name get_mod_namespace(Name modname);

}  // namespace tarnwick::kyr_item_id
