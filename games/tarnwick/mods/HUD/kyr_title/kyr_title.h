// Texts over the world for a while: "title" and "subtitle" in the middle of the screen,
// "actionbar" near its lower edge.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_title {

struct Title {
  std::string text{};
  std::string color = "white";   // or "#RRGGBB"
  std::optional<double> stay{};  // in ticks of 1/20 s; not given: as long as the player's texts stay
  bool bold = false, italic = false;
};
bool set(Player player, Name kind, const Title& title);  // false: no such colour
void remove(Player player, Name kind);
void clear(Player player);  // all three

struct Params {
  double stay;  // ticks
};
inline constexpr Params defaults{.stay = 70};
void params_set(Player player, const Params& params);
const Params* params_get(Player player);  // nothing for those who haven't joined

}  // namespace tarnwick::kyr_title
