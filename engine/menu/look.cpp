/*
 * Keeps the pictures and the music that the menu asks for, and leaves drawing and playing to
 * whoever reads menu_look(). Files are checked before they are entered here.
 */
#include "engine/menu/look.h"
#include <fstream>
#include "engine/base/files.h"
#include "engine/base/per_game.h"

namespace engine {
namespace {

struct ShownLook {
  MenuLook look;
};
PerGame<ShownLook> shown_look;

// Compares the first 8 bytes with the signature of PNG, whatever the file is called. A missing or
// shorter file fails the read.
bool is_picture(const std::string& path) {
  char start[8] = {};
  std::ifstream file(path, std::ios::binary);
  return file.read(start, sizeof start) && std::string_view(start, sizeof start) == "\x89PNG\r\n\x1a\n";
}

}  // namespace

MenuLook& menu_look() { return shown_look->look; }

bool set_menu_image(const std::string& layer, const std::string& path, int tile) {
  // Erased first, so that a failure leaves no old picture behind.
  shown_look->look.images.erase(layer);
  if (path.empty() || !is_picture(path)) return false;
  shown_look->look.images[layer] = {path, tile};
  return true;
}

MenuSound play_menu_music(const std::string& folder, const std::string& name) {
  const std::string path = folder + "/" + name + ".ogg";
  if (!file_exists(path)) return {};
  shown_look->look.music = path;
  return {path};
}
void MenuSound::stop() const {
  // Stops only its own music: if another file has replaced it since, that one plays on.
  if (!path.empty() && shown_look->look.music == path) shown_look->look.music.clear();
}

}  // namespace engine
