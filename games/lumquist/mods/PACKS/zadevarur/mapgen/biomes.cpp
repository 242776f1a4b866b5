// The rooms of all levels: biomes in the order in which they are chosen from, and the schematics in their layers.
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

// Floored, so that a pattern carries on unbroken across zero: mod(-1, 30) is 29, where the
// built-in % would give -1 and break the comparisons below.
constexpr int mod(int a, int n) { return floored_mod(a, n); }

// Where something may stand, by the place of a segment in the grid.
using Rule = bool (*)(int x, int z);
// Not the same as leaving the rule out: a null rule becomes an empty handler in handler_of, while
// this one becomes a real handler that says yes to each segment.
constexpr bool always(int, int) { return true; }
// A disc around segment 0, 0, compared in squares: (6, 8) gives 100 and is still inside, (7, 8)
// gives 113 and is out. x and z count segments, not nodes. An int holds the sum as long as both
// stay within 32767 either way.
bool within_10(int x, int z) { return x * x + z * z <= 100; }
// The edge itself is left out here: (18, 24) gives exactly 900 and fails, while not_from_10_to_30
// accepts it.
bool beyond_30(int x, int z) { return x * x + z * z > 900; }
// Leaves out a ring and keeps both of its edges: (6, 8) with 100 and (18, 24) with 900 pass, (8,
// 8) with 128 does not.
bool not_from_10_to_30(int x, int z) { return within_10(x, z) || x * x + z * z >= 900; }
// Level 12: tunnels cross a channel that comes back every 30 segments, with banks on both sides.
bool in_row(int z) { return mod(z, 3) == 0; }
// Columns 1 to 5 of each 30, also on the negative side: x = -29 gives 1 and lies in the channel.
bool in_channel(int x) { return mod(x, 30) >= 1 && mod(x, 30) <= 5; }
// Columns 0 and 6, directly beside the channel's 1 to 5. The two sets must not overlap, or water
// and empty would both claim a segment.
bool on_bank(int x) { return mod(x, 30) == 0 || mod(x, 30) == 6; }
// This rule and the four after it share out the whole grid without gap or overlap. On rows 0, 3, 6
// and so on a segment is tunnel or bridge, on the others it is water, empty or block. For x = 32,
// which is column 2, row 3 gives a bridge and row 4 gives water. Whoever changes one of the five
// has to adjust its neighbours.
bool tunnel(int x, int z) { return in_row(z) && !in_channel(x); }
// What is left between the rows: columns 7 to 29 of each 30, on two rows of three.
bool block(int x, int z) { return !in_row(z) && !in_channel(x) && !on_bank(x); }
// Only between the rows. On a row the bank columns belong to tunnel, so that a tunnel reaches
// right up to the channel.
bool empty(int x, int z) { return !in_row(z) && on_bank(x); }
// Takes over exactly where tunnel stops, so a row goes on without a break. It is 5 segments long,
// which makes 200 nodes with the segments of 40 that level 12 has.
bool bridge(int x, int z) { return in_row(z) && in_channel(x); }
// The same five columns as bridge, on the two rows of three that bridge leaves free.
bool water(int x, int z) { return !in_row(z) && in_channel(x); }
// Level 167
bool by_apartments(int x, int z) { return mod(x, 73) > 20 && mod(z, 92) < 20; }
// Patches of 20 by 20 segments that come back every 73 along x and every 92 along z: (75, 95) is
// column 2 and row 3 of a patch, so it passes.
bool among_apartments(int x, int z) { return mod(x, 73) < 20 && mod(z, 92) < 20; }
// The exact opposite of among_apartments, so the two never hold together. by_apartments lies
// wholly within this rule: at (30, 5) both hold, and two biomes of level 167 allow the segment.
bool no_apartments(int x, int z) { return !among_apartments(x, z); }
// Of a block of 3 by 2 segments 4 pass: both in column 0, and the other two of row 0. It thins out
// a portal room of level 167.
bool every_3rd_x_or_2nd_z(int x, int z) { return mod(x, 3) == 0 || mod(z, 2) == 0; }
// The same pattern with the axes exchanged, for the portal among the apartments: (1, 0) passes by
// its z, (1, 1) by neither.
bool every_2nd_x_or_3rd_z(int x, int z) { return mod(x, 2) == 0 || mod(z, 3) == 0; }
// Others
bool every_3rd_x_and_2nd_z(int x, int z) { return mod(x, 3) == 0 && mod(z, 2) == 0; }
// One segment in four, as both must be even: (2, 4) passes, (2, 3) does not.
bool every_2nd_x_and_z(int x, int z) { return mod(x, 2) == 0 && mod(z, 2) == 0; }
// Takes all rows but each fifth, and on those fifth rows still each third column: (3, 5) passes,
// (4, 5) does not.
bool corridors_31(int x, int z) { return mod(z, 5) != 0 || mod(x, 3) == 0; }
// Patches of 4 by 4 that come back every 8 along x and every 7 along z, cut by the fifth rows: (9,
// 8) passes, but (9, 10) fails although it lies in a patch, since 10 divides by 5. Wherever this
// holds, corridors_31 holds too, so balconies share their places with corridors.
bool balconies_31(int x, int z) { return mod(z, 5) != 0 && mod(x, 8) < 4 && mod(z, 7) < 4; }
// Fills the rows that corridors_31 mostly leaves out. Together they cover the whole level, so no
// segment is left without a biome; on (3, 5) both hold.
bool short_31(int, int z) { return mod(z, 5) == 0; }
// One segment in 17 * 87 = 1479. The segment at 0, 0 is one of them, the next ones are (17, 0) and
// (0, 87).
bool house_180(int x, int z) { return mod(x, 17) == 0 && mod(z, 87) == 0; }
// False within squares of 12 by 12 segments that come back every 60 both ways, which is 144 of
// 3600 or one in 25. (11, 71) lies in such a square, (12, 0) does not.
bool outside_ruins(int x, int z) { return !(mod(x, 60) < 12 && mod(z, 60) < 12); }

