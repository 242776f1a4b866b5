// How players look and move. Animations are found by a vote: each request adds to the actions that it names.
#pragma once
#include "lumquist.h"

namespace lumquist::br_player_model {

// Actions: "sneak", "sit", "walk", "punch", "aim"; one that is named twice counts twice.
struct AnimationRequest {
  std::string tag;
  std::vector<std::string> actions;
};
bool set_anim(Player player, const AnimationRequest& request);  // false: one with that tag is there already
bool unset_anim(Player player, const std::string& tag);         // false: there is none

// The newest one is shown whatever the vote says, from the next change of the requests on.
void override_anim(Player player, const std::string& animation);
void unoverride_anim(Player player, const std::string& animation);

// What is done in every step: requests follow what the player does, and the animation follows the requests.
void do_move_checks(Player player);
void do_animations(Player player, double seconds, bool force = false);  // force: body and eyes are set in any case
void on_step(double seconds);                                           // both, for all players

void register_on_changed_animation(Handler<void(Player, const std::string& from, const std::string& to)> f);
void on_changed_animation(Player player, const std::string& from, const std::string& to);

// The bones "head2" and "armR", moved and turned from where they usually are.
struct BonePose {
  Name bone;
  Vec pos{0, 0, 0}, rot{0, 0, 0};
};
BonePose get_default_bone_pos(Player player, Name bone);
void set_bone_pos(Player player, const BonePose& pose);
void reset_bone_pos(Player player, Name bone);
void fix_bones(Player player);  // who aims looks and points along the view

}  // namespace lumquist::br_player_model
