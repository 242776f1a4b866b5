// Finds things by name, millions of times a second: open addressing by the name's number.
#pragma once
#include <vector>
#include "engine/base/name.h"

namespace engine {

// What was never set is T(): nothing, 0.
template <class T> class NameTable {
 public:
  T find(Name name) const { return find(name.number()); }
  T find(std::uint64_t key) const {
    for (std::size_t i = start(key);; ++i) {
      // The mask stands for a remainder, which works only while the size is a power of two: 1024,
      // then doubled.
      const Slot& slot = slots_[i & (slots_.size() - 1)];
      if (slot.key == key) return slot.value;
      if (slot.key == free) return T();
    }
  }
  void set(Name name, T value) { (*this)[name] = value; }
  T& operator[](Name name) { return (*this)[name.number()]; }
  T& operator[](std::uint64_t key) {
    if (Slot& slot = place(key); slot.key != free) return slot.value;
    // At most half the slots fill up, so the probing in find and place ends at a free one: the
    // 513th key turns 1024 slots into 2048. That moves the values, so references from earlier
    // calls no longer hold.
    if (++used_ * 2 > slots_.size()) {
      const std::vector<Slot> old = std::exchange(slots_, std::vector<Slot>(slots_.size() * 2));
      for (const Slot& slot : old)
        if (slot.key != free) place(slot.key) = slot;
    }
    Slot& slot = place(key);
    slot.key = key;
    return slot.value;
  }

 private:
  // Marks an empty slot, so no key may have this number.
  static constexpr std::uint64_t free = ~std::uint64_t{0};
  struct Slot {
    std::uint64_t key = free;
    T value{};
  };
  static std::size_t start(std::uint64_t key) { return key ^ key >> 32; }
  Slot& place(std::uint64_t key) {
    for (std::size_t i = start(key);; ++i) {
      Slot& slot = slots_[i & (slots_.size() - 1)];
      if (slot.key == key || slot.key == free) return slot;
    }
  }
  std::vector<Slot> slots_ = std::vector<Slot>(1024);
  std::size_t used_ = 0;
};

}  // namespace engine
