#include "kyr_skins/kyr_skins.h"

namespace tarnwick::kyr_skins {
namespace {

struct State { Looks looks; };
PerGame<State> state;

constexpr Field<Skin> worn{"kyr_skins:skin"};

const Module module{"kyr_skins"};

}  // namespace

std::string color_string(Color color) {
  constexpr const char* digits = "0123456789ABCDEF";
  std::string text = "#";
  for (const int from : {20, 16, 12, 8, 4, 0, 28, 24}) text += digits[color >> from & 15];
  return text;
}

Skin& skin_of(Player player) { return player.get(worn); }
Looks& looks() { return state->looks; }
bool are_known() { return !looks().textures[base].empty() || !looks().simple_skins.empty(); }

}  // namespace tarnwick::kyr_skins
