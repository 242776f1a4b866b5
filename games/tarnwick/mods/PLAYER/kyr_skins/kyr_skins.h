// What the players look like: skins of many parts, or whole ones, and the editor in which they choose them. With the
// setting "kyr_enable_skin_customization" off nothing is known here, and everybody wears the same.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_skins {

using Color = std::uint32_t;            // 0xAARRGGBB
std::string color_string(Color color);  // "#RRGGBBAA"

enum Part { base, footwear, eye, mouth, bottom, top, hair, headwear, cape, part_count };  // lowest layer first
inline constexpr const char* item_names[part_count] = {
    "base", "footwear", "eye", "mouth", "bottom", "top", "hair", "headwear", "cape"};
struct Skin {
  std::string textures[part_count];  // "" and "blank.png" draw nothing
  std::optional<Color> colors[part_count];
  bool slim_arms = false;
  std::string simple_skins_id{};  // texture of a whole skin in place of all this; "" = none
};
Skin& player_skins(Player player);  // what the player wears
void save(Player player);
std::string compile_skin(const Skin& skin);                           // its texture
void update_player_skin(Player player);                               // shows it; a cape only when no wings hide it
void show_formspec(Player player, const std::string& tab, int page);  // the editor: "skin", "template", "arm" or a part

// What the players can choose from. Register it while the game loads. In degrees.
struct Tilt {
  double x = -10, y = 20;
};
struct SkinItem {
  std::string type;                   // the name of a part
  std::string texture = "blank.png";  // not of capes
  std::string mask{};                 // what takes the colour; of a cape what is drawn, "..._body.png"
  std::optional<int> rank{};          // lower ones lie below; not given: 10 for bases, 20 for footwear, ...
  std::optional<Tilt> preview_rotation{};
  bool template1 = false, template2 = false;  // worn by new players
  std::string name{};                         // capes: their button, and with ".png" their picture
  Handler<bool(Player)> selector_func{};      // capes: who may wear it; not given: everybody
};
void register_item(const SkinItem& item);  // throws for an unknown type
struct SimpleSkin {
  std::string texture;
  bool slim_arms;
};
void register_simple_skin(const SimpleSkin& skin, std::optional<int> index = {});  // not given: the next one

inline constexpr Color base_color[] = {0xFFEEB592, 0xFFB47A57, 0xFF8D471D};
struct Cape {
  std::string name, mask;
  Handler<bool(Player)> selector_func;
};
struct Looks {
  std::vector<std::string> textures[part_count];  // by part, in the order of registration; capes have their own list
  std::vector<Cape> capes;
  std::map<std::string, std::string> masks;  // what takes the colour, by texture
  std::map<std::string, int> ranks;
  std::map<std::string, Tilt> preview_rotations;
  std::map<int, SimpleSkin> simple_skins;
  Skin templates[2];
};
Looks& looks();
bool are_known();  // false: everybody wears the same

// The arms that players see of themselves: one for each skin in each game mode.
struct HandSkin {
  std::string texture;
  bool slim_arms;
  std::string id;
  bool creative;
};
std::vector<HandSkin> get_skin_list();
std::string get_node_id_by_player(Player player);

}  // namespace tarnwick::kyr_skins
