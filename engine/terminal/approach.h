// Looking at things and going up to them, as somebody does who keeps an eye on them.
#pragma once
#include <optional>
#include <string>
#include "engine/terminal/hand.h"

namespace engine {

// Aims at the side that shows. False when it is out of reach or something solid lies before it.
bool look_at(Hand& hand, const Pointed& wanted);
bool is_sown(const ItemDef& def);  // and other things that are no nodes and still go somewhere
// Who has aimed at the side of a field sows onto it all the same.
void aim_at_field(Hand& hand);
// Whether a click there opens or uses it, so that only who sneaks places something onto it.
bool is_clicked(Pos pos);
// Before they strike or shoot a creature of another kind than they name. A monster that has just come is soon after
// them, and then it is meant.
void refuse_harmless_other(Hand& hand, const Pointed& thing, const std::string& wanted, const char* line);
void turn_towards(Hand& hand, Vec point);
// Where an arrow is that has flown so far: it begins below the eyes, and falls.
Vec place_of_shot(Player player, Vec look, double away);
Vec point_to_shoot(Player player, Vec goal);  // where they look to hit that with it
Vec look_to_cast(Player player, Pos water);   // so that their bobber falls into it
// Where what they would shoot or throw now meets the land; nothing when that is far away.
std::optional<Vec> end_of_shot(Player player);
// Another player or a pet whom a shot would meet before the goal; nobody when it gets there.
Object friend_in_line(Player player, Object goal);
// Only turns there, which is enough for whoever shoots, throws or scoops. Answers what there is to see.
std::string turn_to(Hand& hand, const Pointed& thing);
bool is_free_to_shoot(Player player, const Pointed& thing);  // what they hold gets there
std::optional<Pointed> thing_aimed_at(Player player);        // in this way, as long as they don't look elsewhere
Object creature_aimed_at(Player player);
// Who has looked at a cow with the sword in their hand, and takes the bow for it, aims as high as an archer does.
std::optional<Pointed> met_far_ahead(Player player);  // by their look, unless they hold the bow already
void aim_again(Hand& hand, const std::optional<Pointed>& goal);
// Of several things the one that what one holds can act on: the field with nothing on it, the cow that would eat.
bool can_act_on(Player player, const Pointed& thing);

constexpr const char* told_first = " first";  // ends what is to be done before the way is free
struct Approach {
  std::string stopped_by;
  std::string still_away;          // "Coal Ore at (3,12,5), 4 away": it is still out of reach
  bool is_carried = false;         // a portal was on the way
  std::string gone{};              // "Fire": it was there when they set out
  std::optional<Pos> kept_from{};  // what stands there, when nothing tells why no way leads to it
  std::optional<Vec> asked{};      // where it is, when one has to agree to a long way first
};
// The nearest thing in sight that is called so. Pieces of it at hand come first, also where a step hides them.
std::optional<Pointed> find_goal(Player player, const std::string& wanted);
// Up to the nearest thing that is called so, and after it when it goes away. Throws when there is none in sight.
Approach approach(Hand& hand, const std::string& wanted);
Approach approach(Hand& hand, const Pointed& thing);
// Of what they didn't reach: through the doors before it that open for who steps there, or up to one of which they
// read.
void pass_doors(Hand& hand, const Pointed& thing, Approach& done);
void remember_flight(Player player, Object from);  // a walk to that name leads back to this very one

// In a cave or a pit: to the edge above it when the hand gets to the node from there. False when nobody has to go down,
// or they can't do without.
bool reach_from_ledge(Hand& hand, const Pointed& node);

// Until those near by who die have left what they had. False when nobody does.
bool watch_the_dying(Hand& hand);
// It may have rolled down the slope since.
bool has_seen_fall(Player player, Object thing);

// "; dig (3,10,1) takes away the leaves before it", or "".
std::string told_leaves(Player player, const Pointed& thing);

// How long the way to a node is when none leads back from beside it; nothing when one does.
std::optional<double> way_into_pit(Player player, const Pointed& thing);
// To which no way leads, and from whose end the hand doesn't get at it either, as behind a stone.
bool is_kept_from(Player player, Object lying);

// "; keys sneak dives", for a swimmer above what has sunk or swims down there; else "".
std::string told_depth(Player player, Vec sunken);
bool is_out_of_arm(Player player, Object creature);  // too far away for a blow, though one can aim at it

int count_carried(Player player);  // all that is in their pockets

// "the closed Oak Door at (3,9,1) is in the way"
std::string told_door(Pos door);
bool opens_before(Hand& hand, Pos door);  // for who steps before it, as when a plate lies there
inline constexpr const char* opens_it = "; place opens it";
std::string told_key(Hand& hand, Pos door);  // the same, when they aim at it
// What to do about a new door that doesn't shut the gap where it stands; "" when it does.
std::string told_gap(Pos door);
// Who goes on from there looks ahead again, unless they have looked elsewhere since.
void look_up_from_goal(Hand& hand);
// Their eyes are where a line has led them, and who goes straight on looks ahead again.
void remember_led_look(Player player);
bool is_look_led(Player player);

}  // namespace engine
