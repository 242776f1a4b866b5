// What only a game knows of the things that its players see, for those who read about them.
#pragma once
#include "engine/defs/callbacks.h"
#include "engine/defs/replaceable.h"
#include "engine/objects/player.h"

namespace engine {

extern Replaceable<std::string(Vec)> region_called;      // "in the Nether", "on level 1"; "" where there is only one
extern Replaceable<bool()> has_levels;                   // in place of a land where everybody begins, and of its days
extern Replaceable<std::string(Player)> weather_called;  // "rain" that falls there; "" in clear weather
extern Replaceable<std::string(Object)> condition_of;    // "tame, sits"; "" when there is nothing to tell
extern Replaceable<std::vector<Name>(Object)> armor_on;  // that one sees a creature wear
extern Replaceable<std::string(Object)> wound_called;    // what hurt them last, such as "lightning"; "" = it is plain
extern Replaceable<bool(Object)> is_numb;                // right after a blow it feels no other, whoever strikes it
extern Replaceable<std::string(Object)> keeper_of;       // whose dog or horse it is, say; "" for anybody's sheep
inline bool is_companion(Object object) { return !keeper_of(object).empty(); }
extern Replaceable<std::optional<Vec>(Player)> home_of;         // where their bed stands, when they have one
extern Replaceable<bool(Object, Player)> hunts;                 // whether it is after them
extern Replaceable<std::vector<Name>(Object)> food_of;          // what a creature eats, the usual first
extern Replaceable<double()> seconds_of_meal;                   // for how long a player holds the key to eat
extern Replaceable<bool(Object, const ItemStack&)> is_sated;    // it wouldn't eat that now, but later
inline constexpr Field<int> meals{"meals"};                     // how often players have fed it
inline constexpr Field<int> seats{"seats"};                     // for how many there is room on it; else for one
inline constexpr Field<Object> steered_by{"steered_by"};        // who of those that sit there does
inline constexpr Field<Object> wounded_by{"wounded_by"};        // who wounded an animal last
inline constexpr Field<double> shoots_at{"shoots_at"};          // how fast its arrow, or it itself, flies off
inline constexpr Field<double> casts_at{"casts_at"};            // how fast the bobber of a fishing rod flies off
inline constexpr Field<bool> minds_looks{"minds_looks"};        // into its face
inline constexpr Field<bool> hisses{"hisses"};                  // and blows up beside whom it is after
inline constexpr Field<bool> shoots{"shoots"};                  // at whom it is after
inline constexpr Field<bool> is_monster{"is_monster"};          // which comes after players
inline constexpr Field<Name> lit_by{"lit_by"};                  // what lights it with a blow
inline constexpr Field<bool> is_bystander{"is_bystander"};      // a villager or a golem, whom no archer means
inline constexpr Field<bool> is_struck_back{"is_struck_back"};  // by who waits for it and hits it
inline constexpr Field<ItemStack> comes_along{"comes_along"};   // with who walks up to it, as an arrow in the ground
inline constexpr Field<int> escapes{"escapes"};                 // how often something has saved a player from death
inline constexpr double shot_height = 1.5;                      // above the feet of the archer, where it begins
// Those of a player that have just died, or were just wounded.
inline constexpr Field<std::vector<Object>> fallen_pets{"fallen_pets"}, wounded_pets{"wounded_pets"};
// Their animals that came after them and have lost sight of them. Each stays there until it sees them again.
inline constexpr Field<std::vector<Object>> strayed_pets{"strayed_pets"};
// All animals of a player, also those far away: how each is called, and where they saw it last.
struct OwnAnimal {
  std::string name;
  Vec pos;
};
extern Replaceable<std::vector<OwnAnimal>(Player)> own_animals;
// Whether somebody would dig it up with this tool and get nothing, since the tool is too weak for it.
extern Replaceable<bool(Player, const ItemStack& tool, Pos)> is_dug_in_vain;
// Before each line that they type: no time may have passed since they turned, and what follows their look or their
// hand, such as a needle, catches up.
extern Callbacks<void(Player)> on_glance;

}  // namespace engine
