// Calls that come later.
#include <queue>
#include <unordered_map>
#include "engine/base/per_game.h"
#include "engine/server/steps.h"

namespace engine {
namespace {

struct Due {
  Micros time;
  std::uint64_t id;  // in the order in which they were made
  bool operator<(const Due& other) const { return time != other.time ? time > other.time : id > other.id; }
};
struct CallQueue {
  std::priority_queue<Due> due;
  std::unordered_map<std::uint64_t, Closure<void()>> calls;  // a cancelled one is gone here, but still due
  std::uint64_t last = 0;
};
PerGame<CallQueue> call_queue;

// Those that are due by then. What they ask for themselves comes in another round.
bool run_due(Micros then) {
  CallQueue& s = *call_queue;
  std::vector<std::uint64_t> now;
  while (!s.due.empty() && s.due.top().time <= then) {
    now.push_back(s.due.top().id);
    s.due.pop();
  }
  for (const std::uint64_t id : now)
    if (auto call = s.calls.extract(id)) guarded("delayed call", call.mapped());
  return !now.empty();
}

}  // namespace

Delayed after(double seconds, Closure<void()> f) {
  CallQueue& s = *call_queue;
  s.due.push({step_time() + std::max<Micros>(1, to_micros(seconds)), ++s.last});  // never in this step
  s.calls.emplace(s.last, std::move(f));
  return {s.last};
}

void Delayed::cancel() { call_queue->calls.erase(id); }

void run_delayed() { run_due(step_time()); }

void finish_next_step() {
  constexpr int most_rounds = 20;  // somebody may ask for the next step in each of them
  for (int round = 0; round < most_rounds && run_due(step_time() + 1); ++round) {
  }
}

}  // namespace engine
