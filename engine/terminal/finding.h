// Finding things by what they are called, as somebody does who looks round.
#pragma once
#include <set>
#include "engine/base/fit.h"
#include "engine/objects/player.h"
#include "engine/terminal/alarm.h"

namespace engine {

Fit fit_of_item(
    const std::string& typed, Name item);  // by its title, else by the name that the code uses, else by a group

bool is_kind_of_tree(const std::string& typed, Name trunk);  // "oak" for "Oak Wood"

// Whether the words ask for a tree, and that is only a post of a house, or a fallen trunk: no leaves grow above it.
bool is_post(const std::string& words, Pos pos);
bool is_post_of_house(const std::string& words, const Pointed& thing);  // walls or a roof lean on it
bool is_hewn(Pos trunk);                                                // somebody has worked on it: no tree is so
bool is_framed(Pos trunk);                                              // by planks, glass or the like
bool is_portal(const ItemDef& def);                                     // it carries away who steps into it
bool is_door(const ItemDef& def);                                       // or a gate or trapdoor, open or closed

bool is_named_after_creature(const Pointed& thing, const std::string& words);  // "Shulker Box" for "shulker"
bool is_sown_field(Pos pos);                                                   // something grows on it

// Who has just joined sees what stands there before the land has woken.
void load_land(Pos middle, int radius);

// Nodes and objects that are called so: those that fit best first, and the nearest of them first.
std::vector<Pointed> things_called(Player player, const std::string& words, int radius);

bool hides(const ItemDef& def);  // what stands behind its boxes; glass doesn't, nor what one can walk through
// A point of it to which the eye has a free line; nothing when something solid hides it. Glass doesn't.
std::optional<Vec> seen_point(Vec eye, const Pointed& thing);
Vec point_to_hit(Vec eye, const Pointed& thing);  // the part of a body past which no corner keeps an arrow
// A shield isn't raised, nor a bow drawn, where the look meets what the place key is for, such as a bush that bears
// berries. Most of what stands before or behind one's goal can be looked past: another point of it, or the same one.
Vec point_past_clicked(Player player, const Pointed& thing, Vec point);
bool gets_past_corners(Vec eye, Vec point);                          // an arrow that somebody shoots there
std::optional<Vec> seen_point_of_face(Vec eye, Pos node, Pos face);  // glass before it hides it: it can't be clicked
bool can_see(Player player, const Pointed& thing);
// Of another kind than they name, such as a Zombified Piglin for "piglin", and not after them: nobody strikes that by
// mistake.
bool is_harmless_other(Player player, const Pointed& thing, const std::string& words);
bool is_looked_at(Player player, const Pointed& node);  // as it is, though no more than a chink shows it
bool is_behind_object(Player player, Vec point);        // a click at the water behind one's boat gets one into the boat
bool is_own_seat(Player player, const Pointed& thing);
bool is_before_hand(Vec eye, const Pointed& thing);  // however far away; what lies behind glass isn't
std::optional<Pos> lies_behind(Vec eye, Vec point);  // the first node that keeps the hand from it
// The node for which the place key is while somebody looks there, such as a bush that bears berries.
std::optional<Pos> met_by_click(Player player, Vec look);
bool is_called(const Pointed& thing, const std::string& words);
Vec middle_of(const Pointed& thing);
// Where the eye looks to see the point: straight up or down when that lies at most so far aside. Nobody turns round for
// the ground at their feet.
Vec upright(Vec eye, Vec point, double aside = 0.5);

// A bush called after its berries that bears none now.
bool is_picked_bare(const std::string& words, Name plant);
// What has fallen down, but not onto a tree.
bool can_be_picked_up(Player player, const Pointed& thing);
Object missile_coming(Player player);  // a ball of fire that flies towards them, and that they can strike back
Object new_missile(Player player);     // the same, once: from then on they know of it
// "Fireball, which flies towards ben", whoever plays; also once, so it must be told.
std::string told_new_missile(Player player);

// Who goes on while balls of fire fly, on foot or on a mount.
class UnderFire {
 public:
  explicit UnderFire(Player player);
  void look_out();  // after each step
  // "Fireball, which flies towards you", or the blast of one near them, as the next may not miss; "" when neither came.
  std::string danger() const;

 private:
  const Player player_;
  const Captions heard_;
  Object missile_;      // the last one of which they did not know before
  bool flies_ = false;  // whoever it is for
};

// The nearest thing that is called so, also out of reach. What lies there to be picked up comes first, unless one only
// wants to look at it.
std::optional<Pointed> find_in_sight(Player player, const std::string& words, bool to_pick_up = true);
// Who walks past an open door sees what stands in the room, and finds it when they ask for it a moment later.
void look_in_passing(Player player);
std::optional<Pointed> find_passed(Player player, const std::string& words);
void remember_told(Player player, Pos pos);  // an answer says that a walk leads there: so it does later on, too
// Who has placed or opened a chest or a furnace still knows another day where it stands.
void remember_opened(Player player, Pos pos);
void remember_placed(Player player, Pos pos);  // when it is such a thing; a lever isn't
// Who has died and lost what they carried is told where, as long as something lies there.
void remember_loss(Player player);
void forget_gone_loss(Player player);
std::vector<Object> things_lost(Player player);
Metadata& known_homes();  // where the home of each player was when they last played, by their names
// Where their own bed stands, or what they have placed or opened, or an animal of theirs, for who means that and sees
// no other.
std::optional<Pos> find_remembered(Player player, const std::string& wanted);
std::string unseen(Player player, const std::string& words);  // tells that there is none
bool means_all_items(const std::string& words);               // "walk items", for all that lies near by
std::string buries(Player player);            // what has come down on them, such as "Sand"; "" when they see out
bool is_harmed_at(Player player, Vec there);  // by lava in the floor, say
std::string way_out_of(Player player, const std::string& sand);  // what frees them, said in a line
bool is_left_hanging(Player player, Pos trunk);                  // so high above the ground that nobody reaches it
bool is_at_one_of(const std::vector<Pos>& trees, Pos pos);       // in its crown, or above and below it
// Firs hide their trunks down to the ground. The nearest that is at none of those trees.
std::optional<Pointed> trunk_in_leaves(
    Player player, const std::string& words, int radius, const std::vector<Pos>& left_out = {});

std::set<std::string> names_in_sight(Player player);
std::set<std::string> names_carried(Player player);
// "; did you mean Minecart?" for "cart", which is no word of its own there, or for a slip of the finger; else "".
std::string meant(const std::string& typed, const std::set<std::string>& names);

}  // namespace engine
