// Areas that games ask for: loaded or generated, and reported block by block in a later step.
#include <deque>
#include "engine/base/per_game.h"
#include "engine/mapgen/pipeline.h"
#include "engine/server/steps.h"
#include "engine/world/store.h"

namespace engine {
namespace {

struct Request {
  Pos low, high;  // in blocks
  Closure<void(Pos, Emerged, int)> done;
};
struct State { std::deque<Request> requests; };
PerGame<State> state;

Emerged bring(Pos at) {
  if (const Block* block = find_block(at); block && block->generated) return Emerged::from_memory;
  if (const Block* block = load_block(at); block && block->generated) return Emerged::from_disk;
  return generate_chunk(at * Block::side) ? Emerged::generated : Emerged::cancelled;
}

}  // namespace

Node force_node(Pos pos) {
  bring(block_of(pos));
  return get_node(pos);
}

void emerge(Pos corner, Pos other_corner, Closure<void(Pos, Emerged, int)> done) {
  state->requests.push_back({block_of(low_corner(corner, other_corner)), block_of(high_corner(corner, other_corner)), std::move(done)});
}

// Only those that were made before this step: what their callbacks ask for comes in the next one.
void run_area_requests() {
  for (std::size_t left = state->requests.size(); left; --left) {
    const Request request = std::move(state->requests.front());
    state->requests.pop_front();
    const Pos low = request.low, high = request.high;
    const Pos size = high - low + Pos{1, 1, 1};
    int remaining = size.x * size.y * size.z;
    for (int z = low.z; z <= high.z; ++z)
      for (int y = low.y; y <= high.y; ++y)
        for (int x = low.x; x <= high.x; ++x) {
          const Emerged what = bring({x, y, z});
          --remaining;
          if (request.done) request.done({x, y, z}, what, remaining);
        }
  }
}

// A loaded block stays where it is, as if it had never been generated: others may point to it.
void delete_area(Pos corner, Pos other_corner) {
  const Pos low = block_of(low_corner(corner, other_corner)), high = block_of(high_corner(corner, other_corner));
  for (int z = low.z; z <= high.z; ++z)
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x) {
        if (Block* block = find_block({x, y, z})) {
          if (block->active) sleep_entities(*block);
          std::fill_n(block->ids, Block::cells, id_of("ignore"));
          std::fill_n(block->bytes, Block::cells, std::uint8_t{0});
          std::fill_n(block->light, Block::cells, std::uint8_t{0});
          block->extras.clear(), block->timers.clear(), block->asleep.clear();
          block->generated = block->active = block->changed = false;
          block->last_active = block->last_saved = -1;
          block->recount();
        }
        store().remove_block({x, y, z});
      }
}

}  // namespace engine
