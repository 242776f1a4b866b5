#include "engine/server/active.h"
#include <algorithm>
#include <iterator>
#include <map>
#include <tuple>
#include "engine/base/log.h"
#include "engine/base/packing.h"
#include "engine/base/per_game.h"
#include "engine/base/value.h"
#include "engine/objects/body.h"
#include "engine/server/saving.h"
#include "engine/server/steps.h"
#include "engine/world/store.h"

namespace engine {

namespace {

// Work of one step, so that a quick player holds up nobody: a block that wakes counts 1, one from the store more.
constexpr int most_work = 400, work_of_loading = 8;
constexpr int widest_range = 32;
constexpr const char *held_key = "held blocks", *awake_key = "awake blocks";
constexpr double last_saving = -1;  // an age in the list of those that are awake

struct Missing {
  Pos at;
  bool asked;  // the store was asked for it
};
struct Awake {
  std::vector<Block*> active;  // in the order of waking
  std::vector<Block::Head*> shares[active_shares];
  std::vector<Woken> woken, late;  // late: periodic actions have yet to make up for their sleep
  std::vector<Pos> held;           // awake without a player
  std::vector<Pos> centres;        // the blocks of the players, sorted, each once
  int range = -1;
  std::vector<Pos> fallen_asleep;     // and may not have been stored since
  std::vector<Missing> missing;       // in range but not awake, nearest first
  bool changed = true;                // look anew at what is in range
  bool listed = true;                 // the store knows who is awake
  std::map<Pos, double> awake_until;  // after a crash: the world age, for those that haven't woken since

