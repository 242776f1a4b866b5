// The map blocks that are awake: there entities live, timers run and periodic actions find their nodes.
#pragma once
#include "engine/defs/id_set.h"
#include "engine/world/map.h"

namespace engine {

const std::vector<Block*>& active_blocks();
// The same in shares of about one size, so that work on all of them can be spread over several steps.
constexpr int active_shares = 50;
const std::vector<Block::Head*>& active_share(int share);
void put_to_sleep(Block& block);   // its entities and timers too
std::vector<Pos> absent_blocks();  // those that should be awake, but aren't there, nor in the store
// With each saving, so that after a crash they count as awake until then. What grows while nobody is there would grow
// for that time once more: the store only holds how they were when something last changed in them.
void save_awake_list();

// Those that woke in this step, and how long they had slept.
struct Woken {
  Block* block;
  double seconds_asleep;
};
const std::vector<Woken>& woken_blocks();

void run_load_actions();  // on them

// Those that woke since this was last asked, however that came: periodic actions make up for the time they slept.
std::vector<Woken> take_late_blocks();

void warn_of_unknown(const char* who, const List<Name>& nodes);  // names that no item has

inline bool may_hold(const Block& block, const IdSet& ids) {
  for (const std::uint16_t id : block.contents)
    if (ids[id]) return true;
  return false;
}
// Calls f with each cell whose content is in the set, in the order of the cells.
template <class F> void each_match(const Block& block, const IdSet& ids, F f) {
  constexpr int at_once = 64;  // compared without a branch: most of a block holds nothing that is looked for
  std::uint16_t wanted[16];
  int count = 0;
  for (const std::uint16_t id : block.contents)
    if (ids[id] && count < 16) wanted[count++] = id;
  for (int from = 0; from < Block::cells && count; from += at_once) {
    const std::uint16_t* cells = block.ids + from;
    bool any = count == 16;
    for (int w = 0; w < count; ++w) {
      std::uint16_t found = 0;
      for (int i = 0; i < at_once; ++i) found |= cells[i] == wanted[w];
      any |= found != 0;
    }
    if (!any) continue;
    for (int i = 0; i < at_once; ++i)
      if (ids[cells[i]]) f(from + i);
  }
}

}  // namespace engine
