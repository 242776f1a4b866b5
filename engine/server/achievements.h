// Achievements: what players have done for the first time. They last with the world, also for those who aren't there.
#pragma once
#include <set>
#include <string>
#include "engine/defs/item_def.h"

namespace engine {

struct Achievement {
  Name id;  // given by the registration
  Text title, description, icon;
  Name craft;  // reached by crafting it, an item or "group:x"
  Default<1> craft_count;
  Text type, group;  // shown with it
  bool secret;       // only those who have it read what it is
  Handler<void(const std::string& player, const Achievement&)> on_unlock;
};
void register_achievement(Name id, const Achievement& achievement);

// Once; no effect for unknown players and ids.
void unlock_achievement(const std::string& player, Name id);
const std::set<std::string>& achievements_of(const std::string& player);
inline bool has_achievement(const std::string& player, Name id) { return achievements_of(player).contains(id.text()); }
// Shows somebody what a player has reached, one of them chosen if wanted.
void show_achievements(const std::string& player, const std::string& to, Name chosen = {});

}  // namespace engine
