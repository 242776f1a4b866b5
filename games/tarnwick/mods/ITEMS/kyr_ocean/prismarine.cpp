/*
 * Registers the sea lantern, three prismarine blocks, the two items they are made from, and the
 * recipes that join them. It is all done in one call of load_prismarine, with no state kept
 * afterwards. The three blocks share one definition and differ only by their rows in a table.
 * Lanterns give back crystals when dug, but fewer than they cost.
 */
#include "doc/doc.h"
#include "kyr_ocean/kyr_ocean.h"

namespace tarnwick::kyr_ocean {
namespace {

struct Block {
  Name name;
  const char *description, *image;
  // Length of the animation. Zero means a still image, and it also picks the help text: only a
  // block with a time above zero is described as changing its color.
  double seconds;
};
constexpr Block blocks[] = {
    {"kyr_ocean:prismarine", "Prismarine", "kyr_ocean_prismarine_anim.png", 45.0},
    {"kyr_ocean:prismarine_brick", "Prismarine Bricks", "kyr_ocean_prismarine_bricks.png", 0},
    {"kyr_ocean:prismarine_dark", "Dark Prismarine", "kyr_ocean_prismarine_dark.png", 0},
};

}  // namespace

void load_prismarine() {
  // At most one entry of the drop list is given, tried in order: three crystals at one chance in
  // two, otherwise two. The entry without rarity must stay last, or the other would not be
  // reached. Silk touch gives the lantern itself, and the fortune drop has its own range, starting
  // from the same 2 to 3 crystals.
  register_node("kyr_ocean:sea_lantern",
      ItemDef{
          .description = S("Sea Lantern"),
          .groups = {{"handy", 1}, {"building_block", 1}, {"material_glass", 1}},
          .sounds = kyr_sounds::node_sound_glass_defaults(),
          .tiles = {Tile("kyr_ocean_sea_lantern.png", 32, 32, 1.25)},
          .byte_kind = ByteKind::facing,
          .light_source = 14,
          .ground_content = false,
          .drop = {1, {{.items = {"kyr_ocean:prismarine_crystals 3"}, .rarity = 2.0},
                          {.items = {"kyr_ocean:prismarine_crystals 2"}}}},
          .fields = {_doc_items_longdesc(S("Sea lanterns are decorative light sources which look great underwater but "
                                           "can be placed anywhere.")),
              _kyr_hardness(0.3), _kyr_blast_resistance(0.3), _kyr_silk_touch_drop(true),
              _kyr_fortune_drop(FortuneDrop{
                  .discrete_uniform_distribution = true,
                  .items = {"kyr_ocean:prismarine_crystals"},
                  .min_count = 2,
                  .max_count = 3,
                  .cap = 5,
              })},
      });
  // The rows hold plain text, so S is applied to the description here, at registration.
  for (const Block& b : blocks)
    register_node(b.name,
        ItemDef{
            .description = S(b.description),
            .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}},
            .sounds = kyr_sounds::node_sound_stone_defaults(),
            .tiles = {b.seconds ? Tile(b.image, 32, 32, b.seconds) : Tile(b.image)},
            .ground_content = false,
            .fields = {_doc_items_longdesc(
                           b.seconds ? S("Prismarine is used as a building block. It slowly changes its color.")
                                     : doc::sub::items::temp::build()),
                _kyr_hardness(1.5), _kyr_blast_resistance(6)},
        });
  const auto craftitem = [](Name name, Text description, Text image) {
    register_craftitem(name,
        ItemDef{
            .description = description,
            .groups = {{"craftitem", 1}},
            .inventory_image = image,
            .fields = {_doc_items_longdesc(doc::sub::items::temp::craftitem())},
        });
  };
  craftitem("kyr_ocean:prismarine_crystals", S("Prismarine Crystals"), "kyr_ocean_prismarine_crystals.png");
  craftitem("kyr_ocean:prismarine_shard", S("Prismarine Shard"), "kyr_ocean_prismarine_shard.png");

  // Short names keep the grids readable. A lantern takes 4 shards and 5 crystals, and digging it
  // returns 2 or 3 of the crystals without fortune. The blocks take 4 shards, 9 shards, and 8
  // shards around a black dye, so the grids don't clash.
  const Name s = "kyr_ocean:prismarine_shard", c = "kyr_ocean:prismarine_crystals";
  register_shaped("kyr_ocean:sea_lantern", {{s, c, s}, {c, c, c}, {s, c, s}});
  register_shaped("kyr_ocean:prismarine", {{s, s}, {s, s}});
  register_shaped("kyr_ocean:prismarine_brick", {{s, s, s}, {s, s, s}, {s, s, s}});
  register_shaped("kyr_ocean:prismarine_dark", {{s, s, s}, {s, "kyr_dye:black", s}, {s, s, s}});
}

}  // namespace tarnwick::kyr_ocean
