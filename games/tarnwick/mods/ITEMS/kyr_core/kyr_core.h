// The base blocks of every world, their trees, and the rules by which they grow, spread, melt and decay.
#pragma once
#include "corvels_mvps/corvels_mvps.h"
#include "kyr_autogroup/kyr_autogroup.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_core {

inline constexpr double repair = 0.05;  // the share of a tool's life that repairing adds
const FortuneDrop& fortune_drop_ore();  // what fortune does to ores

// What slime and honey take along when they are moved: all neighbours, but for a piston that only touches them with its
// pushing face, and the one that slips off.
corvel::Sticky sticky_neighbours(Pos block, std::optional<Pos> piston, Name slips);

// Redstone ore glows for a while after a punch or a step: `lit` is that form of it.
void register_redstone_ore(Name name, const ItemDef& def, Name lit, Text lit_description);

// Wood species, while the game loads. Names are without their module.
void register_tree_trunk(const std::string& subname, Text description_trunk, Text description_bark, Text longdesc,
    Text tile_inner, Text tile_bark, Name stripped_variant);
void register_stripped_trunk(const std::string& subname, Text description_trunk, Text description_bark, Text longdesc,
    Text longdesc_bark, Text tile_inner, Text tile_bark);
void register_wooden_planks(const std::string& subname, Text description, List<Tile> tiles);
struct Leaves {
  Text description, longdesc;
  List<Tile> tiles;
  Text color, palette;  // with a palette the parameter byte is a colour of it, at first that of the biome
  Name sapling;
  bool drop_apples;
  List<double> sapling_rarities;  // for the fortune levels 0 to 3, and perhaps 4
  int foliage_palette;            // 1: whoever repairs the colours of biomes looks after it
};
void register_leaves(const std::string& subname, const Leaves& leaves);
void register_sapling(
    const std::string& subname, Text description, Text longdesc, Text tooltip, Text texture, Box selection_box);
void update_leaves(Pos pos, const Node& old);                                 // after a trunk has gone
void make_player_leaves(Pos pos);                                             // they never decay
inline constexpr Field<Name> _kyr_stripped_variant{"_kyr_stripped_variant"};  // what an axe makes of a log

void update_trapdoor(Pos pos, Name event);  // "place" or "destruct" of a ladder or vine
void add_stained_glass(Text description, Name dye, const std::string& color);

// Trees. Nobody checks the space, and the sapling has gone already. Those with a trunk of 2x2 nodes are told its corner
// with the lower x and the higher z.
inline constexpr int OAK_TREE_ID = 1, DARK_OAK_TREE_ID = 2, SPRUCE_TREE_ID = 3, ACACIA_TREE_ID = 4, JUNGLE_TREE_ID = 5,
                     BIRCH_TREE_ID = 6;
struct TreeForm {
  bool two_by_two = false, balloon = false;
};
void generate_tree(Pos pos, int type = OAK_TREE_ID, TreeForm form = {});
void generate_v6_oak_tree(Pos pos);
void generate_balloon_oak_tree(Pos pos);
void generate_oak_tree(Pos pos);
void generate_birch_tree(Pos pos);
void generate_v6_spruce_tree(Pos pos);
void generate_spruce_tree(Pos pos);
void generate_huge_spruce_tree(Pos pos);
void generate_acacia_tree(Pos pos);
void generate_dark_oak_tree(Pos pos);
void generate_v6_jungle_tree(Pos pos);
void generate_jungle_tree(Pos pos);
void generate_huge_jungle_tree(Pos pos);
void update_sapling_foliage_colors(Pos pos);
bool check_growth_width(Pos pos, int width, int height);  // whether a tree of that size has room above the position
bool grow_sapling(Pos pos, const Node& node);             // false for what is no sapling

// The node with the colour of the biome at its position; written by whoever asks.
Node get_grass_block_type(Pos pos, Name name = {});
Node get_foliage_block_type(Pos pos);
Node get_water_block_type(Pos pos);

// Snow cover and ice.
void melt_ice(Pos pos);  // also where it was: water, or nothing over air and in the underworld
void register_snowed_node(Name snowed, Name clear, List<Tile> tiles, Maybe<Sounds> sounds, bool clear_colorization,
    Text description, Maybe<int> grass_palette = {});  // the clear one names it in `_kyr_snowed`
void clear_snow_dirt(Pos pos, const Node& node);       // once nothing covers it any more
void on_snowable_construct(Pos pos);
void on_snow_construct(Pos pos);
void after_snow_destruct(Pos pos);

bool supports_vines(Name node);                         // full blocks do
bool check_vines_supported(Pos pos, const Node& vine);  // whether it clings to something or hangs from its like

}  // namespace tarnwick::kyr_core
