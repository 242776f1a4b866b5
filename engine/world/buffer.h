// Bulk access: a copy of all whole blocks around a box, changed as arrays and written back at once. No handler runs,
// metadata and timers stay.
#pragma once
#include <cstdint>
#include <vector>
#include "engine/defs/item_def.h"

namespace engine {

class Buffer {
 public:
  Buffer() = default;
  // Loads from the store, generates nothing; unknown cells hold "ignore".
  Buffer(Pos corner, Pos other_corner) { read(corner, other_corner); }
  void read(Pos corner, Pos other_corner);  // anew, into the same memory

  Pos low() const { return low_; }
  Pos high() const { return high_; }
  bool holds(Pos p) const {
    return p.x >= low_.x && p.y >= low_.y && p.z >= low_.z && p.x <= high_.x && p.y <= high_.y && p.z <= high_.z;
  }
  // Of (x, y, z): x fastest, then y, then z. Next in y: + y_step, next in z: + z_step.
  std::size_t index(Pos p) const { return index(p.x, p.y, p.z); }
  std::size_t index(int x, int y, int z) const {
    return static_cast<std::size_t>(x - low_.x) + static_cast<std::size_t>(y - low_.y) * y_step +
           static_cast<std::size_t>(z - low_.z) * z_step;
  }
  Pos pos_of(std::size_t index) const;
  std::size_t size() const { return ids.size(); }

  std::size_t y_step = 0, z_step = 0;
  std::vector<std::uint16_t> ids;
  std::vector<std::uint8_t> bytes, light;

  // Light of the box is computed anew unless told otherwise; liquids are looked at again on request.
  void write(bool relight = true, bool liquids = false);

 protected:
  Pos low_{}, high_{-1, -1, -1};
};

}  // namespace engine