// How a room is turned: like its column, always the same, the same with all its column, or by itself.
enum Way { column, by_0, by_90, by_180, by_270, fixed, free };
// 0 = all of them.
struct Layers {
  // Counted from 1, the lowest, and both ends belong to it: {2, 7} means six layers. entry_of
  // turns the pair into a list of yes and no.
  int from = 0, to = 0;
};
// One candidate for the segments of a biome. The table fills it by position, so the order of the
// fields must stay: {"51_car_0", 1, L1, column, 3, every_3rd_x_and_2nd_z} gives file, times,
// layers, way, skip and rule. A new field belongs at the end and needs a default.
struct Room {
  // Null marks an unused place in BiomeRow::rooms, which register_biomes_of passes over. The same
  // file may stand in a row more than once, with other layers or another turn.
  const char* file = nullptr;
  // Only the proportion counts: in the second biome of level 2 the numbers are 9, 2, 1 and 1, so
  // 2_maze_0 comes in about 9 of 13 cases.
  int times = 1;  // as often as this among the others
  // A row that needs a later field but no limit on layers writes {} here, which gives this same
  // default.
  Layers layers{};
  // entry_of reads it twice: as an index into its list of angles, and to set the flags for fixed
  // and free.
  Way way = column;
  // For a room that reaches up into further layers, which must then get no room of their own:
  // 96_stair_continuous_wall_0 stands on layer 2 and skips 8, so layers 3 to 10 are left to it.
  int skip = 0;  // layers above it that stay empty
  // A condition for this room alone, besides that of its biome: 0_20_2_pitfalls_0 comes only where
  // x divides by 3 and z by 2, while its neighbours in the row are not limited.
  Rule rule = nullptr;
};
// The size is fixed because the table is built at compile time. The longest rows now hold 16
// rooms; a row with more than 18 would not compile until this is raised. A higher number only
// costs some space and a few more rounds in register_biomes_of.
constexpr std::size_t most_rooms = 18;
// Holds nothing but numbers, pointers and arrays, which lets the whole table be constexpr.
// register_biomes_of copies it into a LevelBiomeDefinition, the form that register_biome takes.
struct BiomeRow {
  // Several rows may carry the same number; together they are the biomes of that level.
  int level;
  // Only the rows of level 96 set a name, since its biomes are chosen by a string from
  // street_block, so a code such as NW must not be changed here alone. desc need not be unique and
  // chooses nothing in this table.
  const char *name = "", *desc;
  // The height of one layer in nodes. Without a value a layer is as high as a whole chunk, as on
  // levels 1, 2 and 12, and the rooms there give no layers.
  int danger = 0, prevalence = 1, segheight = chunk_width;
  Rule rule = nullptr;  // none = everywhere
  // Places beyond the listed rooms keep a null file, by which the end of the list is known.
  Room rooms[most_rooms];
};

