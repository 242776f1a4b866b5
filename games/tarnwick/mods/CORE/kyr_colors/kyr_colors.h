// The colours of chat texts.
#pragma once

namespace tarnwick::kyr_colors {

inline constexpr const char *BLACK = "#000000", *DARK_BLUE = "#0000AA", *DARK_GREEN = "#00AA00", *DARK_AQUA = "#00AAAA",
    *DARK_RED = "#AA0000", *DARK_PURPLE = "#AA00AA", *GOLD = "#FFAA00", *GRAY = "#AAAAAA", *DARK_GRAY = "#555555",
    *BLUE = "#5555FF", *GREEN = "#55FF55", *AQUA = "#55FFFF", *RED = "#FF5555", *LIGHT_PURPLE = "#FF55FF",
    *YELLOW = "#FFFF55", *WHITE = "#FFFFFF";

}  // namespace tarnwick::kyr_colors
