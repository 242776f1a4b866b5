// kyr_farming.cpp: the files of the module. growth.cpp tells how crops grow,
// planting.cpp how they come into the ground.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {
namespace {

void load() {
  load_growth();
  load_soil();
  load_hoes();
  load_wheat();
  load_pumpkins();
  load_melons();
  load_root_crops();
  load_sweet_berries();
}

const Module module{"kyr_farming",
    {
        .needs = {"kyr_core", "kyr_hunger", "kyr_sounds", "kyr_util", "kyr_worlds", "screwdriver", "kyr_armor",
            "mobs_yrm", "doc"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_farming
