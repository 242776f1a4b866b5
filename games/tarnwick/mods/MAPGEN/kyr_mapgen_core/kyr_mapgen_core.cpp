/*
 * Declares the module with the modules it needs and, when it loads, runs the loaders of its parts
 * one after another, roles first.
 */
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

void load() {
  load_roles();
  load_chain();
  load_ores();
  load_settings();
  load_layers();
  load_classic();
  load_structures();
  load_colors();
}

const Module module{"kyr_mapgen_core",
    {
        .needs = {"kyr_init", "kyr_core", "kyr_nether", "kyr_structures", "kyr_blackstone", "kyr_deepslate",
            "kyr_copper"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_mapgen_core
