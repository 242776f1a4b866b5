// Node timers: found by their due time, not by looking at all of them.
#include <queue>
#include "engine/base/guarded.h"
#include "engine/base/per_game.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// An entry counts as long as the timer at its place is still the one that was started then.
struct Due {
  Micros time;
  std::uint64_t order;
  Pos pos;
  // std::priority_queue hands out its greatest entry first, so the comparison is turned round: the
  // earliest time comes out on top, and among equal times the lowest order, which was started
  // first.
  bool operator<(const Due& other) const { return time != other.time ? time > other.time : order > other.order; }
};
struct Timers {
  std::priority_queue<Due> due;
  std::uint64_t started = 0;
};
PerGame<Timers> timers;

// Asleep, a block counts from the moment when it fell asleep.
Micros clock_of(const Block& block) {
  if (block.active) return step_time();
  return block.last_active < 0 ? 0 : to_micros(exact_world_age() - block.last_active);
}

void line_up(const Block& block, int cell, Block::NodeTimer& timer) {
  // The new number makes older queue entries for this place stale. They stay in the queue until
  // they come due, and run_out drops them because the numbers differ. Asleep, nothing is queued;
  // block_woke does that later.
  timer.order = ++timers->started;
  if (block.active) timers->due.push({timer.started + timer.timeout, timer.order, pos_in(block.at, cell)});
}

void start(Pos pos, Micros timeout, Micros elapsed) {
  Block* block = block_with(pos);
  if (!block) return;
  Block::NodeTimer& timer = block->timers[static_cast<std::uint16_t>(cell_of(pos))];
  // Elapsed time moves the start back: with a timeout of 1 s and 0.7 s elapsed, the timer is due
  // in 0.3 s.
  timer = {clock_of(*block) - elapsed, timeout};
  line_up(*block, cell_of(pos), timer);
  block->changed = true;
}

void run_out(const Due& due) {
  Block* block = find_block(block_of(due.pos));
  if (!block || !block->active) return;
  const auto found = block->timers.find(static_cast<std::uint16_t>(cell_of(due.pos)));
  if (found == block->timers.end() || found->second.order != due.order) return;
  const Block::NodeTimer timer = found->second;
  // Erased before the handler runs, so that timer_at finds afterwards just what the handler
  // started itself. Such a timer stands, whatever the handler answers.
  block->timers.erase(found);
  block->changed = true;
  const ItemDef& def = def_at(due.pos);
  if (!def.on_timer) return;
  bool again = false;
  guarded("on_timer", def.name, [&] {
    again = def.on_timer(due.pos, static_cast<double>(step_time() - timer.started) / 1e6);
  });
  if (again && !timer_at(due.pos)) start(due.pos, timer.timeout, 0);
}

}  // namespace

void start_timer(Pos pos, double seconds) { set_timer(pos, seconds, 0); }
void set_timer(Pos pos, double seconds, double elapsed) { start(pos, to_micros(seconds), to_micros(elapsed)); }
void stop_timer(Pos pos) {
  Block* block = load_block(block_of(pos));
  // The queue entry stays behind; run_out finds no timer for it.
  if (block && block->timers.erase(static_cast<std::uint16_t>(cell_of(pos)))) block->changed = true;
}
std::optional<Timer> timer_at(Pos pos) {
  const Block* block = load_block(block_of(pos));
  if (!block) return {};
  const auto found = block->timers.find(static_cast<std::uint16_t>(cell_of(pos)));
  if (found == block->timers.end()) return {};
  const auto& [started, timeout, order] = found->second;
  return Timer{static_cast<double>(timeout) / 1e6, static_cast<double>(clock_of(*block) - started) / 1e6};
}

void run_timers() {
  // What is started now waits for the next step, however short it is.
  std::vector<Due> now;
  while (!timers->due.empty() && timers->due.top().time <= step_time()) {
    now.push_back(timers->due.top());
    timers->due.pop();
  }
  for (const Due& due : now) run_out(due);
}

void block_woke(Block& block, double seconds_asleep) {
  for (auto& [cell, timer] : block.timers) {
    // Until here the start is counted from the moment of falling asleep. With 0.4 s run before and
    // 6 s asleep it goes from -0.4 s to 6.4 s before now. The block must already be active, or
    // line_up queues nothing.
    timer.started += step_time() - to_micros(seconds_asleep);
    line_up(block, cell, timer);
  }
}
void block_sleeps(Block& block) {
  // What is left is minus the time that has run, which no longer depends on the step clock and can
  // be stored with the block.
  for (auto& [cell, timer] : block.timers) timer.started -= step_time();
}

}  // namespace engine
