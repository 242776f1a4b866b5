// Periodic actions: every so often, on some of the nodes that match.
#include <algorithm>
#include <bit>
#include <deque>
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/defs/loading.h"
#include "engine/objects/body.h"
#include "engine/server/active.h"
#include "engine/server/steps.h"

namespace engine {
namespace {

// A run visits so many blocks at once. More are spread over several steps:
// a second, or with long intervals a part of them.
constexpr int few_blocks = 300;
constexpr Micros usual_run = 1'000'000;
constexpr int part_of_interval = 5;
constexpr double rare = 1.0 / 20;        // with less chance than this only the cells that are drawn are read
constexpr std::size_t most_cells = 256;  // a block remembers so many for an action: a layer of it

// Which nodes an action looks for. What a block holds of the first sets stands in its summary.
struct Wanted {
  const IdSet* ids = nullptr;  // none: any node will do
  int number = 0;
};
struct Running {
  PeriodicAction action;
  std::size_t number;  // among all
  Micros interval = 0, passed = 0;
  int share = active_shares;  // of the blocks, with which its run goes on; after the last one it is over
  Wanted nodes{}, neighbours{};
  std::vector<Block::Head*> blocks{};  // to visit in this step
  std::vector<Woken> late{};           // those that slept through runs
  const char* label() const { return action.label.empty() ? "periodic action" : action.label.c_str(); }
};
struct PeriodicActions {
  std::deque<Running> actions;  // an action may register another one
  std::vector<const IdSet*> sets;
  std::size_t looked_up = 0;  // how many actions, and with which definitions
  unsigned definitions = 0, version = 0;
  Random random{static_cast<std::int64_t>(world_seed())};
  std::size_t checked = 0;
};
PerGame<PeriodicActions> periodic_actions;

Wanted wanted(const Filters& filters) {
  if (!filters.size()) return {};
  auto& sets = periodic_actions->sets;
  const IdSet* ids = &ids_of(filters);
  const auto known = std::find(sets.begin(), sets.end(), ids);
  const auto number = static_cast<int>(known - sets.begin());
  if (known == sets.end()) sets.push_back(ids);
  return {ids, number};
}

// What names mean may change while a game runs.
void look_up_names() {
  PeriodicActions& s = *periodic_actions;
  if (s.definitions == definitions_version() && s.looked_up == s.actions.size()) return;
  s.definitions = definitions_version();
  s.looked_up = s.actions.size();
  ++s.version;
  s.sets.clear();
  for (Running& r : s.actions) {
    r.nodes = wanted(r.action.nodes);
    r.neighbours = wanted(r.action.neighbours);
  }
}

void summarize(Block& block) {
  const PeriodicActions& s = *periodic_actions;
  block.summary = {.sets = {}, .version = s.version};
  const std::size_t count = std::min(s.sets.size(), 64 * std::size(block.summary.sets));
  for (std::size_t i = 0; i < count; ++i)
    if (may_hold(block, *s.sets[i])) block.summary.sets[i / 64] |= std::uint64_t{1} << (i % 64);
}
const std::uint64_t* sets_in(Block& block) {
  if (block.summary.version != periodic_actions->version) summarize(block);
  return block.summary.sets;
}

// What one block and the 26 around it may hold.
class Look {
 public:
  explicit Look(Block& block) : block_(block), here_(sets_in(block)) {}
  bool finds(const Wanted& wanted) const {
    return is_summed_up(wanted) ? has(here_, wanted) : may_hold(block_, *wanted.ids);
  }
  bool finds_around(const Wanted& wanted) {
    if (!is_summed_up(wanted))
      return std::any_of(std::begin(block_.around), std::end(block_.around), [&](const Block* block) {
        return block && may_hold(*block, *wanted.ids);
      });
    if (!std::exchange(looked_around_, true))
      for (Block* block : block_.around)
        for (int i = 0; block && i < words; ++i) around_[i] |= sets_in(*block)[i];
    return has(around_, wanted);
  }

