// From what the generator made to land in the map, and the callbacks of the game.
#include "engine/mapgen/pipeline.h"
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/mapgen/chunk_buffer.h"
#include "engine/mapgen/workers.h"
#include "engine/server/server.h"

namespace engine {
namespace {

struct State {
  Generator generator;
  Workers workers{generator};
  Columns* columns = nullptr;
  ChunkBuffer buffer;  // its memory serves all chunks
  bool buffer_read = false;
  bool generating = false;
};
// Callbacks are registered before there is a generator.
struct Registered {
  Callbacks<void(Pos low, Pos high, std::uint32_t seed)> on_generated;
};
PerGame<State> state;
PerGame<Registered> registered;

// What neighbours have placed into a block before it was made: kept as light that no one sees yet.
constexpr std::uint8_t forced_mark = 1;

bool gives_way(std::uint16_t id) { return id == air_id || id == ignore_id; }

void copy_block(const Land& land, Block& block, std::vector<LightChange>& changes) {
  const Pos low = block.low();
  struct Early {
    int cell;
    std::uint16_t id;
    std::uint8_t byte;
    bool force;
  };
  std::vector<Early> early;
  if (block.contents.size() > 1 || block.contents[0] != ignore_id)
    for (int cell = 0; cell < Block::cells; ++cell)
      if (block.ids[cell] != ignore_id)
        early.push_back({cell, block.ids[cell], block.bytes[cell], block.light[cell] == forced_mark});
  for (int z = 0; z < Block::side; ++z)
    for (int y = 0; y < Block::side; ++y) {
      const std::size_t from = land.index(low + Pos{0, y, z});
      const int to = z << 8 | y << 4;
      std::copy_n(land.ids.data() + from, Block::side, block.ids + to);
      std::copy_n(land.bytes.data() + from, Block::side, block.bytes + to);
      std::copy_n(land.light.data() + from, Block::side, block.light + to);
    }
  for (const Early& e : early) {
    const std::uint16_t old = block.ids[e.cell];
    if (!e.force && !gives_way(old)) continue;
    block.ids[e.cell] = e.id;
    block.bytes[e.cell] = e.byte;
    changes.push_back({pos_in(block.at, e.cell), old, e.id});
  }
  block.generated = block.changed = true;
  block.recount();
}

void place_beyond(const Land::Beyond& b, std::vector<LightChange>& changes) {
  if (!in_limits(b.pos)) return;
  Block& block = make_block(block_of(b.pos));
  const int cell = cell_of(b.pos);
  const std::uint16_t old = block.ids[cell];
  if (!b.force && !gives_way(old)) return;
  block.ids[cell] = b.id;
  block.bytes[cell] = b.byte;
  block.add_content(b.id);
  block.changed = true;
  if (block.generated) changes.push_back({b.pos, old, b.id});
  else block.light[cell] = b.force ? forced_mark : 0;
}

void install(const Land& land) {
  const Pos low = land.columns.low, high = land.columns.high;
  std::vector<LightChange> changes;
  for (int z = low.z; z < high.z; z += Block::side)
    for (int y = low.y; y < high.y; y += Block::side)
      for (int x = low.x; x < high.x; x += Block::side)
        if (Block& block = make_block(block_of({x, y, z})); !block.generated) copy_block(land, block, changes);
  for (const Land::Beyond& b : land.beyond) place_beyond(b, changes);
  light_arrived(block_of(low), block_of(high));
  update_light(changes);
  queue_liquids(low - Pos{1, 1, 1}, high + Pos{1, 1, 1});
}

}  // namespace

constinit Replaceable<void(Handler<void(Pos, Pos, std::uint32_t)>)> register_on_generated{
    [](Handler<void(Pos, Pos, std::uint32_t)> f) { registered->on_generated.add(f); }};

const Generator& generator() { return state->generator; }
void want_chunks(const std::vector<Pos>& low) { state->workers.want(low); }
bool chunk_is_made(Pos low) { return state->workers.is_made(low); }
const Columns* current_columns() { return state->columns; }

bool generate_chunk(Pos pos) {
  State& s = *state;
  if (s.generating || !in_limits(pos)) return false;
  const auto [low, high] = chunk_at(pos);
  std::unique_ptr<Land> land = s.workers.take(low);
  struct Done {
    State& s;
    std::unique_ptr<Land>& land;
    ~Done() {
      s.generating = s.buffer_read = false;
      s.columns = nullptr;
      s.workers.give_back(std::move(land));
    }
  } done{s, land};
  s.generating = true;
  s.columns = &land->columns;
  install(*land);
  registered->on_generated.run("on_generated", low, high, chunk_seed(low));
  return true;
}

ChunkBuffer& chunk_buffer() {
  State& s = *state;
  if (!s.columns) throw std::logic_error("there is a chunk buffer only in the callbacks of register_on_generated");
  if (!std::exchange(s.buffer_read, true)) s.buffer.begin(*s.columns);
  return s.buffer;
}

}  // namespace engine
