// The launcher wears the look of the current game: its images, its name and its music.
#pragma once
#include "engine/menu/content.h"

namespace mainmenu::mm_game_theme {

void init();
void set_engine(bool hide = false);            // the look without a game; hide: no header and no footer
void set_game(const engine::GameEntry& game);  // nothing changes when it is worn already

}  // namespace mainmenu::mm_game_theme
