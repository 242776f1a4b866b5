// Boxes of frames in openings.
#include "zadevarur/core/inventory.h"

namespace lumquist::br_core {

Boxes get_full_frame(const FrameFlags& f) {
  const double w = f.width, l = f.length, t = f.thickness, end = 0.5;
  // The panels reach t to both sides of the middle, so they are twice as thick as a lining.
  const Box across_x{-t, -end, -end, t, end, end}, across_z{-end, -end, -t, end, end, t};
  struct Side {
    bool without;
    Box lining;
    const Box* panel;
  };
  // The place in this table is the index into boxes.sides, so the order of the rows matters. With
  // a thickness of 0.125, the lining at the top fills the heights from 0.375 to 0.5.
  const Side sides[] = {
      {f.notop, {-l, end - t, -l, l, end, l}, nullptr},
      {f.nobottom, {-l, -end, -l, l, -end + t, l}, nullptr},
      {f.nofront, {-w, -l, -end, w, l, -end + t}, &across_x},
      {f.noleft, {-end, -l, -w, -end + t, l, w}, &across_z},
      {f.noback, {-w, -l, end - t, w, l, end}, &across_x},
      {f.noright, {end - t, -l, -w, end, l, w}, &across_z},
  };
  Boxes boxes(Boxes::connected, {});
  for (std::size_t i = 0; i < std::size(sides); ++i) {
    if (sides[i].without) continue;
    boxes.sides[i].add(sides[i].lining);
    if (f.inner && sides[i].panel) boxes.sides[i].add(*sides[i].panel);
  }
  return boxes;
}

}  // namespace lumquist::br_core
