// What is known of each of very many places, most of which lie side by side.
#pragma once
#include <bit>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>
#include "engine/terminal/footprints.h"

namespace engine {

// `Known` has the `cell` to which it belongs. Nothing that was added moves or goes.
template <class Known> class Places {
 public:
  std::size_t size() const { return size_; }
  const Known* find(Pos cell) const { return const_cast<Places*>(this)->find(cell); }
  Known* find(Pos cell) {
    const Room* const room = find_room(room_of(cell));
    const std::uint32_t number = room ? room->numbers[place_in_room(cell)] : 0;
    return number ? &numbered(number) : nullptr;
  }
  bool contains(Pos cell) const { return find(cell) != nullptr; }

  // What is known of that place now, and whether it is new.
  std::pair<Known*, bool> add(const Known& known) {
    Room* const room = find_room(room_of(known.cell));
    std::uint32_t& number = (room ? *room : add_room(room_of(known.cell))).numbers[place_in_room(known.cell)];
    if (number) return {&numbered(number), false};
    if (size_ % together == 0) all_.emplace_back().reserve(together);
    all_.back().push_back(known);
    number = static_cast<std::uint32_t>(++size_);
    return {&all_.back().back(), true};
  }

  // In the order in which they became known.
  template <class F> void each(F f) const {
    for (const auto& some : all_)
      for (const Known& known : some) f(known);
  }

 private:
  static constexpr std::size_t together = 512;
  struct alignas(64) Room {       // each of its layers lies in one line of the fast memory
    std::uint32_t numbers[64]{};  // of the places, from 1 on; 0: nothing is known
  };
  struct Slot {
    Pos at;
    Room* room = nullptr;
  };
  static int place_in_room(Pos cell) { return (cell.x & 3) | (cell.z & 3) << 2 | (cell.y & 3) << 4; }

  Known& numbered(std::uint32_t number) { return all_[(number - 1) / together][(number - 1) % together]; }

  Room* find_room(Pos at) {
    Slot& last = last_[(at.x & 1) | (at.y & 1) << 1 | (at.z & 1) << 2];
    if (last.room && last.at == at) return last.room;
    if (slots_.empty()) return nullptr;
    const Slot& slot = slots_[slot_of(at)];
    if (slot.room) last = slot;
    return slot.room;
  }
  Room& add_room(Pos at) {
    if (rooms_.size() * 2 >= slots_.size()) {
      const std::vector<Slot> before =
          std::exchange(slots_, std::vector<Slot>(std::max<std::size_t>(64, slots_.size() * 2)));
      for (const Slot& slot : before)
        if (slot.room) slots_[slot_of(slot.at)] = slot;
    }
    rooms_.push_back(std::make_unique<Room>());
    slots_[slot_of(at)] = {at, rooms_.back().get()};
    return *rooms_.back();
  }
  // Its own, or the free one that it would get.
  std::size_t slot_of(Pos at) const {
    const std::uint64_t key = (at.x & 0x1fffffull) | (at.y & 0x1fffffull) << 21 | std::uint64_t(at.z) << 42;
    std::size_t i = key * 0x9E3779B97F4A7C15u >> std::countl_zero(slots_.size() - 1);
    while (slots_[i].room && slots_[i].at != at) i = (i + 1) & (slots_.size() - 1);
    return i;
  }

  std::vector<std::vector<Known>> all_;  // so many together
  std::size_t size_ = 0;
  std::vector<std::unique_ptr<Room>> rooms_;
  std::vector<Slot> slots_;  // by hash
  Slot last_[8]{};           // around a corner
};

}  // namespace engine
