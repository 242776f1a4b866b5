// The shape of the ground: how high it lies in each column, and where rivers run.
#pragma once
#include "engine/base/name.h"
#include "engine/mapgen/choices.h"
#include "engine/mapgen/noise.h"

namespace engine {

class Terrain {
 public:
  enum class Kind : std::uint8_t { hills, flat, classic, air };
  // The generator's name as the map settings give it; unknown ones make hills.
  Terrain(Name generator, std::int64_t seed, int water_level, int flat_level, const Choices& choices = {});

  Kind kind() const { return kind_; }
  int water_level() const { return water_level_; }
  bool has_sea() const { return choices_.sea && kind_ != Kind::air; }
  int sky_from() const;                      // the sun reaches so deep where there is no ground
  static constexpr int below_islands = 208;  // high above the land, at the edge of a chunk as a rule

  // Height of the topmost ground node, or `no_ground`; by x, then z. River beds lie under water.
  static constexpr int no_ground = -40000;
  struct Column {
    int height;
    float river;                                    // 1 in a river, less the farther it is away, 0 far from all
    int island_top = no_ground, island_bottom = 0;  // of land that floats above
    bool is_rock(int y) const { return y <= height || (y <= island_top && y >= island_bottom); }
  };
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
  Choices choices_;
  Noise land_, hills_, ridges_, ranges_, wild_, river_, bend_, aloft_;
};

}  // namespace engine