 private:
  static constexpr int words = std::size(Block::Summary{}.sets);
  static bool is_summed_up(const Wanted& wanted) { return wanted.number < 64 * words; }
  static bool has(const std::uint64_t* sets, const Wanted& wanted) {
    return sets[wanted.number / 64] >> (wanted.number % 64) & 1;
  }
  Block& block_;
  const std::uint64_t* here_;
  std::uint64_t around_[words]{};
  bool looked_around_ = false;
};

bool concerns(const Running& r, Look& look) {
  return look.finds(r.nodes) && (!r.neighbours.ids || look.finds_around(r.neighbours));
}

// Actions beyond the last bit share those of others. They look in vain then, which does no harm.
struct Bit {
  std::size_t word;
  std::uint64_t mask;
};
Bit bit_of(const Running& r) {
  constexpr std::size_t words = std::size(Block::Findings{}.actions);
  return {r.number / 64 % words, std::uint64_t{1} << (r.number % 64)};
}

Block::Findings& findings_in(Block::Head& head) {
  Block::Findings& findings = head.findings;
  if (findings.version == periodic_actions->version) return findings;
  findings = {.version = periodic_actions->version};
  Look look(*head.block);
  for (const Running& r : periodic_actions->actions) {
    const auto [word, mask] = bit_of(r);
    if (concerns(r, look)) findings.actions[word] |= mask;
  }
  return findings;
}
bool concerns(const Running& r, Block::Head& head) {
  const auto [word, mask] = bit_of(r);
  return findings_in(head).actions[word] & mask;
}

// Draws each of many with the chance p, and needs time only for those that are drawn.
class Draws {
 public:
  explicit Draws(double p) : p_(p), scale_(1 / std::log1p(-std::min(p, 0.999999))) { next(); }
  bool is_rare() const { return p_ < rare; }
  // Calls f with the number of each that is drawn out of the next `count`.
  template <class F> void each(int count, F f) {
    long long drawn = left_ - 1;
    while (drawn < count) {
      f(static_cast<int>(drawn));
      next();
      drawn += left_;
    }
    left_ = drawn - count + 1;
  }

