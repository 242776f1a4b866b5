// drawing.cpp: the land from above. Slopes that rise to the east are brighter, and those that fall darker.
#include "engine/base/files.h"
#include "engine/world/buffer.h"
#include "kyr_maps/parts.h"

namespace tarnwick::kyr_maps {
namespace {

// As covered only grows, a column passes solid no later than opaque. Keep solid the smaller of the
// two: look_down reads the height without a check as soon as opaque is reached.
constexpr double opaque = 0.99, solid = 0.7;
// A step up of one node adds 8 to each channel. From four nodes on, up or down, the change stays
// at 32.
constexpr int shade_per_node = 8, most_shade = 32;

NodeColor color_of(const Value& value) {
  return {value[1].number(), value[2].number(), value[3].number(), value[4].number(255)};
}

struct Pixel {
  double red = 0, green = 0, blue = 0;
  std::optional<int> height{};
};

// Goes down one column and mixes colours from the top, where each node gets only the share that
// those above left uncovered. Nodes without a colour are passed through. A column that never
// becomes opaque keeps its mixed colour without shade.
Pixel look_down(const Buffer& land, const std::vector<const std::vector<NodeColor>*>& looks, int x, int z, int low,
    std::optional<int> height_beside) {
  Pixel pixel;
  double covered = 0;
  std::size_t i = land.index(x, low + side - 1, z);
  for (int y = low + side - 1; y >= low; --y, i -= land.y_step) {
    const std::vector<NodeColor>* colors = land.ids[i] < looks.size() ? looks[land.ids[i]] : nullptr;
    if (!colors) continue;
    // A byte beyond the end of the list takes the first colour.
    const NodeColor& color = land.bytes[i] < colors->size() ? (*colors)[land.bytes[i]] : colors->front();
    const double share = color.alpha / 255 * (1 - covered);
    pixel.red += share * color.red, pixel.green += share * color.green, pixel.blue += share * color.blue;
    covered += share;
    if (covered > solid && !pixel.height) pixel.height = y;
    if (covered < opaque) continue;
    if (height_beside) {
      const int shade = std::clamp((*pixel.height - *height_beside) * shade_per_node, -most_shade, most_shade);
      for (double* channel : {&pixel.red, &pixel.green, &pixel.blue})
        *channel = std::clamp(*channel + shade, 0.0, 255.0);
    }
    break;
  }
  return pixel;
}

}  // namespace

NodeColors read_colors(const std::string& path) {
  const auto text = read_file(path);
  const Value table = text ? read_json(*text) : Value();
  if (!table.is_table()) throw std::runtime_error(cat("The colours of maps can't be read: ", path));
  NodeColors colors;
  for (const auto& [name, value] : table.entries()) {
    std::vector<NodeColor>& own = colors[name.text()];
    // A value is either one colour or a list of them, told apart by whether its first entry is a
    // table. In a list, entry 1 belongs to byte 0.
    if (!value[1].is_table()) own.push_back(color_of(value));
    else
      for (std::size_t i = 1; i <= value.size(); ++i) own.push_back(color_of(value[i]));
  }
  return colors;
}

std::string draw_map(Pos low, const NodeColors& colors) {
  const Buffer land(low, low + Pos{side - 1, side - 1, side - 1});
  // Indexed by node id for a quick look in the inner loop, with null for ids that have no colour.
  // The pointers lead into colors, which must stay unchanged while the map is drawn.
  std::vector<const std::vector<NodeColor>*> looks;
  for (const auto& [name, own] : colors)
    if (const ItemDef* def = find_item(name); def && def->name != "air") {
      if (looks.size() <= def->id) looks.resize(def->id + 1u);
      looks[def->id] = &own;
    }
  // The header of an uncompressed TGA picture with 24 bits per pixel. Rows run from the bottom up,
  // so the southern row, at the lowest z, comes first.
  constexpr char header[18] = {
      0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, static_cast<char>(side), 0, static_cast<char>(side), 0, 24, 0};
  std::string file(header, sizeof header);
  for (int z = low.z; z < low.z + side; ++z) {
    // Starts empty in each row, so the westernmost pixel is never shaded against the end of the
    // row before.
    std::optional<int> height{};
    for (int x = low.x; x < low.x + side; ++x) {
      const Pixel pixel = look_down(land, looks, x, z, low.y, height);
      height = pixel.height;
      // TGA stores blue first.
      for (const double channel : {pixel.blue, pixel.green, pixel.red})
        file += static_cast<char>(static_cast<unsigned char>(channel));
    }
  }
  file.append(8, '\0').append("TRUEVISION-XFILE.").push_back('\0');
  return file;
}

}  // namespace tarnwick::kyr_maps
