// The bars at the bottom of the screen: health, hunger, armour, breath and others.
#pragma once
#include "tarnwick.h"

namespace tarnwick::hb {

struct Bar {
  std::uint32_t text_color = 0xFFFFFF;
  Text label;
  Text bar, icon, bgicon;  // textures
  int direction = 0;
  double default_start_value = 0, default_start_max = 20;
  bool default_start_hidden = false;
};
inline constinit Replaceable<void(Name identifier, const Bar&)> register_hudbar;

// What isn't given keeps its present value, or its first one when the bar is set up. False when this player has no such bar.
struct Change {
  std::optional<double> value{}, max{};
  std::optional<std::string> icon{}, bgicon{}, bar{}, label{};
  std::optional<std::uint32_t> text_color{};
};
inline constinit Replaceable<bool(Player, Name identifier, std::optional<double> value, std::optional<double> max, std::optional<bool> hidden)> init_hudbar;
inline constinit Replaceable<bool(Player, Name identifier, const Change&)> change_hudbar;

}  // namespace tarnwick::hb
