// Help pages of all items, written from their definitions, and what other modules add to them.
#pragma once
#include "doc/doc.h"

namespace tarnwick::doc::sub::items {

// A sentence about an item, "" when there is nothing to say. Without a category it stands on the pages of all items.
// The kind is its place: use, groups and misc; of blocks also damage, movement, sound, gravity, drop_destroy, light,
// mining and drops. True: added to that category, false: to all of them, nothing: there is no such category.
using Factoid = Handler<std::string(Name item, const ItemDef&)>;
std::optional<bool> register_factoid(Name category, Name kind, Factoid factoid);  // "" = no category
// Leaves out a section that is there without them: basics, tool_capabilities, fuel, groups, itemstring, liquid,
// node_damage, node_movement, sounds, gravity, drop_destroy, light, connects_to, node_mining or drops.
void disable_core_factoid(Name name);

std::string get_group_name(Name group);
void add_friendly_group_names(const std::map<Name, Text>& names);  // shown when a setting says so
void add_notable_groups(const std::vector<Name>& groups);          // pages tell that an item belongs to them

}  // namespace tarnwick::doc::sub::items
