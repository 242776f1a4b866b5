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

}  // namespace tarnwick::kyr_ocean
