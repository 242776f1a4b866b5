// chain.cpp: runs all generators of the game over a new chunk, and writes what they changed at once.
#include <algorithm>
#include <cstdio>
#include "engine/base/guarded.h"
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

struct GeneratorRecord {
  Name id;
  int i;  // its priority
  BulkFunction vf;
  NodeFunction nf;
};
struct State {
  std::vector<GeneratorRecord> registered_generators;
  bool log_chunks = false, log_steps = false;
};
PerGame<State> state;

// Measures one thing after the other.
class Watch {
 public:
  Watch(bool on, Pos low, Pos high) : on_(on), low_(low), high_(high), since_(processor_time()) {}
  void log(const char* what) {
    if (!on_) return;
    const Micros now = processor_time();
    char line[200];
    std::snprintf(line, sizeof line, "[kyr_mapgen_core] %-20s %s ... %s %8.2fms", what, pos_text(low_).c_str(),
        pos_text(high_).c_str(), static_cast<double>(now - since_) / 1000);
    log_action(line);
    since_ = processor_time();
  }

 private:
  bool on_;
  Pos low_, high_;
  Micros since_;
};

// A band of heights counts more than the wish for all of them, and the last band counts.
void add(Again& to, const Again& more) {
  if (more.between || (more.wanted && !to.between)) to = more;
}

// Calls place(low, high) for what is asked for; whether anything was.
template <class Place> bool place_again(const Again& again, Pos low, Pos high, Place place) {
  if (!again.wanted) return false;
  const ChunkBuffer& buffer = chunk_buffer();
  if (again.between) place(Pos{low.x, again.min, low.z}, Pos{high.x, again.max, high.z});
  else place(buffer.low(), buffer.high());
  return true;
}

void change_buffer(Pos low, Pos high, std::uint32_t seed) {
  Watch watch(state->log_steps, low, high);
  if (state->log_steps) {
    chunk_buffer();
    watch.log("get_data");
  }  // else whoever needs it first reads it
  Changes all;
  for (const GeneratorRecord& generator : state->registered_generators) {
    if (!generator.vf) continue;
    guarded("map generator", generator.id, [&] {
      const Changes done = generator.vf(low, high, seed);
      all.changed |= done.changed;
      all.shadow |= done.shadow;
      add(all.decorations, done.decorations);
      add(all.ores, done.ores);
    });
    watch.log(generator.id.text());
  }
  if (!all.changed) return;

  ChunkBuffer& buffer = chunk_buffer();
  watch.log("set_data");
  if (place_again(all.decorations, low, high, [&](Pos from, Pos to) { buffer.place_decorations(from, to); }))
    watch.log("decorations");
  if (place_again(all.ores, low, high, [&](Pos from, Pos to) { buffer.place_ores(from, to); })) watch.log("ores");
  buffer.light_up(low, high, all.shadow);
  buffer.write();
  watch.log("light/write/liquids");
}

void finish_chunk(Pos low, Pos high, std::uint32_t seed) {
  Watch whole(state->log_chunks, low, high);
  change_buffer(low, high, seed);
  Watch watch(state->log_steps, low, high);
  for (const GeneratorRecord& generator : state->registered_generators) {
    if (!generator.nf) continue;
    guarded("map generator", generator.id, [&] { generator.nf(low, high, seed); });
    watch.log(generator.id.text());
  }
  kyr_vars::add_chunk(low);
  whole.log("Generating chunk");
}

}  // namespace

// At the same priority those that work on the buffer come first.
void register_generator(Name id, BulkFunction vf, NodeFunction nf, int priority) {
  if (id.empty()) return;
  std::vector<GeneratorRecord>& all = state->registered_generators;
  all.push_back({id, priority, vf, nf});
  std::ranges::stable_sort(all, [](const GeneratorRecord& a, const GeneratorRecord& b) {
    return a.i != b.i ? a.i < b.i : a.vf && !b.vf;
  });
}

void unregister_generator(Name id) {
  std::vector<GeneratorRecord>& all = state->registered_generators;
  const auto found = std::ranges::find(all, id, &GeneratorRecord::id);
  if (found != all.end()) all.erase(found);
}

void load_chain() {
  state->log_chunks = settings().flag("kyr_logging_mapgen", false);
  state->log_steps = settings().flag("kyr_logging_mapgen_timing", false);
  register_on_generated(finish_chunk);
  register_on_generated.replace([](NodeFunction f) {
    register_generator(cat("mod_", loading_module(), "_", state->registered_generators.size() + 1), {}, f);
  });
}

}  // namespace tarnwick::kyr_mapgen_core
