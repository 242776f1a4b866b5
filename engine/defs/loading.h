// How the game's start drives the registries. Modules don't need this.
#pragma once
#include <string>
#include "engine/base/name.h"

namespace engine {

struct ItemDef;
struct ToolCaps;

Name loading_module();                 // "" when none loads now
void set_loading_module(Name module);  // before each module loads; "" after the last one

// The name that a registration gives: it begins with "m:" while module m loads, or with a colon that lifts this and is
// dropped. Throws otherwise.
Name registered_name(Name given);

// After the callbacks "all modules loaded": checks what definitions say about each other and builds the indexes of
// groups, filters and recipes. Afterwards only descriptions, forced aliases and entities may change.
void finish_definitions();
bool definitions_finished();
void when_definitions_finished(void (*call)());  // for what other folders resolve then
unsigned definitions_version();                  // grows with every registration and alias

void check_definition(const ItemDef& def);  // throws what is wrong with it
std::string fault(const ToolCaps& tool);    // "" when nothing is wrong
Name alias_target(Name alias);              // one step; "" when it is no alias

}  // namespace engine
