#include "default/parts.h"
namespace brenmoor::default_ {
void load_functions() {}
void load_trees() {}
void load_nodes() {}
void load_mapgen() {}
void load_aliases() {}
}
