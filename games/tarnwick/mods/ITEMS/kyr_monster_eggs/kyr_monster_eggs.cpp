// kyr_monster_eggs.cpp: blocks that look like stone until a silverfish pops out.
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_monster_eggs {
namespace {

// One infested block. natural becomes ground_content, which lets the map generator carve caves
// through the block; only plain stone has it.
struct Infested {
  const char *subname, *description, *texture;
  bool natural;
  double hardness;
};
// The subname ends the registered name, so "cobble" becomes "kyr_monster_eggs:monster_egg_cobble".
constexpr Infested blocks[] = {
    {"stone", "Infested Stone", "default_stone.png", true, 0.75},
    {"cobble", "Infested Cobblestone", "default_cobble.png", false, 1.0},
    {"stonebrick", "Infested Stone Bricks", "default_stone_brick.png", false, 0.75},
    {"stonebrickcracked", "Infested Cracked Stone Bricks", "kyr_core_stonebrick_cracked.png", false, 0.75},
    {"stonebrickmossy", "Infested Mossy Stone Bricks", "kyr_core_stonebrick_mossy.png", false, 0.75},
    {"stonebrickcarved", "Infested Chiseled Stone Bricks", "kyr_core_stonebrick_carved.png", false, 0.75},
};

// In a creative world nobody wants them.
void release_silverfish(Pos pos) {
  // The empty name asks about the world as a whole and not about the digger, so a creative player
  // in an ordinary world still releases one.
  if (!is_creative("")) add_entity(pos, "mobs_yrm:silverfish");
}

// All blocks share the handler and drop nothing, so the silverfish is all one gets. It hangs on
// after_dig, which runs when somebody digs the block and not when code merely removes it.
void load() {
  for (const Infested& block : blocks)
    register_node(cat("kyr_monster_eggs:monster_egg_", block.subname),
        ItemDef{
            .description = S(block.description),
            .groups = {{"dig_immediate", 3}, {"spawns_silverfish", 1}, {"deco_block", 1}},
            .sounds = kyr_sounds::node_sound_stone_defaults(),
            .tiles = {block.texture},
            .ground_content = block.natural,
            .drop = nothing,
            .after_dig = release_silverfish,
            .fields = {_kyr_hardness(block.hardness), _kyr_blast_resistance(0.75), _tt_help(S("Hides a silverfish")),
                _doc_items_longdesc(S("When an infested block is broken, a silverfish pops out. It looks exactly like "
                                      "its normal counterpart."))},
        });
}

const Module module{"kyr_monster_eggs", {.needs = {"kyr_core"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_monster_eggs
