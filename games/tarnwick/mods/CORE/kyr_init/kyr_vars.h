// The game's variables: its version, the heights of its dimensions, and the arithmetic of blocks and chunks.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_vars {

// Heights of the dimensions, both ends included. Map generation may lay them out anew while it loads.
struct Vars {
  double map_version = 0;
  double redstone_tick = 0.1;
  int mg_overworld_min = 0, mg_overworld_max = 0, mg_overworld_max_official = 0;
  int mg_bedrock_overworld_min = 0, mg_bedrock_overworld_max = 0;
  int mg_lava_overworld_max = 0;
  bool mg_lava = true, mg_bedrock_is_rough = true, mg_dungeons = true;
  int mg_nether_min = 0, mg_nether_max = 0, mg_lava_nether_max = 0;
  int mg_bedrock_nether_bottom_min = 0, mg_bedrock_nether_bottom_max = 0, mg_bedrock_nether_top_min = 0, mg_bedrock_nether_top_max = 0;
  int mg_end_min = 0, mg_end_max = 0, mg_end_max_official = 0;
  Vec mg_end_platform_pos{0, 0, 0}, mg_end_exit_portal_pos{0, 0, 0};
  int mg_realm_barrier_overworld_end_min = 0, mg_realm_barrier_overworld_end_max = 0;
};
Vars& vars();

Pos pos_to_block(Vec pos);
Pos pos_to_chunk(Vec pos);
std::uint32_t get_chunk_number(Vec pos);
void add_chunk(Pos pos);       // it has been generated
bool is_generated(Pos pos);
// With `force` it loads or generates the node.
Node get_node(Pos pos, bool force = false);

}  // namespace tarnwick::kyr_vars
