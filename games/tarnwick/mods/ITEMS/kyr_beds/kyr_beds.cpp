/*
 * Enters the beds as a module with the modules it needs, and loads sleeping first, then beds, then
 * anchors.
 */
#include "kyr_beds/parts.h"

namespace tarnwick::kyr_beds {
namespace {

const Module module{"kyr_beds",
    {
        .needs = {"corvels_mvps", "kyr_dye", "kyr_explosions", "kyr_player", "kyr_sounds", "kyr_spawn", "kyr_title",
            "kyr_util", "kyr_weather", "kyr_worlds", "screwdriver", "doc", "kyr_achievements"},
    },
    [] {
      load_sleeping();
      load_beds();
      load_anchors();
    }};

}  // namespace
}  // namespace tarnwick::kyr_beds
