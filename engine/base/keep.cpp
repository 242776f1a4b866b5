/*
 * Hands out memory piece by piece from large chunks that are freed only as a whole. Between
 * begin_keeping and end_keeping it comes from the running game, otherwise from a store that stays.
 */
#include "engine/base/keep.h"
#include <sys/mman.h>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <vector>

namespace engine {
namespace {

// In large pages: a game that starts touches tens of megabytes for the first time, and each page costs a while.
struct Memory {
  static constexpr std::size_t page = 2 << 20;
  struct Free {
    void operator()(char* chunk) const { std::free(chunk); }
  };
  std::vector<std::unique_ptr<char, Free>> chunks;
  char* at = nullptr;
  char* end = nullptr;
  void* take(std::size_t size) {
    // Up to the next multiple of 16: an address ending in 9 moves by 7.
    at += -reinterpret_cast<std::uintptr_t>(at) & 15;
    if (end - at < static_cast<std::ptrdiff_t>(size)) {
      // Whole pages: three megabytes take a chunk of four. What was left of the last chunk stays
      // unused.
      const std::size_t chunk = (size + page - 1) / page * page;
      at = static_cast<char*>(std::aligned_alloc(page, chunk));
      if (!at) throw std::bad_alloc();
      chunks.emplace_back(at);
      madvise(at, chunk, MADV_HUGEPAGE);
      end = at + chunk;
    }
    return std::exchange(at, at + size);
  }
  bool grow(const void* last_end, std::size_t size) {
    // Only the piece handed out last can grow, as another would begin right behind any other.
    if (last_end != at || end - at < static_cast<std::ptrdiff_t>(size)) return false;
    at += size;
    return true;
  }
};

struct Running {
  Memory memory;
  std::vector<std::pair<void (*)(void*), void*>> at_end;
};
constinit Running* running = nullptr;
// Never destroyed: statics may use it.
Memory& for_good() {
  static Memory* memory = new Memory;
  return *memory;
}

}  // namespace

void* keep_bytes(std::size_t size) noexcept { return (running ? running->memory : for_good()).take(size); }
bool keep_more(const void* end, std::size_t size) noexcept {
  return (running ? running->memory : for_good()).grow(end, size);
}
void* keep_bytes_for_good(std::size_t size) noexcept { return for_good().take(size); }
bool game_runs() noexcept { return running; }
void at_game_end(void (*call)(void*), void* with) {
  if (!running) throw std::logic_error("no game runs: state and wraps belong into load() or later");
  running->at_end.emplace_back(call, with);
}

void begin_keeping() {
  if (running) throw std::logic_error("a game runs already");
  running = new Running;
}
void end_keeping() {
  // Each call is removed before it runs, so it may add further ones, which run too. The memory
  // goes last, as the calls still use what lies in it.
  while (!running->at_end.empty()) {
    const auto [call, with] = running->at_end.back();
    running->at_end.pop_back();
    call(with);
  }
  delete std::exchange(running, nullptr);
}

}  // namespace engine
