// Experience: the points that players have gathered, the levels that follow from them, and orbs that lie in the world.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_experience {

int get_xp(Player player);  // all points so far
void set_xp(Player player, int xp);
int get_level(Player player);
void set_level(Player player, int level);  // the bar stays as full as it is

// Through the callbacks, which may use some of it, and with a sound. Less than 0 is taken away, and no callback asked.
void add_xp(Player player, int xp);
// Answers what is left of the points, or nothing to leave them as they are. The lowest priority comes first;
// 0 ends the round.
using AddXp = Handler<std::optional<int>(Player, int xp)>;
void register_on_add_xp(AddXp callback, double priority = 0);

// Orbs whose amounts add up to the total; nothing when one could not be added.
extern Replaceable<std::optional<std::vector<Object>>(Vec, int total)> throw_xp;

// The bar and the level on the screen, which creative players don't have.
void setup_hud(Player player);
void remove_hud(Player player);
void update(Player player);

}  // namespace tarnwick::kyr_experience