// Short forms for a single layer, with from and to equal. Spans such as {2, 7}, and layer 6 alone,
// are written out in the rows.
constexpr Layers L1{1, 1}, L2{2, 2}, L3{3, 3}, L8{8, 8}, L9{9, 9}, L10{10, 10};

// Fields have to be named in the order of BiomeRow, as designated initialisers demand. All biomes
// of one level share one segheight, and the layer numbers rest on it: with 10 on level 31, layers
// 2 to 7 are 60 nodes high. A changed segheight therefore asks for other layers and rooms in all
// rows of that level. A room is repeated within a row to come more often or to be turned in
// several ways, as 17_canal_1 is at 0 and at 180.
constexpr BiomeRow biome_rows[] = {
    {
        .level = 0,
        .desc = "Level 0 columns",
        .danger = 1,
        .segheight = 20,
        .rule = not_from_10_to_30,
        .rooms = {{"0_20_1_columns_0", 1, L1}, {"0_20_2_columns_0", 1, L2, by_0}},
    },
    {
        .level = 0,
        .desc = "Level 0 main",
        .danger = 1,
        .prevalence = 5,
        .segheight = 20,
        .rooms = {{"0_20_1_columns_0", 1, L1}, {"0_20_2_columns_0", 1, L2, by_0},
            {"0_20_2_pitfalls_0", 1, L2, column, 0, every_3rd_x_and_2nd_z}, {"0_20_2_walls_0", 1, L2},
            {"0_20_2_walls_1", 1, L2}, {"0_20_2_walls_2", 1, L2}, {"0_20_2_walls_3", 1, L2}},
    },
    {
        .level = 0,
        .desc = "Level 0 main with doors",
        .danger = 1,
        .segheight = 20,
        .rooms = {{"0_20_1_columns_0", 1, L1}, {"0_20_2_columns_0", 12, L2, by_0}, {"0_20_2_walls_0", 12, L2},
            {"0_20_2_walls_1", 12, L2}, {"0_20_2_walls_2", 12, L2}, {"0_20_2_walls_3", 12, L2},
            {"0_20_2_doors_0", 2, L2}, {"0_20_2_doors_1", 2, L2}, {"0_20_2_doors_0_portal", 2, L2},
            {"0_20_2_doors_1_portal", 2, L2}, {"0_20_2_stairs_0_portal", 1, L2}},
    },
    {
        .level = 0,
        .desc = "Level 0 concrete",
        .danger = 1,
        .segheight = 20,
        .rule = beyond_30,
        .rooms = {{"0_20_1_columns_0", 1, L1}, {"0_20_2_walls_concrete_0", 9, L2}, {"0_20_2_walls_concrete_1", 5, L2},
            {"0_20_2_walls_concrete_1_portal", 1, L2}},
    },
    {
        .level = 0,
        .desc = "Level 0 nolight",
        .danger = 1,
        .prevalence = 2,
        .segheight = 20,
        .rooms = {{"0_20_1_columns_0", 1, L1}, {"0_20_2_nolight_portal_0", 1, L2}, {"0_20_2_nolight_walls_0", 3, L2},
            {"0_20_2_nolight_walls_1", 3, L2}, {"0_20_2_nolight_walls_2", 3, L2}, {"0_20_2_nolight_columns_0", 2, L2}},
    },
    {
        .level = 0,
        .desc = "Level 0 dark",
        .danger = 1,
        .segheight = 20,
        .rule = beyond_30,
        .rooms = {{"0_20_1_columns_0", 1, L1}, {"0_20_2_dark_0", 8, L2}, {"0_20_2_dark_walls_0", 8, L2},
            {"0_20_2_dark_walls_1", 8, L2}, {"0_20_2_dark_walls_2", 4, L2}, {"0_20_2_dark_walls_2_portal", 1, L2}},
    },

    {
        .level = 1,
        .desc = "Level 1 columns",
        .danger = 1,
        .rule = within_10,
        .rooms = {{"1_open_0", 1, {}, fixed}},
    },
    {
        .level = 1,
        .desc = "Level 1 main",
        .danger = 1,
        .prevalence = 2,
        .rooms = {{"1_open_0", 1, {}, fixed}, {"1_open_1", 1, {}, fixed}, {"1_open_0", 1, {}, fixed},
            {"1_open_1", 1, {}, fixed}, {"1_open_0", 1, {}, fixed}, {"1_open_2"}, {"1_open_2"}, {"1_building_0"},
            {"1_building_1"}, {"1_building_2"}, {"1_stairs_0"}, {"1_ramp_0"}},
    },
    {
        .level = 1,
        .desc = "Level 1 main",
        .danger = 1,
        .rooms = {{"1_stairs_0"}, {"1_building_0"}, {"1_building_1"}, {"1_building_2"}, {"1_building_2"},
            {"1_building_2"}, {"1_open_0", 1, {}, fixed}},
    },

    {
        .level = 2,
        .desc = "Level 2 corridors",
        .danger = 3,
        .rule = within_10,
        .rooms = {{"2_crossroad_0", 1, {}, fixed}},
    },
    {
        .level = 2,
        .desc = "Level 0 main",
        .danger = 1,
        .rooms = {{"2_maze_0", 9, {}, by_0}, {"2_crossroad_0", 2, {}, by_0}, {"2_open_0"}, {"2_water_0"}},
    },
    {
        .level = 2,
        .desc = "Level 0 main",
        .danger = 1,
        .rooms = {{"2_blue_1", 5, {}, by_0}, {"2_blue_1", 1, {}, by_90}, {"2_blue_1_portal", 1, {}, fixed},
            {"2_blue_0", 4, {}, by_0}, {"2_blue_0_portal"}},
    },
    {
        .level = 2,
        .desc = "Level 0 main",
        .danger = 1,
        .rooms = {{"2_green_0", 4, {}, by_0}, {"2_green_1_portal"}, {"2_green_1", 4, {}, by_0},
            {"2_green_2", 4, {}, by_0}, {"2_green_0_nolight"}, {"2_green_1_nolight"}},
    },

    {
        .level = 5,
        .desc = "Level 5 rust",
        .danger = 1,
        .segheight = 10,
        .rule = always,
        .rooms = {{"5_10h_rust_1_portal", 1, {1, 2}}, {"5_10h_rust_0", 3, {1, 2}, by_0},
            {"5_10h_rust_1", 3, {1, 2}, by_0}, {"5_10h_rust_2", 3, {1, 2}, by_0}},
    },
    {
        .level = 5,
        .desc = "Level 0 orange",
        .danger = 1,
        .segheight = 10,
        .rooms = {{"5_10h_orange_2_portal", 1, {1, 2}}, {"5_10h_orange_0", 3, {1, 2}, by_0},
            {"5_10h_orange_1", 3, {1, 2}, by_0}, {"5_10h_orange_2", 3, {1, 2}, by_0}},
    },
    {
        .level = 5,
        .desc = "Level 0 black",
        .danger = 1,
        .segheight = 10,
        .rooms = {{"5_10h_black_0", 1, {1, 2}, by_0}, {"5_20h_black_stairs_0", 1, L1, column, 1},
            {"5_10h_black_1", 1, {1, 2}, by_90}, {"5_10h_black_2", 1, {1, 2}, by_90},
            {"5_10h_black_3", 1, {1, 2}, by_90}, {"5_10h_black_0", 3, {1, 2}, by_0}, {"5_10h_black_1", 6, {1, 2}, by_0},
            {"5_10h_black_2", 6, {1, 2}, by_0}, {"5_10h_black_3", 6, {1, 2}, by_0},
            {"5_10h_black_portal_0", 2, {1, 2}, by_0}},
    },

    {
        .level = 12,
        .desc = "Level 12 tunnel",
        .rule = tunnel,
        .rooms = {{"12_tunnel_portal_0", 4, {}, by_90}, {"12_tunnel_random_0", 3, {}, by_90},
            {"12_tunnel_0", 10, {}, by_90}, {"12_tunnel_1", 3, {}, by_90}},
    },
    {.level = 12, .desc = "Level 12 block", .rule = block, .rooms = {{"12_block_0"}}},
    {.level = 12, .desc = "Level 12 empty", .rule = empty, .rooms = {{"12_block_1"}}},
    {.level = 12, .desc = "Level 12 bridge", .rule = bridge, .rooms = {{"12_bridge_0", 1, {}, by_90}}},
    {
        .level = 12,
        .desc = "Level 12 water",
        .danger = 3,
        .rule = water,
        .rooms = {{"12_water_0", 1, {}, by_90}},
    },

    {
        .level = 17,
        .desc = "Level 17 canals",
        .danger = 2,
        .segheight = 20,
        .rule = always,
        .rooms = {{"17_fill_0", 1, {2, 4}, by_0}, {"17_canal_0", 3, L1, by_0}, {"17_canal_1", 3, L1, by_0},
            {"17_canal_1", 3, L1, by_180}, {"17_canal_2", 3, L1, by_0}, {"17_canal_2", 3, L1, by_180},
            {"17_canal_2_portal", 1, L1, by_180}},
    },
    {
        .level = 17,
        .desc = "Level 17 storm drains",
        .segheight = 20,
        .rule = always,
        .rooms = {{"17_fill_0", 1, {2, 4}, by_0}, {"17_storm_drains_0", 1, L1, by_0, 3}},
    },

    {
        .level = 31,
        .desc = "Level 31",
        .prevalence = 2,
        .segheight = 10,
        .rule = corridors_31,
        .rooms = {{"31_10h_corridor_base", 3, L1, by_0}, {"31_10h_corridor_roof", 7, L8, by_0},
            {"31_10h_corridor_0", 7, {2, 7}, by_0}, {"31_10h_corridor_1", 7, {2, 7}, by_0},
            {"31_10h_corridor_2", 7, {2, 7}, by_0}, {"31_10h_corridor_3", 7, {2, 7}, by_0},
            {"31_10h_corridor_4", 7, {2, 7}, by_0}, {"31_10h_corridor_5", 7, {2, 7}, by_0},
            {"31_20h_stairs_0", 3, {2, 6}, column, 1}, {"31_20h_stairs_1", 3, {2, 6}, column, 1},
            {"31_20h_stairs_0_portal", 3, {2, 6}, column, 1}},
    },
    {
        .level = 31,
        .desc = "Level 31",
        .segheight = 10,
        .rule = balconies_31,
        .rooms = {{"31_10h_balcony_base", 3, L1}, {"31_10h_balcony_roof", 1, L8}, {"31_10h_balcony_0", 3, {2, 7}},
            {"31_10h_balcony_1", 3, {2, 7}}, {"31_10h_balcony_2", 3, {2, 7}}, {"31_10h_balcony_3", 3, {2, 7}},
            {"31_10h_balcony_4", 3, {2, 7}}, {"31_10h_balcony_5", 3, {2, 7}}, {"31_10h_balcony_6", 3, {2, 7}},
            {"31_10h_balcony_0_portal", 1, {2, 7}}, {"31_10h_balcony_1_portal", 1, {2, 7}},
            {"31_10h_balcony_2_portal", 1, {2, 7}}, {"31_10h_balcony_3_portal", 1, {2, 7}},
            {"31_10h_balcony_4_portal", 1, {2, 7}}, {"31_10h_balcony_5_portal", 1, {2, 7}},
            {"31_10h_balcony_6_portal", 1, {2, 7}}},
    },
    {
        .level = 31,
        .desc = "Level 31 SHORT",
        .segheight = 10,
        .rule = short_31,
        .rooms = {{"31_10h_corridor_short_base", 3, L1, by_0}, {"31_10h_corridor_short_roof", 1, L8, by_0},
            {"31_10h_corridor_short_0", 1, {2, 7}, by_0}, {"31_10h_corridor_short_1", 1, {2, 7}, by_0},
            {"31_10h_corridor_short_2", 1, {2, 7}, by_0}, {"31_10h_corridor_short_3", 1, {2, 7}, by_0},
            {"31_10h_corridor_short_4", 1, {2, 7}, by_0}, {"31_10h_corridor_short_5", 1, {2, 7}, by_0}},
    },

    {.level = 37, .desc = "Level 37 columns", .rule = within_10, .rooms = {{"37_channel_0"}}},
    {
        .level = 37,
        .desc = "Level 0 main",
        .rooms = {{"37_channel_0", 3}, {"37_channel_1", 3}, {"37_channel_2", 2}, {"37_channel_3"}, {"37_pool_0", 2},
            {"37_stair_0", 2}},
    },
    {
        .level = 37,
        .desc = "Level 0 closed",
        .rooms = {{"37_channel_0", 1, {}, by_0}, {"37_channel_2", 1, {}, by_0}, {"37_closed_0", 5}, {"37_closed_1", 4},
            {"37_closed_1_portal"}, {"37_pool_0", 2}, {"37_stair_0", 2}},
    },

    {
        .level = 45,
        .desc = "Level 45 doors",
        .rule = within_10,
        .rooms = {{"45_doors_0", 1, {}, fixed}, {"45_sparse_0", 1, {}, fixed}, {"45_sparse_0", 1, {}, fixed}},
    },
    {
        .level = 45,
        .desc = "Level 45 doors with portal",
        .rooms = {{"45_sparse_0", 1, {}, fixed}, {"45_sparse_0", 1, {}, fixed}, {"45_sparse_0", 1, {}, fixed},
            {"45_sparse_0_portal", 1, {}, fixed}, {"45_doors_0", 1, {}, fixed}, {"45_doors_0", 1, {}, fixed},
            {"45_doors_0", 1, {}, fixed}},
    },

    {
        .level = 51,
        .desc = "Level 51",
        .danger = 1,
        .segheight = 10,
        .rule = always,
        .rooms = {{"51_shelves_0", 1, L1, column, 3}, {"51_shelves_1", 1, L1, column, 3},
            {"51_shelves_0_portal", 1, L1, column, 3, every_2nd_x_and_z}, {"51_shelves_0", 3, L1, by_0, 3},
            {"51_shelves_1", 3, L1, by_0, 3}},
    },
    {
        .level = 51,
        .desc = "Level 51",
        .danger = 1,
        .segheight = 10,
        .rooms = {{"51_shelves_0", 1, L1, column, 3}, {"51_shelves_1", 1, L1, column, 3},
            {"51_piles_0", 9, L1, column, 3}, {"51_piles_0_portal", 1, L1, column, 3},
            {"51_car_0", 1, L1, column, 3, every_3rd_x_and_2nd_z}},
    },

    {
        .level = 62,
        .desc = "Level 62",
        .danger = 2,
        .rooms = {{"62_corridors_0", 1, {}, by_0}, {"62_corridors_0", 1, {}, by_90}, {"62_corridors_1", 1, {}, by_0},
            {"62_corridors_1", 1, {}, by_90}, {"62_corridors_2", 1, {}, by_0}, {"62_corridors_2", 1, {}, by_90},
            {"62_corridors_closed_0", 3, {}, by_0}, {"62_corridors_closed_0", 3, {}, by_90}},
    },

    {
        .level = 96,
        .name = "NW",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_corner_0", 1, {2, 9}, by_180}},
    },
    {
        .level = 96,
        .name = "NE",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_corner_0", 1, {2, 9}, by_270}},
    },
    {
        .level = 96,
        .name = "SE",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_corner_0", 1, {2, 9}, by_0}},
    },
    {
        .level = 96,
        .name = "SW",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_corner_0", 1, {2, 9}, by_90}},
    },
    {
        .level = 96,
        .name = "NN",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_wall_0", 1, {2, 9}, by_180}, {"96_wall_1", 1, {2, 9}, by_180},
            {"96_wall_2", 1, {2, 9}, by_180}, {"96_wall_2_portal", 1, {2, 9}, by_180},
            {"96_stair_continuous_wall_0", 1, L2, by_0, 8}},
    },
    {
        .level = 96,
        .name = "EE",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1, by_270}, {"96_wall_0", 1, {2, 9}, by_270},
            {"96_wall_1", 1, {2, 9}, by_270}, {"96_wall_2", 1, {2, 9}, by_270}, {"96_wall_2_portal", 1, {2, 9}, by_270},
            {"96_stair_continuous_wall_0", 1, L2, by_90, 8}},
    },
    {
        .level = 96,
        .name = "SS",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_wall_0", 1, {2, 9}, by_0}, {"96_wall_1", 1, {2, 9}, by_0},
            {"96_wall_2", 1, {2, 9}, by_0}, {"96_wall_2_portal", 1, {2, 9}, by_0},
            {"96_stair_continuous_wall_0", 1, L2, by_180, 8}},
    },
    {
        .level = 96,
        .name = "WW",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_wall_0", 1, {2, 9}, by_90}, {"96_wall_1", 1, {2, 9}, by_90},
            {"96_wall_2", 1, {2, 9}, by_90}, {"96_wall_2_portal", 1, {2, 9}, by_90},
            {"96_stair_continuous_wall_0", 1, L2, by_270, 8}},
    },
    {
        .level = 96,
        .name = "WY",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_stair_continuous_wall_0", 1, L2, by_270, 8}},
    },
    {
        .level = 96,
        .name = "TV",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"16x8_air", 1, {3, 9}, by_0}, {"96_road_0", 1, L2, by_0}},
    },
    {
        .level = 96,
        .name = "TH",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"16x8_air", 1, {3, 9}, by_0}, {"96_road_0", 1, L2, by_90}},
    },
    {
        .level = 96,
        .name = "TX",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"16x8_air", 1, {3, 9}, by_0}, {"96_crossroad_0", 1, L2, by_0}},
    },
    {
        .level = 96,
        .name = "OO",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"16x8_air", 1, L10, by_0}, {"96_middle_0", 1, {2, 9}, free},
            {"96_middle_1", 1, {2, 9}, free}, {"96_middle_2", 3, {2, 9}, free}, {"96_middle_0_portal", 1, {2, 9}, free},
            {"96_stair_0", 3, {2, 8}, free, 1}},
    },
    {
        .level = 96,
        .name = "PP",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"16x8_air", 1, {3, 9}, by_0}, {"96_park_0", 1, L2}},
    },
    {
        .level = 96,
        .name = "ST",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"16x8_air", 1, {3, 9}, by_0},
            {"96_stair_continuous_0", 1, L2, column, 8}},
    },
    {
        .level = 96,
        .name = "ALL",
        .desc = "Level 96",
        .danger = 2,
        .segheight = 8,
        .rooms = {{"96_underground_0", 1, L1}, {"96_stair_continuous_0", 9, L2, column, 8}, {"96_blank_ruin", 3, L10},
            {"96_blank_ruin", 8, L9, column, 1}, {"96_blank_ruin", 5, L8, column, 2},
            {"96_blank_ruin", 9, {6, 6}, column, 4}, {"96_blank_ruin", 5, L1, column, 9},
            {"96_blank_ruin", 5, L3, column, 8}, {"96_blank_ruin", 2, L1, column, 9, outside_ruins},
            {"96_corner_0", 1, {2, 10}}, {"96_middle_0", 1, {1, 10}, free}, {"96_middle_1", 1, {1, 10}, free},
            {"96_middle_2", 3, {1, 10}, free}, {"96_middle_0_portal", 1, {1, 10}, free},
            {"96_stair_0", 3, {1, 8}, free, 1}, {"96_stair_0", 3, L1, free, 1}},
    },

    {
        .level = 167,
        .desc = "Level 167",
        .danger = 2,
        .segheight = 16,
        .rule = by_apartments,
        .rooms = {{"167_main_0", 3, {1, 5}, free}, {"167_main_1", 3, {1, 5}, free}, {"167_main_2", 3, {1, 5}, free},
            {"167_main_3", 3, {1, 5}, free}, {"167_main_3_portal", 2, {1, 5}, column, 0, every_3rd_x_or_2nd_z},
            {"167_main_4", 3, {1, 5}, free}, {"167_main_5", 3, {1, 5}, free}, {"167_apartment_1", 3, {1, 5}, free},
            {"167_flat_0", 7, {4, 5}, free}, {"167_flat_1", 7, {4, 5}, free}, {"167_flat_2", 7, {4, 5}, free},
            {"167_flat_3", 7, {4, 5}, free}, {"167_stairs_0", 1, {1, 4}, free, 1}, {"167_stairs_1", 1, {1, 4}, free, 1},
            {"167_stairs_2", 1, {1, 4}, free, 1}},
    },
    {
        .level = 167,
        .desc = "Level 167",
        .danger = 2,
        .segheight = 16,
        .rule = no_apartments,
        .rooms = {{"167_main_0", 1, {1, 2}, free}, {"167_main_1", 1, {1, 2}, free}, {"167_main_2", 1, {1, 2}, free},
            {"167_main_3", 1, {1, 2}}, {"167_main_3_portal", 1, {1, 2}, column, 0, every_3rd_x_or_2nd_z},
            {"167_main_1", 1, {1, 3}, free}, {"167_main_5", 1, {1, 2}, free}, {"167_tall_block_0", 1, L3, free, 1},
            {"167_tall_block_1", 1, L3, free, 1}, {"167_flat_0", 4, {2, 3}, free}, {"167_flat_1", 4, {2, 3}, free},
            {"167_flat_2", 4, {2, 3}, free}, {"167_flat_3", 7, {2, 3}, free}, {"167_stairs_0", 1, {1, 2}, free, 1},
            {"167_stairs_1", 1, {1, 2}, free, 1}, {"167_stairs_2", 1, {1, 2}, free, 1}},
    },
    {
        .level = 167,
        .desc = "Level 167",
        .danger = 2,
        .prevalence = 3,
        .segheight = 16,
        .rule = among_apartments,
        .rooms = {{"167_apartment_0", 4, {1, 5}, free},
            {"167_apartment_0_portal", 1, {1, 5}, free, 0, every_2nd_x_or_3rd_z}, {"167_apartment_1", 1, {1, 5}, free},
            {"167_apartment_2", 1, {1, 5}, free}, {"167_apartment_3", 1, {1, 5}, free},
            {"167_flat_3", 2, {1, 2}, free, 4}, {"167_stairs_0", 1, {1, 4}, free, 1},
            {"167_stairs_1", 1, {1, 4}, free, 1}, {"167_stairs_2", 1, {1, 4}, free, 1}},
    },

    {.level = 180, .desc = "Level 180 house", .rule = house_180, .rooms = {{"180_house_0"}}},
    {.level = 180, .desc = "Level 180", .prevalence = 20, .rule = always, .rooms = {{"180_open_0"}}},
    {
        .level = 180,
        .desc = "Level 180",
        .rooms = {{"180_open_0"}, {"180_open_0"}, {"180_open_0"}, {"180_open_0"}, {"180_open_1"}, {"180_open_2"},
            {"180_open_3"}, {"180_open_4"}, {"180_arch_0"}, {"180_path_0"}},
    },
    {
        .level = 180,
        .desc = "Level 180",
        .rooms = {{"180_arch_0"}, {"180_path_0"}, {"180_path_0"}, {"180_path_0"}, {"180_path_1"}, {"180_path_1"}},
    },
};

