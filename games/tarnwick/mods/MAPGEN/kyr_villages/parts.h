#pragma once
#include "kyr_villages/kyr_villages.h"

namespace tarnwick::kyr_villages {

struct Building {
  const char* name;          // its schematic
  int hwidth, hdepth, hheight, hsize;
  double max_num;            // its greatest share of the village
  bool adapts = true;        // to the ground, when the setting allows that
};
inline constexpr Building buildings[] = {
    {"belltower", 5, 5, 9, 14, 0}, {"large_house", 12, 12, 9, 14, 0.08}, {"blacksmith", 8, 11, 13, 13, 0.055}, {"butcher", 12, 8, 10, 14, 0.03}, {"church", 13, 13, 14, 15, 0.04},
    {"farm", 9, 7, 13, 13, 0.1}, {"lamp", 3, 4, 13, 10, 0.1, false}, {"library", 12, 12, 8, 13, 0.04}, {"medium_house", 9, 12, 8, 14, 0.08}, {"small_house", 9, 8, 8, 13, 0.7},
    {"tavern", 12, 10, 10, 13, 0.05}, {"well", 6, 8, 6, 10, 0.045},
};

struct Planned {
  Pos pos;                   // of the surface node in the place of its lowest corner
  const Building* building;
  Turn turn;
  Name surface;
};
using Plan = std::vector<Planned>;

// planning.cpp
struct Surface { Pos pos; Name node; };
std::optional<Surface> find_surface(Pos pos, bool wait = false);
Plan create_site_plan(Pos low, Pos high, Random& random);  // empty: there is no ground for it
void terraform(const Plan& plan, Random& random);

// building.cpp
void lay_paths(const Plan& plan);
void place_schematics(const Plan& plan, const Random& random);
void register_items();

inline void debug(const std::string& text) { log_verbose("[kyr_villages] ", text); }

}  // namespace tarnwick::kyr_villages
