// Digging and placing at a place, or between two corners: node after node, each in its own time.
#pragma once
#include <map>
#include <vector>
#include "engine/terminal/hand.h"

namespace engine {

// The tool that they carry and should take into the hand before long work that would drop nothing; else "".
std::string better_tool(Player player, Pos pos);
double lifetime(const ItemStack& tool);  // of several pickaxes the best one lasts longest; 0 when it is about to break
// Of the right kind, such as a pickaxe of stone for gold: it gets there sooner than the bare hand.
bool is_weak_tool(Player player, Pos pos);
// What speaks against long work that drops nothing: with a torch still in the hand while a pickaxe is there, or on an
// ore that somebody has asked for by its name; else "".
std::string told_vain_work(Player player, Pos pos, bool is_named);
std::string other_owner(Player player, Pos pos);  // whom a locked chest or door obeys, when it is somebody else; or ""
std::string why_undug(Player player, const Pointed& what);  // a node that stands there still, as in " is out of reach"
// Bedrock isn't: only the hand of creative players digs it, which nobody can take.
bool is_dug_by_some_tool(Pos pos);
Pos other_half_of_bed(Pos pos);  // the same node when it is none
constexpr const char* runs_in = " runs into the hole";
std::string told_inflow(Pos hole);      // "Lava Source runs into the hole", or ""
const ItemDef* lava_behind(Pos hole);   // that would run in there once it is dug
const ItemDef* water_behind(Pos hole);  // also over sand that would fall
// "Lava Source lies behind Stone at (0,11,0) and would run onto you", and what leads away from it; or ""
std::string lava_onto_digger(Player player, Pos pos);
// "Diamond Ore at (0,9,2) would fall into Lava Source and burn", or "". From so near it mostly comes to them before,
// and from the edge of their node for sure.
constexpr double next_to_it = 1.2, for_sure = 0.9;
std::string loss_below(Player player, Pos pos, double beside = next_to_it);
std::string loss_of_find(Player player, Pos pos);  // also in lava that runs into the hole
// From the middle of the next node to that edge.
void lean_over_find(Hand& hand, Pos pos);
constexpr const char* has_burnt = " has burnt what you dug";
std::string told_burnt(Hand& hand, Pos hole);  // "Lava Source has burnt what you dug", or ""
// What comes to lie there while somebody digs, and doesn't go into their pockets.
constexpr const char* no_room = "you have no room for ";
class LeftLying {
 public:
  LeftLying(Player player, Pos pos);
  // "you have no room for Dirt", or "".
  std::string told() const;
  // `only_finds`: what they would miss, such as a diamond.
  std::vector<std::string> names(bool only_finds = false) const;

 private:
  Player player_;
  Pos pos_;
  std::map<std::string, int> before_;  // by name
};
bool stands_on(Player player, Pos floor);
constexpr const char* digs_it_anyway = "; keys dig; wait 5 digs it all the same";  // ends the next answer
// Why somebody leaves the node on which they stand: below it waits lava, or a fall that costs half of their health.
std::string danger_below(Player player, Pos floor);
std::string wound_below(Player player, Pos floor);          // a fall that costs less
std::string wound_by_digging(Player player, Pos pos);       // such as the bees of a hive, or what a friend loses
std::string wound_by_opening(Player player, Pos trapdoor);  // of whoever stands on it
// Who is buried by gravel digs it before anything else, as each moment costs health.
void dig_free(Hand& hand);
void let_gravel_fall(Hand& hand, Pos hole);  // into what one has just dug, before one steps there
// Answers what came of it, and why the rest is still to do. As far as it can be seen and reached.
std::string dig_between(Hand& hand, Pos corner, Pos other_corner, const std::string& name);  // "": whatever is there
bool lacks_ground(Pos pos, const ItemDef& thing);                     // what only lies on the ground, such as a rail
std::string no_room_for(const ItemDef& thing);                        // "no room for it: ...", where it can't be placed
std::string place_between(Hand& hand, Pos corner, Pos other_corner);  // what one holds
// With the block of which they carry most, such as the stone that they have dug; "" when they have none.
std::string close_hole(Hand& hand, Pos hole);
// For a wall of so many blocks; nothing when they carry too few of each.
std::optional<Name> block_for_wall(Player player, int count);
// Who has used up a stack goes on with the next one of the same. False when the hand stays empty.
bool take_next_stack(Hand& hand, const ItemStack& kind);

}  // namespace engine
