// Tooltips: the name of an item, and below it what modules have to say about the item or one stack of it.
#pragma once
#include "kyr_colors/kyr_colors.h"
#include "tarnwick.h"

namespace tarnwick::tt {

inline constexpr const char *COLOR_DEFAULT = kyr_colors::GREEN, *COLOR_DANGER = kyr_colors::YELLOW,
                            *COLOR_GOOD = kyr_colors::GREEN, *NAME_COLOR = kyr_colors::YELLOW;

// Adds lines below the name of an item; there is no stack when it is asked for the item in general.
struct Line {
  std::string text;
  std::optional<std::string> color{};  // green unless given; "" = the text has its own colours
};
using Snippet = Handler<std::optional<Line>(Name item, const ToolCaps*, const ItemStack*)>;
void register_snippet(Snippet snippet);
void register_priority_snippet(Snippet snippet);  // before all others

// Writes the tooltip of one stack anew, after anything about it has changed.
extern Replaceable<void(ItemStack&)> reload_itemstack_description;

// The name alone, of items to which lines were added.
inline constexpr Field<Text> _tt_original_description{"_tt_original_description"};
inline constexpr Field<bool> _tt_ignore{"_tt_ignore"};  // no lines for this item
// Writes the description of the stack itself, in place of all this.
inline constexpr Field<Handler<void(ItemStack&)>> _kyr_generate_description{"_kyr_generate_description"};

}  // namespace tarnwick::tt
