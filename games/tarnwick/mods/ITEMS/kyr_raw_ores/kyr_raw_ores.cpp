// kyr_raw_ores.cpp: iron and gold as they come out of the rock.
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_raw_ores {
namespace {

// name is the capitalised form for descriptions; word goes into item names, pictures and recipes.
struct Metal {
  const char *name, *word, *longdesc;
};
// A new row needs more than its texts: its word must also fit the names in kyr_core, as "iron"
// does in "kyr_core:iron_ingot" and "kyr_core:ironblock", and the pictures for item and block.
constexpr Metal metals[] = {
    {"Iron", "iron", "Raw iron. You get it by mining an iron ore."},
    {"Gold", "gold", "Raw gold. You get it by mining a gold ore."},
};

void register_metal(const Metal& metal) {
  const Name raw = cat("kyr_raw_ores:raw_", metal.word), block = cat(raw, "_block");
  register_craftitem(raw,
      ItemDef{
          .description = S(cat("Raw ", metal.name).c_str()),
          .groups = {{"craftitem", 1}, {"blast_furnace_smeltable", 1}},
          .inventory_image = cat("kyr_raw_ores_raw_", metal.word, ".png"),
          .fields = {_doc_items_longdesc(S(metal.longdesc))},
      });
  register_node(block,
      ItemDef{
          .description = S(cat("Block of Raw ", metal.name).c_str()),
          .groups = {{"pickaxey", 2}, {"building_block", 1}, {"blast_furnace_smeltable", 1}},
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .tiles = {cat("kyr_raw_ores_raw_", metal.word, "_block.png")},
          .ground_content = false,
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(6),
              _doc_items_longdesc(S(
                  cat("A block of raw ", metal.word, " is ornamental, and a compact way to store raw ", metal.word, ".")
                      .c_str()))},
      });
  // Nine pieces make a block and the next recipe gives nine back, so packing neither gains nor
  // loses ore.
  register_shaped(block, {{raw, raw, raw}, {raw, raw, raw}, {raw, raw, raw}});
  register_shaped(cat(raw, " 9"), {{block}});
  register_cooking(cat("kyr_core:", metal.word, "_ingot"), raw, 10);
  // The time is nine times the 10 of a single piece, so smelting a block is no quicker than
  // smelting its nine pieces; change both together.
  register_cooking(cat("kyr_core:", metal.word, "block"), block, 90);
}

void load() {
  for (const Metal& metal : metals) register_metal(metal);
}

// The smelting recipes yield items of kyr_core, hence the need for it.
const Module module{"kyr_raw_ores", {.needs = {"kyr_core"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_raw_ores
