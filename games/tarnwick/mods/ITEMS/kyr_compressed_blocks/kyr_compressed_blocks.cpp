// kyr_compressed_blocks.cpp: nine cobblestones in one block, nine of these in the next, and so on.
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_compressed_blocks {
namespace {

struct Level {
  const char *id, *description;
  double hardness, blast_resistance;
};
constexpr Level levels[] = {
    {"compressed_cobblestone", "Compressed Cobblestone", 3, 11},
    {"double_compressed_cobblestone", "Double Compressed Cobblestone", 4, 19},
    {"triple_compressed_cobblestone", "Triple Compressed Cobblestone", 5, 33},
    {"quadruple_compressed_cobblestone", "Quadruple Compressed Cobblestone", 7, 58},
    {"quintuple_compressed_cobblestone", "Quintuple Compressed Cobblestone", 9, 102},
    {"sextuple_compressed_cobblestone", "Sextuple Compressed Cobblestone", 12, 179},
    {"septuple_compressed_cobblestone", "Septuple Compressed Cobblestone", 16, 313},
    {"octuple_compressed_cobblestone", "Octuple Compressed Cobblestone", 21, 548},
};

void load() {
  // Each pass builds on the block of the pass before, so the order of the table is the order of
  // pressing: the second level takes 9 x 9 = 81 cobblestones, the eighth 9^8 = 43,046,721.
  Name below = "kyr_core:cobble";
  Text below_text = S("Cobblestone");
  for (const Level& level : levels) {
    const Name name = cat("kyr_compressed_blocks:", level.id);
    ItemDef def{
        .description = S(level.description),
        .groups = {{"pickaxey", 1}, {"stone", 1}, {"building_block", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = {cat("kyr_compressed_blocks_", level.id, ".png")},
        .fields = {_kyr_hardness(level.hardness), _kyr_blast_resistance(level.blast_resistance),
            _doc_items_hidden(false),
            _doc_items_longdesc(S(
                "@1 is a decorative block made from 9 @2. It is useful for saving space in your inventories.",
                S(level.description), below_text))},
    };
    // Compares addresses, which works because the loop takes each level by reference; a copy would
    // never match. A level added at the end of the table takes over this drop from the octuple
    // one.
    if (&level == std::end(levels) - 1) {  // the pressure has made something of it
      def.drop = Drop(2, {{{"kyr_core:diamond 9"}}, {{"kyr_nether:netherite_scrap 18"}}});
      // The block no longer drops itself, so silk touch is what still yields it whole.
      def.fields.add(_kyr_silk_touch_drop(true));
    }
    register_node(name, def);
    // One step up and the same step back, so nothing is gained or lost. Both recipes need the
    // lower name, so `below` may move on only after them.
    const Name b = below;
    register_shaped(name, {{b, b, b}, {b, b, b}, {b, b, b}});
    register_shaped(cat(b, " 9"), {{name}});
    below = name;
    below_text = def.description;
  }
}

const Module module{"kyr_compressed_blocks", {.needs = {"kyr_core", "kyr_sounds"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_compressed_blocks
