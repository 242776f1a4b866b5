// The start-up of the module.
#include "world_storage/world_storage.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

struct SharedVars {
  Vars vars;
};
PerGame<SharedVars> shared_vars;

void load() {
  Vars& v = shared_vars->vars;
  v.flags.loot_crates = settings().flag("br_enable_loot_crates", false);
  v.mapgen = map_setting("mg_name");
  // Only the setting of the world changes to singlenode; v.mapgen keeps the "v7" that was read
  // above.
  if (v.mapgen == "v7") {
    set_map_setting("mg_name", "singlenode", true);
    set_map_setting("mg_flags", "nocaves,nodungeons,light,decorations,biomes,ores", true);
  }
  set_map_setting("chunksize", "5", true);  // the rooms of the levels fit into no other
  v.dev_mode = is_creative("") || v.mapgen == "flat";
  const Value* const generator = world_storage::get_key("br_mapgen");
  // A flat world decides for itself, then comes what the world has stored, and "main" is left for
  // worlds without an entry.
  v.generator = v.mapgen == "flat" ? "flat" : generator ? generator->text() : "main";

  // The parts run in this order, after the variables are filled, so they can read vars() while
  // loading. Achievements come before their form, and so their handler for joining is added first.
  for (void (*part)() : {load_creative, load_core, load_sounds, load_spawn, load_level_tracker, load_achievements,
           load_credits, load_mapgen, load_rebirth, load_scare, load_achievement_formspec, load_flashlight,
           load_relocator, load_main_nodes, load_fixtures, load_loot_sources, load_portals, load_water})
    part();
}

const Module module{"br_core", {.needs = {"world_storage", "tulm_util", "player_info"}}, load};

}  // namespace

const Vars& vars() { return shared_vars->vars; }

}  // namespace lumquist::br_core
