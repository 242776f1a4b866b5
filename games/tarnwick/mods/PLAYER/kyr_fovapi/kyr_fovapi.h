// How wide players see: named changes, such as a drawn bow or blindness, put together into one view.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_fovapi {

struct Modifier {
  Name name;
  Maybe<double> fov_factor;     // needed, and the time too
  Maybe<double> time;           // seconds over which the view changes
  Maybe<double> reset_time;     // the same when it is removed; not given: `time`
  Default<true> is_multiplier;  // else the factor is an angle
  bool exclusive;               // it alone decides the view, and no other can come while it is there
  Handler<void(Player)> on_start, on_end;
};
void register_modifier(const Modifier& modifier);  // in place of one of the same name; throws when something is missing

// No effect when it isn't registered or already there, and none when it isn't there.
// A given time counts instead of its own.
void apply_modifier(Player player, Name modifier, std::optional<double> time = {});
void remove_modifier(Player player, Name modifier, std::optional<double> time = {});
void remove_all_modifiers(Player player);  // at once, as at every respawn

}  // namespace tarnwick::kyr_fovapi
