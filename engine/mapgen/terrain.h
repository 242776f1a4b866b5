// The shape of the ground: how high it lies in each column, where rivers run, and what caves take out of it.
#pragma once
#include "engine/base/name.h"
#include "engine/mapgen/noise.h"

namespace engine {

class Terrain {
 public:
  enum class Kind : std::uint8_t { hills, flat, classic, air };
  // The generator's name as the map settings give it; unknown ones make hills.
  Terrain(Name generator, std::int64_t seed, int water_level, int flat_level);

  Kind kind() const { return kind_; }
  int water_level() const { return water_level_; }

  // Height of the topmost ground node, or `no_ground`; by x, then z. River beds lie under water.
  static constexpr int no_ground = -40000;
  struct Column { int height; bool river; };
  void fill(std::vector<Column>& to, int x, int z, int side) const;
  Column at(int x, int z) const;

  // What is hollow in a cube: 0 rock, 1 cave; x fastest, then y, then z. Caverns lie deep, where the noise is above their
  // threshold.
  struct Hollows { bool caves = true, caverns = false; float cavern_threshold = 0.7f; };
  void hollow(std::vector<std::uint8_t>& to, Pos low, int side, const std::vector<Column>& columns, const Hollows& which) const;

 private:
  struct Style;
  static const Style styles[];

  Kind kind_ = Kind::hills;
  const Style* style_;
  int water_level_, flat_level_;
  Noise land_, hills_, rough_, peaks_, where_peaks_, river_;
  Noise tunnel_, other_tunnel_, cavern_;
};

}  // namespace engine
