// Rails of one's own. What a definition says itself goes before what all rails have in common.
#pragma once
#include "corvels/corvels.h"
#include "kyr_minecarts/kyr_minecarts.h"

namespace tarnwick::kyr_minecarts {

inline constexpr struct { int STANDARD, CURVES; } RAIL_GROUPS{1, 2};  // ratings of the group "rail"

struct RailRecipe {
  int count;
  List<List<Name>> rows;
};
inline constexpr Field<RailRecipe> craft{"craft"};  // registered with the node, which doesn't keep it

void register_rail(Name itemstring, const ItemDef& definition);  // needs tiles and a description
void register_rail_sloped(Name itemstring, const ItemDef& definition);

// Families. The straight shape has the given name; the others add an ending. All drop the straight one unless the
// definition says otherwise. Tiles: straight, curved, the two branches without and with power, crossing.
void register_curves_rail(Name base_name, const List<Text>& tiles, const ItemDef& definition);
void register_straight_rail(Name base_name, const List<Text>& tiles, const ItemDef& definition);

// Along these links power runs from rail to rail.
inline constexpr std::array<corvel::Rule, 14> rail_rules_long{{{-1, 0, 0, true}, {1, 0, 0, true}, {0, -1, 0, true},
    {0, 1, 0, true}, {0, 0, -1, true}, {0, 0, 1, true}, {1, 1, 0}, {1, -1, 0}, {-1, 1, 0}, {-1, -1, 0}, {0, 1, 1},
    {0, -1, 1}, {0, 1, -1}, {0, -1, -1}}};

namespace text {
inline constexpr const char* railuse =
    "Place them on the ground to build your railway, the rails will automatically connect to each other and will turn "
    "into curves, T-junctions, crossings and slopes as needed. To branch off a finished line, lay the branch up to it, "
    "then dig up the rail of the line where they meet and place it again.";
}

}  // namespace tarnwick::kyr_minecarts
