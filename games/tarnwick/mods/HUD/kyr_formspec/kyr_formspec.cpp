#include "kyr_formspec/kyr_formspec.h"

namespace tarnwick::kyr_formspec {
namespace {

// Column by column, the slots so far from one to the next.
std::string pictures(double x, double y, int w, int h, double step, double size, const std::string& texture) {
  std::string text;
  for (int i = 0; i < w; ++i)
    for (int j = 0; j < h; ++j)
      text += cat("image[", x + i * step - size, ",", y + j * step - size, ";", 1 + 2 * size, ",", 1 + 2 * size, ";", texture, "]");
  return text;
}

const Module module{"kyr_formspec"};

}  // namespace

std::string get_itemslot_bg(double x, double y, int w, int h) { return pictures(x, y, w, h, 1, 0, "kyr_formspec_itemslot.png"); }
std::string get_itemslot_bg_v4(double x, double y, int w, int h, double size, const std::string& texture) {
  return pictures(x, y, w, h, 1.25, size, texture);
}

}  // namespace tarnwick::kyr_formspec
