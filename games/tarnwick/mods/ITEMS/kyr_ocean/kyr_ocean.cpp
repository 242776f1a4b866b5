/*
 * Joins the parts of the module and holds the sounds and refusal texts that its plants share. On
 * loading, each part registers its own nodes in the order given in load. The two texts build on
 * each other: why_not_rooted asks why_not_planted first and adds the question of the right floor.
 */
#include "kyr_ocean/kyr_ocean.h"

namespace tarnwick::kyr_ocean {
namespace {

void load() {
  for (void (*part)() : {load_prismarine, load_corals, load_seagrass, load_kelp, load_sea_pickles}) part();
}

const Module module{"kyr_ocean", {.needs = {"kyr_core", "kyr_util", "doc", "screwdriver", "kyrx_core"}}, load};

}  // namespace

Sounds coral_plant_sounds() {
  return kyr_sounds::node_sound_leaves_defaults({.footstep = kyr_sounds::node_sound_dirt_defaults().footstep});
}

Sounds planted_sounds(const ItemDef& floor) {
  const Sounds leaves = kyr_sounds::node_sound_leaves_defaults();
  Sounds sounds = floor.sounds;
  sounds.dig = leaves.dig;
  sounds.dug = leaves.dug;
  sounds.place = leaves.place;
  return sounds;
}

std::string why_not_planted(Object, const Pointed& aimed) {
  const bool is_taken = aimed.kind == Pointed::node && def_at(aimed.under).draw == Draw::rooted_plant;
  return is_taken ? "what grows there is in the way: dig it first" : "";
}

std::string why_not_rooted(Object planter, const Pointed& aimed) {
  const std::string why = why_not_planted(planter, aimed);
  // On a node that can't be walked on, such as water, the wrong floor isn't the trouble, so no
  // reason is given and the empty text returns.
  if (!why.empty() || aimed.kind != Pointed::node || !def_at(aimed.under).walkable) return why;
  const bool bears = std::ranges::count(floors, node_name(aimed.under), &Floor::node) > 0;
  return bears ? "" : "it takes root in water, and only on dirt, sand and gravel";
}

}  // namespace tarnwick::kyr_ocean
