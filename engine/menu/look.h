// How the menu looks and sounds, for whoever draws and plays it.
#pragma once
#include <map>
#include <string>

namespace engine {

struct MenuImage {
  std::string path;
  int tile = 0;  // repeated in tiles of at least this size; 0 = shown once
};
struct MenuLook {
  std::map<std::string, MenuImage> images;  // background, overlay, header, footer
  bool clouds = false;
  std::string title;  // in the upper left corner
  std::string music;  // the file that plays again and again; "" = none
};
MenuLook& menu_look();
// False when there is no such picture; the layer is empty then. So it is with an empty path.
bool set_menu_image(const std::string& layer, const std::string& path, int tile = 0);

struct MenuSound {
  std::string path;
  void stop() const;
};
// Plays a folder's sound of that name again and again, if there is one.
MenuSound play_menu_music(const std::string& folder, const std::string& name);

}  // namespace engine
