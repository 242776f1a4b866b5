/*
 * Holds the table of banner patterns and the helpers that go with it. The same table yields the
 * recipes and decides which pattern lies in the grid, so a new row is enough to make a pattern
 * craftable and recognised. Layers travel in the metadata of a stack under one key, and describe
 * turns them into the lines that a player reads.
 */
#pragma once
#include "kyr_banners/kyr_banners.h"

namespace tarnwick::kyr_banners {

// The key goes into the layers of each painted banner and into the name of its preview item, as in
// banner_preview_border_black, so renaming one also affects banners that already exist.
struct Pattern {
  const char *key, *text;  // of its line in descriptions
  // Three rows of dyes, D, around the banner, B; or the item that makes the pattern with one dye.
  const char* cells;
  // Tells rows from an item name by the fourth character: DDD/DBD/DDD has its first slash there,
  // kyr_core:vine an underscore.
  bool is_shaped() const { return cells[3] == '/'; }
};
// The first row that fits the grid wins. Shaped rows are told apart by their dye cells alone, so a
// new one needs a set of dye cells that no other row has; moving only the B is not enough.
inline constexpr Pattern patterns[] = {
    {"border", "@1 Bordure", "DDD/DBD/DDD"},
    {"bricks", "@1 Bricks", "kyr_core:brick_block"},
    {"circle", "@1 Roundel", "B../.D./..."},
    {"skarrow", "@1 Skarrow Charge", "kyr_heads:stalker"},
    {"cross", "@1 Saltire", "DBD/.D./D.D"},
    {"curly_border", "@1 Bordure Indented", "kyr_core:vine"},
    {"diagonal_up_left", "@1 Per Bend Inverted", "B../D../DD."},
    {"diagonal_up_right", "@1 Per Bend Sinister Inverted", "B../..D/.DD"},
    {"diagonal_right", "@1 Per Bend", "BDD/..D/..."},
    {"diagonal_left", "@1 Per Bend Sinister", "DDB/D../..."},
    {"flower", "@1 Flower Charge", "kyr_flowers:oxeye_daisy"},
    {"gradient", "@1 Gradient", "DBD/.D./.D."},
    {"gradient_up", "@1 Base Gradient", "BD./.D./D.D"},
    {"half_horizontal_bottom", "@1 Per Fess Inverted", "B../DDD/DDD"},
    {"half_horizontal", "@1 Per Fess", "DDD/DDD/B.."},
    {"half_vertical", "@1 Per Pale", "DDB/DD./DD."},
    {"half_vertical_right", "@1 Per Pale Inverted", "BDD/.DD/.DD"},
    {"thing", "@1 Thing Charge", "kyr_core:apple_gold_enchanted"},
    {"rhombus", "@1 Lozenge", "BD./D.D/.D."},
    {"skull", "@1 Skull Charge", "kyr_heads:wither_skeleton"},
    {"small_stripes", "@1 Paly", "DBD/D.D/..."},
    {"square_bottom_left", "@1 Base Dexter Canton", "B../.../D.."},
    {"square_bottom_right", "@1 Base Sinister Canton", "B../.../..D"},
    {"square_top_left", "@1 Chief Dexter Canton", "DB./.../..."},
    {"square_top_right", "@1 Chief Sinister Canton", "B.D/.../..."},
    {"straight_cross", "@1 Cross", "BD./DDD/.D."},
    {"stripe_bottom", "@1 Base", "B../.../DDD"},
    {"stripe_center", "@1 Pale", "BD./.D./.D."},
    {"stripe_downleft", "@1 Bend Sinister", "B.D/.D./D.."},
    {"stripe_downright", "@1 Bend", "DB./.D./..D"},
    {"stripe_left", "@1 Pale Dexter", "DB./D../D.."},
    {"stripe_middle", "@1 Fess", "B../DDD/..."},
    {"stripe_right", "@1 Pale Sinister", "B.D/..D/..D"},
    {"stripe_top", "@1 Chief", "DDD/B../..."},
    {"triangle_bottom", "@1 Chevron", "B../.D./D.D"},
    {"triangle_top", "@1 Chevron Inverted", "DBD/.D./..."},
    {"triangles_bottom", "@1 Base Indented", "B../D.D/.D."},
    {"triangles_top", "@1 Chief Indented", "BD./D.D/..."},
};
inline constexpr const char* layers_key = "layers";

// Built from the id of the colour, such as black, whereas layers store its key, such as
// unicolor_black.
inline Name banner_of(const Color& color) { return cat("kyr_banners:banner_item_", color.id); }
const Color* find_color(std::string_view key);
std::string icon(const Color& color);
std::string preview_icon(const Pattern& pattern, const Color& color);
// Its lines below its own name, or below that of the item. Nothing without a name and layers.
void describe(ItemStack& banner, const Layers& layers);

void register_banners();
void register_patterns();

}  // namespace tarnwick::kyr_banners
