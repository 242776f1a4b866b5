// What the nodes of rooms have in common. Their names are what the schematics of levels are written in.
#pragma once
#include <span>
#include "zadevarur/core/sounds.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {

// Pictures of pictures: one after the other, each drawn over those before it.
std::string fill(std::string_view image, std::string_view color);  // every pixel that is there gets this colour
std::string tint(std::string_view image, std::string_view color);
std::string see_through(std::string_view image, int opacity);  // 0 to 255
std::string over(std::string_view below, std::string_view above);
inline constexpr const char
    plain[] = "br_meta_blank.png",
    dirt_1[] = "br_meta_overlay_dirt_1.png", dirt_2[] = "br_meta_overlay_dirt_2.png",
    dirt_3[] = "br_meta_overlay_dirt_3.png", barrier[] = "br_barrier.png", nothing_seen[] = "blank.png";

// Tiles whose picture lies over so many nodes a side, so that it runs on from one to the next.
Tile aligned(const std::string& texture, int scale = 16);
List<Tile> world_align_textures(const std::vector<std::string>& textures);  // one picture a node
List<Tile> shaded(const std::string& texture);                              // darker at the sides and below

Groups surface_groups();
Groups with_dev_dig(Groups groups, int rating = 3);  // can be dug at once by those who build levels

// Standing, hanging or lying with its base on what it is placed at, turned to where the placer looks.
Answer place_turned(ItemStack& stack, Object placer, const Pointed& pointed);

// A copy of a registered node with something drawn over it: NAME_VARIANT.
void add_overlay_variant(Name base, const std::string& overlay, const std::string& variant);

// The colours of all painted things.
struct NodeColor {
  const char *key, *main, *alt, *outline, *highlight, *lowlight, *raw;
};
std::span<const NodeColor> node_colors();

// Two forms: one on a full block, the other, NAME, on a slab in the next node.
void register_door_handle(Name name, const std::vector<Box>& boxes);
bool place_door_handle(Pos pos, Object placer);  // after placing: with the special key held it goes onto a full block

}  // namespace lumquist::br_core
