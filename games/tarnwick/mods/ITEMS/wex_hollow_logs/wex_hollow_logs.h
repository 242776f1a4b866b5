// Logs with a hole along their length, registered while the game loads.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_hollow_logs {

struct HollowLog {
  const char *name, *stripped_name;
  Text desc, stripped_desc;
  bool not_flammable;
};
void register_hollow_log(const HollowLog& log);  // "MODULE:NAME_hollow" and "MODULE:STRIPPED_hollow"
void register_craft(
    Name material, const std::string& result);  // four logs in a ring give four "wex_hollow_logs:RESULT_hollow"

// Those of this module, and the modules whose logs they are made of.
struct OwnLog {
  HollowLog log;
  const char* module;
};
inline constexpr OwnLog logs[] = {
    {{"tree", "stripped_oak", "Hollow Oak Log", "Stripped Hollow Oak Log", false}, "kyr_core"},
    {{"acaciatree", "stripped_acacia", "Hollow Acacia Log", "Stripped Hollow Acacia Log", false}, "kyr_core"},
    {{"birchtree", "stripped_birch", "Hollow Birch Log", "Stripped Hollow Birch Log", false}, "kyr_core"},
    {{"darktree", "stripped_dark_oak", "Hollow Dark Oak Log", "Stripped Hollow Dark Oak Log", false}, "kyr_core"},
    {{"jungletree", "stripped_jungle", "Hollow Jungle Log", "Stripped Hollow Jungle Log", false}, "kyr_core"},
    {{"sprucetree", "stripped_spruce", "Hollow Spruce Log", "Stripped Hollow Spruce Log", false}, "kyr_core"},
    {{"cherrytree", "stripped_cherrytree", "Hollow Cherry Log", "Stripped Hollow Cherry Log", false},
        "kyr_cherry_blossom"},
    {{"mangrove_tree", "mangrove_stripped", "Hollow Mangrove Log", "Stripped Hollow Mangrove Log", false},
        "kyr_mangrove"},
    {{"crimson_hyphae", "stripped_crimson_hyphae", "Hollow Crimson Stem", "Stripped Hollow Crimson Stem", true},
        "kyr_crimson"},
    {{"warped_hyphae", "stripped_warped_hyphae", "Hollow Warped Stem", "Stripped Hollow Warped Stem", true},
        "kyr_crimson"},
};

}  // namespace tarnwick::wex_hollow_logs
