#pragma once
#include "kyr_init/kyr_vars.h"
#include "kyr_portals/kyr_portals.h"

namespace tarnwick::kyr_portals {
using kyr_vars::vars;

inline constexpr Name portal = "kyr_portals:portal", obsidian = "kyr_core:obsidian";

void load_exits();
void load_mapping();
void load_frames();
void load_travel();
void load_end();
void load_gateways();

// exits.cpp: the lowest nodes of all portals that stand on obsidian; they are kept with the world.
void add_exits(const std::vector<Pos>& positions);  // those that are one
void remove_exits(const std::vector<Pos>& positions);
std::optional<Pos> find_exit(Vec pos, int dx, int dz);  // the nearest one in that dimension

// mapping.cpp
inline constexpr int BUILD_DISTANCE_XZ = 24, SEARCH_DISTANCE_NETHER = BUILD_DISTANCE_XZ + 1,
                     SEARCH_DISTANCE_OVERWORLD = SEARCH_DISTANCE_NETHER * 8;
std::optional<Vec> get_target(Vec pos);  // in the other dimension; nothing beyond the edge of the world
struct Limits {
  Pos low, high;
};
Limits build_limits(Name dimension);
inline int search_distance(Name dimension) {
  return dimension == "nether" ? SEARCH_DISTANCE_NETHER : SEARCH_DISTANCE_OVERWORLD;
}

// pets.cpp: a pet or a mount goes through after its owner only, and not when it was told to sit. Pets around
// their owner come along, as they come no nearer by themselves.
bool stays_here(Object object, Name destination);
Player owner_beside(Object object);               // of a pet that comes along, while they are in the same dimension
std::vector<Object> pets_with(Object traveller);  // and with who rides on it

// siting.cpp and travel.cpp: those who wait at one portal leave together, once there is an exit.
void create_portal(Pos origin, Vec target, Name dimension, const std::string& player);
void origin_flush(Pos origin, std::optional<Pos> exit);
inline void say(const std::string& text) { log_verbose("[kyr_portals] ", text); }

}  // namespace tarnwick::kyr_portals
