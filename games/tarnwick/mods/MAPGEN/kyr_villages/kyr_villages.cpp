#include "kyr_villages/kyr_villages.h"
#include "doc/doc.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_villages {
namespace {

// Lies in the lowest corner of a chunk until somebody comes near. Its byte tells whether a village will stand there: so
// that is known after a restart, too.
constexpr Name marker = "kyr_villages:structblock";
constexpr std::uint8_t no_village = 0, coming = 1;
constexpr int max_height_difference = 56, half_map_chunk_size = 40;

void look_for_place(Pos low, Pos high, std::uint32_t seed) {
  if (high.y < 0 || seed % 77 != 17 || node_name(low) == marker) return;
  const bool fits = settlements::evaluate_heightmap() <= max_height_difference;
  if (!fits) log_action("Do not spawn village here as heightmap not good");
  set_node(low, {marker, fits ? coming : no_village});
}

void begin(Pos pos) {
  const bool comes = get_node(pos).byte == coming;
  swap_node(pos, {"air", 0});
  if (!comes) return;
  const Chunk chunk = chunk_at(pos);
  emerge(chunk.low, chunk.high, [chunk](Pos, Emerged, int remaining) {
    if (!remaining) build_a_settlement(chunk.low, chunk.high, chunk_seed(chunk.low));
  });
}

// The tool that places one by hand

Answer build_here(ItemStack&, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  if (!has_privilege(placer.name(), "server")) {
    tell(placer.name(), S("Placement denied. You need the “server” privilege to place villages.").str());
    return {};
  }
  const Pos reach{half_map_chunk_size, half_map_chunk_size, half_map_chunk_size};
  build_a_settlement(pointed.under - reach, pointed.under + reach, random_int(0, 32767));
  return {};
}

void register_items() {
  register_node("kyr_villages:stonebrickcarved",
      {
          .description = S("Chiseled Stone Village Bricks"),
          .groups = {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_core_stonebrick_carved.png"},
          .ground_content = false,
          .drop = "kyr_core:stonebrickcarved",
          .fields = {_doc_items_longdesc(doc::sub::items::temp::build()), _kyr_blast_resistance(6), _kyr_hardness(1.5)},
      });
  if (!is_creative("")) return;
  register_craftitem("kyr_villages:tool",
      {
          .description = "kyr_villages build tool",
          .inventory_image = "default_tool_woodshovel.png",
          .on_place = build_here,
      });
  kyr_wip::register_experimental_item("kyr_villages:tool");
}

void load() {
  register_node(marker, {.groups = {{"not_in_creative_inventory", 1}}, .draw = Draw::airlike});
  register_items();
  if (map_setting("mg_name") != "singlenode") kyr_mapgen_core::register_generator("villages", {}, look_for_place);
  register_load_action(
      {.name = marker, .label = "Begin villages", .nodes = {marker}, .every_time = true, .action = begin});
}

const Module module{"kyr_villages",
    {
        .needs = {"doc", "kyr_loot", "kyr_mapgen_core", "kyr_sounds", "kyr_structures", "kyr_util", "kyr_wip"},
    },
    load};

}  // namespace

void build_a_settlement(Pos low, Pos high, std::int64_t seed) {
  Random random(seed);
  const settlements::Plan plan = settlements::create_site_plan(high, low, random);
  if (plan.empty()) return;
  settlements::terraform(plan, random);
  settlements::paths(plan);
  settlements::place_schematics(plan, random);
}

}  // namespace tarnwick::kyr_villages
