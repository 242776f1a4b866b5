// The map as the engine's own folders see it: blocks of 16 x 16 x 16 nodes. Modules use world.h.
#pragma once
#include <map>
#include <memory>
#include <vector>
#include "engine/base/clock.h"
#include "engine/world/world.h"

namespace engine {

class IdSet;  // engine/defs/id_set.h

// An entity that sleeps in its block.
struct StoredEntity {
  Name name;
  Vec pos, velocity;
  double yaw = 0, health = 0;
  std::string data;
};

struct Block {
  static constexpr int side = 16, cells = side * side * side;
  explicit Block(Pos at);  // full of "ignore"
  // Their memory goes round: many come and go, and are made on other threads than on which they end.
  static void* operator new(std::size_t size);
  static void operator delete(void* block);

  // Of the sets that periodic actions look for, those of which it holds something: a bit each, made anew by who asks
  // when the version isn't theirs.
  struct Summary {
    std::uint64_t sets[4];
    unsigned version;
  };
  Summary summary{};
  struct Extra {
    Metadata meta;
    Inventory inventory;
    std::shared_ptr<char> life{};  // of the node that stands there, when somebody follows it
    bool empty() const { return meta.empty() && inventory.lists().empty(); }
    void clear() {
      meta.clear();
      inventory.assign({});
    }
  };
  // What periodic actions found out about the nodes here and next to them, so that they needn't read them again.
  struct Findings {
    unsigned version = 0;        // as above; 0: a node has changed
    std::uint64_t actions[4]{};  // those that may have something to do here, a bit each
    struct Cells {
      std::size_t action;
      std::vector<std::uint16_t> all;
    };
    std::vector<Cells> cells{};  // where each action that has looked can work
  };
  // What is asked of all blocks again and again. It lies close to that of the others: their nodes fill so much memory
  // that to reach a few thousand blocks takes milliseconds.
  struct Head {
    Block* block;
    Pos at;
    bool active = false;                                       // its entities, timers and periodic actions run
    bool changed = false;                                      // since it was last saved; extras say so themselves
    double last_used = 0;                                      // world age, for unloading; that of sleeping ones counts
    std::map<std::uint16_t, std::unique_ptr<Extra>> extras{};  // by cell; empty ones may stay a while and aren't saved
    Findings findings{};
    static void* operator new(std::size_t size);
    static void operator delete(void* head);
  };
  const std::unique_ptr<Head> head;

  // The loaded blocks around it, itself in the middle: see place_around.
  Block* around[27]{};

  const Pos at;  // in blocks: the node (x, y, z) lies in block (x >> 4, y >> 4, z >> 4)
  Pos low() const { return at * side; }
  std::uint16_t ids[cells];
  std::uint8_t bytes[cells], light[cells];

  std::map<std::uint16_t, std::unique_ptr<Extra>>& extras = head->extras;
  bool &active = head->active, &changed = head->changed;
  double& last_used = head->last_used;
  bool generated = false;  // false: only parts of it were written while neighbours were generated
  // What every cell has that light passes, as in a light byte: some worlds below have no sun.
  std::uint8_t least_light = 0;

  struct NodeTimer {
    // On the step clock; asleep: counted from last_active, so that it is minus the elapsed time.
    Micros started, timeout;
    std::uint64_t order = 0;  // of starting
  };
  std::map<std::uint16_t, NodeTimer> timers;
  std::vector<StoredEntity> asleep;

  double last_active = -1, last_saved = -1;  // world age; -1 = never
  std::size_t place = 0;                     // among the loaded blocks

