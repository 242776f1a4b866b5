// Areas that games ask for: loaded or generated, and reported block by block in a later step. After them come the
// chunks around the players.
#include <algorithm>
#include <deque>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/mapgen/pipeline.h"
#include "engine/mapgen/spawn_point.h"
#include "engine/server/active.h"
#include "engine/server/steps.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr long long most_blocks = 2'000'000;
constexpr Micros work_of_a_step = 4000;  // in the background: what is left goes on in the next one
constexpr std::size_t ahead = 16;        // chunks that are made before anybody needs them

struct Request {
  Pos low, high, next;  // in blocks
  long long remaining;
  Closure<void(Pos, Emerged, int)> done;
  bool by_new_land;  // to build in it, or what comes of that
};
struct Missing {
  Pos chunk;
  bool asked = false;  // whether the store was asked for it
};
struct WantedLand {
  std::deque<Request> requests;
  bool background = false;
  Micros began = 0;  // this step's work
  // A chunk came into the map in this step. In the background one is enough, lest players notice.
  bool has_grown = false;
  bool serves_new_land = false;
  std::vector<Pos> centres;  // blocks of the players
  int range = -1;
  std::vector<Missing> around;  // chunks that may be missing there, nearest first
};
PerGame<WantedLand> wanted_land;

bool is_late() { return wanted_land->background && processor_time() - wanted_land->began > work_of_a_step; }

bool is_there(Pos block) {
  const Block* known = find_block(block);
  return known && known->generated;
}

// Nothing while the chunk is still being made.
std::optional<Emerged> bring(Pos at, bool wait) {
  if (is_there(at)) return Emerged::from_memory;
  if (const Block* block = load_block(at); block && block->generated) return Emerged::from_disk;
  const Pos pos = at * Block::side;
  if (!in_limits(pos)) return Emerged::cancelled;
  if (!wait && (wanted_land->has_grown || !chunk_is_made(chunk_at(pos).low))) return {};
  wanted_land->has_grown = true;
  return generate_chunk(pos) ? Emerged::generated : Emerged::cancelled;
}

// The chunks that a request still waits for.
void want(const Request& request) {
  std::vector<Pos> chunks;
  // Of a chunk that was made once, single blocks may be lost.
  const Pos next = request.next * Block::side;
  if (in_limits(next) && !is_generated(next)) chunks.push_back(chunk_at(next).low);
  const Pos low = chunk_at(request.low * Block::side).low, high = request.high * Block::side;
  for (int z = chunk_at(request.next * Block::side).low.z; z <= high.z; z += chunk_side())
    for (int y = low.y; y <= high.y; y += chunk_side())
      for (int x = low.x; x <= high.x; x += chunk_side()) {
        const Pos chunk{x, y, z}, block = high_corner(block_of(chunk), request.low);
        const bool is_listed = !chunks.empty() && chunks[0] == chunk;
        if (!is_listed && in_limits(chunk) && !is_generated(block * Block::side)) chunks.push_back(chunk);
        if (chunks.size() == ahead) return want_chunks(chunks);
      }
  if (chunks.size() > 1 || wanted_land->background) want_chunks(chunks);
}

// Block by block, x first, then y, then z. False: it goes on in a later step.
bool serve(Request& request) {
  want(request);
  while (request.remaining) {
    const Pos at = request.next;
    Emerged what = Emerged::failed;
    try {
      const std::optional<Emerged> brought = bring(at, !wanted_land->background);
      if (!brought) return false;
      what = *brought;
    } catch (const std::exception& error) {
      log_error("generating the block ", at, ": ", error.what());
    }
    --request.remaining;
    request.next.x = at.x < request.high.x ? at.x + 1 : request.low.x;
    if (at.x == request.high.x) request.next.y = at.y < request.high.y ? at.y + 1 : request.low.y;
    if (at.x == request.high.x && at.y == request.high.y) ++request.next.z;
    wanted_land->serves_new_land = request.by_new_land;
    if (request.done) guarded("emerge", [&] { request.done(at, what, static_cast<int>(request.remaining)); });
    wanted_land->serves_new_land = false;
    if (request.remaining && is_late()) return false;
  }
  return true;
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
    want_chunks({chunk});
    bring(at, !wanted_land->background);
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
  const bool is_time = !s.background || (!s.has_grown && chunk_is_made(next[0]));
  if (is_time && !is_generated(next[0])) generate_chunk(next[0]);
}

}  // namespace

void generate_in_background(bool yes) { wanted_land->background = yes; }

Node force_node(Pos pos) {
  bring(block_of(pos), true);
  return get_node(pos);
}

void bring_land_around(Pos middle, int reach) {
  const Pos around{reach, reach, reach}, low = block_of(middle - around), high = block_of(middle + around);
  std::vector<Pos> missing;
  for (int z = low.z; z <= high.z; ++z)
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x) {
        const Pos at{x, y, z}, chunk = chunk_at(at * Block::side).low;
        const bool is_listed = std::ranges::count(missing, chunk) > 0;
        if (is_listed || is_there(at) || !in_limits(at * Block::side)) continue;
        if (const Block* block = load_block(at); !block || !block->generated) missing.push_back(chunk);
      }
  if (!missing.empty()) want_chunks(missing);
  for (const Pos chunk : missing) generate_chunk(chunk);
}

void emerge(Pos corner, Pos other_corner, Closure<void(Pos, Emerged, int)> done) {
  const Pos low = block_of(low_corner(corner, other_corner));
  Pos high = block_of(high_corner(corner, other_corner));
  const auto count = [&] { return 1ll * (high.x - low.x + 1) * (high.y - low.y + 1) * (high.z - low.z + 1); };
  if (count() > most_blocks) {
    log_warning("The area from ", corner, " to ", other_corner,
        " is too large to be made ready at once; only its first block is");
    high = low;
  }
  const bool by_new_land = current_columns() || wanted_land->serves_new_land;
  wanted_land->requests.push_back({low, high, low, count(), std::move(done), by_new_land});
}

bool awaits_areas() { return !wanted_land->requests.empty(); }

// Only those that were made before this step: what their callbacks ask for comes in the next one.
void run_area_requests() {
  WantedLand& s = *wanted_land;
  s.has_grown = false;
  s.began = processor_time();
  for (std::size_t left = s.requests.size(); left; --left) {
    if (is_late()) return;
    Request request = std::move(s.requests.front());
    s.requests.pop_front();
    if (serve(request)) continue;
    s.requests.push_front(std::move(request));
    return;
  }
  if (!is_late()) generate_around_players();
}

// With what their callbacks ask for, and what those do: what is to be built in an area must not get lost. A search that
// goes on from one area to the next goes on after the next start.
void finish_area_requests() {
  constexpr int rounds = 5;
  const bool background = std::exchange(wanted_land->background, false);
  for (int round = 0; round < rounds; ++round)
    for (Request& request : std::exchange(wanted_land->requests, {})) serve(request);
  wanted_land->background = background;
  finish_new_land();
}

void finish_new_land() {
  WantedLand& s = *wanted_land;
  const bool background = std::exchange(s.background, false);
  const auto next = [&] { return std::ranges::find(s.requests, true, &Request::by_new_land); };
  for (auto found = next(); found != s.requests.end(); found = next()) {
    Request request = std::move(*found);
    s.requests.erase(found);
    serve(request);
  }
  s.background = background;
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