 private:
  void next() {
    constexpr double most = 1e15;
    left_ = 1;
    if (p_ <= 0) left_ = static_cast<long long>(most);
    else if (p_ < 1)
      left_ += static_cast<long long>(std::min(most, std::log1p(-periodic_actions->random.real()) * scale_));
  }
  double p_, scale_;
  long long left_ = 1;  // until one is drawn, that one included
};

// Whether one of the 26 nodes around the cell is in the set.
bool touches(const Block& middle, int cell, const IdSet& ids) {
  const int x0 = cell & 15, y0 = cell >> 4 & 15, z0 = cell >> 8;
  const auto is_inside = [](int i) { return i > 0 && i < Block::side - 1; };
  if (is_inside(x0) && is_inside(y0) && is_inside(z0)) {
    const std::uint16_t* const at = middle.ids + cell;
    for (const int z : {-256, 0, 256})
      for (const int y : {-16, 0, 16})
        for (const int x : {-1, 0, 1})
          if (ids[at[x + y + z]] && (x || y || z)) return true;
    return false;
  }
  for (int z = z0 - 1; z <= z0 + 1; ++z)
    for (int y = y0 - 1; y <= y0 + 1; ++y)
      for (int x = x0 - 1; x <= x0 + 1; ++x) {
        if (x == x0 && y == y0 && z == z0) continue;
        const Block* block = middle.around[place_around(x >> 4, y >> 4, z >> 4)];
        if (block && ids[block->ids[cell_of({x, y, z})]]) return true;
      }
  return false;
}

bool in_heights(const Running& r, int y) {
  return (!r.action.min_y || y >= *r.action.min_y) && (!r.action.max_y || y <= *r.action.max_y);
}

struct Found {
  Block* block;
  int cell;
};

void collect(const Running& r, Block::Head& head, Draws& draws, std::vector<Found>& found) {
  Block& block = *head.block;
  const int low = head.at.y * Block::side;
  if ((r.action.max_y && low > *r.action.max_y) || (r.action.min_y && low + Block::side <= *r.action.min_y)) return;
  const IdSet& ids = *r.nodes.ids;
  const auto fits = [&](int cell) {
    return in_heights(r, low + (cell >> 4 & 15)) && (!r.neighbours.ids || touches(block, cell, *r.neighbours.ids));
  };
  if (draws.is_rare()) {  // cells are drawn whatever they hold, so that few of them are read
    draws.each(Block::cells, [&](int cell) {
      if (ids[block.ids[cell]] && fits(cell)) found.push_back({&block, cell});
    });
    return;
  }
  const auto draw_from = [&](const std::vector<std::uint16_t>& cells) {
    draws.each(static_cast<int>(cells.size()), [&](int i) { found.push_back({&block, cells[i]}); });
  };
  std::vector<Block::Findings::Cells>& known = findings_in(head).cells;
  const auto before = std::ranges::find(known, r.number, &Block::Findings::Cells::action);
  if (before != known.end()) return draw_from(before->all);
  std::vector<std::uint16_t> cells;
  bool any = false;
  each_match(block, ids, [&](int cell) {
    any = true;
    if (fits(cell)) cells.push_back(static_cast<std::uint16_t>(cell));
  });
  draw_from(cells);
  if (cells.size() <= most_cells) known.push_back({r.number, std::move(cells)});
  if (!any && may_hold(block, ids)) block.recount();  // the last of them is gone
}

int objects_around(Pos block) {
  int count = 0;
  for (int z = -1; z <= 1; ++z)
    for (int y = -1; y <= 1; ++y)
      for (int x = -1; x <= 1; ++x) count += objects_in_block(block + Pos{x, y, z});
  return count;
}

// Each is looked at once more: what the run itself has changed no longer counts.
void call(const Running& r, const std::vector<Found>& found) {
  const Block* of_objects = nullptr;
  int objects = 0, objects_near = 0;
  for (const auto& [block, cell] : found) {
    if (!(*r.nodes.ids)[block->ids[cell]]) continue;
    if (r.neighbours.ids && !touches(*block, cell, *r.neighbours.ids)) continue;
    const int before = std::exchange(objects, objects_in_block(block->at));
    if (std::exchange(of_objects, block) != block || objects != before) objects_near = objects_around(block->at);
    const Pos pos = pos_in(block->at, cell);
    guarded(r.label(), [&] { r.action.action(pos, get_node(pos), objects, objects_near); });
  }
}

void run(Running& r) {
  if (r.blocks.empty()) return;
  Draws draws(1 / std::max<double>(1, r.action.chance));
  std::vector<Found> found;
  for (Block::Head* head : r.blocks) collect(r, *head, draws, found);
  r.blocks.clear();
  call(r, found);
}

// One draw for all the runs that a block has slept through.
void catch_up(Running& r) {
  if (r.late.empty()) return;
  std::vector<Found> found;
  for (const auto& [block, asleep] : r.late) {
    const auto missed = static_cast<double>(to_micros(asleep) / r.interval);
    Draws draws(1 - std::pow(1 - 1 / std::max<double>(1, r.action.chance), missed));
    collect(r, *block->head, draws, found);
  }
  r.late.clear();
  call(r, found);
}

// How many shares of the blocks an action visits in a step of that length, so that its run is over in time.
int shares_in(Micros step, const Running& r) {
  if (active_blocks().size() <= few_blocks) return active_shares;
  const Micros time = std::min(r.interval, std::max(usual_run, r.interval / part_of_interval));
  return static_cast<int>(std::clamp<Micros>((active_shares * step + time - 1) / time, 1, active_shares));
}

// Begins the runs that are due, and gives each action that runs its blocks for this step.
void hand_out_blocks(Micros step) {
  struct Visit {
    Bit bit;
    Running* running;
  };
  std::vector<Visit> visiting[active_shares];
  for (Running& r : periodic_actions->actions) {
    r.passed += step;
    if (r.share == active_shares && r.passed >= r.interval) {
      r.passed = 0;
      r.share = 0;
    }
    const int end = std::min(active_shares, r.share + shares_in(step, r));
    for (; r.share < end; ++r.share) visiting[r.share].push_back({bit_of(r), &r});
  }
  for (int share = 0; share < active_shares; ++share)
    if (!visiting[share].empty())
      each_head(active_share(share), &Block::Head::findings, [&](Block::Head& head) {
        const std::uint64_t* actions = findings_in(head).actions;
        for (const auto& [bit, running] : visiting[share])
          if (actions[bit.word] & bit.mask) running->blocks.push_back(&head);
      });
}

void hand_out_late(const std::vector<Woken>& late) {
  for (const Woken& woken : late)
    for (Running& r : periodic_actions->actions)
      if (r.action.catch_up && to_micros(woken.seconds_asleep) >= r.interval && concerns(r, *woken.block->head))
        r.late.push_back(woken);
}

}  // namespace

void register_periodic(const PeriodicAction& action) {
  const Micros interval = std::max<Micros>(1, to_micros(action.interval));
  // It goes on where it was, or what takes long would never come for who plays a little each day.
  periodic_actions->actions.push_back({.action = action,
      .number = periodic_actions->actions.size(),
      .interval = interval,
      .passed = to_micros(exact_world_age()) % interval});
}

void seed_periodic(std::int64_t seed) { periodic_actions->random = Random(seed); }

void run_periodic(double seconds) {
  PeriodicActions& s = *periodic_actions;
  for (; s.checked < s.actions.size(); ++s.checked) {
    const Running& r = s.actions[s.checked];
    warn_of_unknown(r.label(), r.action.nodes);
    warn_of_unknown(r.label(), r.action.neighbours);
  }
  look_up_names();
  hand_out_late(take_late_blocks());
  hand_out_blocks(to_micros(seconds));
  for (std::size_t i = 0; i < s.actions.size(); ++i) {
    catch_up(s.actions[i]);
    run(s.actions[i]);
  }
}

}  // namespace engine