  // All ids that occur. Writes add to it, so it may hold a few that are gone by now; `recount` makes it exact.
  std::vector<std::uint16_t> contents;
  bool may_hold(std::uint16_t id) const {
    for (std::uint16_t i : contents)
      if (i == id) return true;
    return false;
  }
  void add_content(std::uint16_t id) {
    if (may_hold(id)) return;
    contents.push_back(id);
    contents_changed();
  }
  void recount();
  void contents_changed();    // after writing many ids, known ones too
  void id_changed(int cell);  // after writing one
};

// Where in Block::around the block lies that is so many blocks away, -1 to 1 each.
constexpr int place_around(int x, int y, int z) { return (x + 1) + (y + 1) * 3 + (z + 1) * 9; }
constexpr int cell_of(Pos p) { return (p.x & 15) | (p.y & 15) << 4 | (p.z & 15) << 8; }
constexpr Pos block_of(Pos p) { return {p.x >> 4, p.y >> 4, p.z >> 4}; }
constexpr Pos pos_in(Pos block, int cell) {
  return {block.x * 16 + (cell & 15), block.y * 16 + (cell >> 4 & 15), block.z * 16 + (cell >> 8)};
}

// map.cpp: the loaded blocks. Pointers stay valid until a block is unloaded, which happens only between steps.
Block* find_block(Pos block);                    // loaded already; nothing else
Block* load_block(Pos block);                    // from memory or the store; nothing when it was never generated
Block& make_block(Pos block);                    // loaded, or new and empty
Block& add_block(std::unique_ptr<Block> block);  // one that is neither loaded nor stored
Block* block_with(Pos node);                     // loaded if need be; nothing where the node isn't generated
void unload_block(Pos block);                    // it must be asleep and saved
std::vector<Block*>& loaded_blocks();            // in no order that matters
bool in_limits(Pos pos);                         // mapgen/grid.cpp: whether land is ever made there
std::uint16_t id_at(Pos pos);                    // ignore_id where nothing is loaded

const std::vector<Block::Head*>& loaded_heads();

// Visits many heads. The memory is slow to reach, so the next ones are fetched meanwhile: `first` is what f reads.
template <class Part, class F> void each_head(const std::vector<Block::Head*>& heads, Part Block::Head::*first, F f) {
  constexpr std::size_t ahead = 8;
  for (std::size_t i = 0; i < heads.size(); ++i) {
    if (i + ahead < heads.size()) __builtin_prefetch(&(heads[i + ahead]->*first));
    f(*heads[i]);
  }
}

// map.cpp: a node written by the engine itself: no handler and no slot, but content set, light, liquids and change
// marks are kept.
void write_cell(Block& block, int cell, std::uint16_t id, std::uint8_t byte);
// node_meta.cpp, nodes.cpp: what goes with a node.
void clear_extra(Block& block, int cell);  // in place: references to it stay valid until the step ends
void forget_node(Block& block, int cell);  // the same, and its timer
// Ends when another node is written there or its land is unloaded. Swapping the node doesn't end it.
std::weak_ptr<const char> life_of_node(Pos pos);
// The destruct handler of the node that stands there. False when it runs already, since a handler may remove its own
// node, or the partner that removes it in turn: the first write then also tells that the node is gone.
bool run_destruct(Pos pos, const ItemDef& def);

// boxes.cpp: what node_boxes gives, in the coordinates of the world and added to a list that can be used again.
void add_node_boxes(std::vector<Box>& to, const Block& block, int cell, BoxKind kind);
int level_of(const ItemDef& def, int byte);  // levels.cpp

// light.cpp
bool lit_alike(std::uint16_t a, std::uint16_t b);  // one may take the place of the other and no light changes
struct LightChange {
  Pos pos;
  std::uint16_t old_id, new_id;
};
void update_light(Pos pos, std::uint16_t old_id, std::uint16_t new_id);  // after one node was written
void update_light(const std::vector<LightChange>& changes);              // after many were
void light_arrived(Block& block);       // mends the light between a new or loaded block and its neighbours
void light_arrived(Pos low, Pos high);  // the same for a box of blocks whose light is right within
void sky_begins_at(int y);              // from there on the sun shines in where no land was made yet; 1 at first
void sun_reaches_layer(int y);          // whatever floats above it

// liquids.cpp
void wake_liquids(Pos pos);                        // the node and its neighbours are looked at in the next round
void queue_liquids(Pos corner, Pos other_corner);  // all liquids there that can flow
// Those of new land flow at once until they rest. These nodes, too, are gone then without a trace.
void settle_liquids(Pos low, Pos high, const IdSet& washed_away);
void run_liquids();  // a phase of the step, one round; then the callback on_liquids is called by the server
std::pair<std::vector<Pos>, std::vector<Node>> take_liquid_changes();

// timers.cpp
void run_timers();                                     // a phase of the step: all that are due in active blocks
void block_woke(Block& block, double seconds_asleep);  // after it became active: its timers run on
void block_sleeps(Block& block);                       // its timers stand still

void forget_empty_meta();  // node_meta.cpp; at the end of every step

}  // namespace engine
