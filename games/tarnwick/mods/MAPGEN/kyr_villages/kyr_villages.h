// Villages: in one of 77 chunks whose ground isn't too steep, houses stand around a bell tower.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_villages {
void build_a_settlement(Pos low, Pos high, std::int64_t seed);  // in the next steps; the box is generated already
}

// The steps in which a village comes to stand.
namespace tarnwick::settlements {

struct Building {
  const char* name;  // its schematic
  int hwidth, hdepth, hheight, hsize;
  double max_num;    // its greatest share of the village
  bool rplc = true;  // it suits its ground, when the setting allows that
};
inline constexpr Building schematic_table[] = {
    // The first is the middle of a village.
    {"belltower", 5, 5, 9, 14, 0},
    {"large_house", 12, 12, 9, 14, 0.08},
    {"blacksmith", 8, 11, 13, 13, 0.055},
    {"butcher", 12, 8, 10, 14, 0.03},
    {"church", 13, 13, 14, 15, 0.04},
    {"farm", 9, 7, 13, 13, 0.1},
    {"lamp", 3, 4, 13, 10, 0.1, false},
    {"library", 12, 12, 8, 13, 0.04},
    {"medium_house", 9, 12, 8, 14, 0.08},
    {"small_house", 9, 8, 8, 13, 0.7},
    {"tavern", 12, 10, 10, 13, 0.05},
    {"well", 6, 8, 6, 10, 0.045},
};

struct Planned {
  Pos pos;  // of the surface node in the place of its lowest corner
  const Building* building;
  Turn turn;
  Name surface;
};
using Plan = std::vector<Planned>;
Pos far_corner(const Planned& entry);  // of its plot, high above its roof
struct Area {
  Pos low, high;
};
Area area_of(const Plan& plan);  // with the land around it

// The ground

int evaluate_heightmap();  // how steep the new chunk is; 57 where no village can stand
struct Surface {
  Pos pos;
  Name node;
};
std::optional<Surface> find_surface(Pos pos, bool wait = false);  // up or down from there

// The plan

struct Count {
  std::map<const Building*, int> buildings;
  int wanted, built;
};
Count initialize_settlement_info(Random& random);
bool check_distance(const Plan& plan, Pos pos, int size);
Plan create_site_plan(Pos high, Pos low, Random& random);  // empty: there is no ground for it

// Building it

inline constexpr int foundation_depth = 20;
void ground(Pos pos, Random& random, Name platform_material = {});  // a pillar of earth and stone below a place
// Where caves come to the surface among the buildings, the ground closes over them: villagers would fall in. Only in
// new land: elsewhere a pit may be somebody's mine.
void close_pits(const Plan& plan);
void terraform(const Planned& entry, Random& random);
void paths(const Plan& plan);
// In new land: beside plots and paths no leaves hang lower than a golem's head.
void trim_crowns(const Plan& plan);
// Later, when all of its place is generated; `done` is called when it stands and is furnished.
void place_building(const Planned& entry, std::shared_ptr<Random> random, Closure<void()> done);
// The plots are cut into the slopes. When all buildings stand, whoever gets into a ditch behind one gets out again.
void open_yards(const Plan& plan);
void spawn_iron_golem(Pos tower);  // on the nearest path; when all houses stand, so that none walls it in
void fill_chest(Pos pos, Random& random);
void initialize_furnace(Pos pos);  // the nearest one, unless it is ready
void initialize_anvil(Pos pos);    // the same

}  // namespace tarnwick::settlements