// Joins the two forms of a condition: the table holds plain functions of x and z, the generator
// calls a handler with a segment. The height is dropped, so a rule decides alike for all layers;
// only Layers tells heights apart.
Handler<bool(Pos)> handler_of(Rule rule) {
  // Without this a missing rule would be wrapped as well, and the handler would call through a
  // null pointer. An empty handler stands for no condition.
  if (!rule) return Handler<bool(Pos)>{};
  // The pointer is captured by value, since the handler lives on after this call has returned.
  return [rule](Pos segment) { return rule(segment.x, segment.z); };
}

// Turns a room of the table into the form that the generator keeps. {"17_fill_0", 1, {2, 4}, by_0}
// becomes prevalence 1, rotation 0, neither flag set, and four layers of which the first is
// barred.
BiomeSchematicEntry entry_of(const Room& room) {
  // Indexed by Way, so it needs one element for each value, in the order of the enum. column,
  // fixed and free name no angle and give null; the flags no_rotation and free_rotation then tell
  // them apart, and column is the case with neither set.
  constexpr const char* rotations[] = {nullptr, "0", "90", "180", "270", nullptr, nullptr};
  BiomeSchematicEntry entry{
      .name = room_file(room.file),
      .prevalence = room.times,
      .rotation = rotations[room.way],
      .no_rotation = room.way == fixed,
      .free_rotation = room.way == free,
      .skip_above = room.skip,
      .can_generate = handler_of(room.rule),
  };
  // Lists the layers from 1 up to the last allowed one: {2, 4} gives false, true, true, true, and
  // {6, 6} gives five times false and then true. For {} the loop does not run, and the empty list
  // sets no limit.
  for (int layer = 1; layer <= room.layers.to; ++layer) entry.vertical_segments.push_back(layer >= room.layers.from);
  return entry;
}

}  // namespace

// Copies the rows of one level out of the table, in the order of the table. load_levels calls it
// for each level right after register_level. A number without rows registers nothing.
void register_biomes_of(int level) {
  for (const BiomeRow& row : biome_rows) {
    // Goes on to the end of the table instead of stopping after the first match, so rows of one
    // level need not stand together.
    if (row.level != level) continue;
    // Made anew for each row, since it is moved away at the end of the round.
    LevelBiomeDefinition biome{
        .level = level,
        .name = row.name,
        .desc = row.desc,
        .danger = row.danger,
        .prevalence = row.prevalence,
        .segheight = row.segheight,
        .can_generate = handler_of(row.rule),
    };
    // Runs over all 18 places and leaves out those without a file, which would otherwise become
    // entries with no room to load. The order of the row is kept.
    for (const Room& room : row.rooms)
      if (room.file) biome.schems.push_back(entry_of(room));
    // Moved, because its list of rooms is not needed here any more.
    register_biome(std::move(biome));
  }
}

}  // namespace lumquist::br_core
