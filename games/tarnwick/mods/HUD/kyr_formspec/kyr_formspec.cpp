/*
 * Builds pieces of form text that callers join into one string. Lists of items get their pictures
 * put in front of them, and the layout of the player's own slots is measured from the lower edge
 * of the form.
 */
#include "kyr_formspec/kyr_formspec.h"

namespace tarnwick::kyr_formspec {
namespace {

// Column by column, the slots so far from one to the next.
std::string pictures(double x, double y, int w, int h, double step, double size, const std::string& texture) {
  std::string text;
  // Grows by `size` on both sides: 0.05 makes a picture 1.1 wide.
  const double side = 1 + 2 * size;
  for (int i = 0; i < w; ++i)
    for (int j = 0; j < h; ++j)
      text += cat("image[", x + i * step - size, ",", y + j * step - size, ";", side, ",", side, ";", texture, "]");
  return text;
}

const Module module{"kyr_formspec"};

}  // namespace

std::string get_itemslot_bg(double x, double y, int w, int h) {
  return pictures(x, y, w, h, 1, 0, "kyr_formspec_itemslot.png");
}
std::string get_itemslot_bg_v4(double x, double y, int w, int h, double size, const std::string& texture) {
  return pictures(x, y, w, h, 1.25, size, texture);
}

std::string container_form(Text title, double height) {
  return cat("form_version[4]size[11.75,", height, "]", label(0.375, 0.375, title));
}

std::string label(double x, double y, Text text) {
  // Escaped after colouring, so that no character of the text can end the label.
  return cat("label[", x, ",", y, ";", form_escape(colored(label_color, text)), "]");
}

std::string slots(const std::string& place, Name list, double x, double y, int w, int h, int first, double border) {
  return cat(get_itemslot_bg_v4(x, y, w, h, border), "list[", place, ";", list, ";", x, ",", y, ";", w, ",", h, ";",
      first, "]");
}

std::string player_slots(double height) {
  // A height of 10.425 gives 4.7. The 27 slots from number 9 on start at 5.1, and the first nine
  // lie below them at 9.05, which leaves 0.375 to the edge.
  const double top = height - 5.725;
  return label(0.375, top, S("Inventory")) + slots("current_player", "main", 0.375, top + 0.4, 9, 3, 9) +
         slots("current_player", "main", 0.375, top + 4.35, 9, 1);
}

}  // namespace tarnwick::kyr_formspec
