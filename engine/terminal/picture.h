// What a player sees, from rays against the boxes of the nodes: for the terminal, or for a file.
#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/objects/player.h"

namespace engine {

// Colours 0xRRGGBB, the top row first.
struct Picture {
  int width, height;
  std::vector<std::uint32_t> pixels;
};
std::optional<Picture> offered_picture(const std::string& name);  // that came as a file while playing, such as a map
Picture take_picture(Player player, int width, int height);
void mark_middle(Picture& picture);               // where the player aims
std::string half_blocks(const Picture& picture);  // in colour, two rows of the picture in one of the text
bool write_png(const std::string& path, const Picture& picture);

}  // namespace engine
