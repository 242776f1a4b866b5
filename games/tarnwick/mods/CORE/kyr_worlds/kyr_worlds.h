// The dimensions: overworld, underworld and the End, one above the other, with void between.
#pragma once
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_worlds {

inline constexpr Name overworld = "overworld", nether = "nether", end = "end", void_ = "void";

struct Layer {
  std::optional<double> layer;  // none in the void
  Name dimension;
};
// Layers are heights as players count them: from the bottom of their dimension.
Layer y_to_layer(double y);
Name pos_to_dimension(Vec pos);
std::optional<double> layer_to_y(double layer, Name dimension = overworld);  // nothing for an unknown dimension
struct InVoid {
  bool in_void;
  bool deadly;  // so deep in it that nobody comes back
};
InVoid is_in_void(Vec pos);
bool has_weather(Vec pos);
bool has_dust(Vec pos);
bool compass_works(Vec pos);
bool clock_works(Vec pos);

using DimensionChange = void(Player, Name dimension, Name last);  // the last one is "" when it isn't known
extern Callbacks<DimensionChange> registered_on_dimension_change;
inline void register_on_dimension_change(Handler<DimensionChange> f) { registered_on_dimension_change.add(f); }
void dimension_change(Player player, Name dimension);  // call it right after moving a player to another one
Clouds get_cloud_parameters();

}  // namespace tarnwick::kyr_worlds
