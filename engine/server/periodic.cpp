// Periodic actions: every so often, on some of the nodes that match.
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/objects/body.h"
#include "engine/server/active.h"
#include "engine/server/steps.h"

namespace engine {
namespace {

struct Running {
  PeriodicAction action;
  Micros interval = 0, passed = 0;
  const IdSet *ids = nullptr, *neighbours = nullptr;  // no neighbours: any will do
  const char* label() const { return action.label.empty() ? "periodic action" : action.label.c_str(); }
};
struct State {
  std::vector<Running> actions;
  Random random{static_cast<std::int64_t>(world_seed())};
  std::size_t checked = 0;
};
PerGame<State> state;

// What names mean may change while a game runs.
void look_up(Running& r) {
  r.ids = &ids_of(r.action.nodes);
  if (r.action.neighbours.size()) r.neighbours = &ids_of(r.action.neighbours);
}

// How many matches go by until one is drawn, this one included, when each is drawn with the chance p.
class Draws {
 public:
  explicit Draws(double p) : p_(p) { next(); }
  bool draw() {
    if (--left_ > 0) return false;
    next();
    return true;
  }
 private:
  void next() {
    constexpr double most = 1e15;
    left_ = p_ >= 1 ? 1 : p_ <= 0 ? static_cast<long long>(most) : 1 + static_cast<long long>(std::min(most, std::log1p(-state->random.real()) / std::log1p(-p_)));
  }
  double p_;
  long long left_ = 1;
};

// A block and the 26 around it.
class Around {
 public:
  explicit Around(const Block& middle) : middle_(&middle) {
    int i = 0;
    for (int z = -1; z <= 1; ++z) for (int y = -1; y <= 1; ++y) for (int x = -1; x <= 1; ++x) blocks_[i++] = find_block(middle.at + Pos{x, y, z});
  }
  bool may_hold(const IdSet& ids) const {
    return std::any_of(std::begin(blocks_), std::end(blocks_), [&](const Block* block) { return block && engine::may_hold(*block, ids); });
  }
  // Whether one of the 26 nodes around the cell is in the set.
  bool touches(int cell, const IdSet& ids) const {
    const int x0 = cell & 15, y0 = cell >> 4 & 15, z0 = cell >> 8;
    for (int z = z0 - 1; z <= z0 + 1; ++z)
      for (int y = y0 - 1; y <= y0 + 1; ++y)
        for (int x = x0 - 1; x <= x0 + 1; ++x) {
          if (x == x0 && y == y0 && z == z0) continue;
          const Block* block = ((x | y | z) & ~15) == 0 ? middle_ : blocks_[(x >> 4) + 1 + ((y >> 4) + 1) * 3 + ((z >> 4) + 1) * 9];
          if (block && ids[block->ids[cell_of({x, y, z})]]) return true;
        }
    return false;
  }
 private:
  const Block* middle_;
  const Block* blocks_[27];
};

bool in_heights(const Running& r, int y) {
  return (!r.action.min_y || y >= *r.action.min_y) && (!r.action.max_y || y <= *r.action.max_y);
}

struct Found { Block* block; int cell; };

void collect(const Running& r, Block& block, Draws& draws, std::vector<Found>& found) {
  const int low = block.low().y;
  if (!may_hold(block, *r.ids)) return;
  if ((r.action.max_y && low > *r.action.max_y) || (r.action.min_y && low + Block::side <= *r.action.min_y)) return;
  std::optional<Around> around;
  if (r.neighbours && !around.emplace(block).may_hold(*r.neighbours)) return;
  bool any = false;
  each_match(block, *r.ids, [&](int cell) {
    any = true;
    if (in_heights(r, low + (cell >> 4 & 15)) && draws.draw() && (!around || around->touches(cell, *r.neighbours))) found.push_back({&block, cell});
  });
  if (!any) block.recount();  // the last of them is gone
}

int objects_around(Pos block) {
  int count = 0;
  for (int z = -1; z <= 1; ++z) for (int y = -1; y <= 1; ++y) for (int x = -1; x <= 1; ++x) count += objects_in_block(block + Pos{x, y, z});
  return count;
}

// Each is looked at once more: what the run itself has changed no longer counts.
void call(const Running& r, const std::vector<Found>& found) {
  std::optional<Around> around;
  const Block *of_around = nullptr, *of_objects = nullptr;
  int objects = 0, objects_near = 0;
  for (const auto& [block, cell] : found) {
    if (!(*r.ids)[block->ids[cell]]) continue;
    if (r.neighbours && std::exchange(of_around, block) != block) around.emplace(*block);
    if (r.neighbours && !around->touches(cell, *r.neighbours)) continue;
    const int before = std::exchange(objects, objects_in_block(block->at));
    if (std::exchange(of_objects, block) != block || objects != before) objects_near = objects_around(block->at);
    const Pos pos = pos_in(block->at, cell);
    guarded(r.label(), [&] { r.action.action(pos, get_node(pos), objects, objects_near); });
  }
}

void run(const Running& r) {
  Draws draws(1 / std::max<double>(1, r.action.chance));
  std::vector<Found> found;
  for (Block* block : active_blocks()) collect(r, *block, draws, found);
  call(r, found);
}

// One draw for all the runs that a block has slept through.
void catch_up(const Running& r, const std::vector<Woken>& late) {
  std::vector<Found> found;
  for (const auto& [block, asleep] : late) {
    const auto missed = static_cast<double>(to_micros(asleep) / r.interval);
    if (missed < 1) continue;
    Draws draws(1 - std::pow(1 - 1 / std::max<double>(1, r.action.chance), missed));
    collect(r, *block, draws, found);
  }
  call(r, found);
}

}  // namespace

void register_periodic(const PeriodicAction& action) {
  state->actions.push_back({.action = action, .interval = std::max<Micros>(1, to_micros(action.interval))});
}

void seed_periodic(std::int64_t seed) { state->random = Random(seed); }

void run_periodic(double seconds) {
  State& s = *state;
  for (; s.checked < s.actions.size(); ++s.checked) {
    const Running& r = s.actions[s.checked];
    warn_of_unknown(r.label(), r.action.nodes), warn_of_unknown(r.label(), r.action.neighbours);
  }
  const std::vector<Woken> late = take_late_blocks();
  for (std::size_t i = 0; i < s.actions.size(); ++i) {
    Running& r = s.actions[i];
    const bool due = (r.passed += to_micros(seconds)) >= r.interval, woken = r.action.catch_up && !late.empty();
    if (due || woken) look_up(r);
    if (woken) catch_up(r, late);
    if (!due) continue;
    r.passed = 0;
    run(r);
  }
}

}  // namespace engine
