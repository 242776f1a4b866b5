// The texts and pictures that stand for ingredients of groups.
#pragma once
#include "brenmoor.h"

namespace brenmoor::qor_craftguide {

// Looked up only for an ingredient that names a single group; the first matching row wins.
struct Stereotype {
  Name group, item;
};
// A row here goes before the item called "default:" plus the group: "coal" gives default:coal_lump
// without a try of default:coal. Groups such as wood and stick need no row, as default:wood and
// default:stick exist.
inline constexpr Stereotype stereotypes[] = {
    {"dye", "dye:white"},
    {"wool", "wool:white"},
    {"coal", "default:coal_lump"},
    {"vessel", "vessels:glass_bottle"},
    {"flower", "flowers:dandelion_yellow"},
};

// Several groups form one key, joined by commas without blanks: "color_red,flower", not
// "flower,color_red".
struct GroupText {
  std::string_view groups;  // their names, sorted
  const char* text;
};
// A key stands for exactly that set of groups, so "flower" alone finds no text here although it
// has a stereotype above.
inline constexpr GroupText group_texts[] = {
    {"coal", "Any coal"},
    {"sand", "Any sand"},
    {"wool", "Any wool"},
    {"stick", "Any stick"},
    {"vessel", "Any vessel"},
    {"wood", "Any wood planks"},
    {"stone", "Any kind of stone block"},
    {"color_red,flower", "Any red flower"},
    {"color_blue,flower", "Any blue flower"},
    {"color_black,flower", "Any black flower"},
    {"color_green,flower", "Any green flower"},
    {"color_white,flower", "Any white flower"},
    {"color_orange,flower", "Any orange flower"},
    {"color_violet,flower", "Any violet flower"},
    {"color_yellow,flower", "Any yellow flower"},
    {"color_red,dye", "Any red dye"},
    {"color_blue,dye", "Any blue dye"},
    {"color_cyan,dye", "Any cyan dye"},
    {"color_grey,dye", "Any grey dye"},
    {"color_pink,dye", "Any pink dye"},
    {"color_black,dye", "Any black dye"},
    {"color_brown,dye", "Any brown dye"},
    {"color_green,dye", "Any green dye"},
    {"color_white,dye", "Any white dye"},
    {"color_orange,dye", "Any orange dye"},
    {"color_violet,dye", "Any violet dye"},
    {"color_yellow,dye", "Any yellow dye"},
    {"color_magenta,dye", "Any magenta dye"},
    {"color_dark_grey,dye", "Any dark grey dye"},
    {"color_dark_green,dye", "Any dark green dye"},
};

}  // namespace brenmoor::qor_craftguide
