// The shape of the ground: how high it lies in each column, and where rivers run.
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

 private:
  struct Style;
  struct Place;
  static const Style styles[];
  Place place(int x, int z) const;

  Kind kind_ = Kind::hills;
  const Style* style_;
  int water_level_, flat_level_;
  Noise land_, hills_, ridges_, ranges_, wild_, river_, bend_;
};

}  // namespace engine
