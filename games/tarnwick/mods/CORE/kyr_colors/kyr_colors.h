// The colours of chat texts, and a darker shade of each for what lies behind them.
#pragma once

namespace tarnwick::kyr_colors {

inline constexpr const char *
    BLACK = "#000000",
   *DARK_BLUE = "#0000AA", *DARK_GREEN = "#00AA00", *DARK_AQUA = "#00AAAA", *DARK_RED = "#AA0000",
   *DARK_PURPLE = "#AA00AA", *GOLD = "#FFAA00", *GRAY = "#AAAAAA", *DARK_GRAY = "#555555", *BLUE = "#5555FF",
   *GREEN = "#55FF55", *AQUA = "#55FFFF", *RED = "#FF5555", *LIGHT_PURPLE = "#FF55FF", *YELLOW = "#FFFF55",
   *WHITE = "#FFFFFF";

namespace background {
inline constexpr const char *
    BLACK = "#000000",
   *DARK_BLUE = "#00002A", *DARK_GREEN = "#002A00", *DARK_AQUA = "#002A2A", *DARK_RED = "#2A0000",
   *DARK_PURPLE = "#2A002A", *GOLD = "#2A2A00", *GRAY = "#2A2A2A", *DARK_GRAY = "#151515", *BLUE = "#15153F",
   *GREEN = "#153F15", *AQUA = "#153F3F", *RED = "#3F1515", *LIGHT_PURPLE = "#3F153F", *YELLOW = "#3F3F15",
   *WHITE = "#373501";
}

}  // namespace tarnwick::kyr_colors
