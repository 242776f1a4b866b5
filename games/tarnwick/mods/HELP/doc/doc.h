// The help: entries by category and id.
#pragma once
#include "tarnwick.h"

namespace tarnwick::doc {
// The alias opens the given entry everywhere.
inline constinit Replaceable<void(Name category, Name id, Name alias_category, Name alias)> add_entry_alias;
struct Entry {
  Text name{};
  bool hidden = false;
  std::any data{};  // for the category's own way to show it
};
inline constinit Replaceable<bool(Name category, Name id, const Entry&)> add_entry;
inline constinit Replaceable<void(const std::string& player, Name category, Name id, bool ignore_hidden)> show_entry;
// The lookup tool shows that entry for entities of this name.
namespace sub::identifier { inline constinit Replaceable<void(Name entity, Name category, Name id)> register_object; }
// The player has met it: from now on the entry can be read. No effect without an entry.
inline constinit Replaceable<void(const std::string& player, Name category, Name id)> mark_entry_as_revealed;
// Sentences that many entries share.
namespace sub::items::temp {
inline Text build() { return S("This block is a building block for creating various buildings."); }
inline Text craftitem() { return S("This item is primarily used for crafting other items."); }
}
}
