// Tooltips.
#pragma once
#include "tarnwick.h"

namespace tarnwick::tt {
inline constinit Replaceable<void(ItemStack&)> reload_itemstack_description;

// Adds lines below the name of an item; there is no stack when it is asked for the item in general.
struct Line {
  std::string text;
  std::optional<std::string> color{};  // green unless given; "" = the text has its own colours
};
using Snippet = Handler<std::optional<Line>(Name item, const ToolCaps*, const ItemStack*)>;
inline constinit Replaceable<void(Snippet)> register_snippet, register_priority_snippet;  // the latter come before all others
// The name alone, of items to which lines were added.
inline constexpr Field<Text> _tt_original_description{"_tt_original_description"};
}
