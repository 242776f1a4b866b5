// Away from what is about to blow up, on foot or on an animal.
#pragma once
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>
#include "engine/terminal/hand.h"

namespace engine {

inline constexpr double fuse_of_creature = 1.5, held_up_by_blow = 0.3;  // seconds
inline constexpr double in_reach = 3.5;  // nodes; farther away the fuse of a stalker goes out
inline constexpr const char* still_hisses = "what hisses beside you";  // since an earlier line

// Until what hisses is far enough behind them, or as far as the land allows: over no drop that hurts, nor into lava.
// Who is on their way somewhere runs there rather than back.
void run_from_fuses(Hand& hand, std::optional<Vec> towards = {});
// Nobody lowers it in the very moment before a blast.
void keep_shield_up(Hand& hand);
// Who stands behind it turns with what hisses, which may come past them.
void turn_shield(Hand& hand);
// As hurt_of_friends, and "" as long as something hisses so near that whoever stopped for a friend would be blown up.
std::string danger_of_friends(Player player);
// Others who hold no key, or only keep afloat, run from it, too, while somebody else is played. By their names, what
// they held: they do so again after each step of time.
std::map<std::string, Controls> run_others_from_fuses(const Hand& hand, const std::string& self);
// Of who turns their back on what hisses: whether they would be held up on that way before they are out of its reach.
bool is_held_up_beside_fuse(Player player, double yaw);
// The creature past which a way leads; nobody when none hisses there.
Object fuse_on_way(Player player, std::span<const Vec> way);
// Who would stand in their way, or blow up beside them, where that way is one node wide; "" when they get through.
std::string met_in_passage(Player player, std::span<const Vec> way);
inline constexpr const char* passage_ahead = "the narrow passage ahead";
inline constexpr const char* past_passage = "type it again to wait for it, and at its hiss to get past it";
// Strikes it down when that is soon done, and tells so; false when it stays in the way.
bool clear_way(Hand& hand, Object creature);
// Each blow holds up the fuse of a creature.
void remember_blow(Player player, Object target);
std::optional<double> seconds_until_blast(Player player, Object creature);  // nothing when its fuse doesn't burn
// That way, and round what would blow up beside them first, also what hasn't hissed yet: then they come to the last few
// places, its entry, from elsewhere. False when they don't get there, or are worn down by arrows on the way.
bool run_past_fuses(Hand& hand, const std::vector<Vec>& way, std::size_t entry);
// By who has so far to go to it; else it blows up first.
bool is_struck_in_time(Player player, Object creature, double way);
// Whether something near that has hissed beside them is still after them: at a walk it soon catches up, and hisses
// again.
bool is_hissed_after(Player player);
// "Stalker, 3 of them" when several are near and one of them has just hissed; else "".
std::string pack_near(Player player);
// What helps against it.
void tell_defence(Player player, Object creature);
void tell_defence_in_dead_end(Player player);  // when no way leads out of its reach

}  // namespace engine
