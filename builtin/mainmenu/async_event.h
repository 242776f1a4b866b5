// Work that goes on beside the menu, and what is done with its result.
#pragma once
#include "engine/base/closure.h"
#include "engine/menu/jobs.h"

namespace mainmenu {

// The callback gets the result between the events of the menu. False when the parameter can't be passed on; nothing
// begins then.
bool menu_run_async(
    engine::Job function, const engine::Value& parameter, engine::Closure<void(const engine::Value& result)> callback);
void init_async();  // when the menu opens

}  // namespace mainmenu
