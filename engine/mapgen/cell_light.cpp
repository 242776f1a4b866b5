/*
 * Lights a box of cells in place: sunlight falls down each column, lamps add their own light, then
 * both kinds spread sideways and around corners. A byte holds sunlight in its low four bits and
 * lamplight in its high four, and the spreading runs once for each half. Light is only ever raised
 * here, so whoever calls must first lower what is out of date.
 */
#include "engine/mapgen/cell_light.h"
#include <algorithm>
#include <array>
#include "engine/world/light_traits.h"

namespace engine {
namespace {

constexpr int full_sun = 15;

class CellLight {
 public:
  CellLight(Buffer& to, Pos low, Pos high, const std::uint8_t* traits)
      : b_(to), low_(low), high_(high), traits_(traits) {}

  // Straight down; what passes sunlight keeps all of it.
  void shine(const std::vector<std::uint8_t>& from_above) {
    // One value per column in the order of the loops, so it is taken even when it is 0 and the
    // column is skipped.
    const std::uint8_t* next = from_above.data();
    for (int z = low_.z; z <= high_.z; ++z)
      for (int x = low_.x; x <= high_.x; ++x) {
        int light = *next++;
        std::size_t at = b_.index(x, high_.y, z);
        for (int y = high_.y; y >= low_.y && light; --y, at -= b_.y_step) {
          const int own = traits_[b_.ids[at]];
          // Only full sunlight goes on without loss. Below a node that passes light but not
          // sunlight, 15 becomes 14, and then 13 even in a node that passes sunlight.
          const bool stays_full = light == full_sun && own & LightTraits::sun_passes;
          if (!(own & LightTraits::passes)) light = 0;
          else if (!stays_full) --light;
          if ((b_.light[at] & 15) < light) b_.light[at] = static_cast<std::uint8_t>((b_.light[at] & 0xF0) | light);
        }
      }
  }
  void lamps() {
    each_row(low_, high_, [&](std::size_t at, int width) {
      for (int x = 0; x < width; ++x, ++at)
        if (const int source = traits_[b_.ids[at]] & LightTraits::source; b_.light[at] >> 4 < source)
          b_.light[at] = static_cast<std::uint8_t>((b_.light[at] & 15) | source << 4);
    });
  }

  // Every cell that is brighter than what a neighbour could get from it passes light on.
  void spread(int shift) {
    // One cell more on each side, as far as the buffer goes: light from around the box comes in,
    // but those cells aren't changed.
    const Pos from = high_corner(low_ - Pos{1, 1, 1}, b_.low()), to = low_corner(high_ + Pos{1, 1, 1}, b_.high());
    each_row(from, to, [&](std::size_t at, int width) {
      for (int x = 0; x < width; ++x, ++at)
        if (const int level = b_.light[at] >> shift & 15; level > 1) seed(at, level, shift);
    });
    // Brightest first: a cell passes on one level less than its own, so nothing handled later can
    // raise a cell that is done.
    for (int level = full_sun; level > 1; --level) {
      std::vector<std::uint32_t>& cells = bright_[static_cast<std::size_t>(level)];
      for (std::size_t i = 0; i < cells.size(); ++i) {
        // A cell queued at 5 may have been raised to 9 since; it was then queued again at 9, and
        // this entry is stale.
        if ((b_.light[cells[i]] >> shift & 15) != level) continue;
        pass_on(cells[i], level, shift);
      }
      cells.clear();
    }
  }

 private:
  template <class F> void each_row(Pos from, Pos to, F f) const {
    for (int z = from.z; z <= to.z; ++z)
      for (int y = from.y; y <= to.y; ++y) f(b_.index(from.x, y, z), to.x - from.x + 1);
  }
  // Steps to the six neighbours that lie in the box.
  template <class F> void neighbours(std::size_t at, F f) const {
    // The cell may lie one step outside the box. With x one below low_.x, only the step to x + 1
    // is left; outside in two directions, none is.
    const Pos p = b_.pos_of(at);
    const bool in_y = p.y >= low_.y && p.y <= high_.y, in_z = p.z >= low_.z && p.z <= high_.z,
               in_x = p.x >= low_.x && p.x <= high_.x;
    if (in_y && in_z) {
      if (p.x < high_.x && p.x + 1 >= low_.x) f(at + 1);
      if (p.x > low_.x && p.x - 1 <= high_.x) f(at - 1);
    }
    if (in_x && in_z) {
      if (p.y < high_.y && p.y + 1 >= low_.y) f(at + b_.y_step);
      if (p.y > low_.y && p.y - 1 <= high_.y) f(at - b_.y_step);
    }
    if (in_x && in_y) {
      if (p.z < high_.z && p.z + 1 >= low_.z) f(at + b_.z_step);
      if (p.z > low_.z && p.z - 1 <= high_.z) f(at - b_.z_step);
    }
  }
  bool takes(std::size_t at, int level, int shift) const {
    return (b_.light[at] >> shift & 15) < level && traits_[b_.ids[at]] & LightTraits::passes;
  }
  void seed(std::size_t at, int level, int shift) {
    // Most lit cells lie among others as bright: that is told without their position.
    const std::size_t last = b_.ids.size() - 1;
    // Below index 0 the unsigned value wraps round and is beyond last. A step over the end of a
    // row may hit an unrelated cell, which at worst queues one too many, as neighbours() goes by
    // position.
    const auto dim = [&](std::size_t to) { return to <= last && takes(to, level - 1, shift); };
    if (dim(at + 1) || dim(at - 1) || dim(at + b_.z_step) || dim(at - b_.z_step) || dim(at - b_.y_step) ||
        dim(at + b_.y_step))
      bright_[static_cast<std::size_t>(level)].push_back(static_cast<std::uint32_t>(at));
  }
  void pass_on(std::size_t at, int level, int shift) {
    neighbours(at, [&](std::size_t to) {
      if (!takes(to, level - 1, shift)) return;
      b_.light[to] = static_cast<std::uint8_t>((b_.light[to] & ~(15 << shift)) | (level - 1) << shift);
      // A cell at level 1 has nothing left to give.
      if (level > 2) bright_[static_cast<std::size_t>(level - 1)].push_back(static_cast<std::uint32_t>(to));
    });
  }

  Buffer& b_;
  Pos low_, high_;
  const std::uint8_t* traits_;
  std::array<std::vector<std::uint32_t>, 16> bright_;
};

}  // namespace

void light_up_cells(
    Buffer& to, Pos low, Pos high, const std::vector<std::uint8_t>& sun_from_above, const std::uint8_t* traits) {
  CellLight light(to, low, high, traits);
  light.shine(sun_from_above);
  light.lamps();
  light.spread(0);
  light.spread(4);
}

}  // namespace engine
