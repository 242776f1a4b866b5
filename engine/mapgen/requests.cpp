// Areas that games ask for: loaded or generated, and reported block by block in a later step. After them come the
// chunks around the players.
#include <algorithm>
#include <deque>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/mapgen/pipeline.h"
#include "engine/server/active.h"
#include "engine/server/steps.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr long long most_blocks = 2'000'000;
constexpr std::size_t ahead = 16;  // chunks that are made before anybody needs them

struct Request {
  Pos low, high;  // in blocks
  Closure<void(Pos, Emerged, int)> done;
};
struct Missing {
  Pos chunk;
  bool asked = false;  // whether the store was asked for it
};
struct WantedLand {
  std::deque<Request> requests;
  std::vector<Pos> centres;  // blocks of the players
  int range = -1;
  std::vector<Missing> around;  // chunks that may be missing there, nearest first
};
PerGame<WantedLand> wanted_land;

bool is_there(Pos block) {
  const Block* known = find_block(block);
  return known && known->generated;
}

Emerged bring(Pos at) {
  if (is_there(at)) return Emerged::from_memory;
  if (const Block* block = load_block(at); block && block->generated) return Emerged::from_disk;
  return generate_chunk(at * Block::side) ? Emerged::generated : Emerged::cancelled;
}

// The first chunks that a request needs are made on all cores.
void want(const Request& request) {
  std::vector<Pos> chunks;
  const Pos low = chunk_at(request.low * Block::side).low, high = request.high * Block::side;
  for (int z = low.z; z <= high.z; z += chunk_side())
    for (int y = low.y; y <= high.y; y += chunk_side())
      for (int x = low.x; x <= high.x; x += chunk_side()) {
        const Pos chunk{x, y, z}, block = high_corner(block_of(chunk), request.low);
        if (in_limits(chunk) && !is_generated(block * Block::side)) chunks.push_back(chunk);
        if (chunks.size() == ahead) return want_chunks(chunks);
      }
  if (chunks.size() > 1) want_chunks(chunks);
}

long long count_blocks(Pos low, Pos high) {
  return 1ll * (high.x - low.x + 1) * (high.y - low.y + 1) * (high.z - low.z + 1);
}

void serve(const Request& request) {
  want(request);
  int remaining = static_cast<int>(count_blocks(request.low, request.high));
  for (int z = request.low.z; z <= request.high.z; ++z)
    for (int y = request.low.y; y <= request.high.y; ++y)
      for (int x = request.low.x; x <= request.high.x; ++x) {
        const Pos at{x, y, z};
        Emerged what = Emerged::failed;
        try {
          what = bring(at);
        } catch (const std::exception& error) {
          log_error("generating the block ", at, ": ", error.what());
        }
        --remaining;
        if (request.done) guarded("emerge", [&] { request.done(at, what, remaining); });
      }
}

int distance_squared(Pos a, Pos b) {
  const Pos d = a - b;
  return d.x * d.x + d.y * d.y + d.z * d.z;
}

void list_around_players() {
  WantedLand& s = *wanted_land;
  std::vector<std::pair<int, Pos>> found;
  for (const Pos centre : s.centres) {
    const Pos reach{s.range, s.range, s.range},
        low = chunk_at((centre - reach) * Block::side).low, high = (centre + reach) * Block::side;
    for (int z = low.z; z <= high.z; z += chunk_side())
      for (int y = low.y; y <= high.y; y += chunk_side())
        for (int x = low.x; x <= high.x; x += chunk_side()) {
          const Pos chunk{x, y, z}, last = block_of(chunk_at(chunk).high);
          const Pos nearest = low_corner(high_corner(centre, block_of(chunk)), last);
          if (const int away = distance_squared(nearest, centre); away <= s.range * s.range && in_limits(chunk))
            found.emplace_back(away, chunk);
        }
  }
  std::sort(found.begin(), found.end());
  s.around.clear();
  for (const auto& [_, chunk] : found)
    if (std::ranges::find(s.around, chunk, &Missing::chunk) == s.around.end()) s.around.push_back({chunk});
}

// Damage to the world's file may cost single blocks of a chunk. Players would stand before nothing there.
void bring_back_lost_blocks() {
  for (const Pos at : absent_blocks()) {
    const Pos pos = at * Block::side, chunk = chunk_at(pos).low;
    if (!in_limits(pos) || !is_generated(chunk)) continue;
    bring(at);
    return;
  }
}

// One chunk a step, the nearest first.
void generate_around_players() {
  WantedLand& s = *wanted_land;
  std::vector<Pos> centres;
  for (const Player player : players()) centres.push_back(block_of(node_at(player.pos())));
  const int range = std::clamp(static_cast<int>(settings().number("active_block_range", 8)), 0, 32);
  if (centres != s.centres || range != s.range) {
    s.centres = std::move(centres);
    s.range = range;
    list_around_players();
  }
  std::erase_if(s.around, [](Missing& missing) {
    return std::exchange(missing.asked, true) ? is_there(block_of(missing.chunk)) : is_generated(missing.chunk);
  });
  if (s.around.empty()) return bring_back_lost_blocks();
  std::vector<Pos> next;
  for (const Missing& missing : s.around)
    if (next.size() < ahead) next.push_back(missing.chunk);
  want_chunks(next);
  if (!is_generated(next[0])) generate_chunk(next[0]);
}

}  // namespace

Node force_node(Pos pos) {
  bring(block_of(pos));
  return get_node(pos);
}

void emerge(Pos corner, Pos other_corner, Closure<void(Pos, Emerged, int)> done) {
  const Pos low = block_of(low_corner(corner, other_corner));
  Pos high = block_of(high_corner(corner, other_corner));
  if (count_blocks(low, high) > most_blocks) {
    log_warning("The area from ", corner, " to ", other_corner,
        " is too large to be made ready at once; only its first block is");
    high = low;
  }
  wanted_land->requests.push_back({low, high, std::move(done)});
}

bool awaits_areas() { return !wanted_land->requests.empty(); }

// Only those that were made before this step: what their callbacks ask for comes in the next one.
void run_area_requests() {
  WantedLand& s = *wanted_land;
  for (std::size_t left = s.requests.size(); left; --left) {
    const Request request = std::move(s.requests.front());
    s.requests.pop_front();
    serve(request);
  }
  generate_around_players();
}

// With what their callbacks ask for, and what those do: what is to be built in an area must not get lost. A search that
// goes on from one area to the next goes on after the next start.
void finish_area_requests() {
  constexpr int rounds = 3;
  for (int round = 0; round < rounds; ++round)
    for (const Request& request : std::exchange(wanted_land->requests, {})) serve(request);
}

// A loaded block stays where it is, as if it had never been generated: others may point to it.
void delete_area(Pos corner, Pos other_corner) {
  const Pos low = block_of(low_corner(corner, other_corner)), high = block_of(high_corner(corner, other_corner));
  for (int z = low.z; z <= high.z; ++z)
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x) {
        if (Block* block = find_block({x, y, z})) {
          if (block->active) put_to_sleep(*block);
          std::fill_n(block->ids, Block::cells, ignore_id);
          std::fill_n(block->bytes, Block::cells, std::uint8_t{0});
          std::fill_n(block->light, Block::cells, std::uint8_t{0});
          block->extras.clear();
          block->timers.clear();
          block->asleep.clear();
          block->generated = block->changed = false;
          block->last_active = block->last_saved = -1;
          block->recount();
        }
        store().remove_block({x, y, z});
      }
  wanted_land->range = -1;  // look anew at what is missing
}

}  // namespace engine
