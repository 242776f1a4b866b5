// colors.cpp: grass, leaves, vines and water have the colours of their biome, as an index in their parameter byte. The
// engine places them without it; new land gets it here, and so does old land that was stored without.
#include "kyr_biomes/kyr_biomes.h"
#include "kyr_mapgen_core/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

using kyr_biomes::_kyr_biome_type, kyr_biomes::_kyr_foliage_palette_index, kyr_biomes::_kyr_grass_palette_index,
    kyr_biomes::_kyr_water_palette_index;

constexpr Name grass = "group:grass_palette", leaves = "group:foliage_palette",
               vines = "group:foliage_palette_wallmounted", water = "group:water_palette", seagrass = "group:seagrass";
constexpr int seagrass_shape = 3;

// Eight bytes belong to each colour, one for every wall that a vine can hang on.
int vine_byte(int color, int old) { return color * 8 + old % 8; }

// Gives those nodes of a chunk of the overworld another byte: to(position, old byte), or none.
template <class To> Changes set_bytes(Pos low, Pos high, Name nodes, To to) {
  Changes done;
  if (low.y > vars().mg_overworld_max || high.y < vars().mg_overworld_min) return done;
  for (Pos pos : find_nodes(low, high, {nodes})) {
    std::uint8_t& byte = chunk_buffer().bytes[chunk_buffer().index(pos)];
    if (const std::optional<int> wanted = to(pos, byte); wanted && *wanted != byte) {
      byte = static_cast<std::uint8_t>(*wanted);
      done.changed = true;
    }
  }
  return done;
}

// The colours of a chunk's columns. Biomes of the game have them, those that others have added may not.
class ColumnColors {
 public:
  explicit ColumnColors(const Field<int>& index) : index_(index) {}
  std::optional<int> at(Pos pos) {
    const ChunkBuffer& buffer = chunk_buffer();
    if (buffer.biomes().empty()) return {};
    const int id = buffer.biomes()[buffer.column(pos.x, pos.z)];
    if (id != biome_) {
      biome_ = id;
      color_ = {};
      if (const Biome* biome = find_biome(id); biome && biome->fields[_kyr_biome_type]) color_ = biome->fields[index_];
    }
    return color_;
  }

 private:
  const Field<int>& index_;
  int biome_ = -1;  // the last one: neighbours are alike
  std::optional<int> color_;
};

Changes set_palette(Pos low, Pos high, Name nodes, const Field<int>& index) {
  ColumnColors colors(index);
  return set_bytes(low, high, nodes, [&](Pos pos, int) { return colors.at(pos); });
}
Changes set_grass_palette(Pos low, Pos high) { return set_palette(low, high, grass, _kyr_grass_palette_index); }
Changes set_water_palette(Pos low, Pos high) { return set_palette(low, high, water, _kyr_water_palette_index); }
Changes set_foliage_palette(Pos low, Pos high) {
  Changes done = set_palette(low, high, leaves, _kyr_foliage_palette_index);
  ColumnColors colors(_kyr_foliage_palette_index);
  done.changed |= set_bytes(low, high, vines, [&](Pos pos, int old) {
    const std::optional<int> color = colors.at(pos);
    return color ? std::optional(vine_byte(*color, old)) : std::nullopt;
  }).changed;
  return done;
}
Changes set_seagrass_param2(Pos low, Pos high) {
  return set_bytes(low, high, seagrass, [](Pos, int) { return std::optional(seagrass_shape); });
}

// Where nodes stand already. What they remember stays: leaves that a player has placed never decay.
void recolor(Pos pos, const Node& node, int byte) {
  if (node.byte != byte) swap_node(pos, {node.name, byte});
}
void recolor_foliage(Pos pos, const Node& node) {
  const int color = kyr_util::get_palette_indexes_from_pos(pos).foliage;
  recolor(pos, node, group(node, "foliage_palette_wallmounted") ? vine_byte(color, node.byte) : color);
}

// Trees reach over the sides and the top of their chunk.
void fix_foliage_missed(Pos low, Pos high) {
  if (high.y < 0) return;
  for (Pos pos : find_nodes(low - Pos{6, 0, 6}, high + Pos{6, 14, 6}, {leaves, vines}))
    recolor_foliage(pos, get_node(pos));
}

// Leaves of a player once had the byte 1; now the node itself remembers who has placed it.
void repair_foliage(Pos pos, const Node& node) {
  if (node.byte != 1 || matches(node.name, {"kyr_mangrove:mangroveleaves", "kyr_core:vine"}))
    return recolor_foliage(pos, node);
  remove_node(pos);
  place_node(ItemStack(node.name), {}, pointed_node(pos, pos.above()), {});
}

struct Repair {
  Name name;
  const char* label;
  List<Name> nodes;
  Handler<void(Pos, const Node&)> action;
};

}  // namespace

void load_colors() {
  if (!generator_is("v6") && !generator_is("singlenode")) {
    register_generator("block_fixes_grass", set_grass_palette, {}, 9999);
    register_generator("block_fixes_foliage", set_foliage_palette, {}, 9999);
    register_generator("block_fixes_water", set_water_palette, {}, 9999);
    register_generator("block_fixes_seagrass", set_seagrass_param2, {}, 9999);
  }
  register_generator("fix_foliage_missed", {}, fix_foliage_missed);
  for (const Repair& repair : {
           Repair{"kyr_mapgen_core:fix_grass_palette_indexes", "Fix grass palette indexes", {grass},
               [](Pos pos, const Node&node) { recolor(pos, node, kyr_util::get_palette_indexes_from_pos(pos).grass); }},
           Repair{"kyr_mapgen_core:fix_foliage_palette_indexes", "Fix foliage palette indexes", {leaves, vines},
               repair_foliage},
           Repair{"kyr_mapgen_core:fix_water_palette_indexes", "Fix water palette indexes", {water},
               [](Pos pos, const Node&node) { recolor(pos, node, kyr_util::get_palette_indexes_from_pos(pos).water); }},
           Repair{"kyr_mapgen_core:fix_incorrect_seagrass", "Fix incorrect seagrass", {seagrass},
               [](Pos pos, const Node&node) { recolor(pos, node, seagrass_shape); }},
       })
    register_load_action({.name = repair.name, .label = repair.label, .nodes = repair.nodes, .action = repair.action});
}

}  // namespace tarnwick::kyr_mapgen_core
