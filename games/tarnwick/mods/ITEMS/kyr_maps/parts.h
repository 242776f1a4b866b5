#pragma once
#include "kyr_maps/kyr_maps.h"

namespace tarnwick::kyr_maps {

inline constexpr Name empty_map = "kyr_maps:empty_map", filled_map = "kyr_maps:filled_map";
inline constexpr int side = 128;

// drawing.cpp
struct NodeColor {
  double red, green, blue, alpha;
};
using NodeColors = std::map<Name, std::vector<NodeColor>>;  // by the node's byte when there are several
NodeColors read_colors(const std::string& path);            // throws when it can't be read
std::string draw_map(Pos low, const NodeColors& colors);    // as a TGA file

void register_map_items();
void register_map_view();

}  // namespace tarnwick::kyr_maps
