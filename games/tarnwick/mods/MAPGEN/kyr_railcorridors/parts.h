// What the files of this module share: what mineshafts are made of, and the steps in which they are dug.
#pragma once
#include "engine/mapgen/mapgen.h"
#include "tarnwick.h"

namespace tarnwick::kyr_railcorridors {

// contents.cpp: what they are made of and what lies in them

struct Nodes {
  Name dirt = "kyr_core:dirt", chest = "kyr_chests:chest", rail = "kyr_minecarts:rail_v2",
       torch_floor = "kyr_torches:torch", torch_wall = "kyr_torches:torch_wall", cobweb = "kyr_core:cobweb",
       spawner = "kyr_mobspawners:spawner";
};
inline constexpr Nodes nodes;
inline constexpr Name carts[] = {  // one is drawn
    "kyr_minecarts:minecart", "kyr_minecarts:minecart", "kyr_minecarts:chest_minecart", "kyr_minecarts:chest_minecart",
    "kyr_minecarts:tnt_minecart"};

struct Timber {
  Name wood, post;
};
Timber choose_timber(const Node& ground, Random& random);  // of a whole system; by the ground where it starts

void on_start();  // of a system
void on_place_node(Pos pos, const Node& node);
void on_finish();  // all its rails take their shapes
void on_construct_spawner(Pos pos);
// The record of a new cart, with loot when it can carry some; the answer is its entity's data.
std::string create_cart_staticdata(Name entity_id, Pos pos, Random& pr, Random& pr_carts);
std::vector<ItemStack> get_treasures(Random& pr);

// carving.cpp: node by node. Liquids, buildings and most of what belongs to a mineshaft are never overwritten.

struct Sources {
  explicit Sources(std::int64_t seed);
  Random pr, pr_deco, pr_carts;            // for corridors, for the rails in the room, for carts
  Noise webperlin_major, webperlin_minor;  // cobwebs and spawners are where both are high
};
Sources& sources();
void InitRandomizer(std::int64_t seed);
inline int draw(Random& random, int low, int high) { return static_cast<int>(random.next(low, high)); }

enum class Axis : std::uint8_t { x, z };
constexpr Axis other(Axis axis) { return axis == Axis::x ? Axis::z : Axis::x; }
constexpr Pos step(Axis axis, bool negative = false) {
  const int by = negative ? -1 : 1;
  return axis == Axis::x ? Pos{by, 0, 0} : Pos{0, 0, by};
}

// Where systems start: a hollow with a floor of dirt. Mode 1: the walls and the ceiling are dirt too; 2: only what
// would fall.
void DirtRoom(Pos p, int radius, int height, int dirt_mode, bool strewn_rails);
bool IsInDirtRoom(Pos pos);

// True when the node was set. `check_above`: not below liquids and what is attached.
bool SetNodeIfCanBuild(Pos pos, const Node& node, bool check_above = false, bool can_replace_rail = false);
bool IsGround(Pos pos);
bool IsRailSurface(Pos pos);
struct Floor {
  bool needs_platform, falls;
};
Floor NeedsPlatform(Pos pos);

// True when all of it was written. Through its middle it also cuts the given timber of other corridors.
bool Cube(Pos p, int radius, const Node& node, bool replace_air_only = false, Timber timber = {});
void Platform(Pos p, int radius, Name node);  // under a square, where the floor is missing; dirt where it would fall
bool PlaceRail(Pos pos, int damage);          // the damage is about the percentage of rails that are missing
void PlaceChest(Pos pos, int facing);
bool TryPlaceCobweb(Pos pos, bool needs_check, Pos side_vector);
void WoodBulk(Pos pos, int height, Name wood);                    // four pillars
void WoodSupport(Pos p, Timber timber, bool torches, Axis axis);  // a frame across a corridor along that axis

}  // namespace tarnwick::kyr_railcorridors
