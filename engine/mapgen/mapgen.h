// How new land comes into being, chunk by chunk.
#pragma once
#include "engine/defs/callbacks.h"
#include "engine/defs/replaceable.h"
#include "engine/base/closure.h"
#include "engine/mapgen/noise.h"
#include "engine/world/world.h"

namespace engine {

// grid.cpp: the chunk that holds a position: its lowest and highest node. 80 nodes a side as a rule, corners at -32 +
// 80k.
struct Chunk {
  Pos low, high;
};
Chunk chunk_at(Pos pos);
int chunk_side();
Chunk map_limits();                             // of all that can be generated
std::uint32_t chunk_seed(Pos low);              // evenly spread over all whole numbers below 2^32
std::optional<int> spawn_height(int x, int z);  // queries.cpp: where feet stand on dry ground; nothing without any
std::optional<int> sea_floor(int x, int z);     // the ground under the sea; nothing on land and in rivers

// pipeline.cpp: called once for each chunk after it was generated, one chunk at a time; the map already shows it.
extern Replaceable<void(Handler<void(Pos low, Pos high, std::uint32_t seed)>)> register_on_generated;

const std::vector<Name>& generator_names();  // grid.cpp

// requests.cpp: loads or generates the node's block, however long that takes. While a chunk is being generated it only
// loads.
Node force_node(Pos pos);

// pipeline.cpp: all that flows there comes to rest at once, as in new land.
void settle_land(Pos low, Pos high);

// standing.cpp: for whoever is put somewhere. The land there is loaded or made first.
inline constexpr Box person{-0.3, 0, -0.3, 0.3, 1.77, 0.3};
// Whether a body that has its feet there has room, and nothing hurts it; whether there is firm ground below it too.
bool has_place(Vec feet, const Box& body = person);
bool can_stand(Vec feet, const Box& body = person);
// The nearest place where it can: the wish itself if that will do. Where no ground is within reach, it may swim; then
// the ground far above or below will do. Only where there is nothing at all it gets the wish. See can_stand.
Vec place_to_stand(Vec wish, int reach = 16, const Box& body = person);
extern Replaceable<bool(const Node&)> hurts;  // who stands in it or on it; games add to what damages by itself

// requests.cpp: what happens to a requested area, block by block, never inside the call. The last one has 0 remaining
// and always comes.
enum class Emerged : std::uint8_t { cancelled, failed, from_memory, from_disk, generated };
void emerge(Pos corner, Pos other_corner, Closure<void(Pos block, Emerged what, int remaining)> done = {});
void delete_area(Pos corner, Pos other_corner);  // as if it had never been generated
// In play requests go on in the background, over several steps; else a step waits until they are done.
void generate_in_background(bool yes);

}  // namespace engine
