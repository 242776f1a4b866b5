// place.cpp: which way turns what players place.
#pragma once
#include "engine/base/vec.h"

namespace engine {

// Of somebody who places something in that direction: 0 to 3. While a row is placed, all of it turn alike.
int placed_facing(Vec direction);
struct PlacedRow {
  explicit PlacedRow(Vec direction);
  ~PlacedRow();
  PlacedRow(const PlacedRow&) = delete;
};

}  // namespace engine
