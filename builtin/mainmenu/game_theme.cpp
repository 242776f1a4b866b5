/*
 * Chooses the menu's images, title, music and clouds, either for the engine or for one game.
 * set_engine and set_game both go through set_layers and hand it a function that looks for a
 * layer's image and tells whether there was one. A texture pack is asked first, then the game's
 * menu folder or the default textures. init() has to run before them, since it reads the pack's
 * path into the shared theme.
 */
#include "builtin/mainmenu/game_theme.h"
#include <algorithm>
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/files.h"
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/base/settings.h"
#include "engine/menu/look.h"

namespace mainmenu::mm_game_theme {
namespace {

constexpr int least_tile = 128;

struct Theme {
  std::string texturepack, gameid;  // "" = none
  MenuSound music_handle;
};
PerGame<Theme> theme;

bool set_from_pack(const std::string& layer, const std::string& file, int tile = 0) {
  return !theme->texturepack.empty() && set_menu_image(layer, cat(theme->texturepack, "/", file), tile);
}

bool set_engine_single(const std::string& layer) {
  const std::string file = cat("menu_", layer, ".png");
  return set_from_pack(layer, file) || set_menu_image(layer, defaulttexturedir() + file);
}

// A game may have several images for one layer: NAME.png, NAME.1.png, NAME.2.png and so on. Chance chooses.
bool set_game_single(const std::string& layer, const GameEntry& game) {
  if (set_from_pack(layer, cat(game.id, "_menu_", layer, ".png"))) return true;
  const std::vector<std::string> files = files_in(game.path + "/menu");
  // Counting stops at the first gap: with NAME.1.png, NAME.2.png and NAME.4.png it is 2, and the
  // last one isn't used. A choice of 0 means NAME.png.
  int variants = 0;
  while (std::ranges::count(files, cat(layer, ".", variants + 1, ".png"))) ++variants;
  const int chosen = random_int(0, variants);
  return set_menu_image(layer, cat(game.path, "/menu/", layer, chosen ? cat(".", chosen) : "", ".png"));
}

void set_dirt_bg() {
  if (!set_from_pack("background", "default_dirt.png", least_tile))
    set_menu_image("background", defaulttexturedir() + "menu_bg.png", least_tile);
}

// An overlay lies over the clouds or the tiles, a background stands in their place.
template <class F> void set_layers(F set_single, bool header_and_footer) {
  // Cleared first, so that no image of the previous look remains when the new one has none.
  set_menu_image("background", "");
  // With an overlay the background isn't even looked for, and clouds or tiles are still needed
  // beneath it.
  const bool has_background = !set_single("overlay") && set_single("background");
  for (const char* layer : {"header", "footer"}) {
    set_menu_image(layer, "");
    if (header_and_footer) set_single(layer);
  }
  menu_look().clouds = !has_background && settings().flag("menu_clouds", true);
  if (!has_background && !menu_look().clouds) set_dirt_bg();
}

}  // namespace

void init() { *theme = {.texturepack = settings().text("texture_path")}; }

void set_engine(bool hide) {
  // Forgotten so that set_game works again for the same game afterwards.
  theme->gameid.clear();
  theme->music_handle.stop();
  menu_look().title.clear();
  set_layers(set_engine_single, !hide);
}

void set_game(const GameEntry& game) {
  // Otherwise a repeated call would restart the music and draw other images by chance.
  if (theme->gameid == game.id) return;
  theme->gameid = game.id;
  theme->music_handle.stop();
  theme->music_handle = play_menu_music(game.path + "/menu", "theme");
  menu_look().title = game.name;
  set_layers([&](const std::string& layer) { return set_game_single(layer, game); }, true);
}

}  // namespace mainmenu::mm_game_theme
