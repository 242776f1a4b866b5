// What lives and glows in the oceans. Plants have no node of their own: the block under them is replaced by one that
// draws the block with the plant on it, and digging gives back the block.
#pragma once
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_ocean {

// The files of the module, in the order in which they load.
void load_prismarine();
void load_corals();
void load_seagrass();
void load_kelp();
void load_sea_pickles();

Sounds coral_plant_sounds();
// The sounds of a floor block with a plant on it.
Sounds planted_sounds(const ItemDef& floor);
// For those who try to plant where something grows already.
std::string why_not_planted(Object planter, const Pointed& aimed);

// What seagrass and kelp grow on.
struct Floor {
  Name node;
  const char* surface;
};
inline constexpr Floor floors[] = {{"kyr_core:dirt", "dirt"}, {"kyr_core:sand", "sand"},
    {"kyr_core:redsand", "redsand"}, {"kyr_core:gravel", "gravel"}};
std::string why_not_rooted(Object planter, const Pointed& aimed);  // there, or for want of such a floor

// A column of kelp belongs to the floor block under it, whose byte is its height in sixteenths of a node.
namespace kelp {
inline constexpr int MIN_AGE = 0, MAX_AGE = 25;
int get_height(int byte);   // in whole nodes, 0 to 16
int next_param2(int byte);  // after one step of growth
struct Tip {
  Pos pos;
  Node node;
  int height;
};
Tip get_tip(Pos surface);               // the node that it grows into next
Liquid is_submerged(const Node& node);  // in which kind of water; none = in no water that kelp lives in
bool is_downward_flowing(Pos tip);
bool is_falling(Pos pos, const Node& node);
struct Dry {
  std::optional<Pos> pos;
  int height, segment;
};
Dry find_unsubmerged(Pos surface);  // the lowest piece of it that isn't in water; without a position all are

bool is_age_growable(int age);
int roll_init_age(int lowest = MIN_AGE, int bound = MAX_AGE);
int init_age(Pos surface);              // the stored age; a fresh one when there was none
void next_height(Pos surface);          // one step up, whatever is there
bool next_grow(int age, Pos surface);   // the same with a new age, when the tip is in water
void detach_drop(Pos pos, int height);  // an item at each of so many nodes above
void detach_dig(Pos cut, Pos surface, bool drop);
void cut_new(Pos low, Pos high);  // where a reef or a wreck has come to lie in new land, the kelp below never grew

void register_kelp_surface(const Floor& floor);
void surface_on_construct(Pos pos);
void surface_on_destruct(Pos pos);
bool surface_on_dig(Pos pos, const Node& surface, Object digger);
void surface_on_mvps_move(Pos to, const Node& surface, Pos from, const OldMeta& old);
Answer kelp_on_place(ItemStack& stack, Object placer, const Pointed& pointed);
}  // namespace kelp

}  // namespace tarnwick::kyr_ocean
