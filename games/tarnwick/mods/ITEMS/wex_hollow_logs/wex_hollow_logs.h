// Logs with a hole along their length, registered while the game loads.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_hollow_logs {

struct HollowLog { const char *name, *stripped_name; Text description, stripped_description; bool not_flammable; };
void register_hollow_log(const HollowLog& log);             // "MODULE:NAME_hollow" and "MODULE:STRIPPED_hollow"
void register_craft(Name material, const std::string& result);  // four logs in a ring give four "wex_hollow_logs:RESULT_hollow"

}  // namespace tarnwick::wex_hollow_logs
