// Mangroves grow in mud and shallow water, on roots that fill with it.
#pragma once
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_mangrove {
inline constexpr Name
    log = "kyr_mangrove:mangrove_tree",
    stripped = "kyr_mangrove:mangrove_stripped", planks = "kyr_mangrove:mangrove_wood",
    roots = "kyr_mangrove:mangrove_roots", propagule = "kyr_mangrove:propagule";

// The files of the module, in the order in which they load.
void load_wood();  // the species and what is built of it
void load_roots();
void load_propagules();  // young trees and how they grow
}  // namespace tarnwick::kyr_mangrove
