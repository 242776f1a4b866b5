// Patterns of nodes that are placed as a whole: trees, houses, rooms.
#pragma once
#include <memory>
#include <string>
#include <vector>
#include "engine/defs/item_def.h"

namespace engine {

class Buffer;

struct Schematic {
  struct Cell {
    Name name;
    std::uint8_t byte = 0;
    std::uint8_t chance = 255;  // of 255; 0 leaves the place as it is
    bool force = false;         // overwrites whatever is there
  };
  Pos size{};
  std::vector<Cell> cells;                 // x fastest, then y, then z
  std::vector<std::uint8_t> layer_chance;  // by y; empty = 255 each
  Cell& at(int x, int y, int z) { return cells[static_cast<std::size_t>(x + size.x * (y + size.y * z))]; }
  const Cell& at(int x, int y, int z) const { return cells[static_cast<std::size_t>(x + size.x * (y + size.y * z))]; }
};

// Files are text, layer by layer with a legend; doc/schematics.md shows one. Endings ".mts" and ".vqs" name the same
// kind of file. Read once per game; nothing and a warning when it is missing or can't be read.
std::shared_ptr<const Schematic> read_schematic(const std::string& path);
void clear_schematics();  // forgets those that were read; what holds one keeps it
std::shared_ptr<const Schematic> parse_schematic(std::string_view text, std::string* error = nullptr);
std::string schematic_text(const Schematic& schematic);

enum class Turn : std::uint8_t { by_0, by_90, by_180, by_270, random };
struct Placement {
  Turn turn = Turn::by_0;
  bool force = false;  // overwrite everything, with air too; else only air and "ignore"
  bool centre_x = false, centre_y = false, centre_z = false;  // the position is the middle, not the lowest corner
  std::vector<std::pair<Name, Name>> replace{};
  // In the world: asked where it would write over something. False leaves that as it is. Who builds or grows over land
  // where players may have been gives make_room here, or spares what they have built.
  Handler<bool(Pos)> may_overwrite{};
};
bool place_schematic(Pos pos, const Schematic& schematic, const Placement& how = {});
bool place_schematic(Pos pos, const std::string& path, const Placement& how = {});
// False when it doesn't fit.
bool place_schematic(Buffer& buffer, Pos pos, const Schematic& schematic, const Placement& how = {});
bool place_schematic(Buffer& buffer, Pos pos, const Schematic& schematic, const Placement& how, class Random& random);

}  // namespace engine
