// What is dug or thrown away lies on the ground until somebody collects it. Its entity is "__builtin:item".
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_item_entity {

// Whoever adds an item may mark it before its first step.
inline constexpr Field<bool> _insta_collect{"_insta_collect"};  // collected at any age; usual unless marked
inline constexpr Field<double> age{"age"};  // in seconds; without the above it is collected after the first
inline constexpr Field<double> random_velocity{"random_velocity"};  // of its first push: 1 unless set
inline constexpr Field<bool> _immortal{"_immortal"};                // never expires

// Its first push, away from where it was dropped, if nothing moves it sideways yet. Nothing given: `random_velocity`.
void apply_random_vel(Object item, std::optional<double> times = {});
// Of two that lie still: the other one's items come here, if there is room for all of them.
bool try_merge_with(Object item, Object other);

// An achievement for who picks up that item, or any of that group.
void register_pickup_achievement(Name item_or_group, Name achievement);
const std::map<Name, Name>& registered_pickup_achievement();

}  // namespace tarnwick::kyr_item_entity