  Awake() {
    const Value stored = deserialize(store().get(Store::world, held_key).value_or(""));
    for (const auto& [_, at] : stored.entries()) held.push_back(pos_of_hash(static_cast<std::uint64_t>(at.number())));
    const std::string awake = store().get(Store::world, awake_key).value_or("");
    for (Unpacker from(awake); !from.at_end() && !from.failed();) {
      const Pos at = pos_of_hash(from.number());
      const double until = from.real();
      awake_until[at] = until == last_saving ? age_at_start() : until;
    }
    listed = awake_until.empty();
  }
};
PerGame<Awake> awake;

constexpr int square(int n) { return n * n; }
int distance_squared(Pos a, Pos b) { return square(a.x - b.x) + square(a.y - b.y) + square(a.z - b.z); }

// From the nearest player; 0 for what is held.
int distance_squared(Pos block) {
  const Awake& s = *awake;
  if (std::find(s.held.begin(), s.held.end(), block) != s.held.end()) return 0;
  int nearest = square(1 << 14);
  for (const Pos centre : s.centres) nearest = std::min(nearest, distance_squared(block, centre));
  return nearest;
}

bool is_in_range(Pos block) { return distance_squared(block) <= square(awake->range); }

// Calls f with each block that a player in this one keeps awake.
template <class F> void each_around(Pos centre, F f) {
  const int range = awake->range;
  for (int z = -range; z <= range; ++z)
    for (int y = -range; y <= range; ++y)
      for (int x = -range; x <= range; ++x)
        if (square(x) + square(y) + square(z) <= square(range)) f(centre + Pos{x, y, z});
}

// Answers where they were before.
std::vector<Pos> follow_players() {
  Awake& s = *awake;
  std::vector<Pos> centres;
  for (const Player player : players()) centres.push_back(block_of(node_at(player.pos())));
  std::sort(centres.begin(), centres.end());
  centres.erase(std::unique(centres.begin(), centres.end()), centres.end());
  const int range = std::clamp(static_cast<int>(settings().number("active_block_range", 8)), 0, widest_range);
  s.changed |= range != s.range;
  s.range = range;
  return std::exchange(s.centres, std::move(centres));
}

// Adds those that aren't awake around these places. What the store was asked for before isn't asked for once more.
void list_missing(const std::vector<Pos>& centres) {
  struct Found {
    int distance;
    Pos at;
    bool is_new;
  };
  Awake& s = *awake;
  std::vector<Found> found;
  for (const Missing& known : s.missing) found.push_back({distance_squared(known.at), known.at, !known.asked});
  const auto look = [&](Pos at) {
    const Block* block = find_block(at);
    if (!block || !block->active) found.push_back({distance_squared(at), at, true});
  };
  for (const Pos centre : centres) each_around(centre, look);
  for (const Pos at : s.held) look(at);
  std::sort(found.begin(), found.end(), [](const Found& a, const Found& b) {
    return std::tie(a.distance, a.at, a.is_new) < std::tie(b.distance, b.at, b.is_new);
  });
  s.missing.clear();
  for (const auto& [distance, at, is_new] : found)
    if (s.missing.empty() || s.missing.back().at != at) s.missing.push_back({at, !is_new});
}

// By place, so that a block stays in its share. Neighbours lie in different ones.
std::vector<Block::Head*>& share_of(const Block& block) {
  const int sum = block.at.x + 3 * block.at.y + 7 * block.at.z;
  return awake->shares[(sum % active_shares + active_shares) % active_shares];
}

double asleep_since(double age) { return age < 0 ? 0 : std::max(0.0, exact_world_age() - age); }

void wake(Block& block) {
  const double since_stored = asleep_since(block.last_active);
  if (const auto crashed = awake->awake_until.find(block.at); crashed != awake->awake_until.end()) {
    block.last_active = std::max(block.last_active, crashed->second);
    awake->awake_until.erase(crashed);
  }
  const double asleep = asleep_since(block.last_active);
  block.active = true;
  awake->listed = false;
  awake->active.push_back(&block);
  share_of(block).push_back(block.head.get());
  awake->woken.push_back({&block, asleep});
  awake->late.push_back({&block, asleep});
  block_woke(block, since_stored);
  queue_liquids(block.low(), block.low() + Pos{Block::side - 1, Block::side - 1, Block::side - 1});
}

// What wakes looks around, and must not take land that lies in the store for the end of the world. Answers how many
// blocks came.
int load_around(const Block& block) {
  int count = 0;
  for (int z = -1; z <= 1; ++z)
    for (int y = -1; y <= 1; ++y)
      for (int x = -1; x <= 1; ++x)
        if (!block.around[place_around(x, y, z)] && load_block(block.at + Pos{x, y, z})) ++count;
  return count;
}

void wake_missing() {
  int work = 0;
  std::erase_if(awake->missing, [&](Missing& missing) {
    if (work >= most_work) return false;
    Block* block = find_block(missing.at);
    if (!block && !std::exchange(missing.asked, true)) {
      block = load_block(missing.at);
      work += work_of_loading;
    }
    if (!block || !block->generated) return false;
    work += 1 + work_of_loading * load_around(*block);
    wake(*block);
    return true;
  });
}

void put_to_sleep(const std::vector<Block*>& blocks) {
  Awake& s = *awake;
  if (blocks.empty()) return;
  for (Block* block : blocks) {
    sleep_entities(*block);
    block_sleeps(*block);
    block->active = false;
    block->changed = true;
    block->last_active = block->last_used = exact_world_age();
    std::erase(share_of(*block), block->head.get());
  }
  s.listed = false;
  std::erase_if(s.active, [](const Block* block) { return !block->active; });
  for (std::vector<Woken>* list : {&s.woken, &s.late})
    std::erase_if(*list, [](const Woken& woken) { return !woken.block->active; });
}

// Where players were, blocks fall asleep, unless others are still near.
void leave(const std::vector<Pos>& centres) {
  std::vector<Block*> sleepers;
  for (const Pos centre : centres)
    each_around(centre, [&](Pos at) {
      Block* block = find_block(at);
      if (block && block->active && !is_in_range(at)) sleepers.push_back(block);
    });
  std::sort(sleepers.begin(), sleepers.end(), [](const Block* a, const Block* b) { return a->at < b->at; });
  sleepers.erase(std::unique(sleepers.begin(), sleepers.end()), sleepers.end());
  for (const Block* block : sleepers) awake->fallen_asleep.push_back(block->at);
  put_to_sleep(sleepers);
  std::erase_if(awake->missing, [](const Missing& missing) { return !is_in_range(missing.at); });
}

// Everything anew: after a change of the range, and where blocks were woken or put to sleep from outside.
void look_at_all() {
  std::vector<Block*> sleepers;
  for (Block* block : awake->active)
    if (!is_in_range(block->at)) sleepers.push_back(block);
  for (const Block* block : sleepers) awake->fallen_asleep.push_back(block->at);
  put_to_sleep(sleepers);
  awake->missing.clear();
  list_missing(awake->centres);
}

// A few in each step: the next saving has enough to do.
void store_sleeping() {
  constexpr std::size_t at_once = 30;
  std::vector<Pos>& all = awake->fallen_asleep;
  for (std::size_t left = std::min(at_once, all.size()); left > 0; --left) {
    Block* block = find_block(all.back());
    all.pop_back();
    if (block && block->changed && !block->active) store().put_block(*block);
  }
}

}  // namespace

const std::vector<Block*>& active_blocks() { return awake->active; }
const std::vector<Block::Head*>& active_share(int share) { return awake->shares[share]; }
const std::vector<Woken>& woken_blocks() { return awake->woken; }
std::vector<Woken> take_late_blocks() { return std::exchange(awake->late, {}); }

void put_to_sleep(Block& block) {
  if (!block.active) return;
  put_to_sleep(std::vector{&block});
  awake->changed = true;
}

std::vector<Pos> absent_blocks() {
  std::vector<Pos> absent;
  for (const Missing& missing : awake->missing) {
    const Block* block = find_block(missing.at);
    if (block ? !block->generated : missing.asked) absent.push_back(missing.at);
  }
  return absent;
}

void save_awake_list() {
  Awake& s = *awake;
  if (std::exchange(s.listed, true)) return;
  Packer to;
  for (const std::vector<Block::Head*>& share : s.shares)
    each_head(share, &Block::Head::at, [&](const Block::Head& head) {
      to.number(pos_hash(head.at));
      to.real(last_saving);
    });
  for (const auto& [at, until] : s.awake_until) {
    to.number(pos_hash(at));
    to.real(until);
  }
  store().put(Store::world, awake_key, std::move(to.bytes));
}

void update_active_blocks() {
  Awake& s = *awake;
  s.woken.clear();
  const std::vector<Pos> former = follow_players();
  if (std::exchange(s.changed, false)) {
    look_at_all();
  } else if (former != s.centres) {
    std::vector<Pos> left, reached;
    std::set_difference(former.begin(), former.end(), s.centres.begin(), s.centres.end(), std::back_inserter(left));
    std::set_difference(s.centres.begin(), s.centres.end(), former.begin(), former.end(), std::back_inserter(reached));
    leave(left);
    list_missing(reached);
  }
  wake_missing();
  store_sleeping();
  // Entities first: a load action may look for one that belongs to its node before it adds another.
  for (const auto& [block, asleep] : std::vector(s.woken)) wake_entities(*block, asleep);
  run_load_actions();
}

void wake_land_near_players() {
  constexpr int near = 2, most = 40;  // blocks, and rounds
  const auto is_asleep = [](const Missing& missing) {
    const Block* block = find_block(missing.at);
    return distance_squared(missing.at) <= square(near) && (block ? block->generated : !missing.asked);
  };
  update_active_blocks();
  for (int i = 0; i < most && std::ranges::any_of(awake->missing, is_asleep); ++i) update_active_blocks();
}

void warn_of_unknown(const char* who, const List<Name>& nodes) {
  for (Name name : nodes)
    if (!name.starts_with("group:") && !find_item(name)) log_warning(who, ": there is no node \"", name, "\"");
}

void keep_active(Pos pos, bool yes) {
  Awake& s = *awake;
  const Pos at = block_of(pos);
  if (yes == (std::find(s.held.begin(), s.held.end(), at) != s.held.end())) return;
  if (yes) s.held.push_back(at);
  else std::erase(s.held, at);
  s.changed = true;
  std::vector<Value> all;
  for (const Pos held : s.held) all.push_back(static_cast<double>(pos_hash(held)));
  store().put(Store::world, held_key, serialize(Value::list(std::move(all))));
}

}  // namespace engine
