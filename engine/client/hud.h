// What lies over a player's view: bars, texts, pictures, markers in the world.
#pragma once
#include "engine/objects/player.h"

namespace engine {

struct HudElement {
  enum Kind : std::uint8_t { image, text, statbar, waypoint, inventory, compass, minimap };
  Kind kind = image;
  double x = 0, y = 0;       // on the screen, 0 to 1
  std::string name{};        // what it shows, for those who read the screen as text
  std::string content{};     // texture or text
  std::string background{};  // second texture of a bar
  double number = 0;         // count, or colour of a text as 0xRRGGBB
  double item = 0;           // count of the background
  int direction = 0;
  double align_x = 0, align_y = 0;    // -1 to 1
  double offset_x = 0, offset_y = 0;  // pixels
  double scale_x = 1, scale_y = 1;    // negative: percent of the screen
  double size_x = 0, size_y = 0;
  int z_index = 0;
  int style = 0;  // 1 bold, 2 italic, 4 monospace
  Vec world_pos{0, 0, 0};
  friend bool operator==(const HudElement&, const HudElement&) = default;
};
int add_hud(Player player, HudElement element);
void remove_hud(Player player, int id);
HudElement* find_hud(Player player, int id);  // change it in place; nothing when there is none
const std::vector<std::pair<int, HudElement>>& hud_of(Player player);

struct HudFlags {
  bool hotbar = true, healthbar = true, breathbar = true, crosshair = true, wielditem = true, minimap = true,
       minimap_radar = true, basic_debug = true, chat = true;
};
HudFlags& hud_flags(Player player);
struct Hotbar {
  int slots = 8;
  std::string image, selected_image;
};
Hotbar& hotbar(Player player);

}  // namespace engine
