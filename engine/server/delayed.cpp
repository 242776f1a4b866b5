// Calls that come later.
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/base/text.h"
#include "engine/server/steps.h"

namespace engine {
namespace {

struct Call {
  Micros due;
  Closure<void()> f;
};
struct State {
  std::map<std::uint64_t, Call> waiting;  // by the order in which they were made
  std::uint64_t last = 0;
};
PerGame<State> state;

}  // namespace

Delayed after(double seconds, Closure<void()> f) {
  State& s = *state;
  s.waiting.emplace(++s.last, Call{step_time() + to_micros(seconds), std::move(f)});
  return {s.last};
}

void Delayed::cancel() { state->waiting.erase(id); }

void run_delayed() {
  State& s = *state;
  std::vector<std::pair<Micros, std::uint64_t>> due;
  for (const auto& [id, call] : s.waiting)
    if (call.due <= step_time()) due.emplace_back(call.due, id);
  std::sort(due.begin(), due.end());
  for (const auto& [when, id] : due) {
    auto call = s.waiting.extract(id);  // nothing when another one cancelled it
    if (call) guarded("delayed call", [&] { call.mapped().f(); });
  }
}

}  // namespace engine
