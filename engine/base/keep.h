// Memory that lives until the running game ends. Definitions point into it, so they stay plain values.
#pragma once
#include <cstddef>
#include <new>
#include <type_traits>
#include <utility>

namespace engine {

// When no game runs, what is kept stays until the program ends.
void* keep_bytes(std::size_t size) noexcept;
bool keep_more(const void* end, std::size_t size) noexcept;  // makes what was kept last longer, in its place
void* keep_bytes_for_good(std::size_t size) noexcept;        // until the program ends

// Called when the running game ends, last one first. Throws std::logic_error when none runs.
void at_game_end(void (*call)(void*), void* with);
bool game_runs() noexcept;

// Called by Game alone. The end calls what at_game_end was given and frees what was kept.
void begin_keeping();
void end_keeping();

template <class T> T* keep(T value) noexcept {
  T* kept = new (keep_bytes(sizeof(T))) T(std::move(value));
  if constexpr (!std::is_trivially_destructible_v<T>)
    if (game_runs()) at_game_end([](void* p) { static_cast<T*>(p)->~T(); }, kept);
  return kept;
}

}  // namespace engine
