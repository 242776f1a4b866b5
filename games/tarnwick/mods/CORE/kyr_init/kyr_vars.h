// The game's variables: its version, the look of its forms, the heights of its dimensions, and the arithmetic of map
// blocks and chunks. Constant once the game has loaded, but for `mg_dungeons`.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_vars {

inline constexpr const char* gui_slots = "listcolors[#9990;#FFF7;#FFF0;#000;#FFF]";
inline constexpr const char* gui_nonbg =
    "listcolors[#9990;#FFF7;#FFF0;#000;#FFF]"
    "style_type[image_button;border=false;bgimg=kyr_inventory_button9.png;"
    "bgimg_pressed=kyr_inventory_button9_pressed.png;bgimg_middle=2,2]"
    "style_type[button;border=false;bgimg=kyr_inventory_button9.png;"
    "bgimg_pressed=kyr_inventory_button9_pressed.png;bgimg_middle=2,2]"
    "style_type[field;textcolor=#323232]"
    "style_type[label;textcolor=#323232]"
    "style_type[textarea;textcolor=#323232]"
    "style_type[checkbox;textcolor=#323232]";
inline constexpr const char* gui_bg_color = "bgcolor[#00000000]";
inline constexpr const char* gui_bg_img = "background9[1,1;1,1;kyr_base_textures_background9.png;true;7]";
inline constexpr Vec tool_wield_scale{1.8, 1.8, 1};
inline constexpr double redstone_tick = 0.1;

enum class Mode : std::uint8_t { normal, singlenode, classic_superflat };

// All heights are included in what they bound.
struct Vars {
  double map_version;
  Mode mode;

  int chunksize, MAP_BLOCKSIZE, mapgen_limit, MAX_MAP_GENERATION_LIMIT;
  int central_chunk_offset_in_nodes, chunk_size_in_nodes, mapgen_edge_min, mapgen_edge_max;

  int mg_overworld_min, mg_overworld_max, mg_overworld_max_official;
  int mg_bedrock_overworld_min, mg_bedrock_overworld_max, mg_lava_overworld_max;
  bool mg_lava, mg_bedrock_is_rough;

  int mg_nether_min, mg_nether_max, mg_nether_deco_max, mg_lava_nether_max;
  int mg_bedrock_nether_bottom_min, mg_bedrock_nether_bottom_max, mg_bedrock_nether_top_min, mg_bedrock_nether_top_max;
  std::optional<int> mg_flat_nether_floor, mg_flat_nether_ceiling;  // only in flat worlds

  int mg_end_min, mg_end_max, mg_end_max_official;
  Pos mg_end_platform_pos, mg_end_exit_portal_pos;
  int mg_realm_barrier_overworld_end_min, mg_realm_barrier_overworld_end_max;
  bool mg_dungeons;  // map generation sets it when it loads
};
Vars& vars();

Pos pos_to_block(Vec pos);                // counted in map blocks
Pos pos_to_chunk(Vec pos);                // counted in chunks
std::uint32_t get_chunk_number(Vec pos);  // another one for each chunk
void add_chunk(Pos pos);                  // the chunk has been generated
bool is_generated(Pos pos);               // since the server started
// Tries harder than a plain read: loads the node's block, and with `force` generates it.
Node get_node(Pos pos, bool force = false);

}  // namespace tarnwick::kyr_vars
