// Sets of content ids: which nodes a filter such as {"air", "group:leaves"} means. Searches, periodic actions, ores and
// decorations test the ids of the map against them without touching a name.
#pragma once
#include <algorithm>
#include <memory>
#include "engine/defs/item_def.h"

namespace engine {

class IdSet {
 public:
  IdSet() : words_(new std::uint64_t[1024]()) {}
  bool operator[](std::uint16_t id) const { return words_[id >> 6] >> (id & 63) & 1; }
  void add(std::uint16_t id) { words_[id >> 6] |= std::uint64_t{1} << (id & 63); }
  IdSet& operator=(const IdSet& other) {
    std::copy_n(other.words_.get(), 1024, words_.get());
    return *this;
  }

 private:
  std::unique_ptr<std::uint64_t[]> words_;
};

// Made once for each list of filters and kept until the game ends, so fetch it before a loop, on the game's own thread;
// then any thread may read it. A set that was fetched while the game loads may still miss changes.
const IdSet& ids_of(const Filters& filters);

}  // namespace engine
