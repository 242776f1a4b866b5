// What a player sees, in the terminal: the picture, and below it in words where they are and what lies over the view.
#pragma once
#include <functional>
#include <numbers>
#include <string>
#include <vector>
#include "engine/objects/player.h"

namespace engine {

inline constexpr double degrees = 180 / std::numbers::pi;  // in a radian

struct Screen {
  int columns = 80, lines = 24;
};
Screen screen();  // what the terminal has room for; the usual size without one
// Broken between words where a line would run over the edge.
std::string wrapped(std::string_view text, int columns);

std::string look(Player player, const Pointed& aim, Screen screen);

// "Zombie, 1 to the left; Skeleton, 2 behind you (2 of them)": what is after them and can soon strike, without those of
// which they know.
std::string hunters_at_hand(Player player, const std::function<bool(Object)>& is_known);

void lay_pictures_over(struct Picture& view, Player player);  // such as the map in their hand

bool lies_in_bed(Player player);
std::string harmful_liquid_around(Player player);    // "Lava Source"; or ""
std::string where_words(Player player);              // "at (2,16,-2), facing 40 (north-west), 10 down"
std::string direction_words(Player player, Vec to);  // "12 ahead", "3 to the left", "2 behind you"
std::string aim_words(const Pointed& aim);           // "aims at Oak Wood at (3,17,2) from the north"
std::string state_words(Object object);              // "tame, sits, likes Raw Beef"; ""

// What lies over the view and can be seen: bars, texts, and pictures that say what they are.
struct OverView {
  int id;
  bool is_bar;
  std::string words;
};
std::vector<OverView> over_view(Player player);
bool is_visible(const struct HudElement& element);

}  // namespace engine
