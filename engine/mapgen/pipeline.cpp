// From what the generator made to land in the map, and the callbacks of the game.
#include "engine/mapgen/pipeline.h"
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/defs/id_set.h"
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/chunk_buffer.h"
#include "engine/mapgen/workers.h"
#include "engine/server/steps.h"
#include "engine/world/store.h"

namespace engine {
namespace {

struct Pipeline {
  Generator generator;
  Workers workers{generator};
  Columns* columns = nullptr;
  ChunkBuffer buffer;  // its memory serves all chunks
  bool buffer_read = false;
  bool generating = false;
};
// Callbacks are registered before there is a generator.
struct ChunkCallbacks {
  Callbacks<void(Pos low, Pos high, std::uint32_t seed)> on_generated;
};
PerGame<Pipeline> pipeline;
PerGame<ChunkCallbacks> chunk_callbacks;
struct WashedAway {
  std::vector<Name> nodes;
};
PerGame<WashedAway> washed_away;

// What neighbours have placed into a block before it was made: kept as light that no one sees yet.
constexpr std::uint8_t forced_mark = 1;

constexpr const char* only_in_callbacks = "there is a chunk buffer only in the callbacks of register_on_generated";

bool gives_way(std::uint16_t id) { return id == air_id || id == ignore_id; }

// Nodes that neighbours have placed there stay where they win over the land.
void fill_block(const Columns& columns, const Block& made, Block& block, std::vector<LightChange>& changes) {
  struct Early {
    int cell;
    std::uint16_t id;
    std::uint8_t byte;
    bool force;
  };
  std::vector<Early> early;
  for (int cell = 0; cell < Block::cells; ++cell)
    if (block.ids[cell] != ignore_id)
      early.push_back({cell, block.ids[cell], block.bytes[cell], block.light[cell] == forced_mark});
  std::copy_n(made.ids, Block::cells, block.ids);
  std::copy_n(made.bytes, Block::cells, block.bytes);
  std::copy_n(made.light, Block::cells, block.light);
  for (const Early& e : early) {
    const std::uint16_t old = block.ids[e.cell];
    if (!e.force && !gives_way(old)) continue;
    const Pos pos = pos_in(block.at, e.cell);
    block.ids[e.cell] = e.id;
    block.bytes[e.cell] = generator().byte_by_biome(columns, pos, e.id, e.byte);
    changes.push_back({pos, old, e.id});
  }
  block.generated = block.changed = true;
  block.last_saved = made.last_saved;  // new land needs no repairs, even where a neighbour reached into it long ago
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
  block.id_changed(cell);
  block.changed = true;
  if (block.generated) changes.push_back({b.pos, old, b.id});
  else block.light[cell] = b.force ? forced_mark : 0;
}

// Whether all of it is new. Else only blocks that were lost came back.
bool install(MadeChunk& chunk) {
  const Pos low = chunk.columns.low, high = chunk.columns.high;
  std::vector<LightChange> changes;
  bool is_new = true;
  for (MadeChunk::Part& part : chunk.parts) {
    const Pos at = part.block->at;
    Block* known = load_block(at);
    if (known && known->generated) is_new = false;
    else if (known) fill_block(chunk.columns, *part.block, *known, changes);
    if (known) continue;
    add_block(std::move(part.block));
    store().put_flat_block(at, part.flat);
  }
  if (is_new)
    for (const Land::Beyond& b : chunk.beyond) place_beyond(b, changes);
  light_arrived(block_of(low), block_of(high));
  update_light(changes);
  return is_new;
}

}  // namespace

constinit Replaceable<void(Handler<void(Pos, Pos, std::uint32_t)>)> register_on_generated{
    [](Handler<void(Pos, Pos, std::uint32_t)> f) { chunk_callbacks->on_generated.add(f); }};

void wash_away_in_new_land(const Filters& nodes) {
  washed_away->nodes.insert(washed_away->nodes.end(), nodes.begin(), nodes.end());
}

const Generator& generator() { return pipeline->generator; }
void want_chunks(const std::vector<Pos>& low) { pipeline->workers.want(low); }
bool chunk_is_made(Pos low) { return pipeline->workers.is_made(low); }
const Columns* current_columns() { return pipeline->columns; }

bool generate_chunk(Pos pos) {
  Pipeline& s = *pipeline;
  if (s.generating || !in_limits(pos)) return false;
  const auto [low, high] = chunk_at(pos);
  const std::unique_ptr<MadeChunk> chunk = s.workers.take(low);
  struct Done {
    Pipeline& s;
    ~Done() {
      s.generating = s.buffer_read = false;
      s.columns = nullptr;
    }
  } done{s};
  s.generating = true;
  s.columns = &chunk->columns;
  // What games build in new land stands there already when only blocks came back, and so does what players have built.
  if (!install(*chunk)) {
    queue_liquids(low - Pos{1, 1, 1}, high + Pos{1, 1, 1});
    return true;
  }
  chunk_callbacks->on_generated.run("on_generated", low, high, chunk_seed(low));
  settle_liquids(low, high, ids_of(washed_away->nodes));
  tell_of_liquids();
  return true;
}

void settle_land(Pos low, Pos high) {
  settle_liquids(low, high, {});
  tell_of_liquids();
}

const std::vector<int>& chunk_heights() {
  if (!pipeline->columns) throw std::logic_error(only_in_callbacks);
  return pipeline->columns->heights;
}
ChunkBuffer& chunk_buffer() {
  Pipeline& s = *pipeline;
  if (!s.columns) throw std::logic_error(only_in_callbacks);
  if (!std::exchange(s.buffer_read, true)) s.buffer.begin(*s.columns);
  return s.buffer;
}

}  // namespace engine
