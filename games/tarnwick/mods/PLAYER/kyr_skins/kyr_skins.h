// What the players look like: skins of many parts, or whole ones.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_skins {

using Color = std::uint32_t;  // 0xAARRGGBB
std::string color_string(Color color);  // "#RRGGBBAA"

enum Part { base, footwear, eye, mouth, bottom, top, hair, headwear, cape, part_count };  // lowest layer first
struct Skin {
  std::string textures[part_count];  // "" and "blank.png" draw nothing
  std::optional<Color> colors[part_count];
  bool slim_arms = false;
  std::string simple_skins_id{};     // texture of a whole skin in place of all this; "" = none
};
Skin& skin_of(Player player);
inline constinit Replaceable<void(Player)> update_player_skin;  // shows it, and the cape unless wings hide it

struct SimpleSkin { std::string texture; bool slim_arms; };
inline constexpr Color base_color[] = {0xFFEEB592, 0xFFB47A57, 0xFF8D471D};
struct Looks {
  std::vector<std::string> textures[part_count];  // by part, in the order of registration
  std::map<std::string, std::string> masks;       // what takes the colour, by texture
  std::map<int, SimpleSkin> simple_skins;
};
Looks& looks();  // filled while the game loads
bool are_known();  // false: everybody wears the same

// The arms that players see of themselves: one for each skin in each game mode.
struct HandSkin { std::string texture; bool slim_arms; std::string id; bool creative; };
std::vector<HandSkin> get_skin_list();
std::string get_node_id_by_player(Player player);

}  // namespace tarnwick::kyr_skins
